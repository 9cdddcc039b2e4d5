/*
 * Sets the player's totals beside a friend's record and can share the two. OnSet takes the record
 * the popup was opened with and looks up both ranks; Show fills the two halves and keeps the
 * record and the ranks, which OnShareClick later sends on. The samples go straight to Show and so
 * skip the lookup.
 */
#include "engine/net/http.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_controller.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/share/social_post.h"
#include "rankings/songs/level_ranking_service.h"
#include "ui/text/fill_text.h"
#include "ui/text/move_text_box.h"

// The player and a friend whom they have passed, side by side. It opens with the friend's record.
class DefeatFriendPopupController : public SSController {
 public:
  Ref<MoveTextBox> myName, friendName;
  Ref<TextOrv> myCrown, myLv, myRank, friendCrown, friendLv, friendRank;
  Ref<PlayerPortrait> myAvatar, friendAvatar;
  Ref<SceneObject> btnShare;

  void OnSet(const Any& data) override;
  void OnViewClick();
  void OnShareClick();
  void Close() { Cantrels::SceneManager::Instance()->CloseScene(); }

  void ShowSample() {
    Profile().username = "Robert";
    Show({.id = "sample", .name = "Antonin", .level = 12, .totalCrown = 84, .country = "cz"}, 3, 5);
  }
  void ShowSampleLong() {
    // Both ranks appear as dashes here, beside a long name and a crown count of seven digits.
    Show({.id = "sample", .name = SampleTexts::kLongTitle, .level = 99, .totalCrown = 1234567}, -1, -1);
  }

 private:
  void Show(const OnePlayerRankingData& passed, int meRank, int friendRank);
  // Empty until the first Show; sharing does nothing till then.
  std::optional<OnePlayerRankingData> youBeatPlayer_;
  int meRank_ = -1, friendRank_ = -1;  // among all friends, by crowns; from 1
};

DESCRIBE(DefeatFriendPopupController) {
  using Popup = DefeatFriendPopupController;
  base<SSController>();
  field("myName", &Popup::myName).Required();
  field("friendName", &Popup::friendName).Required();
  field("myCrown", &Popup::myCrown).Required();
  field("myLv", &Popup::myLv).Required();
  field("myRank", &Popup::myRank).Required();
  field("friendCrown", &Popup::friendCrown).Required();
  field("friendLv", &Popup::friendLv).Required();
  field("friendRank", &Popup::friendRank).Required();
  field("myAvatar", &Popup::myAvatar).Required();
  field("friendAvatar", &Popup::friendAvatar).Required();
  field("btnShare", &Popup::btnShare).Required();
  method("OnViewClick", &Popup::OnViewClick);
  method("OnShareClick", &Popup::OnShareClick);
  // Described under the name OnClose, though the method is Close.
  method("OnClose", &Popup::Close);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void DefeatFriendPopupController::OnSet(const Any& data) {
  const OnePlayerRankingData* const passed = data.As<OnePlayerRankingData>();
  // Data of another type leaves the popup as it is: nothing is filled in and nothing kept.
  if (!passed) return;
  const LevelRankingService& service = *LevelRankingService::Instance();
  const auto place = [&service](const std::string& id) {
    // Ranks are looked up only when the player's own record is there and the sync has finished;
    // until then both are -1. This test also guards the dereference of playerMe in the next step.
    const bool isKnown = service.playerMe() && service.IsSyncFinish();
    return isKnown ? service.infoAllSong().GetRankInFriendLeaderBoard(*service.playerMe(), id) : -1;
  };
  Show(*passed, place(Profile().facebook_id), place(passed->id));
}

void DefeatFriendPopupController::Show(const OnePlayerRankingData& passed, int meRank, int itsRank) {
  // The record is copied, since the reference leads into the opener's data and the share button
  // may be touched much later.
  youBeatPlayer_ = passed;
  meRank_ = meRank, friendRank_ = itsRank;
  const PlayerDataModel& player = Profile();
  // Ranks count from 1, so 0 and below stand for an unknown place: 3 gives "3" and -1 gives "-".
  const auto place = [](int rank) { return rank > 0 ? std::to_string(rank) : "-"; };
  const auto level = [](int number) { return FillText("198", "-", std::to_string(number)); };
  myName->SetPlainText(LevelRankingService::OwnName());
  myCrown->SetText(std::to_string(player.GetTotalCrown()));
  myLv->SetText(level(player.Level()));
  myRank->SetText(place(meRank));
  myAvatar->Show({.isMe = true, .userId = "profile", .country = player.country});
  friendName->SetPlainText(passed.name);
  friendCrown->SetText(std::to_string(passed.totalCrown));
  friendLv->SetText(level(passed.level));
  friendRank->SetText(place(itsRank));
  friendAvatar->Show({.userId = passed.id, .country = passed.country});
  btnShare->SetActive(SocialPost::IsOpen());
}

void DefeatFriendPopupController::OnViewClick() {
  // Two managers are at work: SceneManager closes the popup, and SV_Root loads the leaderboard
  // screen.
  Close();
  SV_Root::Instance()->LoadScreen("LeaderboardPopup");
}

void DefeatFriendPopupController::OnShareClick() {
  if (!youBeatPlayer_) return;
  const PlayerDataModel& player = Profile();
  ShareDataRepones share;
  // The player's crowns and level are read from the profile at the touch, while both ranks and the
  // friend's record are those kept by Show. A rank of -1 is passed on unchanged, and an empty
  // facebook_name becomes "ME".
  share.rawDataUser = {{.rank = meRank_,
                        .fbId = player.facebook_id,
                        .name = player.facebook_name.empty() ? "ME" : player.facebook_name,
                        .totalCrown = player.GetTotalCrown(),
                        .level = player.Level(),
                        .me = true},
                       {.rank = friendRank_,
                        .name = SocialPost::ParseNameUserToShare(youBeatPlayer_->name),
                        .totalCrown = youBeatPlayer_->totalCrown,
                        .level = youBeatPlayer_->level}};
  SocialPost::ShareScreenshot(std::move(share), TYPESCENESHARE::rankUp);
}
