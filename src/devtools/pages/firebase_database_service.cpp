/*
 * Runs short command codes that arrive through a realtime database, and keeps recent log lines for
 * upload. The tester starts it with Listen on the tool page; Initialize signs in and hears changes
 * below this device's id. OnChildChange looks each command up in kCommandsFromAfar, runs it and
 * empties it again, while HandleLog fills logs until GET_LOGS has WriteRemoteLogs send them. Both
 * the page and Initialize ask isInWhiteList first, and isInit tells the page and the panel note
 * that it listens.
 */
#include "devtools/pages/firebase_database_service.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/displays.h"
#include "devtools/panel/gm_gameplay.h"
#include "devtools/panel/gm_logs.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/log_viewer.h"
#include "devtools/panel/panel_work.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/wipe.h"
#include "engine/app/log_news.h"
#include "engine/data/describe.h"
#include "engine/input/clipboard.h"
#include "liveops/cards/ingame_popup_system.h"
#include "playerdata/cloud/firebase_storage_service.h"
#include "playerdata/cloud/orv_passport.h"
#include "services/realtime_database.h"

using Framework::Layout;

DESCRIBE(FirebaseDatabaseService) {}

namespace {

using Channel = FirebaseDatabaseService;

constexpr const char* kRemotePage = "From afar";

void ShowPanelPage(const char* page) {
  GMTool::Instance()->Open();
  OpenToolPage(page);
}

struct CommandFromAfar {
  const char* code;
  void (*run)();
};
// A new code needs its constant in the class and its line here; the first line with a matching
// code is the one that runs.
constexpr CommandFromAfar kCommandsFromAfar[] = {
    {Channel::GET_LOGS, [] { Channel::Instance()->WriteRemoteLogs(); }},
    {Channel::QRD_STAGING, [] { PanelWork::UseContentTestServer(); }},
    {Channel::EXP, [] { GMTool::Command("addexp 1000000"); }},
    {Channel::DIAMOND, [] { GMTool::Command("ruby 500"); }},
    {Channel::COIN, [] { GMTool::Command("coin 5000"); }},
    {Channel::MAX_LEVEL,
     [] {
       for (int i = 0; i < 100; ++i) GMTool::Command("addexp 1000000");
     }},
    {Channel::FPS, [] { ::FPS::SetVisible(!::FPS::IsVisible()); }},
    {Channel::CLEAR_DATA,
     [] {
       WipePlayer();
       Quit();
     }},
    {Channel::OPEN_SEARCH, [] { LogInfo("This panel has no filter for the song list"); }},
    {Channel::GAMEPLAY, [] { GMGameplay::Show(true); }},
    {Channel::RANK_SERVER,
     [] {
       GMTool::Instance()->Open();
       GMTool::Instance()->Panel().ShowTab(2);
     }},
    {Channel::CHECK_INITED_ADS, CheckAdsNetwork},
    {Channel::SHOW_GM, [] { PanelWork::Toggle("gm_show_on_start"); }},
    {Channel::BATTLE_MODE_LIVE, [] { PanelWork::Toggle("gm_battle_mode"); }},
    {Channel::PRINT_ORV_ID, PrintORVID},
    {Channel::SHOW_IRS, [] { ShowPanelPage("Ad log"); }},
    {Channel::NINTY_NINE_ALL_BOOST, [] { PanelWork::CheatBoost(); }},
    {Channel::COMPLETE_QUESTS, [] { PanelWork::CheatQuest(); }},
    {Channel::CHEAT_FIRST_DATE, PanelWork::CheatFirstDate},
    {Channel::CLEAR_TOUR_DATA, PanelWork::ClearTourdata},
    {Channel::SHOW_LOADING_TIME, [] { ShowPanelPage("Loading log"); }},
    {Channel::LOG_VIEWER, LogViewer::ShowReporter},
    {Channel::CONFIG_TAG_HASH, [] { ShowPanelPage("Log tags"); }},
    {Channel::SAVE_LOG, [] { LogV2::SaveLog(); }},
    {Channel::AB_TEST, [] { ShowPanelPage("Experiments"); }},
    {Channel::GAME_URL, [] { ShowPanelPage("Addresses"); }},
    {Channel::OPEN_PO_TOOL, [] { ShowPanelPage("Product tables"); }},
    {Channel::CHINA, PanelWork::ToggleChina},
    {Channel::INGAME_POPUP, [] { IngamePopupSystem::Instance()->TestShow("", {}); }},
};

}  // namespace

std::string FirebaseDatabaseService::myDeviceId() {
  const auto* const passport = FindOfType<Orvane::OrvSDK::OrvPassport>();
  return passport ? passport->ORV_DEVICE_ID() : "";
}
bool FirebaseDatabaseService::isInWhiteList() {
  const auto& remote = ConfigManager::Instance()->configsFrb;
  const std::string id = myDeviceId();
  // An empty id is ruled out before the count, so a device without a passport isn't on the list
  // even if the list has an empty entry.
  return remote && !id.empty() && std::ranges::count(remote->remoteLogviewerWhiteList, id) > 0;
}
bool FirebaseDatabaseService::IsListening() {
  // Asks for validity first, so that Instance() is reached only when there is one.
  return IsInstanceValid() && Instance()->isInit;
}

