#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/ordered_map.h"
#include "engine/time/date.h"
#include "playerdata/hunted_word.h"
#include "playerdata/id_list.h"
#include "playerdata/player_song_model.h"
#include "playerdata/playlist.h"
#include "playerdata/quest_pack.h"
#include "playerdata/sync_local_data.h"
#include "playerdata/weekly_challenge_info.h"

class ConfigSongDataItem;

struct ItemInventory {
  int boostShield = 0, boostCheckpoint = 0, boostMultiplier = 0;
  float infShield = 0, infCheckpoint = 0, infMultiplier = 0;
};

struct DailyRewardNormalUserClaimed {
  int64_t timeOpen = 0;    // of the last claim, in local ticks
  int currentClaimed = 0;  // its day in the calendar
  bool claimed = false;    // today
  bool loop = false;       // the calendar has been through once
};

// Quests whose diamonds the player has.
struct DailyQuestsClaimed {
  int64_t day = 0;  // when it began, in local ticks
  std::vector<int> ids;
};

struct DailyRewardWithAds {
  int64_t timeCache = 0;  // local ticks
  bool isActive = false;
  bool realActive = false;  // when the song under way began
};

// What adverts bring between plays, as far as the player hasn't got it.
struct OwedForAds {
  int songsToChoose = 0;
  int occasions = 0;   // for an advert, in this round of chests
  int chest = -1;      // reached and not yet opened
  int lastChest = -1;  // that was opened in this round
};

// From a tournament's chest: the player has it, and hasn't seen it.
struct TournamentWin {
  std::vector<QuestReward> reward;
  int rank = 0;      // the place that won it
  std::string name;  // of that tournament
};

// What a guest who has joined the account has in a tournament.
struct GuestEntrant {
  std::string id;         // by which the service knew them
  bool isJoined = false;  // their place is the account's
  std::string tournament_id;
  int stars = 0, claimed = 0;  // for when the account enters it
};
// Videos that were watched for diamonds.
struct DiamondVideos {
  int64_t day = 0;  // when it began, in local ticks
  int watched = 0;
};

// What UserLevelChanged carries.
struct LevelUpVFXData {
  int OldLevel = 0, NewLevel = 0;
  bool IsInQueue = false;
};

// All that the game remembers about the player. Ask PlayerDataService for it each time: the whole object may
// be replaced between two frames.
class PlayerDataModel : public HuntedWord {
 public:
  using SongRecord = std::shared_ptr<PlayerSongModel>;
  using SongRecords = engine::OrderedMap<std::string, SongRecord>;
  using Checkpoints = engine::OrderedMap<std::string, CheckpointDataModel>;
  using SongId = std::pair<int, std::string>;  // number and content id

  // ---- As they are stored: a member's name is its key in the file. Who writes one calls NeedSave.

  std::string facebook_id, facebook_name;  // of the social account; empty for a guest
  std::string appsflyer_id;
  std::string username, avatarId, country;
  bool isCreated = false, isMigrated = false;
  engine::OrderedMap<std::string, std::string> unlockedAvatars;
  std::string push_id, OneSignal, OneSignalUserID;
  std::string device_id;
  int status = 0;
  int64_t last_login = 0;                                        // s since 1970, local
  engine::OrderedMap<std::string, std::string> demographicData;  // answers by question
  int kidModeAvatarId = 0;
  std::string kidProfileName;

  int levelNew = 1, xp = 0;
  int ruby = 0, coin = 0, gachaKey = 0;
  int rubyEarned = 0, rubySpent = 0, coinEarned = 0;
  bool unlimitedLife = false;
  std::optional<ItemInventory> inventory;
  int multiplier = 0;

  SongRecords new_song_data, new_song_data_kid;
  Checkpoints checkpoints, checkpoints_kid;
  IdList favorite, favoriteKid;
  std::vector<SongHistoryData> listSongPlayed, listSongPlayedKid;
  std::string last_song_played_id_new;                              // "{number}|{content id}"
  engine::OrderedMap<std::string, int64_t> song_buy, songpack_buy;  // ticks by id
  std::vector<std::shared_ptr<Orvane::Playlist::Playlist>> playlists;

