/*
 * Takes notes from the pools onto the field and back, and moves the camera up past them.
 * CreateNewNote adds notes to listNoteActive from the lowest up, an order the searches here rely
 * on. ProcessUpdate moves the clock, sound and camera, looks for a lost note, and if there is none
 * returns finished ones to their pool and asks gameplay for replacements. The note that ends a
 * round starts waitForLoopGame, which pauses, puts the remaining notes back at their own heights
 * and goes on. Setup must run before the frames, since they use gameplay without a check.
 */
#include "legacy/notes/in_game_ui_controller.h"

#include "analytics/analytics_helper.h"
#include "analytics/my_fire_base_analytic.h"
#include "audio/cantrel_native_audio.h"
#include "base/game_const.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/config_song_pack.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/themes/action_phase_themes.h"
#include "session/global_service.h"
#include "session/theme_choice.h"

using Orvane::Cantrels::InGameUIControllerSyncOp3;

// The notes of the field, and the camera's climb.

DESCRIBE(InGameUIControllerSyncOp3) {
  using Field = InGameUIControllerSyncOp3;
  field("noteCamera", &Field::noteCamera).Required();
  field("viewTop", &Field::viewTop).Required();
  field("lineRoot", &Field::lineRoot).Required();
  field("poolRoot", &Field::poolRoot).Required();
  field("perfectRoot", &Field::perfectRoot).Required();
  field("perfectImage", &Field::perfectImage).Required();
  field("pointStartLine", &Field::pointStartLine).Required();
  field("touchArea", &Field::touchArea).Required();
  field("noteMultiTemplate", &Field::noteMultiTemplate).Required();
  field("noteSimpleTemplate", &Field::noteSimpleTemplate).Required();
  field("noteBonusTemplate", &Field::noteBonusTemplate).Required();
  field("dieTemplate", &Field::dieTemplate).Required();
  field("startObj", &Field::startObj).Required();
  field("audio1", &Field::audio1).Required();
  // This one, packUI and friendPoint may be missing in a scene, so each is tested before it is
  // used.
  field("boxController", &Field::boxController);
  field("packUI", &Field::packUI);
  field("friendPoint", &Field::friendPoint);
  field("touchEffect", &Field::touchEffect).Required();
}

