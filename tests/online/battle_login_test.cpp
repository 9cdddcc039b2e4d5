/*
 * Checks how a player gets into online battles and what is said when that fails, with two small
 * helpers of the lobby besides. The login tests ask BattleModeLogin for a mode, let the server
 * answer, refuse or keep silent, and look at three things: whether the callback ran, whether the
 * connection stands and which message is shown. The last two tests need no server: one reads the
 * analytics records of errors, the other the colours of song labels.
 */
#include "online/lobby/battle_mode_login.h"

#include <gtest/gtest.h>

#include "config/text/localization.h"
#include "engine/files/files.h"
#include "engine/net/http.h"
#include "navigation/messages/message_invite_friends.h"
#include "navigation/scene_manager.h"
#include "online/battle_screens.h"
#include "online/lobby/label_config.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/net/battle_session.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"

using namespace Mutiplayer;

namespace {

class BattleLoginTest : public BattleScreensTest {
 protected:
  Ref<BattleModeLogin> login;
  int loggedIn = 0;

  void SetUp() override {
    BattleScreensTest::SetUp();
    // The base has to go first, since the login is looked for among the objects that exist after
    // its SetUp.
    login = FindOfType<BattleModeLogin>();
  }

  // The callback only counts, so loggedIn tells how many of the calls made so far have succeeded.
  void LogIn(MutiplayerMode mode = MutiplayerMode::QuickMatch) {
    login->ConnectBattleMode(mode, [this] { ++loggedIn; });
  }
  // The message that is shown, "" for none.
  std::string Message() {
    // Gives a message one second to appear. This second adds to the waiting times in the tests.
    app.run(1);
    const Ref<MessageInviteFriends> box = FindOfType<MessageInviteFriends>();
    return box ? box->lbtitle->Text() : "";
  }
};

TEST_F(BattleLoginTest, LogsInOnceForAModeAndAnewForTheOther) {
  server.replies[1] = Json::Object({{"result_code", 1}, {"sid", "s1"}, {"banTime", 30}});
  PlayerDataModel& profile = Profile();
  profile.SetUsername("Clara");
  profile.SetAvatarId("avatar_3");
  LogIn();
  app.step(5);
  ASSERT_EQ(loggedIn, 1);
  // The first two characters are the "? " of a request that wants an answer; the JSON follows.
  const Json sent = Json::Parse(server.Take()[0].substr(2)).value["data"];
  EXPECT_TRUE(sent["user_id"].AsText().starts_with("UserId_"));
  EXPECT_EQ(sent["user_name"].AsText(), "Clara");
  EXPECT_EQ(sent["avatarType"].AsText(), "avatar_3");
  EXPECT_EQ(sent["maxReport"].AsInt(), 3);
  EXPECT_EQ(battleSession().CurrentBattleUser->sid, login->Sid());
  EXPECT_EQ(battleSession().CurrentBattleUser->banTime, 30);

  // For the mode already logged into, each call still gets its callback, but nothing more is sent
  // to the server.
  LogIn();
  LogIn();
  app.step(5);
  EXPECT_EQ(loggedIn, 3);
  EXPECT_TRUE(server.Take().empty());

  LogIn(MutiplayerMode::CustomMatch);
  EXPECT_FALSE(login->IsConnected());
  // Changing the mode drops the connection at once, but the new one comes only after a short
  // pause: the server still has client 1 after 0.14 seconds and client 2 by 0.34.
  app.run(0.14);
  EXPECT_EQ(server.client, 1);
  app.run(0.2);
  EXPECT_EQ(server.client, 2);
  EXPECT_EQ(loggedIn, 4);
  EXPECT_EQ(Message(), "");
}

// Each failure must end with its own message and no connection, even when the server says nothing
// at all.
TEST_F(BattleLoginTest, AlwaysComesToAnEnd) {
  struct Case {
    Json reply;
    std::string_view text;
    double seconds;
  };
  const Case cases[] = {
      {Json::Object({{"result_code", 7}}), "884", 0.1},
      {Json::Object({{"result_code", 2}}), "193", 0.1},
      {Json::Object(), "193", 0.1},
      {Json(), "312", 10.1},  // silence
  };
  for (const Case& one : cases) {
    server.replies.clear();
    // A null reply is left out of the table, so the server stays silent; the empty object above is
    // an answer without a code.
    if (!one.reply.IsNull()) server.replies[1] = one.reply;
    LogIn();
    if (one.seconds > 1) {
      // For silence, 10.1 - 1.2 = 8.9 seconds pass with the login still waiting, then the other
      // 1.2 take it over its limit. The quick cases need no wait here, since Message runs for a
      // second itself.
      app.run(one.seconds - 1.2);
      EXPECT_TRUE(login->callInThisScript);
      app.run(1.2);
    }
    EXPECT_EQ(Message(), Localization::Get(one.text));
    EXPECT_FALSE(login->IsConnected());
    // Closes the message, or the next case would find this one and compare its text.
    Cantrels::SceneManager::Instance()->CloseScene();
    app.run(1);
  }
  // Nobody answers there.
  ConfigManager::Instance()->configsFrb->newBattleUrl = "ws://127.0.0.1:1/";
  SetReachability(Reachability::None);
  LogIn();
  EXPECT_EQ(Message(), Localization::Get("849") + "\n{-150}");
  // Covers the whole test: none of the failures above may have run the callback.
  EXPECT_EQ(loggedIn, 0);
}

TEST_F(BattleLoginTest, SaysAtOnceThatThereIsNoServer) {
  ConfigManager::Instance()->configsFrb->newBattleUrl = "";
  LogIn();
  EXPECT_EQ(Message(), Localization::Get("NoBattleServer"));
}

TEST(OnlineAnalytics, NamesErrorsAndPlaces) {
  TestApp app;
  using Helper = OnlineAnalyticHelper;
  Helper::SetCurrentLocation(Helper::LOCATION::room_list);
  Helper::LogEventOnlineError(ResponseType::Room_Full, RequestType::JoinRoom, "", true);
  // Differs from the call before only in the last argument: with false, the error is named
  // no_internet in place of room_full.
  Helper::LogEventOnlineError(ResponseType::Room_Full, RequestType::JoinRoom, "", false);
  // An Unknow code is named by the text passed along, and an empty request type has no name, so it
  // appears as 0.
  Helper::LogEventOnlineError(ResponseType::Unknow, RequestType(), "socket_error", true);
  Helper::LogEventOnlineError(ResponseType::ServerMaintain, RequestType::Login, "", true);
  std::string all;
  for (const SinkRecord& event : localSink().records({.kind = "event", .sink = "analytics"})) {
    all += event.name;
    // The keys are looked up in a fixed order, so the expected text doesn't depend on how the
    // event orders its parameters.
    for (const char* key : {"errorcode", "typerequest", "location"}) {
      for (const auto& param : event.params) {
        if (param.name == key) all += " " + param.value.ToText();
      }
    }
    all += "\n";
  }
  EXPECT_EQ(all,
            "onlinemode_error room_full joinroom room_list\n"
            "onlinemode_error no_internet joinroom room_list\n"
            "onlinemode_server_disconnect socket_error 0 room_list\n"
            "onlinemode_server_disconnect servermaintain login room_list\n");
}

TEST(LabelConfig, HasAColourForEachLabel) {
  TestApp app;
  // Only the first entry is a usable label. "odd" has no colour and "nonsense" can't be read as
  // one, so both fall back to the default entry, #00FF00, which is {0, 1, 0, 1}.
  ConfigManager::Instance()->configsFrb->songLabelConfig = {"HOT:#FF0000", "odd", "NEW:nonsense",
                                                            "default:#00FF00"};
  const auto is = [](const char* label, Colour colour) {
    return LabelConfig::GetLabelColor(label) == colour;
  };
  EXPECT_TRUE(is("HOT", {1, 0, 0, 1}));
  EXPECT_TRUE(is("NEW", {0, 1, 0, 1}));
  EXPECT_TRUE(is("odd", {0, 1, 0, 1}));
}

}  // namespace
