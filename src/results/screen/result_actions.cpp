// What the buttons of the result screen do.

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "presentation/presentation_questions.h"
#include "results/screen/result_scene_controller.h"
#include "session/global_service.h"
#include "session/play_request.h"

namespace {
struct ReplayNews {
  Event<> replaying;
};

[[maybe_unused]] const bool tellsPresentation = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByPresentation().replayingSong = [] { return &Orvane::Cantrels::ResultSceneController::OnReplayingSong(); };
});
}  // namespace

namespace Orvane::Cantrels {

Event<>& ResultSceneController::OnReplayingSong() {
  return PerRun<ReplayNews>().replaying;
}

bool ResultSceneController::Leave() {
  if (std::exchange(isLeaving_, true)) return false;
  if (SV_Root::IsInstanceValid()) SV_Root::Instance()->CloseAllView(quillet::sv2::TypeView::OVERLAY);
  return true;
}

// ---- The same song

void ResultSceneController::ReplaySong() {
  GlobalService& session = *GlobalService::Instance();
  AudioEffectManager::Instance()->PlayGoToGame();
  StartPlay({.song = session.CurrentSongPlay(),
             .themes = session.actionPhaseThemes,
             .mode = session.playmode,
             .from = session.songPlayFrom,
             .isReplay = true});
}

void ResultSceneController::OnReplayClick() {
  GlobalService& session = *GlobalService::Instance();
  if (!session.CurrentSongPlay()) return NextSong();
  if (!Leave()) return;
  session.CurrentSongPlayType = "replay";
  Orvane::Utils::AnalyticsHelper::Instance().LogSongClick(session.CurrentSongPlay(), "normal");
  OnReplayingSong()();
  ReplaySong();
}

// ---- The next one

void ResultSceneController::NextSong() {
  if (!Leave()) return;
  if (ConfigManager::Instance()->configSongData()) return PlayNext();
  Orvane::SongManager::SongManager::LoadMainSongList([this] { PlayNext(); }, this);
}

void ResultSceneController::PlayNext() {
  const auto table = ConfigManager::Instance()->configSongData();
  isLeaving_ = table && !table->records.empty();
  if (!isLeaving_) return;
  GlobalService& session = *GlobalService::Instance();
  const SongRow present = session.CurrentSongPlay();
  const int place = present ? table->GetIndexSong(present->id) : 0;  // from 1
  const SongRow next = table->records[size_t(place) % table->records.size()];
  session.detailedSongLocation = GlobalService::GetDetailSongLoc(1, "");
  session.CurrentSongPlayType = "next_result";
  Orvane::Utils::AnalyticsHelper::Instance().LogSongClick(next, "normal");
  StartPlay({.song = next, .themes = next->ActionPhase, .from = "next_btn"});
}

// ---- Home

void ResultSceneController::Menu() {
  if (!Leave()) return;
  // Tables of another mode may be on their way. Now is a calm moment to read them.
  if (LazyConfigLoader::IsInstanceValid() && LazyConfigLoader::Instance()->IsUsingLazyConfigLoader)
    LazyConfigLoader::Instance()->SetIsStartLazyLoading(true);
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
}

void ResultSceneController::OnKeyBack() {
  if (!::Cantrels::SceneManager::Instance()->IsWaiting()) Menu();
}

}  // namespace Orvane::Cantrels
