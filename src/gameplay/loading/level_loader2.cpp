#include "gameplay/loading/level_loader2.h"

#include "analytics/analytics_helper.h"
#include "analytics/small_trackers.h"
#include "audio/cantrel_native_audio.h"
#include "audio/sp.h"
#include "base/files/file_utilities.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "bridge/qrd_helper.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "charts/crypto_helper.h"
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "gameplay/field/song_player.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "services/device.h"
#include "session/global_service.h"
#include "session/qrd_analytics_helper.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Params;

DESCRIBE(LevelLoader2) {
  field("waitTime", &LevelLoader2::waitTime);
}

namespace {

constexpr std::string_view kOffline = "140", kGettingNotes = "141", kNoNotes = "142",
                           kUnreadableNotes = "SongOutOfReach", kGettingSound = "144", kNoSound = "145",
                           kNoNotesOfSound = "788";
constexpr const char* kPatience =
    "This take longer than expected. You should check your internet connectivity, if loading number is "
    "running, it might still downloading, please be patient!";
constexpr const char* kMissingMaker = "no notes can be made for this song";

// With an empty error, either chart or bytes holds the result: chart when a task was given, bytes
// when not.
struct ReadNotes {
  std::string error;
  ParsedChart chart;
  std::string bytes;  // for a maker of notes
};

// Reads the bytes, or those of the file. Any thread.
ReadNotes ReadChart(std::string bytes, const std::string& file, bool isProtected, const ChartTask* task) {
  ReadNotes read;
  std::optional<std::string> plain = file.empty() ? std::move(bytes) : ReadFile(file);
  if (plain && isProtected) {
    plain = CryptoHelper::DeCryptMidiFile(*plain, &read.error);
    if (!plain) read.error = "error while decrypt midi file, " + read.error;
  }
  if (!plain) {
    // A failed decryption has already set a text, so an empty error here means that ReadFile gave
    // nothing.
    if (read.error.empty()) read.error = "the file is gone";
  } else if (task) {
    read.chart = MidiGeneratorNew::Parse(*plain, *task);
    read.error =
        read.chart.error.empty() && read.chart.notes.empty() ? "there are no notes" : read.chart.error;
  } else {
    read.bytes = std::move(*plain);
  }
  return read;
}

void TellLesson(const char* event) {
  if (PlayerDataService::Instance()->IsLearning())
    AnalyticsHelper::Instance().LogGameSessionLoadingEvent(event, {{"from", "onboarding"}});
}

}  // namespace

// Until real makers are put in, both report failure at once. A load that needs one then ends with
// an error instead of waiting for an answer that can't come.
NoteMakers::NoteMakers()
    : GenerateRiveZod([](auto&&, auto&&, auto&&, const Failed& failed) { failed(kMissingMaker); }),
      GetNoteData([](auto&&, auto&&, auto&&, const Failed& failed) { failed(kMissingMaker); }) {}
NoteMakers& noteMakers() {
  return PerRun<NoteMakers>();
}

// Shared by the waiting routine and the callbacks of the request. The callbacks hold it by
// shared_ptr, so an answer that comes after the routine was stopped still has a valid place to go.
struct LevelLoader2::Download {
  bool isDone = false, hasCome = false;
  std::string bytes;

  bool IsDone() const { return isDone; }
  void End(std::optional<std::string> got) {
    isDone = true;
    hasCome = got.has_value();
    if (got) bytes = std::move(*got);
  }
};

// What a maker of notes answers, sooner or later.
struct LevelLoader2::MadeNotes {
  bool isDone = false;
  std::string error;
  Cantrel::NoteList notes;
  float number = 0;  // a speed, or beats a minute

  bool IsDone() const { return isDone; }

  using Maker = std::function<void(std::function<void(const Cantrel::NoteList&, float)>, NoteMakers::Failed)>;
  static std::shared_ptr<MadeNotes> By(const Maker& maker) {
    // The maker may answer before By returns or much later; both callbacks own the result, so it
    // outlives the caller if need be.
    const auto made = std::make_shared<MadeNotes>();
    maker(
        [made](const Cantrel::NoteList& notes, float number) {
          made->notes = notes;
          made->number = number;
          made->isDone = true;
        },
        [made](const std::string& error) {
          made->error = error;
          made->isDone = true;
        });
    return made;
  }
};

