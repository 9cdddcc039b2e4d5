#include "playerdata/reward_items.h"

#include "engine/data/describe.h"
#include "playerdata/cloud/server_clock.h"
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
  const PlayerDataModel& player = PlayerDataService::Instance()->GetPlayerData();
  const std::vector<SongRow>* const all = AskedByProfile().mainSongs();
  for (size_t i = 0; all && i < all->size(); ++i) {
    const SongFacts song = AskedByProfile().song(*(*all)[i]);
    if (song.isOpenedByVideo && !player.song_buy.Has(song.key) && !player.SongData().Has(song.key))
      songs.push_back((*all)[i]);
  }
  return songs;
}

void PlayerDataService::UpdatePlayerData(const std::vector<std::shared_ptr<ItemBaseData>>& items,
                                         bool firstGrant) {
  PlayerDataModel& profile = GetPlayerData();
  for (const std::shared_ptr<ItemBaseData>& item : items) {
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
      if (ItemExpData* const exp = dynamic_cast<ItemExpData*>(item.get()))
        exp->result = profile.AddExpLevel(exp->Value, exp->NeedForce, exp->IsX2);
    } else if (kind == ItemType::UNLOCK_SONG) {
      if (const ItemSongData* const songs = dynamic_cast<ItemSongData*>(item.get()))
        profile.OwnSongs(songs->SongList, serverClock().GetCurrentTimeServer().ticks);
    } else if (kind == ItemType::UNLOCK_SONGPACK) {
      for (const PackFacts& pack : AskedByProfile().packs()) {
        if (pack.id != item->Value) continue;
        profile.songpack_buy.Set(std::to_string(pack.id), Time().LocalNow().ticks);
        profile.OwnSongs(pack.songs, serverClock().GetCurrentTimeServer().ticks);
        break;
      }
    }
  }
  profile.NeedSave();
}
