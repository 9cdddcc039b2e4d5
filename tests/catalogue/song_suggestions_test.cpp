// Which songs come after a song.

#include "catalogue/songs/song_suggestions.h"
#include "engine/app/test_app.h"
#include "playerdata/player_data_service.h"

namespace {

// A table with the songs 1 to n, all of them shown, and the wish that a test changes before it
// asks again. Song n lies at index n - 1 of the records.
struct SuggestedHall {
  TestApp app;
  ConfigSongData table;
  SuggestionWish wish;

  explicit SuggestedHall(int songs, int levelUnlock = 1) {
    for (int id = 1; id <= songs; ++id) {
      const auto song = std::make_shared<ConfigSongDataItem>();
      song->id = id;
      song->levelUnlock = levelUnlock;
      table.records.push_back(song);
    }
    table.OnDataLoaded();
    wish.shown = table.records;
  }
  // With a score of -1 it was opened and never played.
  static void Know(int id, int score) {
    Profile().SetSongData(std::to_string(id),
                          std::make_shared<PlayerSongModel>(id, 0, 0, score, score, false, ""));
  }
  std::string Suggested() const {
    std::string ids;
    for (const auto& song : SuggestSongs(table, wish)) ids += song->IdToString() + " ";
    return ids;
  }
};

}  // namespace

TEST(SongSuggestions, BeginWithWhatThePlayerHasOpened) {
  SuggestedHall hall(100);
  for (const int id : {50, 40, 60}) hall.Know(id, -1);
  for (const int id : {1, 2, 4}) hall.Know(id, 500);
  // Opened songs come first, in the order they were opened. The songs 1, 2 and 4 have been played
  // and are left out, and the table fills up the ten places.
  EXPECT_EQ(hall.Suggested(), "50 40 60 3 5 6 7 8 9 10 ");
  hall.wish.isAlbum = true;
  EXPECT_EQ(hall.Suggested(), "3 5 6 7 8 9 10 11 12 13 ");
}

TEST(SongSuggestions, GoOnWithWhatIsRecommended) {
  SuggestedHall hall(20);
  hall.Know(7, -1);
  hall.Know(8, 500);
  // Indices 7, 16 and 2 are the songs 8, 17 and 3. Song 8 has been played, so 17 and 3 follow the
  // opened 7.
  hall.wish.recommended = {hall.table.records[7], hall.table.records[16], hall.table.records[2]};
  EXPECT_EQ(hall.Suggested(), "7 17 3 1 2 4 5 6 9 10 ");
}

TEST(SongSuggestions, GoThroughTheProgrammeOnceAllIsKnown) {
  SuggestedHall hall(4);
  for (int id = 1; id <= 4; ++id) hall.Know(id, 500);
  hall.wish.played = hall.table.records[2].get();
  // With nothing new left, the list goes on after the played song 3 and starts again from the top.
  EXPECT_EQ(hall.Suggested(), "4 1 2 3 ");
  hall.wish.most = 1;
  EXPECT_EQ(hall.Suggested(), "4 ");
}

TEST(SongSuggestions, HavePlacesForTodaysSongAndPromotedOnes) {
  SuggestedHall hall(12);
  hall.wish.today = {6, ""};
  // Today's song takes the second place.
  EXPECT_EQ(hall.Suggested(), "1 6 2 3 4 5 7 8 9 10 ");
  hall.wish.promoted = {12, 3, 77};
  hall.wish.promotedAt = 2;
  // Counted from 0, place 2 is the third. Song 77 is not in the table and is passed over.
  EXPECT_EQ(hall.Suggested(), "1 6 12 3 2 4 5 7 8 9 ");
  hall.wish.promotedAt = 1000;
  // A place beyond the end becomes the last of the ten. Song 12 takes it, and 3, which would
  // follow, drops out.
  EXPECT_EQ(hall.Suggested(), "1 6 2 4 5 7 8 9 10 12 ");
}

TEST(SongSuggestions, KeepTodaysSongWhereItIsOnceItWasWon) {
  SuggestedHall hall(12);
  for (const int id : {8, 9, 6}) hall.Know(id, -1);
  hall.wish.today = {6, ""};
  // Song 6 has been opened and stays third instead of moving to the second place.
  EXPECT_EQ(hall.Suggested(), "8 9 6 1 2 3 4 5 7 10 ");
}

TEST(SongSuggestions, BeginWithTheFirstSongThatIsNotOpenToEverybody) {
  SuggestedHall hall(5, -3);
  // With -3 for all five songs none is closed, and the answer is the last index, 4. Once song 3
  // has level 1 it leads the list at index 0.
  EXPECT_EQ(FirstSuggestion(SuggestSongs(hall.table, hall.wish)), 4u);
  hall.table.records[2]->levelUnlock = 1;
  EXPECT_EQ(hall.Suggested(), "3 1 2 4 5 ");
  EXPECT_EQ(FirstSuggestion(SuggestSongs(hall.table, hall.wish)), 0u);
  EXPECT_EQ(FirstSuggestion({}), 0u);
}
