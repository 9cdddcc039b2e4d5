// Songs of the content service in the game, against the library.

#include <gmock/gmock.h>

#include "bridge/qrd_helper.h"
#include "catalogue/small_songs.h"
#include "catalogue/songs/content_song.h"
#include "config/config_manager.h"
#include "content/content_peer.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "playerdata/profile_neighbours.h"

using testing::ElementsAre;

namespace {

std::string IdOf(int number) {
  return "c" + std::to_string(number);
}
// So many songs, whose content ids are "c1", "c2" and on.
std::string Table(int count, int firstNumber = 101) {
  std::vector<SongCells> songs;
  for (int i = 1; i <= count; ++i)
    songs.push_back({{0, std::to_string(firstNumber + i - 1)},
                     {1, "Song " + std::to_string(i)},
                     {2, "Ada"},
                     {10, "jar:songs/s" + std::to_string(i) + ".mid"},
                     {11, "jar:songs/s" + std::to_string(i) + ".ogg"},
                     {26, "ada"},
                     {32, i % 2 ? "Jazz" : "Folk"},
                     {40, IdOf(i)}});
  return SongTable(songs);
}

struct BridgedPeer {
  explicit BridgedPeer(int newSongs, TestApp::Options options = {}) {
    setenv("BRASSWICK_contentUrl", "http://127.0.0.1/v4", 1);  // the session gets the real one
    setenv("BRASSWICK_contentKey", kTestKeys.content.c_str(), 1);
    Shelf shelf;
    if (newSongs > 0) shelf.AddNew(Table(newSongs), "http://127.0.0.1/media/");
    service.emplace(std::move(options), 3600, std::move(shelf));
    service->SignIn();
  }
  ~BridgedPeer() {
    unsetenv("BRASSWICK_contentUrl");
    unsetenv("BRASSWICK_contentKey");
  }
  QRDHelper& bridge() { return *QRDHelper::Instance(); }
  // The page that an operation answers.
  template <class Operation>
  SongPage Get(const Operation& operation) {
    std::optional<SongPage> got;
    operation([&got](const SongPage& page) { got = page; });
    EXPECT_TRUE(service->app.runUntil([&got] { return got.has_value(); }));
    return got.value_or(SongPage());
  }
  SongPage Playlist(const char* id) {
    return Get([&](auto answer) { bridge().GetSongByPlaylist(id, 20, answer); });
  }
  void GoOffline() {
    service->special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 500, .body = "<html>"}; };
  }

  std::optional<ContentPeer> service;
};

Music::QRD::SongData Record(const std::string& id, const std::string& number) {
  Music::QRD::SongData song;
  song.id = id;
  song.name = "Name";
  song.version = "Original";
  song.artists = {{.name = "A"}, {.name = "B"}};
  song.song_params = {{"id", number}, {"songName", "Cell"}};
  return song;
}

}  // namespace

TEST(ContentSong, BecomesTheTablesOwnRowOrANewOne) {
  TestApp app;
  ConfigSongDataItem::cacheSongMainList() = Songs({{{0, "12"}, {40, "known"}}, {{0, "13"}, {40, "other"}}});
  const auto& table = *ConfigSongDataItem::cacheSongMainList();
  EXPECT_EQ(RowOfContentSong(Record("any", "12"), true), table.records[0]);
  EXPECT_EQ(RowOfContentSong(Record("other", "0"), true), table.records[1]);
  Music::QRD::SongData record = Record("new", "0");
  auto row = RowOfContentSong(record, true);
  EXPECT_EQ(row->GetCorrectSongId(), "new");
  EXPECT_EQ(row->songName, "Name");
  EXPECT_EQ(row->singerName, "A, B");
  EXPECT_EQ(row->GetNoteDataName(), "new_notes");
  EXPECT_EQ(row->GetAudioFileName(), "new_sound");
  record.version = "Cover";
  EXPECT_EQ(RowOfContentSong(record, "Jazz", true)->singerName, "Original By A, B");
  record.song_params.push_back({"songName", "again"});
  EXPECT_FALSE(RowOfContentSong(record, true));
  EXPECT_FALSE(RowOfContentSong(Record("new", "twelve"), true));
}

