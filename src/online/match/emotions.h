#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"

// What players of a match show each other, also over the wire.
enum class EmotionType : int32_t { Cry, Laughing, Comon, Angry };

// When a place shows a mood by itself, in seconds.
class EmotionComponent : public Component {
 public:
  float PassCooldown = 4;         // after one for a new place, a loss or a message
  float FirstPlaceCooldown = 12;  // after one for staying in front
  float NotFirstPlaceCooldown = 12;
  float TimeInFirstPlace = 8, TimeNotInFirstPlace = 10;  // until then

  std::string CurrentSid;  // whose place it is
  float CurrentPassCooldown = 0, CurrentFirstPlaceCD = 0, CurrentNotFirstPlaceCD = 0;
  float RankTimer = 0;
};

class EmotionGFXComponent : public Component {
 public:
  Ref<Animator> animator;  // its object is active while a mood is shown
};

// The moods of one place.
class EmotionSystem {
 public:
  EmotionSystem(EmotionComponent& timers, EmotionGFXComponent& picture)
      : emotionComp(timers), emotionGfxComp(picture) {}

  int Rank = 0;  // 1 leads

  void ShowEmotion(EmotionType type, bool isPass);
  void ShowDieEmotion();
  void UpdateSid(const std::string& sid, int rank);
  bool MayPass() const { return emotionComp->CurrentPassCooldown <= 0; }
  void Tick(float seconds);   // while the player plays
  void Tick2(float seconds);  // always: each mood goes by itself

 private:
  void Hide();

  Ref<EmotionComponent> emotionComp;
  Ref<EmotionGFXComponent> emotionGfxComp;
  bool isShow = false;
  float CurrentShowTime = 0;
};

// Hides itself once there is nobody to send a mood any more.
class Emotes : public Component {
 public:
  void OnEnabled() override { MessageBus::Hear(MessageBusType::StopAllEmotes, this, &Emotes::OnStop); }

 private:
  void OnStop(Message&) { object().SetActive(false); }
};
