/*
 * Lists the known languages in a popup and switches the game to the one tapped. ShowLanguages
 * copies the pattern row once per language and fills in its flag, name and mark. A tap leads to
 * Choose, which sets the language, saves the preferences and closes the popup.
 */
#include "catalogue/assets/resources_manager.h"
#include "config/text/language_names.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// One row for each language that the game speaks. A tap changes the whole screen at once.
class ChooseLanguagePopUp : public SVView {
 public:
  Ref<SceneObject> row;  // a pattern, with "Picture", "Label" and "Present" below it

  void OnSet(const Any&) override { ShowLanguages(); }
  void ShowSample() { ShowLanguages(); }

 private:
  void ShowLanguages();
  void Choose(const std::string& language);

  // Holds only the copies, so the pattern itself isn't destroyed with them.
  std::vector<Ref<SceneObject>> rows_;
};

DESCRIBE(ChooseLanguagePopUp) {
  base<SVView>();
  field("row", &ChooseLanguagePopUp::row).Required();
  method("ShowSample", &ChooseLanguagePopUp::ShowSample);
}

void ChooseLanguagePopUp::ShowLanguages() {
  // The list is emptied as its rows are destroyed, so showing the popup again doesn't double them.
  for (const Ref<SceneObject>& old : std::exchange(rows_, {})) Destroy(old);
  for (const std::string& language : Localization::knownLanguages()) {
    SceneObject& shown = Instantiate(*row, row->parent());
    shown.SetName(language);
    shown.SetActive(true);
    shown.Find("Picture")->Get<Image>()->sprite =
        Orvane::ResourcesManager::Instance()->GetLanguageFlag(language);
    shown.Find("Label")->Get<TextOrv>()->SetText(OwnNameOf(language));
    shown.Find("Present")->SetActive(language == Localization::language());
    // The language is captured by value, since the tap comes long after the loop's reference is
    // gone.
    shown.Get<Button>()->clicked.Add(this, [this, language] { Choose(language); });
    rows_.push_back(shown);
  }
}

void ChooseLanguagePopUp::Choose(const std::string& language) {
  Localization::SetLanguage(language);
  preferences().Save();
  OnClose();
}
