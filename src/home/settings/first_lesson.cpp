/*
 * Sends the player back into the tutorial and brings them out of it again. PlayFirstLessonAgain
 * picks the song, sets the tutorial state and starts play; ReturnFromFirstLesson clears that state
 * and opens the settings the player came from. The two meet in PlayerDataService, whose
 * forceTutorial decides whether a return has anything to do.
 */
#include "home/settings/first_lesson.h"

#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "home/kids/kid_mode_profile_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"

namespace {

// The tutorial may teach with another version of the first song.
SongRow SongOfFirstLesson() {
  const ConfigManager& tables = *ConfigManager::Instance();
  const auto songs = tables.configSongData();
  // No songs at all gives a null row, which the caller has to check.
  if (!songs || songs->isEmpty()) return nullptr;
  const SongRow first = songs->records.front();
  if (!tables.configsFrb->tutorialFlow().newSong1m) return first;
  const auto& lesson = tables.configTutorialSongData;
  if (!lesson || lesson->isEmpty()) return first;
  // The tutorial's version is found by the id of the first song. If that id is missing there, the
  // first tutorial record is used rather than the catalogue's song.
  if (const SongRow taught = lesson->GetSongDataItemById(first->id)) return taught;
  LogError("this first song not exist in tutorial data");
  return lesson->records.front();
}

}  // namespace

void PlayFirstLessonAgain(const std::string& from) {
  const SongRow song = SongOfFirstLesson();
  // Checked before anything is changed, so a failure leaves the player out of the tutorial.
  if (!song) return LogError("There is no song for the first lesson");
  PlayerDataService::Instance()->SetTutorialState(true);
  GlobalService::Instance()->CurrentSongPlayType = from;
  StartPlay({.song = song, .themes = song->ActionPhase, .from = from, .right = PlayRight::Makers});
  MessageBus::Announce(Message(MessageBusType::UserProfileClose));
  preferences().SetInt(PreferenceKey::kIsLessonForced, 1);
  preferences().Save();
}

void ReturnFromFirstLesson() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // An ordinary way home stops here, without opening the settings.
  if (!player.forceTutorial) return;
  player.SetTutorialState(false);
  // Kid mode has its settings in a screen of its own, on another stack than the usual profile
  // popup.
  if (ABTestManager::Instance()->IsInKidMode()) {
    SV_Root::Instance()->LoadScreen("KidModeProfilePopup", KidModeProfilePopupData{.showSetting = true});
  } else {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UserProfilerPopup, true);
  }
  MessageBus::Announce(Message(MessageBusType::ForceBGFromTut));
}
