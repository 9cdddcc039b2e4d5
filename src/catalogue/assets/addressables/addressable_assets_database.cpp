/*
 * Finds single sprites by name in sets that are loaded by label. Each getter passes its label to
 * Find, which returns an unfinished answer at once and starts a routine that waits for the set,
 * searches it and fills in the answer. The sets are kept by label, so requests for the same one
 * share a load.
 */
#include "catalogue/assets/addressables/addressable_assets_database.h"

#include "engine/data/text.h"

using Answer = AddressableAssetsDatabase::Answer;

namespace {

struct SpriteCatalogues {
  std::map<AddressablesLabel, AddressablesLoader::Handle> byLabel;
};

// The parameters are taken by value because the routine goes on after Find has returned; a
// reference to the caller's id could be dangling by then.
Routine Look(AddressablesLoader::Handle catalogue, std::string id, std::shared_ptr<Answer> answer) {
  co_await Until(catalogue);
  const auto found = std::ranges::find_if(catalogue->assets, [&](const Ref<Asset>& sprite) {
    return sprite && EqualsIgnoreCase(sprite->name, id);
  });
  if (found != catalogue->assets.end()) {
    // The cast holds because the set was loaded as sprites.
    answer->sprite = static_cast<Sprite*>(found->Get());
  } else {
    answer->error = catalogue->debugName + " has no sprite \"" + id + "\"";
  }
  // Set last, after the sprite or the error, as it is what ends the wait for the answer.
  answer->isDone = true;
}

std::shared_ptr<Answer> Find(AddressablesLabel label, std::string_view id) {
  const auto answer = std::make_shared<Answer>();
  const auto catalogue = AddressableAssetsDatabase::WaitForSpriteAssetsDownloading(label);
  AddressablesLoader::Instance()->StartRoutine(Look(catalogue, std::string(id), answer));
  return answer;
}

}  // namespace

AddressablesLoader::Handle AddressableAssetsDatabase::WaitForSpriteAssetsDownloading(
    AddressablesLabel label) {
  // A reference into the map, so that the assignment below also stores the new handle.
  AddressablesLoader::Handle& catalogue = PerRun<SpriteCatalogues>().byLabel[label];
  // A set that is still loading is shared. One that is done but empty, after a failure or after
  // ReleaseAllHandles, is loaded anew, so the next request is also the next try.
  if (!catalogue || (catalogue->isDone && catalogue->assets.empty()))
    catalogue = AddressablesLoader::Instance()->LoadAssetsAsync<Sprite>(label);
  return catalogue;
}

std::shared_ptr<Answer> AddressableAssetsDatabase::GetAvatar(std::string_view avatarId) {
  return Find(AddressablesLabel::Avatars, avatarId);
}
std::shared_ptr<Answer> AddressableAssetsDatabase::GetCountryFlag(std::string_view countryId) {
  return Find(AddressablesLabel::CountryFlags, countryId);
}
std::shared_ptr<Answer> AddressableAssetsDatabase::GetDiscoveryGenreBanner(std::string_view bannerId) {
  return Find(AddressablesLabel::DiscoveryGenreBanners, bannerId);
}
std::shared_ptr<Answer> AddressableAssetsDatabase::GetThemeIcon(std::string_view themeId) {
  return Find(AddressablesLabel::ThemeIcons, themeId);
}
