/*
 * Drives the playlist manager the way a player does: lists are made, changed, kept over a restart,
 * sent as text, shared and played through. Most tests begin with a PlaylistRun, whose manager
 * works on the test player's profile. Exported text is JSON around a packed and encoded playlist,
 * and the same text is what gets uploaded for sharing. Autoplay is a conversation of its own:
 * GetFirstAutoplaySong sets the list up, and GetNextAutoplaySong then goes on from there.
 */
#include <gmock/gmock.h>

#include "config/text/localization.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/net/http.h"
#include "playerdata/cloud/firebase_storage_service.h"
#include "playlists/model/compressed_playlist.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/playlists.h"
#include "services/local_sink.h"
#include "session/global_service.h"

using namespace Orvane::Playlist;
using testing::ElementsAre;

namespace {

using Ids = std::vector<std::string>;

// Builds the text that ImportPlaylist reads: the playlist's JSON is deflated, written as base64
// and set beside a version. The cases can thus spoil the inner JSON while the wrapping stays good.
std::string Packed(const std::string& json, int version = 1) {
  return Json::Object({{"Version", version}, {"Data", ToBase64(Pack(json, Packing::Deflate))}}).Dump();
}

std::vector<std::string> Names(const PlaylistManager::Lists& lists) {
  std::vector<std::string> names;
  for (const auto& list : lists) names.push_back(list->name);
  return names;
}

}  // namespace

TEST(Playlists, AreRefusedWithAReason) {
  PlaylistRun run;
  // A name of 32 characters is the longest allowed; the next check goes one over.
  const std::string id = run.Add(std::string(32, 'n'));
  EXPECT_FALSE(id.empty());
  EXPECT_EQ(run.lists.AddPlaylist({.name = std::string(33, 'n')}).error,
            "Name must not exceed 32 characters long.");
  // Blanks alone count as no name.
  EXPECT_EQ(run.lists.AddPlaylist({.name = "   "}).error, "Name must not be empty.");
  EXPECT_FALSE(run.lists.RenamePlaylist("nobody", "New", run.error));
  EXPECT_EQ(run.error, "Playlist does not exist.");

  while (run.lists.Count() < 100) ASSERT_FALSE(run.Add("One more").empty());
  // The loop above has brought the count to exactly 100, the favourites among them.
  EXPECT_EQ(run.lists.AddPlaylist({.name = "Too many"}).error, "You can't have more than 100 playlists.");
  // The event reaches the sink only with a step of the app.
  run.app.step();
  EXPECT_EQ(localSink().records({.name = "add_playlist_limit_reached", .sink = "analytics"}).size(), 1u);
  // The limit is on adding; a full set of lists can still be changed.
  EXPECT_TRUE(run.lists.RenamePlaylist(id, "Renamed", run.error));
}

TEST(Playlists, ComeBackAsTheyWere) {
  PlaylistRun run;
  const std::string old = run.Add("Old", {"c1", "c2"});
  // A second between the two makes "New" the younger list, which puts it before "Old" further
  // down. Songs added to "Old" later don't lift it.
  run.app.run(1);
  run.Add("New");
  EXPECT_TRUE(run.lists.AddSongToPlaylist(old, "c3"));
  // A song stands in a list once, and an empty id is no song; both calls report that nothing was
  // added.
  EXPECT_FALSE(run.lists.AddSongToPlaylist(old, "c3"));
  EXPECT_FALSE(run.lists.AddSongToPlaylist(old, ""));
  EXPECT_TRUE(run.lists.RemoveSongFromPlaylist(old, "c1"));
  Profile().SetFavorite(run.songs[5], true, "card");
  // Favourites are marked in the profile, not in the list, so the app gets two steps to bring c5
  // over before it restarts.
  run.app.step(2);
  const std::string favorites = run.lists.GetFavorites()->id;

  run.app.restart();
  run.songs.Fill();
  // The songs are filled in again first, then the manager loads from the profile. run.lists was
  // bound before the restart, so the test goes on with the reference returned here.
  PlaylistManager& again = PlaylistRun::Begin();
  EXPECT_THAT(Names(again.Playlists()), ElementsAre("My Favorites", "New", "Old"));
  EXPECT_EQ(again.GetPlaylistById(old)->songIds, (Ids{"c2", "c3"}));
  EXPECT_EQ(again.GetFavorites()->songIds, Ids{"c5"});
  // The favourites must come back as the same list and not as a fresh one with the same songs.
  EXPECT_EQ(again.GetFavorites()->id, favorites);
  // The name of the favourites is a text of the game, so it follows the language, whereas names
  // given by players stay.
  Localization::Load("Key\tEnglish\tJapanese\n1418\tMy Favorites\tお気に入り\n");
  Localization::SetLanguage("Japanese");
  run.app.step(2);
  EXPECT_EQ(again.GetFavorites()->name, "お気に入り");
}

