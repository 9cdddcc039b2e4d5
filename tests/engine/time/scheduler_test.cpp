/*
 * Checks work that is put off: posted from a thread, done in the background or called after some
 * time. The lambdas write into lists and strings, and most tests step a simulated app, so they
 * know in which frame each one ran. What comes back to the main thread runs inside a step, and one
 * that throws doesn't hold up the rest. One test uses a real App instead.
 */
#include "engine/time/scheduler.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/app/test_app.h"
#include "engine/object/object.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Notes the moments at which something runs, in hundredths of a second.
struct Moments : std::vector<int> {
  // The function keeps a pointer to this list, so the list must stay in place until the last call
  // has run.
  std::function<void()> Note() {
    return [this] { push_back(int(Round(Time().RealTime() * 100))); };
  }
};

}  // namespace

TEST(Scheduler, WhatAThreadPostsRunsInTheNextFrame) {
  TestApp app;
  std::vector<int> done;
  std::thread([&] {
    PostToMain([&] { done.push_back(1); });
    PostToMain([] { throw std::runtime_error("lost letter"); });
    PostToMain([&] {
      done.push_back(3);
      // Posted while a frame is handling its letters, so it waits for the next frame.
      PostToMain([&] { done.push_back(4); });
    });
  }).join();
  app.step();
  EXPECT_THAT(done, ElementsAre(1, 3));
  EXPECT_EQ(app.logged("lost letter"), 1);
  app.step();
  EXPECT_THAT(done, ElementsAre(1, 3, 4));
}

TEST(Scheduler, BackgroundWorkComesHomeInItsOrder) {
  TestApp app;
  std::vector<int> done;
  const std::thread::id here = std::this_thread::get_id();
  SceneObject& gone = SceneObject::Make("gone");
  for (int i = 0; i < 5; ++i) RunInBackground([] {}, [&, i] { done.push_back(i); });
  // Work that throws gets no follow-up, so 100 never arrives. Nor does 101, whose owner is
  // destroyed before the step.
  RunInBackground([] { throw std::runtime_error("torn page"); }, [&] { done.push_back(100); });
  RunInBackground([] {}, [&] { done.push_back(101); }, &gone);
  RunInBackground([] {}, [&] { done.push_back(std::this_thread::get_id() == here ? 102 : 103); });
  DestroyNow(gone);
  EXPECT_THAT(done, ElementsAre());
  app.step();
  EXPECT_THAT(done, ElementsAre(0, 1, 2, 3, 4, 102));
  EXPECT_EQ(app.logged("torn page"), 1);
}

TEST(Scheduler, ThreadsOfARealRunFinishWhatTheyBegan) {
  // Workers count at the same time, so this is atomic. The follow-ups run on the thread that
  // steps, and a plain int is enough for them.
  std::atomic<int> worked = 0;
  int done = 0;
  {
    App app({.dataFolder = testing::TempDir() + "threads", .headless = true});
    for (int i = 0; i < 100; ++i) RunInBackground([&] { ++worked; }, [&] { ++done; });
    while (done < 100) app.Step();
    // No step follows: leaving the scope finishes the work, which makes 200, but drops the
    // follow-ups, which stay at 100.
    for (int i = 0; i < 100; ++i) RunInBackground([&] { ++worked; }, [&] { ++done; });
  }
  EXPECT_EQ(worked, 200);
  EXPECT_EQ(done, 100);
}

TEST(Scheduler, CallsKeepTheirTime) {
  TestApp app;
  Time().SetScale(0);
  Moments repeated, replaced, waited, game;
  // Repeat adds two calls to the first one: at 1, 1.5 and 2 s.
  CallLater(1, repeated.Note()).Repeat(2, 0.5);
  CallLater(0.2, replaced.Note(), {.id = "hint"});
  CallLater(0.3, replaced.Note(), {.id = "hint"});
  CallWhen([] { return Time().RealTime() > 2.999; }, waited.Note(), 1);
  CallLater(0.1, game.Note(), {.gameTime = true});
  app.run(4);
  EXPECT_THAT(repeated, ElementsAre(100, 150, 200));
  EXPECT_THAT(replaced, ElementsAre(30));
  EXPECT_THAT(waited, ElementsAre(300));
  EXPECT_THAT(game, ElementsAre());
  EXPECT_GT(app.logged("Waiting : tests/engine/time/scheduler_test.cpp"), 0);
  Time().SetScale(1);
  app.run(1);
  // Game time stood still for 4 s, so its first 0.1 s is over at 4.1 s.
  EXPECT_THAT(game, ElementsAre(410));
}

TEST(Scheduler, CallsCatchUpOnlyWhenAllowed) {
  TestApp app;
  Moments patient, hurried;
  CallLater(0.5, patient.Note()).Repeat(9, 0.5);
  CallLater(0.5, hurried.Note()).Repeat(9, 0.5).AllowSpeedUp();
  app.step();
  app.hitch(2);
  app.step(5);
  // Calls are due at 0.5, 1, 1.5 and 2 s, and the hitch passes them all. The patient one calls
  // once and counts its next half second from there, while the hurried one makes up all four.
  EXPECT_EQ(patient.size(), 1u);
  EXPECT_EQ(hurried.size(), 4u);
}

TEST(Scheduler, CallsCanBeStoppedFromWithin) {
  TestApp app;
  std::string order;
  const auto note = [&](char c) { return [&order, c] { order += c; }; };
  // The newest comes first.
  CallLater(0, note('a'), {.id = "a"});
  CallLater(0, note('b')).SetGroup("group");
  CallLater(0, note('c')).Repeat(5);
  DelayedCall self;
  // The lambda holds self by reference, which is set by the time the first call runs in a step.
  self = CallLater(0, [&] {
           order += 'd';
           self.Stop();
           CancelCall("a");
           CancelCalls("group");
           CallLater(0, note('n'));
           throw std::runtime_error("wrong number");
         }).Repeat(5);
  CallLater(0, note('e'), {.owner = &SceneObject::Make("gone")});
  DestroyNow(*FindObject("gone"));
  app.step();
  // d runs before the older a and b and can still cancel them. n is made during the frame and
  // waits for the next.
  EXPECT_EQ(order, "dc");
  app.step(2);
  EXPECT_EQ(order, "dcncc");
}

TEST(Scheduler, AnIdBelongsToOneCall) {
  TestApp app;
  int first = 0, second = 0;
  DelayedCall taken = CallLater(0, [&] { ++first; }, {.id = "id"});
  // SetId takes the id from the first call but lets that call run, whereas CallLater with a used
  // id replaces the older call.
  CallLater(0.5, [&] { ++second; }).SetId("id");
  app.step(3);
  EXPECT_EQ(first, 1);
  EXPECT_FALSE(taken.IsAlive());
  EXPECT_TRUE(FindCall("id").IsAlive());
  CancelCall("id");
  app.run(1);
  EXPECT_EQ(second, 0);
}

TEST(Scheduler, ANewRunStartsWithoutThoseOfTheLast) {
  int calls = 0;
  TestApp app;
  CallLater(0, [&] { ++calls; });
  PostToMain([&] { ++calls; });
  app.restart();
  app.step(3);
  EXPECT_EQ(calls, 0);
}
