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
#include "rewards/reward_songs.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "session/song_of_the_day.h"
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
  field("glow", &Popup::glow).Required();
  field("discAnim", &Popup::discAnim).Required();
  method("OnClickClose", &Popup::OnClickClose);
  method("OnSongPlayClicked", &Popup::OnSongPlayClicked);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleSecond", &Popup::ShowSampleSecond);
  method("ShowSampleLast", &Popup::ShowSampleLast);
}
DESCRIBE(AdRewardAnim) {
  field("rewardSongUI", &AdRewardAnim::rewardSongUI).Required();
  method("OnAnimEnd", &AdRewardAnim::OnAnimEnd);
}

namespace {

constexpr float kBeforeNote = 0.6f, kLineTime = 0.3f;  // seconds

// A new day starts without songs.
RewardSongData& AdRewards() {
  RewardSongData& record = PlayerDataService::Instance()->GetPlayerData().RewardSongData();
  const LocalTime last = LocalTime::Of(record.Year, 1, 1).AddDays(record.DayOfYear - 1);
  if (IsDayOver(last.ticks, Time().LocalNow().Date().ticks, kTicksPerDay)) record.CurrentDailyClaim = 0;
  return record;
}

bool HasSongsLeftToday() {
  const int most = RewardSongDataComponent().songs;
  return most == 0 || AdRewards().CurrentDailyClaim < most;
}

}  // namespace

std::vector<SongRow> SongsForAds(size_t most) {
  constexpr int kForVideos = -1;
  std::vector<SongRow> songs;
  for (const SongRow& song : SongsToWin()) {
    if (songs.size() < most && song->levelUnlock == kForVideos && !SongOfTheDay::Instance()->IsSongOfTheDay(song->qrdID, song->id))
      songs.push_back(song);
  }
  return songs;
}

bool IsRewardSongDue() {
  return ConfigManager::Instance()->configsFrb->GetFSCommercialBreakType() == FSCommercialBreakType::OLD &&
         AdHelper::Instance()->isAdUncounted && HasSongsLeftToday() && !SongsForAds(1).empty();
}

// ---- Opening

void RewardSongUI::OnFirstFrame() {
  SVView::OnFirstFrame();
  MessageBus::Subscribe(MessageBusType::OnMergeSceneShowLoading, this, &RewardSongUI::OnMergeSceneShowLoading);
}

void RewardSongUI::OnSet(const Any& data) {
  const std::vector<SongRow> next = SongsForAds(1);
  isCounted_ = false;
  songData_ = data.As<Ref<SceneObject>>() && HasSongsLeftToday() && !next.empty() ? next[0] : nullptr;
  oldPlayType_ = GlobalService::Instance()->CurrentSongPlayType;
  object().Find("Box")->SetActive(songData_ != nullptr);
  if (!songData_) return;
  RewardSongData& record = AdRewards();
  if (record.CurrentWatched >= rules_.ads) record.CurrentWatched = 0;
  ShowSong(songData_);
  ShowStep(record.CurrentWatched, record.CurrentDailyClaim);
}

void RewardSongUI::OnAfterShow() {
  SVView::OnAfterShow();
  if (!songData_) return Finish(true);
  GlobalService::Instance()->isInRewardScreen = true;
  if (!std::exchange(isCounted_, true)) Count();  // not again when another popup has lain over it
  StartRoutine(TellCount());
}

// ---- The notes

void RewardSongUI::ShowSong(const SongRow& song) {
  cover->Show(song);
  songName->SetPlainText(song->songName);
  singerName->SetPlainText(ArtistLine(song->singerName));
}

void RewardSongUI::ShowStep(int watched, int claimedToday) {
  const bool isWon = watched >= rules_.ads;
  for (size_t i = 0; i < notes.size(); ++i) notes[i]->SetActive(int(i) < watched);
  line->style.fillAmount = float(std::max(watched - 1, 0)) / float(notes.size() - 1);
  subTitle->SetText(isWon ? Localization::Get("RewardSongYours")
                          : FillCount("1295", rules_.ads - watched));
  txtDailyCap->SetText(FillText("RewardSongToday", {std::to_string(claimedToday), std::to_string(rules_.songs)}));
  btnClose->SetActive(!isWon);
  btnLock->SetActive(!isWon);
  buttons->SetActive(isWon);
  glow->SetActive(isWon);
}

