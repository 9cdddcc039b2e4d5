#pragma once

#include <string>
#include <vector>

// The picture of a result or a board, to be shown to friends. A server draws it.

enum class TYPESCENESHARE : int32_t {
  normalResultScore = 0,
  friendLeaderboard = 1,
  globalLeaderboard = 2,
  friendSongLeaderboard = 3,
  globalSongLeaderboard = 4,
  multiplayerResult = 5,
  rankUp = 6,
  challengeResult = 7,
};

// One row of the picture. Others have no id there, and a short name.
struct RawDataUserShare {
  int rank = 0;
  std::string fbId, name;
  int totalCrown = 0, level = 0, score = 0;
  bool me = false;
};

struct ShareDataRepones {
  std::string appId, fbToken;  // of no use any more, and expected
  std::string typeScene;       // a TYPESCENESHARE
  std::string songName;
  int totalFriends = 0, myRank = 0;
  int indexMe = 1;  // the player's row, from 1 in the order of the places; 0: none is
  std::vector<RawDataUserShare> rawDataUser;
};

// What came of it.
struct IResultShareRequest {
  std::string image, link;  // addresses
  TYPESCENESHARE scene = TYPESCENESHARE::normalResultScore;
};

struct SocialPost {
  static bool IsOpen();  // else there is no button for it
  // Shows the picture: in the view that has said so by `IsOpenUserProfile`, else in a popup of its own. One
  // at a time.
  static void ShareScreenshot(ShareDataRepones data, TYPESCENESHARE scene);
  // The player between two others of a board, whose rows have ids and whole names; `player` is theirs, or -1.
  static void ShareBoard(ShareDataRepones data, TYPESCENESHARE scene,
                         const std::vector<RawDataUserShare>& board, ptrdiff_t player);
  static void CopyLink(const IResultShareRequest& result);  // with which it counts as shared
  static void ShowpopUpResultShare(const std::string& text);
  static std::string ParseNameUserToShare(const std::string& name);

  // The three rows around the player, and where they are among them.
  static void FillWindow(ShareDataRepones& data, const std::vector<RawDataUserShare>& board,
                         ptrdiff_t player);
};
