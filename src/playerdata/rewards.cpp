// What the player gets for levels, days, ads and words.
#include "base/time/time_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "playerdata/merge/profile_join.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_file.h"

namespace {

constexpr int kLastDay = 28;             // of the calendar of daily rewards
constexpr int kLevelOfOfferedSong = -6;  // tells its card that it comes with a song pack

std::shared_ptr<GameConfigFirebase> Remote() {
  return ConfigManager::Instance()->configsFrb;
}
std::shared_ptr<const Norq::GameConfig::SongPackRewardConfig> SongPackReward() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.Config();
}

}  // namespace

// ---- Gifts

bool PlayerDataService::GiveOnce(std::string_view name, const std::function<void()>& give,
                                 std::function<void()> kept) {
  // The name in givenOnce is the proof that a gift was given. It enters the profile together with
  // the gift, and both are saved together, so neither can be there without the other. Gifts may be
  // nested: one that is given inside another leaves the closing steps to the outermost.
  PlayerDataModel& profile = GetPlayerData();
  const bool isNew = !profile.givenOnce.Has(name);
  // Gifts nested in this one may add callbacks; if it fails, just those are dropped.
  const size_t toldBefore = kept_.size();
  if (isNew) {
    // This copy serves twice: to go back to when `give` throws, and to work out afterwards what
    // the gift brought.
    const Json before = profile.ToJson();
    // The old value is kept because a nested gift must not end the outer one's state when it is
    // done.
    const bool isWithinOther = std::exchange(isGiving_, true);
    try {
      // Noted before giving, so the same name asked for within `give` is already taken.
      profile.givenOnce.Add(name);
      give();
    } catch (...) {
      isGiving_ = isWithinOther;
      kept_.resize(toldBefore);
      // Takes back the name and whatever `give` had done so far. The profile is assigned in place,
      // so references to it still hold, but those to things inside it may not.
      profile = std::move(*PlayerDataModel::FromJson(before));
      profile.NeedSave();
      throw;
    }
    isGiving_ = isWithinOther;
    // Only the outermost gift is noted, since its copy from before covers the nested ones as well.
    // A profile without a cloud owner needs no such note.
    if (!isGiving_ && !profile.cloud_owner.empty()) NoteGain(name, before);
    profile.NeedSave();
    ForceSave(true);
  }
  // Also for a gift that was given earlier: if the game ended before its callback ran, the
  // callback gets another chance now.
  if (kept) kept_.push_back(std::move(kept));
  if (!isGiving_) {
    // The list is emptied before the loop, so each callback is handed over once.
    for (std::function<void()>& each : std::exchange(kept_, {})) ProfileFile::WhenSaved(std::move(each));
  }
  return isNew;
}

// The same may be given on another device before either hears of it: joining them takes one of the two back.
void PlayerDataService::NoteGain(std::string_view name, const Json& before) {
  constexpr size_t kLatest = 50;
  PlayerDataModel& profile = GetPlayerData();
  // The amounts are found by comparing the profile before and after, so `give` needn't report
  // them.
  Json gain = ProfileJoin::Gain(before, profile.ToJson());
  if (gain.empty()) return;
  profile.giftAmounts.Set(name, std::move(gain));
  std::vector<Json::Member>& all = profile.giftAmounts.members();
  // One gift adds at most one entry, so taking away the first brings 51 back to 50.
  if (all.size() > kLatest) all.erase(all.begin());
}

// Older versions kept beside the profile what adverts had brought.
void PlayerDataService::TakeOldDebts() {
  static constexpr const char *kSongs = "PREF_GOT_REWARD_SONG_TO_CLAIM",
                              *kOccasions = "FS_PROGRESSION_RW_COUNT", *kChest = "IS_OWE_FS_REWARD_IDX",
                              *kLastChest = "FS_LAST_CLAIM_REWARD_INDEX",
                              *kAll[] = {kSongs, kOccasions, kChest, kLastChest};
  Preferences& old = preferences();
  // Without any of the old keys there is nothing to take, and no name is spent on it.
  if (std::ranges::none_of(kAll, [&](const char* key) { return old.Has(key); })) return;
  const auto take = [&] {
    // A missing chest index is read as -1, which keeps it apart from index 0.
    GetPlayerData().owedForAds = {old.GetInt(kSongs), old.GetInt(kOccasions), old.GetInt(kChest, -1),
                                  old.GetInt(kLastChest, -1)};
  };
  // The keys are deleted only once the profile is on the disk. If the game is killed in between,
  // the next start finds them again; the name stops a second taking, and the callback still clears
  // them.
  GiveOnce("songs owed by older versions", take, [] {
    for (const char* const key : kAll) preferences().Delete(key);
    preferences().Save();
  });
}

