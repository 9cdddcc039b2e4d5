/*
 * Shapes notes for two kinds of themes by overriding steps of the usual simple and multi notes.
 * SetUpTileUI lays out the resting look from the note's height, and ActiveTouchUI lets the bar
 * grow while the note is held. The POPULAR notes also work with the lights of the theme: a tapped
 * one can vanish in favour of its light, and a held one reports the start and end of its hold
 * through CantrelGameplayData under one index.
 */
#include "legacy/themes/note_skins.h"

#include "charts/cantrel_gameplay_data.h"
#include "engine/data/describe.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(BLUESKY_simple_note) {
  base<NoteSimpleSyncOp3>();
}
DESCRIBE(BLUESKY_multi_note) {
  base<NoteMultiSyncOp3>();
  field("topNew", &BLUESKY_multi_note::topNew).Required();
  field("botNew", &BLUESKY_multi_note::botNew).Required();
  field("pointTop", &BLUESKY_multi_note::pointTop).Required();
}
DESCRIBE(POPULAR_simple_note) {
  base<NoteSimpleSyncOp3>();
  field("useNotePos", &POPULAR_simple_note::useNotePos);
}
DESCRIBE(POPULAR_multi_note) {
  base<NoteMultiSyncOp3>();
  field("lineScaleX", &POPULAR_multi_note::lineScaleX);
  field("addHeightLine", &POPULAR_multi_note::addHeightLine);
  field("topTails", &POPULAR_multi_note::topTails).Required();
}

namespace {

constexpr float kPercent = 4.8f;  // of a simple note's height, in units of the field

// What a stretched picture shows keeps its shape on every screen.
void Draw(SpriteRenderer& picture, Vec2 size, float scale) {
  // The size is multiplied by the scale and the object divided by it, so the height stays the same
  // while the borders of the slices are squeezed. With a scale of 2, a height of 4.8 is drawn as
  // 9.6 at half size, which makes up for the field's own stretch.
  picture.mode = SpriteMode::Sliced;
  picture.size = {size.x, size.y * scale};
  picture.object().SetLocalScale({1, 1 / scale});
}

}  // namespace

// ---- With ornaments

void BLUESKY_multi_note::ShowBody(bool isShown) {
  for (SceneObject* const part : {&sprite->object(), topNew.Get(), botNew.Get(), &lineSprite->object()})
    part->SetActive(isShown);
}

void BLUESKY_multi_note::SetUpTileUI() {
  constexpr float kPoint = 160, kLineEnds = 380, kLineOverlap = 0.98f;
  Stretch(*sprite, float(height) / kPercent);
  // The line is shorter than the body by kLineEnds. A height of 960 gives a body of 200 percent
  // and a line of about 123.
  Stretch(*lineSprite, (float(height) - kLineEnds) / kLineOverlap / kPercent);
  lineSprite->size.x = 0.2f;
  OrvHelpers::SetLocalY(*topNew, float(height) - sizeTopBot);
  OrvHelpers::SetLocalY(*pointTop, float(height) - kPoint);
  objActive->SetActive(false);
  // Undoes EffectWhenFinishSub, which hides these parts at the end of a hold.
  ShowBody(true);
}

void BLUESKY_multi_note::ActiveTouchUI(float heightActive) {
  objActive->SetActive(true);
  // The bar stays below the touched height to leave room for the ornaments. At a height of 480 and
  // a scale of 1 there are 100 - 10 = 90 steps, so the top is at 90 * 3 + 90 = 360. Steps are not
  // rounded.
  const float steps = (heightActive - 2 * sizeTopBot) / sizeMidtile - 10 / Field().scale();
  const float top = steps * sizeMidtile + sizeTopBot;
  Stretch(*tailSprite, top / kPercent);
  OrvHelpers::SetLocalY(headSprite->object(), top);
}

// ---- With lights of the theme

const std::vector<SpriteRenderer*>& POPULAR_simple_note::spts() {
  // Gathered once and kept, so pictures added to the note later are not faded with the rest.
  if (_spts.empty()) _spts = object().GetAllInChildren<SpriteRenderer>(true);
  return _spts;
}

void POPULAR_simple_note::Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop,
                                int _tileIndex, int _column, bool _isSilentNote) {
  // An earlier Press may have left the pictures invisible.
  for (SpriteRenderer* const picture : spts()) picture->SetAlpha(1);
  NoteSimpleSyncOp3::Setup(std::move(_data), _spawnPos, _coffLoop, _tileIndex, _column, _isSilentNote);
}

void POPULAR_simple_note::Press(const TouchCover* _touchCover, int mode, Camera* cam) {
  // Read before the base handles the press, which may change isClickable.
  const bool isTapped = isClickable && _touchCover;
  NoteSimpleSyncOp3::Press(_touchCover, mode, cam);
  if (!useNotePos || !isTapped) return;
  for (SpriteRenderer* const picture : spts()) picture->SetAlpha(0);
}

void POPULAR_multi_note::SetUpTileUI() {
  const float scale = Field().scale(), tall = float(height) / 100;
  objActive->SetActive(false);
  Draw(*sprite, {CACHE_WIDTH_NOTE, tall}, scale);
  // A height of 960 leaves 9.6 - 2.5 = 7.1 for the line; a note too short for one gets 0, not a
  // negative size.
  Draw(*lineSprite, {lineScaleX, std::max(tall - CACHE_HEIGHT_LINE + addHeightLine, 0.0f)}, scale);
  bgSpriteObject->SetActive(true);
  lineSprite->object().SetActive(true);
}

void POPULAR_multi_note::ActiveTouchUI(float heightActive) {
  constexpr float kBarWidth = 2.48f;
  const float top = heightActive / 100 / TAIL_SCALE;
  Draw(*tailSprite, {kBarWidth, top}, Field().scale());
  topTails->SetLocalPosition({MID_NOTE, top});
  // objActive also tells whether this hold has been reported. Later calls only move the bar, and
  // SetUpTileUI clears the mark.
  if (objActive->IsActive()) return;
  objActive->SetActive(true);
  if (!myCam) return;
  // The theme's lights take the place of a held note as a share of the view.
  const Vec2 place = myCam->ToViewport(topTails->Position());
  CantrelGameplayData::Instance()->NoteTouch({place.x, place.y}, LightIndex(), true);
}

void POPULAR_multi_note::Press(const TouchCover* _touchCover, int mode, Camera* cam) {
  NoteMultiSyncOp3::Press(_touchCover, mode, cam);
  // Kept for ActiveTouchUI, which is given no camera.
  myCam = cam;
}
void POPULAR_multi_note::OnReleaseTouch() {
  NoteMultiSyncOp3::OnReleaseTouch();
  // Must be the index given to NoteTouch, or the light would not be found. Tile 7 in column 2 has
  // 30.
  CantrelGameplayData::Instance()->NoteEnded(LightIndex());
}
void POPULAR_multi_note::OnKeepTouchEnd() {
  NoteMultiSyncOp3::OnKeepTouchEnd();
  CantrelGameplayData::Instance()->NoteEnded(LightIndex());
}