namespace Orvane::Cantrels {
namespace {

constexpr float kWidth = 10.8f, kDesignRatio = 0.5625f;  // world units that are seen; width to height
constexpr size_t kIdleNotes = 6;                         // of each kind, from the beginning

// Held per run and not in a field, so the events and those who listen to them don't go with one
// field.
struct FieldNews {
  Ref<InGameUIControllerSyncOp3> field;
  Event<int> tapped;
  Event<> missed;
};

const GameConfigModel& FieldConfig() {
  return *ConfigManager::Instance()->configs;
}

// Options 1 and 2 have tables of their own; any other option gets the common ones. Distances come
// first, then the limits upward and downward.
TapOffsetSync MakeSync(int option) {
  const GameConfigModel& c = FieldConfig();
  if (option == 1) return {c.listDistanSyncConfig1, c.listlimitTouchFalseUp1, c.listlimitTouchFalseDown1};
  if (option == 2) return {c.listDistanSyncConfig2, c.listlimitTouchFalseUp2, c.listlimitTouchFalseDown2};
  return {c.listDistanSyncConfig, c.listlimitTouchFalseUp, c.listlimitTouchFalseDown};
}

void CountOlderPlay() {
  const GlobalService& session = *GlobalService::Instance();
  // Online is asked first, so a challenge played online counts as online only.
  const char* const key = session.playmode == GAME_PLAY_MODE::ONLINE ? "CACHE_COUNT_PLAY_MULTIPLAY"
                          : session.IsChallengeMode()                ? "CACHE_COUNT_PLAY_CHALLENGE"
                                                                     : "CACHE_COUNT_PLAY_SINGLE";
  preferences().SetInt(key, preferences().GetInt(key) + 1);
  MyFireBaseAnalytic::SegmentUserType();
}

}  // namespace

Ref<InGameUIControllerSyncOp3>& InGameUIControllerSyncOp3::Instance() {
  return PerRun<FieldNews>().field;
}
Event<int>& InGameUIControllerSyncOp3::onTappedNote() {
  return PerRun<FieldNews>().tapped;
}
Event<>& InGameUIControllerSyncOp3::onMiss() {
  return PerRun<FieldNews>().missed;
}

// ---- Its place in the world

void InGameUIControllerSyncOp3::OnCreated() {
  // A new field takes the place at once, even if the old one hasn't been disabled yet; OnDisabled
  // allows for that.
  Instance() = this;
  // At 9 to 16 this is 1; on a taller screen with a ratio of 0.45 it is 1.25.
  scale_ = kDesignRatio / noteCamera->Aspect();
  // The size is half the height, so the width stays at 10.8: a ratio of 0.5625 gives 9.6, and 0.45
  // gives 12.
  noteCamera->size = kWidth / 2 / noteCamera->Aspect();
  viewTop->SetLocalPosition({0, noteCamera->size});
  touchArea->size = {kWidth, 2 * noteCamera->size};
  // Stretching the field by the same factor keeps the same stretch of notes in view on all
  // screens: 24 / 1.25 is 19.2, as at 9 to 16. Pictures that must keep their shape are divided by
  // scale_ later.
  lineRoot->SetLocalScale({1, scale_});
  noteTouchEffect.emplace(*noteCamera, *touchEffect);
  overlapValue = FieldConfig().overlapValue;
  const int option = ABTestManager::Instance()->GetABGamePlaySmooth();
  // Both smoothing options do without judging, but only option 2 shows the reference line;
  // ShowReference looks at whether that object is active.
  offPerfect = option == 1 || option == 2;
  pointStartLine->object().SetActive(option == 2);
  sync_ = MakeSync(option);
  // Room is taken now so that the lists needn't grow during play; the numbers are no limits.
  listNoteActive.reserve(200);
  LProgressNoteEvent.reserve(1000);
  touches_.reserve(16);
  dicTouch.reserve(16);
}

void InGameUIControllerSyncOp3::OnEnabled() {
  if (FieldConfig().USING_CODE_ONOFF_MULTI_TOUCH) SetMultiTouch(true);
  GlobalService::Instance()->isGamePlay = true;
  CountOlderPlay();
  MessageBus::Hear(MessageBusType::ChangeTilesThems, this, &InGameUIControllerSyncOp3::OnChangeTilesThems);
}

void InGameUIControllerSyncOp3::OnDisabled() {
  // Sound, keys and isGamePlay then belong to the newer field, and clearing them here would stop
  // it.
  if (Instance() && Instance().Get() != this) return;  // the next one is there already
  if (const Ref<GlobalService> session = GlobalService::Instance()) session->isGamePlay = false;
  if (audio1) ForceStopSound();
  SetLaneKeyPoints({});
}

// The keys press on the line.
void InGameUIControllerSyncOp3::PlaceKeys() {
  std::vector<Vec2> keys;
  const float line = perfectImage->Position().y;
  // The points are the lane centres in world units, which for lanes 0 to 3 are -4.05, -1.35, 1.35
  // and 4.05.
  for (int lane = 0; lane < 4; ++lane)
    keys.push_back(noteCamera->ToScreen({kWidth * ((float(lane) + 0.5f) / 4 - 0.5f), line}).XY());
  SetLaneKeyPoints(std::move(keys));
}

// Places of notes, touch tests and marks all multiply or divide by this, so a change moves what is
// seen and what can be hit together.
int InGameUIControllerSyncOp3::tileWidth() const {
  const std::string& theme = GlobalService::Instance()->actionPhaseThemes;
  for (const char* narrow : {"BLUESKY", "WORLDCUP", "SUMMER", "POPULAR_GLENTIC", "VALLEY", "ROCKCONCERT"}) {
    if (theme == narrow) return 270;
  }
  return 272;
}

bool InGameUIControllerSyncOp3::PlaysItself() const {
  // gameplay is empty until Setup, so it is tested first.
  return GameConst::Now().isPlayAuto || (gameplay && gameplay->isListenThisSong);
}

// The height grows with the note's time: 2 seconds at 1000 a second plus 50 extra is 2050 above
// the fixed part. Without a song only the fixed part is left.
float InGameUIControllerSyncOp3::HeightOf(const Cantrel::NoteData& note) const {
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  const float way = song ? note.timeAppear * song->beginDistanceBySecond + song->addExtraDistance : 0;
  return fixStartHeight + way + FieldConfig().ANDROID_ADD_DISTANCE;
}

// Going through lineRoot takes care of its place and its stretch. The results for top and bottom
// change as the camera climbs, so they hold for the present frame only.
float InGameUIControllerSyncOp3::ToFieldY(float worldY) const {
  return lineRoot->ToLocal({0, worldY}).y;
}
float InGameUIControllerSyncOp3::GetTopPositionY() const {
  return ToFieldY(noteCamera->WorldRect().Top());
}
Vec3 InGameUIControllerSyncOp3::GetBottomPosition() const {
  return {0, ToFieldY(noteCamera->WorldRect().y)};
}

// ---- A new play

void InGameUIControllerSyncOp3::Setup(DururIviroduzoGamePlaySyncOp3& play) {
  // The first play given is kept; later calls only set up the start tile again.
  if (!gameplay) gameplay = play;
  startObj->object().SetParent(lineRoot.Get(), false);
  startObj->object().SetLocalScale(1);
  startObj->object().SetLocalPosition({float(tileWidth() * Dice().Range(0, 4)), -240});
  // Undoes the field's stretch so that the picture keeps its shape: 80 high in a field stretched
  // by 1.25 is 100 again.
  startObj->sprite->object().SetLocalScale({100, 100 / scale_});
  const GAME_PLAY_MODE mode = GlobalService::Instance()->playmode;
  LogInfo("MODE: " + std::to_string(int(mode)));
  // An online play has no start tile to press, so something else must start it.
  startObj->object().SetActive(mode != GAME_PLAY_MODE::ONLINE);
}

void InGameUIControllerSyncOp3::SetupInGameData() {
  const GameConfigModel& config = FieldConfig();
  audio1->Setup();
  TakeThemesLine();
  CantrelGameplayData::Instance()->ResetNewGame();
  perfectRoot->SetActive(true);
  const bool isJudged = config.PERPECT_MODE && !offPerfect;
  perfectImage->SetActive(isJudged && config.PERPECT_LINE);
  if (isJudged) {
    perfectRoot->SetLocalPosition({0, scale_ * config.PERPECT_LOCATION});
    perfectImage->SetLocalPosition({0, scale_ * config.PERPECT_LOCATION_Y_SPRITE});
  }
  // Comes last because the key points are taken from the line's final place.
  PlaceKeys();
}

void InGameUIControllerSyncOp3::TakeThemesLine() {
  const auto theme = ThemeOfPlay();
  if (!theme || !theme->perfectImg) return;
  theme->perfectImg->SetParent(perfectImage.Get(), false);
  theme->perfectImg->SetActive(true);
  // Only the renderer is switched off. The theme's picture is now a child of this object and would
  // vanish with it.
  perfectImage->Get<SpriteRenderer>()->SetEnabled(false);
}

void InGameUIControllerSyncOp3::ResetForNewGame() {
  if (MarksScores()) friendPoint->Init();
  const Vec3 place = noteCamera->object().LocalPosition();
  // The view goes back to the beginning before SetupInGameData, which works out the key points
  // through the camera.
  noteCamera->object().SetLocalPosition({0, 0, place.z});
  SetupInGameData();
  startObj->ResetForNewGame();
  // The loop below uses each note without a check, so those that are gone must leave first.
  DropGone();
  for (const Ref<NoteBase>& note : listNoteActive) PushToPool(*note);
  listNoteActive.clear();
  // Empty on the first play and after a change of tiles. CreateTilesInStart fills both pools, so
  // one test serves for both.
  if (poolNoteSimple.empty()) CreateTilesInStart();
  noteTouchEffect->OnGameReset();
  for (const Ref<NoteBonus>& box : listBonusTiles) {
    // Boxes have no pool; they are made for a note and destroyed.
    if (box) Destroy(box->object());
  }
  listBonusTiles.clear();
  touches_.clear();
  LProgressNoteEvent.clear();
  distanTouchFalse = cacheLastPosLimit = 0;
}

// ---- Notes

void InGameUIControllerSyncOp3::CreateTilesInStart() {
  for (size_t i = 0; i < kIdleNotes; ++i) {
    for (const bool isLong : {false, true}) PushToPool(CreateNote(isLong));
  }
}

// That of the theme where the player likes it. A theme without one is played with the usual notes from then
// on.
const SceneObject& InGameUIControllerSyncOp3::PatternOf(bool isLong) const {
  const std::string& theme = GlobalService::Instance()->actionPhaseThemes;
  if (theme != "DEFAULT" && TileStyle(theme) != 0) {
    const auto room = ThemeOfPlay();
    const NoteBase* const note = !room    ? nullptr
                                 : isLong ? room->GetNoteStyle<NoteMultiSyncOp3>()
                                          : static_cast<NoteBase*>(room->GetNoteStyle<NoteSimpleSyncOp3>());
    if (note) return note->object();
    // Storing 0 makes the next call skip the theme at the first test.
    SetTileStyle(theme, 0);
  }
  return (isLong ? noteMultiTemplate : noteSimpleTemplate)->root();
}

NoteBase& InGameUIControllerSyncOp3::CreateNote(bool isLong) {
  NoteBase& note = *Instantiate(PatternOf(isLong), poolRoot.Get()).Get<NoteBase>();
  note.SetupInPool(*poolRoot);
  for (SpriteRenderer* picture : note.object().GetAllInChildren<SpriteRenderer>(true)) {
    const Vec2 drawn = picture->object().LocalScale();
    // Simple pictures are divided by the stretch once, when the note is made. A pooled note keeps
    // that scale, so doing it again on reuse would shrink it each time.
    if (picture->mode == SpriteMode::Simple) picture->object().SetLocalScale({drawn.x, drawn.y / scale_});
  }
  return note;
}

NoteBase& InGameUIControllerSyncOp3::Pop(bool isLong) {
  std::vector<Ref<NoteBase>>& pool = isLong ? poolNoteMulti : poolNoteSimple;
  // Pooled notes can be destroyed from outside, and front() below is used without a check.
  std::erase_if(pool, [](const Ref<NoteBase>& note) { return !note; });
  // An empty pool is no failure: the new note goes straight to the caller and enters the pool only
  // when it is done.
  if (pool.empty()) return CreateNote(isLong);
  NoteBase& note = *pool.front();
  pool.erase(pool.begin());
  return note;
}

void InGameUIControllerSyncOp3::PushToPool(NoteBase& note) {
  // Reset comes before isLongNote is read, so it must leave that flag alone, or the note would
  // land in the wrong pool.
  note.Reset();
  (note.isLongNote ? poolNoteMulti : poolNoteSimple).push_back(note);
}

NoteBase& InGameUIControllerSyncOp3::AddNote(bool isLong, const std::shared_ptr<Cantrel::NoteData>& data,
                                             Vec3 spawnPos, int coffLoop, int tileIndex, int column,
                                             bool isSilent) {
  NoteBase& note = Pop(isLong);
  note.Setup(data, spawnPos, coffLoop, tileIndex, column, isSilent);
  // Both halves of a pair get the same index, since it is raised once for each CreateNewNote.
  note.GlobalIndex = globalIndexNote;
  listNoteActive.push_back(note);
  return note;
}

void InGameUIControllerSyncOp3::CreateNewNote(const std::shared_ptr<Cantrel::NoteData>& data, Vec3 spawnPos,
                                              int coffLoop, int tileIndex, int column) {
  using enum Cantrel::NoteDataType;
  ++globalIndexNote;
  const bool isLong = data->type == Multi || data->type == Dual_Multi;
  const bool isPair = data->type == Dual_Single || data->type == Dual_Multi;
  // The sounding half enters the list first and its silent partner right behind it; ChooseLane
  // counts on them being neighbours.
  NoteBase& note = AddNote(isLong, data, spawnPos, coffLoop, tileIndex, column, false);
  if (isPair) {
    const int other = CantrelGameplayData::GetIndexOfCouple(column);
    NoteBase& partner = AddNote(isLong, data, spawnPos, coffLoop, tileIndex, other, true);
    note.dual_note_referen = partner;
    partner.dual_note_referen = note;
  } else if (isActiveBonusBox) {
    // Only single notes carry boxes, so a pair is passed over even when its index was drawn.
    ProgressRandomBonusBox(note, spawnPos);
  }
}

NoteBase* InGameUIControllerSyncOp3::GetLastNoteActive() const {
  // Gives null for an empty list, and also when the last note itself is gone.
  return listNoteActive.empty() ? nullptr : listNoteActive.back().Get();
}

void InGameUIControllerSyncOp3::DropGone() {
  std::erase_if(listNoteActive, [](const Ref<NoteBase>& note) { return !note; });
}

// ---- Each frame of a play

void InGameUIControllerSyncOp3::ProcessUpdate() {
  // The clock, the sound and the camera all use this one value, so they stay in step within a
  // frame.
  const float delta = Time().SmoothDeltaTime();
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  play.timeInGamePlay += delta;
  const GlobalService& session = *GlobalService::Instance();
  if (session.playmode == GAME_PLAY_MODE::TRIALTHEMES) {
    // Worked out in the first frame only. A pack's own time is used if it is above zero; a missing
    // song, pack or time gives 30 seconds.
    if (trialTime <= 0) {
      constexpr float kUsualTrial = 30;
      const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
      const auto& packs = ConfigManager::Instance()->configSongPack;
      const auto pack = song && packs ? packs->GetPackContanSongId(song->GetCorrectSongId()) : nullptr;
      trialTime = pack && pack->trialTime > 0 ? float(pack->trialTime) : kUsualTrial;
    }
    if (play.timeInGamePlay >= trialTime) return EffectStopTrialThemes();
  }
  audio1->ProcessUpdate(delta);
  // The camera moves before the lower edge is read, so notes are judged against what this frame
  // shows.
  MoveCamera(delta);
  DropGone();
  const float bottom = GetBottomPosition().y;
  // After a loss no note goes back to the pool in this frame; the routine still has to show the
  // one that was missed.
  if (!CheckGameOver(bottom)) CheckNoteFinished(bottom);
  OnlineProgress();
}

void InGameUIControllerSyncOp3::MoveCamera(float delta) {
  SceneObject& view = noteCamera->object();
  const Vec3 before = view.LocalPosition();
  cacheDeltaMove = {0, CantrelGameplayData::Instance()->CameraSpeed() * delta};
  view.SetLocalPosition(before + cacheDeltaMove);
}

void InGameUIControllerSyncOp3::CheckNoteFinished(float bottom) {
  constexpr int kEndOfRound = 5;  // codes above it
  size_t collected = 0;
  for (const Ref<NoteBase>& note : listNoteActive) {
    if (!note->isFinish) continue;
    // Unfinished notes are passed over, but the first finished one still in view ends the search.
    // If listCanReset is full, the rest wait for a later frame.
    if (bottom <= note->GetTopHeightForReset() || collected == listCanReset.size()) break;
    // Notes are only gathered here; taking them out of listNoteActive now would break the loop
    // over it.
    listCanReset[collected++] = note;
    // The silent half of a pair is left out, or the next round would be started twice.
    if (!note->isSilentNote && note->data->noteEvent > kEndOfRound) StartRoutine(waitForLoopGame());
  }
  resetNoteToPool();
}

void InGameUIControllerSyncOp3::resetNoteToPool() {
  for (Ref<NoteBase>& slot : listCanReset) {
    // The exchange empties the slot, so nothing is left over for the next call.
    const Ref<NoteBase> note = std::exchange(slot, nullptr);
    if (!note) continue;
    std::erase_if(listNoteActive, [&](const Ref<NoteBase>& active) { return active.Get() == note.Get(); });
    // Read before PushToPool, whose Reset may clear it.
    const bool wasSilent = note->isSilentNote;
    PushToPool(*note);
    // One new note is asked for per sounding note, since a pair is made in a single step.
    if (!wasSilent) gameplay->GenerateNextTile2();
  }
}

// ---- The next round

Routine InGameUIControllerSyncOp3::waitForLoopGame() {
  // The state stays Paused for 1.7 seconds in all, with the notes put back after the first 0.2.
  gameplay->PauseGame();
  co_await Seconds(0.2);
  ResetForNewLoop();
  co_await Seconds(1.5);
  // After the background it waits for a touch.
  if (gameplay->CurrentState() == DururIviroduzoGamePlaySyncOp3::GameState::Paused) gameplay->StartGame();
}

void InGameUIControllerSyncOp3::ResetForNewLoop() {
  LogInfo("ResetForNewLoop");
  tileOderSync = 0;
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  if (const SongRow& song = GlobalService::Instance()->CurrentSongPlay())
    play.SetSpeed(song->GetSpeedinGameTrack(play.InGameTrack));
  audio1->ResetOnStart();
  // Comes after SetSpeed, so that the sound runs at the new speed from the start of the round.
  CantrelNativeAudio::Instance()->SetPlayingSpeed(play.Speed());
  ResetPosContinue();
}

float InGameUIControllerSyncOp3::ResetPosListNotes() {
  DropGone();
  const NoteBase* const next = GetLastNoteCanTouch();
  // Measured before the notes are moved; afterwards the difference would be zero.
  const float way = next ? next->posNative.y - next->Y() : 0;
  for (const Ref<NoteBase>& note : listNoteActive) {
    note->isNotSyncNote = false;
    note->object().SetLocalPosition({note->object().LocalPosition().x, note->posNative.y});
    note->distanTouchFalse = 0;
  }
  return way;
}

// The notes go back to their own places, and the view with them.
void InGameUIControllerSyncOp3::ResetPosContinue() {
  SceneObject& view = noteCamera->object();
  // The view moves as far as the next note does, so that note seems to stay in place: from 4850
  // back to 5000 is 150, and with scale_ at 1.25 the view rises by 187.5.
  view.SetLocalPosition(view.LocalPosition() + Vec3(0, ResetPosListNotes() * scale_));
  distanTouchFalse = 0;
}

// ---- Others

void InGameUIControllerSyncOp3::OnChangeTilesThems(Message&) {
  DropGone();
  // Pooled notes still have the old look, so they go as well. The empty pools make ResetForNewGame
  // build new ones from the chosen pattern.
  for (std::vector<Ref<NoteBase>>* notes : {&listNoteActive, &poolNoteSimple, &poolNoteMulti}) {
    for (const Ref<NoteBase>& note : *notes) {
      if (note) Destroy(note->object());
    }
    notes->clear();
  }
  // Left to the end, when no list holds an old note any more.
  gameplay->PrepareNewGame();
}

void InGameUIControllerSyncOp3::PlayAutoGame() {
  // Set before the start, because PlaysItself reads it from the first note on. The start tile is
  // hidden since nobody is there to press it.
  gameplay->isListenThisSong = true;
  Utils::AnalyticsHelper::Instance().LogClickItem("Auto Play");
  startObj->object().SetActive(false);
  gameplay->OnStartGame(false);
}

}  // namespace Orvane::Cantrels
