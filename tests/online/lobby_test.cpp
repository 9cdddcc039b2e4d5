/*
 * Tests the lobby where players gather before a battle, both in a quick search and in a room with
 * a host. Each test opens the scene, plays the server's part by pushing numbered messages, and
 * then looks at the labels, the requests that reached the server and the events that were logged.
 * Requests are consumed when they are counted, so every count covers the time since the previous
 * one. Time is moved by hand, in single frames or in long ones.
 */
#include "online/lobby/lobby_scene_controller.h"

#include <gtest/gtest.h>

#include "config/text/localization.h"
#include "navigation/messages/message_invite_friends.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "online/battle_screens.h"
#include "online/lobby/mute_seat_actions.h"
#include "online/lobby/onboarding_online.h"

using namespace Mutiplayer;

namespace {

// The lobby is found anew by each Open, since the scene and its objects are replaced.
class LobbyTest : public BattleScreensTest {
 protected:
  Ref<LobbySceneHandler> lobby;

  // Clears the logged events first, so Events() tells of this visit alone. The lobby counts as
  // open once its back button is active.
  void Open(ROOM_TYPE type) {
    localSink().clear();
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::Lobby, type);
    ASSERT_TRUE(
        app.runUntil([&] { return (lobby = FindOfType<LobbySceneHandler>()) && lobby->back->IsActive(); }));
    app.step(5);
  }
  // Ranks follow the order of the names, from 0. The user name carries a tag and a placeholder to
  // show that neither is interpreted.
  static Json Room(ROOM_TYPE type, std::vector<std::string> players, const std::string& owner) {
    Json room =
        Json::Object({{"result_code", 1}, {"unique_id", "1007"}, {"room_type", int(type)}, {"owner", owner}});
    Json list = Json::Array();
    for (const std::string& sid : players) {
      list.Add(Json::Object({{"sid", sid}, {"user_name", "<b>{0}</b>"}, {"rank", int(list.size())}}));
    }
    room.Set("list_player_view", list);
    return room;
  }
  void Push(int type, Json push) {
    push.Set("type", type);
    server.Push(push.Dump());
    app.step(2);
  }
  // In long frames, but none in which the connection would be given up.
  void Wait(int seconds) {
    // The long frame and the short step after it make up one second together.
    for (; seconds > 0; --seconds) {
      app.hitch(1 - 1 / 60.0);
      app.step();
    }
  }
  // Into a room of one's own, as the list of rooms leads there.
  void OpenRoom(const Json& room) {
    // The connection comes first, then the room's record, then the scene, which finds the room in
    // place. The requests made on the way are dropped, so that counts begin at zero.
    FindOfType<BattleModeLogin>()->ConnectBattleMode(MutiplayerMode::CustomMatch, {});
    app.step(5);
    SocketIOManager::Instance()->Room = std::make_shared<RoomServerData>();
    SocketIOManager::Instance()->Room->AppendJsonObject(room);
    Open(ROOM_TYPE::NORMAL);
    server.Take();
  }
  // Takes every waiting request, also those of other types. The text before the first brace is the
  // mark of a request that wants an answer.
  int Asked(RequestType type) {
    return int(std::ranges::count_if(server.Take(), [type](const std::string& request) {
      return Json::Parse(request.substr(request.find('{'))).value["type"].AsInt() == int(type);
    }));
  }
  // Lets a second pass before it looks, which is part of the timing of the tests that call it.
  std::vector<std::string> Messages() {
    app.run(1);
    std::vector<std::string> texts;
    for (const auto* box : FindAllOfType<MessageInviteFriends>()) texts.push_back(box->lbtitle->Text());
    return texts;
  }
};

