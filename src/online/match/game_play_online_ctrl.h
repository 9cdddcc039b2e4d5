#pragma once

#include "gameplay/loading/play_loading.h"
#include "navigation/screen_stack/ss_controller.h"
#include "online/match/online_handle_manager.h"
#include "session/global_service.h"

class SongCover;

// The screen on which players play against each other: brings the song, sets up the field, and hands over to
// the match.
class GamePlayOnlineCtrl : public SSController {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnKeyBack() override { olnManager->OnKeyBack(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPaused(bool paused) override;

  void ShowSample();

 private:
  void ShowSong(const SongRow& song);
  void OnSongLoaded(bool hasCome);
  void SetupGame();
  void OnHideOnlineResult(Message& message);
  void OnFakeLoading(Message& message);
  void OnReleaseGameplay(Message&);

  Ref<PlayLoading> loading;
  Ref<OnlineHandleManager> olnManager;
  Ref<GamePlayCore> coreGamePlay;
  Ref<SongCover> cover;
  Ref<TextOrv> songName, author, watchedName;
  Ref<SceneObject> fakeLoadingObj;  // while the watched player changes
  SongRow song_;
};
