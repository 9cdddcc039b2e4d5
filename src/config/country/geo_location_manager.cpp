#include "config/country/geo_location_manager.h"

#include "base/net/www.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/net/http.h"
#include "services/device.h"

using Orvane::Utils::CountryCodeModel;

// Of these fields only countryCode decides whether an answer is accepted; the others may be empty.
DESCRIBE(CountryCodeModel) {
  field("status", &CountryCodeModel::status);
  field("country", &CountryCodeModel::country);
  field("countryCode", &CountryCodeModel::countryCode);
  field("region", &CountryCodeModel::region);
  field("regionName", &CountryCodeModel::regionName);
  field("city", &CountryCodeModel::city);
  field("lat", &CountryCodeModel::lat);
  field("lon", &CountryCodeModel::lon);
  field("timezone", &CountryCodeModel::timezone);
  field("isp", &CountryCodeModel::isp);
  field("org", &CountryCodeModel::org);
  field("query", &CountryCodeModel::query);
}

namespace Orvane::Utils {

namespace {

std::string ForcedCountry() {
  return ToLower(preferences().GetText(GeoLocationManager::kForced));
}

CountryCodeModel Of(const std::string& code) {
  CountryCodeModel model;
  model.country = model.countryCode = code;
  return model;
}

}  // namespace

// "us" stands until an answer replaces it, so early callers get a code. A forced country sends no
// request at all.
void GeoLocationManager::Initialize() {
  waitingRequest_ = false;
  const std::string forced = ForcedCountry();
  countryCode_ = Of(forced.empty() ? "us" : forced);
  if (forced.empty()) Ask();
}

void GeoLocationManager::Ask() {
  const std::string address = GameConfigModel::CHECK_GEO_IP_URL();
  // Without an address the saved answer is taken up at once, within this call.
  if (address.empty()) return OnCompletedRequest(false, "");
  waitingRequest_ = true;
  SendHttp(
      {.url = address},
      [this](HttpRequest& request) {
        waitingRequest_ = false;
        if (request.error() != HttpError::None) return LogError(request.errorText());
        OnCompletedRequest(true, request.body());
      },
      this);
}

Routine GeoLocationManager::AskWithPatience() {
  quillet::WebRequest::WWW www(GameConfigModel::CHECK_GEO_IP_URL(), quillet::WebRequest::WWWType::Normal);
  float known = 0;
  // Gives up after 30 checks of 0.1 seconds without progress. Progress sets the count to 0 and the
  // loop then adds one, so 29 quiet checks remain after it.
  for (int checks = 0; !www.isDone() && checks < 30; ++checks) {
    co_await RealSeconds(0.1);
    if (www.progress() > known) checks = 0;
    known = www.progress();
  }
  const bool answered = www.isDone() && www.error().empty();
  // The text is copied out before Dispose ends the request. Without an answer it is empty, which
  // counts as a failure below.
  const std::string text = answered ? www.text() : "";
  if (!answered) LogInfo("Loi lay IP: " + www.error());
  www.Dispose();
  OnCompletedRequest(text.find("country") != text.npos, text);
}

void GeoLocationManager::OnCompletedRequest(bool success, std::string_view text) {
  // Where one has to sign in first, a network answers everything with a page of its own.
  const bool isPage = text.find("<!DOCTYPE html>") != text.npos || text.find("<html") != text.npos;
  CountryCodeModel answer;
  // The checks run from left to right, so a web page is never read as JSON. An answer without a
  // country code counts as none.
  const bool isAnswer =
      success && !text.empty() && !isPage && ReadJsonText(text, answer) && !answer.countryCode.empty();
  countryCode_ = {};
  if (isAnswer) {
    countryCode_ = answer;
    LogInfo("SAVE LOCATION");
    // Keeps the raw text, so a later run reads it with the same reader as a fresh answer.
    preferences().SetText(GEOLOCATION_KEY, text);
    preferences().Save();
  } else {
    std::string known = preferences().GetText(GEOLOCATION_KEY);
    if (known.empty()) {
      const Ref<TextAsset> builtIn = LoadResource<TextAsset>("geolocation");
      if (builtIn) known = builtIn->text;
    }
    if (!known.empty()) ReadJsonText(known, countryCode_);
  }
  // Written whichever way the code was found, so that GetCountryCode can tell it even when there
  // is no instance.
  preferences().SetText(BACKUP_CODE, countryCode_.countryCode);
  LogInfo("Lay vi tri xong: " + countryCode_.countryCode);
}

// A forced country replaces name and code in the stored model, while region, city and the rest
// stay as they were. The code is otherwise in the letter case of the answer, unlike that of
// GetCountryCode.
const CountryCodeModel& GeoLocationManager::CountryCode() {
  const std::string forced = ForcedCountry();
  if (!forced.empty() && countryCode_.countryCode != forced) {
    countryCode_.country = countryCode_.countryCode = forced;
  }
  return countryCode_;
}

std::string GeoLocationManager::GetCountryCode() {
  const Ref<GeoLocationManager> self = Instance();
  // The first code that isn't empty wins: forced, then this run's, then the saved one. While an
  // answer is awaited, "us" therefore hides the saved code.
  for (const std::string& code :
       {ForcedCountry(), self ? self->countryCode_.countryCode : "", preferences().GetText(BACKUP_CODE)}) {
    if (!code.empty()) return ToLower(code);
  }
  // Last resort: the device's language stands for a country in three cases, and any other gives
  // "".
  const std::string& language = device().language;
  return language == "Japanese" ? "jp" : language == "Korean" ? "kr" : language == "Vietnamese" ? "vn" : "";
}

}  // namespace Orvane::Utils
