/*
 * Offers a run from the song's saved checkpoint and starts it on a tap. When enabled, the tile
 * looks up the current song's record and then its checkpoint, and hides itself unless both
 * qualify. Otherwise it keeps a copy of the checkpoint with the star count rounded down. A tap
 * works from that copy alone: it reports the start, then gives the copy to the field together with
 * a callback.
 */
#include "gameplay/tiles/start/tile_start_check_point.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "ui/buttons.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(TileStartCheckPoint) {
  base<TileStart>();
  field("starState", &TileStartCheckPoint::starState);
}

namespace {
constexpr const char* kStartState = "start";
}

// Rounds down to the end of a finished round: 4 gives 3, 5 stays 5, and 7 gives 6.
int TileStartCheckPoint::ClampCheckpointToEndLoop(int star) {
  if (star < MIN_STAR_CHECKPOINT) return -1;
  return star >= 6 ? 6 : star == 5 ? 5 : 3;
}

void TileStartCheckPoint::SetSortingLayer(const SceneObject& root, std::string_view layer) {
  // The root's own renderer is left alone. A child without a renderer is still searched for drawn
  // objects below it.
  for (SceneObject* const child : root.children()) {
    if (auto* const drawn = child->Get<Renderer>()) drawn->SetSortingLayer(layer);
    SetSortingLayer(*child, layer);
  }
}

// Flick tiles go on wearing the look of the start tile beside it.
void TileStartCheckPoint::OnCreated() {
  object().GetOrAdd<SpriteButton>();
  visualState = object().Get<VisualState>();
}

void TileStartCheckPoint::OnEnabled() {
  TileStart::OnEnabled();
  PlayerDataService& player = *PlayerDataService::Instance();
  const std::shared_ptr<ConfigSongDataItem> song = GlobalService::Instance()->CurrentSongPlay();
  const auto record = player.GetSongData(song.get());
  if (player.forceTutorial || !record || record->star + record->crown <= 0) return object().SetActive(false);
  // It takes its lane once the song's checkpoint is known.
  Show(Profile().GetSongCheckpoint(song->GetCorrectSongId()));
}

void TileStartCheckPoint::Show(const CheckpointDataModel* checkpoint) {
  if (!checkpoint || checkpoint->star < MIN_STAR_CHECKPOINT) return object().SetActive(false);
  checkpointData = *checkpoint;
  checkpointData->star = ClampCheckpointToEndLoop(checkpoint->star);
  checkpointType = kStartState;
  if (visualState) visualState->SetState(checkpointType);
  if (starState) starState->SetState(std::to_string(checkpointData->star));
}

void TileStartCheckPoint::OnPointerClick(const Touch&) {
  GlobalService& session = *GlobalService::Instance();
  // A tap ends the onboarding even when the checks below refuse the start. Clearing the flag keeps
  // the next tap from announcing it again.
  if (session.isSkipCheckPointOnboarding) {
    MessageBus::Announce(Message(MessageBusType::SkipCheckPointOnboardingDone, false));
    session.isSkipCheckPointOnboarding = false;
  }
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!checkpointData || !field->CanStart() || !field->MayBegin()) return;
  const int star = checkpointData->star, score = checkpointData->score;
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "song_start_checkpoint", {{"for", checkpointType}, {"count", std::to_string(star) + "star"}});
  LogEventSongPlayed(false);
  onBeginStartInCheckpoint()(star, score);
  // The callback holds copies of both numbers and not the tile, so it needs nothing of the tile
  // when it runs.
  field->StartSkipGameToCheckPoint(*checkpointData, [star, score] { onStartInCheckPoint()(star, score); });
}
