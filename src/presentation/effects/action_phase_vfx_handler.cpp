/*
 * Presents the song while the field waits for its first tap. Set-up stores the song and its cover,
 * then Present runs at once or, if the loading effect is still running, when that completes.
 * Present chooses between the animated disc, the plain album and nothing, and all three ways end
 * in TellVisualShown, which others can hear through OnVisualShown. The start of the game, or a
 * start in a checkpoint, slides the overlay out and switches this object off.
 */
#include "presentation/effects/action_phase_vfx_handler.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/offload_features_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/service_holder.h"
#include "playerdata/player_data_service.h"
#include "presentation/loading/loading_scene_vfx_handler.h"
#include "presentation/loading/song_cover.h"
#include "session/own_best.h"

// The refs marked Required are used below without a null check. The lists may stay empty, and the
// interval has its own default.
DESCRIBE(ActionPhaseVFXHandler) {
  using Handler = ActionPhaseVFXHandler;
  field("_mainSystem", &Handler::_mainSystem).Required();
  field("_albumArtSystem", &Handler::_albumArtSystem).Required();
  field("_shownInPlay", &Handler::_shownInPlay);
  field("_oldAlbumUI", &Handler::_oldAlbumUI).Required();
  field("_previousResultContent", &Handler::_previousResultContent).Required();
  field("_borderObjects", &Handler::_borderObjects);
  field("_previousScoreCounter", &Handler::_previousScoreCounter).Required();
  field("_starsAndCrowns", &Handler::_starsAndCrowns);
  field("_starItemInterval", &Handler::_starItemInterval);
  field("_overlayLayersAnimator", &Handler::_overlayLayersAnimator).Required();
}

namespace {

// A name's index here is also its index in _borderObjects, so both must keep the same order. The
// names are in lower case because the lookup lowers the song's type first.
constexpr std::string_view kDifficultyTable[] = {"easy", "normal", "hard", "expert", "master", "hell"};

// Held through PerRun and reached by a static method, so a listener needs no handler at hand to
// subscribe.
struct PhaseNews {
  Event<> visualShown;
};

// An empty list does nothing; the entries are not checked, so a list must hold no empty refs.
void SetActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
  for (const Ref<SceneObject>& object : objects) object->SetActive(isActive);
}

}  // namespace

Event<>& ActionPhaseVFXHandler::OnVisualShown() {
  return PerRun<PhaseNews>().visualShown;
}

// False only while the tutorial is still open and the onboarding hint is both included and
// enabled; a finished tutorial is enough for true.
bool ActionPhaseVFXHandler::CanAlbumVFXBeShown() {
  const auto& features = *OffloadFeaturesManager::Instance();
  return PlayerDataService::Instance()->isTutorialDone() ||
         !features.IsIncludedAndEnabled(OffloadFeatureType::OnboardingHintUIX);
}

void ActionPhaseVFXHandler::OnCreated() {
  _mainSystem->object().SetActive(false);
  _overlayLayersAnimator->object().SetActive(false);
  _oldAlbumUI->SetActive(false);
  // Hidden by alpha and not switched off, since AnimateLastPlayedResult brings it in by fading
  // that alpha from 0 to 1.
  _previousResultContent->alpha = 0;
}

void ActionPhaseVFXHandler::OnEnabled() {
  GamePlayCore& field = *GamePlayCore::Instance();
  field.OnGameSetUp.Add(this, &ActionPhaseVFXHandler::OnGameSetUp);
  field.OnGameStart.Add(this, &ActionPhaseVFXHandler::OnGameStart);
  TileStart::onBeginStartInCheckpoint().Add(this, &ActionPhaseVFXHandler::OnStartInCheckpoint);
  if (field.CanStart()) OnGameSetUp();  // this has come later
}

// Takes back what OnEnabled and OnGameSetUp have added. The loading event is removed even if it
// was never added, because the handler may be disabled while it still waits for it. The field and
// the sounds may be gone by now, hence the checks.
void ActionPhaseVFXHandler::OnDisabled() {
  TileStart::onBeginStartInCheckpoint().Remove(this, &ActionPhaseVFXHandler::OnStartInCheckpoint);
  LoadingSceneVFXHandler::OnLoadingVFXCompleted().Remove(this, &ActionPhaseVFXHandler::OnLoadingVFXCompleted);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false)) {
    field->OnGameSetUp.Remove(this, &ActionPhaseVFXHandler::OnGameSetUp);
    field->OnGameStart.Remove(this, &ActionPhaseVFXHandler::OnGameStart);
  }
  if (const Ref<AudioEffectManager> sounds = AudioEffectManager::Instance())
    sounds->StopActionPhaseBackgroundIdle();
}

