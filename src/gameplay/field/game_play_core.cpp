/*
 * Prepares a run from a song's row and notes, takes it through start, pause, resume and end, and
 * judges how well a tile was hit. Setup() comes first: it chooses the song player and works out
 * the way by which the field climbs. StartGame() then places the field ahead of the first note and
 * settles when the song begins. Pause() leaves a mark in needSyncAudio that Resume() settles
 * through SyncSong(), so song and field go on together. Field time runs in seconds of play, note
 * times in seconds of the song; currentScale_ converts between them.
 */
#include "gameplay/field/game_play_core.h"

#include "audio/audio_effect_manager.h"
#include "base/game_const.h"
#include "catalogue/song_sections.h"
#include "charts/midi_generator_new.h"
#include "charts/note_time.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "gameplay/tiles/tile_provider.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "session/counter.h"
#include "session/developer_values.h"
#include "session/global_service.h"

// The required parts are used without a test. Shield, fever and backCollider may be absent, so new
// code has to ask for them first.
DESCRIBE(GamePlayCore) {
  field("cam", &GamePlayCore::cam).Required();
  field("left", &GamePlayCore::left).Required();
  field("right", &GamePlayCore::right).Required();
  field("top", &GamePlayCore::top).Required();
  field("bottom", &GamePlayCore::bottom).Required();
  field("syncLine", &GamePlayCore::syncLine).Required();
  field("perfectLine", &GamePlayCore::perfectLine).Required();
  field("backCollider", &GamePlayCore::backCollider);
  field("source", &GamePlayCore::source);
  field("noteResume", &GamePlayCore::noteResume);
  field("shield", &GamePlayCore::shield);
  field("fever", &GamePlayCore::fever);
  field("film", &GamePlayCore::film);
  field("spectator", &GamePlayCore::spectator);
}
DESCRIBE(FieldBack) {
  field("field", &FieldBack::field).Required();
}

// How an experiment cuts the hit boxes.
struct ScaleHitBox {
  float max_scale_short = 2.0f, max_scale_long = 2.5f, loop_increase = 0.25f;
  // CalculateHitBox() uses the maxima and the increase for sides 1 and 2; with 0 it takes fixed
  // sizes instead.
  int hitbox_side = 0;
};
DESCRIBE(ScaleHitBox) {
  field("max_scale_short", &ScaleHitBox::max_scale_short);
  field("max_scale_long", &ScaleHitBox::max_scale_long);
  field("loop_increase", &ScaleHitBox::loop_increase);
  field("hitbox_side", &ScaleHitBox::hitbox_side);
}

namespace {
constexpr float oldReferenceSpeed = 1900;  // at which four tiles pass in a second
constexpr float DEFAULT_HIT_SCALE = 1.5f, SCALE_NUMBER = 0.8421f;
constexpr double kLeadTime = 2.5;        // from the tap to the first note
constexpr float kLongTail = 15;          // seconds of sound after the last note that may be a second round
constexpr double BIG_TILE_OFFSET = 0.2;  // seconds before a big tile from when the field is slow
constexpr double kBigTileFactor = 0.2;

// The profile reckons from the field what a perfect play is worth.
[[maybe_unused]] const bool fieldToldToProfile = AddStartStep(StartStage::TypesDescribed, [] {
  // The field is looked up at each call and not captured, as it may be gone or replaced by then.
  // Without one, the begin speed times the scale has to do.
  AskedByProfile().cameraSpeed = [](float beginSpeed, float time, float scale) {
    const Ref<GamePlayCore> field = GamePlayCore::Instance();
    return field ? field->GetCameraSpeedWithScale(beginSpeed, time, scale) : beginSpeed * scale;
  };
});

const GameConfigModel& Config() {
  return *ConfigManager::Instance()->configs;
}
}  // namespace

Ref<GamePlayCore> GamePlayCore::Instance() {
  // The search covers calls that come before OnCreated() has made the field known; the result can
  // still be null.
  if (const Ref<GamePlayCore> known = GetInstance(false)) return known;
  return FindOfType<GamePlayCore>();
}

void GamePlayCore::OnCreated() {
  GetInstance(true);  // from now on this one is known
  TileBase::CurrentCamera() = cam;
  isAutoPlay_ = GameConst::Now().isPlayAuto;
  if (backCollider && developerValues().useTouchAssistant) backCollider->SetEnabled(false);
  CheckShieldGameplay();
  // Has to be done before Setup(), whose CalculateHitBox() works with these values.
  ReadHitBoxTest();
  activeTiles.reserve(64);
  temp.reserve(64);
  MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &GamePlayCore::OnFeverModeColor);
}

