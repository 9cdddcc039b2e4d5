// A house that is dressed for a few days, by a file from outside.

#include <gmock/gmock.h>

#include "base/files/file_utilities.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/files/database.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "liveops/party/party_listener.h"
#include "liveops/party/party_manager.h"
#include "liveops/party/party_veil.h"
#include "playerdata/database/sqlite_service.h"
#include "services/remote_source.h"
#include "ui/readable_colour.h"

using namespace LiveOp::PartySystem;

namespace {

// The text in more lands right before "features", so it has to end with a comma.
std::string File(const std::string& features, const std::string& more = "") {
  return R"({"partyID": "ball", "startAt": "2026-01-15T10:00:00", "endAt": "2026-01-15T20:00:00", )" + more +
         R"("features": [)" + features + "]}";
}
constexpr const char* kRoom = R"({"type": "Main_menu", "backgroundUrl": "jar:room/brush2.png"})";

// The game's day is 15 January, 12 o'clock, on a device at +00:00.
struct PartyRun {
  // The app, being a member, already exists when this body runs, but the variable is set before
  // NewRun makes the party manager.
  PartyRun() {
    setenv("BRASSWICK_contentUrl", "http://127.0.0.1/v4", 1);
    NewRun();
  }
  // The environment belongs to the whole process, so without this the address would reach the
  // tests that follow.
  ~PartyRun() { unsetenv("BRASSWICK_contentUrl"); }
  // Has to be called again after each restart of the app, to make the party objects anew. The song
  // pack starts empty, so Albums lists only what parties added.
  void NewRun() {
    SceneObject& parties = SceneObject::Make("Parties");
    parties.Add<PartyManager>(), parties.Add<PartyListener>();
    app.step(2);
    ConfigManager::Instance()->configSongPack = std::make_shared<ConfigSongPack>();
  }
  // The value of PARTY_EVENT is a text that itself holds a JSON array, so the list is written to
  // JSON twice. No files give an empty list, which is not the same as a list that can't be read.
  void Begin(const std::vector<std::string>& files) {
    std::vector<std::string> urls;
    for (const std::string& file : files) urls.push_back(peer.Url("/" + file));
    remoteSource().play.text = Json::Object({{"PARTY_EVENT", WriteJson(urls)}}).Dump();
    BeginAsItIs();
  }
  // Leaves the remote source as the test set it. The clock is a function that looks at clockAhead
  // on each call, so a test can move the time after Init.
  void BeginAsItIs() {
    PartyManager::Instance()->Init([this] { return Time().LocalNow().AddSeconds(clockAhead); });
    app.run(0.5);
  }
  static std::string Albums() {
    std::string ids;
    for (const auto& album : ConfigManager::Instance()->configSongPack->GetSortedPack())
      ids += std::to_string(album->id) + " ";
    return ids;
  }

  // Stays the first member: it is built before the peer and outlives it.
  TestApp app;
  HttpPeer peer;
  double clockAhead = 0;  // seconds
};

}  // namespace

TEST(Party, IsReadWholeOrNotAtAll) {
  TestApp app;
  app.step();
  const struct {
    std::string file;
    int features;  // -1: refused
  } cases[] = {
      {File(""), 0},
      {File(kRoom), 1},
      {File(R"({"TYPE": "Sfx"})"), -1},
      {File(R"({"type": "sfx"})"), -1},
      {File(R"({"type": "Sotd", "countdown": "60"})"), -1},
      {File(std::string(kRoom) + R"(, {"type": "Party"})"), -1},
      {R"({"partyID": "ball"})", -1},
      {R"({"features": []})", -1},
      {R"({"partyID": "ball", "features": [], "startAt": "soon"})", -1},
      {R"({"partyID": "ball" "features": []})", -1},
      {"<html>Log in to the hotel</html>", -1},
  };
  // Counts the refusals expected so far. The log must hold just as many lines after every case, so
  // a refused file is reported once and an accepted one not at all.
  int refused = 0;
  for (const auto& one : cases) {
    const PartyPtr party = Party::ParseFromJSON(one.file);
    EXPECT_EQ(party ? int(party->features.size()) : -1, one.features) << one.file;
    refused += one.features < 0;
    EXPECT_EQ(app.logged("Error parsing party: "), refused);
  }
  // The result is dereferenced unchecked, so the date has to be one that can be read. The ID is a
  // number here, which is taken as well as text.
  const auto day = [](const std::string& when) {
    return Party::ParseFromJSON(R"({"partyID": 7, "features": [], "startAt": ")" + when + "\"}")->startAt;
  };
  const LocalTime noon = LocalTime::Of(2026, 1, 15, 12);
  // 19:00 at +07:00 is 12:00 on this device, whose zone is +00:00.
  EXPECT_EQ(day("2026-01-15T19:00:00+07:00"), noon);
  EXPECT_EQ(day("2026-01-15T12:00:00Z"), noon);
  // A date that is left out is the default LocalTime and no reason to refuse the file.
  EXPECT_EQ(Party::ParseFromJSON(R"({"partyID": 7, "features": []})")->endAt, LocalTime());
}

