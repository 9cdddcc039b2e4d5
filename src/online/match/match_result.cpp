#include "online/match/match_result.h"

#include "navigation/scene_manager.h"

void MatchResult::DelayReconnectSocket() {
  constexpr double kRest = 0.5;  // seconds
  CallLater(kRest, [] { Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer); },
            {.owner = this});
}
