#pragma once

#include <deque>
#include <string>

#include "base/bus/singletons.h"

namespace engine {
struct LogLine;
}

// Lets developers steer this device from afar and read its log. It does so from the moment in which its
// tester says so until the game is closed, and only on devices that stand on their list.
class FirebaseDatabaseService : public MonoSingleton<FirebaseDatabaseService> {
 public:
  // What they can write.
  static constexpr const char *GET_LOGS = "l", *QRD_STAGING = "as", *EXP = "e", *DIAMOND = "d", *COIN = "c",
                              *MAX_LEVEL = "ml", *FPS = "f", *CLEAR_DATA = "cd", *OPEN_SEARCH = "os",
                              *GAMEPLAY = "gp", *RANK_SERVER = "rs", *CHECK_INITED_ADS = "cia",
                              *SHOW_GM = "sg", *BATTLE_MODE_LIVE = "bml", *PRINT_ORV_ID = "pai",
                              *SHOW_IRS = "si", *NINTY_NINE_ALL_BOOST = "99b", *COMPLETE_QUESTS = "cq",
                              *CHEAT_FIRST_DATE = "cfd", *CLEAR_TOUR_DATA = "ctd", *SHOW_LOADING_TIME = "slt",
                              *LOG_VIEWER = "lv", *CONFIG_TAG_HASH = "cth", *SAVE_LOG = "sl", *AB_TEST = "ab",
                              *GAME_URL = "gu", *OPEN_PO_TOOL = "opt", *CHINA = "cn", *INGAME_POPUP = "igp";
  static constexpr const char *REMOTE_LOGVIEWER_USERS = "remoteLogviewerUsers", *COMMAND = "cmd";
  static constexpr size_t kMostLogs = 100;

  static std::string myDeviceId();
  static bool isInWhiteList();
  static bool IsListening();

  void Initialize(std::function<void(const std::string& error)> done);  // a second time nothing happens
  void WriteRemoteLogs();
  void ResetCommand();

  std::deque<std::string> logs;  // the oldest first

 private:
  void OnChildChange(const std::string& child, const std::string& value);
  void HandleLog(const engine::LogLine& line);

  bool isInit = false, isAsking_ = false;
};
