#pragma once

#include "engine/ui/controls.h"
#include "ui/visual_state/visual_state.h"

namespace dovik::UI {

// A place to type what is looked for. Its scene binds the operations to the field and its buttons.
class SearchField : public Component {
 public:
  Ref<InputField> inputField;
  Ref<VisualState> state;  // at rest and in use
  Ref<Button> buttonClear;
  Event<std::string> onValueChanged;

  void OnClear();
  void OnSelect();
  void OnCancel();
  void OnValueChanged(const std::string& text);

 private:
  void Blend(float from, float to);
};

}  // namespace dovik::UI

using dovik::UI::SearchField;
