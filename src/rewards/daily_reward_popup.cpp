/*
 * Shows a calendar of daily gifts, one cell for each record of the config table, and hands out the
 * one for the active day. InitUI reads the player's record and works out dayActiveReward, the day
 * that ShowClaimed, the claim and Give all go by, so it has to run before them. A claim is booked
 * in PlayerDataService first; Give then only plays the animation, closes the popup and shows a won
 * song. After a claim, CountDown waits for the next day and calls InitUI again.
 */
#include "rewards/daily_reward_popup.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "ui/text/fill_text.h"

DESCRIBE(DailyRewardItemView2) {
  field("bgState", &DailyRewardItemView2::bgState).Required();
  field("itemStates", &DailyRewardItemView2::itemStates).Required();
  field("status", &DailyRewardItemView2::status).Required();
  field("txtDay", &DailyRewardItemView2::txtDay).Required();
  field("txtQuantity", &DailyRewardItemView2::txtQuantity).Required();
  field("breath", &DailyRewardItemView2::breath).Required();
}
DESCRIBE(DailyRewardPopUp) {
  base<SVView>();
  field("tb2", &DailyRewardPopUp::tb2).Required();
  field("dayView", &DailyRewardPopUp::dayView).Required();
  field("days", &DailyRewardPopUp::days).Required();
  field("btnClaim", &DailyRewardPopUp::btnClaim).Required();
  field("waiting", &DailyRewardPopUp::waiting).Required();
  field("txtTime", &DailyRewardPopUp::txtTime).Required();
  field("levelGift", &DailyRewardPopUp::levelGift).Required();
  field("flight", &DailyRewardPopUp::flight).Required();
  method("OnClaimDailyRewardItem", &DailyRewardPopUp::OnClaimDailyRewardItem);
  method("ShowSample", &DailyRewardPopUp::ShowSample);
  method("ShowSampleEmpty", &DailyRewardPopUp::ShowSampleEmpty);
  method("ShowSampleLong", &DailyRewardPopUp::ShowSampleLong);
}

using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr float kLight = 1.1f, kLightTime = 0.12f;  // a gift answers the touch
constexpr double kAfterLanding = 0.4;               // seconds
// ShowDays works out the scroll position from these two, so they have to match the grid that the
// cells stand in.
constexpr int kDaysInRow = 4, kRowsSeen = 4;

// A song that was won: its name, and the way to it.
void ShowWonSong(const SongRow& song) {
  // The handler holds its own copy of the row handle, so it can still start the song after the
  // calendar is gone.
  MessageBoxDataModel box(
      song->songName + "\n " + ArtistLine(song->singerName), Localization::Get("31"),
      [song] { StartPlay({.song = song, .themes = song->ActionPhase, .from = "daily_reward"}); },
      Localization::Get("549"), {}, Localization::Get("547"));
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

}  // namespace

// ---- A day

void DailyRewardItemView2::RefreshView(const ConfigDailyRewardModel& gift, int indexActive) {
  // With day 5 active, day 4 is over, 5 is today and 6 lies ahead. An active day that was already
  // taken still counts as today here; ShowClaimed corrects its status afterwards.
  const bool isOver = gift.day < indexActive, isToday = gift.day == indexActive;
  const bool isAhead = !isOver && !isToday;
  bgState->SetState(isOver                ? "claimed"
                    : isToday             ? "today"
                    : !gift.isHighLight() ? "nextday_normal"
                    : gift.isSong()       ? "nextday_song"
                                          : "nextday_diamond");
  // A day ahead that isn't highlighted keeps its secret: it gets the wrapped picture, and further
  // down its amount is left blank.
  const bool isHidden = isAhead && !gift.isHighLight();
  itemStates->SetState(isHidden           ? "gift"
                       : gift.isSong()    ? "song"
                       : gift.isDiamond() ? "diamond"
                       : gift.isCoin()    ? "coin"
                                          : "coin_big");
  status->SetState(isOver ? "done" : isToday ? "today" : "normal");
  txtDay->SetText(isToday ? Localization::Get("Today") : FillText("737", "{0}", std::to_string(gift.day)));
  txtQuantity->SetText(isHidden ? "" : "+" + std::to_string(gift.song + gift.coin + gift.diamond));
  breath->SetEnabled(isToday);
}

// ---- The calendar

void DailyRewardPopUp::OnSet(const Any& data) {
  onShown_ = data.Or(std::function<void()>());
  // Kept apart from the callback, because OnEnableFS empties that while later steps still need to
  // know how the popup was opened.
  isAuto = bool(onShown_);
  PlayerDataService::Instance()->ResetDailyRewardState();
}

void DailyRewardPopUp::OnEnableFS() {
  SVView::OnEnableFS();
  // The member is emptied before the call, so enabling the popup again doesn't repeat it.
  if (onShown_) std::exchange(onShown_, nullptr)();
  InitUI();
}

void DailyRewardPopUp::OnDisabled() {
  SVView::OnDisabled();
  StopRoutine(countDown_);
  if (!isAuto || !IsPlaying()) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  // Taken before midnight, it was that day's, whenever this closes.
  if (!player.GetUserDailyReward().claimed) Profile().ResetTimeDailyReward(Time().LocalNow().ticks);
}

