#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A page of the developer panel, found on its tab "Pages":
//
//   [[maybe_unused]] const bool added = AddToolPage({"Lamps", "Which ones are lit", [] {
//     Layout::Row("First", [] { return FirstLamp(); }, SwitchFirstLamp);
//   }});
//
// `build` writes it with the pieces of Layout, each time that it is opened.
struct ToolPage {
  std::string name;   // its title, and by what it is opened
  std::string about;  // a few words
  std::function<void()> build;
};
// For the whole program, from a static initialiser.
bool AddToolPage(ToolPage page);
const std::vector<ToolPage>& ToolPages();  // by name

void OpenToolPage(std::string_view name);   // in the panel
void RefreshToolPage();                     // writes the open one anew, in its place
void RefreshIfOpen(std::string_view name);  // the same, if it is that one
void TellInPanel(const std::string& text);  // at its foot: what happened last

// What is switched on and would be forgotten: a few words, or "" while it is off. They stand above every tab,
// and a touch opens the page with the way back.
struct PanelNote {
  std::function<std::string()> text;
  std::string page;
};
bool AddPanelNote(PanelNote note);

// The panel's tabs, written the same way.
void BuildPlayerTab();
void BuildPlayTab();
void BuildSwitchesTab();
void BuildLogsTab();
void BuildPagesTab();
