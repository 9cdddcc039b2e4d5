#pragma once

#include <deque>
#include <optional>
#include <unordered_map>

#include "engine/ui/controls.h"
#include "engine/ui/layout.h"

namespace engine {

// Shows a list of any length with no more objects than its window holds. It stands beside the ScrollView
// whose content it fills, along that view's direction. Rows may differ in kind and size, and change size
// while they are seen.
//
//   list.Show(songs.size(), [&](int index) {
//     SceneObject& card = list.Take("SongCard");
//     card.Get<SongCard>()->Show(songs[index]);
//     return &card;
//   });
class RecyclingList : public Component {
 public:
  // Answers the object of a row, from Take, or none for a row that takes no room. It is asked only inside the
  // calls below and in this component's OnLateFrame.
  using Item = std::function<SceneObject*(int index)>;

  std::vector<Ref<SceneObject>>
      patterns;  // known by their objects' names; inactive, in the scene or in templates
  Padding padding;
  float spacing = 0;
  float estimatedSize = 100;  // of a row that was never seen
  bool allEqual = false;      // every row takes the estimated size, whatever its objects measure
  int columns = 1;  // of a grid: its cells go from left to right (in a sideways list from top to bottom)
  float columnSpacing = 0;
  float keptBefore = 0, keptAfter = 0;  // how far beyond the window's ends rows still have objects
  int fixedLines = 0;  // if set, so many rows from the first on have objects, wherever the window ends

  // What a row is about, as a number that no other row has: the list knows it again when rows come and go.
  // Without it a row is whatever stands at its place.
  std::function<size_t(int index)> idOf;
  // The same for rows that are shared objects. So many others stand before them, always the same.
  template <class T>
  void KnowBy(const std::vector<std::shared_ptr<T>>& rows, int before = 0) {
    idOf = [&rows, before](int index) {
      const auto place = size_t(index - before);  // huge for those before
      return place < rows.size() ? std::hash<T*>()(rows[place].get()) : size_t(index);
    };
  }

  // Begins anew at the start. With `keepPosition` it is still the same list: a row that stays keeps its place
  // in the window, its object and the finger on it. Who stands at the start and touches nothing sees what is
  // new there.
  void Show(int count, Item item, bool keepPosition = false);
  // Another number of rows, and all seen ones asked for again; the place stays.
  void SetCount(int count);
  void RefreshShown();
  void Refresh(int index);  // nothing when it isn't seen

  // An object of that kind for the row that is being asked for: active, with the state of its last use.
  SceneObject& Take(std::string_view pattern);
  // Makes objects of that kind until so many are there, so that none is made while the list moves.
  void Reserve(std::string_view pattern, int count);

  // Puts a row at that distance from the start of the window, as near as the list's ends let it.
  void MoveTo(int index, float distance = 0);
  // The first row that begins in view, and how far from the start of the window: MoveTo brings it back there.
  std::pair<int, float> Place() const;
  int Count() const { return count_; }
  int FirstShown() const;
  SceneObject* ShownItem(int index) const;  // or none
  ScrollView& View() const;

  void OnLateFrame() override;

 private:
  struct Line {
    int index;
    std::vector<Ref<SceneObject>> items;
    std::vector<std::string> kinds;
    std::vector<size_t> ids;
  };
  struct Pooled {
    std::string kind;
    Ref<SceneObject> object;
    std::optional<size_t> row;  // it is still active, in case that row wants it back
  };

  int Lines() const { return (count_ + columns - 1) / columns; }
  float Start(int line);  // of a line, from the start of the content
  float Total();
  int LineAt(float offset);
  float Window() const;
  float Offset() const;
  int Steady();
  void Resize(int line, float size, int steady);
  SceneObject& MakeObject(std::string_view pattern);
  void MakeLine(Line& line);
  void Remake(Line& line);
  void Release(Line& line);
  void Hold(Line& line);
  void PutAway(size_t first = 0);
  size_t IdAt(int index) const { return idOf ? idOf(index) : size_t(index); }
  std::unordered_map<size_t, int> FindShown() const;
  void Fill();
  void MeasureShown(int steady);
  void PlaceShown();

  Item item_;
  int count_ = 0;
  std::vector<float> sizes_, starts_;
  int validStarts_ = 0;  // starts_ holds for the lines before this one
  std::deque<Line> shown_;
  std::vector<Pooled> pool_;
  std::string lastKind_;
  size_t asked_ = 0;  // the id of the row that is being asked for
};

}  // namespace engine
