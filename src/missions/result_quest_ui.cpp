/*
 * Slides a sheet with the missions' bars in from above, moves the bars to the progress reached and
 * slides the sheet out again. OnSet parks it above the screen, OnAfterShow starts Play, and Play
 * ends in Leave, which announces DoneShowQuestPopup and closes. A flick upwards stops Play and
 * goes straight to Leave. playing_ holds the routine under way and is stopped before another
 * starts, so that two never move the sheet at once.
 */
#include "missions/result_quest_ui.h"

#include "ads/banner/banner_layout.h"
#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "missions/quest_manager.h"
#include "missions/quest_texts.h"
#include "navigation/scene_manager.h"

DESCRIBE(MissionBar) {
  field("bar", &MissionBar::bar).Required();
  field("name", &MissionBar::name).Required();
  field("CompleteProgress", &MissionBar::CompleteProgress).Required();
  field("Effect", &MissionBar::Effect).Required();
}
DESCRIBE(ResultQuestUI) {
  base<SVView>();
  field("missionProgresses", &ResultQuestUI::missionProgresses).Required();
  field("rectTransform", &ResultQuestUI::rectTransform).Required();
  method("ShowSample", &ResultQuestUI::ShowSample);
  method("ShowSampleLong", &ResultQuestUI::ShowSampleLong);
  method("ShowSampleEmpty", &ResultQuestUI::ShowSampleEmpty);
}

namespace {

constexpr float kSlides = 0.5f, kBarFills = 0.5f, kFlicked = 0.3f;  // seconds
constexpr double kPanelStays = 2;
constexpr float kFromTop = -20;
constexpr int kFullBar = 2;  // of the sounds for stars and crowns

}  // namespace

void MissionBar::OnCreated() {
  bar->changed.Add(this, &MissionBar::OnValueChanged);
}

// Hears of changes from the tween in Play, from Refresh and from the samples alike. The tick
// serves as memory: effect and sound come only when the bar is full while the tick is off, and a
// value below 1 takes the tick away again.
void MissionBar::OnValueChanged(float value) {
  const bool isFull = value >= 1;
  if (isFull && !CompleteProgress->IsActive()) {
    Effect->Play();
    AudioEffectManager::Instance()->PlayStarAndCrowSound(kFullBar);
  }
  CompleteProgress->SetActive(isFull);
}

void ResultQuestUI::OnCreated() {
  MessageBus::Subscribe(MessageBusType::UpdateQuestPack, this, &ResultQuestUI::OnNewPack);
}

// Above the screen, until it slides in.
void ResultQuestUI::OnSet(const Any&) {
  if (playing_.IsRunning()) return;  // it has come already
  KillTweens(*rectTransform);
  // With pivot 0 the sheet hangs by its lower edge, so all of it lies above its position.
  rectTransform->pivot.y = 0;
  rectTransform->position.y = TopBanner::BannerHeight();
}

void ResultQuestUI::OnAfterShow() {
  SVView::OnAfterShow();
  // A song may have begun while it was loaded.
  HoldsField(Cantrels::SceneManager::Instance()->CurrentScene()) ? OnClose() : Transition();
}

void ResultQuestUI::Transition() {
  StopRoutine(playing_);
  playing_ = StartRoutine(Play());
}

