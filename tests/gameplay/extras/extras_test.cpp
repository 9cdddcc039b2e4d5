// What a run brings beside its notes.

#include "analytics/song_starts.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "game_content.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/end_loop_bonus.h"
#include "gameplay/extras/fever_mode_controller.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/extras/word_hunt_letters.h"
#include "gameplay/played_field.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "online/match/spectator_mode.h"
#include "playerdata/sample_word_hunt.h"
#include "presentation/hud/score_markers.h"
#include "presentation/hud/skip_tile_effect.h"
#include "services/local_sink.h"
#include "session/counter.h"

namespace {

// Puts a test entry with a single data string on the controller's list. Nothing here checks for an
// entry of the same name, so each test adds its own after making its PlayedField and before making
// the component that depends on it.
void Enter(const char* test, const char* data) {
  auto model = std::make_shared<AbTestModel>();
  model->abName = test;
  model->listData = {data};
  AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
}

// Compares the song's position with the field's time after taking off the sync delay, and allows
// 0.02 s either way. Nothing is divided by a speed scale, so it only holds for songs that run at
// their normal speed.
bool IsTrueToSong(const PlayedField& play) {
  return std::abs(play.song->Position() - play.field->elapsedTime() - play.field->delaySync()) < 0.02;
}

}  // namespace

// Each case is a streak length and a switch, joined by a bar. "25|off" starts the fever at 25,
// "25|on" prevents it altogether, and "x|off" has no number to read, so the fever starts at 30.
TEST(Fever, BeginsWithAStreakAndEndsWithIt) {
  const struct {
    const char* data;
    int begins;  // 0: never
  } cases[] = {{"25|off", 25}, {"25|on", 0}, {"x|off", 30}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.data);
    PlayedField play;
    Enter("AB_FEVER_MODE5", each.data);
    auto& fever = SceneObject::Make("Fever").Add<FeverModeController>();
    int begins = 0;
    // Stops at the first streak with fever, because begins is then no longer 0. The limit of 40
    // lies well above the fallback of 30, so a begins that is still 0 means that no fever came.
    for (int streak = 0; streak < 40 && !begins; ++streak) {
      fever.CheckFeverModeCondition(streak);
      if (fever.IsInFever()) begins = streak;
    }
    EXPECT_EQ(begins, each.begins);
    if (!begins) continue;
    fever.CheckFeverModeCondition(0);
    EXPECT_FALSE(fever.IsInFever());
    // The fever has just ended with the streak, so it is raised again to give the set-up something
    // to clear.
    fever.CheckFeverModeCondition(begins);
    play.field->OnGameSetUp();  // the next play begins calm
    EXPECT_FALSE(fever.IsInFever());
  }
}

TEST(Fever, DoublesPointsWithoutColoursToo) {
  PlayedField play;
  Enter("AB_FEVER_MODE5", "3|off");
  auto& fever = SceneObject::Make("Fever").Add<FeverModeController>();
  // This controller is made by hand and not by the field's own scene, so the field must be told
  // which one to ask for its factor.
  play.field->fever = fever;
  for (const bool isOn : {true, false}) {
    fever.CheckFeverModeCondition(isOn ? 3 : 0);
    play.app.step();
    EXPECT_EQ(play.field->FeverFactor(), isOn ? 2 : 1);
  }
}

// The new look needs both the flag to be on and its config to say "new". The third case has "new"
// with the flag off and still shows the classic look.
TEST(ShieldStock, SpeaksAsTheWordsForTouchesDo) {
  MakeGameContent();
  PlayedField play;
  auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->AccuracyText;
  const struct {
    bool isOn;
    const char *ui, *shown;
  } cases[] = {{true, "new", "New"}, {true, "old", "Classic"}, {false, "new", "Classic"}};
  for (const auto& each : cases) {
    Json ui = Json::Object(), flag = Json::Object();
    ui.Set("ui", each.ui);
    flag.Set("_defaultIsEnabledValue", each.isOn);
    flag.Set("_defaultConfigValue", ui);
    feature.Read(flag);
    // Made afresh for each case and after the flag is read, so the look shown belongs to this case
    // and not to the one before.
    const SceneObject& extras =
        Instantiate(*LoadResource<Template>("templates/extras/Extras"), &play.field->cam->object());
    // Both looks are checked, because showing the right one is not enough if the other stays
    // visible beneath it.
    for (const char* look : {"Classic", "New"})
      EXPECT_EQ(extras.Find("Shield/Arc/Saved")->Find(look)->IsActive(),
                look == std::string_view(each.shown));
  }
}

