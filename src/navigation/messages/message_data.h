#pragma once

#include <functional>
#include <string>

#include "engine/object/object.h"

// What a message box with up to two buttons shows, in texts that are ready for display.
struct MessageBoxDataModel {
  using Action = std::function<void()>;

  MessageBoxDataModel() = default;
  MessageBoxDataModel(std::string message, Action onYes)
      : message(std::move(message)), OnYesButtonClicked(std::move(onYes)) {}
  MessageBoxDataModel(std::string message, std::string yes, Action onYes, std::string no = {},
                      Action onNo = {}, std::string title = {})
      : title(std::move(title)),
        message(std::move(message)),
        messageYes(std::move(yes)),
        OnYesButtonClicked(std::move(onYes)),
        messageNo(std::move(no)),
        OnNoButtonClicked(std::move(onNo)) {}

  std::string title, message;
  std::string messageYes;
  Action OnYesButtonClicked;  // before the box closes
  std::string messageNo;      // without it there is no such button
  Action OnNoButtonClicked;
  Action OnNoButtonComplete;  // after No, the close button or the back key has closed it
  Action OnYesButtonComplete;
  Action keyBack;            // in place of closing; also takes the close button away
  bool isNoSafe = false;     // the second answer loses nothing, and stands out
  float timeAutoClose = -1;  // seconds after which it closes by itself, without a reaction
};

// What a tutorial that points at a place on the screen shows.
struct MsgTransformPos {
  engine::Ref<engine::SceneObject> transform;
  bool ValueYN = false;
  std::function<void()> CallbackYes, CallbackNo;
  std::string ValueString;  // whatever that tutorial takes
  std::string Title, Content, YesTxt, NoTxt;
};
