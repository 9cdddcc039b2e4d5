// What the client asks about songs, and how their files arrive.

#include <gmock/gmock.h>

#include "bridge/qrd_helper.h"
#include "content/content_peer.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "game_content.h"
#include "services/local_sink.h"

using namespace Music::QRD;
using testing::ElementsAre;

namespace {

SearchSongResponse PageOf(const std::vector<std::string>& ids) {
  SearchSongResponse page;
  for (const std::string& id : ids) page.data.emplace_back().id = id;
  page.total = int(ids.size());
  return page;
}

// The answer of an operation, once it is there.
template <class T>
struct Awaited {
  std::optional<SdkResponse<T>> answer;
  GameService::Answered<T> Take() {
    // The callback holds this, so an Awaited must stay where it is until its operation has
    // answered.
    return [this](const SdkResponse<T>& said) {
      // The optional tells a second call from the first; an operation owes its caller exactly one
      // answer.
      EXPECT_FALSE(answer) << "answered twice";
      answer = said;
    };
  }
  const SdkResponse<T>& In(TestApp& app, double seconds = 10) {
    EXPECT_TRUE(app.runUntil([this] { return answer.has_value(); }, seconds));
    // If the time runs out, the test has failed already. An empty answer is put in so that the
    // reference is valid and the remaining checks can run.
    if (!answer) answer.emplace();
    return *answer;
  }
};

SdkResponse<SearchSongResponse> Search(ContentPeer& service, SearchSongRequest request) {
  Awaited<SearchSongResponse> got;
  service.session().GetSearchSong(std::move(request), got.Take());
  // In returns a reference into the local got, and the return type makes a copy of it before got
  // is destroyed.
  return got.In(service.app);
}
std::vector<std::string> IdsOf(const SearchSongResponse& page) {
  std::vector<std::string> ids;
  for (const SongData& song : page.data) ids.push_back(song.id);
  return ids;
}

}  // namespace

TEST(ContentSongs, SendOnlyWhatASearchIsAbout) {
  ContentPeer service;
  service.SignIn();
  std::string asked;
  service.special = [&](const HttpPeer::Asked& question) {
    // Keeps what follows the question mark. Without one, find gives npos, and npos + 1 is 0, so
    // the whole path is compared and the difference shows in the failure.
    asked = question.path.substr(question.path.find('?') + 1);
    return HttpPeer::Answer{.body = "{}"};
  };
  using Action = QRDSearchAction;
  const std::string rest = "only_playlist=false&language=en-US&limit=50";
  // The defaults are sent even if nobody set them, and Limit(0) is sent as 0, not taken for unset.
  // A sort type of None leaves out sort_type. The order of the parameters is checked too, as the
  // whole text is compared.
  const struct {
    std::function<void(Action&)> set;
    std::string query;
  } cases[] = {
      {[](Action&) {}, rest},
      {[](Action& a) { a.Keyword("a b").Type(QRDSearchType::GENRE); },
       "keyword=a%20b&type=music_genres&" + rest},
      {[](Action& a) { a.SortBy(QRDSortBy::NAME, Sort_Type::None); }, "sort_by=name&" + rest},
      {[](Action& a) { a.SortBy_SongParam(Sort_Type::DESC, "bpm"); },
       "sort_by=song_params.bpm&sort_type=DESC&" + rest},
      {[](Action& a) { a.InPlaylist("p").IsOnlyPlaylist(true).PageToken("t").Limit(0); },
       "playlist=p&page_token=t&only_playlist=true&language=en-US&limit=0"},
      {[](Action& a) {
         a.SongIds({"x", "y"}).Where("w").OrderBy("o").ExtraFields("e");
       },
       "only_playlist=false&id_list=x%2Cy&language=en-US&limit=50&where=w&order_by=o&extra_fields=e"}};
  for (const auto& each : cases) {
    bool isAnswered = false;
    QRDSearchAction action(service.sdk(), {});
    each.set(action);
    action.OnSuccess([&](const SearchSongResponse&) { isAnswered = true; }).Run();
    service.app.runUntil([&] { return isAnswered; });
    EXPECT_EQ(asked, each.query);
  }
  Awaited<ArtistResponse> artists;
  service.session().SearchArtist({.type = SearchArtistType::Popularity, .from = 10, .to = 90},
                                 artists.Take());
  EXPECT_TRUE(artists.In(service.app).IsSuccess());
  // Decoded, this reads popularity>=10,popularity<=90: both ends of the range go into one
  // parameter, with a comma between them.
  EXPECT_EQ(asked, "popularity=popularity%3E%3D10%2Cpopularity%3C%3D90&language=en-US&limit=50");
}

