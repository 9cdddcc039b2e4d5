/*
 * Answers the questions of navigation and the session about which home is in use. A request for
 * the home that is not in use is turned to the other one, and the tab that travels with it is
 * translated on the way. The functions are hooked in by a start step.
 */
#include "config/config_manager.h"
#include "engine/files/settings.h"
#include "legacy/home/older_home.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "session/session_questions.h"

// The door to the older homes: the setting "homeScreen" is "older", or "oldest" for the generation before.
// Without it today's home stands in for them.

namespace {

bool IsOlderHomeUsed() {
  const std::string home = Setting("homeScreen");
  return home == "older" || home == "oldest";
}

// Several older tabs share one of today's, so the way back is not exact: SETTING becomes PROFILE,
// and OlderTab makes SOCIAL of that.
MergeSceneType TodaysTab(MergeSceneType older) {
  using enum MergeSceneType;
  switch (older) {
    case SOCIAL:
    case SETTING: return PROFILE;
    case ONLINE:
    case CHALLENGE: return BATTLE_MODE;
    case LEADERBOARD:
    case LVRANKING: return LEADERBOARD;
    case SEARCH: return DISCOVERY;
    default: return HOME;
  }
}

// Who comes home from a song comes to the tab that it was chosen on.
MergeSceneType OlderTab(MergeSceneType todays) {
  using enum MergeSceneType;
  switch (todays) {
    case PROFILE: return SOCIAL;
    case ONLINE:
    case BATTLE_MODE: return ONLINE;
    case DISCOVERY: return SEARCH;
    case HOME:
    case NONE: {
      // HOME and NONE do not say which older tab is meant. The remembered one counts only for who
      // comes from another scene, and only if it is SOCIAL or SEARCH; otherwise the songs open.
      const MergeSceneType last = ConfigManager::Instance()->CurrentSceneType();
      const bool isAway = Cantrels::SceneManager::Instance()->CurrentScene() != Scenes::MergeSceneUI_1;
      return isAway && (last == SOCIAL || last == SEARCH) ? last : SONGLIST;
    }
    default: return SONGLIST;
  }
}

Scenes ScreenInPlaceOf(Scenes asked, Any& data) {
  const Scenes used = IsOlderHomeUsed() ? Scenes::MergeSceneUI_1 : Scenes::MergeSceneUI_3;
  // Other scenes, and the home already in use, pass with their data untouched.
  if (asked == used || (asked != Scenes::MergeSceneUI_1 && asked != Scenes::MergeSceneUI_3)) return asked;
  // Data without a tab counts as NONE. It is then overwritten in place, so the caller goes on with
  // the translated tab.
  const MergeSceneType tab = data.Or(MergeSceneType::NONE);
  data = used == Scenes::MergeSceneUI_1 ? OlderTab(tab) : TodaysTab(tab);
  return used;
}

std::string FileOfScreen(Scenes scene) {
  if (Setting("homeScreen") == "oldest") {
    switch (scene) {
      case Scenes::MergeSceneUI_1: return "MergeSceneUI";
      case Scenes::MainMenu_OP3: return "MainMenu";
      case Scenes::SplashScreen: return "OlderSplash";
      case Scenes::OnBoarding: return "OnBoardingLegacy";
      default: break;
    }
  }
  return GetName(scene);
}

// The constant exists for its initializer, which registers the step while the program's statics
// are set up.
[[maybe_unused]] const bool hasOlderHomes = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByNavigation().screenInPlaceOf = ScreenInPlaceOf;
  AskedByNavigation().fileOfScreen = FileOfScreen;
  AskedByNavigation().openHomeTab = [](MergeSceneType tab) {
    const Ref<OlderHome> home = OlderHome::Instance();
    if (!home) return;
    // The oldest page of songs may be there in its place.
    if (home->object().IsActiveInHierarchy()) return home->Lead(tab);
    SSSceneManager::Instance()->Screen(Cantrels::SceneManager::FileOf(Scenes::MergeSceneUI_1), tab);
  };
  AskedBySession().olderHomeTab = []() -> std::optional<MergeSceneType> {
    if (const Ref<OlderHome> home = OlderHome::Instance()) return home->currentTab;
    // No value means that there is no older home, which differs from a home whose tab is NONE.
    return std::nullopt;
  };
});

}  // namespace
