/*
 * Turns the player's profile into JSON and back, and looks after its dates, its hunted words and
 * the members made on first use. The DESCRIBE blocks drive both directions: FromJson fills what
 * they name and keeps the other members aside, and ToJson appends those again, so that data this
 * version doesn't know survives a save. Beside its key a field can carry the JoinKind by which two
 * profiles are merged. Setters end in NeedSave when a value differs; it marks the profile and
 * hands it to the service.
 */
#include "playerdata/player_data_model.h"

#include <langinfo.h>
#include <locale.h>

#include <ctime>

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/dated_pages.h"
#include "playerdata/merge/join_kind.h"
#include "playerdata/player_data_service.h"

// Ids are texts here, but a number is taken as well: Dump makes 57 the text 57. Null gives an
// empty list; other kinds of value are refused before the list is touched, so it keeps what it
// had.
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

// The profile holds these records in maps of the kind Parts, so the kinds stand here with the
// single fields. A new field needs one of its own.
DESCRIBE(PlayerSongModel) {
  Joined(field("id", &PlayerSongModel::id), JoinKind::Own);
  Joined(field("star", &PlayerSongModel::star), JoinKind::Best);
  Joined(field("crown", &PlayerSongModel::crown), JoinKind::Best);
  Joined(field("score", &PlayerSongModel::score), JoinKind::Best);
  Joined(field("scoreMult", &PlayerSongModel::scoreMult), JoinKind::Best);
  Joined(field("numAdsCheckPoint", &PlayerSongModel::numAdsCheckPoint), JoinKind::Best);
  Joined(field("unlockMethod", &PlayerSongModel::unlockMethod), JoinKind::Own);
  Joined(field("songUnlockType", &PlayerSongModel::songUnlockType), JoinKind::Own);
  Joined(field("qrdId", &PlayerSongModel::qrdId), JoinKind::Own);
  Joined(field("isFavourite", &PlayerSongModel::isFavourite), JoinKind::Own);
  Joined(field("isWatchRewarded", &PlayerSongModel::isWatchRewarded), JoinKind::Owned);
  Joined(field("highScoreCount", &PlayerSongModel::highScoreCount), JoinKind::Best);
  Joined(field("playedCount", &PlayerSongModel::playedCount), JoinKind::Amount);
  Joined(field("played", &PlayerSongModel::played), JoinKind::Owned);
}
DESCRIBE(CheckpointDataModel) {
  Joined(field("songId", &CheckpointDataModel::songId), JoinKind::Own);
  Joined(field("score", &CheckpointDataModel::score), JoinKind::Best);
  Joined(field("star", &CheckpointDataModel::star), JoinKind::Best);
}
// No kinds here, since the profile gives one to the whole list, History. The same goes for the
// other types below whose fields stand without Joined.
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
  field("claimed", &DailyRewardNormalUserClaimed::claimed);
  field("currentClaimed", &DailyRewardNormalUserClaimed::currentClaimed);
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
  Joined(field("songsToChoose", &OwedForAds::songsToChoose), JoinKind::Amount);
  Joined(field("occasions", &OwedForAds::occasions), JoinKind::Amount);
  Joined(field("chest", &OwedForAds::chest), JoinKind::Best);
  Joined(field("lastChest", &OwedForAds::lastChest), JoinKind::Best);
}
DESCRIBE(TournamentWin) {
  field("reward", &TournamentWin::reward);
  field("rank", &TournamentWin::rank);
  field("name", &TournamentWin::name);
}
DESCRIBE(GuestEntrant) {
  field("id", &GuestEntrant::id);
  field("isJoined", &GuestEntrant::isJoined);
  field("tournament_id", &GuestEntrant::tournament_id);
  field("stars", &GuestEntrant::stars);
  field("claimed", &GuestEntrant::claimed);
}
DESCRIBE(DiamondVideos) {
  field("day", &DiamondVideos::day);
  field("watched", &DiamondVideos::watched);
}

// The key in the file is the member's own name, so renaming a member changes the format: the value
// under the old key would then count as unknown and the member would start from its default.
#define KEPT(member, kind) Joined(field(#member, &HuntedWord::member), JoinKind::kind)
DESCRIBE(HuntedWord) {
  KEPT(wordHuntLastCycleTime, WordHunt);
  KEPT(countCycleWordHunt, WordHunt);
  KEPT(huntingWord, WordHunt);
  KEPT(huntedLetters, WordHunt);
  KEPT(claimedWordHunts, WordHunt);
}
#undef KEPT
DESCRIBE(WordPage) {
  base<HuntedWord>();
}

