// The files of songs, out of the slots of the service.

#include "audio/song_sound.h"
#include "bridge/qrd_helper.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/files/files.h"

void QRDHelper::Download(const std::string& slotId, const std::string& songId, const std::string& contentId,
                         FileAnswer answer) {
  // Without a service the error is called before this returns, so callers must have their own
  // state ready first.
  if (!IsSetUp()) return answer.OnDownloadError ? answer.OnDownloadError("no internet") : void();
  Music::QRD::QRDSDK::Instance()->DownloadContent(
      slotId, songId, contentId, std::move(answer.OnDownloadError), std::move(answer.OnDownloadSuccess),
      std::move(answer.OnDownloading));
}

bool QRDHelper::IsOfContent(const std::string& url, const std::string& qrdId) {
  // A song's own address goes before the service, even if it has a content id too.
  return url.empty() && !qrdId.empty() && IsSetUp();
}

bool QRDHelper::CanCome(const std::string& url, const std::string& qrdId) {
  // A file of the service needs the service to be reachable; for an address of its own, network of
  // some kind is enough.
  return IsOfContent(url, qrdId) ? IsOnline()
                                 : url.starts_with("jar:") || NetworkReachability() != Reachability::None;
}

bool QRDHelper::IsInReach(const ConfigSongDataItem& song) {
  if (song.Types_S() == SongTypes::AUTO_GENERATED) return true;
  const auto isThere = [&song](const std::string& name, float version, std::string url) {
    // A file on the device counts without a network. The version is cut to a whole number, 2.7 to
    // 2.
    return FindSongFile(kCachedSongs, name, int(version), url) || CanCome(url, song.qrdID);
  };
  // The notes and the sound must both be in reach, as neither can be played alone.
  return isThere(song.GetNoteDataName(), song.versionNoteData, song.GetMidiUrl()) &&
         isThere(song.GetAudioFileName(), song.versionAudioFile, song.urlAudioFile);
}

void QRDHelper::GetAudioData(const std::string& path, std::function<void(const std::string&)> OnLoadError,
                             std::function<void(const Ref<AudioClip>&)> OnLoadSuccess) {
  if (path.empty()) return OnLoadError("Null Path");
  // A zero byte inside the path would end it early wherever it is passed on as a C string.
  if (path.find('\0') != path.npos) return OnLoadError("Path is Invalid");
  SongSound::OfFile("", path).Load({}, [=](const Ref<AudioClip>& clip) {
    clip ? OnLoadSuccess(clip) : OnLoadError("error = Clip error");
  });
}

bool QRDHelper::HasCover(const ConfigSongDataItem& song) {
  return song.coverUrl.empty() && !song.qrdID.empty() && IsSetUp() && Instance()->UseKVB;
}

std::string QRDHelper::KeptCover(const std::string& id) {
  if (!IsSetUp() || !Instance()->UseKVB) return "";
  const std::string kept =
      Music::QRD::QRDSDK::Instance()->GetCacheSongData().GetLocalFileNameBySongIdAndSlotId(
          id, Instance()->CurrentSongImgSlotId, "");
  // The service's record may name a file that has since been deleted, so the disk has the last
  // word.
  const std::string path = kept.empty() ? "" : Music::QRD::Utils::ToSavablePath(kept);
  return FileExists(path) ? "file://" + path : "";
}

// Many cards may show one song: the first asks, the others wait for it.
void QRDHelper::LendCover(const Song& song, Then then) {
  const std::string id = song->qrdID;
  // Looks into covers_ when it runs, not when it is made, so it serves both a cover that is there
  // already and one that is waited for. Without a cover of either kind the song's address stays
  // empty and then isn't called.
  const auto take = [this, song, then = std::move(then)] {
    if (const auto cover = covers_.find(song->qrdID); cover != covers_.end())
      song->coverUrl = "file://" + cover->second;
    else ConfigSongDataItem::CheckValidSongCover(*song, song->genre);
    if (!song->coverUrl.empty()) then();
  };
  const auto& files = Music::QRD::QRDSDK::Instance()->GetCacheSongData();
  const std::string kept = files.GetLocalFileNameBySongIdAndSlotId(id, SONG_CARD_BG_SlotID_ZQ, "");
  // Must be asked before the id is added below; otherwise the first caller would take itself for a
  // waiting one, and nobody would start the download.
  const bool isComing = ImageFactory::IsLoadingQrdCover(id);
  if (!kept.empty() && !isComing && FileExists(Music::QRD::Utils::ToSavablePath(kept)))
    covers_[id] = Music::QRD::Utils::ToSavablePath(kept);
  if (covers_.contains(id)) return take();
  ImageFactory::AddToLoadingQrd(id);
  // The callback has to be in place before the download starts, which can fail before it returns.
  ImageFactory::AddLoadingCallback(id, take);
  if (isComing) return;
  const auto end = [this, id](const std::string& path) {
    // The path is stored before the loading ends, so that those who waited find it. An error
    // leaves no entry: they fall back to the genre's cover, and a later call tries again.
    if (!path.empty()) covers_[id] = path;
    ImageFactory::RemoveLoadingQrd(id);
  };
  DownloadSongCardImage(id, "",
                        {.OnDownloadError = [end](const std::string&) { end(""); },
                         .OnDownloadSuccess = [end](const auto& file) { end(file.localPath); }});
}
