/*
 * Gives the device an id that lasts over restarts: Init reads the stored one, or makes and saves a
 * new one. StartPassport looks for an existing passport before it makes one from the template,
 * then calls Init.
 */
#include "playerdata/cloud/orv_passport.h"

#include "base/preference_keys.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"

using Orvane::OrvSDK::OrvPassport;

DESCRIBE(OrvPassport) {}

namespace Orvane::OrvSDK {

// Before anybody can take over another device's id.
void OrvPassport::OnCreated() {
  deviceId_ = SystemHelper::deviceUniqueID();
}

void OrvPassport::Init() {
  if (!IsInitialized()) {
    id_ = preferences().GetText(PreferenceKey::kPlayerId);
    if (id_.empty()) id_ = NewGuid();
    preferences().SetText(PreferenceKey::kPlayerId, id_);
    preferences().SetText(PreferenceKey::kDeviceId, deviceId_);
    preferences().Save();
  }
  // Told on each Init, also when the id was there already, and late enough for the caller to start
  // listening after the call.
  CallLater(0, [this] { OnInitComplete(this, ""); }, {.owner = this});
}

void StartPassport() {
  IOrvPassport* passport = FindOfType<IOrvPassport>();
  if (!passport) {
    const Ref<Template> original = LoadResource<Template>("templates/OrvPassport");
    if (!original) return LogError("the template OrvPassport is missing");
    SceneObject& made = Instantiate(*original);
    // Keeps it alive over a scene change, so that a later StartPassport finds this one.
    KeepAcrossScenes(made);
    passport = made.Get<IOrvPassport>();
  }
  if (passport) passport->Init();
}

}  // namespace Orvane::OrvSDK
