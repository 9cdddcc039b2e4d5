// Where a song is started from, what goes with it, and how some things are shown.
#include <cstdio>
#include <numeric>

#include "base/bus/message_bus.h"
#include "base/logging/log_v2.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/files/resources.h"
#include "engine/scene/scenes.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/session_questions.h"

// ---- Locations

namespace {

constexpr size_t kLoadingIcons = 30, kShownLoadingIcons = 5;

// "({0}){1}." with the name as analytics writes names.
std::string Step(int pos, std::string_view name) {
  std::string text = ToLower(name);
  std::replace(text.begin(), text.end(), ' ', '_');
  return "(" + std::to_string(pos) + ")" + text + ".";
}

// The order of the checks matters: a quick match is reported as such whoever owns the room, and
// the place counts only for the owner of a custom match, where -1 stands for a random song.
std::string BattleLocation(int place) {
  const std::optional<BattleRoom> room = AskedBySession().battleRoom();
  if (!room) return "";
  if (room->isQuickMatch) return "battle_mode.(1)quick_match.(0)_random.0";
  if (!room->isOwner) return "battle_mode.(2)custom_match.(0)_na.0";
  if (place == -1) return "battle_mode.(2)custom_match.(0)_random.0";
  return "battle_mode.(2)custom_match." + std::to_string(place);
}

}  // namespace

// Row, subcategory and position are replaced together, so a location never mixes an old row with a
// new subcategory.
void GlobalService::SetDiscoverySubLoc(std::optional<DiscoveryRow> row, std::string sub, int pos) {
  disModel_ = std::move(row);
  subCatName_ = std::move(sub);
  subPos_ = pos;
}

void GlobalService::ResetDiscoveryCache() {
  SetDiscoverySubLoc({}, "", 0);
  discoverySeeAllClicked = false;
  suggestStack_.clear();
  // Announced last, when the cached path is already empty for whoever reads it in response.
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
}

void GlobalService::AddSuggestionItem(std::string_view name, int pos) {
  suggestStack_.push_back(Step(pos, name));
}
void GlobalService::RemoveSuggestionItem() {
  // Going back with nothing on the stack is allowed and does nothing.
  if (!suggestStack_.empty()) suggestStack_.pop_back();
}

bool GlobalService::IsShowingDiscoveryList() const {
  const auto player = PlayerDataService::Instance();
  // Any one trace is enough: a chosen subcategory position, or a song, grid or stack that the
  // player data holds as a backup.
  return subPos_ > 0 || player->BackupSong || !player->BackupGrid.IsEmpty() || !player->BackUpStack.empty();
}

// Builds the location text for analytics from where the player is now. The reward popup and the
// result screen are tested first, since they win over the scene type. The caller's own location is
// used only for scene types without a case here, and an empty one gives an empty text.
std::string GlobalService::GetDetailSongLoc(int tempPos, const std::string& location) const {
  const std::string place = std::to_string(tempPos);
  if (isInRewardScreen && SV_Root::IsInstanceValid() &&
      SV_Root::Instance()->CurrentPopup() == GetName(Scenes::RewardSongPopup2))
    return "is_reward_screen." + place;
  if (Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI) return "result." + place;
  switch (ConfigManager::Instance()->CurrentSceneType()) {
    case MergeSceneType::SEARCH:
    case MergeSceneType::DISCOVERY:
      return DiscoveryLocation(place);
    case MergeSceneType::HOME:
      return "home." + place;
    case MergeSceneType::ONLINE:
      return BattleLocation(tempPos);
    default:
      return location.empty() ? "" : location + "." + place;
  }
}

