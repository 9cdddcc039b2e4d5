/*
 * Provides independent pieces for a tap scene: switches that change what is visible, particles
 * that answer a finger, and a blurred close-up of a background. The switches and the quarter
 * marker act on presses that TapArea sorts for them, while the trail reads the fingers itself in
 * each frame. The switch with a transition shares the pool and index of the plain one, but hides
 * the pool during its film and shows the new object afterwards. The close-up is rendered once, at
 * the first frame.
 */
#include "presentation/tap_scene/tap_widgets.h"

#include "engine/data/describe.h"
#include "engine/draw/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(ToggleOnOff) {
  field("onChild", &ToggleOnOff::onChild);
  field("offChild", &ToggleOnOff::offChild);
}
DESCRIBE(SwitchBackground) {
  field("objectPool", &SwitchBackground::objectPool).Required();
  field("currentObject", &SwitchBackground::currentObject);
}
DESCRIBE(SwitchBackgroundWithTransition) {
  base<SwitchBackground>();
  field("transitionTemplate", &SwitchBackgroundWithTransition::transitionTemplate).Required();
}
DESCRIBE(ScreenClickParticles) {
  field("triggerObjects", &ScreenClickParticles::triggerObjects).Required();
}
DESCRIBE(MouseControlledParticles) {
  field("initParticle", &MouseControlledParticles::initParticle);
  field("loopParticle", &MouseControlledParticles::loopParticle);
  field("endParticle", &MouseControlledParticles::endParticle);
}
DESCRIBE(BackgroundZoomBlur) {
  field("originalBackground", &BackgroundZoomBlur::originalBackground).Required();
  field("newRectangle", &BackgroundZoomBlur::newRectangle).Required();
  field("blurSize", &BackgroundZoomBlur::blurSize);
  field("zoomFactor", &BackgroundZoomBlur::zoomFactor);
}

// ---- Switches

void ToggleOnOff::OnFirstFrame() {
  if (!onChild || !offChild) return LogWarning("On and Off children are not assigned!");
  onChild->SetActive(false);
  offChild->SetActive(true);
}

void ToggleOnOff::OnTapped() {
  if (!onChild || !offChild) return;
  // Read before either child changes, as both new states depend on it.
  const bool wasOn = onChild->IsActive();
  onChild->SetActive(!wasOn);
  offChild->SetActive(wasOn);
}

void SwitchBackground::Show() const {
  // At most one object is shown; an index outside the pool hides them all.
  for (size_t i = 0; i < objectPool.size(); ++i) ShowOne(objectPool[i], int(i) == currentObject);
}

// With its components, which may have waited for that.
void SwitchBackground::ShowOne(const Ref<SceneObject>& one, bool isShown) {
  if (!one) return;
  one->SetActive(isShown);
  for (const auto& component : one->components()) component->SetEnabled(isShown);
}

void SwitchBackground::OnTapped() {
  if (objectPool.empty()) return;
  // Wraps at the end: with three objects, 2 is followed by 0.
  currentObject = (currentObject + 1) % int(objectPool.size());
  Show();
}

// Lays a copy of the template over the change, dressed with the pictures of the old and the new
// object, and leaves the switch itself to ShowLater.
void SwitchBackgroundWithTransition::OnTapped() {
  if (objectPool.empty()) return;
  const size_t next = size_t(currentObject + 1) % objectPool.size();
  SceneObject& film = Instantiate(*transitionTemplate, transitionTemplate->parent());
  film.SetActive(true);
  const std::pair<const char*, size_t> parts[] = {{"bg_before", size_t(currentObject)}, {"bg_after", next}};
  for (const auto& [name, index] : parts) {
    SceneObject* const part = film.Find(name);
    const SceneObject& shown = *objectPool[index];
    // A template may lack either part; the film then runs without it.
    if (!part) continue;
    part->Get<SpriteRenderer>()->sprite = shown.Get<SpriteRenderer>()->sprite;
    // Scale and place are taken over too, so the film's pictures coincide with the real objects.
    part->SetLocalScale(shown.LocalScale());
    part->SetPosition(shown.Position());
  }
  Animator* const animator = film.Get<Animator>();
  if (animator) animator->Play("TransitionAnimation");
  Destroy(film, animator ? animator->Length() : 1);
  // Set before the film is over, so a tap during it goes on from the new object.
  currentObject = int(next);
  // A wait left from an earlier tap would otherwise bring the pool back in the middle of this
  // film.
  StopRoutine(showing_);
  showing_ = StartRoutine(ShowLater());
}

