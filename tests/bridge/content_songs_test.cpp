// Songs of the content service in the game, against the library.

#include <gmock/gmock.h>

#include "bridge/qrd_helper.h"
#include "cards/song_cover.h"
#include "catalogue/small_songs.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/content_song.h"
#include "config/abtest/kvb_config.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "content/content_peer.h"
#include "discovery/tab/song_list_discovery.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "game_content.h"
#include "navigation/sample_scenes.h"
#include "navigation/scene_manager.h"
#include "picture.h"
#include "playerdata/profile_neighbours.h"

using Music::QRD::SearchSongResponse;
using testing::ElementsAre;

namespace {

// Checks how songs of the content service become rows of the game's catalogue, and how they are
// fetched page by page, searched, cached, checked for rights and shown in lists. Most tests build
// a BridgedPeer, whose peer answers from a shelf of made songs until a test puts its own function
// into `special`. The bridge's fetching calls answer through callbacks, so a test has to let its
// app step or run before it looks at a result. Many expected counts follow from Table: of 45
// songs, the odd ones give 23 Jazz and the even ones 22 Folk.
std::string IdOf(int number) {
  return "c" + std::to_string(number);
}
// So many songs, whose content ids are "c1", "c2" and on.
std::string Table(int count, int firstNumber = 101) {
  // The number in cell 0 and the content id in cell 40 are independent: Table(5, 901) numbers its
  // songs 901 to 905 but still calls them c1 to c5, so a test can offer other rows under the same
  // content ids.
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

// One signed-in session with a content service of newSongs songs. The environment variables belong
// to the whole process, so they are set before the service is built and removed in the destructor,
// or later tests would still find them. For the same reason two of these shouldn't overlap: the
// first to go would take the other's variables along.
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
    // An optional, so that an empty page still counts as an answer. If the wait ends without one,
    // the test is marked as failed and an empty page goes back.
    std::optional<SongPage> got;
    operation([&got](const SongPage& page) { got = page; });
    EXPECT_TRUE(service->app.runUntil([&got] { return got.has_value(); }));
    return got.value_or(SongPage());
  }
  SongPage Playlist(const char* id) {
    // Asks for 20 songs at a time; calling again with the same id goes on with the next page.
    return Get([&](auto answer) { bridge().GetSongByPlaylist(id, 20, answer); });
  }
  // The peer can still be reached but answers with status 500 and a body that isn't JSON, until
  // `special` is replaced.
  void GoOffline() {
    service->special = [](const HttpPeer::Asked&) {
      return HttpPeer::Answer{.status = 500, .body = "<html>"};
    };
  }

  std::optional<ContentPeer> service;
};

// The record's own name differs from the songName among its params, so a test can see which one
// wins. The number goes in as text, so that a test can also pass one that can't be read, like
// "twelve".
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
  // Number 12 finds the first row although that row's content id is "known"; with number 0 it is
  // the id "other" that finds the second. Pointers are compared, so a copy of the row would fail.
  EXPECT_EQ(RowOfContentSong(Record("any", "12"), true), table.records[0]);
  EXPECT_EQ(RowOfContentSong(Record("other", "0"), true), table.records[1]);
  // Neither the number nor the id is in the table, so a new row is made. Its title is the record's
  // name, not the param "Cell", and the names of its notes and sound are built from the id.
  Music::QRD::SongData record = Record("new", "0");
  auto row = RowOfContentSong(record, true);
  EXPECT_EQ(row->GetCorrectSongId(), "new");
  EXPECT_EQ(row->songName, "Name");
  EXPECT_EQ(row->singerName, "A, B");
  EXPECT_EQ(row->GetNoteDataName(), "new_notes");
  EXPECT_EQ(row->GetAudioFileName(), "new_sound");
  record.version = "Cover";
  EXPECT_EQ(RowOfContentSong(record, "Jazz", true)->singerName, "Original By A, B");
  // A param key that comes twice spoils the record, as does a number that can't be read: the
  // result is no row at all, not a half-filled one.
  record.song_params.push_back({"songName", "again"});
  EXPECT_FALSE(RowOfContentSong(record, true));
  EXPECT_FALSE(RowOfContentSong(Record("new", "twelve"), true));

  // The wanted genre is looked up among those separated by semicolons. Jazz is already there and
  // changes nothing; Folk isn't, and replaces the whole text.
  table.records[0]->genre = "Calm;Jazz";
  EXPECT_EQ(RowOfContentSong(Record("any", "12"), "Jazz", true)->genre, "Calm;Jazz")
      << "it stays among the calm ones";
  EXPECT_EQ(RowOfContentSong(Record("any", "12"), "Folk", true)->genre, "Folk");
}