// Puts the path together from the parts set by SetDiscoverySubLoc and AddSuggestionItem. Row 2
// "Hot Songs", subcategory 1 "New Pop", one suggestion 3 "Jazz" and place 5 give
// "discovery.(2)hot_songs.(1)new_pop.(3)jazz.5".
std::string GlobalService::DiscoveryLocation(const std::string& place) const {
  if (!disModel_) return "";
  std::string way = "discovery." + Step(disModel_->pos, disModel_->name);
  if (discoverySeeAllClicked) way += "(0)see_all.";
  if (!subCatName_.empty()) {
    way += Step(subPos_, subCatName_);
    // Of several suggestions only the last is named; this marker tells that others came before it.
    // Without a subcategory, suggestions are left out altogether.
    if (suggestStack_.size() > 1) way += "(0)_multi_suggested.";
    if (!suggestStack_.empty()) way += suggestStack_.back();
  }
  return way + place;
}

// ---- Songs and files

void GlobalService::CheckCachedData(const std::string& fileName, int version, std::string& dataURL,
                                    bool& isLocal) {
  isLocal = FindSongFile(kCachedSongs, fileName, version, dataURL);
}

void GlobalService::LoadGenreData() {
  const Ref<TextAsset> list = LoadResource<TextAsset>("genre_config");
  // A missing or unreadable list ends here, before the shuffle.
  if (!list || !ReadJsonText(list->text, genreData)) return;
  Dice().Shuffle(genreData);
}

// Whether an ad may follow a lost song. A missing type counts as "fs" and a missing interval as 15
// seconds. The elapsed time is cut to whole seconds and must exceed the interval, so with 15 the
// ad is possible from 16 seconds on.
bool GlobalService::isShowFSAdsEndGameMode() const {
  constexpr int kInterval = 15;  // seconds
  const Json ad = ConfigManager::Instance()->configsFrb->ad_song_fail.ToJson();
  return ad["enable"].AsBool() && ad["type"].AsText("fs") == "fs" &&
         int64_t(Time().LocalNow().SecondsSince(lastTimeShowedFSRevive)) >
             ad["interval_end"].AsInt(kInterval);
}

// ---- Recommendations

void GlobalService::GetRecommendPlaylist() {
  // Real time here, and FetchRecommended must compare with the same clock.
  recommendUntil_ = Time().RealTime() + limitQRDRequestTimeout;
  const SongRow song = CurrentSongPlay();
  if (!song) return;
  const auto hasList = [](const ConfigSongDataItem& row) {
    return !Trim(row.reco_playlist_global_v1.value_or("")).empty();
  };
  // A song that already carries its list goes straight to the pages; otherwise its row is fetched
  // first to get it.
  if (hasList(*song)) return FetchRecommended(song);
  const auto take = [self = Ref<GlobalService>(this), song, hasList](const std::string& error,
                                                                     const std::vector<SongRow>& found) {
    if (!error.empty()) return LogV2::LogError(error);
    // The answer can come late, so the service is checked before it is used; an empty answer ends
    // the search quietly.
    if (!self || found.empty()) return;
    song->reco_playlist_global_v1 = found.front()->reco_playlist_global_v1;
    if (hasList(*song)) self->FetchRecommended(song);
  };
  AskedBySession().fetchSong(song->qrdID, take);
}

// Page after page, as long as the player is likely to wait.
void GlobalService::FetchRecommended(const SongRow& song) {
  const auto take = [self = Ref<GlobalService>(this), song](const std::string& error, bool hasMore) {
    if (!error.empty()) return LogV2::LogError(error);
    // Each page asks for the next from its own callback, so requests run one after another until
    // there are no more, one fails or the deadline has passed.
    if (self && hasMore && Time().RealTime() < self->recommendUntil_) self->FetchRecommended(song);
  };
  AskedBySession().fetchRecommended(song, take);
}