void GamePlayCore::CheckShieldGameplay() {
  hasShield_ = shield && GlobalService::Instance()->Rules().hasShield;
  if (!hasShield_) return;
  shield->object().SetActive(true);
  shield->Setup();
}

void GamePlayCore::ReadHitBoxTest() {
  const auto tests = AbtestController::Instance();
  ScaleHitBox boxes;
  // A negative option means that the test doesn't apply. Then, and when the data can't be read,
  // the field keeps the values it has.
  if (tests->GetOptionAb(ABName::AB_HIT_BOX_TILE2) < 0) return;
  const Json::Parsed json = Json::Parse(tests->GetDataOptionAb(ABName::AB_HIT_BOX_TILE2));
  if (!json || !ReadJson(json.value, boxes)) return;
  maxHitBoxShort = boxes.max_scale_short;
  maxHitBoxLong = boxes.max_scale_long;
  hitboxLoopIncrease = boxes.loop_increase;
  offsetHitboxType = boxes.hitbox_side;
}

void GamePlayCore::OnEnabled() {
  CalculateLaneSize();
  MessageBus::Hear(MessageBusType::SyncLineChanged, this, &GamePlayCore::OnSyncLineChanged);
}

void GamePlayCore::OnDisabled() {
  // Otherwise OnPaused(true) after the next enabling could pass for old news and be ignored.
  isAway_ = false;
  Stop();
  SetLaneKeyPoints({});  // elsewhere the keys press nothing
}

void GamePlayCore::OnDestroyed() {
  if (song_) song_->Close();
}

void GamePlayCore::OnFeverModeColor(Message& message) {
  const Colour* colour = message.data.As<Colour>();
  // The default colour means that the fever is over; a message without a colour counts the same.
  isFeverMode_ = colour && *colour != Colour();
}

void GamePlayCore::CalculateLaneSize() {
  if (!cam) return;
  const Vec3 middle = cam->object().Position();
  // The camera's size is half the visible height. Size 10 and aspect 0.5 give a half width of 5,
  // so the lanes share 10 units.
  const float width = cam->Aspect() * cam->size;  // half of what is seen
  left->SetPosition({middle.x - width, middle.y});
  right->SetPosition({middle.x + width, middle.y});
  bottom->SetPosition({middle.x, middle.y - cam->size});
  top->SetPosition({middle.x, middle.y + cam->size});
  tileSizeX = 2 * width / MAX_LANE;
  if (backCollider) backCollider->size = {2 * width, 2 * cam->size};
  // Only now, as the keys' places are reckoned from the left edge and tileSizeX.
  PlaceKeys();
  OnLaneSizeCalculated();
}

// The keys press on the line.
void GamePlayCore::PlaceKeys() const {
  std::vector<Vec2> keys;
  for (int lane = 0; lane < MAX_LANE; ++lane) {
    keys.push_back(cam->ToScreen({LaneCentre(lane), perfectLine->Position().y}).XY());
  }
  SetLaneKeyPoints(std::move(keys));
}

float GamePlayCore::LaneCentre(int lane) const {
  // With the left edge at -5 and lanes 2.5 wide, lane 0 has its centre at -3.75 and lane 1 at
  // -1.25.
  return left->Position().x + tileSizeX * (float(lane) + 0.5f);
}

void GamePlayCore::SetCurrentScale(float scale) {
  currentScale_ = scale;
  OnChangeCurrentScale(scale);
}

// The setup's song stays unset here, so TakeSetup() falls back on the current song of
// GlobalService.
PlaySetup PlaySetup::Of(const ConfigSongDataItem& song, Cantrel::NoteList notes) {
  PlaySetup setup;
  setup.trackDuration = song.str_SongClip;
  setup.trackScale = song.str_SongSpeed;
  setup.speed = song.beginDistanceBySecond;
  setup.scaleBegin = song.gameSpeedBegin;
  setup.isChangePitch = song.isChangePitch;
  setup.notes = std::move(notes);
  return setup;
}

void GamePlayCore::Setup(PlaySetup setup) {
  LogInfo("Setup: trackDuration: " + setup.trackDuration + " trackScale: " + setup.trackScale +
          " speed: " + ToText(setup.speed) + " speedBegin: " + ToText(setup.scaleBegin));
  afterTutorial_.reset();
  TakeSetup(std::move(setup));
  counter().Clear();
  // With noteStartClicked false, Continue() doesn't go on with a game, and Resume() refuses while
  // there is a shield, until StartGame() has run.
  hadFirstStart_ = isEnded = isPausedByInterupt_ = isEndLastTile = noteStartClicked = IsSkipping = false;
  isBlockOnFreeRevive = false;
  currentLoop = 0;
  indexTile = -1;
  SetupMoodChangeNotes();
  OnGameSetUp();
  // Reads currentLoop, so it must follow the reset above.
  CalculateHitBox();
  BeginSession(setup_.song);
}

