#pragma once

#include "catalogue/assets/load_web_image.h"
#include "ui/text/text_orv.h"

// A frame that was won, with its medal and the place.
class FrameBox : public Component {
 public:
  Ref<LoadWebImage> frame, medal;
  Ref<TextOrv> rankTxt;

  void UpdateUI(const std::string& frameAndMedal, int rank);  // "F1,M2", or without a medal
  bool IsLoading() const { return frame->IsLoading() || medal->IsLoading(); }
};