// The name gets its addition where the wanted length fits the record's, whatever the case of the
// letters: "SHORT" fits "30 s", while "full" doesn't fit "Short". An empty setting leaves even a
// full song's name alone.
TEST(ContentSong, SaysHowLongItIsWhereBothLengthsAreOffered) {
  const struct {
    const char *wanted, *length, *name;
  } cases[] = {{"Full", "Full", "Name (Full Version)"},
               {"full", "Short", "Name"},
               {"short", "Full", "Name"},
               {"SHORT", "30 s", "Name (Short Version)"},
               {"", "Full", "Name"}};
  for (const auto& each : cases) {
    TestApp app;
    const auto config = std::make_shared<KVBConfig>();
    config->enable = true;
    config->songLengthToDisplay = each.wanted;
    ConfigManager::Instance()->configsFrb->KvbConfig = config;
    Music::QRD::SongData record = Record("new", "0");
    record.length = each.length;
    EXPECT_EQ(RowOfContentSong(record, false)->songName, each.name);
  }
}

TEST(ContentBridge, FetchesAPlaylistPageByPageAndThenKnowsIt) {
  BridgedPeer peer(45);
  // One broken record is left out, and the list ends all the same.
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    // Without this header the library doesn't compress its answer, so the text to replace can be
    // found in the body.
    HttpPeer::Asked plain = asked;
    std::erase_if(plain.headers, [](const auto& header) { return header.first == "Accept-Encoding"; });
    HttpPeer::Answer answer = peer.service->library->Answer(plain);
    const std::string good = R"({"key":"songName","value":"Song 7"})";
    // Song 7 loses its songName and gets another id param, so no row comes of it. The pages bring
    // 19, 20 and 5 songs, 44 of the 45; the first must not be taken for the last page just because
    // 19 is less than the 20 asked for.
    if (const size_t place = answer.body.find(good); place != std::string::npos)
      answer.body.replace(place, good.size(), R"({"key":"id","value":"7"})");
    return answer;
  };
  EXPECT_EQ(peer.Playlist("").songs.size(), 19u);
  EXPECT_EQ(peer.Playlist("").songs.size(), 20u);
  EXPECT_EQ(peer.Playlist("").songs.size(), 5u);
  peer.GoOffline();
  // After the last page the same call gives the whole list from memory, without an error although
  // the service now fails.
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
    // The step sends the request for "S". While that is under way "So" has to wait, and "Song 2"
    // takes its place before it is sent, so the callback for "So" isn't called.
    if (found.empty() && !peer.service->paths.size()) peer.service->app.step();
  }
  peer.service->app.run(0.5);
  EXPECT_EQ(found, "S:3 Song 2:1 ");
}

