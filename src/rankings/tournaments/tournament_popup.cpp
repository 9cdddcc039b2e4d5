/*
 * Leads the player through a tournament: its ranks, the gifts for stars and the card at its end.
 * OnSet clears and loads, Load asks for the tournament, and InitUI draws what came; after that a
 * countdown and the UpdateHomeTournament message keep it fresh. What is active doubles as state:
 * the pages, the result card and isOpening_ decide whether news may redraw the popup. Gifts go
 * through TouchGift to a bubble or to OpenGift, the chest through HideGetResult to TakeChest.
 */
#include "rankings/tournaments/tournament_popup.h"

#include "audio/audio_effect_manager.h"
#include "config/text/localization.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/tournament_samples.h"
#include "rankings/tournaments/tournament_texts.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(TournamentPopup) {
  using Popup = TournamentPopup;
  base<SVView>();
  field("title", &Popup::title).Required();
  field("textTimeLeft", &Popup::textTimeLeft).Required();
  field("textMilestone", &Popup::textMilestone).Required();
  field("textBetween", &Popup::textBetween).Required();
  field("waiting", &Popup::waiting).Required();
  field("known", &Popup::known).Required();
  field("between", &Popup::between).Required();
  field("failed", &Popup::failed).Required();
  field("loopList", &Popup::loopList).Required();
  field("myRank", &Popup::myRank).Required();
  // ShowMilestones reads personalRewardGifts and mileStoneTxt with the same index, so there must
  // be a text for every gift.
  field("personalRewardGifts", &Popup::personalRewardGifts).Required();
  field("mileStoneTxt", &Popup::mileStoneTxt).Required();
  field("progress", &Popup::progress).Required();
  field("bubble", &Popup::bubble).Required();
  field("placeHolder", &Popup::placeHolder).Required();
  field("rewardBg", &Popup::rewardBg).Required();
  field("rewardObj", &Popup::rewardObj).Required();
  field("burst", &Popup::burst).Required();
  field("getResultObj", &Popup::getResultObj).Required();
  field("resultBadge", &Popup::resultBadge).Required();
  field("resultTitle", &Popup::resultTitle).Required();
  field("resultText", &Popup::resultText).Required();
  field("resultButton", &Popup::resultButton).Required();
  method("OnClose", &Popup::OnClose);
  method("Load", &Popup::Load);
  method("ShowInfoTournament", &Popup::ShowInfoTournament);
  method("TouchGift", &Popup::TouchGift);
  method("HideGetResult", &Popup::HideGetResult);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleFailed", &Popup::ShowSampleFailed);
  method("ShowSampleEnd", &Popup::ShowSampleEnd);
  method("ShowSampleNoPrize", &Popup::ShowSampleNoPrize);
  method("ShowSampleGift", &Popup::ShowSampleGift);
}

namespace {

constexpr float kResultMoves = 0.2f, kBubbleMoves = 0.2f, kBubbleStays = 2;  // seconds
// These go to setState and are compared with state() later, so they have to agree with the states
// set up in each gift's VisualState.
constexpr int kStillClosed = 0, kToBeClaimed = 1, kTaken = 2;                // of a gift

}  // namespace

// ---- Coming and going

void TournamentPopup::OnSet(const Any&) {
  Clear();
  Load();
}

// Takes away what an earlier showing may have left on top of the pages. The pages themselves are
// left to ShowPage.
void TournamentPopup::Clear() {
  getResultObj->SetActive(false);
  bubble->SetActive(false);
  rewardBg->object().SetActive(false);
  isOpening_ = false;
}

void TournamentPopup::OnEnabled() {
  SVView::OnEnabled();
  MessageBus::Hear(MessageBusType::UpdateHomeTournament, this, &TournamentPopup::OnNews);
}
// News redraws only a page at rest. On the waiting or failed page there is nothing to refresh, and
// InitUI under the result card or an opening gift would disturb what is moving there.
void TournamentPopup::OnNews(Message&) {
  if (IsShown() && !waiting->IsActive() && !failed->IsActive() && !getResultObj->IsActive() && !isOpening_)
    InitUI();
}

void TournamentPopup::OnClose() {
  // OpenGift still has to bring up the reward popup, so the popup stays until that is done.
  if (isOpening_) return;
  SVView::OnClose();
  MessageBus::Announce(Message(MessageBusType::UpdateHomeTournament));
}

void TournamentPopup::ShowInfoTournament() {
  SV_Root::Instance()->LoadPopup("TournamentInfoPopup");
}

// Exactly one page is active afterwards. OnNews, InitUI and ShowTime read these active flags, so
// pages should be changed only here.
void TournamentPopup::ShowPage(Page page) {
  waiting->SetActive(page == Page::Waiting);
  known->SetActive(page == Page::Known);
  between->SetActive(page == Page::Between);
  failed->SetActive(page == Page::Failed);
}

