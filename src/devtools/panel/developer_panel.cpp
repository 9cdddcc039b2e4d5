/*
 * Runs the developer panel: a tab or a page in the middle, notes that lead to pages, and a command
 * line with its last answer. Other files register pages and notes in one shared list, and free
 * functions such as OpenToolPage reach the panel through GMTool. Both ShowTab and ShowPage draw
 * through Write, and page_ tells which of the two is open. tab_ outlives a page, so that going
 * back finds its tab.
 */
#include "devtools/panel/developer_panel.h"

#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/version_info.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "engine/input/clipboard.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(DeveloperPanel) {
  using Panel = DeveloperPanel;
  field("version", &Panel::version).Required();
  field("answer", &Panel::answer).Required();
  field("tabs", &Panel::tabs).Required();
  field("scroll", &Panel::scroll).Required();
  field("notes", &Panel::notes).Required();
  field("command", &Panel::command).Required();
  method("RunCommand", &Panel::RunCommand);
  method("ShowAnswer", &Panel::ShowAnswer);
  method("Close", &Panel::Close);
  method("ShowSample", &Panel::ShowSample);
  method("ShowSamplePlay", &Panel::ShowSamplePlay);
  method("ShowSampleSwitches", &Panel::ShowSampleSwitches);
  method("ShowSampleLogs", &Panel::ShowSampleLogs);
  method("ShowSamplePages", &Panel::ShowSamplePages);
  method("ShowSampleLong", &Panel::ShowSampleLong);
}

using Framework::Layout;

namespace {

constexpr const char* kAnswerPage = "Answer";

struct PagesOfGame {
  std::vector<ToolPage> pages;
  std::vector<PanelNote> notes;
};
// The list is made at its first use, so static objects in other files can register pages whatever
// order they are set up in.
PagesOfGame& pagesOfGame() {
  static PagesOfGame pages;
  return pages;
}

}  // namespace

// ---- Pages

bool AddToolPage(ToolPage page) {
  std::vector<ToolPage>& pages = pagesOfGame().pages;
  // Keeps the pages sorted by name as they come in, since the order of registration across files
  // isn't fixed.
  const auto place = std::ranges::lower_bound(pages, page.name, {}, &ToolPage::name);
  pages.insert(place, std::move(page));
  return true;
}
const std::vector<ToolPage>& ToolPages() {
  return pagesOfGame().pages;
}
void OpenToolPage(std::string_view name) {
  GMTool::Instance()->Panel().ShowPage(std::string(name));
}
void RefreshToolPage() {
  GMTool::Instance()->Panel().Refresh();
}
// Does nothing while another page is open, so a page's late results don't disturb what is being
// read.
void RefreshIfOpen(std::string_view name) {
  if (DeveloperPanel& panel = GMTool::Instance()->Panel(); panel.Page() == name) panel.Refresh();
}
void TellInPanel(const std::string& text) {
  GMTool::Instance()->Panel().Tell(text);
}
bool AddPanelNote(PanelNote note) {
  pagesOfGame().notes.push_back(std::move(note));
  return true;
}

void BuildPagesTab() {
  for (const ToolPage& page : ToolPages())
    Layout::Row(
        page.name, [about = page.about] { return about; }, [name = page.name] { OpenToolPage(name); });
}

// ---- The panel

void DeveloperPanel::OnCreated() {
  version->SetText("Brasswick " + GMVersionInfo::Version() + ", " + GMVersionInfo::Mode());
  for (size_t i = 0; i < tabs.size(); ++i) {
    // Only the tab that goes on matters; the one that goes off needs no answer.
    tabs[i]->changed.Add(this, [this, i](bool isOn) {
      if (isOn) ShowTab(int(i));
    });
  }
  ShowTab(0);
}

void DeveloperPanel::Open() {
  // Remembers the popup on top at opening, so that HasQuestion can tell a later one from it.
  below_ = SV_Root::IsInstanceValid() ? SV_Root::Instance()->top() : nullptr;
  object().SetActive(true);
}

bool DeveloperPanel::HasQuestion() const {
  return SV_Root::IsInstanceValid() && SV_Root::Instance()->HavePopup() &&
         SV_Root::Instance()->top() != below_;
}

// Popups lie at 70.
void DeveloperPanel::OnFrame() {
  // A popup that came after the panel must be seen over it, so the panel's depth falls from 70.5
  // to 69 while there is one.
  object().Get<Camera>()->depth = HasQuestion() ? 69 : 70.5f;
}

void DeveloperPanel::WriteNotes() {
  const Layout::Area place(*notes);
  const Layout::SetColor gold(*ParseColour("#FFC857"));
  bool hasSome = false;
  // Notes are asked for their text at each drawing, so one whose cause is gone disappears with the
  // next tab, page or refresh.
  for (const PanelNote& note : pagesOfGame().notes) {
    const std::string text = note.text();
    if (text.empty()) continue;
    hasSome = true;
    Layout::Button(text, [page = note.page] { OpenToolPage(page); });
  }
  notes->SetActive(hasSome);
}

