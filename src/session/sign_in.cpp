/*
 * Signs the player in to the cloud account and answers what the player data asks of the session
 * meanwhile. SignIn logs the click, shows the loading screen and hands CloudAccount a callback,
 * which hides that screen, explains a failure and reports to the caller. The answers are
 * registered in a start step: whether a song is being played, what happens to new and old
 * accounts, and how the player picks between two copies of the data.
 */
#include "session/sign_in.h"

#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_account.h"
#include "playerdata/double_experience.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

namespace {

// The loading screen goes first, so that the player can get at the popup. The callback of SignIn
// hides it once more when the sign-in ends.
void AskForCopy(const AccountChoice& choice) {
  GlobalService::LoadingScreen(false);
  GlobalService::Instance()->OnConflictDataWhenLogin();
  SV_Root::Instance()->LoadPopup("NewConflictDataPopup", choice);
}

// The constant exists for its initializer, which registers the step while the program loads;
// nobody reads its value.
[[maybe_unused]] const bool signInAnswers = AddStartStep(StartStage::TypesDescribed, [] {
  ProfileNeighbours& profile = AskedByProfile();
  // The instance is tested first, so the question can be asked before the service exists and is
  // then answered with false.
  profile.isSongUnderWay = [] {
    return GlobalService::IsInstanceValid() && GlobalService::Instance()->isGamePlay;
  };
  profile.endDoubleExperience = GlobalService::AddOldUserForDoubleExp;
  profile.greetNewAccount = GlobalService::ProcessNewUser;
  profile.chooseCopy = AskForCopy;
});

// Gives the key of the text. SignIn asks only after it has ruled out SignedIn and Dropped, so the
// default stands for the other failures.
const char* TextOf(CloudAccount::SignInEnd end) {
  switch (end) {
    case CloudAccount::SignInEnd::Unreadable: return "CopyUnreadable";
    case CloudAccount::SignInEnd::NotSaved: return "SignInNotSaved";
    default: return "SignInFailed";
  }
}

}  // namespace

void SignIn(const std::string& place, std::function<void(bool)> done) {
  using End = CloudAccount::SignInEnd;
  AnalyticsHelper::Instance().LogFBLoginClick(place);
  GlobalService::LoadingScreen(true);
  CloudAccount::Instance()->SignIn([done = std::move(done)](End end) {
    GlobalService::LoadingScreen(false);
    // A dropped sign-in shows no message and is not logged as failed, but `done` still hears
    // false.
    if (end != End::SignedIn && end != End::Dropped) {
      AnalyticsHelper::Instance().LogFBLoginFailed();
      SV_Root::Instance()->LoadPopup(
          "MessagePopup", MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                         .title = Localization::Get("325"),
                                                         .content = Localization::Get(TextOf(end))});
    }
    // `done` is empty by default, and calling an empty std::function throws.
    if (done) done(end == End::SignedIn);
  });
}

// Reads the remote config even to hide the screen, so that must be loaded before either call. The
// timeout goes along only when the screen is shown.
void GlobalService::LoadingScreen(bool isActive) {
  const auto& remote = ConfigManager::Instance()->configsFrb->globalConfig;
  Cantrels::SceneManager::Instance()->SetLoadingVisible("sign-in", isActive,
                                                        isActive ? remote.timeoutLogin : 0);
}

void GlobalService::ProcessNewUser() {
  MessageBus::Announce(Message(MessageBusType::LogedinFBIsNew));
  LogActionService& actions = *LogActionService::Instance();
  // Without a logger the reward goes unlogged, but the mark below is still written.
  if (actions.logAction)
    actions.logAction->LogReceiveRuby(ConfigManager::Instance()->configs->REWARD_FIRST_TIME_LOGIN,
                                      int(RubyReceiveType::From_First_Login));
  preferences().SetInt("PREF_IS_OLD_USER", 0);
  preferences().Save();
}

void GlobalService::AddOldUserForDoubleExp() {
  constexpr const char* kIsOld = "DOUBLE_EXP_MAR1";
  // The daily reward is touched once, as long as the mark reads 0; the first double experience is
  // ended at each call.
  if (preferences().GetInt(kIsOld) == 0) {
    PlayerDataService::Instance()->UpdateStateDailyRewardAds(false);
    preferences().SetInt(kIsOld, 1);
    preferences().Save();
  }
  DoubleExperience::EndFirst();
}
