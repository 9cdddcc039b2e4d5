#include "playerdata/player_data_model.h"

#include <langinfo.h>
#include <locale.h>

#include <ctime>

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/player_data_service.h"

const ValueType::Other kIdListValue{[](const Json& json, void* value) {
                                      if (!json.IsArray() && !json.IsNull()) return false;
                                      IdList& list = *static_cast<IdList*>(value);
                                      list.clear();
                                      for (const Json& id : json.items())
                                        list.Add(id.IsText() ? id.AsText() : id.Dump());
                                      return true;
                                    },
                                    [](const void* value) {
                                      Json json = Json::Array();
                                      for (const std::string& id : *static_cast<const IdList*>(value))
                                        json.Add(id);
                                      return json;
                                    }};

DESCRIBE(PlayerSongModel) {
  field("id", &PlayerSongModel::id);
  field("star", &PlayerSongModel::star);
  field("crown", &PlayerSongModel::crown);
  field("score", &PlayerSongModel::score);
  field("scoreMult", &PlayerSongModel::scoreMult);
  field("numAdsCheckPoint", &PlayerSongModel::numAdsCheckPoint);
  field("unlockMethod", &PlayerSongModel::unlockMethod);
  field("songUnlockType", &PlayerSongModel::songUnlockType);
  field("qrdId", &PlayerSongModel::qrdId);
  field("isFavourite", &PlayerSongModel::isFavourite);
  field("isWatchRewarded", &PlayerSongModel::isWatchRewarded);
  field("highScoreCount", &PlayerSongModel::highScoreCount);
  field("playedCount", &PlayerSongModel::playedCount);
  field("played", &PlayerSongModel::played);
}
DESCRIBE(CheckpointDataModel) {
  field("songId", &CheckpointDataModel::songId);
  field("score", &CheckpointDataModel::score);
  field("star", &CheckpointDataModel::star);
}
DESCRIBE(SongHistoryData) {
  field("songID", &SongHistoryData::songID);
  field("qrdID", &SongHistoryData::qrdID);
  field("lastTimePlayed", &SongHistoryData::lastTimePlayed);
}
DESCRIBE(ItemInventory) {
  field("boostShield", &ItemInventory::boostShield);
  field("boostCheckpoint", &ItemInventory::boostCheckpoint);
  field("boostMultiplier", &ItemInventory::boostMultiplier);
  field("infShield", &ItemInventory::infShield);
  field("infCheckpoint", &ItemInventory::infCheckpoint);
  field("infMultiplier", &ItemInventory::infMultiplier);
}
DESCRIBE(DailyRewardNormalUserClaimed) {
  field("timeOpen", &DailyRewardNormalUserClaimed::timeOpen);
  field("currentClaimed", &DailyRewardNormalUserClaimed::currentClaimed);
  field("claimed", &DailyRewardNormalUserClaimed::claimed);
  field("loop", &DailyRewardNormalUserClaimed::loop);
}
DESCRIBE(DailyQuestsClaimed) {
  field("day", &DailyQuestsClaimed::day);
  field("ids", &DailyQuestsClaimed::ids);
}
DESCRIBE(DailyRewardWithAds) {
  field("timeCache", &DailyRewardWithAds::timeCache);
  field("isActive", &DailyRewardWithAds::isActive);
  field("realActive", &DailyRewardWithAds::realActive);
}

DESCRIBE(OwedForAds) {
  field("songsToChoose", &OwedForAds::songsToChoose);
  field("occasions", &OwedForAds::occasions);
  field("chest", &OwedForAds::chest);
  field("lastChest", &OwedForAds::lastChest);
}
DESCRIBE(DiamondVideos) {
  field("day", &DiamondVideos::day);
  field("watched", &DiamondVideos::watched);
}

