/*
 * Checks the eases as plain functions, then tweens that move, turn and scale objects over
 * simulated time. The tests start a tween, let the app run for some seconds and compare the object
 * with a place worked out by hand. A sequence is built from other tweens, and its callbacks note a
 * word and the x position, which shows their order. Tween objects are mere handles: what they
 * started runs on when they are dropped.
 */
#include "engine/time/tween.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/curve.h"
#include "engine/object/object.h"

using namespace engine;
using testing::ElementsAre;

TEST(Tween, EveryEaseStartsAndEndsWhereItShould) {
  // Goes from 0 up to InOutBounce, so an ease added behind that one needs a new bound here.
  for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
    const Ease ease = Ease(i);
    // The ends have to be exact, or a finished tween would rest beside its target. The near values
    // below catch an ease that jumps right next to its ends.
    EXPECT_EQ(Apply(ease, 0), 0) << i;
    EXPECT_EQ(Apply(ease, 1), 1) << i;
    EXPECT_NEAR(Apply(ease, 0.0001f), 0, 0.02) << i;
    EXPECT_NEAR(Apply(ease, 0.9999f), 1, 0.02) << i;
    for (float t = 0; t < 1; t += 0.001f) {
      ASSERT_NEAR(Apply(ease, t), Apply(ease, t + 0.001f), 0.05) << i << " jumps at " << t;
    }
  }
  // Between the ends a value may leave the range from 0 to 1, as InBack and OutElastic do. OutQuad
  // at 0.5 is 1 - 0.5 * 0.5 = 0.75.
  const struct {
    Ease ease;
    float t, value;
  } cases[] = {
      {Ease::OutQuad, 0.5f, 0.75f},        {Ease::InCubic, 0.5f, 0.125f},
      {Ease::InOutQuart, 0.25f, 0.03125f}, {Ease::InBack, 0.5f, -0.0876975f},
      {Ease::OutBounce, 0.5f, 0.765625f},  {Ease::OutElastic, 0.5f, 1.015625f},
  };
  for (const auto& c : cases) EXPECT_NEAR(Apply(c.ease, c.t), c.value, 1e-5) << int(c.ease);
}

