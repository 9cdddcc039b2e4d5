/*
 * Brings the two files of a song, its notes and its sound, for the loader that derives from it.
 * Find settles where a file is to come from; Fetch starts a download and hands back a Download
 * that the loader can watch until IsDone. DownloadFileUtil and the content service both finish in
 * Download::End. load_ ties progress and the second attempt to the load that asked, so late
 * callbacks of an earlier one don't disturb the present one.
 */
#include "gameplay/loading/song_fetcher.h"

#include "audio/cantrel_native_audio.h"
#include "audio/sp.h"
#include "base/files/file_utilities.h"
#include "base/util/path_utilities.h"
#include "bridge/qrd_helper.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/crypto_helper.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/files/files.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"
#include "services/device.h"
#include "session/developer_values.h"
#include "session/global_service.h"

std::optional<std::string> SongFetcher::PlainNotes(std::optional<std::string> bytes, const std::string& file,
                                                   bool isProtected, std::string& error) {
  // A file name wins over bytes passed along with it, so a caller with the bytes in hand leaves it
  // empty.
  if (!file.empty()) bytes = ReadFile(file);
  if (!bytes) error = "the file is gone";
  if (!bytes || !isProtected) return bytes;
  bytes = CryptoHelper::DeCryptMidiFile(*bytes, &error);
  if (!bytes) error = "error while decrypt midi file, " + error;
  return bytes;
}

// Its own address tells, wherever the file is found.
bool SongFetcher::HasProtectedNotes() const {
  // The address outranks the row's flag: with ".bin" in it the notes are protected even where
  // isCrypto is 0. The flag counts only without an address.
  const std::string& url = song_->GetMidiUrl();
  return url.empty() ? song_->isCrypto == 1
                     : url.find("encrypted") != url.npos || url.find(".bin") != url.npos;
}

// Empty bytes still count as come. None leaves hasCome false but sets isDone, so a waiting loader
// goes on either way.
void SongFetcher::Download::End(std::optional<std::string> got) {
  isDone = true;
  hasCome = got.has_value();
  if (got) bytes = std::move(*got);
}

SongFetcher::SongFile SongFetcher::Find(bool areNotes) const {
  if (QRDHelper::IsInstanceValid()) {
    const QRDHelper& content = *QRDHelper::Instance();
    // Chosen content overrides the row, so neither the row's address nor the cache is looked at.
    if (areNotes && !content.CurrentLevelDataContentId.empty()) return {.began = Time().RealTime()};
    if (!areNotes && !content.CurrentBGMContentId.empty())
      return {.path = CacheFolder() + "/chosen-" + song_->GetAudioFileName(), .began = Time().RealTime()};
  }
  const std::string name = areNotes ? song_->GetNoteDataName() : song_->GetAudioFileName();
  const std::string url = areNotes ? song_->GetMidiUrl() : song_->urlAudioFile;
  const float version = areNotes ? song_->versionNoteData : song_->versionAudioFile;
  SongFile file{url, name.empty() ? "" : FileUtilities::GetWritablePath(name), false, Time().RealTime()};
  GlobalService::CheckCachedData(name, int(version), file.url, file.isLocal);
  // Those of the test list change all the time.
  if (PlayerDataService::IsUseTestSongList() || !developerValues().bCachedSongs) {
    // Undoes the answer of the cache, so that the file is fetched anew; path stays the writable
    // one.
    file.url = url;
    file.isLocal = false;
  }
  if (file.isLocal) file.path = PathUtilities::GetPathOfFile(file.url);
  return file;
}

std::shared_ptr<SongFetcher::Download> SongFetcher::Fetch(bool areNotes, const std::string& url,
                                                          float stallTime, int retries,
                                                          AttemptFailed onFailed) {
  // Shared with the callbacks, so it stays valid even if the loader is gone before the answer.
  const auto download = std::make_shared<Download>();
  if (QRDHelper::IsOfContent(url, song_->qrdID)) {
    FetchContent(areNotes, download);
    return download;
  }
  DownloadFileUtil::Download request{.url = url, .secondTimeout = stallTime, .maxRetry = retries};
  request.onDownloadError = std::move(onFailed);
  request.processCallback = [self = Ref(this), load = load_](float progress) {
    // The page of an error can be complete, too.
    if (progress < 1 && self && self->load_ == load) self->OnDownloadSongProgress(progress);
  };
  DownloadFileUtil::Instance()->OnDownloadFile2(
      std::move(request), [self = Ref(this), load = load_, areNotes, download](auto file, int) {
        if (file && file->error().empty()) return download->End(file->bytes());
        // The content service may have it in a second place.
        const bool isWanted = self && self->load_ == load && QRDHelper::IsOfContent("", self->song_->qrdID);
        // A load that is no longer wanted still gets its End, so nobody waits on it for ever.
        isWanted ? self->FetchContent(areNotes, download) : download->End({});
      });
  return download;
}

void SongFetcher::FetchContent(bool areNotes, std::shared_ptr<Download> download) {
  QRDHelper& content = *QRDHelper::Instance();
  QRDHelper::FileAnswer answer;
  answer.OnDownloadError = [download](const std::string&) { download->End({}); };
  answer.OnDownloading = [self = Ref(this), load = load_](float progress) {
    if (self && self->load_ == load) self->OnDownloadSongProgress(progress);
  };
  // End has its copy of the bytes before the file is deleted.
  answer.OnDownloadSuccess = [download](const Music::QRD::DownloadInfo& file) {
    download->End(file.bytes);
    if (file.localPath.starts_with(PersistentFolder())) DeleteFile(file.localPath);  // the song keeps its own
  };
  if (areNotes) content.DownloadLevelData(song_->qrdID, content.CurrentLevelDataContentId, std::move(answer));
  else content.DownloadMp3(song_->qrdID, content.CurrentBGMContentId, std::move(answer));
}

void SongFetcher::OnEnabled() {
  LogNews().Add(this, &SongFetcher::OnLogged);
}
void SongFetcher::OnDisabled() {
  LogNews().Remove(this, &SongFetcher::OnLogged);
}

// A full device is a likely reason for whatever goes wrong.
void SongFetcher::OnLogged(const LogLine& line) {
  // The exchange comes last, so lines that don't count leave the one check unspent. It isn't
  // renewed for the next load.
  if (!line.exception || !IsLoading() || std::exchange(hasCheckedRoom_, true)) return;
  if (device().freeMegabytes() < 1) ShowPopUpOutOfStorage();
}

// Whole megabytes are compared, and strictly: 5.9 MB counts as 5 and needs more than 5 free. With
// IS_CHECK_HARDDISK off, the answer is yes for whatever size.
bool SongFetcher::HasRoomFor(size_t bytes) const {
  return !ConfigManager::Instance()->configs->IS_CHECK_HARDDISK ||
         int64_t(bytes >> 20) < device().freeMegabytes();
}

Routine SongFetcher::OpenNatively(std::string path) {
  const Ref<CantrelNativeAudio> player = CantrelNativeAudio::Instance();
  player->CloseAudio();  // another song must not play in its place
  player->OnAVRestart();
  player->OpenAudio(path);
  // Opening goes on after OpenAudio returns. The routine ends once that is over, with success or
  // not, so the caller still has to ask the player.
  const auto isDecided = [] { return !SP::isOpeningAudio(); };
  co_await Until(isDecided);
}
