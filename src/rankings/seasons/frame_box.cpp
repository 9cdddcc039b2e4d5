/*
 * Splits a text such as "F1,M2" into two picture addresses and shows them with the place.
 */
#include "rankings/seasons/frame_box.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "rankings/pictures/picture_addresses.h"

DESCRIBE(FrameBox) {
  field("frame", &FrameBox::frame).Required();
  field("medal", &FrameBox::medal).Required();
  field("rankTxt", &FrameBox::rankTxt).Required();
}

void FrameBox::UpdateUI(const std::string& frameAndMedal, int rank) {
  const std::vector<std::string> parts = Split(frameAndMedal, ',');
  // A missing or empty part gives an empty address, which is still set, so a reused box doesn't
  // keep the medal it showed before.
  const auto address = [&parts](size_t part) {
    return part < parts.size() && !parts[part].empty() ? RankFrameAddress(parts[part]) : "";
  };
  rankTxt->SetText(std::to_string(rank));
  frame->SetAddress(address(0));
  medal->SetAddress(address(1));
}
