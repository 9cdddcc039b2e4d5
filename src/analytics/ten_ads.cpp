// Every tenth impression of an advertisement tells what the last ten earned.
#include "analytics/analytics_helper.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "game.h"
#include "playerdata/database/sqlite_service.h"

namespace {

constexpr const char* kFullScreenAds = "pref_fs_rw_event_count_cache";

double RevenueOf(const std::string& parameters) {
  const Json json = Json::Parse(parameters).value;
  // "eventRevenue" wins over "value" when both are there. The amount may be a number or text; text
  // that can't be parsed counts as 0.
  const Json* revenue = json.Find("eventRevenue");
  if (!revenue) revenue = &json["value"];
  return revenue->IsText() ? ParseNumber(revenue->AsText()).value_or(0) : revenue->AsNumber();
}

}  // namespace

void Orvane::Utils::AnalyticsHelper::Check10AdsCondition() {
  SQLiteActions::Add([] {
    SQLiteService service;
    int impressions = 0, fullScreen = 0;
    // One pass gives both counts. The CASE has no ELSE, so other rows yield NULL, which count()
    // skips.
    service.ExecuteQuery(
        "SELECT count(*), count(CASE WHEN json_extract(params, '$.ad_unit_name') LIKE '%interstitial%' OR "
        "json_extract(params, '$.ad_unit_name') LIKE '%reward%' THEN 1 END) "
        "FROM OtherEvents WHERE name = 'ad_impression'",
        [&](const SQLiteResult& result) {
          impressions = result.GetIntValueInRow(0, 0);
          fullScreen = result.GetIntValueInRow(0, 1);
        });
    // Also ends here when the query delivers no result, as the counts begin at 0.
    if (impressions <= 0) return;
    // Copies the number, since this job may be over before the main thread runs it.
    PostToMain([fullScreen] { preferences().SetInt(kFullScreenAds, fullScreen); });
    // 30 impressions go on, 31 stop here.
    if (impressions % 10 != 0) return;

    double revenue = 0;
    // The highest rowids are the latest rows.
    service.ExecuteQuery(
        "SELECT params FROM OtherEvents WHERE name = 'ad_impression' ORDER BY rowid DESC LIMIT 10",
        [&](const SQLiteResult& result) {
          for (const auto& row : result.rows) revenue += RevenueOf(row[0]);
        });
    // A sum of 0.0123456789 is sent as 0.012346.
    revenue = std::round(revenue * 1e6) / 1e6;  // services count in millionths
    Instance().LogNormalAnalytic("ads_showed_10", "value", revenue);
  });
}