// ---- A load

void LevelLoader2::DownLoadAndCacheSongData(SongRow song, int retries) {
  if (!song) return LogError("a load without a song");
  AnalyticsHelper::Instance().ResetGameSessionLoadingEvent();
  // The routines of the last load end here, but its requests may still run on. Raising load_ makes
  // their progress and failure callbacks miss, as they compare the number they were started with.
  StopAllRoutines();
  ++load_;
  song_ = std::move(song);
  cacheManualRetryCount = retries;
  notesData.clear();
  clip = nullptr;
  hasFailed_ = isBlueprint_ = false;
  LogInfo("DownLoadAndCacheSongData: " + song_->songName);
  object().SetActive(true);
  CantrelGameplayData::Instance()->difficult = song_->difficult;
  watch_ = StartRoutine(WaitForTimeOut());
  StartRoutine(Load());
}

// A co_return inside a step only comes back here, hence the checks of hasFailed_ before going on.
// With nothing failed, LoadGame ends the load.
Routine LevelLoader2::Load() {
  if (song_->Types_S() == SongTypes::AUTO_GENERATED) {
    co_await PrepareAutoGeneratedLevel();
  } else {
    co_await PrepareNoteData();
    if (!hasFailed_) co_await PrepareSoundTrack();
  }
  if (!hasFailed_) LoadGame();
}

void LevelLoader2::LoadGame() {
  LogInfo("LoadGame");
  // Ends the time-out watch, which would otherwise ask the player for patience after the song is
  // there.
  StopAllRoutines();
  TellLesson("FN Tutorial Loaded MP3");
  OnSongParsed(notesData, song_, clip);
}

// Tells once when nothing has come for so long. The load goes on.
Routine LevelLoader2::WaitForTimeOut() {
  // timer is a member so that PrepareNoteData and PrepareSoundTrack can set it back to 0: waitTime
  // then counts from the last finished download, not from the start of the load. Once the message
  // is out, the watch has ended and a reset no longer matters.
  timer = 0;
  while (timer <= waitTime) {
    co_await EndOfFrame();
    timer += Time().DeltaTime();
  }
  UpdateStatus(false, kPatience);
}

void LevelLoader2::UpdateStatus(bool isProcessing, const std::string& text) {
  LogInfo(std::string("ShowUIInfo: isProcessing: ") + (isProcessing ? "True" : "False") +
          "\ttextInfo: " + text);
  OnUpdateStatus(isProcessing, text);
  // Anything that isn't processing reaches the error listeners too, the patience message included,
  // though that load may still succeed.
  if (!isProcessing) OnDownloadSongError(text);
}

void LevelLoader2::Fail(const std::string& text) {
  hasFailed_ = true;
  // Else the patience text could later replace the reason of the failure.
  StopRoutine(watch_);
  UpdateStatus(false, text);
}

// Without a file, "from" is "s3" and no download time is sent. With one, the time counts from its
// began: begun at 12.0 and logged at 15.5 gives 3.5 seconds.
void LevelLoader2::Log(const char* event, const SongFile* file, const std::string& error) const {
  Params params{{"from", !file           ? "s3"
                         : file->isLocal ? "local"
                                         : "online"},
                {"song_id", song_->id},
                {"song_qrd_id", song_->qrdID},
                {"song_name", song_->songName}};
  if (file) params.push_back({"time_download", Time().RealTime() - file->began});
  if (!error.empty()) params.push_back({"error", error});
  if (std::string_view(event).starts_with("parse"))
    params.push_back({"type", isBlueprint_ ? "blueprintv4" : "midi"});
  AnalyticsHelper::Instance().LogGameSessionLoadingEvent(event, std::move(params));
}

// ---- Files

LevelLoader2::SongFile LevelLoader2::Find(const std::string& name, float version,
                                          const std::string& url) const {
  // The path starts as the place to save a download in; an empty name leaves it empty, and then
  // notes are not kept.
  SongFile file{url, name.empty() ? "" : FileUtilities::GetWritablePath(name), false, Time().RealTime()};
  GlobalService::CheckCachedData(name, int(version), file.url, file.isLocal);
  if (PlayerDataService::IsUseTestSongList()) {  // its files change all the time
    file.url = url;
    file.isLocal = false;
  }
  if (file.isLocal) file.path = file.url.substr(std::string_view("file://").size());
  return file;
}