// One shield covers every mistake made while it is active. With two in stock, the first activation
// takes one and the second, with no time passed between them, takes none, so one remains.
TEST(ShieldStock, TakesAllMistakesOfSomeSeconds) {
  MakeGameContent();
  PlayedField play;
  const SceneObject& extras =
      Instantiate(*LoadResource<Template>("templates/extras/Extras"), &play.field->cam->object());
  auto& shield = *extras.Find("Shield")->Get<ShieldActivation>();
  EXPECT_FALSE(shield.ActivateShield());
  // The stock is set before Setup, and until then ActivateShield finds nothing to use.
  shield.BoostedShields = 2;
  shield.Setup();
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_EQ(shield.RemainingShields(), 1);
  EXPECT_FLOAT_EQ(shield.SecondsLeft(), 5.65f);
  // The seconds are cut off and not rounded: 5.65 is shown as 5, where rounding would give 6.
  EXPECT_EQ(extras.Find("Shield/Arc/Seconds")->Get<TextRenderer>()->text, "5");
  // 5.7 is just more than the 5.65 s left, so this ends the first shield. The next activation
  // takes the last one from the stock, and after 6 s more there is nothing left to activate.
  shield.CountDownShield(5.7f);
  EXPECT_FALSE(shield.IsShieldActive());
  EXPECT_TRUE(shield.ActivateShield());
  shield.CountDownShield(6);
  EXPECT_FALSE(shield.ActivateShield());
  // Gives one more shield although the stock is used up. It lasts 5.325 s, shorter than the 5.65 s
  // of those from the stock.
  shield.SetupShieldOneTime();
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_FLOAT_EQ(shield.SecondsLeft(), 5.325f);
}

// Plays a short song to its end twice. The rows appear in both runs, but only the run that goes on
// hitting them is paid the five coins, and both must reach the end of the game.
TEST(BonusRows, FollowTheLastNoteAndPayWhatIsHit) {
  MakeGameContent();
  for (const bool isPlayed : {true, false}) {
    bool hasEnded = false;
    PlayedField play;
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    ConfigManager::Instance()->configsFrb->defaultConfig.endLoopBonusConfig = {true, "coin", 5};
    SceneObject& rows = SceneObject::Make("Rows");
    // Kept inactive while the component is added and its tile template is filled in through the
    // type information, so that it doesn't wake without a template.
    rows.SetActive(false);
    auto& bonus = rows.Add<EndLoopBonusControl>();
    *static_cast<Ref<Template>*>(TypeInfo::Of<EndLoopBonusControl>()->FindField("tile")->In(&bonus)) =
        LoadResource<Template>("templates/extras/BonusTile");
    rows.SetActive(true);
    play.AddTaps(4, 1, 0.5f);
    play.songLength = 3;
    play.field->SetAutoplay(true);
    play.Start();
    play.app.step();
    int keys = 0;
    // Each row holds a number of keys. However they are spread over the rows, together they make
    // up the configured amount of 5.
    for (const int row : bonus.rows()) keys += row;
    EXPECT_EQ(keys, 5);
    play.field->OnEndGame.Add([&] { hasEnded = true; });
    ASSERT_TRUE(play.app.runUntil([&] { return bonus.IsActiveBonusTime(); }, 10));
    // Autoplay was needed until here to get past the song's own notes. Turning it off now leaves
    // the rows untouched without losing the song before they come.
    play.field->SetAutoplay(isPlayed);
    ASSERT_TRUE(play.app.runUntil([&] { return !bonus.IsActiveBonusTime(); }, 13));
    // Only the played run is held to this: its game may not be over yet when the bonus time ends.
    // The unplayed run may already have ended by then.
    EXPECT_FALSE(hasEnded && isPlayed);
    EXPECT_EQ(counter().coin_collected, isPlayed ? 5 : 0);
    EXPECT_TRUE(play.app.runUntil([&] { return hasEnded; }, 10));
  }
}

