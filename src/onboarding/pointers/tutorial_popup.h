#pragma once

#include "base/bus/message_bus.h"
#include "navigation/view_stack/sv_view.h"
#include "onboarding/pointers/tooltip.h"

struct TutorialPopupData {
  Ref<SceneObject> rect;  // the element to lift
  std::string content;
  std::function<void()> OnClose;
};

// Lifts one element of a screen out of the dark, with a word about it. What is lifted is a picture: a tap on
// its button closes this, and so does one beside it.
class TutorialPopup : public SVView {
 public:
  void OnSet(const Any& data) override;
  void OnClose() override;
  void OnEnabled() override;
  void OnLateFrame() override;
  void SetToolTipPos();

  void ShowSample();
  void ShowSampleLong();

  Ref<SceneObject> parent;  // holds the picture
  Ref<Tooltip> tooltip;
  float widthContent = Tooltip::kWidth;
  bool shouldCloseWhenEnable = false;
  Ref<SceneObject> rectObj;  // the picture

 private:
  void DropPicture();
  std::shared_ptr<const TutorialPopupData> popupData;  // none once it is closed
};

// On an element of a screen: lifts it when its message comes with its priority.
class TutorialPopupHelper : public Component {
 public:
  int priority = 0;
  std::string contentForPopup, contentLocalized;  // the key goes first
  MessageBusType engageMessage = MessageBusType::NONE;

  void OnEngageMsg(Message& message);
  void OnEnabled() override;
};
