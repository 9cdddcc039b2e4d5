/*
 * Gives each event of the word hunt a typed method, so that callers don't write event names or
 * keys themselves. The methods keep no state and measure nothing: days, durations and counts come
 * from the caller. All of them end in the private Send, which passes the event to the analytics
 * facade through the call that updates its accumulated count.
 */
#pragma once

#include "analytics/analytics_helper.h"

// What is told of the word hunt and of the question about reminders. Each event carries its running count.
struct WordHuntEventTracking {
  static constexpr const char* WORDHUNT_DURATION = "WordHunt_Duration";
  static constexpr const char* WORDHUNT_SONG_START_COUNT = "WordHunt_SongStartCount";
  static constexpr const char* WORDHUNT_REWARD_POPUP_LOCATION = "WordHunt_RewardPopupLocation";
  using Text = std::string;

  static void LogBottomClickMissionTab() { Send("bottom_click", {{"placement", "mission"}}); }
  static void LogWordHuntClick() { Send("wordhunt_click"); }
  static void LogWordHuntInfoShown() { Send("wordhunt_info_shown"); }
  static void LogWordHuntLetterShown(const Text& word, int day, int letterShownNo, const Text& placement,
                                     float appearTime) {
    // Has the same keys as letter_collected, except that the number of the letter is called
    // letter_shown_no here and letter_no there.
    Send("letter_shown", {{"word", word},
                          {"wordhunt_day", day},
                          {"letter_shown_no", letterShownNo},
                          {"placement", placement},
                          {"appear_time", appearTime}});
  }
  static void LogWordHuntLetterCollected(int letterNo, const Text& word, int day, const Text& placement,
                                         float appearTime) {
    Send("letter_collected", {{"letter_no", letterNo},
                              {"word", word},
                              {"wordhunt_day", day},
                              {"placement", placement},
                              {"appear_time", appearTime}});
  }
  static void LogWordHuntCompleted(const Text& word, int day, float duration, int songStartCount) {
    // Duration and number of songs are sent as given, so the caller has to keep both while the
    // hunt runs.
    Send("wordhunt_completed", {{"word", word},
                                {"wordhunt_day", day},
                                {"duration", duration},
                                {"song_start_count", songStartCount}});
  }
  static void LogWordHuntRewardReceived(const Text& rewardType, const Text& location) {
    Send("wordhunt_reward_received", {{"reward_type", rewardType}, {"location", location}});
  }
  static void LogSettingPopupShown() { Send("setting_popup_shown"); }
  static void LogSettingPopupClick() { Send("setting_popup_click"); }
  // The type of the push is the value; the key "word_hunt" is fixed.
  static void LogWordHuntPNAppOpen(const Text& pushType) { Send("PN_app_open", {{"word_hunt", pushType}}); }

 private:
  // Events without details rely on the empty default. The list is taken by value, so it can be
  // moved on.
  static void Send(const Text& event, Orvane::Utils::Params params = {}) {
    Orvane::Utils::AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
  }
};
