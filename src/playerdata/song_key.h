#pragma once

#include <charconv>
#include <string_view>

// A song's key in the profile: its number as text, or its content id where it has no number.
class SongKey {
 public:
  explicit SongKey(int id, std::string_view qrdId = {}) : text_(qrdId) {
    if (id > 0) text_ = {digits_, size_t(std::to_chars(digits_, std::end(digits_), id).ptr - digits_)};
  }
  SongKey(const SongKey&) = delete;
  operator std::string_view() const { return text_; }

 private:
  char digits_[12];
  std::string_view text_;
};
