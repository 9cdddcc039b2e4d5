/*
 * Moves a lamp between named states and checks what is written to its members. Each driven member
 * has one string per state, found by the member's name, and the state's index picks the string.
 * Without a transition the values are written at once; with one, VisualStateHelper moves them
 * frame by frame, weighing the old state against the new. The tests also drag between states,
 * break values on purpose, change scenes on the way and count allocations.
 */
#include "ui/visual_state/visual_state.h"

#include "allocations.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "engine/ui/graphic.h"

using quillet::vs::IVisualStateListener;
using quillet::vs::VisualStateHelper;

namespace {

// A lamp with a member of every kind.
class StateLamp : public Component, public IVisualStateListener {
 public:
  int count = 0;
  float size = 0;
  bool isLit = false;
  int32_t mask = 0;
  std::string word;
  Colour tint{0, 0, 0, 1};
  // Counts the calls to the listener, to tell a real change from a request that did nothing.
  int told = 0;
  void OnVSChange() override { ++told; }
};

}  // namespace

// The states reach members by these names. "m_Size" finds size as well, but "m_Bits" has nothing
// in common with mask and needs the alias.
DESCRIBE(StateLamp) {
  field("count", &StateLamp::count);
  field("size", &StateLamp::size);
  field("isLit", &StateLamp::isLit);
  field("mask", &StateLamp::mask).Alias("m_Bits");
  field("word", &StateLamp::word);
  field("tint", &StateLamp::tint);
}

namespace {

class VisualStates : public testing::Test {
 protected:
  VisualStates() {
    lamp = object.Add<StateLamp>();
    states = object.Add<VisualState>();
    states->stateNames = {"Off", "Dim", "Bright"};
    states->listeners = {*lamp};
    Drive("count", {"0", "10", "20"});
    // The steps are uneven, 1 and then 2, so a blend shows which two neighbours it was made from.
    Drive("m_Size", {"0", "1", "3"});
    Drive("isLit", {"0", "1", "1"});
    Drive("word", {"off", "dim", "bright"});
    states->OnBeforeChange.Add([this] { news += "before "; });
    states->OnAfterChange.Add([this] { news += "after "; });
  }
  // Adds an entry with one string for each state, in the order of stateNames. Without a target it
  // drives the lamp. Entries may share a member; the later one then has the last word.
  void Drive(const std::string& member, std::vector<std::string> values, Tracked* target = nullptr) {
    quillet::vs::VSValue& value = states->listValue.emplace_back();
    value.target = target ? target : lamp.Get();
    value.property = member;
    value.stateValues = std::move(values);
  }
  // The curve is a straight line, so the share of the time is also the share of the way.
  void TakeTime(float seconds) {
    states->transitionData.time = seconds;
    states->transitionData.curve = Curve::Line(0, 0, 1, 1);
  }

  TestApp app;
  SceneObject& object = SceneObject::Make("Lamp");
  Ref<StateLamp> lamp;
  Ref<VisualState> states;
  std::string news;
};

}  // namespace

TEST_F(VisualStates, AreWrittenAtOnceWithoutATransition) {
  // No member has this name: the entry is marked as ignored, and the others must still be written.
  Drive("nowhere", {"1", "2", "3"});
  states->SetState("Dim");
  EXPECT_EQ(lamp->count, 10);
  EXPECT_EQ(lamp->size, 1);
  EXPECT_TRUE(lamp->isLit);
  EXPECT_EQ(lamp->word, "dim");
  EXPECT_EQ(lamp->told, 1);
  EXPECT_EQ(news, "before after ");
  EXPECT_TRUE(states->listValue.back().isIgnored());

  // Neither an unknown name nor the state that is already set counts as a change, so told stays 1.
  states->SetState("Nobody");
  states->SetState(1);
  EXPECT_EQ(lamp->told, 1);
  // An index beyond the ends is brought back to the nearest state: 5 becomes 2, and -1 becomes 0.
  states->SetState(5);
  EXPECT_EQ(states->stateName(), "Bright");
  states->SetStateWithoutTransition(-1);
  EXPECT_EQ(states->state(), 0);
  EXPECT_EQ(lamp->word, "off");
}

