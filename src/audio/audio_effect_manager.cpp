/*
 * Readies what the menu music and the effects play through, and chooses the first music. OnCreated
 * makes the sources and takes over the player's music setting; OnFirstFrame sets _bgEffect to the
 * clip of the game config and lets a clip from a web address in the preferences take its place.
 * With such an address the music starts from a callback of the download, otherwise at once. Later
 * the message bus calls in for a forced start of the music and for changes of mood.
 */
#include "audio/audio_effect_manager.h"

#include "catalogue/assets/resources2.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"

using Norq::GameConfig::GameConfigManager;

// Text and member are tied by hand here, so renaming a member leaves its text as it was. Clips
// chosen at run time, such as _bgEffect, aren't in the list.
DESCRIBE(AudioEffectManager) {
  field("bgAu", &AudioEffectManager::bgAu);
  field("previewAu", &AudioEffectManager::previewAu);
  field("_audioSourcesPool", &AudioEffectManager::_audioSourcesPool);
  field("missNote", &AudioEffectManager::missNote);
  field("breakNote", &AudioEffectManager::breakNote);
  field("newBestScore", &AudioEffectManager::newBestScore);
  field("playGame", &AudioEffectManager::playGame);
  field("changeTab", &AudioEffectManager::changeTab);
  field("rubyEffect", &AudioEffectManager::rubyEffect);
  field("levelPopUp", &AudioEffectManager::levelPopUp);
  field("effectEndless", &AudioEffectManager::effectEndless);
  field("onlineWin", &AudioEffectManager::onlineWin);
  field("onlineDeath", &AudioEffectManager::onlineDeath);
  field("onlineWinResult", &AudioEffectManager::onlineWinResult);
  field("openBox", &AudioEffectManager::openBox);
  field("chestTapEffect", &AudioEffectManager::chestTapEffect);
  field("effectAddFriend", &AudioEffectManager::effectAddFriend);
  field("starCrownShow", &AudioEffectManager::starCrownShow);
  field("tutorialTile", &AudioEffectManager::tutorialTile);
  field("demographicClick", &AudioEffectManager::demographicClick);
  field("demographicUnClick", &AudioEffectManager::demographicUnClick);
  field("fsProgressionIncreaseSound", &AudioEffectManager::fsProgressionIncreaseSound);
  field("badge", &AudioEffectManager::badge);
  field("newRecord", &AudioEffectManager::newRecord);
  field("scoreCount", &AudioEffectManager::scoreCount);
  field("actionPhaseBackgroundIdle", &AudioEffectManager::actionPhaseBackgroundIdle);
  field("actionPhaseHandHint", &AudioEffectManager::actionPhaseHandHint);
  field("actionPhaseScoreCounter", &AudioEffectManager::actionPhaseScoreCounter);
  field("actionPhaseSongDiscReveal", &AudioEffectManager::actionPhaseSongDiscReveal);
  field("actionPhaseExplosionBuildup", &AudioEffectManager::actionPhaseExplosionBuildup);
  field("actionPhaseExplosionExplode", &AudioEffectManager::actionPhaseExplosionExplode);
  field("listChestOpenSongPackReward", &AudioEffectManager::listChestOpenSongPackReward);
  field("chestSoundEffect", &AudioEffectManager::chestSoundEffect);
  field("starAndCrowEffect", &AudioEffectManager::starAndCrowEffect);
  field("actionPhaseStarsCrowns", &AudioEffectManager::actionPhaseStarsCrowns);
}

void AudioEffectManager::OnCreated() {
  for (int i = 0; i < kUsualSources; ++i) AddSource();
  mute = !IsMusicOn();
  MessageBus::Subscribe(MessageBusType::ForceBGFromTut, this, &AudioEffectManager::OnForcePlayBG);
}

void AudioEffectManager::OnFirstFrame() {
  // Set before the download is asked for, so that there is music to fall back on when it fails or
  // brings no clip.
  _bgEffect = GameConfigManager::Shared().GameInfo->IdleBGM;
  if (const std::string url = preferences().GetText("Party_LoadingBGMUrl"); !url.empty()) {
    Resources2::Load_WebCache<AudioClip>(url)
        .Set_OnComplete(this,
                        [this](const Ref<AudioClip>& clip) {
                          if (clip) _bgEffect = clip;
                          // A song may have been asked for while the clip was on its way. That one
                          // goes first, and the new clip is just kept in _bgEffect.
                          if (!abtestSongClipBg) PlayIfWanted(_bgEffect);
                        })
        .Set_OnError(this, [this](const std::string&) { PlayIfWanted(_bgEffect); });
  } else {
    PlayIfWanted(_bgEffect);
  }
  MessageBus::Subscribe(MessageBusType::MoodChange, this, &AudioEffectManager::PlayMoodChangeSound);
}
