#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/describe.h"
#include "session/action_from.h"

namespace Orvane::ActionSystem {

enum class ActionType : int32_t {
  Navigate = 0,
  PlaySong = 1,
  OpenStore = 2,
  OpenUrl = 3,
  RewardNextSong = 5,  // can't be run
  PlaySongAndUnlock = 6,
  PlayReviewSong = 7,
};

using Reaction = std::function<void()>;  // may be none

// What happens when the player follows a link, a notification or a button.
class IAction {
 public:
  virtual ~IAction() = default;
  virtual void InitData(const engine::Json& document) = 0;
  // Calls one of the two, maybe in a later frame.
  virtual void Run(Reaction success = {}, Reaction fail = {}) = 0;
  virtual std::string GetDescription() const = 0;  // for analytics
  virtual void SetPlacement(std::string placement) = 0;
  virtual const std::string& GetID() const = 0;
};

// The small documents that say so: {"type": "PlaySong", "param": {"songID": "5"}}.
struct ActionSystem {
  static void ExecuteAction(const std::string& json, const Reaction& success = {}, const Reaction& fail = {});
  // None, with the reason in the log, for what is no action.
  static std::unique_ptr<IAction> GenerateAction(const std::string& json, const std::string& placement = {});
};

// What was made and run, for the developer panel. It grows for the whole run.
struct ActionSystemLogs {
  static void Log(std::string_view text);
  static const std::string& CurrentLogs();
};

// What all actions share.
class AnyAction : public IAction {
 public:
  void Run(Reaction success, Reaction fail) final;
  void SetPlacement(std::string text) final { placement = std::move(text); }
  const std::string& GetID() const final { return id; }
  std::string GetDescription() const final { return Description(); }

  std::string id, placement;

 protected:
  virtual void Execute(const Reaction& success, const Reaction& fail) = 0;
  virtual std::string Description() const = 0;
};

// T is what the document's "param" reads as.
template <class T>
class BaseAction : public AnyAction {
 public:
  void InitData(const engine::Json& document) final {
    if (const engine::Json* given = document.Find("param"); given && given->IsObject())
      ReadJson(*given, param.emplace());
  }

  std::optional<T> param;  // none when the document has none
};

}  // namespace Orvane::ActionSystem
