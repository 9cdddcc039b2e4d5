/*
 * Tests the chat box of a battle: the lines it keeps, the ban that holds it shut and the list of
 * muted players. The chat is built from its template under a canvas of its own, without a room or
 * server. It reads the player's ban from the shared battle session, which the tests change
 * directly.
 */
#include "online/chat/chat_char_controller.h"

#include <gtest/gtest.h>

#include "config/config_manager.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "navigation/view_stack/sv_root.h"
#include "online/battle_server.h"
#include "online/lobby/mute_list.h"
#include "online/net/battle_session.h"

using namespace Mutiplayer;

namespace {

class ChatTest : public testing::Test {
 protected:
  // The comma runs MakeGameContent first and drops its result, so the content exists before the
  // app starts.
  TestApp app{{.firstScene = (MakeGameContent(), "Battles")}};
  Ref<ChatCharController> chat;

  void SetUp() override {
    app.step();
    SceneObject& canvas = SceneObject::Make("Canvas");
    canvas.Add<Canvas>();
    chat = Instantiate(LoadResource<Template>("templates/online/Chat")->root(), &canvas)
               .Get<ChatCharController>();
    preferences().SetInt("Accept_Terms_Chat", 1);
    battleSession().CurrentBattleUser = std::make_shared<ServerPlayerView>();
  }
  int Lines() const { return int(chat->parent->children().size()) - 1; }  // without their pattern
};

TEST_F(ChatTest, KeepsAHundredLinesAsTheyWereTyped) {
  ServerPlayerView other;
  other.sid = "other", other.user_name = "<b>{0}</b>";
  for (int i = 0; i <= 100; ++i) {
    chat->AddChatItemToBox("me", other, "<b>" + std::to_string(i));
    app.step();
  }
  EXPECT_EQ(Lines(), 100);
  const ChatContentItem& first = *chat->parent->children()[1]->Get<ChatContentItem>();
  EXPECT_EQ(first.contentChat[1]->Text(), "<b>1");
  EXPECT_FALSE(first.contentChat[1]->style.markup);
  EXPECT_EQ(first.userChatName->Text(), "<b>{0}</b>");
}

TEST_F(ChatTest, ABanEndsHoweverOftenTheChatIsTried) {
  ServerPlayerView& me = *battleSession().CurrentBattleUser;
  // 25 hours, 1 minute and 1 second: 90000 + 60 + 1. Hours go on past 24.
  me.banTime = 90061;
  battleSession().timeSinceLoginBM = Time().RealTime();
  chat->CheckShowChat();
  app.run(0.7);
  EXPECT_FALSE(chat->onShowChatBox());
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "WarningChatFeaturePopup");
  EXPECT_EQ(SV_Root::Instance()->top()->object().Find("Box/Time")->Get<Label>()->Text(), "25:01:01");

  // Five tries end at 1.75 seconds, within the ban; the sixth comes at 2.1. If a try began the ban
  // anew, the chat would still be shut then.
  me.banTime = 2;
  battleSession().timeSinceLoginBM = Time().RealTime();
  for (int i = 0; i < 5; ++i) {
    app.run(0.35);
    chat->CheckShowChat();
  }
  EXPECT_FALSE(chat->onShowChatBox());
  app.run(0.35);
  chat->CheckShowChat();
  EXPECT_TRUE(chat->onShowChatBox());
}

TEST_F(ChatTest, AMutedPlayerStaysMutedAndNobodyElseIs) {
  ServerPlayerView guest, account, nobody;
  guest.user_id = "UserId_1", guest.device_id = "phone";
  account.user_id = "42";
  Mute(guest);
  Mute(account);
  Mute(nobody);
  app.run(1);
  app.kill();
  // The guest returns with another user_id but the same device, and stays muted. A player without
  // any id must not be stored, or others without one would match.
  guest.user_id = "UserId_2";
  EXPECT_TRUE(IsMuted(guest) && IsMuted(account));
  EXPECT_FALSE(IsMuted(nobody));
  Unmute(guest);
  EXPECT_FALSE(IsMuted(guest));
}

}  // namespace
