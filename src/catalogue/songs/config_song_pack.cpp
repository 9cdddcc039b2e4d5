/*
 * Holds the albums, their songs and the orders in which they are shown. An album splits its text
 * columns into keys on first use and keeps the result; KnownSongs later narrows the song keys to
 * those that the main song table has. The table finds albums by id, song or price, and keeps a
 * sorted list that is made anew when records change. GetPacksByGroupActive lets the albums of a
 * group take turns, with the current position and its start time kept in the preferences, so
 * asking for that list can also move the turn on.
 */
#include "catalogue/songs/config_song_pack.h"

#include <set>

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/date.h"
#include "game.h"
#include "playerdata/player_data_service.h"

DESCRIBE_ENUM(TypesPack) {
  value("NONE", TypesPack::NONE);
  value("CASH", TypesPack::CASH);
  value("DIAMOND", TypesPack::DIAMOND);
  value("FREE", TypesPack::FREE);
  value("VIP", TypesPack::VIP);
}

DESCRIBE(ConfigSongPackItem) {
  using Pack = ConfigSongPackItem;
  field("id", &Pack::id);
  field("position", &Pack::position);
  field("albumName", &Pack::albumName);
  field("description", &Pack::description);
  field("backgroundUrl", &Pack::backgroundUrl);
  field("priceIAP", &Pack::priceIAP);
  field("priceDiamond", &Pack::priceDiamond).IfEmpty("0");
  field("eventName", &Pack::eventName);
  field("str_songID", &Pack::str_songID);
  field("str_typeP", &Pack::str_typeP);
  field("trialTime", &Pack::trialTime).IfEmpty("0");
  field("group_pack", &Pack::group_pack).IfEmpty(GROUP_PACK::NORMAL);
  // Days: an empty cell gives a turn of 3 * 86400 = 259200 seconds in GetPacksByGroupActive.
  field("countDownTime", &Pack::countDownTime).IfEmpty("3");
  field("priceET", &Pack::priceET).IfEmpty("0");
  field("coverimage", &Pack::coverimage);
  field("trialimage", &Pack::trialimage);
  field("backgroundUrlspecial", &Pack::backgroundUrlspecial);
  field("country", &Pack::country);
  field("str_promoteSongIds", &Pack::str_promoteSongIds);
  field("qrdPlaylistId", &Pack::qrdPlaylistId);
}

namespace {

// Where a group of albums that take turns stands, kept over the starts.
constexpr const char* kCurrentPosition = "ID_CURR_SONG_POPULAR";
constexpr const char* kPackBeingBought = "SONGIN_BUY_COMMING";
constexpr const char* kCurrentSince = "TIME_LEFT_FOR_QUEST";  // seconds since 1970
constexpr const char* kHint = "HINT_UNLOCK_POPULAR";
// With 10 albums in the table, those at 0 to 6 can take turns; with 3 or fewer, none can.
constexpr size_t kPacksWithoutTurn = 3;  // at the end of the table
constexpr int kSecondsInDay = 24 * 60 * 60;

// Shared by all albums. The set keeps an unknown price type from being logged again, and
// playlistText shows whether the parsed map still fits the configured text.
struct PackState {
  std::set<std::string> unknownTypes;
  std::string playlistText;
  std::unordered_map<std::string, std::string> playlists;  // read from that text
};

bool Holds(const std::vector<std::string>& keys, std::string_view key) {
  return std::find(keys.begin(), keys.end(), key) != keys.end();
}

}  // namespace

// ---- One album

std::string ConfigSongPackItem::Title() const {
  return Localization::Get(albumName, albumName, false, false);
}
std::string ConfigSongPackItem::By() const {
  return Localization::Get(description, description, false, false);
}

// Once split, the keys no longer follow changes of str_songID. KnownSongs replaces the list, so
// don't hold on to the reference across a call that gets there.
const std::vector<std::string>& ConfigSongPackItem::SongIDs() const {
  if (!songIDs_) songIDs_ = ConfigSongDataItem::GetStringFromString(str_songID);
  return *songIDs_;
}

const std::vector<std::string>& ConfigSongPackItem::PromoteSongIds() const {
  if (!promoteSongIds_) promoteSongIds_ = ConfigSongDataItem::GetStringFromString(str_promoteSongIds);
  return *promoteSongIds_;
}

