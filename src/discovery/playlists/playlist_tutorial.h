#pragma once

#include "base/bus/singletons.h"
#include "ui/cut_out.h"

namespace Orvane::Playlist::UI {

// Points a player to the button that adds a song to a playlist: once, and on a later day than the first
// chance.
class PlaylistTutorial : public MonoSingleton<PlaylistTutorial> {
 public:
  static constexpr const char *PREF_NAME_CACHE_DAYDIFF = "playlistDaydiff",
                              *PREF_NAME_USER_STEP = "playlistTutorialUserStep",
                              *PREF_NAME_USER_COMPLETE_ADD_PLAYLIST = "playlistTutorialAdd";

  Event<PlaylistTutorial*, int> OnTutorialOff;  // with the present step

  void TutorialAddToPlaylist(const UiRect& button);
  void FadeScreen_OnClick();
  static int UserStep();
  static void SetUserStep(int step);
  static void ResetUserStep() { SetUserStep(0); }
  bool IsShown() const { return overlay_->IsActive(); }

  void OnCreated() override;

 private:
  Ref<SceneObject> overlay_, messagePopupAddToPlaylist;
  Ref<CutOut> highlight;
};

}  // namespace Orvane::Playlist::UI
