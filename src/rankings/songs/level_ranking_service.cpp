/*
 * Keeps three kinds of rankings for the player's account: boards of single songs, the board by
 * crowns, and boards among friends. Begin starts the friend sync, in which Initial may first fill
 * the table from the device, QueryLevelRankFriendsInParse replaces it with the server's answer,
 * and IEUpdateNewRankingData builds sorted boards from it over several frames. FinishParseUpdate
 * or FailParseUpdate then tells the listeners. A finished run enters through TakeRun, which
 * updates the friends' board and asks for the song's board again. When the account changes, Forget
 * empties the tables, and answers to questions of the former account are not kept.
 */
#include "rankings/songs/level_ranking_service.h"

#include "base/files/file_utilities.h"
#include "cards/card_questions.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/country/geo_location_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/player_data_service.h"
#include "playerdata/song_key.h"
#include "playerdata/who_plays.h"
#include "session/multiplier_system.h"
#include "session/own_best.h"
#include "session/run_result.h"

DESCRIBE(LevelRankingService) {}

namespace {

constexpr const char* kFriendsFile = "LocalRankCache";
constexpr const char* kFriendsDay = "use_local_friend_cache";
constexpr const char* kFriendsCount = "count_friend_data";
constexpr const char* kCrownBoard = "GlobalRankingData2";
constexpr int kFriendsKeptFor = 2;  // days

int DayNumber() {
  // Whole days by the local clock; the division drops the rest, so 36 hours of ticks give 1.
  return int(Time().LocalNow().ticks / kTicksPerDay);
}

std::string FilteredKey(const LevelRankingService::SongBoard& board) {
  // Boards for one multiplier and for all must not overwrite each other. With multiplier 3 and the
  // filter on, the key ends in " x3"; with the filter off, or with no multipliers in use, it ends
  // in " all".
  const bool areAlike = MultiplierSystem::IsUsingMultiplier() && board.byCurMult;
  return board.Key() + (areAlike ? " x" + std::to_string(MultiplierSystem::CurrentMultiplier()) : " all");
}

// What the device has kept of that account's friends.
AllSongRanking ReadFriends(const std::string& account) {
  AllSongRanking kept;
  const auto stored = FileUtilities::LoadFile(kFriendsFile);
  if (!stored || stored->empty()) return kept;
  const Json::Parsed parsed = Json::Parse(FileUtilities::DecodeData(*stored));
  // Returns a new table and not the one just read, which may be half filled or belong to another
  // account.
  if (!parsed || !ReadJson(parsed.value, kept) || kept.owner != account) return {};
  return kept;
}

// The variable exists only so that its initializer adds the start step before the game runs; its
// value is not read.
[[maybe_unused]] const bool answersCards = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByCards().placeAmongFriends = [](const ConfigSongDataItem& song) -> std::optional<int> {
    const LevelRankingService& service = *LevelRankingService::Instance();
    if (!service.IsSyncFinish()) return std::nullopt;
    // Places count from 0 in the table and from 1 on cards, so the leader's 0 becomes 1 and the -1
    // for no place becomes 0. Before the sync is done there is no answer at all.
    return service.GetRankMeBySong(song.GetCorrectSongId()) + 1;
  };
});

}  // namespace

bool LevelRankingService::IsOpen() {
  return !Setting("cloudBaseUrl").empty() && whoPlays().IsGrownUp();
}
bool LevelRankingService::HasAccount() {
  return !Profile().facebook_id.empty();
}
std::string LevelRankingService::OwnName() {
  const PlayerDataModel& player = Profile();
  return player.facebook_name.empty() ? player.username : player.facebook_name;
}
bool& LevelRankingService::isCurrentMultiplierOnly() {
  struct Filter {
    bool isOn = false;
  };
  // Handed out by reference, so callers switch the filter by assigning to it.
  return PerRun<Filter>().isOn;
}

void LevelRankingService::OnCreated() {
  account_ = Profile().facebook_id;
  if (account_.empty())
    FileUtilities::DeleteFile(kFriendsFile);  // the game may have ended while they signed out
  MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this, &LevelRankingService::OnAccount);
  whoPlays().onAnother.Add(this, [this](AnotherPlays news) {
    // Begin does its own checks, so this call does nothing if the sync has begun or the boards are
    // closed.
    if (news == AnotherPlays::KidMode) Begin();  // the game may have started with the child
  });
}

// ---- The board of a song

std::string LevelRankingService::SongBoard::Key() const {
  return std::string(SongKey(id, qrdId));
}