// Starts the bonus by hand in the middle of a long song, 200 notes at 0.25 s, so that ordinary
// tiles are still there. It has to finish after a long frame and also when the field is stopped.
TEST(BonusRows, EndWhateverComesBetween) {
  MakeGameContent();
  PlayedField play({}, "templates/FullStage", [] {
    // Handed over as a callback, not set afterwards, because this stage brings its own
    // EndLoopBonusControl, which should find the amount in place.
    ConfigManager::Instance()->configsFrb->defaultConfig.endLoopBonusConfig = {true, "diamond", 12};
  });
  play.AddTaps(200, 1, 0.25f);
  play.field->SetAutoplay(true);
  play.Start();
  auto& bonus = *FindOfType<EndLoopBonusControl>();
  // The stopped run comes second, since the stage is shared by both and a stopped field could not
  // play the other one.
  for (const bool isLeft : {false, true}) {
    play.app.run(1);
    bonus.StartBonusTime();
    ASSERT_TRUE(play.app.runUntil([] { return FindOfType<BonusTile>(); }));
    play.app.hitch(0.6);  // passes over more than one row
    play.app.step();
    if (isLeft) play.field->Stop();
    // After Stop no waiting time is granted, so stopping itself has to end the bonus. Otherwise
    // the remaining rows get up to 8 s to pass.
    EXPECT_TRUE(play.app.runUntil([&] { return !bonus.IsActiveBonusTime(); }, isLeft ? 0 : 8));
    // Neither the hold on the end of the loop nor a tile of the rows may outlast the bonus, or the
    // song's own ending would be held up.
    EXPECT_FALSE(play.field->holdsLoopEnd);
    EXPECT_FALSE(FindOfType<BonusTile>());
  }
}

// Each box gets a number drawn from its own stretch between star points, with the upper end left
// out. In the second case the first stretch would run from 5 to 3 and the second from 3 to 3. Both
// are empty, so their boxes get -1, written here as the range from -1 up to 0.
TEST(BonusBoxes, AreDrawnFromTheirPartsOfTheSong) {
  MakeGameContent();
  PlayedField play;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  SceneObject& gifts = SceneObject::Make("Gifts");
  auto& boxes = gifts.Add<BonusTileManager>();
  const struct {
    std::array<int, 7> points;
    std::array<std::pair<int, int>, 3> ranges;
  } cases[] = {{{0, 40, 80, 120, 161, 241, 362}, {{{5, 120}, {120, 161}, {161, 241}}}},
               {{0, 1, 2, 3, 3, 9, 12}, {{{-1, 0}, {-1, 0}, {3, 9}}}}};
  for (const auto& each : cases) {
    StarCrownManager::Instance()->pointToNextStar = each.points;
    boxes.OnSetupBonusTile();
    ASSERT_EQ(boxes.chosenTiles().size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
      EXPECT_GE(boxes.chosenTiles()[i], each.ranges[i].first);
      EXPECT_LT(boxes.chosenTiles()[i], each.ranges[i].second);
    }
  }
  // With all currency removed there is not even a -1 for a box without a place: the list is empty.
  ConfigManager::Instance()->configsFrb->defaultConfig.removeAllCurrency = true;
  boxes.OnSetupBonusTile();
  EXPECT_TRUE(boxes.chosenTiles().empty());
}

// With those notes and a last one the song has one box, at the foot of that tile.
static void ExpectBoxAt(size_t tile, const std::function<void(PlayedField&)>& addNotes) {
  MakeGameContent();
  PlayedField play({}, "templates/FullStage");
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  ConfigManager::Instance()->configsFrb->isActiveBoxEvent = true;
  addNotes(play);
  play.Add(5.2f, 0);
  play.Setup();
  // Leaves room for a single box: the first stretch runs from 5 up to 6, so it can only be 5,
  // while the other two run from 6 to 6 and hold nothing. It is set after Setup and before
  // StartGame, so that the start works with these points.
  StarCrownManager::Instance()->pointToNextStar = {0, 1, 2, 6, 6, 6, 6};
  ASSERT_TRUE(play.field->StartGame());
  play.app.step();
  const auto boxes = FindAllOfType<TileBonus>();
  ASSERT_EQ(boxes.size(), 1u);
  EXPECT_EQ(boxes[0]->object().Position().y, play.Tile(tile).Bottom());
}

