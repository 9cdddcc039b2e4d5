/*
 * Leads the player through full-screen ads to chests of songs. ShowProgressionFS chooses between a
 * plain ad, an immediate answer and the popup. In the popup OnSet counts the occasion through
 * ChestWay; Run then plays the step, waits for the ad, opens an owed chest if the visit is
 * rewardable, and waits until the songs are claimed. Progress and debt live in the profile's
 * owedForAds, so a chest reached in one visit can be opened in a later one. Finish or OnDestroyed
 * hands control back through Visit::Completed, whichever comes first.
 */
#include "rewards/ads/progression_fs_reward.h"

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/time/tween.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rewards/reward_songs.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ProgressionFSReward) {
  using Panel = ProgressionFSReward;
  base<SVView>();
  field("way", &Panel::way).Required();
  field("songsPage", &Panel::songsPage).Required();
  field("bar", &Panel::bar).Required();
  field("steps", &Panel::steps).Required();
  field("ahead", &Panel::ahead).Required();
  field("chest", &Panel::chest).Required();
  field("list", &Panel::list).Required();
  field("none", &Panel::none).Required();
  method("OnClaimBtnClicked", &Panel::OnClaimBtnClicked);
  method("ShowSample", &Panel::ShowSample);
  method("ShowSampleSongs", &Panel::ShowSampleSongs);
  method("ShowSampleLast", &Panel::ShowSampleLast);
}

namespace {

// Refers to the shared table itself, not to a copy, so what ShowSample writes there is seen by
// later calls.
const FSProgressionModel& ChestTable() {
  return ConfigManager::Instance()->configsFrb->fs_progression;
}

}  // namespace

// ---- The way

bool ChestWay::IsGood(const FSProgressionModel& chests) {
  const std::vector<int>& fs = chests.fs;
  // adjacent_find looks for a number not followed by a greater one: {3, 6, 10} passes, {3, 6, 6}
  // fails. Step, ShowWay and OpenSongs rely on this, as they call back() and index the lists
  // without a check of their own.
  return !fs.empty() && fs.size() == chests.songAmount.size() && fs[0] >= 1 &&
         std::ranges::adjacent_find(fs, std::greater_equal()) == fs.end();
}

// An owed chest counts as reached before it is opened, so it goes before lastChest. With four
// chests, lastChest 0 and chest 1 owed give next 2; after the last chest, or with -1 in both, next
// is 0.
ChestWay ChestWay::Now(const FSProgressionModel& chests) {
  const OwedForAds& kept = Profile().owedForAds;
  const int last = kept.chest >= 0 ? kept.chest : kept.lastChest;
  return {kept.occasions, last + 1 < int(chests.fs.size()) ? last + 1 : 0};
}

ChestWay ChestWay::Step(const FSProgressionModel& chests) {
  const std::vector<int>& fs = chests.fs;
  OwedForAds& kept = Profile().owedForAds;
  int& count = kept.occasions;
  // A new round begins only after the last number is passed: with {3, 6, 10, 15} the count may
  // stand at 15, and 16 becomes 1.
  if (++count > fs.back()) count -= fs.back();
  // The last chest whose number is not above count, or -1 before the first: 2 gives -1, 3 to 5
  // give 0, 6 gives 1.
  const int reached = int(std::ranges::upper_bound(fs, count) - fs.begin()) - 1;
  // At 4 and 5 chest 0 is still the one reached, and lastChest keeps it from being owed again once
  // it was opened. There is room for one debt, so a chest reached later replaces one that is still
  // unopened.
  if (reached >= 0 && reached != kept.lastChest) kept.chest = reached;
  Profile().NeedSave();
  ChestWay way = Now(chests);
  // Now already looks past a chest that was just reached. On the occasion that reaches it the
  // target stays, so the bar fills to 3/3 and doesn't jump to 3/6.
  if (reached >= 0 && fs[size_t(reached)] == count) way.next = reached;
  return way;
}

// An index left over from a longer table counts as none.
int ChestWay::Owed(const FSProgressionModel& chests) {
  const int owed = Profile().owedForAds.chest;
  return owed < int(chests.fs.size()) ? owed : -1;
}

void ChestWay::TakeOwed(const FSProgressionModel& chests) {
  const int taken = Owed(chests);
  if (taken < 0) return;
  OwedForAds& kept = Profile().owedForAds;
  kept.chest = -1;
  // After the last chest -1 is kept, so that chest 0 differs from lastChest and can be owed again
  // in the next round.
  kept.lastChest = taken + 1 == int(chests.fs.size()) ? -1 : taken;
}

// ---- The panel

