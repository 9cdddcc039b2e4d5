/*
 * Checks how the game's tables are exchanged when it changes between the kid mode and the normal
 * mode, and what stays in use when new tables cannot be had. A switch only lists the tables to
 * load; reading waits for SetIsStartLazyLoading(true) and then goes on over several frames until
 * NextLazyParseConfig tells the end. The results land in ConfigManager, where the tests read them.
 * Tables come from kept copies, from the game's own files or from the peer, and their versions are
 * part of the names under which they are kept.
 */
#include "catalogue/lazy_config_loader.h"

#include "base/files/file_utilities.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_version_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/shipped.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "home/kids/config_kid_mode_avatar.h"
#include "small_songs.h"

namespace {

// One album line below a header: its 19 tabs make 20 cells, with the id first, "1" second and the
// others empty.
std::string Album(int id) {
  return "header\n" + std::to_string(id) + "\t1" + std::string(18, '\t') + "\n";
}

class LazyLoad : public Shipped {
 protected:
  // A game with its tables for both modes.
  TestApp& StartWithTables(const std::string& settings = "") {
    // Each name is what GetLocalFileName makes of a table's address for version 1: the last part
    // without ".txt" but with ".csv", then the version. Under another name the loader would not
    // find the table.
    const std::pair<const char*, std::string> tables[] = {
        {"kid_songdata_1", SongTable({{{0, "1"}}, {{0, "2"}}})},
        {"kid_songpack_1", Album(7)},
        {"Avt_Kid%20Mode_map_1", "id\tname\tposition\tcover\n1\tOwl\t2\t\n2\tFox\t1\t\n"},
        {"Cantrel_SongData_2019_Jan2_1", SongTable({{{0, "1"}}, {{0, "5"}}, {{0, "6"}}})},
        {"Cantrel_Songpack_2019_Apr1.csv_1", Album(8)},
        {"battle_1", SongTable({{{0, "9"}}})}};
    for (const auto& [name, text] : tables) Ship("GameJSONData/" + std::string(name) + ".txt", text);
    TestApp& app = Start(settings);
    // The address ends in battle.txt, which leads to the table "battle_1" above.
    ConfigManager::Instance()->configsFrb->defaultConfig.new_online_song_url = "lists/battle.txt";
    loader().NextLazyParseConfig.Add([this] { ++finished_; });
    return app;
  }
  static LazyConfigLoader& loader() { return *LazyConfigLoader::Instance(); }
  static ConfigManager& holder() { return *ConfigManager::Instance(); }
  // "none" means that no table is set, as opposed to a table without songs, which gives an empty
  // text.
  static std::string MainSongs() {
    return holder().configSongData() ? Ids(holder().configSongData()->records) : "none";
  }

  int finished_ = 0;
};

TEST_F(LazyLoad, SwitchesToTheKidModeAndBackWithoutANetwork) {
  TestApp& app = StartWithTables();
  SetReachability(Reachability::None);
  loader().SwitchToKidMode();
  // The kid mode needs three tables: songs, albums and avatars.
  EXPECT_EQ(loader().listConfig.size(), 3);
  app.run(3);
  EXPECT_EQ(MainSongs(), "none");  // it may not be read yet
  EXPECT_EQ(finished_, 0);
  loader().SetIsStartLazyLoading(true);
  app.run(1);
  EXPECT_EQ(finished_, 1);
  EXPECT_EQ(MainSongs(), "1 2");
  EXPECT_TRUE(holder().configSongPack->GetPackById(7));
  // Avatars are ordered by position and not by line: Fox has position 1 and Owl 2.
  EXPECT_EQ(holder().configKidModeAvatar->GetAvatars()[0]->name, "Fox");

  // Back, while a second visit is still under way.
  loader().SwitchToKidMode();
  loader().SetIsStartLazyLoading(true);
  // Two frames are too few to finish the visit, so the switch back meets a loader that is still at
  // work.
  app.step(2);
  loader().SwitchToNormalMode();
  loader().SetIsStartLazyLoading(true);
  app.run(1);
  // One end for the first visit and one for the return. The visit that was broken off must not
  // tell an end of its own, nor leave its songs behind.
  EXPECT_EQ(finished_, 2);
  EXPECT_EQ(MainSongs(), "1 5 6");
  EXPECT_TRUE(holder().configSongPack->GetPackById(8));
  EXPECT_EQ(Ids(holder().configOnlineSong()->records), "9");
  EXPECT_FALSE(loader().IsUsingLazyConfigLoader || loader().IsStartLazyLoading() || loader().IsBusyParse());
  EXPECT_EQ(app.logged("Could not re download"), 0);
}

TEST_F(LazyLoad, EndsWhateverTheNetworkSends) {
  HttpPeer peer;
  // A server error, a page in place of a table, an empty body, and an answer that comes long after
  // the 8 s that the test runs. In each case the loader has to finish by itself.
  for (const HttpPeer::Answer& answer :
       {HttpPeer::Answer{.status = 500}, HttpPeer::Answer{.body = "<html>Sign in"},
        HttpPeer::Answer{.body = ""}, HttpPeer::Answer{.delay = 1000}}) {
    TestApp& app = Start(R"("cdnHost": ")" + peer.Url("/") + "\"");
    peer.Answers([&](const auto&) { return answer; });
    loader().SwitchToKidMode();
    loader().SetIsStartLazyLoading(true);
    app.run(8);
    EXPECT_FALSE(loader().IsUsingLazyConfigLoader) << answer.body;
    EXPECT_EQ(MainSongs(), "none");
    // Each of the three tables of the kid mode is given up with a line in the log.
    EXPECT_GE(app.logged("Could not re download and reparse data"), 3);
  }
}

