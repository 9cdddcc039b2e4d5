#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game.h"

struct ChartDataParseItem;

// A song's place in the chart: a badge with its number, and how it has moved since the last chart.
class ItemChartControllUGUI : public Component {
 public:
  Ref<Image> imgRank;
  Ref<Label> lblRank;
  std::vector<Ref<Sprite>> listImgRank;   // badges of the first three, and of all others
  std::vector<Ref<SceneObject>> lStatus;  // new, up, down, where it was

  void SetData(const ChartDataParseItem& entry);
  void ShowSample();
};
