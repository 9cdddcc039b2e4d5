/*
 * Plays a song, or a preview of one, for an action that names it by id. Both kinds share one
 * search, used first to validate the parameter and again on execution, so nothing found earlier is
 * kept between the two. Each Execute answers through one of its two reactions. The unlocking
 * variant lets the plain play run to its answer first and gives the song afterwards.
 */
#include "actions/actions.h"
#include "analytics/analytics_helper.h"
#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/play_request.h"

DESCRIBE(Orvane::ActionSystem::APlaySongData) {
  field("songID", &Orvane::ActionSystem::APlaySongData::songID);
}
DESCRIBE(Orvane::ActionSystem::APlaySongPreviewData) {
  field("songId", &Orvane::ActionSystem::APlaySongPreviewData::songId);
}

namespace Orvane::ActionSystem {
namespace {

// By number or content id; none, with the reason in the log, when there is no such song.
SongRow FindSong(const std::string& id) {
  if (!ConfigManager::Instance()->configSongData()) {
    LogInfo("[AS] null config songdata");
    return nullptr;
  }
  const SongRow song = id.empty() ? nullptr : AskedByProfile().findSong(id);
  if (!song) LogInfo("[AS] not found song with id:" + id);
  return song;
}

// The scene on screen may not hold a field yet while one is already coming, so both are tested.
// Without a scene manager nothing can be played.
bool CanPlay() {
  using ::Cantrels::SceneManager;
  if (!SceneManager::IsInstanceValid()) return false;
  const SceneManager& screens = *SceneManager::Instance();
  return !HoldsField(screens.CurrentScene()) && !screens.IsFieldComing();
}

}  // namespace

bool APlaySong::IsParamValid() const {
  return param && FindSong(param->songID);
}

void APlaySong::Execute(const Reaction& success, const Reaction& fail) {
  const SongRow song = param ? FindSong(param->songID) : nullptr;
  if (!song || !CanPlay()) return fail();
  // Logged before the play is started, so a click whose play then fails is counted too, while one
  // refused by CanPlay is not.
  Utils::AnalyticsHelper::Instance().LogSongClick(song, "normal");
  CloseTemplates();
  const PlayRequest play{
      .song = song, .themes = song->ActionPhase, .from = placement, .right = PlayRight::Makers};
  StartPlay(play) ? success() : fail();
}

// The song is the player's whatever comes of the play.
void APlaySongAndUnlock::Execute(const Reaction& success, const Reaction& fail) {
  if (!whoPlays().IsGrownUp()) return fail();
  APlaySong::Execute(success, fail);
  // The base Execute answers only through the reactions and also returns here after a failure, so
  // both the parameter and the song are tested anew.
  const SongRow song = param ? AskedByProfile().findSong(param->songID) : nullptr;
  if (!song) return;
  SongGift{.songs = {song}}.Give(UNLOCK_METHOD::ACTION_REWARD_SONG);
  // Saving follows the gift, so that the gift is part of what is saved.
  PlayerDataService::Instance()->ForceSave(true);
}

bool APlaySongPreview::IsParamValid() const {
  return param && FindSong(param->songId);
}

void APlaySongPreview::Execute(const Reaction& success, const Reaction& fail) {
  const SongRow song = param ? FindSong(param->songId) : nullptr;
  if (!song) return fail();
  PlaySongPreviewManager::Instance()->PlayPreview(song);
  success();
}

}  // namespace Orvane::ActionSystem
