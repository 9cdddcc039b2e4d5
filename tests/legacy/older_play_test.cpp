// A play on the older note engine.

#include "audio/output_delay.h"
#include "base/game_const.h"
#include "catalogue/songs/config_song_pack.h"
#include "engine/net/http_peer.h"
#include "legacy/notes/continue_pop_up_controller.h"
#include "legacy/older_run.h"
#include "navigation/view_stack/sv_root.h"

using namespace Orvane::Cantrels;
using Cantrel::NoteData;
using Cantrel::NoteDataType;

TEST(OlderPlay, LetsTheSongSoundWithTheNotesInEveryRound) {
  OlderRun older("older", {720, 1600});
  ASSERT_TRUE(older.Begin(older.run.Song(12)));  // Lanterns
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  std::vector<int> stars;
  float farthest = 0;
  bool isSilent = false;
  // Runs after each press and keeps the worst it meets: farthest only grows, and isSilent stays
  // true once set. A star count is added only when it is above zero and differs from the last.
  const auto listen = [&](const NoteData& note) {
    // The delay is in real seconds while the clip runs Speed() times as fast, so it is scaled:
    // 0.04 seconds at speed 1.25 are 0.05 of the clip.
    const float delay = GetOutputDelay().seconds * play.Speed();
    const float place = CantrelNativeAudio::Instance()->GetCurrentTimeInClip() - delay;
    farthest = std::max(farthest, std::abs(place - note.timeAppear));
    isSilent |=
        !CantrelNativeAudio::Instance()->IsPlay() || CantrelNativeAudio::Instance()->GetCurrentVolume() < 1;
    if (play.Star() > 0 && (stars.empty() || stars.back() != play.Star())) stars.push_back(play.Star());
  };
  ASSERT_TRUE(older.PlayUntil([&] { return play.InGameTrack == 6; }, listen));
  EXPECT_LT(farthest, 0.05f);
  EXPECT_FALSE(isSilent);
  EXPECT_EQ(stars, std::vector({1, 2, 3, 4, 5}));
  EXPECT_EQ(play.Speed(), 1.25f);
}

TEST(OlderPlay, BringsTheNotesLowerToWhoIsLate) {
  OlderRun older;
  ASSERT_TRUE(older.Begin(older.run.Song(0)));
  ASSERT_TRUE(older.PlayUntil([] { return counter().score > 0; }));
  // From here on notes are let 180 further past the line before they are pressed. The player never
  // corrects this; the game has to shift the notes until song and presses agree again.
  older.late = 180;
  float ahead = 0;  // how far the song is when a note is pressed
  const auto listen = [&](const NoteData& note) {
    // Overwritten at each press, so the checks see the latest: over 0.1 after 4 judged notes,
    // close to none after 20.
    ahead =
        CantrelNativeAudio::Instance()->GetCurrentTimeInClip() - GetOutputDelay().seconds - note.timeAppear;
  };
  ASSERT_TRUE(
      older.PlayUntil([] { return counter().perfect + counter().good + counter().bad == 4; }, listen));
  EXPECT_GT(ahead, 0.1f);
  ASSERT_TRUE(
      older.PlayUntil([] { return counter().perfect + counter().good + counter().bad == 20; }, listen));
  EXPECT_LT(older.Field().distanTouchFalse, -150);
  EXPECT_NEAR(ahead, 0, 0.05f);
}

// Wherever they press, and whether they had played before.
TEST(OlderPlay, FollowsWhoTakesOverFromTheSongItself) {
  for (const bool hadPlayer : {true, false}) {
    OlderRun older;
    GameConst::Now().isPlayAuto = !hadPlayer;
    ASSERT_TRUE(older.Begin(older.run.Song(0)));
    if (hadPlayer) ASSERT_TRUE(older.PlayUntil([] { return counter().score >= 10; }));
    GameConst::Now().isPlayAuto = true;
    // No finger comes down in this stretch, since only PlayUntil() presses.
    older.run.app.run(6);
    GameConst::Now().isPlayAuto = false;
    older.late = 180;
    float ahead = 0;
    // Counts the presses made here alone; the game's counters may also hold notes that the song
    // played itself.
    int pressed = 0;
    const auto listen = [&](const NoteData& note) {
      ahead =
          CantrelNativeAudio::Instance()->GetCurrentTimeInClip() - GetOutputDelay().seconds - note.timeAppear;
      ++pressed;
    };
    ASSERT_TRUE(older.PlayUntil([&] { return pressed == 16; }, listen));
    EXPECT_NEAR(ahead, 0, 0.05f) << hadPlayer;
  }
}

