/*
 * Fills the page of the hunt: a row of days with their gifts, and the word with a countdown.
 * WordHuntRewardHolder redraws the word every second from the manager and asks it for the next one
 * when the time is over. ClaimWordHunt ties the two together: it is announced when the cycle has
 * moved on, and on hearing it the row reads the profile again and the countdown restarts.
 */
#include "base/time/time_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/ui/controls.h"
#include "gameplay/extras/word_hunt_letters.h"
#include "liveops/wordhunt/config_word_hunt_reward.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rewards/quest_reward_view.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"
#include "ui/visual_state/visual_state.h"

namespace {

// The value is passed on as the number of the visual state, so the order has to match the states
// set up there.
enum DayState { kToday, kClaimed, kToCome, kMissed };

// Where the player stands in the seven days.
struct HuntSeries {
  int today = 0;  // from 0
  std::vector<int> claimed;

  DayState StateOf(int day) const {
    // Claimed comes first, so today's day changes once its gift is taken. With today 2 and only 0
    // claimed, the days from 0 read claimed, missed, today, to come. A claimed number beyond today
    // is ignored.
    if (std::ranges::find(claimed, day) != claimed.end() && day <= today) return kClaimed;
    return day == today ? kToday : day < today ? kMissed : kToCome;
  }
};

}  // namespace

// One day of the series with its gift.
class WordHuntRewardItem : public Component {
 public:
  Ref<VisualState> visualState;  // today's, claimed, to come, missed
  Ref<TextOrv> dayTxt;
  Ref<Button> bgBtn;
  Ref<QuestRewardView> reward;

  void SetData(int idx, const HuntSeries& series) {
    rewards_ = ConfigWordHuntReward::Present().GetRewardsByDay(idx + 1);
    const DayState state = series.StateOf(idx);
    // Compares the day and not the state, so the label stays "Today" after the gift is claimed,
    // while the button goes off.
    dayTxt->SetText(idx == series.today ? Localization::Get("Today")
                                        : FillText("737", {std::to_string(idx + 1)}));
    visualState->SetStateWithoutTransition(state);
    bgBtn->SetEnabled(state == kToday);
    // The item has room for the first reward; OnClick passes the whole list to the popup.
    if (!rewards_.empty()) reward->Set(rewards_.front());
  }
  // What there is to win today.
  void OnClick() {
    if (!rewards_.empty())
      SV_Root::Instance()->LoadPopup("TournamentRewardPopup",
                                     RewardPopupData{.data = rewards_, .showAnim = false});
  }

 private:
  std::vector<QuestReward> rewards_;
};
DESCRIBE(WordHuntRewardItem) {
  field("visualState", &WordHuntRewardItem::visualState).Required();
  field("dayTxt", &WordHuntRewardItem::dayTxt).Required();
  field("bgBtn", &WordHuntRewardItem::bgBtn).Required();
  field("reward", &WordHuntRewardItem::reward).Required();
  method("OnClick", &WordHuntRewardItem::OnClick);
}

class WordHuntRewardDisplay : public Component {
 public:
  std::vector<Ref<WordHuntRewardItem>> items;  // by day

  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::ClaimWordHunt, this, &WordHuntRewardDisplay::OnClaimed);
    Refresh();
  }
  void Refresh() {
    const PlayerDataModel& profile = Profile();
    Show({profile.countCycleWordHunt, profile.claimedWordHunts});
  }
  void Show(const HuntSeries& series) {
    // The position in items is the day, counted from 0, so their order in the scene data matters.
    for (size_t i = 0; i < items.size(); ++i) items[i]->SetData(int(i), series);
  }

 private:
  void OnClaimed(Message&) { Refresh(); }
};
DESCRIBE(WordHuntRewardDisplay) {
  field("items", &WordHuntRewardDisplay::items).Required();
}

