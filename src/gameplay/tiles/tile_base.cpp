/*
 * Carries a tile through one use: it is set up with a note, watched as the line comes up to it,
 * pressed, and reported to the field. A press goes from OnPointerDown through OnHit to Hit, where
 * TakeHit decides whether it counts before effects, receiver and haptics follow. The hit flags
 * guard that path, so a tile that was hit or saved by a shield can't be hit again until the next
 * Setup. Derived tiles replace single steps and rely on Setup having run first. The fever look
 * follows a message on the bus, and other pictures are shown or hidden according to it.
 */
#include "gameplay/tiles/tile_base.h"

#include "charts/midi_generator_new.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"
#include "session/developer_values.h"

using Cantrel::NoteDataType;

DESCRIBE(TileBase) {
  field("sprite", &TileBase::sprite);
  field("hitBox", &TileBase::hit_box);
  field("effFeverMode", &TileBase::effFeverMode);
  field("endHitEffect", &TileBase::endHitEffect);
  field("feverSprite", &TileBase::feverSprite);
  field("positionEffectWhenHit", &TileBase::positionEffectWhenHit);
  field("centerEffectWhenHit", &TileBase::centerEffectWhenHit);
  field("tileWord", &TileBase::tileWord);
}

namespace {
// Two notes of one list never lie at the same depth: the earlier is nearer, and takes the press.
constexpr float kDepthOfNote = 0.0000001f;
constexpr float kReach = MidiGeneratorNew::SIZE_Y_TILE / 4;  // a tile's middle is that close to the line
constexpr float kEffectMargin = 3.5f;  // effects stay within the lane's width / this around its middle
struct FieldCamera {
  Ref<Camera> camera;
};

// An experiment with what a hit feels like; read once, for tiles ask at every hit.
struct HapticTest {
  bool isIn = AbtestController::Instance()->GetOptionAb(ABName::AB_HAPTIC_TILE) >= 0;
  HapticType type = Haptics::UserHapticSetting();

  HapticTest() {
    const std::string name = AbtestController::Instance()->GetDataOptionAb(ABName::AB_HAPTIC_TILE);
    if (!isIn || name.empty()) return;
    const std::optional<HapticType> named = EnumValue<HapticType>(name);
    // An unknown name is only logged, and the player's own setting stays in force.
    if (!named) LogWarning(name + " undefined");
    type = named.value_or(type);
  }
};
}  // namespace

// Returned by reference, so that whoever sets up a scene can assign the camera here. It may be
// empty, and users must check it.
Ref<Camera>& TileBase::CurrentCamera() {
  return PerRun<FieldCamera>().camera;
}
SceneObject* TileBase::CameraObject() {
  return CurrentCamera() ? &CurrentCamera()->object() : nullptr;
}
GamePlayCore* TileBase::Field() {
  return GamePlayCore::GetInstance(false).Get();
}

void TileBase::ForgetReceivers() {
  OnTileHit_PointerDown = OnTileHit_PointerUp = OnTileHit_Wrong = OnShieldHit = nullptr;
  OnTileHit_Completed = nullptr;
  checkHitTileCustomLogic = nullptr;
}

bool TileBase::IsLongSfxNote() const {
  return noteData &&
         (noteData->type == NoteDataType::Multi_Sfx || noteData->type == NoteDataType::Dual_Multi_Sfx);
}
bool TileBase::IsRed() const {
  // Relies on the red types standing together in the enumeration, with the single one first and
  // the dual multi one last.
  return noteData && noteData->type >= NoteDataType::Red_Tile_Single &&
         noteData->type <= NoteDataType::Red_Tile_Dual_Multi;
}

void TileBase::OnCreated() {
  if (!hit_box && sprite) hit_box = sprite->object().Get<HitArea>();
  // SetBoxSize overwrites the offset, so the x it had at first is kept here for every later call.
  if (hit_box) hit_offset_cache = hit_box->offset;
  ignoreFeverMess = ABTestManager::Instance()->IsFeverBehindTiles() == false;
  if (feverSprite)
    MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &TileBase::OnFeverModeActivate);
  if (positionEffectWhenHit) positionEffectWhenHit->Clear();
  if (centerEffectWhenHit) centerEffectWhenHit->Clear();
}

