#pragma once

#include <limits>
#include <string>

#include "engine/time/date.h"

// A notification as documents write it. What is opened from it is the action in it.
struct OrvNotificationData {
  static constexpr const char* NOTIFICATION_CHANNEL = "Brasswick 3";
  enum class Type : int32_t { one_time = 0, recurring = 1, weekdays = 2 };

  OrvNotificationData() = default;
  // One that comes once, at that time of the device.
  OrvNotificationData(int id, engine::LocalTime fireTime, std::string title, std::string content,
                      std::string extraInfo);
  // A copy with a number and a time of its own.
  OrvNotificationData(int id, engine::WrittenDate fireTime, const OrvNotificationData& pattern);

  std::string notification_id;                  // of its campaign
  int id = std::numeric_limits<int>::lowest();  // a later one with the same number takes its place
  std::string title, content;                   // keys of texts, or texts
  std::string action_data;                      // what opening it does, {"type": "PlaySong", ...}

  // When it comes. What isn't in documents has no text beside it.
  std::string type;  // the name of a Type
  engine::WrittenDate fireTime;
  int64_t repeatInterval = 0;  // ticks; 0: it comes once
  std::string fireTimeStr, startTimeStr, endTimeStr;
  engine::WrittenDate startTime() const;  // zero for a text that is no date
  engine::WrittenDate endTime() const;
  int limitPerNDays = 0;
  bool isRecipientTimeZone = false;
  std::string conditionBegin, conditionEnd;
  bool requirePassTutorial = false;

  // Carried along.
  std::string extra_info, url_image, url_image_logo, sound, url_redirect, button_name;
  bool is_vibrate = false, is_touch_all = true;
  int icon_button = -1;
  std::string channel_id = NOTIFICATION_CHANNEL, group = NOTIFICATION_CHANNEL;
  std::string layout_small = "custom_notification_small", layout_big = "custom_notification_big";
  std::string extra_text_1, extra_text_2, extra_text_3, app_icon;
};
