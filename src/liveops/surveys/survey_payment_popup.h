#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

struct ConfigSurveyItem;
struct SurveyQuestion;

// A survey that a document describes, page by page: a few words before it, if it has them, then its
// questions. The player can go back, and leave at any time.
class SurveyPaymentPopup : public SVView {
 public:
  struct NewSurveyData {
    std::string type;  // the survey's key
    std::function<void()> OnCloseCb;
  };

  Ref<CanvasGroup> group;  // what changes from page to page
  Ref<UiRect> bg;
  Ref<TextOrv> titleTxt, pageTxt, introTxt, contentTxt, buttonTxt;
  Ref<SceneObject> window;  // the answers scroll in it
  Ref<ToggleGroup> optionGroup;
  std::vector<Ref<Toggle>> toggles;  // the first is the pattern of the others
  Ref<Toggle> other;
  Ref<InputField> input, inputAnswer;  // beside "other"; of a page that asks for a text
  Ref<Button> buttonSend, buttonBack;

  void OnCreated() override;
  void OnSet(const Any& data) override;
  void OnEnableFS() override { Resize(0); }
  void OnFrame() override;
  void OnSend();
  void OnBackClick();
  void OnClose() override;
  void OnKeyBack() override;
  void OnChangeToggle(bool);
  void OnChangeOtherToggle(bool isOn);
  void OnEditInput(const std::string& text);
  void OnEditInputAnswer(const std::string& text);

  void ShowSample();
  void ShowSampleSeveral();
  void ShowSampleText();
  void ShowSampleLong();
  void ShowSampleIntro();

 private:
  struct Answer {
    std::vector<std::string> chosen;  // keys
    std::string text;
  };

  void Open();
  void SetupQuestionPage();
  void ShowOptions(const SurveyQuestion& question);
  void ResetStatus();
  void FillOutOldChoice();
  void GoTo(int page);
  void Change(std::function<void()> atDark);
  void Resize(float seconds);
  void ShowButton();
  Answer Read() const;
  bool Keep();
  void Send();
  void Report(const char* event, bool withQuestions, bool withAnswers);
  void ShowSamplePage(SurveyQuestion question, const char* intro = "");

  const SurveyQuestion& Question() const;
  bool IsOnly() const;

  std::string type_;
  std::shared_ptr<const ConfigSurveyItem> config_;
  std::vector<Answer> answers_;  // of the pages that were passed
  std::vector<float> time_;      // seconds on each page; empty once it is over
  std::function<void()> closePopupCb_;
  int pageIdx_ = 0;
  bool toggleOk_ = false, inputOk_ = false, completeSurvey_ = false, isAnimating_ = false;
};
