// The player's level.
#include "playerdata/double_experience.h"
#include "playerdata/player_data_model.h"
#include "playerdata/player_data_service.h"

namespace {

// A band of levels ends with `last`; each of its levels needs that much experience.
constexpr struct {
  int last, xp;
} kBands[] = {{5, 50},    {10, 100},  {15, 200},  {20, 300},  {25, 400},  {30, 500},  {35, 750}, {40, 1000},
              {45, 1200}, {50, 1500}, {60, 2000}, {70, 3000}, {80, 4000}, {90, 5000}, {99, 6000}};

}  // namespace

// Pays 5 for each star the stored record already holds and 10 for each new one; crowns pay 10 and
// 20. With 1 star stored, a run with 3 gives 10 * 3 - 5 * 1 = 25. The record has to be read before
// the run is written into it, or new stars pay as old ones.
int PlayerDataModel::CalculateXP(std::string_view key, int star, int crown) const {
  if (star <= 0 && crown < 1) return 0;
  SongRecord record;
  GetPlayerSongData(key, record);
  const int oldStar = record ? record->star : 0;
  const int oldCrown = record ? record->crown : 0;
  return (star > oldStar ? 10 * star - 5 * oldStar : 5 * star) +
         (crown > oldCrown ? 20 * crown - 10 * oldCrown : 10 * crown);
}

void PlayerDataModel::AddSongXP(std::string_view key, int star, int crown) {
  const int times = DoubleExperience::Instance().IsForPlay() ? 2 : 1;
  const int gain = times * CalculateXP(key, std::min(star, 3), crown);
  if (gain <= 0) return;
  xp += gain;
  CheckForLevelUp();
  NeedSave();
}

// Past level 99 no band matches and the first band's end, 5, comes back, so such levels cost 50
// each; GetRequiredXP itself gives 0 for a range above 99.
int PlayerDataModel::GetCurrentLevelRange() const {
  for (const auto& band : kBands) {
    if (levelNew <= band.last) return band.last;
  }
  return kBands[0].last;
}
int PlayerDataModel::GetRequiredXP(int range) {
  for (const auto& band : kBands) {
    if (range > 0 && range <= band.last) return band.xp;
  }
  return 0;
}

void PlayerDataModel::CheckForLevelUp() {
  const int before = levelNew;
  // A needed amount of 0 has to end the loop, since xp >= 0 would hold forever. What is left over
  // stays in xp for the next level.
  for (int needed; (needed = NextLevelXP()) > 0 && xp >= needed; ++levelNew) xp -= needed;
  if (levelNew == before) return;
  NeedSave();
  MessageBus::AnnouceHighPriorityMessage(
      Message(MessageBusType::UserLevelChanged, LevelUpVFXData{before, levelNew, false}));
}

std::vector<int> PlayerDataModel::AddExpLevel(int exp, bool needForce, bool addDouble) {
  const int before = levelNew;
  // The sum is made in 64 bits, so doubling a large exp can't overflow before Saturated gets it.
  xp = Saturated(xp + (addDouble ? 2 : 1) * int64_t(exp));
  CheckForLevelUp();
  std::vector<int> gained;
  for (int level = before + 1; level <= levelNew; ++level) gained.push_back(level);
  NeedSave();
  if (needForce) PlayerDataService::Instance()->ForceSave(true);
  return gained;
}

void PlayerDataModel::MigrateToNewLevelSystem() {
  if (isMigrated) return;
  isMigrated = true;
  // Only a profile still at its starting level is paid for its old songs, at the rates of new
  // stars and crowns.
  if (xp == 0 && levelNew == 1 && GetTotalStar() > 0) {
    for (const auto& [key, record] : new_song_data)
      xp += 10 * std::clamp(record->star, 0, 3) + 20 * std::max(record->crown, 0);
    CheckForLevelUp();
  }
  NeedSave();
}
