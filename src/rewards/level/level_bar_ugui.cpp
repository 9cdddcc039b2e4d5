#include "rewards/level/level_bar_ugui.h"

#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/level/config_user_level.h"

DESCRIBE(levelBarUGUI) {
  using Bar = levelBarUGUI;
  field("progressbar", &Bar::progressbar).Required();
  field("lblLevel", &Bar::lblLevel).Required();
  field("effect", &Bar::effect).Required();
  method("OpenLeaderBoard", &Bar::OpenLeaderBoard);
  method("OpenProfile", &Bar::OpenProfile);
  method("ShowSample", &Bar::ShowSample);
}

void levelBarUGUI::OnEnabled() {
  effect->SetActive(false);
  MessageBus::Hear(MessageBusType::LogedIntoServer, this, &levelBarUGUI::OnNews);
  MessageBus::Hear(MessageBusType::UserLevelChanged, this, &levelBarUGUI::OnNews);
  Refresh();
}

void levelBarUGUI::Refresh() {
  const PlayerDataModel& player = PlayerDataService::Instance()->GetPlayerData();
  const auto& table = ConfigManager::Instance()->configUserLevel;
  const ConfigUserLevel::Row row = table ? table->GetConfigUserByLevel(player.Level()) : nullptr;
  lblLevel->SetText(std::to_string(row ? player.Level() : 1));
  const bool hasNext = row && row->expNextToLevelUp >= 1;
  progressbar->SetSilently(hasNext ? 1 - float(player.ExpNextLevel()) / float(row->expNextToLevelUp) : 0);
}

void levelBarUGUI::OpenLeaderBoard() {
  if (Cantrels::SceneManager::Instance()->CurrentScene() != Scenes::ResultUI)
    MessageBus::Announce(Message(MessageBusType::MenuBtnLeaderBoardClick));
}
void levelBarUGUI::OpenProfile() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ProfilePopup);
}

void levelBarUGUI::playEccfecLevelUp(int level) {
  lblLevel->SetText(std::to_string(level));
  effect->SetActive(false);
  effect->SetActive(true);
}

void levelBarUGUI::ShowSample() {
  playEccfecLevelUp(12);
  progressbar->SetSilently(0.6f);
}
