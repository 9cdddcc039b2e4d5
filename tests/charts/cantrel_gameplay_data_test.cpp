/*
 * Feeds hand-made notes and a song to the shared CantrelGameplayData and checks star bounds,
 * speeds and stars after a reset. The play asks for its song and mode through AskedByPlay, so the
 * answers are set before ResetNewGame.
 */
#include "charts/cantrel_gameplay_data.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"

using Cantrel::NoteDataType;

TEST(CantrelGameplayData, ReckonsStarsFromTheSectionsEnds) {
  TestApp app;
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->str_SongClip = "0;30;60";
  song->str_SongSpeed = "1;1.25;0.8";
  song->beginDistanceBySecond = 1900;
  song->gameSpeedBegin = 1.5f;
  GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL;
  int boxes = 0;
  AskedByPlay().song.Anew() = [=] { return song; };
  AskedByPlay().mode.Anew() = [&] { return mode; };
  AskedByPlay().placeBonusBoxes.Anew() = [&] { ++boxes; };
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  for (int i = 0; i <= 150; ++i) {
    play.notesData.push_back(std::make_shared<Cantrel::NoteData>());
    if (i == 40 || i == 95 || i == 150) play.notesData.back()->noteEvent = i == 40 ? 2 : i == 95 ? 4 : 6;
  }
  play.notesData[3]->type = NoteDataType::Dual_Single;
  // 151 notes, and the pair counts as two.
  EXPECT_EQ(play.GetTotalNote(), 152);

  play.ResetNewGame();
  // Events 2, 4 and 6 lie at notes 40, 95 and 150. Beyond the song follow 150 + 40, then two and
  // three times 150.
  EXPECT_EQ(play.PointToNextStart(), (std::array{0, 40, 95, 150, 190, 300, 450}));
  EXPECT_EQ(boxes, 1);
  EXPECT_EQ(play.CameraSpeed(), 1900 * 1.5f);  // the screen is 9:16
  play.InGameTrack = 4;
  // Track 4 of three sections is the second one again, as 4 % 3 = 1.
  EXPECT_EQ(play.GetSpeedSoundTrack(), 1.25f * 1.5f);
  play.InGamePointPress = 30;
  play.SetStar(5);
  // The bound behind star 5 is 450, less the 30 points pressed.
  EXPECT_EQ(play.GetNumTileTillNextStar(), 420);
  play.SetStar(9);
  EXPECT_EQ(play.Star(), 6);
  EXPECT_EQ(play.GetNumTileTillNextStar(), -1);

  mode = GAME_PLAY_MODE::CHALLENGE_SKILLED;
  play.notesData.clear();
  play.ResetNewGame();
  // With the notes gone, this bound is still 150, and this mode places no boxes.
  EXPECT_EQ(play.PointToNextStart()[3], 150);
  EXPECT_EQ(play.Star(), 0);
  EXPECT_EQ(boxes, 1);
}