TEST(ContentBridge, KeepsWhatItFoundForLaterRuns) {
  const std::string folder = testing::TempDir() + "content_bridge";
  // A failed ASSERT below leaves the test before its last line, so files of an earlier run may
  // still lie here and let the second session find c2 for the wrong reason.
  DeleteFolder(folder);
  {
    BridgedPeer peer(3, {.dataFolder = folder});
    peer.Get([&](auto answer) { peer.bridge().GetSongsByIds({"c2"}, 5, answer); });
    ASSERT_TRUE(peer.bridge().GetSongDataFromCache(0, "c2"));
    peer.bridge().ClearQrdState();  // before anything was saved
    EXPECT_FALSE(peer.bridge().GetSongDataFromCache(0, "c2"));
    // Clearing empties the cache in memory, yet the found song has to reach the folder: the second
    // session has no new songs and no working service to get c2 from.
    peer.service->app.run(0.2);
  }
  BridgedPeer next(0, {.dataFolder = folder});
  next.GoOffline();
  next.service->sdk().CurrentInitState = Music::QRD::InitState::Initializing;  // the service is silent
  next.bridge().StartLoadQrd();
  next.service->app.run(0.2);
  EXPECT_TRUE(next.bridge().GetSongDataFromCache(0, "c2"));
  // The filter must finish although the service says nothing, and c2 must outlast it.
  bool isDone = false;
  next.bridge().FilterSongs([&] { isDone = true; });
  next.service->app.runUntil([&] { return isDone; });
  const auto song = next.bridge().GetSongDataFromCache(0, "c2");
  ASSERT_TRUE(song);
  EXPECT_EQ(song->songName, "Song 2");
  // The profile and the simple form both lead to the very same row, not to a copy of it.
  EXPECT_EQ(AskedByProfile().findSong("c2"), song);
  EXPECT_EQ(next.bridge().GetSongDataFromSimple(ConfigSongDataSimple(*song)), song);
  DeleteFolder(folder);
}

TEST(ContentBridge, OnlyAClearAnswerTakesASongAway) {
  BridgedPeer peer(250);
  ConfigManager& config = *ConfigManager::Instance();
  const auto filter = [&] {
    // A new catalogue of 250 rows for each round, so that a missing song was taken away in this
    // round. The list is asked for before the check because a removal must also reach a list that
    // was already built.
    config.SetConfigSongData(Songs({}));
    config.configSongData()->ManualParseFromString(Table(250));
    config.configSongData()->GetSongListFilter2("All");  // some screen shows them
    bool isDone = false;
    peer.bridge().FilterSongs([&] { isDone = true; });
    EXPECT_TRUE(peer.service->app.runUntil([&] { return isDone; }));
    return int(config.configSongData()->GetSongListFilter2("All").size());
  };
  int checks = 0;
  std::string withdrawn;
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    if (!asked.path.ends_with("/license")) return peer.service->library->Answer(asked);
    ++checks;
    // An answer without data isn't the same as an empty list of allowed songs: it takes nothing
    // away.
    if (withdrawn.empty()) return HttpPeer::Answer{.body = "{}"};  // a stranger
    Music::QRD::LicenseCheckRequest request;
    ReadJsonText(asked.body, request);
    // The 250 ids go out in three requests. The one holding c150 fails, so its songs stay; c7 is
    // in another one, whose answer leaves it out, and 249 songs remain.
    if (std::ranges::find(request.song_ids, "c150") != request.song_ids.end())
      return HttpPeer::Answer{.status = 500};
    Music::QRD::LicenseCheckResponse allowed;
    allowed.data.emplace();
    for (const std::string& id : request.song_ids)
      if (id != withdrawn) allowed.data->push_back(id);
    return HttpPeer::Answer{.body = WriteJson(allowed).Dump()};
  };
  EXPECT_EQ(filter(), 250);
  EXPECT_EQ(checks, 3);
  withdrawn = "c7";
  EXPECT_EQ(filter(), 249);
  EXPECT_FALSE(config.configSongData()->GetSongDataItemById(0, "c7"));
  // The empty text brings back the "{}" answer. The new catalogue holds c7 again, and the filter
  // drops it because of what the earlier check said.
  withdrawn.clear();
  EXPECT_EQ(filter(), 249) << "a stranger gives no song its rights back";
  peer.service->sdk().CurrentInitState = Music::QRD::InitState::Failed;
  EXPECT_EQ(filter(), 249) << "it is remembered for the time without a service";
}