#define KEPT(member) field(#member, &PlayerDataModel::member)
DESCRIBE(PlayerDataModel) {
  KEPT(facebook_id);
  KEPT(facebook_name);
  KEPT(appsflyer_id);
  KEPT(username);
  KEPT(avatarId);
  KEPT(country);
  KEPT(isCreated);
  field("IsMigrated", &PlayerDataModel::isMigrated);
  KEPT(unlockedAvatars);
  KEPT(push_id);
  KEPT(OneSignal);
  KEPT(OneSignalUserID);
  KEPT(device_id);
  KEPT(status);
  KEPT(last_login);
  KEPT(demographicData);
  KEPT(kidModeAvatarId);
  KEPT(kidProfileName);
  KEPT(levelNew);
  KEPT(xp);
  KEPT(ruby);
  KEPT(coin);
  KEPT(gachaKey);
  KEPT(rubyEarned);
  KEPT(rubySpent);
  KEPT(coinEarned);
  KEPT(unlimitedLife);
  KEPT(inventory);
  KEPT(multiplier);
  KEPT(new_song_data);
  KEPT(new_song_data_kid);
  KEPT(checkpoints);
  KEPT(checkpoints_kid);
  KEPT(favorite);
  KEPT(favoriteKid);
  KEPT(listSongPlayed);
  KEPT(listSongPlayedKid);
  KEPT(last_song_played_id_new);
  KEPT(song_buy);
  KEPT(songpack_buy);
  KEPT(playlists);
  KEPT(level_reward_claimed);
  KEPT(dailyRewardNormal);
  KEPT(dailyRewardAds);
  KEPT(dailyQuestsClaimed);
  KEPT(owedForAds);
  KEPT(diamondVideos);
  KEPT(boxes);
  KEPT(givenOnce);
  KEPT(numDayClaimSongPackReward);
  KEPT(lastTimeClaimSongPackReward);
  KEPT(is_user_in_offer_song_pack_reward);
  KEPT(totalFreeSongPlayedContinues);
  KEPT(sotdList);
  KEPT(firstDateSOTD);
  KEPT(currentQuests);
  KEPT(questCycle);
  KEPT(isQuestTutDone);
  KEPT(huntingWord);
  KEPT(huntedLetters);
  KEPT(countCycleWordHunt);
  KEPT(claimedWordHunts);
  KEPT(wordHuntLastCycleTime);
  KEPT(userFirstPlayDate);
  KEPT(first_score);
  KEPT(crownsTournament);
  KEPT(crownsOldTournament);
  KEPT(claimedPersonalReward);
  KEPT(oldClaimedPersonalReward);
  KEPT(tournament_id);
  KEPT(tournamentUsername);
  KEPT(onlineWin);
  KEPT(onlineLose);
  KEPT(elo);
  KEPT(lastTimeDisconnect);
  KEPT(tutorial2Step);
  KEPT(sync_local_data);
  KEPT(cloud_owner);
  KEPT(cloud_revision);
  KEPT(cloud_dirty);
}
#undef KEPT

namespace {

// Of the last song, in files of older versions.
constexpr const char* kOldLastSong = "last_song_played_id";

Json UnknownMembers(const Json& json, const TypeInfo& type) {
  Json unknown = Json::Object();
  for (const Json::Member& member : json.members()) {
    if (!type.FindField(member.first)) unknown.members().push_back(member);
  }
  return unknown;
}
void AddMembers(const Json& from, Json& to) {
  to.members().insert(to.members().end(), from.members().begin(), from.members().end());
}

// What an empty place in the file would leave for everybody to stumble over.
template <class Map>
void RemoveEmpty(Map& map) {
  for (auto entry = map.begin(); entry != map.end();) {
    const auto next = std::next(entry);
    if (!entry->second) map.Remove(entry->first);
    entry = next;
  }
}

std::string ToStored(LocalTime time) {
  return ToText(WrittenDate{time.ticks});
}
// Older versions wrote dates as the device's language does, with the whole year.
std::optional<LocalTime> FromStored(const std::string& text) {
  if (const std::optional<WrittenDate> date = ParseDate(text)) {
    if (date->zone == WrittenDate::Zone::None) return LocalTime{date->ticks};
    return Time().ToLocal(UtcTime{date->ticks - date->offsetTicks});
  }
  const locale_t own = newlocale(LC_TIME_MASK, "", nullptr);
  if (!own) return std::nullopt;
  std::string form = nl_langinfo_l(D_FMT, own);
  for (size_t at = 0; (at = form.find("%y", at)) != form.npos;) form[at + 1] = 'Y';
  std::tm parts{};
  const char* const end = strptime_l(text.c_str(), form.c_str(), &parts, own);
  freelocale(own);
  if (!end || end == text.c_str() || (*end != '\0' && *end != ' ')) return std::nullopt;
  return LocalTime::Of(parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday);
}

}  // namespace

