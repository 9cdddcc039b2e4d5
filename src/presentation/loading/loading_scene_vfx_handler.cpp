/*
 * Runs the full-screen loading view as one routine, from the choice of a song to the end of its
 * closing animation. A single instance survives scene changes; messages and events call Show,
 * Restart or Leave on it. Show prepares the song, panel and background and hands over to Restart,
 * which puts the cover up and starts the routine anew. The routine waits for the panel's progress,
 * plays the ending and announces completion. Leave cuts it short, with the same announcement if it
 * was still running.
 */
#include "presentation/loading/loading_scene_vfx_handler.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "navigation/navigation_questions.h"
#include "navigation/project_constants.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/service_holder.h"
#include "playerdata/player_data_service.h"
#include "presentation/loading/song_cover.h"
#include "session/play_request.h"

DESCRIBE(LoadingSceneVFXHandler) {
  using Handler = LoadingSceneVFXHandler;
  field("_vfxRoot", &Handler::_vfxRoot).Required();
  field("_albumMask", &Handler::_albumMask).Required();
  field("_albumArtSystem", &Handler::_albumArtSystem).Required();
  field("_smallCovers", &Handler::_smallCovers).Required();
  field("_backgrounds", &Handler::_backgrounds);
  field("_loadingInfoPanel", &Handler::_loadingInfoPanel).Required();
  field("_mainSystem", &Handler::_mainSystem).Required();
  field("_mainAnimator", &Handler::_mainAnimator).Required();
  field("_loadingSnoozeDuration", &Handler::_loadingSnoozeDuration);
  field("_completeLoadingAnimationDuration", &Handler::_completeLoadingAnimationDuration);
}

namespace {

struct Overlay {
  Ref<LoadingSceneVFXHandler> instance;
  Event<> completed;
};
Overlay& overlay() {
  return PerRun<Overlay>();
}

// Six difficulty names share three backgrounds; the number is the index into _backgrounds.
constexpr std::pair<std::string_view, size_t> kDifficultyLabels[] = {
    {"easy", 0}, {"normal", 0}, {"hard", 1}, {"expert", 1}, {"master", 2}, {"hell", 2}};

}  // namespace

Event<>& LoadingSceneVFXHandler::OnLoadingVFXCompleted() {
  return overlay().completed;
}

bool LoadingSceneVFXHandler::IsRunning() {
  const Ref<LoadingSceneVFXHandler>& handler = overlay().instance;
  return handler && handler->_mainSystemPlayRoutine.IsRunning();
}

void LoadingSceneVFXHandler::OnCreated() {
  const auto feature = Orvane::Singleton::FeatureConfig()->LoadingScreenVFX;
  // Where the feature is off or another instance already holds the place, this object removes
  // itself before it registers anything here.
  if (!feature.IsEnabled() || overlay().instance) return Destroy(object());
  overlay().instance = this;
  _loadingScreenVFXFeature = feature.Config();
  KeepAcrossScenes(object());
  if (const Ref<SSSceneManager> stack = SSSceneManager::Instance())
    stack->onScreenFailed.Add(this, [this](const std::string&) { Leave(); });
  _vfxRoot->SetActive(false);
}

void LoadingSceneVFXHandler::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnMergeSceneShowLoading, this,
                   &LoadingSceneVFXHandler::MessageBus_OnMergeSceneShowLoading);
  MessageBus::Hear(MessageBusType::OnChangeScene, this, &LoadingSceneVFXHandler::OnChangeScene);
  OnReplayingSong().Add(this, &LoadingSceneVFXHandler::Show);
  LoadingInfoPanel::OnButtonHomeClicked().Add(this, &LoadingSceneVFXHandler::Leave);
  LoadingInfoPanel::OnButtonRetryClicked().Add(this, &LoadingSceneVFXHandler::Restart);
}
void LoadingSceneVFXHandler::OnDisabled() {
  OnReplayingSong().Remove(this, &LoadingSceneVFXHandler::Show);
  LoadingInfoPanel::OnButtonHomeClicked().Remove(this, &LoadingSceneVFXHandler::Leave);
  LoadingInfoPanel::OnButtonRetryClicked().Remove(this, &LoadingSceneVFXHandler::Restart);
}

bool LoadingSceneVFXHandler::IsHiddenOnTutorialSession() const {
  return !_isTutorialDone && !_loadingScreenVFXFeature->IsShownOnTutorial;
}

// ---- From the choice of a song on

