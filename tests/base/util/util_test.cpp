/*
 * Checks the small helpers for splitting and changing text, reading addresses, colours and
 * numbers, and safe access to lists. Most cases are pairs of a result and its expected value. Bad
 * input gives a fallback value, and some helpers also log it, which is why those tests need a
 * TestApp.
 */
#include "base/util/game_utils.h"
#include "base/util/helpers.h"
#include "base/util/string_utilities.h"
#include "engine/app/test_app.h"
#include "engine/net/uri_extensions.h"

namespace {

// Puts each piece in brackets, so that empty pieces can be seen in the result.
std::string Joined(std::string_view text, bool showEmpty) {
  std::string joined;
  for (const std::string_view piece : StringSplit::SplitSingleChar(text, ',', showEmpty)) {
    joined.append("<").append(piece).append(">");
  }
  return joined;
}

TEST(StringSplit, GivesThePiecesOneByOne) {
  // A comma at the end opens no further piece, while one at the start leaves an empty piece before
  // it. Empty text gives one empty piece even when empties are skipped.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"a,,b", "<a><b>", "<a><><b>"}, {",a", "<a>", "<><a>"}, {"a,", "<a>", "<a>"}, {"", "<>", "<>"},
      {"abc", "<abc>", "<abc>"},      {",", "", "<>"}};
  for (const auto& [text, filled, all] : cases) {
    EXPECT_EQ(Joined(text, false), filled) << text;
    EXPECT_EQ(Joined(text, true), all) << text;
  }
}

TEST(Util, ChangesTexts) {
  std::string type;
  // The order of the entries matters: they are evaluated from first to last, so the entry that
  // reads type copies what the ProcessURL call before it stored. An address with two types is left
  // unchanged. ToStringHide counts characters, not bytes, shows at least three stars so that very
  // short texts do not betray their length, and here hides six of twenty letters.
  const std::pair<std::string, const char*> cases[] = {
      {StringExtensions::Sanitize("Đường Về"), "Duong Ve"},
      {StringExtensions::StripWhiteSpace(" a b "), "ab"},
      {Helpers::ValidatePath(" \"My, Song%\" "), "My Song"},
      {Helpers::GetFileNameInUrl("a/b/list.txt?v=3", "12"), "list_v_3_12"},
      {Helpers::GetFileNameInUrl("a/b/list.txt?v=3", ""), "list_v_3"},
      {Helpers::ProcessURL("https://x.y/data/table.txt?type=zip", type), "https://x.y/data/table.zip"},
      {type, "zip"},
      {Helpers::ProcessURL("https://x.y/data/table.txt?type=a&type=b", type),
       "https://x.y/data/table.txt?type=a&type=b"},
      {GameUtils::ToStringHide("ab"), "***"},
      {GameUtils::ToStringHide("abc"), "***"},
      {GameUtils::ToStringHide("éèêë"), "***ë"},
      {GameUtils::ToStringHide("abcdefghijklmnopqrst"), "******ghijklmnopqrst"},
  };
  for (const auto& [changed, expected] : cases) EXPECT_EQ(changed, expected);
  using Lines = std::vector<std::string>;
  // Both kinds of line end are accepted. The flag drops empty lines, including the one after a
  // final line break.
  EXPECT_EQ(StringExtensionMethods::GetLines("x\r\ny\n\nz"), (Lines{"x", "y", "", "z"}));
  EXPECT_EQ(StringExtensionMethods::GetLines("x\r\ny\n\nz\n", true), (Lines{"x", "y", "z"}));
  EXPECT_EQ(StringUtility::ToInt(" -7 "), -7);
  EXPECT_EQ(StringUtility::ToInt("12a"), 0);
  // One more than the largest int, so it gives 0 like any text that is no number.
  EXPECT_EQ(StringUtility::ToInt("2147483648"), 0);
}

TEST(Util, ReadsAddressesColoursAndNames) {
  TestApp app;
  using Pairs = std::map<std::string, std::string>;
  // A name without a value and a value without a name are left out, the part after # is cut off,
  // and values stay encoded.
  EXPECT_EQ(UriExtensions::ParseQueryString("https://x.y/p?flag&a=1&b.c=x%20y&=z#n=1"),
            (Pairs{{"a", "1"}, {"b.c", "x%20y"}}));
  EXPECT_EQ(Helpers::GetParamValueInUrl("https://x.y/?id=12", "id"), 12);
  EXPECT_EQ(Helpers::GetParamValueInUrl("https://x.y/?id=abc", "id"), -1);
  EXPECT_EQ(app.logged("not a number: abc"), 1);
  // Read as pairs for red, green, blue and alpha; digits beyond the eighth are ignored.
  EXPECT_EQ(Helpers::ColorFromHex("FF8000FF99"), (Colour32{255, 128, 0, 255}));
  // A pair that is not two hex digits counts as 0: "8x", "y0" and the lone "f".
  EXPECT_EQ(Helpers::ColorFromHex("fF8xy0f"), (Colour32{255, 0, 0, 0}));
  // The argument is in milliseconds, and the half second is dropped.
  EXPECT_EQ(GameUtils::UnixTimeToDateTime(1500), UtcTime::Of(1970, 1, 1, 0, 0, 1));

  const std::vector<int> list{1, 2, 3};
  EXPECT_EQ(ListExtensions::TryGetValue(list, 2), 3);
  // Index 3 is one past the end, so the given fallback is returned and the miss is logged.
  EXPECT_EQ(ListExtensions::TryGetValue(list, 3, 9), 9);
  EXPECT_EQ(app.logged("try get value error, index out of range index 3 list count: 3"), 1);
  // Only the second song has a piece that is no number, so one error is logged, with the song and
  // the file named.
  const std::pair<std::string, std::string> songs[] = {{"Aria", "1.5;2"}, {"Waltz", "1;x"}};
  Helpers::ValidateSongConfig(songs, "songs.tsv");
  EXPECT_EQ(app.logged("[Editor] Error parse str_SongClip: "), 1);
  EXPECT_EQ(app.logged("Waltz\nsongs.tsv"), 1);
}

}  // namespace
