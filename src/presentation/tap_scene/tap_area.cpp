/*
 * Listens for finger presses while enabled and sorts each into a tap on the object's hit area or
 * one elsewhere; without a hit area, all count as elsewhere.
 */
#include "presentation/tap_scene/tap_area.h"

#include "engine/draw/camera.h"

void TapArea::OnEnabled() {
  inputEvents().fingerPressed.Add(this, &TapArea::OnFinger);
}
void TapArea::OnDisabled() {
  inputEvents().fingerPressed.Remove(this, &TapArea::OnFinger);
}

Vec3 TapArea::WorldOf(const Finger& finger) {
  const Camera* const camera = Camera::Main();
  return camera ? camera->ToWorld(finger.position) : Vec3();
}

void TapArea::OnFinger(const Finger& finger) {
  const HitArea* const area = object().Get<HitArea>();
  area && area->Contains(WorldOf(finger)) ? OnTapped() : OnTappedElsewhere();
}
