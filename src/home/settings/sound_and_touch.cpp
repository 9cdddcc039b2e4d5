/*
 * Turns a click on the music or haptic switch into a changed setting and redraws the switch. A
 * click first writes the setting, then shows the result, then calls the subclass's hook with the
 * new value. ShowSwitches draws both switches without calling a hook, so a subclass can run it
 * without setting off what a click would.
 */
#include "home/settings/sound_and_touch.h"

#include "audio/audio_effect_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "gameplay/tiles/tile_base.h"

DESCRIBE(SoundAndTouch) {
  field("groupSoundOn", &SoundAndTouch::groupSoundOn);
  field("groupSoundOff", &SoundAndTouch::groupSoundOff);
  field("hapticBtn", &SoundAndTouch::hapticBtn).Required();
  field("hapticVS", &SoundAndTouch::hapticVS).Required();
  field("scrollContent", &SoundAndTouch::scrollContent).Required();
  method("OnSoundChange", &SoundAndTouch::OnSoundChange);
  method("OnHapticChange", &SoundAndTouch::OnHapticChange);
  method("ResetContentScrollView", &SoundAndTouch::ResetContentScrollView);
}

namespace {

HapticType HapticOfTiles() {
  return ConfigManager::Instance()->configsFrb->defaultConfig.hapticTileType;
}

}  // namespace

void SoundAndTouch::ShowSwitches() {
  ShowSound(AudioEffectManager::IsMusicOn());
  // Where the configuration gives tiles no haptics, there is nothing to switch on, so the whole
  // button is hidden.
  hapticBtn->SetActive(HapticOfTiles() != HapticType::None);
  ShowHaptic();
}

void SoundAndTouch::ShowSound(bool isOn) {
  for (const Ref<SceneObject>& part : groupSoundOn) part->SetActive(isOn);
  for (const Ref<SceneObject>& part : groupSoundOff) part->SetActive(!isOn);
}

void SoundAndTouch::OnSoundChange() {
  // The new value comes from the audio manager, not from the group now seen: with music on, isOn
  // is false and groupSoundOff appears.
  const bool isOn = !AudioEffectManager::IsMusicOn();
  AudioEffectManager::Instance()->SetMusicOn(isOn);
  ShowSound(isOn);
  OnSoundSwitched(isOn);
}

bool SoundAndTouch::ShowHaptic() {
  const bool isOn = Haptics::UserHapticSetting() != HapticType::None;
  hapticVS->SetState(isOn ? 1 : 0);
  return isOn;
}

// The switch shows what the setting reads back, not what was asked for.
void SoundAndTouch::OnHapticChange() {
  Haptics::SetUserHapticSetting(hapticVS->state() == 1 ? HapticType::None : HapticOfTiles());
  const bool isOn = ShowHaptic();
  OnHapticSwitched(isOn);
  // The sample pulse comes last, when the new setting is already in force, and only on switching
  // on.
  if (isOn) TileBase::Haptic();
}
