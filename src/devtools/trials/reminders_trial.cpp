// The scene "Reminders": every kind of reminder, to be tried by hand, and the list of what is planned.

#include "base/time/time_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/ui/graphic.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/local_push_remote_config.h"
#include "liveops/notifications/notifications_setting.h"

// The methods plan reminders through LocalPushManager, and Watch() shows the outcome: once a
// second it gathers what that manager has planned and what the campaigns of the remote config
// would bring.
class RemindersTrial : public Component {
 public:
  Ref<Label> list;

  void OnCreated() override {
    MessageBus::Instance()->Initialize();
    FireBaseConfigManager::Instance()->InitDefaultData();
    Localization::Load(LoadResource<TextAsset>("localization")->text);
    // Notifications are switched on before the manager and the campaigns are set up, and Watch()
    // starts last because it reads from both.
    NotificationsSettingHandler::Instance()->SetNotificationOn(true);
    Own().Init();
    LocalPushRemoteConfig::Instance()->Initialize();
    StartRoutine(Watch());
  }
  void InTenSeconds() {
    Own().AddToPushList(LocalPushManager::kTester, "Brasswick", Localization::Get("NewWordText"),
                        Time().LocalNow().AddSeconds(10), "",
                        R"({"type": "Navigate", "param": {"path": "QUEST"}})");
  }
  void Push() { Own().GMPush(1); }
  void PushSong() { Own().GMPushSong(5); }
  void PushExtraInfo() { Own().GMPushExtraInfo("from a tester"); }
  void PushAction() { Own().GMPushAction(R"({"type": "PlaySong", "param": {"songID": "5"}})"); }
  void PushScreen() { Own().GMPushScreen("QUEST"); }

 private:
  static LocalPushManager& Own() { return *LocalPushManager::Instance(); }
  Routine Watch() {
    while (true) {
      // A list of its own, so that the campaigns added below do not get into the manager's plan.
      std::vector<OrvNotificationData> planned = Own().ToPushList();
      for (const OrvNotificationData& campaign : LocalPushRemoteConfig::Instance()->localPushDataList) {
        const auto times = GetFireTimesFromData(campaign, TimeManager::Instance()->GameTime());
        // Only the second fire time of a campaign is listed. One with three times gives one line,
        // one with a single time or none gives no line.
        if (times.size() > 1) planned.push_back(times[1]);
      }
      // The lines keep the order in which they were gathered, the manager's first and then the
      // campaigns', not the order of time.
      std::string lines;
      for (const OrvNotificationData& one : planned)
        lines += ToText(one.fireTime).substr(0, 19) + "  " + Localization::Get(one.content) + "\n";
      list->SetPlainText(lines);
      // This pause is what lets the endless loop give control back; without it the game would
      // stand still here.
      co_await Seconds(1);
    }
  }
};
DESCRIBE(RemindersTrial) {
  field("list", &RemindersTrial::list).Required();
  method("InTenSeconds", &RemindersTrial::InTenSeconds);
  method("Push", &RemindersTrial::Push);
  method("PushSong", &RemindersTrial::PushSong);
  method("PushExtraInfo", &RemindersTrial::PushExtraInfo);
  method("PushAction", &RemindersTrial::PushAction);
  method("PushScreen", &RemindersTrial::PushScreen);
}
