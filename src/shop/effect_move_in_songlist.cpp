/*
 * Listens for the message that a bought song is left for later, and answers with a sound and a
 * short swell of one object.
 */
#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"

// Shows where a song went that was bought and isn't played now.
class EffectMoveInSonglist : public Component {
 public:
  Ref<SceneObject> anim;

  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::PlayEffectShopBuySong, this, &EffectMoveInSonglist::Run);
  }

 private:
  void Run(Message&) {
    constexpr float kSwells = 1.5f, kTakes = 0.35f;  // seconds
    AudioEffectManager::Instance()->PlayRubyEffect();
    // A second message may come within the 0.35 seconds. Without this the earlier tween would go
    // on changing the same scale.
    KillTweens(*anim);
    anim->SetLocalScale(kSwells);
    TweenScale(*anim, 1, kTakes);
  }
};

DESCRIBE(EffectMoveInSonglist) {
  field("anim", &EffectMoveInSonglist::anim).Required();
}
