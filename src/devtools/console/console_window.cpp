/*
 * Keeps the console's messages, typed lines and mode in ConsoleWindow, and shows them through a
 * ConsolePane that is made on the first Show. A typed line goes from Submit to Enter, which
 * handles a few words itself and sends the rest to ConsoleCommands; printed text and answer come
 * back through LogMessage, which has the pane write itself anew. The pane reads messages and group
 * names from the window each time and keeps only its own view of them: content mode, chosen group
 * and running move. Until the pane exists, messages are just stored.
 */
#include "devtools/console/console_window.h"

#include "devtools/console/console_commands.h"
#include "devtools/console/console_log.h"
#include "devtools/console/layout.h"
#include "devtools/console/watch_var.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "navigation/messages/sample_texts.h"

DESCRIBE(ConsolePane) {
  using Pane = ConsolePane;
  field("window", &Pane::window).Required();
  field("content", &Pane::content).Required();
  field("options", &Pane::options).Required();
  field("groups", &Pane::groups).Required();
  field("input_field", &Pane::input_field).Required();
  field("opacity", &Pane::opacity).Required();
  field("scroll", &Pane::scroll).Required();
  method("Submit", &Pane::Submit);
  method("ToggleOptions", &Pane::ToggleOptions);
  method("ToggleGroups", &Pane::ToggleGroups);
  method("Clear", &Pane::Clear);
  method("ShowSample", &Pane::ShowSample);
  method("ShowSampleLong", &Pane::ShowSampleLong);
}
DESCRIBE(ConsoleEdge) {
  field("pane", &ConsoleEdge::pane).Required();
}

using Framework::Layout;

namespace {

// Shown for "?" alone; "help" goes on to the registered commands.
constexpr const char* kHelp =
    "\n------------- Console Help ------------- \nCTRL + LeftMouse to resize the console\nUseful "
    "commands:\n- close: "
    "close this console\n- clear: clear this console content\n- help or ?: display a list of available "
    "commands\n------------- Console Help -------------";
// Indexed by MessageTypes, as are the colours in ColourOf, so both must follow the order of that
// enum. Normal has an empty tag, which LogText takes as no tag at all.
constexpr const char* kTags[] = {"", "error", "warning", "command", "system"};

Colour ColourOf(const ConsoleWindow::Message& message) {
  constexpr const char* kColours[] = {"ivory", "rose", "gold", "violet", "aqua"};
  if (message.useCustomColor) return message.displayColor;
  return ParseColour(kColours[int(message.messageType)]).value_or(Colour());
}

std::string TagOf(const ConsoleWindow::Message& message) {
  if (!message.useCustomColor) return kTags[int(message.messageType)];
  const Colour& c = message.displayColor;
  const auto part = [](float value) { return engine::ToText(double(value), 3); };
  return "customColor(RGBA(" + part(c.r) + ", " + part(c.g) + ", " + part(c.b) + ", " + part(c.a) + "))";
}

}  // namespace

// ---- What it knows

void ConsoleWindow::OnCreated() {
  Framework::AddGameCommands();
  LogMessage("Welcome to Debug Console.", DEFAULT, MessageTypes::System);
}

void ConsoleWindow::LogMessage(Message message) {
  if (message.group.empty()) message.group = DEFAULT;
  // Asked before the next line, because operator[] creates the group. The names are then rebuilt
  // before the pane writes, as it picks its group from them.
  const bool isNew = !messages_.contains(message.group);
  std::deque<Message>& group = messages_[message.group];
  group.push_back(std::move(message));
  if (int(group.size()) > histotySize) group.pop_front();
  if (isNew) GroupsChanged();
  if (pane_) pane_->Write();
}

void ConsoleWindow::GroupsChanged() {
  groupNames_.clear();
  for (const auto& [name, messages] : messages_) groupNames_.push_back(name);
}

void ConsoleWindow::ClearLog(const std::string& group) {
  group.empty() ? messages_.clear() : void(messages_.erase(group));
  GroupsChanged();
  if (pane_) pane_->Write();
}

const std::deque<ConsoleWindow::Message>& ConsoleWindow::MessagesOf(const std::string& group) const {
  static const std::deque<Message> none;
  const auto found = messages_.find(group);
  return found == messages_.end() ? none : found->second;
}

std::string ConsoleWindow::LogText(const std::string& group) const {
  std::string text;
  for (const Message& message : MessagesOf(group)) {
    const std::string tag = TagOf(message);
    // A warning "low" becomes ">> [warning]low[/warning]", a normal message just ">> low".
    text += tag.empty() ? ">> " + message.message : ">> [" + tag + "]" + message.message + "[/" + tag + "]";
    text += "\n";
  }
  return text;
}

