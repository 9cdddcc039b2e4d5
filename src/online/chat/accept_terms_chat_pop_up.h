#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

struct AcceptTermsChatPopupData {
  std::string title, content;
  bool showClose = true;
  std::function<void()> OnConfirm;
};

// How people talk to each other here. Whoever wants to chat agrees to it once.
class AcceptTermsChatPopUp : public SVView {
 public:
  Ref<TextOrv> title, content;
  Ref<SceneObject> closeBtn, termsLink;
  Ref<Toggle> toggle;
  Ref<CanvasGroup> accept;      // shows whether it can be pressed
  Ref<SceneObject> checkLight;  // around the toggle, for who forgot it

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnClose() override;
  void OnToggled(bool isOn);
  void OnAcceptClicked();
  void OnTermsClicked();

  void ShowSample();

 private:
  std::shared_ptr<const AcceptTermsChatPopupData> data_;
};
