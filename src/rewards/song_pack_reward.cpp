#include "rewards/song_pack_reward.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/song_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rewards/reward_songs.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

using Orvane::Cantrels::SongCardUGUI;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SongPackRewardItem) {
  using Banner = SongPackRewardItem;
  field("from", &Banner::from);
  field("countDown", &Banner::countDown).Required();
  field("description", &Banner::description).Required();
  field("claimButton", &Banner::claimButton).Required();
  field("chest", &Banner::chest).Required();
  field("listBg", &Banner::listBg);
  method("OnClaimButton", &Banner::OnClaimButton);
  method("OnClickBannerButton", &Banner::OnClickBannerButton);
  method("ShowSample", &Banner::ShowSample);
  method("ShowSampleEmpty", &Banner::ShowSampleEmpty);
  method("ShowSampleLong", &Banner::ShowSampleLong);
}
DESCRIBE(RewardSongPackPopup) {
  using Popup = RewardSongPackPopup;
  base<SVView>();
  field("title", &Popup::title).Required();
  field("countDown", &Popup::countDown).Required();
  field("claimButton", &Popup::claimButton).Required();
  field("waiting", &Popup::waiting).Required();
  field("none", &Popup::none).Required();
  field("content", &Popup::content).Required();
  field("chest", &Popup::chest).Required();
  field("list", &Popup::list).Required();
  method("OnClaimButtonClick", &Popup::OnClaimButtonClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace {

PlayerDataService& PackOwner() {
  return *PlayerDataService::Instance();
}

void AskForPackAdvert() {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::SongPackReward, "SongPackRewardUnlockSongWithVideo",
                                             "songpack_reward");
}

void LogPack(const char* event, const std::string& from) {
  PlayerDataService& player = PackOwner();
  AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic(event, {{"reward", player.NumSongUnlockTracking()},
                                                                   {"song_name", player.songNameUnlockTracking},
                                                                   {"song_id", player.songIdUnlockTracking},
                                                                   {"placement", from}});
}

}  // namespace

// ---- The offer

bool SongPackOffer::IsThere() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.IsEnabled() &&
         PackOwner().IsUserInOfferSongPackReward() && !Songs().empty();
}

std::vector<SongRow> SongPackOffer::Songs() {
  const std::vector<SongRow>& kept = PackOwner().GetListSongPackReward(false);
  const bool isTaken = std::ranges::any_of(kept, [](const SongRow& song) {
    return PackOwner().GetPlayerData().SongData().Has(song->GetCorrectSongId());
  });
  return isTaken ? PackOwner().GetListSongPackReward(true) : kept;
}

double SongPackOffer::SecondsLeft() {
  if (PackOwner().CanOfferSongPackReward()) return 0;
  const LocalTime last{PackOwner().GetPlayerData().lastTimeClaimSongPackReward};
  return last.AddDays(1).SecondsSince(Time().LocalNow());
}

int SongPackOffer::Step() {
  return PackOwner().GetPlayerData().numDayClaimSongPackReward;
}

void SongPackOffer::LogUnlock(const std::string& from) {
  LogPack("reward_unlock", from);
}

// ---- The banner

void SongPackRewardItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &SongPackRewardItem::OnUnlocked);
  Init();
}

void SongPackRewardItem::Init() {
  const bool isReady = PackOwner().CanOfferSongPackReward();
  Draw(int(SongPackOffer::Songs().size()), isReady, SongPackOffer::Step());
  StopRoutine(counting_);
  if (!isReady) counting_ = StartRoutine(CountDown());
  if (!std::exchange(PerRun<Seen>().isTracked, true))
    AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic("impression", {{"placement", "song_package"}});
}

void SongPackRewardItem::Draw(int songs, bool isReady, int step) {
  claimButton->SetActive(songs > 0 && isReady);
  countDown->object().SetActive(songs > 0 && !isReady);
  description->SetText(songs > 0 ? FillCount(isReady ? "1517" : "1518", songs)
                                 : Localization::Get("NoSongsToWin"));
  chest->Close(step);
  for (size_t i = 0; i < listBg.size(); ++i) listBg[i]->SetActive(int(i) == chest->Step(step));
}

Routine SongPackRewardItem::CountDown() {
  for (double left; (left = SongPackOffer::SecondsLeft()) > 0;) {
    countDown->SetText(GlobalService::GetTimeText(left));
    co_await RealSeconds(1);
  }
  countDown->SetText(GlobalService::GetTimeText(0));
  if (PackOwner().CanOfferSongPackReward()) Init();
}

void SongPackRewardItem::OnClaimButton() {
  claimed_ = SongPackOffer::Songs();
  if (!claimed_.empty()) AskForPackAdvert();
}

void SongPackRewardItem::OnUnlocked(Message&) {
  std::vector<SongRow> won = std::exchange(claimed_, {});
  if (!won.empty()) {
    SongPackOffer::LogUnlock(from);
    ShowSongPackRewardPopup(std::move(won));
  }
  Init();
}