// The word, and the time until the next one.
class WordHuntRewardHolder : public Component {
 public:
  Ref<WordKeys> wordTxt;
  Ref<TextOrv> timeTxt, how;    // how: to find its letters
  Ref<SceneObject> page, none;  // one of the two is seen

  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::ClaimWordHunt, this, &WordHuntRewardHolder::OnClaimed);
    CheckTimer();
  }
  void CheckTimer() {
    // Keeps a single countdown running, however often the page is enabled or a claim is heard.
    StopRoutine(countDownCor_);
    countDownCor_ = StartRoutine(CountDown());
  }

  // The first two letters are found and 5:12:09 is left. In the row, the first day is claimed, the
  // second missed and the third today.
  void ShowSample() { ShowPage("PIANO", 2, 18729, {2, {0}}); }
  // All eight letters are found and the time is below 0, which shows the text for a waiting gift.
  // The fifth day is missed and the seventh is today.
  void ShowSampleLong() { ShowPage("ENSEMBLE", 8, -1, {6, {0, 1, 2, 3, 5}}); }
  void ShowSampleEmpty() { ShowPage("", 0, 0, {}); }

 private:
  Routine CountDown() {
    while (true) {
      WordHuntManager& hunt = *WordHuntManager::Instance();
      if (hunt.IsLastCycleEnded()) {
        hunt.GenenateNewCycleIfNeeded();
        // Checked again, because an unpaid gift can keep the old word. Without this, the message
        // would go out every second until the gift is claimed.
        if (!hunt.IsLastCycleEnded()) MessageBus::Announce(Message(MessageBusType::ClaimWordHunt));
      }
      Show(hunt.Keys(), TimeLeft(), WordHuntLetters::HasBegun());
      co_await Seconds(1);
    }
  }
  static double TimeLeft() {
    // Left negative once the word is over, as Show tells a waiting gift by the sign.
    const WordPage word{Profile()};
    return word.End().SecondsSince(TimeManager::Instance()->GameTime());
  }
  // Once that time is over, the word waits only for its gift.
  void Show(const std::vector<HuntedKey>& word, double timeLeft, bool hasBegun) {
    page->SetActive(!word.empty());
    none->SetActive(word.empty());
    if (word.empty()) return;
    wordTxt->Show(word);
    // With every letter found there is nothing left to explain.
    how->object().SetActive(!std::ranges::all_of(word, &HuntedKey::isFound));
    how->SetText(Localization::Get(hasBegun ? "WordHow" : "WordLater"));
    timeTxt->SetText(timeLeft < 0 ? Localization::Get("WordGiftWaits")
                                  : FillText("NextWordIn", {GlobalService::GetTimeText(timeLeft)}));
  }
  void ShowPage(const std::string& word, size_t found, double timeLeft, const HuntSeries& series) {
    // Otherwise the countdown would replace the sample with the real word at its next tick.
    StopRoutine(countDownCor_);
    std::vector<HuntedKey> keys;
    // The size before the push is the letter's index, so exactly the first found letters are
    // marked. This splits by bytes, which suits the plain letters of the samples.
    for (const char letter : word) keys.push_back({std::string(1, letter), keys.size() < found});
    Show(keys, timeLeft, found > 0);
    // Comes after Show, since switching the page on can make the row fill itself from the profile.
    if (!keys.empty()) page->GetInChildren<WordHuntRewardDisplay>()->Show(series);
  }
  void OnClaimed(Message&) { CheckTimer(); }

  RoutineHandle countDownCor_;
};
DESCRIBE(WordHuntRewardHolder) {
  using Holder = WordHuntRewardHolder;
  field("wordTxt", &Holder::wordTxt).Required();
  field("timeTxt", &Holder::timeTxt).Required();
  field("how", &Holder::how).Required();
  field("page", &Holder::page).Required();
  field("none", &Holder::none).Required();
  method("ShowSample", &Holder::ShowSample);
  method("ShowSampleLong", &Holder::ShowSampleLong);
  method("ShowSampleEmpty", &Holder::ShowSampleEmpty);
}
