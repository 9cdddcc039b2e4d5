/*
 * Checks a request to play and, if it passes, hands it to the session and then to the scene
 * manager. StartPlay makes its three refusals before it changes any state, so a false answer
 * leaves the session as it was. SameSongAgain builds a request from what the session still holds.
 */
#include "session/play_request.h"

#include "catalogue/songs/config_song_data_item.h"
#include "navigation/scene_manager.h"
#include "playerdata/double_experience.h"
#include "playerdata/play_rules.h"
#include "services/permissions.h"
#include "session/global_service.h"
#include "session/song_lock.h"

bool MayPlay(const PlayRequest& request) {
  // The lock is asked last, only if neither a replay, a right nor the mode's rules already let the
  // song begin.
  return request.isReplay || request.right != PlayRight::None || !RulesOf(request.mode).needsOpenSong ||
         checkSongUnlock(*request.song);
}

bool StartPlay(PlayRequest request) {
  if (!request.song) {
    LogError("StartPlay without a song");
    return false;
  }
  if (!MayPlay(request)) {
    LogInfo("Closed, and not played: " + request.song->songName);
    return false;
  }
  const auto session = GlobalService::Instance();
  const auto screens = Cantrels::SceneManager::Instance();
  // A second tap while the field is opening must not replace the song that is on its way.
  if (screens->IsFieldComing()) {
    LogInfo("Another song is on its way: " + request.song->songName);
    return false;
  }
  DoubleExperience::Instance().BeginPlay();
  if (request.isReplay) {
    session->ResetDataForNewGame();
    screens->SetSmoothChangeToMainGameRepLay(std::move(request));
  } else {
    session->isInChartList = request.from == "ChartList";
    // The session copies its choice first, because the request is moved away on the next line.
    session->SetSongToPlay(request.song, request.themes, request.mode, request.from);
    screens->SetSmoothChangeToMainGame(std::move(request));
  }
  return true;
}

PlayRequest SameSongAgain() {
  GlobalService& session = *GlobalService::Instance();
  // The right stays None; MayPlay lets a replay through without one.
  return {.song = session.CurrentSongPlay(),
          .themes = session.actionPhaseThemes,
          .mode = session.playmode,
          .from = session.songPlayFrom,
          .isReplay = true};
}

namespace {
struct ReplayNews {
  Event<> replaying;
};
}  // namespace

Event<>& OnReplayingSong() {
  return PerRun<ReplayNews>().replaying;
}

void AskToKeepSongs(std::function<void()> then) {
  if (permissions().isAnswered) return then();
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ConfirmPermission, std::move(then));
}
