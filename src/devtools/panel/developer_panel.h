#pragma once

#include "engine/ui/controls.h"
#include "game.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// The panel's frame: tabs above, the page, and the command line below. The pages are in tool_pages.h.
class DeveloperPanel : public Component {
 public:
  Ref<TextOrv> version, answer;
  std::vector<Ref<Toggle>> tabs;
  Ref<ScrollView> scroll;
  Ref<SceneObject> notes;  // stands only while there are some
  Ref<InputField> command;

  void ShowTab(int tab);
  void ShowPage(const std::string& name);
  const std::string& Page() const { return page_; }  // the open one, or "" on a tab
  void Refresh();                                    // the open page, where it stands
  void RunCommand();
  void Tell(const std::string& text, const char* colour = "#3DE0D0");  // at its foot
  void ShowAnswer();                                                   // whole
  void Open();                                                         // in front of all that is there
  void Close();
  bool TakeBack();

  void OnCreated() override;
  void OnFrame() override;

  void ShowSample();
  void ShowSamplePlay() { ShowTab(1); }
  void ShowSampleSwitches() { ShowTab(2); }
  void ShowSampleLogs();
  void ShowSamplePages() { ShowTab(4); }
  void ShowSampleLong();

 private:
  void Write(const std::function<void()>& build);
  void WriteNotes();
  bool HasQuestion() const;  // a popup that came after it

  Ref<SVView> below_;  // the popup that was there before it

  int tab_ = 0;
  std::string page_;  // of "Pages"; "" while a tab shows
  std::string lastAnswer_;
};