// The box is due at tile 5, at 4.5 s, but the long tile from 4 s is held until 5 s in another
// lane. It therefore moves on to tile 6 at 5.2 s.
TEST(BonusBoxes, WaitUntilNothingIsHeldBesideThem) {
  ExpectBoxAt(6, [](PlayedField& play) {
    play.AddTaps(4, 1, 0.5f);
    play.Add(4, 2, Cantrel::NoteDataType::Multi, 1);
    play.Add(4.5f, 0);
  });
}

// Tile 5 would be free by itself, but tile 6 starts at the same 4 s and is held until 5 s. The box
// passes over both and comes to lie at tile 7.
TEST(BonusBoxes, LeaveATileThatIsHeldFromTheSameMomentOn) {
  ExpectBoxAt(7, [](PlayedField& play) {
    play.AddTaps(5, 1, 0.5f);
    play.Add(4, 0);
    play.Add(4, 2, Cantrel::NoteDataType::Multi, 1);
  });
}

// Walks one gift through its cases in turn: opened beside a lone tile, taken away with its tile,
// covered by the partner of a pair, and left over from an earlier song. The steps share the field
// and the hit count, so their order matters.
TEST(BonusBoxes, AreOpenedWhereNoTileLies) {
  MakeGameContent();
  PlayedField play({}, "templates/FullStage");
  for (int i = 0; i < 3; ++i) play.Add(1 + float(i), 0);
  play.Add(4, 0);
  play.Add(4, 2);
  play.Start();
  TileBonus& gift = *FindOfType<TileBonus>(true);
  const auto tapGift = [&] {
    const Vec3 place = gift.GiftPlace();
    play.Press(1, place);
    play.app.step();
    // Lifts the finger again, so that the next press with the same number is a new touch.
    FingerUp(1);
  };
  TileBase& first = play.RunUntil(2);
  gift.Setup(first);
  // The tile lies in lane 0, so the gift takes the free lane 2.
  EXPECT_EQ(gift.GiftPlace().x, play.field->LaneCentre(2));
  tapGift();
  EXPECT_EQ(counter().bonusTileHit, 1);
  // Touching the gift is neither a hit on the tile at the same height nor a mistake that ends the
  // game. The tile still has to be tapped afterwards.
  EXPECT_FALSE(first.isHit);
  EXPECT_FALSE(play.field->isEnded);
  play.Tap(first);

  TileBase& second = play.RunUntil(2);
  gift.Setup(second);
  // A tile taken out of the field must take its gift along, or the gift would hang there with
  // nothing to belong to.
  play.field->RemoveTileForSync(second);
  EXPECT_FALSE(gift.object().IsActive());
  play.Tap(play.RunUntil(0));

  const TileBase& left = play.RunUntil(2);
  // Second from the end is the first tile of the pair at 4 s. Its partner lies in lane 2 where the
  // gift would be, so the touch goes to the partner and the count of gifts stays at 1.
  gift.Setup(play.Tile(play.field->activeTiles.size() - 2));
  tapGift();
  EXPECT_EQ(counter().bonusTileHit, 1);
  EXPECT_TRUE(play.field->activeTiles.back()->isHit);
  EXPECT_FALSE(left.isHit);

  // Four more hits on top of the one counted above would make five, but the count stops at 3.
  for (int taps = 0; taps < 4; ++taps) BonusTileManager::OnTileBonus_Hit()(gift);
  EXPECT_EQ(counter().bonusTileHit, 3);

  gift.Setup(play.Tile(play.field->activeTiles.size() - 1));
  FindOfType<BonusTileManager>()->OnSetupBonusTile();
  EXPECT_FALSE(gift.IsInUse() || gift.object().IsActive()) << "it belonged to the song before";
}

