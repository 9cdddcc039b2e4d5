/*
 * Checks when queued and high-priority messages arrive, in what order handlers hear them, and how
 * a delivery copes with handlers that throw, die or change the subscriptions. Handlers write into
 * the fixture's list, and Read empties it, so an expectation sees just what came since the last
 * one. Announce leaves its message for a later step, while the high-priority call has delivered by
 * the time it returns. Reader is subscribed from outside; Ear asks anew whenever it is enabled.
 */
#include "base/bus/message_bus.h"

#include <gmock/gmock.h>

#include "allocations.h"
#include "engine/app/test_app.h"

using testing::ElementsAre;

namespace {

constexpr MessageBusType kNews = MessageBusType::CoinChanged;

struct Reader : Component {
  std::vector<std::string>* read = nullptr;
  std::function<void()> then;
  void OnNews(Message& message) {
    // A message without a number is written down as 0, as in "changer0".
    read->push_back(object().name() + std::to_string(message.data.Or(0)));
    // Runs after the entry is written, so a handler that throws here still shows up in the list.
    if (then) then();
  }
};

class MessageBusTest : public testing::Test {
 protected:
  // Members are built before this body runs, so app_ already exists when the bus is initialised.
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
  // The urgent message overtakes the hundred that still wait, and needs no step.
  EXPECT_THAT(Read(), ElementsAre("a1000"));
  app_.step();
  // With a hitch of 0.005 per message, a frame takes four of them. The rest need 24 more frames: 4
  // + 24 * 4 = 100.
  EXPECT_THAT(Read(), ElementsAre("a0", "a1", "a2", "a3"));
  app_.step(24);
  EXPECT_EQ(read_.size(), 96u);
  EXPECT_EQ(read_.back(), "a99");
}

TEST_F(MessageBusTest, CallsTheNewestFirstAndEverybodyOnce) {
  Reader& a = Subscribe("a");
  Subscribe("b");
  // Subscribing again adds no second call but moves a to the front, hence a1 before b1.
  MessageBus::Subscribe(kNews, &a, &Reader::OnNews);
  MessageBus::Announce(Message(kNews, 1));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("a1", "b1"));
  // One call undoes both subscriptions. The next two find nothing to remove and must leave b
  // alone.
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
    // The reference turns false once its object is destroyed, so the second delivery skips this.
    if (doomed) DestroyNow(*doomed);
  });
  Subscribe("thrower", [] { throw std::runtime_error("no news"); });
  Subscribe("changer", [&] {
    MessageBus::Unsubscribe(kNews, &last, &Reader::OnNews);
    if (!FindObject("late"))
      Subscribe("late", [&] { MessageBus::Announce(Message(MessageBusType::EndGame)); });
  });
  MessageBus::AnnouceHighPriorityMessage(Message(kNews));
  // Newest first. Doomed dies before its turn and is passed over, last still hears the delivery
  // during which it was unsubscribed, and late has to wait for the next one.
  EXPECT_THAT(Read(), ElementsAre("changer0", "thrower0", "killer0", "last0"));
  EXPECT_EQ(app_.logged("CoinChanged: no news"), 1);
  MessageBus::Announce(Message(kNews, 1));
  app_.step();
  EXPECT_THAT(Read(), ElementsAre("late1", "changer1", "thrower1", "killer1"));
}

namespace {

struct Ear : Component {
  bool listens = true;
  std::vector<std::string>* read = nullptr;
  std::function<void()> then;
  void OnEnabled() override {
    // The request holds only until the component goes to rest, so it is made again at each
    // enabling.
    if (listens) MessageBus::Hear(kNews, this, &Ear::OnNews);
  }
  void OnNews(Message&) {
    read->push_back(object().name());
    if (then) then();
  }
};

}  // namespace

TEST_F(MessageBusTest, IsHeardByWhoActsAsTheDeliveryBegins) {
  std::map<std::string, Ref<Ear>> ears;
  for (const char* name : {"a", "b", "c", "d"}) {
    ears[name] = SceneObject::Make(name).Add<Ear>();
    ears[name]->read = &read_;
  }
  const auto heard = [&] {
    MessageBus::AnnouceHighPriorityMessage(Message(kNews));
    return Read();
  };
  const auto wake = [&](const char* name) {
    ears[name]->SetEnabled(false);
    ears[name]->SetEnabled(true);
  };
  EXPECT_THAT(heard(), ElementsAre("d", "c", "b", "a"));

  ears["b"]->SetEnabled(false);
  ears["c"]->object().SetActive(false);
  EXPECT_THAT(heard(), ElementsAre("d", "a"));
  ears["b"]->SetEnabled(true);
  // Coming back puts b at the front, as if it were new.
  EXPECT_THAT(heard(), ElementsAre("b", "d", "a"));
  ears["b"]->listens = false;  // acts again, but has asked for nothing this time
  wake("b");
  ears["c"]->object().SetActive(true);
  EXPECT_THAT(heard(), ElementsAre("c", "d", "a"));

  // Within a delivery: who goes to rest still hears it, who comes doesn't yet.
  ears["c"]->then = [&] {
    ears["b"]->listens = true;
    wake("b");
    wake("a");
    ears["d"]->SetEnabled(false);
  };
  EXPECT_THAT(heard(), ElementsAre("c", "d", "a"));
  ears["c"]->then = nullptr;
  // Shows what the last delivery left behind: a woke after b, so it leads, c kept its place and d
  // is at rest.
  EXPECT_THAT(heard(), ElementsAre("a", "b", "c"));
  MessageBus::Unsubscribe(kNews, ears["a"].Get(), &Ear::OnNews);
  EXPECT_THAT(heard(), ElementsAre("b", "c"));
}

// As when a tab with many cards is left and entered again.
TEST_F(MessageBusTest, TakesNoMemoryWhenHearersComeAgain) {
  const Ref<SceneObject> tab = SceneObject::Make("tab");
  for (int i = 0; i < 50; ++i) SceneObject::Make("card", tab.Get()).Add<Ear>().read = &read_;
  const auto leaveAndEnter = [&] {
    tab->SetActive(false);
    tab->SetActive(true);
  };
  // A first round goes uncounted, so that only the repetition is measured.
  leaveAndEnter();
  EXPECT_EQ(CountAllocations(leaveAndEnter), 0);
}

TEST_F(MessageBusTest, StartsEmptyWithEachGame) {
  Subscribe("a");
  MessageBus::Announce(Message(kNews));
  app_.restart();
  MessageBus::Announce(Message(kNews, 1));  // before it is ready
  MessageBus::Instance()->Initialize();
  MessageBus::Announce(Message(kNews, 2));
  app_.step(3);
  // Nobody hears the three messages: the first was queued in the game that ended, the second came
  // before Initialize, and a's subscription did not outlive the restart.
  EXPECT_THAT(Read(), ElementsAre());
}