  std::vector<int> level_reward_claimed;
  std::optional<DailyRewardNormalUserClaimed> dailyRewardNormal;
  std::optional<DailyRewardWithAds> dailyRewardAds;
  std::optional<DailyQuestsClaimed> dailyQuestsClaimed;
  engine::Json dailyQuest;  // the day, as missions/ keeps it
  int questDaysPlayed = 0;
  OwedForAds owedForAds;
  DiamondVideos diamondVideos;
  int boxes = 0;             // caught in songs and not yet opened
  IdList givenOnce;          // names of gifts, see PlayerDataService::GiveOnce
  engine::Json giftAmounts;  // what the latest of them have added here, by their names
  int numDayClaimSongPackReward = 0;
  int64_t lastTimeClaimSongPackReward = 0;  // local ticks
  bool is_user_in_offer_song_pack_reward = false;
  int totalFreeSongPlayedContinues = 0;
  engine::OrderedMap<int, std::string> sotdList;  // "{number}|{content id}" by day
  std::string firstDateSOTD;
  std::optional<QuestPack> currentQuests;
  int questCycle = 0;  // the number of that pack, from 0
  bool isQuestTutDone = false;
  std::vector<WordPage> otherWords;  // DatedPages, beside the word that is open

  // None: an older version kept it beside the profile.
  std::optional<Orvane::WeeklyChallenges> weeklyChallenge;

  std::string userFirstPlayDate;
  int first_score = 0;
  int crownsTournament = 0, crownsOldTournament = 0;
  int claimedPersonalReward = 0, oldClaimedPersonalReward = 0;
  std::string tournament_id, oldTournament_id, tournamentUsername;
  GuestEntrant guestEntrant;
  std::string askedChest;  // the tournament whose chest is on its way to this device
  TournamentWin untoldTournament;
  // A battle season's prize that the player hasn't been told of, as the server tells it.
  engine::Json untoldSeason;
  int onlineWin = 0, onlineLose = 0, elo = 100;
  int64_t lastTimeDisconnect = 0;

  int tutorial2Step = 0;
  std::optional<::SyncLocalData> sync_local_data;

  // Of the account's copy on the server; see CloudAccount. The packed texts stand here, so that they always
  // fit the profile that they lie in.
  // Whose progress this is, also after they have signed out; empty: a guest's.
  std::string cloud_owner;
  int64_t cloud_revision = 0;      // of the last state that both had
  std::string cloud_common;        // that state, packed; empty: none yet
  std::string cloud_upload;        // the id of what is on its way, until the answer comes
  std::string cloud_sending;       // that, packed
  bool cloud_dirty = false;        // something has changed since
  bool cloud_guest_waits = false;  // a guest's profile is put aside, and comes back
  std::string boards_id;           // who the player is on the boards

  // "{number}|{content id}"
  static std::optional<SongId> ReadSongId(std::string_view text);

  // ---- The file

  // Marks it for being written, here and in the cloud; the first writes it two seconds later.
  void NeedSave();
  void NeedSaveOnly() { isChanged_ = true; }
  bool IsChanged() const { return isChanged_; }
  void SetSaved() { isChanged_ = false; }

  engine::Json ToJson() const;
  static std::unique_ptr<PlayerDataModel> FromJson(const engine::Json& json);

  // ---- Who the player is. Setters mark the file when the value differs.

  const std::string& Username() const { return username; }
  void SetUsername(std::string_view name) { Change(username, std::string(name)); }
  const std::string& AvatarId() const { return avatarId; }
  void SetAvatarId(std::string_view id) { Change(avatarId, std::string(id)); }
  const std::string& Country() const { return country; }
  void SetCountry(std::string_view code) { Change(country, std::string(code)); }
  bool IsCreated() const { return isCreated; }
  void SetIsCreated(bool created) { Change(isCreated, created); }
  bool IsMigrated() const { return isMigrated; }
  void AddUnlockAvatar(std::string_view id);
  const std::string& Push_id() const { return push_id; }
  void SetPush_id(std::string_view id) { Change(push_id, std::string(id)); }
  int64_t LastLogin() const { return last_login; }
  void SetLastLogin(int64_t seconds) { Change(last_login, seconds); }
  int64_t LastTimeDisconnect() const { return lastTimeDisconnect; }
  void SetLastTimeDisconnect(int64_t ticks) { Change(lastTimeDisconnect, ticks); }

  // Dates; an absent first day of play reads as today.
  engine::LocalTime UserFirstPlayDate() const;
  void SetUserFirstPlayDate(engine::LocalTime date);
  std::optional<engine::LocalTime> FirstDateSOTD() const;
  void SetFirstDateSOTD(std::optional<engine::LocalTime> date);
  void SetWordHuntLastCycleTime(engine::LocalTime time);
  // Opens a word whose gift is still to be paid, else that of the date. False: the day has none yet.
  bool OpenWord(engine::LocalTime now);
  // Marks the words whose gifts were given, as another device may have done.
  void MarkPaidWords();