void DailyRewardPopUp::InitUI() {
  const DailyRewardNormalUserClaimed& record = PlayerDataService::Instance()->GetUserDailyReward();
  // With 4 days claimed and today's gift still waiting, this gives 5. Once that is taken the count
  // itself is 5 and nothing is added, so the same day stays active until the record changes.
  dayActiveReward = record.currentClaimed + (record.claimed ? 0 : 1);
  ShowDays(dayActiveReward, record.loop);
  // InitUI runs at each enabling and again after midnight, yet the event goes out once per popup
  // object. The flag is touched only when isAuto holds, since the exchange comes second.
  if (isAuto && !std::exchange(eventAnalytic, true)) {
    constexpr const char* kShown = "Dailyreward_show";
    AnalyticsHelper::Instance().LogNormalAnalytic(kShown, "day", dayActiveReward);
    AnalyticsHelper::Instance().LogNormalAnalytic(kShown + ("_d" + std::to_string(dayActiveReward)));
  }
  ShowClaimed(record.claimed);
  levelGift->ShowNext();
  // Stopped first, so that two countdowns never write the same text.
  StopRoutine(countDown_);
  if (record.claimed) countDown_ = StartRoutine(CountDown());
}

void DailyRewardPopUp::ShowDays(int active, bool isSecondRound) {
  const auto table = ConfigManager::Instance()->config_daily_reward;
  const size_t count = table ? table->records.size() : 0;
  // Cells are made once and kept. If the table has become shorter, the surplus ones are switched
  // off below.
  while (listDailyItem2.size() < count)
    listDailyItem2.push_back(Instantiate(*dayView, tb2.Get()).Get<DailyRewardItemView2>());
  const bool hasSongs = !SongsToWin().empty();
  for (size_t i = 0; i < listDailyItem2.size(); ++i) {
    listDailyItem2[i]->object().SetActive(i < count);
    if (i < count)
      listDailyItem2[i]->RefreshView(table->GiftOf(*table->records[i], !isSecondRound, hasSongs), active);
  }
  // Whole rows, today's being the second.
  const int hidden = std::max((int(count) - 1) / kDaysInRow + 1 - kRowsSeen, 1);
  // With 30 days there are 8 rows, 4 of them hidden. Day 9 is in the third row, so one row goes
  // above and the position is 1 - 1/4 = 0.75; day 28 would ask for 5 and is held at 4, the bottom.
  // Keeping hidden at 1 or more gives the clamp a valid range and avoids dividing by zero, even
  // with an empty table.
  const int above = std::clamp((active - 1) / kDaysInRow - 1, 0, hidden);
  ForceLayout(*days->object().parent());  // with the days that are new
  days->SetPosition({0, 1 - float(above) / float(hidden)});
}

// Must follow ShowDays, which has just set the active cell's status to "today" whether or not its
// gift was taken.
void DailyRewardPopUp::ShowClaimed(bool isClaimed) {
  btnClaim->interactable = !isClaimed;
  btnClaim->object().SetActive(!isClaimed);
  waiting->SetActive(isClaimed);
  // For day 0 the subtraction wraps to the largest size_t, so the bounds check below also covers
  // that case.
  const auto today = size_t(dayActiveReward - 1);
  if (today < listDailyItem2.size()) listDailyItem2[today]->status->SetState(isClaimed ? "done" : "today");
}

Routine DailyRewardPopUp::CountDown() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // If timeOpen is 14:20 on the 3rd, the target is one second past midnight on the 4th.
  const LocalTime next = LocalTime{player.GetUserDailyReward().timeOpen}.Date().AddDays(1).AddSeconds(1);
  while (true) {
    // Taken from the clock in each round instead of counted down, so late wake-ups don't add up.
    const double left = next.SecondsSince(Time().LocalNow());
    if (left <= 0) break;
    txtTime->SetText(GlobalService::GetTimeText(left));
    co_await RealSeconds(1);
  }
  player.ResetDailyRewardState();
  InitUI();
}

// ---- Taking today's gift

void DailyRewardPopUp::OnClaimDailyRewardItem() {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.GetUserDailyReward().claimed) return;
  // The record is updated before the animation begins, so ending Give early can't skip that.
  const DailyRewardFacts gift = player.UpdateDayClaimDailyReward(dayActiveReward);
  btnClaim->interactable = false;
  StartRoutine(Give(gift));
}

// The gift is passed by value, because the routine still reads it after its waits.
Routine DailyRewardPopUp::Give(DailyRewardFacts gift) {
  AudioEffectManager::Instance()->PlayOpenBoxEffect();
  const auto today = size_t(dayActiveReward - 1);
  if (today < listDailyItem2.size()) {
    SceneObject& cell = listDailyItem2[today]->object();
    Sequence light(*this);
    light.Append(TweenScale(cell, kLight, kLightTime)).Append(TweenScale(cell, 1, kLightTime));
    // The coins set off when the cell is at its largest, and it shrinks back while they fly. The
    // next wait lasts as long as the flight and a little more, so the popup doesn't close under
    // them.
    co_await Seconds(kLightTime);
    co_await Seconds(double(flight->Fly(cell, gift.coin, gift.diamond)) + kAfterLanding);
  }
  OnClose();
  if (gift.song) ShowWonSong(gift.song);
}

// ---- Samples

void DailyRewardPopUp::ShowSampleDay(int day, bool isClaimed) {
  // Without a table ShowDays would draw no days at all, so a sample first sees to it that there is
  // one.
  if (!ConfigManager::Instance()->config_daily_reward) LazyConfigLoader::TakeKeptRewards();
  ShowDays(day, false);
  ShowClaimed(isClaimed);
  txtTime->SetText("05:12:33");
  levelGift->ShowNext();
}
