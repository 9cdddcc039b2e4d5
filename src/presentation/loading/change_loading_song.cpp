/*
 * Gives players in an experiment another loading look after a set number of plays, and steps
 * through one list of screens for plays alone and one for matches. The experiment is read from its
 * text on enabling and kept per run, where the static methods find it. The play count and both
 * list positions are kept in the preferences. Enabling picks the look from the count as it stands;
 * a deferred call adds the present play afterwards.
 */
#include "presentation/loading/change_loading_song.h"

#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/scheduler.h"
#include "navigation/service_holder.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

DESCRIBE(ChangeLoadingSong) {
  field("stateHint", &ChangeLoadingSong::stateHint).Required();
  field("indexLoadingSong", &ChangeLoadingSong::indexLoadingSong);
}

namespace {

constexpr const char* kMainMenuIndex = "LoadingScreenMainMenuIndex";
constexpr const char* kBattleModeIndex = "LoadingScreenBattleModeIndex";

// What the experiment says: how many plays keep the usual look, then which screens follow each other.
struct Experiment {
  bool isIn = false;
  int numberSkipChange = 0;
  std::vector<int> mainMenu, battleMode;
};
Experiment& experiment() {
  return PerRun<Experiment>();
}

// "5,7,9"; throws what is no number.
std::vector<int> ReadNumbers(const std::string& text) {
  std::vector<int> numbers;
  for (const std::string& piece : Split(text, ',')) {
    const std::optional<int64_t> number = ParseInt(piece);
    if (!number) throw std::invalid_argument("no number: " + piece);
    numbers.push_back(int(*number));
  }
  return numbers;
}

// "3", "2|5,7,9" or "0|1,2|3".
Experiment Read(const std::string& data) {
  const std::vector<std::string> parts = Split(data, '|');
  // A text of more than three parts yields an experiment with isIn false, so the usual look stays.
  if (parts.size() > 3) return {};
  Experiment read{.isIn = true, .numberSkipChange = ReadNumbers(parts[0]).front()};
  if (parts.size() > 1) read.mainMenu = ReadNumbers(parts[1]);
  if (parts.size() > 2) read.battleMode = ReadNumbers(parts[2]);
  return read;
}

// Moves to the next position and wraps: with three screens 0, 1, 2, then 0 again. An empty list,
// or a position left from a longer one, also ends at 0. Nothing moves while the usual look is on.
void Advance(const char* index, const std::vector<int>& screens) {
  if (ChangeLoadingSong::DefaultChangeLoadingSong()) return;
  const int next = preferences().GetInt(index) + 1;
  preferences().SetInt(index, next < int(screens.size()) ? next : 0);
  preferences().Save();
}

}  // namespace

bool ChangeLoadingSong::DefaultChangeLoadingSong() {
  // With "2|5,7,9" the counts 0 and 1 keep the usual look, and from 2 on it is the changed one.
  return !experiment().isIn || GetCountLoadingChangeSong() < experiment().numberSkipChange;
}

int ChangeLoadingSong::GetCountLoadingChangeSong() {
  return preferences().GetInt(COUNT_LOADING_CHANGE_SONG);
}
void ChangeLoadingSong::SetCountLoadingChangeSong() {
  if (!PlayerDataService::Instance()->isTutorialDone()) return;
  preferences().SetInt(COUNT_LOADING_CHANGE_SONG, GetCountLoadingChangeSong() + 1);
}

void ChangeLoadingSong::SetCountIndexLoadingNormal() {
  Advance(kMainMenuIndex, experiment().mainMenu);
}
void ChangeLoadingSong::SetCountIndexLoadingOnline() {
  Advance(kBattleModeIndex, experiment().battleMode);
}

int ChangeLoadingSong::GetIndexLoading() const {
  const bool isOnline = GlobalService::Instance()->Rules().isMatch;
  const std::vector<int>& screens = isOnline ? experiment().battleMode : experiment().mainMenu;
  // Has to come before the clamp, whose upper end would be -1 for an empty list.
  if (screens.empty()) return 0;
  const int index = preferences().GetInt(isOnline ? kBattleModeIndex : kMainMenuIndex);
  // The stored position may come from a longer list: 5 with the screens 5,7,9 is clamped to 2 and
  // gives 9.
  return screens[size_t(std::clamp(index, 0, int(screens.size()) - 1))];
}

// A play is counted once this view has been laid out for it.
void ChangeLoadingSong::OnCreated() {
  const auto count = [] {
    // The position moves before the count rises, so the play that completes the skipped ones
    // doesn't use up the first screen.
    GlobalService::Instance()->Rules().isMatch ? SetCountIndexLoadingOnline() : SetCountIndexLoadingNormal();
    SetCountLoadingChangeSong();
  };
  CallLater(0, count, {.owner = this});
}

void ChangeLoadingSong::OnEnabled() {
  const bool isTutorialDone = PlayerDataService::Instance()->isTutorialDone();
  if (Orvane::Singleton::FeatureConfig()->LoadingScreenVFX.IsEnabled() && isTutorialDone)
    return object().SetActive(false);
  if (!isInit) InitData();
  const bool isChanged = isTutorialDone && !DefaultChangeLoadingSong();
  if (isChanged) indexLoadingSong = 1;
  stateHint->SetState(isChanged ? 1 : 0);
}

void ChangeLoadingSong::InitData() {
  const AbtestController& tests = *AbtestController::Instance();
  if (tests.GetOptionAb(ABName::AB_CHANGE_LOADING_SONG) < 0) return;
  try {
    // Set only once the whole text was read; a bad number leaves the former experiment and isInit
    // false, so the next enabling tries again.
    experiment() = Read(tests.GetDataOptionAb(ABName::AB_CHANGE_LOADING_SONG));
    isInit = true;
  } catch (const std::invalid_argument& error) {
    LogWarning(std::string("error ") + error.what());
  }
}
