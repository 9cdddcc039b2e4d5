/*
 * Checks whole song tables, from the parsing of their text to the questions the game asks them,
 * and then the summary, the special songs and the artists that sit beside them. Most tests build a
 * small table from a few cells, and those that need the game's view of it install it in
 * ConfigManager, which sorts the songs by country and enters them in the summary. Country,
 * purchases and played songs come from preferences and the profile, so a test changes those and
 * asks the same table again. Results are mostly compared as a string of ids, which checks choice
 * and order at once.
 */
#include "catalogue/songs/config_song_data.h"

#include <gtest/gtest.h>

#include "base/sdk/coroutine_handler.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/config_special_song.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "small_songs.h"

using namespace engine;

namespace {

// GoogleTest makes a new fixture for each test, so each one gets its own TestApp. Where the
// country matters, ComeFrom has to run before Install, because installing already splits the songs
// by country.
class SongTableTest : public testing::Test {
 protected:
  void ComeFrom(const char* country) { preferences().SetText(GeoLocationManager::kForced, country); }
  void Install(const std::shared_ptr<ConfigSongData>& table) {
    ConfigManager::Instance()->SetConfigSongData(table);
  }

  TestApp app_;
};

// Column numbers of the song table, counted from 0; they have to follow the layout that
// ConfigSongDataItem::ReadData expects.
constexpr int kId = 0, kName = 1, kSinger = 2, kLevel = 3, kRuby = 4, kBadge = 23, kCategory = 24, kType = 27,
              kGenre = 32, kPopular = 38, kContentId = 40, kCountry = 45;

TEST_F(SongTableTest, ReadsLinesAtOnceOrInSlices) {
  // Mixes the line ends \r\n and a lone \r, has an empty line and ends without a line break. The
  // song with id 0 is read past when the text is parsed at once.
  const std::string three = "header\r\n5\tOde\r\n\r\n0\tGhost\r7\tElise";
  ConfigSongData atOnce;
  EXPECT_TRUE(atOnce.ManualParseFromString(three));
  EXPECT_EQ(Ids(atOnce.records), "5 7");

  std::vector<SongCells> songs;
  for (int id = 1; id <= 200; ++id) songs.push_back({{kId, std::to_string(id)}});
  // Time stands still within a frame of a test: there is always enough of it.
  for (const auto& [text, length] : {std::pair(three, 3), std::pair(SongTable(songs), 200)}) {
    ConfigSongData table;
    std::optional<bool> hasSongs;
    // The callback refers to hasSongs and the routine works on table, so both have to live until
    // the step below has finished it.
    CoroutineHandler::GetStaticCoroutineRunner().StartRoutine(
        table.ManualParseDataSequence(text, [&](bool has) { hasSongs = has; }));
    // The short text counts 3 here, although the parse at once lists only the ids 5 and 7.
    EXPECT_EQ(table.count(), length);
    // Tests whether the optional holds a value at all, so the table is already full while the
    // callback is still to come.
    EXPECT_FALSE(hasSongs);
    app_.step();
    // An empty optional is unequal to true, so this also fails if the callback was not called.
    EXPECT_EQ(hasSongs, true);
  }

  ConfigSongData few;
  // Of the 200 songs that pass through these two calls, 65 are left in the new table.
  few.SetData(Songs(songs)->GetAllSong());
  EXPECT_EQ(few.count(), 65);
}

TEST_F(SongTableTest, OrdersThePopularOnes) {
  ConfigSongData table;
  table.SetData(Songs({{{kId, "1"}, {kPopular, "3"}},
                       {{kId, "2"}},
                       {{kId, "3"}, {kPopular, "1"}},
                       {{kId, "4"}, {kPopular, "2"}}})
                    ->records);
  // Sorted by the popular column, 1 for song 3, 2 for song 4 and 3 for song 1. Song 2 has no place
  // there and is left out.
  EXPECT_EQ(Ids(table.positions), "3 4 1");
}

TEST_F(SongTableTest, FindsSongsByEveryKeyWhateverBecomesOfTheTable) {
  const auto table = Songs({{{kId, "7"}, {kContentId, "a"}, {kBadge, "HOT"}},
                            {{kId, "-1"}, {kContentId, "b"}},
                            {{kId, "9"}, {kBadge, "HOT"}, {kCategory, "2"}}});
  // The number goes before the content id: 7 wins although "b" belongs to another song. Only when
  // the number finds nothing, as with 0, does "b" decide.
  EXPECT_EQ(table->GetSongDataItemById(7, "b"), table->records[0]);
  EXPECT_EQ(table->GetSongDataItemById(0, "b"), table->records[1]);
  EXPECT_EQ(table->GetSongDataItemById("9"), table->records[2]);
  // Ids given as text are compared as text, so "09" is not 9, and a content id alone is not
  // accepted here.
  EXPECT_EQ(table->GetSongDataItemById("09"), nullptr);
  EXPECT_EQ(table->GetSongDataItemById("a"), nullptr);
  EXPECT_EQ(Ids(table->GetAllHotSong()), "7 9");
  EXPECT_EQ(Ids(table->GetListSongsWithCategory(2)), "9");
  EXPECT_TRUE(table->GetAllNewSong().empty());

  // The records are changed behind the table's back, so a position remembered from the lookups
  // above would now be wrong. Positions count from 1: the order is 9, -1, 7 and song 9 is at 1.
  std::swap(table->records[0], table->records[2]);
  EXPECT_EQ(table->GetIndexSong(9), 1);
  table->AppendAutoContentForTest(Songs({{{kId, "20000"}}})->records[0], 1);
  // The added song went in ahead of song 7, which moves from place 3 to 4 and is therefore
  // records[3] below.
  EXPECT_EQ(table->GetIndexSong(7), 4);
  table->RemoveFromIndex(*table->records[3]);
  EXPECT_FALSE(table->CheckExistInRecord(7));
  EXPECT_EQ(table->GetSongDataItemById(7), nullptr);

  const ConfigSongData empty;
  EXPECT_EQ(empty.GetSongDataItemById(7), nullptr);
  EXPECT_TRUE(empty.GetAllHotSong().empty());
  EXPECT_TRUE(app_.problems().empty());
}

TEST_F(SongTableTest, TheMainTableHoldsWhatThePlayersCountryMayPlay) {
  ComeFrom("VN");
  const auto table = Songs({{{kId, "1"}, {10, " a.mid "}},
                            {{kId, "2"}, {kCountry, "JP;vn"}},
                            {{kId, "3"}, {kCountry, "TH"}},
                            {{kId, "4"}, {kName, "My TUTORIAL"}},
                            {{kId, "5"}, {kCountry, "gl"}}});
  Install(table);
  // Song 1 names no country and song 2 lists VN in small letters, so both stay. The tutorial ends
  // up in neither list.
  EXPECT_EQ(Ids(table->records), "1 2");
  EXPECT_EQ(Ids(ConfigManager::Instance()->listSongsofOtherCountry), "3 5");
  // A song of another country has left the records but can still be found by its id.
  EXPECT_TRUE(table->GetSongDataItemById(3));
  EXPECT_EQ(table->records[0]->urlNoteData, "a.mid");
  EXPECT_EQ(ConfigSongDataItem::cacheSongMainList(), table);
  // The profile gets the address of the table's own records, not a copy, so it sees later changes
  // to them.
  EXPECT_EQ(AskedByProfile().mainSongs(), &table->records);
  EXPECT_TRUE(AskedByProfile().findSong("3"));
}

TEST_F(SongTableTest, TabsAndFiltersHoldTheirSongs) {
  const auto table = Songs({{{kId, "1"}, {kCategory, "-1"}},
                            {{kId, "2"}, {kCategory, "0"}, {kGenre, "VN;Rock"}},
                            {{kId, "3"}, {kRuby, "20"}, {kType, "RUBY"}, {kCategory, "1"}, {kGenre, "rock"}},
                            {{kId, "4"}, {kRuby, "10"}, {kType, "PACK_DIAMOND"}, {kGenre, "Ramadan"}}});
  Install(table);
  const int every = ConfigSongData::kEveryCategory;
  // Even with every category allowed, song 1 with its category of -1 stays out.
  EXPECT_EQ(Ids(table->GetSongListFilter(SongListTabType::NORMAL, every)), "2");
  EXPECT_EQ(Ids(table->GetSongListFilter(SongListTabType::PREMIUM, 1)), "3");
  EXPECT_EQ(Ids(table->GetSongListFilter(SongListTabType::SONGS, every)), "2 3");
  // Letter case does not matter, but song 2 with "VN;Rock" is not among them.
  EXPECT_EQ(Ids(table->GetSongsByGenre("ROCK")), "3");
  EXPECT_EQ(table->GetMinimumPriceSong(), 10);
  // A table without songs answers 50 instead of failing.
  EXPECT_EQ(Songs({})->GetMinimumPriceSong(), 50);

  const auto keys = [&](const char* country) {
    ComeFrom(country);
    std::string keys;
    // A new table for each country keeps tabs worked out for an earlier country from showing up.
    // It has no songs of its own, so Rock comes from the installed one.
    ConfigSongData fresh;
    for (const auto& [key, title] : fresh.GetFilterSongTab()) keys += key + " ";
    return keys;
  };
  EXPECT_EQ(keys("VN"), "All VN Rock ");
  EXPECT_EQ(keys("JP"), "All Jpop Rock ");
  // Comparing addresses shows that the second call hands out the same list instead of building
  // another.
  EXPECT_EQ(&table->GetSongListFilter2("Rock"), &table->GetSongListFilter2("Rock"));
}

TEST_F(SongTableTest, SearchesTitlesAndArtistsInAnyLetterCase) {
  const auto table =
      Songs({{{kId, "1"}, {kName, "FÜR Elise"}}, {{kId, "2"}, {kSinger, "Der Für"}}, {{kId, "3"}}});
  EXPECT_EQ(Ids(table->FilterSong(" für ")), "1 2");
  // Renames the song directly in the record, so a search that relied on the titles of the previous
  // call would still find song 1.
  table->records[0]->songName = "Ode";
  EXPECT_EQ(Ids(table->FilterSong("für")), "2");
  EXPECT_EQ(table->FilterSong("  ").size(), 3u);
}

TEST_F(SongTableTest, KnowsWhatThePlayerOwns) {
  const auto table = Songs({{{kId, "1"}, {kType, "LEVEL"}, {kLevel, "1"}},
                            {{kId, "2"}, {kType, "LEVEL"}, {kLevel, "9"}},
                            {{kId, "3"}, {kType, "RUBY"}},
                            {{kId, "4"}, {kType, "PACK"}},
                            {{kId, "5"}}});
  Install(table);
  const auto packs = std::make_shared<ConfigSongPack>();
  packs->records.push_back(std::make_shared<ConfigSongPackItem>());
  packs->records[0]->id = 8;
  packs->records[0]->str_songID = "4";
  ConfigManager::Instance()->configSongPack = packs;
  // Only the level song within the player's reach counts before anything is bought; the one for
  // level 9 does not.
  EXPECT_EQ(Ids(table->GetAllSongCollected()), "1");
  Profile().song_buy.Set("3", 1);
  // Buying goes by the album's id 8, and song 4 follows because that album lists it.
  Profile().songpack_buy.Set("8", 1);
  EXPECT_EQ(Ids(table->GetAllSongCollected()), "1 3 4");
  for (const char* played : {"3", "4"})
    Profile().SetSongData(played, std::make_shared<PlayerSongModel>(0, 0, 0, 7, 7, false, ""));
  // Songs 3 and 4 have the same play record, yet only song 3, bought by itself, stops being new.
  EXPECT_EQ(Ids(table->GetAllSongNewCollected()), "1 4");
  EXPECT_EQ(Ids(table->GetSongLockByAds(0)), "5");
}

TEST_F(SongTableTest, ShowsNewSongsBeforeThoseThatWerePlayed) {
  auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->PromoteNewSongs;
  // The played songs 2 and 4 stay together in their order and land behind none, two or all four of
  // the unplayed ones. An Index of 99 lies beyond the table and simply puts them last.
  for (const auto& [index, order] :
       {std::pair(1, "2 4 1 3 5 6"), std::pair(4, "1 3 2 4 5 6"), std::pair(99, "1 3 5 6 2 4")}) {
    feature.Read(Json::Parse(R"({"_defaultIsEnabledValue": true, "_defaultConfigValue": {"Index": )" +
                             std::to_string(index) + "}}")
                     .value);
    // Needed anew in each round, since the push reorders the records themselves.
    const auto table =
        Songs({{{kId, "1"}}, {{kId, "2"}}, {{kId, "3"}}, {{kId, "4"}}, {{kId, "5"}}, {{kId, "6"}}});
    for (const char* played : {"2", "4"}) {
      const auto record = std::make_shared<PlayerSongModel>();
      record->played = true;
      Profile().SetSongData(played, record);
    }
    // Asking before the push makes the table work out the old places, so the check after it would
    // catch places that were not renewed. With 99, song 2 moves from place 2 to 5.
    EXPECT_EQ(table->GetIndexSong(2), 2);
    table->PushUnplayedSongsToTop();
    EXPECT_EQ(Ids(table->records), order);
    EXPECT_EQ(table->records[size_t(table->GetIndexSong(2) - 1)]->id, 2);
  }
}

TEST_F(SongTableTest, TheSummaryFindsSongsOfEveryTable) {
  const ConfigSongDataSummary none;
  EXPECT_FALSE(none.isSongAvailable(1));
  Install(Songs({{{kId, "1"}, {kGenre, "Pop"}}, {{kId, "2"}, {kType, "PACK"}}}));
  // Takes the place of the first main table, so song 2 is gone from the summary and song 1 must
  // not be counted twice under its genre.
  Install(Songs({{{kId, "1"}, {kGenre, "Pop"}}, {{kId, "3"}, {kType, "PACK"}}}));
  ConfigSongDataSummary& summary = *ConfigManager::Instance()->ConfigSongDataSummary;
  const auto online = Songs({{{kId, "1"}}, {{kId, "7"}}});
  ConfigManager::Instance()->SetConfigOnlineSong(online);
  online->SummarySongID();
  EXPECT_EQ(summary.GetSongDataItem(7), online->records[1]);
  // Song 1 is in both tables, and the online one does not push out the entry of the main table.
  EXPECT_NE(summary.GetSongDataItem(1), online->records[0]);
  EXPECT_TRUE(summary.CheckSonglistAvailable(std::vector{1, 3, 7}));
  // One missing song is enough for a no, and so is an empty list.
  EXPECT_FALSE(summary.CheckSonglistAvailable(std::vector{1, 2}));
  EXPECT_FALSE(summary.CheckSonglistAvailable({}));
  EXPECT_EQ(summary.ListSongDataByGenre("pop", SongConfigType::None).size(), 1u);

  EXPECT_TRUE(summary.isSongAvailable(3));
  // Song 3 is of type PACK: once there is a table of albums and none of them holds it, it no
  // longer counts as available.
  ConfigManager::Instance()->configSongPack = std::make_shared<ConfigSongPack>();
  EXPECT_FALSE(summary.isSongAvailable(3));
}

TEST_F(SongTableTest, SpecialSongsAreForSomeCountries) {
  ComeFrom("VN");
  const auto table = std::make_shared<ConfigSpecialSong>();
  // Countries are separated by commas here and "all" stands for every one, unlike the semicolons
  // of the song table.
  const auto line = [](const std::string& index, const std::string& id, const std::string& country) {
    return index + "\t" + id + "\tOde\tBeethoven\tRUBY\t5\t" + country +
           "\t0\t2\t3\ta.mid\ta.mp3\tp.mp3\t0\t0.25\t0;10\t1;2\t1500\t1000\t1\tDEFAULT\tfalse\tc.png\t\n";
  };
  ASSERT_TRUE(table->AppendConfigFromData("header\n" + line("2", "8", "all") + line("1", "9", "vn,th") +
                                          line("0", "10", "jp")));
  ASSERT_EQ(table->GetSongSpecialDataItems().size(), 2u);
  // The first column sets the order, so song 9 with index 1 comes before song 8 with index 2,
  // although its line is later.
  EXPECT_EQ(table->GetSongSpecialDataItems()[0]->id, 9);
  EXPECT_FALSE(table->GetSongDataById(10));
  const auto song = table->GetSongDataById(8)->GetSongItem();
  EXPECT_EQ(song->GetNoteDataName(), "2_8_a.mid");
  EXPECT_EQ(song->Types_S(), SongTypes::RUBY);
  // This table is not installed in ConfigManager; the call alone makes its songs known to the
  // summary.
  table->SummarySongID();
  EXPECT_TRUE(ConfigManager::Instance()->ConfigSongDataSummary->isSongAvailable(8));

  const auto artists = std::make_shared<ConfigArtistAndGenreData>();
  ASSERT_TRUE(artists->AppendConfigFromData("header\n5\tRock\t\t\t\n20001\tLiszt\t\t1\t2\n"));
  ConfigManager::Instance()->SetArtistAndGenreConfigData(artists);
  EXPECT_EQ(artists->ListGenreItem.begin()->first, 5);
  // The list and the lookup by id share one object, so a change made through either shows in both.
  EXPECT_EQ(artists->ListArtistItem.begin()->second, artists->GetQuestItemById(20001));
}

}  // namespace
