/*
 * Fetches song tables from a local HTTP peer and checks whether a usable table came and which
 * source it came from. A test sets the peer's answer for an address, then calls Fetch, which runs
 * the coroutine frame by frame and returns the outcome as one short string. Files kept by one
 * fetch serve later ones, so the order of calls within a test matters.
 */
#include <gtest/gtest.h>

#include "base/files/file_utilities.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/files/resources.h"
#include "engine/net/http_peer.h"
#include "game_content.h"
#include "startup/song_table_fetch.h"

namespace {

class SongTables : public testing::Test {
 protected:
  // The comma makes the game content before TestApp is constructed.
  SongTables() : app_(((void)MakeGameContent(), TestApp::Options())) {
    songs_ = LoadResource<TextAsset>("main_song_list/songs")->text;
  }
  // What comes of it, and from where.
  std::string Fetch(const std::string& path, bool triesUnpacked = false) {
    std::string came;
    SongTableFetch fetch;
    fetch.url = peer_.Url(path);
    fetch.triesUnpacked = triesUnpacked;
    fetch.developerKey = "GM_SONG_CONFIG";
    fetch.completed = [&](const std::shared_ptr<ConfigSongData>& table, const std::string& source) {
      // The leading 1 means more than five songs and 0 means five or fewer, so "1 online" is a
      // filled table from the server.
      came = std::to_string(table->count() > 5) + " " + source;
    };
    fetch.failed = [&](const std::string& error, const std::string& source) {
      came = error.substr(0, error.find('\n')) + " " + source;
    };
    auto& runner = SceneObject::Make("Start").Add<Runner>();
    const RoutineHandle way =
        runner.StartRoutine(SongTableFetch::CheckAndLoadConfigSongCoroutine(std::move(fetch)));
    // The frame limit turns a routine that hangs into a failed comparison instead of an endless
    // test.
    for (int frames = 0; way.IsRunning() && frames < 2000; ++frames) app_.step();
    return came;
  }

  struct Runner : Component {};
  HttpPeer peer_;
  TestApp app_;
  std::string songs_;
};

}  // namespace

TEST_F(SongTables, AreKeptByTheirAddressAndFetchedOnce) {
  peer_.Answers("/list.txt", {.body = "Too many guests.\nCome again later."});
  EXPECT_EQ(Fetch("/list.txt"), "Data invalid: online");
  peer_.Answers("/list.txt", {.body = songs_});
  EXPECT_EQ(Fetch("/list.txt"), "1 online");
  // The server has lost the table, so the copy kept from the fetch before answers as local. The
  // next address ends in the same list.txt and must not get that copy.
  peer_.Answers("/list.txt", {.status = 404});
  EXPECT_EQ(Fetch("/list.txt"), "1 local");
  peer_.Answers("/other/list.txt", {.status = 404});
  EXPECT_EQ(Fetch("/other/list.txt"), "Load data error: ");
  EXPECT_FALSE(FileUtilities::IsFileExist("list"));

  // What earlier versions kept.
  FileUtilities::SaveFile(songs_, "older");
  EXPECT_EQ(Fetch("/older.txt"), "1 local");
  FileUtilities::SaveFile("no songs", "older");
  EXPECT_EQ(Fetch("/older.txt"), "Data Invalid  local");
}

TEST_F(SongTables, ComeUnpackedWhereThePackedOneCantBeHad) {
  peer_.Answers("/list.txt", {.body = songs_});
  peer_.Answers("/list.zip", {.status = 404});
  EXPECT_EQ(Fetch("/list.txt?type=zip"), "Load data error: ");
  EXPECT_EQ(Fetch("/list.txt?type=zip", true), "1 online");
}

TEST_F(SongTables, OfTheGameStandInForThoseOfAServer) {
  auto& runner = SceneObject::Make("Start").Add<Runner>();
  bool isDone = false;
  runner.StartRoutine(SpareSongLists::LoadSonglistSafeMode([&] { isDone = true; }));
  runner.StartRoutine(SpareSongLists::LoadPromoteSongList());
  app_.run(1);
  EXPECT_TRUE(isDone);
  EXPECT_GT(ConfigManager::Instance()->configSongData()->count(), 5);
  ASSERT_TRUE(ConfigManager::Instance()->configPromoteSongData);
  EXPECT_EQ(ConfigManager::Instance()->configPromoteSongData->count(), 1);
}