TEST(ContentBridge, ACheckOfOtherSongsGivesNoRightsBack) {
  BridgedPeer peer(5);
  ConfigManager& config = *ConfigManager::Instance();
  const auto filter = [&](int firstNumber) {
    config.SetConfigSongData(Songs({}));
    config.configSongData()->ManualParseFromString(Table(5, firstNumber));
    bool isDone = false;
    peer.bridge().FilterSongs([&] { isDone = true; });
    EXPECT_TRUE(peer.service->app.runUntil([&] { return isDone; }));
    return config.configSongData()->count();
  };
  std::string allowed = R"({"data": ["c1", "c2", "c3", "c4"]})";
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    return asked.path.ends_with("/license") ? HttpPeer::Answer{.body = allowed}
                                            : peer.service->library->Answer(asked);
  };
  EXPECT_EQ(filter(101), 4);
  allowed = "";
  EXPECT_EQ(filter(101), 4) << "nothing new was said";
  // c5 was refused under number 105. Allowed under 905 it stays in this catalogue, but that must
  // not lift the first refusal: the last round, without a service, still gives 4.
  allowed = R"({"data": ["c1", "c2", "c3", "c4", "c5"]})";
  EXPECT_EQ(filter(901), 5) << "a child's songs";
  peer.service->sdk().CurrentInitState = Music::QRD::InitState::Failed;
  EXPECT_EQ(filter(101), 4);
}

TEST(ContentBridge, ForgetsTheAnswerOfAnEarlierCheck) {
  BridgedPeer peer(0);
  ConfigManager& config = *ConfigManager::Instance();
  const auto install = [&] {
    config.SetConfigSongData(Songs({}));
    config.configSongData()->ManualParseFromString(Table(5));
  };
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    if (!asked.path.ends_with("/license")) return peer.service->library->Answer(asked);
    // The answer takes a second and allows c1 alone, but after half a second the state is cleared
    // and a new catalogue put in. If the old answer were still applied, 1 song would be left
    // instead of 5. The callback of the abandoned check must be called all the same.
    return HttpPeer::Answer{.body = R"({"data": ["c1"], "total": 1})", .delay = 1};
  };
  install();
  bool isDone = false;
  peer.bridge().FilterSongs([&] { isDone = true; });
  peer.service->app.run(0.5);
  peer.bridge().ClearQrdState();
  install();
  EXPECT_TRUE(peer.service->app.runUntil([&] { return isDone; }));
  EXPECT_EQ(config.configSongData()->count(), 5);
}

TEST(ContentBridge, ChecksWhatItFoundAHundredAtATime) {
  BridgedPeer peer(230);
  std::vector<size_t> asked;
  std::string gone;
  peer.service->special = [&](const HttpPeer::Asked& question) {
    const auto query = Shelf::ReadQuery(question.path);
    const std::vector<std::string> ids = Split(query.contains("id_list") ? query.at("id_list") : "", ',');
    // A request without an id_list is noted too, so an unexpected one breaks the exact sequence
    // checked below.
    asked.push_back(ids.size());
    SearchSongResponse found;
    for (const std::string& id : ids)
      if (id != gone) found.data.emplace_back(Record(id, "0"));
    return HttpPeer::Answer{.body = WriteJson(found).Dump()};
  };
  const auto filter = [&] {
    // The bridge accepts an empty callback; with no flag to wait for, the check gets a fixed time.
    peer.bridge().FilterSongs({});
    peer.service->app.run(0.3);
  };
  filter();
  EXPECT_TRUE(asked.empty());
  QRDHelper::Songs found;
  for (int i = 1; i <= 230; ++i) found.push_back(RowOfContentSong(Record(IdOf(i), "0"), false));
  peer.bridge().CheckSongSearchForCache(found);
  // The 230 songs are checked in portions of 100, 100 and 30 over these calls. The fourth call
  // begins again with the first hundred, and c7, missing from that answer, leaves the cache.
  for (int i = 0; i < 3; ++i) filter();
  gone = "c7";
  filter();
  EXPECT_THAT(asked, ElementsAre(100, 100, 30, 100));
  EXPECT_FALSE(peer.bridge().GetSongDataFromCache(0, "c7"));
  EXPECT_TRUE(peer.bridge().GetSongDataFromCache(0, "c230"));
}

// A suite of its own, because GoogleTest doesn't let TEST_F and plain TEST share a suite name.
class FoundSongs : public SampleScenes {};

