/*
 * Shows emotions through an animator, on request or by the place a player holds. ShowEmotion
 * switches the animator on and restarts the showing time, and Tick2 hides it when that time is up.
 * Tick runs the cooldowns, counts the time in a place and can call ShowEmotion itself.
 */
#include "online/match/emotions.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"

DESCRIBE(EmotionComponent) {
  // Only the set lengths of time are described; the running timers beside them are not.
  field("PassCooldown", &EmotionComponent::PassCooldown);
  field("FirstPlaceCooldown", &EmotionComponent::FirstPlaceCooldown);
  field("NotFirstPlaceCooldown", &EmotionComponent::NotFirstPlaceCooldown);
  field("TimeInFirstPlace", &EmotionComponent::TimeInFirstPlace);
  field("TimeNotInFirstPlace", &EmotionComponent::TimeNotInFirstPlace);
}
DESCRIBE(EmotionGFXComponent) {
  field("animator", &EmotionGFXComponent::animator).Required();
}
DESCRIBE(Emotes) {}

namespace {

constexpr float ShowTime = 2;

struct Mood {
  const char *trigger, *reportedAs;
};
// Indexed by the value of EmotionType, so the rows must keep the order of that enum. A type beyond
// the table sets no trigger and reports nothing.
constexpr Mood kMoods[] = {{"Cry", "sad"}, {"Smile", "happy"}, {"Comon", "comeon"}, {"Angry", "angry"}};

bool HasEmotions() {
  return ABTestManager::Instance()->ABTestNextEvolution().isUsingEmoticon;
}

}  // namespace

void EmotionSystem::Hide() {
  isShow = false;
  emotionGfxComp->animator->object().SetActive(false);
}

void EmotionSystem::ShowEmotion(EmotionType type, bool isPass) {
  if (!HasEmotions()) return Hide();
  emotionGfxComp->animator->object().SetActive(true);
  isShow = true;
  CurrentShowTime = 0;
  if (size_t(type) < std::size(kMoods)) {
    const Mood& mood = kMoods[size_t(type)];
    emotionGfxComp->animator->SetTrigger(mood.trigger);
    Orvane::Utils::AnalyticsHelper::Instance().LogEmoSent(mood.reportedAs);
  }
  if (isPass) emotionComp->CurrentPassCooldown = emotionComp->PassCooldown;
}

void EmotionSystem::ShowDieEmotion() {
  ShowEmotion(Dice().Value() <= 0.5f ? EmotionType::Angry : EmotionType::Cry, true);
}

void EmotionSystem::UpdateSid(const std::string& sid, int rank) {
  Rank = rank;
  // A new rank for the same sid leaves RankTimer running; only another sid starts it from 0.
  if (emotionComp->CurrentSid == sid) return;
  emotionComp->CurrentSid = sid;
  emotionComp->RankTimer = 0;
}

void EmotionSystem::Tick(float seconds) {
  EmotionComponent& timers = *emotionComp;
  for (float* const left :
       {&timers.CurrentFirstPlaceCD, &timers.CurrentPassCooldown, &timers.CurrentNotFirstPlaceCD}) {
    // May end a little below zero: 0.01 less 0.02 gives -0.01, which counts as over just like 0.
    if (*left > 0) *left -= seconds;
  }
  const bool isFirst = Rank == 1;
  const float due = isFirst ? timers.TimeInFirstPlace : timers.TimeNotInFirstPlace;
  // A reference, so the cooldown set after showing goes to the same place that was tested.
  float& cooldown = isFirst ? timers.CurrentFirstPlaceCD : timers.CurrentNotFirstPlaceCD;
  if (timers.RankTimer >= due) return;
  timers.RankTimer += seconds;
  if (timers.RankTimer < due || cooldown > 0) return;
  ShowEmotion(isFirst ? EmotionType::Laughing : EmotionType::Comon, false);
  cooldown = isFirst ? timers.FirstPlaceCooldown : timers.NotFirstPlaceCooldown;
  timers.RankTimer = 0;
}

void EmotionSystem::Tick2(float seconds) {
  if (!isShow) return;
  CurrentShowTime += seconds;
  if (CurrentShowTime >= ShowTime) Hide();
}