LevelRankingService::SongBoard LevelRankingService::BoardOf(const ConfigSongDataItem& song) {
  // True without multipliers in use, whatever the filter says; with them the filter decides.
  const bool byCurMult = !MultiplierSystem::IsUsingMultiplier() || isCurrentMultiplierOnly();
  return {song.id, song.qrdID, ScoreOf(OwnBest(&song, GAME_PLAY_MODE::NORMAL)), byCurMult};
}

const SongRankingGlobal* LevelRankingService::KnownBoard(const SongBoard& board) const {
  const auto known = songs_.find(FilteredKey(board));
  // The score is part of the match because the board tells the place for it: one kept for 1200 is
  // no answer for 1500. The pointer leads into songs_, so a later answer for the same key changes
  // what it shows and Forget ends it.
  return known == songs_.end() || known->second.score != board.score ? nullptr : &known->second.board;
}

void LevelRankingService::AskSongBoard(const SongBoard& board, bool again, SongAnswer done) {
  const PlayerDataModel& player = Profile();
  const Json question = Json::Object({{"song_id", board.id},
                                      {"qrd_id", board.qrdId},
                                      {"level", player.Level()},
                                      {"user_id", player.facebook_id},
                                      {"user_name", player.facebook_name},
                                      {"score", board.score},
                                      {"country", GeoLocationManager::GetCountryCode()},
                                      {"multiplier", MultiplierSystem::CurrentMultiplier()},
                                      {"byCurMult", board.byCurMult}});
  const std::string function =
      MultiplierSystem::IsUsingMultiplier() ? "GetSongLeadMult" : "GetEachSongTop100";
  const std::string key = FilteredKey(board);
  // Another score or account is another question.
  const std::string name =
      function + "|" + key + " " + std::to_string(board.score) + " " + player.facebook_id;
  // Numbers the questions for each key from 1, so that an answer can tell whether a later question
  // has been asked.
  const int number = ++asked_[key];
  const auto take = [self = Ref(this), board, key, number, account = player.facebook_id,
                     done = std::move(done)](const CloudTask<Json>& task) {
    if (!self) return;
    // The answer was made for the account that asked, so after a change the caller gets none.
    if (account != Profile().facebook_id) return done(nullptr);
    SongRankingGlobal answer;
    const Json& rows = task.Result().result["data"];
    // A null list passes this test as an array does; any other type counts as a failure. ReadJson
    // stands last and fills the answer only if the rest is in order.
    if (task.IsFaulted() || task.Result().code != 0 || !(rows.IsArray() || rows.IsNull()) ||
        !ReadJson(task.Result().result, answer)) {
      LogError("GetGlobalLevelRanking  error " + task.Fault() + task.Result().error);
      return done(nullptr);
    }
    // If question 2 has been asked when answer 1 comes, the caller of 1 still gets it, but it is
    // neither kept nor announced and can't replace the newer board. The pointer is then good only
    // during the call.
    if (self->asked_[key] != number) return done(&answer);
    KnownSong& kept = self->songs_[key];
    // Kept before anybody is told, so that listeners to onSongBoard find it through KnownBoard.
    // They get the key of the song without the filter.
    kept = {board.score, std::move(answer)};
    done(&kept.board);
    self->onSongBoard(board.Key());
  };
  CloudCallCache::CallFunctionAsync<Json>(name, question, again)->ContinueWith(take);
}

void LevelRankingService::FetchGlobalLeaderboard(int id, const std::string& qrdid, int score) {
  if (!IsOpen()) return;
  const int best = ScoreOf(Profile().GetPlayerSongData(id, qrdid));
  // Asks with the better of the two scores: after a run of 800 with a best of 1200 it asks for
  // 1200. The callback is empty because the answer reaches the screens through songs_ and
  // onSongBoard.
  AskSongBoard(
      {id, qrdid, std::max(score, best), !MultiplierSystem::IsUsingMultiplier() || isCurrentMultiplierOnly()},
      false, [](auto*) {});
}

void LevelRankingService::TakeRun(const RunResult& run) {
  if (!IsOpen() || !run.song || run.mode != GAME_PLAY_MODE::NORMAL ||
      run.song->GetTypeData() == ItemSongType::LOCAL_SONG)
    return;
  const std::string& key = run.song->GetCorrectSongId();
  // A run without points, or before the friend sync has begun, can't change the friends' board.
  if (IsInit() && run.score > 0) {
    AddorUpdateMeScore(key, run.crowns, run.stars, run.score);
  } else if (const auto song = table_.DicSong.find(key); song != table_.DicSong.end()) {
    // Without this, GetYouBeatPlayerBySong would name the player passed in an earlier run once
    // more.
    song->second.rankMeOld = song->second.rankMe;  // it passed nobody
  }
  FetchGlobalLeaderboard(run.song->id, run.song->qrdID, run.score);
}

