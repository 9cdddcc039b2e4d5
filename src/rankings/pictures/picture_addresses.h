#pragma once

#include <string>
#include <string_view>

// Where pictures of players come from. Each is "" while the game knows no such server. They differ only in
// their middle: whoever keeps such a picture keeps it by the whole address.

std::string PlayerPictureAddress(std::string_view socialId);
std::string RankFrameAddress(std::string_view id);  // of a frame or a medal
std::string LevelFrameAddress(int level);
std::string RankedArtAddress(std::string_view path);  // without ".png"
