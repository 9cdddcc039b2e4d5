#pragma once

#include <functional>
#include <string>

// One card of news from a text, in home's carousel. Once it is closed, the panel comes back with the text.
struct TestIngamePopup {
  static bool& IsTestingPopup();      // a tried one is on the screen
  static std::string& cacheConfig();  // the last text that was shown
  // `tell` hears what is wrong; then nothing has moved.
  static void ShowPopup(const std::string& text, std::function<void(const std::string&)> tell);
};

// One notification in place of those that are planned from afar.
struct TestLocalNotification {
  static constexpr const char* PREF_TEST_LOCAL_NOTI_CONFIG = "PREF_TEST_LOCAL_NOTI_CONFIG";
  // Keeps it for the next start, and quits the game. An empty one takes it out. Answers what it did.
  static std::string RunTest(const std::string& text);
};
