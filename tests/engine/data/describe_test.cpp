/*
 * Checks that described types can be read and written as JSON, scene files, table rows and single
 * members named by a path, with the same rules for each member. The types come first, then their
 * descriptions, then the tests that use them. Most tests start from an object with telling
 * defaults, so a member that was wrongly touched or wrongly left alone shows. Logged collects the
 * log's lines where a test must know what was reported.
 */
#include "engine/data/describe.h"

#include "engine/app/log.h"
#include "engine/app/test_app.h"
#include "engine/data/colour.h"
#include "engine/data/curve.h"
#include "engine/data/ordered_map.h"
#include "engine/files/files.h"
#include "engine/scene/scene_reader.h"
#include "engine/time/date.h"

using namespace engine;

namespace {

enum class Grade : int8_t { Perfect, Great, Good = 5 };

struct Row {
  // The defaults differ from what the tests read, so a member that was left out can be told from
  // one that was read.
  int id = 0;
  std::string name = "none";
  bool operator==(const Row&) const = default;
};

// A remote configuration in small: 190 numbers, each its own default, and ten members of other kinds.
#define TEN(X, t) X(t##0) X(t##1) X(t##2) X(t##3) X(t##4) X(t##5) X(t##6) X(t##7) X(t##8) X(t##9)
// clang-format off
#define NUMBERS(X) \
  TEN(X, 10) TEN(X, 11) TEN(X, 12) TEN(X, 13) TEN(X, 14) TEN(X, 15) TEN(X, 16) \
  TEN(X, 17) TEN(X, 18) TEN(X, 19) TEN(X, 20) TEN(X, 21) TEN(X, 22) TEN(X, 23) \
  TEN(X, 24) TEN(X, 25) TEN(X, 26) TEN(X, 27) TEN(X, 28)
// clang-format on

struct Config {
// Each member starts with the number in its name, so a value that lands in the wrong place is seen
// at once.
#define X(n) int key##n = n;
  NUMBERS(X)
#undef X
  float speed = 1.5f;
  std::string url = "here";
  std::vector<int> streaks{10, 20, 50, 100};
  Grade grade = Grade::Great;
  bool enabled = true;
  std::optional<int> limit;
  Row row;
  std::vector<Row> rows;
  OrderedMap<int, Row> byId;
  Colour colour;
  // Belongs to the type and not to an object: it can be read by path but not set, and does not
  // count as a field.
  static constexpr int kVersion = 3;
};

struct Settings : Component {
  Config config;
};

class Sign {
 public:
  const std::string& Text() const { return text_; }
  // The brackets show that a value came in through this setter and was not written straight into
  // the member.
  void SetText(std::string_view text) { text_ = "<" + std::string(text) + ">"; }

 protected:
  // Lets the description reach the protected members below.
  DESCRIBED;
  std::string text_;
  int size_ = 1;
};
// Sign is the second base, so its part does not begin where the Title does, and the description
// has to find it within the object.
class Title : public Row, public Sign {
 public:
  uint8_t stars = 0;
};

std::vector<std::string> Logged(const std::function<void()>& action) {
  std::vector<std::string> lines;
  // The hook refers to the local list, so the former hook must be back before this function
  // returns.
  const LogHook before = SetLogHook([&lines](const LogLine& line) { lines.push_back(line.text); });
  action();
  SetLogHook(before);
  return lines;
}

}  // namespace

DESCRIBE_ENUM(Grade) {
  value("PERFECT", Grade::Perfect);
  value("GREAT", Grade::Great);
  value("GOOD", Grade::Good);
}
DESCRIBE(Row) {
  // A row without an id is reported, but its other members are still read.
  field("id", &Row::id).Required();
  // Both names are understood when reading.
  field("name", &Row::name).Alias("title");
}
DESCRIBE(Config) {
  constant("VERSION", Config::kVersion);
// Makes the name from the same number as the member, so "key100" leads to key100.
#define X(n) field("key" #n, &Config::key##n);
  NUMBERS(X)
#undef X
  field("speed", &Config::speed);
  field("url", &Config::url);
  field("streaks", &Config::streaks);
  field("grade", &Config::grade);
  field("enabled", &Config::enabled);
  field("limit", &Config::limit);
  field("row", &Config::row);
  field("rows", &Config::rows);
  field("byId", &Config::byId);
  field("colour", &Config::colour);
}
DESCRIBE(Settings) {
  field("config", &Settings::config);
}
DESCRIBE(Sign) {
  // Reading and writing go through the two methods, never straight to text_.
  property("text", &Sign::Text, &Sign::SetText);
  // JSON neither sets nor writes it, though a path still finds it.
  field("size", &Sign::size_).NotStored();
}
DESCRIBE(Title) {
  // Row is not named here, so id and name are no described members of a Title although it has
  // them.
  base<Sign>();
  field("stars", &Title::stars);
}

