#pragma once

#include "engine/ui/graphic.h"
#include "navigation/screen_stack/ss_controller.h"

// What was reached, and the ways on: the same song again, the next one, or home.
class EndPanel : public Component {
  DESCRIBED;

 public:
  void Show(int score, int starsAndCrowns);
  void Home();
  void Replay();
  void ShowSample() { Show(1240, 4); }  // for a picture
  void NextSong();                      // of the main song table; after the last the first

 private:
  void PlayNext();

  Ref<Label> score;
  Ref<SceneObject> result;               // seen once there is one
  std::vector<Ref<SceneObject>> points;  // three stars and three crowns, as they look when reached
  bool isLeaving_ = false;
};

namespace Orvane::Cantrels {

// The screen after a song. It shows what was reached; a song that is to begin anew it starts at once.
class ResultSceneController : public SSController {
  DESCRIBED;

 public:
  static Event<>& OnReplayingSong();  // by the player; a restart on the way tells nobody
  static void ReplaySong();

  void OnFirstFrame() override;
  void OnKeyBack() override;

 private:
  void ProcessResult();

  Ref<EndPanel> panel;
};

}  // namespace Orvane::Cantrels