  // ---- Made on first use

  ItemInventory& Inventory();
  ::SyncLocalData& SyncLocalData();
  ::ShopData& ShopData();
  ::RewardSongData& RewardSongData();
  LocalRankBMData& BattleModeRanking();

  // ---- Song records: those of the kid mode while it is on, except where it says otherwise

  SongRecords& SongData();
  const SongRecords& SongData() const { return const_cast<PlayerDataModel*>(this)->SongData(); }
  const SongRecords& PlayerSongs() const { return SongData(); }
  int PlayerSongCount() const { return int(SongData().size()); }
  void SetSongData(std::string_view key, SongRecord record);
  void ClearPlayerSongs();  // of the normal mode

  bool GetPlayerSongData(std::string_view key, SongRecord& record) const;
  bool GetPlayerSongData(int id, SongRecord& record) const { return GetPlayerSongData(id, "", record); }
  bool GetPlayerSongData(int id, std::string_view qrdId, SongRecord& record) const;
  SongRecord GetPlayerSongData(int id, std::string_view qrdId) const;

  bool SongPlayed(std::string_view key) const;
  std::vector<std::string> GetPlayedSongIDs() const;
  void MarkSongPlayed(int id);
  void SetUnlockMethod(const ConfigSongDataItem* song, UNLOCK_METHOD method, std::string_view songUnlockType);
  bool IsUnlockSongByRewardAds() const;

  // Takes the result of a play, or the opening of a song with nothing reached; answers whether something is
  // better than before.
  bool UpdateSongDataScore(int id, int crown, int star, int score, bool isWatchRewarded,
                           std::string_view qrdId);

  const CheckpointDataModel* GetSongCheckpoint(std::string_view key) const;
  void SaveSongCheckpoint(std::string_view key, int score, int star, bool force);

  // In the order in which they came.
  const std::vector<std::string>& GetListIdSongFavourite() const { return Favourites().all(); }
  bool IsFavorite(std::string_view key) const { return Favourites().Has(key); }
  // True when it is new among them.
  bool SetFavorite(const ConfigSongDataItem* song, bool on, std::string_view source);

  // The newest first, 120 at most.
  const std::vector<SongHistoryData>& ListSongPlayed();
  void AddSongPlayed(int id, std::string_view qrdId);
  std::optional<SongId> LastSongPlayNewID() const;
  void SetLastSongPlayNewID(int id, std::string_view qrdId);

  // Over the records of the normal mode, always: rankings show them.
  int GetTotalStar() const;
  int GetTotalCrown() const;
  float GetTotalScore() const;
  int GetTotalUniqueSongPlayed() const;
  int64_t GetTotalRanking() const;

  // ---- Experience and balances

  int Level() const { return levelNew; }
  int CalculateXP(std::string_view key, int star, int crown) const;
  void AddSongXP(std::string_view key, int star, int crown);
  int GetCurrentLevelRange() const;
  static int GetRequiredXP(int range);
  int NextLevelXP() const { return GetRequiredXP(GetCurrentLevelRange()); }
  int ExpNextLevel() const { return NextLevelXP() - xp; }
  void SetExpNextLevel(int) {}  // follows from the others
  void CheckForLevelUp();
  // Answers the levels gained.
  std::vector<int> AddExpLevel(int exp, bool needForce, bool addDouble);
  // Turns the stars of older versions into experience, once.
  void MigrateToNewLevelSystem();

  int Ruby() const { return ruby; }
  void SetRuby(int value);
  int Coin() const { return coin; }
  void SetCoin(int value);

  // All that makes songs the player's does it here, and OnBuySong tells it once, with the keys of those that
  // are new. Who owned one before keeps its time.
  void OwnSongs(const std::vector<std::string>& keys);

  bool IsUserInOfferSongPackReward() const { return is_user_in_offer_song_pack_reward; }
  void SetIsUserInOfferSongPackReward(bool is) { Change(is_user_in_offer_song_pack_reward, is); }
  int TotalFreeSongPlayedContinues() const { return totalFreeSongPlayedContinues; }
  void SetTotalFreeSongPlayedContinues(int count) { Change(totalFreeSongPlayedContinues, count); }
  void ResetTimeDailyReward(int64_t ticks);

 private:
  template <class T>
  void Change(T& member, T value) {
    if (member == value) return;
    member = std::move(value);
    NeedSave();
  }
  const IdList& Favourites() const;

  engine::Json unknown_;  // members of the file that this version doesn't know
  bool isChanged_ = false;
};
