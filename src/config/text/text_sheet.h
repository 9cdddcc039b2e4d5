#pragma once

#include <functional>
#include <string>

// The columns of the game's table of texts as a spreadsheet writes them: commas between the cells, and quotes
// around those that need them.
struct TextSheet {
  // Its texts are added, or take the place of those with their keys, until the game ends. What is empty
  // changes nothing. Reads in the background, then tells: false where the first line names no known language.
  static void Add(std::string csv, std::function<void(bool)> done);
};