// ---- The board by crowns

void LevelRankingService::GetGlobalRankingData(bool isUpdateNew, int limit, int skipIndex,
                                               GlobalAnswer callback, bool again) {
  // Gives the code below something to call, so that it needs no checks.
  if (!callback) callback = [](auto*) {};
  // A kept board is the answer whatever limit and skipIndex are; these two count only when the
  // server is asked.
  if (globalRankingData_ && !isUpdateNew) return callback(&*globalRankingData_);
  const PlayerDataModel& player = Profile();
  const Json question = Json::Object({{"skip_index", skipIndex},
                                      {"limit", limit},
                                      {"user_id", player.facebook_id},
                                      {"total_ranking", int64_t(player.GetTotalRanking())}});
  const auto take = [self = Ref(this), account = player.facebook_id,
                     callback = std::move(callback)](const CloudTask<Json>& task) {
    if (!self) return;
    if (account != Profile().facebook_id) return callback(nullptr);
    GlobalRankingData board;
    if (task.IsFaulted() || task.Result().code != 0) {
      LogError("GetGlobalRankingData: Result PARSE failted" + task.Fault() + task.Result().error);
      // After a failed call the board stored on the device serves instead. It isn't put into
      // globalRankingData_, so the next call asks the server again.
      const Json::Parsed stored = Json::Parse(preferences().GetText(kCrownBoard));
      return callback(stored && ReadJson(stored.value, board) ? &board : nullptr);
    }
    // Here the server did answer, but without a usable board, and the stored one isn't used.
    if (!ReadJson(task.Result().result, board) || board.result_code != 1) return callback(nullptr);
    // Forget deletes this text, so that another account isn't shown it.
    preferences().SetText(kCrownBoard, task.Result().result.Dump());
    self->globalRankingData_ = std::move(board);
    callback(&*self->globalRankingData_);
  };
  CloudCallCache::CallFunctionAsync<Json>("GetGlobalRanking|crowns " + player.facebook_id, question, again)
      ->ContinueWith(take);
}

// ---- Friends

void LevelRankingService::OnAccount(Message&) {
  // The same account may sync again and keeps its tables. Another one, or none after signing out,
  // has them emptied first, which also lets Begin start anew.
  const bool isKnown = account_ == Profile().facebook_id;
  if (!isKnown) Forget();
  Begin();
  // They may have reached more elsewhere.
  if (isKnown && isSyncFinish_ && !syncing_.IsRunning()) syncing_ = StartRoutine(IEUpdateNewRankingData());
}

void LevelRankingService::Forget() {
  // Has to come first: the routine holds references into table_ and playerMe_ while it waits for
  // the next frame, and both are emptied below.
  StopRoutine(syncing_);
  account_ = Profile().facebook_id;
  // The numbers in asked_ go on counting, so an old answer can't carry the number of a later
  // question.
  songs_.clear();
  globalRankingData_.reset();
  table_ = {};
  // This makes IsInit false, without which Begin would return at once for the new account.
  playerMe_.reset();
  isSyncFinish_ = dataNotMatch_ = usingLocalData_ = false;
  FileUtilities::DeleteFile(kFriendsFile);
  for (const char* kept : {kFriendsDay, kFriendsCount, kCrownBoard}) preferences().Delete(kept);
  preferences().Save();
  // The list is emptied before the calls, so a callback that asks again joins the new list and not
  // the one being walked through.
  for (const auto& callback : std::exchange(waiting_, {})) callback(false);
}

void LevelRankingService::Begin() {
  if (IsInit() || !HasAccount() || !IsOpen()) return;
  // Sets playerMe_ and with it IsInit, so a second Begin stops at the check above.
  LoadPlayerMe();
  GetGlobalRankingData(false, 100, 0);
  syncing_ = StartRoutine(Initial());
}

void LevelRankingService::LoadPlayerMe() {
  const PlayerDataModel& player = Profile();
  // Starts from an empty record, so no song of an earlier load is left in it.
  OnePlayerRankingData& me = playerMe_.emplace();
  me.id = player.facebook_id;
  me.name = player.facebook_name;
  me.level = player.Level();
  me.totalCrown = player.GetTotalCrown();
  me.totalStar = player.GetTotalStar();
  me.multiplier = MultiplierSystem::CurrentMultiplier();
  me.country = player.country;
  for (const auto& [key, song] : player.SongData()) {
    // Songs without a score stay out, so the player gets no place in them.
    if (song->score > 0) me.new_rank[std::string(key)] = song->MakeSmall();
  }
}

