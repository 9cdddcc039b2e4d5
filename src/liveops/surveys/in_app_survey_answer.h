#pragma once

#include <functional>

#include "catalogue/assets/load_web_image.h"
#include "engine/time/tween.h"
#include "liveops/surveys/in_app_survey_data.h"
#include "ui/text/text_orv.h"

// One thing to choose: a button with a text, or a card with a picture and a mark.
class InAppSurveyAnswer : public Component {
 public:
  Ref<UiRect> body;  // moves in and out
  Ref<SceneObject> goStyle_0, goStyle_1;
  Ref<TextOrv> txtContent, txtContent_1;
  Ref<Image> bgButton_0, bgButton_1, whiteImg;
  Ref<LoadWebImage> picture;
  Ref<SceneObject> tick, voteImage, voteImageSelected;
  Colour normalBtnColor, selectedBtnColor;
  float animTime = 0.25f;  // seconds
  Ease easing = Ease::OutBack;

  void SetUp(InAppSurveyAnswerData data, std::function<void(bool isSelected)> next, bool isMultiple);
  void onClick();
  void SetSelectedState(bool isSelected);
  bool IsSelected() const { return isSelected_; }
  const InAppSurveyAnswerData& Data() const { return answerData_; }
  std::string GetAnswerID() const { return std::to_string(answerData_.answerId); }

 private:
  void updateStatusButton();
  void Pulse(SceneObject& button) const;

  InAppSurveyAnswerData answerData_;
  std::function<void(bool)> nextAction_;
  bool isSelected_ = false, multipleSelection_ = false;
};
