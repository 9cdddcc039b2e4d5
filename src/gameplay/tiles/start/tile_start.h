#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/text_renderer.h"
#include "engine/input/touch.h"
#include "gameplay/loading/theme_selection.h"

// What makes a start tile that waits look alive.
class StartTileIdle : public Component {
 public:
  virtual void Play() = 0;
  // The label of a tile that brings its own.
  virtual void SetStartTextSprite(const Ref<Sprite>& /*label*/) {}
};

// The tile that waits on the line. Its tap starts the song; in the theme shop it unlocks a theme instead.
class TileStart : public Component, public TouchTarget {
  DESCRIBED;

 public:
  static Event<int, int>& onBeginStartInCheckpoint();  // star, point
  static Event<int, int>& onStartInCheckPoint();       // star, score
  static Event<>& onStartNormal();
  // Of the start tile that was made last, unless another was chosen; flick tiles wear it too.
  static Ref<SpriteRenderer>& Picture();

  Ref<SpriteRenderer> sprite, sign;
  Ref<SceneObject> UI;  // holds the texts and the badge
  Ref<TextRenderer> textStart;
  Ref<VisualState> stateTypeSelectionTheme;
  SelectionThemeV2Data selectionThemeV2Data;
  int lane = 0;

  virtual void InitIdleFx(StartTileIdle& idle);
  virtual void ShowAtLane(int laneIndex);
  void ShowRandomLane();
  virtual void SetLane(int newLane);
  virtual void Hide();
  virtual void OnGameStart(int loop);
  virtual void OnPointerClick(const Touch& touch);
  virtual void PlayAfterClickFX();
  // Fades it in and lets it be tapped, or out. While one start tile is there to be tapped nothing changes.
  void ToggleInteractableState(bool state);
  bool CheckConditionToStart() const;
  void SetTextColor(Colour colour);
  void TakeOver(const TileStart& before);  // its lane, and that it can be tapped
  void UpdateUIThemeSelectionV2();

  // As the shop's button: a tap calls `onClick`, and a copy of the badge tells that it costs an ad.
  void InitForUnlockTheme(std::function<void()> onClick, const SceneObject& adsBadge);
  virtual void HideAdsStateUnlock();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;

  // Tells of the song's start, from its beginning or from a checkpoint.
  static void LogEventSongPlayed(bool isNormal);

  // Where a tile of the field's size stands on the line.
  static Vec3 PlaceOnLine(int lane);

 protected:
  Ref<SceneObject> SprStart;  // the label

 private:
  void OnClicked(const Touch& touch) final { OnPointerClick(touch); }
  void SetAlpha(float alpha);
  void SwitchStateTile(bool isAdsState);
  void OnSyncLineChanged(Message&) { SetLane(lane); }
  void UnlockSelectionThemeV2(Message& message);

  Ref<SceneObject> snowObj, bottomDot;
  Ref<SceneObject> adsGo;
  Ref<StartTileIdle> _idleFx;
  std::function<void()> OnTapUnlockTheme;
  bool bIsTileForPreviewUnlock = false;
};
