/*
 * Shows the daily rewards as a calendar and lets the player claim today's. OnSet refreshes the
 * record and draws a cell for each row of the table; OnAfterShow scrolls to today and reports the
 * showing. Once today is claimed, the button gives way to a countdown, which draws the calendar
 * anew when it ends. A claim closes the popup, then offers the song or sends coins or diamonds to
 * their counter. Cells, countdown and claim read the same record in PlayerDataService.
 */
#include "results/rewards/daily_reward_pop_up.h"

#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "home/badges/notifications_manager.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "results/rewards/reward_flight.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "ui/text/fill_text.h"

DESCRIBE(DailyRewardItemView2) {
  field("bgState", &DailyRewardItemView2::bgState).Required();
  field("itemStates", &DailyRewardItemView2::itemStates).Required();
  field("txtDay", &DailyRewardItemView2::txtDay).Required();
  field("txtQuantity", &DailyRewardItemView2::txtQuantity).Required();
  field("done", &DailyRewardItemView2::done).Required();
}
DESCRIBE(DailyRewardPopUp) {
  using PopUp = DailyRewardPopUp;
  base<SVView>();
  field("tb2", &PopUp::tb2).Required();
  field("days", &PopUp::days).Required();
  field("btnClaim", &PopUp::btnClaim).Required();
  field("txtTime", &PopUp::txtTime).Required();
  method("OnClaimDailyRewardItem", &PopUp::OnClaimDailyRewardItem);
  method("ShowSample", &PopUp::ShowSample);
  method("ShowSampleClaimed", &PopUp::ShowSampleClaimed);
}
DESCRIBE(GiftButton) {
  method("OnClick", &GiftButton::OnClick);
}

