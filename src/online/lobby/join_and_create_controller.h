#pragma once

#include "engine/ui/controls.h"
#include "navigation/screen_stack/ss_controller.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

struct RequestJoinAndCreate;

// Asks for a new room's name, for a room's number, or for the password alone.
class JoinAndCreateController : public SSController {
 public:
  enum class TYPE : int32_t { CREATE = 0, JOIN = 1, INPUT_PASS = 2 };

  Ref<InputField> inputName, inputPassword;  // the name is a number here
  Ref<DropDown> dropDownInputName;
  Ref<TextOrv> lbAction, lbTitle, lbTips, lbTipPass, titleNameTxt, titlePassTxt;
  Ref<VisualState> stateUI;  // a state for each type

  // Opens it for the password alone.
  static void AskPassword(std::function<void(const std::string& password)> answer);

  void OnSet(const Any& data) override;
  void OnDisabled() override { shouldClick = true; }
  void RequestServer();

  void ShowSample();
  void ShowSampleNumber();
  void ShowSamplePassword();

 private:
  void InitUI();
  void FillNames();
  void JoinByNumber();

  std::shared_ptr<const RequestJoinAndCreate> req;
  bool shouldClick = true;  // the button is taken, not pressed twice
  DelayedCall again_;
};

// What the popup is opened with.
struct RequestJoinAndCreate {
  using TYPE = JoinAndCreateController::TYPE;
  using Join = std::function<void(int number, const std::string& password)>;
  using Create = std::function<void(const std::string& name, const std::string& password)>;

  RequestJoinAndCreate(Join join, TYPE of) : type(of), eventJoinRoom(std::move(join)) {}
  RequestJoinAndCreate(Create create, TYPE of) : type(of), eventCreatRoom(std::move(create)) {}

  TYPE type;
  Join eventJoinRoom;
  Create eventCreatRoom;
};