TEST(Playlists, OfTheGameStandApartAndAreNotKept) {
  PlaylistRun run;
  ConfigPersistentPlaylist table;
  // Four lines follow the header, one of them blank, and two lists come of them. The literal is
  // cut before the "e" because a hex escape takes in every hex digit that follows, and "e" is one.
  table.ManualParse(
      "head\n1\tSoir\xC3\xA9"
      "e\tc1;;c2\t7\tjar:a.png\tjar:aw.png\r\nx\tShort\n\n3\tNever\tc1\t1\ta\tb\n");
  const size_t before = run.lists.PersistentPlaylists().size();
  run.lists.InitPersistentPlaylists(std::move(table));
  const auto shipped = run.lists.PersistentPlaylists();
  ASSERT_EQ(shipped.size(), before + 2);
  // The accented letter is two bytes long but turns into a single question mark.
  EXPECT_EQ(shipped[before]->name, "Soir?e");
  // The empty entry between the two semicolons is kept here, while ImportPlaylist drops such
  // entries.
  EXPECT_EQ(shipped[before]->songIds, (Ids{"c1", "", "c2"}));
  // The game's lists add nothing to the player's count, and so take nothing from the limit of 100,
  // nor do they enter the profile that is saved.
  EXPECT_EQ(run.lists.Count(), 1);  // the favourites
  EXPECT_TRUE(Profile().playlists.empty());
}

