#pragma once

// The videos that are watched for diamonds are limited; each day there are new ones.
struct DailyVideos {
  static int Limit();   // a day; below 1 there is none
  static int Left();    // today
  static bool Spend();  // whether one was counted
};