TEST(ContentSongs, KeepAPlaylistForTheTimeWithoutAService) {
  ContentPeer service;
  // Without a sign-in, and with nothing kept yet, there is no page to fall back on.
  EXPECT_EQ(Search(service, {.playlistId = "list"}).code, ResultCode::InvalidAccessKey);
  service.SignIn();
  service.special = [](const HttpPeer::Asked&) {
    return HttpPeer::Answer{.body = WriteJson(PageOf({"x", "z", "y"})).Dump()};
  };
  // The service sends x, z, y. The songs asked for are put in the order of the request, y before
  // x, and z, which nobody asked for, comes before them.
  EXPECT_THAT(IdsOf(Search(service, {.songIds = {"y", "x"}}).Data), ElementsAre("z", "y", "x"));
  Search(service, {.playlistId = "list"});
  Search(service, {.playlistId = "../list"});
  // Gives the pages time to be written, since the next checks rely on the kept one.
  service.app.run(0.3);

  service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 500, .body = "<html>"}; };
  const auto kept = Search(service, {.playlistId = "list"});
  EXPECT_EQ(kept.code, ResultCode::Success);
  EXPECT_THAT(IdsOf(kept.Data), ElementsAre("x", "z", "y"));
  // None of these may be answered from what was kept: a later page, an id that leads out of the
  // folder, and a search within the playlist, whose result would differ from the whole list.
  for (const SearchSongRequest& other :
       {SearchSongRequest{.playlistId = "list", .pageToken = "2"}, SearchSongRequest{.playlistId = "../list"},
        SearchSongRequest{.keyword = "x", .playlistId = "list"}})
    EXPECT_EQ(Search(service, other).code, ResultCode::NullResponseData);
  // A page from somebody else's network comes with status 200. As it is no JSON it counts as no
  // answer, so the playlist is again taken from what was kept.
  service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = "Welcome to our hotel"}; };
  EXPECT_TRUE(Search(service, {.playlistId = "list"}).IsSuccess());
  EXPECT_FALSE(Search(service, {.keyword = "x"}).IsSuccess());
}

TEST(ContentSongs, TakeParametersFromAfar) {
  ContentPeer service;
  service.SignIn();
  service.special = [](const HttpPeer::Asked&) {
    SearchSongResponse page = PageOf({"x", "y"});
    for (SongData& song : page.data) song.song_params = {{"bpm", "100"}};
    return HttpPeer::Answer{.body = WriteJson(page).Dump()};
  };
  // The cases build on each other, as a table that is refused leaves the one before it in force;
  // the last two therefore expect the values of the second. In the first, qrd_id_v3 names the
  // song, so the row belongs to x and the older qrd_id becomes an ordinary parameter with the
  // value "y". The last is refused because "id" is no heading for song ids.
  const struct {
    std::string table, bpmOfX, lastOfX;
  } cases[] = {{"qrd_id,bpm,qrd_id_v3\ny,120,x\r\n\n", "120", "y"},  // the newer ids win
               {"qrd_id\tbpm\tkey\nx\t130\tG", "130", "G"},
               {"bpm\tqrd_id\n140\tx\n150", "130", "G"},  // a short line: the table before it stays
               {"bpm\tid\n140\tx", "130", "G"}};
  for (const auto& each : cases) {
    service.session().SetOverrideData(each.table, Delimiter::Auto);
    const SearchSongResponse page = Search(service, {}).Data;
    ASSERT_EQ(page.data.size(), 2u);
    // The song had a bpm already, so the new one takes its place at the front; parameters it
    // didn't have are added at the end.
    EXPECT_EQ(page.data[0].song_params[0].value, each.bpmOfX) << each.table;
    EXPECT_EQ(page.data[0].song_params.back().value, each.lastOfX) << each.table;
    EXPECT_EQ(page.data[1].song_params.size(), 1u);
    // The first table has y in its older id column, but that must not change the song y, which
    // keeps its own 100.
    EXPECT_EQ(page.data[1].song_params[0].value, "100");
  }
}

TEST(ContentSongs, TakeParametersFromJsonToo) {
  const auto changes = SongOverrides::ReadFromJson(
      R"({"configs": [{"id": "x", "song_params": [{"key": "bpm", "value": "90"}]},
                      {"id": "x", "song_params": [{"key": "bpm", "value": "95"}]}]})");
  ASSERT_TRUE(changes);
  // Two entries for one id count as one song, and the later value, 95, wins.
  EXPECT_EQ(changes->SongCount(), 1u);
  std::vector<SongData> songs(2);
  songs[0].id = "x";
  songs[0].song_params = {{"bpm", "100"}};
  // One of the two songs is changed; the other has no id and so matches nothing.
  EXPECT_EQ(changes->Apply(songs), 1);
  EXPECT_EQ(songs[0].song_params[0].value, "95");
  EXPECT_FALSE(SongOverrides::ReadFromJson("half {"));
}

