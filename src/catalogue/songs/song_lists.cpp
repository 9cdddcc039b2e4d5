// The lists that screens ask of a song table, and the changes that they make to it.
#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "game.h"
#include "playerdata/player_data_service.h"

namespace {

using Songs = ConfigSongData::Songs;

constexpr int kUsualPrice = 50;  // diamonds, where no song has a price of its own
// Below 1, so `GetSongNormalWithLevel` doesn't count such a song among those that a level opens.
constexpr int kOpenToAll = -1;

// Keys of two letters are countries; the others are genres.
struct FilterTab {
  const char *key, *title;
};
// Tabs appear in this order. "All" has to stay in front, since `GetFilterSongTab` puts a tab right
// behind the first.
constexpr FilterTab kFilterTabs[] = {
    {"All", "All"},           {"SA", "العرب"},
    {"TW", "台灣人"},         {"CA", "Canadian"},
    {"MX", "Mexicana"},       {"BR", "Brasileira"},
    {"TR", "Türkçe"},         {"IN", "हिंदी"},
    {"GB", "British"},        {"VN", "Việt Nam"},
    {"TH", "แบบไทย"},         {"FR", "Français"},
    {"ID", "Bahasa"},         {"DE", "Deutsch"},
    {"RU", "Русский"},        {"IT", "Italiano"},
    {"AU", "Australian"},     {"BE", "Belgen"},
    {"ES", "Español"},        {"NL", "Nederlands"},
    {"IL", "יִשׂרְאֵלִי"},         {"AT", "Österreichisch"},
    {"AR", "Argentino"},      {"Ramadan", "Ramadan"},
    {"Kpop", "Kpop"},         {"USUK", "US-UK"},
    {"TikTok", "TikTok"},     {"Jpop", "Anime/Jpop"},
    {"Rock", "Rock"},         {"Country", "Country"},
    {"EDM", "EDM"},           {"Hiphop", "Hiphop"},
    {"Latin", "Latin"},       {"FNF", "FNF"},
    {"Dance", "Dance"},       {"Pop", "Pop"},
    {"Children", "Children"}, {"Classical", "Classical"},
    {"Others", "Others"},
};

// Neither part of an album nor one of the popular songs that take turns.
bool IsSingle(const ConfigSongDataItem& song) {
  const SongTypes type = song.Types_S();
  // This goes by the name of the enum value: PACK, PACK_POPULAR, PACK_DIAMOND and PACK_COIN all
  // drop out, and so would a new type with PACK in its name. Renaming a value can change the
  // lists.
  return type != SongTypes::POPULAR && EnumName(type).find("PACK") == std::string_view::npos;
}

bool IsInCategory(const ConfigSongDataItem& song, int category) {
  // Even among all categories, a song with a negative one isn't listed.
  return category == ConfigSongData::kEveryCategory ? song.Category >= 0 : song.Category == category;
}

}  // namespace

std::vector<std::string> ConfigSongData::GetAllIdSongs() const {
  std::vector<std::string> keys;
  for (const Row& song : records) keys.push_back(song->GetCorrectSongId());
  return keys;
}

Songs ConfigSongData::GetAllLocalSong() const {
  return Select([](const Row& song) { return song->IsLocalFile(); });
}

Songs ConfigSongData::GetSongsUnlockByLevel(int level) const {
  return Select([=](const Row& song) { return song->levelUnlock == level; });
}

// Levels from 1 up to the given one. For level 5, a song of level 3 is in, while those of level 6,
// 0 or -1 are not.
Songs ConfigSongData::GetSongNormalWithLevel(int level) const {
  return Select([=](const Row& song) {
    return song->priceRuby < 1 && song->levelUnlock >= 1 && song->levelUnlock <= level;
  });
}

Songs ConfigSongData::GetSongLockByAds(int count) const {
  Songs songs;
  const Ref<PlayerDataService> player = PlayerDataService::Instance();
  for (const Row& song : records) {
    if (!song->UnlockWithVideo() || player->GetSongData(song.get())) continue;
    songs.push_back(song);
    // The count is compared after a song is added, so with 0 or less the search never stops early
    // and brings them all.
    if (int(songs.size()) == count) break;
  }
  return songs;
}