void SongPackRewardItem::OnClickBannerButton() {
  const auto config = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.Config();
  if (!config->bannerClick) return;
  const char* const place = PackOwner().CanOfferSongPackReward() ? "song_package_ready" : "song_package_countdown";
  AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic("click", {{"placement", place}, {"location", from}});
  ShowSongPackRewardPopup({});
}

void SongPackRewardItem::ShowSongPackRewardPopup(std::vector<SongRow> won) {
  SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{std::move(won), from});
}

// ---- The popup

void RewardSongPackPopup::OnSet(const Any& data) {
  payload_ = data.Or(RewardSongPackPopupData());
  isUnopened_ = !payload_.won.empty();
  songs_ = isUnopened_ ? payload_.won : SongPackOffer::Songs();
  LogPack("reward_view", payload_.from);
}

void RewardSongPackPopup::OnEnableFS() {
  SVView::OnEnableFS();
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &RewardSongPackPopup::OnUnlocked);
  content->alpha = 1;
  chest->object().SetActive(false);
  InitUI();
  if (isUnopened_) StartRoutine(Reveal());
}

void RewardSongPackPopup::InitUI() {
  const bool isReady = PackOwner().CanOfferSongPackReward();
  Draw(isReady, SongPackOffer::Step());
  StopRoutine(counting_);
  if (!isReady) counting_ = StartRoutine(CountDown());
}

void RewardSongPackPopup::Draw(bool isReady, int step) {
  title->SetText(songs_.empty() ? "" : FillCount("1517", int64_t(songs_.size())));
  claimButton->SetActive(isReady && !songs_.empty());
  waiting->SetActive(!isReady);
  none->SetActive(songs_.empty());
  chest->Close(step);
  ShowSongs();
}

void RewardSongPackPopup::ShowSongs() {
  FitToRows(*list, songs_.size());
  list->Show(int(songs_.size()), [this](int index) {
    SceneObject& row = list->Take("ItemSong4");
    SongCardUGUI& card = *row.Get<SongCardUGUI>();
    card.SetModel(songs_[size_t(index)]);
    card.SetTxtIndex(index + 1);
    card.tempPos = index + 1;
    card.from = "song_pack_reward";
    card.OnSongPlayClicked.Remove(this, &RewardSongPackPopup::OnSongPlayed);
    card.OnSongPlayClicked.Add(this, &RewardSongPackPopup::OnSongPlayed);
    return &row;
  });
}

void RewardSongPackPopup::OnSongPlayed(SongCardUGUI*, const SongRow&) {
  GlobalService::Instance()->CurrentSongPlayType = PackOwner().NumSongUnlockTracking();
}

Routine RewardSongPackPopup::CountDown() {
  for (double left; (left = SongPackOffer::SecondsLeft()) > 0;) {
    countDown->SetText(FillText("1519", "{0}", GlobalService::GetTimeText(left)));
    co_await RealSeconds(1);
  }
  countDown->SetText(FillText("1519", "{0}", GlobalService::GetTimeText(0)));
  if (!PackOwner().CanOfferSongPackReward()) co_return;
  songs_ = SongPackOffer::Songs();
  InitUI();
}

void RewardSongPackPopup::OnClaimButtonClick() {
  if (!songs_.empty()) AskForPackAdvert();
}

void RewardSongPackPopup::OnUnlocked(Message&) {
  SongPackOffer::LogUnlock(payload_.from);
  InitUI();
  isUnopened_ = true;
  StartRoutine(Reveal());
}

// The chest alone; then the songs rise out of it.
Routine RewardSongPackPopup::Reveal() {
  constexpr double kOpenStands = 1.2;
  constexpr float kSongsRise = 0.8f;
  const int step = std::max(SongPackOffer::Step() - 1, 0);
  content->alpha = 0;
  chest->object().SetActive(true);
  const std::function<void()> sound = [step] { AudioEffectManager::Instance()->PlayOpenChestSongPackReward(step); };
  co_await chest->Open(step, sound);
  co_await Seconds(kOpenStands);
  isUnopened_ = false;
  chest->object().SetActive(false);
  TweenNumber(*content, 0, 1, kSongsRise, [this](float share) { content->alpha = share; });
}

// ---- Samples

void RewardSongPackPopup::ShowSample() {
  ShowSampleSongs(2, 0, {});
}
void RewardSongPackPopup::ShowSampleEmpty() {
  ShowSampleSongs(0, 1, "05:12:33");
}
void RewardSongPackPopup::ShowSampleLong() {
  ShowSampleSongs(SIZE_MAX, 2, "23:59:59");
}

void RewardSongPackPopup::ShowSampleSongs(size_t most, int step, const std::string& timeLeft) {
  Orvane::SongManager::SongManager::LoadMainSongList(
      [=, this] {
        songs_ = *AskedByProfile().mainSongs();
        songs_.resize(std::min(most, songs_.size()));
        Draw(timeLeft.empty(), step);
        countDown->SetText(FillText("1519", "{0}", timeLeft));
      },
      this);
}
