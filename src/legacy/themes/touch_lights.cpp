/*
 * Shows lights where notes are touched, in two independent ways. A theme's controller owns fixed
 * lists of lights: a tap borrows one for a moment, a held note keeps one until its index is
 * reported as ended. The management of lights under the fingers instead keys them by note and
 * makes new ones when none is free. In both, a light must be given back before it can serve
 * another note.
 */
#include "legacy/themes/touch_lights.h"

#include "engine/data/describe.h"
#include "engine/time/scheduler.h"

DESCRIBE(EffectTouchPopularController) {
  using Lights = EffectTouchPopularController;
  field("effectSimpleNotes", &Lights::effectSimpleNotes);
  field("effectMultiNotes", &Lights::effectMultiNotes);
}
DESCRIBE(NoteTouchEffect) {
  field("spriteRenderer", &NoteTouchEffect::spriteRenderer).Required();
  field("animator", &NoteTouchEffect::animator).Required();
  method("OnAnimationShowStart", &NoteTouchEffect::OnAnimationShowStart);
  method("OnAnimationHideComplete", &NoteTouchEffect::OnAnimationHideComplete);
}

// ---- Those of a theme

// The place of a tap is on the screen, that of a held note a share of the view.
void EffectTouchPopularController::ShowEffectTouch(Vec3 vPos, int tileIndex, bool isLongNote) {
  const Camera* const myCam = object().GetInParents<Camera>();
  if (!myCam) return;
  if (!isLongNote) return SimpleEffect(myCam->ToWorld(vPos.XY()));
  // A view that starts at -5 and is 10 wide puts a share of 0.75 at 2.5.
  const Rect view = myCam->WorldRect();
  LongEffect({view.x + vPos.x * view.width, view.y + vPos.y * view.height}, tileIndex);
}

void EffectTouchPopularController::LongEffect(Vec3 wPos, int tileIndex) {
  // Entry i of dicLong holds the note lit by effectMultiNotes[i], so the two must keep the same
  // size and order. When each light is taken, the new note goes without.
  const auto free = std::ranges::find(dicLong, kFree);
  if (free == dicLong.end()) return;
  *free = tileIndex;
  SceneObject& light = *effectMultiNotes[size_t(free - dicLong.begin())];
  light.SetPosition(wPos);
  // Raised after the place is set, which would otherwise overwrite it.
  light.SetLocalPosition(light.LocalPosition() + Vec3(0, AddYNoMulti));
  light.SetActive(true);
}

void EffectTouchPopularController::EndedEffectLong(int index) {
  const auto held = std::ranges::find(dicLong, index);
  // kFree as an index would match an unused light. An index that holds none is ignored, so ending
  // a note twice does no harm.
  if (index == kFree || held == dicLong.end()) return;
  *held = kFree;
  effectMultiNotes[size_t(held - dicLong.begin())]->SetActive(false);
}

void EffectTouchPopularController::SimpleEffect(Vec3 vec) {
  constexpr float kSeen = 0.4f;  // seconds
  if (effectSimpleNotes.empty()) return;
  const auto isFree = [](const Ref<SceneObject>& light) { return !light->IsActiveInHierarchy(); };
  const auto free = std::ranges::find_if(effectSimpleNotes, isFree);
  // With no light free, the first one is moved to the new tap.
  const size_t index = free == effectSimpleNotes.end() ? 0 : size_t(free - effectSimpleNotes.begin());
  effectSimpleNotes[index]->SetPosition(vec);
  effectSimpleNotes[index]->SetActive(true);
  CallLater(kSeen, [this, index] { effectSimpleNotes[index]->SetActive(false); }, {.owner = this});
}

// ---- Those under the fingers

void NoteTouchEffect::OnTouchDown(Vec2 position) {
  object().SetPosition({position.x, position.y});
  // The renderer is not touched here: OnAnimationShowStart turns it on and OnAnimationHideComplete
  // turns it off, so the light can fade out after release.
  animator->SetBool("show", true);
}

NoteTouchEffect& NoteTouchEffect::Instantiate() const {
  return engine::Instantiate(*this, object().parent());
}

NoteTouchEffectManagement::NoteTouchEffectManagement(Camera& camera, NoteTouchEffect& base)
    : noteCamera(camera), baseEffectScript(base) {
  // Room set aside, not a limit.
  constexpr size_t kFingers = 16;
  queEffect.reserve(kFingers);
  dicEffect.reserve(kFingers);
  // The pattern for the copies is also the first light in use.
  queEffect.push_back(base);
}

void NoteTouchEffectManagement::OnTouchDown(const SceneObject& note, const TouchCover& touch) {
  // A note pressed again gives its old light back first; otherwise it would have two entries, and
  // a release frees just one.
  OnTouchUp(note);
  if (queEffect.empty()) queEffect.push_back(baseEffectScript->Instantiate());
  // Taken from the front and returned to the back, so the light that has rested longest is used
  // and the others have time to fade.
  const Ref<NoteTouchEffect> light = queEffect.front();
  queEffect.erase(queEffect.begin());
  light->OnTouchDown(noteCamera->ToWorld(touch.position.XY()).XY());
  // The note's address is only compared, so OnTouchUp must be given the very same object.
  dicEffect.emplace_back(&note, light);
}

void NoteTouchEffectManagement::OnTouchUp(const SceneObject& note) {
  const auto held = std::ranges::find(dicEffect, &note, &decltype(dicEffect)::value_type::first);
  if (held == dicEffect.end()) return;
  held->second->OnTouchUp();
  queEffect.push_back(held->second);
  dicEffect.erase(held);
}

// Lights still held are not moved. With the view at 0 and a scale of 50, free ones wait at -150.
void NoteTouchEffectManagement::OnGameReset() {
  const Vec3 view = noteCamera->object().Position();
  const float beside = baseEffectScript->object().Scale().x + 100;
  for (const Ref<NoteTouchEffect>& light : queEffect) light->object().SetPosition({view.x - beside, view.y});
}
