/*
 * Passes typed text on to listeners and blends the look between rest and use. Selecting and
 * cancelling run the blend in opposite directions, while clearing leaves the look alone and keeps
 * the field focused.
 */
#include "ui/text/search_field.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(SearchField) {
  field("inputField", &SearchField::inputField).Required();
  field("state", &SearchField::state);
  field("buttonClear", &SearchField::buttonClear);
  event("onValueChanged", &SearchField::onValueChanged);
  method("OnClear", &SearchField::OnClear);
  method("OnSelect", &SearchField::OnSelect);
  method("OnCancel", &SearchField::OnCancel);
  method("OnValueChanged", &SearchField::OnValueChanged);
}

namespace dovik::UI {

void SearchField::OnClear() {
  if (!inputField) return;
  inputField->SetText("");
  inputField->Focus();
}

void SearchField::OnSelect() {
  Blend(0, 1);
  if (inputField) inputField->Focus();
}

void SearchField::OnCancel() {
  if (inputField) inputField->SetText("");
  Blend(1, 0);
}

void SearchField::OnValueChanged(const std::string& text) {
  onValueChanged(text);
  // The clear button is there only while there is something to clear.
  if (buttonClear) buttonClear->object().SetActive(!text.empty());
}

void SearchField::Blend(float from, float to) {
  // Ends a blend still under way; otherwise two would write the state in turns.
  KillTweens(*this);
  TweenNumber(*this, from, to, 0.1f, [this](float share) {
    if (state) state->SetState2(share);
  });
}

}  // namespace dovik::UI
