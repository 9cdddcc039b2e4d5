#pragma once

#include "navigation/screen_stack/ss_controller.h"
#include "online/lobby/lobby_scene_handler.h"

// The screen of the lobby. It is opened with the ROOM_TYPE; without one it looks for a quick match.
class LobbySceneController : public SSController {
 public:
  Ref<LobbySceneHandler> handler;

  void OnSet(const Any& data) override;
  void OnKeyBack() override;
};

// The way into a quick match, from wherever.
void OpenQuickMatch();
