/*
 * Counts ads shown between plays and turns a full row of them into a song. Opened by the result
 * screen, OnSet shows the state before the newest ad; OnAfterShow then has Count write that ad and
 * its reward to the profile, and TellCount plays back what was saved. Ads watched, songs claimed
 * today and the day of the last ad are kept in RewardSongData. Ordinary closing goes through
 * Finish, while a won song that the player may choose leads on to RewardSongPopup2.
 */
#include "rewards/ads/reward_song_ui.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rewards/reward_songs.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(RewardSongUI) {
  using Popup = RewardSongUI;
  base<SVView>();
  field("notes", &Popup::notes).Required();
  field("line", &Popup::line).Required();
  field("cover", &Popup::cover).Required();
  field("songName", &Popup::songName).Required();
  field("singerName", &Popup::singerName).Required();
  field("subTitle", &Popup::subTitle).Required();
  field("txtDailyCap", &Popup::txtDailyCap).Required();
  field("btnClose", &Popup::btnClose).Required();
  field("btnLock", &Popup::btnLock).Required();
  field("buttons", &Popup::buttons).Required();
  field("btnPlay", &Popup::btnPlay).Required();
  field("glow", &Popup::glow).Required();
  field("diamond", &Popup::diamond).Required();
  field("discAnim", &Popup::discAnim).Required();
  method("OnClickClose", &Popup::OnClickClose);
  method("OnSongPlayClicked", &Popup::OnSongPlayClicked);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleSecond", &Popup::ShowSampleSecond);
  method("ShowSampleLast", &Popup::ShowSampleLast);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}
DESCRIBE(AdRewardAnim) {
  field("rewardSongUI", &AdRewardAnim::rewardSongUI).Required();
  method("OnAnimEnd", &AdRewardAnim::OnAnimEnd);
}

namespace {

constexpr float kBeforeNote = 0.6f, kLineTime = 0.3f;  // seconds

// A new day starts without songs.
RewardSongData& AdRewards() {
  RewardSongData& record = Profile().RewardSongData();
  // Rebuilds the date from year and day: 2024 and 60 give 1 January plus 59 days, which is 29
  // February. Only the claims are reset; CurrentWatched stays, so lit notes carry over midnight.
  const LocalTime last = LocalTime::Of(record.Year, 1, 1).AddDays(record.DayOfYear - 1);
  if (IsDayOver(last.ticks, Time().LocalNow().Date().ticks, kTicksPerDay)) record.CurrentDailyClaim = 0;
  return record;
}

bool HasSongsLeftToday() {
  // A limit of 0 means no limit. With 7, a song is still due after six claims and not after seven.
  const int most = RewardSongDataComponent().songs;
  return most == 0 || AdRewards().CurrentDailyClaim < most;
}

std::string NameOf(const SongGift& gift) {
  return gift.songs.empty() ? "" : gift.songs[0]->songName;
}

}  // namespace

// Count clears isAdUncounted, so an ad that has lit its note doesn't make this true a second time.
bool IsRewardSongDue() {
  return ConfigManager::Instance()->configsFrb->GetFSCommercialBreakType() == FSCommercialBreakType::OLD &&
         AdHelper::Instance()->isAdUncounted && HasSongsLeftToday() && whoPlays().IsGrownUp();
}

// ---- Opening

void RewardSongUI::OnFirstFrame() {
  SVView::OnFirstFrame();
  MessageBus::Subscribe(MessageBusType::OnMergeSceneShowLoading, this,
                        &RewardSongUI::OnMergeSceneShowLoading);
}

void RewardSongUI::OnSet(const Any& data) {
  isCounted_ = false;
  // Without the result screen, or with the day's songs used up, the box stays hidden and
  // OnAfterShow closes the popup, still announcing the end so that whoever waits can go on.
  isDue_ = data.As<Ref<SceneObject>>() && HasSongsLeftToday();
  oldPlayType_ = GlobalService::Instance()->CurrentSongPlayType;
  object().Find("Box")->SetActive(isDue_);
  if (!isDue_) return;
  RewardSongData& record = AdRewards();
  // A full row stays in the record after the win, because TellCount reads it there, and is emptied
  // at the next opening.
  if (record.CurrentWatched >= rules_.ads) record.CurrentWatched = 0;
  gift_ = SongGift::Next(1);
  ShowGift();
  ShowStep(record.CurrentWatched, record.CurrentDailyClaim);
}

