/*
 * Shows the chart label's upper or lower part and writes the chart's date, such as 2024/03/07, as
 * ChartRankingManager holds it at that moment.
 */
#include "legacy/home/songs/chart_label.h"

#include "engine/data/describe.h"
#include "engine/time/date.h"
#include "legacy/home/songs/chart_ranking_manager.h"
#include "ui/text/fill_text.h"

DESCRIBE(lblChart) {
  field("top", &lblChart::top).Required();
  field("bottom", &lblChart::bottom).Required();
  field("lbltop", &lblChart::lbltop).Required();
}

void lblChart::SetUp(const lblChartData& data) {
  top->SetActive(data.top);
  bottom->SetActive(!data.top);
  // Cleared first, so that no earlier date remains when the time can't be parsed.
  lbltop->SetText("");
  const auto date = engine::ParseDate(ChartRankingManager::Instance().LastTime());
  if (!date) return;
  const engine::DateParts day = engine::PartsOf(date->ticks);
  char text[24];
  std::snprintf(text, sizeof text, "%04d/%02d/%02d", day.year, day.month, day.day);
  lbltop->SetText(FillText("572", {text}));
}