TEST_F(FoundSongs, AreWrittenOnceThePlayIsOver) {
  Write("MergeSceneUI_3");
  Write("GamePlay");
  TestApp app({.contentFolder = folder_});
  LoadScene("ScenesManager");
  app.step(30);
  const auto scenes = Cantrels::SceneManager::Instance();
  scenes->Initialize();
  // Opening a scene and writing a file both take time, hence the two runs. GamePlay has to be
  // tried first: once the file exists, this can't tell whether a later save wrote it.
  const auto isWritten = [&](Scenes scene) {
    scenes->OpenScene(scene);
    app.run(2);
    QRDHelper::Instance()->SaveCacheSearch();
    app.run(0.2);
    return FileExists(app.dataFolder() + "/cache_search_song");
  };
  QRDHelper::Instance()->CheckSongSearchForCache({RowOfContentSong(Record("new", "0"), false)});
  EXPECT_FALSE(isWritten(Scenes::GamePlay));
  EXPECT_TRUE(isWritten(Scenes::MergeSceneUI_3));
}

TEST(ContentBridge, LendsACoverToAllWhoWaitForIt) {
  MakeGameContent();
  BridgedPeer peer(0);
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->qrdID = "5f0c3c0e-6a0b-4b9e-8d57-0a3b8a1f6c01";
  EXPECT_FALSE(QRDHelper::HasCover(*song));
  // The id alone wasn't enough above; a cover also needs this switch.
  peer.bridge().UseKVB = true;
  ASSERT_TRUE(QRDHelper::HasCover(*song));
  peer.service->special = [&](const HttpPeer::Asked&) {
    Music::QRD::SingleSongResponse info;
    info.id = song->qrdID;
    info.contents = {{.id = "c", .content_url = "cover.png", .slot_id = QRDHelper::SONG_CARD_BG_SlotID_ZQ}};
    return HttpPeer::Answer{.body = WriteJson(info).Dump()};
  };
  int told = 0;
  peer.bridge().LendCover(song, [&] { ++told; });
  // This call comes before the first is answered and has to join its wait: both callbacks run, but
  // the peer is asked once.
  peer.bridge().LendCover(song, [&] { ++told; });
  EXPECT_TRUE(peer.service->app.runUntil([&] { return told == 2; }));
  EXPECT_TRUE(song->coverUrl.starts_with("file://"));
  EXPECT_EQ(peer.service->paths.size(), 1u);
}

TEST(ContentBridge, ShowsItsCoversWithTheirSongsAlone) {
  BridgedPeer peer(0);
  peer.bridge().UseKVB = true;
  const auto song = std::make_shared<ConfigSongDataItem>(), other = std::make_shared<ConfigSongDataItem>();
  song->qrdID = "5f0c3c0e-6a0b-4b9e-8d57-0a3b8a1f6c01";
  peer.service->special = [&](const HttpPeer::Asked& asked) {
    if (asked.path == "/cover.png") return HttpPeer::Answer{.body = WhitePng()};
    Music::QRD::SingleSongResponse info;
    info.id = song->qrdID;
    info.contents = {{.id = "c",
                      .content_url = peer.service->peer.Url("/cover.png"),
                      .slot_id = QRDHelper::SONG_CARD_BG_SlotID_ZQ}};
    return HttpPeer::Answer{.body = WriteJson(info).Dump(), .delay = 0.2};
  };
  TestApp& app = peer.service->app;
  SongCover& cover = SceneObject::Make("Cover").Add<SongCover>();
  cover.Show(song);
  // Waits until the first song's request is out, so that its answer, held back for 0.2 seconds,
  // arrives when the other song is already on show.
  ASSERT_TRUE(app.runUntil([&] { return !peer.service->paths.empty(); }));
  cover.Show(other);
  // The late answer isn't lost: it fills the first song's coverUrl, though nothing is drawn until
  // that song is shown again.
  ASSERT_TRUE(app.runUntil([&] { return !song->coverUrl.empty(); }));
  app.run(1);
  EXPECT_FALSE(cover.sprite) << "it came for another song";
  cover.Show(song);
  EXPECT_TRUE(app.runUntil([&] { return bool(cover.sprite); }));
}