const std::vector<std::string>& ConfigSongPackItem::ListCountrySupport() const {
  if (!listCountrySupport_) listCountrySupport_ = Split(country, ';');
  return *listCountrySupport_;
}

TypesPack ConfigSongPackItem::TypeP() const {
  // NONE also stands for "not read yet", so a name that is unknown is looked up again at each
  // call.
  if (typeP_ == TypesPack::NONE && !str_typeP.empty()) typeP_ = GetTypePFromString(str_typeP);
  return typeP_;
}

TypesPack ConfigSongPackItem::GetTypePFromString(const std::string& name) {
  if (const auto type = EnumValue<TypesPack>(name)) return *type;
  if (PerRun<PackState>().unknownTypes.insert(name).second)
    LogError("Unknown price type of an album: " + name);
  return TypesPack::NONE;
}

// The experiment can swap a playlist for the one mapped to this album's id, but an album whose own
// column is blank gets none from the map. The blank text is returned as it stands, which is why
// SortPosition trims it.
std::string ConfigSongPackItem::QrdPlaylistId() const {
  if (Trim(qrdPlaylistId).empty() || !ABTestManager::Instance()->ABTestKVB().enable) return qrdPlaylistId;
  const std::string& text = ConfigManager::Instance()->configsFrb->qrd_playlist_map;
  PackState& state = PerRun<PackState>();
  // The JSON is parsed again just when its text changes. The old entries are cleared first, so
  // that albums missing from the new text fall back to their own column.
  if (state.playlistText != text) {
    state.playlistText = text;
    state.playlists.clear();
    if (!Trim(text).empty()) ReadJsonText(text, state.playlists);
  }
  const auto mapped = state.playlists.find(std::to_string(id));
  return mapped == state.playlists.end() ? qrdPlaylistId : mapped->second;
}

bool ConfigSongPackItem::IsMatchID(std::string_view wanted) const {
  // Without the check for an empty key, "" would match every album that has no playlist.
  return !wanted.empty() && (wanted == std::to_string(id) || wanted == QrdPlaylistId());
}

std::vector<ConfigSongPackItem::Song> ConfigSongPackItem::KnownSongs() {
  std::vector<Song> songs;
  const std::shared_ptr<ConfigSongData> table = ConfigManager::Instance()->configSongData();
  // Leaving here keeps the keys as they are; going on without a table would forget them all.
  if (!table) return songs;
  std::vector<std::string> known;
  for (const std::string& key : SongIDs()) {
    const int64_t number = ParseInt(key).value_or(-1);
    // The number must survive the trip through 32 bits: 4294967297 would turn into 1 and bring a
    // wrong song.
    const Song song = int32_t(number) == number ? table->GetSongDataItemById(int(number)) : nullptr;
    if (!song) continue;
    songs.push_back(song);
    known.push_back(key);
  }
  // The keys are replaced only now, because the loop above still walks through the old list.
  songIDs_ = std::move(known);
  return songs;
}

void ConfigSongPackItem::ValidateSongIDs() {
  if (id == kSongsSetByHand) return;
  // The count has to be taken before KnownSongs shortens the list. Three keys with one unknown
  // give 3 before and 2 after, and so the warning.
  const size_t before = SongIDs().size();
  KnownSongs();
  if (SongIDs().size() < before) {
    LogWarning("Number of songs changed in Album : " + albumName + " ---> " +
               std::to_string(SongIDs().size()));
  }
}

void ConfigSongPackItem::RefreshSongDataItems() {
  // The list exists from here on even if no song is found, so GetSongChildByIndex won't fill it
  // again.
  ChildSongItems.emplace();
  for (const Song& song : KnownSongs()) {
    // The main table's song is shared between albums, so its fakePackid names the album refreshed
    // last. The copy's packid belongs to this album alone.
    song->fakePackid = id;
    ChildSongItems->push_back(song->Clone());
    ChildSongItems->back()->packid = id;
  }
}

ConfigSongPackItem::Song ConfigSongPackItem::GetSongChildByIndex(int index) {
  // Fills the list on first use with the main table's own songs, not copies. It waits for that
  // table, since an empty list stored too early would stay. The album set by hand is left to
  // whoever gives it songs.
  if (!ChildSongItems && id != kSongsSetByHand && ConfigManager::Instance()->configSongData())
    ChildSongItems = KnownSongs();
  const bool exists = ChildSongItems && index >= 0 && size_t(index) < ChildSongItems->size();
  return exists ? (*ChildSongItems)[size_t(index)] : nullptr;
}