Routine ResultQuestUI::Play() {
  QuestManager& missions = *QuestManager::Instance();
  // Cleared before the first pause, so that progress made while the panel is up isn't wiped out
  // unseen.
  missions.isChanged = false;
  // A copy, because the routine pauses below and the profile may be replaced between two frames,
  // which would leave a pointer dangling.
  const QuestPack pack = missions.ListPlayerQuests() ? *missions.ListPlayerQuests() : QuestPack();
  for (size_t i = 0; i < missionProgresses.size(); ++i) {
    MissionBar& mission = *missionProgresses[i];
    mission.object().SetActive(i < pack.quests.size());
    if (i < pack.quests.size()) mission.name->SetPlainText(QuestName(pack.quests[i], false));
  }
  Slide(true, kSlides);
  co_await Seconds(kSlides);
  for (size_t i = 0; i < std::min(missionProgresses.size(), pack.quests.size()); ++i) {
    Slider& bar = *missionProgresses[i]->bar;
    const float reached = pack.quests[i].GetProgress();
    // A bar already in place costs neither sound nor time. With two bars to move the panel takes
    // 0.5 + 2 * 0.5 + 2 + 0.5 = 4 seconds.
    if (bar.Value() == reached) continue;
    AudioEffectManager::Instance()->PlayFSProgressionSound();
    TweenNumber(bar, bar.Value(), reached, kBarFills, [&bar](float value) { bar.SetValue(value); });
    co_await Seconds(kBarFills);
  }
  // Catches up on what was counted since the copy was taken.
  Refresh();
  co_await Seconds(kPanelStays);
  co_await Leave(kSlides);
}

void ResultQuestUI::Slide(bool isIn, float seconds) {
  UiRect& sheet = *rectTransform;
  KillTweens(sheet);
  // Starts from where the sheet is now, so a flick in the middle of sliding in turns it round
  // without a jump. x carries the pivot here, y the position.
  const Vec2 from{sheet.pivot.y, sheet.position.y};
  const Vec2 to = isIn ? Vec2{1, kFromTop} : Vec2{0, TopBanner::BannerHeight()};
  TweenNumber(sheet, 0, 1, seconds, [&sheet, from, to](float share) {
    sheet.pivot.y = std::lerp(from.x, to.x, share);
    sheet.position.y = std::lerp(from.y, to.y, share);
  });
}

Routine ResultQuestUI::Leave(float seconds) {
  Slide(false, seconds);
  co_await Seconds(seconds);
  MessageBus::Announce(Message(MessageBusType::DoneShowQuestPopup));
  OnClose();
}

void ResultQuestUI::OnDragStarted(const Touch& touch) {
  if (touch.position.y <= touch.start.y) return;
  StopRoutine(playing_);
  // Play is stopped, so the bars it hadn't come to yet are set here at once.
  Refresh();
  playing_ = StartRoutine(Leave(kFlicked));
}

void ResultQuestUI::Refresh() {
  const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests();
  if (!pack) return;
  for (size_t i = 0; i < std::min(missionProgresses.size(), pack->quests.size()); ++i) {
    missionProgresses[i]->bar->SetValue(pack->quests[i].GetProgress());
    missionProgresses[i]->name->SetPlainText(QuestName(pack->quests[i], false));
  }
}

// ---- Samples

void ResultQuestUI::ShowBars(const std::vector<std::string>& names, const std::vector<float>& values) {
  // Puts the sheet at its final place without a routine, so it stays there. values needs an entry
  // for each name that gets a bar.
  StopRoutine(playing_);
  KillTweens(*rectTransform);
  rectTransform->pivot.y = 1;
  rectTransform->position.y = kFromTop;
  for (size_t i = 0; i < missionProgresses.size(); ++i) {
    missionProgresses[i]->object().SetActive(i < names.size());
    if (i >= names.size()) continue;
    missionProgresses[i]->name->SetPlainText(names[i]);
    missionProgresses[i]->bar->SetValue(values[i]);
  }
}
void ResultQuestUI::ShowSample() {
  const auto name = [](QuestType type, float count) {
    return QuestName({.questType = type, .requirement = count}, false);
  };
  ShowBars({name(QuestType::PlaySong, 2), name(QuestType::CollectStar, 3), name(QuestType::Wishlist, 1)},
           {1, 0.67f, 0});
}
void ResultQuestUI::ShowSampleLong() {
  ShowBars({"Twelve variations on Ah! vous dirai-je, maman", "1234567", "Three crowns"}, {1, 1, 1});
}
void ResultQuestUI::ShowSampleEmpty() {
  ShowBars({"A"}, {0});
}
