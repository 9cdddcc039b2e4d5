#include "liveops/weekly/weekly_challenge_controller.h"

#include "actions/home_questions.h"
#include "base/time/time_manager.h"
#include "catalogue/assets/settings_asset.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/run_result.h"
#include "session/session_questions.h"
#include "session/time_helper.h"

using namespace Orvane;
using Norq::GameConfig::SongDifficultyFilter;
using Norq::GameConfig::WeeklyChallengeConfig;

DESCRIBE(WeeklyChallengeController) {}
DESCRIBE(WeeklyChallengeAssetsConfig) {
  field("RewardChestSprites", &WeeklyChallengeAssetsConfig::RewardChestSprites);
  field("DifficultyBorderSprites", &WeeklyChallengeAssetsConfig::DifficultyBorderSprites);
}

namespace Orvane {
namespace {

constexpr const char* kWinsKey = "WEEKLY_CHALLENGE_WINS";
constexpr int kWeek = 7;
constexpr double kTimePatience = 5;  // seconds

const auto& WeeklyFeature() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->WeeklyChallenge;
}

std::string SeasonDateText(LocalTime time) {
  return ToText(WrittenDate{.ticks = time.ticks});
}

bool SongDataFilterCheck(const ConfigSongDataItem& song, const WeeklyChallengeConfig& config) {
  return song.country == config.SongCountry && song.autoContentSpeed == 0 && !song.typeSong.empty() &&
         !song.singerName.empty() && !song.songName.empty();
}

// The oldest first.
std::vector<WeeklyChallengeWin> KeptWins() {
  std::vector<WeeklyChallengeWin> wins;
  const std::string text = preferences().GetText(kWinsKey);
  if (!text.empty()) ReadJsonText(text, wins);
  return wins;
}

SongRow SongOfWeek(int id) {
  const auto table = ConfigManager::Instance()->configSongData();
  return table ? table->GetSongDataItemById(id) : nullptr;
}

[[maybe_unused]] const bool weekIsTold = AddStartStep(StartStage::TypesDescribed, [] {
  using Week = WeeklyChallengeController;
  AskedByHome().hasChallengeCard = Week::HasCard;
  AskedByHome().isWeeklyChallengeNew = Week::CheckFirstOpen;
  AskedBySession().bestOfWeek = [](int songId) { return Week::Instance()->GetPlayerSongData(songId); };
  AskedBySession().keepBestOfWeek = [](const RunResult& run) {
    return Week::Instance()->UpdateSongDataScore(run.song->id, run.crowns, run.stars, run.score, false,
                                                 run.song->qrdID);
  };
});

}  // namespace

void WeeklyChallengeController::OnCreated() {
  MessageBus::Subscribe(MessageBusType::EndWeeklyChallengeEvent, this, &WeeklyChallengeController::EndEvent);
  MessageBus::Subscribe(MessageBusType::ShowWeeklyChallengeInfo, this,
                        &WeeklyChallengeController::OnShowInfo);
}

void WeeklyChallengeController::OnShowInfo(Message&) {
  if (!SV_Root::Instance()->HavePopup()) SV_Root::Instance()->LoadPopup("WeeklyChallengeInfoPopup");
}

// ---- Whether there is one

std::shared_ptr<const WeeklyChallengeConfig> WeeklyChallengeController::Config() {
  return WeeklyFeature().Config();
}

const WeeklyChallengeAssetsConfig& WeeklyChallengeController::AssetConfig() {
  static const WeeklyChallengeAssetsConfig kNone;
  const auto* const asset = SettingsAsset<WeeklyChallengeAssetsConfig>("WeeklyChallengeAssetsConfig");
  return asset ? *asset : kNone;
}

bool WeeklyChallengeController::IsOpenToPlayer() {
  return WeeklyFeature().IsEnabled() && !ABTestManager::Instance()->IsInKidMode() &&
         PlayerDataService::Instance()->GetPlayerData().Level() >= Config()->LevelUnlockWeeklyChallenge;
}

bool WeeklyChallengeController::HasCard() {
  if (!IsOpenToPlayer()) return false;
  if (Instance()->Initialized()) return true;
  const auto songs = ConfigManager::Instance()->configSongData();
  const auto config = Config();
  return songs && std::ranges::any_of(songs->records, [&](const SongRow& song) {
           const auto isItsKind = [&](const SongDifficultyFilter& filter) {
             return filter.Amount > 0 && EqualsIgnoreCase(filter.DifficultyTag, song->typeSong);
           };
           return SongDataFilterCheck(*song, *config) &&
                  std::ranges::any_of(config->WeeklyChallengeDifficultyFilters, isItsKind);
         });
}

bool WeeklyChallengeController::CheckFirstOpen() {
  return preferences().GetInt(FirstTimeOpenCheck) == 0 && HasCard();
}

// ---- A season begins

void WeeklyChallengeController::Init(OnReady callback) {
  if (isReady_) {
    InitFakeLeaderBoardData();  // if they are missing
    if (callback) callback(*season_);
    return;
  }
  if (callback) waiting_.push_back(std::move(callback));
  if (!std::exchange(isStarting_, true)) StartRoutine(Start());
}

