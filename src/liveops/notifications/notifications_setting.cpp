/*
 * Keeps the player's wish to be reminded as one number in the preferences, and offers two ways to
 * change it: a popup that switches it on and a settings row that flips it. Both go through
 * NotificationsSettingHandler and keep no copy of the value, so the stored number is the single
 * state they share.
 */
#include "liveops/notifications/notifications_setting.h"

#include "analytics/word_hunt_events.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/toast_message.h"

DESCRIBE(NotificationsSettingHandler) {}

namespace {
constexpr const char* kReminders = "REMINDERS";
}

bool NotificationsSettingHandler::IsNotificationOn() const {
  // Exactly 1 means on; any other number reads as off.
  return preferences().GetInt(kReminders) == 1;
}

void NotificationsSettingHandler::SetNotificationOn(bool isOn) {
  preferences().SetInt(kReminders, isOn);
  // Saved with each change instead of being left to some later save.
  preferences().Save();
}

void NotificationsSettingHandler::CheckShowNotificationsSettingPopup() {
  // Someone who already has reminders on is not asked.
  if (IsNotificationOn()) return;
  SV_Root::Instance()->LoadPopup("NotificationsSettingPopup",
                                 MessagePopup::MessagePopupData{.title = Localization::Get("1169"),
                                                                .content = Localization::Get("1170")});
}

// Asks whether the game may remind the player.
class NotificationsSettingPopup : public SVView {
 public:
  Ref<TextOrv> title, content;
  Ref<SceneObject> closeBtn;

  void OnSet(const Any& data) override {
    WordHuntEventTracking::LogSettingPopupShown();
    const auto* const message = data.As<MessagePopup::MessagePopupData>();
    if (!message) LogWarning("Data is null!");
    // With missing data, or data of another type, the popup still opens, filled with the defaults
    // of MessagePopupData, the close button included.
    const MessagePopup::MessagePopupData shown = message ? *message : MessagePopup::MessagePopupData();
    title->SetText(shown.title);
    content->SetText(shown.content);
    closeBtn->SetActive(shown.showClose);
  }
  void OnGoToSettingClicked() {
    WordHuntEventTracking::LogSettingPopupClick();
    // This button only switches on, so a repeated click can't undo the choice. The value is stored
    // before the popup closes.
    NotificationsSettingHandler::Instance()->SetNotificationOn(true);
    Orvane::Playlist::UI::ToastMessage::ShowText(Localization::Get("RemindersOn"), 0.5f);
    OnClose();
  }
  // Uses the same text keys as the real popup, but logs no event and leaves the close button
  // alone.
  void ShowSample() {
    title->SetText(Localization::Get("1169"));
    content->SetText(Localization::Get("1170"));
  }
};
DESCRIBE(NotificationsSettingPopup) {
  using Popup = NotificationsSettingPopup;
  base<SVView>();
  field("title", &Popup::title).Required();
  field("content", &Popup::content).Required();
  field("closeBtn", &Popup::closeBtn).Required();
  method("OnGoToSettingClicked", &Popup::OnGoToSettingClicked);
  method("ShowSample", &Popup::ShowSample);
}

// The switch in the settings.
class ReminderRow : public Component {
 public:
  Ref<VisualState> switched;  // 0 off, 1 on
  void OnEnabled() override {
    // Read from the preferences each time the row is enabled, so a change made by the popup
    // appears when the row is next shown.
    switched->SetState(NotificationsSettingHandler::Instance()->IsNotificationOn() ? 1 : 0);
  }
  void OnClick() {
    const auto handler = NotificationsSettingHandler::Instance();
    handler->SetNotificationOn(!handler->IsNotificationOn());
    // Draws the row from the stored value, not from what was meant to be stored.
    OnEnabled();
  }
};
DESCRIBE(ReminderRow) {
  field("switched", &ReminderRow::switched).Required();
  method("OnClick", &ReminderRow::OnClick);
}