// The note must not be null. Tiles are used again, so whatever the last use left in the flags,
// partner and bonus is cleared here. A partner has to be linked after this call, or it is lost.
void TileBase::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  noteData = std::move(note);
  syncPos = setup.syncPos;
  startX = setup.startX;
  startY = setup.startY;
  tileSizeX = setup.sizeX;
  tileSizeY = setup.sizeY;
  cameraSpeed = setup.cameraSpeed;
  currentScale = setup.currentScale;
  globalIndex = setup.index;
  reachedSync = reachedSyncThisFrame = isHit = isShieldHit = false;
  dual_tile = nullptr;
  bonus = 0;
  contentSize = {setup.sizeX, setup.sizeY};
  SetEnableHitbox(true);
  const Vec3 place = object().Position();
  // Only the depth is set; x and y wait for PlaceAtStart. Note 2000 lies at 0.0002, too little to
  // be seen but enough to order the presses.
  object().SetPosition({place.x, place.y, float(noteData->noteOrder) * kDepthOfNote});
  if (effFeverMode) effFeverMode->SetActive(false);
  if (endHitEffect) endHitEffect->SetActive(false);
  if (HasFeverLook()) {
    feverSprite->SetAlpha(1);
    // A tile can be set up in the middle of a fever, after the message that began it, so the field
    // is asked for the present state.
    feverSprite->object().SetActive(Field() && Field()->IsInFeverMode());
  }
}

void TileBase::PlaceAtStart() {
  object().SetPosition({startX, startY, object().Position().z});
}

void TileBase::SetEnableHitbox(bool enable) {
  // With the touch assistant on, the box stays off even when it is asked to be enabled.
  if (hit_box) hit_box->SetEnabled(enable && !developerValues().useTouchAssistant);
}

// A box of the usual width fills the tile's lane on every screen: in a gap between two boxes a press would
// fall on the field and lose the run.
void TileBase::SetBoxSize(float sizeX, float sizeY, float offsetY) {
  if (!hit_box) return;
  const Vec2 scale = hit_box->object().Scale();
  if (scale.x == 0 || scale.y == 0) return;
  // The box is sized in the object's own units, so the scale is divided out. At the default sizeX,
  // a tile 2.7 wide with a scale of 0.5 gets a box of 5.4, which is 2.7 in the world.
  hit_box->size = {sizeX / GamePlayCore::DEFAULT_X_SIZE * tileSizeX / scale.x, sizeY / scale.y};
  hit_box->offset = {hit_offset_cache.x, offsetY / scale.y};
}

bool TileBase::IsInsideBox(Vec3 point) const {
  if (!hit_box) return false;
  const Vec3 place = object().Position();
  const Vec2 size = hit_box->size * hit_box->object().Scale();
  // The width is measured to both sides of the middle, but the height only upwards: a point below
  // the tile counts as inside.
  return std::abs(point.x - place.x) <= size.x / 2 && point.y <= place.y + size.y;
}

void TileBase::UpdatePosition(float, float) {
  reachedSyncThisFrame = false;
  if (reachedSync || !syncPos) return;
  // The second flag is true for a single frame, since the next call clears it and then returns
  // early. For a tile of the standard height, this happens once its lower edge is a quarter of a
  // tile below the line.
  reachedSync = reachedSyncThisFrame = Bottom() + tileSizeY / 2 <= syncPos->Position().y + kReach;
}

void TileBase::SetSize(float sizeX, float sizeY) {
  tileSizeX = sizeX;
  tileSizeY = sizeY;
}

void TileBase::OnPointerUp(const Touch& touch) {
  if (isHit && OnTileHit_PointerUp) OnTileHit_PointerUp(*this, touch.World());
}

void TileBase::OnPointerDown(const Touch& touch) {
  if (Field() && Field()->lockTap) return Field()->OnPointerDown_BackCollider(touch);  // it may end a break
  counter().touches += GamePlayCore::FingersOnScreen();
  OnHit(touch);
}