const Songs& ConfigSongData::GetPopularSongs() {
  // Selected at the first call and kept until `RemoveFromLists` drops it; the returned reference
  // lasts no longer than that.
  if (!popularSongs_) {
    popularSongs_ = Select([](const Row& song) { return song->Types_S() == SongTypes::PACK_POPULAR; });
  }
  return *popularSongs_;
}

Songs ConfigSongData::GetSongsByGenre(std::string_view genre) const {
  // The genre is compared as one whole text, ignoring case. `GetSongListFilter2` instead looks for
  // an exact match among the song's separate genres.
  return Select([=](const Row& song) { return EqualsIgnoreCase(song->genre, genre) && IsSingle(*song); });
}

Songs ConfigSongData::GetListFavorite() const {
  const PlayerDataModel& profile = Profile();
  return Select([&](const Row& song) { return profile.IsFavorite(song->GetCorrectSongId()); });
}

Songs ConfigSongData::GetListChart() const {
  Songs songs;
  // The rows are shared, so although the method is const, it changes what others see in them.
  // Songs that have left the chart must lose their entry.
  for (const Row& song : records) song->chartData = nullptr;  // those of an earlier chart
  for (const std::shared_ptr<const ChartDataParseItem>& entry : AskedByCatalogue().songChart()) {
    const Row song = GetSongDataItemById(entry->id);
    // The result follows the chart's order; entries that this table doesn't have are passed over.
    if (!song) continue;
    song->chartData = entry;
    songs.push_back(song);
  }
  return songs;
}

Songs ConfigSongData::Owned(bool onlyNew) const {
  const Ref<PlayerDataService> player = PlayerDataService::Instance();
  const PlayerDataModel& profile = Profile();
  const std::shared_ptr<ConfigSongPack> packs = ConfigManager::Instance()->configSongPack;
  return Select([&](const Row& song) {
    // Songs of albums are decided before `onlyNew` is looked at, so those of a bought album stay
    // in even when they were played. Without the table of packs none of them is owned.
    if (song->Types_S() == SongTypes::PACK) {
      const auto pack = packs ? packs->GetPackContanSongId(song->GetCorrectSongId()) : nullptr;
      return pack && packs->SongPackBought(std::to_string(pack->id));
    }
    if (onlyNew && profile.SongPlayed(song->GetCorrectSongId())) return false;
    switch (song->Types_S()) {
      case SongTypes::LEVEL: return profile.Level() >= song->levelUnlock;
      case SongTypes::RUBY:
      case SongTypes::COIN:
      // The pass opens these three types without a purchase; the group below needs a purchase even
      // with it.
      case SongTypes::VIP: return player->GetVipPass() || player->IsSongPurchased(song->IdToString());
      case SongTypes::LEVEL_REWARD:
      case SongTypes::PACK_DIAMOND:
      case SongTypes::PACK_COIN:
      case SongTypes::EVENT: return player->IsSongPurchased(song->IdToString());
      default: return false;
    }
  });
}

Songs ConfigSongData::GetSongListFilter(SongListTabType tab, int category) const {
  // Joins the check of the category to a test of the song. Both are captured by value, because the
  // function returned outlives this call's parameters.
  const auto inCategory = [=](auto takes) {
    return [=](const Row& song) { return IsInCategory(*song, category) && takes(*song); };
  };
  switch (tab) {
    case SongListTabType::NORMAL:
      return Select(inCategory([](const ConfigSongDataItem& song) { return song.priceRuby < 1; }));
    case SongListTabType::PREMIUM:
      return Select(inCategory([](const ConfigSongDataItem& song) {
        return (song.priceRuby > 0 || song.priceCoin > 0) && !song.UnlockWithVideo();
      }));
    case SongListTabType::SONGS: return Select(inCategory(IsSingle));
    case SongListTabType::FARIVOTE: {
      Songs songs = GetListFavorite();
      // `GetListFavorite` knows nothing of categories, so the others are taken out afterwards. The
      // chart below ignores the category altogether.
      std::erase_if(songs, [=](const Row& song) { return !IsInCategory(*song, category); });
      return songs;
    }
    case SongListTabType::CHART: return GetListChart();
    default: return {};
  }
}

