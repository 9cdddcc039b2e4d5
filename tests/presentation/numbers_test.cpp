/*
 * Checks the score and the streak, two numbers drawn as rows of digit pictures. A number is sent
 * to the display, then the sprites in its slots are turned back into text and compared. The cases
 * in each table run in order on one stage, so what an earlier one left behind counts.
 */
#include "game_content.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "presentation/hud/sprite_number.h"
#include "presentation/played_stage.h"

namespace {

// The names of the pictures in a row of digits, without the part before "_".
std::string Read(const std::vector<const SceneObject*>& slots) {
  std::string text;
  for (const SceneObject* slot : slots) {
    const Ref<Sprite>& shown = slot->Get<SpriteRenderer>()->sprite;
    // Takes what follows the last underscore. Each slot adds one character, "-" when it is empty,
    // so the text also shows where in the row a digit stands.
    const std::string name = shown ? shown->path.substr(shown->path.rfind('_') + 1) : "";
    text += name == "blank" || name.empty() ? "-" : name == "sign" ? "x" : name;
  }
  return text;
}

}  // namespace

TEST(Numbers, TheScoreStandsInTheMiddle) {
  MakeGameContent();
  PlayedStage play;
  play.AddTaps(1, 5, 1);
  play.Start();
  const SceneObject& digits = play.Part("Score/Centre/Digits");
  std::vector<const SceneObject*> slots;
  // The badge is a child of the same row, so slots are picked by name.
  for (const SceneObject* child : digits.children())
    if (child->name() == "Digit" && child->IsActive()) slots.push_back(child);
  const struct {
    int score;
    const char* text;
    float centre;
  } cases[] = {
      {0, "0--------", 0}, {123, "123------", -47}, {1234567, "1234567--", -141}, {-5, "1234567--", -141}};
  for (const auto& c : cases) {
    // Each digit after the first moves the centre by -23.5: 123 gives 2 * -23.5 = -47, seven
    // digits give -141. The -5 is ignored and the score before it stays.
    IncreaseScoreInGame::OnScoreChange()(c.score);
    EXPECT_EQ(Read(slots), c.text);
    EXPECT_FLOAT_EQ(digits.parent()->LocalPosition().x, c.centre);
  }
  // While points count twice a badge follows the last digit.
  IncreaseScoreInGame::OnScoreChange()(123);
  MessageBus::Instance()->Initialize();
  const SceneObject& badge = *digits.Find("Fever");
  EXPECT_FLOAT_EQ(badge.LocalPosition().x, 139);
  for (const Colour colour : {Colour{1, 0.5f, 0}, Colour()}) {
    MessageBus::Announce(Message(MessageBusType::FeverModeColor, colour));
    play.app.step(2);
    EXPECT_EQ(badge.IsActive(), colour != Colour());
  }
}

TEST(Numbers, AStreakHasItsSignInFront) {
  MakeGameContent();
  PlayedStage play;
  const SceneObject& number = play.Part("NewCombo/StreakNumber");
  std::vector<const SceneObject*> slots;  // as they are read, from the left
  for (const char* name : {"Slot5", "Slot4", "Slot3", "Slot2", "Slot1"})
    slots.push_back(number.FindBelow(name));
  const struct {
    int streak;
    const char* text;
  } cases[] = {{12, "-x12-"}, {9999, "x9999"}, {10000, "x9999"}, {0, "-----"}};
  for (const auto& c : cases) {
    // Five slots hold the sign and four digits, so 10000 still reads x9999. A 12 leaves a blank on
    // both sides, and 0 clears the row.
    number.Get<PerfectContinuity>()->ShowPerfect(c.streak);
    EXPECT_EQ(Read(slots), c.text) << c.streak;
  }
}
