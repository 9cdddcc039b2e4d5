/*
 * Runs particle systems on the test clock and counts what is alive after bursts, at a steady rate
 * and at the limit. Fixed speeds and lifetimes take chance out of the numbers. IsPlaying tells
 * whether the system still emits, IsAlive whether anything of it is left.
 */
#include "engine/draw/particles.h"

#include "engine/app/test_app.h"

using namespace engine;

namespace {

TEST(Particles, ABurstLivesItsTimeAndEnds) {
  TestApp app;
  ParticleSystem& system = SceneObject::Make("Ring").Add<ParticleSystem>([](ParticleSystem& s) {
    s.loops = false;
    s.duration = 0.5f;
    s.rate = {};
    s.bursts = {{0, 12}, {0.25f, 3}};
    s.lifetime = {1, 1};
    s.startSpeed = {2, 2};
    s.shape = ParticleShape::Point;
  });
  app.run(0.2);
  EXPECT_EQ(system.particles().size(), 12);
  // 2 units per second for 0.2 s; the room of 0.04 is a little more than one frame at 60 per
  // second.
  EXPECT_NEAR(system.particles()[0].position.y, 0.4f, 0.04f);
  // The jump from 0.2 to about 0.6 s passes both the burst at 0.25 and the end at 0.5. The burst
  // must still come, and the first 12 are younger than 1 s, so 15 are there.
  app.hitch(0.4);
  app.step();
  EXPECT_EQ(system.particles().size(), 15);
  EXPECT_FALSE(system.IsPlaying());
  app.run(1);
  EXPECT_FALSE(system.IsAlive());

  system.Play();
  app.step(2);
  EXPECT_EQ(system.particles().size(), 12);
  system.Clear();
  EXPECT_TRUE(system.particles().empty());
}

TEST(Particles, ComeAtTheirRateUpToTheMost) {
  TestApp app;
  ParticleSystem& system = SceneObject::Make("Dust").Add<ParticleSystem>();
  system.rate = {40, 40};
  // Nothing dies within the 4.5 s of this test, so the count is what was emitted: 40 * 1.5 = 60,
  // and later 180 if there were no limit.
  system.lifetime = {10, 10};
  app.run(1.5);
  EXPECT_NEAR(double(system.particles().size()), 60, 1);
  system.maxParticles = 70;
  app.run(3);
  EXPECT_EQ(system.particles().size(), 70);
}

}  // namespace
