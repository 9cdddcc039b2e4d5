/*
 * Checks which song list and album list are in use after a start, and which messages and events go
 * out on the way. A test names the addresses of newer lists, loads them through SongManager and
 * reads the installed tables from ConfigManager. A newer list is used if it comes in time,
 * otherwise the last one that was kept, otherwise the one shipped with the game. The tests tell
 * these apart by the ids and by the peer's count of requests. After a restart Begin has to be
 * called before the next load, as it sets up the bus, the listener and the addresses.
 */
#include "catalogue/songs/song_manager.h"

#include <gmock/gmock.h>

#include "analytics/sent_events.h"
#include "base/bus/message_bus.h"
#include "base/files/kept_downloads.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/shipped.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "playerdata/player_data_service.h"
#include "small_songs.h"

using namespace engine;
using namespace Orvane::SongManager;
using testing::ElementsAre;

namespace {

// The page has several lines and a tab in one of them, so neither lines nor tabs alone tell it
// from a table.
constexpr const char* kSignInPage = "<!DOCTYPE html>\n<html>\nPlease sign in\tto go on\n</html>\n";
// The id is missing on purpose: it is written in front, so "header\n9" and this line make a table
// with album 9.
constexpr const char* kAlbumLine = "\t1\tAlbum\t\t\t\t\t\t1\t\t\t\t\t\t\t\t\tGL\t\t\n";

class News : public Component {
 public:
  std::vector<MessageBusType> heard;
  void OnMessage(Message& message) { heard.push_back(message.messageType); }
};

// A game that ships with the songs 1 and 2 and the album 1, and finds newer lists at the test's peer.
class SongManagerTest : public Shipped {
 protected:
  SongManagerTest() {
    // "setting:songs" sends the loader to the entry "songs" of the settings for the address. Where
    // the settings have no such entry, the shipped list is what remains.
    Ship("GameInfo.json",
         R"({"_mainSongListName": "songs", "_mainSongListUrl": "setting:songs", "_albumName": "albums"})");
    Ship("main_song_list/songs.txt", SongTable({{{0, "1"}}, {{0, "2"}}}));
    Ship("albums.txt", std::string("header\n1") + kAlbumLine);
  }
  // Expects an app that has just been started or restarted. A null address leaves the remote
  // configuration as it is, which stands for a player to whom no newer list is offered.
  void Begin(TestApp& app, bool isTutorialDone, const char* songs, const char* albums = nullptr) {
    app_ = &app;
    MessageBus::Instance()->Initialize();
    news_ = SceneObject::Make("News").Add<News>();
    MessageBus::Subscribe(MessageBusType::SongListChanged, news_.Get(), &News::OnMessage);
    MessageBus::Subscribe(MessageBusType::AlbumChanged, news_.Get(), &News::OnMessage);
    PlayerDataService::Instance()->SetIsTutorialDone(isTutorialDone);
    if (songs) ConfigManager::Instance()->configsFrb->songlist_ota_url = peer_.Url(songs);
    if (albums) ConfigManager::Instance()->configsFrb->album_ota_url = peer_.Url(albums);
  }
  // The songs that are installed once the callback has come.
  std::string Load() {
    int told = 0;
    SongManager::LoadMainSongList([&] { ++told; });
    // Ten frames are enough for an answer without delay or for a file on disk, but not for the
    // delayed answers. The count also catches a callback that comes twice.
    app_->step(10);
    EXPECT_EQ(told, 1);
    const auto songs = ConfigManager::Instance()->configSongData();
    return songs ? Ids(songs->records) : "none";
  }
  std::pair<bool, std::string> LoadAlbums() {
    std::optional<bool> told;
    SongManager::LoadAlbum([&](bool isNew) { told = isNew; });
    app_->step(10);
    const auto albums = ConfigManager::Instance()->configSongPack;
    // value() throws if the callback has not come within the ten frames, so a missing callback
    // fails the test too.
    return {told.value(), albums ? std::to_string(albums->records[0]->id) : "none"};
  }
  bool IsKept(const char* path) { return KeptDownloads::Find(peer_.Url(path)).has_value(); }

