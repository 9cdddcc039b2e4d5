/*
 * Tests the arena on two levels. The battle rules run in Table, which gives Battles callbacks that
 * record pushes, reports and ends, and a clock moved by hand, so neither sockets nor real waiting
 * come into it. The tests of the house build OpenArena, where a House serves HTTP and web sockets
 * to clients in the same app, and nothing moves on unless frames are run. Ledger is a small
 * service registered for these tests, through which they see requests, commands, pushes and battle
 * ends arrive.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/net/socket_io.h"
#include "game_content.h"
#include "kit/arena/battles/battles.h"
#include "kit/arena/house.h"

namespace {

using arena::Battles, arena::Push, arena::RequestType, arena::Result;

// ---- The rules

struct Table {
  std::map<Battles::Line, std::vector<Json>> told;
  std::vector<arena::BattleEnd> ends;
  std::map<std::string, std::set<std::string>> reports;
  double now = 0;
  // The callbacks hold this, so a Table must stay where it was built. Battles comes last among the
  // members so that the lists it reports into exist before it and outlive it.
  Battles battles{
      {.push = [this](Battles::Line line, const Json& push) { told[line].push_back(push); },
       .chooseSong =
           [](int64_t) {
             return Json::Object({{"songId", 7}});
           },
       .tellEnd = [this](const arena::BattleEnd& end) { ends.push_back(end); },
       .banTime = [this](const std::string& account) { return reports[account].size() > 2 ? 3600 : 0; },
       .report =
           [this](const std::string& account, const std::string& by, int enough) {
             // The set keeps an account once however often it reports, and with three accounts in
             // it the ban time above changes from 0 to 3600.
             reports[account].insert(by);
             return int(reports[account].size()) >= enough;
           },
       .say = [](const std::string&) {}}};

  Json Ask(Battles::Line line, RequestType type, const std::string& data = "null") {
    return battles.Ask(line, Json::Object({{"type", int(type)}, {"data", Json::Parse(data).value}}), now);
  }
  arena::Result ResultOf(Battles::Line line, RequestType type, const std::string& data = "null") {
    return arena::Result(Ask(line, type, data)["result_code"].AsInt());
  }
  void LogIn(int players) {
    for (int i = 1; i <= players; ++i) {
      const std::string id = std::to_string(i);
      Ask(i, RequestType::Login,
          R"({"user_id":"UserId_)" + id + R"(","user_name":"P)" + id + R"(","device_id":"d)" + id + "\"}");
    }
  }
  // A custom room of all of them, where the first is host.
  void MakeRoom(int players) {
    LogIn(players);
    Ask(1, RequestType::CreateRoom, R"({"room_name":"A","password":""})");
    for (int i = 2; i <= players; ++i) Ask(i, RequestType::JoinRoom, R"({"unique_id":"1001","password":""})");
    told.clear();
  }
  void Start(int players) {
    MakeRoom(players);
    Ask(1, RequestType::Move2GamePlay);
    for (int i = 1; i <= players; ++i) Ask(i, RequestType::Ready2Play);
    told.clear();
  }
  void Wait(double seconds) {
    // The time goes forward in one leap with one Move at its end, so whatever falls due in between
    // is dealt with at the new time.
    now += seconds;
    battles.Move(now);
  }
  std::string Sid(Battles::Line line) const { return battles.Find(line)->sid; }
  // The types that came since the last time.
  std::vector<Push> Told(Battles::Line line) {
    std::vector<Push> types;
    // Emptying the list makes the next call report only what came since. A line that was told
    // nothing gets an empty list.
    for (const Json& push : std::exchange(told[line], {})) types.push_back(Push(push["type"].AsInt()));
    return types;
  }
};
using testing::ElementsAre;

TEST(ArenaBattles, GiveNobodyWhatIsNotTheirs) {
  Table table;
  table.LogIn(6);
  table.Ask(1, RequestType::CreateRoom, R"({"room_name":"Locked","password":"ode"})");
  const std::string long121(121, 'x');
  struct Case {
    Battles::Line line;
    RequestType type;
    std::string data;
    Result result;
  };
  const Case cases[] = {
      {7, RequestType::RequestRoomList, "null", Result::Unknow},  // never logged in
      {2, RequestType::JoinRoom, R"({"unique_id":"1002","password":""})", Result::Room_Not_Exist},
      {2, RequestType::JoinRoom, R"({"unique_id":"1001","password":""})", Result::Wrong_Password},
      {2, RequestType::JoinRoom, R"({"unique_id":"1001","password":"ode"})", Result::Ok},
      {3, RequestType::JoinRoom, R"({"unique_id":"1001","password":"ode"})", Result::Ok},
      {4, RequestType::JoinRoom, R"({"unique_id":"1001","password":"ode"})", Result::Ok},
      {5, RequestType::JoinRoom, R"({"unique_id":"1001","password":"ode"})", Result::Room_Full},
      {2, RequestType::KickOut, "\"" + table.Sid(3) + "\"", Result::Unknow},  // not the host
      {2, RequestType::ChooseSong, R"({"songId":3})", Result::Unknow},
      {2, RequestType::AutoPlay, "true", Result::Unknow},
      {2, RequestType::Move2GamePlay, "null", Result::Unknow},
      {2, RequestType::ResetSong, "null", Result::Unknow},
      {1, RequestType::KickOut, "\"" + table.Sid(1) + "\"", Result::Unknow},  // nobody else
      {1, RequestType::KickOut, "7", Result::Unknow},
      {1, RequestType::AutoPlay, "1", Result::Unknow},  // the wrong kind
      {1, RequestType::ChooseSong, R"({"songId":"3"})", Result::Unknow},
      {1, RequestType::Chat, R"({"content":")" + long121 + "\"}", Result::Unknow},
      {6, RequestType::CreateRoom, R"({"room_name":")" + long121 + R"(","password":""})", Result::Unknow},
      {6, RequestType::CreateRoom, "[]", Result::Unknow},
      {1, RequestType::SyncScore, "5", Result::Unknow},  // no battle
      {1, RequestType::PlayerInfo, "null", Result::Unknow},
      {1, RequestType::Emoticon, "4", Result::Unknow},
      {1, RequestType(99), "null", Result::Unknow},
      {1, RequestType::AutoPlay, "true", Result::Ok},
      {1, RequestType::Move2GamePlay, "null", Result::Ok},
      {5, RequestType::JoinRoom, R"({"unique_id":"1001","password":"ode"})", Result::Room_Playing},
  };
  for (const Case& one : cases)
    EXPECT_EQ(table.ResultOf(one.line, one.type, one.data), one.result) << int(one.type) << one.data;
  const Json rooms = table.Ask(5, RequestType::RequestRoomList)["room_list"];
  ASSERT_EQ(rooms.size(), 1u);
  EXPECT_EQ(rooms[0]["password"].AsText(), "HAVE_PASS");
}

TEST(ArenaBattles, GoOnWithoutTheirHostAndWithoutWhoIsLate) {
  Table table;
  table.MakeRoom(4);
  table.Ask(1, RequestType::AutoPlay, "true");
  table.Wait(10.5);
  table.battles.HangUp(1, table.now);
  const Json room = table.told[2].back();
  // The next player in the room becomes its owner and moves to the head of the list, while the
  // countdown of the auto play goes on at 50 instead of starting over.
  EXPECT_EQ(room["owner"].AsText(), table.Sid(2));
  EXPECT_EQ(room["list_player_view"][0]["user_name"].AsText(), "P2");
  EXPECT_EQ(room["time_to_start"].AsInt(), 50);

  table.Ask(2, RequestType::Move2GamePlay);
  table.Wait(100);  // nobody is ready yet
  table.told.clear();
  table.Ask(2, RequestType::Ready2Play);
  table.Wait(34);
  EXPECT_THAT(table.Told(3), ElementsAre(Push::OnRoomSyncStatus));
  table.Ask(3, RequestType::Ready2Play);
  table.Wait(1.1);
  EXPECT_THAT(table.Told(4),
              ElementsAre(Push::OnRoomSyncStatus, Push::OnRoomSyncStatus, Push::OnPlayerWasKicked));
  EXPECT_THAT(table.Told(3),
              ElementsAre(Push::OnRoomSyncStatus, Push::OnRoomSyncStatus, Push::OnRoomReadyToPlay));

  // Whoever is out may be silent; who plays may not.
  table.Ask(3, RequestType::PlayerMiss, "10");
  table.Ask(2, RequestType::SyncScore, "5");
  table.Wait(59);
  EXPECT_TRUE(table.ends.empty());
  table.Wait(2);
  EXPECT_EQ(table.told[2].back()["reason"].AsInt(), 4);
  ASSERT_EQ(table.ends.size(), 1u);
  EXPECT_EQ(table.ends[0].places[0].deviceId, "d3");

  // With one player left there is no battle, also for who hears of it too late.
  Table alone;
  alone.MakeRoom(2);
  alone.Ask(1, RequestType::Move2GamePlay);
  // Leaving during the wait for readiness leaves one player, which ends the room. A Ready2Play
  // that comes after it gets the same error pushed once more, so the late client learns of it too.
  alone.battles.HangUp(2, 0);
  EXPECT_EQ(alone.Told(1).back(), Push::OnRoomErrorToPlay);
  alone.Ask(1, RequestType::Ready2Play);
  EXPECT_THAT(alone.Told(1), ElementsAre(Push::OnRoomErrorToPlay));
  EXPECT_TRUE(alone.battles.rooms().empty());
}

TEST(ArenaBattles, OrderPlayersByWhoHadTheScoreFirstAndLeaveReadersInPeace) {
  Table table;
  table.Start(3);
  for (const auto& [line, score] : {std::pair(2, "20"), std::pair(1, "20"), std::pair(3, "30")}) {
    table.Wait(1);
    table.Ask(line, RequestType::SyncScore, score);
  }
  const auto namesIn = [](const Json& room) {
    std::string names;
    for (const Json& player : room["list_player_view"].items()) names += player["user_name"].AsText();
    return names;
  };
  EXPECT_EQ(namesIn(table.told[1].back()), "P3P2P1");
  table.Ask(3, RequestType::PlayerMiss, "30");
  table.Ask(1, RequestType::PlayerMiss, "20");
  EXPECT_TRUE(table.ends.empty());  // who is left doesn't lead yet
  table.Ask(2, RequestType::SyncScore, "31");
  EXPECT_EQ(namesIn(table.told[1].back()), "P2P3P1");
  EXPECT_EQ(table.Told(1).back(), Push::OnRoomFinish);

  Table custom;
  custom.Start(3);
  custom.Ask(2, RequestType::PlayerMiss, "3");
  custom.Ask(3, RequestType::PlayerMiss, "2");
  custom.Ask(1, RequestType::PlayerMiss, "1");
  custom.told.clear();
  EXPECT_EQ(custom.Ask(1, RequestType::FetchRoom)["list_player_view"].size(), 1u);  // the others still read
  EXPECT_THAT(custom.Told(2), ElementsAre());
  EXPECT_EQ(custom.ResultOf(1, RequestType::Move2GamePlay), Result::Unknow);  // alone at the table
  EXPECT_EQ(custom.ResultOf(2, RequestType::JoinRoom, R"({"unique_id":"1001"})"), Result::Ok);
  EXPECT_THAT(custom.Told(1), ElementsAre(Push::OnRoomInfoStatus));
  EXPECT_EQ(custom.ResultOf(1, RequestType::Move2GamePlay), Result::Ok);
  EXPECT_EQ(custom.ResultOf(3, RequestType::JoinRoom, R"({"unique_id":"1001"})"), Result::Room_Playing);
}

TEST(ArenaBattles, TakeTheChatFromWhomThreeReport) {
  Table table;
  table.MakeRoom(4);
  const std::string report = R"({"user_id":"d4","room_id":"1001","sid":")" + table.Sid(4) + "\"}";
  EXPECT_EQ(table.ResultOf(4, RequestType::ReportUser, report), Result::Unknow);
  for (const int by : {1, 1, 2}) EXPECT_EQ(table.ResultOf(by, RequestType::ReportUser, report), Result::Ok);
  EXPECT_THAT(table.Told(4), ElementsAre());
  table.Ask(3, RequestType::ReportUser, report);
  EXPECT_THAT(table.Told(4), ElementsAre(Push::OnReported));
  EXPECT_EQ(table.ResultOf(4, RequestType::Chat, R"({"content":"But why?"})"), Result::Unknow);
  // A new line and another user id don't lift the ban, because it hangs on the device id d4.
  const Json again = table.Ask(9, RequestType::Login, R"({"user_id":"UserId_99","device_id":"d4"})");
  EXPECT_EQ(again["banTime"].AsInt(), 3600);
}

TEST(ArenaBattles, LetNobodyDrownTheOthersInWords) {
  Table table;
  table.MakeRoom(2);
  const auto flood = [&table] {
    for (int i = 0; i < 3000; ++i) table.Ask(2, RequestType::Chat, R"({"content":"me"})");
    return table.Told(1).size();
  };
  EXPECT_LT(flood(), 10u);
  table.Wait(1);
  EXPECT_LT(flood(), 4u);
  table.Wait(60);
  EXPECT_EQ(table.ResultOf(2, RequestType::Emoticon, "1"), Result::Ok);
  table.Told(2);
  for (int i = 0; i < 3000; ++i) table.Ask(1, RequestType::ChooseSong, R"({"songId":3})");
  EXPECT_LT(table.Told(2).size(), 10u) << "a host, in songs";
}

// ---- The house

// As a later one would be written.
class Ledger : public arena::Service {
 public:
  // The house makes its services itself, so a test doesn't hold the object. A list kept for the
  // run hands it the battle ends instead.
  static std::vector<arena::BattleEnd>& Ends() { return PerRun<std::vector<arena::BattleEnd>>(); }

  void OnOpen() override {
    house().Sql("CREATE TABLE IF NOT EXISTS ledger(what)");
    house().OpenSocket("/ledger");
  }
  void OnFurnish(arena::PlayerFolder& player) override {
    player.settings.Set("ledgerUrl", house().Url("/ledger"));
    // Ends up in the preferences.json of a player's folder, where a test below looks for it.
    player.preferences.Set("isNew", 1);
    player.remote.push_back("chests.json");
  }
  std::optional<arena::Answer> OnRequest(const arena::Request& request) override {
    if (request.Is("GET", "/ledger"))
      return arena::Answer{.body = house().Sql("SELECT count(*) FROM ledger")[0][0] + request.query["more"]};
    // An empty answer means that the request isn't for this service.
    if (!request.Is("POST", "/ledger")) return std::nullopt;
    // This row is written before the body is read. When the JSON turns out to be broken it has to
    // disappear again, which shows that the changes of one request are undone together.
    house().Sql("INSERT INTO ledger VALUES('begun')");
    house().Sql("INSERT INTO ledger VALUES(?)", {request.ReadJson()["what"].AsText()});
    return arena::Answer{.status = 201};
  }
  std::vector<arena::Command> Commands() override { return {{"ledger NEWS", "pushes it"}}; }
  std::optional<std::string> OnCommand(const arena::Words& words) override {
    // Without the text to push there is nothing to do, and the house then answers with the usage
    // from Commands.
    if (words.size() < 2) return std::nullopt;
    return std::to_string(house().Push("/ledger", words.at(1))) + " hear it";
  }
  void OnBattleEnd(const arena::BattleEnd& end) override { Ends().push_back(end); }
};
ARENA_SERVICE(Ledger);

struct OpenArena {
  // The order of the members matters: the house takes the app's folder and the peers, so they are
  // built before it and destroyed after it.
  TestApp app;
  HttpPeer http;
  WebSocketPeer sockets, developerSockets;
  arena::House house;

  OpenArena()
      : house({http, sockets, developerSockets},
              {.folder = app.dataFolder() + "/arena",
               .project = SourceAssetsFolder() + "/..",
               .clock = {[] { return Time().RealTime(); }, [] { return Time().UtcNow(); },
                         [](UtcTime) { return 0; }}}) {}

  void Pass(double seconds) {
    constexpr double kStep = 0.1, kFrame = 1.0 / 60;
    // Each round leaps by 0.1 less a frame and then steps that frame, so ten rounds make a second.
    // Server and clients get fewer turns this way, but a long wait costs little.
    for (double passed = 0; passed < seconds; passed += kStep) app.hitch(kStep - kFrame), app.step();
  }
  std::string Get(const std::string& path, const std::string& body = "") {
    const auto request =
        SendHttp({.url = house.Url(path), .method = body.empty() ? "GET" : "POST", .body = body});
    // The server answers within the same app, so frames have to run until the request is done. The
    // result reads like "201 ", with the space even when the body is empty.
    app.runUntil([&] { return request->IsDone(); });
    return std::to_string(request->status()) + " " + request->body();
  }
  // As seasons and tournaments are asked.
  Json AskByForm(const std::string& path, const std::string& data, const char* key = "the arena's own") {
    HttpCall call = PostForm(house.Url(path), {{"accessKey", key}, {"data", data}});
    call.headers.emplace_back("accesskey", key);
    const auto request = SendHttp(call);
    app.runUntil([&] { return request->IsDone(); });
    return Json::Parse(request->body()).value;
  }
};

TEST(ArenaHouse, PushesToGamesThatListen) {
  struct Listener : SocketTalk {
    std::string heard;
    void OnText(std::string_view text, double) override { heard += text; }
    void OnGone(std::string_view) override { heard += " gone"; }
  };
  OpenArena arena;
  const auto here = std::make_shared<Listener>(), gone = std::make_shared<Listener>();
  CallSocket(arena.house.SocketUrl("/ledger"), here);
  CallSocket(arena.house.SocketUrl("/ledger?id=2"), gone);
  arena.Pass(0.5);
  gone->HangUp();
  arena.Pass(0.5);
  EXPECT_EQ(arena.house.Do({"ledger", "news"}), "1 hear it");
  arena.Pass(0.5);
  EXPECT_EQ(here->heard, "news");

  const std::string usage = "ledger NEWS               pushes it";
  EXPECT_EQ(arena.house.Do({"ledger"}), usage);
  EXPECT_THAT(arena.house.Do({"help"}),
              testing::AllOf(testing::StartsWith("clock +3d "), testing::HasSubstr("\n" + usage)));
}

TEST(ArenaHouse, KeepsWhatOneRequestChangesWholeOrNotAtAll) {
  OpenArena arena;
  EXPECT_EQ(arena.Get("/ledger", R"({"what":"a"})"), "201 ");
  EXPECT_THAT(arena.Get("/ledger", "{\"what"), testing::StartsWith("400 line 1"));
  // One good request writes two rows and the broken one none, so the count is 2. The query arrives
  // decoded, with %20 as a space.
  EXPECT_EQ(arena.Get("/ledger?more=%20!"), "200 2 !");
  // The path is matched by its beginning, so /led also stops /ledger.
  EXPECT_EQ(arena.house.Do({"fail", "/led", "503"}), "/led answers 503.");
  EXPECT_EQ(arena.Get("/ledger"), "503 ");
  EXPECT_THAT(arena.Get("/../../README.md"), testing::StartsWith("404"));
  EXPECT_THAT(arena.Get("/players.txt"), testing::StartsWith("200 id\tname"));

  const UtcTime before = arena.house.Now();
  arena.house.Do({"clock", "+3d"});
  EXPECT_GE(arena.house.Now(), before.AddDays(3));
  EXPECT_THAT(arena.Get("/time"), testing::HasSubstr("2026-01-18T12:00"));

  const std::string folder = arena.app.dataFolder() + "/arena/two";
  EXPECT_EQ(Json::Parse(*ReadFile(folder + "/settings.json")).value["remoteSource"].AsText(),
            folder + "/remote.json");
  EXPECT_EQ(Json::Parse(ReadFile(folder + "/preferences.json").value()).value["isNew"].AsInt(), 1);
  EXPECT_GT(ReadFile(folder + "/remote.json")->size(), 10u);
}

TEST(ArenaHouse, KnowsTheTilesOfEachSong) {
  OpenArena arena;
  // The place of the last tile that stands for a song that couldn't be read. One such song fails
  // the test and is named by its address.
  constexpr float kOfUnreadable = 60;
  for (const auto& song : arena.house.songs().all)
    EXPECT_NE(arena.house.songs().TilesOf(song).back(), kOfUnreadable) << song->GetMidiUrl();
}

TEST(ArenaHouse, PutsPlayersOnItsBoards) {
  OpenArena arena;
  const std::string users = "/boards/spin-off/users", boards = "/boards/spin-off/leaderboards";
  const std::string louise = R"({"firebaseId":"1","name":"louise","avatar":"avatar_1","region":"be"})";
  // The name is taken, so a number is added to it. The same request once more gets 409, as the
  // account 1 exists by then.
  EXPECT_THAT(arena.Get(users, louise), testing::HasSubstr(R"("name":"louise2")"));  // somebody has that name
  EXPECT_THAT(arena.Get(users, louise), testing::StartsWith("409"));
  EXPECT_THAT(arena.Get(boards + "?key=leaderboard:brasswick:be:highest:luck"),
              testing::StartsWith("400 there is no board"));

  const std::string world = "leaderboard:brasswick:global:highest:star_crown",
                    belgium = "leaderboard:brasswick:be:highest:star_crown";
  const auto own = [&](const std::string& key) {
    return Json::Parse(arena.Get(boards + "?key=" + key + "&firebaseId=1").substr(4)).value["body"];
  };
  EXPECT_TRUE(own(world).empty());
  for (const char* stars : {"9", "4"})  // the highest counts
    arena.Get(boards, R"({"firebaseId":"1","data":[{"keys":[")" + world +
                          R"("],"metrics":{"level":2,"star":)" + stars + "}}]}");
  const int64_t place = own(world)[0]["rank"].AsInt();
  EXPECT_EQ(own(world)[0]["customInfo"]["star"].AsInt(), 9);
  EXPECT_LT(place, int64_t(arena.house.players().size()) - 3) << "some know less than three songs";
  // A country's board holds part of the players, so the same 9 stars rank better there than in the
  // world.
  EXPECT_LT(own(belgium)[0]["rank"].AsInt(), place);
  EXPECT_EQ(Json::Parse(arena.Get(boards + "?key=" + world).substr(4)).value["body"].size(), 100u);
}

TEST(ArenaHouse, KeepsOneCopyForEachAccount) {
  OpenArena arena;
  const auto settingsOf = [&](const char* player) {
    return Json::Parse(*ReadFile(arena.app.dataFolder() + "/arena/" + player + "/settings.json")).value;
  };
  const std::string token = settingsOf("one")["secrets"]["accountToken"].AsText();
  EXPECT_EQ(settingsOf("one-elsewhere")["secrets"]["accountToken"].AsText(), token);
  EXPECT_NE(settingsOf("two")["secrets"]["accountToken"].AsText(), token);

  const auto ask = [&](const char* function, Json parameters) {
    return Json::Parse(arena.Get(std::string("/cloud/functions/") + function, parameters.Dump()).substr(4))
        .value["result"];
  };
  EXPECT_EQ(ask("Login", Json::Object({{"token", "x"}, {"device_id", "a"}}))["result_code"].AsInt(), 0);
  const auto logIn = [&](const char* device) {
    return ask("Login", Json::Object({{"token", token}, {"device_id", device}}));
  };
  const std::string session = logIn("a")["session"].AsText();
  EXPECT_FALSE(logIn("b")["is_new"].AsBool());
  EXPECT_TRUE(logIn("a")["is_new"].AsBool());

  const auto upload = [&](const std::string& by, const char* id, int revision) {
    const Json result =
        ask("UpdateUserData",
            Json::Object({{"session", by}, {"upload", id}, {"revision", revision}, {"data", id}}));
    return std::to_string(result["result_code"].AsInt()) + " " + std::to_string(result["revision"].AsInt()) +
           result["data"].AsText();
  };
  EXPECT_EQ(upload(session, "first", 0), "1 1");
  // Built on revision 0 while revision 1 is kept, so it is turned away and gets the kept data to
  // work from. The one after it names revision 1 and becomes 2.
  EXPECT_EQ(upload(session, "late", 0), "2 1first");
  EXPECT_EQ(upload(session, "second", 1), "1 2");
  // An upload sent twice under one id gets its first answer again and changes nothing: the copy
  // stays "second".
  EXPECT_EQ(upload(session, "first", 0), "1 1");  // its answer got lost
  EXPECT_EQ(logIn("b")["data"].AsText(), "second");
  EXPECT_EQ(upload("nobody's", "third", 2), "3 0");
}

TEST(ArenaSeason, FixesItsRanksAndPaysUntilTheClaimIsReported) {
  OpenArena arena;
  const auto ask = [&](const char* path, const std::string& data, const char* key = "the arena's own") {
    return arena.AskByForm(std::string("/season/api/") + path, data, key);
  };
  const std::string me = R"({"facebook_id":"me","season":1})";
  EXPECT_EQ(ask("rankMe", me)["result_code"].AsInt(), -2);
  EXPECT_EQ(ask("rankMe", me, "guessed")["result_code"].AsInt(), -3);
  EXPECT_EQ(ask("rankMe", "{bad")["result_code"].AsInt(), -3);
  EXPECT_EQ(ask("top", "")["data"].size(), 100u);

  const auto seat = [](const char* id, const char* device) {
    return arena::BattleEnd::Place{.userId = id, .deviceId = device, .name = "Me", .score = 5};
  };
  arena::BattleEnd end{.isQuick = true,
                       .places = {seat("idle", "a"), seat("me", "b"), seat("me", "c"), seat("UserId_3", "d"),
                                  seat("arena-one", "e")}};
  end.places[0].score = 0;
  ask("postProfile", R"({"facebook_id":"arena-one","facebook_name":"Player one","country":"fr"})");
  end.places[4].about = Json::Object({{"country", "de"}});
  // Six of the seven battles are quick ones and count, at 50 points each for the better of the two
  // places, which makes 300. The one with isQuick false brings nothing, and neither does a score
  // of 0.
  for (const bool isQuick : {true, false, true, true, true, true, true}) {
    end.isQuick = isQuick;
    arena.house.TellBattleEnd(end);
  }
  arena.Pass(0.5);
  EXPECT_EQ(ask("rankMe", me)["battle_points"].AsInt(), 6 * 50) << "the better place, and no more";
  EXPECT_EQ(ask("rankMe", R"({"facebook_id":"idle"})")["battle_points"].AsInt(), 0)
      << "without a point in battle";
  EXPECT_THAT(arena.house.Sql("SELECT name, country FROM seasonPlayers WHERE id = 'arena-one'").at(0),
              ElementsAre("Player one", "fr"))
      << "a battle changes no account";
  EXPECT_EQ(ask("getUserSeason", me)["result_code"].AsInt(), 1);
  // Passes the end of season 1. Its result stands at 2, with the prize, until setClaimed turns it
  // to 3, while the points for the new season begin at 0.
  arena.house.Do({"clock", "+28d"});
  const Json won = ask("getUserSeason", me);
  EXPECT_EQ(won["result_code"].AsInt(), 2);
  EXPECT_EQ(won["current_season"].AsInt(), 2);
  EXPECT_GT(won["data"]["diamond"].AsInt(), 0);
  EXPECT_EQ(ask("rankMe", me)["battle_points"].AsInt(), 0);
  ask("setClaimed", me);
  EXPECT_EQ(ask("getUserSeason", me)["result_code"].AsInt(), 3);
}

TEST(ArenaTournament, CountsEachPointOfTheFirstDayOnce) {
  OpenArena arena;
  const auto join = [&](const std::string& id, int tournament, int firstDay) {
    const Json asked = Json::Object({{"appsflyer_id", id},
                                     {"name", "Name" + id},
                                     {"first_score", firstDay},
                                     {"tournament_id", "arena|" + std::to_string(tournament)}});
    const Json answer = arena.AskByForm("/tournament/api/checkTournament", asked.Dump());
    // The answer carries a second JSON document as text, so it is parsed twice. A player missing
    // from it gives -1, which no score expected here equals.
    const Json told = Json::Parse(answer["rawdata"].AsText()).value;
    for (const Json& player : told["players"].items())
      if (player["appsflyer_id"].AsText() == id) return player["score"].AsInt();
    return int64_t(-1);
  };
  EXPECT_EQ(join("early", 1, 0), 0);
  EXPECT_EQ(join("late", 1, 1028), 1028);
  EXPECT_EQ(join("late", 1, 1100), 1028) << "who is in it already";
  arena.house.Do({"clock", "+4d"});
  EXPECT_EQ(join("early", 2, 700), 700);
  // The score sent is a running total, of which a new tournament counts only what the one before
  // hadn't: 1100 - 1028 is 72. Without a new point, as for early with 700 twice, it is 0.
  EXPECT_EQ(join("late", 2, 1100), 72);
  arena.house.Do({"clock", "+4d"});
  EXPECT_EQ(join("early", 3, 700), 0);
}

// Somebody with the game's end of the line.
TEST(ArenaHouse, KnowsTheBestsOfASongAndDrawsWhatIsShared) {
  OpenArena arena;
  const auto place = [&arena](const std::string& id, int score) {
    const Json asked =
        Json::Object({{"song_id", 1}, {"user_id", id}, {"user_name", "<b>&\""}, {"score", score}});
    const std::string answer = arena.Get("/cloud/functions/GetEachSongTop100", asked.Dump());
    return Json::Parse(answer.substr(4)).value["result"]["index_me"].AsInt();
  };
  // Without an id and without points there is no place, which -1 tells.
  EXPECT_EQ(place("", 0), -1);
  const int64_t first = place("me", 300);
  EXPECT_GT(first, 10);
  EXPECT_LT(place("me", 600), first);
  EXPECT_EQ(place("", 1'000'000), 1);
  EXPECT_LT(place("me", 10), first) << "the best is kept, and no guest's";

  const std::string kept = arena.Get(
      "/shares", R"({"songName": "<i>&", "rawDataUser": [{"name": "<b>&\"", "rank": 1, "me": true}]})");
  EXPECT_THAT(kept, testing::HasSubstr("/shares/1.png"));
  EXPECT_THAT(arena.Get("/shares/1"), testing::HasSubstr("<li>&lt;b&gt;&amp;&quot;</li>"));
  // In a process of its own: who draws letters there never lets go of the fonts, which the game does at its
  // end.
  EXPECT_EXIT(_exit(arena.Get("/shares/1.png").starts_with("200 \x89PNG") ? 0 : 1),
              testing::ExitedWithCode(0), "");
  EXPECT_THAT(arena.Get("/shares/2"), testing::StartsWith("404"));
}

struct Visitor {
  SocketIo line;
  std::map<Push, Json> told;  // the last push of each type
  explicit Visitor(const arena::House& house)
      : line({.url = house.SocketUrl("/socket.io/?EIO=4&transport=websocket")}) {
    // Listens before it connects, so that no push is missed. The handler holds this, so a Visitor
    // must stay in place.
    line.onEvent.Add(
        [this](const std::string&, const Json& push) { told[Push(push["type"].AsInt())] = push; });
    line.Connect();
  }
  void Ask(RequestType type, Json data = {}) {
    line.Emit("request", Json::Object({{"type", int(type)}, {"data", std::move(data)}}));
  }
};

TEST(ArenaHouse, LeadsTwoPlayersAndTwoBotsThroughAWholeMatch) {
  MakeGameContent();
  OpenArena arena;
  Visitor anna(arena.house), ben(arena.house);
  const auto areOpen = [&] { return anna.line.IsOpen() && ben.line.IsOpen(); };
  ASSERT_TRUE(arena.app.runUntil(areOpen));
  anna.Ask(RequestType::Login,
           Json::Object({{"user_id", "UserId_1"}, {"user_name", "Anna"}, {"device_id", "a"}}));
  ben.Ask(RequestType::Login,
          Json::Object({{"user_id", "UserId_2"}, {"user_name", "Ben"}, {"device_id", "b"}}));
  anna.Ask(RequestType::JoinQuickMatch);
  // Alone in the queue Anna is told nothing. The room opens with Ben, a first bot has joined by
  // 3.5 seconds after him and a second one within another second, which fills the four seats and
  // sends the room to the play.
  arena.Pass(5);
  EXPECT_TRUE(anna.told.empty());
  ben.Ask(RequestType::JoinQuickMatch);
  arena.Pass(1);
  EXPECT_EQ(anna.told[Push::OnRoomInfoStatus]["list_player_view"][1]["user_name"].AsText(), "Ben");
  arena.Pass(2.5);
  EXPECT_EQ(anna.told[Push::OnRoomInfoStatus]["member_count"].AsInt(), 3);
  arena.Pass(1);
  const Json room = anna.told[Push::OnRoomMove2GamePlay];
  EXPECT_EQ(room["member_count"].AsInt(), 4);
  EXPECT_FALSE(room["songData"]["midFile"].AsText().empty());
  EXPECT_LE(room["songData"]["beginDistanceBySecond"].AsNumber(), 1500);  // slow, for beginners

  anna.Ask(RequestType::Ready2Play);
  ben.Ask(RequestType::Ready2Play);
  ASSERT_TRUE(arena.app.runUntil([&] { return ben.told.contains(Push::OnRoomReadyToPlay); }));
  arena.Pass(10);                                 // nobody loses so early
  anna.Ask(RequestType::SyncScore, 999'999'999);  // no song gives so much
  // Anna ends with this score, which shows that the one before was refused.
  anna.Ask(RequestType::SyncScore, 1000);
  ben.Ask(RequestType::PlayerMiss, 12);
  arena.Pass(1);
  EXPECT_FALSE(ben.told.contains(Push::OnRoomFinish));  // the bots still play
  // Bots are known by a device id that starts with arena-. The command takes the name, and with
  // Anna left alone in the lead the match ends.
  for (const Json& player : ben.told[Push::OnRoomSyncBehavior]["list_player_view"].items())
    if (player["device_id"].AsText().starts_with("arena-"))
      arena.house.Do({"die", player["user_name"].AsText()});
  arena.Pass(0.5);
  const Json end = ben.told[Push::OnRoomFinish];
  ASSERT_EQ(end["list_player_view"].size(), 4u);
  EXPECT_EQ(end["list_player_view"][0]["user_name"].AsText(), "Anna");
  EXPECT_EQ(end["list_player_view"][0]["score"].AsInt(), 1000);
  ASSERT_EQ(Ledger::Ends().size(), 1u);
  const arena::BattleEnd& told = Ledger::Ends()[0];
  EXPECT_TRUE(told.isQuick);
  // Starts from the winner's score, so that each place may equal the one before but not exceed it.
  // Bots must have scored, and there are two of them among the four.
  int last = told.places[0].score, bots = 0;
  for (const auto& place : told.places) {
    EXPECT_GE(last, place.score);
    EXPECT_TRUE(!place.isBot || place.score > 0) << place.name;
    last = place.score;
    bots += place.isBot;
  }
  EXPECT_EQ(bots, 2);
}

}  // namespace
