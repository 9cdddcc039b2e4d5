/*
 * Turns a sound file into one of the player's own songs, one import at a time. Begin starts the
 * coroutine Import, which takes the sound in the background, waits for the notes and only then
 * adds the song. Success raises OnAdded with the notes; each failure goes through Fail, which
 * raises OnFailed and tells the player the reason.
 */
#include "imports/song_import.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/local_song.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SongImport) {}

namespace {

const char* TextOf(std::string_view error) {
  using Made = AudioNoteGenerator;
  // Only the beginning is compared, so an error may carry details after it. One that fits none of
  // the three gets the general text.
  return error.starts_with(Made::kTooShort)  ? "SoundTooShort"
         : error.starts_with(Made::kTooLong) ? "SoundTooLong"
         : error.starts_with(Made::kNoRoom)  ? "NoRoomForSound"
                                             : "788";
}

struct MadeSong {
  SongImport::Notes notes;
  const char* fault = nullptr;  // the key of a text
};

}  // namespace

std::string SongImport::NameOf(const std::string& audioUrl) {
  return LocalSong::Instance().NewSong(audioUrl)->songName;
}

bool SongImport::Begin(const std::string& audioUrl) {
  // Refused before url_ is touched, so Url keeps naming the import that is running.
  if (IsRunning()) return false;
  url_ = audioUrl;
  run_ = StartRoutine(Import(audioUrl));
  return true;
}

Routine SongImport::Import(std::string url) {
  LocalSong& songs = LocalSong::Instance();
  const auto take = LocalSong::SoundOf(*songs.NewSong(url)->CatalogueRow());
  const OwnSound own = co_await InBackground(take);
  if (!own.sound) {
    Fail(url, own.why);
    co_return;
  }

  // Shared with the callbacks, so it is there for them whenever they are called, even if the
  // routine has ended.
  const auto made = std::make_shared<MadeSong>();
  AudioNoteGenerator::GetNoteData(
      url, [made](const Notes& notes) { made->notes = notes; },
      [made](const std::string& error) {
        LogInfo("No notes: " + error);
        made->fault = TextOf(error);
      },
      [] {}, own.file);
  // Exactly what the two callbacks set ends the wait: notes or a fault.
  const auto isMade = [made] { return made->notes || made->fault; };
  co_await Until(isMade);
  // Nothing is added when the notes failed. A null song without a fault means that adding it
  // failed, which is reported as lack of room.
  const auto song = made->fault ? nullptr : songs.AddLocalSong(url, own.sound->Volume());
  if (!song) {
    // No song refers to this file, so it would be left behind.
    DeleteFile(own.file);
    Fail(url, made->fault ? made->fault : "NoRoomForSound");
    co_return;
  }
  AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_import_success", "quantity",
                                                std::to_string(songs.PackData().songDataItems.size()));
  OnAdded(made->notes);
  if (AskedByAudio().openScreen() == "MergeSceneUI_3") {
    PlaySongPreviewManager::Instance()->LightCard(song->CatalogueRow());
    PlaySongPreviewManager::Instance()->PlayLit();
  }
}

void SongImport::Fail(const std::string& url, const char* text) {
  AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_import_fail");
  // Listeners hear of it at once, though the popup may have to wait until no field is open.
  OnFailed();
  MessagePopup::MessagePopupData notice{.type = MessagePopup::MessagePopupType::Ok,
                                        .title = Localization::Get("787"),
                                        .content = FillText(text, {NameOf(url)}),
                                        .isPlainText = true};
  // Who has begun to play meanwhile hears of it later.
  CallWhen([] { return !AskedByAudio().isFieldOpen(); },
           [notice] { SV_Root::Instance()->LoadPopup("MessagePopup", notice); });
}
