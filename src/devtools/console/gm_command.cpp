/*
 * Builds the lists of commands, one function for each area of the game, and registers them all in
 * AddGameCommands. An entry has a name, parameter names, a short help text and a lambda whose
 * parameter types decide which words fit. What a lambda returns is the command's answer, while one
 * without a result answers with an empty text and can use PrintToConsole to be seen in the
 * console; LogInfo, LogError and LogV2 are not part of the answer. Values that must last from one
 * command to the next are in CommandState, in the preferences or in the services themselves.
 */
#include "actions/action_system.h"
#include "actions/home_questions.h"
#include "ads/ad_helper.h"
#include "ads/policy/diamond_offers.h"
#include "analytics/analytics_helper.h"
#include "audio/cantrel_native_audio.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "base/time/time_manager.h"
#include "config/abtest/ab_smoothness_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "content/qrd_sdk.h"
#include "devtools/console/console_commands.h"
#include "devtools/console/console_log.h"
#include "devtools/panel/wipe.h"
#include "discovery/tab/genre_controller.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "gameplay/field/game_play_core.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/party/party_manager.h"
#include "missions/daily/daily_quest_service.h"
#include "missions/quest_manager.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "online/lobby/onboarding_online.h"
#include "playerdata/cloud/server_time_sync.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/level_ranking_service.h"
#include "rewards/box_collect_controller.h"
#include "session/counter.h"

// The game's commands, as testers type them: thin shortcuts into its services.

