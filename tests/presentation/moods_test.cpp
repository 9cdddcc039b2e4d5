// What a song's moods show in its room.

#include "presentation/moods/mood_change_controller.h"

#include "engine/draw/sprite_renderer.h"
#include "game_content.h"
#include "gameplay/played_field.h"
#include "presentation/moods/at_field_side.h"
#include "shop/themes/theme_shop.h"

namespace {

// Any message with this colour stands for a fever in these tests, and a default Colour for its
// end.
const Colour kMoodFever{1, 0.78f, 0.34f};

// Hangs the mood template under the camera of a played field. Since members are destroyed in
// reverse order, the template instance is let go before the field.
struct MoodRoom {
  MoodRoom() {
    MakeGameContent();
    shown = Instantiate(*LoadResource<Template>("themes/moodDefault"), &play.field->cam->object());
    play.app.step();
  }
  template <class T>
  void Tell(MessageBusType type, T data) {
    // The step after the message lets the room answer, so callers can read Air and Band straight
    // away.
    MessageBus::Announce(Message(type, data));
    play.app.step();
  }
  void Mood(int mood) { Tell(MessageBusType::MoodChange, mood); }
  void Fever(bool isOn) { Tell(MessageBusType::FeverModeColor, isOn ? kMoodFever : Colour()); }
  // The effects that are seen; "~" while the band of a change climbs.
  std::string Air() const {
    // Names are joined without a break, so two effects left on together would show up as
    // "AwakeMoving" and fail the comparison.
    std::string air;
    for (const char* name : {"Awake", "Moving", "Bright", "Chorus"}) {
      if (shown->Find(name)->IsActive()) air += name;
    }
    return air + (shown->Find("Change")->Get<Animator>()->State() == "Climb" ? "~" : "");
  }
  std::string Band() const {
    for (const char* name : {"Aqua", "Rose", "Gold"}) {
      if (shown->Find(name)->IsActive()) return name;
    }
    return "";
  }
  PlayedField play;
  Ref<SceneObject> shown;
};

}  // namespace

TEST(Moods, BringTheirOwnAir) {
  MoodRoom room;
  const struct {
    int mood;
    const char *air, *band;
  } steps[] = {{0, "", ""},           {1, "Awake", "Aqua"},   {2, "Moving~", "Rose"}, {4, "Chorus~", "Gold"},
               {9, "Chorus", "Aqua"}, {3, "Bright~", "Rose"}, {0, "~", "Rose"},       {0, "", "Rose"}};
  for (const auto& step : steps) {
    SCOPED_TRACE(step.mood);
    // Without this wait a "~" could still belong to the step before.
    room.play.app.run(1);  // the band of the last change is through
    // The first mood comes without a climbing band, later changes with one. The unknown mood 9
    // keeps the Chorus but sets the band to Aqua. Going to 0 clears the effects with a climb, and
    // a second 0 changes nothing.
    room.Mood(step.mood);
    EXPECT_EQ(room.Air(), step.air);
    EXPECT_EQ(room.Band(), step.band);
  }
}

TEST(Moods, GiveWayToAFever) {
  MoodRoom room;
  // Moods told during a fever stay unseen, but the last one counts when it ends: 4 and then 3 give
  // Bright. With none told, mood 2 from before returns. The expected texts have no "~", so this
  // return does not climb.
  const auto after = [&](std::initializer_list<int> inFever) {
    room.Mood(2);
    room.Fever(true);
    for (const int mood : inFever) room.Mood(mood);
    room.play.app.run(1);
    EXPECT_EQ(room.Air(), "");
    room.Fever(false);
    return room.Air();
  };
  EXPECT_EQ(after({}), "Moving");
  EXPECT_EQ(after({4, 3}), "Bright");
  EXPECT_EQ(after({0}), "");
}

TEST(Moods, StayAwayFromAThemeThatWantsNone) {
  MoodRoom room;
  // Set when the room already stands, so the theme has to be looked at when a mood arrives.
  ThemeShop::themeSelected() = "XMAS2024";
  room.Mood(3);
  EXPECT_EQ(room.Air(), "");
}

TEST(Moods, StandAtTheBordersOfEveryScreen) {
  MakeGameContent();
  // The shapes differ in width to height, 0.5625, 0.45 and 0.75, and the object must meet the left
  // border in each.
  for (const Vec2 screen : {Vec2{720, 1280}, Vec2{720, 1600}, Vec2{960, 1280}}) {
    PlayedField play({.screen = screen});
    SceneObject& object = SceneObject::Make("Left");
    object.Add<AtFieldSide>().side = -1;
    play.app.step(2);
    EXPECT_FLOAT_EQ(object.Position().x, play.field->left->Position().x);
  }
}