TEST(Party, FileLeadsNowhereElse) {
  TestApp app;
  app.step();
  const PartyPtr party = Party::ParseFromJSON(File(
      R"({"type": "Ap", "themeBundleName": "../x", "tileBundleName": "JAPAN_01",
          "listBundles": [{"bundleName": "../../x", "targetToReplace": "Bar"}]},
         {"type": "Result", "backgroundUrl": "file:///etc/passwd"})"));
  // Bad names don't refuse the party; they are emptied or stripped one by one, and the good name
  // beside them stays as it was.
  ASSERT_TRUE(party);
  EXPECT_EQ(party->First<APFeature>()->tileBundleName, "JAPAN_01");
  EXPECT_EQ(party->First<APFeature>()->themeBundleName.find('.'), std::string::npos);
  EXPECT_EQ(party->features[0]->listBundles[0]->bundleName, "");
  EXPECT_EQ(party->First<ResultFeature>()->backgroundUrl, "");
  // The name is the last part of the path, without the query, and the encoded space becomes an
  // underscore.
  EXPECT_EQ(PartyCache::UrlToFilename("https://a.example/b/winter%20ball.json?v=2"), "winter_ball.json");
  // Decoded, the last part is "..", which would lead out of the folder, so there is no name at
  // all.
  EXPECT_EQ(PartyCache::UrlToFilename("https://a.example/b/%2E%2E"), "");
}

TEST(Party, PicturesTakeTurns) {
  const auto turn = [](double since, int cycle) {
    const auto turn = AlbumPromoFeature::TurnAt(since, cycle, 3);
    return std::pair(turn.index, turn.left);
  };
  // 150 seconds hold two full turns of 60 and 30 seconds more: the third picture is up, with 30
  // seconds left.
  EXPECT_EQ(turn(150, 60), std::pair(size_t(2), 30.0));
  // A cycle of 0 stays on the first picture, and nothing is divided by it.
  EXPECT_EQ(turn(1000, 0), std::pair(size_t(0), 0.0));
  // So many seconds are about two thousand years, which must be worked out by division and not
  // turn by turn.
  EXPECT_LE(turn(6.4e10, 60).second, 60) << "since the year 1, at once";
}

TEST(Party, BeginsForThoseItIsFor) {
  PartyRun run;
  run.Begin({});
  Database database(SQLiteService::DatabasePath());
  // The table holds one row, which the DELETE among the conditions would remove if it were carried
  // out.
  ASSERT_TRUE(database.Run("CREATE TABLE plays(song); INSERT INTO plays VALUES(5)"));
  // No condition, or a first value of 1, lets the party begin. 0, 2.5, NULL and no row at all
  // don't, nor does a statement that writes. The last one never ends by itself, so the check has
  // to break it off.
  const std::pair<const char*, bool> cases[] = {
      {"", true},
      {"SELECT 1", true},
      {"SELECT count(*) FROM plays WHERE song = 5", true},
      {"SELECT 0", false},
      {"SELECT 2.5", false},
      {"SELECT NULL", false},
      {"SELECT 1 WHERE 0", false},
      {"DELETE FROM plays", false},
      {"WITH RECURSIVE n(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM n) SELECT count(*) FROM n", false},
  };
  for (const auto& [condition, isFor] : cases) {
    const PartyPtr party =
        Party::ParseFromJSON(File("", R"("conditionBegin": ")" + std::string(condition) + "\", "));
    party->CheckCondition();
    EXPECT_EQ(party->GetConditionStatus() == PartyConditionChecker::Status::Success, isFor) << condition;
  }
  ASSERT_TRUE(database.Run("SELECT count(*) FROM plays"));
  // The row is still there after all the conditions.
  EXPECT_EQ(database.rows()[0][0], "1");
}

