/*
 * Works out where the sound of a song lies and turns it into a clip. Of() settles the source: the
 * player's own song, a file on the device, a piece from the content service, or an address to
 * download from. Load() follows that choice; sound data from a file, a download or an own song is
 * decoded in the background, and the clip is made afterwards and handed to the callback.
 */
#include "audio/song_sound.h"

#include "audio/audio_questions.h"
#include "base/files/file_utilities.h"
#include "base/util/path_utilities.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/local_song.h"
#include "engine/files/files.h"

SongSound SongSound::Of(const ConfigSongDataItem& song) {
  SongSound sound{.name = song.songName, .url = song.urlAudioFile};
  if (song.GetTypeData() == ItemSongType::LOCAL_SONG) {
    sound.isOnDevice = true;
    sound.own = [take = LocalSong::SoundOf(song)] { return take().sound; };
    return sound;
  }
  const std::string file = song.GetAudioFileName();
  if (!file.empty()) sound.path = FileUtilities::GetWritablePath(file);
  // On the device the path is read back from the url as it stands after this call, replacing the
  // writable path set above.
  sound.isOnDevice = TakeSongFile(kCachedSongs, file, int(song.versionAudioFile), sound.url);
  if (sound.isOnDevice) sound.path = PathUtilities::GetPathOfFile(sound.url);
  if (sound.url.empty()) sound.contentId = song.qrdID;
  return sound;
}

namespace {

// Without bytes those of the file. Any thread.
std::shared_ptr<const SoundData> Decode(const std::string& bytes, const SongSound& song) {
  if (song.own) return song.own();
  const std::string& path = song.path;
  std::string error;
  if (bytes.empty()) {
    auto sound = DecodeSoundFile(path, error);
    if (!sound) DropSongFile(path);  // whoever wants it next fetches it anew
    return sound;
  }
  auto sound = DecodeSound(bytes, error);
  // Written only after decoding has succeeded, so a download that is no sound never becomes the
  // song's file.
  if (sound && !path.empty()) WriteFile(path, bytes);
  return sound;
}

void DecodeLater(const SongSound& song, std::string bytes, SongSound::Done done) {
  const auto sound = std::make_shared<std::shared_ptr<const SoundData>>();
  RunInBackground([sound, bytes = std::move(bytes), song] { *sound = Decode(bytes, song); },
                  [sound, name = song.name, done = std::move(done)] {
                    if (!*sound) LogError("cannot load clip: " + name);
                    const Ref<AudioClip> clip = *sound ? &MakeClip(name, std::move(*sound)) : nullptr;
                    done(clip);
                    // Whoever wants the clip must have kept a reference during `done`, or it is
                    // destroyed here.
                    FreeClip(clip);
                  });
}

}  // namespace

void SongSound::Load(Patience patience, Done done, std::function<void(float)> onProgress) const {
  if (isOnDevice) return DecodeLater(*this, "", std::move(done));
  if (!contentId.empty()) {
    const auto take = [name = name, done](const Ref<AudioClip>& clip) {
      clip->name = name;
      done(clip);
    };
    const auto fail = [done](const std::string& error) {
      LogInfo("Fail To downloaded from server\n" + error);
      // Put off, so that even a failure reported at once doesn't call `done` inside Load.
      CallLater(0, [done] { done({}); });
    };
    return AskedByAudio().fetchContentSound(contentId, true, take, fail);
  }
  DownloadFileUtil::Instance()->OnDownloadFile2(
      {.url = url,
       .secondTimeout = patience.stallTime,
       .maxRetry = patience.retries,
       .processCallback = std::move(onProgress)},
      [song = *this, done = std::move(done)](std::optional<DownloadFileUtil::WWW> file, int) {
        const std::string bytes = file && file->error().empty() ? file->bytes() : "";
        if (!bytes.empty()) return DecodeLater(song, bytes, done);
        LogInfo("Fail To downloaded from server\nurl: " + song.url);
        done({});
      });
}

// A count of 1 is the caller's own reference. Clips with a path are left alone.
void FreeClip(const Ref<AudioClip>& clip) {
  if (clip && clip->path.empty() && clip->RefCount() == 1) DestroyAsset(*clip);
}
