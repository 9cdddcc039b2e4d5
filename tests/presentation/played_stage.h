#pragma once

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/played_field.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "playerdata/player_data_service.h"

// The field with all that answers the player, for one who knows the game.
struct PlayedStage : PlayedField {
  explicit PlayedStage(void (*prepare)() = KnowsTheGame) : PlayedField({}, "templates/PlayStage", prepare) {}

  static void KnowsTheGame() {
    ShowBar();
    PlayerDataService::Instance()->SetIsTutorialDone(true);
  }
  static void ShowBar() { ConfigManager::Instance()->configsFrb->enableStarCrownBar = true; }

  // By name, or by a path from there on.
  SceneObject& Part(std::string_view path) const {
    const size_t end = path.find('/');
    SceneObject* found = field->object().FindBelow(path.substr(0, end));
    if (found && end != path.npos) found = found->Find(path.substr(end + 1));
    if (!found) throw std::runtime_error("no " + std::string(path));
    return *found;
  }
  template <class T>
  T& The() const {
    return *field->object().GetInChildren<T>(true);
  }
  StarCrownManager& stars() const { return *StarCrownManager::Instance(); }
};
