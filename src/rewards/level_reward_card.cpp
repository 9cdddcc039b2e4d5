/*
 * Shows the gift of one level as a card, lets the player take it, in some cases after a video, and
 * reports when it was seen. InitUIWithLevel finds the row and Draw sets the looks by state; a tap
 * leads through Claim to ClaimReward, which takes the gift and announces the amounts through
 * onClaimed. LevelRewardInfo creates the card and can move it on to the next gift. Since one card
 * may serve several levels in turn, code that resumes after a wait compares levels before touching
 * it.
 */
#include "rewards/level_reward_card.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "ui/text/fill_text.h"

DESCRIBE(LevelRewardItemUGUI) {
  using Card = LevelRewardItemUGUI;
  field("lbDiamonds", &Card::lbDiamonds).Required();
  field("lbCoins", &Card::lbCoins).Required();
  field("lbLevelUnlock", &Card::lbLevelUnlock).Required();
  field("song", &Card::song).Required();
  field("openObj", &Card::openObj).Required();
  field("tipsLocksObj", &Card::tipsLocksObj).Required();
  field("txtOpen", &Card::txtOpen).Required();
  field("txtOpenWithAds", &Card::txtOpenWithAds).Required();
  field("notifiObj", &Card::notifiObj);
  field("stateGift", &Card::stateGift);
  field("opacity", &Card::opacity);
  field("touchZoneVS", &Card::touchZoneVS);
  method("ClaimBtnTap", &Card::ClaimBtnTap);
  method("ShowSample", &Card::ShowSample);
  method("ShowSampleEmpty", &Card::ShowSampleEmpty);
  method("ShowSampleLong", &Card::ShowSampleLong);
}
DESCRIBE(LevelRewardItem) {
  base<LevelRewardItemUGUI>();
  field("gift", &LevelRewardItem::gift).Required();
  field("circle", &LevelRewardItem::circle).Required();
  field("lbContinueItem", &LevelRewardItem::lbContinueItem).Required();
}
DESCRIBE(LevelRewardInfo) {
  field("link", &LevelRewardInfo::link);
  field("itemLevelReward", &LevelRewardInfo::itemLevelReward);
}

using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr float kTakenAlpha = 0.7f;
constexpr double kTakenIsSeen = 1.2;       // seconds
constexpr float kScrolledIntoView = 0.6f;  // in the world
constexpr int kFirstSeenLevel = 3;         // is reported without being scrolled to, once
struct SeenLevelReward {
  bool wasSeen = false;
};

}  // namespace

bool LevelRewardItemUGUI::IsOpenedByAd() const {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_TEST_GET_LEVELREAWRD_WITH_ADS_AUG2) != -1;
}

void LevelRewardItemUGUI::InitUIWithLevel(int level) {
  // Stays false if the row is missing, and then neither a tap nor the report of being seen gets
  // anywhere.
  isInitData = false;
  const auto table = ConfigManager::Instance()->config_level_reward;
  rewardModel = table ? table->GetLevelRewardByLevel(level) : nullptr;
  if (!rewardModel) return LogError("null reward with level : " + std::to_string(level));
  // The optional is opened unchecked, so GiftOfLevel has to give a value for every level that has
  // a row in the table.
  ShowGift(*GiftOfLevel(level));
  UpdateUIWithStateReward(level);
  if (touchZoneVS)
    touchZoneVS->SetState(AbtestController::Instance()->GetOptionAb(ABName::AB_TOUCH_ZONE_BTN_PLAY) + 1);
  isInitData = true;
}

void LevelRewardItemUGUI::ShowGift(const LevelGift& gift) {
  lbDiamonds->SetText("+" + std::to_string(gift.diamonds));
  lbCoins->SetText("+" + std::to_string(gift.coins));
  song->object().SetActive(gift.song != nullptr);
  if (gift.song) song->SetPlainText(gift.song->songName);
}

void LevelRewardItemUGUI::UpdateUIWithStateReward(int level) {
  Draw(PlayerDataService::Instance()->GetStateLevelReward(level), level);
}

