#pragma once

#include "engine/input/touch.h"

// Hears of each finger on its own hit area, whatever lies above.
class TapArea : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual void OnTapped() = 0;
  virtual void OnTappedElsewhere() {}
  static Vec3 WorldOf(const Finger& finger);

 private:
  void OnFinger(const Finger& finger);
};
