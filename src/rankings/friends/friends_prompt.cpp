/*
 * Shows or hides a sign-in button and a retry button by the state of the song rankings and the
 * account. Each message that OnEnabled asks for leads to SetActive, which reads that state afresh,
 * so nothing is remembered here from one message to the next. A tap on the item starts the
 * sign-in, or opens a popup when there is no network.
 */
#include "rankings/friends/friends_prompt.h"

#include "analytics/analytics_helper.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/net/http.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_account.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/sign_in.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(FriendsPrompt) {
  field("login", &FriendsPrompt::login).Required();
  field("retry", &FriendsPrompt::retry);
  field("caption", &FriendsPrompt::caption);
  field("from", &FriendsPrompt::from);
  method("OnClickItem", &FriendsPrompt::OnClickItem);
  method("OnClickRetry", &FriendsPrompt::OnClickRetry);
}
DESCRIBE(LeaderBoardHomeUGUI) {
  base<FriendsPrompt>();
}
DESCRIBE(LeaderboardProfileUGUI) {
  base<FriendsPrompt>();
}

void FriendsPrompt::OnEnabled() {
  using enum MessageBusType;
  for (const MessageBusType news :
       {FinishSyncLevelRanking, FailSyncLevelRanking, FacebookLoginFailed, PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &FriendsPrompt::OnNews);
  // Set at once too, since the state may have changed before there was anyone here to hear of it.
  SetActive();
}

void FriendsPrompt::OnNews(Message& news) {
  SetActive();
  if (!caption) return;
  // A sync that ends without an account leaves the caption as it was.
  if (news.messageType == MessageBusType::PlayerDataSyncFinished && LevelRankingService::HasAccount())
    caption->SetText(Localization::Get("167"));
  if (news.messageType == MessageBusType::FacebookLoginFailed) caption->SetText(Localization::Get("402"));
}

void FriendsPrompt::SetActive() {
  login->SetActive(SignInWithAppleHelper::IsActive() && GameConfigFirebase::useFacebookLogin() &&
                   LevelRankingService::IsOpen() && !LevelRankingService::HasAccount());
  // This doesn't depend on the conditions above: both buttons may be there together, or neither.
  if (retry) retry->SetActive(LevelRankingService::Instance()->dataNotMatch());
}

void FriendsPrompt::OnClickItem() {
  if (NetworkReachability() == Reachability::None) {
    SV_Root::Instance()->LoadPopup("MessagePopup",
                                   MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                                  .title = Localization::Get("325"),
                                                                  .content = Localization::Get("849")});
    // Leaves before SignIn, so an attempt without network counts as a failed login.
    return AnalyticsHelper::Instance().LogFBLoginFailed();
  }
  SignIn(from);
}

void FriendsPrompt::OnClickRetry() {
  LevelRankingService::Instance()->RetryInitFriendData();
}
