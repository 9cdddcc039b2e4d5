#include "home/shell/join_tournament.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "base/util/bad_word_filter_service.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(JoinTournament) {
  field("joinTourPopup", &JoinTournament::joinTourPopup).Required();
  field("tourUserName", &JoinTournament::tourUserName).Required();
  method("ButtonConfirmTournament", &JoinTournament::ButtonConfirmTournament);
}

namespace {

constexpr size_t kShortestUserName = 4, kLongestUserName = 15;
constexpr float kNameMayTake = 5;  // seconds

PlayerDataModel& Contestant() {
  return PlayerDataService::Instance()->GetPlayerData();
}

}  // namespace

void JoinTournament::OnEnabled() {
  MessageBus::Hear(MessageBusType::CloseRewardTournament, this, &JoinTournament::OnRewardClosed);
  MessageBus::Hear(MessageBusType::LogedIntoServer, this, &JoinTournament::OnLogedIn);
}

void JoinTournament::Check() {
  const HomeQuestions& asked = AskedByHome();
  const bool hasNoName = asked.tournamentStatus() == 2 && Contestant().tournamentUsername.empty();
  if (!asked.isTournamentAnnounced() && !hasNoName) return;
  joinTourPopup->object().SetActive(true);
  AnalyticsHelper::Instance().LogTourPopupShown();
  const bool hasAccount = !Contestant().facebook_name.empty();
  joinTourPopup->SetState(hasAccount ? 1 : 0);
  if (!hasAccount && !Contestant().tournamentUsername.empty())
    tourUserName->SetText(Contestant().tournamentUsername);
}

void JoinTournament::OnLogedIn(Message&) {
  if (AskedByHome().isTournamentAnnounced() && !Contestant().facebook_name.empty()) joinTourPopup->SetState(1);
}

std::string JoinTournament::NameFault() const {
  const std::string& name = tourUserName->Text();
  const size_t length = LengthUtf16(name);
  if (length < kShortestUserName || length > kLongestUserName) return "Username must be 4-15 characters long.";
  const auto isPlain = [](unsigned char c) { return c < 128 && std::isalnum(c); };
  if (!std::all_of(name.begin(), name.end(), isPlain)) return "Username must not contain special character.";
  return BadWordFilterService::IsContainsBadWords(name) ? Localization::Get("1238") : "";
}

void JoinTournament::ButtonConfirmTournament() {
  const std::string& account = Contestant().facebook_name;
  if (!account.empty()) return Enter(account);
  const std::string fault = NameFault();
  if (fault.empty()) return Enter(tourUserName->Text());
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup,
      MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok, .content = fault});
}

// Without an answer the panel stays, for another try.
void JoinTournament::Enter(const std::string& name) {
  Cantrels::SceneManager::Instance()->SetLoadingVisible(true, kNameMayTake);
  AskedByHome().nameForTournament(name, [self = Ref<JoinTournament>(this), name] {
    PlayerDataModel& player = Contestant();
    preferences().SetText("popup_tournament", player.tournament_id);
    player.tournamentUsername = name;
    PlayerDataService::Instance()->ForceSave(true);
    Cantrels::SceneManager::Instance()->SetLoadingVisible(false);
    if (self) self->joinTourPopup->object().SetActive(false);
    SV_Root::Instance()->LoadScreen("TournamentPopup");
  });
  AnalyticsHelper::Instance().LogTourPopupConfirm();
}