std::shared_ptr<LevelLoader2::Download> LevelLoader2::Fetch(bool areNotes, const std::string& url, float stallTime,
                                                            int retries, AttemptFailed onFailed) {
  const auto download = std::make_shared<Download>();
  // An address of the content service goes to it directly; others are tried by plain download
  // first, with the service as a second chance. Either way the caller gets the object back and has
  // to wait until it is done.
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
        // Even a load no longer wanted gets its End, so nobody waits on it for good. isWanted also
        // guards song_, which by now may be another song.
        isWanted ? self->FetchContent(areNotes, download) : download->End({});
      });
  return download;
}

void LevelLoader2::FetchContent(bool areNotes, std::shared_ptr<Download> download) {
  QRDHelper& content = *QRDHelper::Instance();
  QRDHelper::FileAnswer answer;
  answer.OnDownloadError = [download](const std::string&) { download->End({}); };
  answer.OnDownloading = [self = Ref(this), load = load_](float progress) {
    if (self && self->load_ == load) self->OnDownloadSongProgress(progress);
  };
  answer.OnDownloadSuccess = [download](const Music::QRD::DownloadInfo& file) {
    download->End(file.bytes);
    if (file.localPath.starts_with(PersistentFolder())) DeleteFile(file.localPath);  // the song keeps its own
  };
  if (areNotes) content.DownloadLevelData(song_->qrdID, content.CurrentLevelDataContentId, std::move(answer));
  else content.DownloadMp3(song_->qrdID, content.CurrentBGMContentId, std::move(answer));
}

bool LevelLoader2::HasRoomFor(size_t bytes) const {
  // Both sides count whole megabytes, and the size is rounded down: 5,500,000 bytes give 5, so at
  // least 6 must be free. With the check switched off by the config, any size passes.
  return !ConfigManager::Instance()->configs->IS_CHECK_HARDDISK ||
         int64_t(bytes >> 20) < device().freeMegabytes();
}

// The play ends there: the player makes room, and comes again.
void LevelLoader2::ShowPopUpOutOfStorage() {
  hasFailed_ = true;
  QRDAnalyticsHelper::GetMp3Fail(song_->songName, "over_load_hard_disk");
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::OverloadHardDisk);
}

// ---- Notes

