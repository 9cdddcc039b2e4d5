/*
 * Checks that several remote files are joined into one set of values, and that a clash or a broken
 * file yields an error instead. Join writes texts to temporary files and returns either the joined
 * JSON or the error as one string, so a single table of cases covers both. The last test sends
 * real files through the app's remote source, from Fetch to Activate to ActiveValues.
 */
#include "services/remote_files.h"

#include <gmock/gmock.h>

#include "config/shipped.h"
#include "services/remote_source.h"

using namespace engine;

namespace {

class RemoteFiles : public Shipped {
 protected:
  // Joins files of these texts. They are called A, B and so on.
  std::string Join(const std::vector<std::string>& texts) {
    std::vector<std::string> files;
    for (const std::string& text : texts) {
      files.push_back(testing::TempDir() + std::string(1, char('A' + files.size())));
      WriteFile(files.back(), text);
    }
    const Json::Parsed joined = JoinRemoteFiles(files);
    for (const std::string& file : files) DeleteFile(file);
    std::string said = joined ? joined.value.Dump() : joined.error;
    // Cuts the folder out of the message, which leaves "B and C both set b" on any machine.
    for (size_t at; (at = said.find(testing::TempDir())) != said.npos;)
      said.erase(at, testing::TempDir().size());
    return said;
  }
};

TEST_F(RemoteFiles, AreJoinedUnlessTwoSetOneValue) {
  // Objects merge key by key and lists are put end to end, but entries of one dataVersion join
  // their data: 2, 1, 2 become a 2 with a and c, then the 1 with b. A value set twice is an error
  // even when both are equal.
  const struct {
    std::vector<std::string> files;
    const char* joined;
  } cases[] = {
      {{R"({"a": 1, "o": {"x": 1}})", R"({"b": 2})", R"({"o": {"y": {"z": 3}}})"},
       R"({"a":1,"o":{"x":1,"y":{"z":3}},"b":2})"},
      {{R"({"l": [1, {"k": 1}]})", R"({"l": [1, {"k": 2}]})"}, R"({"l":[1,{"k":1},1,{"k":2}]})"},
      {{R"({"l": [{"dataVersion": 2, "data": ["a"]}]})", R"({"l": [{"dataVersion": 1, "data": ["b"]}]})",
        R"({"l": [{"dataVersion": 2, "data": ["c"]}]})"},
       R"({"l":[{"dataVersion":2,"data":["a","c"]},{"dataVersion":1,"data":["b"]}]})"},
      {{R"({"a": 1})", R"({"b": 1})", R"({"c": 1, "b": 1})"}, "B and C both set b"},
      {{R"({"o": {"x": {"y": 1}}})", R"({"o": {"x": {"y": 2}}})"}, "A and B both set o.x.y"},
      {{R"({"o": {"x": 1}})", R"({"o": [1]})"}, "A and B both set o"},
      {{R"({"a": 1})", "[2]"}, "B: not an object"},
      {{"{}", "{\n\"a\" 1}"}, "B: line 2, column 5: "}};
  for (const auto& c : cases) EXPECT_THAT(Join(c.files), testing::StartsWith(c.joined));
  EXPECT_EQ(JoinRemoteFiles({"/nowhere"}).error, "can't read /nowhere");
}

TEST_F(RemoteFiles, SetTogetherWhatEachSetsAlone) {
  const std::string folder = SourceAssetsFolder() + "/../tools/remote/";
  const auto fetch = [&](const std::string& first, const std::string& second) {
    // Ships 7, so the 0 expected below has to come from the joined files.
    Ship("remoteconfig.json", R"({"levelShowBottomBar": 7})");
    TestApp& app = Start("\"remoteSource\": " + Json(folder + first + "\n" + folder + second).Dump());
    remoteSource().Fetch([] { remoteSource().Activate(); });
    app.run(1);
    return remoteSource().ActiveValues();
  };
  const auto values = fetch("content.json", "cosmetics.json");
  ASSERT_TRUE(values);
  EXPECT_EQ(values->Or("levelShowBottomBar", ""), "0");
  const Json lists = Json::Parse(values->Or("listAllAbtest_2019Jan2", "")).value;
  ASSERT_EQ(lists.size(), 1u);
  EXPECT_EQ(lists[0]["data"][0]["abName"].AsText(), "AB_RECOMMENDATION_PLAYLIST_FEATURE");
  EXPECT_EQ(lists[0]["data"][1]["abName"].AsText(), "AB_COSMETIC_SHOP");

  // Joined with itself, the file sets its values twice, so nothing becomes active.
  EXPECT_FALSE(fetch("content.json", "content.json"));  // no half of it
}

}  // namespace