TEST(Describe, ReadsALongRecordAndWritesItInDeclaredOrder) {
  Json json = Json::Object(
      {{"unknown1", 1}, {"colour", "#FF000080"}, {"speed", "2.25"}, {"streaks", Json::Array({7})}});
  // Sets only the even keys, from the last to the first, so the reader cannot count on the
  // declared order. The fraction is cut off: key100 gets 200.75 and becomes 200.
  for (int key = 288; key >= 100; key -= 2) json.Set("key" + std::to_string(key), key * 2 + 0.75);
  json.Set("unknown2", Json::Array({1, 2}));

  Config config;
  // 190 numbers and ten others; the constant is not among them.
  EXPECT_EQ(TypeInfo::Of<Config>()->fields().size(), 200);
  // With textIsValue the text "2.25" is taken for a number. The two unknown members do no harm.
  ASSERT_TRUE(ReadJsonText(json.Dump(), config, {.textIsValue = true}));
  EXPECT_EQ(config.key100, 200);
  EXPECT_EQ(config.key101, 101);
  EXPECT_EQ(config.speed, 2.25f);
  // A list that is read replaces the default one; nothing is appended.
  EXPECT_EQ(config.streaks, std::vector{7});

  const Json written = WriteJson(config);
  ASSERT_EQ(written.size(), 200);
  for (size_t i = 0; i < 200; ++i)
    EXPECT_EQ(written.members()[i].first, TypeInfo::Of<Config>()->fields()[i]->name);
  EXPECT_EQ(written.members()[1].first, "key101");
  // Without a name asked for, a grade is written as its number.
  EXPECT_EQ(written["grade"], Json(1));
  EXPECT_EQ(written["limit"], Json());

  Config again;
  EXPECT_TRUE(ReadJson(written, again));
  // Compared as JSON, since Config has no comparison of its own.
  EXPECT_EQ(WriteJson(again), written);
}

TEST(Describe, AMemberThatDoesNotFitIsLoggedAndKeepsItsValue) {
  struct Case {
    // The last part is how the first logged line must begin; empty means that nothing may be
    // logged.
    std::string_view json, path, value, logged;
  };
  // A null empties a text or a list without a word. A member that does not fit does not stop the
  // rest: the second row's id fails, yet its title is read. Broken JSON changes nothing, not even
  // key100, which stands complete before the error.
  const Case cases[] = {
      {R"({"key100":"5"})", "key100", "100", "Config.key100: expected a whole number in range, got a text"},
      {R"({"key100":3000000000})", "key100", "100", "Config.key100: expected a whole number"},
      {R"({"key100":null,"url":null,"streaks":null})", "streaks", "[]", ""},
      {R"({"url":null})", "url", "\"\"", ""},
      {R"({"url":12})", "url", "\"12\"", ""},
      {R"({"grade":"GOOD"})", "grade", "5", ""},
      {R"({"grade":"BAD"})", "grade", "1", "Config.grade: expected one of its names"},
      {R"({"KEY100":5})", "key100", "100", ""},
      {R"({"limit":4})", "limit", "4", ""},
      {R"({"limit":"x"})", "limit", "null", "Config.limit"},
      {R"({"rows":[{"id":1},{"id":"a","title":"b"},3]})", "rows[1].name", "\"b\"", "Config.rows[1].id"},
      {R"({"rows":[{"name":"b"}]})", "rows[0].name", "\"b\"", "Config.rows[0].id: is missing"},
      {R"({"byId":{"7":{"id":7},"x":{}}})", "byId.7.id", "7", "Config.byId.x: is no key"},
      {R"({"key100":1,)", "key100", "100", "Config: line 1, column 13"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.json);
    Config config;
    const std::vector<std::string> lines = Logged([&] { ReadJsonText(c.json, config); });
    // The question mark stands for a path that leads nowhere, so that shows as a wrong value.
    EXPECT_EQ(GetMember(*TypeInfo::Of<Config>(), &config, c.path).value_or("?").Dump(), c.value);
    if (c.logged.empty()) {
      // The message is built only when the check fails, and then there is a first line.
      EXPECT_TRUE(lines.empty()) << lines[0];
    } else {
      ASSERT_FALSE(lines.empty());
      EXPECT_EQ(lines[0].find(c.logged), 0) << lines[0];
    }
  }
  Config config;
  // Without this option the same name is passed over, as the case with "KEY100" above shows.
  EXPECT_TRUE(ReadJson(Json::Object({{"KEY100", 5}}), config, {.ignoreCase = true}));
  EXPECT_EQ(config.key100, 5);
}

