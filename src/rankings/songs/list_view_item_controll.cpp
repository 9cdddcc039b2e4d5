/*
 * Fills one list view with ranking rows of several kinds, or shows a waiting, empty or failed sign
 * in its place. The public overloads each pick a row template and a way to fill it, and leave the
 * rest to Init. Whatever is shown passes through ShowOnly, so list and signs don't appear
 * together.
 */
#include "rankings/songs/list_view_item_controll.h"

DESCRIBE(ListViewItemControll) {
  field("mLoopListView", &ListViewItemControll::mLoopListView).Required();
  field("waiting", &ListViewItemControll::waiting).Required();
  field("empty", &ListViewItemControll::empty).Required();
  field("failed", &ListViewItemControll::failed).Required();
  method("TryAgain", &ListViewItemControll::TryAgain);
}

void ListViewItemControll::ShowOnly(const Ref<SceneObject>& shown) {
  // Sets all four in turn, so exactly the given one is left active, whatever was shown before.
  for (const Ref<SceneObject>& one : {Ref(mLoopListView->object()), waiting, empty, failed})
    one->SetActive(one == shown);
}

void ListViewItemControll::ShowState(StateRequestServer state) {
  // DONE means empty here, because a list with rows doesn't come this way. Both WAIT_FOR_START and
  // PROGRESS show the waiting sign.
  ShowOnly(state == StateRequestServer::ERROR ? failed : state == StateRequestServer::DONE ? empty : waiting);
}

template <class Row, class T, class Fill>
void ListViewItemControll::Init(const char* pattern, std::vector<T> rows, Fill fill) {
  if (rows.empty()) return ShowState(StateRequestServer::DONE);
  ShowOnly(mLoopListView->object());
  // Counted before the rows are moved: within the call below the order of the arguments isn't
  // fixed, and a moved vector may already be empty.
  const int count = int(rows.size());
  // The function owns the rows, as the view can ask for them long after Init has returned.
  mLoopListView->Show(count, [this, pattern, fill, rows = std::move(rows)](int index) {
    SceneObject& row = mLoopListView->Take(pattern);
    // Indexes start at 0 and places at 1, so the first row gets 1.
    fill(*row.Get<Row>(), rows[size_t(index)], index + 1);
    return &row;
  });
}

namespace {
// These names must match the row templates that the list view knows.
constexpr const char *kCrownRow = "meGlobalRanking", *kSongRow = "itemSongRanking";
using CrownRow = GlobalLeaderBoardItem_UI;
using SongBoardRow = LevelRankingSongItemView_UI;
}  // namespace

void ListViewItemControll::InitData(std::vector<GlobalRankingPlayer> rows) {
  Init<CrownRow>(kCrownRow, std::move(rows),
                 [](CrownRow& row, const auto& player, int place) { row.InitUI(place, player); });
}
void ListViewItemControll::InitData(std::vector<OnePlayerRankingData> rows) {
  Init<CrownRow>(kCrownRow, std::move(rows),
                 [](CrownRow& row, const auto& player, int place) { row.InitUI(place, player); });
}
void ListViewItemControll::InitSongData(std::vector<UserGlobalBySong> rows) {
  // The place by index is ignored here; the row gets only the player's record.
  Init<SongBoardRow>(kSongRow, std::move(rows),
                     [](SongBoardRow& row, const auto& player, int) { row.InitUIGlobal(player); });
}
void ListViewItemControll::InitSongData(std::vector<InfoPlayerInSong> rows) {
  Init<SongBoardRow>(kSongRow, std::move(rows),
                     [](SongBoardRow& row, const auto& player, int place) { row.InitUI(player, place); });
}
void ListViewItemControll::InitSongData(std::vector<RankRow::Facts> rows) {
  // Likewise without the index, so whatever place is to be shown must already be in the facts.
  Init<SongBoardRow>(kSongRow, std::move(rows),
                     [](SongBoardRow& row, const auto& facts, int) { row.Show(facts); });
}
