/*
 * Brings the mixer's sound out in one of three ways. A device asks for buffers through its
 * callback; under the drivers "dummy" and "disk" a thread asks for them at the same pace; and
 * where there is neither, Frame mixes on the main thread as much time as has passed. Frame calls
 * Mix only while HasThread is false, so that just one side drives the mixer. Once a second, at
 * most, the main thread looks whether a device has vanished or a new one can be opened. `asked_`
 * is the time up to which the main thread has mixed.
 */
#include "engine/sound/output.h"

#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/sound/mixer.h"
#include "engine/sound/recorder.h"

namespace engine {
namespace {

// 256 frames at 48000 Hz are about 5.3 ms. Both are wishes: the first device opened may change
// them, and the mixer is then built with what it got.
constexpr int kRate = 48000, kBufferFrames = 256;
constexpr double kLookForDeviceSeconds = 1;

double SystemSeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

class Output {
 public:
  Output() : headless_(!App::Current() || App::Current()->options().headless) {
    Mixer::Options options{.rate = kRate, .bufferFrames = kBufferFrames, .worksAhead = !headless_};
    options.now = headless_ ? std::function<double()>([this] { return time_; }) : SystemSeconds;
    SDL_AudioSpec got{};
    if (!headless_ && !SDL_WasInit(SDL_INIT_AUDIO)) SDL_InitSubSystem(SDL_INIT_AUDIO);
    // Opened before the mixer exists, so that the mixer can take over the device's rate and buffer
    // size. SDL opens a device paused: no callback comes, and finds no mixer, until Start below.
    if (!headless_ && !HasNoCard() &&
        Open(got, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE | SDL_AUDIO_ALLOW_SAMPLES_CHANGE)) {
      options.rate = got.freq;
      options.bufferFrames = got.samples;
    }
    mixer = std::make_unique<Mixer>(std::move(options));
    time_ = asked_ = mixerNow();
    // The thread uses the mixer from its first turn on, so it starts only now.
    if (!headless_ && HasNoCard()) card_ = std::thread([this] { PlayForNobody(); });
    Start();
  }
  ~Output() {
    // The thread and the device both call into this object: they have to end before its members
    // go.
    quit_ = true;
    if (card_.joinable()) card_.join();
    if (device_) SDL_CloseAudioDevice(device_);
    if (!headless_) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Frame() {
    if (!headless_ && !card_.joinable()) WatchDevice();
    mixer->CleanUp();
    if (HasThread()) return;
    time_ = headless_ ? time_ + Time().RealDeltaTime() : SystemSeconds();
    // After a time without frames there is nobody to make up for it.
    if (!headless_ && time_ - asked_ > 0.25) asked_ = time_;
    if (testBuffers || !headless_) {
      // Whole buffers, until the time asked for lies behind the present. With 480 frames at 48000
      // Hz and a first frame at 16 ms, buffers are made for 0 and 10 ms, and `asked_` stands at 20
      // ms.
      const int frames = testBuffers ? testBuffers : mixer->bufferFrames();
      while (asked_ <= time_) Mix(frames);
    } else {
      // A clock that jumps by days is followed by the hour: more frames have no place in an int.
      while (time_ - asked_ > 3600) Mix(3600 * mixer->rate());
      // The small addition keeps a product like 799.9999 from being cut to 799. What is left of a
      // frame isn't lost: `asked_` advances by whole frames only, so the rest counts the next
      // time.
      Mix(int((time_ - asked_) * mixer->rate() + 0.001));
    }
  }

  // The order matters: the mixer must still be asked for buffers while it fades, so the device is
  // stopped only after the silence has come out, or after the wait has run out. Asked for the
  // state it is in already, it does nothing.
  void SetPaused(bool paused) {
    if (paused == mixer->IsSuspended()) return;
    mixer->SetSilent(paused);
    if (paused) AwaitSilence();
    mixer->SetSuspended(paused);
    if (device_) SDL_PauseAudioDevice(device_, paused);
    isPaused_ = paused;
  }

  // If the files can't be opened, the constructor throws before anything changes here, and a
  // recorder from before goes on.
  void Record(const std::string& path) {
    auto recorder = std::make_unique<SoundRecorder>(path, mixer->rate());
    recorder_ = recorder.get();
    keptRecorder_ = std::move(recorder);
  }

  std::unique_ptr<Mixer> mixer;
  int testBuffers = 0;
  bool recording = false;
  std::vector<float> recorded;
  std::vector<SoundMark> marks;

 private:
  double mixerNow() const { return headless_ ? 0 : SystemSeconds(); }

  // The first time there is no mixer yet, and the constants are asked for. A later device is asked
  // for the mixer's own rate and buffer size.
  bool Open(SDL_AudioSpec& got, int allowedChanges) {
    if (!SDL_WasInit(SDL_INIT_AUDIO) && SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = mixer ? mixer->rate() : kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = Uint16(mixer ? mixer->bufferFrames() : kBufferFrames);
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int size) {
      // SDL counts bytes: 256 stereo frames come as 2048 bytes, which are 512 floats.
      static_cast<Output*>(self)->Answer({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, allowedChanges);
    if (!device_) LogWarning(std::string("No sound device: ") + SDL_GetError());
    // After a success it is -1, which is no number of devices: when this device vanishes, the same
    // look already tries to open another.
    devicesWhenFailed_ = device_ ? -1 : SDL_GetNumAudioDevices(0);
    return device_ != 0;
  }
  // The device asks for sound, on its thread.
  void Answer(std::span<float> stereo) {
    mixer->Render(stereo, SystemSeconds());
    if (SoundRecorder* const recorder = recorder_)
      recorder->Take(stereo, mixer->marks(), mixer->MixedFrames());
  }
  // These drivers keep bad time, and the field would follow them.
  static bool HasNoCard() {
    const char* const driver = SDL_GetCurrentAudioDriver();
    return driver && (std::string_view(driver) == "dummy" || std::string_view(driver) == "disk");
  }
  // So each buffer is made when it is due.
  void PlayForNobody() {
    constexpr double kLostSeconds = 0.1;
    std::vector<float> stereo(size_t(2 * mixer->bufferFrames()));
    // `due` grows by the length of a buffer, not from the moment of waking, so that late wakings
    // don't add up. Whoever is more than 0.1 s late starts anew from now: after a stall of a
    // second some 188 buffers would come in one burst.
    for (double due = SystemSeconds(); !quit_; due += double(mixer->bufferFrames()) / mixer->rate()) {
      const double now = SystemSeconds();
      if (now - due > kLostSeconds) due = now;
      if (due > now) std::this_thread::sleep_for(std::chrono::duration<double>(due - now));
      // While paused the loop keeps its pace but asks for nothing.
      if (!isPaused_) Answer(stereo);
    }
  }
  bool HasThread() const { return device_ || card_.joinable(); }
  void AwaitSilence() {
    constexpr double kLongest = 0.1;  // a device that has stopped never gets there
    // Without a thread nobody else would ask the mixer for the buffer in which it fades.
    if (!HasThread()) return Mix(mixer->bufferFrames());
    const double start = SystemSeconds();
    while (!mixer->HasFallenSilent() && SystemSeconds() - start < kLongest) SDL_Delay(1);
  }
  // A device that comes while the sound is suspended stays paused until SetPaused wakes it.
  void Start() {
    if (device_) SDL_PauseAudioDevice(device_, mixer->IsSuspended());
  }

  // A device can vanish, and another one come, at any time. The mixer keeps its rate: the system converts.
  void WatchDevice() {
    const double now = SystemSeconds();
    if (now < nextLook_) return;
    nextLook_ = now + kLookForDeviceSeconds;
    if (device_) {
      if (SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_STOPPED) return;
      SDL_CloseAudioDevice(device_);
      // From here on HasThread is false and Frame mixes by itself. `asked_` stood still while the
      // device played, so it is set to now.
      device_ = 0;
      asked_ = now;
      LogInfo("The sound device is gone");
    }
    if (!SDL_WasInit(SDL_INIT_AUDIO) || SDL_GetNumAudioDevices(0) == devicesWhenFailed_) return;
    SDL_AudioSpec got{};
    if (Open(got, SDL_AUDIO_ALLOW_SAMPLES_CHANGE)) {
      // The new device is still paused, so the mixer knows the new buffer size before the first
      // callback.
      mixer->SetBufferFrames(got.samples);
      mixer->RestartClock();
      Start();
    }
  }

  void Mix(int frames) {
    if (frames <= 0) return;
    // Nothing needs to be computed while all is silent, except for a recording, which needs the
    // silent frames as well to keep its time.
    if (mixer->IsSilent() && !recording && !recorder_) {
      mixer->Skip(frames, asked_);
    } else {
      // In parts, so that stretched sound is always ready.
      const int most = testBuffers ? frames : 4096;
      // 10000 frames are made as 4096, 4096 and 1808. Each part is rendered for its own time,
      // `done` frames after `asked_`.
      for (int done = 0; done < frames; done += most) {
        buffer_.resize(2 * size_t(std::min(most, frames - done)));
        mixer->WorkAhead();
        mixer->Render(buffer_, asked_ + double(done) / mixer->rate());
        if (SoundRecorder* const recorder = recorder_)
          recorder->Take(buffer_, mixer->marks(), mixer->MixedFrames());
        if (!recording) continue;
        recorded.insert(recorded.end(), buffer_.begin(), buffer_.end());
        for (SoundMark mark : mixer->marks()) {
          // From the mixer's count to that of the recording, both of which now end with this
          // buffer. If the mixer stands at 10000 and 4000 frames are recorded, a mark at 9900
          // becomes 3900.
          mark.frame += int64_t(recorded.size() / 2) - mixer->MixedFrames();
          marks.push_back(mark);
        }
      }
    }
    asked_ += double(frames) / mixer->rate();
  }

  const bool headless_;
  SDL_AudioDeviceID device_ = 0;
  std::thread card_;  // in place of a device, where there is none but the game shall play as if
  std::atomic<bool> isPaused_ = false, quit_ = false;
  std::unique_ptr<SoundRecorder> keptRecorder_;
  std::atomic<SoundRecorder*> recorder_ = nullptr;
  double nextLook_ = 0;
  int devicesWhenFailed_ = -1;   // there is no use in trying again until that changes
  double time_ = 0, asked_ = 0;  // now, and up to when sound has been asked for
  std::vector<float> buffer_;
};

// The first step creates the Output once the window is open; the others use the same one for the
// whole run.
const bool outputRegistered = AddStartStep(StartStage::WindowOpen, [] { PerRun<Output>(); }) &&
                              AddFrameStep(FrameStep::Input, [] { PerRun<Output>().Frame(); }) &&
                              AddPauseStep([](bool paused) { PerRun<Output>().SetPaused(paused); });

}  // namespace

Mixer& mixer() {
  return *PerRun<Output>().mixer;
}

void SetTestBuffers(int frames) {
  Output& output = PerRun<Output>();
  output.testBuffers = frames;
  // With 0 the mixer keeps the buffer size it has; only the way Frame asks for sound changes.
  if (frames) output.mixer->SetBufferFrames(frames);
}

void RecordSound(const std::string& path) {
  PerRun<Output>().Record(path);
}

void SuspendSound(bool suspended) {
  PerRun<Output>().SetPaused(suspended);
}

// Whichever of the two lists is asked for first starts both, so that the marks fit the samples.
std::vector<SoundMark>& RecordedMarks() {
  PerRun<Output>().recording = true;
  return PerRun<Output>().marks;
}

std::vector<float>& RecordedSound() {
  PerRun<Output>().recording = true;
  return PerRun<Output>().recorded;
}

}  // namespace engine