// The weekly challenge lay there, too.
void PlayerDataService::TakeOldWeek() {
  static constexpr const char *kSeason = "WEEKLY_CHALLENGE", *kWins = "WEEKLY_CHALLENGE_WINS";
  PlayerDataModel& profile = GetPlayerData();
  // An empty optional means that the old week was not looked for yet. It is filled even when
  // nothing is found.
  if (!profile.weeklyChallenge) {
    Orvane::WeeklyChallenges& week = profile.weeklyChallenge.emplace();
    const std::string season = preferences().GetText(kSeason), wins = preferences().GetText(kWins);
    if (!season.empty()) ReadJsonText(season, week.season);
    if (!wins.empty()) ReadJsonText(wins, week.wins);
    if (season.empty() && wins.empty()) return;
    ForceSave(true);
  }
  // Also reached when the week was taken earlier but the game ended before the old keys were
  // deleted.
  if (!preferences().Has(kSeason) && !preferences().Has(kWins)) return;
  // Deleted any sooner, the week could be lost with a profile that never reached the disk.
  ProfileFile::WhenSaved([] {
    for (const char* const key : {kSeason, kWins}) preferences().Delete(key);
    preferences().Save();
  });
}

// ---- Levels

RewardLevelState PlayerDataService::GetStateLevelReward(int level) {
  const PlayerDataModel& profile = GetPlayerData();
  const std::vector<int>& claimed = profile.level_reward_claimed;
  // Asked first, because a claimed level has been reached as well and would otherwise count as
  // open. At level 7, an unclaimed 7 is open and 8 is locked.
  if (std::find(claimed.begin(), claimed.end(), level) != claimed.end()) return RewardLevelState::Claimed;
  return profile.Level() >= level ? RewardLevelState::Unlock : RewardLevelState::Lock;
}

bool PlayerDataService::AddLevelRewardForUser(const LevelGift& gift) {
  if (GetStateLevelReward(gift.level) != RewardLevelState::Unlock) return false;
  const auto give = [&] {
    GetPlayerData().level_reward_claimed.push_back(gift.level);
    AddCoin(gift.coins);
    // Coins go straight to the player; diamonds and the song, if there is one, travel as one
    // SongGift, which also notes how the song was won.
    SongGift song{.diamonds = gift.diamonds};
    if (gift.song) song.songs.push_back(gift.song);
    song.Give(UNLOCK_METHOD::NORMAL);
  };
  // The level is part of the name, so each level has its own gift, and the claim above is saved
  // with it.
  return GiveOnce("gift of level " + std::to_string(gift.level), give);
}

// ---- Days

DailyRewardNormalUserClaimed& PlayerDataService::GetUserDailyReward() {
  std::optional<DailyRewardNormalUserClaimed>& record = GetPlayerData().dailyRewardNormal;
  if (!record) record.emplace();
  return *record;
}

void PlayerDataService::ResetDailyRewardState() {
  std::optional<DailyRewardNormalUserClaimed>& record = GetPlayerData().dailyRewardNormal;
  // Dates count, not hours: claimed at 23:50, it can be claimed again from midnight, local time.
  if (!record || !record->claimed || LocalTime{record->timeOpen}.Date() == Time().LocalNow().Date()) return;
  record->claimed = false;
  GetPlayerData().NeedSave();
}

