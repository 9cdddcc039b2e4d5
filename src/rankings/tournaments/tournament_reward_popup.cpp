// What was won, one thing after the other; for a place in a tournament out of a chest. All of it is the
// player's before this opens.

#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/tournament_rows.h"
#include "rewards/gift_chest.h"

// OnSet lays out all of it with the rewards and the button at scale zero, and StartShowReward
// makes them visible. For a place the chest opens first; then the rewards rise in order and the
// button comes last. Until the button has begun to grow, the back key does nothing.
class TournamentRewardPopup : public SVView {
 public:
  Ref<TextOrv> titleText, rankTxtObj;
  Ref<TournamentBadge> rankObj;
  Ref<GiftChest> tourRewardAnim;  // the richest chest is that of the first place
  Ref<SceneObject> grid, claimBtn;

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnKeyBack() override;
  void OnClose() override;

  void ShowSample() { ShowSampleOf({.data = {{QuestRewardType::SHIELD, 1}}, .rank = 0}); }
  void ShowSampleLong();
  void ShowSampleChest();

 private:
  Routine StartShowReward();
  void ShowSampleOf(const RewardPopupData& data);

  // A copy of its own, because StartShowReward reads it again after its waits.
  RewardPopupData shown_;
  // Set when StartShowReward begins and cleared by OnSet, so that OnAfterShow does not start the
  // same showing twice.
  bool isOpened_ = false;
  // The "Content" inside each reward, not the reward itself: only the inner part is scaled.
  std::vector<Ref<SceneObject>> allRewards;
};

DESCRIBE(TournamentRewardPopup) {
  using Popup = TournamentRewardPopup;
  base<SVView>();
  field("titleText", &Popup::titleText).Required();
  field("rankTxtObj", &Popup::rankTxtObj).Required();
  field("rankObj", &Popup::rankObj).Required();
  field("tourRewardAnim", &Popup::tourRewardAnim).Required();
  field("grid", &Popup::grid).Required();
  field("claimBtn", &Popup::claimBtn).Required();
  method("OnClose", &Popup::OnClose);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleChest", &Popup::ShowSampleChest);
}

namespace {

constexpr int kOfPlace = 1;  // the type of what a chest brings

// Reads the name kept with the untold reward, or else the one in the preferences. It has to be
// called before OnSet empties Untold().
std::string TournamentOfReward() {
  const std::string& its = Tournament::Untold().name;
  return its.empty() ? preferences().GetText(Tournament::OLD_TOUR_NAME) : its;
}

int ChestOf(const GiftChest& chest, int rank) {
  // The chests stand in the opposite order to the classes of places. With five closed chests,
  // class 0 asks for 5 - 1 - 0 = 4, the last one, and class 4 asks for 0.
  return chest.Step(int(chest.closed.size()) - 1 - Tournament::ClassOf(rank));
}

}  // namespace

