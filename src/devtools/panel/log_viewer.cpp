/*
 * Shows the log lines of the run in a recycling list. ShowReporter makes the viewer once and then
 * only switches it on; each enabling takes the latest lines afresh and moves to the last of them.
 * The list asks Row for the rows it needs, and Touch changes which one is open or copied and has
 * the shown rows built again.
 */
#include "devtools/panel/log_viewer.h"

#include "devtools/panel/gm_tool.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/input/clipboard.h"
#include "engine/scene/scenes.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/navigation_questions.h"

DESCRIBE(LogViewer) {
  field("list", &LogViewer::list).Required();
  field("nothing", &LogViewer::nothing).Required();
  method("Close", &LogViewer::Close);
  method("ShowSample", &LogViewer::ShowSample);
  method("ShowSampleEmpty", &LogViewer::ShowSampleEmpty);
  method("ShowSampleLong", &LogViewer::ShowSampleLong);
}

namespace {
struct ReporterOfRun {
  Ref<LogViewer> viewer;
};
// Indexed by the number of a LogLevel, so the order must match that enum.
constexpr const char* kColours[] = {"ivory", "gold", "rose"};
}  // namespace

void LogViewer::ShowReporter() {
  Ref<LogViewer>& viewer = PerRun<ReporterOfRun>().viewer;
  if (viewer) return viewer->object().SetActive(true);
  SceneObject& made =
      Instantiate(*LoadResource<Template>("templates/devtools/LogViewer"), &GMTool::Instance()->object());
  viewer = made.Get<LogViewer>();
  const auto before = AskedByNavigation().takesBack;
  AskedByNavigation().takesBack = [before, viewer = viewer] {
    // The viewer takes the back press first while it is showing; otherwise the handler set before
    // it decides.
    if (!viewer || !viewer->IsActing()) return before();
    viewer->Close();
    return true;
  };
}

void LogViewer::OnEnabled() {
  Show(LatestLogLines());
  list->MoveTo(int(lines_.size()) - 1);
}

void LogViewer::Show(std::vector<LogLine> lines) {
  lines_ = std::move(lines);
  // Both are indices into the lines just replaced, so they are reset before the list builds its
  // rows from them.
  open_ = copied_ = -1;
  nothing->SetActive(lines_.empty());
  list->Show(int(lines_.size()), [this](int index) { return Row(index); });
}

SceneObject* LogViewer::Row(int index) {
  const LogLine& line = lines_[size_t(index)];
  const bool isOpen = index == open_;
  SceneObject& row = list->Take(isOpen ? "OpenLine" : "Line");
  Label& label = *row.Find("Text")->Get<Label>();
  label.colour = *ParseColour(kColours[int(line.level)]);
  label.SetPlainText(isOpen ? line.text + (line.place.empty() ? "" : "\n<= " + line.place) +
                                  (copied_ == index ? "\n(copied)" : "\n(touch it again to copy)")
                            : line.text);
  Button& button = *row.Get<Button>();
  // Rows are used again. Without this, a touch would also act for the line that the row showed
  // earlier.
  button.clicked.RemoveAll();
  button.clicked.Add(this, [this, index] { Touch(index); });
  if (isOpen) ForceLayout(row);
  return &row;
}

void LogViewer::Touch(int index) {
  // With 3 open, touching 5 opens 5 and folds 3. Touching 5 again finds it already open and copies
  // its text, without the place.
  const int before = std::exchange(open_, index);
  if (before == index) {
    SetClipboard(lines_[size_t(index)].text);
    copied_ = index;
  }
  list->RefreshShown();
}

void LogViewer::ShowSample() {
  Show({{LogLevel::Info, "The hall is open"},
        {LogLevel::Warning, "One candle flickers"},
        {LogLevel::Error, "The piano is out of tune", false, "src/hall/piano.cpp:12"}});
  // Opens the error at index 2, the one sample that has a place to show.
  Touch(2);
}
void LogViewer::ShowSampleEmpty() {
  Show({});
}
void LogViewer::ShowSampleLong() {
  Show(std::vector<LogLine>(40, {LogLevel::Info, SampleTexts::Long()}));
  Touch(1);
}
