#pragma once

#include <string>
#include <string_view>

// Where pictures of players come from. Each is "" while the game knows no such server. They differ only in
// their middle: whoever keeps such a picture keeps it by the whole address.

// Who has no account is a guest: the id is made up, and no picture belongs to it.
constexpr std::string_view kGuestId = "UserId_";  // before digits
inline bool IsGuestId(std::string_view id) {
  return id.empty() || id.find(kGuestId) != id.npos;
}

std::string PlayerPictureAddress(std::string_view socialId);
std::string RankFrameAddress(std::string_view id);  // of a frame or a medal
std::string LevelFrameAddress(int level);
std::string RankedArtAddress(std::string_view path);  // without ".png"