namespace {

constexpr float kGiftBreathes = 1.03f, kBreathTime = 1;  // seconds, each way

DailyRewardNormalUserClaimed& Calendar() {
  return PlayerDataService::Instance()->GetUserDailyReward();
}

void OfferSong(const ConfigSongData::Row& song) {
  // The function for the button keeps its own copy of the row, as the box is answered after
  // OfferSong has returned.
  MessageBoxDataModel box(song->songName + "\n " + ArtistLine(song->singerName), Localization::Get("31"),
                          [song] { StartPlay({.song = song, .themes = song->ActionPhase, .from = "dailyreward"}); },
                          Localization::Get("549"), {}, Localization::Get("547"));
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

}  // namespace

// ---- A day

void DailyRewardItemView2::RefreshView(const ConfigDailyRewardModel& model, int active) {
  const bool isNext = model.day > active;
  // The first match counts. With active at 10, day 9 is claimed and day 10 is today. Later days
  // differ by their highlight, and a highlight that isn't a song takes the diamond look.
  bgState->SetState(model.day < active     ? "claimed"
                    : model.day == active  ? "today"
                    : !model.isHighLight() ? "nextday_normal"
                    : model.isSong()       ? "nextday_song"
                                           : "nextday_diamond");
  bgState->RefreshState();  // a new day has the first one without its look
  // A later day without a highlight keeps its content to itself: it shows a gift and no number.
  const bool isClosed = isNext && !model.isHighLight();
  itemStates->SetState(isClosed            ? "gift"
                       : model.isSong()    ? "song"
                       : model.isDiamond() ? "diamond"
                       : model.isCoin()    ? "coin"
                                           : "coin_big");
  txtDay->SetText(FillText("737", "{0}", std::to_string(model.day)));
  // For a row with one kind of reward the sum is just that number: 0 + 50 + 0 reads +50.
  txtQuantity->SetText(isClosed ? "" : "+" + std::to_string(model.song + model.coin + model.diamond));
  const bool waits = model.day == active && !Calendar().claimed;
  // Seen on past days, and on today once it is claimed.
  done->SetActive(!isNext && !waits);
  // The breathing below loops without end, and ShowDays draws the same cells again. Without the
  // stop and the reset of the scale, a day would go on breathing after its claim.
  KillTweens(object());
  object().SetLocalScale(1);
  if (waits)
    TweenScale(object(), kGiftBreathes, kBreathTime).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
}

// ---- The calendar

void DailyRewardPopUp::OnSet(const Any& data) {
  // Empty data counts as not automatic, and for such a showing TellShown reports nothing and
  // OnAfterHide leaves timeOpen alone.
  isAuto = data.Or(false);
  PlayerDataService::Instance()->ResetDailyRewardState();
  ShowDays();
}

void DailyRewardPopUp::ShowDays() {
  dayActiveReward = DailyRewardDay();
  const auto& rows = DailyRewardTable()->GetTotalReward();
  while (tb2->children().size() < rows.size()) Instantiate(*tb2->children().front(), tb2.Get());
  // The first cell is the template for the copies made above, so there must be one. Cells beyond
  // the table are hidden, not destroyed, and are used again if it grows.
  for (size_t i = 0; i < tb2->children().size(); ++i) {
    SceneObject& cell = *tb2->children()[i];
    cell.SetActive(i < rows.size());
    // Asks DailyRewardOf and doesn't take the row itself, so a song day that can't give a song
    // shows what it gives in its place. The day comes from the table, so there is an answer to
    // dereference.
    if (i < rows.size()) cell.Get<DailyRewardItemView2>()->RefreshView(*DailyRewardOf(rows[i]->day), dayActiveReward);
  }
  const bool isClaimed = Calendar().claimed;
  btnClaim->object().SetActive(!isClaimed);
  txtTime->object().SetActive(isClaimed);
  // Each refresh ends the old countdown first, so that two don't write the same text.
  StopRoutine(counting_);
  if (isClaimed) counting_ = StartRoutine(CountDown());
}

void DailyRewardPopUp::OnAfterShow() {
  SVView::OnAfterShow();
  ShowTodaysRow();
  TellShown();
}

void DailyRewardPopUp::ShowTodaysRow() {
  // Days count from 1 and cells from 0; a day below 1 is taken as the first.
  const size_t today = size_t(std::max(dayActiveReward, 1) - 1);
  if (today >= tb2->children().size()) return;
  const UiRect& cell = RectOf(*tb2->children()[today]);
  // Further down means a more negative y. A cell at -900 in a view 600 high gives the offset 900 -
  // 300 = 600, which centres it; the clamp stops at both ends of the list.
  const float middle = -cell.position.y;
  days->SetOffset({0, std::clamp(middle - RectOf(days->object()).Height() / 2, 0.0f, days->Range().y)});
}

void DailyRewardPopUp::TellShown() {
  // isAuto is asked first, so a showing that isn't automatic doesn't use up the one report.
  if (!isAuto || std::exchange(eventAnalytic, true)) return;
  auto& analytics = Orvane::Utils::AnalyticsHelper::Instance();
  const std::string day = std::to_string(dayActiveReward);
  analytics.LogNormalAnalytic("Dailyreward_show", "day", day);
  // Told a second time with the day in the event's name, such as Dailyreward_show_d10.
  analytics.LogNormalAnalytic("Dailyreward_show_d" + day);
}

void DailyRewardPopUp::OnAfterHide() {
  SVView::OnAfterHide();
  StopRoutine(counting_);
  // CountDown takes its day from this same field.
  if (isAuto) Calendar().timeOpen = Time().LocalNow().ticks;
}

// Once a second, to the first moment of the next day.
Routine DailyRewardPopUp::CountDown() {
  // Midnight of the day in timeOpen plus 86,401 seconds: from 15:00 it runs to 00:00:01 on the
  // next day, when the date has surely changed. If that moment has passed, the loop is skipped.
  const LocalTime next = LocalTime{Calendar().timeOpen}.Date().AddSeconds(24 * 3600 + 1);
  for (double left; (left = next.SecondsSince(Time().LocalNow())) > 0;) {
    txtTime->SetText(FillText("NextGift", "{0}", GlobalService::GetTimeText(left)));
    co_await Seconds(1);
  }
  OnSet({});
}

void DailyRewardPopUp::OnClaimDailyRewardItem() {
  if (Calendar().claimed) return;
  // Read before the claim: if that gives away the last song the player lacks, DailyRewardOf would
  // answer with coins or diamonds afterwards.
  const std::optional<ConfigDailyRewardModel> reward = DailyRewardOf(dayActiveReward);
  OnClose();
  const ConfigSongData::Row song = ClaimDailyReward();
  // A song leads to the offer to play it, and nothing flies to a counter.
  if (song) return OfferSong(song);
  if (reward) FlyToCounter(reward->coin > 0 ? RewardKind::Coins : RewardKind::Diamonds);
}

void DailyRewardPopUp::ShowSample() {
  // With 9 claimed and today still open, the calendar stands at day 10. This writes to the
  // player's record itself, not to a copy.
  Calendar().currentClaimed = 9;
  OnSet({});
  CallLater(0.1, [this] { ShowTodaysRow(); }, {.owner = this});
}
void DailyRewardPopUp::ShowSampleClaimed() {
  // With claimed set, the count is the day itself, so 27 is today. Setting timeOpen to now gives
  // the countdown the rest of this day to show.
  Calendar().currentClaimed = 27;
  Calendar().claimed = true;
  Calendar().timeOpen = Time().LocalNow().ticks;
  OnSet({});
  CallLater(0.1, [this] { ShowTodaysRow(); }, {.owner = this});
}

// ---- The way there

void GiftButton::OnEnabled() {
  for (const NotificationType kind : {NotificationType::G2_dailyReward, NotificationType::G1_levelUpReward})
    NotificationsManager::Instance().CheckNotifi(kind);
}
void GiftButton::OnClick() {
  // Passes no data, so OnSet takes this showing as not automatic.
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyRewardPopUp);
}