Routine LevelRankingService::Initial() {
  const bool isOnline = NetworkReachability() != Reachability::None;
  if (!isOnline || !IsDayOver(preferences().GetInt(kFriendsDay), DayNumber(), kFriendsKeptFor + 1)) {
    // The account is copied because this runs in the background, away from the service's own
    // fields.
    const auto read = [account = account_] { return ReadFriends(account); };
    table_ = co_await InBackground(read);
    usingLocalData_ = !table_.dicFriend.empty();
  }
  // Stored friends give boards before the server has answered. Offline without any, the boards
  // hold the player alone.
  if (usingLocalData_ || !isOnline) co_await IEUpdateNewRankingData();
  // Asked in either case. If it fails, the boards built above stay in use.
  co_await QueryLevelRankFriendsInParse();
}

void LevelRankingService::RetryInitFriendData(std::function<void(bool)> onComplete) {
  // Nothing has begun that could be tried again, so the caller is told at once.
  if (!IsInit() || !IsOpen()) {
    if (onComplete) onComplete(false);
    return;
  }
  // Queued before the start, so that the run's end finds it. If a query is already under way, its
  // end answers this caller too.
  if (onComplete) waiting_.push_back(std::move(onComplete));
  // One that runs ends with an answer, too, and leaves no table half filled.
  if (!syncing_.IsRunning()) syncing_ = StartRoutine(QueryLevelRankFriendsInParse());
}

Routine LevelRankingService::QueryLevelRankFriendsInParse() {
  Json friends = Json::Array();
  for (const std::string& id : Split(Setting("friendIds"), ',')) {
    // Spaces and empty parts are dropped: "a, ,b" gives a and b.
    if (!Trim(id).empty()) friends.Add(Trim(id));
  }
  const auto task = ParseCloudClient::CallCloudFunctionConvertAsync<CloudFriendDataResult>(
      "QueryLevelRankFriendsInParse", Json::Object({{"friends_id", std::move(friends)}}));
  co_await Until(task);
  const CloudFriendDataResult& answer = task->Result().result;
  // A result code of 0 with no rows is a failure, but 0 with rows is taken, and so is another code
  // with no rows, which means no friends.
  if (task->IsFaulted() || task->Result().code != 0 || (answer.result_code == 0 && answer.data.empty())) {
    FailParseUpdate(task->Fault() + task->Result().error);
    co_return;
  }
  usingLocalData_ = false;
  // Replaced only after a good answer, so a failure leaves the former friends and boards.
  table_ = {};
  table_.owner = account_;
  table_.dicFriend = answer.data;
  co_await IEUpdateNewRankingData();
}

// The player comes last, with all that they have reached by then.
Routine LevelRankingService::IEUpdateNewRankingData() {
  // While the boards are rebuilt, lookups give no place and AddorUpdateMeScore refuses. That keeps
  // DicSong from changing under the loops below, which pause between frames.
  isSyncFinish_ = false;
  table_.DicSong.clear();
  int counter = 0;
  std::vector<std::string> ids;
  for (const auto& [id, record] : table_.dicFriend) {
    // The player's own id is left out even if the answer holds it, and added once below, so they
    // don't appear twice.
    if (!id.empty() && id != account_) ids.push_back(id);
  }
  ids.push_back(account_);
  for (const std::string& id : ids) {
    // Read again here because the player may have finished songs while the friends were merged.
    if (id == account_) LoadPlayerMe();
    const OnePlayerRankingData& player = id == account_ ? *playerMe_ : table_.dicFriend[id];
    const OnePlayerRankingData::Songs songs = player.RankDict();
    for (const auto& [song, best] : songs) {
      // A record whose scoreMult is 0 counts with its plain score: 500 and 0 give 500.
      table_.Merge(song, {id, player.name, best.score, best.scoreMult ? best.scoreMult : best.score,
                          best.star, best.crown, player.multiplier, player.level, player.country});
      // Entries that find the counter at 0 to 99 go straight on; the one that finds 100 resets it
      // and waits for the next frame. The count runs on from player to player and into the sorting
      // below.
      if (counter++ < MAX_PROCESS_PER_FRAME) continue;
      counter = 0;
      co_await NextFrame();
    }
  }
  for (auto& [key, song] : table_.DicSong) {
    song.Sort();
    song.UpdateRankMe(account_);
    // Old and new place start out equal, so a sync by itself doesn't count as passing somebody.
    // The place can only be found once the list is sorted.
    song.rankMeOld = song.rankMe;
    if (counter++ < MAX_PROCESS_PER_FRAME) continue;
    counter = 0;
    co_await NextFrame();
  }
  FinishParseUpdate();
}

