/*
 * Tells a new player by a stored number below 1; a missing one reads as -1 and so counts as new.
 */
#include "base/preference_keys.h"

#include "engine/files/preferences.h"

bool IsNewUser() {
  return engine::preferences().GetInt(PreferenceKey::kIsNewUser, -1) < 1;
}
