/*
 * Draws level and progress from one number: its whole part is the level, its fraction the share of
 * the way to the next. Refresh takes it from the balances at enabling and on news from the bus.
 * HoldAt shuts that out, and FillUp then animates from the number shown to a new one, so HoldAt
 * belongs before FillUp.
 */
#include "rewards/level/level_bar_ugui.h"

#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_model.h"
#include "ui/text/fill_text.h"

DESCRIBE(levelBarUGUI) {
  using Bar = levelBarUGUI;
  field("progressbar", &Bar::progressbar).Required();
  field("lblLevel", &Bar::lblLevel).Required();
  field("lblNext", &Bar::lblNext);
  field("effect", &Bar::effect).Required();
  method("OpenLeaderBoard", &Bar::OpenLeaderBoard);
  method("OpenProfile", &Bar::OpenProfile);
  method("ShowSample", &Bar::ShowSample);
}

void levelBarUGUI::OnEnabled() {
  effect->SetActive(false);
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &levelBarUGUI::OnNews);
  MessageBus::Hear(MessageBusType::UserLevelChanged, this, &levelBarUGUI::OnNews);
  Refresh();
}

double levelBarUGUI::LevelsOf(int level, int experience) {
  // Level 3 with 50 of 200 points gives 3.25. The cap of 0.999 keeps a full bar from counting as
  // the next level, and where nothing is needed the level stays whole.
  const int needed = PlayerDataModel::GetRequiredXP(level);
  return level + (needed > 0 ? std::min(double(experience) / needed, 0.999) : 0);
}

void levelBarUGUI::Show(double levels) {
  shown_ = levels;
  const int level = int(levels);
  const double share = levels - level;
  const int needed = PlayerDataModel::GetRequiredXP(level);  // 0: it is the last one
  // For 3.25 and 200 points this is 150; rounding makes up for what the fraction loses.
  const int missing = int(std::lround((1 - share) * needed));
  lblLevel->SetText(std::to_string(level));
  progressbar->SetSilently(float(share));
  if (!lblNext) return;
  lblNext->SetText(needed > 0 ? FillText("MoreToLevel", {std::to_string(missing), std::to_string(level + 1)})
                              : "");
}

void levelBarUGUI::Refresh() {
  if (isHeld_) return;
  const PlayerLevel player = PlayerBalances().level.Get();
  Show(LevelsOf(player.level, player.experience));
}

void levelBarUGUI::HoldAt(int level, int experience) {
  // A FillUp still running would draw over the held value.
  KillTweens(*this);
  isHeld_ = true;
  Show(LevelsOf(std::max(level, 1), experience));
}

void levelBarUGUI::FillUp(int level, int experience) {
  constexpr float kTime = 0.6f;
  const double from = shown_, to = LevelsOf(std::max(level, 1), experience);
  const auto step = [this, from, to](float share) {
    // Read before Show overwrites it; the effect plays only in the step where the whole part
    // grows.
    const int before = int(shown_);
    Show(std::lerp(from, to, double(share)));
    if (int(shown_) > before) playEccfecLevelUp(int(shown_));
  };
  TweenNumber(*this, 0, 1, kTime, step);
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
  // Switched off first, so that it starts anew if it is still on from the level before.
  effect->SetActive(false);
  effect->SetActive(true);
}

void levelBarUGUI::ShowSample() {
  isHeld_ = true;
  Show(1.6);
}
