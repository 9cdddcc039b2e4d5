/*
 * Gathers songs to suggest in two separate ways: a playlist tied to the current song, fetched page
 * by page, and a list from a recommending service that is fed with the player's history. AskFor
 * starts either or both, depending on the experiments. Answers arrive in callbacks, and an error
 * is logged and ends that chain.
 */
#include "session/recommendations.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/player_data_service.h"
#include "session/session_questions.h"

Recommendations& recommendations() {
  return PerRun<Recommendations>();
}

void Recommendations::AskFor(const Song& song) {
  ABTestManager& tests = *ABTestManager::Instance();
  if (const KVBConfig& content = tests.ABTestKVB(); content.enable) {
    SQLiteService().ExecuteQuery("select count(*) from song_start", [&](const SQLiteResult& started) {
      // The play that is starting counts too: with a minimum of 3, two recorded starts are enough.
      if (started.GetIntValueInRow(0, 0) >= content.minSongStartForRecommend - 1 &&
          !PlayerDataService::Instance()->forceTutorial)
        FetchTollenRecommend(content.recommendAPI, content.limitRecentID);
    });
  }
  if (tests.ABRecommendPlaylist()) GetRecommendPlaylist(song);
}

void Recommendations::GetRecommendPlaylist(const Song& song) {
  // One deadline for all pages, set before the first request: asked at 100, no further page is
  // requested from 103 on.
  until_ = Time().GameTime() + limitQRDRequestTimeout;
  if (!song) return;
  const auto hasList = [](const ConfigSongDataItem& row) {
    return !Trim(row.reco_playlist_global_v1.value_or("")).empty();
  };
  if (hasList(*song)) return FetchRecommended(song);
  const auto take = [this, song, hasList](const std::string& error, const std::vector<SongRow>& found) {
    if (!error.empty()) return LogError(error);
    if (found.empty()) return;
    // The found value is kept on the song itself, so the next call for it can skip this lookup.
    song->reco_playlist_global_v1 = found.front()->reco_playlist_global_v1;
    if (hasList(*song)) FetchRecommended(song);
  };
  AskedBySession().fetchSong(song->qrdID, take);
}

// Page after page, as long as the player is likely to wait.
void Recommendations::FetchRecommended(const SongRow& song) {
  const auto take = [this, song](const std::string& error, bool hasMore) {
    if (!error.empty()) return LogError(error);
    // The time is checked only between pages; a request that is already out is not cut short.
    if (hasMore && Time().GameTime() < until_) FetchRecommended(song);
  };
  AskedBySession().fetchRecommended(song, take);
}

void Recommendations::FetchTollenRecommend(const std::string& tollenApi, int limit) {
  // Cleared first, so that a failed request leaves an empty list and not the songs of an earlier
  // one.
  tollenRecommends.clear();
  std::vector<std::string> played;
  for (const SongHistoryData& song : Profile().ListSongPlayed()) {
    if (int(played.size()) >= limit) break;
    // Blank ids don't use up the limit. With a limit of 2, the history a, blank, b, c gives a, b,
    // which is sent as b, a.
    if (!Trim(song.qrdID).empty()) played.push_back(song.qrdID);
  }
  std::reverse(played.begin(), played.end());
  const auto takeSongs = [this](const std::string& error, const std::vector<SongRow>& songs) {
    if (!error.empty()) return LogError(error);
    tollenRecommends = songs;
  };
  constexpr int kPage = 100;
  const auto takeIds = [takeSongs](const std::vector<std::string>& ids) {
    AskedBySession().fetchSongs(ids, kPage, takeSongs);
  };
  AskedBySession().recommend(tollenApi, played, takeIds);
}
