/*
 * Offers songs for watching an advert, through a banner and a popup that both read the state of
 * the offer from SongPackOffer. A claim button notes the present pack and asks for the advert; the
 * UnlockSongPackReward message then tells that it was won. The banner opens the popup with the
 * pack it noted, while a popup that is already open plays the chest itself. While no pack is
 * ready, each runs a countdown, which redraws its view once the next pack can be claimed.
 */
#include "rewards/song_pack_reward.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/song_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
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

void LogPack(const char* event, const SongPackOffer::Pack& pack, const std::string& from) {
  AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic(
      event,
      {{"reward", pack.name}, {"song_name", pack.songNames}, {"song_id", pack.songIds}, {"placement", from}});
}

}  // namespace

// ---- The offer

bool SongPackOffer::IsThere() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.IsEnabled() &&
         PackOwner().IsUserInOfferSongPackReward() && whoPlays().IsGrownUp();
}

// Copies the gift and the names to report, so a caller can still show and log this pack after the
// player's data has moved on to the next.
SongPackOffer::Pack SongPackOffer::Present() {
  PlayerDataService& player = PackOwner();
  const SongGift& gift = player.GetListSongPackReward(false);
  return {gift, player.NumSongUnlockTracking(), player.songNameUnlockTracking, player.songIdUnlockTracking};
}

// A claim made yesterday at 18:00 leaves six hours at 12:00 today. If the day is over and there is
// still nothing to claim, the result falls below 0, which callers must take as no time left.
double SongPackOffer::SecondsLeft() {
  if (PackOwner().CanOfferSongPackReward()) return 0;
  const LocalTime last{Profile().lastTimeClaimSongPackReward};
  return last.AddDays(1).SecondsSince(Time().LocalNow());
}

int SongPackOffer::Step() {
  return Profile().numDayClaimSongPackReward;
}

// ---- The banner

void SongPackRewardItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &SongPackRewardItem::OnUnlocked);
  Init();
}

void SongPackRewardItem::Init() {
  const bool isReady = PackOwner().CanOfferSongPackReward();
  Draw(SongPackOffer::Present().gift, isReady, SongPackOffer::Step());
  // Init runs again after an unlock or a finished countdown, so the old routine has to go before
  // another starts, or two would write the same text.
  StopRoutine(counting_);
  if (!isReady) counting_ = StartRoutine(CountDown());
  // exchange answers the old flag, so the impression is logged once per run, however many banners
  // are drawn.
  if (!std::exchange(PerRun<Seen>().isTracked, true))
    AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic("impression", {{"placement", "song_package"}});
}

void SongPackRewardItem::Draw(const SongGift& gift, bool isReady, int step) {
  claimButton->SetActive(isReady);
  countDown->object().SetActive(!isReady);
  const auto songs = int64_t(gift.songs.size());
  description->SetText(songs > 0 ? FillCount(isReady ? "1517" : "1518", songs)
                                 : FillCount("889", gift.diamonds));
  chest->Close(step);
  // At most one background is on: the one whose index is the step that the chest makes of this
  // number.
  for (size_t i = 0; i < listBg.size(); ++i) listBg[i]->SetActive(int(i) == chest->Step(step));
}

Routine SongPackRewardItem::CountDown() {
  // Asks the clock anew each second instead of subtracting, so late frames don't add up to an
  // error.
  for (double left; (left = SongPackOffer::SecondsLeft()) > 0;) {
    countDown->SetText(GlobalService::GetTimeText(left));
    co_await RealSeconds(1);
  }
  countDown->SetText(GlobalService::GetTimeText(0));
  // Without this check Init would start another countdown that is over at once, again and again.
  // It comes last because it stops this very routine.
  if (PackOwner().CanOfferSongPackReward()) Init();
}

void SongPackRewardItem::OnClaimButton() {
  // Noted before the advert, because by the time of the message Present may answer with the next
  // pack.
  claimed_ = SongPackOffer::Present();
  AskForPackAdvert();
}

void SongPackRewardItem::OnUnlocked(Message&) {
  // Emptying claimed_ lets one claim open the popup once; an unlock that finds it empty only
  // redraws the banner.
  if (const auto won = std::exchange(claimed_, {})) {
    LogPack("reward_unlock", *won, from);
    ShowSongPackRewardPopup(won);
  }
  Init();
}

void SongPackRewardItem::OnClickBannerButton() {
  const auto config = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.Config();
  if (!config->bannerClick) return;
  const char* const place =
      PackOwner().CanOfferSongPackReward() ? "song_package_ready" : "song_package_countdown";
  AnalyticsHelper::Instance().LogSongPackRewardAnalyticDic("click",
                                                           {{"placement", place}, {"location", from}});
  ShowSongPackRewardPopup(std::nullopt);
}

void SongPackRewardItem::ShowSongPackRewardPopup(std::optional<SongPackOffer::Pack> won) {
  SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{std::move(won), from});
}

void SongPackRewardItem::ShowSample() {
  const auto song = std::make_shared<ConfigSongDataItem>();
  Draw({.songs = {song, song}}, true, 0);
}
void SongPackRewardItem::ShowSampleEmpty() {
  Draw({.diamonds = SongGift::kInsteadOfSong}, false, 1);
}
void SongPackRewardItem::ShowSampleLong() {
  // Draw reads just the number of songs, so twelve empty rows will do.
  Draw({.songs = std::vector<SongRow>(12)}, true, 2);
}

