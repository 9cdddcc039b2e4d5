/*
 * Joins a base address, read from the settings at each call, with an id, a level or a path to name
 * one picture.
 */
#include "rankings/pictures/picture_addresses.h"

#include "engine/files/settings.h"
#include "engine/net/http.h"

namespace {

// The address that a setting names, without a "/" at its end.
std::string Base(std::string_view setting) {
  std::string address = Setting(setting);
  // The callers put in their own "/", and would double this one.
  if (address.ends_with('/')) address.pop_back();
  return address;
}

}  // namespace

std::string PlayerPictureAddress(std::string_view socialId) {
  const std::string base = Base("playerPictureUrl");
  if (base.empty() || IsGuestId(socialId)) return "";
  const std::string token = Setting("playerPictureToken");
  // "%7C" is an escaped "|" between the app's id and the token; without a token the whole
  // parameter is left out.
  return base + "/" + EscapeUrl(socialId) + "/picture?type=normal" +
         (token.empty() ? "" : "&access_token=" + Setting("playerPictureAppId") + "%7C" + token);
}

std::string RankedArtAddress(std::string_view path) {
  const std::string base = Base("rankedArtUrl");
  return base.empty() ? "" : base + "/Battle_Mode/" + std::string(path) + ".png";
}

std::string RankFrameAddress(std::string_view id) {
  // Only the id is escaped, as the "/" before it must stay and RankedArtAddress takes its path as
  // it is.
  return RankedArtAddress("RankedFrames/" + EscapeUrl(id));
}

std::string LevelFrameAddress(int level) {
  const std::string base = Base("levelFrameUrl");
  return base.empty() ? "" : base + "/lv" + std::to_string(level) + ".png";
}
