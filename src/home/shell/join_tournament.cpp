/*
 * Runs the panel that asks for a tournament name. News on the bus leads to Check, which opens or
 * closes the panel; the button leads through Enter to Register, whose answer comes back to
 * TakeAnswer. The name goes into the profile only when it was accepted, so a refusal leaves the
 * old one in place. A login can also replace a name through Register, without the panel.
 */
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
#include "playerdata/who_plays.h"
#include "rankings/tournaments/tournament.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(JoinTournament) {
  field("joinTourPopup", &JoinTournament::joinTourPopup).Required();
  field("tourUserName", &JoinTournament::tourUserName).Required();
  field("join", &JoinTournament::join).Required();
  field("waiting", &JoinTournament::waiting).Required();
  method("ButtonConfirmTournament", &JoinTournament::ButtonConfirmTournament);
  method("PutOff", &JoinTournament::PutOff);
}

namespace {

// Both ends are allowed: 4 and 15 pass, 3 and 16 don't.
constexpr size_t kShortestUserName = 4, kLongestUserName = 15;

}  // namespace

void JoinTournament::OnEnabled() {
  MessageBus::Hear(MessageBusType::CloseRewardTournament, this, &JoinTournament::OnRewardClosed);
  MessageBus::Hear(MessageBusType::UpdateHomeTournament, this, &JoinTournament::OnNews);
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &JoinTournament::OnLogedIn);
}

void JoinTournament::OnRewardClosed(Message&) {
  constexpr double kUntilNext = 0.2;  // seconds
  Check();
  const auto payOld = [] {
    // Asked when the delay is over, not when the reward closes, for the tournament may have
    // changed by then.
    if (Tournament::IsOpen()) tournament().CheckOldPersonalReward();
  };
  CallLater(kUntilNext, payOld, {.owner = this});
}

void JoinTournament::Check() {
  const HomeQuestions& asked = AskedByHome();
  // A tournament at status 2 asks only those who have no name yet, while an announced one asks in
  // either case.
  const bool hasNoName = asked.tournamentStatus() == 2 && Profile().tournamentUsername.empty();
  const bool isOpen = asked.isTournamentAnnounced() || hasNoName;
  if (!isOpen) joinTourPopup->object().SetActive(false);  // it may have ended in the meantime
  // News can come while the player types. A panel that is already open is left alone, else the
  // field could be overwritten and the showing logged twice.
  if (!isOpen || IsAsking()) return;
  // PutOff closes the panel without touching the waiting sign, so it is cleared before the panel
  // opens again.
  ShowWaiting(false);
  joinTourPopup->object().SetActive(true);
  AnalyticsHelper::Instance().LogTourPopupShown();
  const bool hasAccount = !Profile().facebook_name.empty();
  joinTourPopup->SetState(hasAccount ? 1 : 0);
  // Only the panel with a field is filled, with the name kept in the profile, so that the player
  // can confirm it as it is.
  if (!hasAccount && !Profile().tournamentUsername.empty())
    tourUserName->SetText(Profile().tournamentUsername);
}

void JoinTournament::OnLogedIn(Message&) {
  TakeAccountName();
  if (AskedByHome().isTournamentAnnounced() && !Profile().facebook_name.empty()) joinTourPopup->SetState(1);
}

std::string JoinTournament::NameFault() const {
  const std::string& name = tourUserName->Text();
  // Counted in UTF-16 units, not bytes. "Zoé1" has 4 units, so it passes the test of length and is
  // refused for its signs instead.
  const size_t length = LengthUtf16(name);
  if (length < kShortestUserName || length > kLongestUserName) return Localization::Get("NameLength");
  // The unsigned type matters: isalnum is undefined for negative values, which a plain char can
  // hold beyond ASCII. The limit of 128 also keeps the locale from letting in other letters.
  const auto isPlain = [](unsigned char c) { return c < 128 && std::isalnum(c); };
  if (!std::all_of(name.begin(), name.end(), isPlain)) return Localization::Get("NameSigns");
  return BadWordFilterService::IsContainsBadWords(name) ? Localization::Get("1238") : "";
}

void JoinTournament::ButtonConfirmTournament() {
  const std::string& account = Profile().facebook_name;
  // The name of an account is entered as it is; NameFault judges only what was typed.
  if (!account.empty()) return Enter(account);
  const std::string fault = NameFault();
  if (fault.empty()) return Enter(tourUserName->Text());
  Say(fault);
}

void JoinTournament::Say(const std::string& text) const {
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup,
      MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok, .content = text});
}

void JoinTournament::ShowWaiting(bool isWaiting) {
  join->SetActive(!isWaiting);
  waiting->SetActive(isWaiting);
}

void JoinTournament::PutOff() {
  tournament().PutOffJoining(true);
  joinTourPopup->object().SetActive(false);
}

// The panel waits no longer than that; the name is entered whenever the answer comes.
void JoinTournament::Enter(const std::string& name) {
  constexpr double kWaits = 5;  // seconds
  ShowWaiting(true);
  CallLater(kWaits, [this] { ShowWaiting(false); }, {.owner = this, .id = "tournament name"});
  // The component may be gone when the answer comes; the Ref then tests false and the panel isn't
  // touched. An accepted name is kept all the same, for Register stores it before it calls back.
  Register(name, [self = Ref(this)](bool isTaken) {
    if (self) self->TakeAnswer(isTaken);
  });
  // Counts the names sent, whether or not they are accepted.
  AnalyticsHelper::Instance().LogTourPopupConfirm();
}

void JoinTournament::Register(const std::string& name, std::function<void(bool isTaken)> done) {
  // The name is copied, for the reference may be to a field of the profile, which can change
  // before the answer comes.
  const auto take = [name, done = std::move(done)](bool isTaken) {
    if (isTaken) {
      PlayerDataModel& player = Profile();
      preferences().SetText(Tournament::CHECK_TOUR_POPUP, player.tournament_id);
      player.tournamentUsername = name;
      PlayerDataService::Instance()->ForceSave(true);
    }
    // Called after the profile is written and saved, so TakeAnswer opens the tournament with the
    // name in place.
    done(isTaken);
  };
  AskedByHome().nameForTournament(name, ForThisPlayer(take));
}

// What a guest has typed was a stopgap.
void JoinTournament::TakeAccountName() {
  const std::string &account = Profile().facebook_name, &present = Profile().tournamentUsername;
  const bool isNamed = !present.empty() && tournament().tournamentStatus == Tournament::kRunning;
  // Replaces a name only while the tournament runs, and only by a different one, so a second login
  // with the same account registers nothing. The player isn't told the outcome; after a refusal
  // the present name stays.
  if (isNamed && !account.empty() && account != present) Register(account, [](bool) {});
}

void JoinTournament::TakeAnswer(bool isTaken) {
  if (!IsAsking()) return;  // the player does something else by now
  ShowWaiting(false);
  // The panel stays open with its button back, so another name can be tried.
  if (!isTaken) return Say(Localization::Get("TournamentFailedText"));
  joinTourPopup->object().SetActive(false);
  SV_Root::Instance()->LoadScreen("TournamentPopup");
}
