#include "discovery/tab/song_list_discovery.h"

#include "catalogue/songs/config_song_data_item.h"
#include "discovery/items/song_card_ugui.h"
#include "discovery/tab/songs_of_rows.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"

DESCRIBE(SongListDiscovery) {
  base<BaseListDiscovery>();
  field("list", &SongListDiscovery::list).Required();
  field("noItemObj", &SongListDiscovery::noItemObj).Required();
}

void SongListDiscovery::InitSongs(BackupSongListDiscovery songs) {
  object().SetActive(true);
  // A list may begin with the card of its own album.
  std::erase_if(songs.data, [](const SongRow& song) { return !song || song->packid < 0; });
  songs_ = std::move(songs);
  if (songs_.description.empty()) {
    SetTitle(songs_.title, songs_.played, songs_.total, true);
  } else {
    SetTitleAndDescription(songs_.title, songs_.description);
  }
  noItemObj->SetActive(songs_.data.empty());
  list->Show(int(songs_.data.size()), [this](int index) { return OnGetItemByIndex(index); });
  if (songs_.pos.x > 0 || songs_.pos.y > 0) list->MoveTo(int(songs_.pos.x), songs_.pos.y);
}

SceneObject* SongListDiscovery::OnGetItemByIndex(int index) {
  return &Orvane::Cantrels::ShowSongCard(*list, songs_.data[size_t(index)], index, "discovery");
}

// Lists that belong to a collection of the content service begin anew.
BackupSongListDiscovery SongListDiscovery::GetBackupSongList() const {
  using Kind = BackupSongListDiscovery::Kind;
  BackupSongListDiscovery kept = songs_;
  const auto [row, distance] = list->Place();
  const bool isCollection = kept.typePlayed == Kind::kGenre || kept.typePlayed == Kind::kArtist ||
                            (kept.typePlayed == Kind::kAlbum && !Trim(kept.qrdID).empty());
  kept.pos = isCollection ? Vec2() : Vec2{float(row), distance};
  return kept;
}

void SongListDiscovery::RefreshKept(BackupSongListDiscovery& songs) {
  const auto player = PlayerDataService::Instance();
  switch (songs.typePlayed) {
    case BackupSongListDiscovery::kFavourites: songs.data = FavouriteSongs(); break;
    case BackupSongListDiscovery::kGenre: songs.played = player->NumPlayedByGenre(songs.genre); break;
    case BackupSongListDiscovery::kAlbum:
      if (!songs.data.empty()) songs.played = player->NumPlayedByAlbum(std::abs(songs.data.front()->packid));
      break;
    default: break;
  }
}
