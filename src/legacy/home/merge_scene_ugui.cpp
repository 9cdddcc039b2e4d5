/*
 * Runs the older home whose tabs are sliding panels, and builds the overlays that come over them
 * from one common frame. A tab is either forced into place at once, as when the scene receives its
 * data, or opened with a slide, which is refused while another change runs. Both ways keep the
 * current tab and the one before it up to date.
 */
#include "legacy/home/merge_scene_ugui.h"

#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

DESCRIBE(MergeSceneUGUI) {
  base<OlderHome>();
  field("animControllerUGUI", &MergeSceneUGUI::animControllerUGUI).Required();
  field("overlay", &MergeSceneUGUI::overlay).Required();
  method("ShowSampleFriends", &MergeSceneUGUI::ShowSampleFriends);
  method("ShowSampleSettings", &MergeSceneUGUI::ShowSampleSettings);
  method("ShowSampleChallenges", &MergeSceneUGUI::ShowSampleChallenges);
}

// ---- Its life

void MergeSceneUGUI::OnFirstFrame() {
  OlderHome::OnFirstFrame();
  Cantrels::SceneManager::Instance()->fromPopular = false;  // there is nothing to show for it
  // Covers a start in which no tab of this home has been chosen yet.
  if (!GetTabByType(currentTab)) handcodeForceDisplay(MergeSceneType::SONGLIST);
}

void MergeSceneUGUI::OnEnabled() {
  OlderHome::OnEnabled();
  MessageBus::Hear(MessageBusType::JumpToDiscovery, this, &MergeSceneUGUI::OnJumpToAlbum);
}

void MergeSceneUGUI::OnSet(const Any& data) {
  OlderHome::OnSet(data);
  const MergeSceneType tab = data.Or(MergeSceneType::SOCIAL);
  // Data without a tab means SOCIAL, but a tab that this home does not have means the songs.
  handcodeForceDisplay(GetTabByType(tab) ? tab : MergeSceneType::SONGLIST);
}

void MergeSceneUGUI::OnJumpToAlbum(Message&) {
  if (currentTab == MergeSceneType::SONGLIST) return;
  OpenTab(MergeSceneType::SONGLIST);
  ConfigManager::Instance()->SetCurrentSceneType(MergeSceneType::SONGLIST);
}

// ---- Tabs

void MergeSceneUGUI::handcodeForceDisplay(MergeSceneType tab) {
  // NONE is no place to go back to, so the first display leaves the earlier tab alone.
  if (currentTab != MergeSceneType::NONE) beforeTab = currentTab;
  currentTab = tab;
  PutInOrder();
  ShowBars();
}

void MergeSceneUGUI::OpenTab(MergeSceneType type, const Any& data) {
  ObjecSceneType* const tab = GetTabByType(type);
  // The current tab may be opened again only while objTmp is set; PutInOrder then runs before the
  // switch.
  if (!tab || waitAnim || (type == currentTab && !objTmp)) return;
  if (objTmp) PutInOrder();
  // Both tabs change before the message goes out, so a listener that reads them finds the new
  // state.
  beforeTab = std::exchange(currentTab, type);
  StateSwichAnimControl::SetCurrentSceneSwitchActive(type);
  MessageBus::Announce(Message(MessageBusType::ToggleActiveHomeBtn, type));
  ShowBars();
  // The tab gets its data before the panels move; empty data leaves its content as it was.
  if (!data.IsEmpty()) tab->OnSet(data);
  animControllerUGUI->OnChangeScene(type);
}

// Looks the panel up by its type. PlaceTabs and IsSliding use the result directly, so each tab in
// listSceneSwich needs a panel of the same type.
AnimHorizontal* MergeSceneUGUI::PanelOf(MergeSceneType tab) const {
  const AnimControllerUGUI& panels = *animControllerUGUI;
  for (const auto* panel :
       {&panels.animSonglist, &panels.animSocial, &panels.animOnline, &panels.animSearch}) {
    if ((*panel)->GetTabType() == tab) return panel->Get();
  }
  return nullptr;
}

void MergeSceneUGUI::PlaceTabs() {
  for (const Ref<ObjecSceneType>& tab : listSceneSwich) PanelOf(tab->type)->PutUp();
  animControllerUGUI->SetDefault(currentTab);
}

void MergeSceneUGUI::LeaveTab() {
  if (currentTab == MergeSceneType::SONGLIST) return AskToQuit();
  // Back leads from SOCIAL to the scene that GetBackScene names and from other tabs to the songs,
  // where the next step back asks about quitting.
  OpenTab(currentTab == MergeSceneType::SOCIAL ? GetBackScene() : MergeSceneType::SONGLIST);
}

// ---- Overlays

const char* MergeSceneUGUI::PathOf(MergeSceneType overlay) const {
  switch (overlay) {
    case MergeSceneType::SETTING: return "templates/Scene/UGUI/UGUI_Setting";
    case MergeSceneType::LEADERBOARD: return "templates/Scene/UGUI/UGUI_GlobalLeaderBoard";
    case MergeSceneType::LVRANKING: return "templates/Scene/UGUI/UGUI_SongLeaderBoard";
    case MergeSceneType::CHALLENGE: return "templates/Scene/UGUI/UGUI_Challenge";
    // Any type without a path of its own, ONLINE among them, gets the battle menu.
    default: return "templates/legacy/BattleMenu";
  }
}

SceneObject& MergeSceneUGUI::Make(const Template& content, MergeSceneType type) {
  SceneObject& frame = Instantiate(*overlay, root.Get());
  frame.Get<AnimHorizontal>()->tabType = type;
  Instantiate(content, frame.Find("Page"));
  frame.Find("Head/Battles")->SetActive(type == MergeSceneType::CHALLENGE);
  // Type, content and head are settled before the frame is switched on and put at its starting
  // place.
  frame.SetActive(true);
  frame.Get<AnimHorizontal>()->SetDefaltPos(true);
  return frame;
}

void MergeSceneUGUI::SlideTab(bool up) {
  PanelOf(currentTab)->SwitchDown(!up);
}
void MergeSceneUGUI::Slide(SceneObject& frame, bool up) {
  frame.Get<AnimHorizontal>()->SwitchDown(!up);
}

bool MergeSceneUGUI::IsSliding() const {
  const auto slides = [](const SceneObject* frame) { return frame->Get<AnimHorizontal>()->IsSliding(); };
  // Each child of the root must carry an AnimHorizontal, as the frames from Make do.
  return std::ranges::any_of(root->children(), slides) ||
         std::ranges::any_of(listSceneSwich,
                             [this](const auto& tab) { return PanelOf(tab->type)->IsSliding(); });
}

void MergeSceneUGUI::OpenOnlineMenuForce() {
  Open(MergeSceneType::ONLINE, {}, true);
}

// ---- To be looked at

void MergeSceneUGUI::ShowSampleSettings() {
  // The tab is forced rather than slid, so it is the current one when the overlay opens.
  handcodeForceDisplay(MergeSceneType::SOCIAL);
  OpenSettingTab();
}
void MergeSceneUGUI::ShowSampleChallenges() {
  handcodeForceDisplay(MergeSceneType::SOCIAL);
  OpenChallenge();
}
