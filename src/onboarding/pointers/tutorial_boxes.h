#pragma once

#include "navigation/messages/message_data.h"
#include "navigation/view_stack/sv_view.h"

// Tells once about one tab of a tab bar, and frames it.
class PopupTutorialMainMenu : public SVView {
 public:
  static constexpr const char* kShown = "PREF_PASS_TUTORIAL_DAILYMIX_MAINMENU";
  // Takes a MsgTransformPos whose text is the bar's layout: tabs, the tab, a tab's width, the frame's shift.
  void OnSet(const Any& data) override;
  void InitPos();
  void InitWorldPos(Vec3 place) { PosTab->SetPosition(place); }
  void SetPositionTabHighLight(const std::string& text) { PosTab->SetActive(!text.empty()); }
  void OnOkClicked();
  void OnCloseClicked();

  void ShowSample();
  void ShowSampleLong();

  std::vector<Ref<SceneObject>> ListPos;  // a place for each tab; the first is the pattern
  Ref<SceneObject> PosTab;                // the frame
  int NoTab = 0, Pos = 0;
  float DeltaPos = 0, TabWidth = 0;
  bool isInit = false;

 private:
  bool ReadLayout(const std::string& text);
  MsgTransformPos messageData;
};

// Tells about the button for favourites.
class PopupTutorialResultScreen : public SVView {
 public:
  void OnSet(const Any& data) override { messageData = data.Or(MessageBoxDataModel()); }
  void OnOkClicked();  // closes first, with all that belongs to closing
  void OnClose() override;
  static void CountResultScreenPass();

  void ShowSample() {}

 private:
  MessageBoxDataModel messageData;
};