void ProgressionFSReward::ShowProgressionFS(Visit visit) {
  // The table is checked here because OnSet and ShowWay index it unchecked once the popup opens.
  const bool hasChests = whoPlays().IsGrownUp() && ChestWay::IsGood(ChestTable());
  if (!hasChests && visit.isProgressionFlow)
    return AdHelper::Instance()->StartCoroutine_ShowFullAds({}, visit.placement, std::move(visit.Completed));
  const bool isOwed = hasChests && visit.rewardable && ChestWay::Owed(ChestTable()) >= 0;
  // Neither an ad nor a chest to show: the caller gets its answer at once, without a popup.
  if (!visit.isProgressionFlow && !isOwed) return visit.Completed();
  SV_Root::Instance()->LoadPopup("ProgressionFSReward", std::move(visit));
}

void ProgressionFSReward::OnSet(const Any& data) {
  visit_ = data.Or(Visit());
  gift_ = {};
  isAdAsked_ = isAdOver_ = isClaimed_ = false;
  way->SetActive(visit_.isProgressionFlow);
  songsPage->SetActive(false);
  chest->object().SetActive(false);
  if (!visit_.isProgressionFlow) return;
  // The occasion is counted on opening, before an ad is asked for, so one that fails to show is
  // still a step.
  const ChestWay now = ChestWay::Step(ChestTable());
  count_ = now.count;
  // Starts one short; ShowAd then adds the step just made, such as from 2/3 to 3/3.
  ShowWay(count_ - 1, now.next);
}

void ProgressionFSReward::OnAfterShow() {
  SVView::OnAfterShow();
  StartRoutine(Run());
}

void ProgressionFSReward::ShowWay(int count, int next) {
  next_ = next;
  const int target = ChestTable().fs[size_t(next)];
  bar->max = float(target);
  bar->SetSilently(float(count));
  steps->SetText(std::to_string(count) + "/" + std::to_string(target));
  ahead->Close(next);
}

// Closed, failed and not ready all end the wait, or Run would stand forever when no ad appears.
// With |= a later event can't take that back.
void ProgressionFSReward::HandleAdEvent(const orv::AdsEvent& event) {
  using enum orv::AdsEventType;
  isAdOver_ |=
      event.type == INTER_CLOSE || event.type == INTER_SHOW_FAILED || event.type == INTER_SHOW_NOTREADY;
}

// Under another popup it stands still, and then goes on: there is one ad for each opening.
Routine ProgressionFSReward::Run() {
  constexpr float kAfterAd = 1, kStandsOpen = 1;  // seconds
  if (visit_.isProgressionFlow) {
    // The flag outlives a single run: one started again by OnAfterShow goes straight to the wait
    // for the ad already asked for.
    if (!isAdAsked_) co_await ShowAd();
    const auto isAdOver = [this] { return isAdOver_; };
    co_await Until(isAdOver);
    orv::AdsV2::eventHook().Remove(this, &ProgressionFSReward::HandleAdEvent);
    co_await Seconds(kAfterAd);
  }
  // A visit that isn't rewardable leaves the chest owed. After OpenSongs the debt is crossed out,
  // so a run started again doesn't open the same chest twice.
  const int owed = visit_.rewardable ? ChestWay::Owed(ChestTable()) : -1;
  if (owed >= 0) {
    way->SetActive(false);
    AnalyticsHelper::Instance().LogScreenView("fs_reward");
    chest->object().SetActive(true);
    const std::function<void()> sound = [owed] {
      AudioEffectManager::Instance()->PlayChestSoundEffect(owed);
    };
    co_await chest->Open(owed, sound);
    co_await Seconds(kStandsOpen);
    chest->object().SetActive(false);
    OpenSongs(owed);
  }
  // OnSet hides the page and only an opened chest shows it, so without a chest this wait ends at
  // once.
  const auto isRead = [this] { return isClaimed_ || !songsPage->IsActive(); };
  co_await Until(isRead);
  Finish();
}

Routine ProgressionFSReward::ShowAd() {
  constexpr float kRest = 0.75f, kGrow = 0.5f;  // seconds
  AnalyticsHelper::Instance().LogScreenView(visit_.screenName);
  // Set back by one again, as a run interrupted before the ad plays the whole step anew.
  ShowWay(count_ - 1, next_);
  co_await Seconds(kRest);
  AudioEffectManager::Instance()->PlayFSProgressionSound();
  TweenNumber(*this, float(count_ - 1), float(count_), kGrow,
              [this](float value) { bar->SetSilently(value); });
  co_await Seconds(kGrow);
  ShowWay(count_, next_);
  co_await Seconds(kGrow);
  isAdAsked_ = true;
  // Hooked before the ad is asked for, so that an event sent during the call isn't missed.
  orv::AdsV2::eventHook().Add(this, &ProgressionFSReward::HandleAdEvent);
  AdHelper::Instance()->ShowFSAdsForReward(
      [self = Ref(this)] {
        // A second way to end the wait, beside the event. The panel may be gone by then, hence the
        // check.
        if (self) self->isAdOver_ = true;
      },
      visit_.placement);
}

