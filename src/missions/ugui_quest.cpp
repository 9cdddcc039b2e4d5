/*
 * Runs a page shared by missions and the word hunt, each with a header and a body; OnToggleTab
 * shows one pair, and the tabs appear only when both are in use. OnEnabled listens for UpdateQuest
 * and calls Refresh, which draws the pack in force into rows, indicators and header. Explanations
 * and the box's rewards come up as bubbles, each with its own sequence, sqTooltip_ or bubble_,
 * which is killed before a new one starts and when the page is disabled.
 */
#include "missions/ugui_quest.h"

#include "actions/home_questions.h"
#include "analytics/word_hunt_events.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "missions/open_mission_gift_box.h"
#include "missions/quest_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(UGUI_Quest) {
  using Tab = UGUI_Quest;
  field("row", &Tab::row).Required();
  field("transformListQuestItems", &Tab::transformListQuestItems).Required();
  field("indicators", &Tab::indicators).Required();
  field("headerState", &Tab::headerState).Required();
  field("completed", &Tab::completed).Required();
  field("headerMission", &Tab::headerMission).Required();
  field("bodyMission", &Tab::bodyMission).Required();
  field("headerWordHunt", &Tab::headerWordHunt).Required();
  field("bodyWordHunt", &Tab::bodyWordHunt).Required();
  field("topBar", &Tab::topBar).Required();
  field("missionTab", &Tab::missionTab).Required();
  field("wordHuntTab", &Tab::wordHuntTab).Required();
  field("tooltip", &Tab::tooltip).Required();
  field("screenBtn", &Tab::screenBtn).Required();
  field("rewardTooltip", &Tab::rewardTooltip).Required();
  field("rewardContainer", &Tab::rewardContainer).Required();
  method("OnMissionTab", &Tab::OnMissionTab);
  method("OnWordHuntTab", &Tab::OnWordHuntTab);
  method("ButtonInfo", &Tab::ButtonInfo);
  method("ButtonInfoWordHunt", &Tab::ButtonInfoWordHunt);
  method("ButtonClaim", &Tab::ButtonClaim);
  method("GiftBox_OnClick", &Tab::GiftBox_OnClick);
  method("OnScreenClick", &Tab::OnScreenClick);
  method("ShowSample", &Tab::ShowSample);
  method("ShowSampleLong", &Tab::ShowSampleLong);
  method("ShowSampleEmpty", &Tab::ShowSampleEmpty);
}

DESCRIBE(QuestInfoPopup) {
  base<SVView>();
}

namespace {
constexpr float kBubble = 0.25f, kTooltipStays = 3;  // seconds
constexpr float kRewardsOpen = 0.2f, kRewardsStay = 2;
}  // namespace

void UGUI_Quest::OnCreated() {
  const bool hasMissions = QuestManager::IsUsed();
  ShowLayout(hasMissions, ABTestManager::Instance()->ABTestWordHunt().enabled);
  OnToggleTab(hasMissions ? 0 : 1);
}

// Two pages have tabs, which move both down.
void UGUI_Quest::ShowLayout(bool hasMissions, bool hasWordHunt) {
  const bool hasTabs = hasMissions && hasWordHunt;
  const float room = RectOf(*topBar).Height();
  // The shift below is relative, so it may run only when the state changes; whether topBar is
  // active tells where the parts stand now. Called twice with the same answer, it would otherwise
  // move them twice.
  if (hasTabs == topBar->IsActive()) return;
  topBar->SetActive(hasTabs);
  for (const Ref<SceneObject>& part : {headerMission, bodyMission, headerWordHunt, bodyWordHunt}) {
    UiRect& rect = RectOf(*part);
    const float top = rect.OffsetMax().y + (hasTabs ? -room : room);
    // A stretched part keeps its lower edge and changes height; any other keeps its height and
    // moves as a whole. With a bar 100 high, a top of 0 goes to -100, and back when the tabs go.
    const bool isStretched = rect.anchorMin.y != rect.anchorMax.y;
    rect.SetOffsets({rect.OffsetMin().x, isStretched ? rect.OffsetMin().y : top - rect.Height()},
                    {rect.OffsetMax().x, top});
  }
}