TEST(Party, HoldsWithoutNetworkAndEndsWithItsList) {
  PartyRun run;
  run.peer.Answers("/ball.json", {.body = File(std::string(kRoom) + R"(,
      {"type": "Result", "backgroundUrl": "jar:room/brush4.png"}, {"type": "Ap", "themeBundleName": "JAPAN_01"},
      {"type": "Loading", "loadingUrl": "jar:room/brush3.png"}, {"type": "CrossPromo"},
      {"type": "Discover_album", "playlistId": "waltzes", "displayNameLocId": "All\tnight"})")});
  // Puts into one text what the party shows at this moment, along with the loading picture, which
  // is kept in the preferences.
  const auto look = [] {
    const PartyListener::Look& now = PartyListener::Current();
    return std::string(now.menu ? "room " : "") + (now.result ? "result " : "") + (now.play ? "play " : "") +
           (now.promotion ? "card " : "") + preferences().GetText("Party_LoadingUrl");
  };
  // Without a network everything returns but the promotion card.
  const std::string all = "room result play card jar:room/brush3.png",
                    offline = "room result play jar:room/brush3.png";
  run.Begin({"ball.json"});
  EXPECT_EQ(look(), all);
  EXPECT_EQ(run.Albums(), "200000 ");
  // The tab in the name has become a space.
  EXPECT_EQ(ConfigManager::Instance()->configSongPack->GetSortedPack()[0]->albumName, "All night");
  EXPECT_TRUE(PartyListener::IsDataCached("jar:room/brush2.png"));

  run.app.restart();
  run.NewRun();
  SetReachability(Reachability::None);
  // The list isn't set anew here, and the party has to come from what the first run kept.
  run.BeginAsItIs();
  EXPECT_EQ(look(), offline);
  EXPECT_EQ(run.Albums(), "200000 ");

  run.app.restart();
  run.NewRun();
  run.Begin({"ball.json"});
  EXPECT_EQ(look(), all);
  EXPECT_EQ(run.Albums(), "200000 ");
  // Three runs have gone by and the peer was asked once.
  EXPECT_EQ(run.peer.asked().size(), 1u) << "its file is kept";

  run.app.restart();
  run.NewRun();
  // The list can be read and no longer names the party, so everything it brought goes, the loading
  // picture in the preferences included.
  run.Begin({});
  EXPECT_EQ(look(), "");
  EXPECT_EQ(run.Albums(), "");
}

TEST(Party, AsksAgainForWhatIsNone) {
  PartyRun run;
  // An answer that isn't a party, such as the login page of a hotel's network, must not be kept as
  // its file, or the next run would never ask again.
  run.peer.Answers("/ball.json", {.body = "<html>Log in to the hotel</html>"});
  run.Begin({"ball.json"});
  EXPECT_FALSE(PartyListener::Current().menu);
  run.app.restart();
  run.NewRun();
  run.peer.Answers("/ball.json", {.body = File(kRoom)});
  run.Begin({"ball.json"});
  EXPECT_TRUE(PartyListener::Current().menu);
}

TEST(Party, StaysKeptWhileItsListCannotBeRead) {
  PartyRun run;
  run.peer.Answers("/ball.json", {.body = File(kRoom)});
  run.Begin({"ball.json"});
  run.app.restart();
  run.NewRun();
  // The array inside the text breaks off. That tells nothing about which parties are over, so it
  // must not end them as an empty list does.
  remoteSource().play.text = R"({"PARTY_EVENT": "[\"http://"})";
  run.BeginAsItIs();
  run.app.restart();
  run.NewRun();
  // The third run has only what is kept on the device, which shows that the broken list threw
  // nothing away.
  SetReachability(Reachability::None);
  run.BeginAsItIs();
  EXPECT_TRUE(PartyListener::Current().menu);
}

TEST(Party, CardComesAlsoWithoutPictures) {
  PartyRun run;
  // The peer was given no answer for the list of pictures, and the card has to be ready all the
  // same.
  run.peer.Answers("/ball.json", {.body = File(R"({"type": "CrossPromo", "listBackgroundUrl": ")" +
                                               run.peer.Url("/gone.txt") + "\"}")});
  run.Begin({"ball.json"});
  run.app.run(1);
  ASSERT_TRUE(PartyListener::Current().promotion);
  EXPECT_TRUE(PartyListener::Current().promotion->IsReady());
}

TEST(Party, FollowsTheClockThatIsPutRight) {
  PartyRun run;
  run.peer.Answers("/ball.json", {.body = File(kRoom)});
  // A day behind, it is noon on the 14th, while the party starts on the 15th at 10:00, so it may
  // only preload.
  run.clockAhead = -86400;
  std::string news;
  // Added before Begin, because the party is received and preloaded within it.
  PartyManager::Instance()->OnPartyReceive.Add([&news](const PartyPtr& party) {
    party->OnPreload.Add(
        [&](const Party::PartyEventArgs& args) { news += args.isNew ? "preload, new; " : "preload; "; });
    party->OnActivate.Add(
        [&](const Party::PartyEventArgs& args) { news += args.isNew ? "on, new; " : "on; "; });
  });
  run.Begin({"ball.json"});
  EXPECT_EQ(news, "preload, new; ");
  run.clockAhead = 0;
  // Init isn't called again: the manager has to notice by itself, within about two seconds, that
  // the start has passed.
  run.app.run(2.1);
  EXPECT_EQ(news, "preload, new; on, new; ");
  EXPECT_TRUE(PartyListener::Current().menu);
  run.app.restart();
  run.NewRun();
  // Starts as true, so the check below also fails if the party never comes on.
  bool isNew = true;
  PartyManager::Instance()->OnPartyReceive.Add([&isNew](const PartyPtr& party) {
    party->OnActivate.Add([&isNew](const Party::PartyEventArgs& args) { isNew = args.isNew; });
  });
  run.Begin({"ball.json"});
  EXPECT_FALSE(isNew);
}

