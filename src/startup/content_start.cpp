/*
 * Links the content service to the game: playlists are given functions that ask it for songs, and
 * the start signs in and has remote settings parsed when they are activated.
 */
#include "startup/content_start.h"

#include "bridge/qrd_helper.h"
#include "playlists/playlist_questions.h"
#include "services/remote_source.h"

namespace {

using Music::QRD::QRDSDK;

constexpr int kMostSongsOfPlaylist = 100;

void ReadWhatCameFromAfar() {
  QRDSDK& client = *QRDSDK::Instance();
  client.NotifyFirebaseConfigFetched();
  client.ParseConfig_SongParams();
  client.ParseConfig_LibHoney();
}

[[maybe_unused]] const bool contentToldToFeatures = AddStartStep(StartStage::TypesDescribed, [] {
  // Playlists ask through these functions, so their code needs no knowledge of QRDHelper.
  auto& playlists = Orvane::Playlist::AskedByPlaylists();
  playlists.isContentSetUp = QRDHelper::IsSetUp;
  playlists.getSongsByIds = [](const std::vector<std::string>& ids, QRDHelper::Answer answer) {
    QRDHelper::Instance()->GetSongsByIds(ids, kMostSongsOfPlaylist, std::move(answer));
  };
  playlists.searchSong = [](const std::string& keyword, const std::string& page, QRDHelper::Answer answer) {
    QRDHelper::Instance()->SearchSong(keyword, page, std::move(answer));
  };
});

}  // namespace

void StartContentService() {
  if (!QRDHelper::IsSetUp()) return;
  QRDHelper::Instance();  // it brings the key
  QRDSDK& client = *QRDSDK::Instance();
  // Added before Initialize and whether or not that is called, so the settings are parsed on
  // activation either way.
  remoteSource().onActivated.Add(ReadWhatCameFromAfar);
  if (client.IsAutoInitialize()) client.Initialize();
}
