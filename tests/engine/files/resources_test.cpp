/*
 * Checks how assets are found by path, shared, loaded in a later frame and released. The fixture
 * writes one table into a content folder and then starts the app on it. A Ref keeps an asset alive
 * and turns null when the asset is destroyed, which is how the tests see what is left.
 */
#include "engine/files/resources.h"

#include "engine/app/test_app.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

class ResourcesTest : public testing::Test {
 protected:
  ~ResourcesTest() override { DeleteFolder(folder); }
  // Stands before app, which needs the folder and its table when it starts.
  const std::string folder = [] {
    std::string name = testing::TempDir() + "resources-XXXXXX";
    std::string made = mkdtemp(name.data());
    WriteFile(made + "/content/Tables/Songs.tsv", "id\tname");
    return made;
  }();
  TestApp app{{.contentFolder = folder + "/content"}};
};

TEST_F(ResourcesTest, OnePathInAnyLetterCaseGivesOneObject) {
  const Ref<TextAsset> songs = LoadResource<TextAsset>("tables/SONGS");
  EXPECT_EQ(songs->text, "id\tname");
  EXPECT_EQ(LoadResource<TextAsset>("Tables/songs"), songs);
  EXPECT_FALSE(LoadResource<TextAsset>("tables/artists"));
  // A way out of the folder, a folder, nothing at all, and a path that goes on below a file.
  for (const char* path : {"../data/x", "tables", "", "tables/songs/x"})
    EXPECT_FALSE(HasResource(path)) << path;

  const std::string_view extensions[] = {".json", ".tsv"};
  // The answer has the letter case of the disk, which a file system that tells cases apart needs.
  EXPECT_TRUE(ResourceFile("tables/songs", extensions).ends_with("/Tables/Songs.tsv"));
  EXPECT_EQ(ResourceFile("tables/songs", std::span(extensions, 1)), "");
}

TEST_F(ResourcesTest, FindsAFileThatIsAddedWhileTheGameRuns) {
  // Asking before the file exists matters: the no must not be remembered once it is there, nor the
  // yes after it is deleted.
  EXPECT_FALSE(HasResource("tables/artists"));
  WriteFile(folder + "/content/Tables/artists.tsv", "");
  EXPECT_TRUE(HasResource("tables/artists"));
  DeleteFile(folder + "/content/Tables/artists.tsv");
  EXPECT_FALSE(HasResource("tables/artists"));
}

TEST_F(ResourcesTest, LoadsInALaterFrameForAllWhoAsked) {
  std::vector<Ref<TextAsset>> loaded;
  const auto keep = [&](Ref<TextAsset> asset) { loaded.push_back(asset); };
  auto owner = std::make_unique<TextAsset>();
  LoadResourceLater<TextAsset>("tables/songs", keep);
  LoadResourceLater<TextAsset>("tables/nothing", keep);
  // This request belongs to owner, which is gone before the next frame, so its callback must not
  // run.
  LoadResourceLater<TextAsset>("Tables/Songs", keep, *owner);
  LoadResourceLater<TextAsset>("Tables/Songs", keep);
  owner.reset();
  EXPECT_TRUE(loaded.empty());
  app.step(2);
  const Ref<TextAsset> songs = LoadResource<TextAsset>("tables/songs");
  // Three answers for four requests. Those who asked for one path are served together, so both
  // songs come before the null, which tells that nothing was found.
  EXPECT_EQ(loaded, (std::vector<Ref<TextAsset>>{songs, songs, nullptr}));
  EXPECT_EQ(songs->text, "id\tname");
}

TEST_F(ResourcesTest, ReleasesWhatNobodyHolds) {
  struct Sheet : Asset {
    Ref<Asset> picture;
  };
  // A plain reference doesn't hold the asset; only the sheet's Ref does.
  auto& picture = KeepAsset(std::make_unique<TextAsset>());
  Ref<Sheet> sheet = KeepAsset(std::make_unique<Sheet>());
  sheet->picture = picture;
  // The sheet is held here and the picture by the sheet, so nothing is free.
  EXPECT_EQ(ReleaseUnused(), 0);
  const Ref<Asset> held = sheet->picture;
  DestroyAsset(*sheet);
  EXPECT_FALSE(sheet);
  EXPECT_TRUE(held);
  sheet = KeepAsset(std::make_unique<Sheet>());
  sheet->picture = KeepAsset(std::make_unique<TextAsset>());
  sheet = nullptr;
  // Nobody holds the second sheet, and its picture is free only once the sheet is gone, so one
  // call has to follow the chain and release both.
  EXPECT_EQ(ReleaseUnused(), 2);
  EXPECT_TRUE(held);
}

}  // namespace