// ---- The file

void PlayerDataModel::NeedSave() {
  isChanged_ = cloud_dirty = true;
  CloudSync::ReadyForSync(false);
  if (const Ref<PlayerDataService> service = PlayerDataService::Instance()) {
    service->TellBalances();
    service->Save();
  }
}

Json PlayerDataModel::ToJson() const {
  Json json = WriteJson(*this);
  AddMembers(unknown_, json);
  if (sync_local_data) AddMembers(sync_local_data->unknown, *json.Find("sync_local_data"));
  return json;
}

std::unique_ptr<PlayerDataModel> PlayerDataModel::FromJson(const Json& json) {
  auto profile = std::make_unique<PlayerDataModel>();
  ReadJson(json, *profile);
  profile->unknown_ = UnknownMembers(json, *TypeInfo::Of<PlayerDataModel>());
  if (profile->sync_local_data) {
    profile->sync_local_data->unknown =
        UnknownMembers(json["sync_local_data"], *TypeInfo::Of<::SyncLocalData>());
  }
  RemoveEmpty(profile->new_song_data);
  RemoveEmpty(profile->new_song_data_kid);
  std::erase(profile->playlists, nullptr);

  const Json& oldLastSong = json[kOldLastSong];
  const std::string oldId = oldLastSong.IsText() ? oldLastSong.AsText() : std::to_string(oldLastSong.AsInt());
  if (profile->last_song_played_id_new.empty() && ParseInt(oldId).value_or(0) > 0)
    profile->last_song_played_id_new = oldId + "|";
  profile->unknown_.Remove(kOldLastSong);
  return profile;
}

// ---- Who the player is

void PlayerDataModel::AddUnlockAvatar(std::string_view id) {
  if (unlockedAvatars.Has(id)) return;
  unlockedAvatars.Set(id, std::string(id));
  NeedSave();
}

LocalTime PlayerDataModel::UserFirstPlayDate() const {
  return FromStored(userFirstPlayDate).value_or(Time().LocalNow()).Date();
}
void PlayerDataModel::SetUserFirstPlayDate(LocalTime date) {
  Change(userFirstPlayDate, ToStored(date.Date()));
}
std::optional<LocalTime> PlayerDataModel::FirstDateSOTD() const {
  return FromStored(firstDateSOTD);
}
void PlayerDataModel::SetFirstDateSOTD(std::optional<LocalTime> date) {
  Change(firstDateSOTD, date ? ToStored(*date) : "");
}
LocalTime PlayerDataModel::WordHuntLastCycleTime() const {
  return FromStored(wordHuntLastCycleTime).value_or(LocalTime());
}
void PlayerDataModel::SetWordHuntLastCycleTime(LocalTime time) {
  Change(wordHuntLastCycleTime, ToStored(time));
}

// ---- Made on first use

ItemInventory& PlayerDataModel::Inventory() {
  if (!inventory) inventory.emplace();
  return *inventory;
}
SyncLocalData& PlayerDataModel::SyncLocalData() {
  if (!sync_local_data) sync_local_data.emplace();
  return *sync_local_data;
}
ShopData& PlayerDataModel::ShopData() {
  std::optional<::ShopData>& data = SyncLocalData().shopData;
  if (!data) {
    data.emplace();
    NeedSave();
  }
  return *data;
}
RewardSongData& PlayerDataModel::RewardSongData() {
  std::optional<::RewardSongData>& data = SyncLocalData().RewardSongData;
  if (!data) {
    const LocalTime today = Time().LocalNow();
    data.emplace();
    data->DayOfYear = today.DayOfYear();
    data->Year = today.Parts().year;
  }
  return *data;
}

LocalRankBMData& PlayerDataModel::BattleModeRanking() {
  std::optional<LocalRankBMData>& data = SyncLocalData().battleModeRanking;
  if (!data) {
    data.emplace();
    NeedSave();
  }
  data->DropDoubleAvatars();
  return *data;
}

void PlayerDataModel::ResetTimeDailyReward(int64_t ticks) {
  if (dailyRewardNormal) dailyRewardNormal->timeOpen = ticks;
  NeedSave();
}
