/*
 * Checks that a watcher is told the present value as it begins to watch, and later changes only
 * while it is enabled. LampCounter writes down what it is told, so the lists show both the order
 * and what was skipped.
 */
#include "base/bus/watched.h"

#include "engine/app/test_app.h"

namespace {

struct LampCounter : Component {
  const Watched<int>* lamps = nullptr;
  std::vector<int> shown;
  std::function<void(int)> also = [](int) {};
  void OnEnabled() override {
    if (lamps) lamps->Watch(this, &LampCounter::Show);
  }
  void Show(int count) {
    shown.push_back(count);
    also(count);
  }
};

class WatchedTest : public testing::Test {
 protected:
  LampCounter& MakeCounter() {
    auto& counter = SceneObject::Make("counter").Add<LampCounter>();
    counter.lamps = &lamps;
    // An enabling before lamps was set would have watched nothing, so the watch is started by
    // hand.
    counter.OnEnabled();
    return counter;
  }
  TestApp app;
  Watched<int> lamps{3};
};

}  // namespace

TEST_F(WatchedTest, TellsThoseWhoCanBeSeen) {
  LampCounter& counter = MakeCounter();
  lamps.Set(4);
  // Setting an equal value tells nobody.
  lamps.Set(4);
  counter.SetEnabled(false);
  lamps.Set(5);
  lamps.Set(6);
  EXPECT_EQ(counter.shown, (std::vector{3, 4}));

  // Tells 6 at once, while 5 is never told. Switching the object off and on tells 6 a second time.
  counter.SetEnabled(true);
  counter.object().SetActive(false);
  counter.object().SetActive(true);  // watches anew without having missed anything
  lamps.Set(7);
  EXPECT_EQ(counter.shown, (std::vector{3, 4, 6, 6, 7}));

  Destroy(counter.object());
  // Set once just after Destroy and once after some frames; neither may reach the counter.
  lamps.Set(8);
  app.run(0.1);
  lamps.Set(9);
}

TEST_F(WatchedTest, EndsWithTheNewestValueWhenItIsSetWhileItTells) {
  LampCounter& first = MakeCounter();
  LampCounter& second = MakeCounter();
  first.also = [&](int count) {
    // Setting 11 while 10 is being told cuts that round short, so second goes from 3 straight to
    // 11. What first throws at 11 is logged and does not keep second from hearing it.
    if (count == 10) lamps.Set(11);
    if (count == 11) throw std::runtime_error("no such lamp");
  };
  lamps.Set(10);
  EXPECT_EQ(first.shown, (std::vector{3, 10, 11}));
  EXPECT_EQ(second.shown, (std::vector{3, 11}));
  EXPECT_EQ(app.logged("no such lamp"), 1);
}
