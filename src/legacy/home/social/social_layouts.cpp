// What makes the older tab for friends look different in an experiment: layouts 0 to 4.

#include "actions/actions.h"
#include "catalogue/assets/load_web_image.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "legacy/home/social/merge_scene_aug2.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"

namespace {

ABSceneThemesAug2 Layout() {
  return ABTestManager::Instance()->currThemes;
}
// Only here does a face at the top open and push the rest down.
bool HasFace() {
  return Layout() == ABSceneThemesAug2::Op4;
}

}  // namespace

DESCRIBE_ENUM(ABSceneThemesAug2) {
  using enum ABSceneThemesAug2;
  value("None", None);
  value("Current", Current);
  value("Op1", Op1);
  value("Op2", Op2);
  value("Op3", Op3);
  value("Op4", Op4);
}

// Is there in one layout alone.
class ShowHideForThemes : public Component {
 public:
  ABSceneThemesAug2 themesShow = ABSceneThemesAug2::None;
  // The layout is looked at once, here, so one that changes later neither shows nor hides the
  // object.
  void OnCreated() override { object().SetActive(Layout() == themesShow); }
};
DESCRIBE(ShowHideForThemes) {
  field("themesShow", &ShowHideForThemes::themesShow).Required();
}

// The player's name, level and way to the next one.
class ProfilerControl_Aug2 : public Component {
 public:
  Ref<TextOrv> userName, level;
  Ref<Slider> experience;

  void LoadInfo() {
    const PlayerDataModel& player = Profile();
    const PlayerLevel& reached = PlayerBalances().level.Get();
    // The first name that isn't empty wins: the Facebook one, then Username(), then the text for
    // "TabMe".
    const std::string& name = player.facebook_name.empty() ? player.Username() : player.facebook_name;
    userName->SetPlainText(name.empty() ? Localization::Get("TabMe") : name);
    level->SetText(std::to_string(reached.level));
    // 30 of 120 gives 0.25, and the casts keep this from being an integer division. Where needed
    // is 0 the slider stands full instead of dividing by it.
    experience->SetValue(reached.needed > 0 ? float(reached.experience) / float(reached.needed) : 1);
  }
};
DESCRIBE(ProfilerControl_Aug2) {
  field("userName", &ProfilerControl_Aug2::userName).Required();
  field("level", &ProfilerControl_Aug2::level).Required();
  field("experience", &ProfilerControl_Aug2::experience).Required();
}

// ---- The face at the top

class ProfileMenu_Aug2 : public Component {
 public:
  Ref<UiRect> tweenBG;
  Ref<SceneObject> tweenAvatar, showArrowObj, hideArrowObj, loginObj, profilerObj, loadingObj;
  Ref<ProfilerControl_Aug2> profiler;
  Ref<LoadWebImage> avatar;
  // True while the face is closed or closing. It flips when the movement starts, not when it ends.
  bool hideProfile = true;

  // Flips the state, hides the parts of the old one and starts the movement. The new arrow, and on
  // opening the player's details, appear only in Onfinish, when the height is reached. Tell goes
  // out at once, so that MoveObject moves alongside.
  void ProfileTap() {
    hideProfile = !hideProfile;
    // hideProfile already holds the new state: on closing, the arrow to remove is hideArrowObj,
    // which belongs to the open face.
    for (const auto& part : {hideProfile ? hideArrowObj : showArrowObj, loginObj, profilerObj})
      part->SetActive(false);
    if (hideProfile) loadingObj->SetActive(false);
    Play();
    Tell();
  }
  // Goes through ProfileTap so that parts, tweens and listeners all follow. If the state is right
  // already, nothing moves and nothing is announced.
  void OnSetFirst(bool isHidden) {
    if (isHidden != hideProfile) ProfileTap();
  }

  void OnEnabled() override {
    if (!HasFace()) return;
    using enum MessageBusType;
    MessageBus::Hear(FinishSyncLevelRanking, this, &ProfileMenu_Aug2::OnProfileShow);
    MessageBus::Hear(FacebookLoginFailed, this, &ProfileMenu_Aug2::OnProfileHide);
    MessageBus::Hear(CanMoveMenu, this, &ProfileMenu_Aug2::OnCanMove);
    profilerObj->SetActive(false);
    // A face that was left open closes when it is enabled again.
    OnSetFirst(true);
  }

