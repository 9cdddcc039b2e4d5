/*
 * Carries out the actions that open a web address or the game's store page. Both pass their
 * address through Open, which checks its scheme before the device gets it, and then run exactly
 * one of the two reactions.
 */
#include "core/actions/actions.h"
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

// Links and messages come from outside: the system is only handed what a browser or a store shows.
bool Open(const std::string& address, std::initializer_list<std::string_view> schemes) {
  const auto fits = [&address](std::string_view scheme) {
    return EqualsIgnoreCase(std::string_view(address).substr(0, scheme.size()), scheme);
  };
  return std::any_of(schemes.begin(), schemes.end(), fits) && device().openAddress(address);
}

}  // namespace

std::string AOpenStore::STORE_URL() {
  const std::string id = Setting("applicationId");
  // Without an id the address is empty, which fits no scheme, so Execute ends in fail.
  return id.empty() ? "" : std::string(kStore) + "details?id=" + id;
}

void AOpenStore::Execute(const Reaction& success, const Reaction& fail) {
  Open(STORE_URL(), {kStore, "https://", "http://"}) ? success() : fail();
}

void AOpenURL::Execute(const Reaction& success, const Reaction& fail) {
  // Missing parameters count as a failure too: the test comes before url is read.
  param&& Open(param->url, {"https://", "http://"}) ? success() : fail();
}

}  // namespace Orvane::ActionSystem