void TournamentPopup::Load() {
  // The countdown of the last showing would go on writing the time over the text emptied below.
  // InitUI starts a new one.
  StopRoutine(countdownCor);
  title->SetPlainText(TournamentName());
  textTimeLeft->SetText("");
  ShowPage(Page::Waiting);
  // The answer may come after the popup is gone, hence the Ref that is checked first. Every answer
  // but NoAnswer leads to InitUI.
  tournament().Check([self = Ref(this)](Tournament::Told told) {
    if (!self) return;
    if (told == Tournament::Told::NoAnswer) return self->ShowPage(Page::Failed);
    self->InitUI();
  });
}

// ---- What is seen

void TournamentPopup::InitUI() {
  const Tournament& its = tournament();
  title->SetPlainText(TournamentName());
  // This has to be read before ShowPage changes the active page. After Load the waiting page was
  // up, so isNews is false and the list moves to the player's place; a refresh of the known page
  // leaves the list where the player scrolled it.
  const bool isThere = !its.ranks.empty(), isNews = known->IsActive() && loopList->Count() > 0;
  ShowPage(isThere ? Page::Known : Page::Between);
  // InitUI runs again on each piece of news, and without this stop every run would add one more
  // countdown.
  StopRoutine(countdownCor);
  countdownCor = StartRoutine(Countdown());
  if (!isThere) return;

  const TournamentRankItemView::ShowGift showGift = [this](const auto& rewards, const UiRect& gift) {
    ShowBubble(rewards, gift);
  };
  // The callback takes showGift by value and asks tournament() anew, so it does not lean on the
  // locals of InitUI.
  const auto showRank = [this, showGift](int index) {
    const Tournament& now = tournament();
    SceneObject& row = loopList->Take("TournamentRank");
    row.Get<TournamentRankItemView>()->SetRankData(now.ranks[size_t(index)], now.PrizeOf(index), index,
                                                   showGift);
    return &row;
  };
  loopList->Show(int(its.ranks.size()), showRank, isNews);
  // A negative place means that the player is not among the ranks; then the own row is hidden and
  // the list does not move.
  const int own = its.OwnPlace();
  myRank->object().SetActive(own >= 0);
  if (own >= 0) {
    myRank->SetRankData(its.ranks[size_t(own)], its.PrizeOf(own), own, showGift);
    if (!isNews) loopList->MoveTo(own);
  }
  ShowMilestones();
  if (its.tournamentStatus > Tournament::kRunning && !its.isClaimed) ShowGetResult();
}

// Draws the gifts from the profile and the tournament, and is called again whenever a claim may
// have changed them. Gifts beyond the rewards that the tournament has are hidden.
void TournamentPopup::ShowMilestones() {
  const Tournament& its = tournament();
  const PlayerDataModel& player = Profile();
  for (size_t i = 0; i < personalRewardGifts.size(); ++i) {
    const bool isThere = i < its.personalRewards.size();
    personalRewardGifts[i]->object().SetActive(isThere);
    mileStoneTxt[i]->object().SetActive(isThere);
    if (!isThere) continue;
    const int stars = its.personalRewards[i].totalStar;
    mileStoneTxt[i]->SetText(std::to_string(stars));
    // Too few stars comes first, then the count of gifts already claimed. With 34 stars, one
    // claimed gift and steps at 10, 30 and 60, the first is taken (0 < 1), the second is to be
    // claimed (1 is not below 1) and the third is still closed.
    const int state = player.crownsTournament < stars         ? kStillClosed
                      : int(i) < player.claimedPersonalReward ? kTaken
                                                              : kToBeClaimed;
    personalRewardGifts[i]->setState(state);
    SceneObject& picture = *personalRewardGifts[i]->object().Find("Picture");
    // A swing from an earlier call would run on beside the new one, and a killed one leaves the
    // picture tilted. So both are cleared before the state decides whether it swings again.
    KillTweens(picture);
    picture.SetLocalRotation(0);
    if (state != kToBeClaimed) continue;
    constexpr float kSwing = 6, kSwingTime = 0.5f;
    picture.SetLocalRotation(-kSwing);
    TweenRotation(picture, kSwing, kSwingTime).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
  }
  progress->SetSilently(its.Progress());
  textMilestone->SetText(FillText("TournamentStars", {std::to_string(player.crownsTournament)}));
}

// This never ends by itself: Load, InitUI and OnDisabled stop it through countdownCor.
Routine TournamentPopup::Countdown() {
  while (true) {
    ShowTime();
    co_await Seconds(1);
  }
}

// What comes next is looked for here, too, but not while the chest waits.
void TournamentPopup::ShowTime() {
  (known->IsActive() ? textTimeLeft : textBetween)->SetText(TournamentTimeText(Tournament::Now()));
  if (!getResultObj->IsActive() && !isOpening_) tournament().LookAfter();
}

