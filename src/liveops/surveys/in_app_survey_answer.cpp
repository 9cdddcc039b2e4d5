/*
 * Shows one answer of a question as a text button or a picture card, and reports taps on it. SetUp
 * fills the chosen look and keeps the callback, so it has to run before the first tap. A tap
 * changes the state through SetSelectedState, which animates the change, and then calls the
 * callback.
 */
#include "liveops/surveys/in_app_survey_answer.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"

DESCRIBE(InAppSurveyAnswer) {
  using Answer = InAppSurveyAnswer;
  field("body", &Answer::body).Required();
  field("goStyle_0", &Answer::goStyle_0).Required();
  field("goStyle_1", &Answer::goStyle_1).Required();
  field("txtContent", &Answer::txtContent).Required();
  field("txtContent_1", &Answer::txtContent_1).Required();
  field("bgButton_0", &Answer::bgButton_0).Required();
  field("bgButton_1", &Answer::bgButton_1).Required();
  field("whiteImg", &Answer::whiteImg).Required();
  field("picture", &Answer::picture).Required();
  field("tick", &Answer::tick).Required();
  field("voteImage", &Answer::voteImage).Required();
  field("voteImageSelected", &Answer::voteImageSelected).Required();
  field("normalBtnColor", &Answer::normalBtnColor);
  field("selectedBtnColor", &Answer::selectedBtnColor);
  field("animTime", &Answer::animTime);
  field("easing", &Answer::easing);
  method("onClick", &Answer::onClick);
}

namespace {
constexpr int kTextButton = 0, kPictureCard = 1;
constexpr Vec2 kButtonSize{440, 76}, kCardSize{250, 112};
}  // namespace

void InAppSurveyAnswer::SetUp(InAppSurveyAnswerData data, std::function<void(bool)> next, bool isMultiple) {
  answerData_ = std::move(data);
  nextAction_ = std::move(next);
  multipleSelection_ = isMultiple;
  const bool isCard = answerData_.styleIndex == kPictureCard;
  RectOf(object()).SetSize(isCard ? kCardSize : kButtonSize);
  goStyle_0->SetActive(answerData_.styleIndex == kTextButton);
  goStyle_1->SetActive(isCard);
  (isCard ? txtContent_1 : txtContent)->SetText(answerData_.Text());
  bgButton_0->colour = normalBtnColor;
  tick->SetActive(false);
  voteImage->SetActive(isMultiple);
  voteImageSelected->SetActive(false);
  if (!isCard) return;
  const auto colour = ParseColour(answerData_.hexColor);
  // A picture wins over a colour. If there is none and the colour can't be read, the card keeps
  // the look it has.
  if (!answerData_.extra.empty()) {
    picture->UpdateImageURL(answerData_.extra);
  } else if (colour) {
    bgButton_1->sprite = nullptr;
    bgButton_1->colour = *colour;
  }
}

void InAppSurveyAnswer::onClick() {
  SetSelectedState(!isSelected_);
  // Here the callback gets true even if the tap took the selection back, and the click sounds
  // below are left out.
  if (!multipleSelection_ || answerData_.haveSkipFunction) return nextAction_(true);
  nextAction_(isSelected_);
  const auto sounds = AudioEffectManager::Instance();
  isSelected_ ? sounds->PlayDemographicClicked() : sounds->PlayDemographicUnClicked();
}

void InAppSurveyAnswer::SetSelectedState(bool isSelected) {
  // Asking for the state it already has changes nothing and starts no animation.
  if (std::exchange(isSelected_, isSelected) != isSelected) updateStatusButton();
}

void InAppSurveyAnswer::updateStatusButton() {
  if (answerData_.styleIndex == kTextButton) {
    bgButton_0->colour = isSelected_ ? selectedBtnColor : normalBtnColor;
    tick->SetActive(isSelected_);
    if (isSelected_) Pulse(*goStyle_0);
    return;
  }
  Pulse(*goStyle_1);
  constexpr float kLit = 0.7f;
  KillTweens(*whiteImg);
  // A flash cut short leaves some alpha behind, and the new one would start from it and return to
  // it. Two loops go up to 0.7 and back to 0 in half of animTime.
  whiteImg->colour.a = 0;
  TweenAlpha(*whiteImg, kLit, animTime / 4).SetLoops(2, Loop::BackAndForth);
  SceneObject& mark = *voteImageSelected;
  KillTweens(mark);
  // Switched on for deselecting too, since the mark has to be visible while it shrinks from 1 to
  // 0.
  mark.SetActive(true);
  mark.SetLocalScale(isSelected_ ? 0 : 1);
  TweenScale(mark, isSelected_ ? 1 : 0, animTime).SetEase(isSelected_ ? easing : Ease::OutQuad);
}

void InAppSurveyAnswer::Pulse(SceneObject& button) const {
  constexpr float kSmaller = 0.935f;
  KillTweens(button);
  // A quick second tap may catch the button while it is smaller; without the reset it would come
  // back to that size. Down and up together take animTime.
  button.SetLocalScale(1);
  TweenScale(button, kSmaller, animTime / 2).SetEase(easing).SetLoops(2, Loop::BackAndForth);
}