void UGUI_Quest::OnToggleTab(int i) {
  headerMission->SetActive(i == 0);
  bodyMission->SetActive(i == 0);
  headerWordHunt->SetActive(i == 1);
  bodyWordHunt->SetActive(i == 1);
}

void UGUI_Quest::OnEnabled() {
  if (!QuestManager::IsUsed()) return;
  MessageBus::Hear(MessageBusType::UpdateQuest, this, &UGUI_Quest::OnUpdateQuest);
  Refresh();
}
void UGUI_Quest::OnDisabled() {
  sqTooltip_.Kill();
  bubble_.Kill();
  // The killed sequences would have closed the bubbles, so they are hidden here, or they would
  // still be open on the next visit.
  for (const Ref<SceneObject>& hidden : {Ref(tooltip->object()), screenBtn, rewardTooltip})
    hidden->SetActive(false);
}

// The first visit explains what missions are, later ones have what the word hunt brings.
void UGUI_Quest::OnTabOpened() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // With missions off the exchange isn't reached, so the flag stays as it was and the explanation
  // can still come once they are on. Otherwise the flag is set in the same step that reads it, and
  // saved below before the popup opens.
  if (!QuestManager::IsUsed() || std::exchange(Profile().isQuestTutDone, true))
    return AskedByHome().openWordHuntNews();
  AnalyticsHelper::Instance().LogNormal("mission_info_first_shown");
  player.ForceSave(true);
  QuestInfoPopup::Show();
  MessageBus::Announce(Message(MessageBusType::UpdateQuest));
}

void UGUI_Quest::Refresh() {
  if (const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests()) Show(*pack);
}

void UGUI_Quest::Show(const QuestPack& pack) {
  std::vector<QuestItemView*> rows = transformListQuestItems->GetAllInChildren<QuestItemView>(true);
  // Rows are added when short and hidden when too many, never destroyed, so a later pack can use
  // them again.
  while (rows.size() < pack.quests.size()) {
    QuestItemView& made = *Instantiate(*row, &*transformListQuestItems).Get<QuestItemView>();
    made.showDesc = [this](const std::string& text, const UiRect& place) { ShowTooltip(text, place); };
    rows.push_back(&made);
  }
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->object().SetActive(i < pack.quests.size());
    if (i < pack.quests.size()) rows[i]->Set(pack.quests[i]);
  }
  // Lights as many as are complete, from the first on, whichever missions they are: with the first
  // and third done, indicators one and two are lit.
  for (size_t i = 0; i < indicators.size(); ++i) indicators[i]->SetActive(int(i) < pack.NumCompleted());
  headerState->SetState(pack.IsCompleted() ? 1 : 0);
  completed->SetText(
      FillText("QuestsDone", {std::to_string(pack.NumCompleted()), std::to_string(pack.quests.size())}));
}

// ---- Buttons

void UGUI_Quest::ButtonInfo() {
  QuestInfoPopup::Show();
}
void QuestInfoPopup::Show() {
  // Logged for the button and for the first visit alike; the latter has logged its own event
  // before.
  AnalyticsHelper::Instance().LogNormal("mission_info_shown");
  SV_Root::Instance()->LoadPopup("QuestInfo");
}

void UGUI_Quest::ButtonInfoWordHunt() {
  SV_Root::Instance()->LoadPopup("WordHuntInfoPopup");
}
void UGUI_Quest::OnWordHuntBtnClick() {
  WordHuntEventTracking::LogWordHuntClick();
}

void UGUI_Quest::ButtonClaim() {
  // Needs no check here, as ClaimReward does nothing for a pack that isn't complete.
  QuestManager::Instance()->ClaimReward("mission");
}