Routine LevelLoader2::PrepareNoteData() {
  TellLesson("FN Tutorial In Gameplay");
  OnDownloadSongProgress(0);
  UpdateStatus(true, Localization::Get(kGettingNotes));
  Log("get_midi_start");

  // What the file is, its own address tells, wherever it is found.
  const std::string url = song_->GetMidiUrl();
  // Without an address the song's own flag decides; with one, the flag is ignored and "encrypted"
  // or ".bin" anywhere in it means protected.
  const bool isProtected = url.empty() ? song_->isCrypto == 1
                                       : url.find("encrypted") != url.npos || url.find(".bin") != url.npos;
  // A blueprint needs both: the mark in its address and the test's option at 0 or above. Its notes
  // come from a maker later, not from the parser.
  isBlueprint_ =
      url.find("orvbp4") != url.npos && AbtestController::Instance()->GetOptionAb(ABName::AB_LEVEL_BOT) >= 0;
  const SongFile file = Find(song_->GetNoteDataName(), song_->versionNoteData, url);

  LoadSongAnalyticsHelper::LoadMidiStart(song_->songName, file.isLocal);

  std::string bytes;
  if (!file.isLocal) {
    if (!QRDHelper::CanCome(file.url, song_->qrdID)) {
      Fail(Localization::Get(kOffline));
      Log("get_midi_fail_s3", &file);
      co_return;
    }
    const auto download = Fetch(true, file.url, 5, 2);
    co_await Until(download);
    if (!download->hasCome) {
      LogInfo("Fail To downloaded from server : " + file.url);
      Fail(Localization::Get(kNoNotes));
      QRDAnalyticsHelper::GetMIDIFail(song_->songName, "fail_to_downloaded_from_server");
      Log("get_midi_fail_s3", &file);
      co_return;
    }
    bytes = download->bytes;
  }
  timer = 0;
  OnDownloadSongProgress(1);
  Log("get_midi_success_s3", &file);

  Log("parse_midi_start");
  TellLesson("FN Tutorial Decypt Data");
  // Only what can be read is kept, and what can't be is fetched anew the next time.
  const auto task = std::make_shared<ChartTask>(MidiGeneratorNew::TaskOf(*song_));
  // Runs off the main thread, so all it needs is copied in, the task included; neither the loader
  // nor song_ is touched from there.
  const auto work = [bytes, file, isProtected, task, isBlueprint = isBlueprint_] {
    ReadNotes read =
        ReadChart(bytes, file.isLocal ? file.path : "", isProtected, isBlueprint ? nullptr : task.get());
    if (!read.error.empty() && file.isLocal && CanSave()) DeleteFile(file.path);
    // Saved are the bytes as they came, still encrypted if they were, so reading the kept file
    // takes the same path through ReadChart. A failed write is no error, as the notes are already
    // in memory.
    if (read.error.empty() && !file.isLocal && !file.path.empty()) WriteFile(file.path, bytes);
    return read;
  };
  const ReadNotes read = co_await InBackground(work);

  std::string error = read.error;
  if (isBlueprint_ && error.empty()) {
    const auto made = MadeNotes::By(
        [&](auto done, auto failed) { noteMakers().GenerateRiveZod(read.bytes, song_, done, failed); });
    co_await Until(made);
    error = made->error;
    notesData = made->notes;
    song_->beginDistanceBySecond = float(song_->songBPM) * TilePerBPM;
    // The maker's number is a speed here; 0 or less leaves the song's speed as it was.
    if (made->number > 0) song_->speedByRiveZod = made->number;
  } else if (error.empty()) {
    MidiGeneratorNew::Apply(read.chart, *song_);
    notesData = read.chart.notes;
  }
  if (!error.empty()) {
    LogError("These notes can't be read: " + error);
    Fail(Localization::Get(kUnreadableNotes));  // most often a page to sign in has come in their place
    Log("parse_midi_fail", nullptr, error);
    co_return;
  }
  if (!isBlueprint_) MidiGeneratorNew::SetSpeeds(read.chart.speeds, *song_);
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  const float latency = preferences().GetFloat(config.KEY_AUDIO_LATENCY, config.DEFAULT_AUDIO_LATENCY);
  // Shifts the shared notes in place: with a latency of 0.1, a note at 2.0 appears at 2.1. Running
  // it twice on the same notes would add it twice.
  for (const auto& note : notesData) note->timeAppear += latency;
  LogInfo("Notes count: " + std::to_string(notesData.size()));
  Log("parse_midi_success");
  if (!isBlueprint_) OnMidiParsed();
}

// ---- The sound

Routine LevelLoader2::PrepareSoundTrack() {
  TellLesson("FN Tutorial Loaded Midi");
  Log("get_mp3_start");
  OnDownloadSongProgress(0);
  UpdateStatus(true, Localization::Get(kGettingSound));
  SongFile file = Find(song_->GetAudioFileName(), song_->versionAudioFile, song_->urlAudioFile);
  LoadSongAnalyticsHelper::LoadSongStart(song_->songName, file.isLocal);
  if (!file.isLocal) {
    if (!QRDHelper::CanCome(file.url, song_->qrdID)) {
      Fail(Localization::Get(kOffline));
      QRDAnalyticsHelper::GetMp3Fail(song_->songName, "connection_status_is_disconnected");
      Log("get_mp3_fail_s3", &file);
      co_return;
    }
    const auto tellFailure = [self = Ref(this), load = load_, file](int attempt, const std::string& error) {
      // Without this check a late failure would be logged under the song of the newer load.
      if (!self || self->load_ != load) return;
      LoadSongAnalyticsHelper::LoadSongFail(self->song_->songName, file.isLocal, Time().RealTime() - file.began,
                                            self->cacheManualRetryCount, attempt, error);
      QRDAnalyticsHelper::GetMp3Fail(self->song_->songName, error);
      self->Log("get_mp3_fail_s3", &file);
    };
    const auto download = Fetch(false, file.url, 10, 3, tellFailure);
    co_await Until(download);
    if (!download->hasCome) {
      LogInfo("Fail To downloaded from server");
      Fail(Localization::Get(kNoSound));
      Log("get_mp3_fail_s3", &file);
      co_return;
    }
    const std::string bytes = download->bytes;
    const auto save = [&file, &bytes] { return !file.path.empty() && WriteFile(file.path, bytes); };
    // The sound is opened from its file, so unlike the notes it must be saved before going on. A
    // lack of room is found before writing; a failed write is treated the same way.
    if (!HasRoomFor(bytes.size()) || !co_await InBackground(save)) {
      ShowPopUpOutOfStorage();
      co_return;
    }
  }
  timer = 0;
  OnDownloadSongProgress(1);
  co_await OpenSound(file);
}

