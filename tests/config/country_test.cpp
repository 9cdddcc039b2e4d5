/*
 * Checks where the country code comes from: a forced preference, the service, the last stored
 * answer, the shipped file or the device language. The first call of Code sends the request and
 * returns at once with "us", and a later call sees the outcome after app.run. Codes are returned
 * in lower case however they were stored.
 */
#include "config/country/geo_location_manager.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "services/device.h"
#include "shipped.h"

namespace {

class Country : public Shipped {
 protected:
  // The shipped file says FR, so "fr" in a test means that the file was used.
  TestApp& StartWith(HttpPeer& peer) {
    Ship("geolocation.json", R"({"country": "Fr", "countryCode": "FR"})");
    return Start(R"("CHECK_GEO_IP_URL": ")" + peer.Url("/ip") + "\"");
  }
  static std::string Code() { return GeoLocationManager::GetCountryCode(); }
};

TEST_F(Country, IsWhatTheServiceSaysThenWhatIsKnown) {
  HttpPeer peer;
  TestApp& app = StartWith(peer);
  peer.Answers("/ip", {.body = R"({"country": "Germany", "countryCode": "DE", "lat": 52.5})"});
  EXPECT_EQ(Code(), "us");
  EXPECT_TRUE(GeoLocationManager::Instance()->waitingRequest());
  app.run(0.1);
  EXPECT_EQ(Code(), "de");
  EXPECT_EQ(preferences().GetText("backup_country_code"), "DE");

  const HttpPeer::Answer useless[] = {{.body = "<!DOCTYPE html><p>Sign in"},
                                      {.body = "nonsense"},
                                      {.body = ""},
                                      {.body = R"({"status": "fail"})"}};
  // These arrive as successful replies but hold no country, so the stored DE is used after each
  // restart.
  for (const HttpPeer::Answer& answer : useless) {
    app.restart();
    peer.Answers("/ip", answer);
    Code();
    app.run(0.1);
    EXPECT_EQ(Code(), "de") << answer.body;
  }
  // With the stored code gone and the last useless answer still served, only the shipped file is
  // left.
  preferences().DeleteAll();
  GeoLocationManager::Instance()->Initialize();
  app.run(0.1);
  EXPECT_EQ(Code(), "fr");
}

TEST_F(Country, OfAFailedRequestIsUsAndNobodyWaits) {
  HttpPeer peer;
  TestApp& app = StartWith(peer);
  peer.Answers("/ip", {.status = 500});
  Code();
  app.run(0.1);
  EXPECT_FALSE(GeoLocationManager::Instance()->waitingRequest());
  // A failed status gives "us" and not the file's "fr", unlike a reply without a country.
  EXPECT_EQ(Code(), "us");
}

TEST_F(Country, OfASilentServiceIsUs) {
  HttpPeer peer;
  TestApp& app = StartWith(peer);
  peer.Answers("/ip", {.body = R"({"countryCode": "DE"})", .delay = 30});
  Code();
  app.run(5);
  EXPECT_EQ(Code(), "us");  // the game goes on
  // This request gives up within the 4 seconds and falls back on the file, but the late answer
  // still replaces "fr" when it comes.
  GeoLocationManager::Instance()->IEGetGeoLocation();
  app.run(4);
  EXPECT_EQ(app.logged("Loi lay IP"), 1);
  EXPECT_EQ(Code(), "fr");
  app.run(30);
  EXPECT_EQ(Code(), "de");
}

TEST_F(Country, CanBeForcedAndGuessed) {
  HttpPeer peer;
  TestApp& app = StartWith(peer);
  preferences().SetText("gm_tool_force_country", "TH");
  EXPECT_EQ(Code(), "th");
  app.run(0.1);
  EXPECT_TRUE(peer.asked().empty());

  Ship("geolocation.json", "{}");
  // No forced country, no service address and no code in the file: the language decides, and one
  // without a match gives an empty code, not "us".
  Start();
  device().language = "Korean";
  EXPECT_EQ(Code(), "kr");
  device().language = "French";
  EXPECT_EQ(Code(), "");
}

}  // namespace
