/*
 * Chooses two songs, records them as played, sets the flags of a finished tutorial and sends the
 * events that belong to that way. ChooseSongs comes first and decides whether anything happens at
 * all, so a refusal leaves no half-changed player. SkipTutNoMainMenu does the work on the data,
 * and Skip adds the closing of the views and the change of scene. A flag kept for the run tells
 * the profile's code that the tutorial was skipped.
 */
#include "devtools/panel/skip_tutorial.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/tutorial_flow_config.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Params;

namespace {

constexpr size_t kFirstSongs = 10;  // of the list

struct SkippedTutorial {
  bool isSkipped = false;
};

// Hands the profile's code a function to ask, so that it needs no knowledge of this class. The
// flag is read at each question, not now.
[[maybe_unused]] const bool toldToProfile = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().isTutorialSkipped = [] { return SkipTutorial::isSkipped(); };
});

std::vector<SongRow> FirstSongs() {
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) return {};
  // Cut to the table's size: a table of 4 songs gives 4, one of 200 gives 10.
  return {table->records.begin(),
          table->records.begin() + ptrdiff_t(std::min(kFirstSongs, table->records.size()))};
}

SongRow OneOf(const std::vector<SongRow>& songs) {
  // Answered before the dice are thrown, since an empty list has no index to draw.
  return songs.empty() ? nullptr : songs[size_t(Dice().Range(0, int(songs.size())))];
}

// The song that the player began with, else one of those that the lessons have. Without a table of their own
// they begin with the list's first.
SongRow FindFirst() {
  const ConfigManager& tables = *ConfigManager::Instance();
  const auto& played = Profile().SyncLocalData().songFirstPlayed;
  if (!played.empty() && tables.configSongData()) {
    if (const SongRow known = tables.configSongData()->GetSongDataItemById(played.front())) return known;
  }
  const auto taught = tables.configTutorialSongData;
  if (taught && !taught->records.empty()) {
    std::vector<SongRow> found;
    for (const SongRow& row : taught->records) {
      // Rows that can't be looked up by their id are dropped. If none is left the result is null,
      // and the list's first song isn't tried.
      if (const SongRow song = taught->GetSongDataItemById(row->id)) found.push_back(song);
    }
    return OneOf(found);
  }
  const std::vector<SongRow> first = FirstSongs();
  return first.empty() ? nullptr : first.front();
}

SkipTutorial::Songs ChooseSongs() {
  const SongRow first = FindFirst();
  std::vector<SongRow> others = FirstSongs();
  // The second song must differ from the first in its id and also in its qrdID, but two empty
  // qrdIDs don't count as the same. Without a first song every other is removed, so both places
  // come back null.
  std::erase_if(others, [&](const SongRow& song) {
    return !first || song->id == first->id || (!song->qrdID.empty() && song->qrdID == first->qrdID);
  });
  return {first, OneOf(others)};
}

void RecordSong(const ConfigSongDataItem& song, int stars, int score) {
  PlayerDataService& player = *PlayerDataService::Instance();
  PlayerDataModel& profile = Profile();
  profile.UpdateSongDataScore(song.id, 0, stars, score, true, song.qrdID);
  if (!song.qrdID.empty()) profile.SyncLocalData().songFirstPlayed.push_back(song.qrdID);
  player.AddSongPlayed(song.id, song.qrdID);
  // Saved for each song at once, so the first is stored before the second is recorded.
  player.ForceSave(true);
}

// Sends one event and then stores its count under the same name. Without a song the parameters
// hold the count alone.
void Send(const char* event, int count, const ConfigSongDataItem* song, bool withName = true) {
  Params params;
  if (song) {
    params.push_back({"song_id", song->id});
    params.push_back({"song_qrd_id", song->qrdID});
    if (withName) params.push_back({"song_name", song->songName});
  }
  params.push_back({"accumulated_count", count});
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, std::move(params));
  AnalyticsHelper::Instance().SetAccummulatedCount(event, count);
}

}  // namespace

// Counts differ by block. The first four events are numbered 1 to 4 in their order, while the
// events for the two songs carry the song's place, 1 or 2. The impressions run from 1 up to the
// number of first songs, at most 10, and the remaining events are sent once with 1.
void EventForSkipTutorial::MakeUpEvents(const SkipTutorial::Songs& unlockedSongs) {
  int count = 0;
  if (unlockedSongs[0]) {
    for (const char* event : {"me_start", "me_result", "unique_song_end", "song_end"})
      Send(event, ++count, unlockedSongs[0].get());
  }
  count = 0;
  for (const SongRow& song : unlockedSongs) {
    // Raised before the check, so that the second song keeps its 2 even if the first is missing.
    ++count;
    if (!song) continue;
    for (const char* event :
         {"song_unlock", "song_click", "song_ap", "unique_song_start", "song_start", "song_result"})
      Send(event, count, song.get());
  }
  count = 0;
  for (const SongRow& song : FirstSongs()) Send("song_impression", ++count, song.get(), false);
  for (const char* event :
       {"demographic_survey", "FN_demographic_survey_end", "FN_Tutorial_Play_Click", "FN_Song_15s",
        "FN_Song_30s", "FN_Song_45s", "FN_Song_60s", "FN_Song_End_Tutorial", "home_first_click",
        "event_tutorial_preview_button_shown", "event_tutorial_home_button_shown"})
    Send(event, 1, nullptr);
}

// Gives a reference into the state of the run, so the same call serves for reading and for
// setting. It isn't stored in the preferences.
bool& SkipTutorial::isSkipped() {
  return PerRun<SkippedTutorial>().isSkipped;
}

bool SkipTutorial::SkipTutNoMainMenu() {
  const Songs songs = ChooseSongs();
  // Everything below changes the player, so both songs have to be there before the first write.
  if (!songs[0] || !songs[1]) return false;
  preferences().SetInt(PreferenceKey::kIsSurveyDone, 1);
  // The first song counts as finished, with 3 stars and a score of 300; the second is recorded
  // with none of either.
  RecordSong(*songs[0], 3, 300);
  RecordSong(*songs[1], 0, 0);

  auto& flow = ConfigManager::Instance()->configsFrb->TutorialFlow.As<TutorialFlowConfig>();
  flow.newSong1m = flow.freeRecmd = flow.genreSelect = false;
  flow.skipTutorial = true;
  PlayerDataService& player = *PlayerDataService::Instance();
  player.SetIsTutorialDone(true);
  preferences().SetInt(PreferenceKey::kIsNewUser, 2);
  preferences().Save();
  // Comes after the songs, the flow and the finished tutorial are set, since it arranges by the
  // player's data.
  player.ArrangeSongBasedOnData();
  EventForSkipTutorial::MakeUpEvents(songs);
  isSkipped() = true;
  return true;
}

// The data is changed first and the views are closed only if that worked, so after a refusal the
// panel is still there to show the answer.
bool SkipTutorial::Skip() {
  if (!SkipTutNoMainMenu()) return false;
  using quillet::sv2::TypeView;
  for (const TypeView layer : {TypeView::SCREEN, TypeView::POPUP, TypeView::OVERLAY})
    SV_Root::Instance()->CloseAllView(layer);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  return true;
}