TEST(ContentBridge, LoadsSoundsSideBySide) {
  MakeGameContent();
  TestApp app;
  std::string told;
  const auto fail = [&](const std::string& error) { told += error + "|"; };
  const auto take = [&](const Ref<AudioClip>& clip) { told += clip->length() > 10 ? "sound|" : "short|"; };
  QRDHelper::GetAudioData("", fail, take);
  // The length is needed: without it the text would end at the zero byte and be just "a".
  QRDHelper::GetAudioData(std::string("a\0b", 3), fail, take);
  for (const char* name : {"/songs/ode-to-joy.ogg", "/songs/canon-in-d.ogg"})
    QRDHelper::GetAudioData(ContentFolder() + name, fail, take);
  QRDHelper::GetAudioData("nowhere.ogg", fail, take);
  app.step(30);
  // 8 is the length of "Invalid|", so the compared part ends right behind the second message.
  // Without that word npos + 8 would wrap round to 7, and the comparison would fail.
  EXPECT_EQ(told.substr(0, told.find("Invalid|") + 8), "Null Path|Path is Invalid|");
  // Five calls and five bars: each call reports once, by error or by clip. The missing file's
  // error may come before or after the two sounds, but not between them.
  EXPECT_EQ(std::ranges::count(told, '|'), 5);
  EXPECT_NE(told.find("sound|sound|"), told.npos);
}

TEST(ContentBridge, BeginsTheTracesThatTheSettingsAskFor) {
  const std::string folder = testing::TempDir() + "content_traces";
  DeleteFolder(folder);
  // Both sessions use one folder. The first begins with loading_screen traced and shop not. The
  // settings it then receives work at once and are what the second begins with, so there it is the
  // other way round.
  for (int run = 0; run < 2; ++run) {
    TestApp app({.dataFolder = folder});
    const auto isBegun = [](const char* name) {
      return QRDHelper::Instance()->CreateActivity(name) != nullptr;
    };
    EXPECT_EQ(isBegun("loading_screen"), run == 0);
    EXPECT_EQ(isBegun("shop"), run == 1);
    EXPECT_FALSE(isBegun("home"));
    QRDHelper::Instance()->UpdateObservability({true, {{"shop", 100}, {"home", 0}}});
    EXPECT_TRUE(isBegun("shop"));
    EXPECT_FALSE(isBegun("home"));
    EXPECT_FALSE(QRDHelper::Instance()->CreateChildActivity("song", nullptr));
  }
  DeleteFolder(folder);
}

namespace {

// The list of the discovery tab, as it would open on the player's tap.
struct ListedSongs : BridgedPeer {
  // The base class has already started the app, so scene objects can be made here.
  explicit ListedSongs(int newSongs) : BridgedPeer(newSongs) {
    SceneObject::Make("Camera").Add<Camera>();
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    SceneObject& tab = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Discovery"), &canvas);
    list = *tab.GetInChildren<SongListDiscovery>(true);
    // The list can't show while a group above it is switched off, so the whole way up is switched
    // on.
    for (SceneObject* group = &list->object(); group; group = group->parent()) group->SetActive(true);
  }
  // So many songs, and what the list ends with.
  std::string Seen() {
    // Reaching the end brings the next page, so the list is moved there four times. 45 songs at 20
    // a page need three pages; a much longer list would need more rounds.
    for (int i = 0; i < 4; ++i) {
      service->app.run(0.3);
      list->list->MoveTo(list->list->Count() - 1);
    }
    service->app.step(2);
    const SceneObject* const end = list->list->ShownItem(list->list->Count() - 1);
    return std::to_string(list->Songs().data.size()) + " " + (end ? end->name() : "nothing");
  }
  Ref<SongListDiscovery> list;
};

}  // namespace

