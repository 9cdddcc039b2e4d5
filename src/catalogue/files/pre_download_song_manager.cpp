/*
 * Brings a song's two files, sound and notes, to the device and remembers in status_ how far a
 * song has come. CheckSongState fills that map from the disk, DownloadSong starts a FetchFile for
 * each missing file, and a file that was saved or failed comes back through EndFile. The Fetch
 * they share counts what is still to come; End closes it, sets the final state and announces it on
 * the MessageBus.
 */
#include "catalogue/files/pre_download_song_manager.h"

#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/net/http.h"
#include "services/device.h"

namespace {

constexpr const char* kShippedSongs = "local_song";
// Keys of texts.
constexpr const char *kNoticeTitle = "325", *kNoNetwork = "140", *kNoSound = "145";

// Takes the address by value, since TakeSongFile leads it to the file that was found and the song
// must keep its own. The version is cut to a whole number: 2.0 asks for 2.
bool IsThere(const std::string& fileName, float version, std::string url) {
  return TakeSongFile(kShippedSongs, fileName, int(version), url);
}

}  // namespace

// One song on its way.
struct PreDownloadSongManager::Fetch {
  std::string songId, audioName, noteUrl;
  int missing = 0;
  // Set by End. The song's other file may still arrive afterwards and must then change nothing.
  bool isOver = false;
};

PreDownloadState PreDownloadSongManager::CheckSongState(const ConfigSongDataItem& song) {
  const auto [known, isNew] = status_.try_emplace(song.GetCorrectSongId());
  if (!isNew) return known->second;
  const bool hasSound = IsThere(song.GetAudioFileName(), song.versionAudioFile, song.urlAudioFile);
  const bool hasNotes = IsThere(song.GetNoteDataName(), song.versionNoteData, song.GetMidiUrl());
  return known->second = hasSound   ? hasNotes ? PreDownloadState::DONE : PreDownloadState::DOWNLOADED_SONG
                         : hasNotes ? PreDownloadState::DOWNLOADED_MIDI
                                    : PreDownloadState::EMPTY;
}

void PreDownloadSongManager::DownloadSong(const ConfigSongDataItem& song) {
  const PreDownloadState state = CheckSongState(song);
  if (state == PreDownloadState::DOWNLOADING || state == PreDownloadState::DONE) return;
  if (NetworkReachability() == Reachability::None)
    return AskedByCatalogue().showNotice(kNoticeTitle, kNoNetwork);

  const auto fetch = std::make_shared<Fetch>();
  fetch->songId = song.GetCorrectSongId();
  fetch->audioName = song.GetAudioFileName();
  fetch->noteUrl = song.GetMidiUrl();
  status_[fetch->songId] = PreDownloadState::DOWNLOADING;
  MessageBus::Announce(
      Message(MessageBusType::DonePredownloadSong, News{fetch->songId, PreDownloadState::DOWNLOADING}));
  // Set before the first FetchFile, because EndFile counts it down. From EMPTY both files are
  // fetched, so 2; with one of them there, only the other, so 1.
  fetch->missing = state == PreDownloadState::EMPTY ? 2 : 1;
  if (state != PreDownloadState::DOWNLOADED_MIDI)
    FetchFile(fetch, fetch->noteUrl, song.GetNoteDataName(), false);
  if (state != PreDownloadState::DOWNLOADED_SONG) FetchFile(fetch, song.urlAudioFile, fetch->audioName, true);
}

void PreDownloadSongManager::FetchFile(std::shared_ptr<Fetch> fetch, const std::string& url,
                                       std::string fileName, bool isSound) {
  const auto take = [=, this](std::optional<DownloadFileUtil::WWW> www, int) {
    const bool hasCome = www && www->error().empty() && !www->bytes().empty();
    // The size is cut to whole MiB: a sound of 5.5 MiB counts as 5 and is given up unless more
    // than 5 megabytes are free.
    if (isSound && hasCome && ConfigManager::Instance()->configs->IS_CHECK_HARDDISK &&
        device().freeMegabytes() <= int(www->bytes().size() >> 20)) {
      if (!fetch->isOver) {
        AskedByCatalogue().showStorageFull();
        End(*fetch, PreDownloadState::EMPTY);
      }
      return;
    }
    // Shared by the two functions below: the background one writes it, the later one reads it. A
    // failed download goes the same way with a null file, so EndFile hears of it as not saved.
    const auto isSaved = std::make_shared<bool>(false);
    RunInBackground(
        [=, file = hasCome ? www->webRequest() : nullptr] {
          *isSaved = file && !KeptDownloads::IsPage(file->body()) && !fileName.empty() &&
                     FileUtilities::SaveFile(file->body(), fileName);
        },
        [=, this] { EndFile(*fetch, *isSaved); }, Ref(this));
  };
  DownloadFileUtil::Instance()->OnDownloadFile2({.url = url}, take);
}

void PreDownloadSongManager::EndFile(Fetch& fetch, bool isSaved) {
  if (fetch.isOver) return;
  // One failed file ends the whole song as EMPTY, even if the other was saved, so the next
  // DownloadSong asks for both again.
  if (!isSaved) {
    LogInfo("Fail To downloaded from server : " + fetch.noteUrl);
    configAnalytics().SendEvent("downloadsong_fail", {{"song_id", fetch.songId}});
    End(fetch, PreDownloadState::EMPTY);
    AskedByCatalogue().showNotice(kNoticeTitle, kNoSound);
  } else if (--fetch.missing == 0) {
    LogInfo("Download success : " + fetch.audioName + ", id: " + fetch.songId);
    configAnalytics().SendEvent("downloadsong_success", {{"song_id", fetch.songId}});
    End(fetch, PreDownloadState::DONE);
  }
}

void PreDownloadSongManager::End(Fetch& fetch, PreDownloadState state) {
  fetch.isOver = true;
  status_[fetch.songId] = state;
  MessageBus::Announce(Message(MessageBusType::DonePredownloadSong, News{fetch.songId, state}));
}

void PreDownloadSongManager::UpdateSongState(const ConfigSongDataItem& song, PreDownloadState state) {
  // Changes the map alone: nothing is announced, and a fetch under way goes on and sets its own
  // state when it ends.
  status_[song.GetCorrectSongId()] = state;
}

bool PreDownloadSongManager::IsDownloading(const std::string& songId) const {
  const auto known = status_.find(songId);
  return known != status_.end() && known->second == PreDownloadState::DOWNLOADING;
}

bool PreDownloadSongManager::IsCached(std::string_view path) const {
  return FileUtilities::IsFileExist(path, true);
}
