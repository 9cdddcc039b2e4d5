/*
 * Drives a round frame by frame: OnFrame advances the field's time, sets the camera to the height
 * for it, moves and judges the tiles, takes back those that have left and spawns new ones.
 * fieldTime_ runs in seconds of play; times currentScale_ it is the song's time, which way_ turns
 * into a height above base_. HeightOf places tiles by the same way_, so camera and tiles agree
 * only while both use the same base_ and scale. When a round is over, NextLoop ends the game,
 * offers endless play or starts a faster round.
 */
#include "audio/audio_effect_manager.h"
#include "charts/midi_generator_new.h"
#include "engine/app/frame_pace.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/tile_provider.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"
#include "session/counter.h"
#include "session/global_service.h"

// How the field climbs, and how tiles come and go.

using Cantrel::NoteData;
using Cantrel::NoteDataType;

namespace {
constexpr double kLeastLead = 0.2;  // seconds in which even the very first note falls
constexpr float kTap = 0.01f;       // a note that lasts no longer isn't held
// Rounds are counted from 0, so this is the third.
constexpr int kLastLoop = 2;
}  // namespace

void GamePlayCore::OnFrame() {
  if (!isPlaying || isEnded) return;
  PerRun<FramePace>().BeginLate();
  deltaTime = Time().SmoothDeltaTime();
  // A wait for the song uses up frame time first. With 0.05 s to wait, a frame of 0.02 s moves
  // nothing and leaves 0.03 s; all that follows uses the shortened deltaTime.
  const float waits = std::min(deltaTime, waitsForSong_);
  waitsForSong_ -= waits;
  deltaTime -= waits;
  if (!IsInTutorial()) CountPlayTime();
  accumulatedDeltaTimeCurrentLoop += deltaTime;
  if (IsLoopOver()) {
    Stop();
    NextLoop();
    return;
  }
  fieldTime_ += StepWithSong();
  StartSongWhenDue();
  // The wait has already set the camera and paused the field, so the tiles mustn't move on in this
  // frame.
  if (WaitsInTutorial()) return;
  AnnounceMoods();
  // Has to come before MoveTiles, which hands the new currentCameraSpeed to the tiles.
  Climb();
  lastClimb_ = Time().FrameCount();
  // After a loss nothing more may happen in this frame; what is left in temp is cleared by the
  // next MoveTiles.
  if (!MoveTiles()) return;
  RecycleTiles();
  if (hasShield_ && shield) shield->CountDownShield(deltaTime);
  // Recycling first makes room for new tiles in the same frame. Spawning comes before the test for
  // an empty field, so that a gap between notes isn't taken for the end.
  SpawnTiles();
  if (activeTiles.empty() && !isEndLastTile) {
    isEndLastTile = true;
    if (currentLoop == 0 && !IsInTutorial()) AudioEffectManager::Instance()->PlayEndLess();
    OnGameEndRound(currentLoop);
  }
  if (isEndLastTile && !song_->IsSounding()) AudioEffectManager::Instance()->PlayBetweenSongs();
}

void GamePlayCore::SetFieldTime(double time) {
  fieldTime_ = time;
  ahead_ = Time().SmoothLag();
  // Chosen so that the camera stays where it is: at height 50, with 20 climbed by that time, base_
  // becomes 30.
  base_ = cam->object().Position().y - way_.At(time * currentScale_);
}

// Whoever moved the camera has moved the time.
void GamePlayCore::ReadFieldHeight() {
  constexpr double kRounding = 0.002;  // of a height in single precision
  const double height = cam->object().Position().y - base_;
  // The camera keeps its height in single precision. Differences that small are rounding, and
  // taking them over would shift the time on every read.
  if (std::abs(height - way_.At(fieldTime_ * currentScale_)) < kRounding) return;
  fieldTime_ = way_.TimeAt(height) / currentScale_;
}

void GamePlayCore::Climb() {
  const double now = fieldTime_ * currentScale_;
  // A round played at scale 1.5 reaches the song's second 15 after 10 seconds, and climbs 1.5
  // times as fast.
  currentCameraSpeed = float(way_.SpeedAt(now) * currentScale_);
  const Vec3 place = cam->object().Position();
  cam->object().SetPosition({place.x, float(base_ + way_.At(now)), place.z});
}

float GamePlayCore::HeightOf(double songTime) const {
  const double line = double(syncLine->Position().y) - cam->object().Position().y;
  return float(base_ + line + way_.At(songTime)) - tileSizeY / 2;
}

