// Plays a file through the song voice, or writes what the device would have got:
//   hear FILE [--from SECONDS] [--speed X] [--keep-pitch] [out.wav]
// or says what is wrong with a recording of the game, made by `./play --record out.wav`:
//   hear check out.wav

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"
#include "engine/sound/song_voice.h"
#include "kit/hearing/hearing.h"
#include "kit/sound_file.h"

using namespace engine;

namespace {

// An empty out makes main play the file aloud instead of writing it.
struct Request {
  std::string file, out;
  double from = 0;
  float speed = 1;
  bool keepsPitch = false;
};

// Leaves by exit, so the destructors of locals such as the app and the voice don't run.
[[noreturn]] void Fail(const std::string& message) {
  std::fprintf(stderr, "hear: %s\n", message.c_str());
  std::exit(1);
}

Request Read(int count, char** words) {
  Request request;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    // Moves i on to the value, so that the loop doesn't take it for a file: for "--from 12" with i
    // at 1 it reads word 2, and the loop goes on with word 3. An option at the end of the line
    // fails here.
    const auto number = [&] {
      const auto value = ++i < count ? ParseNumber(words[i]) : std::nullopt;
      if (!value) Fail(word + " needs a number");
      return *value;
    };
    if (word == "--from") {
      request.from = number();
    } else if (word == "--speed") {
      request.speed = float(number());
    } else if (word == "--keep-pitch") {
      request.keepsPitch = true;
    } else if (request.file.empty()) {
      request.file = std::filesystem::absolute(word);
    } else {
      // A further free word replaces the output named before it.
      request.out = word;
    }
  }
  if (request.file.empty())
    Fail("which file? hear FILE [--from SECONDS] [--speed X] [--keep-pitch] [out.wav]");
  return request;
}

void Start(SongVoice& song, const Request& request) {
  song.SetSpeed(request.speed);
  song.SetKeepsPitch(request.keepsPitch);
  song.Open(request.file);
  song.Seek(request.from);
  song.Play();
}

// Whether there is more to come.
bool GoesOn(const SongVoice& song, const Request& request) {
  // Ends the program, so the loops that ask this need no failure check of their own. Opening
  // counts as going on, since otherwise they could stop before the song had begun.
  if (song.state() == SongVoice::State::Failed) Fail(request.file + " can't be played");
  return song.state() == SongVoice::State::Opening || song.IsPlaying();
}

void Write(const Request& request) {
  TestApp app;
  SongVoice song(mixer());
  Start(song, request);
  app.step(2);
  // Throws away what was recorded while the voice got going; the Seek below returns to the asked
  // place, so that the recording begins there.
  RecordedSound().clear();
  song.Seek(request.from);
  while (GoesOn(song, request)) app.step();
  if (!WriteFile(std::filesystem::absolute(request.out),
                 EncodeSound(RecordedSound(), 2, mixer().rate(), SoundFormat::Wav))) {
    Fail(request.out + " can't be written");
  }
}

void Play(const Request& request) {
  // Has to come before the App is made. The 0 leaves a value alone that the environment already
  // has.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);  // nothing to see
  App app(AppOptions{});
  SongVoice song(mixer());
  Start(song, request);
  while (GoesOn(song, request)) {
    app.Step();
    // The carriage return writes over the same line, and without a line end it takes the flush to
    // show it.
    std::printf("\r%7.2f s", song.Position());
    std::fflush(stdout);
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
  }
  std::puts("");
}

int Check(const std::string& wav) {
  // The content lies beside the builds: build/play/tools/hear, build/content.
  const std::string content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../content";
  const hearing::Findings found =
      hearing::Listen(hearing::ReadRecording(std::filesystem::absolute(wav)), content);
  for (const hearing::Passage& one : found.passages)
    std::printf("%8.2f to %8.2f s  %6.1f LUFS  %s\n", one.from, one.to, one.loudness, one.name.c_str());
  std::puts(found.faults.empty() ? "Nothing to object to." : "");
  for (const std::string& fault : found.faults) std::puts(fault.c_str());
  return found.faults.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  // Needs exactly one more word: "hear check" alone plays a file named check.
  if (count == 3 && std::string_view(words[1]) == "check") {
    try {
      return Check(words[2]);
    } catch (const std::exception& error) {
      Fail(error.what());
    }
  }
  const Request request = Read(count, words);
  // Both leave a failure to Fail, which exits with 1, so coming back here means 0.
  request.out.empty() ? Play(request) : Write(request);
}
