// What of the player's files is listed, and found.

#include "imports/file_browser.h"

#include <gmock/gmock.h>

#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "imports/own_sound.h"
#include "services/permissions.h"
#include "services/storage_places.h"

using testing::ElementsAre;

namespace {

// One byte either side of a whole number of these is how the limits on size are tried below.
constexpr uintmax_t kMega = 1 << 20;

class OwnFiles : public testing::Test {
 protected:
  // The storage answers are replaced before a test first asks the browser, so it lists this folder
  // as the one drive.
  OwnFiles() : home_(app_.dataFolder() + "/device") {
    std::filesystem::create_directories(home_);
    storagePlaces().drives = [this] { return std::vector{home_}; };
    storagePlaces().musicFolders = [] { return std::vector<std::string>{"Musik"}; };
  }
  void Make(const std::string& name, uintmax_t bytes = 2 * kMega) {
    MakeHollowFile(home_ + "/" + name, bytes);
  }
  std::vector<std::string> Listed() {
    std::vector<std::string> names;
    for (const auto& file : Browser().ListFileData()) names.push_back(file.name);
    return names;
  }
  // The path is set first and the list read two steps later, so what comes back is what the
  // browser shows once the change has gone through.
  std::vector<std::string> Open(const std::string& folder) {
    Browser().SetCurrentPath(folder);
    app_.step(2);
    return Listed();
  }
  std::vector<std::string> Search() {
    Browser().StartSearch();
    EXPECT_TRUE(app_.runUntil([] { return !Browser().IsSearching(); }));
    return Listed();
  }
  static FileBrowser& Browser() { return *FileBrowser::Instance(); }

  TestApp app_;
  std::string home_;
};

}  // namespace

// The sizes bracket the range: 1 MB is listed and a byte less isn't, a byte under 11 MB is listed
// and 11 MB isn't. The dots in "R.E.M." and "J.S. Bach" mustn't make them pass for a name like
// "com.app.data", which is left out.
TEST_F(OwnFiles, AFolderShowsMusicAndFoldersByName) {
  Make("small.mp3", kMega - 1);
  Make("smallest.mp3", kMega);
  Make("largest.mp3", 11 * kMega - 1);
  Make("larger.mp3", 11 * kMega);
  Make("A.MP3");
  Make("sound.wav");
  Make("R.E.M./x.mp3");
  Make("J.S. Bach/x.mp3");
  Make("com.app.data/x.mp3");
  Make(".hidden/x.mp3");
  Browser().GoToRoot();
  EXPECT_THAT(Open(home_),
              ElementsAre("J.S. Bach", "R.E.M.", "A.MP3", "largest.mp3", "smallest.mp3", ".hidden"));
  EXPECT_THAT(Open(home_ + "/R.E.M./ "), ElementsAre("x.mp3"));
  // A path that doesn't exist leaves the browser in R.E.M., which is why the next step up ends at
  // the drive.
  EXPECT_THAT(Open(home_ + "/nowhere"), ElementsAre("x.mp3")) << "there is no such folder";
  Browser().OnUpButtonPressed();
  app_.step(2);
  EXPECT_EQ(Browser().CurrentPath(), home_);
  Browser().OnUpButtonPressed();
  EXPECT_TRUE(Browser().IsRoot());
  EXPECT_EQ(Listed().size(), 1u);
}

TEST_F(OwnFiles, ASearchFindsEachSongOnceAndThoseInTheMusicFoldersFirst) {
  Make("a.mp3");
  Make("Musik/b.mp3");
  Make("Music/Album/c.mp3");
  Make("com.app.data/d.mp3");
  Make(".cache/e.mp3");
  // The link leads from Album back to Music, so a search that followed it would meet c.mp3 again
  // and again.
  std::filesystem::create_directory_symlink("..", home_ + "/Music/Album/up");
  EXPECT_THAT(Search(), ElementsAre("c.mp3", "b.mp3", "a.mp3"));
  EXPECT_THAT(Search(), ElementsAre("c.mp3", "b.mp3", "a.mp3")) << "once more";

  Browser().StartSearch();
  Browser().StopSearchFiles();
  app_.step(5);
  EXPECT_TRUE(Listed().empty());
}

TEST_F(OwnFiles, AreReadOnceThePlayerAllowsIt) {
  using Permission = FileBrowser::Permission;
  Permissions::Answer answer;
  permissions().isAnswered = false;
  // The answer is kept and called by hand, so the state can be checked after a refusal and again
  // after consent.
  permissions().request = [&](const std::string&, Permissions::Answer later) { answer = std::move(later); };
  EXPECT_EQ(FileBrowser::CheckPermission(), Permission::ShouldAsk);
  for (const auto& [said, state] :
       {std::pair("USER_RESPONSE_NO", Permission::Denied), {"USER_RESPONSE_YES", Permission::Granted}}) {
    FileBrowser::RequestPermission();
    answer(said);
    EXPECT_EQ(FileBrowser::CheckPermission(), state);
  }
}
