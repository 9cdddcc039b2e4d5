#pragma once

#include "engine/ui/graphic.h"
#include "session/run_result.h"
#include "ui/input_lock.h"
#include "ui/text/text_orv.h"

// What both presentations of a result share.

// Below the score: that it is the best so far, or the one to beat.
void ShowBestLine(TextOrv& label, const RunResult& run);

// A star or crown of a result, made from the template ResultPoint.
struct ResultPoint {
  static void Hide(SceneObject& point);
  // It grows into its outline, and a ring opens from it.
  static void Reach(SceneObject& point, float seconds);
  // The outline fills a little, once: this one was near.
  static void Glimmer(SceneObject& point);
};

// The room gets warmer by a step with each star that lands.
class ResultRoom : public Component {
 public:
  std::vector<Ref<Image>> warmer;  // its pictures, each over the one before it
  void Warm(int stars);            // 0: as calm as other halls
  void OnCreated() override { Warm(0); }

 private:
  int shown_ = 0;
};

// What lies below the songs shrinks and fades while they scroll over it.
class NewResultScrollAnim : public Component {
 public:
  float _moveTopGroupMultiply = 2, _fadeColorMultiply = 5;
  float height = 500, crownHeight = 0;  // of what the songs leave free at first, without and for crowns

  void Follow(float scrolled);
};

// No touch counts while a routine holds this, however that ends: fingers still play for a moment after a
// song.
struct ResultTouchLock : Tracked {
  ResultTouchLock() { EventSystemController::Instance()->AddEventSystemLocker(*this); }
  void End() { EventSystemController::Instance()->RemoveEventSystemLocker(*this); }
};
