#pragma once

#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

// The pieces of a text between separators, found one at a time while they are walked through: whoever stops
// early has read no further. The text must outlive them.
class TextPieces {
 public:
  TextPieces(std::string_view text, char separator, bool showEmpty)
      : text_(text), separator_(separator), showEmpty_(showEmpty) {}

  class Iterator {
   public:
    using value_type = std::string_view;
    using difference_type = std::ptrdiff_t;
    explicit Iterator(const TextPieces& pieces) : pieces_(&pieces) { ++*this; }
    std::string_view operator*() const { return piece_; }
    Iterator& operator++();
    void operator++(int) { ++*this; }
    friend bool operator==(const Iterator& i, std::default_sentinel_t) { return i.isOver_; }

   private:
    const TextPieces* pieces_;
    std::string_view piece_;
    size_t next_ = 0;
    bool isLast_ = false, isOver_ = false;
  };
  Iterator begin() const { return Iterator(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  std::string_view text_;
  char separator_;
  bool showEmpty_;
};

struct StringSplit {
  // A text without the separator is one piece, also when it is empty. After the last separator an empty rest
  // is none.
  static TextPieces SplitSingleChar(std::string_view s, char c, bool showEmpty = false) {
    return {s, c, showEmpty};
  }
};

struct StringExtensionMethods {
  // Lines end with CR LF, CR or LF.
  static std::vector<std::string> GetLines(std::string_view text, bool removeEmptyLines = false);
};

struct StringUtility {
  static int32_t ToInt(std::string_view text);  // 0 for what is no such number
};

struct StringExtensions {
  // With the plain letter for each accented Vietnamese one.
  static std::string StripVietnameseAccent(std::string_view text);
  static std::string Sanitize(std::string_view text) { return StripVietnameseAccent(text); }
  static std::string StripWhiteSpace(std::string_view text);
  // With straight quotes for those of phones and word processors.
  static std::string PlainQuotes(std::string_view text);
};
