/*
 * Prepares a scene's cameras and canvases when its root is created and reports the root's coming
 * and going. OnCreated settles the cameras first, because canvases without one are then given the
 * front camera. Report leads to the callback that waits for the scene, and OnDestroyed lets the
 * manager drop its entry.
 */
#include "navigation/screen_stack/ss_root.h"

#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/ui/canvas.h"
#include "navigation/screen_stack/ss_application.h"
#include "navigation/screen_stack/ss_scene_manager.h"

DESCRIBE(SSRoot) {
  field("m_Cameras", &SSRoot::m_Cameras);
}
DESCRIBE(SSRootAutoDestroy) {
  base<SSRoot>();
}

void SSRoot::OnCreated() {
  if (m_Cameras.empty()) {
    for (Camera* camera : object().GetAllInChildren<Camera>(true)) m_Cameras.emplace_back(camera);
  }
  if (m_Cameras.empty()) {
    Camera& camera = object().Add<Camera>();
    camera.background = ParseColour("ink").value_or(camera.background);
    m_Cameras.emplace_back(camera);
  }
  Ref<Camera> front = m_Cameras[0];
  for (const Ref<Camera>& camera : m_Cameras) {
    if (!camera) continue;
    // Noted before the flag is overwritten; SetCameras reads it to let the lowest layer clear
    // again.
    AllCameraClearFlags[camera.Get()] = camera->clears;
    // What lies below it decides whether it clears; alone it has to.
    if (SSSceneManager::Instance()) camera->clears = false;
    camera->only = object();
    // At equal depth the earlier camera stays in front.
    if (!front || camera->depth > front->depth) front = camera;
  }
  for (Canvas* canvas : object().GetAllInChildren<Canvas>(true)) {
    const SceneObject* const above = canvas->object().parent();
    // A canvas below another canvas is left as it is.
    if (!canvas->camera && !(above && above->GetInParents<Canvas>())) canvas->camera = front;
  }
}

void SSRoot::Report() {
  SSApplication::OnLoaded(*this);
}

void SSRoot::OnDestroyed() {
  if (SSSceneManager::Instance()) SSSceneManager::Instance()->OnRootDestroyed(*this);
}

void SSRootAutoDestroy::Report() {
  SSRoot::Report();
  if (!IsPlaying() || !SSSceneManager::Instance()) return;
  // The name is freed before the object goes, so the same scene can be loaded again.
  SSApplication::OnUnloaded(object().name());
  Destroy(object());
}