Songs ConfigSongData::GetSongListByCountry(std::string_view countryCode) const {
  return Select([=](const Row& song) {
    const std::string& rights = song->Territory;
    // Japan takes whatever isn't "China", unknown or empty rights included. The other countries
    // take only the values named below: "cn" gets "China" besides "Free" and "Global", and "us"
    // gets "Global (ex China)" instead. Codes are expected in lower case.
    if (countryCode == "jp") return rights != "China";
    return rights == "Free" || rights == "Global" ||
           rights == (countryCode == "cn" ? "China" : "Global (ex China)");
  });
}

int ConfigSongData::GetMinimumPriceSong() const {
  int lowest = 0;
  for (const Row& song : records) {
    // 0 stands for no price found yet, so free songs must not get in: prices of 0, 80 and 30 give
    // 30.
    if (song->priceRuby > 0 && (lowest == 0 || song->priceRuby < lowest)) lowest = song->priceRuby;
  }
  if (lowest == 0) lowest = kUsualPrice;
  LogInfo("GetMinimumPriceSong " + std::to_string(lowest));
  return lowest;
}

// ---- Tabs and searches

const OrderedMap<std::string, std::string>& ConfigSongData::GetFilterSongTab() {
  const std::shared_ptr<ConfigSongData> main = ConfigManager::Instance()->configSongData();
  // The tabs are made once, from the main table whichever table is asked. While they are empty,
  // each call tries again.
  if (!filterTabs_.empty() || !main) return filterTabs_;
  // The keys of the countries are in upper case.
  const std::string country = ToUpper(GeoLocationManager::GetCountryCode());
  LogInfo("ConfigSongData GetFilterSongTab contryCode = " + country);
  std::vector<FilterTab> tabs;
  for (const FilterTab& tab : kFilterTabs) {
    const std::string_view key = tab.key;
    // Of the tabs with two letters only the player's own country stays: in Vietnam "VN" is kept,
    // "TH" is not. Ramadan is never offered here.
    if (key == "Ramadan" || (key.size() < 3 && key != country)) continue;
    if (!main->GetSongListFilter2(key).empty()) tabs.push_back(tab);
  }
  // What is made there comes first there, whether the table has it or not.
  if (country == "JP" && tabs.size() > 1) {
    // The tab is taken out before it is put in again, so it can't appear twice. At least one tab
    // remains, which keeps the place behind the first valid.
    std::erase_if(tabs, [](const FilterTab& tab) { return std::string_view(tab.key) == "Jpop"; });
    tabs.insert(tabs.begin() + 1, {"Jpop", "Anime/Jpop"});
  }
  for (const FilterTab& tab : tabs) filterTabs_.Set(tab.key, tab.title);
  return filterTabs_;
}

const Songs& ConfigSongData::GetSongListFilter2(std::string_view key) {
  const auto [list, isNew] = filterLists_.try_emplace(std::string(key));
  // Without the cache the list is filled anew at each call, in the same place, so a reference from
  // an earlier call shows the new content.
  if (isNew || !bIsUseCachedFilterList) {
    // "All" is a copy of the records, so code that changes their order has to drop it, as
    // `PushUnplayedSongsToTop` does.
    list->second = key == "All" ? records : Select([&](const Row& song) {
      const std::vector<std::string>& genres = song->SongGenres();
      return std::find(genres.begin(), genres.end(), key) != genres.end();
    });
  }
  return list->second;
}

bool ConfigSongData::ValidatorItemFilter(const ConfigSongDataItem& song, std::string_view lowerText) {
  SearchTexts& texts = searchTexts_[&song];
  // Texts are kept by the song's address. Comparing the names notices a renamed song, or another
  // one at the same address, and makes the lower-case forms again. The searched text must be in
  // lower case already.
  if (texts.songName != song.songName || texts.singerName != song.singerName) {
    texts = {song.songName, song.singerName, ToLower(song.songName), ToLower(song.singerName)};
  }
  return texts.lowerSongName.find(lowerText) != std::string::npos ||
         texts.lowerSingerName.find(lowerText) != std::string::npos;
}

