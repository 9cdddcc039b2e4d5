/*
 * Runs one popup for three tasks: creating a room, joining one by number and asking for a
 * password. OnSet keeps a copy of the request, whose type picks the texts, the visual state and
 * the fields to prepare. RequestServer reads the fields, passes them to the callback in the
 * request and closes. After a press the button is locked for three seconds, but a number that
 * can't be read unlocks it at once, as does disabling the popup.
 */
#include "online/lobby/join_and_create_controller.h"

#include "config/text/localization.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"
#include "online/lobby/message_online.h"
#include "online/net/battle_session.h"
#include "playerdata/player_data_service.h"

DESCRIBE(JoinAndCreateController) {
  using Popup = JoinAndCreateController;
  base<SSController>();
  field("inputName", &Popup::inputName).Required();
  field("inputPassword", &Popup::inputPassword).Required();
  field("dropDownInputName", &Popup::dropDownInputName).Required();
  field("lbAction", &Popup::lbAction).Required();
  field("lbTitle", &Popup::lbTitle).Required();
  field("lbTips", &Popup::lbTips).Required();
  field("lbTipPass", &Popup::lbTipPass).Required();
  field("titleNameTxt", &Popup::titleNameTxt).Required();
  field("titlePassTxt", &Popup::titlePassTxt).Required();
  field("stateUI", &Popup::stateUI).Required();
  method("RequestServer", &Popup::RequestServer);
  method("OnClose", &Popup::OnClose);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleNumber", &Popup::ShowSampleNumber);
  method("ShowSamplePassword", &Popup::ShowSamplePassword);
}

namespace {

constexpr char SEPERATOR = '|', NULL_CHAR = '\0';
constexpr double kBetweenPresses = 3;  // seconds

// The names that a text of the table lists; {0} is the player's.
void AddNames(std::vector<std::string>& names, std::string_view key, const std::string& player) {
  constexpr std::string_view kPlayer = "{0}";
  for (const std::string& entry : Split(Localization::Get(key), SEPERATOR)) {
    std::string name(Trim(entry));
    // With the player Clara, "{0} plays" becomes "Clara plays"; only the first {0} of an entry is
    // replaced. An entry of {0} alone becomes empty when there is no account name, and is dropped
    // below.
    if (const size_t at = name.find(kPlayer); at != name.npos) name.replace(at, kPlayer.size(), player);
    if (!name.empty()) names.push_back(std::move(name));
  }
}

}  // namespace

void JoinAndCreateController::AskPassword(std::function<void(const std::string& password)> answer) {
  // The join callback is reused for the password alone, so its number, which is 0 for this type,
  // is ignored.
  const auto join = [answer = std::move(answer)](int, const std::string& password) { answer(password); };
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::JoinAndCreateRoomPopUp,
                                                RequestJoinAndCreate(join, TYPE::INPUT_PASS));
}

void JoinAndCreateController::OnSet(const Any& data) {
  const auto* const given = data.As<RequestJoinAndCreate>();
  if (!given) return OnClose();
  req = std::make_shared<RequestJoinAndCreate>(*given);
  InitUI();
}

void JoinAndCreateController::FillNames() {
  std::vector<std::string>& names = dropDownInputName->options;
  names.clear();
  std::string account = Profile().facebook_name;
  // Erased before the check for emptiness, so that a name made of null characters alone counts as
  // no name.
  std::erase(account, NULL_CHAR);
  if (!account.empty()) AddNames(names, "1095", account);
  // Drawn while the list holds only the names made from the account, so one of these is
  // preselected. Without them it is the first of the general names added next.
  const int first = names.empty() ? 0 : Dice().Range(0, int(names.size()));
  AddNames(names, LocalizationConstant::CUSTOM_MATCH_ROOM_NAME, account);
  dropDownInputName->SetSilently(first);
}

void JoinAndCreateController::InitUI() {
  struct Words {
    const char *action, *title, *tips, *name, *password;
  };
  constexpr Words kWords[] = {{"414", "410", "412", "423", "816"},
                              {"415", "411", "434", "817", "821"},
                              {"415", "818", nullptr, nullptr, nullptr}};
  // The type is the index, so the rows must keep the order of TYPE: JOIN is 1 and takes the second
  // row. A null key leaves its label empty.
  const Words& words = kWords[int(req->type)];
  const auto say = [](const Ref<TextOrv>& label, const char* key) {
    label->SetText(key ? Localization::Get(key) : "");
  };
  say(lbAction, words.action);
  say(lbTitle, words.title);
  say(lbTips, words.tips);
  say(titleNameTxt, words.name);
  say(titlePassTxt, words.password);
  say(lbTipPass, "821");
  stateUI->SetState(int(req->type), true);
  inputPassword->SetSilently("");
  // Joining offers the recent room number, and the selection made below lets typing replace it.
  inputName->SetSilently(req->type == TYPE::JOIN ? Mutiplayer::battleSession().RecentRoomNum() : "");
  if (req->type == TYPE::CREATE) return FillNames();
  (req->type == TYPE::JOIN ? inputName : inputPassword)->SelectAll();
}

void JoinAndCreateController::RequestServer() {
  if (!req || !shouldClick) return;
  shouldClick = false;
  // An older delayed call could otherwise unlock the button before the three seconds of this press
  // are over.
  again_.Stop();
  again_ = CallLater(kBetweenPresses, [this] { shouldClick = true; }, {.owner = this});
  if (req->type == TYPE::JOIN) return JoinByNumber();
  const std::string& password = inputPassword->Text();
  // Each constructor of the request fills just one of the two callbacks. The checks matter because
  // calling an empty std::function throws.
  if (req->type == TYPE::CREATE && req->eventCreatRoom)
    req->eventCreatRoom(dropDownInputName->label->Text(), password);
  else if (req->eventJoinRoom) req->eventJoinRoom(0, password);
  OnClose();
}

void JoinAndCreateController::JoinByNumber() {
  const auto number = ParseInt(inputName->Text());
  // The callback takes an int, so the value has to fit before the cast: 2147483647 passes,
  // 2147483648 is refused.
  const bool isNumber = number && *number <= INT32_MAX;
  if (!isNumber) {
    // The popup stays open for a correction, so the button is given back now instead of after
    // three seconds.
    again_.Stop();
    shouldClick = true;
    return Cantrels::SceneManager::Instance()->OpenPopup(
        Scenes::MessageOnlinePopup, Localization::Get(inputName->Text().empty() ? "820" : "493"));
  }
  if (req->eventJoinRoom) req->eventJoinRoom(int(*number), inputPassword->Text());
  OnClose();
}

void JoinAndCreateController::ShowSample() {
  OnSet(RequestJoinAndCreate(RequestJoinAndCreate::Create(), TYPE::CREATE));
}
void JoinAndCreateController::ShowSampleNumber() {
  OnSet(RequestJoinAndCreate(RequestJoinAndCreate::Join(), TYPE::JOIN));
  // Has to follow OnSet, which overwrites the field with the recent room number.
  inputName->SetText("1001");
}
void JoinAndCreateController::ShowSamplePassword() {
  OnSet(RequestJoinAndCreate(RequestJoinAndCreate::Join(), TYPE::INPUT_PASS));
}
