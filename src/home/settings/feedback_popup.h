#pragma once

#include "engine/net/http.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {

// What the player is asked for. The texts are ready for display.
struct FeedbackDataModel {
  std::string title, subtitle, buttonLabel;
  std::string type = "UserFeedback";  // or "SongRequest"
  int ratingStar = 0;

  static FeedbackDataModel OfFeedback();
  static FeedbackDataModel OfSongRequest();
};

// A form with six reasons and a message, which goes to the makers. What couldn't be sent stays in it.
class FeedbackPopupController : public SVView {
 public:
  static constexpr float waitBeforeDone = 1, waitBeforeClose = 0.25f;  // seconds

  Ref<TextOrv> lbTitle, lbSubtitle;
  Ref<SceneObject> reasons;
  std::vector<Ref<Toggle>> toggles;  // of the reasons, in their order
  Ref<InputField> txtMessage;
  Ref<TextOrv> subFeedBack;  // what is wrong
  Ref<Button> submitButton;
  Ref<TextOrv> lbSubmitButton;

  void OnSubmitButtonClicked();
  void OnCloseButtonClicked();
  void ResetForm();
  bool ValidationMessage();  // whether the message says anything

  static bool HasReceiver();  // the settings name its address
  void OnSet(const Any& data) override;
  void OnKeyBack() override { OnCloseButtonClicked(); }
  void ShowSample();
  void ShowSampleRequest();

 private:
  std::string Feedback() const;
  Routine SubmitMessage(std::string feedback);
  void ShowSending(bool isSending);
  void ShowHint(const char* key);  // none: nothing is wrong

  FeedbackDataModel model_;
  RoutineHandle sending_;
};

}  // namespace Orvane::Cantrels
