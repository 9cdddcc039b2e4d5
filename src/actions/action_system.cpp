/*
 * Turns a JSON document into an action and runs it, writing each stage to a log. ExecuteAction
 * goes through GenerateAction to Read, which finds the type, makes the object, fills it from the
 * document and numbers it. AnyAction::Run then wraps the caller's reactions and calls the Execute
 * of the concrete class. The counter behind the numbers and the text of the log live in Made, one
 * for each run.
 */
#include "actions/action_system.h"

#include "actions/action_questions.h"
#include "actions/actions.h"
#include "engine/data/text.h"

// TypeOf compares a document's "type" with these names, so changing one changes which documents
// are understood.
DESCRIBE_ENUM(Orvane::ActionSystem::ActionType) {
  using enum Orvane::ActionSystem::ActionType;
  value("Navigate", Navigate);
  value("PlaySong", PlaySong);
  value("OpenStore", OpenStore);
  value("OpenUrl", OpenUrl);
  value("RewardNextSong", RewardNextSong);
  value("PlaySongAndUnlock", PlaySongAndUnlock);
  value("PlayReviewSong", PlayReviewSong);
}

ActionQuestions& AskedByActions() {
  return PerRun<ActionQuestions>();
}

namespace Orvane::ActionSystem {
namespace {

struct Made {
  int actionCount = 0;
  std::string logs;
};

// Takes a name in upper or lower case, or the number as text: "playsong" and "1" both give
// PlaySong. The number 4 belongs to no type, and the check for an empty name passes over such
// gaps. kLast has to be the highest value of the enum, since the search ends there.
std::optional<ActionType> TypeOf(const std::string& text) {
  constexpr ActionType kLast = ActionType::PlayReviewSong;
  for (int number = 0; number <= int(kLast); ++number) {
    const std::string_view name = EnumName(ActionType(number));
    if (!name.empty() && (EqualsIgnoreCase(text, name) || text == std::to_string(number)))
      return ActionType(number);
  }
  return std::nullopt;
}

// RewardNextSong is a known type without an action, so it gives null, which Read reports
// differently from an unknown type.
std::unique_ptr<AnyAction> Make(ActionType type) {
  switch (type) {
    case ActionType::Navigate: return std::make_unique<ANavigate>();
    case ActionType::PlaySong: return std::make_unique<APlaySong>();
    case ActionType::OpenStore: return std::make_unique<AOpenStore>();
    case ActionType::OpenUrl: return std::make_unique<AOpenURL>();
    case ActionType::PlaySongAndUnlock: return std::make_unique<APlaySongAndUnlock>();
    case ActionType::PlayReviewSong: return std::make_unique<APlaySongPreview>();
    case ActionType::RewardNextSong: break;
  }
  return nullptr;
}

std::unique_ptr<IAction> Read(const std::string& json, const std::string& placement) {
  const Json::Parsed document = Json::Parse(json);
  if (!document) {
    LogError("[AS] cant parse action json e:\n" + document.error);
    return nullptr;
  }
  const std::string& name = document.value["type"].AsText();
  if (name.empty()) return nullptr;
  const std::optional<ActionType> type = TypeOf(name);
  if (!type) {
    LogInfo("[AS] json not valid:\n" + json);
    return nullptr;
  }
  std::unique_ptr<AnyAction> action = Make(*type);
  if (!action) {
    LogInfo("[AS] Cant get action for type: " + std::string(EnumName(*type)));
    return nullptr;
  }
  action->InitData(document.value);
  // Counted only once nothing can fail any more, so rejected documents use up no number; the first
  // action of a run is "0".
  action->id = std::to_string(PerRun<Made>().actionCount++);
  // With the placement "home", PlaySong gets "trial.home" and the other types, PlaySongAndUnlock
  // among them, get "home". An empty placement gets no prefix either.
  if (!placement.empty()) action->placement = (*type == ActionType::PlaySong ? "trial." : "") + placement;
  return action;
}

}  // namespace

// The action is destroyed as soon as Run returns, while its reactions may be called in a later
// frame. An Execute that goes on later must therefore take copies of what it needs and not hold on
// to the action.
void ActionSystem::ExecuteAction(const std::string& json, const Reaction& success, const Reaction& fail) {
  LogInfo("[AS] execute json:\n" + json);
  if (const std::unique_ptr<IAction> action = GenerateAction(json)) return action->Run(success, fail);
  if (fail) fail();
}

std::unique_ptr<IAction> ActionSystem::GenerateAction(const std::string& json, const std::string& placement) {
  std::unique_ptr<IAction> action = Read(json, placement);
  ActionSystemLogs::Log("Generate Data From: " + placement + "\n   Data:" + json + "\n   generate " +
                        (action ? " success action ID" + action->GetID() : " fail"));
  return action;
}

void ActionSystemLogs::Log(std::string_view text) {
  // The date takes ten characters, so index 10 is the sign between date and time.
  std::string time = ToText(WrittenDate{Time().LocalNow().ticks}).substr(0, 19);  // without parts of a second
  time[10] = ' ';
  PerRun<Made>().logs += "\n\n" + time + ":   " + std::string(text);
}
const std::string& ActionSystemLogs::CurrentLogs() {
  return PerRun<Made>().logs;
}

// Both reactions are wrapped: the caller's is called first, if there is one, and then the outcome
// is logged. The wrapped ones are never empty, so Execute may call them without a check. An
// exception out of Execute is logged and counts as a failure.
void AnyAction::Run(Reaction success, Reaction fail) {
  const auto told = [](Reaction reaction, std::string line) -> Reaction {
    return [reaction = std::move(reaction), line = std::move(line)] {
      if (reaction) reaction();
      ActionSystemLogs::Log(line);
    };
  };
  // The line is put together now and kept inside the reaction, so it can be written after the
  // action and its id are gone.
  const Reaction onFail = told(std::move(fail), "Run failed action ID" + id);
  ActionSystemLogs::Log("RunAction: ID" + id);
  try {
    Execute(told(std::move(success), "Run success action ID" + id), onFail);
  } catch (const std::exception& error) {
    LogError("[AS] error running action " + Description() + " \n E:" + error.what());
    onFail();
  }
}

}  // namespace Orvane::ActionSystem