TEST_F(LazyLoad, KeepsTheOldSongsUntilNewOnesAreThere) {
  // Only the tables of the normal mode are shipped here, so without a network the kid mode finds
  // nothing to load.
  Ship("GameInfo.json", R"({"_mainSongListName": "songs", "_albumName": "albums"})");
  Ship("main_song_list/songs.txt", SongTable({{{0, "3"}}, {{0, "4"}}}));
  Ship("albums.txt", Album(8));
  TestApp& app = Start();
  SetReachability(Reachability::None);
  const auto songs = std::make_shared<ConfigSongData>();
  songs->ManualParseFromString(SongTable({{{0, "1"}}, {{0, "2"}}}));
  holder().SetConfigSongData(songs);
  // Taking the switch as a member pointer puts both directions through the same checks. The first
  // check comes right after the switch, when the old songs must still be in place.
  const auto change = [&](void (LazyConfigLoader::*to)()) {
    (loader().*to)();
    EXPECT_NE(MainSongs(), "none");
    loader().SetIsStartLazyLoading(true);
    app.run(3);
    EXPECT_FALSE(loader().IsUsingLazyConfigLoader);
    return MainSongs();
  };
  EXPECT_EQ(change(&LazyConfigLoader::SwitchToKidMode), "1 2");
  EXPECT_EQ(change(&LazyConfigLoader::SwitchToNormalMode), "3 4") << "the list that the game came with";
  EXPECT_TRUE(holder().configSongPack->GetPackById(8));
}

TEST_F(LazyLoad, FetchesATableAnewThatDoesntRead) {
  HttpPeer peer;
  TestApp& app = StartWithTables(R"("cdnHost": ")" + peer.Url("/") + "\"");
  const auto load = [&] {
    // A single step is listed here without a switch, so the flag that a switch would set has to be
    // set by hand.
    loader().IsUsingLazyConfigLoader = true;
    loader().OnStep5_6_DownloadConfigSongPackKid();
    loader().SetIsStartLazyLoading(true);
    app.run(1);
    EXPECT_FALSE(loader().IsUsingLazyConfigLoader);
  };
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(7));
  // The torn copy is found before the shipped table. The peer's table is torn as well, so the
  // loader comes back to the shipped album 7 and logs one failure.
  FileUtilities::SaveFile("torn", "kid_songpack_1");
  peer.Answers("/ConfigGenenal/kid_songpack.txt", {.body = "torn too"});
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(7));
  EXPECT_EQ(app.logged("Could not re download"), 1);

  FileUtilities::SaveFile("torn", "kid_songpack_1");
  // Now the peer's table can be read. It takes the place of the torn copy, which the next load
  // proves by asking nobody.
  peer.Answers("/ConfigGenenal/kid_songpack.txt", {.body = Album(12)});
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(12));
  const size_t asked = peer.asked().size();
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(12));
  EXPECT_EQ(peer.asked().size(), asked) << "what is kept needs no network";

  peer.Answers("/ConfigGenenal/kid_songpack.txt", {.body = Album(13)});
  holder().versionsData = std::make_shared<GameVersionModel>();
  // A higher version changes the name looked for to kid_songpack_2. Nothing is kept under it, so
  // the table is fetched although version 1 is still there.
  holder().versionsData->ConfigKidSongPack_Version = 2;
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(13));

  // As earlier versions of the game kept it.
  holder().versionsData->ConfigKidSongPack_Version = 3;
  FileUtilities::SaveFile(Album(14), "kid_songpack_3");
  preferences().SetInt("PREF_CONFIG_SONGPACK_KID_VERSION", 3);
  // The peer would still answer with album 13, so 14 can only come from the kept file.
  load();
  EXPECT_TRUE(holder().configSongPack->GetPackById(14));
}

TEST_F(LazyLoad, NamesTheKeptCopiesAfterTheirAddresses) {
  Start();
  // A ".txt" is dropped even in front of a query, ".csv" stays, and "?", "=" and "&" turn into
  // "_": "b.txt?x=1&y=2" becomes "b_x_1_y_2" and then takes "_3" for the version.
  const std::pair<const char*, const char*> names[] = {{"a/kid_songdata.txt", "kid_songdata_3"},
                                                       {"a/pack.csv", "pack.csv_3"},
                                                       {"a/b.txt?x=1&y=2", "b_x_1_y_2_3"}};
  for (const auto& [url, name] : names) EXPECT_EQ(LazyConfigLoader::GetLocalFileName(url, 3), name);
  EXPECT_EQ(LazyConfigLoader::GetLocalData("nowhere_1", "GM_SONG_CONFIG"), "");
}

}  // namespace