// The clock shows the seconds of the search and stops once another player is there: two seconds
// later it still says 01:00.
TEST_F(LobbyTest, CountsUntilPlayersAreFound) {
  Open(ROOM_TYPE::RANK);
  EXPECT_EQ(Asked(RequestType::JoinQuickMatch), 1);
  Wait(59);
  EXPECT_EQ(lobby->lbCountDownTour->Text(), "00:59");
  app.run(1);
  EXPECT_EQ(lobby->lbCountDownTour->Text(), "01:00");
  Push(1, Room(ROOM_TYPE::RANK, {"me", "other"}, "other"));
  EXPECT_EQ(battleSession().RecentRoomNum(), "") << "nobody can join it by number";
  app.run(2);
  EXPECT_EQ(lobby->lbCountDownTour->Text(), "01:00");
  EXPECT_EQ(lobby->listItemView[1]->lbName->Text(), "<b>{0}</b>");
  EXPECT_FALSE(lobby->listItemView[1]->lbName->style.markup);

  Push(4, Room(ROOM_TYPE::RANK, {"me", "other"}, "other"));
  EXPECT_EQ(lobby->lbCountDownTour->Text(), Localization::Get("502"));
  // The match is already starting, so the back key must not leave. The events below would
  // otherwise contain "MP Player Leave Room".
  lobby->OnBackKeyAndroid();  // too late
  app.run(3.2);
  EXPECT_EQ(Events(),
            "MP Open Online\nMP_quickmatch_Click\nonlinemode_qm_searchingplayer\nMP MoveTo Gameplay\n"
            "MP Step1  Begin To Moveto\nMP_quickmatch_start\n");
}

// Going back also closes the connection, which the server notices by the client's number. The next
// visit has to connect and ask for a match again.
TEST_F(LobbyTest, LeavesASearchAndTheServer) {
  Open(ROOM_TYPE::RANK);
  int64_t gone = 0;
  server.server.onGone = [&](int64_t who) { gone = who; };
  lobby->OnBackKeyAndroid();
  app.run(1);
  EXPECT_EQ(gone, server.client);
  EXPECT_EQ(Events(), "MP Open Online\nMP_quickmatch_Click\nMP Player Leave Room\n");

  server.Take();
  Open(ROOM_TYPE::RANK);
  EXPECT_EQ(Asked(RequestType::JoinQuickMatch), 1);
}

// The same found match ends in three ways: two kinds of message and a lost connection. Each must
// give its own text, once, and keep the match from starting.
TEST_F(LobbyTest, SaysOnceWhatEndsAFoundMatch) {
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[this] { Push(12, Json::Object()); }, "193"},
      {[this] {
         Push(3, Json::Object({{"reason", 2}}));
       },
       "871"},
      {[this] { server.server.Close(server.client); }, "312"},
  };
  for (const auto& [happens, text] : cases) {
    Open(ROOM_TYPE::RANK);
    Push(4, Room(ROOM_TYPE::RANK, {"me", "other"}, "other"));
    // A popup is open beforehand to check that it is closed in favour of the message.
    SV_Root::Instance()->LoadPopup("OnboardingOnline");
    app.run(0.5);
    happens();
    EXPECT_EQ(Messages(), std::vector<std::string>{Localization::Get(text)}) << text;
    EXPECT_FALSE(SV_Root::Instance()->HavePopup()) << "it would lie over the message";
    // Together with the second inside Messages, this outlasts the time after which the match would
    // have started, and a repeated message would show up in the count.
    app.run(2.5);
    EXPECT_EQ(Messages().size(), 1u) << text;
    EXPECT_EQ(Events().find("MP_quickmatch_start"), std::string::npos) << text;
    Cantrels::SceneManager::Instance()->CloseScene();
    app.restart();
    app.step();
  }
}

// Alone, the host's click sends nothing. A guest doesn't see the button. Two clicks in a row with
// a second player present send one request.
TEST_F(LobbyTest, TheHostStartsWithASecondPlayer) {
  OpenRoom(Room(ROOM_TYPE::NORMAL, {"me"}, "me"));
  lobby->playOnlineBtn->Click();
  EXPECT_EQ(Asked(RequestType::Move2GamePlay), 0);
  Push(1, Room(ROOM_TYPE::NORMAL, {"me", "other"}, "other"));
  EXPECT_FALSE(lobby->playOnlineBtn->object().IsActive());
  Push(1, Room(ROOM_TYPE::NORMAL, {"me", "other"}, "me"));
  lobby->playOnlineBtn->Click();
  lobby->playOnlineBtn->Click();
  EXPECT_EQ(lobby->lbMessage->Text(), Localization::Get("MatchBegins"));
  app.step(2);
  EXPECT_EQ(Asked(RequestType::Move2GamePlay), 1);
}