// The order matters: SetBeginSpeed() ends in MakeWay(), which reads the notes, the manual speed
// and the section lists, so all of these are filled before it.
void GamePlayCore::TakeSetup(PlaySetup setup) {
  setup_ = std::move(setup);
  if (!setup_.song) setup_.song = GlobalService::Instance()->CurrentSongPlay();
  noteDatas = setup_.notes;
  const std::shared_ptr<ConfigSongDataItem>& row = setup_.song;
  playsWindow_ = row && row->IsHaveStartEndTime();
  // Note times count from the start of the window; SongTime() adds windowStart_ to get a place in
  // the sound.
  windowStart_ = playsWindow_ ? row->startTime : 0;
  windowEnd_ = playsWindow_ ? row->endTime : 0;
  manualSpeed_ = row && row->manualContentSpeed > 0 ? row->manualContentSpeed : 1;
  speedIncrease_ = row ? row->gameSpeedIncrease : 0.25f;
  checkOverlapped_ = MidiGeneratorNew::played().checkOverlappedNotes;

  const bool natively = PlaysSongsNatively();
  // A player that comes with the setup goes before the two that can be made here.
  song_ = setup_.player ? std::move(setup_.player)
          : natively    ? MakeNativeSongPlayer()
                        : MakeSourceSongPlayer(source, setup_.clip);
  trackDuration_ = ConfigSongDataItem::GetListFloatFromString(setup_.trackDuration);
  speedTracks_ = ConfigSongDataItem::GetSpeedsFromString(setup_.trackScale);
  // One neutral entry each keeps the lists from being empty, which MakeWay() relies on when it
  // takes the last index.
  if (speedTracks_.empty()) speedTracks_.push_back(1);
  if (trackDuration_.empty()) trackDuration_.push_back(0);
  trackDurationScaled_ = ScaledSectionStarts(trackDuration_, speedTracks_);
  SetBeginSpeed(setup_.speed);
  SetCurrentScale(setup_.scaleBegin);
}

void GamePlayCore::SetBeginSpeed(float speed) {
  const std::shared_ptr<ConfigSongDataItem>& row = setup_.song;
  baseSpeeds_.clear();
  // Tempo points go before a single fixed speed, and that before the speed given by the setup. The
  // points are converted to the scaled times that the notes use, or the speed would change at the
  // wrong notes.
  if (row && row->speedByTempo && !row->speedByTempo->empty()) {
    for (const SpeedPoint& point : *row->speedByTempo) {
      const float time = ScaledNoteTime(point.time, trackDuration_, speedTracks_, trackDurationScaled_);
      baseSpeeds_.push_back({time, point.speed});
    }
  } else if (row && row->speedByRiveZod > 0) {
    baseSpeeds_.push_back({0, row->speedByRiveZod});
  } else {
    // A speed of 950 gives 4 * 950 / 1900 = 2 tile heights for a second of the song.
    baseSpeeds_.push_back({0, double(tileSizeY) * 4 * speed / oldReferenceSpeed});
  }
  MakeWay();
}

// Gathers three reasons for speed, the song's sections, its base speeds and its big tiles, whose
// factors FieldWay multiplies. Notes must be in order of time. It has to run again whenever one of
// these inputs changes, because tiles and field both go by the result.
void GamePlayCore::MakeWay() {
  FieldWay::Steps sections, bigTiles{{0, 1}};
  for (size_t i = 0; i < speedTracks_.size(); ++i) {
    // When there are more speeds than starts, the extra ones share the last start, and the last of
    // them holds from there.
    sections.push_back({trackDurationScaled_[std::min(i, trackDurationScaled_.size() - 1)], speedTracks_[i]});
  }
  for (const auto& note : noteDatas) {
    if (note->type != Cantrel::NoteDataType::Big_Tile) continue;
    const double from = note->timeAppearScaleApplied - BIG_TILE_OFFSET;
    const double to = double(note->timeAppearScaleApplied) + note->durationScaleApplied;
    // One that begins while another lasts only makes it longer.
    if (bigTiles.size() > 1 && from <= bigTiles.back().time) {
      // A big tile from 10 to 12 slows the field from 9.8 on. Another from 12 to 13 would begin at
      // 11.8, so the slow stretch just grows until 13. The maximum keeps a short tile within a
      // long one from ending it early.
      bigTiles.back().time = std::max(bigTiles.back().time, to);
      continue;
    }
    // The opening step of normal speed must lie before the first slow one. For a big tile at 0.1,
    // slow from -0.1, it moves to -1.1; left at 0 it would end the slowness at once.
    if (bigTiles.size() == 1) bigTiles[0].time = std::min(0.0, from - 1);
    bigTiles.push_back({from, kBigTileFactor});
    bigTiles.push_back({to, 1});
  }
  way_ = FieldWay(manualSpeed_, {sections, baseSpeeds_, bigTiles});
}