TEST(Tween, MovesItsTarget) {
  const Vec3 path[] = {{3, 4, 0}, {6, 0, 0}};
  // Without SetEase a tween runs out-quad, which is three quarters of the way at half time: from 1
  // to 5 that is 1 + 4 * 0.75 = 4, and backwards, from 5 to 1, it is 2. The way back of
  // BackAndForth runs the same curve in reverse, so half a second into it x is 4 again and not 2.
  const struct {
    const char* name;
    std::function<Tween(SceneObject&)> make;
    float seconds;  // after the start; it begins at x = 1, y = 2 and takes a second
    Vec2 place;
  } cases[] = {
      {"half way",
       [](auto& o) {
         return TweenLocalPosition(o, {5, 6, 0}, 1).SetEase(Ease::Linear);
       },
       0.5f,
       {3, 4}},
      {"out-quad", [](auto& o) { return TweenLocalX(o, 5, 1); }, 0.5f, {4, 2}},
      {"end", [](auto& o) { return TweenLocalY(o, 5, 1); }, 2, {1, 5}},
      {"no time", [](auto& o) { return TweenLocalX(o, 5, 0); }, 1 / 60.0f, {5, 2}},
      {"relative", [](auto& o) { return TweenLocalX(o, 5, 1).SetRelative(); }, 1, {6, 2}},
      {"backwards", [](auto& o) { return TweenLocalX(o, 5, 1).SetBackwards(); }, 0.5f, {2, 2}},
      {"backwards, end", [](auto& o) { return TweenLocalX(o, 5, 1).SetBackwards(); }, 1, {1, 2}},
      {"delay", [](auto& o) { return TweenLocalX(o, 5, 1).SetDelay(1); }, 0.9f, {1, 2}},
      {"after the delay", [](auto& o) { return TweenLocalX(o, 5, 1).SetDelay(1); }, 1.5f, {4, 2}},
      {"loop", [](auto& o) { return TweenLocalX(o, 5, 1).SetLoops(-1); }, 7.5f, {4, 2}},
      {"loops end", [](auto& o) { return TweenLocalX(o, 5, 1).SetLoops(3); }, 7.5f, {5, 2}},
      {"there and back",
       [](auto& o) { return TweenLocalX(o, 5, 1).SetLoops(2, Loop::BackAndForth); },
       3,
       {1, 2}},
      {"on the way back",
       [](auto& o) { return TweenLocalX(o, 5, 1).SetLoops(2, Loop::BackAndForth); },
       1.5f,
       {4, 2}},
      {"curve",
       [](auto& o) {
         // The curve ends at 0.5, so the tween comes to rest half way, at 1 + 4 * 0.5 = 3.
         return TweenLocalX(o, 5, 1).SetEase(Curve{{{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0.5f, 0, 0}}});
       },
       2,
       {3, 2}},
      {"jump",
       [](auto& o) {
         // Two jumps of height 3 in one second: at 0.25 s the first is at its top, y = 2 + 3, and
         // x has gone a quarter of its 4.
         return TweenJump(o, {5, 2, 0}, 3, 2, 1).SetEase(Ease::Linear);
       },
       0.25f,
       {2, 5}},
      {"landed",
       [](auto& o) {
         return TweenJump(o, {5, 2, 0}, 3, 2, 1);
       },
       1,
       {5, 2}},
      {"path", [&](auto& o) { return TweenPath(o, path, 1).SetEase(Ease::Linear); }, 1, {6, 0}},
  };
  for (const auto& c : cases) {
    TestApp app;
    SceneObject& object = SceneObject::Make("object");
    object.SetLocalPosition({1, 2, 7});
    c.make(object);
    object.SetActive(false);  // it runs on
    app.run(c.seconds);
    EXPECT_NEAR(object.LocalPosition().x, c.place.x, 1e-4) << c.name;
    EXPECT_NEAR(object.LocalPosition().y, c.place.y, 1e-4) << c.name;
  }
}

TEST(Tween, RunsOnGameTimeUnlessToldOtherwise) {
  TestApp app;
  SceneObject& object = SceneObject::Make("object");
  Time().SetScale(0);
  TweenRotation(object, 90, 1);
  TweenScale(object, 3, 1).SetRealTime();
  app.run(1);
  EXPECT_EQ(object.LocalRotation(), 0);
  EXPECT_EQ(object.LocalScale(), (Vec2{3, 3}));
  // At double speed half a real second is the whole game second that the rotation needs.
  Time().SetScale(2);
  app.run(0.5);
  EXPECT_EQ(object.LocalRotation(), 90);
}

TEST(Tween, ASequenceKeepsItsOrder) {
  TestApp app;
  SceneObject& object = SceneObject::Make("object");
  SceneObject& other = SceneObject::Make("other");
  std::vector<std::string> said;
  const auto say = [&](std::string word) {
    return [&said, word, &object] {
      said.push_back(word + " at " + std::to_string(Round(object.LocalPosition().x)));
    };
  };
  Sequence sequence;
  // The joined tween takes 3 s, so the call waits for it although x arrives after 1 s. The
  // relative -5 counts from where x is when that part begins, so it ends at 5.
  sequence.Append(TweenLocalX(object, 10, 1).OnComplete(say("there")))
      .Join(TweenLocalY(other, 1, 3).OnComplete(say("other")))
      .AppendCall(say("call"))
      .AppendInterval(0.5f)
      .Append(TweenLocalX(object, -5, 0.5f).SetRelative().OnStart(say("back")))
      .OnComplete(say("end"));
  const auto all = ElementsAre("there at 10", "other at 10", "call at 10", "back at 10", "end at 5");

  // At once, in steps, and with a part that has died: what remains comes in the same order.
  Tween copy = sequence;
  app.run(0.5);
  copy.Complete();
  EXPECT_THAT(said, all);
  EXPECT_FALSE(sequence.IsRunning());

  said.clear();
  object.SetLocalPosition({});
  Sequence again;
  again.Append(TweenLocalX(object, 10, 1)).Append(TweenLocalX(other, 1, 1)).AppendCall(say("call"));
  // The dead part still takes up its second: the call comes at 2 s and not at 1.
  DestroyNow(other);
  app.run(1.9);
  EXPECT_THAT(said, ElementsAre());
  app.run(0.2);
  EXPECT_THAT(said, ElementsAre("call at 10"));
}

