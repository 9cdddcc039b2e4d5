#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/question.h"
#include "engine/data/json.h"
#include "engine/time/date.h"
#include "engine/time/event.h"
#include "playerdata/playlist.h"

class ConfigSongDataItem;
class ConfigSongPackItem;
struct PlayerSongModel;
namespace Cantrel {
struct NoteData;
}

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// What the profile wants to know of a song's row.
struct SongFacts {
  int id = 0;
  std::string_view qrdID, key, name, artistId;
  std::span<const std::string> genres = {};
  int levelUnlock = 0;
  bool isLevel = false;          // opens with the player's level
  bool isOpenedByVideo = false;  // opens for a video
  std::string_view genre;        // as the table has it, maybe ""
  int index = 0;                 // its place in the table, from 1
  bool isOwnFile = false;        // the player has brought it along
};

struct PackFacts {
  int id = 0, priceDiamond = 0;
  std::vector<std::string> songs;  // keys
};

struct NoteFacts {
  bool isLong = false;
  float time = 0, duration = 0;  // seconds in the song's sound
};

struct DailyRewardFacts {
  int coin = 0, diamond = 0, continue_item = 0;
  SongRow song;  // or none
};

// The manager of playlists, as the profile knows it.
class ProfilePlaylists {
 public:
  using News = engine::Event<const Orvane::Playlist::PlaylistEventArgs&>;
  virtual ~ProfilePlaylists() = default;
  virtual News& PlaylistChanged() = 0;
  virtual News& Loaded() = 0;
  virtual News& FavoritesChanged() = 0;
  virtual void SetFavorites(std::vector<std::string> songIds, bool setNoNotify) = 0;
  // Those of another state of the profile. One that plays goes on, unless they are somebody else's.
  virtual void Reload(bool areAnothers) = 0;
};

// The profile keeps its word and letters, the field brings new ones.
class ProfileWordHunt {
 public:
  virtual ~ProfileWordHunt() = default;
  virtual std::string Word() const = 0;
  // Those that are missing, with their places in the word.
  virtual std::pair<std::vector<int>, std::vector<std::string>> GetLettersToCollect() const = 0;
  // Tells all letters found, the new one last.
  virtual engine::Event<const std::vector<std::string>&>& Collected() = 0;
  virtual void ShowNotification() = 0;  // if there is news
  // Tells a new word and the letters found of it.
  virtual engine::Event<std::string, std::vector<std::string>>& WordGenerated() = 0;
  virtual void Init(const std::string& word, const std::vector<std::string>& huntedLetters) = 0;
  virtual void GenenateNewCycleIfNeeded() {}
};

// A guest with progress signs in to an account that has some, too.
struct AccountChoice {
  enum class Answer { Together, Apart, Neither };
  struct Copy {
    int level = 1, stars = 0, crowns = 0, diamonds = 0;
  };
  std::string name;  // the account's
  Copy here, there, together;
  std::function<void(Answer)> choose;  // once
};

// What the profile asks of the features above it. Each fills in its answers when the game starts; until then
// these hold.
struct ProfileNeighbours {
  // ---- The catalogue
  Question<SongFacts(const ConfigSongDataItem&)> song = [](const auto&) { return SongFacts(); };
  // The best in a song that the player has brought along, which is kept with these songs; or none.
  Question<std::shared_ptr<PlayerSongModel>(int id)> ownSongRecord = [](int) { return nullptr; };
  Question<std::string(const ConfigSongDataItem&)> songTypeName = [](const auto&) { return ""; };
  Question<bool(const ConfigSongDataItem&)> isSpecialSong = [](const auto&) { return false; };
  Question<SongRow(const ConfigSongDataItem&, int levelUnlock)> copySong = [](const auto&, int) {
    return nullptr;
  };
  // The rows of the main and the battle table, in their order; none while it isn't loaded.
  Question<std::vector<SongRow>*()> mainSongs = [] { return nullptr; };
  // Of the main ones those with a place among the popular, the most popular first.
  Question<std::vector<SongRow>*()> popularSongs = [] { return nullptr; };
  Question<std::vector<SongRow>*()> battleSongs = [] { return nullptr; };
  // The row with that number or content id, or none.
  Question<SongRow(std::string_view id)> findSong = [](std::string_view) { return nullptr; };
  Question<PackFacts(const ConfigSongPackItem&)> pack = [](const auto&) { return PackFacts(); };
  Question<std::vector<PackFacts>()> packs = [] { return std::vector<PackFacts>(); };

  // ---- The field
  Question<NoteFacts(const Cantrel::NoteData&)> note = [](const auto&) { return NoteFacts(); };
  Question<float(float beginSpeed, float time, float scale)> cameraSpeed =
      [](float beginSpeed, float, float scale) { return beginSpeed * scale; };
  Question<bool()> isUsingMultiplier = [] { return false; };
  Question<int()> totalMultiplier = [] { return 1; };

  // ---- The session
  // Whether a gift may hold it: it is closed to this player, tomorrow too, and no level opens it.
  Question<bool(const ConfigSongDataItem&)> isToBeWon = [](const auto&) { return false; };
  Question<bool()> isTutorialSkipped = [] { return false; };
  Question<bool()> isSongUnderWay = [] { return false; };
  Question<void()> endDoubleExperience = [] {};  // somebody has signed in
  Question<void()> greetNewAccount = [] {};
  // Asks the player which of two copies they want; nobody there to ask: neither.
  Question<void(const AccountChoice&)> chooseCopy = [](const AccountChoice& choice) {
    choice.choose(AccountChoice::Answer::Neither);
  };

  // ---- Missions, rankings, home
  Question<void()> countNewHighscore = [] {};
  Question<void()> countWish = [] {};
  Question<void(const std::string& tournament, int gain)> addTournamentScore = [](const auto&, int) {};
  Question<void()> startLeaderboardSync = [] {};
  Question<void()> checkTournament = [] {};  // the player is in another one
  Question<void()> tellIdentity = [] {};     // the player has another name, face or id
  Question<std::optional<DailyRewardFacts>(int day)> dailyReward = [](int) { return std::nullopt; };
  Question<void()> checkDailyRewardBadge = [] {};
  Question<ProfilePlaylists*()> playlists = [] { return nullptr; };
  Question<ProfileWordHunt*()> wordHunt = [] { return nullptr; };

  // ---- Analytics
  Question<void(std::string_view name, const engine::Json& parameters)> logEvent = [](auto, const auto&) {};
  Question<void(std::string_view name, int value)> setUserProperty = [](auto, int) {};
  Question<void(int change)> countCoins = [](int) {};
};

// Those of this run.
ProfileNeighbours& AskedByProfile();
