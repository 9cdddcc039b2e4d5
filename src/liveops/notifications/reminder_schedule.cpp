/*
 * Holds the times and contents of reminders, shows the newest due one as a desktop notice while
 * the game is minimised, and keeps at most one missed content for home. BeginPause saves the list,
 * StepInPause takes what is due, and EndPause takes the rest and empties the list, so reminders
 * must be added again for the next pause. The file carries both the list and the missed content
 * into the next run.
 */
#include "liveops/notifications/reminder_schedule.h"

#include "engine/data/json.h"
#include "engine/draw/window.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "liveops/notifications/notification_manager.h"
#include "liveops/notifications/notifications_setting.h"
#include "services/desktop_notices.h"

namespace {

std::string ReminderFile() {
  return PersistentFolder() + "/reminders.json";
}

Json ToJson(const ReminderSchedule::Content& content) {
  return Json::Object({{"title", content.title}, {"text", content.text}, {"data", content.data}});
}
ReminderSchedule::Content ReadContent(const Json& json) {
  return {json["title"].AsText(), json["text"].AsText(), json["data"].AsText()};
}

}  // namespace

ReminderSchedule::ReminderSchedule() {
  Load();
  // Treats the loaded list like a pause that has just ended: what fell due becomes the missed
  // content, and times still to come are dropped.
  EndPause();
}

void ReminderSchedule::Add(int id, UtcTime time, int64_t repeatInterval, const Content& content) {
  // Removing the old entry first keeps numbers unique, and puts the new one at the end of the
  // list.
  Cancel(id);
  // Only the last entry is compared, so content is shared when equal ones are added one after
  // another.
  const bool isSame = !entries_.empty() && *entries_.back().content == content;
  entries_.push_back({id, time, repeatInterval,
                      isSame ? entries_.back().content : std::make_shared<const Content>(content)});
}
void ReminderSchedule::Cancel(int id) {
  std::erase_if(entries_, [id](const Entry& entry) { return entry.id == id; });
}
void ReminderSchedule::CancelAll() {
  entries_.clear();
}

// ---- While the game is minimised

void ReminderSchedule::BeginPause() {
  isPaused_ = true;
  // Saved at the start of the pause, so the list outlives a game that is closed while minimised.
  Save();
}

void ReminderSchedule::StepInPause() {
  if (!isPaused_) return;
  TakeDue();
  desktopNotices()->Step();
}

// The newest of those that are due is shown, or waits for the player at home; the others are forgotten.
void ReminderSchedule::TakeDue() {
  const UtcTime now = Time().UtcNow();
  const Entry* newest = nullptr;
  for (const Entry& entry : entries_) {
    // With equal times the one further back in the list wins.
    if (entry.time <= now && (!newest || entry.time >= newest->time)) newest = &entry;
  }
  if (!newest) return;
  // A pointer of its own to the content, because newest points into entries_, which is changed and
  // thinned out below.
  const std::shared_ptr<const Content> due = newest->content;
  // Counts as missed until the desktop reports that it was shown.
  missed_ = *due;
  for (Entry& entry : entries_) {
    if (entry.repeatInterval <= 0 || entry.time > now) continue;
    // Moves to the first repeat after now, skipping those in between: due at 100 with an interval
    // of 30 and now at 170, (70 / 30 + 1) * 30 adds 90 and gives 190.
    entry.time.ticks += ((now.ticks - entry.time.ticks) / entry.repeatInterval + 1) * entry.repeatInterval;
  }
  // Repeating entries now lie in the future, so this removes just the ones that come once.
  std::erase_if(entries_, [now](const Entry& entry) { return entry.time <= now; });
  if (!isPaused_) return;
  const auto done = [this, due](bool isShown) {
    // The answer may come after another reminder has become the missed one; that one must stay.
    if (isShown && missed_ == *due) missed_.reset();
    Save();
  };
  Show(due->title, due->text, done,
       [due] { OrvanePushAction::Instance()->OnOpenFromNotification(due->data); });
}

void ReminderSchedule::Show(const std::string& title, const std::string& text, std::function<void(bool)> done,
                            std::function<void()> opened) {
  desktopNotices()->Show(title, text, std::move(done), [this, opened = std::move(opened)] {
    // A click only stores what to do; FollowOpened runs it later. A second click before then
    // replaces the first.
    opened_ = opened;
    RaiseWindow();
  });
}

void ReminderSchedule::ShowNow(const std::string& title, const std::string& text,
                               std::function<void()> opened) {
  // Otherwise the message is dropped, and it leaves no missed note behind.
  if (isPaused_ && NotificationsSettingHandler::Instance()->IsNotificationOn())
    Show(
        title, text, [](bool) {}, std::move(opened));
}

// What fell due until now could not be shown.
void ReminderSchedule::EndPause() {
  // Cleared before TakeDue, which then keeps the newest due content as missed instead of showing
  // it.
  isPaused_ = false;
  TakeDue();
  CancelAll();
  desktopNotices()->CloseAll();
  Save();
}

void ReminderSchedule::ForgetMissed() {
  missed_.reset();
  Save();
}

// ---- The file

void ReminderSchedule::Save() const {
  // With nothing to keep the file is removed, so old reminders can't return at the next Load.
  if (entries_.empty() && !missed_) {
    DeleteFile(ReminderFile());
    return;
  }
  Json contents = Json::Array(), times = Json::Array();
  const Content* last = nullptr;
  for (const Entry& entry : entries_) {
    // Compares pointers, not texts, and so relies on the sharing done in Add. Entries with
    // contents A, A, B write A and B once each and refer to them as 0, 0, 1.
    if (entry.content.get() != last) contents.Add(ToJson(*(last = entry.content.get())));
    // Each entry is four numbers in a flat list: id, time in Unix milliseconds, interval in ticks,
    // index of its content. Load reads them in the same order.
    for (const int64_t part : {int64_t(entry.id), UnixMilliseconds(entry.time), entry.repeatInterval,
                               int64_t(contents.items().size()) - 1})
      times.Add(part);
  }
  Json file = Json::Object({{"contents", std::move(contents)}, {"times", std::move(times)}});
  if (missed_) file.Set("missed", ToJson(*missed_));
  if (!WriteFile(ReminderFile(), file.Dump())) LogUnwritten(ReminderFile());
}

void ReminderSchedule::Load() {
  const Json file = Json::Parse(ReadFile(ReminderFile()).value_or("{}")).value;
  std::vector<std::shared_ptr<const Content>> contents;
  for (const Json& content : file["contents"].items())
    contents.push_back(std::make_shared<const Content>(ReadContent(content)));
  const auto times = file["times"].items();
  // Stops before an incomplete group at the end. Adding to i, rather than subtracting from the
  // unsigned size, also keeps an empty list from wrapping round.
  for (size_t i = 0; i + 3 < times.size(); i += 4) {
    // A negative index turns into a huge number here and fails the range check, so the entry is
    // skipped.
    const auto content = size_t(times[i + 3].AsInt());
    if (content < contents.size())
      entries_.push_back({int(times[i].AsInt()), FromUnixMilliseconds(times[i + 1].AsInt()),
                          times[i + 2].AsInt(), contents[content]});
  }
  if (const Json* const missed = file.Find("missed")) missed_ = ReadContent(*missed);
}
