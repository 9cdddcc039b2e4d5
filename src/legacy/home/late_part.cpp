#include "actions/home_questions.h"
#include "discovery/search/search_layout.h"
#include "engine/data/describe.h"
#include "ui/prefab_loader.h"

// Loads what stands in it when that is first seen.
class LatePart : public Component {
 public:
  void OnEnabled() override {
    if (IsThere()) object().Get<PrefabLoader>()->Load();
  }

 protected:
  virtual bool IsThere() const { return true; }
};

// The battles' menu, or a word about the server that it needs.
class OlderBattles : public LatePart {
 public:
  Ref<SceneObject> nothing;

  void OnEnabled() override {
    nothing->SetActive(!IsThere());
    LatePart::OnEnabled();
  }

 private:
  bool IsThere() const override { return AskedByHome().hasBattleMenu(); }
};

// What the tab of the search shows until somebody searches.
class SearchAtRest : public Component {
 public:
  Ref<SearchLayout> search;
  Ref<SceneObject> shown;
  void OnFrame() override {
    const bool isResting = !search->BtnCancel->IsActive();
    if (shown->IsActive() != isResting) shown->SetActive(isResting);
  }
};

DESCRIBE(SearchAtRest) {
  field("search", &SearchAtRest::search).Required();
  field("shown", &SearchAtRest::shown).Required();
}
DESCRIBE(LatePart) {}
DESCRIBE(OlderBattles) {
  field("nothing", &OlderBattles::nothing).Required();
}
