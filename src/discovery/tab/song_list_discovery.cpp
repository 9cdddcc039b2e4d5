/*
 * Shows an opened list of songs and lets it grow with pages from the content service. InitSongs
 * takes the list and resets the paging, ShowSongs counts the rows, and OnGetItemByIndex builds
 * them: an album card if forSale is set, the songs, and a last row while more_ isn't None. Drawing
 * that last row asks for a page, and OnPage adds its songs and draws again. GetBackupSongList and
 * RefreshKept serve to keep a list with its place and to bring it up to date.
 */
#include "discovery/tab/song_list_discovery.h"

#include "bridge/qrd_helper.h"
#include "cards/song_card_ugui.h"
#include "cards/songs_of_rows.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "discovery/packs/song_pack_ugui.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"
#include "session/song_lock.h"

DESCRIBE(SongListDiscovery) {
  base<BaseListDiscovery>();
  field("list", &SongListDiscovery::list).Required();
  field("noItemObj", &SongListDiscovery::noItemObj).Required();
  method("OnTryAgain", &SongListDiscovery::OnTryAgain);
}

namespace {

constexpr int kSongsOfPage = 20;

// The content service has a list of its own for it.
bool HasCollection(const BackupSongListDiscovery& songs) {
  using Kind = BackupSongListDiscovery::Kind;
  // A genre does without an id, since AskForPage can search by its name; artists and albums need
  // one that isn't blank.
  const bool hasId = !Trim(songs.qrdID).empty();
  return songs.typePlayed == Kind::kGenre ||
         (hasId && (songs.typePlayed == Kind::kArtist || songs.typePlayed == Kind::kAlbum));
}

}  // namespace

void SongListDiscovery::OnEnabled() {
  list->idOf = [this](int index) {
    // With a card for sale, index 0 is the card and index 1 the first song. Without it, the last
    // row after 20 songs has id 20; once a page has come, row 20 takes the id of its song.
    const int song = index - (songs_.forSale ? 1 : 0);
    // What stands below the songs makes room for the next ones: it doesn't take the player along to their
    // end.
    const bool isSong = song >= 0 && size_t(song) < songs_.data.size();
    return isSong ? std::hash<SongRow>()(songs_.data[size_t(song)]) : size_t(index);
  };
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &SongListDiscovery::OnSynced);
}

void SongListDiscovery::OnSynced(Message&) {
  RefreshKept(songs_);
  ShowTitle();
  ShowSongs(true);
}

void SongListDiscovery::ShowTitle() {
  if (songs_.description.empty()) SetTitle(songs_.title, songs_.played, songs_.total, true);
  else SetTitleAndDescription(songs_.title, songs_.description);
}

void SongListDiscovery::InitSongs(BackupSongListDiscovery songs) {
  object().SetActive(true);
  // A row with a number below 0 stands for that album. The first one is the list's own.
  if (!songs.data.empty() && songs.data.front()->packid < 0) songs.data.erase(songs.data.begin());
  songs_ = std::move(songs);
  ShowTitle();
  // An answer meant for the list shown before carries the old number and is dropped, so a new
  // request may start though an earlier one is still out.
  ++opened_;
  nextPage_.clear();
  isAsked_ = false;
  const bool hasMore =
      HasCollection(songs_) && QRDHelper::IsSetUp() && !ABTestManager::Instance()->IsInKidMode();
  more_ = hasMore ? More::Comes : More::None;
  ShowSongs(false);
  if (songs_.pos.x > 0 || songs_.pos.y > 0) list->MoveTo(int(songs_.pos.x), songs_.pos.y);
}

void SongListDiscovery::ShowSongs(bool keepPosition) {
  noItemObj->SetActive(songs_.data.empty() && more_ == More::None);
  // 20 songs with a card for sale and a last row make 22. OnGetItemByIndex has to split the index
  // the same way.
  const int count = int(songs_.data.size()) + (songs_.forSale ? 1 : 0) + (more_ == More::None ? 0 : 1);
  list->Show(
      count, [this](int index) { return OnGetItemByIndex(index); }, keepPosition);
}

// ---- The content service

