// Who the player is to others, and what the server of the boards has to say to it.

#include "rankings/boards_peer.h"

namespace {

// Begin is apart from the constructor so that a test can set the profile and the answers of the
// server before the player is registered.
struct Identity : testing::Test {
  Identity() { MakeGameContent(); }
  void Begin() {
    UserProfileServices::Instance()->Initialize();
    app.run(1);
  }
  // What is wrong with it; "" when it was taken, "?" without an answer.
  std::string Rename(const std::string& name) {
    // Shared with the callback, which may still be called after the second that is waited here.
    auto answer = std::make_shared<std::string>("?");
    UserProfileServices::Instance()->UpdateUser(
        name, "", [answer](const auto& fault) { *answer = fault.value_or(""); });
    app.run(1);
    return *answer;
  }
  TestApp app;
};

TEST_F(Identity, IsMadeOnceAndNeedsNoServer) {
  Begin();
  const std::string id = UserProfileServices::Instance()->FirebaseId(), name = Profile().username,
                    face = Profile().avatarId;
  // 36 is the length of a UUID written with its hyphens. The name is "User #", six characters, and
  // ten more.
  EXPECT_EQ(id.size(), 36u);
  EXPECT_TRUE(name.starts_with("User #") && name.size() == 16) << name;
  EXPECT_TRUE(face >= "avatar_1" && face <= "avatar_7") << face;
  EXPECT_FALSE(Profile().country.empty());
  EXPECT_EQ(Rename("Clara"), "");
  // The app is killed and not closed, so the id, the face and the new name must have been stored
  // by then.
  app.kill();
  Begin();
  EXPECT_EQ(UserProfileServices::Instance()->FirebaseId(), id);
  EXPECT_EQ(Profile().username, "Clara");
  EXPECT_EQ(Profile().avatarId, face);
}

TEST_F(Identity, IsToldToTheServerUntilItIsTaken) {
  // A taken name, an unreadable body and a 409 all settle the registration. A 500 or no answer
  // leaves it open, and the next start asks again. Only a readable answer may change the name.
  const struct {
    HttpPeer::Answer answer;
    const char* name;
    bool asksAgain;
  } cases[] = {{{.body = R"({"body":{"name":"Clara2"}})"}, "Clara2", false},
               {{.body = "?"}, "Clara", false},
               {{.status = 409}, "Clara", false},
               {{.status = 500}, "Clara", true},
               {{.delay = 100}, "Clara", true}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.answer.status);
    app.restart();
    // Forgets the id and the mark of the case before, which would otherwise keep this one from
    // registering.
    preferences().DeleteAll();
    Profile().username = "Clara";
    BoardsPeer peer;
    peer.Answers("/spin-off/users", one.answer);
    Begin();
    // Enough to give up on the answer that takes 100 seconds, and to show that one start sends no
    // more than one registration.
    app.run(25);
    EXPECT_EQ(Profile().username, one.name);
    EXPECT_EQ(peer.Asks("POST"), 1);
    app.restart();
    // A new peer counts from zero, so it sees only what the second start sends.
    BoardsPeer next;
    Begin();
    EXPECT_EQ(next.Asks("POST"), int(one.asksAgain));
  }
}

TEST_F(Identity, KeepsTheOldNameWhereTheServerRefusesTheNewOne) {
  Profile().username = "Clara";
  BoardsPeer peer;
  peer.Answers("/spin-off/users", {.status = 503});
  Begin();
  EXPECT_FALSE(Rename("Amy").empty());
  EXPECT_EQ(Profile().username, "Clara");
  // Who wasn't registered at the start is so now, with the new name.
  peer.Answers("/spin-off/users", {.body = R"({"body":{"name":"Amy"}})"});
  EXPECT_EQ(Rename("Amy"), "");
  EXPECT_EQ(Profile().username, "Amy");
  // The rename went out as a registration, since there was no player on the server to change yet.
  EXPECT_EQ(peer.Asks("PUT"), 0);
  peer.Answers("/spin-off/users", {.status = 400, .body = R"({"message":"duplicate key"})"});
  // Now that the player is registered, the words of the server are handed on as the fault and the
  // old name stays.
  EXPECT_EQ(Rename("Leo"), "duplicate key");
  EXPECT_EQ(Profile().username, "Amy");
  // Rename gives no avatar, so the request has to carry the present one.
  EXPECT_EQ(Json::Parse(peer.asked().back().body).value["avatar"].AsText(), Profile().avatarId);
}

// Clara's registration is answered when Ben plays already.
TEST_F(Identity, TakesNoAnswerThatWasForAnother) {
  Profile().username = "Clara";
  BoardsPeer peer;
  // Begin runs for one second only, so this answer is still on its way when the player changes.
  peer.Answers("/spin-off/users", {.body = R"({"body":{"name":"Clara2"}})", .delay = 3});
  Begin();
  const std::string clara = UserProfileServices::Instance()->FirebaseId();
  PlayerDataModel ben;
  ben.username = "Ben";
  PlayerDataService::Instance()->LetAnotherPlay(std::move(ben));
  // Ben's own registration has to fail, so that only the late answer for Clara could set the mark
  // checked below.
  peer.Answers("/spin-off/users", {.status = 500});
  app.run(5);
  EXPECT_NE(UserProfileServices::Instance()->FirebaseId(), clara);
  EXPECT_EQ(Profile().username, "Ben");
  EXPECT_EQ(preferences().GetInt(UserProfileServices::RemoteUserCreatedKey), 0);
  peer.Answers("/spin-off/users", {.body = "{}"});
  EXPECT_EQ(Rename("Leo"), "");
  EXPECT_EQ(Profile().username, "Leo");

  // The server has lost all players: this one comes anew.
  const int before = peer.Asks("POST");
  peer.Answers("/spin-off/users", {.status = 404});
  EXPECT_NE(Rename("Amy"), "");
  // The rename that meets a 404 tries to register at once, which is refused as well. The next one
  // must register again, since the player no longer counts as known.
  EXPECT_EQ(peer.Asks("POST"), before + 1);
  peer.Answers("/spin-off/users", {.body = "{}"});
  EXPECT_EQ(Rename("Amy"), "");
  EXPECT_EQ(peer.Asks("POST"), before + 2);
}

}  // namespace