// ---- Files

namespace {

// A service with one song, and a second address for its files.
struct DeliveringPeer {
  DeliveringPeer() {
    // The second address is put into the environment before the app is made, so that it is there
    // whenever the client looks for it.
    setenv("BRASSWICK_contentBackupUrl", backup.Url("/backup/").c_str(), 1);
    service.emplace();
    service->SignIn();
    song.id = "song";
    song.contents = std::vector<Content>{{.id = "c1", .content_url = "a/tune.bin", .slot_id = "sound"},
                                         {.id = "c2", .content_url = "b/tune.bin", .slot_id = "preview"}};
    // Set after SignIn, which needs the library's real answers. From here on anything that doesn't
    // ask for a song counts as a try to fetch the file.
    service->special = [this](const HttpPeer::Asked& asked) {
      if (asked.path.starts_with("/v4/song/")) return HttpPeer::Answer{.body = WriteJson(song).Dump()};
      ++mainTries;
      return media;
    };
    backup.Answers([this](const HttpPeer::Asked&) { return ++backupTries, second; });
  }
  // The environment belongs to the whole process, so the address would otherwise reach the tests
  // that follow.
  ~DeliveringPeer() { unsetenv("BRASSWICK_contentBackupUrl"); }
  SdkResponse<DownloadInfo> Get(const char* slot = "sound", const char* content = "", double seconds = 10,
                                const char* id = "song") {
    Awaited<DownloadInfo> got;
    // Cleared for each download, so that shares holds the progress of the latest one alone.
    shares.clear();
    auto* delivery = service->session().object().Get<SongDelivery>();
    delivery->DownloadContent(slot, id, content, got.Take(),
                              [this](float share) { shares.push_back(share); });
    return got.In(service->app, seconds);
  }

  HttpPeer backup;
  std::optional<ContentPeer> service;
  SingleSongResponse song;
  HttpPeer::Answer media{.body = "main"}, second{.body = "second"};
  int mainTries = 0, backupTries = 0;
  std::vector<float> shares;
};

}  // namespace

TEST(SongDelivery, FetchesAFileOnceAndFindsItAgain) {
  DeliveringPeer peer;
  const auto fetched = peer.Get();
  EXPECT_EQ(fetched.Data.bytes, "main");
  EXPECT_TRUE(fetched.Data.url.ends_with("/media/a/tune.bin"));
  // The second time the file comes from the device: the address is a fixed text, the time is 0,
  // and the count of requests stays at 1.
  const auto kept = peer.Get();
  EXPECT_EQ(kept.Data.url, "LocalCache - NA");
  EXPECT_EQ(kept.Data.downloadedTime, 0);
  EXPECT_EQ(peer.mainTries, 1);

  // Both addresses end in tune.bin. If that name alone decided where a file is kept, one slot
  // would be given the other's bytes.
  peer.media.body = "other";  // of the same name, for another slot
  EXPECT_EQ(peer.Get("preview").Data.bytes, "other");
  EXPECT_EQ(peer.Get("sound").Data.bytes, "main");
  // The content c2 exists but belongs to the slot "preview", so slot and content have to match
  // together.
  EXPECT_EQ(peer.Get("sound", "c2").code, ResultCode::ContentNotFound);

  // None of these addresses ends in a name under which a file could be stored: "a/.." would even
  // lead to the folder above.
  for (const char* name : {"a/..", "a/", ""}) {
    peer.song.contents->at(0) = {.id = "new", .content_url = name, .slot_id = "sound"};
    peer.service->session().Init(kTestKeys.content, {});  // forgets the song
    peer.service->app.run(0.2);
    EXPECT_EQ(peer.Get().code, ResultCode::InvalidUrl) << name;
  }
}

TEST(SongDelivery, NeedsNoNetworkForWhatShips) {
  MakeGameContent();
  DeliveringPeer peer;
  peer.song.id = "5f0c3c0e-6a0b-4b9e-8d57-0a3b8a1f6c01";
  peer.song.contents =
      std::vector<Content>{{.id = "c1", .content_url = "a/tune.bin", .slot_id = QRDHelper::LEVELDATA_SlotID}};
  const auto notes = peer.Get(QRDHelper::LEVELDATA_SlotID, "", 10, peer.song.id.c_str());
  EXPECT_EQ(notes.Data.url, "Embed File");
  // MThd opens each standard MIDI file, so these are really the notes and not one of the peer's
  // answers.
  EXPECT_TRUE(notes.Data.bytes.starts_with("MThd"));
  // With the service failing and nothing kept from an earlier answer, the 50 songs must come from
  // the playlist in the game's own content.
  peer.service->special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 500}; };
  EXPECT_EQ(Search(*peer.service, {.playlistId = "genre-Classical"}).Data.data.size(), 50u);
  // The handler set above doesn't count its requests, so this speaks for the notes: they were
  // found without asking for a file.
  EXPECT_EQ(peer.mainTries, 0);
}