#define KEPT(member, kind) Joined(field(#member, &PlayerDataModel::member), JoinKind::kind)
DESCRIBE(PlayerDataModel) {
  KEPT(facebook_id, Apart);
  KEPT(facebook_name, Apart);
  KEPT(appsflyer_id, Own);
  KEPT(username, Own);
  KEPT(avatarId, Own);
  KEPT(country, Own);
  KEPT(isCreated, Owned);
  // Written out because the key has a capital and the member hasn't. KEPT would look for
  // isMigrated and miss what is stored.
  Joined(field("IsMigrated", &PlayerDataModel::isMigrated), JoinKind::Owned);
  KEPT(unlockedAvatars, Owned);
  KEPT(push_id, Apart);
  KEPT(OneSignal, Apart);
  KEPT(OneSignalUserID, Apart);
  KEPT(device_id, Own);
  KEPT(status, Apart);
  KEPT(last_login, Own);
  KEPT(demographicData, Apart);
  KEPT(kidModeAvatarId, Own);
  KEPT(kidProfileName, Own);
  KEPT(levelNew, Level);
  KEPT(xp, Level);
  KEPT(ruby, Amount);
  KEPT(coin, Amount);
  KEPT(gachaKey, Amount);
  KEPT(rubyEarned, Amount);
  KEPT(rubySpent, Amount);
  KEPT(coinEarned, Amount);
  KEPT(unlimitedLife, Owned);
  KEPT(inventory, Amount);
  KEPT(multiplier, Amount);
  KEPT(new_song_data, Parts);
  KEPT(new_song_data_kid, Parts);
  KEPT(checkpoints, Parts);
  KEPT(checkpoints_kid, Parts);
  KEPT(favorite, Chosen);
  KEPT(favoriteKid, Chosen);
  KEPT(listSongPlayed, History);
  KEPT(listSongPlayedKid, History);
  KEPT(last_song_played_id_new, Own);
  KEPT(song_buy, Owned);
  KEPT(songpack_buy, Owned);
  KEPT(playlists, Chosen);
  KEPT(level_reward_claimed, Owned);
  KEPT(dailyRewardNormal, Further);
  KEPT(dailyRewardAds, Further);
  KEPT(dailyQuestsClaimed, Further);
  KEPT(dailyQuest, Apart);
  KEPT(questDaysPlayed, Apart);
  KEPT(owedForAds, Parts);
  KEPT(diamondVideos, Further);
  KEPT(boxes, Amount);
  KEPT(givenOnce, Owned);
  KEPT(giftAmounts, Apart);
  KEPT(numDayClaimSongPackReward, SongPacks);
  KEPT(lastTimeClaimSongPackReward, SongPacks);
  KEPT(is_user_in_offer_song_pack_reward, SongPacks);
  KEPT(totalFreeSongPlayedContinues, SongPacks);
  KEPT(sotdList, Own);
  KEPT(firstDateSOTD, Own);
  KEPT(questCycle, Missions);
  KEPT(currentQuests, Missions);
  KEPT(isQuestTutDone, Owned);
  // These five are inherited from HuntedWord and lie flat among the profile's own members. There
  // is no base<HuntedWord>() here as in WordPage, so a member added to HuntedWord needs a line
  // here, too, or the open word loses it on saving.
  KEPT(wordHuntLastCycleTime, WordHunt);
  KEPT(countCycleWordHunt, WordHunt);
  KEPT(huntingWord, WordHunt);
  KEPT(huntedLetters, WordHunt);
  KEPT(claimedWordHunts, WordHunt);
  KEPT(otherWords, WordHunt);
  KEPT(weeklyChallenge, Apart);
  KEPT(userFirstPlayDate, Own);
  KEPT(tournament_id, Tournament);
  KEPT(crownsTournament, Tournament);
  KEPT(claimedPersonalReward, Tournament);
  KEPT(crownsOldTournament, Tournament);
  KEPT(oldClaimedPersonalReward, Tournament);
  KEPT(oldTournament_id, Tournament);
  KEPT(guestEntrant, Apart);
  KEPT(first_score, Tournament);
  KEPT(tournamentUsername, Tournament);
  KEPT(askedChest, Apart);
  KEPT(untoldTournament, Apart);
  KEPT(untoldSeason, Apart);
  KEPT(onlineWin, Amount);
  KEPT(onlineLose, Amount);
  KEPT(elo, Rating);
  KEPT(lastTimeDisconnect, Own);
  KEPT(tutorial2Step, Best);
  KEPT(sync_local_data, Parts);
  KEPT(cloud_owner, Apart);
  KEPT(cloud_revision, Apart);
  KEPT(cloud_common, Apart);
  KEPT(cloud_upload, Apart);
  KEPT(cloud_sending, Apart);
  KEPT(cloud_dirty, Apart);
  KEPT(cloud_guest_waits, Apart);
  KEPT(boards_id, Own);
}
#undef KEPT

