#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/canvas.h"
#include "shop/trial/trial_content.h"

// The panel of one popular album.
struct PopularSongObject {
  Ref<SceneObject> obj;
  int SongId = 0;  // the album's
  Ref<CanvasGroup> contentFade, bgFade;
};

// The offer at the end of a trial where the play itself opens it: in its usual dress, or as the panel of a
// popular album.
class BuyPackInMainGame : public TrialContent {
 public:
  std::vector<Ref<SceneObject>> normalObs;
  std::vector<PopularSongObject> popularObs;
  Ref<CanvasGroup> content, titlePopularTween;

  void ShowUIPack();
  void BuyPack();
  void ReturnSongList();
  // Called by the panel's own animation.
  void FadeInContent();
  void ShowPopularPackContentEffectTitle();

  void OnEnabled() override;
  void OnDisabled() override { isShowed = false; }

 private:
  const PopularSongObject& Panel() const;
  void OnPurchased(Message& news);

  bool isShowed = false, clicked = false;
};
