/*
 * Checks how start-up reports of services are written to the log and when. ShowLog takes a name
 * and lines, and the result is one line of quoted texts after "SDK Init: ". Lines wait while there
 * is no LogReporter and come out once one exists. The services live under the Orvane singleton, so
 * each test instantiates it first.
 */
#include "devtools/samples/sdk_logger.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "game_content.h"
#include "navigation/service_holder.h"

using namespace engine;
using NORQ::SDKLogger;

TEST(SDKLogger, WritesALineForEachService) {
  MakeGameContent();
  TestApp app;
  Orvane::Singleton::Instantiate();
  SDKLogger& logger = *Orvane::Singleton::Service<SDKLogger>();
  struct Case {
    const char* name;
    SDKLogger::Lines lines;
    const char* written;
  };
  for (const Case& one : {
           // Known names get "SDK" added and their version put first. The match minds the case:
           // "firebase" stays as it is. No lines at all give [], and quotes and line breaks are
           // escaped.
           Case{"IronSource",
                {"status: success"},
                "IronSourceSDK -   \"Version: stand-in\",\n  \"status: success\""},
           Case{"firebase", {"ready"}, "firebase -   \"ready\""},
           Case{"Firebase", {}, "FirebaseSDK -   \"Version: stand-in\""},
           Case{"Lamp", {}, "Lamp - []"},
           Case{"Lamp", {"a \"b\"\nc"}, "Lamp -   \"a \\\"b\\\"\\nc\""},
       }) {
    logger.ShowLog(one.name, one.lines);
    EXPECT_EQ(app.log().back().text, std::string("SDK Init: ") + one.written);
  }
  app.step();
  EXPECT_EQ(app.logged("SDK Init: AndroidAPI -   \"Version: none\""), 1);
}

TEST(SDKLogger, WaitsForTheViewer) {
  MakeGameContent();
  TestApp app;
  Orvane::Singleton::Instantiate();
  SceneObject& reporter = Orvane::Singleton::Service<LogReporter>()->object();
  // Without the reporter the five lines must wait, even over ten frames, and none may be lost.
  DestroyNow(reporter);
  for (int i = 0; i < 5; ++i) Orvane::Singleton::Service<SDKLogger>()->ShowLog("Lamp", {});
  app.step(10);
  EXPECT_EQ(app.logged("SDK Init"), 0);
  SceneObject::Make("LogReporter", &Orvane::Singleton::Instance()->object()).Add<LogReporter>();
  app.step();
  EXPECT_EQ(app.logged("SDK Init: Lamp"), 5);

  SDKLogger& logger = *Orvane::Singleton::Service<SDKLogger>();
  // "Moth" is reported while the logger is switched off. Whatever becomes of it, "Wick" must come
  // out at once.
  logger.object().SetActive(false);
  logger.ShowLog("Moth", {});
  logger.object().SetActive(true);
  logger.ShowLog("Wick", {});
  EXPECT_EQ(app.logged("SDK Init: Wick"), 1) << "a line that was lost holds up no other";
}
