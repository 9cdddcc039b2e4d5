// Where the player goes when the game is ready.

#include "ads/ads_helper_v2.h"
#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "liveops/notifications/notification_deep_link.h"
#include "liveops/visit/require_update_popup.h"
#include "navigation/scene_manager.h"
#include "onboarding/first_song.h"
#include "onboarding/lesson/first_lesson.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "startup/splash_scene_ugui.h"

using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr size_t kSongsOfAPlayer = 2;  // who has so many knows the game

AnalyticsHelper& Analytics() {
  return AnalyticsHelper::Instance();
}

void OpenHome() {
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
}

}  // namespace

void SplashSceneUGUI::EnterGame() {
  // The first scene is chosen in here, before those who listen for the end of loading are told.
  SplashScreenFinished();
  OnGameFinishedLoading()();
}

void SplashSceneUGUI::SplashScreenFinished() {
  if (IsNewUser()) {
    // Saved at once, so a new player's count of song starts begins at zero even if the game closes
    // soon.
    preferences().SetInt(PreferenceKey::kSongStarts, 0);
    preferences().Save();
  }
  if (AdsHelperV2::Instance()->EnableBanner())
    MessageBus::Announce(Message(MessageBusType::SplashSceneClose));
  CheckSession();
  splashFinishOK();
}

void SplashSceneUGUI::splashFinishOK() {
  if (IsNewUser()) {
    Analytics().LogNormalAnalytic("FN New User");
    Analytics().LogNormalAnalytic("FN Loading End");
    Analytics().DelayLog("FN Game Start");
  }
  if (ConfigManager::Instance()->configs->USING_CODE_ONOFF_MULTI_TOUCH) SetMultiTouch(false);
  Cantrels::SceneManager::Instance()->LoadMenuFirst({});
  CheckShowIntro();
  // Called after CheckShowIntro, which has by then settled the first destination.
  NotificationDeepLink::Activate();
}

// Picks between the first song and the game. New players, and those whose first song is still
// waiting, get the song even if the tutorial is marked as done, because that question comes first.
void SplashSceneUGUI::CheckShowIntro() {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (IsNewUser() || player.IsFirstSongWaiting()) return ShowFirstSong();
  if (player.isTutorialDone()) return GotoGame();
  // Covers a player whose tutorial mark is missing: with two songs in the data the mark is set and
  // the game opens, with one song the data is cleared and the first song comes again.
  if (Profile().SongData().size() >= kSongsOfAPlayer) {
    player.SetIsTutorialDone(true);
    return GotoGame();
  }
  player.ClearSongData();
  // The cleared data is saved before the first song begins, so the two don't depend on a later
  // save.
  player.ForceSave(true);
  ShowFirstSong();
}

// Several songs open the onboarding scene, where one can be chosen or followed by others; a single
// song starts directly, and an empty list must still lead somewhere, so home opens.
void SplashSceneUGUI::ShowFirstSong() {
  const std::vector<SongRow> songs = FirstLesson::Songs();
  if (songs.size() > 1) return Cantrels::SceneManager::Instance()->OpenScene(Scenes::OnBoarding);
  if (!songs.empty()) return StartFirstSong(songs.front());
  LogError("There is no tutorial song: the player begins at home");
  OpenHome();
}

// Whoever follows a link begins there; a new version is offered at home, and the link waits for that.
void SplashSceneUGUI::GotoGame() {
  const auto updates = RequireUpdatePopupHandler::Instance();
  // The order matters: with an optional update neither link check runs. Otherwise the startup
  // scene is tried only if no song was started, and home opens only if both return false.
  if (updates->IsOptionalUpdate() ||
      (!NotificationDeepLink::CheckPlaySong() && !NotificationDeepLink::CheckStartupScene()))
    OpenHome();
}

// False tells the caller that nothing was started and another destination is needed. That covers
// an id of -1, a song list that isn't loaded and an id that the list doesn't know.
bool SplashSceneUGUI::CheckPlaySong(int id) {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (id == -1 || !songs) return false;
  const SongRow song = songs->GetSongDataItemById(id);
  if (!song) {
    LogInfo("-----> songData is null: " + std::to_string(id) + " ---> Continue go to game!");
    return false;
  }
  StartPlay({.song = song, .themes = "DEFAULT", .from = "notisong", .right = PlayRight::Makers});
  return true;
}

void SplashSceneUGUI::ShowTutorial() {
  LogError("Are you here' ShowTutorial;");
  // Takes the first record, so the song list has to be loaded and must not be empty.
  const SongRow song = ConfigManager::Instance()->configSongData()->records.front();
  GlobalService::Instance()->SetSongToPlay(song, song->ActionPhase, GAME_PLAY_MODE::NORMAL, "");
  OpenHome();
}
