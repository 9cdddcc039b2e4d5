/*
 * Loads one song in two steps, first its notes and then its sound. The notes come from a local
 * file or a download, are made plain in the background, turned into a list by the generator,
 * shifted by the audio latency and stored in CantrelGameplayData. The sound has to be a file on
 * disk, because the native player opens it by path. The steps answer nothing: ShowUIInfo sets
 * hasFailed_ when one fails, and Load looks at it after each before it fires OnSongParsed.
 */
#include "legacy/notes/level_loader.h"

#include "analytics/analytics_helper.h"
#include "audio/sp.h"
#include "bridge/qrd_helper.h"
#include "catalogue/files/song_files.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "ui/effects/fade_group.h"

using Orvane::Cantrels::LevelLoader;

DESCRIBE(LevelLoader) {
  field("lblMessage", &LevelLoader::lblMessage).Required();
  field("BG", &LevelLoader::BG).Required();
  field("progressbar", &LevelLoader::progressbar).Required();
  method("Hide", &LevelLoader::Hide);
  method("ShowSample", &LevelLoader::ShowSample);
}

namespace Orvane::Cantrels {
namespace {

constexpr const char *kLoaderOffline = "140", *kLoaderGetsNotes = "141", *kLoaderHasNoNotes = "142",
                     *kLoaderCantRead = "SongOutOfReach", *kLoaderGetsSound = "144",
                     *kLoaderHasNoSound = "145";

// Sends nothing unless the player is still learning. An empty `from` leaves both the parameter's
// name and its value empty.
void TellNewUser(const char* event, const char* from = "onboarding") {
  if (!PlayerDataService::Instance()->IsLearning()) return;
  const bool hasPlace = *from != 0;
  Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event, hasPlace ? "from" : "", hasPlace ? from : "");
}

// Held by a shared pointer, so that a generator callback that comes late still finds it alive. End
// marks it done for success and failure alike; only the error text tells them apart.
struct MadeOlderNotes {
  Cantrel::NoteList notes;
  std::string error;
  bool isDone = false;

  bool IsDone() const { return isDone; }
  void End(const Cantrel::NoteList& made, const std::string& reason) {
    notes = made;
    error = reason;
    isDone = true;
  }
};

}  // namespace

void LevelLoader::DownLoadAndCacheSongData(SongRow song) {
  if (!song) return LogError("a load without a song");
  // This also stops a FadeAway still under way, which would otherwise switch the panel off in the
  // middle of the new load.
  StopAllRoutines();
  ++load_;
  song_ = std::move(song);
  songpased_ = hasFailed_ = false;
  LogInfo("DownLoadAndCacheSongData: " + song_->songName);
  const SongRow& chosen = GlobalService::Instance()->CurrentSongPlay();
  // GenerateNotes reads this later, so it has to be set before Load starts. The song chosen in the
  // session decides, and the loaded one only when none is chosen.
  CantrelGameplayData::Instance()->difficult = (chosen ? chosen : song_)->difficult;
  object().SetActive(true);
  BG->alpha = 1;
  StartRoutine(Load());
}

Routine LevelLoader::Load() {
  co_await PrepareLevelData();
  if (!hasFailed_) co_await PrepareSoundTrack();
  if (hasFailed_) co_return;
  LogInfo("LoadGame");
  // Set before the event, so that a listener who asks CheckSongpased already gets true.
  songpased_ = true;
  OnSongParsed(true);
  TellNewUser("FN Tutorial Loaded MP3");
}

// A failure goes out through OnDownloadSongError and leaves the label as it was. It doesn't stop
// the running step: the caller has to co_return itself.
void LevelLoader::ShowUIInfo(bool isProcessing, const std::string& text) {
  LogInfo(std::string("ShowUIInfo: isProcessing: ") + (isProcessing ? "True" : "False") +
          "\ttextInfo: " + text);
  if (isProcessing) return lblMessage->SetText(text);
  hasFailed_ = true;
  OnDownloadSongError(text);
}

void LevelLoader::BeginStep(int step, std::string_view text) {
  currentStep_ = step;
  OnDownloadSongProgress(0);
  ShowUIInfo(true, Localization::Get(text));
}

void LevelLoader::ShowPopUpOutOfStorage() {
  ShowUIInfo(false, Localization::Get(kLoaderHasNoSound));
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::OverloadHardDisk);
}

