/*
 * Fills one row of the chart from a ranking entry: the badge and number for the rank, and one mark
 * for how the song has moved. SetData first switches every mark off, then at most one on, so a row
 * can be filled again for another song.
 */
#include "discovery/items/item_chart_controll_ugui.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"

DESCRIBE(ItemChartControllUGUI) {
  using Item = ItemChartControllUGUI;
  field("imgRank", &Item::imgRank).Required();
  field("lblRank", &Item::lblRank).Required();
  field("listImgRank", &Item::listImgRank).Required();
  field("lStatus", &Item::lStatus);
  method("ShowSample", &Item::ShowSample);
}

namespace {

enum RankStatus { kNewRank, kRankUp, kRankDown, kSameRank, kRankStatuses };
constexpr int kOutsideOfChart = 21;  // ranks from here on say that the song wasn't in the last one

}  // namespace

void ItemChartControllUGUI::SetData(const ChartDataParseItem& entry) {
  const int rank = std::max(entry.rank, 1);
  // The last badge serves all ranks past the end of the list: with four badges, rank 2 takes index
  // 1 and rank 9 takes index 3.
  imgRank->sprite = listImgRank[std::min(size_t(rank), listImgRank.size()) - 1];
  lblRank->SetText(std::to_string(rank));
  for (const Ref<SceneObject>& mark : lStatus) mark->SetActive(false);
  if (lStatus.size() < kRankStatuses) return;
  const int moved = entry.previous - rank;
  // Newness is tested first: from 25 to 3 is new, not up by 22. The sample, 14 to 2, is up by 12.
  const RankStatus status = entry.previous >= kOutsideOfChart ? kNewRank
                            : moved > 0                       ? kRankUp
                            : moved < 0                       ? kRankDown
                                                              : kSameRank;
  lStatus[status]->SetActive(true);
  if (status != kRankUp && status != kRankDown) return;
  if (Label* const label = lStatus[status]->GetInChildren<Label>(true))
    label->SetText(std::to_string(std::abs(moved)));
}

void ItemChartControllUGUI::ShowSample() {
  SetData({.rank = 2, .previous = 14});
}