void TournamentRewardPopup::OnSet(const Any& data) {
  shown_ = data.Or(RewardPopupData());
  // Invalid rewards go before anything is counted, or they would take a cell and could make the
  // grid crowded.
  std::erase_if(shown_.data, [](const QuestReward& one) { return one.type == QuestRewardType::INVALID; });
  const bool isOfPlace = shown_.type == kOfPlace;
  titleText->SetText(Localization::Get(isOfPlace ? "1428" : "1427"));
  const std::string name = isOfPlace ? TournamentOfReward() : "";
  if (isOfPlace) {
    // The reward counts as told from here on, and this is saved before the chest moves. If the
    // game ends during the showing, it is not told a second time. Name and rewards were copied
    // above, so they outlast this.
    Tournament::Untold() = {};
    Profile().NeedSaveOnly();
    PlayerDataService::Instance()->Save();
  }
  rankTxtObj->object().SetActive(isOfPlace);
  rankTxtObj->SetPlainText(name.empty() ? Localization::Get("TournamentYourRank") : name);
  rankObj->object().SetActive(isOfPlace && shown_.rank > 0);
  rankObj->Show(shown_.rank);
  tourRewardAnim->object().SetActive(isOfPlace);
  tourRewardAnim->Close(ChestOf(*tourRewardAnim, shown_.rank));
  isOpened_ = false;
  allRewards.clear();
  constexpr size_t kBesideChest = 3, kAlone = 6;
  constexpr float kSmall = 0.75f, kBelowChest = -95;
  // Four rewards beside a chest are more than 3 and go into four columns at 0.75; the same four
  // alone stay in three columns at full size. Exactly 3 or 6 still count as few.
  const bool isCrowded = shown_.data.size() > (isOfPlace ? kBesideChest : kAlone);
  grid->Get<GridLayout>()->columns = isCrowded ? 4 : 3;
  grid->SetLocalScale(isCrowded ? kSmall : 1);
  RectOf(*grid).position.y = isOfPlace ? kBelowChest : 0;
  for (SceneObject* const reward : ShowRewards(*grid, shown_.data)) {
    allRewards.push_back(*reward->Find("Content"));
    allRewards.back()->SetLocalScale({});
  }
  claimBtn->SetLocalScale({});
  // OnAfterShow comes with the opening of the view, so data set on a view already open has to
  // start the showing here.
  if (ViewState == quillet::sv2::SVState::Ready) StartRoutine(StartShowReward());  // it is shown already
}

void TournamentRewardPopup::OnAfterShow() {
  SVView::OnAfterShow();
  if (!isOpened_) StartRoutine(StartShowReward());
}

Routine TournamentRewardPopup::StartShowReward() {
  constexpr double kChestWaits = 1;  // seconds
  constexpr float kRises = 0.4f;
  isOpened_ = true;
  if (shown_.type == kOfPlace) {
    co_await Seconds(kChestWaits);
    const std::function<void()> ring = [] { AudioEffectManager::Instance()->PlayOpenBoxEffect(); };
    co_await tourRewardAnim->Open(ChestOf(*tourRewardAnim, shown_.rank), ring);
  }
  // Without showAnim the steps take no time, but rewards and button still go through the same
  // sequence. The wait for the chest is not shortened by it.
  const float time = shown_.showAnim ? kRises : 0;
  Sequence rising(*this);
  for (const Ref<SceneObject>& reward : allRewards) {
    // A reward may have gone while the chest was opening, so each Ref is checked before it is
    // used.
    if (reward) rising.Append(TweenScale(*reward, 1, time).SetEase(Ease::OutBack));
  }
  rising.Append(TweenScale(*claimBtn, 1, time).SetEase(Ease::OutBack));
}

void TournamentRewardPopup::OnKeyBack() {
  // The button has scale zero until its turn at the end of the sequence, so the back key cannot
  // skip the chest or the rewards.
  if (claimBtn->LocalScale().x > 0) OnClose();
}
void TournamentRewardPopup::OnClose() {
  SVView::OnClose();
  MessageBus::Announce(Message(MessageBusType::CloseRewardTournament));
}

// ---- Samples

void TournamentRewardPopup::ShowSampleOf(const RewardPopupData& data) {
  OnSet(data);
  StartRoutine(StartShowReward());
}
void TournamentRewardPopup::ShowSampleLong() {
  using enum QuestRewardType;
  ShowSampleOf(
      {.data = {{SONG_SHARD, 120},
                {MULTIPLIER, 3},
                {CHECKPOINT, 2},
                {SHIELD, 12},
                {INF_MULTIPLIER, 30},
                {INF_CHECKPOINT, 30},
                {INF_SHIELD, 30},
                {.type = SONGS, .quantity = 1, .songs = "Twelve variations on Ah! vous dirai-je, maman"}}});
}
void TournamentRewardPopup::ShowSampleChest() {
  using enum QuestRewardType;
  ShowSampleOf({.type = kOfPlace,
                .data = {{SHIELD, 10},
                         {.type = SONGS,
                          .quantity = 3,
                          .songs = "Greensleeves, Rage over a Lost Penny, Prelude in A major"}},
                .rank = 1});
}
