/*
 * Ties the fields of a notification to their names in documents, and builds notifications in code,
 * either from scratch or as copies of a pattern with their own number and time. Start and end
 * dates stay as text and are parsed on request.
 */
#include "liveops/notifications/orv_notification_data.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/read_date.h"

// The struct keeps the kind as text, so these names are what its type field holds; the first
// constructor gets its "one_time" from here through EnumName.
DESCRIBE_ENUM(OrvNotificationData::Type) {
  using enum OrvNotificationData::Type;
  value("one_time", one_time);
  value("recurring", recurring);
  value("weekdays", weekdays);
}
// fireTime and repeatInterval are not listed, so they don't travel with a document: what is read
// back from one has no computed time and doesn't repeat.
DESCRIBE(OrvNotificationData) {
  using Data = OrvNotificationData;
  field("notification_id", &Data::notification_id);
  field("id", &Data::id);
  field("title", &Data::title);
  field("content", &Data::content);
  field("action_data", &Data::action_data);
  field("type", &Data::type);
  field("fireTimeStr", &Data::fireTimeStr);
  field("startTimeStr", &Data::startTimeStr);
  field("endTimeStr", &Data::endTimeStr);
  field("limitPerNDays", &Data::limitPerNDays);
  field("isRecipientTimeZone", &Data::isRecipientTimeZone);
  field("conditionBegin", &Data::conditionBegin);
  field("conditionEnd", &Data::conditionEnd);
  field("requirePassTutorial", &Data::requirePassTutorial);
  field("extra_info", &Data::extra_info);
  field("url_image", &Data::url_image);
  field("url_image_logo", &Data::url_image_logo);
  field("sound", &Data::sound);
  field("url_redirect", &Data::url_redirect);
  field("button_name", &Data::button_name);
  field("is_vibrate", &Data::is_vibrate);
  field("is_touch_all", &Data::is_touch_all);
  field("icon_button", &Data::icon_button);
  field("channel_id", &Data::channel_id);
  field("group", &Data::group);
  field("layout_small", &Data::layout_small);
  field("layout_big", &Data::layout_big);
  field("extra_text_1", &Data::extra_text_1);
  field("extra_text_2", &Data::extra_text_2);
  field("extra_text_3", &Data::extra_text_3);
  field("app_icon", &Data::app_icon);
}

// The offset is worked out as local minus UTC: 10:00 on a device where it is 03:00 UTC gives +7
// hours, which is what the database row later takes off again. The number also becomes the
// campaign id, 42 giving "42", so such a notification is recorded too.
OrvNotificationData::OrvNotificationData(int number, LocalTime time, std::string itsTitle, std::string text,
                                         std::string extraInfo)
    : notification_id(std::to_string(number)),
      id(number),
      title(std::move(itsTitle)),
      content(std::move(text)),
      type(EnumName(Type::one_time)),
      fireTime{time.ticks, WrittenDate::Zone::Offset, time.ticks - Time().ToUtc(time).ticks},
      extra_info(std::move(extraInfo)) {}

// Copies everything first and then replaces two fields. notification_id stays that of the pattern,
// which is how copies are still recognised as one campaign.
OrvNotificationData::OrvNotificationData(int number, WrittenDate time, const OrvNotificationData& pattern)
    : OrvNotificationData(pattern) {
  id = number;
  fireTime = time;
}

// Parsed anew with each call, so a change of startTimeStr counts at once.
WrittenDate OrvNotificationData::startTime() const {
  return ReadDate(startTimeStr).value_or(WrittenDate());
}
WrittenDate OrvNotificationData::endTime() const {
  return ReadDate(endTimeStr).value_or(WrittenDate());
}
