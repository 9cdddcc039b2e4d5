/*
 * Keeps three yes-or-no answers in the preferences as 1 or 0; anything above 0 reads as yes.
 */
#include "home/kids/kid_mode.h"

#include "base/preference_keys.h"
#include "engine/files/preferences.h"

namespace {

constexpr const char* kChosen = PreferenceKey::kIsKidMode;
constexpr const char* kOfferPast = "PREF_IS_KID_MODE_ONBOARDING";
constexpr const char* kPasscodeUsed = "PREF_IS_KID_MODE_USE_PASSCODE";

// The one way in which the setters write. It saves at once, so that a choice isn't lost if the
// game ends right after it.
void KeepKidMode(const char* name, bool isOn) {
  preferences().SetInt(name, isOn ? 1 : 0);
  preferences().Save();
}

}  // namespace

bool KidMode::IsChosen() {
  return preferences().GetInt(kChosen) > 0;
}
void KidMode::Choose(bool isOn) {
  KeepKidMode(kChosen, isOn);
}
bool KidMode::IsOfferPast() {
  return preferences().GetInt(kOfferPast) > 0;
}
void KidMode::EndOffer() {
  KeepKidMode(kOfferPast, true);
}
bool KidMode::IsPasscodeUsed() {
  return preferences().GetInt(kPasscodeUsed) > 0;
}
void KidMode::UsePasscode(bool isUsed) {
  KeepKidMode(kPasscodeUsed, isUsed);
}