// ---- What a gift holds

void TournamentPopup::ShowBubble(const std::vector<QuestReward>& rewards, const UiRect& gift) {
  if (rewards.empty()) return;
  constexpr float kGap = 8, kMargin = 16;
  // The sequence of the last bubble would otherwise shrink this one while it is being read.
  bubbleMoves_.Kill();
  bubble->SetActive(true);
  bubble->SetLocalScale(1);
  ShowRewards(*placeHolder, rewards);
  // The card takes its size from its content, and the height is needed below to choose the side.
  ForceLayout(*bubble);
  // Above the gift, or below it where there is no room.
  UiRect& card = RectOf(*bubble);
  const auto corners = gift.WorldCorners();
  const Vec2 foot = bubble->parent()->ToLocal(corners[0]).XY(),
             top = bubble->parent()->ToLocal(corners[2]).XY();
  const Rect page = card.Parent()->Local();
  // With the page's top at 500, a gift's top at 300 and a card 200 high, 300 + 8 + 200 is 508, so
  // the card goes below.
  const bool isAbove = top.y + kGap + card.Height() < page.Top();
  // How far the card's middle may be from the page's middle. On a page 1080 wide a card of 400
  // gets 540 - 16 - 200 = 324, which leaves 16 at the edge. The card must not be wider than the
  // page less both margins, since std::clamp needs a lower bound that is not above the upper one.
  const float reach = page.width / 2 - kMargin - card.Width() / 2;
  // The pivot lies on the edge next to the gift, so the bubble unfolds from the gift and folds
  // back towards it.
  card.pivot = {0.5f, isAbove ? 0.0f : 1.0f};
  card.position = {std::clamp((foot.x + top.x) / 2 - page.Centre().x, -reach, reach),
                   (isAbove ? top.y + kGap : foot.y - kGap) - page.Centre().y};
  bubble->SetLocalScale(Vec2{1, 0});
  bubbleMoves_ = Sequence(*this);
  bubbleMoves_.Append(TweenScale(*bubble, Vec2{1, 1}, kBubbleMoves))
      .AppendInterval(kBubbleStays)
      .Append(TweenScale(*bubble, Vec2{1, 0}, kBubbleMoves));
}

void TournamentPopup::HideBubble() {
  bubbleMoves_.Kill();
  bubble->SetActive(false);
}

// ---- Gifts for stars

void TournamentPopup::TouchGift(int index) {
  const Tournament& its = tournament();
  // A negative index becomes a huge size_t, so this one comparison turns away both ends. A gift
  // already taken passes it but matches neither state below, and nothing happens.
  if (isOpening_ || size_t(index) >= its.personalRewards.size()) return;
  const VisualState& gift = *personalRewardGifts[size_t(index)];
  if (gift.state() == kToBeClaimed) return ButtonClaim_OnClick(index);
  if (gift.state() == kStillClosed)
    ShowBubble(its.personalRewards[size_t(index)].reward, RectOf(gift.object()));
}

void TournamentPopup::ButtonClaim_OnClick(int index) {
  std::vector<QuestReward> won = tournament().ClaimGifts(index);
  // Nothing won means only that the gifts are drawn again. Otherwise the rewards are moved into
  // the routine, which keeps them through its waits.
  won.empty() ? ShowMilestones() : void(StartRoutine(OpenGift(index, std::move(won))));
}

// All of it is the player's by now.
Routine TournamentPopup::OpenGift(int index, std::vector<QuestReward> won) {
  constexpr float kFlies = 0.65f, kGrows = 2.8f, kGetsDark = 0.25f, kDark = 0.7f, kIsOpen = 0.6f,
                  kAboveMiddle = 0.05f;
  // From here until it is cleared, touches on gifts, closing, news and the look for what comes
  // next are all held back.
  isOpening_ = true;
  HideBubble();
  SceneObject& picture = *personalRewardGifts[size_t(index)]->object().Find("Picture");
  SceneObject& flying = rewardObj->object();
  rewardBg->object().SetActive(true);
  rewardBg->colour.a = 0;
  flying.SetActive(true);
  flying.SetPosition(picture.Position());
  flying.SetLocalScale(1);
  rewardObj->sprite = picture.Get<Image>()->sprite;
  // The flying copy has taken over place and sprite, so the real picture hides until the copy is
  // gone.
  picture.SetActive(false);
  const Vec2 middle{0, RectOf(rewardBg->object()).Height() * kAboveMiddle};
  TweenLocalPosition(flying, {middle.x, middle.y}, kFlies);
  TweenScale(flying, kGrows, kFlies);
  // The delay is 0.65 - 0.25 = 0.4 seconds, so the dark is complete just as the gift arrives.
  TweenAlpha(*rewardBg, kDark, kGetsDark).SetDelay(kFlies - kGetsDark);
  co_await Seconds(kFlies);
  burst->object().SetPosition(flying.Position());
  burst->Play();
  flying.SetActive(false);
  AudioEffectManager::Instance()->PlayOpenBoxEffect();
  co_await Seconds(kIsOpen);
  // The picture is back before ShowMilestones draws the gift in its new state, and the lock is off
  // before the reward popup comes.
  picture.SetActive(true);
  rewardBg->object().SetActive(false);
  isOpening_ = false;
  ShowMilestones();
  SV_Root::Instance()->LoadPopup("TournamentRewardPopup", RewardPopupData{.data = std::move(won)});
  if (Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI)
    MessageBus::Announce(Message(MessageBusType::HideTournamentCard));
}

