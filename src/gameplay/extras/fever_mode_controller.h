#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "gameplay/field/boosters.h"

// After a long streak the room glows, in a colour for each star, and points count twice; the first weak hit
// ends it.
class FeverModeController : public PlayFever {
  DESCRIBED;

 public:
  // With the streak before the present touch.
  void CheckFeverModeCondition(int streak) override;
  void StartFeverMode();
  void StopFeverMode();
  Colour GetCurrentColor() const;
  void UpdatePhaseColor(int phase);
  bool IsInFever() const { return isInfeverMode; }

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void EndWithPlay();
  void Glow(float alpha, float seconds) const;
  bool ShowsAir() const;

  bool enable = false, isInfeverMode = false;
  bool needSliceAnim = false;  // an experiment in which only the room shows it
  int numKeepCombo = 30;       // the streak that begins it
  int curColor = 0;
  double timeStart = 0;
  std::vector<Colour> changeColor;
  std::vector<Ref<ParticleSystem>> bgParticles;
  std::vector<Ref<SpriteRenderer>> edges;  // of the room
};
