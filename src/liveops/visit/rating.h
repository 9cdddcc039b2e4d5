#pragma once

// When the player is asked to rate the game. Without a page in a store never.

bool CheckWillShowRatePopup();  // at home: soon, and news wait for it
bool CheckShowRatePopup();      // at home after a song: opens it, and says so
bool IsRatingDueAfterResult();  // beside a result