void SongListDiscovery::AskForPage() {
  if (std::exchange(isAsked_, true)) return;
  const auto take = [self = Ref(this), opened = opened_](const SongPage& page) {
    if (self && self->opened_ == opened) self->OnPage(page);
  };
  // Pages that came for an earlier look don't come again.
  const auto takeAll = [take, id = songs_.qrdID](SongPage page) {
    // The page is swapped for all songs kept of this playlist, so it can repeat songs that are
    // already shown; OnPage leaves those out.
    page.songs = QRDHelper::Instance()->CachePlaylists[id].songs;
    take(page);
  };
  const auto ask = [this, take, takeAll] {
    using Kind = BackupSongListDiscovery::Kind;
    QRDHelper& content = *QRDHelper::Instance();
    if (songs_.typePlayed == Kind::kGenre && Trim(songs_.qrdID).empty())
      content.SearchByGenre(songs_.genre, nextPage_, take);
    else if (songs_.typePlayed == Kind::kArtist) content.GetSongsByArtistId(songs_.qrdID, kSongsOfPage, take);
    else content.GetSongByPlaylist(songs_.qrdID, kSongsOfPage, takeAll);
  };
  // The last row asks while the list is still building its rows. Put off like this, an answer that
  // comes at once can't call Show from inside Show.
  CallLater(0, ask, {.owner = this});
}

// Each song stands where it came first.
void SongListDiscovery::OnPage(const SongPage& page) {
  // Freed before ShowSongs, which may draw the last row again and ask for the next page at once.
  isAsked_ = false;
  more_ = !page.error.empty() ? More::Failed : page.next.empty() ? More::None : More::Comes;
  nextPage_ = page.next;
  std::unordered_set<std::string> known;
  for (const SongRow& song : songs_.data) known.insert(song->GetCorrectSongId());
  for (const SongRow& song : page.songs) {
    // The insert succeeds for a new song alone, which also catches repeats within the page: A, B
    // and a page of B, C, C give A, B, C.
    if (known.insert(song->GetCorrectSongId()).second) songs_.data.push_back(song);
  }
  if (songs_.typePlayed != BackupSongListDiscovery::kGenre) songs_.total = int(songs_.data.size());
  ShowTitle();
  ShowSongs(true);
}

void SongListDiscovery::OnTryAgain() {
  // Sends no request itself: the last row does so when it is drawn as MoreComes.
  more_ = More::Comes;
  ShowSongs(true);
}

// ---- Rows

SceneObject* SongListDiscovery::OnGetItemByIndex(int index) {
  // With a card for sale the index is lowered past it, so 1 becomes 0, the first song. Without one
  // it stays as it is.
  if (songs_.forSale && index-- == 0) return ShowAlbumCard(songs_.forSale, true);
  if (size_t(index) == songs_.data.size()) {
    if (more_ == More::Comes) AskForPage();
    return &list->Take(more_ == More::Comes ? "MoreComes" : "MoreFailed");
  }
  const SongRow& song = songs_.data[size_t(index)];
  if (song->packid >= 0) return &Orvane::Cantrels::ShowSongCard(*list, song, index, "discovery");
  const auto& albums = ConfigManager::Instance()->configSongPack;
  const auto album = albums ? albums->GetPackById(-song->packid) : nullptr;
  return album ? ShowAlbumCard(album, false) : nullptr;
}

SceneObject* SongListDiscovery::ShowAlbumCard(const std::shared_ptr<ConfigSongPackItem>& album,
                                              bool isFixed) {
  SceneObject& view = list->Take("ItemSongPack");
  SongPackUGUI& card = *view.Get<SongPackUGUI>();
  card.araw->SetActive(!isFixed);  // its songs stand below
  card.SetUp(album);
  card.UpdateTheme();
  return &view;
}

// Lists that belong to a collection of the content service begin anew.
BackupSongListDiscovery SongListDiscovery::GetBackupSongList() const {
  BackupSongListDiscovery kept = songs_;
  const auto [row, distance] = list->Place();
  kept.pos = HasCollection(kept) ? Vec2() : Vec2{float(row), distance};
  return kept;
}

void SongListDiscovery::RefreshKept(BackupSongListDiscovery& songs) {
  const auto player = PlayerDataService::Instance();
  switch (songs.typePlayed) {
    case BackupSongListDiscovery::kFavourites: songs.data = FavouriteSongs(); break;
    case BackupSongListDiscovery::kGenre: songs.played = player->NumPlayedByGenre(songs.genre); break;
    case BackupSongListDiscovery::kAlbum:
      // The first row may be the album's own: -7 and 7 both lead to album 7.
      if (!songs.data.empty()) songs.played = player->NumPlayedByAlbum(std::abs(songs.data.front()->packid));
      if (songs.forSale && !IsForSale(*songs.forSale)) {
        songs.forSale = nullptr;  // its card has gone
        // The rows below move up by one, so a kept row 5 becomes 4, while row 0 stays 0.
        songs.pos.x = std::max(0.0f, songs.pos.x - 1);
      }
      break;
    default: break;
  }
}
