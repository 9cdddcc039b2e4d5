/*
 * Turns calls made one after another into scene objects copied from templates. The guards keep no
 * list of pieces: they set the open group, colour and enabled flag in one shared LayoutState,
 * which Piece, Write and Use read when something is made. Each guard holds the value it replaced
 * and puts it back on Dispose, so guards must close in the reverse order of opening.
 */
#include "devtools/console/layout.h"

#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "engine/time/scheduler.h"
#include "engine/ui/canvas.h"
#include "game.h"

namespace Framework {
namespace {

constexpr double kAnswerTime = 1;  // seconds

// An empty group means that no guard is open; an empty colour leaves labels as their template has
// them.
struct LayoutState {
  Ref<SceneObject> group;
  std::optional<Colour> colour;
  bool isEnabled = true;
};
LayoutState& Open() {
  return PerRun<LayoutState>();
}

// In the present colour.
Label& Write(SceneObject& object, std::string_view text) {
  Label& label = *object.Get<Label>();
  label.SetPlainText(text);
  if (Open().colour) label.colour = *Open().colour;
  return label;
}

template <class C>
C& Use(SceneObject& piece) {
  C& control = *piece.GetInChildren<C>(true);
  control.interactable = Open().isEnabled;
  if (!Open().isEnabled) piece.Add<CanvasGroup>().alpha = 0.4f;
  return control;
}

void ShowAnswer(const Ref<Label>& label, const std::string& name, const std::string& answer) {
  // The pressed function has already run and may have removed the page, hence the test. An empty
  // answer, which void functions give, leaves the name standing.
  if (answer.empty() || !label) return;
  label->SetPlainText(answer);
  const auto back = [label, name] {
    if (label) label->SetPlainText(name);
  };
  CallLater(kAnswerTime, back, {.owner = label, .id = "answer of " + label->Path()});
}

SceneObject& Line(bool isVertical) {
  SceneObject& group = Layout::Piece("devtools/Group");
  LineLayout& line = *group.Get<LineLayout>();
  line.vertical = isVertical;
  return group;
}

}  // namespace

// ---- Groups

Layout::Group::Group(SceneObject& made) : made_(made), before_(Open().group) {
  // Derived guards make their object before this runs, so it lands in the outer group and only
  // what follows goes into it.
  Open().group = made_;
}
void Layout::Group::Dispose() {
  if (!std::exchange(_disposed, true)) Open().group = before_;
}

Layout::Area::Area(SceneObject& place) : Group(place) {
  // Loops over a copy of the child list, so that destroying children can't disturb the loop.
  for (SceneObject* child : std::vector(place.children().begin(), place.children().end())) Destroy(*child);
}
Layout::Horizontal::Horizontal() : Group(Line(false)) {}
Layout::Vertical::Vertical() : Group(Line(true)) {}
Layout::AlignToCenter::AlignToCenter() : Group(Line(false)) {
  LineLayout& line = *object().Get<LineLayout>();
  line.alignment = {0.5f, 0.5f};
  line.expandsWidth = line.controlsWidth = false;
}
Layout::Scroll::ScrollView::ScrollView(float height)
    : Group([height]() -> SceneObject& {
        SceneObject& window = Piece("devtools/Scroll");
        window.Get<LayoutElement>()->minHeight = height;
        // The group is the content, so object() gives that and not the window, which has the
        // height.
        return *window.Find("Content");
      }()) {}

Layout::SetColor::SetColor(Colour colour) : _color(std::exchange(Open().colour, colour)) {}
void Layout::SetColor::Dispose() {
  if (!std::exchange(_disposed, true)) Open().colour = _color;
}
// The new value replaces the outer one and isn't combined with it: true within false makes
// controls pressable again until this guard closes.
Layout::GUIEnabled::GUIEnabled(bool isEnabled) : _enabled(std::exchange(Open().isEnabled, isEnabled)) {}
void Layout::GUIEnabled::Dispose() {
  if (!std::exchange(_disposed, true)) Open().isEnabled = _enabled;
}

// ---- Pieces

SceneObject& Layout::Piece(std::string_view name) {
  if (!Open().group) throw std::logic_error("a piece of a page needs a Layout::Area around it");
  // "devtools/Row" is loaded from "templates/devtools/Row". The result is used unchecked, so the
  // name must exist.
  SceneObject& piece =
      Instantiate(*LoadResource<Template>("templates/" + std::string(name)), Open().group.Get());
  piece.SetActive(true);
  return piece;
}

void Layout::Title(std::string_view text) {
  Write(*Piece("devtools/Title").Find("Text"), text);
}

Label& Layout::Text(std::string_view text, bool hasMarks) {
  Label& label = Write(Piece("devtools/Note"), text);
  label.style.markup = hasMarks;
  if (hasMarks) label.SetText(text);
  return label;
}

Button& Layout::AddButton(std::string_view text, Answer pressed) {
  SceneObject& piece = Piece("devtools/Button");
  piece.SetName(text);
  const Ref<Label> label = Write(*piece.Find("Label"), text);
  engine::Button& button = Use<engine::Button>(piece);
  // The text is copied because the view may be gone by the time of a press. Going back to this
  // copy, not to what the label shows, keeps a second press during an answer from making that
  // answer the name.
  button.clicked.Add(&button, [label, name = std::string(text), pressed = std::move(pressed)] {
    ShowAnswer(label, name, pressed());
  });
  return button;
}

void Layout::Row(std::string_view name, std::function<std::string()> value, std::function<void()> pressed) {
  SceneObject& piece = Piece("devtools/Row");
  piece.SetName(name);
  Write(*piece.Find("Label"), name);
  const Ref<Label> shown = piece.Find("Value")->Get<Label>();
  shown->SetPlainText(value());
  engine::Button& button = Use<engine::Button>(piece);
  // Use dims only under GUIEnabled(false), so a row without an action can't be pressed but isn't
  // dimmed for that.
  if (!pressed) {
    button.interactable = false;
    return;
  }
  button.clicked.Add(&button, [shown, value = std::move(value), pressed = std::move(pressed)] {
    pressed();
    if (shown) shown->SetPlainText(value());
  });
}

Slider& Layout::Slider(std::string_view name, float min, float max, float value,
                       std::function<void(float)> changed) {
  SceneObject& piece = Piece("devtools/Slider");
  piece.SetName(name);
  const auto text = [name = std::string(name)](float now) {
    return name + "  " + engine::ToText(double(now), 2);
  };
  const Ref<Label> label = Write(*piece.Find("Label"), text(value));
  engine::Slider& slider = Use<engine::Slider>(piece);
  slider.min = min;
  slider.max = max;
  // The range is set before the value and the handler is added after it, so building the page
  // doesn't call changed.
  slider.SetSilently(value);
  slider.changed.Add(&slider, [label, text, changed = std::move(changed)](float now) {
    if (label) label->SetPlainText(text(now));
    changed(now);
  });
  return slider;
}

InputField& Layout::Field(std::string_view hint, std::string_view text,
                          std::function<void(const std::string&)> submitted) {
  SceneObject& piece = Piece("devtools/Field");
  piece.SetName(hint);
  Write(*piece.Find("Placeholder"), hint);
  InputField& field = Use<InputField>(piece);
  field.SetSilently(text);
  // Calling an empty std::function would throw, so none is added here. Choice adds its function
  // untested and needs a real one.
  if (submitted) field.submitted.Add(&field, std::move(submitted));
  return field;
}

DropDown& Layout::Choice(std::vector<std::string> options, int value, std::function<void(int)> changed) {
  DropDown& choice = Use<DropDown>(Piece("devtools/Choice"));
  choice.options = std::move(options);
  choice.SetSilently(value);
  choice.changed.Add(&choice, std::move(changed));
  return choice;
}

}  // namespace Framework