Routine LevelLoader2::OpenSound(SongFile file) {
  bool isOpen = false;
  if (PlaysSongsNatively()) {
    const Ref<CantrelNativeAudio> player = CantrelNativeAudio::Instance();
    player->CloseAudio();  // another song must not play in its place
    player->OnAVRestart();
    player->OpenAudio(file.path);
    // Opening may go on after OpenAudio returns, so isReadyToPlay is asked only once
    // isOpeningAudio has turned false.
    const auto isDecided = [] { return !SP::isOpeningAudio(); };
    co_await Until(isDecided);
    isOpen = SP::isReadyToPlay();
  } else {
    const DownloadFileUtil::WWW sound("file://" + file.path, DownloadFileUtil::WWWType::AudioClip);
    co_await sound;
    clip = sound.error().empty() ? sound.GetAudioClip() : nullptr;
    isOpen = bool(clip);
  }
  if (isOpen) {
    LoadSongAnalyticsHelper::LoadSongSuccess(song_->songName, file.isLocal, Time().RealTime() - file.began,
                                             cacheManualRetryCount);
  } else {
    // Retry fetches it anew, but the player's own is nowhere else.
    if (CanSave() && song_->GetTypeData() != ItemSongType::LOCAL_SONG) DeleteFile(file.path);
    Fail(Localization::Get(kNoSound));
  }
  Log(isOpen ? "get_mp3_success_s3" : "get_mp3_fail_s3", &file);
}

// ---- Sounds of the player's own

Routine LevelLoader2::PrepareAutoGeneratedLevel() {
  OnDownloadSongProgress(0);
  UpdateStatus(true, Localization::Get(kGettingSound));
  // A copy already kept under that name is used without a look at its version; otherwise the file
  // is copied from its address first.
  SongFile file{song_->urlAudioFile, FileUtilities::GetWritablePath(song_->GetAudioFileName()),
                FileUtilities::IsFileExist(song_->GetAudioFileName()), Time().RealTime()};
  LogV2::Log(LogV2Type::LOAD_SONG_DATA, "PrepareAutoGeneratedLevel:\n" + file.url);
  if (!file.isLocal) {
    const DownloadFileUtil::WWW copy(file.url, DownloadFileUtil::WWWType::Bytes);
    co_await copy;
    const std::string bytes = copy.error().empty() ? copy.bytes() : "";
    if (bytes.empty() || !WriteFile(file.path, bytes)) {
      LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Cannot load local song!\n" + file.url);
      Fail(Localization::Get(kNoSound));
      co_return;
    }
  }
  const auto made = MadeNotes::By(
      [&file](auto done, auto failed) { noteMakers().GetNoteData(file.url, file.path, done, failed); });
  co_await Until(made);
  if (!made->error.empty() || made->notes.empty()) {
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "GetNoteDataByBeat error\n" + file.url);
    // "/music/My.Song.mp3" gives "My.Song.mp3", then "My.Song" in the text. Without a slash
    // find_last_of gives npos, and npos + 1 is 0, so the whole address is taken; without a dot
    // nothing is cut.
    const std::string name = file.url.substr(file.url.find_last_of('/') + 1);
    std::string text = Localization::Get(kNoNotesOfSound);
    if (const size_t place = text.find("{0}"); place != text.npos)
      text.replace(place, 3, name.substr(0, name.rfind('.')));
    Fail(text);
    co_return;
  }
  // With 0 the maker gives no tempo, and the song keeps the value it had.
  if (made->number != 0) song_->beginDistanceBySecond = made->number * TilePerBPM;
  notesData = made->notes;
  OnDownloadSongProgress(1);
  co_await OpenSound(file);
}
