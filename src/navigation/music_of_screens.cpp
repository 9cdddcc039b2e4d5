// How the music follows the screens.
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"

namespace {

// None once the game is closing.
Ref<AudioEffectManager> Sounds() {
  return AudioEffectManager::Instance();
}

// The flag is never read; setting it is what adds the step before the game starts.
[[maybe_unused]] const bool musicOfScreensRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAudio().openScreen = [] {
    const auto scenes = Cantrels::SceneManager::Instance();
    // An empty name stands for no screen when the scene manager is gone.
    return scenes ? GetName(scenes->CurrentScene()) : std::string();
  };

  NavigationQuestions& asked = AskedByNavigation();
  asked.stopMusic = [] {
    // The manager is looked up at each call and not kept in the lambda, so a request that comes
    // while the game closes does nothing.
    if (const auto sounds = Sounds()) sounds->StopBG(true, false);
  };
  asked.playMenuMusic = [](float delay) {
    if (const auto sounds = Sounds()) sounds->PlayBGwithCache(nullptr, delay);
  };
  asked.playGoToGame = [] {
    if (const auto sounds = Sounds()) sounds->PlayGoToGame();
  };
  asked.resetSongPreview = [] {
    if (const auto previews = PlaySongPreviewManager::Instance()) previews->Reset();
  };
});

}  // namespace