TEST(OlderPlay, GoesOnForDiamondsAndEndsAtTheResult) {
  OlderRun older;
  PlayerDataService::Instance()->AddRuby(20);
  const int before = PlayerDataService::Instance()->GetRuby();
  ASSERT_TRUE(older.Begin(older.run.Song(0)));
  ASSERT_TRUE(older.PlayUntil([] { return counter().score >= 20; }));
  ASSERT_TRUE(older.Lose());
  ASSERT_TRUE(older.run.app.runUntil([] { return PlayedRun::IsShown("ContinuePopupABApr1"); }, 3));
  older.run.app.run(0.5);
  ASSERT_TRUE(older.run.app.tap("Diamonds"));
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), before - 5);
  older.run.app.run(1);
  const NoteBase* const missed = older.Field().GetLastNoteCanTouch();
  // Read before the tap, as that may take the note off the field.
  const float time = missed->data->timeAppear;
  older.run.app.tap(older.OnScreen(*missed));
  // The song goes back to the missed note. If that appears at 10 and the output lags by 0.04, the
  // clip has to stand at 10.04.
  EXPECT_NEAR(CantrelNativeAudio::Instance()->GetCurrentTimeInClip(), time + GetOutputDelay().seconds, 0.05);
  ASSERT_TRUE(older.PlayUntil([] { return counter().score >= 100; }));

  // Beside the next note, in its row.
  ASSERT_TRUE(older.run.app.runUntil([&] { return older.OnLine(); }));
  const NoteBase& next = *older.OnLine();
  const int score = counter().score;
  const Vec2 place = older.OnScreen(next);
  // 360 is half of the 720 wide screen. Notes in columns 0 and 1 are missed to the right and the
  // others to the left, which keeps the tap on the screen.
  older.run.app.tap({next.indexColumn < 2 ? place.x + 360 : place.x - 360, place.y});
  EXPECT_EQ(older.Play().CurrentState(), DururIviroduzoGamePlaySyncOp3::GameState::GameOver);
  ASSERT_TRUE(older.run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }, 30))
      << "the offer runs out";
  // The stray tap earned nothing, and of the two offers only the paid one counts.
  EXPECT_EQ(LastRun()->score, score);
  EXPECT_EQ(LastRun()->continues, 1);
}

TEST(OlderPlay, GoesOnByATouchAfterTheBackgroundAndAnotherWindow) {
  OlderRun older;
  ASSERT_TRUE(older.Begin(older.run.Song(0)));
  ASSERT_TRUE(older.PlayUntil([] { return counter().score >= 20; }));
  // Focus goes first and comes back last, with the pause inside it. The game then waits for a
  // touch on the next note, so the time that passes before the tap must not move the song on.
  SetFocused(false);
  older.run.app.run(5);
  SetPaused(true);
  EXPECT_FALSE(CantrelNativeAudio::Instance()->IsPlay());
  SetPaused(false);
  SetFocused(true);
  older.run.app.run(5);
  const NoteBase& next = *older.Field().GetLastNoteCanTouch();
  const float time = next.data->timeAppear;
  older.run.app.tap(older.OnScreen(next));
  EXPECT_TRUE(CantrelNativeAudio::Instance()->IsPlay());
  EXPECT_NEAR(CantrelNativeAudio::Instance()->GetCurrentTimeInClip(), time + GetOutputDelay().seconds, 0.05);
  EXPECT_EQ(older.Play().GetNumContinue(), 0);
}

