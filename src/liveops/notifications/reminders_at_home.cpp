/*
 * Sets up the reminder services whenever home is enabled, then looks about four times a second for
 * a reminder that was missed. When the visit has room for it, its text is shown in a note for six
 * seconds and its document is kept for a click, while the schedule forgets it. A click sends that
 * document the same way as a clicked desktop notice.
 */
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/local_push_remote_config.h"
#include "liveops/notifications/notification_manager.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/notifications/reminder_schedule.h"
#include "liveops/visit/popup_session_controller.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// Home starts the reminders, and has a note of what came while the player was away: on a visit that brings
// nothing else.
class RemindersAtHome : public Component {
 public:
  Ref<SceneObject> note;
  Ref<TextOrv> text;

  void OnEnabled() override {
    note->SetActive(false);
    LocalPushManager::Instance()->Init();
    // The validity check comes first because Instance is what brings the object about; a return to
    // home then doesn't read the campaigns again.
    if (!LocalPushRemoteConfig::IsInstanceValid()) LocalPushRemoteConfig::Instance()->Initialize();
    StartRoutine(Watch());
  }
  void OnClick() {
    Hide();
    // The document is taken out as it is used, so a second click opens nothing. Samples have none,
    // and a click just hides them.
    if (const std::string opened = std::exchange(data_, ""); !opened.empty())
      OrvanePushAction::Instance()->OnOpenFromNotification(opened);
  }
  void ShowSample() { Show("A new word is hiding in the songs"); }
  void ShowSampleLong() {
    Show(
        "A new word is hiding in the songs, and tonight the chests of the weekly challenge open for "
        "everybody");
  }

 private:
  Routine Watch() {
    constexpr double kLooks = 0.25, kStays = 6;
    ReminderSchedule& reminders = ReminderSchedule::Instance();
    while (true) {
      co_await Seconds(kLooks);
      if (!reminders.Missed()) continue;
      // With reminders off the content is discarded, not saved up for when they are switched on.
      if (!NotificationsSettingHandler::Instance()->IsNotificationOn()) reminders.ForgetMissed();
      // Missed is asked again because the line above may have emptied it. If the visit has no
      // room, the content stays and the next look tries again.
      if (!reminders.Missed() || MayVisitBringMore() || !IsHomeFree() || !TakesTurn()) continue;
      // Document and text must be read before ForgetMissed, which empties what they are read from.
      data_ = reminders.Missed()->data;
      Show(reminders.Missed()->text);
      reminders.ForgetMissed();
      co_await Seconds(kStays);
      Hide();
    }
  }
  void Show(const std::string& content) {
    text->SetPlainText(FillText("WhileAway", {content}));
    note->SetActive(true);
    Fade(0, 1);
  }
  void Hide() {
    // A note already hidden, perhaps by a click, is left alone; fading it would start by setting
    // its alpha to 1.
    if (note->IsActive()) Fade(1, 0).OnComplete([hidden = note] { hidden->SetActive(false); });
  }
  Tween Fade(float from, float to) {
    constexpr float kFades = 0.25f;
    CanvasGroup& group = *note->Get<CanvasGroup>();
    // An unfinished fade would go on writing the same alpha as the new one.
    KillTweens(group);
    group.alpha = from;
    return TweenNumber(group, from, to, kFades, [&group](float alpha) { group.alpha = alpha; });
  }
  std::string data_;  // of the shown one
};
DESCRIBE(RemindersAtHome) {
  field("note", &RemindersAtHome::note).Required();
  field("text", &RemindersAtHome::text).Required();
  method("OnClick", &RemindersAtHome::OnClick);
  method("ShowSample", &RemindersAtHome::ShowSample);
  method("ShowSampleLong", &RemindersAtHome::ShowSampleLong);
}