Routine SwitchBackgroundWithTransition::ShowLater() {
  // A fixed time, independent of the animator's length that decides when the film is destroyed; a
  // change to the animation has to be matched here.
  constexpr float kFilm = 2.8f;  // seconds
  for (const Ref<SceneObject>& each : objectPool) ShowOne(each, false);
  co_await Seconds(kFilm);
  Show();
}

// ---- Under the finger

void ScreenClickParticles::OnTappedElsewhere() {
  const float share = Fingers().empty() ? 0 : Fingers().back().position.x / ScreenSize().x;
  // At 700 of 1000 the share is 0.7, and 0.7 * 4 = 2.8 is cut to 2, the third quarter. The right
  // edge would give 4, so it is held at 3.
  const size_t quarter = size_t(std::clamp(int(share * 4), 0, 3));
  for (size_t i = 0; i < triggerObjects.size(); ++i)
    if (triggerObjects[i]) triggerObjects[i]->SetActive(i == quarter);
  LogInfo("screen quarter " + std::to_string(quarter + 1));
}

// Follows the first finger from press to release. A press also runs through the part below, so the
// loop is placed in that same frame.
void MouseControlledParticles::OnFrame() {
  const Camera* const camera = Camera::Main();
  if (Fingers().empty() || !camera) return;
  const Finger& finger = Fingers().front();
  const Vec3 place = camera->ToWorld(finger.position);
  const auto burst = [](const Ref<ParticleSystem>& original, Vec3 at) {
    if (!original) return;
    SceneObject& copy = Instantiate(original->object(), at, nullptr);
    copy.SetActive(true);
    copy.Get<ParticleSystem>()->Play();
    // The copy stays for the emission and the lifetime of what came last: 1 second and 2 seconds
    // make 3.
    Destroy(copy, original->duration + original->lifetime.y);
  };
  if (finger.phase == FingerPhase::Pressed) {
    burst(initParticle, place);
    if (loopParticle) loopParticle->Play();
    isDragging = true;
  }
  // Without a press seen here, movement and release are ignored.
  if (!isDragging) return;
  if (loopParticle) loopParticle->object().SetPosition(place);
  if (finger.phase != FingerPhase::Released) return;
  isDragging = false;
  burst(endParticle, place);
  if (loopParticle) loopParticle->Stop();
}

// ---- Out of focus

void BackgroundZoomBlur::OnFirstFrame() {
  const Camera* const main = Camera::Main();
  if (!main) return;
  // The blur goes onto a copy, so the original keeps its own material.
  SceneObject& copy = Instantiate(originalBackground->object(), originalBackground->object().parent());
  copy.SetPosition(originalBackground->object().Position());
  SpriteRenderer& blurred = *copy.Get<SpriteRenderer>();
  blurred.material = Material::Make(Shader::Blur);
  blurred.material->SetFloat("_BlurSize", blurSize);

  const Vec2 size = RectOf(newRectangle->object()).Size();
  SceneObject& eye = SceneObject::Make("RenderCamera");
  eye.SetPosition(copy.Position() - Vec3(0, 0, 10));
  Camera& camera = eye.Add<Camera>();
  // A smaller view makes things look larger: a main size of 6 with a zoom of 1.5 gives 4.
  camera.size = main->size / zoomFactor;
  // Keeps everything else in the scene out of the picture.
  camera.only = copy;
  // At least one pixel each way, even if the frame has no size yet.
  camera.target = RenderTexture::Make(std::max(1, int(size.x)), std::max(1, int(size.y)));
  camera.Render();
  newRectangle->sprite = Sprite::Make(*camera.target);
  // The camera is needed for this one picture only and goes after rendering; later changes to the
  // background don't reach the frame.
  Destroy(eye);
}