void RewardSongUI::OnAfterShow() {
  SVView::OnAfterShow();
  if (!isDue_) return Finish(true);
  GlobalService::Instance()->isInRewardScreen = true;
  if (!std::exchange(isCounted_, true)) Count();  // not again when another popup has lain over it
  StartRoutine(TellCount());
}

// ---- The notes

void RewardSongUI::ShowGift() {
  // A gift without songs shows its diamonds in place of the name and has no play button.
  const SongRow song = gift_.songs.empty() ? nullptr : gift_.songs[0];
  NameGift(object(), song != nullptr, "RewardSongTitle");
  diamond->SetActive(!song);
  btnPlay->SetActive(song != nullptr);
  if (song) cover->Show(song);
  songName->SetPlainText(song ? song->songName : FillCount("889", gift_.diamonds));
  singerName->SetPlainText(song ? ArtistLine(song->singerName) : "");
}

void RewardSongUI::ShowStep(int watched, int claimedToday) {
  const bool isWon = watched >= rules_.ads;
  for (size_t i = 0; i < notes.size(); ++i) notes[i]->SetActive(int(i) < watched);
  // The line reaches the last lit note: with three notes, 1 gives 0, 2 gives 0.5 and 3 gives 1.
  // max keeps it from going below 0 when none is lit. The row needs at least two notes, as the
  // divisor is one less than their number.
  line->style.fillAmount = float(std::max(watched - 1, 0)) / float(notes.size() - 1);
  subTitle->SetText(isWon ? Localization::Get("RewardSongYours") : FillCount("1295", rules_.ads - watched));
  txtDailyCap->SetText(
      FillText("RewardSongToday", {std::to_string(claimedToday), std::to_string(rules_.songs)}));
  // A won row takes away close and lock and offers the buttons instead; TellCount still closes the
  // popup after a while.
  btnClose->SetActive(!isWon);
  btnLock->SetActive(!isWon);
  buttons->SetActive(isWon);
  glow->SetActive(isWon);
}

void RewardSongUI::Count() {
  // Must come before the date is written below: the new day is noticed by comparing with the old
  // date, and yesterday's claims would otherwise count for today.
  RewardSongData& record = AdRewards();
  const int watched = ++record.CurrentWatched;
  AdHelper::Instance()->isAdUncounted = false;
  const LocalTime today = Time().LocalNow();
  record.DayOfYear = today.DayOfYear();
  record.Year = today.Parts().year;
  AnalyticsHelper::Instance().LogRewardSongShown(std::to_string(watched) + "_" + std::to_string(rules_.ads),
                                                 NameOf(gift_));
  const bool isWon = watched >= rules_.ads;
  // In the experiment gift_ isn't handed out. A song to choose is owed instead, and
  // CurrentDailyClaim doesn't rise here.
  isChosen_ = isWon && ABTestManager::Instance()->IsABISAdsRewardSong4Enabled();
  if (isChosen_) {
    ++Profile().owedForAds.songsToChoose;
  } else if (isWon) {
    GiveIt();
  }
  // Saved before the animation tells of it, so leaving early costs the player neither the note nor
  // the song.
  PlayerDataService::Instance()->ForceSave(true);
}

