/*
 * Mixes all playing tracks into one stereo stream and keeps a clock that tells which frame is
 * being heard. The main thread edits tracks_ and publishes copies of it, and Render reads the
 * published copy without a lock. Each track is read plain or stretched into buffer_, filtered, and
 * added with its volume ramp; the sum then passes the limiter and the overall fade. The worker
 * fills stretched sounds ahead of time, by its own thread or through WorkAhead. Flags such as over
 * and stopped carry messages between the threads.
 */
#include "engine/sound/mixer.h"

#include <condition_variable>
#include <memory_resource>
#include <thread>

#include "engine/sound/resample.h"

namespace engine {
namespace {

constexpr int kMostFrames = 4096;        // mixed at a time
constexpr size_t kUsualTracks = 64;      // more take memory when they begin
constexpr int kPlane = 8192;             // frames of a sound read at a time
constexpr size_t kMostMarks = 256;       // of one buffer; more are left out
constexpr float kLoudest = 1000;         // no sound is; it is a broken sample
constexpr double kEvenOutSeconds = 1.5;  // devices ask early and late; over this time they are right
constexpr double kLostSeconds = 0.1;     // later than this, the device has stood still
constexpr double kLateSeconds = 0.05;    // so long the sound is taken to go on without a new buffer

// The step is applied before the first frame, so the last one lands on the goal: from gain 0 with
// step 0.25, four frames get 0.25, 0.5, 0.75 and 1. Even channels go left, odd ones right, mono to
// both.
void Add(std::span<const float> samples, int channels, float gain, float gainStep, float* stereo) {
  // NaN fails the comparison too and becomes 0; otherwise it would spoil the whole sum.
  const auto clean = [](float sample) { return std::abs(sample) <= kLoudest ? sample : 0.0f; };
  const size_t frames = samples.size() / channels;
  if (channels == 2) {
    for (size_t i = 0; i < frames; ++i) {
      const float now = gain + gainStep * float(i + 1);
      stereo[2 * i] += clean(samples[2 * i]) * now;
      stereo[2 * i + 1] += clean(samples[2 * i + 1]) * now;
    }
    return;
  }
  for (size_t i = 0; i < frames; ++i) {
    const float now = gain + gainStep * float(i + 1);
    for (int c = 0; c < channels; ++c) {
      const float sample = clean(samples[i * channels + c]) * now;
      if (channels == 1 || c % 2 == 0) stereo[2 * i] += sample;
      if (channels == 1 || c % 2 == 1) stereo[2 * i + 1] += sample;
    }
  }
}

// What a track took serves the next ones. The worker, too, may be the last to let go of one. It is never
// destroyed: a voice can outlive its mixer.
std::pmr::polymorphic_allocator<Track> TrackMemory() {
  static auto* const memory = new std::pmr::synchronized_pool_resource;
  return memory;
}

}  // namespace

// Keeps stretched sounds ahead of the audio thread.
class Mixer::Worker {
 public:
  Worker(bool ownThread, int prefill) : prefill_(prefill) {
    if (ownThread) thread_ = std::thread([this] { Run(); });
  }
  ~Worker() {
    {
      // Run tests quit_ and begins to wait under this same lock, so the notification can't slip in
      // between.
      const std::lock_guard lock(mutex_);
      quit_ = true;
    }
    wake_.notify_one();
    if (thread_.joinable()) thread_.join();
  }

  // The beginning is made here and now: it has to sound in the next buffer.
  void Add(const std::shared_ptr<Track>& track) {
    // Filled before the worker knows of the track, so two threads never fill the same one.
    track->stretched->Fill(prefill_);
    {
      const std::lock_guard lock(mutex_);
      tracks_.push_back(track);
    }
    wake_.notify_one();
  }

  void Round() {
    {
      const std::lock_guard lock(mutex_);
      std::erase_if(tracks_, [](const auto& track) { return track->over.load(); });
      // The copy lets Fill work without the lock, so Add needn't wait for it. round_ itself has no
      // lock: Round belongs to one thread, the worker's own or, without that, the caller of
      // WorkAhead.
      round_ = tracks_;
    }
    for (const std::shared_ptr<Track>& track : round_) {
      track->stretched->SetLoop(track->loop);
      track->stretched->Fill(std::numeric_limits<int>::max());
    }
    // Held on to, a finished track would live on while the worker sleeps.
    round_.clear();
  }