namespace {

// Of the last song, in files of older versions.
constexpr const char* kOldLastSong = "last_song_played_id";

// Goes by names alone: a member that the type describes is left out even if its value couldn't be
// read.
Json UnknownMembers(const Json& json, const TypeInfo& type) {
  Json unknown = Json::Object();
  for (const Json::Member& member : json.members()) {
    if (!type.FindField(member.first)) unknown.members().push_back(member);
  }
  return unknown;
}
// Appends without looking for doubles. That holds as long as `from` comes from UnknownMembers,
// which leaves out every name that the type writes itself.
void AddMembers(const Json& from, Json& to) {
  to.members().insert(to.members().end(), from.members().begin(), from.members().end());
}

// What an empty place in the file would leave for everybody to stumble over.
template <class Map>
void RemoveEmpty(Map& map) {
  for (auto entry = map.begin(); entry != map.end();) {
    // Taken before the removal, since the loop can't step on from an entry that is gone.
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
    // Without a zone the ticks are local already. With one, the offset comes off first: 10:00 at
    // +02:00 is 08:00 UTC, which then becomes the device's local time.
    if (date->zone == WrittenDate::Zone::None) return LocalTime{date->ticks};
    return Time().ToLocal(UtcTime{date->ticks - date->offsetTicks});
  }
  const locale_t own = newlocale(LC_TIME_MASK, "", nullptr);
  if (!own) return std::nullopt;
  std::string form = nl_langinfo_l(D_FMT, own);
  // %y reads two digits only: of 2021 it would take 20 and stop before 21, and the check below
  // would refuse the date. Each hit is changed in place, so the next search from the same spot
  // goes past it.
  for (size_t at = 0; (at = form.find("%y", at)) != form.npos;) form[at + 1] = 'Y';
  std::tm parts{};
  const char* const end = strptime_l(text.c_str(), form.c_str(), &parts, own);
  freelocale(own);
  // A null end means that the text doesn't fit the form. A space may follow the date, so a time of
  // day behind it is ignored: 3/14/2021 10:22 in a month-first form gives the 14th of March.
  if (!end || end == text.c_str() || (*end != '\0' && *end != ' ')) return std::nullopt;
  // std::tm counts years from 1900 and months from 0, so 121 and 2 become 2021 and 3.
  return LocalTime::Of(parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday);
}

}  // namespace

// ---- The file

void PlayerDataModel::NeedSave() {
  // cloud_dirty is stored with the profile and so outlasts a restart, while isChanged_ lives in
  // memory only. Both are set before the service is asked, so the marks stand even when there is
  // no service yet.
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
  // The nested object has unknown members of its own, and they go back inside it, not beside it.
  // Find is dereferenced unchecked, which relies on WriteJson having written the member whenever
  // the optional is set.
  if (sync_local_data) AddMembers(sync_local_data->unknown, *json.Find("sync_local_data"));
  return json;
}

std::unique_ptr<PlayerDataModel> PlayerDataModel::FromJson(const Json& json) {
  auto profile = std::make_unique<PlayerDataModel>();
  ReadJson(json, *profile);
  // Must look at the same JSON that was read. Members kept here include the old last song, which
  // is taken out again further down.
  profile->unknown_ = UnknownMembers(json, *TypeInfo::Of<PlayerDataModel>());
  if (profile->sync_local_data) {
    profile->sync_local_data->unknown =
        UnknownMembers(json["sync_local_data"], *TypeInfo::Of<::SyncLocalData>());
  }
  RemoveEmpty(profile->new_song_data);
  RemoveEmpty(profile->new_song_data_kid);
  if (profile->weeklyChallenge) {
    // Bound by reference, so that the removals below reach the profile itself and not a copy.
    auto& [season, others, wins] = *profile->weeklyChallenge;
    if (season) RemoveEmpty(season->PlayerInfo.PlayerSongData);
    for (Orvane::WeeklyChallengeInfo& week : others) RemoveEmpty(week.PlayerInfo.PlayerSongData);
  }
  std::erase(profile->playlists, nullptr);

  const Json& oldLastSong = json[kOldLastSong];
  const std::string oldId = oldLastSong.IsText() ? oldLastSong.AsText() : std::to_string(oldLastSong.AsInt());
  // The old key held the bare number, as text or as a number. 57 becomes "57|", with no content id
  // after the bar. A value under the newer key wins, and zero, negative or unreadable numbers are
  // dropped.
  if (profile->last_song_played_id_new.empty() && ParseInt(oldId).value_or(0) > 0)
    profile->last_song_played_id_new = oldId + "|";
  // The old key isn't described, so it was gathered as unknown. Left there, ToJson would write it
  // into each new file.
  profile->unknown_.Remove(kOldLastSong);
  return profile;
}

// ---- Who the player is

