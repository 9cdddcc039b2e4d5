#pragma once

#include <string>

// What a message box has to bear, for looking at it.
struct SampleTexts {
  static constexpr const char* kLongTitle =
      "Twelve variations on a theme for two pianos and a very patient audience";
  static std::string Long() {
    std::string text;
    for (int i = 0; i < 6; ++i)
      text +=
          "The hall is full tonight, and every seat has somebody who came a long way to hear this piece. ";
    return text;
  }
};
