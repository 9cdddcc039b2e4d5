/*
 * Plays short charts on a stage and reads back what the player is shown in answer: lights in the
 * lanes, words, hints, streaks and praise. The usual path is to add notes, start, run until a tile
 * comes near, touch it and then look up scene parts by name. Notes go in before Start. After a
 * press the app is stepped or run before its effect is read, while direct calls to the field's
 * handlers are checked at once. The helpers below read the scene and change nothing.
 */
#include "allocations.h"
#include "config/framework/game_config_manager.h"
#include "game_content.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "presentation/effects/combo_effects.h"
#include "presentation/effects/effect_touch_start.h"
#include "presentation/effects/gameplay_tap_effect_controller.h"
#include "presentation/effects/lane_tap_effect.h"
#include "presentation/effects/perfect_control.h"
#include "presentation/played_stage.h"
#include "session/counter.h"

using Cantrel::NoteDataType;
using Orvane::ComboEffect::NewComboEffect;

namespace {

// Counts direct children only. In a pool such as TapEffects the ones at rest stay in the list
// switched off, so this is the number in use, while children().size() is the number made.
int Shown(const SceneObject& parent) {
  return int(std::ranges::count_if(parent.children(), &SceneObject::IsActive));
}

// Brightness is read as the alpha of the beam, so a dark lane gives 0 whatever the colour of its
// beam.
float Light(const SceneObject& lane) {
  return lane.Find("Beam")->Get<SpriteRenderer>()->colour.a;
}

// What was last said in a lane, or nothing while no word is seen there.
std::string Said(const SceneObject& words, int lane) {
  // A word is found by position: the child at index 2 answers for lane 2, so the order of the
  // children has to match the lanes.
  const SpriteRenderer& picture = *words.children()[size_t(lane)]->Find("Picture")->Get<SpriteRenderer>();
  // The last part of the path is the answer, so "grade/great" gives "great". Without a slash rfind
  // returns npos, adding 1 wraps it to 0 and the whole path is kept. A sprite with alpha 0 counts
  // as no word.
  return picture.sprite && picture.colour.a > 0
             ? picture.sprite->path.substr(picture.sprite->path.rfind('/') + 1)
             : "";
}

}  // namespace

TEST(Effects, APressIsAnsweredInItsFrame) {
  MakeGameContent();
  PlayedStage play;
  // Lane 1 stays empty between the two, so its light must still be dark after the pair is pressed.
  for (const int lane : {0, 2}) play.Add(1, lane, NoteDataType::Dual_Single);
  play.AddTaps(8, 3, 0.5f);
  play.Start();
  play.RunUntil(0.1f);
  const SceneObject& taps = play.Part("TapEffects");
  // The number of effects there before the first touch. If it is the same at the end, the touches
  // were served without making new ones.
  const size_t ready = taps.children().size();
  const std::span<SceneObject* const> lanes = play.Part("LaneLights").children();
  // A pair, pressed together.
  TileBase &left = play.Tile(0), &right = play.Tile(1);
  const int first = left.lane;
  play.Press(1, left);
  play.Press(2, right);
  // One step and no more: tap effects, words and lane light must all be there in this very frame.
  play.app.step();
  EXPECT_EQ(Shown(taps), 2);
  for (const TileBase* tile : {&left, &right})
    EXPECT_EQ(Said(play.Part("NewCombo/Words"), tile->lane), "perfect");
  EXPECT_EQ(left.sprite->colour.a, 0);
  EXPECT_GT(Light(*lanes[size_t(first)]), 0.5f);
  EXPECT_EQ(Light(*lanes[1]), 0);
  for (const SceneObject* tap : taps.children()) {
    if (!tap->IsActive()) continue;
    const SpriteRenderer& light = *tap->Find("Picture")->Get<SpriteRenderer>();
    EXPECT_EQ(light.material->GetFloat("_WhiteIntensity"), 1);
    EXPECT_EQ(light.material->GetFloat("_OverallAlpha"), 1);
    EXPECT_EQ(light.colour.a, 1);
    EXPECT_GT(light.sortingOrder, left.sprite->sortingOrder);
  }

  // Both come back, and one of them serves the next tile, whose light starts as bright.
  FingerUp(1);
  FingerUp(2);
  play.app.run(0.3);
  EXPECT_EQ(Shown(taps), 0);
  EXPECT_EQ(Light(*lanes[size_t(first)]), 0);
  play.Press(1, play.RunUntil(0));
  play.app.step();
  EXPECT_EQ(taps.children().size(), ready);
  EXPECT_EQ(Shown(taps), 1);
  // A light that is taken again must have its material set back; left as its last use ended, it
  // would not start at full white.
  EXPECT_EQ(taps.children()[0]->Find("Picture")->Get<SpriteRenderer>()->material->GetFloat("_WhiteIntensity"),
            1);
}