// ---- The popup

void RewardSongPackPopup::OnSet(const Any& data) {
  // Without data of this type the popup shows the present offer and reports an empty placement.
  payload_ = data.Or(RewardSongPackPopupData());
  isWon_ = isUnopened_ = payload_.won.has_value();
  pack_ = isWon_ ? *payload_.won : SongPackOffer::Present();
  LogPack("reward_view", pack_, payload_.from);
}

void RewardSongPackPopup::OnEnableFS() {
  SVView::OnEnableFS();
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &RewardSongPackPopup::OnUnlocked);
  // Undoes what an unfinished Reveal may have left. isUnopened_ stays true until the chest has
  // opened, so a popup enabled again before that plays it from the start.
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
  const auto songs = int64_t(pack_.gift.songs.size());
  title->SetText(songs > 0 ? FillCount("1517", songs) : Localization::Get("GiftForYou"));
  claimButton->SetActive(isReady && !isWon_);
  waiting->SetActive(!isReady);
  ShowDiamondsForSongs(*none, pack_.gift.diamonds);
  chest->Close(step);
  ShowSongs();
}

void RewardSongPackPopup::ShowSongs() {
  FitToRows(*list, pack_.gift.songs.size());
  list->Show(int(pack_.gift.songs.size()), [this](int index) {
    SceneObject& row = list->Take("ItemSong4");
    SongCardUGUI& card = *row.Get<SongCardUGUI>();
    card.SetModel(pack_.gift.songs[size_t(index)]);
    if (!isWon_) card.HideAllPlayBtn();
    card.SetTxtIndex(index + 1);
    card.tempPos = index + 1;
    card.from = "song_pack_reward";
    // Rows are used again for other songs; without the Remove a reused card would call
    // OnSongPlayed several times for one click.
    card.OnSongPlayClicked.Remove(this, &RewardSongPackPopup::OnSongPlayed);
    card.OnSongPlayClicked.Add(this, &RewardSongPackPopup::OnSongPlayed);
    return &row;
  });
}

void RewardSongPackPopup::OnSongPlayed(SongCardUGUI*, const SongRow&) {
  GlobalService::Instance()->CurrentSongPlayType = pack_.name;
}

Routine RewardSongPackPopup::CountDown() {
  for (double left; (left = SongPackOffer::SecondsLeft()) > 0;) {
    ShowTimeLeft(GlobalService::GetTimeText(left));
    co_await RealSeconds(1);
  }
  ShowTimeLeft(GlobalService::GetTimeText(0));
  if (!PackOwner().CanOfferSongPackReward()) co_return;
  // Flag and pack change before InitUI, which draws from both: songs just won give way to the new
  // offer, and the claim button comes back.
  isWon_ = false;
  pack_ = SongPackOffer::Present();
  InitUI();
}

// Below songs just won it says that others are meant.
void RewardSongPackPopup::ShowTimeLeft(const std::string& time) {
  countDown->SetText(isWon_ ? FillCount("NextFreeSongs", PackOwner().GetAmountSongPackReward(), time)
                            : FillText("1519", "{0}", time));
}

// pack_ is settled before the advert starts, as OnUnlocked reports and reveals whatever it holds.
void RewardSongPackPopup::OnClaimButtonClick() {
  pack_ = SongPackOffer::Present();  // another gift may have brought one of those that it shows
  AskForPackAdvert();
}

void RewardSongPackPopup::OnUnlocked(Message&) {
  LogPack("reward_unlock", pack_, payload_.from);
  // Set before InitUI, so that the claim button goes and ShowSongs no longer hides the play
  // buttons.
  isWon_ = isUnopened_ = true;
  InitUI();
  StartRoutine(Reveal());
}

// The chest alone; then the songs rise out of it.
Routine RewardSongPackPopup::Reveal() {
  constexpr double kOpenStands = 1.2;
  constexpr float kSongsRise = 0.8f;
  // The claim has moved the step on by now, so the chest that was offered is one back: 3 opens as
  // 2, and 0 stays 0.
  const int step = std::max(SongPackOffer::Step() - 1, 0);
  content->alpha = 0;
  chest->object().SetActive(true);
  const std::function<void()> sound = [step] {
    AudioEffectManager::Instance()->PlayOpenChestSongPackReward(step);
  };
  co_await chest->Open(step, sound);
  co_await Seconds(kOpenStands);
  isUnopened_ = false;
  chest->object().SetActive(false);
  // What rises is the opacity: from 0 to 1 in 0.8 seconds, after the open chest has stood for 1.2.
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
  isWon_ = true;
  ShowSampleSongs(SIZE_MAX, 2, "23:59:59");
}

void RewardSongPackPopup::ShowSampleSongs(size_t most, int step, const std::string& timeLeft) {
  Orvane::SongManager::SongManager::LoadMainSongList(
      [=, this] {
        pack_.gift = {.songs = *AskedByProfile().mainSongs()};
        // min keeps resize from padding a short list with empty rows, so SIZE_MAX means the whole
        // list.
        pack_.gift.songs.resize(std::min(most, pack_.gift.songs.size()));
        if (most == 0) pack_.gift.diamonds = SongGift::kInsteadOfSong;
        // An empty time stands for a pack that is ready.
        Draw(timeLeft.empty(), step);
        ShowTimeLeft(timeLeft);
      },
      this);
}
