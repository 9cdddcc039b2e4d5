/*
 * Checks the albums of songs: reading their table, resolving the songs they list, ordering them
 * for the player's country and letting the albums of a group take turns. Text lines built by a
 * helper go through AppendConfigFromData, or a single album is filled by hand. Songs, country,
 * remote settings and purchases are taken from shared state, so a test sets these first and then
 * asks the albums.
 */
#include "catalogue/songs/config_song_pack.h"

#include <gtest/gtest.h>

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "small_songs.h"

using namespace engine;

namespace {

// A line of the table of albums with the cells that matter.
std::string Album(const SongCells& cells) {
  std::string line;
  // Writes 20 columns whatever is given, so a cell numbered 20 or higher would be dropped without
  // a word.
  for (int column = 0; column < 20; ++column) {
    const auto cell = cells.find(column);
    line += (column ? "\t" : "") + (cell == cells.end() ? "" : cell->second);
  }
  return line + "\n";
}

std::string Ids(const ConfigSongPack::Packs& packs) {
  std::string ids;
  // Each id is followed by a space, the last one too, which is why the expected strings end in
  // one.
  for (const auto& pack : packs) ids += std::to_string(pack->id) + " ";
  return ids;
}

constexpr int kGroup = 11, kPackCountry = 17, kPlaylist = 19;

class AlbumTest : public testing::Test {
 protected:
  TestApp app_;
  ConfigSongPack albums_;
};

TEST_F(AlbumTest, ATextIsTakenAsAWholeOrNotAtAll) {
  // The // turns the first empty album into a line that is skipped, so album 1 becomes records[0].
  ASSERT_TRUE(
      albums_.AppendConfigFromData("header\n//" + Album({}) + Album({{0, "1"}, {1, "3"}, {9, "VIP"}})));
  const ConfigSongPackItem& album = *albums_.records[0];
  EXPECT_EQ(album.group_pack, "NORMAL");
  EXPECT_EQ(album.countDownTime, 3);
  EXPECT_EQ(album.priceDiamond, 0);
  EXPECT_FALSE(album.IsMatchID(""));
  EXPECT_EQ(album.TypeP(), TypesPack::VIP);
  EXPECT_EQ(ConfigSongPackItem::GetTypePFromString("BY_MAGIC"), TypesPack::NONE);
  // Album 2 is well formed, but the broken line after it fails the whole text, and the records
  // stay as they were.
  EXPECT_FALSE(albums_.AppendConfigFromData("header\n" + Album({{0, "2"}, {1, "1"}}) + "sign in\n"));
  EXPECT_EQ(Ids(albums_.records), "1 ");
}

TEST_F(AlbumTest, HoldsCopiesOfTheSongsThatThereAre) {
  ConfigSongPackItem album;
  album.id = 5;
  // The last number is 2^32 + 12: cut to 32 bits it would pass for song 12, so it must be dropped
  // as unknown.
  album.str_songID = "12;abc;99;4294967308";
  EXPECT_EQ(album.GetSongChildByIndex(0), nullptr);
  EXPECT_EQ(album.SongIDs().size(), 4u) << "without songs nothing is known";
  const auto songs = ::Songs({{{0, "12"}, {40, "x"}}});
  ConfigManager::Instance()->SetConfigSongData(songs);
  album.RefreshSongDataItems();
  ASSERT_EQ(album.ChildSongItems->size(), 1u);
  EXPECT_EQ(album.SongIDs(), std::vector<std::string>{"12"});
  // The album's id goes into packid of the copy only; the song in the table keeps 0 there and gets
  // it as fakePackid.
  EXPECT_EQ(album.GetSongChildByIndex(0)->packid, 5);
  EXPECT_EQ(songs->records[0]->packid, 0);
  EXPECT_EQ(songs->records[0]->fakePackid, 5);
  // An album finds its songs by content id as well, here the "x" from column 40.
  EXPECT_EQ(album.FindSongIndex("x"), 0);
  EXPECT_EQ(album.FindSongIndex("13"), -1);
  EXPECT_EQ(album.GetSongChildByIndex(1), nullptr);
}

TEST_F(AlbumTest, ShowsThePlayersOwnCountryFirst) {
  preferences().SetText(GeoLocationManager::kForced, "th");
  albums_.AppendConfigFromData("header\n" + Album({{0, "1"}, {1, "3"}}) +
                               Album({{0, "2"}, {1, "2"}, {kPackCountry, "GL"}}) +
                               Album({{0, "3"}, {1, "1"}, {kPackCountry, "VN"}, {kPlaylist, "p"}}) +
                               Album({{0, "4"}, {1, "4"}, {kPackCountry, "TH"}}));
  // Albums 2 for GL and 4 for TH lead, in the order of their places 2 and 4. Album 3 has the first
  // place but is for VN, so it comes last.
  EXPECT_EQ(Ids(albums_.GetSortedPack()), "2 4 1 3 ");
  albums_.SortPosition();
  // From here only the place in column 1 counts, and the country no longer matters.
  EXPECT_EQ(Ids(albums_.GetSortedPack()), "3 2 1 4 ");
  EXPECT_EQ(albums_.GetPackById("4"), albums_.records[3]);
  EXPECT_EQ(albums_.GetPackById("x"), nullptr);
}

TEST_F(AlbumTest, ItsPlaylistMayBeMappedFromAfar) {
  ConfigSongPackItem album;
  album.id = 5;
  album.qrdPlaylistId = "own";
  GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  remote.qrd_playlist_map = R"({"5": "other"})";
  // The map already has an entry for album 5, but it is not used until KvbConfig is there and
  // enabled.
  EXPECT_EQ(album.QrdPlaylistId(), "own");
  remote.KvbConfig = std::make_shared<KVBConfig>();
  remote.KvbConfig->enable = true;
  EXPECT_EQ(album.QrdPlaylistId(), "other");
  remote.qrd_playlist_map = "[broken";
  // A map that cannot be parsed falls back to the album's own playlist, even after a good one was
  // in use.
  EXPECT_TRUE(album.IsMatchID("own"));
}

TEST_F(AlbumTest, AlbumsOfOneGroupTakeTurns) {
  std::string text = "header\n";
  for (const char* id : {"1", "2", "3", "4", "5"})
    text += Album({{0, id}, {1, id}, {kGroup, GROUP_PACK::POPULAR}, {12, "1"}});
  albums_.AppendConfigFromData(text);
  // Asks anew each time, because the answer depends on the clock and on what has been bought.
  const auto active = [&] { return Ids(albums_.GetPacksByGroupActive(GROUP_PACK::POPULAR)); };
  EXPECT_EQ(active(), "1 2 ") << "the last three have no turn";
  app_.run(0.1);
  app_.setDate(UtcTime::Of(2026, 1, 17, 12));  // after a day and the pause of half a one
  EXPECT_EQ(active(), "2 ");
  EXPECT_EQ(preferences().GetInt("ID_CURR_SONG_POPULAR"), 2);
  auto& bought = Profile().songpack_buy;
  bought.Set("2", 1);
  EXPECT_EQ(active(), "1 ");
  bought.Set("1", 1);
  // With both albums bought, none of the other three moves up, and the stored current id becomes
  // -1.
  EXPECT_EQ(active(), "");
  EXPECT_EQ(preferences().GetInt("ID_CURR_SONG_POPULAR"), -1);
}

}  // namespace