TEST(Party, PlaylistsKeepTheirAlbum) {
  PartyRun run;
  const auto albums = [](const std::vector<std::string>& playlists) {
    std::string features;
    for (const std::string& id : playlists)
      features +=
          (features.empty() ? "" : ", ") + (R"({"type": "Discover_album", "playlistId": ")" + id + "\"}");
    return File(features);
  };
  run.peer.Answers("/one.json", {.body = albums({"waltzes", "polkas"})});
  run.peer.Answers("/two.json", {.body = albums({"polkas", "marches"})});
  run.Begin({"one.json"});
  // Numbers are given in the order of the playlists, from 200000.
  EXPECT_EQ(run.Albums(), "200000 200001 ");
  run.app.restart();
  run.NewRun();
  const std::string kept = *FileUtilities::LoadFile("partyalbum");
  // The first brace of the kept text is cut off and a new beginning put there, so a playlist with
  // a much higher number joins the others.
  FileUtilities::SaveFile(R"({"gigues": {"id": 200007}, )" + kept.substr(1), "partyalbum");
  run.Begin({"two.json"});
  // The polkas keep their 200001 though they now come first. The marches get 200008, one above the
  // highest number kept, and not a gap such as 200002.
  EXPECT_EQ(run.Albums(), "200001 200008 ");
}

TEST(Party, ReplacesAnObjectOnce) {
  PartyRun run;
  SceneObject &bar = SceneObject::Make("Bar"), &lamp = SceneObject::Make("Lamp");
  lamp.SetParent(&bar);
  lamp.SetLocalPosition({3, 4});
  run.peer.Answers("/ball.json", {.body = File(R"({"type": "Result", "listBundles": [
      {"bundleName": "templates/RisingLanterns", "targetToReplace": "Bar/Lamp"}]})")});
  run.Begin({"ball.json"});
  // Gives it time to replace again; a second copy would show as another child of the bar.
  run.app.run(0.5);
  ASSERT_EQ(bar.children().size(), 1u);
  const Ref<SceneObject> made = bar.children()[0];
  EXPECT_EQ(made->name(), "RisingLanterns");
  // The new object takes over the place of the one it replaced, under the same parent.
  EXPECT_EQ(made->LocalPosition(), Vec3(3, 4));
}

TEST(Party, HeaderGoesToTheEdgesOfATablet) {
  TestApp app({.screen = {768, 1024}});
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SceneObject& column = SceneObject::Make("Column");
  column.SetParent(&canvas);
  // The column is narrower than the canvas, so the head must reach beyond its own parent.
  column.Add<UiRect>().SetWidth(588);
  SceneObject& search = Instantiate(*LoadResource<Template>("templates/discovery/Search"), &column);
  app.step();
  // Makes sure that the canvas really is wider than the column; otherwise the next line would
  // prove nothing.
  EXPECT_GT(RectOf(canvas).Width(), 700);
  EXPECT_EQ(RectOf(*search.FindBelow("PartyHead")).Width(), RectOf(canvas).Width());
}

TEST(Party, CanBeReadWhateverItsColours) {
  TestApp app;
  // Judges by the strongest channel, so a bright pure red or blue doesn't count as dark.
  const auto isDark = [](Colour colour) { return std::max({colour.r, colour.g, colour.b}) < 0.3f; };
  EXPECT_TRUE(isDark(BehindLetters({1, 1, 1, 1})));
  // A colour that is dark enough already comes back unchanged.
  EXPECT_EQ(BehindLetters({0.1f, 0.05f, 0, 1}), Colour(0.1f, 0.05f, 0, 1));
  EXPECT_FALSE(isDark(OfLetters({0, 0, 0, 1})));
  Texture& white = Texture::Make(8, 8, std::string(8 * 8 * 4, '\xff'));
  const Colour light = {1, 1, 1, 1}, black = {0, 0, 0, 1};
  EXPECT_EQ(ReadableOn(black, light), light);
  EXPECT_FALSE(isDark(ReadableOn(black, {0.1f, 0.1f, 0.1f, 1})));
  // Light letters on a light ground are turned dark, as the dark ones on black above are turned
  // light.
  EXPECT_TRUE(isDark(ReadableOn(light, {0.9f, 0.9f, 0.6f, 1})));
  // A picture that is white all over is the hardest ground for light letters, so its veil has to
  // be a strong one.
  EXPECT_GT(VeilOver(Sprite::Make(white)), 0.7f);
}