TEST(Playlists, TravelAsAText) {
  PlaylistRun run;
  const std::string id = run.Add("Ré \"1\"", {"c2", "c1"});
  const auto copy = run.lists.ImportPlaylist(run.lists.ExportPlaylist(id));
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->name, "Ré \"1\"");
  EXPECT_EQ(copy->songIds, (Ids{"c2", "c1"}));
  EXPECT_EQ(copy->iconUrl, "jar:a.png");
  // An import is only read and not yet added, so it has no id.
  EXPECT_EQ(copy->id, "");
  EXPECT_EQ(run.lists.ExportPlaylist("nobody"), "");

  // Breaks off inside the value of iconUrl; each case that uses it supplies the rest. Its empty
  // and its repeated song id are there to be dropped.
  const std::string face = R"({"name":"N","songIds":["c1","","c1","c2"],"iconUrl":")";
  // Versions 0 and 2 are read as well as 1. A web address is kept as the icon, but a jar path to
  // something that is no icon gives way to icon 0, as does the index 99, which is past the table
  // of three. Without any icon the text is refused. So are the JSON null, data that is not base64
  // or doesn't unpack, an empty text, and good JSON behind five MiB of blanks.
  const struct {
    std::string text;
    bool isRead;
    // This and iconUrl are looked at only for texts that can be read.
    int iconIndex = 0;
    std::string iconUrl = {};
  } kCases[] = {
      {Packed(face + "https://a.example/b.png\",\"widecardUrl\":null}", 0), true, 0,
       "https://a.example/b.png"},
      {Packed(face + "jar:config/settings.json\",\"widecardUrl\":null}", 2), true, 0, ""},
      {Packed(face + "x\"}"), false},
      {Packed(R"({"name":"N","songIds":["c1","c2"],"iconIndex":2})"), true, 2},
      {Packed(R"({"name":"N","songIds":["c1","c2"],"iconIndex":99})"), true, 0},
      {Packed(R"({"name":"N","songIds":["c1","c2"]})"), false},
      {Packed("null"), false},
      {R"({"Version":1,"Data":"!!!"})", false},
      {R"({"Version":1,"Data":"AAAA"})", false},
      {"", false},
      {Packed(std::string(size_t(5) << 20, ' ') + R"({"name":"N","songIds":["c1","c2"],"iconIndex":0})"),
       false},
  };
  const int before = run.lists.Count();
  for (const auto& one : kCases) {
    const auto read = run.lists.ImportPlaylist(one.text);
    // Only the start of the text is printed, since a packed one can run to thousands of
    // characters.
    ASSERT_EQ(read != nullptr, one.isRead) << one.text.substr(0, 99);
    if (!read) continue;
    EXPECT_EQ(read->songIds, (Ids{"c1", "c2"}));
    EXPECT_EQ(read->iconIndex, one.iconIndex);
    EXPECT_EQ(read->iconUrl, one.iconUrl);
  }
  // Reading eleven texts, good or bad, must leave the player's own lists alone.
  EXPECT_EQ(run.lists.Count(), before);
}

TEST(Playlists, AreSharedByTheirOwnIdsOnly) {
  PlaylistRun run;
  const std::string id = run.Add("Shared", {"c1"});
  FirebaseStorageService::UploadPlaylist(id, run.lists.ExportPlaylist(id));
  // Besides the true id there are a path that climbs out of its folder, a text as long as an id
  // but ending in a slash, and a well-formed id that nobody uploaded.
  for (const auto& [wanted, name] : {std::pair(id, "Shared"),
                                     {"../settings", ""},
                                     {id.substr(1) + "/", ""},
                                     {"00000000-0000-4000-8000-000000000000", ""}}) {
    // Stays without a value until the callback comes, which tells "no answer yet" from "no such
    // list", the empty string. The callback writes here by reference, so it has to come within the
    // two steps below.
    std::optional<std::string> got;
    run.lists.C_DownloadPlaylist(wanted, [&](PlaylistManager::List list) { got = list ? list->name : ""; });
    EXPECT_FALSE(got);
    run.app.step(2);
    // An optional without a value equals no string, so a callback that never comes fails here as
    // well.
    EXPECT_EQ(got, name) << wanted;
  }
}

TEST(Playlists, KeepWhatIsUpNextWhileAnotherSongIsPlayed) {
  PlaylistRun run;
  for (const SongRow& song : run.songs.rows) song->urlNoteData = song->urlAudioFile = "jar:songs/any";
  const auto& rows = run.songs.rows;
  // Plays a song and asks what follows. The current song has to be set first, because the manager
  // goes on only once the song it had up next is the one being played.
  const auto nextAfter = [&run](const SongRow& played) {
    GlobalService::Instance()->SetCurrentSongPlay(played);
    return run.lists.GetNextAutoplaySong();
  };
  for (const bool isShuffled : {false, true}) {
    run.lists.updateShufflePlaylist("P", isShuffled);
    const SongRow first = run.lists.GetFirstAutoplaySong("P", {rows[0], rows[1], rows[2]});
    const SongRow second = nextAfter(first);
    // Song 5 isn't in the list, so playing it must not use up the second song.
    EXPECT_EQ(nextAfter(rows[4]), second) << "out of a popup";
    const SongRow third = nextAfter(second);
    // Compared as sets since the shuffled order is open: three different songs, and exactly the
    // three given. After the last one the list ends and doesn't begin again.
    EXPECT_EQ((std::set{first, second, third}), (std::set{rows[0], rows[1], rows[2]}));
    EXPECT_EQ(nextAfter(third), nullptr);
  }
}