// ---- The end

void TournamentPopup::ShowGetResult() {
  const Tournament& its = tournament();
  // OwnPlace counts from 0 and is negative for none, so 0 here stands for no place: the badge is
  // hidden and the title only says that it is over.
  const int place = its.OwnPlace() + 1;
  resultBadge->object().SetActive(place > 0);
  resultBadge->Show(place);
  resultTitle->SetText(place > 0 ? TournamentPlaceText(place) : Localization::Get("TournamentOver"));
  resultText->SetText(its.hasChest ? Localization::Get("TournamentChestWaits")
                                   : Localization::Get("TournamentNoPrize"));
  SayOnButton(its.hasChest ? "TournamentOpenChest" : "OK");
  getResultObj->SetActive(true);
  // A card that is still closing would be switched off at the end of its tween. This matters when
  // TakeChest brings the card back after a quick failure.
  KillTweens(*getResultObj);
  getResultObj->SetLocalScale({});
  TweenScale(*getResultObj, 1, kResultMoves);
}

void TournamentPopup::SayOnButton(const char* key) {
  resultButton->key = key;
  resultButton->OnLocalize();
}

// Closes the card in either case, and goes on to claim only if there is a chest.
void TournamentPopup::HideGetResult() {
  KillTweens(*getResultObj);
  TweenScale(*getResultObj, 0, kResultMoves).OnComplete([this] { getResultObj->SetActive(false); });
  if (!tournament().hasChest) return;
  Cantrels::SceneManager::Instance()->SetLoadingVisible("tournament", true);
  tournament().ClaimChest([self = Ref(this)](Tournament::Told told) {
    // The loading sign is taken away before self is checked, so it does not stay when the popup is
    // gone.
    Cantrels::SceneManager::Instance()->SetLoadingVisible("tournament", false);
    if (self) self->TakeChest(told);
  });
}

void TournamentPopup::TakeChest(Tournament::Told told) {
  if (told == Tournament::Told::NoAnswer) {
    // ShowGetResult writes its own text and button, so the words of the failure have to come after
    // it.
    ShowGetResult();
    resultText->SetText(Localization::Get("TournamentFailedText"));
    return SayOnButton("TryAgain");
  }
  // It may have come while the player was at home.
  if (!Tournament::Untold().reward.empty()) return void(tournament().ShowReward());
  const char* const text = told == Tournament::Told::OpenedBefore ? "ChestOpened" : "1174";
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                           .title = Localization::Get("325"),
                                                           .content = Localization::Get(text)});
}

// ---- Samples

void TournamentPopup::ShowSampleOf(int place, const std::string& name, int score) {
  // Goes past Load, so the waiting page is not shown and Check is not called.
  ShowTournamentForSample(place, name, score);
  Clear();
  InitUI();
}
void TournamentPopup::ShowSample() {
  ShowSampleOf(7, "Clara", 48200);
}
void TournamentPopup::ShowSampleLong() {
  ShowSampleOf(12, "WWWWWWWWWWWWWWW", 9876543);
}
void TournamentPopup::ShowSampleEmpty() {
  ShowSample();
  // Without ranks the second InitUI goes to the page between tournaments.
  tournament().ranks.clear();
  InitUI();
}
void TournamentPopup::ShowSampleFailed() {
  ShowSample();
  ShowPage(Page::Failed);
}
// The sample's tournament is still running, so InitUI does not bring up the card and it is called
// for directly.
void TournamentPopup::ShowSampleEnd() {
  ShowSample();
  tournament().hasChest = true;
  ShowGetResult();
}
void TournamentPopup::ShowSampleNoPrize() {
  ShowSample();
  ShowGetResult();
}
void TournamentPopup::ShowSampleGift() {
  ShowSample();
  // The third gift needs 60 stars and the sample has 34, so TouchGift shows the bubble and claims
  // nothing.
  constexpr int kRichest = 2;
  TouchGift(kRichest);
}
