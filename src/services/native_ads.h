#pragma once

#include <cstdint>
#include <string>

#include "engine/object/component.h"
#include "engine/time/event.h"

// Holds the place of an ad inside a list or a screen, and shows one there. It answers in a later frame.
class NativeAdsHolder : public engine::Component {
 public:
  virtual void FetchAd() = 0;

  engine::Event<> requested, loaded, failed, seen, clicked;
  engine::Event<int64_t, std::string> paid;  // in millionths of a currency
};
