/*
 * Checks whom an event calls, and in what order, while handlers come, go and fail. The handlers
 * write numbers into a shared list, which shows both who was called and when. In the first test
 * one handler changes the event in the middle of a raise, and a second raise shows what came of
 * it.
 */
#include "engine/time/event.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/object/object.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class NewsListener : public Component {
 public:
  std::vector<int>* heard = nullptr;
  int number = 0;
  void Hear(int value) { heard->push_back(number + value); }
  void HearText(const std::string& text) { heard->push_back(int(text.size())); }
};

}  // namespace

TEST(Event, CallsThoseWhoWereThereAtItsStart) {
  TestApp app;
  std::vector<int> heard;
  Event<int> event;
  NewsListener* listeners[4];
  for (int i = 0; i < 4; ++i) {
    listeners[i] = &SceneObject::Make("listener").Add<NewsListener>();
    listeners[i]->heard = &heard;
    listeners[i]->number = i;
    event.Add(listeners[i], &NewsListener::Hear);
  }
  event.Add(listeners[0], &NewsListener::Hear);  // twice is called twice
  const EventHandle breaker = event.Add([&](int) {
    event.Add(listeners[1], &NewsListener::Hear);
    event.Remove(listeners[0], &NewsListener::Hear);  // the newer of the two
    throw std::runtime_error("broken string");
  });
  event.Add([&](int) { heard.push_back(-1); });

  DestroyNow(listeners[2]->object());
  listeners[3]->object().SetActive(false);
  event.Raise(10);
  // Listener 2 is destroyed and silent, but the inactive 3 still hears. The breaker removes the
  // second entry of listener 0 after it has run, and what it adds waits for the next raise. Its
  // exception doesn't keep -1 from coming.
  EXPECT_THAT(heard, ElementsAre(10, 11, 13, 10, -1));
  EXPECT_EQ(app.logged("broken string"), 1);

  heard.clear();
  event.Remove(breaker);
  event.Remove(breaker);
  event.Raise(20);
  // The last 21 is listener 1 again, added during the first raise.
  EXPECT_THAT(heard, ElementsAre(20, 21, 23, -1, 21));
}

TEST(Event, AHandlerMayTakeItsArgumentsAnotherWay) {
  TestApp app;
  std::vector<int> heard;
  NewsListener& listener = SceneObject::Make("listener").Add<NewsListener>();
  listener.heard = &heard;
  Event<std::string> event;
  event.Add(&listener, &NewsListener::HearText);
  // Naming the listener ties the lambda to its life, so both handlers fall silent when it is
  // destroyed.
  event.Add(&listener, [&](std::string_view text) { heard.push_back(-int(text.size())); });
  event.Raise("four");
  DestroyNow(listener);
  event.Raise("more");
  EXPECT_THAT(heard, ElementsAre(4, -4));
}