TEST(OlderPlay, EndsATrialWithTheAlbumsOffer) {
  OlderRun older;
  Orvane::SongManager::SongManager::LoadAlbum();
  // A reference to the member itself, so the wait below sees it filled once the albums are there.
  const auto& albums = ConfigManager::Instance()->configSongPack;
  ASSERT_TRUE(older.run.app.runUntil([&] { return albums != nullptr; }));
  const auto album = albums->GetPackById(4);
  album->trialTime = 5;
  const SongRow song =
      ConfigManager::Instance()->configSongData()->GetSongDataItemById(std::stoi(album->SongIDs()[0]));
  ASSERT_TRUE(older.Begin(song, GAME_PLAY_MODE::TRIALTHEMES));
  ASSERT_TRUE(older.PlayUntil([&] { return older.Field().packUI->object().IsActive(); }));
  EXPECT_NEAR(CantrelGameplayData::Instance()->timeInGamePlay, 5, 0.1);
  EXPECT_LT(older.Field().packUI->object().Get<CanvasGroup>()->alpha, 0.5f)
      << "it flashes before its texts are laid out";
  older.run.app.run(1);
  ASSERT_TRUE(older.run.app.tap("Back"));
  ASSERT_TRUE(older.run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }, 5));
  older.run.app.run(1);
  EXPECT_EQ(LastRun()->end, RunEnding::TrialOver);
  EXPECT_FALSE(CantrelNativeAudio::Instance()->IsPlay()) << "the song is heard at home";
}

TEST(OlderPlay, GivesABoxToWhoTouchesIt) {
  OlderRun older;
  ASSERT_TRUE(older.Begin(older.run.Song(0)));
  NoteBonus* box = nullptr;
  const auto isNear = [&] {
    // Looked up anew at each check, so the box that ends the wait is the one tapped afterwards.
    // Unlike a tap beside a note, touching it does not end the play.
    box = FindOfType<NoteBonus>();
    return box && !box->isFinish && box->Y() < older.Field().GetTopPositionY() - 500;
  };
  ASSERT_TRUE(older.PlayUntil(isNear));
  older.run.app.tap(older.OnScreen(*box));
  EXPECT_EQ(counter().boxEventInGame, 1);
  EXPECT_EQ(older.Play().CurrentState(), DururIviroduzoGamePlaySyncOp3::GameState::Playing);
}

TEST(OlderPlay, OffersToGoOnNearTheOwnBest) {
  OlderRun older;
  const SongRow song = older.run.Song(0);
  Profile().UpdateSongDataScore(song->id, 0, 2, 100, false, song->qrdID);
  ASSERT_TRUE(older.Begin(song));
  DururIviroduzoGamePlaySyncOp3& play = older.Play();
  counter().score = 79;
  EXPECT_FALSE(play.CanContinue());
  // Against a best of 100 the offer begins at 80. Each continue then raises the price by 5, and
  // after the fourth, at 20, there is no further offer.
  counter().score = 80;
  for (const int price : {5, 10, 15, 20}) {
    EXPECT_TRUE(play.CanContinue());
    EXPECT_EQ(play.GetPriceForContinuePlaying(), price);
    play.ContinueGame(false);
  }
  EXPECT_FALSE(play.CanContinue());
}

TEST(OlderPlay, TakesItsPriceOnce) {
  OlderRun older("oldest");
  PlayerDataService::Instance()->AddRuby(20);
  const int before = PlayerDataService::Instance()->GetRuby();
  int answers = 0;
  ContinuePopUpControllerSyncOp3::Offer offer{.price = 5, .best = 200};
  // A yes adds 1 and a no adds 100, so a sum of 1 can only mean a single yes.
  offer.callback = [&](bool isContinue) { answers += isContinue ? 1 : 100; };
  SV_Root::Instance()->LoadPopup("OlderContinuePopup", offer);
  ASSERT_TRUE(older.run.app.runUntil([] { return bool(SV_Root::Instance()->top()); }));
  auto& popup = dynamic_cast<ContinuePopUpControllerSyncOp3&>(*SV_Root::Instance()->top());
  SetFocused(false);
  older.run.app.run(10);  // it waits for who has gone to another window
  SetFocused(true);
  EXPECT_EQ(answers, 0);
  // Two calls and a reward arrive with no step of the app between them. The first settles the
  // offer; the others must neither take the price nor answer again.
  popup.ContinueGame();
  popup.ContinueGame();
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::RewardForContinueGame));  // a late video
  older.run.app.run(10);
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), before - 5);
  EXPECT_EQ(answers, 1);
}

