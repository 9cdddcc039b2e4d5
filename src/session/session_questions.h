#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/question.h"
#include "config/holder/home_tab.h"
#include "playerdata/profile_neighbours.h"

// A live event that names the songs of the day, one after the other from its start on.
struct SOTDFeature {
  std::vector<SongRow> songs;
  int position = 2;   // of the card on the home screen
  int countdown = 0;  // seconds for each song
  engine::LocalTime start;

  // How its card looks; what is empty stays as it is. Names are keys of texts, colours six hex digits.
  std::string logoUrl, featureName, textLogo;
  std::string bgColorSOTD, bgColorRefresh, bgColorLogo, textColorSOTD, textColorRefresh, textColorLogo;
};

struct PlayerSongModel;
struct RunResult;

struct BattleRoom {
  bool isQuickMatch = false, isOwner = false;
};

// What the session asks of the features above it. They fill in their answers when the game starts; until then
// these hold: no event, no battle, and a catalogue that recommends nothing.
struct SessionQuestions {
  Question<std::optional<SOTDFeature>()> songOfTheDayFeature = [] { return std::nullopt; };
  // The tab of the older home screen, while that is open.
  Question<std::optional<MergeSceneType>()> olderHomeTab = [] { return std::nullopt; };
  Question<std::optional<BattleRoom>()> battleRoom = [] { return std::nullopt; };

  // The weekly challenge's own best in a song, none before the first play; and whether a run has raised it.
  Question<std::shared_ptr<PlayerSongModel>(int songId)> bestOfWeek = [](int) { return nullptr; };
  Question<bool(const RunResult& run)> keepBestOfWeek = [](const RunResult&) { return false; };

  // ---- The content service. Errors come as texts, "" for none.

  using Songs = std::vector<SongRow>;
  using SongsAnswer = std::function<void(const std::string& error, const Songs& songs)>;
  // A song that it told of before, else that of the main table.
  Question<SongRow(int id, const std::string& qrdId)> knownSong;
  Question<void(const std::string& qrdId, SongsAnswer)> fetchSong = [](auto&&...) {};
  Question<void(const std::vector<std::string>& qrdIds, int pageSize, SongsAnswer)> fetchSongs =
      [](auto&&...) {};
  // The next songs to go with one; and whether there are more.
  Question<void(const SongRow&, std::function<void(const std::string& error, bool hasMore)>)>
      fetchRecommended = [](auto&&...) {};
  // Content ids for a player who has played these.
  Question<void(const std::string& address, const std::vector<std::string>& played,
                Question<void(const std::vector<std::string>&)>)>
      recommend = [](auto&&...) {};

  SessionQuestions();
};

// Those of this run.
SessionQuestions& AskedBySession();
