#pragma once

#include <memory>

#include "catalogue/assets/load_web_image.h"
#include "engine/ui/controls.h"
#include "liveops/cards/ingame_popup.h"
#include "ui/text/text_orv.h"

// A card of news: a picture, a text over its foot, and up to two buttons.
class IngamePopupItem : public Component {
 public:
  static constexpr float FULL_CONTENT_HEIGHT = 485;

  Ref<TextOrv> title, content, confirmBtnTxt;
  Ref<ScrollView> contentScroll;
  Ref<SceneObject> contentScrollRect, contentScrollbar;
  Ref<SceneObject> shade;  // rises behind the text
  Ref<LoadWebImage> backgroundImg;
  Ref<SceneObject> closeBtn, confirmBtn;

  Event<bool> OnPopupClose;  // whether an action has begun

  void Initialize(std::shared_ptr<IngamePopup> card);
  const std::string& popupId() const { return popupData->popupId; }
  void SetInFront(bool isInFront);
  void OnCloseClick();
  void OnConfirmClick();
  bool ExecuteAction(const std::string& action, bool isConfirm);

  void OnFrame() override;

 private:
  void SetContentText();
  void SetContentBody();
  void SetButtons();

  std::shared_ptr<IngamePopup> popupData;
  float textSize_ = 0;  // of the template
};
