/*
 * Runs the player's weekly challenge: it draws songs for a season, keeps the best results, pays
 * the prize and has it told. All lasting state is in the profile; the controller itself holds
 * little more than whether the season is ready and who waits for it. Init starts the Start
 * routine, which learns the time, settles weeks that are over and makes a new season where none is
 * left. EndIfOver announces the end, and EndEvent pays and calls Init again. A paid prize waits in
 * the profile until TellReward shows it and ForgetReward removes it.
 */
#include "liveops/weekly/weekly_challenge_controller.h"

#include "actions/home_questions.h"
#include "base/time/time_manager.h"
#include "catalogue/assets/settings_asset.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/dated_pages.h"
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

using WeekPages = DatedPages<WeeklyChallengeInfo>;

constexpr int kWeek = 7;
constexpr double kTimePatience = 5;  // seconds

const auto& WeeklyFeature() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->WeeklyChallenge;
}

std::string SeasonDateText(LocalTime time) {
  return ToText(WrittenDate{.ticks = time.ticks});
}

// Used both to offer the card and to draw the songs, so the two judge a song by the same
// conditions.
bool SongDataFilterCheck(const ConfigSongDataItem& song, const WeeklyChallengeConfig& config) {
  return song.country == config.SongCountry && song.autoContentSpeed == 0 && !song.typeSong.empty() &&
         !song.singerName.empty() && !song.songName.empty();
}

// What the profile keeps of it. Ask each time: the whole object may be replaced between two frames.
WeeklyChallenges& KeptWeeks() {
  auto& kept = Profile().weeklyChallenge;
  return kept ? *kept : kept.emplace();
}

// Null where the table isn't there or doesn't have the song, so callers test the result.
SongRow SongOfWeek(int id) {
  const auto table = ConfigManager::Instance()->configSongData();
  return table ? table->GetSongDataItemById(id) : nullptr;
}