void LevelRewardItemUGUI::Draw(RewardLevelState state, int level) {
  currentStateReward = state;
  const bool isTaken = state == RewardLevelState::Claimed, isReady = state == RewardLevelState::Unlock;
  openObj->SetActive(isReady);
  tipsLocksObj->SetActive(state == RewardLevelState::Lock);
  txtOpen->SetActive(!IsOpenedByAd());
  txtOpenWithAds->SetActive(IsOpenedByAd());
  if (notifiObj) notifiObj->SetActive(isReady);
  for (const Ref<Image>& part : opacity) part->colour.a = isTaken ? kTakenAlpha : 1;
  // This relies on order: the second image in opacity is the one whose sprite changes, and
  // stateGift holds the untaken picture first and the taken one second. With fewer than two
  // entries at() throws.
  opacity.at(1)->sprite = stateGift.at(isTaken ? 1 : 0);
  lbLevelUnlock->SetText(isTaken   ? Localization::Get("541")
                         : isReady ? Localization::Get("540")
                                   : FillText("636", "[level]", std::to_string(level)));
}

// ---- Taking it

void LevelRewardItemUGUI::ClaimBtnTap() {
  if (!isInitData || currentStateReward != RewardLevelState::Unlock || isClaiming_) return;
  if (!IsOpenedByAd()) return Claim();
  // A reward may come late, when the card is gone or its list uses it for another level.
  const auto watched = [self = Ref(this), level = rewardModel->level](RewardVideoResult result) {
    // The state is asked for again because the gift may have been taken while the video ran.
    if (result != RewardVideoResult::FINISH_REWARD_ADS ||
        PlayerDataService::Instance()->GetStateLevelReward(level) != RewardLevelState::Unlock)
      return;
    const bool isShown = self && self->rewardModel && self->rewardModel->level == level;
    // Only a card that is active and still on this level plays the opening. Otherwise the gift is
    // taken straight away, without sound or announcement.
    if (isShown && self->IsActing()) return self->Claim();
    TakeGiftOfLevel(level);
    // If the card was tapped at level 5 and shows level 8 by now, gift 5 is still taken but the
    // card is left as it is.
    if (isShown) self->UpdateUIWithStateReward(level);
  };
  AdHelper::Instance()->Ask(
      {.type = TypeReward::AbLevelReward, .placementId = "Levelreward", .answer = watched});
}

void LevelRewardItemUGUI::Claim() {
  // Set before the routine starts, because the state remains Unlock during the opening delay and a
  // second tap would otherwise get through.
  isClaiming_ = true;
  openObj->SetActive(false);
  StartRoutine(ClaimReward());
}

Routine LevelRewardItemUGUI::ClaimReward() {
  const int level = rewardModel->level;  // a list may soon use the card for another
  co_await Seconds(SecondsToOpen());
  const std::optional<LevelGift> gift = TakeGiftOfLevel(level);
  // Cleared whether or not there was a gift, so the card can serve another level.
  isClaiming_ = false;
  if (rewardModel && rewardModel->level == level) UpdateUIWithStateReward(level);
  // With nothing taken there is no sound, and listeners hear of no amounts.
  if (!gift) co_return;
  AudioEffectManager::Instance()->PlayOpenBoxEffect();
  onClaimed(gift->coins, gift->diamonds);
}

// ---- Whether the player has seen it

void LevelRewardItemUGUI::OnEnabled() {
  // A claim cut short could have left this set, and the card would then ignore taps for good.
  isClaiming_ = false;
  StartRoutine(WatchForSeen());
}

Routine LevelRewardItemUGUI::WatchForSeen() {
  co_await NextFrame();  // it gets its level first
  if (!isInitData || currentStateReward != RewardLevelState::Unlock) co_return;
  const int level = rewardModel->level;
  // The exchange is reached only for level 3, so other levels don't use up the flag. The first
  // such card in a run is reported at once; later ones have to move, like the rest.
  if (level != kFirstSeenLevel || std::exchange(PerRun<SeenLevelReward>().wasSeen, true)) {
    // Being seen is judged by movement: the place is checked every half second until the card is
    // more than 0.6 away from where it began.
    const Vec2 begin = object().Position().XY();
    while ((object().Position().XY() - begin).Length() <= kScrolledIntoView) co_await Seconds(0.5);
  }
  AnalyticsHelper::Instance().LogNormalAnalytic("LevelReward_Seen", "level", level);
}

