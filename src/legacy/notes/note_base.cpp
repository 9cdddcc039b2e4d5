/*
 * Places, grades and scores a note of the older engine. SetupInPool comes first, since it names
 * the root to which Reset returns the note; Setup then takes it into the field for one entry of
 * the chart. While it stands there, Takes tells whether a touch hits it, GetModePerfect grades the
 * press, and CountPress hands sound, count and points on to the field and the play data, which are
 * reached as singletons.
 */
#include "legacy/notes/note_base.h"

#include "base/game_const.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"

using Orvane::Cantrels::NoteBase;

DESCRIBE(NoteBase) {
  // Without this picture Setup fails; the others may be missing, which is why RefeshUI tests
  // before it swaps.
  field("sprite", &NoteBase::sprite).Required();
  field("pressNoteSimple", &NoteBase::pressNoteSimple);
  field("onNoteSimple", &NoteBase::onNoteSimple);
  field("addAvatar", &NoteBase::addAvatar);
  field("sptLine", &NoteBase::sptLine);
  field("hideLineNoteWhenBestScore", &NoteBase::hideLineNoteWhenBestScore);
}

namespace Orvane::Cantrels {
namespace {

const GameConfigModel& NoteConfig() {
  return *ConfigManager::Instance()->configs;
}

}  // namespace

InGameUIControllerSyncOp3& NoteBase::Field() {
  return *InGameUIControllerSyncOp3::Instance();
}

// `_data` must not be null: its height is read even for a bonus, which then doesn't keep it. The
// object is drawn `distanTouchFalse` above `posNative`, so Y() and `posNative.y` differ by that
// much.
void NoteBase::Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
                     int _column, bool _isSilentNote) {
  constexpr float kReach = 200, kMoreWhenFast = 240;
  const InGameUIControllerSyncOp3& field = Field();
  isNotSyncNote = false;
  isSilentNote = _isSilentNote;
  distanTouchFalse = field.distanTouchFalse;
  coffLoop = _coffLoop;
  tileIndex = _tileIndex;
  indexColumn = _column;
  posNative = {field.tileWidth() * float(_column), _spawnPos.y + field.HeightOf(*_data)};
  if (!isBonus) data = std::move(_data);
  object().SetParent(field.lineRoot.Get(), false);
  object().SetLocalScale(1);
  object().SetLocalPosition({posNative.x, posNative.y + distanTouchFalse});
  object().SetActive(true);
  const float speed = std::max(CantrelGameplayData::Instance()->GetSpeedSoundTrack(), 1.0f);
  // Faster songs get a taller touch area: 680 up to speed 1, 800 at 1.5, and 920 from speed 2 on.
  boxHeight = kHeight + kReach + std::min((speed - 1) * kMoreWhenFast, kMoreWhenFast);
  height = kHeight;
  isClickable = true;
  isFinish = false;
  RefeshUI();
  sprite->SetAlpha(1);
}

void NoteBase::RefeshUI() {
  if (sprite && onNoteSimple) sprite->sprite = onNoteSimple;
}

void NoteBase::SetupInPool(SceneObject& _rootPool) {
  poolRoot = _rootPool;
  Reset();
}

// The data, the round and the tile index stay as they were until the next Setup.
void NoteBase::Reset() {
  object().SetParent(poolRoot.Get(), false);
  object().SetLocalScale(1);
  object().SetLocalPosition({});
  dual_note_referen = nullptr;
  isClickable = true;
  isFinish = isSilentNote = isNotSyncNote = false;
}

int NoteBase::GradeOf(float pressDistance, float noteDistance) {
  const GameConfigModel& config = NoteConfig();
  // A press too far from the line gets 1 at once, however well the note itself lies.
  if (pressDistance >= config.DISTANCE_WITH_NOTE) return 1;
  return noteDistance < config.DISTANCE_PERFECT ? 3 : noteDistance < config.DISTANCE_GOOD ? 2 : 1;
}

int NoteBase::GetModePerfect(float vecPerfect, float pressLocation) const {
  return GradeOf(std::abs(vecPerfect - pressLocation),
                 std::abs(vecPerfect - (Y() + NoteConfig().NOTE_CENTER)));
}

float NoteBase::GetTopHeightForPass() const {
  constexpr float kPressedBefore = 300;  // by a song that plays itself
  // In a song that plays itself the limit lies 300 below the note, otherwise 480 above its lower
  // edge, unless a kind of note overrides that distance.
  return Field().PlaysItself() ? Y() - kPressedBefore : Y() + GetDistanceAcceptPass();
}
float NoteBase::GetTopHeightForReset() const {
  constexpr float kBelow = 400;
  return Y() + float(height) + kBelow;
}

bool NoteBase::Takes(Vec3 point, float probe) const {
  const float left = object().LocalPosition().x, middle = Y() + NoteConfig().NOTE_CENTER;
  // The right edge belongs to the next column, so no point falls into two. With a box of 680 the
  // point may lie from 340 below the middle to 340 plus `probe` above it.
  return point.x >= left && point.x < left + Field().tileWidth() && point.y >= middle - boxHeight / 2 &&
         point.y - probe <= middle + boxHeight / 2;
}

// Needs `data`, which a bonus never stores. The two flags leave out the place or the sound and
// count, but the grade and the points are given in any case.
void NoteBase::CountPress(const TouchCover* touch, int mode, Camera* cam) {
  InGameUIControllerSyncOp3& field = Field();
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  if (!isNotSyncNote) {
    const Vec3 place = field.PlaysItself() ? object().ToWorld({0, NoteConfig().NOTE_CENTER})
                       : cam && touch      ? cam->ToWorld(touch->position.XY())
                                           : object().Position();
    field.IncreasePressSuccessSync(*data, place);
  }
  if (!isSilentNote) {
    field.IncreasePressSuccess(*data);
    field.PlaySound(*data, data->timeAppear, data->timeKeepSong, play.Speed());
    play.NoteTouch(true, false);
  }
  const int grade = GameConst::Now().isPlayAuto ? 3 : mode;
  InGameUIControllerSyncOp3::onTappedNote()(grade);
  field.gameplay->IncreaseAndShowScore(grade, 1);
}

// The object's scale undoes the field's scale in the size: 100 percent gives 4.8 * scale, times
// 100 / scale, which is 480 units again. Less than one percent is drawn as one.
void NoteBase::Stretch(SpriteRenderer& picture, float percent) {
  constexpr float kGap = 4, kPictureUnit = 100;
  const InGameUIControllerSyncOp3& field = Field();
  picture.mode = SpriteMode::Sliced;
  picture.size = {(field.tileWidth() - kGap) / kPictureUnit,
                  std::max(percent, 1.0f) * float(kHeight) / (100 * kPictureUnit) * field.scale()};
  picture.object().SetLocalScale({kPictureUnit, kPictureUnit / field.scale()});
}

void NoteBase::FadeOut(float fadeDuration) {
  if (sprite) TweenAlpha(*sprite, 0, fadeDuration);
}

}  // namespace Orvane::Cantrels