Routine WeeklyChallengeController::Start() {
  co_await AskTime();
  season_ = WeeklyChallengeInfo::FromText(preferences().GetText(WeeklyChallengeDataKey));
  if (season_ && IsChallengeEnded()) {
    GetRewardItems();
    season_.reset();
  }
  if (GetWeeklyChallengeSongListData().empty()) season_.reset();  // all its songs have left
  if (!season_) InitFakeData();
  isStarting_ = false;
  if (!season_) co_return;  // nothing to play: the next visit at home tries again
  isReady_ = true;
  InitFakeLeaderBoardData();
  for (const OnReady& callback : std::exchange(waiting_, {})) callback(*season_);
}

// The game's clock serves where nobody tells the time.
Routine WeeklyChallengeController::AskTime() {
  co_await NextFrame();
  const std::string address = Setting("timeServiceUrl");
  if (std::exchange(isTimeKnown_, true) || address.empty() || TimeManager::IsCheat_ForceUseSystemTime())
    co_return;
  HttpCall call;
  call.url = address;
  call.limits.whole = kTimePatience;
  const std::shared_ptr<HttpRequest> request = SendHttp(std::move(call));
  co_await Until(request);
  if (request->error() == HttpError::None) {
    TimeManager::Instance()->HandleLocalTimeResponse(WorldTimeAPI(), request->body());
  } else {
    LogError("[WeeklyChallenge] Time service: " + request->errorText());
  }
}

void WeeklyChallengeController::InitFakeData() {
  const std::vector<int> songs = InitSongIds();
  if (songs.empty()) return LogError("[WeeklyChallenge] There are no songs for a week");
  const LocalTime monday =
      Norq::Gdk::Extension::DateTimeExtensions::StartOfWeek(TimeManager::Instance()->GameTime(), 1);
  season_ = std::make_unique<WeeklyChallengeInfo>();
  season_->CurrentChallengeConfig = {
      .Id = NewGuid(),
      .SeasonNumber = Dice().Range(1, 100),
      .StartDate = SeasonDateText(monday),
      .EndDate = SeasonDateText(monday.AddDays(std::max(Config()->EventDuration, kWeek))),
      .SongIDs = songs};
  SaveData();
}

std::vector<int> WeeklyChallengeController::InitSongIds() const {
  std::vector<int> drawn;
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) return drawn;
  const auto config = Config();
  std::vector<SongDifficultyFilter> filters = config->WeeklyChallengeDifficultyFilters;
  const auto left = std::ranges::find(filters, Dice().Chance(0.5) ? "Hell" : "Master",
                                      &SongDifficultyFilter::DifficultyTag);
  if (left != filters.end()) filters.erase(left);
  for (const SongDifficultyFilter& filter : filters) {
    std::vector<int> songs;
    for (const SongRow& song : table->records) {
      if (SongDataFilterCheck(*song, *config) && EqualsIgnoreCase(song->typeSong, filter.DifficultyTag))
        songs.push_back(song->id);
    }
    Dice().Shuffle(songs);
    songs.resize(std::min(songs.size(), size_t(std::max(filter.Amount, 0))));
    drawn.insert(drawn.end(), songs.begin(), songs.end());
  }
  return drawn;
}

void WeeklyChallengeController::SaveData() const {
  preferences().SetText(WeeklyChallengeDataKey, season_->ToText());
  preferences().Save();
}

const WeeklyChallengeData* WeeklyChallengeController::GetCurrentWeeklyChallengeData() const {
  return season_ ? &season_->CurrentChallengeConfig : nullptr;
}

// ---- A season ends

// Who travels may be back in Sunday: that is no wrong clock.
bool WeeklyChallengeController::IsMadeByWrongClock() const {
  return season_ && season_->CurrentChallengeConfig.Start() > TimeManager::Instance()->GameTime().AddDays(1);
}

bool WeeklyChallengeController::IsChallengeEnded() const {
  return !season_ || IsMadeByWrongClock() ||
         TimeManager::Instance()->GameTime() >= season_->CurrentChallengeConfig.End();
}

bool WeeklyChallengeController::EndIfOver() {
  if (!isReady_ || !IsChallengeEnded()) return false;
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::EndWeeklyChallengeEvent));
  return true;
}

void WeeklyChallengeController::EndEvent(Message&) {
  if (!isReady_) return;
  GetRewardItems();
  season_.reset();
  isReady_ = false;
  Init();
  MessageBus::Announce(Message(MessageBusType::StartWeeklyChallengeEvent));
}

int WeeklyChallengeController::SongsForRank(int rank) {
  if (rank < 1 || rank > 30) return 0;
  return rank == 1 ? 30 : rank == 2 ? 15 : rank == 3 ? 10 : rank <= 10 ? 5 : 3;
}

