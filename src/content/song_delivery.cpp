/*
 * Brings the files of songs and the pictures of artists onto the device and answers with their
 * path and bytes. A song request first gets the song's record, then looks among the shipped and
 * kept files, and only then goes to the network; a picture goes there directly. Both network paths
 * end in Fetch, which downloads, reads the file back and fills the Errand its callers answer from.
 * Song requests for the same local path share one Errand through onTheWay_, which holds it from
 * the start of a download until Fetch removes it.
 */
#include "content/song_delivery.h"

#include "base/files/kept_downloads.h"
#include "content/qrd_sdk.h"
#include "engine/files/files.h"

namespace Music::QRD {
namespace {

constexpr const char *kSuccess = "qrd_result_success", *kFail = "qrd_result_fail";

// An empty contentId takes the first content in the slot. The pointer leads into the caller's
// list, which must stay alive and unchanged as long as it is used.
const Content* ContentIn(const std::vector<Content>& contents, const std::string& slotId,
                         const std::string& contentId) {
  const auto found = std::ranges::find_if(contents, [&](const Content& content) {
    return content.slot_id == slotId && (contentId.empty() || content.id == contentId);
  });
  return found == contents.end() ? nullptr : &*found;
}

// The file that ships with the game, else the one that was fetched before. Any thread.
struct FoundFile {
  const char* url = nullptr;
  std::string path;
  std::optional<std::string> bytes;
};
// The shipped file is tried first, and an empty path is passed over. A read that fails leaves
// bytes empty, so the next path gets its turn; a result without bytes means that neither could be
// read.
FoundFile FindOnDevice(const std::string& shipped, const std::string& kept) {
  FoundFile found;
  for (const auto& [url, path] : {std::pair("Embed File", &shipped), std::pair("LocalCache - NA", &kept)}) {
    if (!path->empty() && (found.bytes = ReadFile(*path))) return found.url = url, found.path = *path, found;
  }
  return found;
}

const LogService& eventLog() {
  return QRDSDK::Instance()->GetLogService();
}

}  // namespace

// A file on its way, and who waits for it.
struct SongDelivery::Errand {
  // An empty songId marks a picture, for which Fetch sends no song events. The answer's localPath
  // must be set before Fetch, which downloads to it.
  std::string url, songId, songName;
  SdkResponse<DownloadInfo> answer;
  std::vector<Progress> listeners;
  bool isDone = false;
  bool IsDone() const { return isDone; }
};

void SongDelivery::OnCreated() {
  service_ = object().Get<GameService>();
}

Span SongDelivery::BeginSpan(const char* name, const DownloadEngine& engine) const {
  const Span span = Activity::Begin(name);
  span->PresamplingWithValue(service_->SamplingValue(GameService::Sampling_Content));
  span->Trace().download_method = engine.name;
  return span;
}

// ---- The files of songs

void SongDelivery::DownloadContent(std::string slotId, std::string songId, std::string contentId,
                                   Answered done, Progress progress) {
  StartRoutine(Deliver(std::move(slotId), std::move(songId), std::move(contentId), std::move(done),
                       std::move(progress)));
}

Routine SongDelivery::Deliver(std::string slotId, std::string songId, std::string contentId, Answered done,
                              Progress progress) {
  const DownloadEngine& engine = service_->UseUnityDownloader() ? UnityDownloader : DownloaderAsync;
  const Span span = BeginSpan("qrd_download_content", engine);
  TraceData& told = span->Trace();
  told.song_id = songId;
  told.slot_id = slotId;
  const auto end = [span, done](const SdkResponse<DownloadInfo>& answer) {
    span->SetResultCode(answer.code).FinishSpan(answer.ErrorMessage);
    Utils::InvokeCallback(done, answer);
  };
  const auto fail = [&](ResultCode code, const std::string& error) {
    QRDDebug::Warning(error + ". slotId : " + slotId + ", songId: " + songId);
    end(Failed<DownloadInfo>(code, error));
  };

  const auto song = std::make_shared<SingleSongResponse>();
  co_await service_->GetSongContent(songId, span, song);
  // Codes above Success are told as SongNotFound; the next test catches those below and passes on
  // the record's own message.
  if (song->ResponseCode > int(ResultCode::Success)) {
    fail(ResultCode::SongNotFound, "Song does not found");
    co_return;
  }
  if (song->ResponseCode != int(ResultCode::Success)) {
    fail(ResultCode::ExceptionFlow, song->ErrorMessage);
    co_return;
  }
  if (!song->contents) {
    fail(ResultCode::ExceptionFlow, "The song has no list of contents");
    co_return;
  }
  const Content* const content = ContentIn(*song->contents, slotId, contentId);
  if (!content) {
    fail(ResultCode::ContentNotFound, "Content does not found for slotId");
    co_return;
  }
  const std::string url = service_->MediaBaseUrl() + content->content_url;
  told.download_file_type = Utils::GetFileExtension(content->content_url);
  told.download_song_name = song->name;
  told.download_cdn = Utils::GetCDNInformation(url);
  told.download_link = url;
  span->SetCDNName(service_->CDNProvider());

  // A song with disable_offline_cache is not looked for on the device at all, even if its file is
  // there from before.
  if (!song->disable_offline_cache) {
    const std::string name =
        service_->SongFiles().GetLocalFileNameBySongIdAndSlotId(songId, slotId, content->id);
    // What ships is the slot's usual file, not one of several that somebody has named.
    const std::string shipped = contentId.empty() ? songId + "&" + slotId + ".raw" : "";
    eventLog().SendEvent_GetSongContent_Condition(name, songId, "", "qrd_local");
    told.download_condition = "qrd_local";
    const std::string kept = name.empty() ? "" : Utils::ToSavablePath(name);
    // The paths are worked out here and captured by copy, so the background work touches nothing
    // of this object. A shipped name that IsSafeFileName refuses becomes an empty path, which
    // FindOnDevice skips.
    const auto find = [kept, shipped = IsSafeFileName(shipped) ? Utils::GetEmbeddedMusicFilePath(shipped)
                                                               : ""] { return FindOnDevice(shipped, kept); };
    FoundFile found = co_await InBackground(find);
    if (found.bytes) {
      span->CreateChild(found.path == kept ? "qrd_load_song_content_from_file_cache"
                                           : "qrd_load_song_content_from_streaming_asset")
          ->FinishSpan();
      SdkResponse<DownloadInfo> answer;
      answer.Data = {
          .url = found.url, .localPath = found.path, .content = *content, .bytes = std::move(*found.bytes)};
      Utils::InvokeCallback(progress, 1.0f);
      end(answer);
      eventLog().SendEvent_GetSongContent_Result(name, songId, "", kSuccess);
      co_return;
    }
  }

  told.download_condition = "qrd_remote";
  const std::string name = CacheSongService::ChooseLocalFileName(content->content_url);
  if (name.empty()) {
    fail(ResultCode::InvalidUrl,
         content->content_url.empty() ? "ContentUrl is empty" : "ContentUrl is invalid");
    co_return;
  }
  // Only a song with the offline cache disabled is refused here for lack of a connection; others
  // go on to the download and fail with its code.
  if (song->disable_offline_cache && !Utils::IsInternetReachable(url)) {
    fail(ResultCode::LicenseOfflineRestriction, "License offline restriction");
    co_return;
  }
  const std::string path = Utils::ToSavablePath(name);
  // Looking up with [] leaves an empty entry for a new path. It is filled below before that branch
  // first waits, so no later request finds it empty. The local pointer keeps the errand alive
  // after Fetch has taken it out of the map.
  std::shared_ptr<Errand> errand = onTheWay_[path];
  if (errand) {
    // A request that joins gets progress from here on and the same answer as the first, but ends
    // its own span.
    errand->listeners.push_back(progress);
    co_await Until(errand);
  } else {
    // The name is recorded before the download, but Fetch calls SaveData only on success.
    service_->SongFiles().UpdateSongIdSlotIdLocalName(songId, content->slot_id, name, content->id);
    errand = std::make_shared<Errand>();
    errand->url = content->content_url;
    errand->songId = songId;
    errand->songName = song->name;
    errand->answer.Data.content = *content;
    errand->answer.Data.localPath = path;
    errand->listeners.push_back(progress);
    onTheWay_[path] = errand;
    co_await Fetch(engine, errand, span);
  }
  end(errand->answer);
}

// ---- Pictures of artists

void SongDelivery::ContentFile_DownloadArtist(std::string contentUrl, Answered done, Progress progress) {
  StartRoutine(DeliverPicture(std::move(contentUrl), std::move(done), std::move(progress)));
}

Routine SongDelivery::DeliverPicture(std::string contentUrl, Answered done, Progress progress) {
  const Span span = BeginSpan("qrd_download_artist_content", DownloaderAsync);
  const std::string name = CacheSongService::ChooseLocalFileName(contentUrl);
  const auto errand = std::make_shared<Errand>();
  errand->url = contentUrl;
  // The failure is put in first, so a url without a usable name skips Fetch and still reaches the
  // common end.
  errand->answer = Failed<DownloadInfo>(ResultCode::InvalidUrl, "ContentUrl is invalid");
  if (!name.empty()) {
    // Fetch writes ErrorMessage only on failure, so the text from above must be cleared before it
    // runs.
    errand->answer = {};
    errand->answer.Data.localPath = Utils::ToSavablePath(name);
    errand->listeners.push_back(std::move(progress));
    co_await Fetch(DownloaderAsync, errand, span);
  }
  span->SetResultCode(errand->answer.code).FinishSpan(errand->answer.ErrorMessage);
  Utils::InvokeCallback(done, errand->answer);
}

// ---- Over the network

Routine SongDelivery::Fetch(const DownloadEngine& engine, std::shared_ptr<Errand> errand, Span span) {
  const bool isSong = !errand->songId.empty();
  const std::string backup = QRDConstant::BACKUP_CDN_DOWNLOAD_BASE_URL();
  const auto download = std::make_shared<FileDownload>();
  download->url = service_->MediaBaseUrl() + errand->url;
  download->backupLink = backup.empty() ? "" : backup + errand->url;
  download->path = errand->answer.Data.localPath;
  const Span file = download->parent = span->CreateChild("qrd_download_file");
  // The errand is captured, not a copy of its listeners, so that those who join later are told
  // too.
  download->onProgress = [errand](float share) {
    for (const Progress& listener : errand->listeners) Utils::InvokeCallback(listener, share);
  };
  const std::string cdn = Utils::GetCDNInformation(download->url);
  if (isSong) {
    eventLog().SendEvent_GetSongContent_Condition(errand->url, errand->songId, cdn, "qrd_remote");
    eventLog().SendEvent_DownloadContent_Start(errand->url, errand->songId, errand->songName, cdn);
  }
  const auto watch = std::make_shared<CustomizedStopWatch>();
  service_->AddStopWatch(watch);
  watch->Start();
  co_await DownloadFile(engine, download);
  watch->EndLife();

  DownloadInfo& info = errand->answer.Data;
  info.downloadedTime = int(watch->ElapsedTime() * 1000);
  // On success this is the source the download reports, on failure the first address that was
  // tried.
  info.url = download->code == ResultCode::Success ? download->source : download->url;
  if (download->code == ResultCode::Success) {
    const auto read = [path = info.localPath] { return ReadFile(path); };
    std::optional<std::string> bytes = co_await InBackground(read);
    // A server or a hotspot can answer with a web page in place of the file. It is deleted, or
    // FindOnDevice could take it for the song next time.
    const bool isPage = bytes && KeptDownloads::IsPage(*bytes);
    if (isPage) DeleteFile(info.localPath);
    // With no bytes or with a page the code turns to DownloadFailure, which sends the steps below
    // down the failing branch although the download itself succeeded.
    if (bytes && !isPage) info.bytes = std::move(*bytes);
    else
      download->code = ResultCode::DownloadFailure,
      download->error = isPage ? "A web page came" : "FileNotFound";
  }
  errand->answer.code = download->code;
  TraceData& told = span->Trace();
  if (download->code == ResultCode::Success) {
    const int64_t size = int64_t(info.bytes.size());
    told.download_complete_time = info.downloadedTime;
    told.download_file_size = int(size);
    // Bytes per second: 500000 bytes in 250 ms give 2000000. The product is taken in 64 bits, and
    // a time of 0 ms counts as 1 to avoid dividing by zero.
    told.download_speed = int(size * 1000 / std::max(info.downloadedTime, 1));
    if (isSong) {
      const std::string source = Utils::GetCDNInformation(info.url);
      eventLog().SendEvent_DownloadContent_Success(errand->url, errand->songId, errand->songName, source,
                                                   info.downloadedTime, download->tries, size);
      eventLog().SendEvent_GetSongContent_Result(errand->url, errand->songId, source, kSuccess);
      service_->SongFiles().SaveData();
    }
  } else {
    errand->answer.ErrorMessage = download->error;
    if (isSong) {
      eventLog().SendEvent_DownloadContent_Fail(errand->url, errand->songId, errand->songName, cdn,
                                                download->error);
      eventLog().SendEvent_GetSongContent_Result(errand->url, errand->songId, cdn, kFail);
    }
  }
  file->FinishSpan(errand->answer.ErrorMessage);
  // The entry goes on failure too, so a later request can start anew. isDone comes last, when the
  // answer is complete, because waiters go on to read it once the flag is set.
  onTheWay_.erase(info.localPath);
  errand->isDone = true;
}

}  // namespace Music::QRD
