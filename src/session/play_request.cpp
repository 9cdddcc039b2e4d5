#include "session/play_request.h"

#include "navigation/scene_manager.h"
#include "session/global_service.h"

void StartPlay(PlayRequest request) {
  if (!request.song) return LogError("StartPlay without a song");
  const auto session = GlobalService::Instance();
  session->SetSongToPlay(request.song, request.themes, request.mode, request.from);
  const auto screens = Cantrels::SceneManager::Instance();
  request.isReplay ? screens->SetSmoothChangeToMainGameRepLay() : screens->SetSmoothChangeToMainGame();
}