 private:
  void Run() {
    while (true) {
      Round();
      std::unique_lock lock(mutex_);
      if (quit_) return;
      if (tracks_.empty()) {
        wake_.wait(lock, [this] { return quit_ || !tracks_.empty(); });
      } else {
        // The audio thread takes samples without telling anyone, so the worker looks again by
        // itself.
        wake_.wait_for(lock, std::chrono::milliseconds(10));
      }
    }
  }

  const int prefill_;
  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<std::shared_ptr<Track>> tracks_, round_;
  bool quit_ = false;
  std::thread thread_;
};

Mixer::Mixer(Options options)
    : options_(std::move(options)),
      bufferFrames_(options_.bufferFrames),
      limiter_(options_.rate),
      planes_(size_t(kPlane) * SoundData::kMaxChannels),
      buffer_(size_t(kMostFrames) * SoundData::kMaxChannels),
      worker_(std::make_unique<Worker>(options_.worksAhead,
                                       std::max(options_.rate / 25, 2 * options_.bufferFrames))) {
  // Render must not allocate, so its marks get all their room here.
  marks_.reserve(kMostMarks);
  tracks_.reserve(kUsualTracks);
  for (Tracks& list : lists_) list.reserve(kUsualTracks);
}

Mixer::~Mixer() = default;

// --- The audio thread ---

void Mixer::Render(std::span<float> stereo, double askedAt) {
  std::fill(stereo.begin(), stereo.end(), 0.0f);
  marks_.clear();
  if (suspended_) return;
  FollowClock(askedAt, int(stereo.size() / 2));

  const Tracks* tracks;
  // Names the list and then looks whether it is still the current one. If Publish switched in
  // between, it may already be writing to the named list, so the newer one is tried.
  do {
    tracks = current_;
    inUse_ = tracks;
  } while (tracks != current_);

  // All begin before any is mixed: a track that replaces another stops it here, in time for this
  // very buffer.
  for (const std::shared_ptr<Track>& track : *tracks) {
    if (!track->started) Begin(*track);
  }
  // buffer_ holds kMostFrames frames, so a request for 10000 is mixed as 4096, 4096 and 1808.
  for (size_t done = 0; done < stereo.size();) {
    const std::span<float> part =
        stereo.subspan(done, std::min<size_t>(stereo.size() - done, 2 * kMostFrames));
    for (const std::shared_ptr<Track>& track : *tracks) {
      if (!track->over) MixTrack(*track, part);
    }
    mixed_.store(mixed_ + int64_t(part.size() / 2), std::memory_order_release);
    done += part.size();
  }
  // From here on Remove need not wait; the rest doesn't touch the tracks.
  inUse_ = nullptr;
  limiter_.Apply(stereo);
  FadeAll(stereo);
}

void Mixer::FadeAll(std::span<float> stereo) {
  const float before = loudness_, now = silent_ ? 0 : 1;
  if (before == 1 && now == 1) return;
  const float step = (now - before) / float(stereo.size());
  // The ramp spans the buffer: over 512 samples from 1 to 0, each step is -1/512 and the last
  // sample is multiplied by 0.
  for (size_t i = 0; i < stereo.size(); ++i) stereo[i] *= before + step * float(i + 1);
  loudness_ = now;
}

void Mixer::Skip(int frames, double askedAt) {
  if (suspended_) return;
  // Must come before mixed_ grows, as in Render: the clock ties the time to the first of these
  // frames.
  FollowClock(askedAt, frames);
  mixed_ += frames;
}

void Mixer::FollowClock(double askedAt, int frames) {
  const double seconds = double(frames) / options_.rate;
  double error = askedAt - expected_;
  if (newClock_.exchange(false) || std::abs(error) > kLostSeconds) {
    expected_ = askedAt;
    clockBuffers_ = error = 0;
  }
  ++clockBuffers_;
  // The first buffers count as a plain average, later ones with a small fixed weight. For 256
  // frames at 48 kHz that weight is about 0.0035, reached after some 280 buffers; a request 3 ms
  // late then shifts the expectation by only 0.01 ms.
  expected_ += error * std::max(1.0 / double(clockBuffers_), seconds / (seconds + kEvenOutSeconds));
  // With 48000 frames mixed at 48 kHz and the request expected at second 10, frame 0 belongs to
  // second 9.
  zeroTime_ = expected_ - double(mixed_) / options_.rate;
  clockRuns_ = true;
  expected_ += seconds;
}

void Mixer::Begin(Track& track) {
  if (track.previous) {
    Track& before = *track.previous;
    before.stopped = true;
    if (track.goesOn) {
      before.fadeOut = Track::kRamp;  // else both would be heard for a while
      const double length = double(track.sound->frames());
      // Whole loops already played: at place 250 in a sound of 100 frames, the current loop began
      // at 200.
      track.round = std::floor(before.place / length) * length;
      if (track.stretched) {
        // The stretched sound was prepared from the place known at creation, but the old track
        // played on. What it gained is turned into output frames to throw away: 960 frames of the
        // sound at double speed and equal rates make 480.
        const double frames = before.place - track.place;
        const double perFrame = double(track.speed) * track.sound->frequency() / options_.rate;
        track.behind = std::max<int64_t>(0, std::llround(frames / perFrame));
      }
      track.place = before.place.load();
      track.delay = before.delay.load();
    }
  }
  // Starting from 0, MixTrack finds a new target and ramps up to it; otherwise the full volume is
  // there at once.
  track.gain = track.target = track.fadeIn || track.goesOn ? 0 : track.volume.load();
  track.started = true;
}

void Mixer::MixTrack(Track& track, std::span<float> stereo) {
  int64_t start = mixed_;
  // A delay of 1000 in parts of 480 frames leaves 520, then 40; the third part begins 40 frames
  // in. A track stopped while it waits ends unheard.
  if (const int64_t delay = track.delay; delay > 0) {
    const int64_t wait = std::min<int64_t>(delay, stereo.size() / 2);
    track.delay = delay - wait;
    track.over = track.stopped.load();
    start += wait;
    stereo = stereo.subspan(2 * wait);
    if (stereo.empty() || track.over) return;
  }
  const SoundData& sound = *track.sound;
  const double speed = track.speed;
  const double step = speed * sound.frequency() / options_.rate;
  // Looks a part and a ramp ahead, so that a fade of kRamp frames can finish before the limit.
  if (track.place + (double(stereo.size() / 2) + Track::kRamp) * step > track.until) track.stopped = true;
  const bool stopped = track.stopped;
  const double second = 1.0 / sound.frequency();
  track.line.Mark(start, track.place * second, speed / options_.rate);

  const float target = stopped ? 0 : track.volume.load();
  // The ramp is set only when the target changes; otherwise each part would start it afresh and it
  // would never end.
  if (target != track.target) {
    track.target = target;
    track.ramp = target == 0 ? track.fadeOut.load() : Track::kRamp;
  }
  const float volumeBefore = track.gain;
  const double placeBefore = track.place;
  int frames = int(stereo.size() / 2);
  if (stopped) frames = std::min(frames, track.ramp);
  const int got = track.stretched ? ReadStretched(track, frames, speed) : ReadPlain(track, frames, speed);
  // The sound ends here, or the worker was late.
  if (got < frames) track.line.Mark(start + got, track.place * second, 0);

  const std::span<float> samples(buffer_.data(), size_t(got) * sound.channels());
  if (track.filter) (*track.filter)(samples, sound.channels());
  AddWithRamp(track, samples, stereo.data());
  // A late worker doesn't hold up the end.
  if (stopped && (track.ramp -= frames - got) <= 0) track.over = true;
  MarkChange(track, start, stopped ? frames : got, placeBefore * second, volumeBefore);
}

void Mixer::AddWithRamp(Track& track, std::span<const float> samples, float* stereo) {
  const int channels = track.sound->channels(), frames = int(samples.size()) / channels;
  const int ramp = std::min(frames, track.ramp);
  const float own = track.sound->Volume();
  if (ramp > 0) {
    // The rest of the way over the rest of the ramp, so a ramp may span several parts: from 0 to 1
    // in 480 frames, the first 256 reach 0.533 and leave 224.
    const float step = (track.target - track.gain) / float(track.ramp);
    Add(samples.first(size_t(ramp) * channels), channels, track.gain * own, step * own, stereo);
    track.gain += step * float(ramp);
    track.ramp -= ramp;
  }
  if (track.ramp > 0) return;
  // Set exactly, without rounding left over, because MarkChange compares the gain with 0.
  track.gain = track.target;
  Add(samples.subspan(size_t(ramp) * channels), channels, track.gain * own, 0, stereo + 2 * ramp);
}

void Mixer::MarkChange(Track& track, int64_t start, int frames, double place, float volumeBefore) {
  constexpr double kOneFall = 0.05;  // seconds between two steps of the same
  const int64_t end = start + frames;
  if (track.target > 0) track.level = track.target;
  if (track.gain < volumeBefore) {
    // Falls that follow each other within kOneFall count as one, so a fade made of many small
    // volume changes is measured from its first step.
    if (track.fallsSince < 0 || start - track.fellLast > kOneFall * options_.rate) track.fallsSince = start;
    track.fellLast = end;
  } else if (track.gain > volumeBefore) {
    track.fallsSince = -1;
  }
  const bool isSilent = track.gain == 0 && track.target == 0;
  const auto mark = [&](bool begins, int64_t frame, double second, float fell) {
    track.sounds = begins;
    // One more would make the vector allocate on the audio thread. The track's state is already
    // updated, so later marks still fit.
    if (marks_.size() == kMostMarks) return;
    const double round = track.round / track.sound->frequency();
    marks_.push_back({begins, track.name, frame, track.level, track.speed, second - round, fell});
  };
  if (!track.sounds && !isSilent && !track.over) mark(true, start, place, -1);
  if (!track.sounds || !(isSilent || track.over)) return;
  const float fell =
      isSilent ? float(end - std::max<int64_t>(track.fallsSince, 0)) / float(options_.rate) : -1;
  mark(false, end, track.place / track.sound->frequency(), fell);
}

int Mixer::ReadPlain(Track& track, int frames, double speed) {
  const SoundData& sound = *track.sound;
  const int channels = sound.channels();
  const bool loop = track.loop;
  double step = speed * sound.frequency() / options_.rate;
  // Rounding in the division mustn't cost the plain copy below, which needs no resampling.
  if (std::abs(step - 1) < 1e-6) step = 1;
  double place = track.place;
  float* out = buffer_.data();
  int done = 0;
  while (done < frames) {
    double at = place - track.round;
    if (at >= double(sound.frames())) {
      if (!loop) {
        place = track.round + double(sound.frames());
        track.over = true;
        break;
      }
      track.round += double(sound.frames());
      continue;
    }
    const double whole = std::floor(at);
    int count = frames - done;
    // Only frames that begin inside the sound: at 97 of 100 with step 2, these are the two at 97
    // and 99. Step 0 stays where it is and mustn't be divided by.
    if (step > 0 && !loop) count = std::min<double>(count, std::ceil((double(sound.frames()) - at) / step));
    if (step == 1 && at == whole) {
      count = std::min<double>(count, double(sound.frames()) - at);
      sound.Read(int64_t(whole), {out, size_t(count) * channels});
    } else {
      constexpr int kAround = kFramesBefore + 2 + kFramesAfter;
      // As many frames as the planes have source for, including the neighbours that the resampler
      // needs, but at least one, so that the loop moves on.
      if (step > 0) count = std::clamp<double>(count, 1, std::max(1.0, (kPlane - kAround) / step));
      const int needed = int((at - whole) + (count - 1) * step) + kAround;
      sound.ReadPlanes(int64_t(whole) - kFramesBefore, std::min(needed, kPlane), loop, planes_.data(),
                       kPlane);
      Resample(planes_.data(), kPlane, channels, kFramesBefore + (at - whole), step, out, count);
    }
    place += count * step;
    out += size_t(count) * channels;
    done += count;
  }
  track.place = place;
  return done;
}

int Mixer::ReadStretched(Track& track, int frames, double speed) {
  StretchedSound& stretched = *track.stretched;
  // What the old track has already played is thrown away first. With 700 behind and 500 ready, 200
  // remain and nothing sounds in this part.
  if (track.behind > 0)
    track.behind -= stretched.Take(nullptr, int(std::min<int64_t>(track.behind, stretched.Ready())));
  const int got = track.behind > 0 ? 0 : stretched.Take(buffer_.data(), frames);
  track.place = track.place + got * speed * track.sound->frequency() / options_.rate;
  // Too few frames alone may just mean a late worker; then the track goes on.
  if (got < frames && stretched.IsOver()) {
    const double length = double(track.sound->frames());
    // The summed place is only nearly right at the end. It snaps to a whole number of lengths:
    // 47990 of 48000 becomes 48000.
    track.place = std::max(1.0, std::round(track.place / length)) * length;
    track.over = true;
  }
  return got;
}

// --- The main thread ---

double Mixer::HeardFrames() const {
  if (!clockRuns_) return standsAt_;
  const double heard = (options_.now() - zeroTime_) * options_.rate;
  // If buffers stop coming, the clock runs on but the sound doesn't: at 48 kHz the answer stops
  // 2400 frames past the last one mixed.
  return std::min(heard, double(MixedFrames()) + kLateSeconds * options_.rate);
}

void Mixer::SetSuspended(bool suspended) {
  if (suspended == suspended_) return;
  if (suspended) {
    // Read while the clock still runs, since HeardFrames returns this very value once it doesn't.
    standsAt_ = HeardFrames();
    suspended_ = true;
    clockRuns_ = false;
  } else {
    // Set before the audio thread may go on, so that its first buffer starts the clock anew. Until
    // then HeardFrames keeps the standing value.
    newClock_ = true;
    suspended_ = false;
  }
}

void Mixer::WorkAhead() {
  worker_->Round();
}

std::shared_ptr<Track> Mixer::Play(Track::Start start) {
  auto track = std::allocate_shared<Track>(TrackMemory(), std::move(start), options_.rate);
  if (track->stretched) worker_->Add(track);
  tracks_.push_back(track);
  Publish();
  return track;
}

void Mixer::Remove(const std::shared_ptr<Track>& track) {
  track->over = true;
  if (std::erase(tracks_, track)) Publish();
  // The list just published lacks the track. Only an older list, still being read, can contain it,
  // so the wait ends when the audio thread names the current one or none.
  for (const Tracks* used = inUse_; used && used != current_; used = inUse_) std::this_thread::yield();
}

void Mixer::CleanUp() {
  bool changed = false;
  for (const std::shared_ptr<Track>& track : tracks_) {
    // Begin is done with the predecessor by then. Dropping it here keeps a chain of replaced
    // tracks from staying alive.
    if (track->started) track->previous.reset();
    changed |= track->over;
  }
  if (changed) {
    std::erase_if(tracks_, [](const auto& track) { return track->over.load(); });
    Publish();
  }
  // Needed even without a change: a list that was still being read at the last Publish can be
  // emptied only later.
  EmptyUnread();
}

void Mixer::Publish() {
  const auto isFree = [this](const Tracks& list) { return &list != current_ && &list != inUse_; };
  // At most two of the three lists are taken, one current and one in use, so a free one is found.
  // It is filled before current_ points to it.
  Tracks& next = *std::ranges::find_if(lists_, isFree);
  next = tracks_;
  current_ = &next;
  EmptyUnread();
}

// What nobody hears any more lives no longer.
void Mixer::EmptyUnread() {
  for (Tracks& list : lists_) {
    if (&list != current_ && &list != inUse_) list.clear();
  }
}

}  // namespace engine