int ConfigSongPackItem::FindSongIndex(std::string_view key) const {
  if (key.empty()) return -1;
  const auto place = [](const auto& list, auto is) {
    const auto found = std::find_if(list.begin(), list.end(), is);
    return found == list.end() ? -1 : int(found - list.begin());
  };
  // Before there are child songs, the place is counted among the keys, and the key must match to
  // the letter.
  if (!ChildSongItems || ChildSongItems->empty())
    return place(SongIDs(), [&](const std::string& own) { return own == key; });
  const int64_t number = ParseInt(key).value_or(-1);
  // A key that is no number was read as -1; asking for id >= 0 keeps it from matching a song with
  // a negative id.
  return place(*ChildSongItems,
               [&](const Song& song) { return song->qrdID == key || (song->id >= 0 && song->id == number); });
}

// ---- The table

template <class Is>
ConfigSongPack::Row ConfigSongPack::First(Is is) const {
  const auto found = std::find_if(records.begin(), records.end(), is);
  return found == records.end() ? nullptr : *found;
}

ConfigSongPack::Row ConfigSongPack::GetPackById(int id) const {
  return First([=](const Row& pack) { return pack->id == id; });
}
ConfigSongPack::Row ConfigSongPack::GetPackById(std::string_view id) const {
  const std::optional<int64_t> number = ParseInt(id);
  // Compared in 64 bits, so a number too large for an int finds nothing instead of wrapping round
  // to another album's id.
  return number ? First([&](const Row& pack) { return pack->id == *number; }) : nullptr;
}
// Song cards ask this for each song that comes by. Albums can lose songs that the song table doesn't have.
ConfigSongPack::Row ConfigSongPack::GetPackContanSongId(std::string_view key) const {
  // The map is rebuilt when the rows differ from those it was made from; a change inside an album
  // goes unnoticed here.
  if (indexed_ != records) {
    indexed_ = records;
    packBySong_.clear();
    for (const Row& pack : records) {
      // try_emplace leaves the first album in place, as a search from the top of the table would.
      for (const std::string& id : pack->SongIDs()) packBySong_.try_emplace(id, pack);
    }
  }
  const auto found = packBySong_.find(std::string(key));
  if (found == packBySong_.end()) return nullptr;
  // The album may have dropped the key since the map was made. If 12 was mapped to the first album
  // and is gone from it, the search below can still find a second one that has it.
  if (Holds(found->second->SongIDs(), key)) return found->second;
  return First([=](const Row& pack) { return Holds(pack->SongIDs(), key); });
}
ConfigSongPack::Row ConfigSongPack::GetPackContainsPromoteSongId(std::string_view key) const {
  return First([=](const Row& pack) { return Holds(pack->PromoteSongIds(), key); });
}
ConfigSongPack::Row ConfigSongPack::GetPackByPrice(std::string_view productId) const {
  return First([=](const Row& pack) { return pack->priceIAP == productId; });
}

const ConfigSongPack::Packs& ConfigSongPack::GetSortedPack() {
  // SortCountry does nothing while a sorted list exists, so the old one is dropped first. Once
  // SortPosition has been called, its order is the one that is renewed.
  if (sortedFrom_ != records) {  // albums of live events come and go
    sortedPacks_.reset();
    if (isByPosition_) SortPosition();
  }
  SortCountry();
  return *sortedPacks_;
}

void ConfigSongPack::SortCountry() {
  if (sortedPacks_) return;
  const std::string code = ToUpper(GeoLocationManager::GetCountryCode());
  sortedPacks_ = sortedFrom_ = records;
  std::stable_partition(sortedPacks_->begin(), sortedPacks_->end(),
                        [&](const Row& pack) { return pack->country == "GL" || pack->country == code; });
}

