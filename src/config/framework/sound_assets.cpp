/*
 * Names the sound clips for reading from data; clip.h is included because the header only declares
 * AudioClip.
 */
#include "config/framework/sound_assets.h"

#include "engine/data/describe.h"
#include "engine/sound/clip.h"

using namespace Norq::GameConfig;

DESCRIBE(SFXSoundClass) {
  field("StartBtnSound", &SFXSoundClass::StartBtnSound);
  field("MoodChangeOccurSound", &SFXSoundClass::MoodChangeOccurSound);
  field("SongFinishSound", &SFXSoundClass::SongFinishSound);
  field("ReviveCountDownSound", &SFXSoundClass::ReviveCountDownSound);
  field("EndlessCountDownSound", &SFXSoundClass::EndlessCountDownSound);
  field("BottomTapSound", &SFXSoundClass::BottomTapSound);
  field("ScreenTapSound", &SFXSoundClass::ScreenTapSound);
}

DESCRIBE(ActionPhraseSoundSO) {
  // The clips lie one level down, in a block called "SFXSound", not directly in the asset.
  field("SFXSound", &ActionPhraseSoundSO::SFXSound);
}
