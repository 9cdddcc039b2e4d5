/*
 * Builds song and album lists of any length out of the game's own song list, for trying out large
 * ones. Each made song copies a row of the own list and overwrites some cells with values worked
 * out from its id alone, so the same count gives the same list. The two made lists agree because
 * both pick a song's unlock from `kUnlocks` by id; pass the same count to both.
 */
#include "kit/review/made_list.h"

#include "engine/data/text.h"
#include "engine/files/resources.h"

namespace songs {
namespace {

constexpr int kAlbums = 250, kArtists = 400;
constexpr int kAlbumCode = -2;

struct MadeUnlock {
  int code;
  const char* type;
};
// Indexed by id % 9, so ids 3, 12, 21 and so on are the `PACK` songs that `MadeAlbumList` spreads
// over the albums. Changing the order or the number of entries moves them in both lists alike.
constexpr MadeUnlock kUnlocks[] = {{-3, "UNLOCK_BY_VIDEO"},
                                   {-1, "UNLOCK_BY_VIDEO"},
                                   {1, "LEVEL"},
                                   {kAlbumCode, "PACK"},
                                   {6, "LEVEL"},
                                   {-4, "AMAZON_PRIME"},
                                   {-5, "SONG_SHARD"},
                                   {-6, "LEVEL_REWARD"},
                                   {0, "LEVEL"}};
constexpr const char* kMadeTags[] = {"Easy", "Normal", "Hard", "Expert", "Master", "Hell", "NEW", "HOT", ""};
constexpr const char* kMadeGenres[] = {"Classical", "Dance", "Children", "Classical;Dance",
                                       "Children;Classical"};
constexpr const char* kMadeWords[][12] = {
    {"Moon", "Garden", "Lantern", "Waltz", "River", "Winter", "Bell", "Night", "Paper", "Ship", "Évening",
     "Snow"},
    {"Trăng", "Đêm", "Sông", "Mưa", "Hoa", "Gió", "Nắng", "Quê", "Thuyền", "Lá", "Mùa", "Biển"},
    {"月", "夜想曲", "川", "冬の花", "風", "灯り", "海", "小さな船", "雪", "朝", "約束", "星空"}};

// "From 3 to 60 letters."
std::string MadeTitle(int number) {
  // The remainder by 3 picks the language; the third one is joined without blanks.
  const auto& words = kMadeWords[number % 3];
  const char* const blank = number % 3 == 2 ? "" : " ";
  // From 3 to 52, as the remainder is taken before the 3 is added.
  const size_t wanted = 3 + size_t(number) * 7 % 50;
  std::string title;
  // Whole words are added until the length is reached, so a title may overshoot by part of a word.
  // Number 3 wants 24 letters, starts at word 1 and steps by 4, which gives "Garden Winter Ship
  // Garden" with 25.
  for (int i = 0; title.empty() || engine::LengthUtf16(title) < wanted; ++i)
    title += (i ? blank : "") + std::string(words[(number / 3 + i * (1 + number % 5)) % 12]);
  return title;
}

}  // namespace

std::string OwnSongList() {
  const engine::Ref<engine::TextAsset> own = engine::LoadResource<engine::TextAsset>("main_song_list/songs");
  if (!own) throw std::runtime_error("the game's own song list is missing: run tools/content");
  return own->text;
}

std::string MadeSongList(int count) {
  std::vector<std::vector<std::string>> rows;
  const std::vector<std::string> lines = engine::Split(OwnSongList(), '\n');
  for (size_t i = 1; i < lines.size(); ++i) {
    if (!lines[i].empty()) rows.push_back(engine::Split(lines[i], '\t'));
  }
  std::string list = lines[0] + "\n";
  for (int id = 1; id <= count; ++id) {
    // Id 1 takes the first own row, and after the last one it starts over. The own list needs at
    // least one song, and its rows at least 41 cells for the columns set below.
    std::vector<std::string> cells = rows[size_t(id - 1) % rows.size()];
    const std::string number = std::to_string(id);
    const MadeUnlock& unlock = kUnlocks[size_t(id) % std::size(kUnlocks)];
    // 7 and 400 share no factor, so 400 ids in a row get 400 different artists.
    const std::string artist = std::to_string(id * 7 % kArtists);
    cells[0] = number;
    cells[1] = MadeTitle(id);
    cells[2] = "Artist " + artist;
    cells[3] = std::to_string(unlock.code);
    // Halving the id shifts the tags against the unlocks: ids 1 and 10 share an unlock but are
    // tagged "Easy" and "Hell".
    cells[23] = kMadeTags[size_t(id / 2) % std::size(kMadeTags)];
    cells[26] = "artist-" + artist;
    cells[27] = unlock.type;
    cells[32] = kMadeGenres[size_t(id) % std::size(kMadeGenres)];
    cells[38] = number;
    cells[40] = "made-" + number;
    for (size_t i = 0; i < cells.size(); ++i) list += (i ? "\t" : "") + cells[i];
    list += "\n";
  }
  return list;
}

std::string MadeAlbumList(int count) {
  std::vector<std::string> songs(kAlbums);
  for (int id = 1, next = 0; id <= count; ++id) {
    if (kUnlocks[size_t(id) % std::size(kUnlocks)].code != kAlbumCode) continue;
    // Deals the songs out in turn. Id 3 goes to the first album, 12 to the second, and after 250
    // such songs id 2253 joins id 3 in the first.
    std::string& album = songs[size_t(next++ % kAlbums)];
    album += (album.empty() ? "" : ";") + std::to_string(id);
  }
  std::string list = "id\n";
  // All albums are written, even those that got no song from a small count.
  for (int i = 0; i < kAlbums; ++i) {
    const std::string number = std::to_string(i + 1);
    list += number + "\t" + number + "\tAlbum " + number + "\t\t\t\t10\t\t" + songs[size_t(i)] +
            "\tDIAMOND\t\t\t\t\t\t\t\tGL\t\t\n";
  }
  return list;
}

}  // namespace songs
