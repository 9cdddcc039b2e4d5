/*
 * Builds the list of the home feed for one filter: first the songs, then banners and other rows
 * put in between them. Each insertion counts places in the list as it stands by then and pushes
 * later rows down, so the order of the steps decides the final order. Filtered lists and those for
 * children leave early, before most of the banners. Without a song table the list is empty.
 */
#include "home/feed/feed_rows.h"

#include "actions/home_questions.h"
#include "ads/ads_helper_v2.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/local_song.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/text.h"
#include "missions/daily/achivement_in_home_item.h"
#include "playerdata/who_plays.h"
#include "rankings/tournaments/tournament.h"
#include "rewards/song_pack_reward.h"
#include "session/global_service.h"
#include "session/song_of_the_day.h"

namespace {

constexpr size_t kRewardBannerPlace = 5, kNativeAdPlace = 7;

// At that place, or at the nearest end.
void InsertBanner(FeedRows& rows, ItemSongType type, int place) {
  // Place -2 becomes 0, and place 50 in a list of 12 rows becomes 12, the end.
  const size_t at = std::min(size_t(std::max(place, 0)), rows.size());
  rows.insert(rows.begin() + ptrdiff_t(at), std::make_shared<DataItemSongList>(type));
}

void AddSongs(FeedRows& rows, const ConfigSongData::Songs& songs, bool isAll) {
  const SongOfTheDay& ofDay = *SongOfTheDay::Instance();
  const auto& today = ofDay.songOfTheDayID;
  // SIZE_MAX is a place that no list reaches, so without a song of the day, or under a filter,
  // addToday does nothing.
  const size_t place = today && isAll ? size_t(std::max(ofDay.sotdPosition, 0)) : SIZE_MAX;
  const auto addToday = [&] {
    // True just once for a song that is found, as its own row makes the list longer than place.
    // With place 2 it goes in after two songs. A place beyond the number of songs puts it nowhere.
    if (rows.size() != place || place >= songs.size()) return;
    // That of a live event may come from the content service.
    SongRow song = GlobalService::GetSongByID(today->first, today->second);
    if (!song) song = GlobalService::GetSongDataItemFromId(today->second, today->first);
    if (song) rows.push_back(song);
  };
  rows.reserve(songs.size() + 8);
  int number = 0;
  for (const ConfigSongData::Row& song : songs) {
    addToday();
    // The number counts every song of the table's list, even one left out below. indexInList is
    // the row at this moment; banners that are inserted later don't change it.
    song->SetIndexSong(++number);
    song->indexInList = int(rows.size());
    // The song of the day is passed over at its ordinary place, so that it can't stand in the
    // "All" list twice.
    if (!today || !ofDay.IsSongOfTheDay(song->qrdID, song->id)) rows.push_back(song);
  }
  // Still needed after the loop: if the song of the day came first of three and its place is 2,
  // the list reaches two rows only with the last song.
  addToday();
}

void AddChallengeBanner(FeedRows& rows, const std::vector<std::string>& tags) {
  for (size_t i = 0; i < rows.size(); ++i) {
    // The cast below holds only for rows of type SONG; banners are plain DataItemSongList.
    if (!rows[i] || rows[i]->typeData != ItemSongType::SONG) continue;
    const std::string tag = ToLower(static_cast<const ConfigSongDataItem&>(*rows[i]).typeSong);
    // Upper and lower case make no difference. The first match wins: a song in row 4 gets the
    // banner in row 5, and returning at once also ends the walk over the changed list.
    if (std::any_of(tags.begin(), tags.end(), [&](const std::string& one) { return ToLower(one) == tag; }))
      return InsertBanner(rows, ItemSongType::SongChallengePromoteBanner, int(i) + 1);
  }
}

// The player's own songs stand first; as long as there are none, the way to them comes after three others.
void AddOwnSongs(FeedRows& rows) {
  constexpr int kSongsBefore = 3;
  const LocalSongPackData& own = LocalSong::Instance().PackData();
  auto place = rows.begin();
  // With own songs nothing is skipped and place stays at the front. Otherwise only song rows
  // count, so banners in between don't use up the three; a shorter list ends at its end.
  for (int left = own.songDataItems.empty() ? kSongsBefore : 0; left > 0 && place != rows.end(); ++place) {
    if (*place && (*place)->typeData == ItemSongType::SONG) --left;
  }
  // Inserting can move the whole vector, so the iterator must be taken anew before the own songs
  // go in behind it.
  place = rows.insert(place, std::make_shared<DataItemSongList>(ItemSongType::LOCAL_SONG_PACK));
  if (own.isExpanded) rows.insert(place + 1, own.songDataItems.begin(), own.songDataItems.end());
}

}  // namespace

FeedRows MakeFeedRows(const std::string& filter) {
  FeedRows rows;
  const auto config = ConfigManager::Instance();
  const auto table = config->configSongData();
  if (!table) return rows;
  const bool isAll = filter == "All", isChild = !whoPlays().IsGrownUp();
  AddSongs(rows, table->GetSongListFilter2(filter), isAll);

  const auto features = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  // More than five rows are required, so the banner always has a song after it and never ends the
  // list.
  if (isAll && !isChild && rows.size() > kRewardBannerPlace && SongPackOffer::IsThere())
    InsertBanner(rows, ItemSongType::SongPackRewardBanner, kRewardBannerPlace);
  // Counted with the reward banner already in place. Unlike most banners, this one also appears
  // under a filter and for children.
  if (rows.size() > kNativeAdPlace && AdsHelperV2::CanShowNativeAds() && features->NativeAd.Config()->home)
    InsertBanner(rows, ItemSongType::NativeAdsSongCard, kNativeAdPlace);

  // These follow at the very end, in "All" without a check and otherwise only if the filter is
  // among their genres.
  for (const auto& song : config->listSongsofOtherCountry) {
    const std::vector<std::string>& genres = song->SongGenres();
    if (isAll || std::find(genres.begin(), genres.end(), filter) != genres.end()) rows.push_back(song);
  }
  if (!isAll || isChild) return rows;  // banners lead where a child has nothing

  if (features->NewSongsDiscovery.IsEnabled())
    InsertBanner(rows, ItemSongType::NewSongDiscoveryBanner,
                 features->NewSongsDiscovery.Config()->BannerPosition);
  if (features->ChallengePromoteConfig.IsEnabled() && AskedByHome().hasChallengeCard())
    AddChallengeBanner(rows, features->ChallengePromoteConfig.Config()->PositionBannerUnderTag);
  if (features->SeasonalUIConfig.IsEnabled()) {
    const auto season = features->SeasonalUIConfig.Config();
    if (season->SeasonalBannerConfig.EnableBanner)
      InsertBanner(rows, ItemSongType::SeasonalBanner, season->SeasonalBannerConfig.Position);
  }
  if (const std::optional<int> place = AskedByHome().promotionPlace())
    InsertBanner(rows, ItemSongType::CrossPromo, *place);
  // Both go to the front, so the later one stands higher: the tournament above the daily quest.
  // The player's own songs, if there are any, then go above both.
  if (AchivementInHomeItem::IsThere()) InsertBanner(rows, ItemSongType::DailyQuest, 0);
  if (Tournament::IsOpen()) InsertBanner(rows, ItemSongType::TOURNAMENT, 0);
  if (LocalSong::IsActiveLocalSong()) AddOwnSongs(rows);
  return rows;
}
