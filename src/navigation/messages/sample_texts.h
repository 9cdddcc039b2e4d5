/*
 * Fixed texts and names that fill a view without real data, long enough to show how it wraps.
 */
#pragma once

#include <string>

// What boxes, boards and lists have to bear, for looking at them.
struct SampleTexts {
  static constexpr const char* kLongTitle =
      "Twelve variations on a theme for two pianos and a very patient audience";
  // Both arrays have eight entries, so one index serves both: 2 gives "Nadia" and "fr".
  static constexpr const char *kNames[] = {"Clara", "Antonin", "Nadia", "Felix",
                                           "Amy",   "Hugo",    "Ines",  "Leo"},
                              *kCountries[] = {"de", "cz", "fr", "at", "us", "ch", "es", "vn"};
  // Six times the same 94 characters, 564 in all, with a space at the end.
  static std::string Long() {
    std::string text;
    for (int i = 0; i < 6; ++i)
      text +=
          "The hall is full tonight, and every seat has somebody who came a long way to hear this piece. ";
    return text;
  }
};
