/*
 * Plays the online room screens against a scripted server and checks the texts shown, the requests
 * sent and the events logged. The fixture opens the room scene with four rooms in the server's
 * reply, waits until the list can be refreshed, then throws away what was sent and logged on the
 * way. Replies are kept by number: 2 answers the room list, 7 the making of a room, 8 the joining.
 * A test taps a button or calls the handler, lets time run so that boxes can open, and then reads
 * the box that is in front.
 */
#include "online/lobby/room_list_controller.h"

#include <gtest/gtest.h>

#include "config/text/localization.h"
#include "navigation/messages/message_invite_friends.h"
#include "navigation/scene_manager.h"
#include "online/battle_screens.h"
#include "online/lobby/join_and_create_controller.h"
#include "online/lobby/message_online.h"
#include "online/lobby/room_player_handler.h"

using namespace Mutiplayer;

namespace {

class RoomsTest : public BattleScreensTest {
 protected:
  Ref<RoomListController> list;
  Ref<RoomPlayerHandler> handler;

  void SetUp() override {
    BattleScreensTest::SetUp();
    // Set before the scene opens, so that the first request for the list already finds its rooms.
    server.replies[2] = Json::Parse(R"({"result_code": 1, "room_list": [
        {"unique_id": "1", "status": 3, "member_count": 1, "max_player": 4, "room_name": "<b>{0}</b>"},
        {"unique_id": "2", "status": 1, "member_count": 4, "max_player": 4},
        {"unique_id": "3", "status": 5, "member_count": 3, "max_player": 4},
        {"unique_id": "4", "status": 1, "member_count": 1, "max_player": 4, "password": "HAVE_PASS"}]})")
                            .value;
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer);
    // The controller is null until the scene has loaded, so it is looked up anew at each try and
    // the && keeps the button from being read too early.
    ASSERT_TRUE(app.runUntil(
        [&] { return (list = FindOfType<RoomListController>()) && list->btnRefeshObj->IsActive(); }));
    app.run(1);
    handler = FindOfType<RoomPlayerHandler>();
    // Tests compare the whole of what was sent and logged, so what the opening left there has to
    // go first.
    server.Take();
    localSink().clear();
  }

  // Counts rows as they are shown, not by room ids: after opening, row 0 is room "3".
  RoomListItem& Row(int index) { return *list->rooms->ShownItem(index)->Get<RoomListItem>(); }
  // Reads a text of whichever box type the member pointer belongs to. A missing box, a hidden one
  // and an empty text all give "".
  template <class Box>
  std::string Shown(Ref<TextOrv> Box::*text) {
    app.run(1);
    const Ref<Box> box = FindOfType<Box>();
    return box && box->object().IsActiveInHierarchy() ? (box.Get()->*text)->Text() : "";
  }
  // The message that stops the player, which is closed then.
  std::string Message() {
    const std::string text = Shown(&MessageInviteFriends::lbtitle);
    // A text that isn't empty proves that the box exists. Closing it here lets a second call tell
    // whether another message was waiting.
    if (!text.empty()) FindOfType<MessageInviteFriends>()->Close();
    app.run(1);
    return text;
  }
  JoinAndCreateController& Popup(const char* button) {
    app.tap(*FindObject(button));
    app.run(1);
    return *FindOfType<JoinAndCreateController>();
  }
  // Once something is found the callback returns true at the first object of any later root as
  // well. Null means that no root has that name.
  static const SceneObject* FindObject(const char* name) {
    const SceneObject* found = nullptr;
    for (SceneObject* const root : RootObjects()) {
      root->Visit(false, [&](const SceneObject& object) {
        if (object.name() == name) found = &object;
        return found != nullptr;
      });
    }
    return found;
  }
};

