/*
 * Runs two boxes that each tell about one feature and keep marks about it in the preferences. The
 * tab box reads a layout from its message, makes a place for each tab and hangs the frame in the
 * chosen one; the favourites box just holds its message until it is closed. In both, a button
 * counts only while the view is shown, and the view closes before the callbacks and the analytics
 * event.
 */
#include "onboarding/pointers/tutorial_boxes.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "base/util/helpers.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/ui/ui_rect.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(PopupTutorialMainMenu) {
  base<SVView>();
  field("ListPos", &PopupTutorialMainMenu::ListPos).Required();
  field("PosTab", &PopupTutorialMainMenu::PosTab).Required();
  method("OnOkClicked", &PopupTutorialMainMenu::OnOkClicked);
  method("OnCloseClicked", &PopupTutorialMainMenu::OnCloseClicked);
  method("ShowSample", &PopupTutorialMainMenu::ShowSample);
  method("ShowSampleLong", &PopupTutorialMainMenu::ShowSampleLong);
}
DESCRIBE(PopupTutorialResultScreen) {
  base<SVView>();
  method("OnOkClicked", &PopupTutorialResultScreen::OnOkClicked);
  method("ShowSample", &PopupTutorialResultScreen::ShowSample);
}

namespace {

constexpr const char *kTabBoxFollowed = "PREF_CLICK_TUTORIAL_DAILYMIX_MAINMENU",
                     *kFavouriteBoxClosed = "PREF_PASS_TUTORIAL_DAILYMIX_RESULTSCREEN";

void KeepMark(const char* mark, int value) {
  // Saved at once, so that the mark does not wait for some later save.
  preferences().SetInt(mark, value);
  preferences().Save();
}

}  // namespace

// ---- A tab

void PopupTutorialMainMenu::OnSet(const Any& data) {
  const int shown = preferences().GetInt(kShown);
  LogError("Current PASS = " + std::to_string(shown));
  if (shown == 1) {
    LogError("Skip the second time open in cache stageView");
    return OnClose();
  }
  // Set on opening and not on a button, so a box left without an answer counts as seen too.
  KeepMark(kShown, 1);
  if (isInit) return;
  messageData = data.Or(MsgTransformPos());
  if (ReadLayout(messageData.ValueString)) {
    InitPos();
    isInit = true;
  } else {
    messageData = {};
  }
}

// Tests all four parts before it writes a field, so a bad text leaves the earlier layout whole.
// "4|1|140|0" means four tabs, the second of them (they count from 0), 140 wide, with no shift;
// "4|4|140|0" is refused, since the last tab is 3.
bool PopupTutorialMainMenu::ReadLayout(const std::string& text) {
  constexpr int kMostTabs = 10;
  const std::vector<std::string> parts = Split(text, '|');
  if (parts.size() != 4) return false;
  const auto tabs = ParseInt(parts[0]), tab = ParseInt(parts[1]);
  const auto width = ParseNumber(parts[2]), shift = ParseNumber(parts[3]);
  if (!tabs || !tab || !width || !shift || *tabs < 1 || *tabs > kMostTabs || *tab < 0 || *tab >= *tabs)
    return false;
  NoTab = int(*tabs), Pos = int(*tab);
  TabWidth = float(*width), DeltaPos = float(*shift);
  return true;
}

// Needs at least one place in ListPos and a Pos below NoTab, which ReadLayout has checked. Four
// tabs of 140 make the row 560 wide, and missing places are copied from the first.
void PopupTutorialMainMenu::InitPos() {
  SceneObject& row = *ListPos[0]->parent();
  RectOf(row).SetWidth(TabWidth * float(NoTab));
  while (int(ListPos.size()) < NoTab) ListPos.emplace_back(Instantiate(*ListPos[0], &row));
  PosTab->SetParent(ListPos[size_t(Pos)].Get(), false);
  // Set after the parent, because the shift counts from the tab's place.
  PosTab->SetLocalPosition({DeltaPos, 0});
}

void PopupTutorialMainMenu::OnOkClicked() {
  if (!IsShown()) return;
  // Closed first, so that a callback or listener that opens another view finds this one closed
  // already.
  OnClose();
  KeepMark(kTabBoxFollowed, 1);
  Helpers::Callback(messageData.CallbackYes);
  MessageBus::Announce(Message(MessageBusType::OnClickDailyMixTab));
  AnalyticsHelper::Instance().LogNormalAnalytic("dailymix_tutorial_show", "action", "click");
}

void PopupTutorialMainMenu::OnCloseClicked() {
  if (!IsShown()) return;
  OnClose();
  Helpers::Callback(messageData.CallbackNo);
  AnalyticsHelper::Instance().LogNormalAnalytic("dailymix_tutorial_show", "action", "close");
}

void PopupTutorialMainMenu::ShowSample() {
  OnSet(MsgTransformPos{.ValueString = "4|1|140|0"});
}
// Goes past OnSet, which would close the box once the mark is set, and moves the frame to the last
// tab.
void PopupTutorialMainMenu::ShowSampleLong() {
  ReadLayout("4|3|140|0");
  InitPos();
}

// ---- The favourites

void PopupTutorialResultScreen::CountResultScreenPass() {
  // A count and not a flag: each closing adds one.
  KeepMark(kFavouriteBoxClosed, preferences().GetInt(kFavouriteBoxClosed) + 1);
}

void PopupTutorialResultScreen::OnClose() {
  // Without this a second call would count, call back and log the same closing again.
  if (!IsShown()) return;
  SVView::OnClose();
  CountResultScreenPass();
  Helpers::Callback(messageData.OnNoButtonClicked);
  AnalyticsHelper::Instance().LogNormalAnalytic("favorite_tutorial_show", "action", "close");
}

void PopupTutorialResultScreen::OnOkClicked() {
  if (!IsShown()) return;
  // This runs the whole closing, so one press on the yes button adds to the count, calls
  // OnNoButtonClicked and logs "close" before it calls OnYesButtonClicked and logs "click".
  // Whoever fills in both callbacks must expect both.
  OnClose();
  Helpers::Callback(messageData.OnYesButtonClicked);
  AnalyticsHelper::Instance().LogNormalAnalytic("favorite_tutorial_show", "action", "click");
}