void PlayerDataModel::AddUnlockAvatar(std::string_view id) {
  if (unlockedAvatars.Has(id)) return;
  // Key and value are both the id. The check above spares a save when the avatar is there already.
  unlockedAvatars.Set(id, std::string(id));
  NeedSave();
}

LocalTime PlayerDataModel::UserFirstPlayDate() const {
  // Text that can't be read counts as absent, too. Today is only answered, not stored, so the
  // answer moves on with the calendar until a date is set.
  return FromStored(userFirstPlayDate).value_or(Time().LocalNow()).Date();
}
void PlayerDataModel::SetUserFirstPlayDate(LocalTime date) {
  Change(userFirstPlayDate, ToStored(date.Date()));
}
std::optional<LocalTime> PlayerDataModel::FirstDateSOTD() const {
  return FromStored(firstDateSOTD);
}
void PlayerDataModel::SetFirstDateSOTD(std::optional<LocalTime> date) {
  // No date is stored as empty text, and a time of day is kept, unlike in SetUserFirstPlayDate.
  Change(firstDateSOTD, date ? ToStored(*date) : "");
}
void PlayerDataModel::SetWordHuntLastCycleTime(LocalTime time) {
  Change(wordHuntLastCycleTime, ToStored(time));
}

LocalTime HuntedWord::WordHuntLastCycleTime() const {
  return FromStored(wordHuntLastCycleTime).value_or(LocalTime());
}
bool WordPage::IsOwed() const {
  // Letters are counted as code points, not bytes: ÉTÉ takes five bytes in UTF-8 but needs three
  // letters. The gift counts as claimed by the number of the word's cycle, and an empty word is
  // never owed.
  return !huntingWord.empty() && huntedLetters.size() >= ToUtf32(huntingWord).size() &&
         std::ranges::find(claimedWordHunts, countCycleWordHunt) == claimedWordHunts.end();
}

bool PlayerDataModel::OpenWord(LocalTime now) {
  DatedPages pages(otherWords);
  // The open word joins the others first, so that Take chooses among all of them.
  pages.Put(WordPage{*this});
  const std::optional<WordPage> word = pages.Take(now);
  if (!word) {
    // The next word follows the latest, also where an older one was open for its gift.
    const auto next = std::ranges::upper_bound(otherWords, now, {}, &WordPage::Start);
    // Needs otherWords in order of their start. With words from Monday and Thursday, on Wednesday
    // upper_bound finds Thursday's and the one before it is Monday's. A word starting exactly now
    // counts as begun. If none has begun, the open word stays as it is.
    if (next != otherWords.begin()) static_cast<HuntedWord&>(*this) = *std::prev(next);
    return false;
  }
  // Must be settled before the assignment below, which overwrites wordHuntLastCycleTime. The cast
  // makes that assignment replace the word's members alone and leave the rest of the profile.
  const bool isAnother = word->Name() != wordHuntLastCycleTime;
  static_cast<HuntedWord&>(*this) = *word;
  if (isAnother) NeedSave();
  return true;
}

void PlayerDataModel::MarkPaidWords() {
  // givenOnce decides, and the word's own list follows it, after which IsOwed no longer holds for
  // that word. The search keeps a cycle from being entered twice, so calling this again changes
  // nothing. It doesn't call NeedSave; that is left to the caller.
  const auto mark = [this](HuntedWord& word) {
    std::vector<int>& claimed = word.claimedWordHunts;
    if (givenOnce.Has(word.GiftName()) &&
        std::ranges::find(claimed, word.countCycleWordHunt) == claimed.end())
      claimed.push_back(word.countCycleWordHunt);
  };
  mark(*this);
  std::ranges::for_each(otherWords, mark);
}

// ---- Made on first use

ItemInventory& PlayerDataModel::Inventory() {
  // Making it doesn't mark the file; whoever changes the result calls NeedSave. The reference
  // points into the profile, so it must not be kept once the profile may have been replaced.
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
    // Unlike Inventory and SyncLocalData, a newly made shop is saved at once, even if the caller
    // only reads it.
    NeedSave();
  }
  return *data;
}
RewardSongData& PlayerDataModel::RewardSongData() {
  std::optional<::RewardSongData>& data = SyncLocalData().RewardSongData;
  if (!data) {
    // New data is stamped with the current day. The year goes with it, since a day of the year
    // alone comes round again.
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
  // Runs on each call, so data that came from the file is covered as well as data just made.
  data->DropDoubleAvatars();
  return *data;
}

void PlayerDataModel::ResetTimeDailyReward(int64_t ticks) {
  // Without a calendar entry none is made and the ticks are dropped, though the profile is still
  // marked for saving.
  if (dailyRewardNormal) dailyRewardNormal->timeOpen = ticks;
  NeedSave();
}