void UGUI_Quest::GiftBox_OnClick() {
  const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests();
  if (!pack) return;
  std::vector<QuestReward> rewards = pack->Rewards();
  if (rewards.empty()) return;
  ShowRewards(*rewardContainer, rewards);
  bubble_.Kill();
  rewardTooltip->SetActive(true);
  // Starts from nothing and takes 0.2 + 2 + 0.2 = 2.4 seconds in all. Another tap meanwhile starts
  // it afresh.
  rewardTooltip->SetLocalScale({});
  bubble_ = Sequence(*this);
  bubble_.Append(TweenScale(*rewardTooltip, 1, kRewardsOpen))
      .AppendInterval(kRewardsStay)
      .Append(TweenScale(*rewardTooltip, 0, kRewardsOpen));
}

// Above the button that asked for it, growing upwards.
void UGUI_Quest::ShowTooltip(const std::string& content, const UiRect& place) {
  constexpr float kFontSize = 19, kWidth = 460, kAbove = 12;
  sqTooltip_.Kill();
  SceneObject& card = tooltip->object();
  card.SetActive(true);
  // Back to full size before anything is measured, since an earlier closing leaves the card flat.
  card.SetLocalScale({1, 1});
  tooltip->Say(content, kFontSize, kWidth);
  const Canvas& canvas = *object().GetInParents<Canvas>();
  const Rect button = OutlineOn(canvas, place).Around();
  // The height is read after the text is in. With the button's top at 300 and a card 80 high, the
  // middle is at 300 + 12 + 40 = 352, which leaves the gap of 12 below the card.
  const Vec2 middle{button.Centre().x, button.Top() + kAbove + RectOf(card).Height() / 2};
  tooltip->StandAt(canvas, middle, button);
  RectOf(card).position -= OutlineOn(canvas, *RectOf(card).Parent()).centre;
  // Flattened only now that the place is worked out; the sequence below unfolds it from its middle
  // line.
  card.SetLocalScale({1, 0});
  screenBtn->SetActive(true);
  sqTooltip_ = Sequence(*this);
  sqTooltip_.Append(TweenScale(card, Vec2{1, 1}, kBubble)).AppendInterval(kTooltipStays).AppendCall([this] {
    OnScreenClick();
  });
}

// Comes from a click, or from the tooltip's own sequence after 0.25 + 3 seconds. Killing that
// sequence first keeps opening and closing from pulling at the scale together. screenBtn goes at
// once, the card only when it has folded up.
void UGUI_Quest::OnScreenClick() {
  sqTooltip_.Kill();
  screenBtn->SetActive(false);
  sqTooltip_ = Sequence(*this);
  sqTooltip_.Append(TweenScale(tooltip->object(), Vec2{1, 0}, kBubble))
      .AppendCall([card = Ref(tooltip->object())] {
        // Runs later, when the card may be gone, hence the Ref that is held and tested instead of
        // a plain reference.
        if (card) card->SetActive(false);
      });
}

// ---- Samples

void UGUI_Quest::ShowSample() {
  // Samples take the same way as the real page, through ShowLayout, OnToggleTab and Show, but with
  // a pack made up here, so the player's missions are neither needed nor changed.
  ShowLayout(true, false);
  OnToggleTab(0);
  Show({{{.questType = QuestType::PlaySong, .requirement = 2, .count = 2},
         {.questType = QuestType::CollectStar, .requirement = 10, .count = 4},
         {.questType = QuestType::Wishlist, .requirement = 1, .count = 1}}});
}
void UGUI_Quest::ShowSampleLong() {
  ShowLayout(true, true);
  OnToggleTab(0);
  Show({{{.questType = QuestType::AchieveScore, .requirement = 1234567, .count = 1234567},
         {.questType = QuestType::PlayQuickMatch, .requirement = 100, .count = 100},
         {.questType = QuestType::ReachAny3StarsInDays, .requirement = 7, .count = 7}}});
  ShowRewards(
      *rewardContainer,
      {{QuestRewardType::INF_MULTIPLIER, 3}, {QuestRewardType::CHECKPOINT, 12}, {QuestRewardType::SONGS, 1}});
  // No sequence is started, so this bubble stays open.
  rewardTooltip->SetActive(true);
}
void UGUI_Quest::ShowSampleEmpty() {
  // The word hunt alone: no tabs, and its page is number 1.
  ShowLayout(false, true);
  OnToggleTab(1);
}