// ---- Samples

void LevelRewardItemUGUI::ShowSample() {
  // A song with only a name will do, as ShowGift reads nothing else of it.
  const auto won = std::make_shared<ConfigSongDataItem>();
  won->songName = "Clair de lune";
  ShowGift({.diamonds = 10, .coins = 200, .song = won});
  Draw(RewardLevelState::Unlock, 5);
}
void LevelRewardItemUGUI::ShowSampleEmpty() {
  ShowGift({.diamonds = 10, .coins = 200});
  Draw(RewardLevelState::Lock, 30);
}
void LevelRewardItemUGUI::ShowSampleLong() {
  const auto won = std::make_shared<ConfigSongDataItem>();
  won->songName = "Twelve variations on Ah! vous dirai-je, maman";
  ShowGift({.diamonds = 50'000, .coins = 1'000'000, .song = won});
  Draw(RewardLevelState::Claimed, 30);
}

// ---- That of the older list

void LevelRewardItem::OnEnabled() {
  LevelRewardItemUGUI::OnEnabled();
  StartRoutine(Beckon());
}

void LevelRewardItem::Draw(RewardLevelState state, int level) {
  LevelRewardItemUGUI::Draw(state, level);
  circle->SetActive(state != RewardLevelState::Claimed);
  // Samples call Draw without a row, so rewardModel can be null here.
  const bool hasContinues = rewardModel && ConfigManager::Instance()->configsFrb->isContinueByContinueItem;
  lbContinueItem->object().SetActive(hasContinues);
  if (hasContinues) lbContinueItem->SetText("+" + std::to_string(rewardModel->continue_item));
}

Routine LevelRewardItem::Beckon() {
  constexpr float kHop = 10, kUp = 0.15f, kGlow = 0.6f;
  while (true) {
    // A new random pause in each round keeps several cards from hopping in step.
    const float pause = Dice().Range(3.0f, 6.0f);
    co_await Seconds(pause);
    // Two loops, there and back: up by 10 in 0.15 seconds and down in the same time.
    TweenNumber(*gift, 0, kHop, kUp, [rect = &RectOf(*gift)](float y) { rect->position.y = y; })
        .SetEase(Ease::OutQuad)
        .SetLoops(2, Loop::BackAndForth);
    TweenNumber(*circle, kGlow, 0, 1, [glow = circle->Get<Image>()](float alpha) { glow->colour.a = alpha; });
  }
}

// ---- Its place

void LevelRewardInfo::Init(int levelFocus) {
  // The card is made at the first call and reused afterwards. The listener is added in the same
  // branch, so one claim is never heard twice.
  if (!itemLevelReward) {
    const Ref<Template> card = LoadResource<Template>(link);
    // Nothing is kept after a failed load, so the next call tries again.
    if (!card) return LogWarning("There is no card at " + link);
    itemLevelReward = Instantiate(*card, &object()).Get<LevelRewardItemUGUI>();
    itemLevelReward->onClaimed.Add(this, &LevelRewardInfo::OnClaimed);
  }
  itemLevelReward->InitUIWithLevel(levelFocus);
}

bool LevelRewardInfo::ShowNext() {
  const auto table = ConfigManager::Instance()->config_level_reward;
  const auto next = table ? table->NextFor(Profile().Level()) : nullptr;
  object().SetActive(next != nullptr);
  // Set only here: a place that was merely given a level through Init stays on it after a claim.
  showsNext_ = next != nullptr;
  if (next) Init(next->level);
  return next != nullptr;
}

void LevelRewardInfo::OnClaimed(int, int) {
  // The delay leaves the card in its claimed state for 1.2 seconds before the next gift replaces
  // it.
  if (showsNext_) CallLater(kTakenIsSeen, [this] { ShowNext(); }, {.owner = this});
}