void ActionPhaseVFXHandler::OnGameSetUp() {
  SetActive(_shownInPlay, false);
  // Must be stored before Present, which may read its difficulty for the border.
  _currentSongData = GlobalService::Instance()->CurrentSongPlay();
  ShowSongCover(_currentSongData, *_albumArtSystem);
  if (!LoadingSceneVFXHandler::IsRunning()) return Present(false);
  LoadingSceneVFXHandler::OnLoadingVFXCompleted().Add(this, &ActionPhaseVFXHandler::OnLoadingVFXCompleted);
}

// The idle sound is left out in one case: the album may not be shown and the hint is a video.
// Listeners are told at once where nothing is animated; otherwise PlayMainSystem tells them at its
// end. A new way out of this method has to tell them too, or whoever waits for OnVisualShown goes
// on waiting.
void ActionPhaseVFXHandler::Present(bool isAfterLoadingVFX) {
  const bool showsAlbum = CanAlbumVFXBeShown();
  constexpr int kVideo = 1;  // has a sound of its own
  if (showsAlbum || Orvane::Singleton::FeatureConfig()->OnboardingHint.Config()->OnboardingHintType != kVideo)
    AudioEffectManager::Instance()->PlayActionPhaseBackgroundIdle();
  if (!showsAlbum) return TellVisualShown();
  const auto& feature = Orvane::Singleton::FeatureConfig()->ActionPhaseVFX;
  if (feature.IsEnabled()) {
    if (feature.Config()->IsByDifficultyEnabled) ActivateBorderByDifficulty();
    StartRoutine(PlayMainSystem(isAfterLoadingVFX));
  } else {
    _oldAlbumUI->SetActive(true);
    TellVisualShown();
  }
}

// "Expert" is lowered to "expert", found at index 3, and lights the fourth border alone. An
// unknown name returns before anything is hidden and leaves the borders as they are. A known name
// beyond the end of the list hides them all.
void ActionPhaseVFXHandler::ActivateBorderByDifficulty() {
  const auto found = std::ranges::find(kDifficultyTable, ToLower(_currentSongData->typeSong));
  if (found == std::end(kDifficultyTable)) return;
  SetActive(_borderObjects, false);
  const size_t border = size_t(found - kDifficultyTable);
  if (border < _borderObjects.size()) _borderObjects[border]->SetActive(true);
}

// Without a loading effect before it, the disc waits one second; after one it comes at once. The
// overlay is started and then stopped at speed 0, so that its first picture already covers the
// scene during the wait. With four stars and crowns and the default interval, the end is told
// after 1 + 0.15 + 0.1 + 4 * 0.2 = 2.05 seconds.
Routine ActionPhaseVFXHandler::PlayMainSystem(bool isAfterLoadingVFX) {
  constexpr float kBeforeReveal = 1, kReveal = 0.15f;  // seconds
  _mainSystem->object().SetActive(true);
  _overlayLayersAnimator->object().SetActive(true);
  _overlayLayersAnimator->Play("Slide In");
  _overlayLayersAnimator->speed = 0;  // holds its first picture
  if (!isAfterLoadingVFX) co_await Seconds(kBeforeReveal);

  AudioEffectManager::Instance()->PlayActionPhaseSongDiscReveal();
  _mainSystem->Play();
  co_await Seconds(kReveal);
  _overlayLayersAnimator->speed = 1;
  co_await AnimateLastPlayedResult();
  TellVisualShown();
}

Routine ActionPhaseVFXHandler::AnimateLastPlayedResult() {
  constexpr float kFadeTime = 0.1f;
  const auto record = OwnBestOfPlay();
  // Stars and crowns share one row of items. A record with points but no score still counts as
  // played.
  const int points = record ? record->star + record->crown : 0;
  if (!record || (record->score <= 0 && points == 0)) co_return;  // never played
  const auto fade = [content = _previousResultContent.Get()](float alpha) { content->alpha = alpha; };
  TweenNumber(*_previousResultContent, 0, 1, kFadeTime, fade).SetEase(Ease::OutSine);
  co_await Seconds(kFadeTime);

  _previousScoreCounter->StartCountingUp(record->score);
  // More points than items would run past the list, so the rest are dropped. The last item shown,
  // and no other, is started with true.
  const int shown = std::min(points, int(_starsAndCrowns.size()));
  for (int i = 0; i < shown; ++i) {
    _starsAndCrowns[size_t(i)]->ActivateAndTween(i == shown - 1);
    co_await Seconds(_starItemInterval);
  }
}

void ActionPhaseVFXHandler::TellVisualShown() {
  // Set before the event, so a listener that asks IsVisualShown gets true, and one that comes too
  // late for the event can still read it.
  isVisualShown_ = true;
  OnVisualShown()();
}

void ActionPhaseVFXHandler::OnGameStart(int) {
  if (_overlayLayersAnimator->object().IsActive()) {
    // The overlay may still be held at speed 0 by PlayMainSystem; without this the slide out would
    // stand still.
    _overlayLayersAnimator->speed = 1;
    _overlayLayersAnimator->Play("Slide Out");
  }
  object().SetActive(false);
}