// Another screen may have been opened since.
void LoadingSceneVFXHandler::MessageBus_OnMergeSceneShowLoading(Message&) {
  if (Cantrels::SceneManager::Instance()->IsFieldComing()) Show();
}

void LoadingSceneVFXHandler::Show() {
  // It has a cover of its own.
  if (AskedByNavigation().fileOfField(Scenes::GamePlay) != GetName(Scenes::GamePlay)) return;
  // Has to be set before the next line, which reads it: the view stays away only while the
  // tutorial isn't done and the configuration doesn't show it there.
  _isTutorialDone = PlayerDataService::Instance()->isTutorialDone();
  if (IsHiddenOnTutorialSession()) return;
  // Ends the run of a former song before its data and progress are replaced. No completion is
  // announced here, as the new run will bring it.
  StopMainSystemRoutine();
  _currentSongData = GlobalService::Instance()->CurrentSongPlay();
  _loadingInfoPanel->BeginSong();
  _vfxRoot->SetActive(true);
  _smallCovers->TrySetActive(_loadingScreenVFXFeature->IsSmallCoversEnabled);
  ActivateBackgroundByDifficulty();
  Restart();
}

void LoadingSceneVFXHandler::ActivateBackgroundByDifficulty() {
  if (!_currentSongData) return;
  // Compared in lower case: "Expert" finds "expert" with index 1, so only the second background is
  // on. An unknown name or a missing song leaves the backgrounds as they were.
  const std::string difficulty = ToLower(_currentSongData->typeSong);
  for (const auto& [name, shown] : kDifficultyLabels) {
    if (name != difficulty) continue;
    for (size_t i = 0; i < _backgrounds.size(); ++i) _backgrounds[i]->SetActive(i == shown);
  }
}

// After a retry this comes without BeginSong, so the panel keeps its text and progress while cover
// and animation start over.
void LoadingSceneVFXHandler::Restart() {
  StopMainSystemRoutine();
  ShowSongCover(_currentSongData, *_albumArtSystem);
  _mainSystemPlayRoutine = StartRoutine(PlayMainSystem());
}

Routine LoadingSceneVFXHandler::PlayMainSystem() {
  co_await Seconds(1);
  _albumMask->SetActive(true);
  _mainAnimator->Play("Begin Loading");
  _mainSystem->Play();
  co_await EndOfFrame();  // now there are particles
  _smallCovers->RandomUniqueCovers();
  // Passes at once if loading was done earlier. The view still takes its fixed times: with a
  // snooze of 0.5 and an ending of 1 that makes at least 2.5 seconds, counting the first one.
  co_await _loadingInfoPanel->WaitForLoadingProgress();
  // The bar gets as long to fill as the routine waits next, so it is meant to be full when the
  // ending starts.
  _loadingInfoPanel->FillBar(_loadingSnoozeDuration);
  co_await Seconds(_loadingSnoozeDuration);
  _mainAnimator->Play("Complete Loading");
  co_await Seconds(_completeLoadingAnimationDuration);
  DisposeMainSystem();
  _vfxRoot->SetActive(false);
  // Comes last, when the view is already put away, so listeners find it hidden.
  OnLoadingVFXCompleted()();
}

void LoadingSceneVFXHandler::DisposeMainSystem() {
  _mainSystem->Stop();
  // Stopping alone would leave the particles that are already out; clearing takes them away too.
  _mainSystem->Clear();
  _mainAnimator->Play("Neutral");
  _albumMask->SetActive(false);
}

void LoadingSceneVFXHandler::StopMainSystemRoutine() {
  // Without a running routine there is nothing to dispose of, which lets Show and Restart both
  // call this in a row.
  if (!_mainSystemPlayRoutine.IsRunning()) return;
  StopRoutine(_mainSystemPlayRoutine);
  DisposeMainSystem();
}

// ---- No song after all

void LoadingSceneVFXHandler::Leave() {
  // Must be asked before the routine is stopped, as afterwards it would be false and those waiting
  // would never hear. After a normal end it is false, so the news doesn't come twice.
  const bool isCutShort = IsRunning();
  StopMainSystemRoutine();
  _vfxRoot->SetActive(false);
  if (isCutShort) OnLoadingVFXCompleted()();  // nobody is to wait for it in vain
}

void LoadingSceneVFXHandler::OnChangeScene(Message& message) {
  // A message that names no scene counts as GamePlay and leaves the view up; another scene ends
  // it.
  if (message.data.Or(Scenes::GamePlay) != Scenes::GamePlay) Leave();
}
