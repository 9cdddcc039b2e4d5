/*
 * Decides whether an album is promoted, with which settings, and whether the player has just
 * reached a point at which to show it. The settings come from the album's own test if that has
 * readable data, otherwise from the remote list. CheckSongStart and CheckLevel compare the
 * player's progress with the numbers in those settings and keep in the preferences, for each
 * album, how many were used up. A yes from either is spent by the asking, so call them only when
 * the album can be shown.
 */
#include "liveops/visit/promote_album_helper.h"

#include "catalogue/lazy_config_loader.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "liveops/visit/promotion_config.h"

DESCRIBE(PromoteAlbumConfig) {
  using Config = PromoteAlbumConfig;
  field("enable", &Config::enable);
  field("albumId", &Config::albumId);
  field("songStart", &Config::songStart);
  field("level", &Config::level);
  field("promoteResultPosition", &Config::promoteResultPosition);
  field("youtubeUrl", &Config::youtubeUrl);
  field("spotifyUrl", &Config::spotifyUrl);
  field("url", &Config::url);
}
DESCRIBE(PromotionConfig::Popup) {
  field("id", &PromotionConfig::Popup::id);
  field("count", &PromotionConfig::Popup::count);
}
DESCRIBE(PromotionConfig) {
  field("isActive", &PromotionConfig::isActive);
  field("data", &PromotionConfig::data);
}

namespace {

using AlbumOffer = std::shared_ptr<const PromoteAlbumConfig>;

std::optional<ABName> TestOfAlbum(const std::string& albumId) {
  if (albumId == PromoteAlbumHelper::ZEZUDIDOR) return ABName::AB_ALBUM_46;
  if (albumId == PromoteAlbumHelper::GLIM_BURROW) return ABName::AB_ALBUM_GLB;
  return std::nullopt;
}

// The first enabled entry for the album wins. Null stands for no offer, also while there is no
// remote config.
AlbumOffer OfferToAll(const std::string& albumId) {
  const auto& remote = ConfigManager::Instance()->configsFrb;
  if (!remote) return nullptr;
  for (const auto& offer :
       remote->defaultConfig.promoteAlbumConfigList.As<std::vector<PromoteAlbumConfig>>()) {
    // The result is a copy, so it stays valid whatever becomes of the list.
    if (offer.enable && offer.albumId == albumId) return std::make_shared<PromoteAlbumConfig>(offer);
  }
  return nullptr;
}
AlbumOffer OfferOfTest(const std::string& albumId) {
  const auto test = TestOfAlbum(albumId);
  const std::string data = test ? AbtestController::Instance()->GetDataOptionAb(*test) : "";
  const auto offer = std::make_shared<PromoteAlbumConfig>();
  // Data that is empty or cannot be read gives null, which sends GetAlbumConfig to the remote
  // list. The enable field is not looked at here, unlike in OfferToAll.
  return !data.empty() && ReadJsonText(data, *offer) ? offer : nullptr;
}

// Either source is enough. Option 0 of the test counts as promoted, even when the test has no data
// of its own.
bool IsPromoted(const std::string& albumId) {
  const auto test = TestOfAlbum(albumId);
  return (test && AbtestController::Instance()->GetOptionAb(*test) >= 0) || OfferToAll(albumId);
}

// Returns the count from before the addition: with 2 stored, adding 1 stores 3 and returns 2.
// Without add nothing is written, and numAdd is ignored.
int CountOfAlbum(const char* key, const std::string& albumId, bool add, int numAdd) {
  const std::string preference = key + albumId;
  const int count = preferences().GetInt(preference);
  if (!add) return count;
  preferences().SetInt(preference, count + numAdd);
  preferences().Save();
  return count;
}

// The highest number that the player has reached, unless it was used.
using AlbumCounter = int (*)(const std::string& albumId, bool add, int numAdd);
bool IsNewlyReached(const std::vector<int>& numbers, int value, const std::string& albumId,
                    AlbumCounter counter) {
  // Counts the numbers already passed, so their order in the config does not matter. With 3, 5 and
  // 10 and nothing used, a value of 6 gives 2 reached: the answer is yes and 2 are stored, so 3
  // and 5 together bring one showing. A value of 7 still gives 2 and the answer is no; 10 gives 3
  // and is a yes again.
  const auto reached = int(std::ranges::count_if(numbers, [value](int number) { return number <= value; }));
  const int used = counter(albumId, false, 0);
  if (reached <= used) return false;
  // Adds the difference, which brings the stored count exactly to the number reached.
  counter(albumId, true, reached - used);
  return true;
}

[[maybe_unused]] const bool promotesAlbums = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByLazyConfig().promotedAlbums = [](int album) {
    const std::string id = std::to_string(album);
    // An album can be promoted by its test and still have no settings in either source; its
    // address is then empty.
    const AlbumOffer offer = IsPromoted(id) ? PromoteAlbumHelper::GetAlbumConfig(id) : nullptr;
    return offer ? offer->url : "";
  };
});

}  // namespace

bool PromoteAlbumHelper::IsActiveZezudidorAlbum() {
  return IsPromoted(ZEZUDIDOR);
}
bool PromoteAlbumHelper::IsActiveGlimburrowAlbum() {
  return IsPromoted(GLIM_BURROW);
}
AlbumOffer PromoteAlbumHelper::GetAlbumConfig(const std::string& albumId) {
  const AlbumOffer own = OfferOfTest(albumId);
  return own ? own : OfferToAll(albumId);
}

// Song starts and levels have counters of their own, so a yes for one does not use up the other.
// Without settings the answer is no and nothing is stored.
bool PromoteAlbumHelper::CheckSongStart(const std::string& albumId, int songStart) {
  const AlbumOffer offer = GetAlbumConfig(albumId);
  return offer && IsNewlyReached(offer->songStart, songStart, albumId, ShowAlbumShownSongStartCount);
}
bool PromoteAlbumHelper::CheckLevel(const std::string& albumId, int level) {
  const AlbumOffer offer = GetAlbumConfig(albumId);
  return offer && IsNewlyReached(offer->level, level, albumId, SetShowAlbumShownLevelCount);
}
int PromoteAlbumHelper::ShowAlbumShownSongStartCount(const std::string& albumId, bool add, int numAdd) {
  return CountOfAlbum("count_shown_album_ss_", albumId, add, numAdd);
}
int PromoteAlbumHelper::SetShowAlbumShownLevelCount(const std::string& albumId, bool add, int numAdd) {
  return CountOfAlbum("count_shown_album_lv_", albumId, add, numAdd);
}

// A mark apart from the two counters: the checks above neither read nor set it, so callers have to
// combine them themselves.
bool PromoteAlbumHelper::HasShownAlbum(const std::string& albumId) {
  return preferences().GetInt("has_shown_album_" + albumId) == 1;
}
void PromoteAlbumHelper::SetShowAlbum(const std::string& albumId) {
  preferences().SetInt("has_shown_album_" + albumId, 1);
  preferences().Save();
}
