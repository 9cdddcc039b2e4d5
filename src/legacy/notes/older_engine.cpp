/*
 * Answers questions of navigation, play and practice on behalf of the older engine. A start step
 * fills in the three answers; from then on FileOfField picks the scene file for a field, and falls
 * back to the field's usual name when the setting, the song or the mode does not fit.
 */
#include "catalogue/songs/config_song_data_item.h"
#include "charts/play_questions.h"
#include "engine/files/settings.h"
#include "legacy/home/welcome/tap_tutorial.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "navigation/navigation_questions.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// The door to the older note engine: the setting "songEngine" is "older", or "oldest" for the generation
// before. Songs then play there.

namespace {

using Orvane::Cantrels::InGameUIControllerSyncOp3;

// It knows no lessons and weeks, and no notes that are made from a sound.
bool CanPlay(const ConfigSongDataItem& song, GAME_PLAY_MODE mode) {
  const bool isKnownMode = mode == GAME_PLAY_MODE::NORMAL || mode == GAME_PLAY_MODE::TRIALTHEMES ||
                           mode == GAME_PLAY_MODE::ONLINE || IsChallenge(mode);
  const bool hasChart = song.GetTypeData() != ItemSongType::LOCAL_SONG &&
                        song.Types_S() != SongTypes::AUTO_GENERATED &&
                        song.GetMidiUrl().find("orvbp4") == std::string::npos;
  PlayerDataService& player = *PlayerDataService::Instance();
  return isKnownMode && hasChart && player.isTutorialDone() && !player.forceTutorial;
}

std::string FileOfField(Scenes field) {
  const std::string engine = Setting("songEngine");
  const GlobalService& session = *GlobalService::Instance();
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  const bool isOldest = engine == "oldest";
  // The song is tested before CanPlay reads it. With "older", GamePlay gives MainGameSyncOp3 and
  // another field OnlMainGameSyncOp3; with "oldest" the first stays the same and the other becomes
  // OnlMainGame.
  if ((!isOldest && engine != "older") || !song || !CanPlay(*song, session.playmode)) return GetName(field);
  return field == Scenes::GamePlay ? "MainGameSyncOp3" : isOldest ? "OnlMainGame" : "OnlMainGameSyncOp3";
}

[[maybe_unused]] const bool hasOlderEngine = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByNavigation().fileOfField = FileOfField;
  AskedByPlay().placeBonusBoxes = [] {
    if (const auto& field = InGameUIControllerSyncOp3::Instance()) field->ActiveBonusBoxEvent();
  };
  // The distance comes in tiles and GradeOf takes field units, so 0.5 becomes half of kHeight.
  // Both arguments get the same distance.
  AskedByPractice().GetModePerfect = [](float distance) {
    constexpr float kTile = Orvane::Cantrels::NoteBase::kHeight;
    return Orvane::Cantrels::NoteBase::GradeOf(distance * kTile, distance * kTile);
  };
});

}  // namespace
