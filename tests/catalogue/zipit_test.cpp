/*
 * Packs small files made in a test app's data folder and unpacks them again, with and without a
 * password. The fixture fills /in, archives that whole folder into all.zip and hands back the
 * bytes, which the tests extract elsewhere and compare. The last test builds archives with names
 * that climb out of the target folder.
 */
#include "catalogue/files/zipit.h"

#include <gtest/gtest.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

class ZipTest : public testing::Test {
 protected:
  void Put(const std::string& name, std::string_view bytes) { WriteFile(folder_ + "/in/" + name, bytes); }
  // Packs whatever Put has written so far, over the previous all.zip. An archive that can't be
  // read comes back empty.
  std::string Archive(const std::string& password = "") {
    EXPECT_TRUE(zipit::CreateSample(folder_ + "/all.zip", password, folder_ + "/in"));
    return ReadFile(folder_ + "/all.zip").value_or("");
  }
  TestApp app_;
  std::string folder_ = app_.dataFolder();
};

TEST_F(ZipTest, FoldersComeBackWithTheirFiles) {
  Put("a/b/c.txt", "deep");
  Put("top.txt", "top");
  EXPECT_TRUE(zipit::ExtractZipFileAndSave(Archive(), "", folder_ + "/out"));
  EXPECT_EQ(ReadFile(folder_ + "/out/a/b/c.txt"), "deep");
  const std::string secret = Archive("key");
  EXPECT_FALSE(zipit::ExtractZipFileAndSave(secret, "wrong", folder_ + "/out"));
  EXPECT_TRUE(zipit::ExtractZipFileAndSave(secret, "key", folder_ + "/again"));
  EXPECT_EQ(ReadFile(folder_ + "/again/top.txt"), "top");
}

TEST_F(ZipTest, AListComesPackedAlone) {
  Put("songs.txt", std::string(1000, 's'));
  ASSERT_TRUE(zipit::Zip(folder_ + "/in/songs.txt", folder_ + "/one.zip"));
  const std::string archive = *ReadFile(folder_ + "/one.zip");
  EXPECT_EQ(zipit::UnZip(archive)->size(), 1000u);
  // One byte below the real size: the limit refuses the entry, it doesn't cut it short.
  EXPECT_FALSE(zipit::UnZip(archive, 999));
  EXPECT_FALSE(zipit::UnZip("no archive"));
  EXPECT_TRUE(zipit::UnZip(folder_ + "/one.zip", "lists"));
  EXPECT_TRUE(FileExists(folder_ + "/lists/songs.txt"));
}

TEST_F(ZipTest, NothingIsWrittenOutsideOfTheFolder) {
  WriteFile(folder_ + "/bad", "bad");
  // Seen from /inside, a/../../out.txt goes down one folder and up two, so it would land beside
  // the target.
  for (const char* name : {"../out.txt", "a/../../out.txt", "..\\out.txt", "/tmp/out.txt"}) {
    ASSERT_TRUE(WriteZip(folder_ + "/bad.zip", {{"first", folder_ + "/bad"}, {name, folder_ + "/bad"}}));
    const std::string archive = *ReadFile(folder_ + "/bad.zip");
    EXPECT_FALSE(zipit::ExtractZipFileAndSave(archive, "", folder_ + "/inside")) << name;
    // This reads the first entry into memory, so the bad name behind it doesn't count, and the log
    // keeps to one refusal a name.
    EXPECT_EQ(zipit::UnZip(archive), "bad") << "the first of two";
  }
  EXPECT_FALSE(FileExists(folder_ + "/out.txt"));
  EXPECT_EQ(app_.logged("Refused a file outside"), 4);
}

}  // namespace
