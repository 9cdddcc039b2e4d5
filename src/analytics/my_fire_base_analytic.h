#pragma once

// The mobile analytics at the start of the game.
struct MyFireBaseAnalytic {
  static void DoInit();           // the first thing of every start
  static void SegmentUserType();  // tells what the player plays most
};

// The player's social network counts starts too.
struct FacebookSDKHelper {
  static void Initialize();
};
