#include "imports/song_import.h"

#include <filesystem>

#include "analytics/analytics_helper.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "base/util/path_utilities.h"
#include "catalogue/songs/local_song.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "services/device.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SongImport) {}

namespace {

using Failure = SongImport::Failure;

// Any thread.
std::optional<Failure> CopySound(const std::string& from, const std::string& to, int freeMegabytes) {
  const std::optional<int64_t> size = FileSize(from);
  if (!size) return Failure::Gone;
  if (*size >> 20 >= freeMegabytes) return Failure::NoRoom;
  std::error_code failed;
  std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing, failed);
  if (!failed) return {};
  DeleteFile(to);
  return FileExists(from) && failed != std::errc::permission_denied ? Failure::NoRoom : Failure::Unreadable;
}

Failure WhatFailed(std::string_view error) {
  using Made = AudioNoteGenerator;
  if (error.starts_with(Made::kTooShort)) return Failure::TooShort;
  if (error.starts_with(Made::kTooLong)) return Failure::TooLong;
  return error.starts_with(Made::kNoRoom) ? Failure::NoRoom : Failure::Unreadable;
}

struct MadeSong {
  SongImport::Notes notes;
  std::optional<Failure> failure;
};

}  // namespace

std::string SongImport::NameOf(const std::string& audioUrl) {
  return LocalSong::Instance().NewSong(audioUrl)->songName;
}

bool SongImport::Begin(const std::string& audioUrl) {
  if (IsRunning()) return false;
  url_ = audioUrl;
  run_ = StartRoutine(Import(audioUrl));
  return true;
}

Routine SongImport::Import(std::string url) {
  LocalSong& songs = LocalSong::Instance();
  const std::string copy = songs.NewSong(url)->CatalogueRow()->GetLocalAudioFilePath();
  const auto takeSound = [from = PathUtilities::GetPathOfFile(url), copy, free = device().freeMegabytes()] { return CopySound(from, copy, free); };
  if (const std::optional<Failure> failure = co_await InBackground(takeSound)) {
    Fail(url, *failure);
    co_return;
  }

  const auto made = std::make_shared<MadeSong>();
  AudioNoteGenerator::GetNoteData(
      url, [made](const Notes& notes) { made->notes = notes; },
      [made](const std::string& error) {
        LogInfo("No notes: " + error);
        made->failure = WhatFailed(error);
      },
      [] {}, copy);
  const auto isMade = [made] { return made->notes || made->failure; };
  co_await Until(isMade);
  const auto song = made->failure ? nullptr : songs.AddLocalSong(url);
  if (!song && !made->failure) made->failure = Failure::NoRoom;
  if (made->failure) {
    DeleteFile(copy);
    Fail(url, *made->failure);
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

void SongImport::Fail(const std::string& url, Failure failure) {
  constexpr const char* kTexts[] = {"SoundTooShort", "SoundTooLong", "788", "SoundGone", "NoRoomForSound"};
  AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_import_fail");
  OnFailed();
  MessagePopup::MessagePopupData notice{.type = MessagePopup::MessagePopupType::Ok,
                                        .title = Localization::Get("787"),
                                        .content = FillText(kTexts[size_t(failure)], {NameOf(url)}),
                                        .isPlainText = true};
  // Who has begun to play meanwhile hears of it later.
  CallWhen([] { return !AskedByAudio().isFieldOpen(); },
           [notice] { SV_Root::Instance()->LoadPopup("MessagePopup", notice); });
}
