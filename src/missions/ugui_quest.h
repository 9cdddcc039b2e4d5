#pragma once

#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "onboarding/pointers/tooltip.h"
#include "playerdata/quest_pack.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

// One mission of the tab: what it is about, how far it has come, and the way to it.
class QuestItemView : public Component {
 public:
  Ref<VisualState> backgroundState;  // 0 under way, 1 complete
  Ref<VisualState> imageState;       // by kind: songs, battles, stars
  Ref<MoveTextBox> textQuestName, textQuestDesc;
  Ref<TextOrv> textCounter;
  Ref<Slider> sliderProgress;
  Ref<UiRect> infoBtnRect;
  Ref<SceneObject> snow;
  std::function<void(const std::string& text, const UiRect& place)> showDesc;

  void Set(const Quest& quest);
  void ButtonDirect();
  void ShowInfo();

 private:
  Quest quest_;  // as it is shown
};

// The tab of missions: a box with three lamps, and below it a row for each mission. While the word hunt is
// on, that has a page beside them.
class UGUI_Quest : public Component, public HomeTabView {
 public:
  Ref<SceneObject> row, transformListQuestItems;  // a pattern, and where its copies stand
  std::vector<Ref<SceneObject>> indicators;       // the lights of the lamps
  Ref<VisualState> headerState;                   // 0 under way, 1 complete
  Ref<TextOrv> completed;                         // "2 of 3"
  Ref<SceneObject> headerMission, bodyMission, headerWordHunt, bodyWordHunt, topBar;
  Ref<Toggle> missionTab, wordHuntTab;
  Ref<Tooltip> tooltip;
  Ref<SceneObject> screenBtn;  // over everything while the tooltip is shown; a touch closes it
  Ref<SceneObject> rewardTooltip, rewardContainer;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTabOpened() override;
  void Refresh();

  void OnToggleTab(int i);
  void OnMissionTab(bool isOn) {
    if (isOn) OnToggleTab(0);
  }
  void OnWordHuntTab(bool isOn) {
    if (!isOn) return;
    OnToggleTab(1);
    OnWordHuntBtnClick();
  }
  void ButtonInfo();
  void ButtonInfoWordHunt();
  void OnWordHuntBtnClick();
  void ButtonClaim();
  void GiftBox_OnClick();
  void OnScreenClick();
  void ShowTooltip(const std::string& content, const UiRect& place);

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();

 private:
  void OnUpdateQuest(Message&) { Refresh(); }
  void Show(const QuestPack& pack);
  void ShowLayout(bool hasMissions, bool hasWordHunt);
  Sequence sqTooltip_, bubble_;
};

// Says what missions are.
class QuestInfoPopup : public SVView {
 public:
  static void Show();
};
