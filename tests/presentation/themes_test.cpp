// Themes that follow the stars and the moods of a song in ways of their own.

#include <numbers>

#include "catalogue/bundle_server.h"
#include "engine/net/http_peer.h"
#include "engine/sound/sound_data.h"
#include "game_content.h"
#include "gameplay/played_field.h"
#include "presentation/themes/cross_fade_themes.h"
#include "presentation/themes/decor_themes.h"
#include "presentation/themes/music_power.h"

namespace {

// A running game with the fair theme under the camera, handed over once its opening fade has
// ended, so that a test starts with one picture and no fade under way.
struct FairTheme {
  FairTheme() {
    MakeGameContent();
    theme = Instantiate(*LoadResource<Template>("themes/CHINA_01"), &play.field->cam->object())
                .Get<ThemeController>();
    play.app.run(CrossFadeTheme::FADE_DURATION + 1);
  }
  // The step after the message gives the theme a frame to act on it before a test looks.
  void Tell(MessageBusType type, int number) {
    MessageBus::Announce(Message(type, number));
    play.app.step();
  }
  const SpriteRenderer& Picture(const char* name) const {
    return *theme->object().Find("Background")->Find(name)->Get<SpriteRenderer>();
  }
  // The picture, and the one that goes.
  std::string Pictures() const {
    // The old picture is named only while its renderer is on, so "fair4 over fair3" means a fade
    // is running and plain "fair4" means it has ended.
    const SpriteRenderer& before = Picture("Before");
    return Picture("bgMain").sprite->name + (before.IsEnabled() ? " over " + before.sprite->name : "");
  }
  // The order of the names comes from this list and not from the order in which the effects were
  // switched on, so expected texts must follow it.
  std::string Effects() const {
    std::string effects;
    for (const char* name : {"Fireflies", "Rising", "More", "Many", "Festival"}) {
      if (theme->object().Find(name)->IsActive()) effects += (effects.empty() ? "" : " ") + std::string(name);
    }
    return effects;
  }
  // Declared before the theme because the constructor puts the theme into this game, and members
  // are destroyed in reverse order.
  PlayedField play;
  Ref<ThemeController> theme;
};

}  // namespace

TEST(CrossFadeThemes, StarsAddEffectsAndAMoodLeavesOne) {
  FairTheme fair;
  EXPECT_EQ(fair.Effects(), "Fireflies");
  // The effects add up over the phases: Fireflies was there from the start, Rising and More have
  // joined it by the end, and Many stays off even after phase 6.
  for (const int phase : {0, 1, 2, 3, 6}) fair.Tell(MessageBusType::ActionPhaseBG, phase);
  EXPECT_EQ(fair.Effects(), "Fireflies Rising More");

  fair.Tell(MessageBusType::MoodChange, 3);
  // The check below counts one second of fading out of the 1.1 that run here, and the tolerance of
  // 0.02 takes up the small rest.
  fair.play.app.run(1.1);
  EXPECT_EQ(fair.Pictures(), "fair3 over fair0");
  EXPECT_NEAR(fair.Picture("Before").colour.a, 1 - 1 / CrossFadeTheme::FADE_DURATION, 0.02f);
  fair.Tell(MessageBusType::MoodChange, 4);  // the fade before it ends nothing
  // By now the first fade would be 3.6 seconds old and past its end, while the second is only 2.5
  // old. If the first could still finish, it would switch off the picture that the second one is
  // fading.
  fair.play.app.run(2.5);
  EXPECT_EQ(fair.Pictures(), "fair4 over fair3");
  EXPECT_EQ(fair.Effects(), "Fireflies Rising More");
  // Only when this fade is over do the effects of the stars give way to the one of the mood. Until
  // then they have to stay as they were.
  fair.play.app.run(1);
  EXPECT_EQ(fair.Pictures(), "fair4");
  EXPECT_EQ(fair.Effects(), "Festival");
}

