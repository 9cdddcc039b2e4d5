/*
 * Builds the panel's log tab and the three pages it leads to. The tab is written from the state in
 * gmLogs(), and its buttons change that state or write into the log, then have the page built
 * again to show the result. The pages are registered under their names while the program starts,
 * and the tab opens them by the same names.
 */
#include "devtools/console/layout.h"
#include "devtools/panel/gm_logs.h"
#include "devtools/panel/log_viewer.h"
#include "devtools/panel/tool_pages.h"
#include "engine/input/clipboard.h"

using Framework::Layout;

namespace {

// Does its work, and shows the log with what that wrote: news of it come a frame later.
std::function<void()> AndShow(std::function<void()> work) {
  // The work is owned by the returned function, since that runs long after this call. The delay
  // leaves the log time to pass on the new lines before the page reads them.
  return [work = std::move(work)] {
    work();
    CallLater(0.05, [] { RefreshToolPage(); }, {.id = "log shown"});
  };
}

void BuildTags() {
  // Shared by the Save button and all rows, which go on using it after this function has returned.
  // Switching a row changes only this list; the choice is stored when Save is pressed.
  const auto enabled = std::make_shared<std::vector<std::string>>(LogV2::GetListTagHash());
  Layout::Button("Save", [enabled] {
    LogV2::SaveTagHashToPlayerPrefs(*enabled);
    return std::string("Saved");
  });
  for (const std::string& tag : LogV2Type::GetAllValueFields()) {
    Layout::Row(
        tag, [=] { return std::string(std::ranges::count(*enabled, tag) ? "ON" : "OFF"); },
        [=] {
          // Erasing tells how many were removed: one means that the tag was on and is now off,
          // none that it was off and must be added.
          if (std::erase(*enabled, tag) == 0) enabled->push_back(tag);
        });
  }
}

void ShowRecord(const std::string& record) {
  Layout::Button("Copy", [record] {
    SetClipboard(record);
    return std::string("Copied");
  });
  Layout::Text(record);
}
void BuildAdLog() {
  const std::vector<std::string> records = GMLogFiles::ReadlogFileIrons();
  if (records.empty()) Layout::Text("No network has written anything.");
  for (const std::string& record : records) ShowRecord(record);
}
void BuildLoadingLog() {
  const std::string text = GMLogFiles::ReadlogFileLoadingStep();
  // The cast gives both branches the type void, as the conditional operator needs.
  text.empty() ? void(Layout::Text("Nothing was written.")) : ShowRecord(text);
}

// The constant exists for its initialiser, which registers the pages. Being joined by &&, each
// page is added only if the call before it returned true.
[[maybe_unused]] const bool hasLogPages =
    AddToolPage({"Log tags", "What the tagged log writes", BuildTags}) &&
    AddToolPage({"Ad log", "What ad networks wrote", BuildAdLog}) &&
    AddToolPage({"Loading log", "How long the start took", BuildLoadingLog});

}  // namespace

void BuildLogsTab() {
  GMLogs& logs = gmLogs();
  // Comes before anything is read, so that the first opening starts the capture. On later builds
  // it does nothing.
  logs.Begin();
  {
    const Layout::Horizontal row;
    Layout::Button("Refresh", RefreshToolPage);
    Layout::Button("Clear", [&logs] {
      logs.listLog.clear();
      return std::string("Cleared");
    });
    // The label tells the present state, and a press flips it; the page built afterwards carries
    // the other label.
    Layout::Button(logs.isShowLogFull ? "With places" : "Without places",
                   AndShow([&logs] { logs.isShowLogFull ^= true; }));
  }
  // The choices stand in the order of LogInfoFilter, because the chosen index is cast to it: 2 is
  // "Warnings" and WARNING.
  Layout::Choice({"All", "Info", "Warnings", "Errors", "Exceptions"}, int(logs.logInfo), [&logs](int filter) {
    logs.logInfo = GMLogs::LogInfoFilter(filter);
    // Put off until later, so that the page isn't rebuilt from inside the callback of one of its
    // own controls.
    CallLater(0, [] { RefreshToolPage(); });
  });
  {
    const Layout::Horizontal row;
    Layout::Button("All lines of the run", LogViewer::ShowReporter);
    Layout::Button("Save as a file", [] {
      const std::string path = LogV2::SaveLog();
      SetClipboard(path);
      // An empty path means that the log could not be saved.
      return path.empty() ? std::string("It can't be written") : "Its path is copied";
    });
  }
  {
    const Layout::Horizontal row;
    Layout::Button("Settings from afar", AndShow(PrintRemoteConfig));
    Layout::Button("Ids", AndShow(PrintORVID));
    Layout::Button("Ad networks", AndShow(CheckAdsNetwork));
  }
  {
    const Layout::Horizontal row;
    // Each name must be spelt as the page was registered, for it is all that OpenToolPage gets.
    for (const char* page : {"Log tags", "Ad log", "Loading log", "SQL"})
      Layout::Button(page, [page] { OpenToolPage(page); });
  }
  Layout::Title("Since this was first opened, the newest first");
  const std::vector<std::string> entries = logs.Entries();
  if (entries.empty()) Layout::Text("Nothing yet.");
  for (const std::string& entry : entries) Layout::Text(entry, true);
}
