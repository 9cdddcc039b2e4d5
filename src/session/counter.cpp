/*
 * Keeps the run's Counter and clears it whenever GlobalService announces a new game. The link to
 * that event is made when counter() is first called.
 */
#include "session/counter.h"

#include "engine/data/random.h"
#include "game.h"
#include "session/global_service.h"

namespace {
struct PlayCounter {
  Counter count;
  PlayCounter() {
    if (const Ref<GlobalService> session = GlobalService::Instance())
      session->OnResetDataForNewGame.Add([this] { count.Clear(); });
  }
};
}  // namespace

Counter& counter() {
  return PerRun<PlayCounter>().count;
}

int Counter::Count(std::string_view key, int value) {
  // Score values are also listed one by one. The sum kept here is apart from the field score,
  // which is what GetQuantity answers for this key.
  if (key == KeyScore) listScore_.push_back(value);
  return countData_[std::string(key)] += value;
}

int Counter::GetQuantity(std::string_view key) const {
  if (key == KeyScore) return score;
  const auto found = countData_.find(std::string(key));
  return found == countData_.end() ? 0 : found->second;
}

void Counter::Remove(std::string_view key) {
  countData_.erase(std::string(key));
  if (key == KeyScore) listScore_.clear();
}

void Counter::Clear() {
  // Everything returns to its default except what is carried over here, so a new field that must
  // outlast a play has to be added.
  Counter fresh;
  fresh.bonusTileHit = bonusTileHit;
  fresh._sagaCurrentPoint = _sagaCurrentPoint;
  fresh.getSagaPointFunc = std::move(getSagaPointFunc);
  *this = std::move(fresh);
}

int Counter::sagaCurrentPoint() {
  if (getSagaPointFunc) _sagaCurrentPoint = getSagaPointFunc();
  return _sagaCurrentPoint;
}

int Counter::GetTextStateWhenFinishSong() const {
  if (continue_count > 0 || star < 3) return Dice().Range(6, 10);
  if (perfect_streak == current_perfect_streak && bad == 0 && good == 0) return 10;
  if (good == 0 && bad == 0 && great == 0) return 1;
  return Dice().Range(2, 6);
}
