/*
 * Checks that files and preferences survive abandoned writes, damage and a killed program, and
 * that names and folders are guarded. Each test of the fixture gets a fresh folder, which the
 * destructor deletes. Preferences are written by SaveNow, soon after SaveSoon, or when the object
 * goes, so the inner blocks matter: they close a writer or a Preferences before the file is read.
 * What was saved is read through a second Preferences on the same path, not through the one that
 * wrote it.
 */
#include "engine/files/files.h"

#include <sys/stat.h>

#include <thread>

#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "killed.h"

using namespace engine;

namespace {

class FilesTest : public testing::Test {
 protected:
  ~FilesTest() override { DeleteFolder(folder); }
  std::string folder = [] {
    // mkdtemp writes the name it chose over the X's, so it needs a buffer that may be changed.
    std::string name = testing::TempDir() + "files-XXXXXX";
    return std::string(mkdtemp(name.data()));
  }();
};

TEST_F(FilesTest, ReplacesAFileWholeOrNotAtAll) {
  const std::string path = folder + "/new/song.mid";
  EXPECT_EQ(ReadFile(path), std::nullopt);
  // The length is given because the text begins with a zero byte.
  const std::string bytes("\0MThd\n", 6);
  EXPECT_TRUE(WriteFile(path, bytes));
  {
    // Two writers for one path at the same time, and both go without finishing. Neither may touch
    // the old file, disturb the other or leave its own behind.
    FileWriter abandoned(path), other(path);
    EXPECT_TRUE(abandoned.Write("half"));
    EXPECT_TRUE(other.Write("another"));
  }
  EXPECT_EQ(ReadFile(path), bytes);
  EXPECT_EQ(ListFolder(folder + "/new"), std::vector<std::string>{"song.mid"});
  // A folder of that name stands in the way.
  EXPECT_FALSE(WriteFile(folder + "/new", "text"));
  EXPECT_EQ(ReadFile(folder + "/new"), std::nullopt);
  EXPECT_TRUE(DeleteFile(path));
  // Deleting what is not there counts as done.
  EXPECT_TRUE(DeleteFile(path));
  EXPECT_FALSE(FileExists(path));
}

TEST_F(FilesTest, RefusesNamesThatWouldLeaveTheirFolderOrTakeAFileOfTheGame) {
  ReserveFileName("profile.dat");
  ReserveFileName("save_*");
  // The pattern save_* holds from the start of a name, so my_save_1 is free, while Save_1 below is
  // taken whatever its letter case.
  for (const char* name : {"song 1.mid", "ナイト.ogg", "my_save_1"})
    EXPECT_TRUE(IsSafeFileName(name)) << name;
  for (const char* name : {"", ".", "..", "../x", "a/b", "a\\b", "/etc/passwd", ".hidden", "line\nbreak",
                           "\xff", "Profile.DAT", "Save_1", "preferences.json"}) {
    EXPECT_FALSE(IsSafeFileName(name)) << name;
  }
}

TEST_F(FilesTest, PreferencesKeepWhatWasSetUnderExactKeys) {
  const std::string path = folder + "/preferences.json";
  {
    Preferences saved(path);
    saved.SetInt("STARS", 0);
    saved.SetInt(" best score ", -7);
    saved.SetFloat("volume", 0.1f);
    saved.SetText("name", "Zoë \"Z\"\n");
    saved.SetText("gone", "x");
    saved.Delete("gone");
  }
  const Preferences read(path);
  EXPECT_TRUE(read.Has("STARS"));
  // A stored 0 is not a missing key, so the fallback of 5 must not come back.
  EXPECT_EQ(read.GetInt("STARS", 5), 0);
  EXPECT_EQ(read.GetInt(" best score "), -7);
  EXPECT_EQ(read.GetInt("best score", 5), 5);
  EXPECT_EQ(read.GetFloat("volume"), 0.1f);
  EXPECT_EQ(read.GetText("name"), "Zoë \"Z\"\n");
  // A number is not turned into text; the fallback is given.
  EXPECT_EQ(read.GetText("STARS", "no text"), "no text");
  EXPECT_FALSE(read.Has("gone"));
}

TEST(Preferences, AreSavedSoonBehindTheFrame) {
  TestApp app;
  // Reads the file afresh at each call. As long as there is none, the answer is 0.
  const auto written = [&] { return Preferences(app.dataFolder() + "/preferences.json").GetInt("plays"); };
  preferences().SetInt("plays", 1);
  preferences().SaveSoon();
  // Two frames are too soon for the file to be there, so SaveSoon has not written it within the
  // call.
  app.step(2);
  EXPECT_EQ(written(), 0);
  preferences().SetInt("plays", 2);
  preferences().SaveSoon();
  app.run(1);
  EXPECT_EQ(written(), 2);
  preferences().SetInt("plays", 3);
  // Nobody asked for this last value to be saved; closing the app must do it.
  app.restart();
  EXPECT_EQ(preferences().GetInt("plays"), 3);
}

TEST_F(FilesTest, PreferencesWriteALongTextOnlyWhenItChanges) {
  const std::string path = folder + "/preferences.json", long1(500'000, 'a'), long2(400'000, 'b');
  Preferences saved(path);
  saved.SetText("document", long1);
  EXPECT_TRUE(saved.SaveNow());
  // The long text lies in a file of its own and the main file only refers to it, so a small change
  // needn't write 500,000 bytes again.
  EXPECT_LT(FileSize(path), 100);
  saved.SetText("document", long2);
  EXPECT_TRUE(saved.SaveNow());
  // A changed text gets a new number and does not overwrite the old file, which the state before
  // may still need.
  const std::string own = path + ".2";
  EXPECT_EQ(FileSize(own), 400'000);
  EXPECT_EQ(Preferences(path).GetText("document"), long2);
  EXPECT_TRUE(DeleteFile(own));  // to see whether it is written again
  saved.SetInt("count", 1);
  EXPECT_TRUE(saved.SaveNow());
  EXPECT_FALSE(FileExists(own));
  saved.SetText("document", "short");
  EXPECT_TRUE(saved.SaveNow());
  EXPECT_EQ(Preferences(path).GetText("document"), "short");
}

TEST_F(FilesTest, DamagedPreferencesGiveWayToThoseBefore) {
  const std::string path = folder + "/preferences.json", long1(10'000, '1'), long2(10'000, '2');
  // Each round is a save of its own, so the file now says "short" and the state kept before it
  // says long2.
  for (const std::string& text : {long1, long2, std::string("short")}) {
    Preferences saved(path);
    saved.SetText("text", text);
  }
  const std::string half = ReadFile(path)->substr(0, 5);
  WriteFile(path, half);
  // The first start finds the damage, takes the state before and sets the broken file aside. It
  // saves when it goes, and the second must read that as a sound file and leave the one set aside
  // alone.
  for (int start = 0; start < 2; ++start) {
    Preferences read(path);
    EXPECT_EQ(read.GetText("text"), long2);
    EXPECT_EQ(ReadFile(path + ".bad"), half);
    read.SetInt("starts", start);
  }
  // The preferences, the state before them, the broken file and the text of long2.
  EXPECT_EQ(ListFolder(folder).size(), 4u);  // the text of a state that is gone went with it
}

TEST_F(FilesTest, AFolderIsOneGamesUntilItHasClosed) {
  // In an optional, so that the thread can let go of the lock while this test waits for it.
  std::optional<FolderLock> first(std::in_place, folder);
  // With a wait of 0 a taken folder is refused at once; without that argument the lock waits, here
  // for more than the 100 ms until the thread lets go.
  EXPECT_THROW(FolderLock(folder, 0), FolderInUse);
  std::thread closing([&first] {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    first.reset();
  });
  EXPECT_NO_THROW(FolderLock{folder});
  closing.join();
}

TEST_F(FilesTest, AKilledProgramLeavesTheOldContentOrTheNew) {
  const std::string file = folder + "/profile", settings = folder + "/preferences.json";
  // Neighbouring rounds differ in length and letter: round 1 is 20,001 times b, round 2 is 20,002
  // times c. A mixture of two would match neither.
  const auto contentOf = [](int round) { return std::string(20'000 + round % 7, char('a' + round % 26)); };
  const auto save = [&](int round) {
    Preferences preferences(settings);
    preferences.SetInt("round", round);
    preferences.SetText("content", contentOf(round));
    return WriteFile(file, contentOf(round)) && preferences.SaveNow();
  };
  // Two saves, so that there is already a state before the current one when the killing begins.
  ASSERT_TRUE(save(1) && save(2));
  int last = 2;
  bool isInTheMiddle = false, isBetweenRenames = false;
  // Each turn lets the save get one call further before it is killed, until one ends by itself. So
  // a stop after each of its calls is tried.
  for (int calls = 0; KillAfter(calls, [&] { save(last + 1); }); ++calls) {
    isInTheMiddle |= FileExists(folder + "/.profile.part");
    isBetweenRenames |= !FileExists(settings);
    const std::optional<std::string> content = ReadFile(file);
    ASSERT_TRUE(content == contentOf(last) || content == contentOf(last + 1)) << calls;
    const Preferences preferences(settings);
    // The file is written before the preferences, so it may be a round ahead of them. The number
    // and the text in the preferences must belong together.
    const int round = preferences.GetInt("round");
    ASSERT_TRUE(round == last || round == last + 1) << calls;
    ASSERT_EQ(preferences.GetText("content"), contentOf(round)) << calls;
    last = round;
  }
  // Shows that the kills did hit the delicate moments: a file half written, and the settings moved
  // away with the new ones not yet in place.
  EXPECT_TRUE(isInTheMiddle && isBetweenRenames);
  EXPECT_GT(last, 2);
  // Each killed one's unfinished file was taken over by the next.
  EXPECT_FALSE(FileExists(folder + "/.profile.1.part"));
}

}  // namespace
