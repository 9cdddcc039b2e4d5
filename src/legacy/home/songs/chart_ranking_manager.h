#pragma once

#include <map>

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"

// What the back end answers when it is asked for the chart.
struct ChartDataParseResult {
  int result_code = 0;
  std::string extra, last_time;  // when the chart was made
  std::vector<ChartDataParseItem> data;
};

// The discounts of one chart, kept across starts.
struct ChartSaleModel {
  std::string last_time_update;
  std::map<int, float> dic_song_sale;  // by the song's number, as a share of its price
};

// The week's most played songs. Each is cheaper for as long as its chart lasts.
class ChartRankingManager {
 public:
  static constexpr const char* SONGCHARTDATA = "chartdata_sale";
  using Chart = std::vector<std::shared_ptr<const ChartDataParseItem>>;

  static ChartRankingManager& Instance() { return PerRun<ChartRankingManager>(); }

  void InitRankChart();  // asks for it; without a back end the game has one of its own
  void Take(const ChartDataParseResult& reply);
  Event<> onCallbackGetCharSong;  // there is another one

  const Chart& Data() const { return data; }  // the first place first
  const std::string& LastTime() const { return last_time; }
  float SongInTopChart(int id) const;  // its discount, or 0
  bool IsSongInChart(int id) const;

 private:
  void InitChartSale();
  void AddNewChartSaleInWeek();

  Chart data;
  std::string last_time;
  std::unique_ptr<ChartSaleModel> chart_sale_model;
};
