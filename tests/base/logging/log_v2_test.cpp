/*
 * Checks which lines pass the tag filter, how appended lines become one, how lines from other
 * threads reach the main one, and what a saved dump contains. Tags are set by Init or SetTagHash,
 * and the latter's choice is kept across a restart. The last test covers the older Logger and the
 * category mask of its viewer.
 */
#include "base/logging/log_v2.h"

#include <thread>

#include "base/logging/logger.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"

TEST(LogV2, LetsPassWhatIsAskedFor) {
  TestApp app;
  // Before Init nothing is filtered, so this line passes.
  LogV2::Log("ads", "before");
  LogV2::Init();
  LogV2::LogError("ads", "hidden");
  LogV2::Log("hidden too");
  // The flag lets a line through whatever the tags say.
  LogV2::Log("ads", "loud", true);
  LogV2::LogWarning("louder", true);
  // Counts lines that contain the text: one for "before", and two for "loud", which is also found
  // in "louder".
  EXPECT_EQ(app.logged("before") + app.logged("loud"), 3);
  EXPECT_EQ(app.logged("hidden"), 0);

  LogV2::SetTagHash({"dev", "ads"});
  LogV2::Log("ads", "shown");
  // Tags are padded to one width, so that the texts behind them line up.
  EXPECT_EQ(app.log().back().text, "<b><color=#a52a2aff>[ads]               </color></b>shown");
  EXPECT_EQ(LogV2::GetLog("unknown", "x"), "<b><color=#0000ffff>[unknown]           </color></b>x");

  app.restart();
  LogV2::Init({{"vrax"}}, true);  // what was kept wins
  EXPECT_TRUE(LogV2::CheckTag("ads"));
  EXPECT_FALSE(LogV2::CheckTag("vrax"));
}

TEST(LogV2, GathersLinesIntoOne) {
  TestApp app;
  LogV2::LogAppend("too early");
  LogV2::Init({{"dev"}});
  LogV2::LogAppend("one");
  // The flag adds four more line breaks after the usual one. The text that came before Init is not
  // part of the result.
  LogV2::LogAppend("two", true);
  LogV2::LogEnd(LogType::Warning);
  EXPECT_EQ(app.log().back().text, LogV2::GetLog("dev", "one\ntwo\n\n\n\n\n"));
  LogV2::LogAppend("three");
  // Ending with Exception throws the gathered text away; it does not leak into the next line
  // either.
  LogV2::LogEnd(LogType::Exception);
  LogV2::LogAppend("four");
  LogV2::LogEnd(LogType::Log);
  EXPECT_EQ(app.logged("three"), 0);
  EXPECT_EQ(app.logged("four"), 1);
}

TEST(LogV2, LinesFromOtherThreadsReachTheMainOne) {
  TestApp app;
  std::vector<std::string> heard;
  const std::thread::id here = std::this_thread::get_id();
  LogV2::OnLogCallback().Add([&](LogType type, const std::string& tag, const std::string& message) {
    heard.push_back(std::to_string(int(type)) + tag + message);
    EXPECT_EQ(std::this_thread::get_id(), here);
  });
  // The thread has ended before the warning is logged, so the order below is no matter of luck:
  // the near line is told at once, the far one waits for the step.
  std::thread([] { LogV2::LogException("ads", std::runtime_error("far")); }).join();
  LogV2::LogWarning("near");
  app.step();
  EXPECT_EQ(heard, (std::vector<std::string>{"2devnear", "4adsfar"}));
}

TEST(LogV2, TheDumpHoldsTheNewestLinesAndNoSecret) {
  TestApp app;
  HideInLog("open sesame");
  LogV2::LogError("first");
  // With the warning that makes 2001 lines, and the oldest must have dropped out.
  for (int i = 0; i < 1999; ++i) LogInfo("more");
  LogV2::LogWarning("a long text with open sesame inside");
  const std::string path = LogV2::SaveLog();
  // The space after the folder's name belongs to the path.
  EXPECT_EQ(path, CacheFolder() + "/LogV2 /LogV2_20260115120000.txt");
  const std::string dump = ReadFile(path).value_or("");
  EXPECT_EQ(dump.find("first"), dump.npos);
  EXPECT_EQ(dump.find("sesame"), dump.npos);
  EXPECT_EQ(app.logged("sesame"), 0);
  EXPECT_NE(dump.find("[WARN]<b>"), dump.npos);
  // The dump also names the place in the source that logged a line.
  EXPECT_NE(dump.find("\ntests/base/logging/log_v2_test.cpp:"), dump.npos);
}

TEST(LoggerData, ShowsTheCategoriesOfItsMask) {
  TestApp app;
  Util::LoggerData data;
  Util::Logger::onLog() = [&](const Util::LogMessage& message) { data.Log(message); };
  // The mask has 32 bits, so categories 32 apart share one. Bit 1 shows both lines of category 1
  // and the console, whose index is 33; bit 0 shows categories 0 and 32.
  for (int i = 0; i < 33; ++i) Util::Logger::Info("text", "category " + std::to_string(i));
  Util::Logger::Warning("text", "category 1");
  Util::Logger::Warning("text", Util::Logger::CategoryNameEngineConsole);
  data.SetCurrentCategoryMask(2);
  EXPECT_EQ(data.GetMaskedLogMessages().size(), 3u);  // the console is the 34th
  EXPECT_EQ(data.LogCounter[LogType::Warning], 2);
  EXPECT_EQ(data.GetCategoryColor("EngineConsole"), Colour());
  // Colours repeat after ten categories.
  EXPECT_EQ(data.GetCategoryColor("category 10"), data.GetCategoryColor("category 0"));
  data.SetCurrentCategoryMask(1);
  EXPECT_EQ(data.GetMaskedLogMessages().size(), 2u);
  data.SetCurrentCategoryMask(-1);
  // A mask of -1 has every bit set: 33 infos and 2 warnings.
  EXPECT_EQ(data.GetMaskedLogMessages().size(), 35u);
}