TEST(Tween, ASequenceLoops) {
  TestApp app;
  SceneObject& object = SceneObject::Make("object");
  int calls = 0;
  const auto make = [&](int loops, Loop loop) {
    Sequence sequence(object);
    sequence.Append(TweenLocalX(object, 10, 1).SetEase(Ease::Linear))
        .AppendCall([&] { ++calls; })
        .Append(TweenLocalX(object, 20, 1).SetEase(Ease::Linear))
        .SetLoops(loops, loop);
    return sequence;
  };
  make(-1, Loop::Restart);
  app.run(6.5);
  EXPECT_NEAR(object.LocalPosition().x, 5, 1e-4);
  // One round takes 2 s and calls at its middle. In 6.5 s the calls come at 1, 3 and 5 s, and the
  // fourth round is half a second old, which puts x at 5.
  EXPECT_EQ(calls, 3);
  // The sequence counts as one tween, whatever it is made of.
  EXPECT_EQ(KillTweens(object), 1);

  calls = 0;
  object.SetLocalPosition({});
  make(2, Loop::BackAndForth);
  app.run(2.5);
  EXPECT_NEAR(object.LocalPosition().x, 15, 1e-4);
  app.run(1);
  EXPECT_NEAR(object.LocalPosition().x, 5, 1e-4);
  app.run(1);
  EXPECT_NEAR(object.LocalPosition().x, 0, 1e-4);
  // The way back passes the call without making it again.
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(IsTweening(object));
}

TEST(Tween, EndsHowItIsTold) {
  TestApp app;
  SceneObject& object = SceneObject::Make("object");
  int completed = 0, steps = 0;
  const auto count = [&] { ++completed; };
  Tween killed = TweenLocalX(object, 10, 1).SetEase(Ease::Linear).OnComplete(count);
  TweenLocalY(object, 10, 1).SetId(7).OnComplete(count);
  app.run(0.5);
  killed.Kill();
  // With true the tweens are finished first: y jumps to 10 and OnComplete counts. The plain Kill
  // above leaves x at 5 and counts nothing.
  EXPECT_EQ(KillTweens(7, true), 1);
  app.run(1);
  EXPECT_NEAR(object.LocalPosition().x, 5, 1e-4);
  EXPECT_EQ(object.LocalPosition().y, 10);
  EXPECT_EQ(completed, 1);

  // One that throws ends alone; one may start and end others, and itself.
  TweenNumber(object, 0, 1, 1, [](float) { throw std::runtime_error("snapped"); }).OnComplete(count);
  TweenNumber(object, 0, 1, 1, [&](float value) {
    if (++steps == 3) {
      // This ends the very tween whose callback is running, then adds 2000 more during the update.
      // Each of them has no duration and steps once, which makes 3 + 2000.
      KillTweens(object);
      for (int i = 0; i < 2000; ++i) TweenNumber(object, value, 1, 0, [&](float) { ++steps; });
    }
  });
  app.step(10);
  EXPECT_EQ(steps, 2003);
  EXPECT_EQ(app.logged("snapped"), 1);

  TweenLocalX(object, 0, 1).OnComplete(count);
  DestroyNow(object);
  app.run(2);
  EXPECT_EQ(completed, 1);
}
