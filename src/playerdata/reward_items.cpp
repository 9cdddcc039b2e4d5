/*
 * Turns gifts and bundles into changes of the profile. SongsToWin filters the catalogue, Next
 * takes the first of those songs and makes up for the rest with diamonds, and Drawn picks one from
 * such a list. Making a gift changes nothing yet; Give does, and leaves the saving to its caller.
 * UpdatePlayerData does the same for lists of items, choosing by the text of their kind.
 */
#include "playerdata/reward_items.h"

#include "base/time/time_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "playerdata/player_data_service.h"

using namespace Orvane::Cantrels;

DESCRIBE(ItemBaseData) {
  field("ItemType", &ItemBaseData::ItemType);
  field("Value", &ItemBaseData::Value);
  field("Consumable", &ItemBaseData::Consumable);
}
DESCRIBE(ItemSongData) {
  base<ItemBaseData>();
  field("SongList", &ItemSongData::SongList);
}
DESCRIBE(ItemSongPackData) {
  base<ItemSongData>();
}
DESCRIBE(ItemExpData) {
  base<ItemSongData>();
  field("NeedForce", &ItemExpData::NeedForce);
  field("IsX2", &ItemExpData::IsX2);
  field("result", &ItemExpData::result);
}

std::vector<SongRow> SongsToWin() {
  std::vector<SongRow> songs;
  // While the table isn't loaded there are no rows, and the list stays empty.
  if (const std::vector<SongRow>* const all = AskedByProfile().mainSongs()) {
    const auto& isToBeWon = AskedByProfile().isToBeWon;
    std::ranges::copy_if(*all, std::back_inserter(songs),
                         [&](const SongRow& song) { return isToBeWon(*song); });
  }
  return songs;
}

SongGift SongGift::Next(size_t count) {
  SongGift gift{.songs = SongsToWin()};
  gift.songs.resize(std::min(gift.songs.size(), count));
  // Asked for 5 with 3 to be won, the gift holds 3 songs and 2 * 10 = 20 diamonds.
  gift.diamonds = int(count - gift.songs.size()) * kInsteadOfSong;
  return gift;
}

SongGift SongGift::Drawn() {
  constexpr int kDrawnFrom = 5;
  SongGift next = Next(kDrawnFrom);
  // One song was promised, so the diamonds of the list of five don't count: the player gets one
  // song, or 10 diamonds when none is left.
  if (next.songs.empty()) return {.diamonds = kInsteadOfSong};
  return {.songs = {next.songs[size_t(Dice().Range(0, int(next.songs.size())))]}};
}

void SongGift::Give(UNLOCK_METHOD method, std::string_view unlockType) const {
  PlayerDataService& player = *PlayerDataService::Instance();
  PlayerDataModel& profile = player.GetPlayerData();
  std::vector<std::string> keys;
  for (const SongRow& song : songs) {
    // The way it was won is noted for each row; the keys are gathered so that all songs become
    // owned in one call.
    profile.SetUnlockMethod(song.get(), method, unlockType);
    keys.emplace_back(AskedByProfile().song(*song).key);
  }
  profile.OwnSongs(keys);
  player.AddRuby(diamonds);
  profile.NeedSave();
}

void PlayerDataService::UpdatePlayerData(const std::vector<std::shared_ptr<ItemBaseData>>& items,
                                         bool firstGrant) {
  PlayerDataModel& profile = GetPlayerData();
  for (const std::shared_ptr<ItemBaseData>& item : items) {
    // When the same bundle is granted again, consumable items are passed over and the others are
    // applied once more. A kind without a branch below changes nothing.
    if (!item || (item->Consumable && !firstGrant)) continue;
    const std::string& kind = item->ItemType;
    if (kind == ItemType::DIAMOND) {
      AddRuby(item->Value);
    } else if (kind == ItemType::COIN) {
      AddCoin(item->Value);
    } else if (kind == ItemType::GACHA_KEY) {
      profile.gachaKey = Saturated(int64_t(profile.gachaKey) + item->Value);
    } else if (kind == ItemType::LIFE_UNLIMIT) {
      profile.unlimitedLife = true;
    } else if (kind == ItemType::EXP) {
      // The kind is only text, so the cast makes sure that the item has these fields; one that
      // hasn't is passed over. The levels gained go back into the caller's item.
      if (ItemExpData* const exp = dynamic_cast<ItemExpData*>(item.get()))
        exp->result = profile.AddExpLevel(exp->Value, exp->NeedForce, exp->IsX2);
    } else if (kind == ItemType::UNLOCK_SONG) {
      if (const ItemSongData* const songs = dynamic_cast<ItemSongData*>(item.get()))
        profile.OwnSongs(songs->SongList);
    } else if (kind == ItemType::UNLOCK_SONGPACK) {
      for (const PackFacts& pack : AskedByProfile().packs()) {
        // Value is the pack's number here, not an amount. A number without a pack gives nothing.
        if (pack.id != item->Value) continue;
        profile.songpack_buy.Set(std::to_string(pack.id), Time().LocalNow().ticks);
        profile.OwnSongs(pack.songs);
        break;
      }
    }
  }
  profile.NeedSave();
}
