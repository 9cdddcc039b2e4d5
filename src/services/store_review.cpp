/*
 * Stands in for a store: the setting is read when ask is called, but the answer is posted, so done
 * runs after the caller has gone on.
 */
#include "services/store_review.h"

#include "engine/app/app.h"
#include "engine/files/settings.h"
#include "engine/time/scheduler.h"

namespace {

struct NoStore : StoreReview {
  NoStore() {
    ask = [](Done done) {
      const bool isThere = engine::Setting("storeReview") == "ok";
      engine::PostToMain(
          [done = std::move(done), isThere] { done(isThere ? "" : "there is no store here"); });
    };
  }
};

}  // namespace

StoreReview& storeReview() {
  return engine::PerRun<NoStore>();
}