void ConsoleWindow::Enter(const std::string& line) {
  const std::string word = ToLower(Trim(line));
  if (word.empty()) return;
  // Entering a line drops the history from the cursor on. After a, b and c, one step back puts the
  // cursor at 2, and entering d leaves a, b, d. The cursor then stands behind the newest line, so
  // the next step back finds that one.
  historyList_.resize(std::min(historyList_.size(), size_t(historyCursor_)));
  historyList_.push_back(line);
  if (int(historyList_.size()) > histotySize) historyList_.erase(historyList_.begin());
  historyCursor_ = int(historyList_.size());

  if (word == "?") return LogMessage(kHelp, SYSTEM);
  if (word == "clear") return Clear();
  if (word == "close") return Show(ShowMode::Hide);
  // Throws away what was printed earlier, so that the text taken after the call is this command's
  // alone.
  Framework::TakePrinted();
  std::string answer = Framework::ConsoleCommands::ExecuteCommand(line);
  const std::string printed = Framework::TakePrinted();
  if (!printed.empty()) LogMessage(printed, DEFAULT);
  if (!answer.empty()) LogMessage(answer, DEFAULT, MessageTypes::Command);
}

const std::string& ConsoleWindow::Recall(int steps) {
  static const std::string none;
  if (historyList_.empty()) return none;
  // Stops at both ends instead of wrapping round. The reference given back holds only until the
  // history changes, which Enter does.
  historyCursor_ = std::clamp(historyCursor_ + steps, 0, int(historyList_.size()) - 1);
  return historyList_[size_t(historyCursor_)];
}

void ConsoleWindow::Show(ShowMode mode) {
  // A call during a move is dropped, not queued.
  if (mode == showMode_ || (pane_ && pane_->IsMoving())) return;
  if (!pane_) {
    pane_ = Instantiate(*LoadResource<Template>("templates/devtools/Console"), &object()).Get<ConsolePane>();
  }
  // When showing, the mode counts from the start of the move; when hiding, the old mode stays
  // until the pane is out of sight and the callback sets it.
  if (mode != ShowMode::Hide) showMode_ = mode;
  pane_->Move(mode, [this, mode] { showMode_ = mode; });
}

void ConsoleWindow::ToogleShow(bool compact) {
  const ShowMode wanted = compact ? ShowMode::Compact : ShowMode::Full;
  Show(showMode_ == wanted ? ShowMode::Hide : wanted);
}

// ---- What is seen

void ConsolePane::OnCreated() {
  inputEvents().key.Add(this, &ConsolePane::OnKey);
  Write();
}

void ConsolePane::Move(ConsoleWindow::ShowMode mode, const std::function<void()>& done) {
  using enum ConsoleWindow::ShowMode;
  constexpr float kSpeed = 1500;  // of the layout's units in a second
  const bool wasHidden = !object().IsActive();
  object().SetActive(true);
  const float room = RectOf(*window->object().parent()).Height();
  // A hidden pane starts at half the room's height and lifted by its own height, from where it
  // slides down to 0.
  if (wasHidden) {
    Resize(room / 2);
    window->position.y = window->Height();
  }
  if (mode == Hide) input_field->Leave();
  const float from = window->position.y, height = window->Height();
  const float to = mode == Hide ? height : 0, newHeight = mode == Hide   ? height
                                                          : mode == Full ? room / 2
                                                                         : kCompact;
  // The longer of the two changes sets the time, so 500 units take a third of a second. The floor
  // of 1 keeps the duration above zero when nothing has to change.
  const float way = std::max({std::abs(to - from), std::abs(newHeight - height), 1.0f});
  move_ = TweenNumber(*this, 0, 1, way / kSpeed, [=, this](float share) {
    window->position.y = Lerp(from, to, share);
    Resize(Lerp(height, newHeight, share));
  });
  move_.SetEase(Ease::OutExpo).SetRealTime().OnComplete([=, this] {
    if (mode == Hide) object().SetActive(false);
    done();
  });
  if (mode != Hide) input_field->Focus();
}

void ConsolePane::Resize(float height) {
  const float room = RectOf(*window->object().parent()).Height();
  // The scroll view is shown only above 118 units; below that there is room for little more than
  // the input line.
  window->SetHeight(std::clamp(height, kCompact, room));
  scroll->object().SetActive(window->Height() > kCompact + 30);
}

