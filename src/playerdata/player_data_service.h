#pragma once

#include <any>
#include <unordered_map>

#include "base/bus/message_bus.h"
#include "base/bus/singletons.h"
#include "engine/data/math.h"
#include "engine/draw/sprite.h"
#include "engine/time/scheduler.h"
#include "game.h"
#include "playerdata/player_data_model.h"
#include "playerdata/profile_neighbours.h"
#include "playerdata/reward_items.h"

// What the balance messages carry.
struct ChangedData {
  int OldData = 0, NewData = 0;
  int AddedData() const { return NewData - OldData; }
};

enum class RewardLevelState : int32_t { Lock, Unlock, Claimed };

// What a level's gift brings this player.
struct LevelGift {
  int level = 0, diamonds = 0, coins = 0;
  SongRow song;  // or none
};

// Whole numbers end at their limits instead of starting over.
constexpr int Saturated(int64_t value) {
  return int(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

// Loads and saves the player's profile, and does what changes it together with the rest of the game. It lives
// for the whole run.
class PlayerDataService : public SingletonMonoDontDestroy<PlayerDataService> {
 public:
  // ---- Life

  void Init();  // once; the first to ask for the profile does it too
  bool isInit = false;
  PlayerDataModel& GetPlayerData();
  // Writes the profile two seconds later if it is marked.
  void Save();
  // Now: always, or only if it is marked.
  void ForceSave(bool isForce);
  // Takes up a newer state of the profile, between two songs; who holds the old one has this one.
  void SetDataFromServer(PlayerDataModel state) { TakeState(std::move(state), false); }
  // The same with somebody else's, which is told by whoPlays().
  void LetAnotherPlay(PlayerDataModel theirs) { TakeState(std::move(theirs), true); }
  static bool GetDevMode();
  static bool IsUseTestSongList();

  // ---- Songs

  PlayerDataModel::SongRecord GetSongData(const ConfigSongDataItem* song);
  void ClearSongData() { GetPlayerData().ClearPlayerSongs(); }
  void AddSongPlayed(int id, std::string_view qrdId) { GetPlayerData().AddSongPlayed(id, qrdId); }
  void SetCurrentGameTimeSyncData(int64_t ticks);
  bool IsSongPurchased(std::string_view id) { return GetPlayerData().song_buy.Has(id); }
  bool IsSongPurchased(const ConfigSongDataItem* song);
  void UnlockWithShard(const ConfigSongDataItem* song);
  bool GetVipPass() const { return false; }  // nothing sells one

  // The points of a faultless play up to so many stars.
  using Notes = std::vector<std::shared_ptr<Cantrel::NoteData>>;
  int GetTotalScoreAtStar(int star, const Notes& notes, float scale, float beginSpeed, float tileHeight);
  // Players of old versions may start where their stars end.
  void GenerateCheckpointForOldUser(const Notes& notes, const PlayerDataModel::SongRecord& record,
                                    const ConfigSongDataItem* song, float scale, float beginSpeed,
                                    float tileHeight);

  // ---- Balances and purchases. Callers make sure that there is enough; who shows them takes
  // PlayerBalances().

  void TellBalances();  // to those who show them; the profile calls it when it has changed

  int GetRuby() { return GetPlayerData().Ruby(); }
  int GetCoin() { return GetPlayerData().Coin(); }
  void AddRuby(int value, bool isDelay = false);
  void AddCoin(int value, const std::function<void()>& callbackChange = {});
  // False when the player has too few diamonds or owns it.
  bool BuySongPack(const ConfigSongPackItem& pack);
  bool BuySongPackByET(const ConfigSongPackItem& pack);  // the same for nothing
  // Gives the player what a reward or a bundle is made of.
  void UpdatePlayerData(const std::vector<std::shared_ptr<Orvane::Cantrels::ItemBaseData>>& items,
                        bool firstGrant);

  // ---- Tutorial

  bool isTutorialDone();
  bool IsLearning();  // for the first time
  void SetIsTutorialDone(bool isDone);
  // Whoever leaves before its end meets it anew at the next start.
  bool IsFirstSongWaiting();
  bool forceTutorial = false;
  // True puts the player back into the tutorial.
  void SetTutorialState(bool isForced);
  int Tutorial2Step() { return std::max(GetPlayerData().tutorial2Step, tempTutorial2Step); }
  int tempTutorial2Step = 0;  // of this run
  void ResetCommonVar() { areSongsArranged_ = false; }

  // ---- Days since the install, counted from midnight

  void CalculateInstallDay0h(int nextSession);
  int install_day_0h = 0, session_in_day_0h = 0;

  // ---- Songs whose start was ever tapped

  bool IsTapStarted(std::string_view id) const { return tapped_.Has(id); }
  void SetTapStarted(std::string_view id);
  int GetTappedCount() const { return int(tapped_.size()); }

  // ---- Battles

  int GetOnlineWin() { return GetPlayerData().onlineWin; }
  int GetOnlineLose() { return GetPlayerData().onlineLose; }
  int GetTotalOnline() { return GetOnlineWin() + GetOnlineLose(); }
  void AddWinLoseOnlineResult(bool win);
  int GetEloSystem() { return GetPlayerData().elo; }
  void AddEloSystem(int value);
  void MinusEloSystem(int value) { AddEloSystem(-value); }
  Ref<Sprite> CurrentAvatarSprite;  // the player's picture, as the profile shows it

  // ---- Orders and counts made from the song tables and the history

  void BuildCacheCategoryPosition();
  // The chosen song goes to the end of both orders.
  void CaculateCategoryPosition(int mode, const SongRow& song);
  std::vector<SongRow> PopularPos, OnlinePos;  // what was played comes last, the latest at the very end
  std::unordered_map<std::string, std::vector<SongRow>> TotalSongArtist;
  int NumPlayedByAlbum(int id) const { return playedByAlbum_.Or(id, 0); }
  int NumPlayedByArtist(std::string_view id) const { return playedByArtist_.Or(id, 0); }
  int NumPlayedByGenre(std::string_view genre) const { return playedByGenre_.Or(genre, 0); }
  // With the number of songs, the most first.
  std::vector<std::pair<int, int>> GetSortedAlbumPlayed() const;
  std::vector<std::pair<std::string, int>> GetSortedArtistPlayed() const;
  int GetTotalStarWithSongId(const ConfigSongDataItem* song);
  std::vector<PlayerDataModel::SongId> GetMostProgressSong();
  // Once: brings the songs that the player knows to the front of those that open with the level.
  void ArrangeSongBasedOnData();
  SongRow GetTodaySOTD();
  bool IsHideBottomBar();

  // ---- Rewards

  // What somebody has won is given by this: the profile notes the name, and one save writes both, so that a
  // killed game has both or neither. `give` puts the whole prize into the profile before it returns; what it
  // saves waits for its end, and if it throws, nothing of it stays there. False: that name was given before.
  // It is for one prize in a player's life: it says who won it, where a guest and the account that they join
  // could both have, for what and when. Given on two devices at once, it counts once. A server or another
  // file may cross the prize out only in `kept`: it is called in a later frame, once a profile with the prize
  // is on the disk, also where the name was given before. A save that fails is tried again, and it waits for
  // that.
  bool GiveOnce(std::string_view name, const std::function<void()>& give, std::function<void()> kept = {});

  RewardLevelState GetStateLevelReward(int level);
  bool AddLevelRewardForUser(const LevelGift& gift);  // false: it isn't due

  DailyRewardNormalUserClaimed& GetUserDailyReward();
  void ResetDailyRewardState();                         // on a new day it can be claimed again
  DailyRewardFacts UpdateDayClaimDailyReward(int day);  // answers what it gave

  void UpdateStateDailyRewardAds(bool active);
  bool IsActveDailyRewardWithAds();
  void UpdateRealRewardAdsWhenPlaySong();
  bool IsActveDailyRewardWithAdsForDoubleExp();
  const std::optional<DailyRewardWithAds>& GetDailyRewardAdsData() { return GetPlayerData().dailyRewardAds; }

  int GetAmountSongPackReward();
  bool CanOfferSongPackReward();
  bool IsUserInOfferSongPackReward() { return GetPlayerData().IsUserInOfferSongPackReward(); }
  const SongGift& GetListSongPackReward(bool isGenNew);
  void OnClaimSongPackReward();
  std::string songNameUnlockTracking, songIdUnlockTracking;
  std::string NumSongUnlockTracking();

  // ---- Word hunt

  void IncreaseWordHuntCycle();
  // Gives each reward for the open word, once for a day. False: there was nothing to give any more.
  template <class Reward>
  bool ClaimWordHuntReward(int day, const std::vector<Reward>* rewards) {
    return rewards && GiveForWord(day, [rewards] {
             for (const Reward& reward : *rewards) {
               if (reward) reward->Reward("word_hunt");
             }
           });
  }

  // ---- Playlists

  void ShowFavoritesInPlaylist();

  void OnPaused(bool paused) override;

 private:
  void SubscribePlaylists(ProfilePlaylists& playlists);
  void TakeState(PlayerDataModel state, bool isAnothers);
  void NoteGain(std::string_view name, const engine::Json& before);
  void TakeOldDebts();
  void TakeOldWeek();
  void SaveNextFrame();
  void SaveIn(double seconds);
  void SaveAgain();
  Routine WaitForWordHuntManager();
  void PlaylistManager_OnPlaylistChanged(const Orvane::Playlist::PlaylistEventArgs& news);
  void PlaylistManager_OnLoaded(const Orvane::Playlist::PlaylistEventArgs& news);
  void PlaylistManager_OnFavoritesChanged(const Orvane::Playlist::PlaylistEventArgs& news);
  void OnWordGenerated(const std::string& word, const std::vector<std::string>& letters);
  bool GiveForWord(int day, const std::function<void()>& give);
  bool TakeSongPack(const ConfigSongPackItem& pack, int price);

  std::unique_ptr<PlayerDataModel> profile_;
  DelayedCall save_;
  bool isGiving_ = false;                    // half a gift isn't saved
  std::vector<std::function<void()>> kept_;  // to be told of its save
  IdList tapped_;

  bool areSongsArranged_ = false;
  OrderedMap<int, int> playedByAlbum_;
  OrderedMap<std::string, int> playedByArtist_, playedByGenre_;
  SongGift songPackOffer_;
  int songPackDay_ = 0;                                 // of that offer, from 1
  std::vector<std::string> keptAside_;                  // favourites that no playlist can hold
  std::unordered_map<std::string, std::string> shown_;  // their keys by content id, of the others
};

// The player's profile, whoever plays now.
inline PlayerDataModel& Profile() {
  return PlayerDataService::Instance()->GetPlayerData();
}
