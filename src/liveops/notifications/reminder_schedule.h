#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game.h"

// What reminds the player while the game is minimised. It lies in a file: what falls due when it can't be
// shown is a note at home later on. Of several that are due only the newest counts.
class ReminderSchedule {
 public:
  struct Content {
    std::string title, text;
    std::string data;  // the notification's document, for who opens it
    friend bool operator==(const Content&, const Content&) = default;
  };
  static ReminderSchedule& Instance() { return PerRun<ReminderSchedule>(); }
  ReminderSchedule();

  // One with that number takes the place of another; one that repeats comes again after so many ticks.
  void Add(int id, UtcTime time, int64_t repeatInterval, const Content& content);
  void Cancel(int id);
  void CancelAll();
  size_t Count() const { return entries_.size(); }

  void BeginPause();  // from now on they are shown
  void StepInPause();
  void EndPause();
  // A message that is no reminder of a time: shown at once while the game is minimised, else not at all.
  void ShowNow(const std::string& title, const std::string& text, std::function<void()> opened);

  // What the player opened outside acts in the next frame.
  void FollowOpened() {
    if (const auto opened = std::exchange(opened_, nullptr)) opened();
  }
  // What came while the player was away, given out once.
  const std::optional<Content>& Missed() const { return missed_; }
  void ForgetMissed();

 private:
  struct Entry {
    int id;
    UtcTime time;
    int64_t repeatInterval;
    std::shared_ptr<const Content> content;  // that of its neighbours, if it is the same
  };
  void Show(const std::string& title, const std::string& text, std::function<void(bool)> done,
            std::function<void()> opened);
  void TakeDue();
  void Save() const;
  void Load();

  std::vector<Entry> entries_;
  std::optional<Content> missed_;
  std::function<void()> opened_;
  bool isPaused_ = false;
};
