#pragma once

#include "base/bus/message_bus.h"
#include "charts/note_data.h"
#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/touch.h"
#include "services/haptics.h"
#include "ui/effects/effect_players.h"

class GamePlayCore;
class TileBase;

// Decides whether a touch on a tile counts.
class ICheckHitTile {
 public:
  virtual ~ICheckHitTile() = default;
  virtual bool ShoudBeCountAsHit(TileBase& tile, Vec3 place) = 0;
};

// The classes of tiles that the field asks for. A skin serves in place of the class that it derives from.
enum class TileKind : uint8_t { Short, Long, Slide, Big, MoodChange, Flick, ShortRed, LongRed };
inline constexpr int kTileKinds = 8;

// What a tile is set up with, beside its note.
struct TileSetup {
  float startX = 0, startY = 0;  // the middle of its lane, and its lower edge
  float sizeX = 0, sizeY = 0;    // of a lane's short tile
  float cameraSpeed = 0;         // of the field at the tile's time, in world units a second
  float currentScale = 1;        // the song's speed
  Ref<SceneObject> syncPos;      // the line that it falls to
  int index = 0;
  float manualContentSpeed = 1;
};

// The common part of all that falls on the field. A tile never moves: the field climbs past it.
class TileBase : public Component, public TouchTarget {
  DESCRIBED;

 public:
  using TouchHandler = std::function<void(TileBase&, Vec3)>;

  // Set, not added: each has one receiver, the field that placed the tile.
  TouchHandler OnTileHit_PointerDown, OnTileHit_PointerUp, OnTileHit_Wrong, OnShieldHit;
  std::function<void(TileBase&)> OnTileHit_Completed;
  ICheckHitTile* checkHitTileCustomLogic = nullptr;  // none: every touch counts
  void ForgetReceivers();

  Ref<SceneObject> syncPos;
  Ref<SpriteRenderer> sprite;
  Ref<SceneObject> effFeverMode, endHitEffect;
  Ref<SpriteRenderer> feverSprite;
  Ref<Orvane::EffectPlayer> positionEffectWhenHit, centerEffectWhenHit;
  Ref<SceneObject> tileWord;  // a letter of the word hunt, from the first one that it carried on
  std::shared_ptr<Cantrel::NoteData> noteData;

  bool reachedSync = false, reachedSyncThisFrame = false;
  float tileSizeX = 0, tileSizeY = 0;
  float startX = 0, startY = 0;
  float cameraSpeed = 0;
  bool isHit = false, isShieldHit = false;
  float currentScale = 1;
  int globalIndex = 0;
  int lane = 0;            // 0 to 3 from the left
  int endSliderLane = -1;  // of a slide
  Ref<TileBase> dual_tile;
  int bonus = 0;  // points for a long tile that was held to its end
  bool ignoreFeverMess = false;
  Vec2 contentSize;      // as it is drawn
  uint32_t homeSet = 0;  // the set of the provider that it belongs to

  virtual TileKind Kind() const = 0;
  // Of a slide: the lane of each of its notes. Others have none.
  virtual std::vector<int>* SegmentLanes() { return nullptr; }
  // The lower edge, in the world.
  float Bottom() const { return object().Position().y; }
  bool IsLongSfxNote() const;
  bool IsRed() const;
  // Nobody has to play it any more.
  bool IsSettled() const { return isHit || isShieldHit; }

  virtual void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup);
  virtual void SetEnableHitbox(bool enable);
  virtual void SetBoxSize(float sizeX, float sizeY, float offsetY);
  virtual bool IsInsideBox(Vec3 point) const;
  virtual void SetLane(int newLane) { lane = newLane; }
  // Each frame, after the field has climbed.
  virtual void UpdatePosition(float deltaTime, float currentCameraSpeed);
  virtual void SetSize(float sizeX, float sizeY);
  virtual void OnPointerUp(const Touch& touch);
  virtual void OnPointerDown(const Touch& touch);
  virtual void OnPointerExit(const Touch&) {}
  virtual void OnPointerEnter(const Touch&) {}
  virtual void OnDrag(const Touch&) {}
  virtual void OnHit(const Touch& touch);
  virtual void Hit(Vec3 worldPosition);
  virtual void OnHitCompleted();
  virtual void DoHitEffect(Vec3 worldPosition);
  virtual bool IsTotallyOutOfScreen(float bottomY) const { return Bottom() < bottomY; }
  virtual bool IsTouchableAreaOutOfScreen(float bottomY) const { return Bottom() < bottomY; }
  virtual bool IsYInsideTouchableRange(Vec3 point) const = 0;
  virtual float GetYTop() const = 0;
  virtual void LoseEffect() = 0;
  virtual Vec2 GetSizeRender() const = 0;
  virtual float GetCompletePercent() const = 0;
  virtual void OnUnused() {}  // back in the pool
  virtual void ShieldHit(Vec3 worldPos);
  virtual void OnFeverModeActivate(Message& message);
  virtual void SetNewLength(float /*length*/) {}
  virtual float GetPosXofTail() const { return 0; }
  virtual void UpdateLanePos(int lane, float startX);
  // The pictures that an overlay of the tile repeats.
  struct Look {
    SpriteRenderer* body = nullptr;
    SpriteRenderer* line = nullptr;
  };
  virtual Look GetLook() const { return {}; }
  virtual int GetCorrectEndLane() const { return lane; }

  void OnCreated() override;

  static void Haptic();
  static bool IsActiveHapticTile();  // an experiment says how a hit feels, not the player
  // Whether a message with the fever's colour begins it: white ends it.
  static bool IsFever(const Message& message);
  static Ref<Camera>& CurrentCamera();

 protected:
  // The field that plays now, or none.
  static GamePlayCore* Field();
  // What follows the view is put below it.
  static SceneObject* CameraObject();
  // Whether the look of a fever concerns this tile.
  bool HasFeverLook() const { return !ignoreFeverMess && feverSprite; }
  // Shows the picture exactly while its fever look is hidden.
  void ShowUnlessFever(SpriteRenderer& picture) const;
  bool IsFeverLookOn() const { return HasFeverLook() && feverSprite->object().IsActive(); }
  // Marks it as hit and asks whether that counts.
  bool TakeHit(Vec3 worldPosition);
  void PlaceAtStart();
  static void Blink(SpriteRenderer& picture);

  Ref<HitArea> hit_box;

 private:
  void OnPressed(const Touch& touch) final { OnPointerDown(touch); }
  void OnReleased(const Touch& touch) final { OnPointerUp(touch); }
  void OnMoved(const Touch& touch) final { OnDrag(touch); }
  void OnEntered(const Touch& touch) final { OnPointerEnter(touch); }
  void OnLeft(const Touch& touch) final { OnPointerExit(touch); }

  Vec2 hit_offset_cache;
};
