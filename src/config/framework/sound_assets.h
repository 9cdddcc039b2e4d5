/*
 * Groups references to the clips played around a song, with AudioClip only declared so that users
 * needn't include the sound engine.
 */
#pragma once

#include "engine/object/ref.h"

namespace engine {
class AudioClip;
}

namespace Norq::GameConfig {

struct SFXSoundClass {
  engine::Ref<engine::AudioClip> StartBtnSound, MoodChangeOccurSound, SongFinishSound, ReviveCountDownSound,
      EndlessCountDownSound, BottomTapSound, ScreenTapSound;
};

// The sounds around the play.
struct ActionPhraseSoundSO {
  SFXSoundClass SFXSound;
};

}  // namespace Norq::GameConfig
