/*
 * Checks the reading and writing of numbers, the change of case beyond ASCII, and the handling of
 * UTF-8 and separators. Reading takes the whole text or gives nullopt; broken UTF-8 is replaced
 * and not dropped.
 */
#include "engine/data/text.h"

using namespace engine;

TEST(Text, ReadsWholeNumbersOrNone) {
  // Spaces and a carriage return around the number are allowed, anything else left over is not.
  const std::pair<const char*, std::optional<double>> cases[] = {
      {"12", 12},  {" -0.5\r", -0.5}, {"+3", 3},     {"1e3", 1000}, {"", {}},    {"1,5", {}},
      {"12x", {}}, {"nan", {}},       {"1e999", {}}, {"+-3", {}},   {".5", 0.5},
  };
  for (const auto& [text, value] : cases) EXPECT_EQ(ParseNumber(text), value) << text;
  EXPECT_EQ(ParseInt("9223372036854775807"), INT64_MAX);
  // One more than the largest is refused, not cut down to it.
  EXPECT_EQ(ParseInt("9223372036854775808"), std::nullopt);
  EXPECT_EQ(ParseInt("1.0"), std::nullopt);
}

TEST(Text, WritesNumbersAsShortAsTheyReadBack) {
  EXPECT_EQ(ToText(0.1), "0.1");
  EXPECT_EQ(ToText(0.1f), "0.1");
  EXPECT_EQ(ToText(100'000.0), "100000");
  EXPECT_EQ(ToText(1e20), "1e+20");
  EXPECT_EQ(ToText(-0.0), "0");
  // A value exactly between two goes to the even digit: 0.5 to 0, but 1.5 to 2. A number that
  // rounds to zero loses its minus.
  const std::tuple<double, int, const char*> cases[] = {
      {0.5, 0, "0"}, {1.5, 0, "2"}, {0.125, 2, "0.12"}, {-0.001, 2, "0.00"}, {1234.5, 1, "1234.5"}};
  for (const auto& [value, decimals, text] : cases) EXPECT_EQ(ToText(value, decimals), text);
}

TEST(Text, KnowsTheLettersOfAllAlphabets) {
  EXPECT_EQ(ToLower("ÉCOLE Привет ΣΟΦΙΑ Đặng"), "école привет σοφια đặng");
  // The ß has no single capital here and stays as it is.
  EXPECT_EQ(ToUpper("école привет straße 한국어"), "ÉCOLE ПРИВЕТ STRAßE 한국어");
  // A capital sigma must also equal the form that stands at the end of a word.
  EXPECT_TRUE(EqualsIgnoreCase("Ночь ΟΔΟΣ", "нОЧЬ οδος"));
  EXPECT_FALSE(EqualsIgnoreCase("song", "songs"));
}

TEST(Text, CountsAndMendsCharacters) {
  // Three characters take one unit each, the last one two.
  EXPECT_EQ(LengthUtf16("a\u00e9\u4e2d\U0001F3B9"), 5u);
  EXPECT_FALSE(IsValidUtf8("a\xff"));
  // The literal is split because "\xffb" would be read as one escape. Each byte of the unfinished
  // character gets its own replacement.
  EXPECT_EQ(ToUtf8(ToUtf32("a\xff"
                           "b\xe4\xb8")),
            "a\ufffdb\ufffd\ufffd");
  // Empty parts are kept, so there is one part more than there are separators.
  EXPECT_EQ(Split(",a,", ','), (std::vector<std::string>{"", "a", ""}));
  EXPECT_EQ(Split("", ','), std::vector<std::string>{""});
}