[[maybe_unused]] const bool weekIsTold = AddStartStep(StartStage::TypesDescribed, [] {
  using Week = WeeklyChallengeController;
  // The session and home reach the controller through these functions. Instance() is called inside
  // them, at the time of the question and not at registration.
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
  whoPlays().onAnother.Add(this, &WeeklyChallengeController::OnAnother);
}

// Home then brings their week, if they have one.
void WeeklyChallengeController::OnAnother(AnotherPlays news) {
  if (news != AnotherPlays::Player) return;
  // Readiness and rank belong to the former player's profile. With isReady_ left true, Init would
  // take its short way and skip Start for the new one.
  isReady_ = false;
  rankBefore_ = 0;
  MessageBus::Announce(Message(MessageBusType::StartWeeklyChallengeEvent));
}

void WeeklyChallengeController::OnShowInfo(Message&) {
  if (!SV_Root::Instance()->HavePopup()) SV_Root::Instance()->LoadPopup("WeeklyChallengeInfoPopup");
}

// ---- Whether there is one

std::shared_ptr<const WeeklyChallengeConfig> WeeklyChallengeController::Config() {
  return WeeklyFeature().Config();
}

const WeeklyChallengeAssetsConfig& WeeklyChallengeController::AssetConfig() {
  // A static empty config, so that the returned reference stays valid where the asset is missing.
  static const WeeklyChallengeAssetsConfig kNone;
  const auto* const asset = SettingsAsset<WeeklyChallengeAssetsConfig>("WeeklyChallengeAssetsConfig");
  return asset ? *asset : kNone;
}

bool WeeklyChallengeController::IsOpenToPlayer() {
  // The order matters: the config is dereferenced last, after the feature has said that it is
  // enabled.
  return WeeklyFeature().IsEnabled() && whoPlays().IsGrownUp() &&
         Profile().Level() >= Config()->LevelUnlockWeeklyChallenge;
}

bool WeeklyChallengeController::HasCard() {
  if (!IsOpenToPlayer()) return false;
  // A season that is ready has its songs, so the search through the whole table is spared.
  if (Instance()->Initialized()) return true;
  const auto songs = ConfigManager::Instance()->configSongData();
  const auto config = Config();
  return songs && std::ranges::any_of(songs->records, [&](const SongRow& song) {
           const auto isItsKind = [&](const SongDifficultyFilter& filter) {
             // A filter with Amount 0 draws nothing, so its songs don't justify a card.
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

WeeklyChallengeInfo* WeeklyChallengeController::Season() {
  // Points into the profile. Don't keep it over a co_await, as the profile may be another one
  // afterwards.
  std::optional<WeeklyChallengeInfo>& season = KeptWeeks().season;
  return season ? &*season : nullptr;
}

void WeeklyChallengeController::Init(OnReady callback) {
  // The short way: the callback runs before Init returns. Otherwise it is queued and runs in a
  // later frame, so callers must cope with both.
  if (isReady_ && !KeptWeeks().HasOwed(TimeManager::Instance()->GameTime())) {
    InitFakeLeaderBoardData();  // if they are missing
    if (callback) callback(*Season());
    return;
  }
  if (callback) waiting_.push_back(std::move(callback));
  // The exchange lets one Start run at a time. Further calls in the meantime just add their
  // callbacks to the queue.
  if (!std::exchange(isStarting_, true)) StartRoutine(Start());
}

Routine WeeklyChallengeController::Start() {
  co_await AskTime();
  // Asked after the wait, since another person may have begun to play during it. From here to the
  // end nothing waits again, so the profile stays the same throughout.
  if (!whoPlays().IsGrownUp()) {  // the week is judged by the grown-up's songs: their home begins it anew
    // Has to be cleared on every way out, or no later Init could start the routine again.
    isStarting_ = false;
    co_return;
  }
  while (KeptWeeks().OpenFirst(TimeManager::Instance()->GameTime()) && IsChallengeEnded()) GetRewardItems();
  // By now weeks that are over have been paid in the loop above. This one may still be running,
  // but without songs it can't be played, so it is paid and removed and the next line draws
  // another.
  if (Season() && GetWeeklyChallengeSongListData().empty()) EndSeason();  // all its songs have left
  if (!Season()) InitFakeData();
  isStarting_ = false;
  // Callbacks stay in waiting_ and are called by a later Start that succeeds.
  if (!Season()) co_return;  // nothing to play: the next visit at home tries again
  isReady_ = true;
  InitFakeLeaderBoardData();
  // The queue is emptied before the calls. A callback may therefore call Init itself without
  // changing the list that is being walked.
  for (const OnReady& callback : std::exchange(waiting_, {})) callback(*Season());
}

// The game's clock serves where nobody tells the time.
Routine WeeklyChallengeController::AskTime() {
  // Waits a frame in any case, so a season is not made ready within the call of Init that started
  // it.
  co_await NextFrame();
  const WorldTimeAPI service;
  // The flag is set with the first attempt, whatever comes of it. A failed request isn't repeated
  // at the next Init.
  if (std::exchange(isTimeKnown_, true) || service.GetAPI().empty() ||
      TimeManager::IsCheat_ForceUseSystemTime())
    co_return;
  HttpCall call;
  call.url = service.GetAPI();
  call.maxBytes = service.mostBytes;
  // Start waits for this request, so the limit is also about the longest that a missing answer can
  // hold up the week.
  call.limits.whole = kTimePatience;
  const std::shared_ptr<HttpRequest> request = SendHttp(std::move(call));
  co_await Until(request);
  if (request->error() == HttpError::None) {
    TimeManager::Instance()->HandleLocalTimeResponse(service, request->body());
  } else {
    LogError("[WeeklyChallenge] Time service: " + request->errorText());
  }
}

void WeeklyChallengeController::InitFakeData() {
  const std::vector<int> songs = InitSongIds();
  // Leaves without a season and without saving, which Start then recognises.
  if (songs.empty()) return LogError("[WeeklyChallenge] There are no songs for a week");
  // The season starts on the Monday of this week, not today. Begun on a Wednesday, it has two days
  // behind it already.
  const LocalTime monday =
      Norq::Gdk::Extension::DateTimeExtensions::StartOfWeek(TimeManager::Instance()->GameTime(), 1);
  // It lasts at least 7 days: EventDuration 3 gives 7, and 14 gives 14. SeasonNumber is drawn at
  // random, so it neither counts up nor identifies the season; Id does that.
  KeptWeeks().season.emplace().CurrentChallengeConfig = {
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
  // A copy, because one filter is taken out below and the config must keep it.
  std::vector<SongDifficultyFilter> filters = config->WeeklyChallengeDifficultyFilters;
  // Either Hell or Master sits out, with even chances. Filters of Easy 2, Hard 2, Master 1 and
  // Hell 1 thus give five songs if the table has enough. This search needs the exact spelling of
  // the tag; where it isn't found, all filters stay.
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
    // Takes fewer where the table has fewer: Amount 4 with 3 matching songs gives 3. A negative
    // Amount counts as 0.
    songs.resize(std::min(songs.size(), size_t(std::max(filter.Amount, 0))));
    drawn.insert(drawn.end(), songs.begin(), songs.end());
  }
  return drawn;
}

void WeeklyChallengeController::SaveData() {
  Profile().NeedSaveOnly();
  PlayerDataService::Instance()->Save();
}

const WeeklyChallengeData* WeeklyChallengeController::GetCurrentWeeklyChallengeData() const {
  return Season() ? &Season()->CurrentChallengeConfig : nullptr;
}

// ---- A season ends

bool WeeklyChallengeController::IsChallengeEnded() const {
  const LocalTime now = TimeManager::Instance()->GameTime();
  // No season counts as ended, so the tests after it can use the pointer. The end itself no longer
  // belongs to the week. A season that is still to come also counts, which happens when the clock
  // has gone back.
  return !Season() || now >= Season()->End() || WeekPages::IsToCome(*Season(), now);
}

bool WeeklyChallengeController::EndIfOver() {
  // Does nothing until Start has finished, so the end can't be announced for a week that is just
  // being settled.
  if (!isReady_ || !IsChallengeEnded()) return false;
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::EndWeeklyChallengeEvent));
  return true;
}

void WeeklyChallengeController::EndEvent(Message&) {
  if (!isReady_ || !whoPlays().IsGrownUp()) return;
  // A week that is over is paid but left in place for Start to deal with; one that is cut short is
  // removed at once, or Start would find it still running and go on with it.
  IsChallengeEnded() ? GetRewardItems() : EndSeason();  // before its end for who tries things
  // Must come before Init, which could otherwise take its short way and keep the old week.
  isReady_ = false;
  Init();
  // The new season isn't ready yet, as Start waits at least a frame. Whoever needs it passes a
  // callback to Init.
  MessageBus::Announce(Message(MessageBusType::StartWeeklyChallengeEvent));
}

void WeeklyChallengeController::EndSeason() {
  // Paid first, since the prize is worked out from the season that is then dropped. There must be
  // a season when this is called.
  GetRewardItems();
  KeptWeeks().season.reset();
}

// The prize, what is to be told of it and that it is paid are one save.
void WeeklyChallengeController::GetRewardItems() {
  constexpr int kInsteadOfSong = 2;  // diamonds
  const WeeklyChallengeInfo& week = *Season();
  const int count = week.SongsOwed();
  // A week that is still to come isn't paid, even though IsChallengeEnded counts it as ended.
  if (count == 0 || WeekPages::IsToCome(week, TimeManager::Instance()->GameTime())) return;
  // Id and count are copies, as give runs later inside GiveOnce and raises SongsPaid itself.
  const std::string id = week.Name();
  const auto give = [&] {
    SongGift gift = SongGift::Next(size_t(count));
    // Each song that can't be given is replaced by 2 diamonds. With 3 owed and one song found,
    // these are 2 * (3 - 1) = 4.
    gift.diamonds = kInsteadOfSong * (count - int(gift.songs.size()));
    gift.Give(UNLOCK_METHOD::WEEKLY_CHALLENGE_REWARD, "weekly_challenge");
    WeeklyChallengeWin win{
        .Season = id, .SongIDs = {}, .PlayerRank = Season()->Rank(), .Diamonds = gift.diamonds};
    for (const SongRow& song : gift.songs) win.SongIDs.push_back(song->id);
    std::vector<WeeklyChallengeWin>& wins = KeptWeeks().wins;
    // Keeps a single entry for each season, so ForgetReward can go by the season alone.
    std::erase_if(wins, [&](const WeeklyChallengeWin& one) { return one.Season == id; });
    wins.push_back(std::move(win));
    Season()->SongsPaid += count;
  };
  // SongsPaid is part of the key, so a season can be paid in portions. After 2 songs, a third one
  // owed has the key ending in " after 2" and isn't taken for the first payment.
  const std::string more = week.SongsPaid > 0 ? " after " + std::to_string(week.SongsPaid) : "";
  if (PlayerDataService::Instance()->GiveOnce("weekly challenge " + id + more, give)) return;
  // Reached when GiveOnce didn't give. Just the count is brought up to date, so that the same
  // songs aren't owed again.
  Season()->SongsPaid += count;
  SaveData();
}

bool WeeklyChallengeController::TellReward() {
  const std::vector<WeeklyChallengeWin>& wins = KeptWeeks().wins;
  SV_Root& popups = *SV_Root::Instance();
  // False means that nothing was shown, and the caller may try again later. A popup that is still
  // loading counts as well, or two could come at once.
  if (wins.empty() || popups.HavePopup() || popups.LoadingPopup()) return false;
  // The oldest comes first and stays in the list. Until ForgetReward is called for its season, the
  // next TellReward shows it again.
  const WeeklyChallengeWin& win = wins.front();
  WeeklyChallengeRewardData told{
      .Songs = {}, .PlayerRank = win.PlayerRank, .Diamonds = win.Diamonds, .Season = win.Season};
  for (const int id : win.SongIDs) {
    // Songs that have left the table are missing from what is told, though they were given.
    if (const SongRow song = SongOfWeek(id)) told.Songs.push_back(song);
  }
  popups.LoadPopup("WeeklyChallengeRewardPopup", told);
  return true;
}

void WeeklyChallengeController::ForgetReward(const std::string& season) {
  std::erase_if(KeptWeeks().wins, [&](const WeeklyChallengeWin& win) { return win.Season == season; });
  SaveData();
}

// ---- Its songs

std::vector<WeeklyChallengeSongData> WeeklyChallengeController::GetWeeklyChallengeSongListData() const {
  std::vector<WeeklyChallengeSongData> songs;
  if (!Season()) return songs;
  for (const int id : Season()->CurrentChallengeConfig.SongIDs) {
    if (const SongRow song = SongOfWeek(id)) songs.push_back({song});  // some may have left the table
  }
  return songs;
}

std::shared_ptr<PlayerSongModel> WeeklyChallengeController::GetPlayerSongData(int songId) const {
  // The results are kept under the id written as text, the same key that UpdateSongDataScore uses.
  // Null means that there is none for this song.
  const auto* const best =
      Season() ? Season()->PlayerInfo.PlayerSongData.Find(std::to_string(songId)) : nullptr;
  return best ? *best : nullptr;
}

bool WeeklyChallengeController::IsSongReplayAds(int songId) const {
  return IsSongPlayed(songId) && Config()->ReplayRewardAds;
}

SongRow WeeklyChallengeController::NextUnplayed() const {
  // Goes by the order in which the songs were drawn, and ends with null when all have been played.
  for (const WeeklyChallengeSongData& song : GetWeeklyChallengeSongListData()) {
    if (!IsSongPlayed(song.SongData->id)) return song.SongData;
  }
  return nullptr;
}

bool WeeklyChallengeController::UpdateSongDataScore(int id, int crown, int star, int score,
                                                    bool isWatchRewarded, const std::string& qrdId) {
  if (!Season() || std::ranges::count(Season()->CurrentChallengeConfig.SongIDs, id) == 0) return false;
  // Taken before the result goes in, as the rank may change with it.
  rankBefore_ = GetPlayerRank().first;
  const ProfileNeighbours& asked = AskedByProfile();
  // The score without its multiplier: 900 at a multiplier of 3 gives 300. The max keeps a
  // multiplier of 0 from dividing by zero.
  const int base = score / std::max(asked.totalMultiplier(), 1);
  // A reference to the entry itself, which is created empty if the song is new, so the assignment
  // below stores the result in the season.
  std::shared_ptr<PlayerSongModel>& best = Season()->PlayerInfo.PlayerSongData[std::to_string(id)];
  bool isNew = !best;
  if (isNew) best = std::make_shared<PlayerSongModel>(id, crown, star, base, score, isWatchRewarded, qrdId);
  // With a multiplier in use the run is measured against the best multiplied score, else against
  // the plain one. If 300 and 900 are kept, a plain 500 is a new best, and a multiplied 800 isn't.
  // An equal score changes nothing.
  if ((asked.isUsingMultiplier() ? best->scoreMult : best->score) < score && !isNew) {
    best->TakeScore(base, score);
    isNew = true;
  }
  // Has to stand before the two lines below, which raise the values it compares with. Stars and
  // crowns are kept apart from the score, so the best of each may come from different runs.
  isNew |= star > best->star || crown > best->crown;
  best->star = std::max(best->star, star);
  best->crown = std::max(best->crown, crown);
  // A run that improves nothing costs no save, and the result tells the caller which it was.
  if (isNew) SaveData();
  return isNew;
}

PlayRequest WeeklyChallengeController::RequestFor(const SongRow& song) {
  return {.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::WEEKLY_CHALLENGE, .from = kFrom};
}

std::optional<PlayRequest> WeeklyChallengeController::RequestAfterVideo(const Message& message) const {
  // A message without an id gives -1. Just a song that has been played gets a request here, as the
  // video is the price of playing it again.
  const int id = message.data.Or(-1);
  const SongRow song = IsSongPlayed(id) ? SongOfWeek(id) : nullptr;
  return song ? std::optional(RequestFor(song)) : std::nullopt;
}

}  // namespace Orvane