// ---- What is in it

void ProgressionFSReward::OpenSongs(int index) {
  const FSProgressionModel& chests = ChestTable();
  // A negative amount would turn into a huge size_t.
  const size_t amount = size_t(std::max(chests.songAmount[size_t(index)], 0));
  gift_ = SongRewardManager::FindRewardSong(amount);
  // Chest 1 of {3, 6, 10, 15} with {1, 2, 3, 4} gives "6fs_2song". The second number is the amount
  // asked for, not the number of songs in gift_.
  unlockType_ = std::to_string(chests.fs[size_t(index)]) + "fs_" + std::to_string(amount) + "song";
  std::string names, ids;
  for (const SongRow& song : gift_.songs) {
    const char* const between = names.empty() ? "" : ",";
    names += between + song->songName;
    ids += between + song->IdToString();
  }
  // Debt and gift both change before the save below, so the stored profile doesn't hold the songs
  // with their chest still owed.
  ChestWay::TakeOwed(chests);
  gift_.Give(UNLOCK_METHOD::INTERSTITIAL_ADS_REWARD_SONG3, unlockType_);
  PlayerDataService::Instance()->ForceSave(true);
  AnalyticsHelper::Instance().LogRewardUnlockEvent(
      {{"reward", unlockType_}, {"song_name", names}, {"song_id", ids}, {"placement", visit_.placement}});
  MessageBus::Announce(Message(MessageBusType::ISAdHasReward));
  MessageBus::Announce(Message(MessageBusType::UserDataChanged));
  ShowSongs();
}

void ProgressionFSReward::ShowSongs() {
  songsPage->SetActive(true);
  ShowDiamondsForSongs(*none, gift_.diamonds);
  Orvane::Cantrels::CentreSongCards(*list, gift_.songs.size());
  list->Show(int(gift_.songs.size()), [this](int index) {
    SceneObject& row = Orvane::Cantrels::ShowSongCard(*list, gift_.songs[size_t(index)], index, unlockType_);
    auto& card = *row.GetInChildren<Orvane::Cantrels::SongCardUGUI>(true);
    // The list reuses its rows; without the removal a reused card would call the handler several
    // times for one tap.
    card.OnSongPlayClicked.Remove(this, &ProgressionFSReward::OnSongPlayClicked);
    card.OnSongPlayClicked.Add(this, &ProgressionFSReward::OnSongPlayClicked);
    return &row;
  });
}

void ProgressionFSReward::OnSongPlayClicked(Orvane::Cantrels::SongCardUGUI*, SongRow) {
  GlobalService::Instance()->CurrentSongPlayType = unlockType_;
}

void ProgressionFSReward::OnClaimBtnClicked() {
  // Run is waiting for this flag and does the closing.
  isClaimed_ = true;
  MessageBus::Announce(Message(MessageBusType::DoneRewardInterAds));
}

// ---- The end

void ProgressionFSReward::Finish() {
  // Taken out before closing, so that OnDestroyed finds only the empty function and the caller is
  // answered once. The local copy also survives if closing destroys the panel.
  const auto completed = std::exchange(visit_.Completed, [] {});
  OnClose();
  completed();
}

// A panel that goes with its screen holds nobody up. With the whole game everybody goes.
void ProgressionFSReward::OnDestroyed() {
  if (IsPlaying()) std::exchange(visit_.Completed, [] {})();
  SVView::OnDestroyed();
}

// ---- Samples

void ProgressionFSReward::ShowSample() {
  // Replaces the shared table, not just this panel's view of it; the bar then reads 2/3.
  ConfigManager::Instance()->configsFrb->fs_progression = {{3, 6, 10, 15}, {1, 2, 3, 4}};
  way->SetActive(true);
  ShowWay(2, 0);
}
void ProgressionFSReward::ShowSampleLast() {
  // Needs a table with at least four chests; with the one from ShowSample it reads 14/15.
  ShowWay(14, 3);
}
void ProgressionFSReward::ShowSampleSongs() {
  way->SetActive(false);
  gift_ = {};
  for (const char* const name :
       {"Canon in D", "Für Elise", "Twelve variations on Ah! vous dirai-je, maman"}) {
    gift_.songs.push_back(std::make_shared<ConfigSongDataItem>());
    gift_.songs.back()->songName = name;
  }
  ShowSongs();
}
