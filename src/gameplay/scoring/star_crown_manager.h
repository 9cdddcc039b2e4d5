#pragma once

#include <array>

#include "gameplay/tiles/tile_base.h"

class ConfigSongDataItem;

// Awards the stars of a song's first loop and the crowns of the next two. They are earned at three marked
// notes of the loop, not by points.
class StarCrownManager : public Cantrel::SingletonMono<StarCrownManager> {
  DESCRIBED;

 public:
  static constexpr int MIN_NOTE_CHANGE_STAR = 5;  // tiles closer than that are one marker

  static Event<int, bool>& onStarChange();  // the count, and whether it was earned by play
  static Event<>& onTileRemoved();          // a tile counts; comes before the star that it brings
  static Event<>& onTileRemovedForSync();   // a tile is gone without being played

  Ref<GamePlayCore> field;
  std::array<int, 7> pointToNextStar{};  // tiles played at each star and crown
  int currentStar = 0;                   // 1 to 3 are stars, 4 to 6 crowns

  // For a new play. Marks the notes at which its stars are earned, where the chart doesn't.
  void OnGameSetUp(const Cantrel::NoteList& notes, ConfigSongDataItem& song, float audioDuration);
  void UpdateStar(int star, bool manual);  // without earning it

  void OnCreated() override { Instance(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetUpStarPoint(const Cantrel::NoteList& notes, ConfigSongDataItem& song, float audioDuration);
  void OnTileHit(TileBase& tile, Vec3) { OnTileDone(tile); }
  void OnTileDone(TileBase& tile);
  void OnRemoveTileForSync(TileBase& tile);
  void OnStartFromCheckPoint(int star, int score);
  Routine ChangeStarWithStep(int star);
  void OnChangeTrack();
  void AddStar();
  void CountQuests() const;
  static void CountForTournament();

  int cacheIndextileRemove = 0;  // a marked tile that was taken away; the next touch earns its star
  int indexTrack = 0;            // markers passed, over all loops
  int tileBefore = -1;           // the last marked tile
};
