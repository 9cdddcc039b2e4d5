#pragma once

#include "game.h"

// The question that a screen has asked last. Answers to earlier ones aren't heard, and none once the screen
// has gone.
class LatestQuestion {
 public:
  void Renew() { ++number_; }
  // For an answer to the present question.
  template <class Take>
  auto Answer(Component& asker, Take take) const {
    return [this, asker = Ref(&asker), number = number_, take = std::move(take)](const auto&... answer) {
      if (asker && number_ == number) take(answer...);
    };
  }

 private:
  int number_ = 0;
};