 private:
  void Play() {
    constexpr float kClosed = 80, kOpen = 222, kAvatarGrows = 1.4f, kTime = 0.25f;
    // After a tap in mid-movement the new tween starts from the height reached so far, so the
    // running one has to end first or both would set the height.
    KillTweens(*this);
    TweenNumber(*this, tweenBG->Height(), hideProfile ? kClosed : kOpen, kTime, [this](float height) {
      tweenBG->SetHeight(height);
    }).OnComplete([this] { Onfinish(); });
    TweenScale(*tweenAvatar, hideProfile ? 1 : kAvatarGrows, kTime);
  }
  void Onfinish() {
    (hideProfile ? showArrowObj : hideArrowObj)->SetActive(true);
    if (!hideProfile) ShowProfile();
  }
  // Runs when the face has opened, and also on FinishSyncLevelRanking, which may come while it is
  // closed. Then it only hides the parts and loads neither details nor picture.
  void ShowProfile() {
    loadingObj->SetActive(false);
    loginObj->SetActive(false);
    profilerObj->SetActive(!hideProfile);
    if (hideProfile) return;
    profiler->LoadInfo();
    DowloadAvatar();
  }
  void DowloadAvatar() {
    const std::string address = PlayerPictureAddress(Profile().facebook_id);
    // Without an address the avatar is left as it is.
    if (!address.empty()) avatar->UpdateImageURL(address);
  }
  void Tell() { MessageBus::Announce(Message(MessageBusType::OnMoveMenu, hideProfile)); }
  void OnProfileShow(Message&) { ShowProfile(); }
  void OnProfileHide(Message&) {
    loadingObj->SetActive(false);
    // After a failed login the login is offered in an open face only; a closed one stays without
    // it.
    loginObj->SetActive(!hideProfile);
    profilerObj->SetActive(false);
  }
  // Repeats the state without changing it, for a listener that wasn't enabled when it was last
  // told.
  void OnCanMove(Message&) { Tell(); }
};
DESCRIBE(ProfileMenu_Aug2) {
  using Menu = ProfileMenu_Aug2;
  field("tweenBG", &Menu::tweenBG).Required();
  field("tweenAvatar", &Menu::tweenAvatar).Required();
  field("showArrowObj", &Menu::showArrowObj).Required();
  field("hideArrowObj", &Menu::hideArrowObj).Required();
  field("loginObj", &Menu::loginObj).Required();
  field("profilerObj", &Menu::profilerObj).Required();
  field("loadingObj", &Menu::loadingObj).Required();
  field("profiler", &Menu::profiler).Required();
  field("avatar", &Menu::avatar).Required();
  method("ProfileTap", &Menu::ProfileTap);
}

// The rest, which makes room for it.
class MoveObject : public Component {
 public:
  Ref<UiRect> panelScale;
  Ref<SceneObject> tween;                       // goes down
  Vec2 scaleFor9_16, scaleFor2_3, scaleFor3_4;  // place and height
  // In older units. By default 155 * 588 / 640 is about 142.4 of ours, which matches the 142 that
  // the face grows from 80 to 222; change one and the other has to follow.
  float moveValue = 155;

  void OnEnabled() override {
    if (HasFace()) MessageBus::Hear(MessageBusType::OnMoveMenu, this, &MoveObject::OnMove);
  }
  void OnFirstFrame() override {
    // OnMove may have come before the first frame, so this uses the state it kept rather than
    // assuming a closed face.
    if (HasFace()) SetPanel(isCollapsed_);
  }
  // Starts from the configured clip at each call, so repeated calls don't add up.
  void SetPanel(bool isReset) {
    OlderClip clip = OlderClip::For(*panelScale, {scaleFor9_16.x, scaleFor9_16.y},
                                    {scaleFor2_3.x, scaleFor2_3.y}, {scaleFor3_4.x, scaleFor3_4.y});
    // Taking y as the panel's middle, y 0 and height 700 become 77.5 and 545: the upper edge stays
    // at 350, while the lower one rises by 155, from -350 to -195.
    if (!isReset) clip = {clip.y + moveValue / 2, clip.height - moveValue};
    clip.Apply(*panelScale);
  }