DailyRewardFacts PlayerDataService::UpdateDayClaimDailyReward(int day) {
  DailyRewardNormalUserClaimed& record = GetUserDailyReward();
  // Empty facts are the answer whenever nothing was given: already claimed, no row for the day, or
  // a gift of that name given before.
  if (record.claimed) return {};
  const std::optional<DailyRewardFacts> row = AskedByProfile().dailyReward(day);
  if (!row) return {};
  DailyRewardFacts given;  // one kind a day
  // The first kind that is at least 1 wins: a row with 100 coins and 5 diamonds pays the coins
  // only. A song comes only when the other three are below 1.
  if (row->coin >= 1) {
    given.coin = row->coin;
  } else if (row->diamond >= 1) {
    given.diamond = row->diamond;
  } else if (row->continue_item >= 1) {
    if (!Remote()->isContinueByContinueItem) given.coin = Remote()->coinRewardWhenOffContinueItemInDailyBonus;
  } else {
    given.song = row->song;
  }
  // Read once, so that the record and the gift's name can't fall on two sides of midnight.
  const LocalTime now = Time().LocalNow();
  const auto give = [&] {
    record.timeOpen = now.ticks;
    record.claimed = true;
    // Day 27 is kept as 27; day 28 goes back to 0 and sets loop, which then stays set.
    record.currentClaimed = day >= kLastDay ? 0 : day;
    record.loop |= day >= kLastDay;
    AddCoin(given.coin);
    SongGift song{.diamonds = given.diamond};
    if (given.song) song.songs.push_back(given.song);
    song.Give(UNLOCK_METHOD::NORMAL);
  };
  // By its place, too: who flies west has the same date twice.
  const std::string date = std::to_string(now.ticks / kTicksPerDay);
  if (!GiveOnce("gift of day " + std::to_string(day) + " on " + date, give)) return {};
  AskedByProfile().checkDailyRewardBadge();
  return given;
}

// ---- The bonus for watching an ad

void PlayerDataService::UpdateStateDailyRewardAds(bool active) {
  std::optional<DailyRewardWithAds>& record = GetPlayerData().dailyRewardAds;
  if (!record) record.emplace();
  // The time starts anew with each call, whether the bonus is switched on or off.
  record->timeCache = Time().LocalNow().ticks;
  record->isActive = active;
  GetPlayerData().NeedSave();
}

bool PlayerDataService::IsActveDailyRewardWithAds() {
  std::optional<DailyRewardWithAds>& record = GetPlayerData().dailyRewardAds;
  if (!record || !record->isActive) return false;
  const std::vector<int>& offer = Remote()->DailyAdOfferReward;
  // The third number of the offer is its length in minutes; a shorter list means 30.
  const double minutes = offer.size() > 2 ? offer[2] : 30;
  const double since = Time().LocalNow().SecondsSince(LocalTime{record->timeCache});
  // With 30 minutes it holds up to and including 1800 seconds. A start that lies in the future,
  // after the clock was set back, ends it.
  if (since >= 0 && since <= 60 * minutes) return true;
  // Asking can change the profile: the first question after the end switches the bonus off.
  record->isActive = false;
  GetPlayerData().NeedSave();
  return false;
}

void PlayerDataService::UpdateRealRewardAdsWhenPlaySong() {
  // The answer is frozen when a song starts, and the question about double experience reads only
  // this copy. A bonus that runs out during the song still counts for it.
  const bool isActive = IsActveDailyRewardWithAds();
  std::optional<DailyRewardWithAds>& record = GetPlayerData().dailyRewardAds;
  if (record) record->realActive = isActive;
}
bool PlayerDataService::IsActveDailyRewardWithAdsForDoubleExp() {
  const std::optional<DailyRewardWithAds>& record = GetPlayerData().dailyRewardAds;
  return record && record->realActive;
}

// ---- Song packs

int PlayerDataService::GetAmountSongPackReward() {
  const std::vector<int> amounts = SongPackReward()->amountSongsOffer;
  // The amounts come round again: with 3 and 5, the first claim offers 3 songs, the second 5, the
  // third 3.
  return amounts.empty() ? 0 : amounts[size_t(GetPlayerData().numDayClaimSongPackReward) % amounts.size()];
}

bool PlayerDataService::CanOfferSongPackReward() {
  const PlayerDataModel& profile = GetPlayerData();
  // The first offer depends on neither the switch nor the time.
  if (profile.numDayClaimSongPackReward == 0) return true;
  return SongPackReward()->dailyOfferSong &&
         IsDayOver(profile.lastTimeClaimSongPackReward, Time().LocalNow().ticks, kTicksPerDay);
}