void ConsolePane::Write() {
  const ConsoleWindow& console = *ConsoleWindow::Instance();
  const std::vector<std::string>& names = console.groupNames();
  // Groups may have been cleared since the last time, so the index is brought back into range;
  // with no groups it is 0 and the default name is used.
  currentGroupIdx_ = std::clamp(currentGroupIdx_, 0, std::max(int(names.size()) - 1, 0));
  const std::string group = names.empty() ? ConsoleWindow::DEFAULT : names[size_t(currentGroupIdx_)];
  {
    // The inner block ends this area before the layout is forced and before the area for the
    // groups is opened.
    const Layout::Area area(*content);
    switch (contentMode_) {
      case ConsoleWindow::ContentMode::Cmd:
        for (const ConsoleWindow::Message& message : console.MessagesOf(group)) {
          const Layout::SetColor colour(ColourOf(message));
          Layout::Text("> " + message.message);
        }
        break;
      case ConsoleWindow::ContentMode::Log: Layout::Text(console.LogText(group)); break;
      case ConsoleWindow::ContentMode::Watch:
        for (const auto& [name, variable] : WatchVar::All()) Layout::Text(name + ": " + variable->Text());
        if (WatchVar::All().empty()) Layout::Text("Nothing is watched.");
    }
  }
  ForceLayout(*content);
  scroll->SetPosition({0, 0});
  if (!groups->IsActive()) return;
  const Layout::Area area(*groups);
  for (size_t i = 0; i < names.size(); ++i) {
    Layout::Button(names[i], [this, i] {
      // The list closes and the writing waits for CallLater, so the content isn't rebuilt inside
      // the button's own callback.
      currentGroupIdx_ = int(i);
      groups->SetActive(false);
      CallLater(0, [this] { Write(); }, {.owner = this});
    });
  }
}

void ConsolePane::Submit() {
  const std::string line = input_field->Text();
  // Emptied before Enter, which may close the console. The focus returns only if the pane is still
  // open and at rest, since a hiding move has just taken it away.
  input_field->SetText("");
  ConsoleWindow::Instance()->Enter(line);
  if (object().IsActive() && !IsMoving()) input_field->Focus();
}

void ConsolePane::OnKey(std::string_view key) {
  if (!input_field->IsFocused() || (key != "Up" && key != "Down")) return;
  const std::string& line = ConsoleWindow::Instance()->Recall(key == "Up" ? -1 : 1);
  // An empty history leaves the text being typed alone.
  if (!line.empty()) input_field->SetText(line);
}

void ConsolePane::OnFrame() {
  constexpr double kEvery = 0.25;  // seconds
  // Watched variables change without telling the pane, so this mode alone is rewritten on a timer.
  // The other modes are written when something happens.
  if (contentMode_ != ConsoleWindow::ContentMode::Watch || Time().FrameRealTime() < nextWatch_) return;
  nextWatch_ = Time().FrameRealTime() + kEvery;
  Write();
}

void ConsolePane::ToggleGroups() {
  // Switched before writing, because Write fills the list only while it is active.
  groups->SetActive(!groups->IsActive());
  Write();
}

void ConsolePane::ToggleOptions() {
  options->SetActive(!options->IsActive());
  if (!options->IsActive()) return;
  const Layout::Area area(*options);
  // In the order of ContentMode, as the index is cast to it.
  constexpr const char* contentModeNames[] = {"Comd", "Log", "Watch"};
  {
    const Layout::Horizontal row;
    for (int mode = 0; mode < 3; ++mode) {
      Layout::Button(contentModeNames[mode], [this, mode] {
        contentMode_ = ConsoleWindow::ContentMode(mode);
        Write();
      });
    }
  }
  // The slider ends at 0.2, so it can't make the console invisible.
  Layout::Slider("Opacity", 0.2f, 1, opacity->alpha, [this](float alpha) { opacity->alpha = alpha; });
}

void ConsolePane::ShowSample() {
  // The first line has a help text as its answer. In the second, "abc" is no Int32, so the answer
  // is an error naming the parameters [abc].
  ConsoleWindow::Instance()->Enter("help coin");
  ConsoleWindow::Instance()->Enter("coin abc");
  Write();
  Move(ConsoleWindow::ShowMode::Full, [] {});
}
void ConsolePane::ShowSampleLong() {
  ConsoleWindow::Instance()->LogMessage(SampleTexts::Long(), "", ConsoleWindow::MessageTypes::Warning);
  Write();
  ToggleOptions();
}

void ConsoleEdge::OnDragged(const Touch& touch) {
  const UiRect& window = *pane->window;
  // The drag is in screen units and the height in layout units. With a room of 1000 on a screen
  // 2000 high, a delta of -100 makes the window 50 taller; Resize keeps the result in range.
  pane->Resize(window.Height() - touch.delta.y * RectOf(*window.object().parent()).Height() / ScreenSize().y);
}