void RewardSongUI::Count() {
  RewardSongData& record = AdRewards();
  const int watched = ++record.CurrentWatched;
  AdHelper::Instance()->isAdUncounted = false;
  const LocalTime today = Time().LocalNow();
  record.DayOfYear = today.DayOfYear();
  record.Year = today.Parts().year;
  AnalyticsHelper::Instance().LogRewardSongShown(std::to_string(watched) + "_" + std::to_string(rules_.ads),
                                                 songData_->songName);
  const bool isWon = watched >= rules_.ads;
  isChosen_ = isWon && ABTestManager::Instance()->IsABISAdsRewardSong4Enabled();
  if (isChosen_) {
    ++PlayerDataService::Instance()->GetPlayerData().owedForAds.songsToChoose;
  } else if (isWon) {
    GiveSong();
  }
  PlayerDataService::Instance()->ForceSave(true);
}

Routine RewardSongUI::TellCount() {
  const int watched = AdRewards().CurrentWatched, claimed = AdRewards().CurrentDailyClaim;
  const bool isWon = watched >= rules_.ads;
  co_await Seconds(kBeforeNote);
  const auto fill = [this](float amount) { line->style.fillAmount = amount; };
  TweenNumber(*this, line->style.fillAmount, float(watched - 1) / float(notes.size() - 1), kLineTime, fill);
  co_await Seconds(kLineTime);
  ShowStep(watched, claimed);
  if (isWon) {
    AudioEffectManager::Instance()->PlayBadgeSound();
  } else {
    AudioEffectManager::Instance()->PlayFSProgressionSound();
  }
  if (isChosen_) {
    buttons->SetActive(false);
    subTitle->SetText(Localization::Get("ChooseSong"));
    discAnim->Play();
    co_return;
  }
  co_await Seconds(rules_.close);
  OnClose();
}

// It goes once the other lies over it.
void RewardSongUI::ShowRewardSongPopup() {
  RewardSongPopup2::CheckShowRewardSongPopup();
  CallLater(1, [this] { SVView::OnClose(); }, {.owner = this});
}

void RewardSongUI::GiveSong() {
  PlayerDataModel& player = PlayerDataService::Instance()->GetPlayerData();
  const int claimed = ++player.RewardSongData().CurrentDailyClaim;
  player.SetUnlockMethod(songData_.get(), UNLOCK_METHOD::INTERSTITIAL_ADS_REWARD_SONG3, "");
  AnalyticsHelper::Instance().LogRewardSongReceived(
      songData_->songName, std::to_string(claimed) + "_" + std::to_string(rules_.songs), rules_.ads);
  MessageBus::Announce(Message(MessageBusType::ISAdHasReward));
  MessageBus::Announce(Message(MessageBusType::UserDataChanged));
}

// ---- The end

void RewardSongUI::Finish(bool announces) {
  GlobalService::Instance()->isInRewardScreen = false;
  StopAllRoutines();
  if (announces) MessageBus::Announce(Message(MessageBusType::DoneRewardInterAds));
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
  if (!songData_ || IsLeaving()) return;
  Finish(false);
  GlobalService::Instance()->CurrentSongPlayType = "is_reward";
  StartPlay({.song = songData_, .themes = songData_->ActionPhase, .from = "is_reward"});
}

void RewardSongUI::OnMergeSceneShowLoading(Message&) {
  if (IsShown()) OnClose();
}

// ---- Samples

void RewardSongUI::ShowSampleStep(int watched) {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "Twelve variations on Ah! vous dirai-je, maman";
  song->singerName = "Wolfgang Amadeus Mozart, arranged by his sister";
  song->coverUrl = "jar:covers/ah-vous-dirai-je.png";
  ShowSong(song);
  ShowStep(watched, watched / 3);
}