void DeveloperPanel::Write(const std::function<void()>& build) {
  WriteNotes();
  // A page that throws is logged and the panel lives on, with whatever was built until then. The
  // notes are written outside this guard.
  try {
    const Layout::Area page(*scroll->content);
    build();
  } catch (...) {
    LogCurrentException("the page " + (page_.empty() ? "of a tab" : page_));
  }
}

void DeveloperPanel::ShowTab(int tab) {
  // The order must match the toggles in tabs and the numbers that the ShowSample methods pass.
  constexpr void (*kTabs[])() = {BuildPlayerTab, BuildPlayTab, BuildSwitchesTab, BuildLogsTab, BuildPagesTab};
  // A number out of range goes to the nearest tab: 7 to 4, -1 to 0.
  tab_ = std::clamp(tab, 0, int(std::size(kTabs)) - 1);
  page_.clear();
  // Set silently, because the toggles' changed listener would call ShowTab again.
  for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetSilently(int(i) == tab_);
  Write(kTabs[tab_]);
  scroll->SetOffset({});
}

void DeveloperPanel::ShowPage(const std::string& name) {
  const auto page = std::ranges::find(ToolPages(), name, &ToolPage::name);
  const bool isAnswer = name == kAnswerPage;
  // An unknown name leaves the open page as it is. The answer page isn't registered, so it is let
  // through by its name.
  if (page == ToolPages().end() && !isAnswer) return LogWarning("The panel has no page " + name);
  page_ = name;
  Write([&] {
    SceneObject& head = Layout::Piece("devtools/PageHead");
    head.Find("Name")->Get<Label>()->SetPlainText(name);
    head.Find("Back")->Get<engine::Button>()->clicked.Add(this, [this] { ShowTab(tab_); });
    // For the answer, page is the end of the list and must not be used.
    if (!isAnswer) return page->build();
    Layout::Button("Copy", [text = lastAnswer_] {
      SetClipboard(text);
      return std::string("copied");
    });
    constexpr float kAbove = 168;  // the head and the button
    PagePieces::ShowLines(PagePieces::LongText(kAbove), lastAnswer_);
  });
  scroll->SetOffset({});
}

void DeveloperPanel::Refresh() {
  // Showing a tab or page scrolls to the top, so the place is read before and put back after.
  const Vec2 place = scroll->Offset();
  // The name is passed as a copy, since ShowPage writes page_ while it still needs the name.
  page_.empty() ? ShowTab(tab_) : ShowPage(std::string(page_));
  scroll->SetOffset(place);
}

void DeveloperPanel::RunCommand() {
  const std::string line = command->Text();
  lastAnswer_ = GMTool::Command(line);
  // A command without an answer is told as done, such as "coin 5000: done", and Tell keeps that
  // text as the last answer.
  Tell(lastAnswer_.empty() ? line + ": done" : lastAnswer_);
  // The command may have closed the panel, and then the field must not take the focus.
  if (!IsActing()) return;
  command->Focus();
  command->SelectAll();  // the next one takes its place
}

// Until the first answer the page has its room.
void DeveloperPanel::Tell(const std::string& text, const char* colour) {
  lastAnswer_ = text;
  answer->colour = *ParseColour(colour);
  answer->SetPlainText(text);
  answer->object().SetActive(!text.empty());
}

void DeveloperPanel::ShowAnswer() {
  if (!lastAnswer_.empty()) ShowPage(kAnswerPage);
}

void DeveloperPanel::Close() {
  command->Leave();
  object().SetActive(false);
}

// A question over the panel is answered first.
bool DeveloperPanel::TakeBack() {
  if (!object().IsActiveInHierarchy() || HasQuestion()) return false;
  // One step at a time: from a page to its tab, from a tab to closed. False means that the panel
  // didn't use the step.
  page_.empty() ? Close() : ShowTab(tab_);
  return true;
}

// ---- Samples

void DeveloperPanel::ShowSample() {
  ShowTab(0);
  command->SetText("coin 5000");
}
void DeveloperPanel::ShowSampleLogs() {
  ShowTab(3);
  LogWarning("A warning");
  LogError("An error that is told in more words, as they often are: " + SampleTexts::Long());
  // The tab was built before the two lines were logged, so it is built once more.
  CallLater(0.1, [this] { Refresh(); }, {.owner = this});
}
void DeveloperPanel::ShowSampleLong() {
  lastAnswer_ = SampleTexts::Long();
  for (int i = 0; i < 4; ++i) lastAnswer_ += "\n" + SampleTexts::Long();
  Tell(lastAnswer_);
  ShowAnswer();
}
