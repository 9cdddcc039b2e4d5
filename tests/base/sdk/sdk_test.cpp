/*
 * Checks delayed actions, folder copies, and access to members by name. The DESCRIBE blocks state
 * which fields, properties and methods of the sample types have names, and the validator, the deep
 * paths and the type searches work from these descriptions.
 */
#include "base/sdk/coroutine_handler.h"
#include "base/sdk/null_ref_checker.h"
#include "base/sdk/reflection.h"
#include "base/sdk/sdk_utilities.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"

namespace sdk_test {

struct Inner {
  std::vector<int> items{1, 2, 3, 4, 5};
};
class Shelf : public Component {
 public:
  Ref<SceneObject> wanted, optional;
  Inner inner;
  int calls = 0;
  void Fill() { ++calls; }
  int Sum() const { return 15; }
};
class TallShelf : public Shelf {};

}  // namespace sdk_test

using namespace sdk_test;

DESCRIBE(Inner) {
  field("items", &Inner::items);
}
DESCRIBE(Shelf) {
  // Required makes the validator complain while the reference is empty; optional may stay so.
  field("wanted", &Shelf::wanted).Required();
  field("optional", &Shelf::optional);
  field("inner", &Shelf::inner);
  property("Sum", &Shelf::Sum);
  method("Fill", &Shelf::Fill);
}
DESCRIBE(TallShelf) {
  // TallShelf names no members itself. The test below reaches those of Shelf on a TallShelf, so it
  // relies on this line.
  base<Shelf>();
}

namespace {

class SdkTest : public testing::Test {
 protected:
  TestApp app;
};

TEST_F(SdkTest, RunsAnActionLaterAndLeavesNothingBehind) {
  int calls = 0;
  CoroutineHandler::CreateCoroutine([&] { ++calls; });
  // Waits a second, while the action above runs in the next step: first 1, then 1 + 10 = 11.
  CoroutineHandler::CreateCoroutine([&] { calls += 10; }, 1);
  EXPECT_EQ(calls, 0);
  app.step();
  EXPECT_EQ(calls, 1);
  app.run(1);
  EXPECT_EQ(calls, 11);
  app.step();
  // The object that carried the actions is gone one step after the last of them.
  EXPECT_FALSE(FindObject("CoroutineRunner"));
  EXPECT_EQ(&CoroutineHandler::GetStaticCoroutineRunner(), &CoroutineHandler::GetStaticCoroutineRunner());
}

TEST_F(SdkTest, CopiesFolders) {
  const std::string from = app.dataFolder() + "/from", to = app.dataFolder() + "/to";
  WriteFile(from + "/a", "new");
  WriteFile(from + "/deep/b", "b");
  WriteFile(to + "/a", "old");
  // With false, a file that already exists is left as it is; with true it is overwritten.
  FileUtils::DirectoryCopy(from, to, false);
  EXPECT_EQ(ReadFile(to + "/a"), "old");
  FileUtils::DirectoryCopy(from, to, true);
  EXPECT_EQ(ReadFile(to + "/a"), "new");
  EXPECT_EQ(ReadFile(to + "/deep/b"), "b");
  // The target lies within the source, so a copy would meet its own output. It is refused with a
  // log line.
  FileUtils::DirectoryCopy(from, from + "/deep/inside", true);
  EXPECT_EQ(app.logged("into itself"), 1);
}

TEST_F(SdkTest, ReachesMembersByName) {
  Shelf& shelf = SceneObject::Make("Shelf").Add<TallShelf>();
  NullRefChecker::Validate(shelf);
  // Two references are empty, but only the required one is reported.
  EXPECT_EQ(app.logged("Missing assignment for field: "), 1);
  EXPECT_EQ(app.logged("Missing assignment for field: wanted in component: "), 1);

  using Path = ReflectionExtension;
  // Elements are addressed as Array.data[index], counted from 0, so index 2 holds 3.
  EXPECT_EQ(Path::GetDeepValue(&shelf, "inner.items.Array.data[2]"), Json(3));
  Path::SetDeepValue(&shelf, "inner.items.Array.data[2]", 7);
  EXPECT_EQ(shelf.inner.items[2], 7);
  // Each path breaks one rule: an index that is no number, an index without Array.data, and a
  // member nobody described.
  for (const char* path : {"inner.items.Array.data[x]", "inner.items[2]", "inner.none"}) {
    EXPECT_FALSE(Path::IsMemberPathCorrect(&shelf, path)) << path;
  }
  Path::InvokeDeep(&shelf, "Fill");
  EXPECT_TRUE(gc::Reflection::Invoke(&shelf, "Fill"));
  EXPECT_EQ(shelf.calls, 2);
  EXPECT_EQ(gc::Reflection::GetProperty(&shelf, "Sum"), Json(15));
  // Sum is described as a property, so a search among the fields finds nothing and logs it.
  EXPECT_EQ(gc::Reflection::GetField(&shelf, "Sum"), std::nullopt);
  EXPECT_EQ(app.logged("GetField Error : <"), 1);
  EXPECT_EQ(gc::Reflection::ChangeType<int>("12"), 12);

  // Shelf counts among its own derived types, which makes two. Only TallShelf is a leaf, since
  // nothing derives from it.
  EXPECT_EQ(TypeUtilities::FindAllDerivedTypes<Shelf>().size(), 2u);
  EXPECT_EQ(TypeUtilities::FindLeafDerivedTypes<Shelf>(), std::vector{TypeInfo::Of<TallShelf>()});
}

}  // namespace
