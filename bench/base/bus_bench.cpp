/*
 * Measures the delivery of a message, an almost idle frame, posts from several threads to the main
 * thread, and the splitting of a large table. Where allocations are counted, the counting starts
 * after the setup, so that only the repeated work shows.
 */
#include <thread>

#include "../allocations.h"
#include "base/bus/async.h"
#include "base/bus/message_bus.h"
#include "base/util/string_utilities.h"
#include "engine/app/test_app.h"

static void DeliveredMessage(benchmark::State& state) {
  TestApp app;
  struct Reader : Component {
    int sum = 0;
    void OnNews(Message& message) { sum += message.data.Or(0); }
  };
  for (int i = 0; i < 30; ++i) {
    MessageBus::Subscribe(MessageBusType::CoinChanged, &SceneObject::Make("reader").Add<Reader>(),
                          &Reader::OnNews);
  }
  Message message(MessageBusType::CoinChanged, 1);
  // The bus is fetched before the counting starts; 30 readers are subscribed to what is then
  // dispatched.
  const Ref<MessageBus> bus = MessageBus::Instance();
  const Allocations allocations(state);
  for (auto _ : state) bus->DispatchMessage(message);
}
BENCHMARK(DeliveredMessage);

static void IdleFrame(benchmark::State& state) {
  TestApp app;
  MessageBus::Instance()->Initialize();
  // Due in a billion seconds, this call stays pending while the frames are measured.
  gc::Async::Call([] {}, 1e9f);
  app.step();
  const Allocations allocations(state);
  for (auto _ : state) app.step();
}
BENCHMARK(IdleFrame);

static void PostsOfEightThreads(benchmark::State& state) {
  TestApp app;
  int done = 0;
  for (auto _ : state) {
    {
      // The vector's end joins the threads, so 8 × 12,500 = 100,000 posts are in before the step
      // below.
      std::vector<std::jthread> threads;
      for (int t = 0; t < 8; ++t) {
        threads.emplace_back([&done] {
          for (int i = 0; i < 12'500; ++i) gc::MainThread::Do([&done] { ++done; });
        });
      }
    }
    app.step();
  }
  if (done != 100'000 * int(state.iterations())) state.SkipWithError("some got lost");
}
BENCHMARK(PostsOfEightThreads)->Unit(benchmark::kMillisecond);

static void SplitTableOf10Megabytes(benchmark::State& state) {
  std::string table;
  while (table.size() < 10'000'000) table += "12\tMoonlit Harbour\tsongs/moonlit-harbour.mid\t1;1.25;1\n";
  const Allocations allocations(state);
  for (auto _ : state) {
    // At 54 bytes a row the table has about 185,000 rows, each with four filled cells.
    size_t cells = 0;
    for (const std::string_view line : StringSplit::SplitSingleChar(table, '\n'))
      for (const std::string_view cell : StringSplit::SplitSingleChar(line, '\t')) cells += !cell.empty();
    benchmark::DoNotOptimize(cells);
  }
}
BENCHMARK(SplitTableOf10Megabytes)->Unit(benchmark::kMillisecond);