// Not every score gets a marker. Neither the best of 99 nor the friend's 80 is shown, and the 170
// that comes only 20 after the marked 150 is passed over, which leaves 150 and 300.
TEST(ScoreMarkers, LieOnTheTileThatReachesAScore) {
  MakeGameContent();
  const struct {
    int best;
    std::vector<InfoPlayerInSong> others;
    std::vector<int> marked;
  } cases[] = {{99, {}, {}},
               {500, {}, {500}},
               {0,
                {{"a", "Ada", 80}, {"b", "Bo", 150}, {"c", "Cy", 170}, {"d", "<size=9>Di</size>", 300}},
                {150, 300}}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.best);
    PlayedField play;
    play.row->id = 7;
    // The player's own best is stored before the extras are made, and the others' scores are
    // filled in before the first frame runs.
    Profile().UpdateSongDataScore(7, 1, 0, each.best, false, "");
    const SceneObject& extras =
        Instantiate(*LoadResource<Template>("templates/extras/Extras"), &play.field->cam->object());
    extras.Get<ProgessFriendPointInTile>()->listPlayer = each.others;
    const SceneObject& card = *extras.Find("Best/Card");
    play.app.step();
    play.AddTaps(120, 1, 0.2f);
    play.field->SetAutoplay(true);
    play.Start();
    std::vector<int> marked;
    play.field->OnTileHit_PointerDown.Add([&](TileBase& tile, Vec3) {
      const auto* const touched = dynamic_cast<TileShort*>(&tile);
      if (!touched || !touched->avtRer->object().IsActive()) return;
      // Asking for one marker more than expected throws here, so a surplus marker fails the test
      // at the tile that carries it.
      const int next = each.marked.at(marked.size());
      // The marker sits on the tile that brings the score about, so the count at the touch is near
      // the marked score but seldom equal to it.
      EXPECT_NEAR(counter().score, next, 30);
      EXPECT_EQ(card.Find("Score")->Get<TextRenderer>()->text, std::to_string(next));
      EXPECT_FALSE(card.Find("Name")->Get<TextRenderer>()->style.markup) << "others chose their names";
      marked.push_back(next);
    });
    // 550 lies beyond the highest marked score of 500, so every marker has had its chance by then.
    play.app.runUntil([] { return counter().score > 550; }, 60);
    EXPECT_EQ(marked, each.marked);
    EXPECT_FALSE(card.IsActive());
  }
}

TEST(CheckpointFilm, ArrivesWithTheSameWhetherWatchedOrNot) {
  MakeGameContent();
  const struct {
    bool isWatched;
    int star, round;
  } cases[] = {{true, 5, 2}, {false, 3, 1}, {false, 4, 0}, {false, 6, 3}};
  for (const auto& [isWatched, star, round] : cases) {
    SCOPED_TRACE(star);
    PlayedField play;
    SceneObject& place = SceneObject::Make("Film");
    // Holds the film inactive until its score display is filled in through the type information,
    // so that it doesn't wake without one.
    place.SetActive(false);
    Template& made = *LoadResource<Template>("templates/extras/Film");
    auto& film = *Instantiate(made, &place).Get<SkipTileEffect>();
    *static_cast<Ref<IncreaseScoreInGame>*>(
        TypeInfo::Of<SkipTileEffect>()->FindField("scoreInGame")->In(&film)) =
        play.field->object().Get<IncreaseScoreInGame>();
    place.SetActive(true);
    play.field->film = film;
    play.AddTaps(5, 1, 1);
    play.Setup();
    int ready = 0;
    // The score and the round come from the checkpoint, and the callback must come exactly once,
    // whether the film runs to its end or a touch cuts it short.
    EXPECT_TRUE(play.field->StartSkipGameToCheckPoint({"7", 900, star}, [&] { ++ready; }));
    play.app.step(30);
    EXPECT_FALSE(play.field->isPlaying);
    if (!isWatched) play.Press(1, Vec3());
    // A film left alone may take up to 3 s more. After a touch the field has to be playing within
    // 0.1 s.
    ASSERT_TRUE(play.app.runUntil([&] { return play.field->isPlaying; }, isWatched ? 3 : 0.1f));
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(counter().score, 900);
    EXPECT_EQ(play.field->currentLoop, round);
  }
}

