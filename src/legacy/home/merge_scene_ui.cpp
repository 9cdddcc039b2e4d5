/*
 * Slides the tabs of one home sideways and its overlays up and down. OpenTab changes the shared
 * tab state first, then starts a slide for the tab that comes and the one that goes, and
 * HideOthers switches off the rest once everything has stopped. For overlays the base class
 * decides the order of steps and calls in here for the template, the instance and each slide.
 */
#include "legacy/home/merge_scene_ui.h"

#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"

DESCRIBE(MergeSceneUI) {
  base<OlderHome>();
  field("slview", &MergeSceneUI::slview).Required();
  method("ShowSampleFriends", &MergeSceneUI::ShowSampleFriends);
  method("ShowSampleShop", &MergeSceneUI::ShowSampleShop);
}

namespace {

constexpr float kBesideTab = 1300;

// A leader board rises through a call of its own, which the cast finds; on the way down it is
// treated like the others.
void SlideUpright(AnimSwichTabControll& parts, bool up) {
  if (!up) return parts.SwichAnimDown();
  auto* const board = dynamic_cast<AnimSwichLeaderBoard*>(&parts);
  board ? board->SwichForceAnimUP() : parts.SwichAnimUP({});
}

}  // namespace

// ---- Its life

void MergeSceneUI::OnFirstFrame() {
  OlderHome::OnFirstFrame();
  if (currentTab == MergeSceneType::NONE) HandCodeForceDisplay(MergeSceneType::SONGLIST);
}

void MergeSceneUI::OnSet(const Any& data) {
  OlderHome::OnSet(data);
  const MergeSceneType asked = data.Or(MergeSceneType::SOCIAL);
  // Data without a type, or with one such as SHOP, ends on SOCIAL. The tab is set before Open,
  // because PutInOrder would destroy an overlay that had already begun, and because SOCIAL accepts
  // both overlays asked for below.
  HandCodeForceDisplay(asked == MergeSceneType::SONGLIST ? asked : MergeSceneType::SOCIAL);
  if (asked == MergeSceneType::ONLINE || asked == MergeSceneType::CHALLENGE) Open(asked);
}

// ---- Tabs

void MergeSceneUI::HandCodeForceDisplay(MergeSceneType tab) {
  if (currentTab != MergeSceneType::NONE) beforeTab = currentTab;
  currentTab = tab;
  PutInOrder();
  ShowBars();
}

void MergeSceneUI::OpenTab(MergeSceneType type, const Any& data) {
  ObjecSceneType* const tab = GetTabByType(type);
  // The present tab may be asked for again while an overlay covers it; PutInOrder then takes the
  // overlay away.
  if (!tab || waitAnim || (type == currentTab && !objTmp)) return;
  if (objTmp || IsSliding()) PutInOrder();  // a tab that is cut short on its way is put to its place
  const MergeSceneType lastTab = beforeTab = std::exchange(currentTab, type);
  StateSwichAnimControl::SetCurrentSceneSwitchActive(type);
  ShowBars();
  tab->object().SetActive(true);
  if (!data.IsEmpty()) tab->OnSet(data);
  for (const MergeSceneType one : {type, lastTab})
    GetTabByType(one)->OnChangeScene(type, lastTab, one == type);
  StartRoutine(HideOthers());
}

// Those that have left the view cost nothing.
Routine MergeSceneUI::HideOthers() {
  // currentTab is read after the wait, so when tabs are changed quickly an earlier routine still
  // keeps the newest one.
  const auto isAtRest = [this] { return !IsSliding(); };
  co_await Until(isAtRest);
  for (const Ref<ObjecSceneType>& tab : listSceneSwich) tab->object().SetActive(tab->type == currentTab);
}

void MergeSceneUI::PlaceTabs() {
  for (const Ref<ObjecSceneType>& tab : listSceneSwich) {
    // The order of the enum is the order on screen: smaller types wait at -1300, larger ones at
    // 1300.
    const bool isOnTheLeft = tab->type < currentTab;
    tab->Place(tab->type == currentTab ? 0 : isOnTheLeft ? -kBesideTab : kBesideTab);
    tab->object().SetActive(tab->type == currentTab);
  }
}

void MergeSceneUI::LeaveTab() {
  // The back key leads to the song list first, then to its default tab, and asks to quit only when
  // SetDefaultTab returns false.
  if (currentTab != MergeSceneType::SONGLIST) return OpenTab(MergeSceneType::SONGLIST);
  if (!slview->SetDefaultTab()) AskToQuit();
}

// ---- Overlays

const char* MergeSceneUI::PathOf(MergeSceneType overlay) const {
  switch (overlay) {
    case MergeSceneType::SETTING: return "templates/Scene/AnimationSetting2";
    case MergeSceneType::LEADERBOARD: return "templates/Scene/LeaderBoardAvatar";
    case MergeSceneType::LVRANKING: return "templates/Scene/LevelRanking";
    case MergeSceneType::CHALLENGE: return "templates/Scene/ChallengeListUI";
    default: return "templates/Scene/ModeMenu";
  }
}

SceneObject& MergeSceneUI::Make(const Template& content, MergeSceneType) {
  return Instantiate(content, root.Get());
}

void MergeSceneUI::SlideTab(bool up) {
  SlideUpright(*GetTabByType(currentTab)->animSwich, up);
}
void MergeSceneUI::Slide(SceneObject& overlay, bool up) {
  SlideUpright(*overlay.GetInChildren<AnimSwichTabControll>(true), up);
}

bool MergeSceneUI::IsSliding() const {
  const auto slides = [](const AnimSwichTabControll* parts) { return parts->running; };
  return std::ranges::any_of(object().GetAllInChildren<AnimSwichTabControll>(), slides);
}