Routine RewardSongUI::TellCount() {
  // Read from the record, so that a run started again after another popup tells the same numbers.
  const int watched = AdRewards().CurrentWatched, claimed = AdRewards().CurrentDailyClaim;
  const bool isWon = watched >= rules_.ads;
  co_await Seconds(kBeforeNote);
  const auto fill = [this](float amount) { line->style.fillAmount = amount; };
  // Moves from where the line stands to the new note, for the second of three from 0 to 0.5. Count
  // has already run, so watched is at least 1.
  TweenNumber(*this, line->style.fillAmount, float(watched - 1) / float(notes.size() - 1), kLineTime, fill);
  co_await Seconds(kLineTime);
  ShowStep(watched, claimed);
  if (isWon) {
    AudioEffectManager::Instance()->PlayBadgeSound();
  } else {
    AudioEffectManager::Instance()->PlayFSProgressionSound();
  }
  if (isChosen_) {
    // ShowStep has just shown the buttons for the won row; the choice takes their place. No timed
    // close follows on this path: the end of the animation calls ShowRewardSongPopup through
    // AdRewardAnim.
    buttons->SetActive(false);
    subTitle->SetText(Localization::Get("ChooseSong"));
    discAnim->Play();
    co_return;
  }
  co_await Seconds(rules_.close);
  OnClose();
}

// It goes once the other lies over it, or was closed already.
void RewardSongUI::ShowRewardSongPopup() {
  RewardSongPopup2::CheckShowRewardSongPopup();
  // Closes through SVView::OnClose and not through Finish, so DoneRewardInterAds isn't announced
  // from here. The flag is cleared only while this popup is still shown; otherwise it is left as
  // it is.
  const auto go = [this] {
    if (IsShown()) GlobalService::Instance()->isInRewardScreen = false;
    SVView::OnClose();
  };
  CallLater(1, go, {.owner = this});
}

void RewardSongUI::GiveIt() {
  // Count has written today's date by now, so AdRewards doesn't reset the claims here. The first
  // of seven is logged as "1_7".
  const int claimed = ++AdRewards().CurrentDailyClaim;
  gift_.Give(UNLOCK_METHOD::INTERSTITIAL_ADS_REWARD_SONG3);
  AnalyticsHelper::Instance().LogRewardSongReceived(
      NameOf(gift_), std::to_string(claimed) + "_" + std::to_string(rules_.songs), rules_.ads);
  MessageBus::Announce(Message(MessageBusType::ISAdHasReward));
  MessageBus::Announce(Message(MessageBusType::UserDataChanged));
}

// ---- The end

void RewardSongUI::Finish(bool announces) {
  GlobalService::Instance()->isInRewardScreen = false;
  // TellCount may still be waiting to close by itself, and would call OnClose a second time.
  StopAllRoutines();
  if (announces) MessageBus::Announce(Message(MessageBusType::DoneRewardInterAds));
  // The base is named because RewardSongUI::OnClose leads back to Finish and would never end.
  SVView::OnClose();
}

void RewardSongUI::OnClose() {
  Finish(true);
}

void RewardSongUI::OnClickClose() {
  OnClose();
  AnalyticsHelper::Instance().LogRewardSongClose();
}

void RewardSongUI::OnSongPlayClicked() {
  // Diamonds have no song to play, and a second tap while the popup leaves must not start another
  // play.
  if (gift_.songs.empty() || IsLeaving()) return;
  // Unlike OnClose, this doesn't announce DoneRewardInterAds; a play starts right after.
  Finish(false);
  GlobalService::Instance()->CurrentSongPlayType = "is_reward";
  StartPlay({.song = gift_.songs[0], .themes = gift_.songs[0]->ActionPhase, .from = "is_reward"});
}

void RewardSongUI::OnMergeSceneShowLoading(Message&) {
  // Goes through OnClose, so the end is announced here too.
  if (IsShown()) OnClose();
}

// ---- Samples

void RewardSongUI::ShowSampleStep(int watched) {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "Twelve variations on Ah! vous dirai-je, maman";
  song->singerName = "Wolfgang Amadeus Mozart, arranged by his sister";
  song->coverUrl = "jar:covers/ah-vous-dirai-je.png";
  gift_ = {.songs = {song}};
  ShowGift();
  // With three ads to a song, steps 1 and 2 show no claim and step 3 shows one. The profile isn't
  // touched.
  ShowStep(watched, watched / 3);
}
void RewardSongUI::ShowSampleEmpty() {
  gift_ = {.diamonds = SongGift::kInsteadOfSong};
  ShowGift();
  ShowStep(2, 6);
}