TEST(Background, TheFieldWaitsForATouch) {
  for (const float above : {13.0f, 1.0f}) {  // of the next tile when the player leaves
    SCOPED_TRACE(above);
    const bool isFar = above > 10;
    PlayedField play;
    play.AddTaps(8, 1, 0.5f);
    play.Start();
    TileBase& next = play.RunUntil(above);
    // Leaving twice shows that the distance isn't eaten up bit by bit: the second return must find
    // the tile where the first one did.
    for (int times = 0; times < 2; ++times) {
      SetPaused(true);
      play.app.run(30);
      SetPaused(false);
      play.app.run(1);
      EXPECT_NEAR(play.Above(next), above, 0.5f);
      // With the next tile far off there is nothing near to touch, so a note to resume on is
      // offered. When the tile is close, it serves for that itself.
      EXPECT_EQ(play.field->noteResume->object().IsActiveInHierarchy(), isFar);
    }
    isFar ? play.Press(1, {play.field->LaneCentre(2), play.field->perfectLine->Position().y})
          : play.Press(1, next);
    play.app.run(0.5);
    EXPECT_TRUE(play.field->isPlaying);
    EXPECT_FALSE(play.field->noteResume->object().IsActiveInHierarchy());
  }
}

// The second tile comes 5 s after the first, too far off to resume on. The one just played is
// still among the active tiles, and mistaking it for the next would leave the player without a
// note to touch.
TEST(Background, APlayedTileIsNothingToGoOnWith) {
  for (const float above : {0.0f, 3.0f}) {  // in time, and early
    SCOPED_TRACE(above);
    PlayedField play;
    play.AddTaps(2, 1, 5);
    play.Start();
    play.Tap(play.RunUntil(above));
    ASSERT_FALSE(play.field->activeTiles.empty());
    SetPaused(true);
    SetPaused(false);
    EXPECT_TRUE(play.field->noteResume->object().IsActiveInHierarchy());
  }
}

TEST(Background, TheOfferOfAnotherRoundStays) {
  PlayedField play;
  bool isOffered = false;
  play.OfferEndless([&](const EndlessAnswers&) { isOffered = true; });
  play.AddTaps(4, 1, 0.5f);
  play.songLength = 4;
  play.field->SetAutoplay(true);
  play.Start();
  ASSERT_TRUE(play.app.runUntil([&] { return isOffered; }, 15));
  // Goes away and comes straight back while the offer is open. That must neither start the field
  // nor lay a note to resume on over the offer.
  for (const bool isAway : {true, false}) SetPaused(isAway);
  play.app.run(1);
  EXPECT_FALSE(play.field->isPlaying);
  EXPECT_FALSE(play.field->noteResume->object().IsActiveInHierarchy());
}