// Rooms 3 and 4 can be joined and come first; a password alone doesn't change a room's status
// text. Room 1 has status 3 and is being played, and room 2 is full with 4 of 4 though its status
// is 1, like that of room 4.
TEST_F(RoomsTest, ShowsOpenRoomsFirstAndSaysWhyOthersCantBeJoined) {
  struct Case {
    const char *id, *says, *message;
  };
  const Case cases[] = {
      {"3", "", ""}, {"4", "", ""}, {"1", "RoomIsPlaying", "433"}, {"2", "RoomIsFull", "432"}};
  for (int i = 0; i < 4; ++i) {
    EXPECT_EQ(Row(i).roomID->Text(), cases[i].id);
    EXPECT_EQ(Row(i).status->Text(), *cases[i].says ? Localization::Get(cases[i].says) : "");
    if (!*cases[i].message) continue;
    Row(i).JoinRoom();
    EXPECT_EQ(Shown(&MessageOnline::lbCommand), Localization::Get(cases[i].message));
    FindOfType<MessageOnline>()->OnClose();
    app.run(1);
  }
  // Row 2 is room 1, whose name looks like markup and a placeholder. Players choose such names, so
  // it has to appear letter by letter.
  EXPECT_EQ(Row(2).roomName->Text(), "<b>{0}</b>");
  EXPECT_FALSE(Row(2).roomName->style.markup);
  // Both refusals came from what the list already knew; the server wasn't asked.
  EXPECT_TRUE(server.Take().empty());
  list->SortBtnTap();
  app.step();
  EXPECT_EQ(Row(0).roomID->Text(), "1");
}

TEST_F(RoomsTest, TakesANumberAndNothingElse) {
  JoinAndCreateController& popup = Popup("ByNumber");
  // Nothing typed and eleven digits each get their own message, and the popup stays open for
  // another try.
  for (const auto& [typed, says] : {std::pair("", "820"), {"12345678901", "493"}}) {
    popup.inputName->SetText(typed);
    popup.RequestServer();
    EXPECT_EQ(Shown(&MessageOnline::lbCommand), Localization::Get(says));
    FindOfType<MessageOnline>()->OnClose();
    app.run(1);
    EXPECT_TRUE(popup.object().IsActiveInHierarchy());
  }
  // The number is sent without its leading zeros: "007" asks for room "7".
  popup.inputName->SetText("007");
  popup.inputPassword->SetText("ode");
  popup.RequestServer();
  app.run(1);
  const std::vector<std::string> asked = server.Take();
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_EQ(asked[0], R"(? {"type":8,"data":{"unique_id":"7","password":"ode"}})");
}

TEST_F(RoomsTest, SaysWhyNobodyOpensAndLetsThePlayerTryAgain) {
  for (const auto& [code, text] : {std::pair(3, "437"), {4, "433"}, {5, "432"}, {6, "819"}, {9, "438"}}) {
    // Replaced in each round, so the same call meets another refusal.
    server.replies[8] = Json::Object({{"result_code", code}});
    handler->JoinGameRoom("4", "wrong");
    EXPECT_EQ(Message(), Localization::Get(text));
  }
  // Without replies the server stays silent. A list request and two tries to join then wait
  // together, and must end in one message, the same text that code 9 gives.
  server.replies.clear();
  handler->RequestRoomList();
  handler->JoinGameRoom("4", "");
  handler->JoinGameRoom("4", "");
  app.run(9);
  // The player's action counts as under way until the message has been closed.
  EXPECT_TRUE(handler->HasUserAction());
  EXPECT_EQ(Message(), Localization::Get("438"));
  EXPECT_EQ(Message(), "");  // once
  EXPECT_FALSE(handler->HasUserAction());
}

TEST_F(RoomsTest, CountsARoomThatIsMadeAndOneThatIsRefused) {
  server.replies[7] = Json::Object({{"result_code", 0}});
  JoinAndCreateController& popup = Popup("New");
  popup.RequestServer();
  // The second call comes while the first is unanswered and must not add an event of its own.
  popup.RequestServer();
  EXPECT_EQ(Message(), Localization::Get("850") + "\n{0}");
  EXPECT_EQ(Events(), "onlinemode_cm_createroom_click\nonlinemode_cm_createroom\n");

  // The refused try has logged its events; without this the exact comparison below would include
  // them.
  localSink().clear();
  server.replies[7] = Json::Parse(R"({"result_code": 1, "unique_id": "9", "owner": "me", "room_type": 1,
                                      "list_player_view": [{"sid": "me"}]})")
                          .value;
  Popup("New").RequestServer();
  // The scene changes some frames after the reply, so the test waits for it instead of counting
  // frames.
  ASSERT_TRUE(
      app.runUntil([] { return Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::Lobby; }));
  app.run(1);
  // The popup went away with the old scene, and the count of open ones must have followed.
  EXPECT_EQ(Cantrels::SceneManager::Instance()->popUpActive, 0);
  EXPECT_EQ(Events(), "onlinemode_cm_createroom_click\nMP Room\nonlinemode_cm_createroom\n");
}

}  // namespace
