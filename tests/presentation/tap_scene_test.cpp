// The place to try tap effects, and the marks of the older note engine.

#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "gameplay/extras/older_engine_marks.h"
#include "presentation/tap_scene/fake_notes.h"
#include "session/global_service.h"

// Each case clicks a fresh copy of the scene's note, placed straight above the button, and the
// second half taps the button itself to build a streak.
TEST(TapScene, JudgesNotesByTheirDistanceAndCelebratesStreaks) {
  MakeGameContent();
  TestApp app;
  const auto load = LoadScene("TapScene");
  ASSERT_TRUE(app.runUntil([&] { return load->IsDone(); }));
  auto& button = *FindOfType<ButtonClickParticle>();
  SceneObject& original = *FindOfType<FakeNoteSpawner>()->object().Find("Note");
  // Both limits are exclusive: with 5 and 12 set below, 4.9 is Perfect, exactly 5 is already Good,
  // 11.9 is still Good and exactly 12 is a Miss.
  const struct {
    float distance;
    const char* burst;
  } cases[] = {{4.9f, "Perfect"}, {5, "Good"}, {11.9f, "Good"}, {12, "Miss"}};
  for (const auto& each : cases) {
    SceneObject& note = Instantiate(original, button.object().Position() + Vec3(0, each.distance));
    auto& fake = *note.Get<FakeNote>();
    fake.DistPerfect = 5;
    fake.DistGood = 12;
    note.SetActive(true);
    app.step();
    // The burst has to be found before the click, because the click takes it out of the note and
    // the note is gone one frame later.
    const Ref<SceneObject> burst = note.Find(each.burst);
    fake.OnNoteClick();
    EXPECT_TRUE(burst->IsActive() && !burst->parent()) << each.distance;
    app.step();
    EXPECT_FALSE(FindOfType<FakeNote>());
  }

  const auto playing = [&](const char* band) {
    return button.object().Find(band)->Get<ParticleSystem>()->IsPlaying();
  };
  const Vec2 key = Camera::Main()->ToScreen(button.object().Position()).XY();
  // The streak text stays empty for the first hit and starts with "x2". Band1 plays from hit 5 to
  // 14, Ten at hit 10 alone, and Band2 takes over at 15.
  for (int hit = 1; hit <= 15; ++hit) {
    app.tap(key);
    EXPECT_EQ(button.object().Find("Streak")->Get<TextRenderer>()->text,
              hit < 2 ? "" : "x" + std::to_string(hit));
    EXPECT_EQ(playing("Band1"), hit >= 5 && hit < 15) << hit;
    EXPECT_EQ(playing("Ten"), hit == 10);
    EXPECT_EQ(playing("Band2"), hit == 15);
    // Half a second between taps gives Ten time to stop before hit 11 is checked.
    app.run(0.5);
  }
  // A tap 500 away from the button on the screen counts as a wrong one and ends the streak.
  app.tap(key + Vec2(0, 500));
  EXPECT_EQ(button.streak(), 0);
}

TEST(WrongTouch, IsAsHighAsWhatWasTouched) {
  MakeGameContent();
  TestApp app;
  const SceneObject& root = Instantiate(*LoadResource<Template>("templates/extras/NoteDie"));
  auto& mark = *root.Get<NoteDie>();
  GlobalService::Instance()->actionPhaseThemes = "POPULAR";
  mark.Setup(480);
  EXPECT_TRUE(root.Find("Plain")->IsActive());
  EXPECT_FLOAT_EQ(root.Find("Plain/Cell")->LocalScale().y, 99);
  // The same mark is set up a second time, now for themes, and the same 480 has to give its middle
  // the same scale as the plain cell.
  mark.setUpForThemes(480);
  EXPECT_FLOAT_EQ(root.Find("Themed/Middle")->LocalScale().y, 99);
  EXPECT_FLOAT_EQ(root.Find("Themed/Upper")->LocalPosition().y, 386.02f);
}