TEST(Spectator, SeesHowAnotherPlaysOn) {
  PlayedField play;
  Enter("AB_NEXT_EVOLUTION", R"({"isUsingSpectator": true})");
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  auto& spectator = SceneObject::Make("Spectator").Add<SpectatorMode>();
  play.field->spectator = spectator;
  const auto watched = std::make_shared<Mutiplayer::ServerPlayerView>();
  watched->user_name = "Clara", watched->score = 100;
  spectator.inspectedPlayer = watched;
  // Equal to the watched score, so the 100 points from before are not taken for a gain.
  spectator.lastInspectedPlayerScore = 100;
  play.AddTaps(300, 1, 0.25f);
  play.Start();

  // The first tile goes by.
  ASSERT_TRUE(play.app.runUntil([&] { return spectator.IsWatching(); }, 10));
  EXPECT_FALSE(play.field->isPlaying) << "the loss is seen first";
  play.app.run(0.6);
  EXPECT_TRUE(play.field->isPlaying);
  play.app.run(1);
  // The field already runs in time with the song, but silently, until the watched player's score
  // is there to show.
  EXPECT_EQ(play.song->volume, 0);
  EXPECT_TRUE(IsTrueToSong(play));

  // Loading lasts 2 s: after 1.9 s there is still no score, and 0.2 s later it is there and the
  // sound comes back.
  spectator.StartFakeLoading(2, true);
  play.app.run(1.9);
  EXPECT_FALSE(spectator.WatchedScore());
  EXPECT_EQ(counter().perfect_streak, 0);
  play.app.run(0.2);
  EXPECT_EQ(spectator.WatchedScore(), 100);
  EXPECT_EQ(play.song->volume, 1);

  std::vector<HitPrecision> grades;
  int shown = 0;
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add([&](const auto& touch) { grades.push_back(touch.Hit); });
  IncreaseScoreInGame::OnScoreChange().Add([&](int score) { shown = score; });
  using enum HitPrecision;
  // What the watched player gains decides how the next tile is judged. The map goes through the
  // gains in rising order, 2, 3, 5 and 6, so the score climbs from 100 to 102, 105, 110 and 116.
  for (const auto& [won, grade] :
       std::map<int, HitPrecision>{{6, PERFECT}, {5, GREAT}, {3, GREAT}, {2, BAD}}) {
    SCOPED_TRACE(won);
    watched->score += won;
    grades.clear();
    ASSERT_TRUE(play.app.runUntil([&] { return !grades.empty(); }, 5));
    EXPECT_EQ(grades.front(), grade);
    EXPECT_EQ(shown, watched->score);
  }
  // The tiles hit on behalf of the watched player add nothing to the spectator's own score or
  // hits.
  EXPECT_EQ(counter().score, 0);
  EXPECT_EQ(counter().tile_hit, 0);

  // Away for a while: the match went on.
  const float before = play.field->elapsedTime();
  SetPaused(true);
  play.app.run(5);
  SetPaused(false);
  play.app.run(1);
  // Unlike a field played alone, this one makes up for the absence: 5 s away and 1 s back put it 6
  // s further on. The score takes a little longer to return.
  EXPECT_NEAR(play.field->elapsedTime(), before + 6, 0.1);
  EXPECT_TRUE(IsTrueToSong(play));
  EXPECT_FALSE(spectator.WatchedScore());
  play.app.run(1.5);
  EXPECT_TRUE(spectator.WatchedScore());

  // The watched player loses; the next one is shown.
  spectator.FakeDieOnline();
  ASSERT_TRUE(play.app.runUntil([&] { return play.field->isEnded; }, 5));
  ASSERT_TRUE(play.app.runUntil([&] { return play.field->isPlaying; }, 3));
  EXPECT_TRUE(play.app.runUntil([&] { return spectator.WatchedScore().has_value(); }, 3));
}

TEST(WordHunt, CountsItsLetters) {
  for (const bool isOn : {false, true}) {
    PlayedField play;
    SampleWordHunt hunt;
    // The profile is handed a pointer to the local hunt, which therefore has to outlive the
    // letters that use it.
    if (isOn) AskedByProfile().wordHunt.Anew() = [&hunt] { return &hunt; };
    Enter("AB_WORD_HUNT2", R"({"enabled": true})");
    for (int songs = 0; songs < 3; ++songs) SongStarts::Total(true);
    auto& letters = SceneObject::Make("Letters").Add<WordHuntLetters>();
    play.app.step();
    play.AddTaps(4, 1, 1);
    play.Start();
    EXPECT_EQ(letters.letters.size(), isOn ? 3u : 0u);
    if (!isOn) continue;
    const float next = letters.timeToSpawnLetter;
    // The same letter is shown twice, yet it counts as collected once. The event reports 13, the
    // value of the second entry, and not the 3 of the first.
    letters.letterShownInfos = {{2, "A", 3}, {2, "A", 13, WordHuntLetters::WordPosEnum::LEFT}};
    hunt.collected({"P", "I", "A"});
    EXPECT_EQ(letters.letterCollected, 1);
    EXPECT_EQ(letters.timeToSpawnLetter, next + 20);
    EXPECT_EQ(Profile().huntedLetters.size(), 3u);
    EXPECT_EQ(localSink().last("letter_collected").params.at(4).value, Orvane::Utils::ParamValue(13.0f));
    letters.TileWord_OnHit({});
    EXPECT_EQ(hunt.notices, 1);
  }
}