TEST(Describe, SetsMembersByPathAsWrittenByHand) {
  Config config;
  config.rows.resize(2);
  const TypeInfo& type = *TypeInfo::Of<Config>();
  EXPECT_TRUE(SetMember(type, &config, "rows[1].name", "Für Elise"));
  // Sets all four parts to 0, so the 0.5 set next is the only one left over.
  EXPECT_TRUE(SetMember(type, &config, "colour", "clear"));
  EXPECT_TRUE(SetMember(type, &config, "colour.r", 0.5));
  EXPECT_TRUE(SetMember(type, &config, "streaks", "3 2 1"));
  EXPECT_TRUE(SetMember(type, &config, "key199", "-4"));
  EXPECT_EQ(config.rows[1].name, "Für Elise");
  EXPECT_EQ(config.colour, (Colour{0.5f, 0, 0, 0}));
  EXPECT_EQ(config.streaks, (std::vector{3, 2, 1}));
  EXPECT_EQ(config.key199, -4);
  // An index out of range, unknown names, a step into a text, a constant and malformed paths are
  // refused.
  for (const char* path :
       {"rows[2].id", "rows[-1]", "nothing", "row.nothing", "url.x", "VERSION", "colour.q", "[", ""}) {
    EXPECT_FALSE(SetMember(type, &config, path, 1)) << path;
  }
  EXPECT_EQ(GetMember(type, &config, "VERSION"), Json(3));
}

TEST(Describe, ASceneFileSetsTheSameMembers) {
  TestApp app;
  const std::string file = app.dataFolder() + "/settings.xml";
  // Uses the three ways to write a member: a dotted path as an attribute, a nested element, and
  // rows for a list. In a map, the row's key attribute gives the key.
  WriteFile(file, R"(<Object name="Settings">
    <Settings config.key150="7" config.speed="0.1" config.row.name="Ode">
      <config>
        <rows><row id="1" name="Für Elise"/><row id="2"/></rows>
        <streaks>3 2 1</streaks>
        <byId><row key="5" id="50"/></byId>
      </config>
    </Settings></Object>)");
  SceneReader reader(file);
  ASSERT_TRUE(reader.error().empty()) << reader.error();
  EXPECT_TRUE(reader.Build(10));
  // The finished objects pass to the test, which owns them from here on.
  const std::vector<std::unique_ptr<SceneObject>> roots = reader.TakeRoots();

  Settings settings;
  const std::pair<const char*, Json> values[] = {
      {"config.key150", 7},
      {"config.speed", 0.1f},
      {"config.row.name", "Ode"},
      {"config.streaks", Json::Array({3, 2, 1})},
      {"config.rows",
       Json::Array({Json::Object({{"id", 1}, {"name", "Für Elise"}}), Json::Object({{"id", 2}})})},
      {"config.byId", Json::Object({{"5", Json::Object({{"id", 50}})}})}};
  // The same values by path. The second row has no name in either form, so both keep the default.
  for (const auto& [path, value] : values) EXPECT_TRUE(SetMember(settings, path, value)) << path;
  EXPECT_EQ(WriteJson(roots[0]->Get<Settings>()->config), WriteJson(settings.config));
  // The comparison above would also hold if both ways failed alike, so one value is checked by
  // itself.
  EXPECT_EQ(settings.config.rows[0].name, "Für Elise");
}

TEST(Describe, ReachesPrivateMembersAndThoseOfABase) {
  Title title;
  EXPECT_TRUE(
      ReadJson(*Json::Parse(R"({"text":"a","size":9,"stars":300,"id":4})").value.Find("text"), title.name));
  EXPECT_EQ(title.name, "a");
  const std::vector<std::string> lines = Logged([&] {
    ReadJson(Json::Object({{"text", "b"}, {"size", 9}, {"stars", 300}}), title);
  });
  // Only the stars are reported, as 300 does not fit into a uint8_t; the size is passed over in
  // silence.
  EXPECT_EQ(lines.size(), 1);
  // The base's members come first. The stars keep their 0.
  EXPECT_EQ(WriteJson(title).Dump(), R"({"text":"<b>","stars":0})");
  EXPECT_EQ(GetMember(*TypeInfo::Of<Title>(), &title, "size"), Json(1));
  EXPECT_EQ(TypeInfo::Find("Title"), TypeInfo::Of<Title>());
}