TEST(CrossFadeThemes, ATrialEndsOnce) {
  FairTheme fair;
  int ended = 0;
  // In the first round the count is 0 right after the call and 1 after the wait. In the second it
  // is 1 at both points, so the callback of a repeated trial isn't run.
  for (int i = 0; i < 2; ++i) {
    fair.theme->ShowBlurBG([&] { ++ended; });
    EXPECT_EQ(ended, i);
    fair.play.app.run(1.1);
    EXPECT_EQ(ended, 1);
  }
  // The trial picture stays fully opaque after its end, also when the trial is asked for twice.
  EXPECT_EQ(fair.Picture("Trial").colour.a, 1);
}

TEST(DecorThemes, StarsBringThePartsOfTheCoast) {
  MakeGameContent();
  PlayedField play;
  const SceneObject& coast =
      Instantiate(*LoadResource<Template>("themes/BLUESKY"), &play.field->cam->object());
  play.app.step(2);
  // Announces a phase and writes a dash for each part that is off, so one text shows both what
  // came and what didn't. The phases go to the same theme one after another.
  const auto parts = [&](int phase) {
    MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
    play.app.step();
    std::string active;
    for (const char* name : {"Gulls", "Waves", "Foam"}) active += coast.Find(name)->IsActive() ? name : "-";
    return active;
  };
  EXPECT_EQ(parts(0), "---");
  EXPECT_EQ(parts(1), "Gulls--");
  // Phase 2 changes nothing here. Waves and Foam come together with phase 3.
  EXPECT_EQ(parts(2), "Gulls--");
  EXPECT_EQ(parts(3), "GullsWavesFoam");
}

namespace {

// What is switched on below a theme after each phase.
std::string PartsAfter(const char* name, int phase, std::initializer_list<const char*> parts) {
  // Each call plays a new game, so a phase is announced to a theme that has seen none before it,
  // unlike in the test of the coast.
  PlayedField play;
  const SceneObject& theme =
      Instantiate(*LoadResource<Template>(std::string("themes/") + name), &play.field->cam->object());
  play.app.step(2);
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
  // Eight seconds leave room for what a theme does gradually: the old background of the polar bear
  // has to be off again by the time the parts are read.
  play.app.run(8);
  std::string active;
  for (const char* part : parts) active += theme.Find(part)->IsActive() ? part : "-";
  return active;
}

}  // namespace

TEST(DecorThemes, AnswerTheStars) {
  MakeGameContent();
  EXPECT_EQ(PartsAfter("ROCKCONCERT", 1, {"Fire", "NotesLeft"}), "Fire-");
  // Phase 3 exchanges the parts and doesn't add to them: Fire has to be off when NotesLeft is on.
  EXPECT_EQ(PartsAfter("ROCKCONCERT", 3, {"Fire", "NotesLeft"}), "-NotesLeft");
  EXPECT_EQ(PartsAfter("POLARBEAR", 2, {"Background/Star1", "Background/Star2", "Background/Before"}),
            "-Background/Star2-");
}

TEST(DecorThemes, FireworksGoOffInTheSky) {
  MakeGameContent();
  PlayedField play;
  const SceneObject& theme =
      Instantiate(*LoadResource<Template>("themes/INDEPENDENCEDAY"), &play.field->cam->object());
  play.app.step(2);
  // A rocket counts only while its animator plays and it is above zero, so one that waits on the
  // ground or has finished isn't taken for a flying one.
  const auto rockets = [&] {
    int count = 0;
    for (const char* name : {"Gold", "Rose", "Azure"}) {
      const SceneObject& rocket = *theme.Find(name)->Find("Rocket");
      count += rocket.Get<Animator>()->IsPlaying() && rocket.LocalPosition().y > 0;
    }
    return count;
  };
  // Five quiet seconds first, to show that the rockets wait for a phase and don't start on their
  // own.
  play.app.run(5);
  EXPECT_EQ(rockets(), 0);
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, 2));
  // At least two rockets must be up in the same frame at some moment within six seconds. Single
  // ones that take turns wouldn't do.
  EXPECT_TRUE(play.app.runUntil([&] { return rockets() > 1; }, 6));
}