TEST(Playlists, PlayNonstopWhatIsOpenAndAtHand) {
  PlaylistRun run;
  PlaylistManager& lists = run.lists;
  // Offline, a song counts as at hand only if its files are on the device.
  SetReachability(Reachability::None);
  for (const SongRow& song : run.songs.rows) song->urlNoteData = song->urlAudioFile = "jar:songs/any";
  // Plays a list to its end and writes down the order. Numbers count from one, rows from zero. No
  // current song is set here, and each call still moves one song on.
  const auto heard = [&](std::vector<int> numbers) {
    PlaylistManager::Songs songs;
    for (const int number : numbers) songs.push_back(run.songs.rows[size_t(number - 1)]);
    std::string order;
    for (SongRow next = lists.GetFirstAutoplaySong("P", songs); next; next = lists.GetNextAutoplaySong())
      order += next->IdToString() + " ";
    return order;
  };
  EXPECT_EQ(heard({1, 2, 3, 4, 5}), "1 2 3 4 5 ");
  // Songs 1 and 3 are now locked by level, and the audio of song 5 is out of reach without a
  // network, which leaves 2 and 4. If no song is left, the first one asked for is already null.
  run.songs.rows[0]->levelUnlock = run.songs.rows[2]->levelUnlock = 9;
  run.songs.rows[4]->urlAudioFile = "http://nobody.invalid/5";
  EXPECT_EQ(heard({1, 2, 3, 4, 5}), "2 4 ");
  EXPECT_EQ(heard({4}), "4 ");
  EXPECT_EQ(heard({1, 3, 5}), "");
  EXPECT_FALSE(lists.IsPlayingPlaylistMode()) << "no song has begun";

  lists.updateShufflePlaylist("P", true);
  std::set<std::string> orders;
  // Songs 2, 4 and 6 can be played, which makes 3! = 6 orders, and forty rounds give each ample
  // chance to turn up.
  for (int i = 0; i < 40; ++i) orders.insert(heard({1, 2, 3, 4, 5, 6}));
  EXPECT_THAT(orders,
              testing::UnorderedElementsAre("2 4 6 ", "2 6 4 ", "4 2 6 ", "4 6 2 ", "6 2 4 ", "6 4 2 "));
  // Shuffling is remembered for each list by name.
  EXPECT_FALSE(lists.IsShuffleModeON("another"));
}

TEST(Playlists, AreToldWithTheirCounts) {
  TestApp app;
  // Both rounds share one app and so one player: each event counts for itself and reads 1, then 2.
  for (int count = 1; count <= 2; ++count) {
    // Leaves only this round's two events to be counted below.
    localSink().clear();
    PlaylistEventTracking::LogNonstopClick(3, "P");
    PlaylistEventTracking::LogCreatePlaylistSuccess("", "P", 2, "discovery");
    app.step();
    const auto sent = localSink().records({.kind = "event", .sink = "analytics"});
    ASSERT_EQ(sent.size(), 2u);
    const Orvane::Utils::Params click = {
        {"no_songs_playlist", 3}, {"playlist_name", "P"}, {"accumulated_count", count}};
    // Only the leading parameters are compared, in their order; others may follow them.
    EXPECT_THAT(std::vector(sent[0].params.begin(), sent[0].params.begin() + 3),
                testing::ElementsAreArray(click));
    const Orvane::Utils::Params made = {{"song_name", ""},
                                        {"playlist_name", "P"},
                                        {"icon", 2},
                                        {"accumulated_count", count},
                                        {"location", "discovery"}};
    EXPECT_THAT(std::vector(sent[1].params.begin(), sent[1].params.begin() + 5),
                testing::ElementsAreArray(made));
  }
}
