/*
 * Ties each sort order to its board name, picture and text in one table, from which the manager,
 * the button and the popup all draw. A touch on a popup row goes to the manager, which writes the
 * preference and then raises OnSortCriteriaChanged; the button answers by changing its picture.
 * The popup keeps no choice of its own and asks the manager at each rendering.
 */
#include "rankings/boards/leaderboard_sort.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/boards/leaderboard_services.h"
#include "ui/text/text_orv.h"

namespace Orvane {
namespace {

// The rows stand in the order of the enum's values, because FactsOf uses the value as an index. A
// new criterion needs its row at the matching place and a higher kSortCriteria.
constexpr SortCriteriaFacts kCriteriaFacts[kSortCriteria] = {
    {LeaderboardSortCriteria::StarCount, LeaderboardServices::MetricStar, "progress/star", "SortByStars"},
    {LeaderboardSortCriteria::CrownCount, LeaderboardServices::MetricCrown, "progress/crown", "SortByCrowns"},
    {LeaderboardSortCriteria::HighestScore, LeaderboardServices::MetricScore, "icon/trophy", "SortByScore"},
    {LeaderboardSortCriteria::UniqueSongCount, LeaderboardServices::MetricUniqueSong, "icon/songs",
     "SortBySongs"},
    {LeaderboardSortCriteria::Level, LeaderboardServices::MetricUserLevel, "icon/medal", "SortByLevel"},
};

}  // namespace

const SortCriteriaFacts& FactsOf(LeaderboardSortCriteria criteria) {
  // A saved number out of range still yields a row: 7 becomes 4, Level, and -1 becomes 0,
  // StarCount.
  return kCriteriaFacts[std::clamp(int(criteria), 0, kSortCriteria - 1)];
}

LeaderboardSortCriteria LeaderboardSortSelectionManager::CurrentSortCriteria() const {
  return FactsOf(LeaderboardSortCriteria(preferences().GetInt(KeyCurrentSortCriteria))).criteria;
}
void LeaderboardSortSelectionManager::SetCurrentSortCriteria(LeaderboardSortCriteria criteria) {
  // The choice is stored before the event goes out, since a listener may ask CurrentSortCriteria
  // again and must get the new one.
  preferences().SetInt(KeyCurrentSortCriteria, int(criteria));
  preferences().Save();
  OnSortCriteriaChanged(criteria);
}

// The sign of what the boards are sorted by; a touch opens the choice.
class LeaderboardSortSelectionButton : public Component {
 public:
  Ref<Image> icon;

  void OnEnabled() override {
    LeaderboardSortSelectionManager& sorting = *LeaderboardSortSelectionManager::Instance();
    // Removing first keeps a single subscription however often the button is enabled.
    sorting.OnSortCriteriaChanged.Remove(this, &LeaderboardSortSelectionButton::Show);
    sorting.OnSortCriteriaChanged.Add(this, &LeaderboardSortSelectionButton::Show);
    Show(sorting.CurrentSortCriteria());
  }

 private:
  void Show(LeaderboardSortCriteria criteria) { icon->sprite = LoadResource<Sprite>(FactsOf(criteria).sign); }
};

class LeaderboardSortSelectionPopup : public SVView {
 public:
  Ref<SceneObject> row;  // a pattern, with "Icon", "Label" and "Present" below it

  void OnSet(const Any&) override { Render(); }
  void ShowSample() { Render(); }

 private:
  void Render();
  std::vector<Ref<SceneObject>> _items;
};

void LeaderboardSortSelectionPopup::Render() {
  const LeaderboardSortCriteria current = LeaderboardSortSelectionManager::Instance()->CurrentSortCriteria();
  for (size_t i = 0; i < std::size(kCriteriaFacts); ++i) {
    const SortCriteriaFacts& facts = kCriteriaFacts[i];
    // Rows are made at the first rendering and reused later, so the picture and the touch are set
    // once, the label and the mark each time.
    if (i == _items.size()) {
      SceneObject& made = Instantiate(*row, row->parent());
      made.SetActive(true);
      made.Find("Icon")->Get<Image>()->sprite = LoadResource<Sprite>(facts.sign);
      // The reference to `facts` stays good after the loop, as it leads into the constant table.
      made.Get<Button>()->clicked.Add(this, [this, &facts] {
        LeaderboardSortSelectionManager::Instance()->SetCurrentSortCriteria(facts.criteria);
        OnClose();
      });
      _items.push_back(made);
    }
    _items[i]->Find("Label")->Get<TextOrv>()->SetText(Localization::Get(facts.text));
    _items[i]->Find("Present")->SetActive(facts.criteria == current);
  }
}

}  // namespace Orvane

DESCRIBE(Orvane::LeaderboardSortSelectionButton) {
  field("icon", &Orvane::LeaderboardSortSelectionButton::icon).Required();
}
DESCRIBE(Orvane::LeaderboardSortSelectionPopup) {
  base<SVView>();
  field("row", &Orvane::LeaderboardSortSelectionPopup::row).Required();
  method("ShowSample", &Orvane::LeaderboardSortSelectionPopup::ShowSample);
}
