#pragma once

#include "legacy/home/songs/song_list_view.h"
#include "navigation/screen_stack/ss_controller.h"
#include "onboarding/pointers/tooltip.h"

// Points at what a new player has to press in the earlier song list. There is no way back out of it.
class ForceTutorialUI : public SSController {
 public:
  void OnSet(const Any& data) override;  // a Ref<SongListView>
  void OnKeyBack() override {}
  void OnFrame() override;
  void SetPosPointTutorial(Vec2 place, int step);  // from the middle of the screen
  void SetLblMessage(int step);

  void ShowSample() { SetPosPointTutorial({-60, 120}, 1); }
  void ShowSampleLong() { SetPosPointTutorial({200, -380}, 2); }

  Ref<SceneObject> main, pontForceClick;  // all of it, and the hand
  Ref<Tooltip> lblMessage;

 private:
  Ref<Orvane::Cantrels::SongListView> list_;
};
