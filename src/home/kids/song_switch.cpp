/*
 * Swaps the loaded songs for those of the other mode and tells through hasSwitched whether it
 * worked. SwitchSongs hooks its follow-up work onto the loader, starts it, then waits first for
 * the reading and then for the filter. As hasSwitched is a reference, the caller's variable must
 * outlive the wait, as it does in LoadSongsOfPresentMode.
 */
#include "home/kids/song_switch.h"

#include "bridge/qrd_helper.h"
#include "catalogue/lazy_config_loader.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "home/kids/kid_mode.h"
#include "playerdata/player_data_service.h"

namespace {

constexpr float kBeforeReading = 0.25f;  // seconds: the view has moved in by then

}  // namespace

Routine SwitchSongs(bool isToKidMode, bool& hasSwitched) {
  // One deadline for both waits: what the reading uses up is missing from the filter's share.
  const double latest = Time().GameTime() + ConfigManager::Instance()->configs->timeOutLoading;
  const Ref<LazyConfigLoader> loader = LazyConfigLoader::Instance();
  // Shared, because after a timeout the filter may still answer when this routine has ended.
  const auto isFiltered = std::make_shared<bool>(false);
  const auto filter = [isFiltered] {
    QRDHelper::Instance()->FilterSongs([isFiltered] { *isFiltered = true; });
  };
  loader->NextLazyParseConfig.RemoveAll();
  loader->NextLazyParseConfig.Add(filter);
  loader->NextLazyParseConfig.Add([] { PlayerDataService::Instance()->BuildCacheCategoryPosition(); });
  if (isToKidMode) {
    loader->SwitchToKidMode();
  } else {
    loader->NextLazyParseConfig.Add([] { PlayerDataService::Instance()->ArrangeSongBasedOnData(); });
    loader->SwitchToNormalMode();
  }
  co_await Seconds(kBeforeReading);
  loader->SetIsStartLazyLoading(true);
  const auto isRead = [loader, latest] {
    return !loader->IsStartLazyLoading() || Time().GameTime() > latest;
  };
  co_await Until(isRead);
  // Still loading here means that the deadline has passed.
  if (loader->IsStartLazyLoading()) loader->AbandonSwitch();
  hasSwitched = loader->HasSwitched();
  if (!hasSwitched) co_return;
  // The switch stands even if the filter misses the deadline.
  const auto isDone = [isFiltered, latest] { return *isFiltered || Time().GameTime() > latest; };
  co_await Until(isDone);
}

Routine LoadSongsOfPresentMode() {
  if (!ABTestManager::Instance()->IsInKidMode()) co_return;
  bool hasSwitched = false;
  co_await SwitchSongs(true, hasSwitched);
  if (!hasSwitched) KidMode::Choose(false);  // never a child with the grown-up's songs
}