void GamePlayCore::SetTileTemplates(std::vector<Ref<TileBase>> templates) {
  if (TileProvider_) TileProvider_->SetTilePrefabs(std::move(templates));
}

void GamePlayCore::CalculateHitBox() {
  // Boxes grow with each loop up to their maximum: with an increase of 0.25, loop 3 asks for 2.25
  // tile heights, and a short tile with a maximum of 2 gets 2.
  const float scale = DEFAULT_HIT_SCALE + hitboxLoopIncrease * float(currentLoop);
  sizeYHitboxLong = tileSizeY * std::min(scale, maxHitBoxLong);
  sizeYHitboxShort = tileSizeY * std::min(scale, maxHitBoxShort);
  switch (offsetHitboxType) {
    case 2:
      // This offset stays at about 0.63 tile heights in all loops, while in the next case it grows
      // with the box.
      offsetYHitboxLong = offsetYHitboxShort = tileSizeY * DEFAULT_HIT_SCALE * 0.5f * SCALE_NUMBER;
      break;
    case 1:
      offsetYHitboxLong = sizeYHitboxLong * 0.5f * SCALE_NUMBER;
      offsetYHitboxShort = sizeYHitboxShort * 0.5f * SCALE_NUMBER;
      break;
    default: sizeYHitboxLong = sizeYHitboxShort = 7.6f; offsetYHitboxLong = offsetYHitboxShort = 3.2f;
  }
  const auto& change = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->TileColliderSizeConfig;
  const bool isSet = change.IsEnabled();
  const float factor = isSet ? change.Config()->SizeYMultiplier : developerValues().additionSize;
  const float higher = isSet ? change.Config()->OffsetYAddition : developerValues().yOffset;
  // Sizes and offsets were all set anew above, so the factor and the addition don't pile up from
  // one call to the next.
  for (float* size : {&sizeYHitboxLong, &sizeYHitboxShort}) *size *= factor;
  for (float* offset : {&offsetYHitboxLong, &offsetYHitboxShort}) *offset += higher;
}

bool GamePlayCore::CanStart() const {
  // A run that has ended may start again without a new Setup().
  if ((isPlaying && !isEnded) || noteDatas.empty()) return false;
  if (song_ && song_->IsReady()) return true;
  LogWarning("can't found audio clip");
  return false;
}

bool GamePlayCore::StartGame() {
  if (!CanStart() || !MayBegin()) return false;
  LogInfo("StartGame");
  prevCompLaneSupport = prevCompLaneMain = previousLanes = -1;
  firstHit_ = isPausedByInterupt_ = isEndLastTile = false;
  // Sets delaySync_, which the starting point of the song below needs.
  PrepareSong();

  const Cantrel::NoteData& first = *noteDatas.front();
  const Cantrel::NoteData& last = *noteDatas.back();
  const double end = double(last.timeAppearScaleApplied) + last.durationScaleApplied;
  double length = playsWindow_ ? windowEnd_ : song_->Length();
  // If the last note ends at 60, a sound of 130 seconds counts as two rounds and becomes 65. One
  // of 100 stays whole, since its half would cut off notes.
  if (length > end + kLongTail && length / 2 >= end) length /= 2;
  currentAudioLength = length / currentScale_;
  endLoopTime = accumulatedDeltaTimeCurrentLoop = 0;

  indexCurrentNote = 0;
  syncLine->SetPosition({syncLine->Position().x, perfectLine->Position().y});
  // A first note at second 3 of the song, at scale 1.5, is due at field time 2, so the field
  // starts at -0.5.
  SetFieldTime(first.timeAppearScaleApplied / double(currentScale_) - kLeadTime);
  waitsForSong_ = 0;
  // A lesson's music leads up to the first tile.
  playAudioPoint = songStart_ = IsInTutorial() ? std::max(fieldTime_, -double(delaySync_))
                                               : fieldTime_ + kLeadTime - delaySync_ - SilenceBeforeSong();
  // What sounds between songs makes way: the music may be in another key.
  if (const auto sounds = AudioEffectManager::Instance())
    sounds->StopActionPhaseBackgroundIdle(float(std::clamp(playAudioPoint - fieldTime_, 0.2, 1.5)));
  isPlaying = noteStartClicked = true;
  isEnded = false;
  if (!IsInTutorial()) {
    OnGameStart(currentLoop);
    BeginMoods();
  }
  // Setup() clears this flag, so a restart with the same setup doesn't count as a first start.
  if (!std::exchange(hadFirstStart_, true)) {
    OnGameFirstStart();
    if (developerValues().SkipTutorialReviveCheck) PlayerDataService::Instance()->SetIsTutorialDone(true);
  }
  if (hasShield_ && shield) shield->DeActiveBtnExit();
  return true;
}

