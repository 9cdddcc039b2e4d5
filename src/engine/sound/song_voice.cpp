/*
 * Puts a song that is decoded in the background into a voice, and keeps what is asked of it
 * meanwhile. Open closes the song before and starts the decoding; on arrival the sound is set,
 * then sought, then played if that is still wanted. Seek and Play before that are remembered in
 * `sought_` and `wantsToPlay_`.
 */
#include "engine/sound/song_voice.h"

#include "engine/app/log.h"
#include "engine/time/scheduler.h"

namespace engine {

void SongVoice::Open(const std::string& path) {
  Close();
  state_ = State::Opening;
  voice_.SetName("Song: " + path.substr(path.rfind('/') + 1));
  struct Result {
    std::shared_ptr<const SoundData> sound;
    std::string error;
  };
  const auto result = std::make_shared<Result>();
  // Close and each Open count up, so a result that comes after either finds another number and is
  // dropped.
  const uint64_t opening = ++opening_;
  RunInBackground([path, result] { result->sound = DecodeSoundFile(path, result->error); },
                  [this, path, result, opening] {
                    if (opening != opening_) return;
                    if (!result->sound) {
                      LogError("The song " + path + " doesn't open: " + result->error);
                      state_ = State::Failed;
                      return;
                    }
                    state_ = State::Ready;
                    voice_.SetSound(std::move(result->sound));
                    // Held until now so that decoding the same file again finds its sound still
                    // alive.
                    last_ = nullptr;
                    voice_.Seek(sought_);
                    if (wantsToPlay_) voice_.Play();
                  },
                  this);
}

void SongVoice::Close() {
  ++opening_;
  state_ = State::Closed;
  // If a file is closed while it still opens, the voice has no sound, and the one held from before
  // stays.
  if (voice_.sound()) last_ = voice_.sound();
  voice_.SetSound(nullptr);
  sought_ = 0;
  wantsToPlay_ = false;
}

void SongVoice::Play() {
  wantsToPlay_ = true;
  voice_.Play();
}

void SongVoice::Pause() {
  wantsToPlay_ = false;
  voice_.Pause();
}

double SongVoice::Position() const {
  return state_ == State::Opening ? sought_ : voice_.Position();
}

void SongVoice::Seek(double seconds) {
  if (state_ == State::Opening) {
    sought_ = std::max(0.0, seconds);
    return;
  }
  // Wanted but not playing means that the song ran to its end: a seek then starts it again.
  const bool ended = wantsToPlay_ && !voice_.IsPlaying();
  voice_.Seek(seconds);
  if (ended) voice_.Play();
}

void SongVoice::SetSpeed(float speed) {
  speed_ = speed;
  ApplySpeed();
}

void SongVoice::SetKeepsPitch(bool keep) {
  keepsPitch_ = keep;
  ApplySpeed();
}

void SongVoice::ApplySpeed() {
  // With the pitch kept, speed 2 goes with a factor of 0.5, its inverse.
  voice_.SetSpeed(speed_, keepsPitch_ ? 1 / speed_ : 1);
}

}  // namespace engine