 private:
  void OnMove(Message& message) {
    constexpr float kTime = 0.25f;
    // A message without data counts as collapsed. The state is stored first because OnFirstFrame
    // may still need it.
    isCollapsed_ = message.data.Or(true);
    KillTweens(*tween);
    TweenLocalY(*tween, isCollapsed_ ? 0 : -moveValue * OlderClip::kOurs, kTime);
    SetPanel(isCollapsed_);
  }
  bool isCollapsed_ = true;
};
DESCRIBE(MoveObject) {
  field("panelScale", &MoveObject::panelScale).Required();
  field("tween", &MoveObject::tween).Required();
  field("scaleFor9_16", &MoveObject::scaleFor9_16).Required();
  field("scaleFor2_3", &MoveObject::scaleFor2_3).Required();
  field("scaleFor3_4", &MoveObject::scaleFor3_4).Required();
  field("moveValue", &MoveObject::moveValue);
}

// Asks the face how things stand whenever this is shown again.
class ResetAnmWhenActive : public Component {
 public:
  void OnEnabled() override {
    constexpr double kSoon = 0.1;  // seconds
    // The short wait lets other components that are enabled along with this one start listening;
    // the face answers CanMoveMenu with OnMoveMenu.
    if (HasFace()) CallLater(kSoon, [this] { PushMessage(); }, {.owner = this});
  }
  void PushMessage() {
    // The object may have been hidden again during the wait.
    if (object().IsActiveInHierarchy()) MessageBus::Announce(Message(MessageBusType::CanMoveMenu));
  }
};
DESCRIBE(ResetAnmWhenActive) {}

// ---- An account, or the game's page

// The page is offered until the player has been there; then it is an account's turn.
class OnoffProfilerForOP3 : public Component {
 public:
  static constexpr const char* kPageVisits = "LIKE_FANPAGE_BR3";
  Ref<SceneObject> loginObj, loginObjWithFanpage;
  Ref<LeaderBoardHome> leaderboard;

  void LikeFanPage() {
    // The first visit turns the missing value, -1, into 1 and not 0; after that 1 becomes 2, and
    // so on.
    preferences().SetInt(kPageVisits, std::max(preferences().GetInt(kPageVisits, -1), 0) + 1);
    // Saved before the page opens, since that may take the player out of the game.
    preferences().Save();
    Orvane::ActionSystem::OpenPage(FanPage());
    ResetUI();
  }
  void ResetUI() {
    // With fanpageClick at 1, a player without visits has -1 and is offered the page; after one
    // visit 1 < 1 fails and the login takes its place. An empty address skips the page altogether.
    const bool isPagesTurn = !FanPage().empty() && preferences().GetInt(kPageVisits, -1) <
                                                       ConfigManager::Instance()->configs->fanpageClick;
    if (!HasFace()) loginObjWithFanpage->SetActive(isPagesTurn);
    // Stays off in the layout with the face, which has a login of its own.
    loginObj->SetActive(!HasFace() && !isPagesTurn);
    leaderboard->SetActive();
  }
  void OnEnabled() override {
    for (const MessageBusType news :
         {MessageBusType::FinishSyncLevelRanking, MessageBusType::FacebookLoginFailed})
      MessageBus::Hear(news, this, &OnoffProfilerForOP3::OnNews);
    ResetUI();
  }

 private:
  static const std::string& FanPage() { return ConfigManager::Instance()->configsFrb->FAN_PAGE_URL; }
  void OnNews(Message&) { ResetUI(); }
};
DESCRIBE(OnoffProfilerForOP3) {
  using Prompt = OnoffProfilerForOP3;
  field("loginObj", &Prompt::loginObj).Required();
  field("loginObjWithFanpage", &Prompt::loginObjWithFanpage).Required();
  field("leaderboard", &Prompt::leaderboard).Required();
  method("LikeFanPage", &Prompt::LikeFanPage);
}
