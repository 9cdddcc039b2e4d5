/*
 * Holds the songs and works out from their charts when tiles are due. The constructor merges the
 * shipped and the lent table on the shelf and parses the joined text into the list that Find and
 * ForLevel search. TilesOf reads a chart when first asked and keeps the result, and MostPoints
 * uses it to bound a score by the time played.
 */
#include "kit/arena/songs.h"

#include <algorithm>
#include <cmath>

#include "charts/midi_generator_new.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/chart_file.h"
#include "online/net/battle_records.h"

using engine::Json, engine::ReadFile;

namespace arena {
namespace {

constexpr std::string_view kInGame = "jar:";
// Of what nobody can read: a minute in an easy step.
constexpr float kPlainStep = 0.5f, kPlainLength = 60;

// The end is the latest moment at which a note stops, plus half a second, since the last to start
// needn't be the last to stop. A chart without notes gives an empty list, by which TilesOf knows
// to take the plain rhythm.
std::vector<float> ReadTiles(const ConfigSongDataItem& song, const std::string& bytes) {
  const ParsedChart chart = MidiGeneratorNew::Parse(bytes, MidiGeneratorNew::PlainTaskOf(song));
  std::vector<float> tiles;
  float end = 0;
  for (const auto& note : chart.notes) {
    tiles.push_back(note->timeAppearScaleApplied);
    end = std::max(end, note->timeAppearScaleApplied + note->durationScaleApplied);
  }
  std::ranges::sort(tiles);
  if (!tiles.empty()) tiles.push_back(end + kPlainStep);
  return tiles;
}

}  // namespace

Songs::Songs(const std::string& project, const std::string& address)
    : project_(project), shipped_(project + kShipped), lent_(project + kLent), address_(address) {
  shelf.AddShipped(ReadFile(shipped_ + "/main_song_list/songs.txt").value_or(""));
  if (const auto table = ReadFile(lent_ + "/songs.txt")) shelf.AddNew(*table, address);
  const std::string table = shelf.SongList();
  const std::vector<std::string> lines = engine::Split(table, '\n');
  for (size_t i = 1; i < lines.size(); ++i) {
    const std::vector<std::string> cells = engine::Split(lines[i], '\t');
    const auto song = std::make_shared<ConfigSongDataItem>();
    if (cells.size() > 1 && song->ReadData(std::vector<std::string_view>(cells.begin(), cells.end())))
      all.push_back(song);
  }
}

std::vector<Songs::Song> Songs::ForLevel(int64_t level) const {
  constexpr float kFirst = 1500, kEachLevel = 50;  // speeds
  // Level 1 allows 1500 and level 11 allows 2000; a level below 1 counts as 1.
  const float fastest = kFirst + kEachLevel * float(std::max<int64_t>(level - 1, 0));
  std::vector<Song> songs;
  std::ranges::copy_if(all, std::back_inserter(songs),
                       [fastest](const Song& song) { return song->beginDistanceBySecond <= fastest; });
  return songs;
}

std::string Songs::TableForPlayers() const {
  constexpr int kOpensBy = 3;  // a column
  const std::string shards = std::to_string(unlock_code::kShard);
  std::string table;
  int forShards = 0;
  for (std::string line : engine::Split(shelf.SongList(), '\n')) {
    if (line.find(address_) != line.npos && ++forShards <= kForShards) {
      size_t cell = 0;
      // After three tabs cell is the start of the fourth column, so these lines need at least that
      // many tabs.
      for (int i = 0; i < kOpensBy; ++i) cell = line.find('\t', cell) + 1;
      line.replace(cell, line.find('\t', cell) - cell, shards);
    }
    if (!line.empty()) table += line + '\n';
  }
  return table;
}

Json Songs::Describe(const ConfigSongDataItem& song) {
  return Mutiplayer::DataSongInfor(song).ToJsonObject();
}

Songs::Song Songs::Find(const Json& described) const {
  const int64_t id = described["songId"].AsInt();
  const auto found = std::ranges::find_if(all, [&](const Song& song) {
    return id > 0 ? song->id == id : song->id < 1 && song->qrdID == described["qrdId"].AsText();
  });
  return found == all.end() ? nullptr : *found;
}

// The list is never empty, so callers may use back() at once. When a chart can't be read the plain
// rhythm is kept for it, and a null song has an entry of its own.
const std::vector<float>& Songs::TilesOf(const Song& song) {
  std::vector<float>& tiles = tiles_[song];
  if (!tiles.empty()) return tiles;
  if (song) {
    const std::string& address = song->GetMidiUrl();
    const bool isInGame = address.starts_with(kInGame);
    // An address that isn't in the game must begin with the arena's own, since just that length is
    // cut off.
    const std::string name = address.substr(isInGame ? kInGame.size() : address_.size());
    const auto chart = ReadChartFile((isInGame ? shipped_ : lent_) + "/" + name, project_);
    if (chart) tiles = ReadTiles(*song, *chart);
  }
  if (tiles.empty()) {
    for (float moment = 0; moment <= kPlainLength; moment += kPlainStep) tiles.push_back(moment);
  }
  return tiles;
}

int64_t Songs::MostPoints(const Json& described, double seconds) {
  constexpr int64_t kOfTile = 2 * (5 + 99);    // a perfect one, held for as long as any pays, in a fever
  constexpr double kAhead = 1, kFastest = 30;  // seconds; tiles in one of a song that nobody here can read
  double left = seconds + kAhead;
  const Song song = Find(described);
  if (!song) return kOfTile * int64_t(std::ceil(left * kFastest));
  const std::vector<float>& tiles = TilesOf(song);
  double speed = std::max(song->gameSpeedBegin, 1.0f);
  int64_t passed = 0;
  // Each pass takes the song's length divided by the speed, and the speed then rises. For the
  // plain rhythm at speed 1, rising by 0.5, 89 seconds become 90: the first pass takes 60 and
  // counts 121, the other 30 reach moment 45 and count 91.
  for (; left * speed > tiles.back(); speed += std::max(song->gameSpeedIncrease, 0.0f)) {
    left -= tiles.back() / speed;
    passed += int64_t(tiles.size());
  }
  return kOfTile * (passed + (std::ranges::upper_bound(tiles, float(left * speed)) - tiles.begin()));
}

}  // namespace arena
