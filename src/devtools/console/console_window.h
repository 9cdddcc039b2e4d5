#pragma once

#include <deque>
#include <map>

#include "base/bus/singletons.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

class ConsolePane;

// A console that comes down from the top of the screen: commands and their answers, a plain log of the same,
// and a table of watched variables.
class ConsoleWindow : public MonoSingleton<ConsoleWindow> {
 public:
  enum class MessageTypes : int32_t { Normal = 0, Error = 1, Warning = 2, Command = 3, System = 4 };
  enum class ContentMode : int32_t { Cmd = 0, Log = 1, Watch = 2 };
  enum class ShowMode : int32_t { Hide = 0, Full = 1, Compact = 2 };
  static constexpr const char *DEFAULT = "Default", *SYSTEM = "System";

  struct Message {
    std::string group = DEFAULT, message;
    MessageTypes messageType = MessageTypes::Normal;
    Colour displayColor;
    bool useCustomColor = false;
  };

  void Show(ShowMode mode);
  void ToogleShow(bool compact);
  ShowMode showMode() const { return showMode_; }

  void LogMessage(Message message);
  void LogMessage(const std::string& text, const std::string& group,
                  MessageTypes type = MessageTypes::Normal) {
    LogMessage(Message{group, text, type});
  }
  static void Clear() { Instance()->ClearLog(""); }
  void ClearLog(const std::string& group);  // or all of them
  const std::deque<Message>& MessagesOf(const std::string& group) const;
  std::string LogText(const std::string& group) const;  // as the plain log has it
  const std::vector<std::string>& groupNames() const { return groupNames_; }

  void Enter(const std::string& line);   // as if it had been typed
  const std::string& Recall(int steps);  // -1: the line before, 1: the next
  int histotySize = 20;                  // of messages in a group, and of lines

  void OnCreated() override;

 private:
  void GroupsChanged();

  std::map<std::string, std::deque<Message>> messages_;
  std::vector<std::string> groupNames_, historyList_;
  int historyCursor_ = 0;
  ShowMode showMode_ = ShowMode::Hide;
  Ref<ConsolePane> pane_;
};

// What is seen of it.
class ConsolePane : public Component {
 public:
  static constexpr float kCompact = 88;  // of its height: the line to type in alone

  Ref<UiRect> window;
  Ref<SceneObject> content, options, groups;
  Ref<InputField> input_field;
  Ref<CanvasGroup> opacity;
  Ref<ScrollView> scroll;

  bool IsMoving() const { return move_.IsRunning(); }
  void Move(ConsoleWindow::ShowMode mode, const std::function<void()>& done);
  void Write();  // what it holds has changed
  void Resize(float height);

  void Submit();
  void ToggleOptions();
  void ToggleGroups();
  void Clear() { ConsoleWindow::Clear(); }
  void OnCreated() override;
  void OnFrame() override;
  void ShowSample();
  void ShowSampleLong();

 private:
  void OnKey(std::string_view key);

  ConsoleWindow::ContentMode contentMode_ = ConsoleWindow::ContentMode::Cmd;
  int currentGroupIdx_ = 0;
  Tween move_;
  double nextWatch_ = 0;
};

// The lower edge, by which it is made larger.
class ConsoleEdge : public Component, public TouchTarget {
 public:
  Ref<ConsolePane> pane;
  bool TakesDrag(bool vertical) const override { return vertical; }
  void OnDragged(const Touch& touch) override;
};
