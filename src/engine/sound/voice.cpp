/*
 * Keeps the settings and the place of one sound and has the mixer play it as a succession of
 * tracks. Starting, seeking while it plays and turning the pitch go through Begin, which copies
 * the settings into a new start and passes the present track along as the one to replace. Volume,
 * loop and fade are written straight into the running track. Without a track the place is
 * position_, so it has to be saved before Drop.
 */
#include "engine/sound/voice.h"

#include <set>

#include "engine/sound/mixer.h"

namespace engine {

namespace {
constexpr float kFastest = 100;
float Finite(float value) {
  return std::isfinite(value) ? value : 1;
}
}  // namespace

Voice::~Voice() {
  Drop();
}

// With a filter the mixer has to take the track out, since the filter mustn't be called once this
// returns; otherwise the flag is enough.
void Voice::Drop() {
  if (!track_) return;
  if (filter_) {
    mixer_.Remove(track_);
  } else {
    track_->stopped = true;
  }
  track_.reset();
}

void Voice::SetSound(std::shared_ptr<const SoundData> sound) {
  Drop();
  sound_ = std::move(sound);
  position_ = 0;
  moved_ = true;
}

void Voice::Begin(double seconds, double delaySeconds, bool goesOn) {
  Track::Start start;
  start.sound = sound_;
  start.seconds = seconds;
  start.until = until_;
  start.delay = std::llround(delaySeconds * mixer_.rate());
  // Only a start at second 0 after a move goes without a fade, so that the sound's first samples
  // keep their force.
  start.fadeIn = !moved_ || seconds > 0;
  start.loop = loop_;
  start.volume = volume_;
  start.speed = speed_;
  start.pitch = pitch_;
  start.previous = track_;
  start.goesOn = goesOn;
  start.filter = filter_;
  start.fadeOut = FadeFrames();
  start.name = name_;
  track_ = mixer_.Play(std::move(start));
  // Position never answers less than heard_, so a new place has to reset it, while a track that
  // goes on keeps it.
  if (!goesOn) heard_ = seconds;
  moved_ = false;
}

void Voice::Play(double delaySeconds) {
  if (!sound_ || IsPlaying() || IsAtEnd()) return;
  const double position = Position();
  track_.reset();
  Begin(position, std::max(0.0, delaySeconds), false);
}

void Voice::Pause() {
  if (!IsPlaying()) return;
  position_ = Position();
  Drop();
}

// A track that was paused is let go, so one that is over has ended by itself.
bool Voice::IsAtEnd() const {
  return sound_ && ((track_ && track_->over) || Position() >= Length());
}

double Voice::Position() const {
  if (!track_) return position_;
  heard_ = std::max(heard_, track_->line.At(mixer_.HeardFrames()));
  // Within the sound: its very end is the length, not the start of another round.
  const double length = Length();
  // With a length of 10, 25 gives 25 - 2 * 10 = 5, and 20 gives 10, not 0.
  return heard_ > length ? heard_ - (std::ceil(heard_ / length) - 1) * length : heard_;
}

void Voice::Seek(double seconds) {
  const double target = std::isfinite(seconds) ? std::clamp(seconds, 0.0, Length()) : 0;
  moved_ = true;
  until_ = Track::kNever;
  if (IsPlaying() && target < Length()) {
    Begin(target, double(track_->delay) / mixer_.rate(), false);
    return;
  }
  Drop();
  position_ = target;
}

void Voice::SetVolume(float volume) {
  volume_ = Finite(volume);
  if (track_) track_->volume = volume_;
}

void Voice::SetSpeed(float speed, float pitch) {
  speed = std::clamp(Finite(speed), 0.0f, kFastest);
  // Speed may be 0 but pitch may not: the stretching divides by it.
  pitch = std::clamp(Finite(pitch), 1 / kFastest, kFastest);
  if (speed == speed_ && pitch == pitch_) return;
  speed_ = speed;
  const bool turned = pitch != pitch_;
  pitch_ = pitch;
  if (!IsPlaying()) return;
  // A stretched track has its speed built into its plan, so even a new speed alone takes a new
  // track.
  if (turned || track_->stretched) {
    Begin(track_->place / sound_->frequency(), 0, true);
  } else {
    track_->speed = speed;
  }
}

int Voice::FadeFrames() const {
  return std::max(Track::kRamp, int(fadeOut_ * float(mixer_.rate())));
}

void Voice::SetFadeOut(float seconds) {
  fadeOut_ = Finite(seconds);
  if (track_) track_->fadeOut = FadeFrames();
}

// There are few names, and the audio thread may read one at any time: they are kept for good.
void Voice::SetName(std::string_view name) {
  // A set never moves its entries, so pointers to them outlast later additions.
  static auto* const names = new std::set<std::string, std::less<>>;
  const auto known = names->find(name);
  name_ = known != names->end() ? &*known : &*names->emplace(name).first;
}

void Voice::SetLoop(bool loop) {
  loop_ = loop;
  if (track_) track_->loop = loop;
}

void Voice::SetFilter(SoundFilter filter) {
  const bool playing = IsPlaying();
  if (playing) position_ = Position();
  if (track_ && filter_) mixer_.Remove(track_);
  // Drop looks at filter_ to choose its way, so it has to run before the new one is set.
  if (playing) Drop();
  filter_ = filter ? std::make_shared<const SoundFilter>(std::move(filter)) : nullptr;
  if (playing) Play();
}

}  // namespace engine