void TileBase::OnHit(const Touch& touch) {
  if (isHit) return;
  if (effFeverMode && Field() && Field()->IsInFeverMode()) effFeverMode->SetActive(true);
  Hit(touch.World());
}

bool TileBase::TakeHit(Vec3 worldPosition) {
  // A refused touch leaves isHit false, so the tile can still be hit by a later one.
  isHit = !checkHitTileCustomLogic || checkHitTileCustomLogic->ShoudBeCountAsHit(*this, worldPosition);
  isShieldHit = false;
  return isHit;
}

void TileBase::Hit(Vec3 worldPosition) {
  const GamePlayCore* const field = Field();
  // A tile that the shield has taken is settled, and a late touch must not score it as well.
  if ((field && field->isBlockOnFreeRevive) || isShieldHit) return;
  if (TakeHit(worldPosition)) {
    // The effect comes before the receiver, so a long tile has already noted where the finger is
    // when the field hears of the hit.
    DoHitEffect(worldPosition);
    if (OnTileHit_PointerDown) OnTileHit_PointerDown(*this, worldPosition);
    Haptic();
    SetEnableHitbox(false);
  }
  if (endHitEffect) endHitEffect->SetActive(true);
}

void TileBase::OnHitCompleted() {
  if (OnTileHit_Completed) OnTileHit_Completed(*this);
}

void TileBase::DoHitEffect(Vec3 worldPosition) {
  if (positionEffectWhenHit) {
    const Vec3 place = object().Position();
    const float margin = tileSizeX / kEffectMargin;
    // With a tile 3.5 wide the margin is 1: a press 1.6 to the right of the middle shows its
    // effect at 1. The height is that of the finger.
    positionEffectWhenHit->object().SetPosition(
        {std::clamp(worldPosition.x, place.x - margin, place.x + margin), worldPosition.y, place.z});
    positionEffectWhenHit->Play();
  }
  if (centerEffectWhenHit) centerEffectWhenHit->Play();
}

void TileBase::ShieldHit(Vec3 worldPos) {
  isShieldHit = true;
  if (OnShieldHit) OnShieldHit(*this, worldPos);
}

bool TileBase::IsFever(const Message& message) {
  const Colour* colour = message.data.As<Colour>();
  if (!colour) return false;
  const float r = colour->r - 1, g = colour->g - 1, b = colour->b - 1, a = colour->a - 1;
  // The squared distance from white. A green of 0.5 with the rest at 1 gives 0.25 and begins a
  // fever; white gives 0. The small threshold absorbs rounding in the colour.
  return r * r + g * g + b * b + a * a >= 1e-10f;
}

void TileBase::OnFeverModeActivate(Message& message) {
  if (HasFeverLook()) feverSprite->object().SetActive(IsFever(message));
}

void TileBase::ShowUnlessFever(SpriteRenderer& picture) const {
  // Reads whether the fever picture is active, so that picture must be switched before this is
  // called.
  picture.SetEnabled(!IsFeverLookOn());
}

void TileBase::UpdateLanePos(int newLane, float newX) {
  lane = newLane;
  startX = newX;
  const Vec3 place = object().Position();
  object().SetPosition({newX, place.y, place.z});
}

bool TileBase::IsActiveHapticTile() {
  return PerRun<HapticTest>().isIn;
}

void TileBase::Haptic() {
  if (Field() && Field()->isInSpectatorMode()) return;
  haptics().Play(IsActiveHapticTile() ? PerRun<HapticTest>().type : Haptics::UserHapticSetting());
}

void TileBase::Blink(SpriteRenderer& picture) {
  const Ref<SpriteRenderer> shown = picture;
  // An earlier blink is dropped first, so that two tweens don't work on the same alpha.
  KillTweens(picture);
  // The callback holds a reference that it can test, because the picture may be gone before the
  // three loops end.
  TweenAlpha(picture, 0.1f, 0.2f).SetLoops(3).OnComplete([shown] {
    if (shown) shown->SetAlpha(1);
  });
}
