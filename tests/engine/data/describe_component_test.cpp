/*
 * Describes two components and uses the descriptions to call methods by name and to copy one
 * component into another. LoudBell declares nothing of its own, so what the tests find on it comes
 * through its base. The strokes add up what each call passed, which shows both who was called and
 * with what.
 */
#include "engine/data/describe.h"
#include "game.h"

namespace {

struct Bell : Component {
  Event<float> onRung;
  Ref<SceneObject> tower;
  std::vector<Ref<Bell>> others;
  int strokes = 0;
  void Strike(int times) { strokes += times; }
  void StrikeOnce() { ++strokes; }
};
struct LoudBell : Bell {};

}  // namespace

DESCRIBE(Bell) {
  field("tower", &Bell::tower);
  field("others", &Bell::others);
  field("strokes", &Bell::strokes);
  method("Strike", &Bell::Strike);
  method("StrikeOnce", &Bell::StrikeOnce);
  event("rung", &Bell::onRung);
}
DESCRIBE(LoudBell) {
  base<Bell>();
}

TEST(Describe, CallsMethodsWithWhatFits) {
  LoudBell bell;
  // The strokes add up to 6: 2.9 is cut to 2, the text "3" is read as 3, and StrikeOnce ignores
  // its argument and adds 1.
  const Any two(2.9f), text(std::string("3")), nonsense(std::string("x"));
  EXPECT_TRUE(CallMethod(bell, "Strike", &two));
  EXPECT_TRUE(CallMethod(bell, "Strike", &text));
  EXPECT_TRUE(CallMethod(bell, "StrikeOnce", &text));
  // A text that is no number, a missing argument and an unknown name are refused without a call,
  // so the sum stays.
  EXPECT_FALSE(CallMethod(bell, "Strike", &nonsense));
  EXPECT_FALSE(CallMethod(bell, "Strike"));
  EXPECT_FALSE(CallMethod(bell, "Ring"));
  EXPECT_EQ(bell.strokes, 6);
}

TEST(Describe, ACopyLeadsToCopies) {
  const auto original = SceneObject::MakeAsleep("tower"), copied = SceneObject::MakeAsleep("tower");
  LoudBell from, to, outside;
  from.tower = *original;
  from.others = {from, outside};
  from.strokes = 4;
  from.SetEnabled(false);
  const TypeInfo& type = *from.Type();
  const EventField& rung = *type.FindEvent("rung");
  // Without a value of its own this binding passes on what the event is raised with; the next one
  // passes its fixed 10.
  rung.bind(&from.onRung, {from, type.FindMethod("Strike"), nullptr});
  rung.bind(&from.onRung, {outside, type.FindMethod("Strike"), std::make_shared<int>(10)});

  // The pairs lead from each original to its copy. References to anything not listed, such as the
  // outside bell, stay as they are.
  CopyMembers(from, to, {{original.get(), copied.get()}, {&from, &to}});
  EXPECT_EQ(to.tower, copied.get());
  EXPECT_EQ(to.others[0], &to);
  EXPECT_EQ(to.others[1], &outside);
  EXPECT_FALSE(to.IsEnabled());
  to.onRung.Raise(3);
  EXPECT_EQ(from.strokes, 4);
  // The copied 4 and the raised 3. The binding that led to the original now leads to the copy, so
  // the original stays at 4.
  EXPECT_EQ(to.strokes, 7);
  EXPECT_EQ(outside.strokes, 10);
}
