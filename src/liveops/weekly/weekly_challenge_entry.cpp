/*
 * Shows the week on a card of the tab, counts its time down and opens the full screen in place of
 * the tab's parts. The tab asks the controller for a season, and its callback fills the card. A
 * click waits for that season, loads the screen and raises InfoCardClickCallback, at which the tab
 * hides its parts and starts listening for the screen's OnClose. Show comes after that, because it
 * may close the screen at once, and the parts return through OnClose.
 */
#include "liveops/weekly/weekly_challenge_entry.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "liveops/weekly/weekly_samples.h"
#include "ui/text/fill_text.h"

using namespace Orvane;

DESCRIBE(WeeklyChallengeTimer) {
  field("_endTimerTickText", &WeeklyChallengeTimer::_endTimerTickText).Required();
}
DESCRIBE(WeeklyChallengeInfoCard) {
  using Card = WeeklyChallengeInfoCard;
  field("_currentRankText", &Card::_currentRankText).Required();
  field("_weeklyChallengeNumberText", &Card::_weeklyChallengeNumberText).Required();
  field("_endTimeText", &Card::_endTimeText).Required();
  field("_cardButton", &Card::_cardButton).Required();
  field("covers", &Card::covers).Required();
  field("_prefabLoader", &Card::_prefabLoader);
  method("OnInfoCardClick", &Card::OnInfoCardClick);
  method("ShowSample", &Card::ShowSample);
  method("ShowSampleEmpty", &Card::ShowSampleEmpty);
  method("ShowSampleLong", &Card::ShowSampleLong);
}
DESCRIBE(UGUI_Battle) {
  field("_weeklyChallengeInfoCard", &UGUI_Battle::_weeklyChallengeInfoCard).Required();
  field("_loadingIndicator", &UGUI_Battle::_loadingIndicator).Required();
  field("parts", &UGUI_Battle::parts).Required();
}