TEST(SongDelivery, TriesTheSecondAddressWhenTheFirstIsDead) {
  DeliveringPeer peer;
  peer.media = {.status = 503, .body = "busy"};
  const auto fetched = peer.Get();
  EXPECT_EQ(fetched.Data.bytes, "second");
  // The main address gets three tries before the second one gets its first.
  EXPECT_EQ(peer.mainTries, 3);
  // The failed tries must not show in the progress, or a bar would run to its end and start again.
  EXPECT_EQ(peer.shares, std::vector<float>{1});
  const SinkRecord told = localSink().last("qrd_download_content_success");
  EXPECT_EQ(std::ranges::find(told.params, "retry_time", &Orvane::Utils::Param::name)->value.ToText(), "1");

  peer.second = peer.media;
  peer.backupTries = 0;
  // "preview" is used because "sound" now lies on the device and would be found there without a
  // request.
  EXPECT_EQ(peer.Get("preview").code, ResultCode::DownloadFailure);
  EXPECT_EQ(peer.backupTries, 2);
  // The body of a 503 is no song. If it were stored, later calls would take it for the real file.
  EXPECT_FALSE(FileExists(Utils::ToSavablePath("c2-tune.bin")));

  peer.media = {.body = "much too slow", .stallAfter = 4};  // ends after 45 s, a silent one after 15
  peer.second = {.body = "late", .delay = 1000};
  const double begin = Time().RealTime();
  const auto slow = peer.Get("preview", "", 200);
  EXPECT_EQ(slow.code, ResultCode::DownloadTimeOut);
  // Three tries of 45 s at the main address and two of 15 s at the second make 135 + 30 = 165 s,
  // which is why Get is allowed 200 s here.
  EXPECT_NEAR(Time().RealTime() - begin, 3 * 45 + 2 * 15, 2);
  EXPECT_FALSE(FileExists(Utils::ToSavablePath("c2-tune.bin")));
}

TEST(SongDelivery, TwoWhoWantOneFileShareIt) {
  DeliveringPeer peer;
  // The delay keeps the first download under way while the second is asked for; without it the
  // second might just find the finished file.
  peer.media.delay = 1;
  Awaited<DownloadInfo> first, second;
  auto* delivery = peer.service->session().object().Get<SongDelivery>();
  delivery->DownloadContent("sound", "song", "", first.Take(), {});
  delivery->DownloadContent("sound", "song", "", second.Take(), {});
  EXPECT_EQ(first.In(peer.service->app).Data.bytes, "main");
  EXPECT_EQ(second.In(peer.service->app).Data.bytes, "main");
  EXPECT_EQ(peer.mainTries, 1);
}

TEST(SongDelivery, ShowsNoFileBeforeItIsWhole) {
  DeliveringPeer peer;
  // Five of the nine bytes arrive and then nothing more, so after a second the download is still
  // open.
  peer.media = {.body = "half of it", .stallAfter = 5};
  Awaited<DownloadInfo> answer;
  auto* delivery = peer.service->session().object().Get<SongDelivery>();
  delivery->DownloadContent("sound", "song", "", answer.Take(), {});
  peer.service->app.run(1);
  EXPECT_EQ(peer.mainTries, 1);
  // A part of a file under its final name would be taken for the whole one at the next start, so
  // that name may appear only when all of it is there.
  EXPECT_FALSE(FileExists(Utils::ToSavablePath("tune.bin"))) << "the game may end now";
}

TEST(SongDelivery, LeavesASongAloneThatNeedsANetwork) {
  DeliveringPeer peer;
  peer.song.disable_offline_cache = true;
  peer.Get();
  peer.Get();
  EXPECT_EQ(peer.mainTries, 2);  // what lies on the device doesn't count
  peer.service->session().SetMediaBaseUrl("https://media.example.com/");
  SetReachability(Reachability::None);
  // The file has been fetched twice by now, yet without a network the song is refused: its licence
  // doesn't allow playing it from the device.
  EXPECT_EQ(peer.Get().code, ResultCode::LicenseOfflineRestriction);
}
