/*
 * Ends a song: shows what was reached and starts what comes next. On its first frame the screen
 * either restarts the song at once or fills the panel and saves the player's data. The panel's
 * buttons then lead home, to the same song or to the next, and share isLeaving_, so that one press
 * decides. The present song and the settings for a replay come from GlobalService.
 */
#include "results/result_scene_controller.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "presentation/presentation_questions.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "session/run_result.h"

using Orvane::Cantrels::ResultSceneController;

DESCRIBE(EndPanel) {
  field("score", &EndPanel::score).Required();
  field("result", &EndPanel::result).Required();
  field("points", &EndPanel::points);
  method("Home", &EndPanel::Home);
  method("Replay", &EndPanel::Replay);
  method("NextSong", &EndPanel::NextSong);
  method("ShowSample", &EndPanel::ShowSample);
}
DESCRIBE(ResultSceneController) {
  base<SSController>();
  field("panel", &ResultSceneController::panel).Required();
}

// ---- The panel

void EndPanel::Show(int points_, int starsAndCrowns) {
  result->SetActive(true);
  score->SetText(std::to_string(points_));
  // Stars come before crowns, so 4 lights three stars and one crown.
  for (size_t i = 0; i < points.size(); ++i) points[i]->SetActive(int(i) < starsAndCrowns);
}

void EndPanel::Home() {
  // exchange returns the old value, so a second press, or one after another button has begun to
  // leave, opens nothing.
  if (!std::exchange(isLeaving_, true))
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
}

void EndPanel::Replay() {
  // Asked before isLeaving_ is set, because NextSong sets it itself and would turn back if it were
  // already true.
  if (!GlobalService::Instance()->CurrentSongPlay()) return NextSong();
  if (std::exchange(isLeaving_, true)) return;
  // The first brackets get the event, the second raise it, before the replay starts.
  ResultSceneController::OnReplayingSong()();
  ResultSceneController::ReplaySong();
}

void EndPanel::NextSong() {
  if (std::exchange(isLeaving_, true)) return;
  if (ConfigManager::Instance()->configSongData()) return PlayNext();
  // isLeaving_ stays set while the songs load, so presses in between don't count.
  Orvane::SongManager::SongManager::LoadMainSongList([this] { PlayNext(); }, this);
}

void EndPanel::PlayNext() {
  const auto table = ConfigManager::Instance()->configSongData();
  // Without songs the way is given up and the buttons work again. This also keeps the remainder
  // below from dividing by zero.
  isLeaving_ = table && !table->records.empty();
  if (!isLeaving_) return;
  const SongRow present = GlobalService::Instance()->CurrentSongPlay();
  const int place = present ? table->GetIndexSong(present->id) : 0;  // from 1
  // A place from 1 is also the index of the song after it: in a table of 3, place 2 gives index 2,
  // the third song, and place 3 gives 0, the first. Without a present song it is the first too.
  const SongRow next = table->records[size_t(place) % table->records.size()];
  StartPlay({.song = next, .themes = next->ActionPhase, .from = "result"});
}

// ---- The screen

namespace {
struct ResultNews {
  Event<> replaying;
};

// Here for its initialiser, which registers the step; the value itself isn't read.
[[maybe_unused]] const bool told = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByPresentation().replayingSong = [] { return &ResultSceneController::OnReplayingSong(); };
});
}  // namespace

Event<>& ResultSceneController::OnReplayingSong() {
  return PerRun<ResultNews>().replaying;
}

void ResultSceneController::ReplaySong() {
  const GlobalService& session = *GlobalService::Instance();
  StartPlay({.song = GlobalService::Instance()->CurrentSongPlay(),
             .themes = session.actionPhaseThemes,
             .mode = session.playmode,
             .from = session.songPlayFrom,
             .isReplay = true});
}

void ResultSceneController::OnFirstFrame() {
  SSController::OnFirstFrame();
  GlobalService& session = *GlobalService::Instance();
  if (session.isRestartSession) {
    // Returns before ProcessResult, so a restart shows no result and saves nothing here.
    session.CurrentSongPlayType = "restart";
    return ReplaySong();
  }
  ProcessResult();
  AudioEffectManager::Instance()->PlayBGwithCache();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
}

void ResultSceneController::OnKeyBack() {
  // While scenes change, the key does nothing. The leading colons are needed, because inside this
  // class Cantrels alone would mean Orvane::Cantrels.
  if (!::Cantrels::SceneManager::Instance()->IsWaiting()) panel->Home();
}

void ResultSceneController::ProcessResult() {
  // Without a run the panel isn't filled, yet the tutorial still counts as done and is saved.
  if (const auto run = LastRun()) panel->Show(run->score, run->stars + run->crowns);
  PlayerDataService& player = *PlayerDataService::Instance();
  player.SetIsTutorialDone(true);
  player.Save();
}
