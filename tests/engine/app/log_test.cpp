/*
 * Catches what the log writes through a hook and checks that secrets are blanked and repeated
 * exceptions held back. Each test gets its own log run, with the hook in place before the run
 * begins and until after it has ended.
 */
#include "engine/app/log.h"

using namespace engine;

namespace {

class LogTest : public testing::Test {
 protected:
  LogTest() { detail::BeginLogRun(); }
  ~LogTest() override {
    detail::EndLogRun();
    SetLogHook(std::move(before));
  }
  std::vector<std::string> lines;
  // Stands after the list it fills, as members are made in the order they are declared.
  LogHook before = SetLogHook([this](const LogLine& line) { lines.push_back(line.text); });
};

TEST_F(LogTest, BlanksSecretsWhereverTheyStand) {
  HideInLog("hunter2");
  // Begins with the shorter secret. Were that one replaced first, "-and-more" would stay readable.
  HideInLog("hunter2-and-more");
  // Three letters are too short to be hidden, so this word stays in the line.
  HideInLog("abc");
  LogInfo("key=hunter2-and-more&again=hunter2 100% abc");
  EXPECT_EQ(lines, std::vector<std::string>{"key=***&again=*** 100% abc"});
}

TEST_F(LogTest, WritesTheSameExceptionOnceASecond) {
  for (int frame = 0; frame <= 150; ++frame) {
    detail::SetLogTime(frame / 60.0);
    try {
      throw std::runtime_error("no tile");
    } catch (...) {
      LogCurrentException("Field:Tile.OnFrame");
    }
  }
  // Frames 0 to 150 span 2.5 seconds, so a line comes at 0, 1 and 2 seconds.
  EXPECT_EQ(lines, std::vector<std::string>(3, "Field:Tile.OnFrame: no tile"));
}

}  // namespace
