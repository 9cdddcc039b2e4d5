#include "base/bus/message_bus.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"

using testing::ElementsAre;

namespace {

constexpr MessageBusType kNews = MessageBusType::CoinChanged;

struct Reader : Component {
  std::vector<std::string>* read = nullptr;
  std::function<void()> then;
  void OnNews(Message& message) {
    read->push_back(object().name() + std::to_string(message.data.Or(0)));
    if (then) then();
  }
};

class MessageBusTest : public testing::Test {
 protected:
  MessageBusTest() { MessageBus::Instance()->Initialize(); }
  Reader& Subscribe(const char* name, std::function<void()> then = {}) {
    Reader& reader = SceneObject::Make(name).Add<Reader>();
    reader.read = &read_;
    reader.then = std::move(then);
    MessageBus::Subscribe(kNews, &reader, &Reader::OnNews);
    return reader;
  }
  std::vector<std::string> Read() { return std::exchange(read_, {}); }

  TestApp app_;
  std::vector<std::string> read_;
};

}  // namespace

TEST_F(MessageBusTest, SpreadsAFloodOverTheFramesInOrder) {
  Subscribe("a", [&] { app_.hitch(0.005); });
  for (int i = 0; i < 100; ++i) MessageBus::Announce(Message(kNews, i));
  MessageBus::AnnouceHighPriorityMessage(Message(kNews, 1000));
  EXPECT_THAT(Read(), ElementsAre("a1000"));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("a0", "a1", "a2", "a3"));
  app_.step(24);
  EXPECT_EQ(read_.size(), 96u);
  EXPECT_EQ(read_.back(), "a99");
}

TEST_F(MessageBusTest, CallsTheNewestFirstAndEverybodyOnce) {
  Reader& a = Subscribe("a");
  Subscribe("b");
  MessageBus::Subscribe(kNews, &a, &Reader::OnNews);
  MessageBus::Announce(Message(kNews, 1));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("a1", "b1"));
  MessageBus::Unsubscribe(kNews, &a, &Reader::OnNews);
  MessageBus::Unsubscribe(kNews, &a, &Reader::OnNews);
  MessageBus::Unsubscribe(MessageBusType::EndGame, &a, &Reader::OnNews);
  MessageBus::Announce(Message(kNews, 2));
  MessageBus::Announce(Message(MessageBusType::EndGame));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("b2"));
}

TEST_F(MessageBusTest, ServesTheOthersWhateverAHandlerDoes) {
  Reader& last = Subscribe("last");
  const Ref<SceneObject> doomed = Subscribe("doomed").object();
  Subscribe("killer", [&] {
    if (doomed) DestroyNow(*doomed);
  });
  Subscribe("thrower", [] { throw std::runtime_error("no news"); });
  Subscribe("changer", [&] {
    MessageBus::Unsubscribe(kNews, &last, &Reader::OnNews);
    if (!FindObject("late"))
      Subscribe("late", [&] { MessageBus::Announce(Message(MessageBusType::EndGame)); });
  });
  MessageBus::AnnouceHighPriorityMessage(Message(kNews));
  EXPECT_THAT(Read(), ElementsAre("changer0", "thrower0", "killer0", "last0"));
  EXPECT_EQ(app_.logged("CoinChanged: no news"), 1);
  MessageBus::Announce(Message(kNews, 1));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("late1", "changer1", "thrower1", "killer1"));
}

TEST_F(MessageBusTest, StartsEmptyWithEachGame) {
  Subscribe("a");
  MessageBus::Announce(Message(kNews));
  app_.restart();
  MessageBus::Announce(Message(kNews, 1));  // before it is ready
  MessageBus::Instance()->Initialize();
  MessageBus::Announce(Message(kNews, 2));
  app_.step(3);
  EXPECT_THAT(Read(), ElementsAre());
}
