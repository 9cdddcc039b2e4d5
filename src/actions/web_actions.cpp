/*
 * Opens web and store pages by handing an address to the device once its scheme has been matched
 * against a short list. Plain pages may be http or https, and the store path also takes the market
 * scheme. Other addresses never reach the device, and the action fails.
 */
#include "actions/actions.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "game.h"
#include "services/device.h"

DESCRIBE(Orvane::ActionSystem::AOpenUrlData) {
  field("url", &Orvane::ActionSystem::AOpenUrlData::url);
}
DESCRIBE(Orvane::ActionSystem::AOpenStoreData) {}

namespace Orvane::ActionSystem {
namespace {

constexpr std::string_view kStore = "market://";

// An address shorter than the scheme gives a shorter piece, which can't match, so an empty one is
// refused.
bool StartsWith(std::string_view address, std::string_view scheme) {
  return EqualsIgnoreCase(address.substr(0, scheme.size()), scheme);
}

}  // namespace

bool OpenPage(const std::string& address) {
  return (StartsWith(address, "https://") || StartsWith(address, "http://")) && device().openAddress(address);
}

bool OpenPageOrStore(const std::string& address) {
  return StartsWith(address, kStore) ? device().openAddress(address) : OpenPage(address);
}

std::string StorePage() {
  const std::string& page = Norq::GameConfig::GameConfigManager::Shared().GameInfo->AppStoreUrl;
  const bool canOpen =
      StartsWith(page, kStore) || StartsWith(page, "https://") || StartsWith(page, "http://");
  return canOpen ? page : "";
}

std::string AOpenStore::STORE_URL() {
  const std::string id = Setting("applicationId");
  return id.empty() ? "" : std::string(kStore) + "details?id=" + id;
}

void AOpenStore::Execute(const Reaction& success, const Reaction& fail) {
  OpenPageOrStore(STORE_URL()) ? success() : fail();
}

void AOpenURL::Execute(const Reaction& success, const Reaction& fail) {
  // The && binds before the ?:, so a null param leads to fail.
  param&& OpenPage(param->url) ? success() : fail();
}

}  // namespace Orvane::ActionSystem
