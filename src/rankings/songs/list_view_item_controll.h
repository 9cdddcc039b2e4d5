#pragma once

#include "engine/ui/recycling_list.h"
#include "rankings/songs/level_ranking_service.h"
#include "rankings/songs/rank_row.h"

enum class LDTabType : int32_t { FRIENDS = 0, GLOBAL = 1 };

// The rows of a board, and what stands in their place: that they are on their way, that there are none, or
// what went wrong, with "Try again".
class ListViewItemControll : public Component {
 public:
  Ref<RecyclingList> mLoopListView;
  Ref<SceneObject> waiting, empty, failed;
  Event<> again;

  void InitData(std::vector<GlobalRankingPlayer> rows);
  void InitData(std::vector<OnePlayerRankingData> rows);
  void InitSongData(std::vector<UserGlobalBySong> rows);
  void InitSongData(std::vector<InfoPlayerInSong> rows);
  void InitSongData(std::vector<RankRow::Facts> rows);
  // In place of the rows, while there are none.
  void ShowState(StateRequestServer state);
  void Clear() { ShowOnly({}); }
  void TryAgain() { again(); }

 private:
  template <class Row, class T, class Fill>
  void Init(const char* pattern, std::vector<T> rows, Fill fill);
  void ShowOnly(const Ref<SceneObject>& shown);
};