void GlobalService::FetchTollenRecommend(const std::string& tollenApi, int limit) {
  // The old suggestions go at once, not when the new ones arrive, so readers see an empty list in
  // between.
  tollenRecommends.clear();
  std::vector<std::string> played;
  for (const SongHistoryData& song : PlayerDataService::Instance()->GetPlayerData().ListSongPlayed()) {
    // Counts the ids collected, not the entries looked at, since entries with a blank id are
    // skipped.
    if (int(played.size()) >= limit) break;
    if (!Trim(song.qrdID).empty()) played.push_back(song.qrdID);
  }
  // The entries are picked from the front of the history but sent in the opposite order.
  std::reverse(played.begin(), played.end());
  const auto takeSongs = [self = Ref<GlobalService>(this)](const std::string& error,
                                                           const std::vector<SongRow>& songs) {
    if (!error.empty()) return LogV2::LogError(error);
    if (self) self->tollenRecommends = songs;
  };
  constexpr int kPage = 100;
  // The service answers with ids only; a second request turns them into songs, and takeSongs
  // stores those.
  const auto takeIds = [takeSongs](const std::vector<std::string>& ids) {
    AskedBySession().fetchSongs(ids, kPage, takeSongs);
  };
  AskedBySession().recommend(tollenApi, played, takeIds);
}

// ---- Display

bool GlobalService::IsLargeScreenDevice() {
  const Vec2 screen = ScreenSize();
  // Pixels divided by dots per inch give the diagonal in inches. The shape is tested as well, so a
  // screen under the threshold still counts as large from a ratio of 0.6.
  return std::hypot(screen.x, screen.y) / DotsPerInch() >= TabletScreenSizeThreshold ||
         screen.x / screen.y >= 0.6f;
}
float GlobalService::GetScaleOptimizedForPortrait() {
  const Vec2 screen = ScreenSize();
  // The distance from 9:16 is taken off 1: a ratio of 0.75 gives 0.8125.
  return 1 - std::abs(0.5625f - screen.x / screen.y);
}

std::string GlobalService::GetTimeText(double seconds) {
  const auto whole = int64_t(std::abs(seconds));
  const int64_t days = whole / 86400;
  char text[48];
  // Hours are taken modulo 24 because whole days are put in front: 86400 seconds read 1:00:00:00.
  std::snprintf(text, sizeof(text), "%02d:%02d:%02d", int(whole / 3600 % 24), int(whole / 60 % 60),
                int(whole % 60));
  return days > 0 ? std::to_string(days) + ":" + text : text;
}

std::string GlobalService::InterpolateRankToString(int rank) {
  // Up to 200 the rank itself is shown; above that, a percentage.
  if (rank <= 200) return std::to_string(rank);
  // From a rank on, over so many ranks, the percentage climbs by a share from its start.
  constexpr struct {
    int last, from, over;
    float share;
    int start;
  } kSteps[] = {{1100, 1000, 100, 0.1f, 0},
                {1500, 1100, 400, 0.15f, 10},
                {2000, 1500, 500, 0.25f, 15},
                {8000, 2000, 6000, 0.95f, 25}};
  constexpr int kHighest = 95;
  int percent = kHighest;
  for (const auto& step : kSteps) {
    // The rows go by rising last rank, so the first one that isn't passed is the right one. A rank
    // above 8000 matches none and keeps 95.
    if (rank > step.last) continue;
    percent = int(std::floor(float(rank - step.from) / float(step.over) * step.share * 100)) + step.start;
    break;
  }
  // The clamp works at both ends: rank 500 comes out negative and shows 0%, while rank 8000 would
  // go beyond 95 and is held there.
  return "TOP " + std::to_string(std::clamp(percent, 0, kHighest)) + "%";
}

// Shuffles the numbers 1 to 30 and keeps the first five, so no icon comes twice.
void GlobalService::RandomLoadingIcon() {
  listLoadingIconId_.resize(kLoadingIcons);
  std::iota(listLoadingIconId_.begin(), listLoadingIconId_.end(), 1);
  Dice().Shuffle(listLoadingIconId_);
  listLoadingIconId_.resize(kShownLoadingIcons);
}
void GlobalService::CheckRandomLoadingIcon() {
  // Draws only when there is no choice yet; an existing one stays until RandomLoadingIcon is
  // called directly.
  if (listLoadingIconId_.empty()) RandomLoadingIcon();
}
int GlobalService::GetLoadingIcon(int pos) const {
  // Positions outside the list, or any position before the first draw, get icon 1.
  return pos >= 0 && pos < int(listLoadingIconId_.size()) ? listLoadingIconId_[size_t(pos)] : 1;
}
