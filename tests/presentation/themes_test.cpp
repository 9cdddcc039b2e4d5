// Themes that follow the stars and the moods of a song in ways of their own.

#include "game_content.h"
#include "gameplay/played_field.h"
#include "presentation/themes/cross_fade_themes.h"
#include "presentation/themes/decor_themes.h"

namespace {

struct FairTheme {
  FairTheme() {
    MakeGameContent();
    theme = Instantiate(*LoadResource<Template>("themes/CHINA_01"), &play.field->cam->object())
                .Get<ThemeController>();
    play.app.run(CrossFadeTheme::FADE_DURATION + 1);
  }
  void Tell(MessageBusType type, int number) {
    MessageBus::Announce(Message(type, number));
    play.app.step();
  }
  const SpriteRenderer& Picture(const char* name) const {
    return *theme->object().Find("Background")->Find(name)->Get<SpriteRenderer>();
  }
  // The picture, and the one that goes.
  std::string Pictures() const {
    const SpriteRenderer& before = Picture("Before");
    return Picture("bgMain").sprite->name + (before.IsEnabled() ? " over " + before.sprite->name : "");
  }
  std::string Effects() const {
    std::string effects;
    for (const char* name : {"Fireflies", "Rising", "More", "Many", "Festival"}) {
      if (theme->object().Find(name)->IsActive()) effects += (effects.empty() ? "" : " ") + std::string(name);
    }
    return effects;
  }
  PlayedField play;
  Ref<ThemeController> theme;
};

}  // namespace

TEST(CrossFadeThemes, StarsAddEffectsAndAMoodLeavesOne) {
  FairTheme fair;
  EXPECT_EQ(fair.Effects(), "Fireflies");
  for (const int phase : {0, 1, 2, 3, 6}) fair.Tell(MessageBusType::ActionPhaseBG, phase);
  EXPECT_EQ(fair.Effects(), "Fireflies Rising More");

  fair.Tell(MessageBusType::MoodChange, 3);
  fair.play.app.run(1.1);
  EXPECT_EQ(fair.Pictures(), "fair3 over fair0");
  EXPECT_NEAR(fair.Picture("Before").colour.a, 1 - 1 / CrossFadeTheme::FADE_DURATION, 0.02f);
  fair.Tell(MessageBusType::MoodChange, 4);  // the fade before it ends nothing
  fair.play.app.run(2.5);
  EXPECT_EQ(fair.Pictures(), "fair4 over fair3");
  EXPECT_EQ(fair.Effects(), "Fireflies Rising More");
  fair.play.app.run(1);
  EXPECT_EQ(fair.Pictures(), "fair4");
  EXPECT_EQ(fair.Effects(), "Festival");
}

TEST(CrossFadeThemes, ATrialEndsOnce) {
  FairTheme fair;
  int ended = 0;
  for (int i = 0; i < 2; ++i) {
    fair.theme->ShowBlurBG([&] { ++ended; });
    EXPECT_EQ(ended, i);
    fair.play.app.run(1.1);
    EXPECT_EQ(ended, 1);
  }
  EXPECT_EQ(fair.Picture("Trial").colour.a, 1);
}

TEST(DecorThemes, StarsBringThePartsOfTheCoast) {
  MakeGameContent();
  PlayedField play;
  const SceneObject& coast =
      Instantiate(*LoadResource<Template>("themes/BLUESKY"), &play.field->cam->object());
  play.app.step(2);
  const auto parts = [&](int phase) {
    MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
    play.app.step();
    std::string active;
    for (const char* name : {"Gulls", "Waves", "Foam"}) active += coast.Find(name)->IsActive() ? name : "-";
    return active;
  };
  EXPECT_EQ(parts(0), "---");
  EXPECT_EQ(parts(1), "Gulls--");
  EXPECT_EQ(parts(2), "Gulls--");
  EXPECT_EQ(parts(3), "GullsWavesFoam");
}
