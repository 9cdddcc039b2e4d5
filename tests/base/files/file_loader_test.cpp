/*
 * Checks that the loader tries its sources in the order they were added, stops at the first that
 * yields bytes, and otherwise reports the last failure. Callbacks come in a later step, never
 * inside Load.
 */
#include "base/files/file_loader.h"

#include "base/files/file_utilities.h"
#include "engine/app/test_app.h"

using namespace engine;
using Norq::Gdk::Loader::FileLoader;

TEST(FileLoader, TheFirstSourceWithBytesEndsTheLoad) {
  TestApp app;
  FileUtilities::SaveFile("tones", "song");
  std::string told;
  const auto tell = [&](std::string name) {
    return [&told, name](const std::string& text) { told += name + " " + text + ", "; };
  };
  FileLoader::Create()
      .AddFileSource("missing", tell("missing"))
      .AddUrlSource("", "cache", tell("url"))
      .AddFileSource("song", tell("file"))
      .AddFileSource("song", tell("again"))
      .WithSuccessCallback(tell("loaded"))
      .WithErrorCallback(tell("failed"))
      .Load();
  EXPECT_EQ(told, "");
  app.step(2);
  // The missing file and the empty address are passed over, song delivers, and "again" is not
  // tried. The general callback comes before the source's own.
  EXPECT_EQ(told, "loaded tones, file tones, ");
}

TEST(FileLoader, TheLastSourcesFailureIsTold) {
  TestApp app;
  const std::string path = app.dataFolder() + "/from here";
  FileUtilities::SaveFile("tones", path, true);
  std::string error;
  const auto fail = [&](const std::string& text) { error = text; };
  FileLoader::Create().WithErrorCallback(fail).Load();
  app.step();
  EXPECT_EQ(error, "No loader source specified.");
  FileLoader::Create().AddFileSource("a").AddUrlSource("", "").WithErrorCallback(fail).Load();
  app.step();
  // Only the last source's error is told, not that of the missing file.
  EXPECT_EQ(error, "URL is null or empty");
  FileLoader::Create().AddUrlSource("file://" + path, "kept").WithErrorCallback(fail).Load();
  app.step(5);
  // Still the text from the case before, since this load succeeds. Its bytes are also kept under
  // the second name.
  EXPECT_EQ(error, "URL is null or empty");
  EXPECT_EQ(FileUtilities::LoadFile("kept"), "tones");
}