// The last section that has begun counts. With starts at 0, 30 and 60, 25 seconds at scale 1.5 are
// 37.5 and give 1. Before the second start, or with no sections, it is 0.
int GamePlayCore::GetCurrentTrackIndex(float elapseTime) const {
  int index = 0;
  for (size_t i = 1; i < trackDurationScaled_.size(); ++i) {
    if (trackDurationScaled_[i] <= elapseTime * currentScale_) index = int(i);
  }
  return index;
}

float GamePlayCore::GetCameraSpeedWithScale(float beginSpeed, float elapseTime, float scale) const {
  // There may be fewer speeds than sections; the last speed then holds on. At least one has to be
  // there.
  const size_t section = std::min(size_t(GetCurrentTrackIndex(elapseTime)), speedTracks_.size() - 1);
  return speedTracks_[section] * beginSpeed * scale * currentScale_;
}

// ---- Tiles

bool GamePlayCore::MoveTiles() {
  const float bottomY = bottom->Position().y;
  temp.clear();  // a loss may have left some
  // A hit may change the list.
  for (size_t i = 0; i < activeTiles.size(); ++i) {
    if (!activeTiles[i]) continue;
    TileBase& tile = *activeTiles[i];
    tile.UpdatePosition(deltaTime, currentCameraSpeed);
    // The automatic hit comes before the test for a miss, so that the test sees the tile as the
    // hit left it.
    if (tile.reachedSyncThisFrame && isAutoPlay_) tile.Hit(syncLine->Position());
    const bool isMissed = !tile.IsSettled() && tile.IsTouchableAreaOutOfScreen(bottomY);
    if (isMissed && !OnTileMissed(tile)) return false;
    // Only noted here: erasing it now would shift the indices of the tiles still to come.
    if (tile.IsTotallyOutOfScreen(bottomY)) temp.push_back(activeTiles[i]);
  }
  return true;
}

void GamePlayCore::RecycleTiles() {
  for (const Ref<TileBase>& tile : temp) {
    // Has to be told before the release, after which the provider may hand the tile out again.
    if (tile && tile->IsRed() && !tile->isHit) OnRedTilePassed(*tile);
    if (tile) ReleaseTile(*tile);
    std::erase(activeTiles, tile);
  }
  temp.clear();
}

void GamePlayCore::ReleaseTile(TileBase& tile) {
  // The receivers point to this field, so they have to go before the tile is given back for reuse.
  tile.ForgetReceivers();
  if (TileProvider_) TileProvider_->ReuseTile(tile);
}

void GamePlayCore::SpawnTiles() {
  // Counted in steps, not tiles: a pair takes one step but adds two, so the list may grow past
  // countMaxActiveTiles. The index is raised before the call, so SpawnTile finds it already on the
  // following note.
  const int room = countMaxActiveTiles - int(activeTiles.size());
  for (int i = 0; i < room && indexCurrentNote < noteDatas.size(); ++i) SpawnTile(indexCurrentNote++);
}

// Returns null when there is no provider or it has no tile. SpawnTile reads from count afterwards
// whether the note needs one tile or a pair.
TileBase* GamePlayCore::TakeTile(const std::shared_ptr<NoteData>& note, int& count) {
  TileBase* const tile = TileProvider_ ? TileProvider_->GetTile(*note, count) : nullptr;
  if (!tile) return nullptr;
  tile->noteData = note;
  tile->endSliderLane = note->laneSlider;
  if (std::vector<int>* lanes = tile->SegmentLanes(); lanes && note->segmentLane) *lanes = *note->segmentLane;
  tile->checkHitTileCustomLogic = this;
  // They are taken back as the tile leaves the field, so it never outlives the field with them.
  tile->OnTileHit_PointerDown = [this](TileBase& hit, Vec3 place) {
    // The field deals with the hit first; its listeners are told afterwards.
    OnTileHit(hit);
    OnTileHit_PointerDown(hit, place);
  };
  tile->OnTileHit_PointerUp = [this](TileBase& hit, Vec3 place) { OnTileHit_PointerUp(hit, place); };
  tile->OnTileHit_Completed = [this](TileBase& done) { OnTileHit_Completed(done); };
  tile->OnTileHit_Wrong = [this](TileBase& wrong, Vec3 place) { OnTileHit_Wrong(wrong, place); };
  tile->OnShieldHit = [this](TileBase& hit, Vec3 place) {
    OnTileHit(hit);
    OnShieldHit_Completed(hit, place);
  };
  return tile;
}

// Support notes of a companion phase don't count, and the result is never below the upper edge of
// the view.
float GamePlayCore::GetMaxYTop(int lane) const {
  float highest = top->Position().y;
  for (const Ref<TileBase>& tile : activeTiles) {
    if (!tile || tile->lane != lane) continue;
    if (!tile->noteData->inCompanionPhase || tile->noteData->nodeID >= MidiGeneratorNew::NOTE_MAIN)
      highest = std::max(highest, tile->GetYTop());
  }
  return highest;
}