TEST_F(VisualStates, BlendBetweenNeighbours) {
  states->SetState2(1.25f);
  EXPECT_FLOAT_EQ(lamp->size, 0.75f * 1 + 0.25f * 3);
  // Words can't be blended, so the upper neighbour's is taken, though its share is only a quarter.
  EXPECT_EQ(lamp->word, "bright");
  // A blend leaves the current state alone and sends no notice before it.
  EXPECT_EQ(states->state(), 0);
  EXPECT_EQ(news, "after ");
}

TEST_F(VisualStates, ATransitionWeighsBothStatesUntilItsEnd) {
  // The last value is too large for an int32_t; it is read as its 32 bits, which are those of -1.
  Drive("m_Bits", {"1", "2", "4294967295"});
  // Set before TakeTime, so this one is written at once and the transition starts from Dim.
  states->SetState(1);
  TakeTime(1);
  // The share of the way that is written is that of the time before the frame.
  states->transitionData.curve.keys = {{0, 0}, {0.01f, 0.33f}, {0.5f, 0.33f}, {1, 1}};
  states->SetState(2);
  EXPECT_EQ(lamp->count, 10);
  app.step();
  EXPECT_TRUE(lamp->isLit);
  EXPECT_EQ(lamp->count, 10);
  states->SetState(0);  // is ignored on the way
  app.run(0.3);
  EXPECT_EQ(lamp->count, 12);  // whole parts of 6.7 and 6.6
  // Both states are lit, but 0.67 and 0.33 are each cut to 0 before they are added.
  EXPECT_FALSE(lamp->isLit);
  EXPECT_EQ(lamp->word, "off");
  EXPECT_EQ(lamp->mask, 1);
  Time().SetScale(0);
  // Transitions follow the scaled time, so at scale 0 even two seconds don't end this one.
  app.run(2);
  EXPECT_TRUE(states->isTweening());
  Time().SetScale(1);
  app.run(1);
  EXPECT_EQ(lamp->count, 20);
  EXPECT_TRUE(lamp->isLit);
  EXPECT_EQ(lamp->mask, -1);
  EXPECT_EQ(news, "before after before after ");

  states->SetState(2);  // is there already and holds nothing up
  states->SetState(0);
  EXPECT_TRUE(states->isTweening());
  app.run(0.1);
  // Ends the running transition too. Were it to go on, it would bring count to 0 instead of 10.
  states->SetStateWithoutTransition(1);
  app.run(1.5);
  EXPECT_EQ(lamp->count, 10);
  // A transition that has ended or was cut short must leave nothing behind in the helper.
  EXPECT_TRUE(VisualStateHelper::Instance().OnUpdate.IsEmpty());
}

TEST_F(VisualStates, AMemberWithACurveOfItsOwnEndsWhereTheOthersDo) {
  // count now has two entries, and this later one wins: states 1, 2 and 0 give 20, 30 and 10,
  // where the first would give 10, 20 and 0.
  Drive("count", {"10", "20", "30"});
  states->listValue.back().overrideData = {.type = quillet::vs::OverrideType::Override,
                                           .curve = Curve::Line(0, 0, 1, 1)};
  TakeTime(0.2f);
  for (const int state : {1, 2, 0}) {
    states->SetState(state);
    app.run(0.5);
    EXPECT_EQ(lamp->count, 10 + 10 * state);
  }
}

TEST_F(VisualStates, AChangeOfScenesStopsNoTransition) {
  KeepAcrossScenes(object);
  TakeTime(0.5f);
  states->SetState(2);
  // Three frames are far less than half a second, so the scene changes in the middle of the
  // transition.
  app.step(3);
  LoadScene("Empty");
  app.run(1);
  EXPECT_EQ(lamp->count, 20);
  EXPECT_FALSE(states->isTweening());
}