namespace Framework {
namespace {

using Commands = std::vector<CmdMethodInfo>;

// Lasts between commands. The song number is raised before use, so the first addcrown takes 1001;
// quality is an index into the names in QualityText.
struct CommandState {
  int idsong = 1000;
  int quality = 5;
};

// Dereferenced without a check, so the commands that use it need the service to exist already.
PlayerDataService& Player() {
  return *PlayerDataService::Instance();
}
// The live settings, not a copy: what a command changes here is what other readers of this object
// find.
GameConfigFirebase& Remote() {
  return *ConfigManager::Instance()->configsFrb;
}
// Saves at once, for commands whose value should still be there after a restart. The abt command
// sets two more values first and lets this one save them together.
void Keep(const char* preference, int value) {
  preferences().SetInt(preference, value);
  preferences().Save();
}
// For commands that are known but do no work: the line is accepted and the answer is empty, where
// an unregistered name would give an error.
const auto kNothing = [] {};

// ---- Help and the game itself

std::string TellHelp(std::string text) {
  // Goes to the log as well as back as the answer, so the help can also be read where only the log
  // is at hand.
  LogError(text);
  return text;
}
std::string QualityText() {
  constexpr const char* kNames[] = {"Fastest", "Fast", "Simple", "Good", "Beautiful", "Fantastic"};
  // Used as an index without a check. The Quality command clamps before it stores, and the start
  // value of 5 is the last name.
  const int level = PerRun<CommandState>().quality;
  return std::string(kNames[level]) + " (" + std::to_string(level) + ")";
}
std::string SetAutoPlay(int32_t automatic) {
  // The constant holds the choice for whoever reads it later; a field that is already being played
  // has to be told directly, and there may be none. Any number above 0 means on, but the answer
  // repeats the number as typed, so 3 gives "Is AutoPlay:3".
  GameConst::Now().isPlayAuto = automatic > 0;
  if (const Ref<GamePlayCore> field = GamePlayCore::Instance()) field->SetAutoplay(automatic > 0);
  return "Is AutoPlay:" + std::to_string(automatic);
}

// Entries with the same name are overloads. The two called Help, like the two called Auto, differ
// in their number of words, so at most one of each pair fits a line.
Commands OfTheGame() {
  return {
      {"Help",
       {},
       "Display all available command",
       [] { return TellHelp(ConsoleCommands::GetAllCommandHelps()); }},
      {"Help",
       {"command"},
       "Display a specific command",
       [](const std::string& command) { return TellHelp(ConsoleCommands::GetCommandHelp(command)); }},
      {"Quality",
       {"value"},
       "Change current quality settings.",
       [](int32_t value) {
         // Out of range is brought to the nearest end, not refused: 9 is stored as 5 and answered
         // as "Fantastic (5)". The clamp also keeps the index in QualityText valid.
         PerRun<CommandState>().quality = std::clamp(value, 0, 5);
         return "Quality now set to: " + QualityText() +
                ". Nothing looks different: this game has one quality.";
       },
       "Params> 0: Fastest, 1: Fast, 2: Simple, 3: Good, 4: Beautiful, 5: Fantastic."},
      {"CheckQuality", {}, "Get current quality settings.", [] { return QualityText(); }},
      {"Auto", {"auto"}, "", [](int32_t automatic) { return SetAutoPlay(automatic); }},
      {"Auto", {}, "", [] { return SetAutoPlay(1); }},
      {"NotAuto", {}, "", [] { return SetAutoPlay(0); }},
      {"PauseGame",
       {"pause"},
       "",
       [](int32_t pause) {
         using Play = Orvane::Cantrels::DururIviroduzoGamePlay;
         // Switches are typed as numbers, since ConvertToken reads no bool. Here 0 and anything
         // below it continue the game, and 1 or more pauses it.
         pause < 1 ? Play::GMContinueGame() : Play::GMPauseGame();
         return std::string(pause < 1 ? "Continuing game" : "Pausing game");
       }},
      {"ts",
       {"time"},
       "ts",
       [](float time) {
         Time().SetScale(time);
         // The lambda returns nothing, so this line is what the console shows. Enter takes it
         // after the command has run.
         PrintToConsole("timescale " + engine::ToText(time));
       }},
      {"sd",
       {},
       "sd",
       [] {
         SetRenderSize(480, 854);
         LogInfo("sd ne");
       }},
      {"hd",
       {},
       "hd",
       [] {
         SetRenderSize(640, 1136);
         LogInfo("hd ne");
       }},
      {"game",
       {"num"},
       "changeGamePlay",
       [](int32_t num) { ConfigManager::Instance()->configs->useBackupGamePlay = num == 0; }},
      {"bg",
       {"themes"},
       "action phase BG",
       [](int32_t themes) { preferences().SetInt("phasethemes", themes); }},
      {"usesp",
       {"num"},
       "usesp",
       [](int32_t num) {
         LogInfo("use superpowered: " + std::to_string(num));
         // Stored in the preferences, unlike the audio latency below, which is set only in
         // GameConst.
         Keep("gm_use_superpowered", num);
       }},
      {"jav",
       {},
       "jav",
       [] {
         CantrelNativeAudio::Instance()->OnAVRestart();
         LogError("restart av ios");
       }},
      {"Setaudiolatency",
       {"value"},
       "",
       [](float value) {
         // Takes a fraction, because the parameter is a float; whole numbers fit as well.
         GameConst::Now().HEADSET_SYNC_VAL = value;
         LogError("Setaudiolatency: " + engine::ToText(value));
       }},
      {"deletepref",
       {},
       "",
       [] {
         // Takes everything in the preferences, including what Keep has stored for other commands,
         // such as the choices for experiments.
         preferences().DeleteAll();
         LogV2::Log("deletepref");
       }},
      {"clear", {}, "clearData", [] { preferences().DeleteAll(); }},
      {"offgm",
       {},
       "offGM",
       [] {
         // The object may be absent from the present scene, and then nothing happens. This command
         // only switches it off.
         if (SceneObject* const commands = FindObject("GMCommand")) commands->SetActive(false);
       }},
  };
}

// ---- The player

Commands OfThePlayer() {
  return {
      {"addexp", {"exp"}, "addexp", [](int32_t exp) { Profile().AddExpLevel(exp, true, false); }},
      {"addcrown",
       {"crown"},
       "addcrown",
       [](int32_t crown) {
         // Each call uses a new song number, 1001, 1002 and so on, so crowns are added on further
         // songs instead of changing the same one. The count starts again with a new CommandState.
         Profile().UpdateSongDataScore(++PerRun<CommandState>().idsong, crown, 0, 200, false, "");
         // The profile is changed first and then saved by force, so the new score is part of what
         // is saved.
         Player().ForceSave(true);
       }},
      {"cleardtsong",
       {"crown"},
       "cleardtsong",
       [](int32_t) {
         Profile().ClearPlayerSongs();
         Player().ForceSave(true);
       }},
      {"ruby", {"rb"}, "ruby", [](int32_t rb) { Player().AddRuby(rb); }},
      {"coin", {"rb"}, "coin", [](int32_t rb) { Player().AddCoin(rb); }},
      {"elo", {"elo"}, "elo", [](int32_t elo) { Player().AddEloSystem(elo); }},
      {"gacha", {"count"}, "gacha", [](int32_t) {}},
      {"eventbox",
       {"num"},
       "eventbox",
       [](int32_t num) {
         // The counter is set before the popup opens, and both get the same number, so they agree
         // from the start.
         counter().bonusTileHit = num;
         SV_Root::Instance()->LoadPopup("BoxEventCollecting", BoxCollectController::BoxCollectData{num, {}});
       }},
      {"quest", {}, "quest", [] { DailyQuestService::Instance()->GMResetDailyQuest(); }},
      {"nextdayquest", {}, "nextdayquest", [] { DailyQuestService::Instance()->NextDayQuestSong(); }},
      {"SetQuest", {"value"}, "", [](int32_t value) { QuestManager::Instance()->SetQuest(value); }},
      {"country",
       {"countryCode"},
       "country",
       [](const std::string& countryCode) {
         // The word "clear" stands for no forced country. Any other code is put in lower case, so
         // "VN" is kept as "vn".
         const std::string country = countryCode == "clear" ? "" : ToLower(countryCode);
         // The forced country is handed to the wipe itself and not set beforehand. Without one,
         // the object passed is empty.
         WipePlayer(country.empty() ? Json::Object()
                                    : Json::Object({{GeoLocationManager::kForced, country}}));
         // The game ends here, so the country counts from the next start.
         Quit();
       }},
  };
}

// ---- Time, servers and accounts

Commands OfServers() {
  return {
      {"GlobalRanking",
       {},
       "",
       [] {
         LogV2::LogError("GlobalRanking");
         LevelRankingService::Instance()->GetGlobalRankingData(false, 50, 0);
       }},
      {"AddSecondCheat",
       {"cheatSecond"},
       "",
       [](int64_t cheatSecond) {
         LogV2::LogError("Add Cheat second:" + std::to_string(cheatSecond));
         // Replaces the earlier value, so two calls with 60 leave 60, not 120. The parameter is an
         // int64_t, so spans beyond the range of Int32 fit too.
         TimeManager::Instance()->secondCheatAdd = cheatSecond;
       }},
      {"AutoSync", {}, "", [] { serverTimeSync().AutoSyncTime(); }},
      {"SetTimeCheat",
       {"value"},
       "",
       [](int32_t value) {
         // Only 1 switches it on; any other number switches it off. The game quits in both cases.
         TimeManager::SetIsCheat_ForceUseSystemTime(value == 1);
         Quit();
       }},
      {"Connect", {"userId", "UserName"}, "Connect and login", [](const std::string&, const std::string&) {}},
      {"Disconnect", {}, "", [] { LogV2::LogError("Disconnect"); }},
      {"Join", {}, "JoinRoom", kNothing},
      {"Leave", {}, "LeaveRoom", kNothing},
      {"MoveToGamePlay", {}, "MoveToGamePlay", kNothing},
      {"SyncReady", {}, "OnSyncReady", kNothing},
      {"Ping", {}, "OnPing", kNothing},
      {"Sync", {"status", "score"}, "Sync Behavior", [](int32_t, int32_t) {}},
      {"Chat", {"content"}, "Chat", [](const std::string&) {}},
      {"ChangeQrdServer",
       {"serverUrl", "accessKey"},
       "",
       [](const std::string& serverUrl, const std::string& accessKey) {
         using Popup = MessagePopup::MessagePopupData;
         // Captures nothing and is copied into both callbacks, so they can still use it if they
         // are called after this command has returned.
         const auto tell = [](Popup data) { SV_Root::Instance()->LoadPopup("MessagePopup", data); };
         // HideKeysOf finds the words to keep out of the log by the parameter name "accessKey" in
         // the list above. A new name there needs the same change in HideKeysOf, and a parameter
         // added after it is hidden too.
         Music::QRD::QRDSDK::Instance()->SubmitSwitching(
             serverUrl, accessKey,
             [tell](const std::string& error) {
               // A failure shows the text it was given and leaves the genre data as it was.
               tell({.type = MessagePopup::MessagePopupType::Ok,
                     .title = Localization::Get("323"),
                     .content = error,
                     .isPlainText = true});
             },
             [tell] {
               // Genre data is dropped only once the switch has succeeded, and before the player
               // is told.
               GenreController::ClearGenreData();
               tell({.type = MessagePopup::MessagePopupType::Ok,
                     .title = Localization::Get("323"),
                     .content = "Change Server Staging Success"});
             });
       }},
      {"logevent",
       {"name"},
       "logevent",
       [](const std::string& name) {
         // An empty name can be typed as a pair of quotes, which ReadTokens reads as one empty
         // word.
         if (name.empty()) return;
         LogInfo("LogEvent: " + name);
         Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(name);
       }},
  };
}

// ---- Ads

enum class AdQueue { Full, Video };
// A reference into the live settings, so adding to or erasing from it changes the queue itself. It
// must not outlive the settings object.
std::vector<std::string>& QueueOf(AdQueue queue) {
  return queue == AdQueue::Full ? Remote().adsFullQueue : Remote().adsVideoQueue;
}
// Called after the queue has changed, so both the log and the saved settings have its new
// contents.
void KeepQueue(AdQueue queue) {
  for (const std::string& name : QueueOf(queue)) LogV2::Log(name);
  GameSettingInitial::Instance()->SaveGameConfigData();
}
template <AdQueue kQueue>
void AddNetwork(const std::string& ads) {
  std::vector<std::string>& queue = QueueOf(kQueue);
  // A name that is already queued keeps its place and is not added twice. The new order is logged
  // and saved either way.
  if (std::ranges::find(queue, ads) == queue.end()) queue.push_back(ads);
  KeepQueue(kQueue);
}
template <AdQueue kQueue>
void RemoveNetwork(const std::string& ads) {
  const char* const removed = kQueue == AdQueue::Full ? "rads" : "rvads";
  // Besides leaving the queue, the name is added to a preference of its own for each queue, and
  // what was noted there earlier is kept.
  preferences().SetText(removed, preferences().GetText(removed) + ads);
  preferences().Save();
  // Takes out each entry equal to the name; a name that isn't queued leaves the queue unchanged.
  std::erase(QueueOf(kQueue), ads);
  KeepQueue(kQueue);
}

Commands OfAds() {
  return {
      {"Ads",
       {},
       "Ads",
       [] {
         LogV2::LogError("GM Ads");
         AdHelper::Instance()->GMAds();
       }},
      {"IronAds", {}, "IronAds", [] { AdHelper::Instance()->GMIronAds(); }},
      {"IroVideo", {}, "IronVideo", [] { AdHelper::Instance()->GMIronVideoAds(); }},
      {"ogload", {}, "ogload", [] { PrintToConsole("OguryManager.Instance.RequestAds"); }},
      {"ogshow", {}, "ogshow", [] { PrintToConsole("OguryManager.Instance.ShowAdsTest"); }},
      {"ogad", {}, "ogad", [] { PrintToConsole("OguryManager.Instance.adToserve"); }},
      {"oginit", {}, "oginit", [] { PrintToConsole("OguryManager.Instance.CheckInitOgury"); }},
      {"asd",
       {},
       "asd",
       [] {
         // Changed in the settings object only; unlike the commands for the queues, this one
         // doesn't call SaveGameConfigData.
         Remote().adsInterval = 0;
         PrintToConsole("adsInterval 0");
       }},
      {"loadads",
       {},
       "",
       [] {
         AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "");
         PrintToConsole("Load ads called");
       }},
      {"aads", {"ads"}, "add ads", [](const std::string& ads) { AddNetwork<AdQueue::Full>(ads); }},
      {"rads", {"ads"}, "remove ads", [](const std::string& ads) { RemoveNetwork<AdQueue::Full>(ads); }},
      {"avads", {"ads"}, "add v ads", [](const std::string& ads) { AddNetwork<AdQueue::Video>(ads); }},
      {"rvads", {"ads"}, "remove v ads", [](const std::string& ads) { RemoveNetwork<AdQueue::Video>(ads); }},
      {"GetTJ",
       {},
       "GetTJBanlace",
       [] {
         LogV2::Log("GetTJ");
         MyOfferWall::Instance()->ShowOfferwallButtonClicked("Less than 50 Diamonds");
       }},
      {"AwardTJ", {"diamond"}, "", [](int32_t diamond) { LogV2::Log("AwardTJ:" + std::to_string(diamond)); }},
  };
}

// ---- Experiments

Commands OfExperiments() {
  return {
      {"ab",
       {"index"},
       "ab",
       [](int32_t index) {
         // The number is stored as typed, without a check of its range.
         Keep("ABgameplayjuly7", index);
         PrintToConsole("ab test gameplay " + std::to_string(index));
       }},
      {"abt",
       {"index"},
       "abt",
       [](int32_t index) {
         // These two are only set here; the save comes with Keep on the third value, so that call
         // should stay last.
         preferences().SetInt("CACHE_NEW_TUTORIAL_JUN3", -1);
         preferences().SetInt("CACHE_AB_TEST_TUTORIAL", index);
         Keep(PreferenceKey::kHasPractised, 1);
         PrintToConsole("ab test gameplay " + std::to_string(index));
       }},
      {"sm",
       {"op"},
       "sm",
       [](int32_t op) {
         ABSmoothnessManager::Instance()->GMSetSmooth(op);
         PrintToConsole("ok change smooth");
       }},
      {"themes",
       {"op"},
       "themes",
       [](int32_t op) {
         ABTestManager::Instance()->GMsetThemes(op);
         PrintToConsole("ok change themes");
       }},
      {"sl", {"sl"}, "songlistAB", [](int32_t sl) { Keep("CACHE_AB_TEST_SONGLIST", sl); }},
      {"slui", {"n"}, "songlist UI AB", [](int32_t) {}},
      {"shop", {"op"}, "shop", [](int32_t op) { ABTestManager::Instance()->GMSetShop(op); }},
      {"abnoti", {"op"}, "shopoption", [](int32_t op) { Keep("AB_TEST_NOTIFICATIONS_SONGLIST", op); }},
      {"abexp",
       {"ab"},
       "abexp",
       [](int32_t ab) {
         // The event carries the number in its name: 2 is sent as "Ab_exp_Op2". It is logged
         // before the choice is stored.
         Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("Ab_exp_Op" + std::to_string(ab));
         Keep("CACHE_AB_TEST_EXPPLAY", ab);
       }},
      {"InterRewardSongBattle",
       {"value"},
       "",
       [](int32_t value) { Keep("GM_ShowSongRewardInBattleResult", value); }},
  };
}

// ---- Screens, and what comes from outside

std::string OpenPopup(Scenes popup) {
  // The name decides the way in. Two screens have their own, then a popup template of that name is
  // preferred to a scene, and if neither exists the answer says so. An empty answer means that a
  // way was found, not that the screen is already showing.
  const std::string name(EnumName(popup));
  if (popup == Scenes::ModeMenu) {  // it is a tab of home
    // Checked first, so that the tester gets a reason in place of a navigation that leads nowhere.
    if (!AskedByHome().hasBattleMenu())
      return "There are no battles: newBattleUrl in the settings names no server.";
    // Navigates by the same kind of action text that the action system takes elsewhere, as a tab
    // can't be opened as a popup.
    Orvane::ActionSystem::ActionSystem::ExecuteAction(R"({"type": "Navigate", "param": {"path": "ONLINE"}})");
  } else if (popup == Scenes::OnboardingOnline) {  // it goes where nobody waits for an answer
    // The popup takes a callback as its data. Whatever the answer is, the callback releases the
    // back button, which would otherwise stay blocked if the screen had blocked it.
    const OnboardingOnlineController::IsComplete answered = [](bool) {
      Cantrels::SceneManager::Instance()->blockBackBtn = false;
    };
    SV_Root::Instance()->LoadPopup(name, answered);
  } else if (HasResource("templates/StateView/Popups/" + name)) {
    // Looked for before the scenes, so a name that has both a template and a scene opens as the
    // template.
    SV_Root::Instance()->LoadPopup(name);
  } else if (HasResource("scenes/" + name)) {
    Cantrels::SceneManager::Instance()->OpenPopup(popup);
  } else {
    // The "scene" command casts any number to Scenes, so there may be no name for it; the text
    // then reads "such screen".
    return "There is no " + (name.empty() ? "such screen" : name) + " in this game yet.";
  }
  return "";
}

Commands OfScreens() {
  return {
      {"stting",
       {},
       "open setting",
       [] { Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UserProfilerPopup, true); }},
      {"survey", {}, "survey", [] { SSSceneManager::Instance()->PopUp("SurveyPopup"); }},
      {"scene", {"index"}, "scene", [](int32_t index) { return OpenPopup(Scenes(index)); }},
      {"waitingadspopup",
       {},
       "open popup waiting ads for testing only",
       [] {
         LogV2::LogError("Begin call here");
         // The text is passed on as the command's own answer, so a missing screen is reported in
         // the console as it is for "scene".
         return OpenPopup(Scenes::WaitingAdsPopup);
       }},
      {"tutorialdailymixmainmenu",
       {"x", "y", "z"},
       "open popup tutorial dailymix mainmenu",
       [](float, float, float) { LogV2::LogError("error"); }},
      {"tutorialdailymixresult",
       {},
       "open popup tutorial dailymix mainmenu",
       [] { LogV2::LogError("error"); }},
      {"pushf", {}, "pushf", kNothing},
      {"notify",
       {"op"},
       "notify",
       [](int32_t op) {
         LocalPushManager::Instance()->GMPush(op);
         // Printed after the call, so the line appears only once GMPush has returned.
         PrintToConsole("ok set push");
       }},
      {"pushlocal",
       {"songId"},
       "pushlocal",
       [](int32_t songId) {
         LocalPushManager::Instance()->GMPushSong(songId);
         LogError("Add Push Song with id: " + std::to_string(songId));
       }},
      {"pushaction",
       {"action"},
       "",
       [](const std::string& action) {
         LocalPushManager::Instance()->GMPushAction(action);
         // Goes to the log, not to the console, so the answer to this command is empty.
         LogError("Add pushlocalaction: " + action);
       }},
      {"pushscreen",
       {"screen"},
       "pushscreen",
       [](const std::string& screen) {
         LocalPushManager::Instance()->GMPushScreen(screen);
         LogError("Add Push Open Screen: " + screen);
       }},
      {"pushdata",
       {"data"},
       "pushscreen",
       [](const std::string& data) { LocalPushManager::Instance()->GMPushExtraInfo(data); }},
      {"Allownotif",
       {},
       "",
       [] {
         const bool isOn = NotificationsSettingHandler::Instance()->IsNotificationOn();
         // Reads the setting without changing it. The result has to be looked up in the log, as
         // nothing is returned or printed.
         LogInfo(std::string("AllowNotif: ") + (isOn ? "True" : "False"));
       }},
      {"SetPartyEnv",
       {"i"},
       "",
       [](int32_t i) {
         LiveOp::PartySystem::PartyManager::Instance()->SetTestPartyEnabled(i);
         // As with SetTimeCheat and country, the game quits once the value is handed over.
         Quit();
       }},
  };
}

}  // namespace

void AddGameCommands() {
  struct AddedCommands {
    bool areAdded = false;
  };
  // The flag is set and its old value read in one step, so a second call returns at once. Without
  // it, each command would be registered twice and the help would list it twice.
  if (std::exchange(PerRun<AddedCommands>().areAdded, true)) return;
  // Each function is called once here and its list handed over. The order matters only between
  // entries with the same name, where the one added first is tried first.
  for (auto* const commands : {OfTheGame, OfThePlayer, OfServers, OfAds, OfExperiments, OfScreens})
    ConsoleCommands::AddCommandProvider(commands());
}

}  // namespace Framework