  TestApp* app_ = nullptr;
  HttpPeer peer_;
  Ref<News> news_;
};

TEST_F(SongManagerTest, ANewPlayerGetsTheSongsOfTheGameAndNobodyIsAsked) {
  // Both addresses are set, but with the tutorial not done they are passed over: no request goes
  // out and no event is sent.
  Begin(Start(), false, "/new.txt", "/new_albums.txt");
  EXPECT_EQ(Load(), "1 2");
  EXPECT_EQ(LoadAlbums(), std::pair(true, std::string("1")));
  EXPECT_THAT(SentEvents(), ElementsAre());
  EXPECT_TRUE(peer_.asked().empty());
}

TEST_F(SongManagerTest, WithoutAnAddressTheListsAreThoseOfTheGame) {
  Begin(Start(), true, nullptr);
  EXPECT_EQ(Load(), "1 2");
  EXPECT_EQ(LoadAlbums().second, "1");
  // The check is reported for each list, but without an address no load starts, so there are no
  // start and end events.
  EXPECT_THAT(SentEvents(), ElementsAre("check_songlist_ota", "check_album_ota"));
}

TEST_F(SongManagerTest, TheListThatTheSettingsNameIsFetchedAndKept) {
  peer_.Answers("/settings.txt", {.body = SongTable({{{0, "7"}}})});
  TestApp& app = Start("\"songs\": \"" + peer_.Url("/settings.txt") + "\"");
  // The first start fetches the list and the second finds it kept, hence one request for both.
  for (int start = 0; start < 2; ++start) {
    Begin(app, true, nullptr);
    EXPECT_EQ(Load(), "7");
    app.restart();
  }
  EXPECT_EQ(peer_.asked().size(), 1u);
}

TEST_F(SongManagerTest, ANewerListStaysAndNoPageTakesItsPlace) {
  peer_.Answers("/list2.txt", {.body = SongTable({{{0, "7"}}})});
  peer_.Answers("/albums2.txt", {.body = std::string("header\n9") + kAlbumLine});
  TestApp& app = Start();
  Begin(app, true, "/list2.txt", "/albums2.txt");
  EXPECT_EQ(Load(), "7");
  EXPECT_EQ(LoadAlbums(), std::pair(true, std::string("9")));
  EXPECT_THAT(news_->heard, ElementsAre(MessageBusType::SongListChanged, MessageBusType::AlbumChanged));
  EXPECT_THAT(SentEvents(),
              ElementsAre("check_songlist_ota", "songlist_ota_load_start", "songlist_ota_load_end",
                          "check_album_ota", "album_ota_load_start", "album_ota_load_end"));
  EXPECT_EQ(preferences().GetText("GM_SONG_CONFIG"), peer_.Url("/list2.txt"));
  EXPECT_TRUE(IsKept("/list2.txt") && IsKept("/albums2.txt"));

  const size_t asked = peer_.asked().size();
  app.restart();
  Begin(app, true, "/list2.txt", "/albums2.txt");
  // The album's id and the song's id are joined to "97". Either side of the plus may be evaluated
  // first; the text is the same.
  EXPECT_EQ(LoadAlbums().second + Load(), "97");
  EXPECT_EQ(peer_.asked().size(), asked) << "what is kept needs no network";

  // The peer sends the page with a good status, so only its content can give it away. Both lists
  // are asked for once, nothing is kept, and the preference goes on naming the list that is in
  // use.
  peer_.Answers("/list3.txt", {.body = kSignInPage});
  peer_.Answers("/albums3.txt", {.body = kSignInPage});
  app.restart();
  Begin(app, true, "/list3.txt", "/albums3.txt");
  EXPECT_EQ(LoadAlbums().second + Load(), "97");
  EXPECT_EQ(peer_.asked().size(), asked + 2);
  EXPECT_FALSE(IsKept("/list3.txt") || IsKept("/albums3.txt"));
  EXPECT_EQ(preferences().GetText("main_song_list_pref_key"), peer_.Url("/list2.txt"));

  peer_.Answers("/next/list2.txt", {.body = SongTable({{{0, "8"}}})});
  ConfigManager::Instance()->configsFrb->songlist_ota_url = peer_.Url("/next/list2.txt");
  EXPECT_EQ(Load(), "8") << "another list, though its file has the same name";
}

TEST_F(SongManagerTest, NobodyWaitsLongForAListAndALateOneIsForTheNextStart) {
  peer_.Answers("/slow.txt", {.body = SongTable({{{0, "7"}}}), .delay = 9});
  peer_.Answers("/slow_albums.txt", {.delay = 9});
  TestApp& app = Start();
  Begin(app, true, "/slow.txt", "/slow_albums.txt");
  bool isLoaded = false;
  // The albums are loaded after the songs, so both waits together have to fit into the 5 s below,
  // while each answer takes 9.
  SongManager::LoadMainSongList([&] { SongManager::LoadAlbum([&](bool) { isLoaded = true; }); });
  app.run(5);
  EXPECT_TRUE(isLoaded);
  EXPECT_EQ(Ids(ConfigManager::Instance()->configSongData()->records), "1 2");
  // After 10 s in all the songs have arrived and been kept. The next start has them within ten
  // frames and sends no request, so the count stays at the two of the first start.
  app.run(5);
  app.restart();
  Begin(app, true, "/slow.txt");
  EXPECT_EQ(Load(), "7");
  EXPECT_EQ(peer_.asked().size(), 2u);
}

TEST_F(SongManagerTest, AListThatCameLateIsThereWhenTheNextOneCannotBeHad) {
  peer_.Answers("/slow.txt", {.body = SongTable({{{0, "7"}}}), .delay = 6});
  TestApp& app = Start();
  Begin(app, true, "/slow.txt");
  SongManager::LoadMainSongList();
  app.run(7);
  // The first round finds the late list under its own address. In the second the address gives
  // 404, and the list that was kept last steps in.
  for (const char* list : {"/slow.txt", "/none.txt"}) {
    app.restart();
    Begin(app, true, list);
    EXPECT_EQ(Load(), "7") << list;
  }

  peer_.Answers("/later.txt", {.body = SongTable({{{0, "8"}}}), .delay = 6});
  ConfigManager::Instance()->configsFrb->songlist_ota_url = peer_.Url("/later.txt");
  // Without a callback nothing is held up by the load, so the list is installed when it comes, 6 s
  // later and in the same session.
  SongManager::LoadMainSongList();
  app.run(7);
  EXPECT_EQ(Ids(ConfigManager::Instance()->configSongData()->records), "8") << "nobody waits for it";
}

TEST_F(SongManagerTest, ANewListOfTheSameNameArrivesOverASlowLine) {
  peer_.Answers("/v1/list.txt", {.body = SongTable({{{0, "7"}}})});
  peer_.Answers("/v2/list.txt", {.body = SongTable({{{0, "8"}}}), .delay = 6});
  TestApp& app = Start();
  // The first start gets list 7 at once. The second names a list with the same file name that
  // takes 6 s, so after 5 s it still shows 7. By 7 s the new list is kept, and the third start
  // shows 8.
  for (const auto& [list, songs] :
       {std::pair("/v1/list.txt", "7"), {"/v2/list.txt", "7"}, {"/v2/list.txt", "8"}}) {
    Begin(app, true, list);
    SongManager::LoadMainSongList();
    app.run(5);
    EXPECT_EQ(Ids(ConfigManager::Instance()->configSongData()->records), songs) << list;
    app.run(2);
    app.restart();
  }

  // A page that comes late has to be refused just like one that comes in time.
  peer_.Answers("/v3/list.txt", {.body = kSignInPage, .delay = 6});
  Begin(app, true, "/v3/list.txt");
  SongManager::LoadMainSongList();
  app.run(7);
  EXPECT_FALSE(IsKept("/v3/list.txt"));
}

TEST_F(SongManagerTest, ListsOfEarlierVersionsAreFoundAndFilesOfTheGameAreNot) {
  TestApp& app = Start();
  Begin(app, true, "/list2.txt");
  // Lists used to be kept in the data folder under their file name without ".txt", with the
  // address in this preference. Such a pair must be found without a request.
  preferences().SetText("main_song_list_pref_key", peer_.Url("/list2.txt"));
  WriteFile(app.dataFolder() + "/list2", SongTable({{{0, "7"}}}));
  EXPECT_EQ(Load(), "7");
  EXPECT_TRUE(peer_.asked().empty());

  const auto settings = ReadFile(app.dataFolder() + "/settings.json");
  // Without ".txt" this name is that of the game's own settings file. The loader must neither read
  // that file as a list nor write over it, so its content is compared before and after.
  peer_.Answers("/settings.json.txt", {.body = SongTable({{{0, "8"}}})});
  app.restart();
  Begin(app, true, "/settings.json.txt");
  EXPECT_EQ(Load(), "8");
  EXPECT_EQ(ReadFile(app.dataFolder() + "/settings.json"), settings);
}

TEST_F(SongManagerTest, ListsOfOneNameStayApart) {
  peer_.Answers("/songs/list.txt", {.body = SongTable({{{0, "7"}}})});
  peer_.Answers("/albums/list.txt", {.body = std::string("header\n9") + kAlbumLine});
  TestApp& app = Start();
  for (int start = 0; start < 3; ++start) {
    Begin(app, true, "/songs/list.txt", "/albums/list.txt");
    EXPECT_EQ(LoadAlbums().second + Load(), "97");
    app.restart();
  }
  // One request for each list over three starts: they are kept by their whole address, so neither
  // overwrites the other.
  EXPECT_EQ(peer_.asked().size(), 2u);
}

TEST_F(SongManagerTest, WhateverFailsTheCallbackComes) {
  // The shipped files cannot be read as tables and the addresses have no answer, so no source is
  // left. The callbacks must come all the same.
  Ship("main_song_list/songs.txt", "nothing");
  Ship("albums.txt", "nothing");
  peer_.Answers("/lists/", {.body = SongTable({{{0, "7"}}})});
  Begin(Start(), true, "/none.txt", "/none.txt");
  EXPECT_EQ(Load(), "none");
  EXPECT_EQ(LoadAlbums(), std::pair(false, std::string("none")));
  // This address ends in a slash and has no file name from which a name for the copy could be
  // taken.
  ConfigManager::Instance()->configsFrb->songlist_ota_url = peer_.Url("/lists/");
  EXPECT_EQ(Load(), "7") << "whatever the address";
  // Without an address the list 7 is still used, as the shipped one cannot be read.
  ConfigManager::Instance()->configsFrb->songlist_ota_url = "";
  EXPECT_EQ(Load(), "7");
}

}  // namespace