void LevelRankingService::FinishParseUpdate() {
  // Only the server's friends are saved. Offline with nothing stored, the table has no owner and
  // must not be written as this account's.
  if (!usingLocalData_ && table_.owner == account_) {
    table_.lastUpdate = Time().UtcNow().ticks;
    SaveToLocal();
    dataNotMatch_ = false;
  }
  // Set before the announcement, because listeners ask for places at once and would get none.
  isSyncFinish_ = true;
  MessageBus::Announce(Message(MessageBusType::FinishSyncLevelRanking));
  // In Initial the server's answer is still to come after the stored friends, so those who wait
  // are not answered yet.
  if (usingLocalData_) return;
  for (const auto& callback : std::exchange(waiting_, {})) callback(true);
}

void LevelRankingService::FailParseUpdate(const std::string& why) {
  LogError("The friends didn't come: " + why);
  // isSyncFinish_ is left as it is, so boards from before can still be read.
  dataNotMatch_ = true;
  MessageBus::Announce(Message(MessageBusType::FailSyncLevelRanking));
  for (const auto& callback : std::exchange(waiting_, {})) callback(false);
}

void LevelRankingService::SaveToLocal() {
  preferences().SetInt(kFriendsDay, DayNumber());
  // One more than the friends, for the player.
  preferences().SetInt(kFriendsCount, int(table_.dicFriend.size()) + 1);
  // A copy, so that the background write doesn't read table_ while the game changes it. DicSong is
  // left out, as it is rebuilt from dicFriend after loading.
  const auto kept = std::make_shared<AllSongRanking>();
  kept->lastUpdate = table_.lastUpdate;
  kept->owner = table_.owner;
  kept->dicFriend = table_.dicFriend;
  const auto write = [kept] {
    FileUtilities::SaveFile(FileUtilities::EncodeData(WriteJson(*kept).Dump()), kFriendsFile);
  };
  // The player may have signed out meanwhile.
  const auto check = [self = Ref(this), kept] {
    // Forget may have deleted the file before the write put it back, so it is deleted once more.
    if (self && self->account_ != kept->owner) FileUtilities::DeleteFile(kFriendsFile);
  };
  RunInBackground(write, check, this);
}

int LevelRankingService::GetRankMeBySong(const std::string& songId) const {
  const auto song = table_.DicSong.find(songId);
  return !IsSyncFinish() || song == table_.DicSong.end() ? -1 : song->second.rankMe;
}

std::optional<InfoPlayerInSong> LevelRankingService::GetYouBeatPlayerBySong(const std::string& songId) const {
  const auto found = table_.DicSong.find(songId);
  if (!IsSyncFinish() || found == table_.DicSong.end()) return std::nullopt;
  const InfoInASong& song = found->second;
  const bool isAhead = song.rankMe < song.rankMeOld || (song.rankMe >= 0 && song.rankMeOld < 0);
  // The one now right behind the player is the one they passed. From place 4 to 2 this is 3, the
  // entry after theirs. If the player is last, the index equals the size and there is nobody to
  // name.
  const size_t passed = size_t(song.rankMe + 1);
  if (!isAhead || passed >= song.listPlayer.size()) return std::nullopt;
  return song.listPlayer[passed];
}

void LevelRankingService::AddorUpdateMeScore(const std::string& songId, int crown, int star, int scoreMult) {
  if (!playerMe_) return LogWarning("Level Ranking System is not initial");
  if (!isSyncFinish_) return LogWarning("We should wait for user finish sync all friends list data");
  const int multiplier = MultiplierSystem::CurrentMultiplier();
  // The plain score is the multiplied one divided back in whole numbers: 3000 at multiplier 3 is
  // kept as 1000 and 3000.
  const InfoPlayerInSong me{playerMe_->id, playerMe_->name, scoreMult / multiplier, scoreMult,         star,
                            crown,         multiplier,      playerMe_->level,       playerMe_->country};
  // The totals are read anew only if the table reports true.
  if (!table_.AddorUpdateMeScore(songId, me)) return;
  playerMe_->totalCrown = Profile().GetTotalCrown();
  playerMe_->totalStar = Profile().GetTotalStar();
  playerMe_->multiplier = multiplier;
}