TEST(Effects, LanesAreLitWhereTheyAreTouched) {
  PlayedStage play;
  play.field->left->SetPosition({-2, 0});
  play.field->right->SetPosition({2, 0});
  // Has to follow the moving of the borders, as the lanes are worked out from them: 4 units over
  // four lanes make each 1 wide.
  play.field->OnLaneSizeCalculated();
  const auto& lights = play.The<LaneTapEffectController>();
  const struct {
    float x;
    int lane;
  } touches[] = {{-2.1f, -1}, {-2, 0}, {-0.1f, 1}, {0, 2}, {1.9f, 3}, {2, -1}};
  // The left border belongs to a lane and the right one does not: -2 gives 0, but 2 gives -1. A
  // touch at -0.1 is 1.9 from the left border and so in lane 1, one at 0 is 2 from it and so in
  // lane 2.
  for (const auto& touch : touches) EXPECT_EQ(lights.CalculateLaneIndex({touch.x, 0}), touch.lane) << touch.x;
  play.app.step();
  const SceneObject& second = *lights.object().children()[1];
  // Lane 1 reaches from -1 to 0, so its middle is -0.5. Its left edge stands 0.03 inside the half
  // width of 0.5.
  EXPECT_FLOAT_EQ(second.Position().x, -0.5f);
  EXPECT_FLOAT_EQ(second.Find("Left")->LocalPosition().x, -0.47f);
}

TEST(Effects, TheWordTellsHowATouchWasRightAboveItsTile) {
  MakeGameContent();
  const struct {
    float above;
    const char* word;
  } touches[] = {{0, "perfect"}, {2, "great"}, {3, "good"}, {3.8f, "early"}, {-3.8f, "late"}};
  PlayedStage play;
  play.Add(1, 2);
  play.AddTaps(3, 5, 1);
  play.Start();
  play.app.step();
  TileBase& tile = play.Tile(0);
  const SceneObject& words = play.Part("NewCombo/Words");
  const SceneObject& word = *words.children()[2];
  const float x = tile.object().Position().x, line = play.field->perfectLine->Position().y;
  for (const auto& touch : touches) {
    // The same tile is moved by hand for each row, with no time passing between them. The sign of
    // the offset matters as well as its size: 3.8 above is early, 3.8 below is late.
    tile.object().SetPosition({x, line - tile.tileSizeY / 2 + touch.above});
    play.field->OnTileHit_PointerDown(tile, {});
    EXPECT_EQ(Said(words, 2), touch.word);
    EXPECT_EQ(word.Position().x, x);
    EXPECT_NEAR(word.Position().y, tile.GetYTop(), 0.5);
  }
  play.field->OnShieldHit_Completed(tile, {});
  EXPECT_EQ(Said(words, 2), "late");
  // Loaded outside the counted call, so that only what Say itself allocates is measured.
  const Ref<Sprite> great = LoadResource<Sprite>("grade/great");
  EXPECT_EQ(CountAllocations([&] { play.The<TileWords>().Say(great); }), 0);
  play.app.run(0.45);
  EXPECT_EQ(Said(words, 2), "");
}