TEST(Describe, ReadsRowsOfATable) {
  struct Case {
    std::vector<std::string_view> cells;
    std::string_view problem;
  };
  // Cells go to the fields in declared order, and columns count from 1. An empty cell is a fine
  // text but no number, and a cell that is not there is a problem even for a field that is not
  // required.
  const Case cases[] = {{{"4", "Ode"}, ""},
                        {{"4", ""}, ""},
                        {{"x", "Ode"}, "column 1 (id): expected a whole number in range, got a text"},
                        {{"", "Ode"}, "column 1 (id): expected a whole number in range, got a text"},
                        {{"4"}, "column 2 (name): is missing"}};
  for (const Case& c : cases) {
    Row row;
    EXPECT_EQ(ReadRow(c.cells, *TypeInfo::Of<Row>(), &row), c.problem);
    // The second cell is looked at only when no problem was expected, and those cases have two
    // cells.
    EXPECT_TRUE(!c.problem.empty() || row == (Row{4, std::string(c.cells[1])}));
  }
}

namespace {
struct Values {
  Curve curve;
  Gradient gradient;
  UtcTime utc;
  LocalTime local;
  WrittenDate written;
  Vec3 place;
  // Defaults other than 0 show what a short list does to the rest.
  std::array<int, 3> three{1, 2, 3};
  std::map<std::string, double> sorted;
  std::shared_ptr<Row> shared;
  // Its elements are packed bits without an address, so they cannot be read in place like those of
  // other vectors.
  std::vector<bool> flags;
  uint64_t large = 0;
  Json any;
};
}  // namespace
DESCRIBE(Values) {
  field("curve", &Values::curve);
  field("gradient", &Values::gradient);
  field("utc", &Values::utc);
  field("local", &Values::local);
  field("written", &Values::written);
  field("place", &Values::place);
  field("three", &Values::three);
  field("sorted", &Values::sorted);
  field("shared", &Values::shared);
  field("flags", &Values::flags);
  field("large", &Values::large);
  field("any", &Values::any);
}

TEST(Describe, EveryKindOfValueReadsBackAsWritten) {
  const std::string_view text = R"({"curve":"0 0, 2 1","gradient":"0 black, 1 #FF000080",
    "utc":"2026-01-15T12:00:00+02:00","local":"2026-01-15","written":"2026-01-15T12:00:00Z","place":[1,2.5],
    "three":[9,8],"sorted":{"b":1,"a":0.1},"shared":{"id":3},"flags":[true,false],"large":18446744073709551615,
    "any":{"deep":[null]}})";
  Values values;
  // Returning true is not enough: a value that did not fit would show in the log.
  EXPECT_TRUE(Logged([&] { EXPECT_TRUE(ReadJsonText(text, values)); }).empty());
  // 12:00 at two hours ahead of UTC is 10:00 UTC.
  EXPECT_EQ(values.utc, UtcTime::Of(2026, 1, 15, 10));
  EXPECT_EQ(values.local, LocalTime::Of(2026, 1, 15));
  // The third element becomes 0 and does not keep its default of 3.
  EXPECT_EQ(values.three, (std::array{9, 8, 0}));
  EXPECT_EQ(values.place, (Vec3{1, 2.5f, 0}));
  // A straight line from (0, 0) to (2, 1) has the slope 0.5, and after the last key it is flat.
  EXPECT_EQ(values.curve.keys[1], (Curve::Key{2, 1, 0.5f, 0}));
  // A double could not hold this number exactly, so it must not pass through one.
  EXPECT_EQ(values.large, UINT64_MAX);
  const Json written = WriteJson(values);
  Values again;
  EXPECT_TRUE(Logged([&] { EXPECT_TRUE(ReadJsonText(written.Dump(2), again)); }).empty());
  EXPECT_EQ(WriteJson(again), written);
  EXPECT_EQ(again.gradient, values.gradient);
}

TEST(OrderedMap, KeepsOrderAndAddresses) {
  OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}};
  // Kept over the hundred insertions below; writing through it afterwards works only if elements
  // do not move.
  int& first = map["b"];
  for (int i = 0; i < 100; ++i) map.Set(std::to_string(i), i);
  first = 5;
  EXPECT_TRUE(map.Remove("a"));
  EXPECT_FALSE(map.Remove("a"));
  OrderedMap<std::string, int> copy = map;
  map.clear();
  EXPECT_EQ(copy.begin()->first, "b");
  // The copy has its own elements, which outlive the clearing of the first map.
  EXPECT_EQ(*copy.Find("b"), 5);
  EXPECT_EQ(std::next(copy.begin())->first, "0");
  EXPECT_EQ(copy.Or("none", -1), -1);
  copy.Set("0", 9);
  // "b" and the hundred numbers; setting "0" again replaced its value and added no entry.
  EXPECT_EQ(copy.size(), 101);
}