TEST(Spectrum, GrowsWithTouchesAndLeavesOutQuickReleases) {
  MakeGameContent();
  TestApp app;
  SceneObject& column = Instantiate(*LoadResource<Template>("templates/SpectrumColumn"));
  auto& content = *column.Get<SpectrumContent>();
  const auto bars = [&] {
    int shown = 0;
    for (const char* name : {"T1", "T2", "T3", "T4"})
      shown += column.Find(name)->Get<SpriteRenderer>()->IsEnabled();
    return shown;
  };
  // The sine of 80 degrees, about 0.985, so the value is close to its top in both calls and only
  // the second argument makes the difference: 3 lights two bars, 5 lights all four.
  const float high = std::sin(80 * std::numbers::pi_v<float> / 180);
  content.Show(high, 3, SpectrumContent::Split, 0);
  EXPECT_EQ(bars(), 2);
  content.Show(high, 5, SpectrumContent::Split, 0);
  EXPECT_EQ(bars(), 4);

  auto& spectrum = SceneObject::Make("Spectrum").Add<SpectrumController>();
  spectrum.NoteTouch(true, false);
  app.run(0.4);
  // A release 0.4 seconds after the touch leaves the hit standing. The one below comes 1.5 seconds
  // after the touch and clears it.
  spectrum.NoteTouch(false, false);
  EXPECT_TRUE(spectrum.IsHit());
  app.run(1.1);
  spectrum.NoteTouch(false, false);
  EXPECT_FALSE(spectrum.IsHit());
}

TEST(MusicPower, HearsOneHighBand) {
  std::vector<float> samples;
  // 4410 samples at 44100 a second make a tenth of a second. The sine runs through 0, 1, 0, -1
  // every four samples, which is a tone of 11025 Hz with an amplitude of 0.001.
  for (int i = 0; i < 4410; ++i)
    samples.push_back(0.001f * std::sin(float(i) * std::numbers::pi_v<float> / 2));
  const SoundData tone(1, 44100, samples);
  // The band gives back the amplitude of the tone: 0.001 * 10 * 700 = 7.
  EXPECT_NEAR(MusicPower::HighBand(tone, 0.01) * 10 * 700, 7, 0.01);
  // Second 5 lies far behind the end of this short sound, and the answer there is exactly zero.
  EXPECT_EQ(MusicPower::HighBand(tone, 5), 0);
}

// They lie over the lanes, where tiles come.
TEST(MusicPower, LetsTheNorthernLightsGlide) {
  MakeGameContent();
  TestApp app;
  SceneObject& theme = Instantiate(*LoadResource<Template>("themes/POLARBEAR"));
  SceneObject& lights = *theme.Find("Lights");
  std::string error;
  const auto sound = DecodeSoundFile(ContentFolder() + "/songs/winter.ogg", error);
  ASSERT_TRUE(sound) << error;
  app.run(5);
  const std::vector<Particle>& all = lights.Get<ParticleSystem>()->particles();
  ASSERT_FALSE(all.empty());
  float before = all[0].colour.a, brightest = 0, darkest = 1, step = 0;
  // Forty seconds of the song at 60 frames each. The power is set only on every fifth frame, so
  // the lights have to move smoothly through the four frames between.
  for (int frame = 0; frame < 40 * 60; ++frame) {
    if (frame % 5 == 0)
      lights.Get<AudioReact>()->UpdatePower(MusicPower::HighBand(*sound, frame / 60.0) * 7000);
    app.step();
    const float now = all[0].colour.a;
    // The largest change between two neighbouring frames is kept, since a single jump is what
    // would flicker over the tiles, however calm the average is.
    step = std::max(step, std::abs(now - before));
    brightest = std::max(brightest, now), darkest = std::min(darkest, now);
    before = now;
  }
  // Three limits together: no jump from frame to frame, never bright enough to hide tiles, and
  // still a visible difference between loud and quiet.
  EXPECT_LT(step, 0.01f);
  EXPECT_LT(brightest, 0.3f);
  EXPECT_GT(brightest - darkest, 0.03f);  // and it does hear the song
}

TEST(Capybara, NodsForAsLongAsATileIsHeld) {
  MakeGameContent();
  PlayedField play;
  play.Add(1, 2, Cantrel::NoteDataType::Multi, 3);
  play.Add(20);
  const SceneObject& theme =
      Instantiate(*LoadResource<Template>("themes/CAPYBARA"), &play.field->cam->object());
  play.Start();
  const auto state = [&] { return theme.Find("Lane2")->Get<Animator>()->State(); };
  EXPECT_EQ(state(), "Rest");
  play.Press(1, play.RunUntil(0));
  // A second into the hold the animal must still be in its state for holding, and it may go back
  // to rest only after the finger is up.
  play.app.run(1);
  EXPECT_EQ(state(), "Hold");
  FingerUp(1);
  play.app.step(2);
  EXPECT_EQ(state(), "Rest");
}

