/*
 * Answers questions about the profile's settings with fixed values, except for the kid mode, which
 * is read from the preferences at each call.
 */
#include "playerdata/profile_config.h"

#include "engine/files/preferences.h"

namespace ProfileConfig {

bool IsInKidMode() {
  // Only a number above 0 turns it on.
  return engine::preferences().GetInt("PREF_KID_MODE") > 0;
}
bool TutorialNeedsRearrange() {
  return false;
}
bool IsUsingTournament() {
  return false;
}
bool IsWordHuntEnabled() {
  return false;
}
int LevelShowBottomBar() {
  return 3;
}
int ScorePerfect() {
  return 5;
}
std::vector<int> AmountSongsOffer() {
  return {2};
}
bool DailyOfferSong() {
  return true;
}
int DailyAdOfferMinutes() {
  return 30;
}
bool IsContinueByContinueItem() {
  return false;
}
int CoinsInPlaceOfContinueItem() {
  return 100;
}

}  // namespace ProfileConfig
