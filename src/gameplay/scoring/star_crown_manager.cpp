/*
 * Follows the tiles that are played or taken away and turns the marked ones into stars and crowns.
 * OnGameSetUp has to come first, as it clears the progress and settles which notes are markers.
 * After that OnTileDone counts passed markers in indexTrack, OnChangeTrack turns that number into
 * currentStar, and AddStar tells the counter, the quests and the listeners. A start from a
 * checkpoint goes around the markers and replays the awards one by one.
 */
#include "gameplay/scoring/star_crown_manager.h"

#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/tournament.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/run_news.h"

DESCRIBE(StarCrownManager) {
  field("field", &StarCrownManager::field).Required();
}

using Orvane::Utils::AnalyticsHelper;

namespace {

struct Events {
  Event<int, bool> starChange;
  Event<> tileRemoved, tileRemovedForSync;
};

constexpr int kStars = 3, kCrowns = 6;
using Points = std::array<int, kStars>;

// Even numbers mark a star's note.
bool IsMarker(const Cantrel::NoteData& note) {
  // Zero is even too, so it has to be ruled out on its own.
  return note.noteEvent > 0 && note.noteEvent % 2 == 0;
}

Points SharesOf(size_t notes) {
  const auto count = float(notes);
  // For 100 notes these are the places 30, 60 and 99, counted from 0. With very few notes, places
  // can coincide.
  return {int(count * 0.3f), int(count * 0.6f), int(notes) - 1};
}

// Marks the notes at these places, as far as they follow each other; answers where.
Points Mark(const Cantrel::NoteList& notes, const Points& places) {
  Points marked{};
  size_t next = 0;
  for (size_t i = 0; i < notes.size() && next < places.size(); ++i) {
    // Places have to rise, because the walk never goes back. Two notes give the places 0, 1 and 1:
    // the first two are marked with 2 and 4, and the third stays 0.
    if (int(i) != places[next]) continue;
    marked[next++] = int(i);
    notes[i]->noteEvent = 2 * int(next);
  }
  return marked;
}

Points MarkedByChart(const Cantrel::NoteList& notes) {
  Points marked{};
  size_t next = 0;
  // Only the first three markers are taken. If the chart has fewer, the rest stay 0, which makes
  // SetUpStarPoint mark the notes itself.
  for (size_t i = 0; i < notes.size() && next < marked.size(); ++i) {
    if (IsMarker(*notes[i])) marked[next++] = int(i);
  }
  return marked;
}

// The markers that a player with so many stars has passed: two crowns come in the second loop, the last one
// at the end of the third.
int TrackOf(int star) {
  return star <= kStars ? star : star < kCrowns ? star + 1 : 9;
}

}  // namespace

Event<int, bool>& StarCrownManager::onStarChange() {
  return PerRun<Events>().starChange;
}
Event<>& StarCrownManager::onTileRemoved() {
  return PerRun<Events>().tileRemoved;
}
Event<>& StarCrownManager::onTileRemovedForSync() {
  return PerRun<Events>().tileRemovedForSync;
}

void StarCrownManager::OnEnabled() {
  // This one comes from the start tile and so needs no field. Below, a shield hit and a passed red
  // tile count just like a tile that was played.
  TileStart::onStartInCheckPoint().Add(this, &StarCrownManager::OnStartFromCheckPoint);
  if (!field) return;
  field->OnTileHit_PointerDown.Add(this, &StarCrownManager::OnTileHit);
  field->OnShieldHit_Completed.Add(this, &StarCrownManager::OnTileHit);
  field->OnRedTilePassed.Add(this, &StarCrownManager::OnTileDone);
  field->OnRemoveTileForSync.Add(this, &StarCrownManager::OnRemoveTileForSync);
}

void StarCrownManager::OnDisabled() {
  TileStart::onStartInCheckPoint().Remove(this, &StarCrownManager::OnStartFromCheckPoint);
  if (!field) return;
  field->OnTileHit_PointerDown.Remove(this, &StarCrownManager::OnTileHit);
  field->OnShieldHit_Completed.Remove(this, &StarCrownManager::OnTileHit);
  field->OnRedTilePassed.Remove(this, &StarCrownManager::OnTileDone);
  field->OnRemoveTileForSync.Remove(this, &StarCrownManager::OnRemoveTileForSync);
}

void StarCrownManager::OnGameSetUp(const Cantrel::NoteList& notes, ConfigSongDataItem& song,
                                   float audioDuration) {
  currentStar = indexTrack = cacheIndextileRemove = 0;
  tileBefore = -1;
  SetUpStarPoint(notes, song, audioDuration);
}