// When "third" leaves, "other" moves from seat 2 to seat 1. Reporting must stay unavailable there,
// so it has to be remembered for the player and not for the seat.
TEST_F(LobbyTest, APlayerIsReportedOnceAlsoOnAnotherSeat) {
  OpenRoom(Room(ROOM_TYPE::NORMAL, {"me", "third", "other"}, "me"));
  // Room() sends no user_id, so the player gets one here.
  SocketIOManager::Instance()->Room->GetPlayer("other")->user_id = "42";
  const auto isOffered = [this](size_t seat) {
    lobby->listItemView[seat]->OnPressed();
    return lobby->listItemView[seat]->dropBox->btnReport->IsActive();
  };
  EXPECT_TRUE(isOffered(2));
  lobby->listItemView[2]->dropBox->Report();
  app.step(2);
  EXPECT_EQ(Asked(RequestType::ReportUser), 1);
  Push(1, Room(ROOM_TYPE::NORMAL, {"me", "other"}, "me"));
  EXPECT_FALSE(isOffered(1));
}

// The countdown runs from the moment the message comes, not from the opening of the room: told
// after 100 seconds, the host still waits the full 60. A guest sends no request at all.
TEST_F(LobbyTest, StartsByItselfSoLongAfterItWasTold) {
  struct Case {
    const char* host;
    int toldAfter, seconds, requests;
  };
  for (const Case& one : {Case{"me", 0, 65, 1}, Case{"me", 100, 60, 1}, Case{"other", 0, 65, 0}}) {
    OpenRoom(Room(ROOM_TYPE::NORMAL, {"me", "other"}, one.host));
    Wait(one.toldAfter);
    Push(5, Json::Object({{"auto_mode", true}, {"time_to_start", one.seconds}}));
    // Stops one second short of the start, where nothing may have been sent; the 1.2 seconds
    // further down then pass it.
    Wait(one.seconds - 1);
    EXPECT_EQ(Asked(RequestType::Move2GamePlay), 0);
    EXPECT_FALSE(lobby->autoMode->IsActive());
    app.run(1.2);
    EXPECT_EQ(Asked(RequestType::Move2GamePlay), one.requests);
    app.run(4.5);
    EXPECT_FALSE(lobby->autoMode->IsActive());
    app.restart();
    app.step();
  }
  // Alone one goes on waiting.
  OpenRoom(Room(ROOM_TYPE::NORMAL, {"me"}, "me"));
  Push(5, Json::Object({{"auto_mode", true}, {"time_to_start", 5}}));
  // Four times the announced 5 seconds. Nobody else has come, so no request goes out and the
  // button for the automatic mode is back.
  Wait(20);
  EXPECT_EQ(Asked(RequestType::Move2GamePlay), 0);
  EXPECT_TRUE(lobby->autoMode->IsActive());
}

TEST_F(LobbyTest, AnInvitationIsAnsweredOnce) {
  std::vector<bool> answers;
  const OnboardingOnlineController::IsComplete answered = [&](bool isYes) { answers.push_back(isYes); };
  for (const bool isYes : {true, false}) {
    SV_Root::Instance()->LoadPopup("OnboardingOnline", answered);
    app.run(1);
    const Ref<OnboardingOnlineController> popup = FindOfType<OnboardingOnlineController>();
    ASSERT_TRUE(popup);
    // No frame passes between the two presses, so the second one reaches the popup before it can
    // have gone. Each round must still add one answer.
    for (int press = 0; press < 2; ++press) isYes ? popup->OnYesBtn() : popup->OnKeyBack();
    app.run(1);
    EXPECT_EQ(OnboardingOnlineController::isClickYesBtn(), isYes);
  }
  EXPECT_EQ(answers, (std::vector<bool>{true, false}));
  EXPECT_EQ(preferences().GetInt("GetTotalShowPopupSuggestOnline"), 3);
}

}  // namespace
