/*
 * Lets the field play on by itself after the player's loss, under the score of another player.
 * StartSpectatorMode leads, after a short wait the first time, to GoOn, which catches up the time
 * since timeDie and turns autoplay on. Watch picks a player and runs a fake loading; once that
 * ends, spectatorReady lets Judge turn the growth of the watched score into grades. The waits
 * share loading_, so a new one replaces the old.
 */
#include "online/match/spectator_mode.h"

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/time_passed.h"
#include "online/lobby/seat_portrait.h"

DESCRIBE(SpectatorMode) {}

namespace {
constexpr float kAside = 20;  // between one player's field and the next, in world units
constexpr float kChange = 2;  // seconds
constexpr double kLossShown = 0.5;
}  // namespace

SpectatorMode* SpectatorMode::Current() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  return field && field->isInSpectatorMode() ? dynamic_cast<SpectatorMode*>(field->spectator.Get()) : nullptr;
}

void SpectatorMode::OnFirstFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!field) return;
  field->OnLoseGame.Add(this, [this] { timeDie = Time().RealTime(); });
  field->OnGameSetUp.Add(this, &SpectatorMode::End);
}

// Nothing brings the field back any more, and the next play is the player's own again.
void SpectatorMode::End() {
  // Every game set-up calls this, so without a spectator session it must leave autoplay and the
  // rest alone.
  if (!std::exchange(isInSpectatorMode, false)) return;
  StopRoutine(loading_);
  spectatorReady = false;
  // Otherwise a tile with the same index in the next session would get the old grade.
  judgedTile_ = -1;
  GamePlayCore::Instance()->SetAutoplay(false);
  MessageBus::Announce(Message(MessageBusType::FakeLoadingSpectator, std::string()));
}

void SpectatorMode::StartSpectatorMode() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field || !ABTestManager::Instance()->ABTestNextEvolution().isUsingSpectator) return;
  spectatorReady = false;
  // Somebody already watching goes on at once; only the first entry waits on the lost field.
  if (isInSpectatorMode) return GoOn(true);
  isInSpectatorMode = true;
  loading_ = StartRoutine(LeaveLostField());
}

// The player's own loss stays in view until the result comes up.
Routine SpectatorMode::LeaveLostField() {
  co_await RealSeconds(kLossShown);
  GoOn(false);
}

void SpectatorMode::GoOn(bool isChange) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  // The others have played on since.
  const float missed = float(Time().RealTime() - timeDie);
  SceneObject& camera = field->cam->object();
  // Three missed seconds at a speed of 4 lift the camera by 12.
  camera.SetPosition(camera.Position() + Vec3(0, missed * field->currentCameraSpeed));
  field->isEnded = false;
  field->SetAutoplay(true);
  field->Resume();
  // Walks a copy, because RemoveTileForSync is called on the field's tiles inside the loop. Tiles
  // that the catch-up carries to their sync point are hit and removed here, as if they had been
  // played meanwhile.
  for (const Ref<TileBase>& tile : std::vector(field->activeTiles)) {
    tile->UpdatePosition(missed, field->currentCameraSpeed);
    if (!tile->reachedSync) continue;
    tile->Hit(tile->object().Position());
    field->RemoveTileForSync(*tile);
  }
  MoveAside();
  // On the first entry the field runs on muted, and WatchedScore stays empty until a loading has
  // finished.
  if (isChange) StartFakeLoading(kChange, true);
  else field->SetAudioVolume(0);
}

void SpectatorMode::ChangeTo(Player player) {
  // Starts the count at the new player's present score, so the first tile judged isn't credited
  // with all the points won before the switch.
  lastInspectedPlayerScore = player->score;
  inspectedPlayer = std::move(player);
}

void SpectatorMode::Watch(Player player) {
  ChangeTo(std::move(player));
  StartFakeLoading(kChange, true);
}

// Tiles that can be seen soon stay behind with the old field, those above come along.
void SpectatorMode::MoveAside() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  const float view = field.top->Position().y - field.bottom->Position().y;
  // One more view and two tiles above the top edge. With edges at -5 and 5 and tiles 2 high, the
  // limit is 5 + 10 + 4 = 19, and only tiles that begin above it follow the camera sideways.
  const float limit = field.top->Position().y + view + 2 * field.tileSizeY;
  const Vec3 aside(kAside, 0);
  field.cam->object().SetPosition(field.cam->object().Position() + aside);
  for (const Ref<TileBase>& tile : field.activeTiles) {
    if (tile->Bottom() > limit) tile->object().SetPosition(tile->object().Position() + aside);
  }
}

void SpectatorMode::StartFakeLoading(float seconds, bool withSound) {
  spectatorReady = false;
  GamePlayCore::Instance()->SetAudioVolume(0);
  // An earlier loading left running would bring back sound and readiness in the middle of this
  // one.
  StopRoutine(loading_);
  loading_ = StartRoutine(ShowWatched(seconds, withSound));
}

Routine SpectatorMode::ShowWatched(float seconds, bool withSound) {
  const auto tell = [](const std::string& name) {
    MessageBus::Announce(Message(MessageBusType::FakeLoadingSpectator, name));
  };
  if (withSound) {
    MoveAside();
    tell(inspectedPlayer ? NameOf(*inspectedPlayer) : "");
  }
  co_await Seconds(seconds);
  if (!withSound) co_return;
  GamePlayCore::Instance()->SetAudioVolume(1);
  tell("");
  spectatorReady = true;
}

// Reading uses up the difference: a second call without new points gives 0. It needs an inspected
// player, which Judge makes sure of through WatchedScore.
int SpectatorMode::GetLastSpectatorScore() {
  return inspectedPlayer->score - std::exchange(lastInspectedPlayerScore, inspectedPlayer->score);
}

std::optional<int> SpectatorMode::WatchedScore() const {
  if (!spectatorReady || !inspectedPlayer) return std::nullopt;
  return inspectedPlayer->score;
}

// Several ask about one touch: what was won since the last tile counts for all of them.
HitPrecision SpectatorMode::Judge(const TileBase& tile) {
  // Returns before the tile is noted, so a tile asked about during a loading can still be graded
  // later.
  if (!WatchedScore()) return HitPrecision::NONE;
  if (std::exchange(judgedTile_, tile.globalIndex) == tile.globalIndex) return grade_;
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  const int won = GetLastSpectatorScore();
  // The upper bound is exclusive and the lower one inclusive: if GREAT were 1 and PERFECT 2, then
  // 3 points would be PERFECT, 1 or 2 GREAT and 0 BAD.
  return grade_ = won > config.SCORE_PERFECT  ? HitPrecision::PERFECT
                  : won >= config.SCORE_GREAT ? HitPrecision::GREAT
                                              : HitPrecision::BAD;
}

void SpectatorMode::FakeDieOnline() {
  GamePlayCore::Instance()->SetAutoplay(false);
  MessageBus::Announce(Message(MessageBusType::FakeDieOnline));
}

void SpectatorMode::OnPaused(bool paused) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!isInSpectatorMode || !field || field->isEnded) return;  // a loss leads back here by itself
  if (paused) return field->Pause();
  // Moves the start of the gap to the moment the app was left, so that GoOn catches up just the
  // time away: 8 seconds away count as 8 missed.
  timeDie = Time().RealTime() - TimeAway();
  StartSpectatorMode();
}