TEST(ContentBridge, FetchesAPlaylistPageByPageAndThenKnowsIt) {
  BridgedPeer peer(45);
  // One broken record is left out, and the list ends all the same.
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    HttpPeer::Asked plain = asked;
    std::erase_if(plain.headers, [](const auto& header) { return header.first == "Accept-Encoding"; });
    HttpPeer::Answer answer = peer.service->library->Answer(plain);
    const std::string good = R"({"key":"songName","value":"Song 7"})";
    if (const size_t place = answer.body.find(good); place != std::string::npos)
      answer.body.replace(place, good.size(), R"({"key":"id","value":"7"})");
    return answer;
  };
  EXPECT_EQ(peer.Playlist("").songs.size(), 19u);
  EXPECT_EQ(peer.Playlist("").songs.size(), 20u);
  EXPECT_EQ(peer.Playlist("").songs.size(), 5u);
  peer.GoOffline();
  const SongPage all = peer.Playlist("");
  EXPECT_EQ(all.songs.size(), 44u);
  EXPECT_EQ(all.error, "");
}

TEST(ContentBridge, OfManySearchesSendsTheFirstAndTheLast) {
  BridgedPeer peer(3);
  std::string found;
  for (const char* word : {"S", "So", "Song 2"}) {
    peer.bridge().SearchSong(word, "", [&](const SongPage& page) {
      found += page.keyword + ":" + std::to_string(page.songs.size()) + " ";
    });
    if (found.empty() && !peer.service->paths.size()) peer.service->app.step();
  }
  peer.service->app.run(0.5);
  EXPECT_EQ(found, "S:3 Song 2:1 ");
}

TEST(ContentBridge, KeepsWhatItFoundForLaterRuns) {
  const std::string folder = testing::TempDir() + "content_bridge";
  DeleteFolder(folder);
  {
    BridgedPeer peer(3, {.dataFolder = folder});
    peer.Get([&](auto answer) { peer.bridge().GetSongsByIds({"c2"}, 5, answer); });
    ASSERT_TRUE(peer.bridge().GetSongDataFromCache(0, "c2"));
    peer.bridge().ClearQrdState();  // before anything was saved
    EXPECT_FALSE(peer.bridge().GetSongDataFromCache(0, "c2"));
    peer.service->app.run(0.2);
  }
  BridgedPeer next(0, {.dataFolder = folder});
  next.GoOffline();
  bool isDone = false;
  next.bridge().FilterSongs([&] { isDone = true; });
  next.service->app.runUntil([&] { return isDone; });
  const auto song = next.bridge().GetSongDataFromCache(0, "c2");
  ASSERT_TRUE(song);
  EXPECT_EQ(song->songName, "Song 2");
  EXPECT_EQ(AskedByProfile().findSong("c2"), song);
  DeleteFolder(folder);
}

TEST(ContentBridge, OnlyAClearAnswerTakesASongAway) {
  BridgedPeer peer(250);
  ConfigManager& config = *ConfigManager::Instance();
  const auto filter = [&] {
    config.SetConfigSongData(Songs({}));
    config.configSongData()->ManualParseFromString(Table(250));
    bool isDone = false;
    peer.bridge().FilterSongs([&] { isDone = true; });
    EXPECT_TRUE(peer.service->app.runUntil([&] { return isDone; }));
    return config.configSongData()->count();
  };
  int checks = 0;
  std::string withdrawn;
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    if (!asked.path.ends_with("/license")) return peer.service->library->Answer(asked);
    ++checks;
    if (withdrawn.empty()) return HttpPeer::Answer{.body = "{}"};  // a stranger
    Music::QRD::LicenseCheckRequest request;
    ReadJsonText(asked.body, request);
    if (std::ranges::find(request.song_ids, "c150") != request.song_ids.end()) return HttpPeer::Answer{.status = 500};
    Music::QRD::LicenseCheckResponse allowed;
    for (const std::string& id : request.song_ids)
      if (id != withdrawn) allowed.data.push_back(id);
    return HttpPeer::Answer{.body = WriteJson(allowed).Dump()};
  };
  EXPECT_EQ(filter(), 250);
  EXPECT_EQ(checks, 3);
  withdrawn = "c7";
  EXPECT_EQ(filter(), 249);
  EXPECT_FALSE(config.configSongData()->GetSongDataItemById(0, "c7"));
  peer.service->sdk().CurrentInitState = Music::QRD::InitState::Failed;
  EXPECT_EQ(filter(), 249) << "it is remembered for the time without a service";
}