namespace Orvane {
namespace {

// Negative once the week is over and 0 without a season, so callers can take both as ended.
double SecondsOfWeekLeft() {
  const WeeklyChallengeData* const week =
      WeeklyChallengeController::Instance()->GetCurrentWeeklyChallengeData();
  return week ? week->End().SecondsSince(TimeManager::Instance()->GameTime()) : 0;
}

}  // namespace

std::string WeeklyCountdown(double secondsLeft) {
  constexpr int64_t kDay = 24 * 3600;
  // Rounded up, so the clock reaches zero when the time is really gone and not a second early.
  // With 93784.2 seconds left this is 93785: one day, and "02:03:05" on the clock.
  const int64_t left = int64_t(std::ceil(std::max(secondsLeft, 0.0)));
  char clock[32];
  std::snprintf(clock, sizeof clock, "%02d:%02d:%02d", int(left % kDay / 3600), int(left / 60 % 60),
                int(left % 60));
  // At exactly 86400 seconds the day is still named, with 00:00:00 behind it; one second less
  // leaves the clock alone, 23:59:59.
  return left < kDay ? clock : FillText("WeeklyDays", {std::to_string(left / kDay)}) + " " + clock;
}

Routine WeeklyChallengeTimer::EndTimerTick() {
  while (true) {
    // Written before the wait, so the label is right from the first moment.
    _endTimerTickText->SetText(WeeklyCountdown(SecondsOfWeekLeft()));
    co_await Seconds(1);
  }
}

// ---- The card

void WeeklyChallengeInfoCard::OnCreated() {
  // The rank is -1 until the opponents are there, so it has to be drawn again when they come.
  WeeklyChallengeController::Instance()->OnOpponentsCome.Add(this, &WeeklyChallengeInfoCard::ShowPlayerRank);
}

void WeeklyChallengeInfoCard::OnEnabled() {
  StartRoutine(EndTimerTick());
  // The ticking routine renews just the time and the week's number; covers and rank need this call
  // to catch up after a song.
  ShowPlayerRank();
}

void WeeklyChallengeInfoCard::Init() {
  ShowEndDate();
  ShowPlayerRank();
}

Routine WeeklyChallengeInfoCard::EndTimerTick() {
  while (true) {
    ShowEndDate();
    co_await Seconds(1);
  }
}

void WeeklyChallengeInfoCard::ShowEndDate() {
  const WeeklyChallengeController& controller = *WeeklyChallengeController::Instance();
  // Without this, a season still being prepared would count as 0 seconds left and be announced as
  // coming soon.
  if (!controller.Initialized()) return;
  // The week may have come by another way than this tab.
  if (const WeeklyChallengeData* const week = controller.GetCurrentWeeklyChallengeData())
    _weeklyChallengeNumberText->SetText(FillText("WeeklyNumber", {std::to_string(week->SeasonNumber)}));
  const double left = SecondsOfWeekLeft();
  if (left <= 0) return ShowEndEventInfo();
  // Takes back the lock that ShowEndEventInfo sets, once a running week is there again.
  _cardButton->interactable = true;
  _endTimeText->SetText(FillText("WeeklyEndsIn", {WeeklyCountdown(left)}));
}

// Until the next week is there.
void WeeklyChallengeInfoCard::ShowEndEventInfo() {
  _endTimeText->SetText(Localization::Get("WeeklyComingSoon"));
  // The ticks don't put a rank back in place of the dashes. That takes ShowPlayerRank, which Init
  // calls for the new week.
  _currentRankText->SetText(FillText("WeeklyRank", {"---"}));
  _cardButton->interactable = false;
}

void WeeklyChallengeInfoCard::ShowPlayerRank() {
  const WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  const auto songs = week.GetWeeklyChallengeSongListData();
  for (size_t i = 0; i < covers.size(); ++i) {
    // The cover's parent is switched and dimmed, so it must carry a CanvasGroup. With five covers
    // and three songs, the last two places are hidden.
    SceneObject& place = *covers[i]->object().parent();
    place.SetActive(i < songs.size());
    if (i >= songs.size()) continue;
    covers[i]->Show(songs[i].SongData);
    constexpr float kUnlit = 0.4f;
    place.Get<CanvasGroup>()->alpha = week.IsSongPlayed(songs[i].SongData->id) ? 1 : kUnlit;
  }
  const auto [rank, fraction] = week.GetPlayerRank();
  // No season or no opponents yet: the text stays as it is.
  if (rank < 1) return;
  const bool isShare = week.IsRankAShare(rank);
  // The share is a fraction from 0 to 1, told in whole percent: 0.256 becomes 26.
  _currentRankText->SetText(isShare
                                ? FillText("WeeklyRankShare", {std::to_string(std::lround(fraction * 100))})
                                : FillText("WeeklyRank", {std::to_string(rank)}));
}

Routine WeeklyChallengeInfoCard::InitUI() {
  co_await NextFrame();  // the screen of an earlier visit is gone by then
  const auto isThere = [] { return WeeklyChallengeController::Instance()->Initialized(); };
  // A click may come before the season is ready, as when the tab opens the screen by itself, so it
  // waits here and isn't lost.
  co_await Until(isThere);
  _prefabLoader->Load([self = Ref(this)](SceneObject* screen) {
    // The card may be gone by the time the screen has loaded, hence the check of self.
    if (!self || !screen) return;
    self->InfoCardClickCallback(screen);
    screen->Get<WeeklyChallengeMainUI>()->Show();
  });
}

void WeeklyChallengeInfoCard::ShowSampleWeek(int played, bool isLong) {
  // Init runs after the sample week is made, and the card is filled from its callback, as with a
  // real week.
  MakeWeekForSample(played, isLong, [self = Ref(this)] {
    WeeklyChallengeController::Instance()->Init([self](const WeeklyChallengeInfo&) {
      if (self) self->Init();
    });
  });
}

// ---- The tab

void UGUI_Battle::OnCreated() {
  _weeklyChallengeInfoCard->InfoCardClickCallback.Add(this, &UGUI_Battle::OnInfoCardClick);
  MessageBus::Subscribe(MessageBusType::StartWeeklyChallengeEvent, this,
                        &UGUI_Battle::OnStartWeeklyChallengeEvent);
  // The listeners above are in place before the season is asked for, so a callback that comes at
  // once finds the tab ready.
  if (AskedByHome().hasChallengeCard()) InitWeeklyChallenge(false);
}

void UGUI_Battle::InitWeeklyChallenge(bool showUIAfterInit) {
  _loadingIndicator->SetActive(true);
  WeeklyChallengeController::Instance()->Init(
      [self = Ref(this), showUIAfterInit](const WeeklyChallengeInfo&) {
        // The season can arrive after the tab is gone.
        if (!self) return;
        self->_weeklyChallengeInfoCard->Init();
        self->_loadingIndicator->SetActive(false);
        // Opened after the card is filled, by the same way as a tap on it.
        if (showUIAfterInit) self->_weeklyChallengeInfoCard->OnInfoCardClick();
      });
}

// Another week: the screen of the last one goes, and comes anew for who was looking at it.
void UGUI_Battle::OnStartWeeklyChallengeEvent(Message&) {
  // Looked up before closing, as it tells whether the player had the screen open. After Close the
  // pointer is just compared with null. Closing brings the tab's parts back, and the new screen
  // hides them again.
  WeeklyChallengeMainUI* const screen = Screen();
  if (screen) screen->Close();
  InitWeeklyChallenge(screen != nullptr);
}

void UGUI_Battle::OnTabOpened() {
  Utils::AnalyticsHelper::Instance().LogScreenShow("battle");
  // With a battle menu the card stays and waits for a tap; without one the tab goes straight to
  // the screen.
  if (!AskedByHome().hasChallengeCard() || AskedByHome().hasBattleMenu()) return;
  _weeklyChallengeInfoCard->OnInfoCardClick();
}

WeeklyChallengeMainUI* UGUI_Battle::Screen() const {
  SceneObject* const screen = _weeklyChallengeInfoCard->_prefabLoader->Target();
  return screen ? screen->Get<WeeklyChallengeMainUI>() : nullptr;
}

void UGUI_Battle::OnInfoCardClick(SceneObject* screen) {
  parts->SetActive(false);
  // Bound to this one screen; a screen loaded later is a new object and gets its own listener
  // here.
  screen->Get<WeeklyChallengeMainUI>()->OnClose.Add(this, &UGUI_Battle::OnWeeklyChallengeMainUIClose);
}
void UGUI_Battle::OnWeeklyChallengeMainUIClose() {
  parts->SetActive(true);
}

bool UGUI_Battle::OnKeyBack() {
  WeeklyChallengeMainUI* const screen = Screen();
  if (screen) screen->Close();
  // Answers whether there was a screen to close; the pointer isn't followed after Close.
  return screen != nullptr;
}

void UGUI_Battle::OnDisabled() {
  // Closing on the way out also shows the parts again, so the next visit starts from the card.
  if (WeeklyChallengeMainUI* const screen = Screen()) screen->Close();
}

}  // namespace Orvane