void StarCrownManager::SetUpStarPoint(const Cantrel::NoteList& notes, ConfigSongDataItem& song,
                                      float audioDuration) {
  const std::vector<float>& sections = song.SongTrackClip();
  // Equal neighbouring times leave no section between them. The song's sections are then updated
  // from the audio length, and the notes are marked at fixed shares instead of by the chart.
  const bool isAuto = (sections.size() > 1 && sections[0] == sections[1]) ||
                      (sections.size() > 2 && sections[1] == sections[2]);
  if (isAuto) song.UpdateSongTrackClip(audioDuration);
  Points points = isAuto ? Mark(notes, SharesOf(notes.size())) : MarkedByChart(notes);
  // A place below 1 is a missing marker or one on the very first note. All marks are wiped before
  // new ones are set, so that leftovers of the chart can't count as extra markers.
  if (std::ranges::min(points) < 1) {
    for (const auto& note : notes) note->noteEvent = -1;
    points = Mark(notes, SharesOf(notes.size()));
  }

  // Slot 0 is left out, so that the index is the number of stars.
  std::copy(points.begin(), points.end(), pointToNextStar.begin() + 1);
  const int loop = points[2];
  if (PlayerDataService::Instance()->isTutorialDone()) {
    // Places count from 0, hence the added 1 and 2. With the places 30, 60 and 99 the crowns come
    // at 130, 199 and 299.
    pointToNextStar[4] = loop + points[0] + 1;
    pointToNextStar[5] = 2 * loop + 1;
    pointToNextStar[6] = 3 * loop + 2;
  } else {
    // Until the tutorial is done this slot repeats the end of the first loop, and the two after it
    // aren't written.
    pointToNextStar[4] = loop;
  }
}

void StarCrownManager::OnTileDone(TileBase& tile) {
  if (field && field->IsInTutorial()) return;
  onTileRemoved()();
  if (currentStar >= kCrowns) return;
  // Zero means that no marker is waiting. If the marker at 40 was taken away, tile 41 or any later
  // one earns its star, without the distance test below.
  if (cacheIndextileRemove >= 1 && tile.globalIndex > cacheIndextileRemove) {
    ++indexTrack;
    OnChangeTrack();
    cacheIndextileRemove = 0;
    return;
  }
  if (!IsMarker(*tile.noteData)) return;
  // With the last marker at 40, one at 45 is ignored and one at 46 counts. Either way it is the
  // one that the next is measured from.
  if (tile.globalIndex - tileBefore > MIN_NOTE_CHANGE_STAR) {
    ++indexTrack;
    // Marker 6 stands for the fifth award, so a player who already has five would only get it
    // again.
    if (currentStar == 5 && indexTrack == 6) return;
    OnChangeTrack();
  }
  tileBefore = tile.globalIndex;
}

void StarCrownManager::OnRemoveTileForSync(TileBase& tile) {
  onTileRemovedForSync()();
  if (IsMarker(*tile.noteData)) cacheIndextileRemove = tile.globalIndex;
}

void StarCrownManager::OnChangeTrack() {
  // Markers 1 to 4 add one each, while 6 and 9 set the count to five and six outright. The others
  // bring nothing and return without an award.
  if (indexTrack >= 1 && indexTrack <= 4) {
    ++currentStar;
  } else if (indexTrack == 6 || indexTrack == 9) {
    currentStar = indexTrack == 6 ? 5 : kCrowns;
  } else {
    return;
  }
  AddStar();
}

void StarCrownManager::CountQuests() const {
  const auto count = [](const char* quest) { runNews().countQuest(quest, 1); };
  // Reads currentStar, which must already be raised. The first star can count for three quests,
  // and the first crown counts for two.
  if (currentStar <= kStars) count("CollectStar");
  if (currentStar == 1) count("PlaySong");
  if (currentStar == 1 && songStarts().isPlayingANewSong) count("PlayNewSong");
  if (currentStar == 4) count("PlaySongCrown");
  if (currentStar > kStars) count("CollectCrown");
}

void StarCrownManager::CountForTournament() {
  if (Tournament::IsRunning()) ++Profile().crownsTournament;
}

void StarCrownManager::AddStar() {
  CountQuests();
  CountForTournament();
  // The counter is brought up to date before the listeners are told, so they find the same number
  // there.
  counter().star = currentStar;
  onStarChange()(currentStar, true);
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, currentStar));
  if (currentStar == kStars) {
    const std::shared_ptr<ConfigSongDataItem> song = GlobalService::Instance()->CurrentSongPlay();
    AnalyticsHelper::Instance().LogSongEndUnique3Starts(song, "normal");
    AnalyticsHelper::Instance().LogSongEnd3Stars(song, "normal");
    runNews().countQuest("ReachAny3Stars", 1);
  }
  if (currentStar == kCrowns) runNews().countQuest("ReachAny3Crowns", 1);
}

void StarCrownManager::UpdateStar(int star, bool manual) {
  // The marker count has to move along with the star, or the next marker would be counted from the
  // old progress. Quests, the tournament and analytics aren't touched.
  indexTrack = TrackOf(star);
  currentStar = counter().star = star;
  onStarChange()(star, manual);
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, star));
}

void StarCrownManager::OnStartFromCheckPoint(int star, int) {
  StartRoutine(ChangeStarWithStep(star));
}

Routine StarCrownManager::ChangeStarWithStep(int star) {
  if (currentStar == star) co_return;
  // Set before the first wait, so that a tile played during the steps counts on from here.
  indexTrack = TrackOf(star);
  co_await NextFrame();
  // For three stars AddStar runs with 1, 2 and 3, a tenth of a second apart, so each step counts
  // for the quests and reaches listeners as earned.
  for (int reached = 1; reached <= star; ++reached) {
    currentStar = reached;
    AddStar();
    co_await Seconds(0.1);
  }
}