// What is to be told is on the disk before it is given, and the season only goes afterwards: killed at any
// moment, the game gives and tells it once.
void WeeklyChallengeController::GetRewardItems() {
  constexpr int kInsteadOfSong = 2;  // diamonds
  const std::string& id = season_->CurrentChallengeConfig.Id;
  std::vector<WeeklyChallengeWin> wins = KeptWins();
  const int rank = HasPlayed() && !IsMadeByWrongClock() ? GetPlayerRank().first : -1;
  if (const int count = SongsForRank(rank); count > 0) {
    SongGift gift = SongGift::Next(size_t(count));
    auto win = std::ranges::find(wins, id, &WeeklyChallengeWin::Season);
    if (win == wins.end()) {
      win = wins.insert(
          win,
          {.Season = id, .PlayerRank = rank, .Diamonds = kInsteadOfSong * (count - int(gift.songs.size()))});
      for (const SongRow& song : gift.songs) win->SongIDs.push_back(song->id);
      preferences().SetText(kWinsKey, WriteJson(wins).Dump());
      preferences().SaveNow();
    }
    PlayerDataService::Instance()->GiveOnce("weekly challenge " + id, [&] {
      gift.songs.clear();
      for (const int song : win->SongIDs) {
        if (const SongRow row = SongOfWeek(song)) gift.songs.push_back(row);
      }
      gift.diamonds = win->Diamonds;
      gift.Give(UNLOCK_METHOD::WEEKLY_CHALLENGE_REWARD, "weekly_challenge");
    });
  }
  preferences().Delete(WeeklyChallengeDataKey);
  preferences().Save();
}

bool WeeklyChallengeController::TellReward() {
  const std::vector<WeeklyChallengeWin> wins = KeptWins();
  SV_Root& popups = *SV_Root::Instance();
  if (wins.empty() || popups.HavePopup() || popups.LoadingPopup()) return false;
  const WeeklyChallengeWin& win = wins.front();
  WeeklyChallengeRewardData told{
      .Songs = {}, .PlayerRank = win.PlayerRank, .Diamonds = win.Diamonds, .Season = win.Season};
  for (const int id : win.SongIDs) {
    if (const SongRow song = SongOfWeek(id)) told.Songs.push_back(song);
  }
  popups.LoadPopup("WeeklyChallengeRewardPopup", told);
  return true;
}

void WeeklyChallengeController::ForgetReward(const std::string& season) {
  std::vector<WeeklyChallengeWin> wins = KeptWins();
  std::erase_if(wins, [&](const WeeklyChallengeWin& win) { return win.Season == season; });
  preferences().SetText(kWinsKey, wins.empty() ? "" : WriteJson(wins).Dump());
  preferences().Save();
}

// ---- Its songs

std::vector<WeeklyChallengeSongData> WeeklyChallengeController::GetWeeklyChallengeSongListData() const {
  std::vector<WeeklyChallengeSongData> songs;
  if (!season_) return songs;
  for (const int id : season_->CurrentChallengeConfig.SongIDs) {
    if (const SongRow song = SongOfWeek(id)) songs.push_back({song});  // some may have left the table
  }
  return songs;
}

std::shared_ptr<PlayerSongModel> WeeklyChallengeController::GetPlayerSongData(int songId) const {
  const auto* const best =
      season_ ? season_->PlayerInfo.PlayerSongData.Find(std::to_string(songId)) : nullptr;
  return best ? *best : nullptr;
}

bool WeeklyChallengeController::IsSongReplayAds(int songId) const {
  return IsSongPlayed(songId) && Config()->ReplayRewardAds;
}

SongRow WeeklyChallengeController::NextUnplayed() const {
  for (const WeeklyChallengeSongData& song : GetWeeklyChallengeSongListData()) {
    if (!IsSongPlayed(song.SongData->id)) return song.SongData;
  }
  return nullptr;
}

bool WeeklyChallengeController::UpdateSongDataScore(int id, int crown, int star, int score,
                                                    bool isWatchRewarded, const std::string& qrdId) {
  if (!season_ || std::ranges::count(season_->CurrentChallengeConfig.SongIDs, id) == 0) return false;
  rankBefore_ = GetPlayerRank().first;
  const ProfileNeighbours& asked = AskedByProfile();
  const int base = score / std::max(asked.totalMultiplier(), 1);
  std::shared_ptr<PlayerSongModel>& best = season_->PlayerInfo.PlayerSongData[std::to_string(id)];
  bool isNew = !best;
  if (isNew) best = std::make_shared<PlayerSongModel>(id, crown, star, base, score, isWatchRewarded, qrdId);
  if ((asked.isUsingMultiplier() ? best->scoreMult : best->score) < score && !isNew) {
    best->TakeScore(base, score);
    isNew = true;
  }
  isNew |= star > best->star || crown > best->crown;
  best->star = std::max(best->star, star);
  best->crown = std::max(best->crown, crown);
  if (isNew) SaveData();
  return isNew;
}

PlayRequest WeeklyChallengeController::RequestFor(const SongRow& song) {
  return {.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::WEEKLY_CHALLENGE, .from = kFrom};
}

std::optional<PlayRequest> WeeklyChallengeController::RequestAfterVideo(const Message& message) const {
  const int id = message.data.Or(-1);
  const SongRow song = IsSongPlayed(id) ? SongOfWeek(id) : nullptr;
  return song ? std::optional(RequestFor(song)) : std::nullopt;
}

}  // namespace Orvane