void ConfigSongPack::SortPosition() {
  isByPosition_ = true;
  sortedFrom_ = records;
  std::vector<std::pair<std::pair<bool, int>, Row>> packs;
  // false sorts before true: a playlist album at position 5 is {false, 5} and comes before one
  // without a playlist at position 1, {true, 1}.
  for (const Row& pack : records)
    packs.push_back({{Trim(pack->QrdPlaylistId()).empty(), pack->position}, pack});
  std::stable_sort(packs.begin(), packs.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  sortedPacks_.emplace();
  for (auto& [place, pack] : packs) sortedPacks_->push_back(std::move(pack));
}

ConfigSongPack::Packs ConfigSongPack::GetAllPacksByGroup(std::string_view group) const {
  Packs packs;
  for (const Row& pack : records) {
    if (pack->group_pack == group) packs.push_back(pack);
  }
  std::stable_sort(packs.begin(), packs.end(),
                   [](const Row& a, const Row& b) { return a->position < b->position; });
  return packs;
}

ConfigSongPack::Packs ConfigSongPack::GetPacksByGroupActive(std::string_view group) {
  Preferences& kept = preferences();
  const int current = kept.GetInt(kCurrentPosition, -1);
  const int beingBought = kept.GetInt(kPackBeingBought, -1);
  const int now = int(UnixSeconds(Time().UtcNow()));
  // Otherwise elapsed would be negative and the current album would stay until the clock had
  // caught up.
  if (kept.GetInt(kCurrentSince) > now) kept.SetInt(kCurrentSince, now);  // by a clock that ran ahead
  const int elapsed = now - kept.GetInt(kCurrentSince, now);
  const float hoursToNext = ConfigManager::Instance()->configsFrb->timeNextSongPopular;

  Packs taking;
  // Adding on the left avoids size() - 3, which would wrap round to a huge number in a shorter
  // table.
  for (size_t i = 0; i + kPacksWithoutTurn < records.size(); ++i) {
    if (records[i]->group_pack == group) taking.push_back(records[i]);
  }
  const auto isBought = [this](const Row& pack) { return SongPackBought(std::to_string(pack->id)); };
  Packs packs;
  for (const Row& pack : taking) {
    // An album being bought stays in the list though it is already owned. Positions below the
    // current one have had their turn in this round.
    if ((isBought(pack) && pack->id != beingBought) || pack->position < current) continue;
    const int turn = int(pack->countDownTime) * kSecondsInDay;
    const int turnAndPause = int((hoursToNext / 24 + pack->countDownTime) * kSecondsInDay);
    // Only the current album can run out. With 3 days and 12 hours to the next, turnAndPause is
    // 302400: it stays at 301000 seconds and is gone at 302400.
    if (elapsed < turn || turnAndPause - elapsed >= 1 || pack->position != current) packs.push_back(pack);
  }
  // When all are owned, even the one being bought goes, and the round below finds nothing to start
  // with.
  if (std::all_of(taking.begin(), taking.end(), isBought)) packs.clear();

  if (packs.empty()) {
    // The round begins anew with those that are left.
    kept.SetInt(kCurrentPosition, -1);
    std::copy_if(taking.begin(), taking.end(), std::back_inserter(packs), std::not_fn(isBought));
    if (!packs.empty()) kept.SetInt(kCurrentSince, now);
  }
  if (!packs.empty()) {
    std::stable_sort(packs.begin(), packs.end(),
                     [](const Row& a, const Row& b) { return a->position < b->position; });
    // A new front album gets a full turn from now on, and the purchase marker of the previous turn
    // ends. All of this is stored before the message, so a listener that asks again finds the new
    // position.
    if (packs.front()->position != current) {
      kept.SetInt(kCurrentPosition, packs.front()->position);
      kept.SetInt(kCurrentSince, now);
      kept.SetInt(kPackBeingBought, -1);
      kept.SetInt(kHint, -1);
      MessageBus::Announce(Message(MessageBusType::OnChangePopular));
    }
  }
  kept.Save();
  return packs;
}

bool ConfigSongPack::SongPackBought(std::string_view id) const {
  return Profile().songpack_buy.Has(id);
}

void ConfigSongPack::CheckUnlockSong() const {
  PlayerDataModel& player = Profile();
  for (const Row& pack : records) {
    // Goes by the keys as they are now; those that KnownSongs has dropped are not given.
    if (SongPackBought(std::to_string(pack->id))) player.OwnSongs(pack->SongIDs());
  }
}

void ConfigSongPack::RefreshAllPacks() {
  for (const Row& pack : records) pack->RefreshSongDataItems();
}
