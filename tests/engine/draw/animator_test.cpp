/*
 * Plays small animations written as XML and checks the members they move, the methods they call
 * and the states they pass through. The fixture makes an app whose content folder is the test's
 * own; Make writes the states there, loads them and starts the animator, and then each test moves
 * the clock on. Events find the listener's methods by the names in its description.
 */
#include "engine/draw/animator.h"

#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

class ClipListener : public Component {
 public:
  void OnShown() { ++shown; }
  void OnStep(int step) { steps.push_back(step); }
  int shown = 0;
  std::vector<int> steps;
};

// An object "Star" below the animated one, and files that a test writes.
class AnimatorTest : public testing::Test {
 protected:
  // Also clears the folder before a test, in case a stopped run left files behind.
  AnimatorTest() { DeleteFolder(folder); }
  ~AnimatorTest() override { DeleteFolder(folder); }
  Animator& Make(const std::string& states) {
    WriteFile(folder + "/effect.animator", states);
    animator.states = LoadResource<AnimatorStates>("effect");
    // The animator was added before it had any states, so it is started by hand.
    animator.Play();
    return animator;
  }

  // The process number keeps test programs that run at the same time out of each other's files.
  const std::string folder = testing::TempDir() + "animator-" + std::to_string(getpid());
  // Declared after the folder it reads from and before the objects, which need an app to be made
  // in.
  TestApp app{{.contentFolder = folder}};
  SceneObject& object = SceneObject::Make("Effect");
  SceneObject& star = SceneObject::Make("Star", &object);
  SpriteRenderer& picture = star.Add<SpriteRenderer>();
  ClipListener& listener = object.Add<ClipListener>();
  Animator& animator = object.Add<Animator>();
};

}  // namespace

DESCRIBE(ClipListener) {
  method("OnShown", &ClipListener::OnShown);
  method("OnStep", &ClipListener::OnStep);
}

namespace {

TEST_F(AnimatorTest, AnEventComesOnceThoughClipAndPicturesAreMissing) {
  Make(R"(<Animator><State name="Show" length="0.5" clip="nowhere">
            <Track of="Star:SpriteRenderer" member="sprite" keys="0: lost/a; 0.2: lost/b"/>
            <Track of="Moon" member="scale" keys="0: 0; 0.5: 1"/>
            <Event at="0.5" call="OnShown"/></State></Animator>)");
  // The clip cannot be found, so the length is the one written in the state.
  EXPECT_FLOAT_EQ(animator.Length(), 0.5f);
  app.run(0.45);
  EXPECT_EQ(listener.shown, 0);
  app.run(2);
  // The state does not loop, so its event comes once however long the app runs on.
  EXPECT_EQ(listener.shown, 1);

  object.SetActive(false);
  object.SetActive(true);  // anew
  // One gap longer than the whole state skips past the event at 0.5, which must still come, and
  // only once.
  app.hitch(3);
  app.step(3);
  EXPECT_EQ(listener.shown, 2);
}

TEST_F(AnimatorTest, MovesMembersAndCallsOnTheWay) {
  Make(R"(<Animator><State name="Spin" loops="true">
            <Track of="Star" member="position.x" keys="0: 0; 1: 10 Linear"/>
            <Track of="Star:SpriteRenderer" member="colour.a" keys="0: 1; 0.5: 0 Linear"/>
            <Event at="0" call="OnStep" with="1"/><Event at="0.75" call="OnStep" with="2"/></State></Animator>)");
  app.run(0.25);
  // A quarter of the way from 0 to 10. The opacity falls to 0 within half a second, so it is half
  // way.
  EXPECT_NEAR(star.LocalPosition().x, 2.5f, 0.01f);
  EXPECT_NEAR(picture.colour.a, 0.5f, 0.01f);
  app.run(1);
  // The calls come at 0 and 0.75 seconds, and at 1 second the loop begins anew with the first.
  EXPECT_EQ(listener.steps, (std::vector{1, 2, 1}));
  // The share keeps counting over the loops: one whole pass and a quarter. The state gives no
  // length, so the last key at 1 second sets it.
  EXPECT_NEAR(animator.Share(), 1.25f, 0.01f);
}

TEST_F(AnimatorTest, TriggersAndBoolsLeadFromStateToState) {
  Make(R"(<Animator begin="Idle"><State name="Idle"/><State name="Shown" length="0.2" next="Idle"/>
            <State name="Moving" length="1" loops="true"/>
            <Way when="Show" to="Shown"/><Way when="isAnim" is="true" from="Idle" to="Moving"/>
            <Way when="isAnim" is="false" from="Moving" to="Idle"/></Animator>)");
  animator.SetTrigger("Show");
  app.step();
  EXPECT_EQ(animator.State(), "Shown");
  // Longer than the 0.2 seconds of "Shown", after which its next state follows without a trigger.
  app.run(0.3);
  EXPECT_EQ(animator.State(), "Idle");
  animator.SetBool("isAnim", true);
  app.run(0.1);
  EXPECT_EQ(animator.State(), "Moving");
  animator.SetBool("isAnim", false);
  app.step(2);
  EXPECT_EQ(animator.State(), "Idle");

  // Held at a place, as a screen does that waits for its data.
  animator.Play("Base Layer.Shown", 0.25f);
  // At speed 0 the share stays where Play put it, and the state does not go on to its next one
  // though a second passes.
  animator.speed = 0;
  app.run(1);
  EXPECT_FLOAT_EQ(animator.Share(), 0.25f);
}

TEST_F(AnimatorTest, AClipIsSampledByHand) {
  WriteFile(folder + "/grow.clip",
            R"(<Clip><Track of="Star" member="scale" keys="0: 0 0; 1: 2 4 Linear"/></Clip>)");
  const Ref<Clip> clip = LoadResource<Clip>("grow");
  // Sets the members at once, without an animator or a frame: half way to (2, 4) is (1, 2).
  clip->Sample(object, 0.5f);
  EXPECT_EQ(star.LocalScale(), (Vec2{1, 2}));
  EXPECT_FLOAT_EQ(clip->length, 1);
}

}  // namespace
