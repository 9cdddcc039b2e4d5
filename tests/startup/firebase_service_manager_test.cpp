/*
 * Starts the cloud once with its platform available and once without, while another thread waits
 * for the sign-in service; the first has to hand it over, the second to report a problem.
 */
#include "startup/firebase_service_manager.h"

#include <gtest/gtest.h>

#include "engine/app/test_app.h"

TEST(CloudStart, LetsThoseGoOnWhoWaitForIt) {
  for (const bool isThere : {true, false}) {
    auto app = std::make_unique<TestApp>();
    cloudPlatform().found = isThere ? DependencyStatus::Available : DependencyStatus::UnavailablePermission;
    const auto auth = FirebaseServiceManager::Instance()->GetFirebaseAuthAsync();
    auto waiting = std::async(std::launch::async, [auth] { return auth.get() != nullptr; });
    FirebaseServiceManager::Instance()->Init();
    app->step(3);
    EXPECT_EQ(app->problems().empty(), isThere);
    if (isThere) {
      EXPECT_TRUE(waiting.get());
    } else {
      app = nullptr;  // the game closes
      // The app's end breaks the promise, so the waiting get() throws instead of blocking for
      // good.
      EXPECT_THROW(waiting.get(), std::future_error);
    }
  }
}
