#pragma once

#include <vector>

// What the configuration decides about the profile.
namespace ProfileConfig {

bool IsInKidMode();
bool TutorialNeedsRearrange();
bool IsUsingTournament();
bool IsWordHuntEnabled();
int LevelShowBottomBar();
int ScorePerfect();  // points for a note
std::vector<int> AmountSongsOffer();
bool DailyOfferSong();
int DailyAdOfferMinutes();
bool IsContinueByContinueItem();
int CoinsInPlaceOfContinueItem();

}  // namespace ProfileConfig
