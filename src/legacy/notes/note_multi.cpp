/*
 * Runs a long note from the press to its bonus. Press counts it like a simple note, and
 * OnShowUIWhenPress lights the part below the finger. From then on OnFrame lengthens that part as
 * the camera climbs, and once it reaches the note's height, OnReleaseTouch pays the bonus.
 * OnKeepTouchEnd stops the growth without paying. Notes are used again, so what the end hides or
 * fades, SetUpTileUI has to bring back.
 */
#include "legacy/notes/note_multi.h"

#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "session/global_service.h"

using Orvane::Cantrels::NoteMultiSyncOp3;

DESCRIBE(NoteMultiSyncOp3) {
  using Note = NoteMultiSyncOp3;
  base<Orvane::Cantrels::NoteBase>();
  field("topSprite", &Note::topSprite);
  field("BotSprite", &Note::BotSprite);
  field("posEnd", &Note::posEnd);
  field("tailSprite", &Note::tailSprite).Required();
  field("headSprite", &Note::headSprite).Required();
  field("objActive", &Note::objActive).Required();
  field("bgSpriteObject", &Note::bgSpriteObject);
  field("lineSprite", &Note::lineSprite);
  field("blinkEffectObject", &Note::blinkEffectObject);
  field("lbScoreLabel", &Note::lbScoreLabel).Required();
  field("LspriteNum", &Note::LspriteNum).Required();
  field("LUISriteNum", &Note::LUISriteNum).Required();
  field("spriteNumParent", &Note::spriteNumParent).Required();
}

namespace Orvane::Cantrels {
namespace {

// A hundredth of a simple note's 480 units, the measure in which Stretch takes heights.
constexpr float kUnitsPerPercent = 4.8f, kHeldDone = 0.25f;

void Show(const Ref<SceneObject>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}

}  // namespace

// ---- Setting up

void NoteMultiSyncOp3::Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop,
                             int _tileIndex, int _column, bool _isSilentNote) {
  constexpr float kSecondsPerPoint = 0.3f;
  // Has to run first: it fills `data`, which is read below, and sets a height and a touch area
  // that are replaced here.
  NoteBase::Setup(std::move(_data), _spawnPos, _coffLoop, _tileIndex, _column, _isSilentNote);
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  // Whole steps of 0.3 seconds, at least one: a second gives 3.
  score = std::max(int(data->duration / kSecondsPerPoint), 1);
  height = int(data->duration * (song ? song->beginDistanceBySecond : 0));
  SetBox();
  cacheYHeight = 0;
  isMoveComplete = isActive = isActiveAuto = false;
  lbScoreLabel->SetActive(false);
  SetUpTileUI();
}

// Has to follow each change of `height`, since the label sits at the note's upper end. The touch
// area depends on the speed alone: 700 if the song stands still, 800 at speed 1, and at most
// `most` above that.
void NoteMultiSyncOp3::SetBox() {
  constexpr float kLeast = 700, kReach = 100;
  const float speed = CantrelGameplayData::Instance()->GetSpeedSoundTrack(),
              most = MAX_COLLIDER_ADDITIONAL_SIZE;
  lbScoreLabel->SetLocalPosition({40, float(height)});
  boxHeight = speed > 0 ? kLeast + kReach + std::min((speed - 1) * most, most) : kLeast;
}

void NoteMultiSyncOp3::SetUpTileUI() {
  ForceCutSub();
  objActive->SetActive(false);
  sprite->object().SetActive(true);
  Show(bgSpriteObject, true);
  Show(blinkEffectObject, false);
  if (lineSprite) lineSprite->object().SetActive(true);
}

void NoteMultiSyncOp3::ForceCutSub() {
  constexpr float kLineEnds = 434;  // of the note's height, without a line
  const int percent = int(float(height) / kUnitsPerPercent), cap = topSprite ? TOP_SIZE : 0;
  Stretch(*sprite, float(percent - cap));
  if (lineSprite) {
    Stretch(*lineSprite, (float(height - cap) - kLineEnds) / kUnitsPerPercent);
    // Has to follow Stretch, which makes the picture as wide as a column.
    lineSprite->size.x = 0.2f;
  }
  // A note with an upper end also needs `posEnd` and a `BotSprite` that has a child; none of them
  // is tested here.
  if (!topSprite) return;
  topSprite->object().SetPosition(posEnd->Position());
  topSprite->SetAlpha(1);
  BotSprite->SetAlpha(1);
  SceneObject& decoration = *BotSprite->object().children().front();
  decoration.SetActive(true);
  // The decoration grows with the note only between one and two rows: 1.5 at a height of 720, 2 at
  // 1440.
  decoration.SetLocalScale({decoration.LocalScale().x, std::clamp(float(percent) / 100, 1.0f, 2.0f)});
}

// Shortens or lengthens a note that is already set up. The bonus follows the new height, as it is
// reckoned at the end, but `score` keeps its value from Setup.
void NoteMultiSyncOp3::ForceCut(float newHeight) {
  height = int(newHeight);
  SetBox();
  SetUpTileUI();
}

// ---- Held