TEST(Effects, AWordLiesBetweenPlayedTilesAndThoseToCome) {
  PlayedStage play;
  play.Add(1, 0, NoteDataType::Multi, 1);
  for (const float time : {3.0f, 3.25f}) play.Add(time, 1);  // one right behind the other
  play.Start();
  const auto order = [&](int lane) {
    return play.Part("NewCombo/Words")
        .children()[size_t(lane)]
        ->Find("Picture")
        ->Get<SpriteRenderer>()
        ->sortingOrder;
  };
  const TileBase& held = play.RunUntil(0);
  play.Press(1, held);
  play.app.step();
  // A held tile may be drawn in several parts, and the word must lie above each renderer found
  // among them, not just above the main sprite.
  held.object().Visit(true, [&](const SceneObject& part) {
    if (const auto* drawn = part.Get<Renderer>()) EXPECT_GT(order(0), drawn->sortingOrder) << part.Path();
    return false;
  });
  play.app.run(1);
  FingerUp(1);
  play.Press(1, play.RunUntil(0));
  play.app.step();
  // The tile at 3.25 follows in the same lane, so a word drawn above it could hide what has to be
  // touched next.
  EXPECT_LT(order(1), play.field->activeTiles.back()->sprite->sortingOrder);
}

TEST(Effects, AFeatureChoosesHowTouchesAreAnswered) {
  MakeGameContent();
  PlayedStage play;
  play.AddTaps(1, 5, 1);
  play.Start();
  play.app.step();
  auto& features = *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  // With in-game text off, both rows end at ClassicCombo although their accuracy text differs.
  // Text alone gives ClassicStreak, and text with accuracy and the "new" ui gives NewCombo.
  const struct {
    bool inGameText, accuracyText;
    const char *ui, *shown;
  } cases[] = {{false, false, "new", "ClassicCombo"},
               {true, false, "new", "ClassicStreak"},
               {true, true, "new", "NewCombo"},
               {false, true, "old", "ClassicCombo"}};
  SceneObject& effects = play.Part("Effects");
  for (const auto& c : cases) {
    Json text = Json::Object(), accuracy = Json::Object(), ui = Json::Object();
    ui.Set("ui", c.ui);
    text.Set("_defaultIsEnabledValue", c.inGameText);
    accuracy.Set("_defaultIsEnabledValue", c.accuracyText);
    accuracy.Set("_defaultConfigValue", ui);
    features.DefaultTextEffect.Read(text);
    features.AccuracyText.Read(accuracy);
    // The settings are taken up when the object is switched on, so each case needs this off and on
    // again.
    effects.SetActive(false);
    effects.SetActive(true);
    // Just one of the three may be active. The string_view makes this a comparison of characters;
    // two plain pointers would be compared by address.
    for (const char* setUp : {"ClassicStreak", "ClassicCombo", "NewCombo"})
      EXPECT_EQ(effects.Find(setUp)->IsActive(), setUp == std::string_view(c.shown)) << c.shown;
    // Each has a word for every touch.
    play.field->OnShieldHit_Completed(play.Tile(0), {});
    EXPECT_NE(Said(*effects.Find(c.shown)->Find("Words"), play.Tile(0).lane), "");
  }
}

TEST(Effects, ThePraiseForASongWaitsForItsLastTile) {
  PlayedStage play;
  play.Add(1, 0);
  play.Start();
  const TileBase& last = play.RunUntil(0);
  const SpriteRenderer& word = *play.Part("SongDone/Comment").Get<SpriteRenderer>();
  // Whatever sprite is there at the start stands for no praise, so null need not be assumed.
  const Ref<Sprite> none = word.sprite;
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, 3));
  play.app.run(0.1);
  EXPECT_EQ(word.sprite, none);
  play.Tap(last);
  EXPECT_TRUE(play.app.runUntil([&] { return word.sprite != none; }, 3));
}

TEST(Effects, NobodyIsPraisedForGivingUp) {
  PlayedStage play;
  play.Add(1, 0);
  play.Start();
  play.RunUntil(0);
  const SpriteRenderer& word = *play.Part("SongDone/Comment").Get<SpriteRenderer>();
  const Ref<Sprite> none = word.sprite;
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, 3));
  // The only tile is left unplayed until the run ends by itself. The second after that, and the
  // one after Stop, give praise that is merely late the time to show up.
  ASSERT_TRUE(play.app.runUntil([&] { return play.field->isEnded; }, 3));
  play.app.run(1);
  play.field->Stop();
  play.app.run(1);
  EXPECT_EQ(word.sprite, none);
}

