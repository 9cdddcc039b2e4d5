/*
 * Tries a card of news or a notification from typed text, and shows the log of actions. A card
 * appears in the running game: ShowPopup checks the text and leads home, a routine waits for the
 * carousel there, and a listener reopens the panel after closing. A notification is only stored,
 * and the game quits so that the next start finds it. TriedCard carries the card's text and flags
 * between these steps.
 */
#include "devtools/pages/live_ops_testers.h"

#include "actions/action_system.h"
#include "base/util/string_utilities.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/input/clipboard.h"
#include "liveops/cards/carousel_view_controller.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/notifications/orv_notification_data.h"

using Framework::Layout;
using Orvane::ActionSystem::ActionSystem;
using Orvane::ActionSystem::ActionSystemLogs;

// ---- News

namespace {

constexpr const char* kCardPage = "A card of news";

struct TriedCard {
  bool isTesting = false, isHeard = false;
  std::string config;
};

void ComeBackAfterCard() {
  // Reads the flag and clears it at once, so closing popups that weren't tried from here does
  // nothing, and one test brings the panel back once.
  if (!std::exchange(TestIngamePopup::IsTestingPopup(), false)) return;
  CallLater(0, [] {
    GMTool::Instance()->Open();
    OpenToolPage(kCardPage);
  });
}

// Both arguments are taken by value: the routine goes on after its caller has returned, when
// references would point at nothing.
Routine ShowCardAtHome(std::string text, std::function<void(const std::string&)> tell) {
  constexpr double kPatience = 10;  // seconds
  const double latest = Time().RealTime() + kPatience;
  const IngamePopupSystem& news = *IngamePopupSystem::Instance();
  const auto isHome = [&] {
    return (news.carousel && news.carousel->object().parent()->IsActiveInHierarchy()) ||
           Time().RealTime() > latest;
  };
  co_await Until(isHome);
  // The wait ends when the carousel is visible or after ten seconds. Only a missing carousel
  // counts as failure then; one that exists but is still hidden is used all the same.
  if (!news.carousel) {
    GMTool::Instance()->Open();
    tell("Home doesn't open");
    co_return;
  }
  TestIngamePopup::cacheConfig() = text;
  // Set before the card is shown, so that the listener finds it however soon the card is closed.
  TestIngamePopup::IsTestingPopup() = true;
  // The listener stays for the whole run, so it is added only the first time; a second one would
  // be idle weight.
  if (!std::exchange(PerRun<TriedCard>().isHeard, true))
    CarouselViewController::OnPopupCloseAll().Add(ComeBackAfterCard);
  IngamePopupSystem::Instance()->TestShow(text, {});
}

}  // namespace

bool& TestIngamePopup::IsTestingPopup() {
  return PerRun<TriedCard>().isTesting;
}
std::string& TestIngamePopup::cacheConfig() {
  return PerRun<TriedCard>().config;
}

void TestIngamePopup::ShowPopup(const std::string& typed, std::function<void(const std::string&)> tell) {
  // Quotes are changed before the check, so the text that is checked is the very one that is
  // shown.
  const std::string text = StringExtensions::PlainQuotes(typed);
  if (text.empty()) return tell("Config is empty");
  if (const std::string fault = IngamePopupSystem::FaultIn(text); !fault.empty()) return tell(fault);
  GMTool& panel = *GMTool::Instance();
  // Nothing moves before both checks are passed, so a fault leaves the tester on the page with the
  // text.
  panel.Back();
  ActionSystem::ExecuteAction(R"({"type":"NAVIGATE","param":{"path":"HOME"}})");
  panel.StartRoutine(ShowCardAtHome(text, std::move(tell)));
}

// ---- Notifications

std::string TestLocalNotification::RunTest(const std::string& typed) {
  const std::string text = StringExtensions::PlainQuotes(typed);
  const auto keep = [&text] {
    preferences().SetText(PREF_TEST_LOCAL_NOTI_CONFIG, text);
    preferences().Save();
  };
  // Taking it out neither parses nor quits; the empty answer tells that nothing went wrong.
  if (text.empty()) return keep(), "";
  OrvNotificationData notification;
  const Json::Parsed document = Json::Parse(text);
  // The notification is read only to see whether it can be. On a fault the one kept before stays
  // in force.
  if (!document || !ReadJson(document.value, notification)) return "config syntax error";
  // Must come before Quit, or the next start wouldn't find the text.
  keep();
  Quit();
  return "config ok";
}

// ---- Their pages

namespace {

void BuildCardPage() {
  // Being on this page ends a test, so popups closed later don't open the panel again.
  TestIngamePopup::IsTestingPopup() = false;
  const Ref<InputField> field = PagePieces::LongField("A card, as JSON", TestIngamePopup::cacheConfig());
  PagePieces::MainButton("Show it at home",
                         [field] { TestIngamePopup::ShowPopup(field->Text(), TellInPanel); });
}

void BuildNotificationPage() {
  const std::string kept = preferences().GetText(TestLocalNotification::PREF_TEST_LOCAL_NOTI_CONFIG);
  const auto run = [](const std::string& text) {
    TellInPanel(TestLocalNotification::RunTest(text));
    // The page is rebuilt after a removal so that the gold row goes. After a fault it isn't, which
    // leaves the typed text to be mended.
    if (text.empty()) CallLater(0, RefreshToolPage);
  };
  if (!kept.empty())
    PagePieces::WhatIsOn("This one takes the place of all from afar", "Take it out", [run] { run(""); });
  const Ref<InputField> field = PagePieces::LongField("A notification, as JSON", kept);
  PagePieces::MainButton("Run it, quits", [=] { run(field->Text()); });
}

void BuildActionLogPage() {
  {
    const Layout::Horizontal row;
    Layout::Button("Refresh", RefreshToolPage);
    Layout::Button("Copy", [] {
      SetClipboard(ActionSystemLogs::CurrentLogs());
      return std::string("Copied");
    });
    Layout::Button("Try one", [] { OpenToolPage("Actions"); });
  }
  const std::string_view log = Trim(ActionSystemLogs::CurrentLogs());
  Layout::Text(log.empty() ? "Nothing was done yet." : log);
}

// The panel's note is worked out from the same preference that RunTest writes, so it lasts over
// starts until the text is taken out.
[[maybe_unused]] const bool hasLiveOpsPages =
    AddToolPage({kCardPage, "At home, from a text", BuildCardPage}) &&
    AddToolPage({"A notification", "From a text", BuildNotificationPage}) &&
    AddToolPage({"Log of actions", "What links and buttons did", BuildActionLogPage}) &&
    AddPanelNote({[] {
                    const std::string kept =
                        preferences().GetText(TestLocalNotification::PREF_TEST_LOCAL_NOTI_CONFIG);
                    return std::string(kept.empty() ? "" : "One notification");
                  },
                  "A notification"});

}  // namespace