void GamePlayCore::SpawnTile(size_t index) {
  const std::shared_ptr<NoteData>& note = noteDatas[index];
  const double time = note->timeAppearScaleApplied;
  // A first note that is too close sets the time back. At scale 1, a note at 0.05 s with the field
  // at 0 gives -0.15 s. This comes before HeightOf, which depends on the base_ that SetFieldTime
  // changes.
  if (index == 0 && time / currentScale_ - fieldTime_ < kLeastLead) {
    SetFieldTime(time / currentScale_ - kLeastLead);
    playAudioPoint = songStart_;
  }
  const float startY = HeightOf(time);
  const float speed = float(way_.SpeedAt(time) * currentScale_);
  TileBase* const previous = activeTiles.empty() ? nullptr : activeTiles.back().Get();
  const bool opensSection = note->noteEvent > 0 && note->noteEvent % 2 == 1;
  // Drops a note that opens a section on the lane of the tile before it and would cover more than
  // 1/2.5 of a tile there: with tiles 5 high, an overlap above 2.
  if (checkOverlapped_ && previous && note->laneIndex == previous->lane && opensSection &&
      !note->inCompanionPhase && startY < GetMaxYTop(previous->lane) - tileSizeY / 2.5f) {
    LogInfo("Note bi lan xuong duoi: " + std::to_string(note->noteOrder));
    if (IsDual(*note)) ++indexCurrentNote;  // nor its partner
    return;
  }
  int count = 1;
  TileBase* const tile = TakeTile(note, count);
  if (!tile) return;
  const auto noteAt = [this](size_t i) { return i < noteDatas.size() ? noteDatas[i].get() : nullptr; };
  if (count == 1) {
    const int lane = ChooseLane(*tile, previous, noteAt(index + 1));
    PlaceTile(*tile, lane, startY, speed, manualSpeed_);
    activeTiles.emplace_back(tile);
    return;
  }
  // If the chart ends with this note, both tiles of the pair share it.
  const std::shared_ptr<NoteData>& other = index + 1 < noteDatas.size() ? noteDatas[index + 1] : note;
  TileBase* const partner = TakeTile(other, count);
  // Without a partner the first tile would be in no list, so it is given back at once.
  if (!partner) return ReleaseTile(*tile);
  ChooseDualLanes(*tile, *partner, previous, noteAt(index + 2));
  PlaceTile(*tile, tile->lane, startY, speed, 1);
  PlaceTile(*partner, partner->lane, startY, speed, 1);
  tile->dual_tile = partner;
  partner->dual_tile = tile;
  // The two have to be neighbours in the list, because RemapLaneBeforeThisTile looks for a partner
  // in the entry before.
  activeTiles.emplace_back(tile);
  activeTiles.emplace_back(partner);
  ++indexCurrentNote;
}

void GamePlayCore::PlaceTile(TileBase& tile, int lane, float startY, float speed, float manualSpeed) {
  tile.lane = lane;
  TileSetup setup;
  setup.startX = LaneCentre(lane);
  setup.startY = startY;
  setup.sizeX = tileSizeX;
  setup.sizeY = tileSizeY;
  setup.cameraSpeed = speed;
  setup.currentScale = currentScale_;
  setup.syncPos = syncLine;
  setup.index = ++indexTile;
  setup.manualContentSpeed = manualSpeed;
  tile.Setup(tile.noteData, setup);
  const bool isLong = tile.noteData->duration >= kTap;
  tile.SetBoxSize(DEFAULT_X_SIZE, isLong ? sizeYHitboxLong : sizeYHitboxShort,
                  isLong ? offsetYHitboxLong : offsetYHitboxShort);
  // Listeners hear of the tile before it is in activeTiles, and for a pair before the two are
  // linked.
  OnTile_Setup(tile);
}

// ---- Moving them with the line

void GamePlayCore::ReCaculateSync(const TileBase& tile) {
  // Finds the time at which the line has climbed as far as it now lies below or above the tile's
  // middle. If the note is due at 20 and its middle is 1 above the line, the time is the one for
  // 19. SetFieldTime then fits base_ to it, so the camera doesn't jump.
  const double above = double(tile.Bottom()) + tile.tileSizeY / 2 - syncLine->Position().y;
  SetFieldTime(way_.TimeAt(way_.At(tile.noteData->timeAppearScaleApplied) - above) / currentScale_);
  accumulatedDeltaTimeCurrentLoop = fieldTime_;
  if (playAudioPoint == kNever) playAudioPoint = std::max(fieldTime_, songStart_);  // the song follows
}

