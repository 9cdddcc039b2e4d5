#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "game.h"
#include "liveops/cards/ingame_popup.h"

class CarouselViewController;

// How often a card was shown today.
struct IngamePopupPref {
  std::string popupId;
  engine::WrittenDate lastShowTime;
  int todayShowCount = 0;
};
struct IngamePopupPrefList {
  std::vector<IngamePopupPref> ingamePopupPrefList;

  const IngamePopupPref* FindPrefInList(const std::string& id) const;
  void UpdatePref(const std::string& id, const IngamePopupPref* pref);
  void SavePref(const char* key) const;
};

// Collects the news that are due for the player, and hands them to home's carousel, once a run.
class IngamePopupSystem : public MonoSingleton<IngamePopupSystem> {
 public:
  static constexpr const char *PREF_INGAME_POPUP = "PREF_INGAME_POPUP",
                              *PREF_TEST_IG_POPUP = "PREF_TEST_IG_POPUP";
  using Card = std::shared_ptr<IngamePopup>;

  static bool& IsReserved();  // a link came before the cards
  static bool& HasShownThisSession();
  static bool& IsShowing();

  Ref<CarouselViewController> carousel;  // of the present home
  std::vector<Card> ingamePopups;        // in the order in which they came

  bool Show();  // those whose pictures are there; whether there were any
  static std::string FaultIn(const std::string& jsonConfig);  // why it is no card, or ""
  // One card alone, whatever the player has seen. Tells "success", or what is wrong.
  void TestShow(const std::string& jsonConfig, const std::function<void(const std::string&)>& showResult);

  bool IsReadyToShow(const IngamePopup& card) const;
  static bool IsPassedTutorial(bool requirePassTutorial);
  static bool IsMatchedTimeToShow(engine::LocalTime begin, engine::LocalTime end, bool isRecipientTimeZone);
  bool IsReachLimitShowPerDay(const std::string& popupId, int limitPerDay) const;
  // Two conditions on the local database, or "": the first holds, and the second doesn't.
  static bool IsMatchedConditionToShow(const std::string& conditionBegin, const std::string& conditionEnd);

  static std::vector<std::string> GetConfigs();
  static bool isInTestMode();
  void SaveIngamePopupPref(const std::string& popupId);

  void OnCreated() override;
  void OnFirstFrame() override { StartRoutine(Initialize()); }

 private:
  Routine Initialize();
  void InitializeIngamePopupPrefList();
  bool ParseConfigToList(const std::string& text);

  IngamePopupPrefList ingamePopupPrefList;
};
