#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "content/qrd_sdk.h"
#include "engine/app/test_app.h"

using namespace Music::QRD;

// What a request costs its frame besides the request itself: three spans and the headers that carry them.
static void RequestWithSpans(benchmark::State& state) {
  TestApp app;
  GameService& session = QRDSDK::Instance()->GetGameService();
  const Allocations allocations(state);
  for (auto _ : state) {
    const Span root = Activity::Begin("qrd_get_search_song");
    root->PresamplingWithValue(10).SetCDNName("aws");
    const Span call = root->CreateChild(HoneycombEvents::QRD_CALL_API);
    const Span request = call->CreateChild(HoneycombEvents::QRD_API_REQUEST);
    session.SetTracingHeader(*call);
    root->FinishSpan();
  }
}
BENCHMARK(RequestWithSpans)->Unit(benchmark::kMicrosecond);
