/*
 * Fetches the song chart, holds it in memory and draws a discount for each of its songs. A reply
 * goes through Take, which replaces songs and time, then sets up the sale, and only then raises
 * the event. The sale is kept in a file under the chart's time, so the same chart keeps its
 * discounts after a restart and another one gets new ones. The catalogue reads both through the
 * answers registered at the start.
 */
#include "legacy/home/songs/chart_ranking_manager.h"

#include "base/files/generic_save_load.h"
#include "catalogue/catalogue_questions.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "playerdata/cloud/parse_cloud_client.h"

DESCRIBE(ChartDataParseItem) {
  field("id", &ChartDataParseItem::id);
  field("point", &ChartDataParseItem::point);
  field("rank", &ChartDataParseItem::rank);
  field("previous", &ChartDataParseItem::previous);
}
DESCRIBE(ChartDataParseResult) {
  field("result_code", &ChartDataParseResult::result_code);
  field("extra", &ChartDataParseResult::extra);
  field("last_time", &ChartDataParseResult::last_time);
  field("data", &ChartDataParseResult::data);
}
DESCRIBE(ChartSaleModel) {
  field("last_time_update", &ChartSaleModel::last_time_update);
  field("dic_song_sale", &ChartSaleModel::dic_song_sale);
}

namespace {

constexpr const char* kSaleNotice = "CACHE_CHAR_NOTIFY_SALE";  // 0: the player hasn't heard of the sale

[[maybe_unused]] const bool chartAnswersRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByCatalogue().songChart = [] { return ChartRankingManager::Instance().Data(); };
  AskedByCatalogue().discountInChart = [](int id) {
    return ChartRankingManager::Instance().SongInTopChart(id);
  };
});

}  // namespace

// With no cloudBaseUrl the built-in chart is taken before this returns; otherwise the reply comes
// later. A failed or unreadable reply leaves the chart as it was.
void ChartRankingManager::InitRankChart() {
  const auto take = [](const engine::Json& reply) {
    ChartDataParseResult chart;
    if (engine::ReadJson(reply, chart)) Instance().Take(chart);
  };
  if (engine::Setting("cloudBaseUrl").empty()) {
    if (const auto own = LoadResource<TextAsset>("song_chart")) take(engine::Json::Parse(own->text).value);
    return;
  }
  ParseCloudClient::CallCloudFunctionAsync<engine::Json>("GetSongChartRanking", engine::Json::Object())
      ->ContinueWith([take](const auto& task) {
        if (task.IsFaulted() || task.Result().code != 0)
          return LogInfo("GetSongChartRanking: Result PARSE failted");
        take(task.Result().result);
      });
}

// Of a song that stands in it twice the last place counts.
void ChartRankingManager::Take(const ChartDataParseResult& reply) {
  data.clear();
  for (const ChartDataParseItem& entry : reply.data) {
    // Songs 5, 7, 5 become 7, 5: the earlier entry goes and the later one keeps its position.
    std::erase_if(data, [&](const auto& earlier) { return earlier->id == entry.id; });
    data.push_back(std::make_shared<const ChartDataParseItem>(entry));
  }
  last_time = reply.last_time;
  // Needs the new data and last_time, and has to come before the event, whose listeners may ask
  // for discounts.
  InitChartSale();
  onCallbackGetCharSong();
}

// ---- The sale

void ChartRankingManager::InitChartSale() {
  if (!ConfigManager::Instance()->configsFrb->saleSongInChart) return;
  chart_sale_model = GenericSaveLoad::LoadObjectFromFile<ChartSaleModel>(SONGCHARTDATA);
  // With no stored sale, or one of another chart, discounts are drawn anew and the notice is due
  // again.
  if (!chart_sale_model || chart_sale_model->last_time_update != last_time) {
    AddNewChartSaleInWeek();
    preferences().SetInt(kSaleNotice, 0);
    preferences().Save();
  }
  MessageBus::Announce(Message(MessageBusType::ChartNotifySale));
}

void ChartRankingManager::AddNewChartSaleInWeek() {
  chart_sale_model = std::make_unique<ChartSaleModel>();
  const std::vector<float>& discounts = ConfigManager::Instance()->configsFrb->listSaleInChart;
  // Leaves an empty, unsaved model, so that SongInTopChart answers 0 for every song.
  if (data.empty() || discounts.empty()) return;
  chart_sale_model->last_time_update = last_time;
  for (const auto& entry : data)
    chart_sale_model->dic_song_sale[entry->id] = discounts[size_t(Dice().Range(0, int(discounts.size())))];
  GenericSaveLoad::SaveObjectToFile(*chart_sale_model, SONGCHARTDATA);
}

float ChartRankingManager::SongInTopChart(int id) const {
  if (!chart_sale_model) return 0;
  const auto found = chart_sale_model->dic_song_sale.find(id);
  return found == chart_sale_model->dic_song_sale.end() ? 0 : found->second;
}

bool ChartRankingManager::IsSongInChart(int id) const {
  return std::ranges::any_of(data, [id](const auto& entry) { return entry->id == id; });
}