void GamePlayCore::OnSetNewPosForSync(TileBase& tile, float y) {
  const Vec3 place = tile.object().Position();
  tile.object().SetPosition({place.x, y, place.z});
  OnChangePosTileForSync(tile);
}

void GamePlayCore::OnChangePosForSync(TileBase& tile, float up) {
  OnSetNewPosForSync(tile, tile.Bottom() + up);
}

void GamePlayCore::RemoveTileForSync(TileBase& tile) {
  // Changes activeTiles, so callers have to go through a copy. Listeners are told last, when the
  // tile has already been released.
  std::erase(activeTiles, Ref<TileBase>(tile));
  ReleaseTile(tile);
  OnRemoveTileForSync(tile);
}

// ---- Loops

bool GamePlayCore::IsLoopOver() const {
  if (IsInTutorial() || holdsLoopEnd) return false;
  if (playsWindow_) {
    // Until the song has been started its silence doesn't mean the end. After that the window ends
    // at windowEnd_, if that is above 0, or when the song falls silent.
    if (playAudioPoint != kNever) return false;
    return (windowEnd_ > 0 && song_->Position() >= windowEnd_) || !song_->IsSounding();
  }
  return accumulatedDeltaTimeCurrentLoop >= currentAudioLength + endLoopTime;
}

void GamePlayCore::NextLoop() {
  // Rules that play on come before everything: no playlist, tutorial or last round ends the game
  // then. Otherwise only the first round offers endless play, and without a listener for the offer
  // the game quits.
  const bool playsOn = GlobalService::Instance()->Rules().playsOn;
  if (!playsOn && Orvane::Playlist::PlaylistManager::IsPlayingPlaylist()) return EndGame("end_autoplay");
  // The first songs of a new player end after one round.
  if (!playsOn && !PlayerDataService::Instance()->isTutorialDone()) return EndGame("end_tutorial");
  if (session) AnalyticsTrackingPlayback::Log_Session_End(*session, "user_complete_song");
  if (playsOn) return StartNextLoop();
  if (currentLoop == kLastLoop) return QuitGame();
  if (currentLoop > 0) return StartNextLoop();
  if (OnEndlessOffered.IsEmpty()) return QuitGame();
  // The answer may come when the field is gone, so each callback tests self. The answer is counted
  // and told even then.
  const Ref<GamePlayCore> self = this;
  const auto decline = [self](const char* answer) {
    return [=] {
      counter().user_not_play_endless = true;
      TellEndless(answer);
      if (self) self->QuitGame();
    };
  };
  OnEndlessOffered({[self] {
                      if (self) self->HideResumeNote();
                    },
                    [self] {
                      if (self) self->StartNextLoop();
                      TellEndless("enter");
                    },
                    decline("end"), decline("no_option")});
}

void GamePlayCore::StartNextLoop() {
  // The scale grows with each round: from 1 with an increase of 0.2, the second runs at 1.2 and
  // the third at 1.4. It has to be set before the hit boxes are worked out and the round starts.
  SetCurrentScale(currentScale_ + speedIncrease_);
  ++currentLoop;
  CalculateHitBox();
  StartGame();
  TellStart("song_start_endless_loop");
}

bool GamePlayCore::StartSkipGameToCheckPoint(const CheckpointDataModel& checkpoint,
                                             const std::function<void()>& ready) {
  if (!CanStart() || !MayBegin()) return false;
  const int star = checkpoint.star;
  // Stars 3, 5 and 6 lead to rounds 1, 2 and 3, others to round 0. The scale is raised as if the
  // rounds before had been played: 5 stars with an increase of 0.2 add 0.4.
  currentLoop = star == 3 ? 1 : star == 5 ? 2 : star == 6 ? 3 : 0;
  SetCurrentScale(currentScale_ + speedIncrease_ * float(currentLoop));
  CalculateHitBox();
  noteStartClicked = IsSkipping = true;
  const auto start = [self = Ref(this), ready] {
    if (!self) return;
    self->IsSkipping = false;
    ready();
    if (self->StartGame()) self->TellStart("song_start_check_point");
  };
  // Without a film the round starts at once; with one, IsSkipping stays set until the film calls
  // start. True thus means that the skip was accepted, not that the round is running.
  film ? film->Show(star, checkpoint.score, start) : start();
  return true;
}

void GamePlayCore::QuitGame() {
  EndGame("user_quit");
}

void GamePlayCore::EndGame(const char* why) {
  // Only announces the end and its reason; stopping the field is left to others, such as OnFrame,
  // which calls Stop before NextLoop.
  MessageBus::Announce(Message(MessageBusType::EndGame, std::string(why)));
}
