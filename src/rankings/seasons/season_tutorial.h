#pragma once

#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/cut_out.h"
#include "ui/text/text_orv.h"

// Explains the seasons in two steps, each once in a life: where they are, and after the first match what it
// brought. Everything is dark but what it explains, and that can be pressed. It is opened with a
// std::vector<Ref<UiRect>>.
class BattleRankingTutorial : public SVView {
 public:
  static constexpr const char* PREF_BATTLE_TUT = "PREF_BATTLE_TUT";  // the step that comes next, from 0

  std::vector<Ref<CutOut>> holes;  // two, one above the other
  Ref<SceneObject> handObj, gotObj;
  Ref<SceneObject> words;  // with the texts, beside what is lit
  Ref<TextOrv> introTxt, congratTxt, handTxt;

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnDisabled() override { HearPresses(false); }
  void OnAfterShow() override;
  void OnKeyBack() override { ClosePopup(); }
  void OnClose() override;
  void ClosePopup();  // not in the first seconds
  void RuleClicked();

  void ShowSample();

 private:
  using Lit = std::vector<Ref<UiRect>>;
  void OnLitClicked();
  void OnOtherClicked();
  Button* MainButton() const;
  void HearPresses(bool isOn);
  void Light();
  void AllowToClose();

  Lit lit_;
  int step_ = 0;
  bool okToClose_ = false, dontSend_ = false;
};