TEST(ContentList, GrowsPageByPageBelowTheGamesOwnSongs) {
  ListedSongs run(45);
  using List = BackupSongListDiscovery;
  const List jazz{.title = "Jazz", .typePlayed = List::kAlbum, .qrdID = "genre-Jazz"};
  run.list->InitSongs(jazz);
  run.service->app.run(0.3);  // the player leaves after the first page, and comes back
  // Starting again must neither lose nor double the page that had already come.
  run.list->InitSongs(jazz);
  EXPECT_EQ(run.Seen(), "23 ItemSong4");
  // The 23 songs are handed in as data and found again under their genre, so the doubles have to
  // be dropped.
  run.list->InitSongs(
      {.title = "Jazz", .typePlayed = List::kGenre, .data = run.list->Songs().data, .genre = "Jazz"});
  EXPECT_EQ(run.Seen(), "23 ItemSong4") << "each song stands there once";
  run.list->InitSongs({.title = "Ada", .typePlayed = List::kArtist, .qrdID = "ada"});
  EXPECT_EQ(run.Seen(), "45 ItemSong4");

  run.GoOffline();
  run.list->InitSongs({.title = "Jazz", .typePlayed = List::kGenre, .genre = "Jazz"});
  EXPECT_EQ(run.Seen(), "23 MoreFailed") << "they were found before";
  // This album wasn't opened before, so there is nothing to fall back on as there was for Jazz.
  run.list->InitSongs({.title = "Folk", .typePlayed = List::kAlbum, .qrdID = "genre-Folk"});
  EXPECT_EQ(run.Seen(), "0 MoreFailed");
  // An empty function leaves the answers to the library again.
  run.service->special = {};
  run.list->OnTryAgain();
  EXPECT_EQ(run.Seen(), "22 ItemSong4");

  // The peer would answer now; it is the missing network that ends these lists with MoreFailed.
  SetReachability(Reachability::None);
  run.list->InitSongs({.title = "Eve", .typePlayed = List::kArtist, .qrdID = "eve"});
  EXPECT_EQ(run.Seen(), "0 MoreFailed");
  run.list->InitSongs({.title = "Jazz", .typePlayed = List::kGenre, .genre = "Jazz"});
  EXPECT_EQ(run.Seen(), "23 MoreFailed");
}

TEST(ContentList, KeepsAnArtistsSongsWhoseNextPageFails) {
  ListedSongs run(45);
  const BackupSongListDiscovery ada{
      .title = "Ada", .typePlayed = BackupSongListDiscovery::kArtist, .qrdID = "ada"};
  run.list->InitSongs(ada);
  run.service->app.run(0.3);  // its first page
  run.GoOffline();
  run.list->InitSongs(ada);
  EXPECT_EQ(run.Seen(), "20 MoreFailed");
  run.service->special = {};
  // The new try goes on behind the 20 songs already there, and the list ends at 45 without
  // repeating them.
  run.list->OnTryAgain();
  EXPECT_EQ(run.Seen(), "45 ItemSong4");
}

TEST(ContentList, APageTakesNobodyAlongWhoTouchesTheEndOfTheLast) {
  ListedSongs run(45);
  run.list->InitSongs({.title = "Ada", .typePlayed = BackupSongListDiscovery::kArtist, .qrdID = "ada"});
  run.service->app.step();
  // The finger goes down after a single step and stays down while songs arrive. The list has to
  // grow beneath it and still stand at its first entry.
  FingerDown(1, Camera::Main()->ToScreen(run.list->list->object().Position()).XY());
  run.service->app.run(0.3);
  EXPECT_GT(run.list->Songs().data.size(), 10u);
  EXPECT_EQ(run.list->list->FirstShown(), 0);
}

TEST(ContentList, OffersAnotherTryAndStillTakesWhatASlowServiceSays) {
  ListedSongs run(5);
  run.service->special = [&](const HttpPeer::Asked& asked) {
    HttpPeer::Answer answer = run.service->library->Answer(asked);
    answer.delay = 20;
    return answer;
  };
  run.list->InitSongs(
      {.title = "Jazz", .typePlayed = BackupSongListDiscovery::kAlbum, .qrdID = "genre-Jazz"});
  // The answer takes 20 seconds, but the list stops waiting earlier: after these 15.5 and the 1.2
  // that Seen() runs, it offers another try. The request stays open, and 5 seconds later songs 1,
  // 3 and 5 still come in without OnTryAgain.
  run.service->app.run(15.5);
  EXPECT_EQ(run.Seen(), "0 MoreFailed");
  run.service->app.run(5);
  EXPECT_EQ(run.Seen(), "3 ItemSong4");
}
