/*
 * Checks that JSON survives parsing and writing unchanged and that malformed text is refused with
 * its place. A parse gives either a value or an error text, and after an error the value is null.
 */
#include "engine/data/json.h"

#include "engine/data/random.h"

using namespace engine;

TEST(Json, KeepsOrderNumbersAndTextOverARoundTrip) {
  // The first two numbers are the largest of int64_t and uint64_t, which a double would round.
  const std::string text =
      R"({"zebra":9223372036854775807,"apple":18446744073709551615,"mass":-0.1,"big":1e+20,)"
      R"("text":"a\"b\\\n\u0001é","list":[true,null,{},[]],"tiny":2.5e-300})";
  const Json::Parsed parsed = Json::Parse(text);
  ASSERT_TRUE(parsed) << parsed.error;
  EXPECT_EQ(parsed.value.Dump(), text);
  EXPECT_EQ(Json::Parse(parsed.value.Dump(2)).value, parsed.value);
  EXPECT_EQ(parsed.value["text"].AsText(), "a\"b\\\n\x01é");
  EXPECT_EQ(parsed.value["list"][3].size(), 0);
  // An index or name that is not there gives null, so lookups can be chained without a check at
  // each step.
  EXPECT_TRUE(parsed.value["list"][9]["nothing"].IsNull());
}

TEST(Json, WritesFloatsAsShortAsTheyReadBack) {
  // A float is written with just the digits a float needs: 0.1f gives 0.1, not the longer number
  // that the same value has as a double.
  EXPECT_EQ(Json::Array({0.1f, 0.1, 16777216.0f, 1.0f / 3, 1.0 / 3, 2.0}).Dump(),
            "[0.1,0.1,16777216,0.33333334,0.3333333333333333,2]");
  // The fixed seed brings the same numbers in each run, so a failure can be repeated.
  Random random(7);
  for (int i = 0; i < 20'000; ++i) {
    const float value = std::bit_cast<float>(uint32_t(random.Next()));
    // Random bits can also make infinities and NaN, for which JSON has no number.
    if (!std::isfinite(value)) continue;
    ASSERT_EQ(float(Json::Parse(Json(value).Dump()).value.AsNumber()), value);
  }
}

TEST(Json, SaysWhatIsWrongAndWhere) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", "line 1, column 1"},        {"{\n \"a\": 1,\n \"b\" 2}", "line 3, column 6"},
      {"[1, 2", "line 1, column 6"},   {"{} {}", "line 1, column 4"},
      {"[1e999]", "Number too big"},   {std::string_view("{}\0x", 4), "zero byte"},
      {"{'a': 1}", "line 1, column 2"}};
  for (const auto& [text, error] : cases) {
    const Json::Parsed parsed = Json::Parse(text);
    EXPECT_FALSE(parsed) << text;
    EXPECT_TRUE(parsed.value.IsNull());
    EXPECT_NE(parsed.error.find(error), std::string::npos) << parsed.error;
  }
}

TEST(Json, ReadsTwoHundredLevelsAndNoMore) {
  const auto nested = [](size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
  Json value = Json::Parse(nested(200)).value;
  EXPECT_EQ(value.Dump(), nested(200));
  // The new value lies within the old one, so it must be taken out before the old one is dropped.
  // Two levels fewer leave 198.
  value = value[0][0];  // a part of itself
  EXPECT_EQ(value.Dump(), nested(198));
  // Reading stops at the first bracket too many, so a million of them go no deeper than 201 and
  // cannot use up the stack.
  for (const std::string& text : {nested(201), std::string(1'000'000, '[')})
    EXPECT_EQ(Json::Parse(text).error, "line 1, column 201: Nested too deeply.");
}