TEST_F(VisualStates, AFingerMovesThroughThem) {
  // Let go within 0.05 of a state, the drag settles there and the answer is false. In between, the
  // sign decides and the answer is true: from 0.5 with 1 it goes back to 0, from 0.2 with -1 on to
  // 1. A drag of 5 stops at the last state.
  const struct {
    float dragged, sign;
    bool answer;
    int end;
  } cases[] = {{0.95f, 1, false, 1},  {0.5f, 1, true, 0},   {0.2f, -1, true, 1},
               {0.05f, -1, false, 0}, {1.95f, 1, false, 2}, {5, 1, false, 2}};
  TakeTime(0.2f);
  for (const auto& c : cases) {
    states->SetStateWithoutTransition(0);
    states->BeginDrag();
    states->OnDrag(c.dragged);
    // The size goes from 0 to 1 and then to 3, so 1.95 gives 1 + 2 * 0.95 = 2.9.
    EXPECT_NEAR(lamp->size,
                c.dragged < 1   ? c.dragged
                : c.dragged < 2 ? 1 + 2 * (c.dragged - 1)
                                : 3,
                1e-5)
        << c.dragged;
    EXPECT_EQ(states->OnEndDrag(c.sign), c.answer) << c.dragged;
    app.run(0.4);
    EXPECT_EQ(states->state(), c.end) << c.dragged;
    EXPECT_EQ(lamp->count, 10 * c.end) << c.dragged;
  }
}

TEST_F(VisualStates, DriveObjectsColoursAndPartsOfValues) {
  SceneObject& mark = SceneObject::Make("Mark", &object);
  Label& label = mark.Add<Label>();
  Drive("m_IsActive", {"0", "1", "1"}, &mark);
  // The second colour has too few digits. It must be reported once and leave the colour as it was,
  // while the image and the other members change.
  Drive("m_Color.rgba", {"FF000080", "FF00", "00FF00FF"}, &label);
  Image& image = SceneObject::Make("Image").Add<Image>();
  Drive("m_Color.rgba", {"FF0000FF", "00FF00FF", "0000FFFF"}, &image);
  Drive("m_FontData.m_FontSize", {"10", "20", "30"}, &label);
  quillet::vs::VSStruct& place = states->listStruct.emplace_back();
  place.target = mark;
  place.property = "m_LocalPosition";
  place.children.resize(1);
  // Only y is driven; the x of 7 set below must outlast each write.
  place.children[0].property = "y";
  place.children[0].stateValues = {"1", "2", "4"};
  mark.SetLocalPosition({7, 0, 0});

  // State 0 is the one at the start, and a plain SetState would find nothing to do; true has it
  // written all the same.
  states->SetState(0, true);
  EXPECT_FALSE(mark.IsActive());
  EXPECT_EQ(label.colour, (Colour{1, 0, 0, 128 / 255.0f}));
  states->SetState(1);  // its colour is broken
  EXPECT_EQ(label.colour, (Colour{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(image.colour, (Colour{0, 1, 0}));
  EXPECT_EQ(app.problems().size(), 1u);
  EXPECT_TRUE(mark.IsActive());
  EXPECT_EQ(label.style.size, 20);
  EXPECT_EQ(mark.LocalPosition(), (Vec3{7, 2, 0}));
  states->SetState2(1.5f);
  EXPECT_EQ(mark.LocalPosition(), (Vec3{7, 3, 0}));
}

TEST_F(VisualStates, FiftyTransitionsAllocateNothingOnTheWay) {
  TakeTime(1);
  for (int i = 0; i < 50; ++i) {
    VisualState& copy = *Instantiate(object).Get<VisualState>();
    copy.SetState(2);
  }
  // The first frames may still allocate; after five of them the transitions of one second are well
  // under way.
  app.step(5);
  VisualStateHelper& helper = VisualStateHelper::Instance();
  // Calls the helper alone, so that the rest of a frame doesn't count.
  EXPECT_EQ(CountAllocations([&] { helper.OnFrame(); }), 0);
}

TEST(VisualStateTools, PutStatesTogether) {
  VisualState states;
  states.listValue.resize(2);
  states.Create2State();
  EXPECT_EQ(states.stateNames, (std::vector<std::string>{"Normal", "Highlight"}));
  states.listValue[1].stateValues = {"1", "2"};
  // A new state begins with a copy of an existing one's value, so "1", "2" grows to "1", "2", "2",
  // "2" in two calls.
  states.AddState(1);
  states.AddState(2);
  EXPECT_EQ(states.stateNames.back(), "Highlight 2");
  EXPECT_EQ(states.listValue[1].stateValues, (std::vector<std::string>{"1", "2", "2", "2"}));
  states.CheckAndRemoveField();
  EXPECT_EQ(states.listValue.size(), 1u);
}
