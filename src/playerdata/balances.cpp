// Diamonds, coins and what they buy.
#include "playerdata/balances.h"

#include "base/time/time_manager.h"
#include "playerdata/player_data_service.h"

// The reference is to the same object that TellBalances writes, so whoever keeps it sees later
// changes too.
const Balances& PlayerBalances() {
  PlayerDataService::Instance()->Init();
  return PerRun<Balances>();
}

void PlayerDataService::TellBalances() {
  // Until there is a profile, the figures stay as they are.
  if (!profile_) return;
  Balances& told = PerRun<Balances>();
  told.diamonds.Set(profile_->Ruby());
  told.coins.Set(profile_->Coin());
  told.level.Set({profile_->Level(), profile_->xp, profile_->NextLevelXP()});
}

void PlayerDataModel::SetRuby(int value) {
  if (value == ruby) return;
  // Only a rise counts as earned: from 100 to 130 adds 30, from 130 to 100 adds nothing. The sum
  // is made in 64 bits so that it can't overflow before Saturated.
  if (value > ruby) rubyEarned = Saturated(int64_t(rubyEarned) + value - ruby);
  Change(ruby, value);
}
void PlayerDataModel::SetCoin(int value) {
  Change(coin, value);
}

// Songs already owned keep their first date. A key that stands twice in `keys` is taken once, as
// the first pass has set it. If nothing new came, there is neither a save nor a message.
void PlayerDataModel::OwnSongs(const std::vector<std::string>& keys) {
  std::vector<std::string> come;
  for (const std::string& key : keys) {
    if (song_buy.Has(key)) continue;
    song_buy.Set(key, Time().LocalNow().ticks);
    come.push_back(key);
  }
  if (come.empty()) return;
  NeedSave();
  MessageBus::Announce(Message(MessageBusType::OnBuySong, std::move(come)));
}

// A negative value spends: -30 on 100 leaves 70 and adds 30 to rubySpent. What is earned is
// counted in SetRuby. The balance isn't compared with the price here; TakeSongPack does that
// before it calls.
void PlayerDataService::AddRuby(int value, bool isDelay) {
  if (value == 0) return;
  PlayerDataModel& profile = GetPlayerData();
  const int before = profile.Ruby();
  if (value < 0) profile.rubySpent = Saturated(int64_t(profile.rubySpent) - value);
  profile.SetRuby(Saturated(int64_t(before) + value));
  MessageBus::Announce(
      Message(isDelay ? MessageBusType::DiamondChangedDelayForMenuShow : MessageBusType::DiamondChanged,
              ChangedData{before, profile.Ruby()}));
  AskedByProfile().setUserProperty("diamond_owned", profile.Ruby());
  AskedByProfile().setUserProperty("diamond_earned", profile.rubyEarned);
}

void PlayerDataService::AddCoin(int value, const std::function<void()>& callbackChange) {
  if (value == 0) return;
  PlayerDataModel& profile = GetPlayerData();
  const int before = profile.Coin();
  // SetCoin keeps no count of what was earned, unlike SetRuby, so it is done here.
  if (value > 0) profile.coinEarned = Saturated(int64_t(profile.coinEarned) + value);
  profile.SetCoin(Saturated(int64_t(before) + value));
  AskedByProfile().countCoins(value);
  MessageBus::Announce(Message(MessageBusType::CoinChanged, ChangedData{before, profile.Coin()}));
  AskedByProfile().setUserProperty("coin_owned", profile.Coin());
  AskedByProfile().setUserProperty("coin_earned", profile.coinEarned);
  // Runs last, when the new balance is set and announced. A value of 0 returns early and doesn't
  // reach it.
  if (callbackChange) callbackChange();
}

bool PlayerDataService::IsSongPurchased(const ConfigSongDataItem* song) {
  return song && IsSongPurchased(AskedByProfile().song(*song).key);
}

void PlayerDataService::UnlockWithShard(const ConfigSongDataItem* song) {
  if (!song) return;
  GetPlayerData().OwnSongs({std::string(AskedByProfile().song(*song).key)});
  // Saves at once, so the song and the shards that SaveSong has just taken are stored together.
  ForceSave(true);
}

bool PlayerDataService::BuySongPack(const ConfigSongPackItem& pack) {
  return TakeSongPack(pack, AskedByProfile().pack(pack).priceDiamond);
}
bool PlayerDataService::BuySongPackByET(const ConfigSongPackItem& pack) {
  return TakeSongPack(pack, 0);
}

bool PlayerDataService::TakeSongPack(const ConfigSongPackItem& pack, int price) {
  PlayerDataModel& profile = GetPlayerData();
  const PackFacts facts = AskedByProfile().pack(pack);
  const std::string id = std::to_string(facts.id);
  // Both refusals come before the first change, so a refused pack costs nothing and leaves no
  // trace. A price of 0 skips the balance check, but a pack can still be taken only once.
  if ((price > 0 && profile.Ruby() < price) || profile.songpack_buy.Has(id)) return false;
  profile.songpack_buy.Set(id, TimeManager::Instance()->GetCurrentTimeServer().ticks);
  profile.OwnSongs(facts.songs);
  AddRuby(-price);
  // Asked for here because AddRuby returns early for a price of 0, and OwnSongs does so when all
  // the songs were owned before.
  profile.NeedSave();
  return true;
}
