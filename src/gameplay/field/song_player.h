#pragma once

#include <memory>

#include "engine/sound/source.h"

// What plays the song of a run.
class SongPlayer {
 public:
  virtual ~SongPlayer() = default;
  virtual bool IsReady() const = 0;     // it has a song with a length
  virtual double Length() const = 0;    // seconds
  virtual double Position() const = 0;  // the second that is heard now
  virtual bool IsSounding() const = 0;
  // The pitch follows the speed, or stays as it is.
  virtual void SetSpeed(float speed, bool changesPitch) = 0;
  virtual void SetVolume(float volume) = 0;
  virtual void Seek(double seconds) = 0;
  // Until the next Seek it falls silent just before that second.
  virtual void EndBefore(double) {}
  virtual void Play() = 0;
  virtual void Pause() = 0;
  virtual void Close() = 0;
  // What is played, once it is there; none where nobody can look into it.
  virtual std::shared_ptr<const engine::SoundData> Sound() const { return nullptr; }
};

// Whether songs are played by the native player, else by a source of the scene. The song's loader asks here
// too, so that the song is opened where the run looks for it.
bool PlaysSongsNatively();

std::unique_ptr<SongPlayer> MakeNativeSongPlayer();
// `clip` may be none: such a player never gets ready.
std::unique_ptr<SongPlayer> MakeSourceSongPlayer(const engine::Ref<engine::AudioSource>& source,
                                                 const engine::Ref<engine::AudioClip>& clip);