const Songs& ConfigSongData::FilterSong(std::string_view text) {
  const std::string wanted = ToLower(Trim(text));
  // The result is one shared list that the next search overwrites; whoever needs it longer has to
  // copy it. A blank search gives the records themselves.
  found_.clear();
  if (wanted.empty()) return records;
  for (const Row& song : records) {
    if (ValidatorItemFilter(*song, wanted)) found_.push_back(song);
  }
  return found_;
}

// ---- Changes

void ConfigSongData::PushUnplayedSongsToTop() {
  const auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->PromoteNewSongs;
  if (!feature.IsEnabled()) return;
  // The set below holds views into these strings, so the vector has to live as long as it does.
  const std::vector<std::string> keys = Profile().GetPlayedSongIDs();
  const std::unordered_set<std::string_view> played(keys.begin(), keys.end());
  const auto isNew = [&](const Row& song) { return !played.contains(song->GetCorrectSongId()); };
  // Stable, so both the new and the played songs keep their order among themselves.
  const auto firstPlayed = std::stable_partition(records.begin(), records.end(), isNew);
  // With Index 3 the place is 2: new songs A B C D and played ones x y become A B x y C D. If
  // there are fewer new songs than the place asks for, the played ones simply follow them.
  const ptrdiff_t place = ParsePlayedSongsInsertIndex(feature.Config()->Index);
  // The new songs behind that place change sides with those that were played.
  std::rotate(records.begin() + std::min(place, firstPlayed - records.begin()), firstPlayed, records.end());
  // The lists of genres stay as they are and keep the earlier order. The places by id belong to
  // the old order and are dropped.
  filterLists_.erase("All");
  placesById_.clear();
  placed_ = SIZE_MAX;
}

int ConfigSongData::ParsePlayedSongsInsertIndex(int index) {
  // 1, 2 and 3 give 0, 1 and 2; from 4 on it is two less, so 4 gives 2 again and 5 gives 3.
  // Anything below 1 gives 0.
  return index < 1 ? 0 : index <= 3 ? index - 1 : index - 2;
}

void ConfigSongData::RemoveFromLists(const ConfigSongDataItem& song) {
  const auto found = std::ranges::find_if(records, [&song](const Row& own) { return own->Equals(song); });
  if (found == records.end()) return;
  // The copy keeps the row alive after it leaves the records, since `song` may be that very object
  // and `positions` is still to be searched for it.
  const Row gone = *found;
  records.erase(found);
  std::erase(positions, gone);
  // These are made from the records, so they are built anew when next asked for. References to
  // them that were handed out earlier end here.
  filterTabs_.clear();
  filterLists_.clear();
  popularSongs_.reset();
}

void ConfigSongData::RemoveFromIndex(const ConfigSongDataItem& song) {
  // Read beforehand, because `song` may be gone once the lists let go of it.
  const int id = song.id;
  RemoveFromLists(song);
  if (id > 0 && IsFieldIndexed("id")) DeleteRecordByIndex<int>("id", id);
}

void ConfigSongData::AppendAutoContentForTest(Row song, int position) {
  // A position below 0 means the front, one beyond the end means the end.
  records.insert(records.begin() + std::clamp(position, 0, count()), std::move(song));
}

void ConfigSongData::SwapFirstSongs() {
  const bool opensFirst = ConfigManager::Instance()->configsFrb->tutorialFlow().freeRecmd;
  // Covers the first two songs, or just the second when the first isn't to be opened. A shorter
  // table ends the loop earlier.
  for (size_t place = opensFirst ? 0 : 1; place < std::min<size_t>(records.size(), 2); ++place) {
    records[place]->levelUnlock = kOpenToAll;
    records[place]->types_Str = "UNLOCK_BY_VIDEO";
    // The text and the parsed type are set together so that they agree.
    records[place]->SetTypes_S(SongTypes::UNLOCK_BY_VIDEO);
  }
}
