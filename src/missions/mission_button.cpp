// What home has of missions: a round button, and the panel that tells of progress.

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "missions/quest_manager.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"

// Leads to the tab of missions, with a dot while a box waits there or they were never looked at.
class MissionButton : public Component {
 public:
  Ref<SceneObject> missionRedDot;

  void OnCreated() override {
    object().SetActive(QuestManager::IsUsed() || ABTestManager::Instance()->ABTestWordHunt().enabled);
  }
  void OnEnabled() override {
    MessageBus::Subscribe(MessageBusType::UpdateQuest, this, &MissionButton::OnNews);
    MessageBus::Subscribe(MessageBusType::OnPopupClose, this, &MissionButton::OnNews);
    ShowDot();
    StartRoutine(Welcome());
  }
  void OnDisabled() override {
    MessageBus::Unsubscribe(MessageBusType::UpdateQuest, this, &MissionButton::OnNews);
    MessageBus::Unsubscribe(MessageBusType::OnPopupClose, this, &MissionButton::OnNews);
  }
  void OnClick() {
    Orvane::Utils::AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate("bottom_click",
                                                                              {{"placement", "mission"}});
    AudioEffectManager::Instance()->PlayTabChange();
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::QUEST));
  }

 private:
  void ShowDot() {
    const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests();
    const bool isNew = !PlayerDataService::Instance()->GetPlayerData().isQuestTutDone;
    missionRedDot->SetActive(QuestManager::IsUsed() && pack && (isNew || pack->IsCompleted()));
  }
  void OnNews(Message&) {
    ShowDot();
    ShowProgress();
  }
  static void ShowProgress() {
    const Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
    if (screens.CurrentScene() == Scenes::MergeSceneUI_3 && !screens.HasPopup())
      QuestManager::Instance()->ShowNews();
  }
  Routine Welcome() {
    constexpr double kAfterArrival = 1;  // seconds
    co_await Seconds(kAfterArrival);
    ShowProgress();
  }
};
DESCRIBE(MissionButton) {
  field("missionRedDot", &MissionButton::missionRedDot).Required();
  method("OnClick", &MissionButton::OnClick);
}
