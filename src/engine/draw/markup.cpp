/*
 * Splits a text with marks into the text that is shown and the stretches of it that share one
 * look. It reads from front to back and keeps a stack of open marks, each with the look to return
 * to, so marks have to be closed in reverse order.
 */
#include "engine/draw/markup.h"

#include "engine/data/colour.h"
#include "engine/data/text.h"

namespace engine {

namespace {
// Those that texts use; the game's own palette is named by whoever has it.
[[maybe_unused]] const bool named = NameColour("red", {1, 0, 0}) && NameColour("green", {0, 0.5f, 0}) &&
                                    NameColour("blue", {0, 0, 1}) && NameColour("yellow", {1, 1, 0}) &&
                                    NameColour("magenta", {1, 0, 1});
}  // namespace

// The spans cover the shown text in order and without gaps: "a<b>b</b>" shows "ab" with a plain
// span 0 to 1 and a bold one 1 to 2. A mark left open lasts to the end.
std::vector<TextSpan> ReadMarkup(std::string_view text, std::string& shown) {
  shown.clear();
  std::vector<TextSpan> spans;
  // The marks that are open, each with the look around it.
  std::vector<std::pair<std::string_view, TextSpan>> open;
  TextSpan look;
  // Drops empty stretches, so "<b><i>x" gives a single span.
  const auto close = [&] {
    look.end = shown.size();
    if (look.end > look.begin) spans.push_back(look);
    look.begin = look.end;
  };
  while (!text.empty()) {
    const size_t mark = std::min(text.find('<'), text.size());
    shown += text.substr(0, mark);
    text.remove_prefix(mark);
    if (text.empty()) break;
    // No mark has another "<" in it, so the search for its end never goes over a place twice.
    const size_t end = std::min(text.find_first_of("<>", 1), text.size() - 1);
    // Without an end, `end` is the last character, which isn't ">", so the test below refuses the
    // mark. For a lone "<" the count wraps round and substr gives an empty tag.
    std::string_view tag = text.substr(1, end - 1);
    const bool isEnd = tag.starts_with('/');
    if (isEnd) tag.remove_prefix(1);
    const size_t equals = std::min(tag.find('='), tag.size());
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
    if (value.size() > 1 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);

    TextSpan next = look;
    bool known = false;
    if (isEnd) {
      known = !open.empty() && open.back().first == name;
      if (known) next = open.back().second;
    } else if (name == "b" || name == "i") {
      known = value.empty();
      (name == "b" ? next.bold : next.italic) = true;
    } else if (name == "color") {
      const std::optional<Colour> colour = ParseColour(value);
      known = colour.has_value();
      if (known) next.colour = Colour32(*colour);
    } else if (name == "size") {
      const std::optional<double> size = ParseNumber(value);
      known = size && *size > 0 && *size < 1000;
      if (known) next.size = float(*size);
    }
    // Only the "<" is passed over and reading goes on right behind it, so the bold mark in "<x<b>"
    // is still found.
    if (!known || text[end] != '>') {
      shown += '<';
      text.remove_prefix(1);
      continue;
    }
    close();
    // An end brings back a look with its old beginning, which has to move up to here.
    next.begin = look.begin;
    if (isEnd) {
      open.pop_back();
    } else {
      open.emplace_back(name, look);
    }
    look = next;
    text.remove_prefix(end + 1);
  }
  shown += text;
  close();
  return spans;
}

}  // namespace engine