void NoteMultiSyncOp3::Press(const TouchCover* _touchCover, int mode, Camera* cam) {
  if (!isClickable) return;
  // Cleared before anything is counted, so a second touch can't score the note again. `isFinish`
  // is set here as well, so it means pressed, not held to the end.
  isClickable = false;
  isFinish = true;
  isMoveComplete = false;
  if (_touchCover) Field().CacheTouchForNote(*_touchCover, *this);
  CountPress(_touchCover, mode, cam);
  // Lets OnFrame light the note without a finger, as OnShowUIWhenPress isn't needed then.
  isActiveAuto = Field().PlaysItself();
  Show(blinkEffectObject, true);
  if (_touchCover && !isActiveAuto) Field().noteTouchEffect->OnTouchDown(object(), *_touchCover);
}

void NoteMultiSyncOp3::OnShowUIWhenPress(Vec3 posTouch) {
  constexpr float kAboveFinger = 190, kLeast = 380;
  isActive = true;
  // A touch 100 above the note's lower edge would give 290 and is raised to 380; one at 300 gives
  // 490. A shorter note cuts this off when it is drawn.
  cacheYHeight = std::max(posTouch.y + kAboveFinger - Y(), kLeast);
  OnShowUIWhenPressSub();
  ActiveTouchUI(std::min(cacheYHeight, float(height)));
}

void NoteMultiSyncOp3::ActiveTouchUI(float heightActive) {
  objActive->SetActive(true);
  const float percent = heightActive / kUnitsPerPercent - 10 / Field().scale();
  Stretch(*tailSprite, percent);
  // Puts the head where the tail ends: at scale 1 a lit height of 480 gives 90 percent, and so
  // 432.
  headSprite->object().SetLocalPosition({headSprite->object().LocalPosition().x, percent * kUnitsPerPercent});
}

void NoteMultiSyncOp3::OnFrame() {
  // `isActiveAuto` stays set after the end, so it is `isMoveComplete` that stops a note which
  // plays itself.
  if ((isActive || isActiveAuto) && !isMoveComplete) IncreaseActiveHeight(Field().cacheDeltaMove.y);
}

void NoteMultiSyncOp3::IncreaseActiveHeight(float addY) {
  if (addY == 0) return;
  cacheYHeight += addY / Field().scale();
  ActiveTouchUI(std::min(cacheYHeight, float(height)));
  // `cacheYHeight` may overshoot, as only the drawing is cut to the note's height.
  if (cacheYHeight >= float(height)) OnReleaseTouch();
}

// One for each row but the first; halves go to the even neighbour.
int NoteMultiSyncOp3::BonusFor(int height) {
  // Heights of 960 and 1200 both give 1, 1440 gives 2 and 1680 gives 3. A note shorter than two
  // rows still gets 1.
  return std::max(int(std::nearbyint(float(height) / kHeight)) - 1, 1);
}

void NoteMultiSyncOp3::OnReleaseTouch() {
  // The exchange pays the bonus once, however often this is called; the touch is reported as ended
  // each time.
  if (!std::exchange(isMoveComplete, true)) {
    const int bonus = BonusFor(height);
    SetTextNumScore(bonus);
    lbScoreLabel->SetActive(true);
    Field().gameplay->IncreaseAndShowScore(0, bonus);
    EffectWhenFinish();
    isActive = false;
  }
  CantrelGameplayData::Instance()->NoteTouch(false, false);
}

void NoteMultiSyncOp3::SetTextNumScore(int points) {
  // Only the label stops at 99; the score gets the whole bonus.
  const int shown = std::min(points, 99);  // there are two places
  const bool hasTens = shown > 9;
  spriteNumParent->SetLocalPosition({hasTens ? 20.0f : 45.0f, spriteNumParent->LocalPosition().y});
  LUISriteNum[1]->SetEnabled(hasTens);
  if (hasTens) LUISriteNum[0]->sprite = LspriteNum[size_t(shown / 10)];
  // The flag serves as the index: 7 goes into the first place alone, while 42 puts 4 there and 2
  // into the second.
  LUISriteNum[hasTens]->sprite = LspriteNum[size_t(shown % 10)];
}

// Leaves `isMoveComplete` alone, so no bonus is paid, and the lit part stays as long as it was.
void NoteMultiSyncOp3::OnKeepTouchEnd() {
  isActive = false;
  OnKeepTouchEndSub();
  Field().noteTouchEffect->OnTouchUp(object());
  CantrelGameplayData::Instance()->NoteTouch(false, false);
}
void NoteMultiSyncOp3::OnKeepTouchEndSub() {
  Show(blinkEffectObject, false);
}

void NoteMultiSyncOp3::EffectWhenFinish() {
  EffectWhenFinishSub();
  Field().UpdateNewPointInProgressShowFriend();
}
void NoteMultiSyncOp3::EffectWhenFinishSub() {
  Show(blinkEffectObject, false);
  Show(bgSpriteObject, false);
  if (lineSprite) lineSprite->object().SetActive(false);
  objActive->SetActive(false);
  sprite->SetAlpha(kHeldDone);
  if (!topSprite) return;
  topSprite->SetAlpha(kHeldDone);
  BotSprite->SetAlpha(kHeldDone);
  // ForceCutSub switches this on again and restores both ends' alpha when the note is next set up.
  BotSprite->object().children().front()->SetActive(false);
}

// Fades all the renderers, since a long note has several, and then switches the object off; the
// next Setup makes it active again.
void NoteMultiSyncOp3::FadeOut(float fadeDuration) {
  for (SpriteRenderer* part : object().GetAllInChildren<SpriteRenderer>()) TweenAlpha(*part, 0, fadeDuration);
  CallLater(fadeDuration, [this] { object().SetActive(false); }, {.owner = this, .gameTime = true});
}

}  // namespace Orvane::Cantrels