namespace {

// A theme that only its template makes: four objects, and a picture that may follow the mood.
struct WrittenTheme {
  // Puts the given component into a template, publishes it on a local bundle server and loads it
  // from there, so the attributes take the same way as those of a downloaded theme.
  explicit WrittenTheme(const std::string& component) {
    MakeGameContent();
    server.Use();
    server.Publish("themes/written", R"(<Object name="written" use="ThemeField">)" + component + R"(
        <Object name="A" active="false"><Animator/></Object><Object name="B" active="false"/>
        <Object name="C" active="false"/><Object name="D" active="false"/>
        <Object name="P" active="false"><SpriteRenderer sprite="room/fair0"/></Object>
        <Object name="Q" active="false"><SpriteRenderer sprite="room/fair1"/></Object>
        <Object name="R" active="false"><SpriteRenderer sprite="room/fair2"/></Object>
        <Object name="S"><SpriteRenderer sprite="room/fair0"/></Object></Object>)");
    Ref<Template> loaded;
    Resources2::Load_AssetBundle<Template>("themes/written").Set_OnComplete([&](Ref<Template> it) {
      loaded = it;
    });
    play.app.runUntil([&] { return bool(loaded); });
    theme = Instantiate(*loaded, &play.field->cam->object());
    play.app.step(2);
  }
  // S is left out because it is on from the start. The others begin switched off, so whatever is
  // listed was switched on by the component.
  std::string Active() const {
    std::string active;
    for (const char* name : {"A", "B", "C", "D", "P", "Q", "R"})
      active += theme->Find(name)->IsActive() ? name : "";
    return active;
  }
  // The server stands before the game so that it is destroyed after it.
  BundleServer server;
  PlayedField play;
  Ref<SceneObject> theme;
};

}  // namespace

TEST(WrittenThemes, ShowWhatTheyAreMadeFor) {
  // Five pictures, so that mood 4 still has one to show.
  const std::string five =
      R"( bgSprite="Background/bgMain" moodChangeBgs="room/fair0, room/fair1, room/fair2, room/fair3, room/fair4")";
  // ShapeOfYouTheme counts its effects from zero: phase 2 gives R, the third of P, Q, R, and P
  // where the list holds nothing else. Phase 4 shows none of the three.
  const struct {
    std::string component;
    int phase, mood;
    const char* active;
  } cases[] = {
      {R"(<ThemeValley effectLacay="A" effectChim="B"/>)", 1, 0, "A"},
      {R"(<ThemeValley effectLacay="A" effectChim="B"/>)", 3, 0, "B"},
      {R"(<ThemeSummer chim="C"/>)", 2, 0, "C"},
      {R"(<ThemeWorldCup cloud1="B" cloud2="C" smoke1="D" smoke2="P" goal="A" goalRend="S"/>)", 1, 0, "BC"},
      {R"(<ThemeWorldCup cloud1="B" cloud2="C" smoke1="D" smoke2="P" goal="A" goalRend="S"/>)", 2, 0, "DP"},
      {R"(<ShapeOfYouTheme effectsPhase="P, Q, R" blurEffect="S" bgTrial="S"/>)", 2, 0, "R"},
      {R"(<ShapeOfYouTheme effectsPhase="P" blurEffect="S" bgTrial="S"/>)", 2, 0, "P"},
      {R"(<ShapeOfYouTheme effectsPhase="P, Q, R" blurEffect="S" bgTrial="S"/>)", 4, 0, ""},
      {R"(<GlimburrowTheme)" + five + "/>", 2, 4, ""},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.component + " " + std::to_string(each.phase));
    // A new theme for each case, so nothing that an earlier component switched on can be counted.
    WrittenTheme written(each.component);
    MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, each.phase));
    MessageBus::Announce(Message(MessageBusType::MoodChange, each.mood));
    written.play.app.run(4);
    EXPECT_EQ(written.Active(), each.active);
  }
}
