/*
 * Holds the time of the last ad after a loss against the configured interval.
 */
#include "ads/policy/ad_after_loss.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/time/clock.h"
#include "game.h"

namespace {
struct AdAfterLoss {
  LocalTime lastTimeShowed;
};
}  // namespace

bool IsAdAfterLossTooSoon() {
  const AdSongFail& ad = ConfigManager::Instance()->configsFrb->ad_song_fail;
  const double since = Time().LocalNow().SecondsSince(PerRun<AdAfterLoss>().lastTimeShowed);
  // Whole seconds count: with an interval of 30, 30.9 is still too soon and 31 is not.
  return ad.isFSAdType() && int64_t(since) <= ad.interval_end;
}

void NoteAdAfterLoss() {
  PerRun<AdAfterLoss>().lastTimeShowed = Time().LocalNow();
}
