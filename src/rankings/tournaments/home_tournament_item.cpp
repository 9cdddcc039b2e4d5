/*
 * Draws home's tournament card from what the tournament object, the profile and the preferences
 * already hold, so it doesn't wait for an answer itself. InitData chooses state, title and badge
 * and ends in ShowTime, which writes the time. A routine repeats ShowTime every second and calls
 * the tournament's LookAfter; when that has ended, its message comes back through OnNews to
 * InitData.
 */
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/tournament_rows.h"
#include "rankings/tournaments/tournament_samples.h"
#include "rankings/tournaments/tournament_texts.h"
#include "session/global_service.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

// The tournament among home's songs: the player's place and what is left of the time, or a gift that waits.
// While it is seen, it looks for news.
class HomeTournamentItem : public Component {
 public:
  Ref<MoveTextBox> textTournamentName;
  Ref<TextOrv> textTimeLeft;
  Ref<TournamentBadge> rank;
  Ref<VisualState> look;  // 0 runs, 1 is still to come or over, 2 has a gift
  Colour usual, lastDay;  // of the time

  void InitData();
  void OnEnabled() override;
  void OnDisabled() override { StopRoutine(countdownCor); }

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleGift();
  void ShowSampleNext();

 private:
  void OnNews(Message&) { InitData(); }
  Routine Countdown();
  void ShowTime();
  RoutineHandle countdownCor;
};

DESCRIBE(HomeTournamentItem) {
  using Item = HomeTournamentItem;
  field("textTournamentName", &Item::textTournamentName).Required();
  field("textTimeLeft", &Item::textTimeLeft).Required();
  field("rank", &Item::rank).Required();
  field("look", &Item::look).Required();
  field("usual", &Item::usual).Required();
  field("lastDay", &Item::lastDay).Required();
  method("ShowSample", &Item::ShowSample);
  method("ShowSampleLong", &Item::ShowSampleLong);
  method("ShowSampleGift", &Item::ShowSampleGift);
  method("ShowSampleNext", &Item::ShowSampleNext);
}

void HomeTournamentItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::UpdateHomeTournament, this, &HomeTournamentItem::OnNews);
  MessageBus::Hear(MessageBusType::CloseRewardTournament, this, &HomeTournamentItem::OnNews);
  InitData();
  // A countdown still held is stopped first: of two loops, OnDisabled could stop just the one
  // whose handle was kept last.
  StopRoutine(countdownCor);
  countdownCor = StartRoutine(Countdown());
}

void HomeTournamentItem::InitData() {
  constexpr int kPlace = 0, kOther = 1, kGift = 2;
  const Tournament& its = tournament();
  // A gift for stars, a chest at the end, or a win not told yet: one is enough, and it goes before
  // a place in a running tournament.
  const bool hasGift = its.HasGift() || its.hasChest || !Tournament::Untold().reward.empty();
  // Rank 0 is no place, so a running tournament without the player looks like one to come.
  const bool hasPlace = Tournament::Now().phase == Tournament::Phase::Running && its.tournamentRank > 0;
  look->setState(hasGift ? kGift : hasPlace ? kPlace : kOther);
  textTournamentName->SetPlainText(hasGift ? Localization::Get("TournamentClaim") : TournamentName());
  rank->Show(its.tournamentRank);
  ShowTime();
}

Routine HomeTournamentItem::Countdown() {
  while (true) {
    // Below another screen the time goes on, but no news is asked for.
    const bool isCovered = SV_Root::IsInstanceValid() && SV_Root::Instance()->HaveScreen();
    if (!isCovered) tournament().LookAfter();
    ShowTime();
    co_await Seconds(1);
  }
}

void HomeTournamentItem::ShowTime() {
  constexpr double kDay = 86400;
  const Tournament::Moment now = Tournament::Now();
  // Now() also answers Over when no times are stored. Without an end time there is nothing to
  // count from, so a plain text is shown, which depends on whether the last question failed.
  const bool isKnown = now.phase != Tournament::Phase::Over || preferences().Has(Tournament::TOUR_END_TIME);
  const char* const unknown = tournament().isOutOfReach ? "TournamentFailedText" : "TournamentComing";
  textTimeLeft->SetText(isKnown ? TournamentTimeText(now, "TournamentNextIn") : Localization::Get(unknown));
  // With 86400 seconds left it is still the usual colour, with 86399 that of the last day.
  textTimeLeft->colour = now.phase == Tournament::Phase::Running && now.seconds < kDay ? lastDay : usual;
}

// ---- Samples

void HomeTournamentItem::ShowSample() {
  ShowTournamentForSample(7, "Clara", 48200);
  Profile().claimedPersonalReward = 2;
  InitData();
}
void HomeTournamentItem::ShowSampleLong() {
  ShowSample();
  preferences().SetText(Tournament::TOUR_NAME, "The_Long_Winter_Serenade_for_Four_Hands");
  tournament().tournamentRank = 1234;
  InitData();
}
void HomeTournamentItem::ShowSampleGift() {
  ShowSample();
  tournament().hasChest = true;
  InitData();
}
void HomeTournamentItem::ShowSampleNext() {
  ShowSample();
  const std::string end = preferences().GetText(Tournament::TOUR_END_TIME);
  // While the former end lies ahead, a start at that moment makes Now() answer Ahead, so the card
  // counts down to a start.
  preferences().SetText(Tournament::TOUR_START_TIME, end);
  InitData();
}