TEST(Effects, AStreakGrowsInTiers) {
  PlayedStage play;
  const auto& combo = play.The<NewComboEffect>();
  const int streaks[] = {9, 10, 20, 50, 100, 200, 220, 240};
  // From 10 on, each number is the first of its tier: 9 is still tier 0, 10 is tier 1, 200 is tier
  // 5 and 240 is tier 7.
  for (int tier = 0; tier < 8; ++tier) EXPECT_EQ(combo.Tier(streaks[tier]), tier);
  std::vector<int> transitions;
  // Transitions fall on the starts of the tiers and go on every 20 after 200, so 260 is one as
  // well. A streak of 0 is none.
  for (int streak = 0; streak <= 260; ++streak)
    if (combo.IsStreakTransition(streak)) transitions.push_back(streak);
  EXPECT_EQ(transitions, (std::vector{10, 20, 50, 100, 200, 220, 240, 260}));
}

TEST(Effects, AfterAContinueTheNextTilesAreMarked) {
  PlayedStage play;
  play.Add(1, 0);
  for (const int lane : {0, 2}) play.Add(1.5f, lane, NoteDataType::Dual_Single);
  play.Add(3, 1);
  play.Start();
  play.Tap(play.RunUntil(0));
  const TileBase& next = play.RunUntil(0);
  play.field->LoseClickWrong(*play.field->activeTiles.back(), {});
  const SceneObject& hints = play.Part("Hints");
  EXPECT_EQ(Shown(hints), 0);
  play.field->Continue();
  // Both tiles of the pair at 1.5 get a hint and the single one at 3 gets none. Pressing one of
  // the pair is enough to clear both hints.
  ASSERT_EQ(Shown(hints), 2);
  const Vec3 hint = hints.children()[0]->Position();
  EXPECT_FLOAT_EQ(hint.x, next.object().Position().x);
  EXPECT_NEAR(hint.y, next.Bottom() + next.tileSizeY / 2, 0.1);
  play.Press(1, next);
  play.app.step();
  EXPECT_EQ(Shown(hints), 0);
}

TEST(Effects, ASlideThatIsHeldIsMarkedOnTheLine) {
  PlayedStage play;
  Cantrel::NoteData& slide = play.Add(1, 0, NoteDataType::Slide, 2);
  slide.segmentLane = {0, 3, 3};
  slide.segmentMidi = {120, 960, 840};
  // The parts add up to the length of the note, 0.1 + 1 + 0.9 = 2. Half a second into the hold is
  // therefore 0.4 into the second part, on the way from lane 0 to lane 3.
  slide.segmentDurationScaled = {0.1f, 1, 0.9f};
  play.Add(6, 1);
  play.Start();
  TileBase& tile = play.RunUntil(0);
  play.Press(1, tile);
  play.app.run(0.5);
  ASSERT_TRUE(tile.isHit);
  play.field->LoseClickWrong(tile, {});
  play.field->Continue();
  const SceneObject& hints = play.Part("Hints");
  ASSERT_EQ(Shown(hints), 1);
  const Vec3 hint = hints.children()[0]->Position();
  // An untouched tile has its hint at its own middle, but a held slide has it on the line, shifted
  // sideways to where the slide has got to.
  EXPECT_FLOAT_EQ(hint.y, play.field->perfectLine->Position().y);
  EXPECT_GT(hint.x, tile.object().Position().x + 0.5f);
}

TEST(Effects, StatusPicturesTakeTurns) {
  TestApp app;
  auto& control = SceneObject::Make("Line").Add<PerfectControl>();
  std::vector<int> told;
  control.onShowStatus.Add([&](int status) { told.push_back(status); });
  for (int i = 0; i < 4; ++i)
    control.lstPerfect.emplace_back(SceneObject::Make("Status").Add<PerfectEffect>());
  std::vector<int> turns;
  for (int i = 0; i < 5; ++i) {
    // Read before the call, because ShowStatus moves it on: this is the place about to be used.
    // With four effects the fifth turn wraps round to 0.
    turns.push_back(control.count);
    control.ShowStatus(i);
  }
  EXPECT_EQ(turns, (std::vector{0, 1, 2, 3, 0}));
  control.object().SetActive(false);
  control.ShowStatus(1);
  control.object().SetActive(true);
  control.ShowStatus(1);  // switched off for good
  // The five come from the loop. Neither the call made while the object was off nor the one after
  // its return adds a sixth.
  EXPECT_EQ(told.size(), 5u);
}