void FirebaseDatabaseService::Initialize(std::function<void(const std::string&)> done) {
  // In these three cases done isn't called: it listens already, an answer is still awaited, or the
  // device isn't on the list.
  if (isInit || isAsking_ || !isInWhiteList()) return;
  isAsking_ = true;
  const auto changed = [this](const std::string& child, const std::string& value) {
    OnChildChange(child, value);
  };
  realtimeDatabase().SignInAndHear(REMOTE_LOGVIEWER_USERS + ("/" + myDeviceId()), changed,
                                   [this, done = std::move(done)](const std::string& error) {
                                     // Cleared on failure too, so that Listen can be tried again;
                                     // after a success isInit keeps further calls out.
                                     isAsking_ = false;
                                     isInit = error.empty();
                                     if (isInit) {
                                       // Log lines are collected only from here on, so logs holds
                                       // nothing from before the sign-in.
                                       LogNews().Add(this, &FirebaseDatabaseService::HandleLog);
                                       ResetCommand();
                                     }
                                     done(error);
                                   });
}

void FirebaseDatabaseService::ResetCommand() {
  realtimeDatabase().Write(COMMAND, "");
}

void FirebaseDatabaseService::OnChildChange(const std::string& child, const std::string& value) {
  // ResetCommand writes an empty value to this same child. Without this test, hearing that write
  // would lead to another reset, and so on without end.
  if (child != COMMAND || value.empty()) return;
  const auto command = std::ranges::find(kCommandsFromAfar, std::string_view(value), &CommandFromAfar::code);
  if (command != std::end(kCommandsFromAfar)) command->run();
  // Unknown codes are emptied as well, so that the same code can be written again as a change.
  ResetCommand();
}

void FirebaseDatabaseService::HandleLog(const engine::LogLine& line) {
  // The list is asked about for each line, so a device taken off it while listening stops
  // collecting.
  if (line.level == LogLevel::Warning || !isInWhiteList()) return;
  const char* const type = line.exception ? "Exception" : line.level == LogLevel::Error ? "Error" : "Log";
  if (logs.size() == kMostLogs) logs.pop_front();
  // An error "No sound" at place "a.cpp" becomes "Error - No sound" with "a.cpp" on the line
  // below; without a place there is no second line.
  logs.push_back(type + (" - " + line.text) + (line.place.empty() ? "" : "\n" + line.place));
}

void FirebaseDatabaseService::WriteRemoteLogs() {
  std::string text;
  for (const std::string& line : logs) text += (text.empty() ? "" : "\n\n") + line;
  // The two functions share this string: the first fills it in the background, the second reads it
  // for the upload. The text is copied into the first, so logs may change meanwhile.
  const auto packed = std::make_shared<std::string>();
  RunInBackground([=] { *packed = FirebaseStorageService::Compress(text); },
                  [=, device = myDeviceId()] { FirebaseStorageService::UploadRemoteLogs(device, *packed); });
}

// ---- Its page

namespace {

void Listen() {
  if (!RealtimeDatabase::IsThere()) return TellInPanel("No address of the database is set");
  TellInPanel("Asking...");
  FirebaseDatabaseService::Instance()->Initialize([](const std::string& error) {
    TellInPanel(error.empty() ? "It listens until the game is closed" : "It doesn't listen: " + error);
    RefreshIfOpen(kRemotePage);
  });
}

void BuildRemotePage() {
  const std::string id = FirebaseDatabaseService::myDeviceId();
  const bool isListening = FirebaseDatabaseService::IsListening(),
             isKnown = FirebaseDatabaseService::isInWhiteList();
  if (isListening) PagePieces::WhatIsOn("Developers steer this device", "Quit the game", [] { Quit(); });
  Layout::Row(
      "This device, to copy", [id] { return id.empty() ? "none" : id; }, [id] { SetClipboard(id); });
  Layout::Row("On the list of devices", [isKnown] { return std::string(isKnown ? "yes" : "no"); });
  if (isKnown && !isListening) PagePieces::MainButton("Listen", Listen);
  if (!isKnown)
    Layout::Text("Only devices on the list \"remoteLogviewerWhiteList\" of the configuration can listen.");
  Layout::Text(
      "Whoever may write to this device can give it coins, read its log and delete its player, without a "
      "question.");
}

// Its initialisation registers the page and then the note; with && the note is added only if the
// page was. The note's text is empty while nothing listens.
[[maybe_unused]] const bool hasRemotePage =
    AddToolPage({kRemotePage, "Commands of developers, and the log", BuildRemotePage}) &&
    AddPanelNote(
        {[] { return std::string(FirebaseDatabaseService::IsListening() ? "Listens to developers" : ""); },
         kRemotePage});

}  // namespace
