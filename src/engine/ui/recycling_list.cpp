/*
 * Shows a long list through a few objects that move between the seen lines in shown_ and the
 * waiting ones in pool_. Show and MoveTo set the place, and Fill then lets go of lines outside the
 * window, adds missing ones at either end, measures them and has PlaceShown position them. A line
 * is one row, or one row of cells in a grid. Sizes are estimates until a line is seen; starts are
 * summed from them only as far as needed, so any change of a size must lower validStarts_. The
 * view is shifted when sizes change, so that a steady line stays where the user sees it.
 */
#include "engine/ui/recycling_list.h"

#include "engine/data/describe.h"

DESCRIBE(engine::RecyclingList) {
  using engine::RecyclingList;
  field("patterns", &RecyclingList::patterns);
  field("padding", &RecyclingList::padding);
  field("spacing", &RecyclingList::spacing);
  field("estimatedSize", &RecyclingList::estimatedSize);
  field("allEqual", &RecyclingList::allEqual);
  field("columns", &RecyclingList::columns);
  field("columnSpacing", &RecyclingList::columnSpacing);
  field("keptBefore", &RecyclingList::keptBefore);
  field("keptAfter", &RecyclingList::keptAfter);
}

namespace engine {

ScrollView& RecyclingList::View() const {
  if (ScrollView* view = object().Get<ScrollView>()) return *view;
  throw std::logic_error(Path() + " needs a ScrollView beside it");
}

float RecyclingList::Window() const {
  const Vec2 size = RectOf(object()).Size();
  return View().vertical ? size.y : size.x;
}

float RecyclingList::Offset() const {
  const Vec2 offset = View().Offset();
  return View().vertical ? offset.y : offset.x;
}

// Goes on with the sums from the last valid line. A line of size 0 has no gap after it, so a row
// without an object leaves no trace: padding 10, spacing 5 and sizes 100, 0 and 50 give starts of
// 10, 115 and 115. A line past the end answers the last start.
float RecyclingList::Start(int line) {
  if (starts_.empty()) return 0;
  for (; validStarts_ <= line && validStarts_ < int(starts_.size()); ++validStarts_) {
    starts_[validStarts_] = validStarts_ == 0 ? (View().vertical ? padding.top : padding.left)
                                              : starts_[validStarts_ - 1] + sizes_[validStarts_ - 1] +
                                                    (sizes_[validStarts_ - 1] > 0 ? spacing : 0);
  }
  return starts_[std::min(line, int(starts_.size()) - 1)];
}

float RecyclingList::Total() {
  const int last = Lines() - 1;
  return (last < 0 ? (View().vertical ? padding.top : padding.left) : Start(last) + sizes_[last]) +
         (View().vertical ? padding.bottom : padding.right);
}

// The last line that begins at or before that place.
int RecyclingList::LineAt(float offset) {
  // The search needs every start to be valid, not only those near the place. Of lines with equal
  // starts it finds the last, and a place before the first line gives 0.
  if (sizes_.empty()) return 0;
  Start(Lines() - 1);
  const auto after = std::upper_bound(starts_.begin(), starts_.end(), offset);
  return std::max(0, int(after - starts_.begin()) - 1);
}

// Where the rows that have objects stand now, by their ids; of several with one id the nearest.
std::unordered_map<size_t, int> RecyclingList::FindShown() const {
  std::unordered_map<size_t, int> before, now;
  for (const Line& line : shown_) {
    for (size_t i = 0; i < line.ids.size(); ++i) before.emplace(line.ids[i], line.index * columns + int(i));
  }
  for (int index = 0; index < count_ && !before.empty(); ++index) {
    const auto old = before.find(IdAt(index));
    if (old == before.end()) continue;
    int& place = now.emplace(old->first, index).first->second;
    if (std::abs(index - old->second) < std::abs(place - old->second)) place = index;
  }
  return now;
}

// Finds the row to hold on to, gives up all lines, carries the measured sizes over and fills the
// window again around that row. The order matters: old distances are read before the sizes change,
// and objects of rows that stay remain active in the pool until MoveTo has had the chance to claim
// them.
void RecyclingList::Show(int count, Item item, bool keepPosition) {
  const bool stays = keepPosition && !shown_.empty(), isAtStart = Offset() <= 0 && !IsPressed(object());
  int line = stays ? LineAt(Offset()) : 0, newBefore = 0;
  float distance = stays ? Start(line) - Offset() : View().vertical ? padding.top : padding.left;
  item_ = std::move(item);
  count_ = std::max(0, count);
  const std::unordered_map<size_t, int> staying = stays ? FindShown() : std::unordered_map<size_t, int>();
  // The others stand around the row that is touched, else around the first one that is seen and stays.
  const Line* fixed = nullptr;
  int place = 0;
  for (const Line& seen : shown_) {
    // At the start without a press no row is held, so the list stays at its first line and new
    // rows there come into view.
    for (size_t i = 0; i < seen.items.size() && !isAtStart; ++i) {
      const auto found = staying.find(seen.ids[i]);
      const bool isTouched = seen.items[i] && IsPressed(*seen.items[i]);
      // A touched row replaces one found earlier; otherwise the first one from the old top line on
      // is kept.
      if (found != staying.end() && (isTouched || (!fixed && seen.index >= line)))
        fixed = &seen, place = found->second;
    }
  }
  if (fixed) {
    distance = Start(fixed->index) - Offset();
    line = place / columns;
    newBefore = line - fixed->index;
  }

  for (; !shown_.empty(); shown_.pop_front()) {
    const size_t first = pool_.size();
    Hold(shown_.front());
    // Only entries that Hold has just added are asked, so each has a row to look at.
    const auto isGone = [&](const Pooled& one) { return !staying.contains(*one.row); };
    // Those that go stand last.
    const auto gone =
        std::stable_partition(pool_.begin() + ptrdiff_t(first), pool_.end(), std::not_fn(isGone));
    // Objects of rows that are gone lose their row now, so Take can give them to new rows during
    // the fill below.
    PutAway(size_t(gone - pool_.begin()));
  }
  // What was measured holds where it is the same list; else it is measured anew as it is seen.
  if (!keepPosition) sizes_.clear();
  // Lines are added or removed at the front so that measured sizes move along with the held row.
  // No more can be removed than stood before it, since its new line is at least 0.
  if (newBefore > 0) sizes_.insert(sizes_.begin(), size_t(newBefore), estimatedSize);
  if (newBefore < 0) sizes_.erase(sizes_.begin(), sizes_.begin() - newBefore);
  sizes_.resize(size_t(Lines()), estimatedSize);
  starts_.resize(sizes_.size());
  validStarts_ = 0;
  if (!keepPosition) View().Stop();
  const Vec2 before = View().Offset();
  MoveTo(line * columns, distance);
  // Whatever no row has claimed by now is put away.
  PutAway();
  if (stays && View().Offset() != before) View().moved(View().Position());
}

void RecyclingList::SetCount(int count) {
  Show(count, std::move(item_), true);
}

// Fill measures only after it has added a line; otherwise a new size is taken up in OnLateFrame.
void RecyclingList::RefreshShown() {
  for (Line& line : shown_) Remake(line);
  Fill();
}

// The whole line is made anew: with 3 columns, index 7 also asks again for rows 6 and 8.
void RecyclingList::Refresh(int index) {
  for (Line& line : shown_) {
    if (line.index != index / columns) continue;
    Remake(line);
    return Fill();
  }
}

// An index outside the list is brought to its nearest end. A line that starts at 500 with a
// distance of 20 wants the offset 480, but a total of 600 and a window of 200 allow only 400. The
// content gets its length before the view is shifted.
void RecyclingList::MoveTo(int index, float distance) {
  if (count_ == 0) return Fill();
  const int line = std::clamp(index, 0, count_ - 1) / columns;
  const bool vertical = View().vertical;
  // The rows that come into view may turn out larger or smaller than they were thought to be.
  for (int turn = 0; turn < 3; ++turn) {
    const float total = Total(),
                wanted = std::clamp(Start(line) - distance, 0.0f, std::max(0.0f, total - Window()));
    UiRect& content = RectOf(*View().content);
    vertical ? content.SetHeight(total) : content.SetWidth(total);
    const float step = wanted - Offset();
    View().Shift(vertical ? Vec2{0, step} : Vec2{step, 0});
    const float before = Start(line);
    Fill();
    // Another turn is needed only if filling has changed the line's start or the total.
    if (Start(line) == before && Total() == total) break;
  }
}

// Reads starts_ directly, which Fill leaves valid for all lines. Lines that begin exactly at the
// window's start or have no first object are passed over, and without a match the answer is row 0
// at distance 0.
std::pair<int, float> RecyclingList::Place() const {
  const float offset = Offset();
  for (const Line& line : shown_) {
    const float distance = starts_[size_t(line.index)] - offset;
    if (distance > 0 && !line.items.empty() && line.items.front()) return {line.index * columns, distance};
  }
  return {};
}

int RecyclingList::FirstShown() const {
  return shown_.empty() ? 0 : shown_.front().index * columns;
}

SceneObject* RecyclingList::ShownItem(int index) const {
  for (const Line& line : shown_) {
    if (line.index == index / columns) {
      const size_t column = size_t(index % columns);
      return column < line.items.size() ? line.items[column].Get() : nullptr;
    }
  }
  return nullptr;
}

// Looks first for the object this very row had, which may still be active and pressed, then for
// one without a row. Objects that wait for other rows are left alone. The search runs from the
// end, so the one put away last is used first, and entries whose object has gone are dropped on
// the way.
SceneObject& RecyclingList::Take(std::string_view pattern) {
  lastKind_ = pattern;
  for (const bool isItsOwn : {true, false}) {
    for (size_t i = pool_.size(); i-- > 0;) {
      if (pool_[i].kind != pattern || (isItsOwn ? pool_[i].row != asked_ : pool_[i].row.has_value()))
        continue;
      const Ref<SceneObject> object = pool_[i].object;
      pool_.erase(pool_.begin() + long(i));
      if (!object) continue;
      object->SetActive(true);
      return *object;
    }
  }
  SceneObject& made = MakeObject(pattern);
  made.SetActive(true);
  return made;
}

SceneObject& RecyclingList::MakeObject(std::string_view pattern) {
  for (const Ref<SceneObject>& original : patterns) {
    if (original && original->name() == pattern) return Instantiate(*original, View().content.Get());
  }
  throw std::invalid_argument(Path() + " has no pattern \"" + std::string(pattern) + "\"");
}

// Shown objects count too: of 10 wanted, with 4 shown and 2 in the pool, 4 are made. They have no
// row, so any row may take them.
void RecyclingList::Reserve(std::string_view pattern, int count) {
  for (const Pooled& one : pool_) count -= one.kind == pattern;
  for (const Line& line : shown_) count -= int(std::count(line.kinds.begin(), line.kinds.end(), pattern));
  for (; count > 0; --count) {
    SceneObject& made = MakeObject(pattern);
    made.SetActive(false);
    pool_.push_back({std::string(pattern), made});
  }
}

void RecyclingList::MakeLine(Line& line) {
  for (int column = 0; column < columns; ++column) {
    const int index = line.index * columns + column;
    if (index >= count_) break;
    // Set before the row is asked for, since Take looks for this id.
    const size_t id = asked_ = IdAt(index);
    lastKind_.clear();
    SceneObject* made = item_ ? item_(index) : nullptr;
    // Laid out at once, so that MeasureShown finds the final size in the same turn.
    if (made && made->Get<LayoutPart>()) ForceLayout(*made);
    // A row without an object still gets an entry, which keeps items, kinds and ids in step with
    // the columns.
    line.items.emplace_back(made);
    line.kinds.push_back(lastKind_);
    line.ids.push_back(id);
  }
}

void RecyclingList::Remake(Line& line) {
  Hold(line);
  MakeLine(line);
  PutAway();
}

// Puts away only what this line has just added, since during Show other objects in the pool may
// still wait for their rows.
void RecyclingList::Release(Line& line) {
  const size_t first = pool_.size();
  Hold(line);
  PutAway(first);
}

// Its objects wait for their rows.
void RecyclingList::Hold(Line& line) {
  for (size_t i = 0; i < line.items.size(); ++i) {
    if (line.items[i]) pool_.push_back({line.kinds[i], line.items[i], line.ids[i]});
  }
  line.items.clear();
  line.kinds.clear();
  line.ids.clear();
}

// Whoever still waits there has no row any more, and a press ends with its row.
void RecyclingList::PutAway(size_t first) {
  for (size_t i = first; i < pool_.size(); ++i) {
    // Entries without a row were put away before and are skipped.
    if (!std::exchange(pool_[i].row, std::nullopt)) continue;
    const Ref<SceneObject> object = pool_[i].object;
    if (object) EndPressesOn(*object);
    // Tested once more, as the object may go while its presses end.
    if (object) object->SetActive(false);
  }
}

// The line that stays where it is when others turn out larger or smaller: the one that is touched, else the
// first that is seen. Who was brought to the start sees the start.
int RecyclingList::Steady() {
  for (const Line& line : shown_) {
    for (const Ref<SceneObject>& item : line.items) {
      if (item && IsPressed(*item)) return line.index;
    }
  }
  const int first = LineAt(std::max(0.0f, Offset()));
  const bool isAtStart = Offset() < 1;
  // Held within the lines that have objects.
  return shown_.empty() || isAtStart ? first : std::clamp(first, shown_.front().index, shown_.back().index);
}

// Takes a measured size. What lies before the steady line moves out of the way.
void RecyclingList::Resize(int line, float size, int steady) {
  if (size == sizes_[line]) return;
  const float before = Start(steady);
  sizes_[line] = size;
  // A line's own start doesn't depend on its size, so it stays valid; those after it don't.
  validStarts_ = std::min(validStarts_, line + 1);
  // If a line above the steady one turns out to be 140 instead of 100, the steady one starts 40
  // later and the view follows by 40. A change at or after the steady line moves nothing here.
  const float moved = Start(steady) - before;
  if (moved != 0) View().Shift(View().vertical ? Vec2{0, moved} : Vec2{moved, 0});
}

// A line is as large as its largest object, and 0 without any.
void RecyclingList::MeasureShown(int steady) {
  if (allEqual) return;
  for (const Line& line : shown_) {
    float size = 0;
    for (const Ref<SceneObject>& item : line.items) {
      if (!item) continue;
      const Vec2 own = RectOf(*item).Size();
      size = std::max(size, View().vertical ? own.y : own.x);
    }
    Resize(line.index, size, steady);
  }
}

void RecyclingList::PlaceShown() {
  const bool vertical = View().vertical;
  UiRect& content = RectOf(*View().content);
  const float total = Total();
  if ((vertical ? content.Height() : content.Width()) != total) {
    const Vec2 offset = View().Offset(), end = View().Range();
    vertical ? content.SetHeight(total) : content.SetWidth(total);
    // Whoever stood within the list still does when its end turns out to be nearer.
    const Vec2 newEnd = View().Range();
    // With the old end at 500 and the new one at 400, an offset of 450 becomes 400, while one of
    // 520, pulled beyond the end, stays. The offset is read again for the shift because the new
    // length may have changed it.
    const Vec2 wanted{offset.x > end.x ? offset.x : std::min(offset.x, newEnd.x),
                      offset.y > end.y ? offset.y : std::min(offset.y, newEnd.y)};
    View().Shift(wanted - View().Offset());
  }
  for (const Line& line : shown_) {
    const float start = Start(line.index);
    float across = vertical ? padding.left : padding.top;
    for (const Ref<SceneObject>& item : line.items) {
      if (!item) continue;
      UiRect& rect = RectOf(*item);
      const Vec2 size = rect.Size();
      if (vertical) {
        rect.anchorMin.y = rect.anchorMax.y = 1;
        rect.position.y = -start - size.y * (1 - rect.pivot.y);
        // With a single column the row keeps its own anchors and position across, so it can
        // stretch with the content.
        if (columns > 1) {
          rect.anchorMin.x = rect.anchorMax.x = 0;
          rect.position.x = across + size.x * rect.pivot.x;
          across += size.x + columnSpacing;
        }
      } else {
        rect.anchorMin.x = rect.anchorMax.x = 0;
        rect.position.x = start + size.x * rect.pivot.x;
        if (columns > 1) {
          rect.anchorMin.y = rect.anchorMax.y = 1;
          rect.position.y = -across - size.y * (1 - rect.pivot.y);
          across += size.y + columnSpacing;
        }
      }
    }
  }
}

// Makes what the window shows and lets go of the rest.
void RecyclingList::Fill() {
  if (Lines() == 0) return PlaceShown();
  const float window = Window();
  // The limit ends the loop even if sizes keep changing what belongs in view.
  for (int turn = 0; turn < 2 * Lines() + 8; ++turn) {
    // Held within the list, so pulling the view beyond an end doesn't release the lines there.
    const float offset = std::clamp(Offset(), 0.0f, std::max(0.0f, Total() - window));
    const int first = LineAt(offset - keptBefore);
    const auto isBeyond = [&](int line) {
      // With an offset of 100, a window of 300 and keptAfter of 50, a line that starts at 450 gets
      // no object.
      return line >= Lines() ||
             (fixedLines > 0 ? line >= first + fixedLines : Start(line) >= offset + window + keptAfter);
    };
    while (!shown_.empty() && shown_.front().index < first) {
      Release(shown_.front());
      shown_.pop_front();
    }
    while (!shown_.empty() && isBeyond(shown_.back().index)) {
      Release(shown_.back());
      shown_.pop_back();
    }
    // Chosen before a line is added, so the new line's size can't change which one stays.
    const int steady = Steady();
    if (shown_.empty() || shown_.front().index > first) {
      // One at a time, since each may change where the others are.
      const int next = shown_.empty() ? first : shown_.front().index - 1;
      shown_.push_front({next, {}, {}});
      MakeLine(shown_.front());
    } else if (!isBeyond(shown_.back().index + 1)) {
      shown_.push_back({shown_.back().index + 1, {}, {}});
      MakeLine(shown_.back());
    } else {
      break;
    }
    MeasureShown(steady);
  }
  PlaceShown();
}

void RecyclingList::OnLateFrame() {
  if (!item_) return;
  // Rows may have changed size since the last fill, so they are measured before deciding which
  // lines fit.
  MeasureShown(Steady());
  Fill();
}

}  // namespace engine
