#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "engine/input/touch.h"
#include "engine/ui/canvas.h"
#include "gameplay/game_play_core.h"

// The tile that waits on the line. Its tap starts the song.
class TileStart : public Component, public TouchTarget {
  DESCRIBED;

 public:
  static Event<int, int>& onBeginStartInCheckpoint();  // star, point
  static Event<int, int>& onStartInCheckPoint();       // star, score
  static Event<>& onStartNormal();
  // Of the start tile that was made last; flick tiles wear it too.
  static const Ref<SpriteRenderer>& Picture();

  Ref<Canvas> UI;
  Ref<SpriteRenderer> sprite, sign;
  int lane = 0;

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

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnClicked(const Touch& touch) final { OnPointerClick(touch); }
  void SetAlpha(float alpha);
};
