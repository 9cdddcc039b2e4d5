// One question with three answers: which music the player likes best.

#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/ui/controls.h"
#include "navigation/screen_stack/ss_controller.h"
#include "navigation/screen_stack/ss_motion.h"
#include "ui/text/text_orv.h"

class SurveyPopup : public SSController {
 public:
  std::vector<Ref<TextOrv>> txtSongName;  // each in a toggle

  void OnCreated() override;
  void OnEnabled() override;
  void OnToggleOptionsClick(Toggle& toggle);
  void OnKeyBack() override { OnClose(); }

  void ShowSample() { txtSongName.front()->object().GetInParents<Toggle>()->SetSilently(true); }
  void ShowSampleLong() {
    for (const Ref<TextOrv>& name : txtSongName)
      name->SetText("Old songs that my grandmother used to sing in the evening");
  }

 private:
  bool isAnswered_ = false;
};

DESCRIBE(SurveyPopup) {
  base<SSController>();
  field("txtSongName", &SurveyPopup::txtSongName).Required();
  method("ShowSample", &SurveyPopup::ShowSample);
  method("ShowSampleLong", &SurveyPopup::ShowSampleLong);
}

void SurveyPopup::OnCreated() {
  SSController::OnCreated();
  for (const Ref<TextOrv>& name : txtSongName) {
    Toggle& toggle = *name->object().GetInParents<Toggle>();
    // The listener holds the toggle itself and not its place in the list, because OnEnabled
    // shuffles txtSongName at each showing. It is added here, at creation, so that further
    // showings do not add it again.
    toggle.changed.Add(this, [this, &toggle](bool) { OnToggleOptionsClick(toggle); });
  }
}

void SurveyPopup::OnEnabled() {
  SSController::OnEnabled();
  // Noted when the popup is shown, not when it is answered, so leaving without a choice counts
  // too.
  preferences().SetInt("SurveyPopup", 1);
  preferences().Save();
  isAnswered_ = false;
  // Only the list is shuffled, and the texts are then dealt out in its new order. If the third
  // label comes first, it gets text 577, so no answer keeps a fixed place on the screen.
  Dice().Shuffle(txtSongName);
  constexpr const char* kAnswers[] = {"577", "578", "579"};
  for (size_t i = 0; i < txtSongName.size(); ++i) {
    // Labels beyond the three answers keep the text they have.
    if (i < std::size(kAnswers)) txtSongName[i]->SetText(Localization::Get(kAnswers[i]));
    txtSongName[i]->object().GetInParents<Toggle>()->SetSilently(false);
  }
}

void SurveyPopup::OnToggleOptionsClick(Toggle& toggle) {
  // A toggle that goes off reports here too and is passed over. The first choice closes the popup,
  // but it takes half a second to shrink, and the flag keeps another tap in that time from being
  // logged as a second answer.
  if (!toggle.IsOn() || std::exchange(isAnswered_, true)) return;
  const std::string option = toggle.object().GetInChildren<TextOrv>()->Text();
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("survey_popular_content", "option", option);
  OnClose();
}

// Shrinks slowly, so that the chosen answer is seen to shine.
class SurveyPopupMotion : public SSuGUIScaleAnimation {
 public:
  float TimeHide() const override { return 0.5f; }
};
DESCRIBE(SurveyPopupMotion) {}
