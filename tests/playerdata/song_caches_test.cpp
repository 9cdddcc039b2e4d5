/*
 * Checks what the player's plays do to the orders, counts and history kept about songs. Play
 * writes to Profile(), while Service() derives its cached lists from that and from the tables the
 * test hands in through AskedByProfile(). The caches don't follow by themselves: a test has to
 * build, arrange or reset them before it looks.
 */
#include "engine/app/test_app.h"
#include "playerdata/profile_songs.h"

namespace {

class SongCachesTest : public testing::Test {
 protected:
  TestApp app;
  ProfileSongs songs;

  // Stores the result first and then the play, under the acm id "c" plus the number. The second
  // that passes keeps one play apart in time from the next.
  void Play(int id, int star, int score) {
    Profile().UpdateSongDataScore(id, 0, star, score, false, "c" + std::to_string(id));
    Profile().AddSongPlayed(id, "c" + std::to_string(id));
    app.run(1);
  }
  static std::string Ids(const std::vector<SongRow>& rows) {
    std::string ids;
    for (const SongRow& row : rows) ids += row->IdToString() + " ";
    return ids;
  }
};

}  // namespace

TEST_F(SongCachesTest, PlayedSongsMoveToTheEnd) {
  std::vector<SongRow> battle;  // a table of its own
  // Places count from zero, so these are songs 5, 2 and 1, in an order the result must not simply
  // copy.
  for (const int place : {4, 1, 0}) battle.push_back(songs.rows[place]->Clone());
  AskedByProfile().battleSongs.Anew() = [&] { return &battle; };
  AskedByProfile().packs.Anew() = [] {
    return std::vector<PackFacts>{{.id = 1, .songs = {"5", "6"}}, {.id = 2, .songs = {"2", "5"}}};
  };
  // Song 5 is both the first and the last play; the last one counts, so the lists end in "2 5".
  for (const int id : {5, 2, 5}) Play(id, 1, 100);
  Profile().SetUnlockMethod(songs[7], UNLOCK_METHOD::MISSION, "");  // never played

  Service().BuildCacheCategoryPosition();
  EXPECT_EQ(Ids(Service().PopularPos), "1 3 4 6 7 8 9 10 2 5 ");
  EXPECT_EQ(Ids(Service().OnlinePos), "1 2 5 ");
  // The row given is the main table's while the online list holds a clone of it, yet song 1 moves
  // there too and doesn't appear twice.
  Service().CaculateCategoryPosition(0, songs.rows[0]);
  EXPECT_EQ(Ids(Service().OnlinePos), "2 5 1 ");
  EXPECT_EQ(Ids(Service().PopularPos), "3 4 6 7 8 9 10 2 5 1 ");

  EXPECT_EQ(Service().NumPlayedByArtist("odd"), 1);  // songs, not plays
  EXPECT_EQ(Service().NumPlayedByArtist("nobody"), 0);
  EXPECT_EQ(Service().TotalSongArtist["even"].size(), 5u);
  // Both songs of pack 2 were played but only song 5 of pack 1, so pack 2 comes first with 2 and
  // pack 1 follows with 1.
  EXPECT_EQ(Service().GetSortedAlbumPlayed(), (std::vector<std::pair<int, int>>{{2, 2}, {1, 1}}));

  // With the tables gone, a new build has to empty what the last one filled.
  AskedByProfile().mainSongs.Anew() = [] { return nullptr; };
  AskedByProfile().popularSongs.Anew() = [] { return nullptr; };
  Service().BuildCacheCategoryPosition();
  EXPECT_TRUE(Service().PopularPos.empty());
  EXPECT_EQ(Service().NumPlayedByArtist("odd"), 0);
}

TEST_F(SongCachesTest, ArrangesOnceWhatThePlayerKnows) {
  songs.rows[0]->SetTypes_S(SongTypes::RUBY);
  Play(7, 3, 100);
  Service().ArrangeSongBasedOnData();
  EXPECT_EQ(songs.Order(), "1 2 3 4 5 6 7 8 9 10 ");  // one song tells too little
  Play(4, 3, 100);
  // Kid mode holds the arrangement back even with two songs known. Neither of the attempts without
  // effect uses up the one arrangement that is made.
  SetKidMode(true);
  Service().ArrangeSongBasedOnData();
  EXPECT_EQ(songs.Order(), "1 2 3 4 5 6 7 8 9 10 ");
  SetKidMode(false);
  Service().ArrangeSongBasedOnData();
  // Songs 4 and 7 move up behind song 1 in the table's order, although 7 was played first.
  EXPECT_EQ(songs.Order(), "1 4 7 2 3 5 6 8 9 10 ");
  Play(9, 1, 50);
  Service().ArrangeSongBasedOnData();
  EXPECT_EQ(songs.Order(), "1 4 7 2 3 5 6 8 9 10 ");
  // Without this the order stays as arranged, and the play of song 9 doesn't show.
  Service().ResetCommonVar();
  Service().ArrangeSongBasedOnData();
  EXPECT_EQ(songs.Order(), "1 4 7 9 2 3 5 6 8 10 ");
}

TEST_F(SongCachesTest, KnowsTheSongOfTheDay) {
  EXPECT_FALSE(Service().GetTodaySOTD());
  Profile().SetFirstDateSOTD(LocalTime::Of(2026, 1, 13, 23));
  Profile().sotdList.Set(1, "4|c4");
  Profile().sotdList.Set(2, "0|c6");
  // Entry 2 is today's, and its c6 is song 6, at place 5 of the table. After a jump of twelve
  // hours neither entry is given any more.
  EXPECT_EQ(Service().GetTodaySOTD(), songs.rows[5]);
  app.hitch(12 * 3600);
  EXPECT_FALSE(Service().GetTodaySOTD());
}

TEST_F(SongCachesTest, KeepsAHistoryOfSongs) {
  // The history keeps 120 songs, newest first, so of 130 the first ten drop out. Song 50 is still
  // in it and comes to the front when played again, ahead of 130.
  for (int id = 1; id <= 130; ++id) Play(id, 0, 0);
  Play(50, 0, 0);
  const std::vector<SongHistoryData>& history = Profile().ListSongPlayed();
  ASSERT_EQ(history.size(), 120u);
  EXPECT_EQ(history[0].songID, 50);
  EXPECT_EQ(history[1].songID, 130);
}
