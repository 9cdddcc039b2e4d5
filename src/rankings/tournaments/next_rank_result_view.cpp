/*
 * Finds the one thing to say below a result and shows it. OnEnabled waits briefly for the song's
 * board, then Init tries a gift first, next the tournament place after a fresh check, and last the
 * place in the song. Tell stores true as the outcome; when nothing is left to say, false is stored
 * and HideTournamentCard announced. The button relies on showTournament, which Init sets on the
 * way.
 */
#include "rankings/tournaments/next_rank_result_view.h"

#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(NextRankResultView) {
  using View = NextRankResultView;
  field("badge", &View::badge).Required();
  field("text", &View::text).Required();
  field("look", &View::look).Required();
  method("ButtonViewRank", &View::ButtonViewRank);
  method("ShowSample", &View::ShowSample);
  method("ShowSampleLong", &View::ShowSampleLong);
  method("ShowSampleGift", &View::ShowSampleGift);
}

namespace {

constexpr int kWaits = 0, kHasPlace = 1, kHasGift = 2;

struct RankProcess {
  std::optional<bool> finished;
};

}  // namespace

std::optional<bool>& NextRankResultView::FinishRankProcess() {
  return PerRun<RankProcess>().finished;
}

void NextRankResultView::OnEnabled() {
  // This tests whether there is an outcome, not which one: a stored false ends here too.
  if (FinishRankProcess()) return;
  look->setState(kWaits);
  text->SetText("");
  StartRoutine(WaitForFetchLeaderboard());
}

// The board was asked for as the run was booked.
Routine NextRankResultView::WaitForFetchLeaderboard() {
  constexpr double kLongest = 3;  // seconds
  const double latest = Time().GameTime() + kLongest;
  // Three things end the wait: the song rankings are closed, the board is there, or three seconds
  // have passed. Init runs in each case and copes with a board that is still missing.
  const auto isThere = [this, latest] {
    return !LevelRankingService::IsOpen() || PlaceInSong() != 0 || HasCome(latest, Time().GameTime());
  };
  co_await Until(isThere);
  Init();
}

// From 1; -1: none; 0: the board of this song and score isn't there.
int NextRankResultView::PlaceInSong() const {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  const SongRankingGlobal* const board =
      song ? LevelRankingService::Instance()->KnownBoard(LevelRankingService::BoardOf(*song)) : nullptr;
  // A board without the player gives -1 instead of 0, so the wait above ends at once rather than
  // after its three seconds.
  return !board ? 0 : board->index_me > 0 ? board->index_me : -1;
}

void NextRankResultView::Init() {
  Tournament& its = tournament();
  showTournament = false;
  if (Tournament::IsOpen() && its.HasGift()) {
    showTournament = true;
    look->setState(kHasGift);
    return text->SetText(Localization::Get("TournamentClaim"));
  }
  if (!its.callUpdateScore || !Tournament::IsRunning() || its.tournamentStatus != Tournament::kRunning)
    return ProcessAfterCheckTournament();
  // Cleared before the question goes out, so one gain leads to one check here, whatever the answer
  // is.
  its.callUpdateScore = false;
  its.Check([self = Ref(this)](Tournament::Told told) {
    // The answer may come when the view is already gone.
    if (!self) return;
    // OwnPlace counts from 0 and has -1 for none, so after adding 1 a 0 means no place.
    const int place = tournament().OwnPlace() + 1;
    if (told != Tournament::Told::News || place == 0) return self->ProcessAfterCheckTournament();
    self->showTournament = true;
    self->Tell(place, std::to_string(place), FillText("TournamentReached", {std::to_string(place)}));
  });
}

void NextRankResultView::Tell(int rank, const std::string& place, const std::string& sentence) {
  FinishRankProcess() = true;
  look->setState(kHasPlace);
  badge->Show(rank, place);
  text->SetText(sentence);
}

std::pair<std::string, std::string> NextRankResultView::PraiseFor(int place) {
  constexpr int kCounted = 1000, kBest = 99;
  std::string shown = std::to_string(place);
  if (place <= kCounted) return {shown, FillText("SongPlaceTop", {shown})};
  // Up to 1000 the exact place is told, from 1001 on a share. A text such as "TOP 5%" loses its
  // first four characters; "5%" goes on the badge, and without its last character it reads as 5,
  // so 95 are beaten. A 0 or an unreadable number would give 100, which is held at 99.
  shown = GlobalService::InterpolateRankToString(place).substr(std::string_view("TOP ").size());
  const int above = int(ParseInt(shown.substr(0, shown.size() - 1)).value_or(0));
  return {shown, FillText("SongPlaceBeaten", {std::to_string(std::min(100 - above, kBest))})};
}

void NextRankResultView::ProcessAfterCheckTournament() {
  const int place = PlaceInSong();
  if (place > 0) {
    const auto [shown, sentence] = PraiseFor(place);
    return Tell(place, shown, sentence);
  }
  FinishRankProcess() = false;
  MessageBus::Announce(Message(MessageBusType::HideTournamentCard));
}

void NextRankResultView::ButtonViewRank() {
  if (look->state() == kWaits) return;
  using Orvane::Utils::AnalyticsHelper;
  AnalyticsHelper::Instance().LogNormalAnalytic(showTournament ? "result_tour_click"
                                                               : "result_ldbsong_click");
  // A gift and a tournament place both lead to the tournament; the place in the song leads to that
  // song's board.
  if (showTournament) return SV_Root::Instance()->LoadScreen("TournamentPopup");
  MessageBus::Announce(Message(MessageBusType::OnHideMergeSceneUI));
  SV_Root::Instance()->LoadScreen("LeaderboardPopup", GlobalService::Instance()->CurrentSongPlay());
}

// ---- Samples

void NextRankResultView::ShowSample() {
  Tell(7, "7", FillText("TournamentReached", {"7"}));
}
void NextRankResultView::ShowSampleLong() {
  // Beyond 1000, so that PraiseFor takes its form with the share.
  constexpr int kFar = 2500;
  const auto [shown, sentence] = PraiseFor(kFar);
  Tell(kFar, shown, sentence);
}
void NextRankResultView::ShowSampleGift() {
  look->setState(kHasGift);
  text->SetText(Localization::Get("TournamentClaim"));
}