TEST(OlderPlay, BeginsARoundOnceHoweverManyNotesLeave) {
  OlderRun older;
  ASSERT_TRUE(older.Begin(older.run.Song(0)));
  // The song is a single pair after four notes, and all of them have left.
  Cantrel::NoteList& notes = CantrelGameplayData::Instance()->notesData;
  // Four notes and a pair make six on the field, hence the six taps and index 5 for the last.
  // Preparing the play again lays out this short song in place of the one that Begin() started.
  notes.resize(5);
  notes.back()->type = NoteDataType::Dual_Single;
  Cantrel::MarkSections(notes);
  older.Play().PrepareNewGame();
  older.Play().OnStartGame(false);
  int taps = 0;
  while (taps++ < 6) {
    NoteBase& next = *older.Field().GetLastNoteCanTouch();
    next.Press(nullptr, 3, nullptr);
  }
  SceneObject& view = older.Field().noteCamera->object();
  // Lifts the view 2000 above the last note in one go, so that all six are left behind together
  // and each could call for the next round.
  view.SetLocalPosition({0, older.Field().Notes()[5]->Y() + 2000, view.LocalPosition().z});
  older.run.app.run(1);
  EXPECT_EQ(older.run.app.logged("ResetForNewLoop"), 1);
}

TEST(OlderPlay, SaysThatASongCantBeReadAndLeadsHome) {
  OlderRun older;
  HttpPeer peer;
  peer.Answers("/song.mid", {.body = "a page to sign in"});
  const SongRow song = older.run.Song(0)->Clone();
  song->id = 901;
  song->versionNoteData = 0;
  song->urlNoteData = peer.Url("/song.mid");
  // Not through Begin(), which would wait for the field to start and then tap the start tile.
  StartPlay({.song = song, .right = PlayRight::Makers});
  const auto hasFailed = [] { return FindObject("Home") && InGameUIControllerSyncOp3::Instance(); };
  ASSERT_TRUE(older.run.app.runUntil(hasFailed));
  older.run.app.tap(*FindObject("Home"));
  EXPECT_TRUE(older.run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
}

TEST(OlderRules, AreJudgedAndPaidByTheirHeights) {
  TestApp app;
  // 249 and 250, like 449 and 450, stand on either side of a grade's edge; the upper number
  // already gets the lower grade.
  for (const auto& [note, grade] : {std::pair(249, 3), {250, 2}, {449, 2}, {450, 1}})
    EXPECT_EQ(NoteBase::GradeOf(0, float(note)), grade) << note;
  // The two heights can't be swapped: 400 the other way round lies between 250 and 449, which both
  // earn 2.
  EXPECT_EQ(NoteBase::GradeOf(400, 0), 1);
  for (const auto& [height, bonus] : {std::pair(480, 1), {1200, 1}, {1680, 3}, {2160, 3}})
    EXPECT_EQ(NoteMultiSyncOp3::BonusFor(height), bonus) << height;

  ConfigSongDataItem song;
  song.UpdateSongTrackClip("0;10");
  song.UpdateSongSpeed("1;2");
  // The speed is 1 up to 10 and 2 from there on. Of 14, the 4 beyond 10 shrink to 2, so the clip
  // stands at 12.
  EXPECT_EQ(CantrelSoundControlSyncOp3::ClipPosition(&song, 14), 12);
}

// Each tap is that far above the one before the notes moved last.
TEST(OlderRules, ComeToWhereTheyAreMet) {
  const auto movesAt = [](float above) {
    // The results agree with the first two lists. 120 is past 100, where 5 taps go by and the
    // sixth moves; 160 is past 150, where 3 go by; 320 is past 300, where none does, and then
    // every other tap moves. -160 behaves like 160, so the direction makes no difference to when.
    TapOffsetSync sync({100, 150, 220, 300}, {5, 3, 1, 0}, {6, 3, 2, 0});
    std::vector<int> moves;
    for (int tap = 1; tap <= 6; ++tap) {
      // The reference is read anew for each tap, since the distance counts from where the notes
      // stand now.
      if (sync.Press(sync.Reference() + above) != 0) moves.push_back(tap);
    }
    return moves;
  };
  EXPECT_EQ(movesAt(120), std::vector({6}));
  EXPECT_EQ(movesAt(160), std::vector({4}));
  EXPECT_EQ(movesAt(320), std::vector({1, 3, 5}));
  EXPECT_EQ(movesAt(-160), std::vector({4}));
}