// A kept song that was won or bought elsewhere makes the offer anew.
const SongGift& PlayerDataService::GetListSongPackReward(bool isGenNew) {
  const ProfileNeighbours& asked = AskedByProfile();
  const auto isToBeWon = [&](const SongRow& song) {
    // The kept songs are copies with a level of their own, so the catalogue's row is looked up by
    // key and asked instead. A song that has left the catalogue can't be won.
    const SongRow row = asked.findSong(asked.song(*song).key);
    return row && asked.isToBeWon(*row);
  };
  // One song that can't be won any more is enough to replace the whole offer. An offer of diamonds
  // alone is also made anew each time.
  if (!isGenNew && !songPackOffer_.songs.empty() && std::ranges::all_of(songPackOffer_.songs, isToBeWon))
    return songPackOffer_;
  songPackOffer_ = SongGift::Next(size_t(GetAmountSongPackReward()));
  songNameUnlockTracking.clear();
  songIdUnlockTracking.clear();
  // Fixed along with the offer, because claiming raises the counter: a first offer stays
  // "song_package_1" after the claim, too.
  songPackDay_ = GetPlayerData().numDayClaimSongPackReward + 1;
  for (SongRow& song : songPackOffer_.songs) {
    const SongFacts facts = asked.song(*song);
    const std::string_view between = songIdUnlockTracking.empty() ? "" : ", ";
    songNameUnlockTracking.append(between).append(facts.name);
    songIdUnlockTracking.append(between).append(facts.key);
    // The card's copy takes the row's place only after its name and key were noted for tracking.
    song = asked.copySong(*song, kLevelOfOfferedSong);
  }
  return songPackOffer_;
}

void PlayerDataService::OnClaimSongPackReward() {
  PlayerDataModel& profile = GetPlayerData();
  // The time and the counter decide when the next offer comes and how large it is; they are saved
  // together with the songs.
  profile.lastTimeClaimSongPackReward = Time().LocalNow().ticks;
  ++profile.numDayClaimSongPackReward;
  // Gives the offer as GetListSongPackReward last made it, so that must have run before.
  songPackOffer_.Give(UNLOCK_METHOD::REWARD_AD);
  ForceSave(true);
}

std::string PlayerDataService::NumSongUnlockTracking() {
  // Asked before there was an offer, it counts the coming claim in the same way.
  if (!songPackDay_) songPackDay_ = GetPlayerData().numDayClaimSongPackReward + 1;
  return "song_package_" + std::to_string(songPackDay_);
}

// ---- Word hunt

Routine PlayerDataService::WaitForWordHuntManager() {
  // Asked anew on each check, as the answer is null until the field's feature has filled it in.
  const auto isThere = [] { return AskedByProfile().wordHunt() != nullptr; };
  co_await Until(isThere);
  ProfileWordHunt& wordHunt = *AskedByProfile().wordHunt();
  // Before Init, so that a word made there is heard. It also comes before the test, so new words
  // reach the profile even when the experiment is off.
  wordHunt.WordGenerated().Add(this, &PlayerDataService::OnWordGenerated);
  if (!ABTestManager::Instance()->ABTestWordHunt().enabled) co_return;
  const PlayerDataModel& profile = GetPlayerData();
  wordHunt.Init(profile.huntingWord, profile.huntedLetters);
}

void PlayerDataService::OnWordGenerated(const std::string& word, const std::vector<std::string>& letters) {
  PlayerDataModel& profile = GetPlayerData();
  profile.huntingWord = word;
  profile.huntedLetters = letters;
  // The date comes from the game's time, not from the local clock that the daily rewards go by.
  profile.SetWordHuntLastCycleTime(TimeManager::Instance()->GameTime().Date());
  profile.NeedSave();
}

void PlayerDataService::IncreaseWordHuntCycle() {
  PlayerDataModel& profile = GetPlayerData();
  profile.countCycleWordHunt = (profile.countCycleWordHunt + 1) % HuntedWord::kSeries;
  // Back at 0 a new series begins, and its days have to be open for claiming again.
  if (profile.countCycleWordHunt == 0) profile.claimedWordHunts.clear();
  profile.NeedSave();
}

bool PlayerDataService::GiveForWord(int day, const std::function<void()>& give) {
  PlayerDataModel& profile = GetPlayerData();
  // A function rather than a value, because the gift below may add the day and the list must be
  // asked again.
  const auto isClaimed = [&] {
    return std::ranges::find(profile.claimedWordHunts, day) != profile.claimedWordHunts.end();
  };
  if (isClaimed()) return false;
  // The day is noted inside the gift, so both are saved together, and if `give` throws both are
  // taken back.
  const bool isNew = GiveOnce(profile.GiftName(), [&] {
    give();
    profile.claimedWordHunts.push_back(day);
  });
  // Comes about when a gift of this name was given before but the day is missing from the list. It
  // is noted without paying again.
  if (!isClaimed()) {  // else its popup would come for ever
    profile.claimedWordHunts.push_back(day);
    profile.NeedSave();
    ForceSave(true);
  }
  // Told in both cases, since the day is claimed now either way; the result says whether anything
  // was paid.
  MessageBus::Announce(Message(MessageBusType::ClaimWordHunt));
  return isNew;
}
