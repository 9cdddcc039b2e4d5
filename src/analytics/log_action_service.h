#pragma once

#include <memory>
#include <string>

#include "base/bus/singletons.h"
#include "engine/data/ordered_map.h"

enum class RubyReceiveType {
  From_Quest = 3,
  From_First_Login = 5,
  From_Video_Rewarded = 8,
  From_Challenge = 9,
  From_Other = 10,
};
enum class RubySpendType { To_Purchase_Song = 0, To_Continue_Game = 2 };

// What the player has done since the install, by names of the report.
struct LogActionModel {
  engine::OrderedMap<std::string, int> counts;
  void LogReceiveRuby(int amount, int receiveType);
};

// Counts what the player earns, spends and watches, and reports it at each start. Before Init nothing counts.
class LogActionService : public Cantrel::Singleton<LogActionService> {
 public:
  void Init();
  bool isInitialized = false;
  std::unique_ptr<LogActionModel> logAction;

  void logRubyReceive(int amount, RubyReceiveType type);
  void logRubySpent(int amount, RubySpendType type);
  void logCoin(int change);
  void LogUserAddPremiumSong(const std::string& songName);
  void LogUserShowFullScreenAds() { Count("full_ads_shown"); }
  void LogUserClickAdsInstead() { Count("ads_clicked"); }
  void LogVideoReward() { Count("videos_rewarded"); }

  void Save();  // the counts of the last moments, too

 private:
  void Count(const std::string& what, int amount = 1);
  bool isChanged_ = false;
};