Routine LevelLoader::PrepareLevelData() {
  TellNewUser("load MP3", "");
  TellNewUser("FN Tutorial In Gameplay");
  BeginStep(1, kLoaderGetsNotes);
  const SongFile file = Find(true);
  TellNewUser("FN Tutorial Decypt Data");

  std::string bytes;
  if (!file.isLocal) {
    if (!QRDHelper::CanCome(file.url, song_->qrdID)) {
      ShowUIInfo(false, Localization::Get(kLoaderOffline));
      co_return;
    }
    progressbar->SetActive(true);
    const auto download = Fetch(true, file.url, 5, 2);
    co_await Until(download);
    // Hidden before the result is looked at, so that a failed download doesn't leave the bar on
    // the panel.
    progressbar->SetActive(false);
    if (!download->hasCome) {
      ShowUIInfo(false, Localization::Get(kLoaderHasNoNotes));
      co_return;
    }
    bytes = download->bytes;
  }
  OnDownloadSongProgress(1);

  const auto made = std::make_shared<MadeOlderNotes>();
  // Captures copies and the shared `made`, not this object, as it runs in the background. For a
  // local file the bytes are empty, for a download the path is.
  const auto read = [made, bytes, path = file.isLocal ? file.path : "", isProtected = HasProtectedNotes()] {
    return PlainNotes(bytes, path, isProtected, made->error);
  };
  const std::optional<std::string> plain = co_await InBackground(read);
  // Without plain text the generator is skipped, and whatever reason PlainNotes left in
  // made->error is judged below together with the generator's own.
  if (plain) {
    generator->GenerateNotes(
        *plain, CantrelGameplayData::Instance()->difficult, [](float, const Cantrel::NoteList&) {},
        [made](const Cantrel::NoteList& notes) { made->End(notes, ""); },
        [made](const std::string& reason) { made->End({}, reason); });
    co_await Until(made);
  }
  const std::string& error = made->error;
  const Cantrel::NoteList& notes = made->notes;
  if (!error.empty()) {
    LogError("These notes can't be read: " + error);
    if (file.isLocal) DropSongFile(file.path);  // it is fetched anew the next time
    ShowUIInfo(false, Localization::Get(kLoaderCantRead));
    co_return;
  }
  // A download is written only once its notes could be read. A write that fails doesn't end the
  // load, since the notes are already in memory.
  if (!file.isLocal && !file.path.empty()) {
    const auto keep = [path = file.path, bytes] { return WriteFile(path, bytes); };
    co_await InBackground(keep);
  }
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  const float latency = preferences().GetFloat(config.KEY_AUDIO_LATENCY, config.DEFAULT_AUDIO_LATENCY);
  // The list holds pointers, so this changes the very notes stored below. With a latency of 0.05,
  // a note at 1.20 moves to 1.25.
  for (const auto& note : notes) note->timeAppear += latency;
  LogInfo("Notes count: " + std::to_string(notes.size()));
  CantrelGameplayData::Instance()->notesData = notes;
}

Routine LevelLoader::PrepareSoundTrack() {
  TellNewUser("FN Tutorial Loaded Midi");
  BeginStep(2, kLoaderGetsSound);
  const SongFile file = Find(false);
  if (!file.isLocal) {
    if (!QRDHelper::CanCome(file.url, song_->qrdID)) {
      ShowUIInfo(false, Localization::Get(kLoaderOffline));
      co_return;
    }
    const auto download = Fetch(false, file.url, 10, 3);
    co_await Until(download);
    if (!download->hasCome) {
      ShowUIInfo(false, Localization::Get(kLoaderHasNoSound));
      co_return;
    }
    // Captures the download itself rather than a copy of its bytes. An empty path counts as a
    // failed write, since the player would have no file to open.
    const auto keep = [path = file.path, download] {
      return !path.empty() && WriteFile(path, download->bytes);
    };
    // Without room nothing is written, as the second half is then not run. Both failures end in
    // the storage popup.
    if (!HasRoomFor(download->bytes.size()) || !co_await InBackground(keep)) {
      ShowPopUpOutOfStorage();
      co_return;
    }
  }
  OnDownloadSongProgress(1);
  co_await OpenNatively(file.path);
  CantrelGameplayData::Instance()->backgroundTrack = nullptr;
  // Readiness is the one sign that the file could be opened. If it is missing, the file is
  // dropped, even one that was there before this load, so that it doesn't fail again the next
  // time.
  if (SP::isReadyToPlay()) co_return;
  DropSongFile(file.path);
  ShowUIInfo(false, Localization::Get(kLoaderHasNoSound));
}

void LevelLoader::Hide() {
  if (object().IsActiveInHierarchy()) StartRoutine(FadeAway());
}

Routine LevelLoader::FadeAway() {
  co_await EndOfFrame();
  FadeGroup(*BG, 0, 1);
  // Leaves the fade its time before the object is switched off.
  co_await Seconds(1);
  object().SetActive(false);
}

void LevelLoader::ShowSample() {
  lblMessage->SetText(Localization::Get(kLoaderGetsNotes));
  progressbar->SetActive(true);
}

}  // namespace Orvane::Cantrels
