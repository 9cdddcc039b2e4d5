// What home has of missions: a round button, and the panel that tells of progress.

#include "actions/home_questions.h"
#include "analytics/word_hunt_events.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "missions/quest_manager.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"

// Leads to the tab of missions, with a dot while a box waits there or they were never looked at.
class MissionButton : public Component {
 public:
  Ref<SceneObject> missionRedDot;
  Ref<Image> icon;
  Ref<Sprite> wordHunt;  // where the tab has nothing else

  void OnCreated() override {
    object().SetActive(QuestManager::IsUsed() || ABTestManager::Instance()->ABTestWordHunt().enabled);
    if (!QuestManager::IsUsed()) icon->sprite = wordHunt;
  }
  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::UpdateQuest, this, &MissionButton::OnNews);
    MessageBus::Hear(MessageBusType::OnPopupClose, this, &MissionButton::OnNews);
    MessageBus::Hear(MessageBusType::ClaimWordHunt, this, &MissionButton::OnNews);
    ShowDot();
  }
  void OnClick() {
    WordHuntEventTracking::LogBottomClickMissionTab();
    AudioEffectManager::Instance()->PlayTabChange();
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::QUEST));
  }

 private:
  void ShowDot() {
    const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests();
    const bool isNew = !Profile().isQuestTutDone;
    const bool hasMissionNews = QuestManager::IsUsed() && pack && (isNew || pack->IsCompleted());
    missionRedDot->SetActive(hasMissionNews || AskedByHome().hasWordHuntNews());
  }
  void OnNews(Message&) { ShowDot(); }
};
DESCRIBE(MissionButton) {
  field("missionRedDot", &MissionButton::missionRedDot).Required();
  field("icon", &MissionButton::icon).Required();
  field("wordHunt", &MissionButton::wordHunt).Required();
  method("OnClick", &MissionButton::OnClick);
}

// Tells at home how far the missions have come.
class MissionNews : public Component {
 public:
  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::UpdateQuest, this, &MissionNews::OnNews);
    MessageBus::Hear(MessageBusType::OnPopupClose, this, &MissionNews::OnNews);
    isWelcome_ = true;
    StartRoutine(Welcome());
  }

 private:
  void OnNews(Message&) {
    if (!isWelcome_) ShowProgress();
  }
  static void ShowProgress() {
    const Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
    const SV_Root& views = *SV_Root::Instance();
    const bool isFree =
        !screens.HasPopup() && !views.HavePopup() && !views.LoadingPopup() && !AskedByHome().isSurveyOpen();
    if (isFree && screens.CurrentScene() == Scenes::MergeSceneUI_3) QuestManager::Instance()->ShowNews();
  }
  Routine Welcome() {
    constexpr double kAfterGifts = 1.5;  // seconds; what they bring goes first
    co_await Seconds(kAfterGifts);
    isWelcome_ = false;
    ShowProgress();
  }

  bool isWelcome_ = false;
};
DESCRIBE(MissionNews) {}
