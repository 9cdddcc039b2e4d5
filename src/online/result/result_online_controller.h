#pragma once

#include "game.h"
#include "ui/text/text_orv.h"

// The end of a battle on the older field: how far it is, and two ways out. It writes nothing down.
class ResultOnlineController : public Component {
  DESCRIBED;

 public:
  std::function<void()> LeaveRoom;  // the battle's own

  void Setup();     // the player is out
  void OnFinish();  // and so are all others
  void CloseResult();
  void OnReplay();

  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample() { Setup(); }
  void ShowSampleOver() { OnFinish(); }

 private:
  Ref<TextOrv> lbStatusGame;
  Ref<SceneObject> btnClose;
};