void GamePlayCore::Continue() {
  // The field still stands after this; the next tile hit sets it going through Resume().
  isEnded = false;
  if (noteStartClicked) OnContinueGame();  // before the first tap there is nothing to go on with
}

void GamePlayCore::Pause() {
  if (song_) song_->Pause();
  isPlaying = false;
  // Without this, SyncSong() would return early and leave the song without a new starting point.
  needSyncAudio = true;
  OnAudioPause();
}

void GamePlayCore::ForcePause() {
  Pause();
  // OnTileHit() resumes a field that merely stands; isEnded keeps it from doing so here.
  isEnded = true;
}

void GamePlayCore::Resume() {
  LogInfo("Resume");
  // A refusal leaves isPlaying as it was, so callers have to look at it afterwards. The test of
  // the press needs isPausedByInterupt_ and must come before that is cleared.
  if ((hasShield_ && !noteStartClicked) || IsPressFromBeforeBreak()) return;
  HideResumeNote();
  isPausedByInterupt_ = false;
  isPlaying = true;
  OnAudioResume();
  SyncSong();
}

void GamePlayCore::UnPauseInterup() {
  Resume();
}

void GamePlayCore::Stop() {
  if (song_) song_->Pause();
  isPlaying = false;
  // Each tile is released before the list is cleared, since afterwards nothing here would lead to
  // it.
  for (const Ref<TileBase>& tile : activeTiles) {
    if (tile) ReleaseTile(*tile);
  }
  activeTiles.clear();
  temp.clear();
  previousLanes = -1;
  OnAudioPause();
  OnEndGame();
}

void GamePlayCore::FadeOutMusicAndForcePause() {
  constexpr float kFadeTime = 10;
  // The field stops at once while the song goes on sounding and fades over ten seconds.
  TweenNumber(*this, 1, 0, kFadeTime, [this](float volume) { SetAudioVolume(volume); });
  isPlaying = false;
  isEnded = true;
}

void GamePlayCore::EndTrialTheme() {
  if (const std::shared_ptr<ConfigSongDataItem> row = GlobalService::Instance()->CurrentSongPlay())
    Profile().SetLastSongPlayNewID(row->id, row->qrdID);
  OnEndTrialTheme();
}

float GamePlayCore::getDistantPerfect() const {
  return Config().FACTOR_PERFECT * tileSizeY;
}
float GamePlayCore::getDistantGreat() const {
  return Config().FACTOR_GREAT * tileSizeY;
}
float GamePlayCore::getDistantGood() const {
  return Config().FACTOR_GOOD * tileSizeY;
}

float GamePlayCore::HeightAtPress(const TileBase& tile) const {
  const float height = tile.Bottom() + tile.tileSizeY / 2;
  const std::optional<double> age = PressAge();
  // A field that stood still is as it looks.
  if (!age || lastClimb_ != Time().FrameCount() - 1) return height;
  // The way takes seconds of the song, hence the scale on both field times. If the press came 0.01
  // seconds after the field's present time, at 10 units a second, the tile had sunk 0.1 further
  // than it shows, and that is taken off.
  return height -
         float(way_.At(FieldTimeAtPress(*age) * currentScale_) - way_.At(fieldTime_ * currentScale_));
}

HitPrecision GamePlayCore::Judge(const TileBase& tile) const {
  if (isInSpectatorMode()) return spectator->Judge(tile);
  return Judge(HeightAtPress(tile));
}

HitPrecision GamePlayCore::Judge(float height) const {
  // Early and late count alike, and a distance exactly on a limit still gets the better grade. The
  // limits are asked from the narrowest to the widest.
  const float distance = std::abs(height - perfectLine->Position().y);
  if (distance <= getDistantPerfect()) return HitPrecision::PERFECT;
  if (distance <= getDistantGreat()) return HitPrecision::GREAT;
  return distance <= getDistantGood() ? HitPrecision::GOOD : HitPrecision::BAD;
}
