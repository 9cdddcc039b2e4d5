// The player's own page, its popups and the tab of the boards, as a player uses them.

#include "ads/ad_helper.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/boards/leaderboard_item.h"
#include "rankings/boards_peer.h"
#include "rankings/profile/avatar_select.h"
#include "rankings/profile/profile_editor.h"

namespace {

using Orvane::AvatarSelectGroup, Orvane::LeaderboardItem;

// Starts at home with a profile set up beforehand. A popup that was opened is reached as the top
// of SV_Root.
struct ProfilePage : testing::Test {
  HomeRun run{4, [] {
                Profile().username = "User #0123456789";
                // No face has this id, which the test of the faces relies on.
                Profile().avatarId = "avatar_99";
              }};
  void Open(Scenes popup) {
    Cantrels::SceneManager::Instance()->OpenPopup(popup);
    run.app.run(1);
  }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  // Types that name and saves it; answers what the editor says to it.
  std::string Type(const char* name) {
    SceneObject& editor = SV_Root::Instance()->top()->object();
    editor.GetInChildren<InputField>()->SetText(name);
    EXPECT_TRUE(run.app.tap("Save"));
    run.app.run(0.5);
    // No popup means that the name was taken and the editor has closed. That is asked first
    // because editor may then refer to an object that is gone.
    return Popup().empty() ? "" : editor.Get<ProfileEditor>()->txtError->Text();
  }
};

TEST_F(ProfilePage, TakesNamesThatOthersCanRead) {
  Open(Scenes::EditUserProfilePopUp);
  ASSERT_TRUE(run.app.tap("Save"));  // the game's own name, unchanged
  run.app.run(0.5);
  EXPECT_EQ(Popup(), "");
  // The second name has 17 characters and is refused; the same name with 16 is taken below. A
  // space and an accented letter are refused too.
  for (const char* name : {"", "Clara_van-B.12345", "Clara B", "Clarté"}) {
    Open(Scenes::EditUserProfilePopUp);
    EXPECT_NE(Type(name), "") << name;
  }
  // The editor that refused the last name is still open, so it is typed into without another Open.
  EXPECT_EQ(Type("Clara_van-B.1234"), "");
  EXPECT_EQ(Profile().username, "Clara_van-B.1234");
}

TEST_F(ProfilePage, HasTheNewNameAlsoWhenItsEditorHasGone) {
  BoardsPeer peer;
  // The answer takes 2 seconds, but Type waits only 0.5 before the popups are closed. The reply
  // therefore finds no editor, and still has to bring the name into the profile and end the
  // waiting.
  peer.Answers("/spin-off/users", {.body = "{}", .delay = 2});
  Open(Scenes::EditUserProfilePopUp);
  Type("Clara");
  SV_Root::Instance()->CloseAllPopup();
  run.app.run(3);
  EXPECT_EQ(Profile().username, "Clara");
  EXPECT_FALSE(Cantrels::SceneManager::Instance()->IsWaiting());
}

TEST_F(ProfilePage, OpensTheFaceForWhichTheVideoWasAsked) {
  AdHelper::Instance()->Ask({.type = TypeReward::Ruby});  // wakes the ads
  run.app.run(5);
  SV_Root::Instance()->CloseAllPopup();
  Open(Scenes::EditAvatarPopUp);
  AvatarSelectGroup& faces = *SV_Root::Instance()->top()->object().GetInChildren<AvatarSelectGroup>();
  EXPECT_EQ(faces.SelectedItem()->AvatarId(), "avatar_1");  // there is no 99
  EXPECT_FALSE(faces.Find("avatar_12")->IsLocked());
  faces.SelectAvatar(faces.Find("avatar_13"));
  // A locked face offers Unlock in place of Save.
  EXPECT_FALSE(run.app.tap("Save"));
  ASSERT_TRUE(run.app.tap("Unlock"));
  // The choice moves on to 14 while the video is still to come. The reward must go to 13, which
  // was selected when Unlock was tapped, and not to whatever is selected when the video ends.
  faces.SelectAvatar(faces.Find("avatar_14"));
  run.app.run(6);
  EXPECT_FALSE(faces.Find("avatar_13")->IsLocked());
  EXPECT_TRUE(faces.Find("avatar_14")->IsLocked());
  EXPECT_TRUE(Profile().unlockedAvatars.Has("avatar_13"));
  EXPECT_EQ(Profile().avatarId, "avatar_99") << "open, not chosen";
}

TEST_F(ProfilePage, PlaysTheLastSongsAgain) {
  const SongRow song = run.Song(3);
  Profile().AddSongPlayed(song->id, song->qrdID);
  Profile().UpdateSongDataScore(song->id, 0, 2, 1200, false, song->qrdID);
  ASSERT_TRUE(run.app.tap("Me"));
  run.app.run(1);
  const SongCardUGUI& card = *run.Home().object().FindBelow("Song1")->Get<SongCardUGUI>();
  EXPECT_EQ(card.Model(), song);
  EXPECT_EQ(card.from, "profile");
  // One song was played, so the second card has nothing to show and must be hidden.
  EXPECT_FALSE(run.Home().object().FindBelow("Song2")->IsActive());
  card.object().GetInParents<ScrollView>()->SetOffset({0, 300});
  run.app.step(2);
  run.app.tap(*card.object().Find("Controls/Level/Open"));
  EXPECT_TRUE(run.app.runUntil(PlayedRun::CanStart));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), song);
}

TEST(BoardsTab, ShowsTheBoardThatWasAskedForLast) {
  MakeGameContent();
  HomeRun run(4, [] { Profile().country = "fr"; });
  BoardsPeer peer;
  // The world's board takes 2 seconds and the country's 0.5, so what was asked for first is
  // answered last.
  peer.Answers([](const HttpPeer::Asked& asked) {
    const bool isWorld = asked.path.find("global") != asked.path.npos;
    return HttpPeer::Answer{.body = isWorld ? R"({"body":[{"name":"World","rank":1}]})"
                                            : R"({"body":[{"name":"Country","rank":1}]})",
                            .delay = isWorld ? 2.0 : 0.5};
  });
  UserProfileServices::Instance()->Initialize();
  run.Home().OnSet(MergeSceneType::LEADERBOARD);
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("Country"));
  // Long enough for both answers. The world's rows come about a second after the tap and must not
  // replace those of the country.
  run.app.run(3);
  // The name in the first visible row that is not the player's own, or no text when there is none.
  const auto shown = [&] {
    for (const LeaderboardItem* row : FindAllOfType<LeaderboardItem>())
      if (row->object().IsActiveInHierarchy() && row->object().name() != "Self")
        return row->_txtUsername->text();
    return std::string();
  };
  EXPECT_EQ(shown(), "Country");
  ASSERT_TRUE(run.app.tap("World"));
  // Far less than the 2 seconds a new answer takes, so these rows must come from the answer that
  // was already received.
  run.app.run(0.1);
  EXPECT_EQ(shown(), "World");
}

}  // namespace
