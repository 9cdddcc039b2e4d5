// The songs of the programme, as assets/songs/NAME.song writes them.
//
//   song check [NAME...]           listens to some songs, or to all, and says what is wrong with them
//   song draw NAME OUT.png         chart and sound in one picture
//   song make NAME FOLDER [WORD...]  chart and sound; "old", "cut" (to ten seconds), "clicks", "followed"
//                                  (with a click on each tile made from the sound), "protected", with the
//                                  keys of assets/config/settings.json, "onsets" (an analysed level, and a
//                                  song list for it), and "wav", "flac", "opus", "mp3" or "m4a" for its sound
//                                  in those, too
//   song follow [NAME...]          makes tiles from the sound alone, played in five ways, and says how well
//   they
//                                  follow the notes
//   song list COUNT                a song list of that length, to try what a large one does

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/app/test_app.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/build.h"
#include "kit/content/drawing.h"
#include "kit/review/check.h"
#include "kit/review/follow.h"
#include "kit/review/made_list.h"
#include "kit/review/onsets.h"
#include "kit/songs/maker.h"
#include "kit/sound_file.h"

namespace {

namespace fs = std::filesystem;

// Complaints go to stderr, so stdout carries only results such as the song lists. The empty
// optional is passed on as it is, and each caller must test it before using the song.
std::optional<songs::Song> Read(const std::string& name) {
  std::vector<std::string> errors;
  auto song = songs::ReadSong("assets/songs/" + name + ".song", errors);
  for (const std::string& error : errors) std::fprintf(stderr, "%s\n", error.c_str());
  return song;
}

// No names means every song in the folder. Only the last ending is taken off, so "a.b.song"
// becomes "a.b", the form Read expects when it puts ".song" back on. If the folder yields nothing
// either, the throw ends in main's catch and exit code 1, so callers never get an empty list.
std::vector<std::string> OrAll(std::vector<std::string> names) {
  if (names.empty()) {
    for (const std::string& file : engine::ListFolder("assets/songs")) {
      if (fs::path(file).extension() == ".song") names.push_back(fs::path(file).stem());
    }
  }
  if (names.empty()) throw std::runtime_error("there is no assets/songs here");
  return names;
}

// Each song's review goes into its own slot, and printing waits until the loop is over, so the
// output follows the order of names whatever order ForAll works in.
int Check(const std::vector<std::string>& names) {
  std::vector<std::optional<songs::Review>> reviews(names.size());
  kit::ForAll(names.size(), [&](size_t i) {
    if (const auto song = Read(names[i])) reviews[i] = songs::Check(*song);
  });
  int faults = 0;
  for (const auto& review : reviews) {
    // An empty slot is a song that couldn't be read. It counts as one fault, as each complaint
    // does: one unreadable song and one with two complaints make 3, and any count above 0 gives
    // exit code 1.
    if (!review) {
      ++faults;
      continue;
    }
    std::printf("%s\n", review->programme.c_str());
    for (const std::string& complaint : review->complaints) std::printf("    %s\n", complaint.c_str());
    faults += int(review->complaints.size());
  }
  return faults ? 1 : 0;
}

int Follow(const std::vector<std::string>& names) {
  std::vector<std::vector<songs::Followed>> all(names.size());
  kit::ForAll(names.size(), [&](size_t i) {
    if (const auto song = Read(names[i])) all[i] = songs::Follow(*song);
  });
  int faults = 0;
  for (size_t i = 0; i < names.size(); ++i) {
    std::printf("%s\n", names[i].c_str());
    // No results, as after a failed Read, is a fault in itself. The loop below then doesn't run,
    // so all[i][0] is touched only when it exists.
    faults += all[i].empty();
    for (const songs::Followed& one : all[i]) {
      // The first way is the yardstick for the others of the same song. One that falls short of it
      // is marked "<" and makes the exit code 1.
      const bool falls = one.FallsShortOf(all[i][0]);
      std::printf(
          "  %-14s %5.1f %% on notes, %+3.0f ms  %4.2f a second  longest rest %4.1f s at %5.1f  %3.0f %% "
          "held  tempo %3d%s\n",
          one.how.c_str(), 100 * one.onNotes, 1000 * one.late, one.perSecond, one.longestRest, one.restAt,
          100 * one.held, one.tempo, falls ? "  <" : "");
      faults += falls;
    }
  }
  return faults ? 1 : 0;
}

int Draw(const std::string& name, const std::string& to) {
  auto song = Read(name);
  if (!song) return 1;
  kit::Picture picture = kit::Rasterise({name, name, songs::Draw(*song)}, 1);
  return engine::WriteFile(to, kit::ToPng(picture.pixels)) ? 0 : 1;
}

// A missing settings file is parsed as empty text, so nothing is reported here; Make looks for
// itself whether midiKey and midiSalt are there.
engine::Json Secrets() {
  return engine::Json::Parse(engine::ReadFile("assets/config/settings.json").value_or("")).value["secrets"];
}

// The word asked for on the command line is also the ending of the file written, so one row here
// serves both.
constexpr std::pair<const char*, SoundFormat> kFormats[] = {{"wav", SoundFormat::Wav},
                                                            {"flac", SoundFormat::Flac},
                                                            {"opus", SoundFormat::Opus},
                                                            {"mp3", SoundFormat::Mp3},
                                                            {"m4a", SoundFormat::M4a}};

int Make(const std::string& name, const std::string& folder, const std::vector<std::string>& words) {
  auto song = Read(name);
  if (!song) return 1;
  // Looks through the words wherever they stand, so their order on the command line doesn't
  // matter: "cut old" does the same as "old cut".
  auto asked = [&](const char* word) { return std::count(words.begin(), words.end(), word) > 0; };
  if (asked("old")) song = songs::InOldFormat(std::move(*song));
  if (asked("cut")) song = songs::CutAfter(std::move(*song), 10);
  // Set before MakeChart, ChartFile and OnsetSongList are called, as they are all given this song.
  song->isProtected = asked("protected");
  std::string chart = songs::MakeChart(*song);
  if (song->isProtected) {
    const engine::Json secrets = Secrets();
    auto salt = engine::FromHex(secrets["midiSalt"].AsText());
    // Stops before any file is written if the salt can't be decoded, decodes to no bytes, or the
    // key is empty.
    if (!salt || salt->empty() || secrets["midiKey"].AsText().empty()) {
      std::fprintf(stderr, "assets/config/settings.json has no midiKey and midiSalt\n");
      return 1;
    }
    chart = songs::ProtectChart(chart, secrets["midiKey"].AsText(), *salt);
  }
  std::string chartFile = song->ChartFile();
  // The onset file takes the place of the chart made above, under its own name, and the list made
  // to go with it is printed to stdout.
  if (asked("onsets")) {
    chart = songs::MakeOnsetFile(*song, Secrets()["onsetKey"].AsText());
    chartFile = song->file + ".orvbp4";
    engine::TestApp app;
    std::fputs(songs::OnsetSongList(*song, "http://localhost:8080/" + chartFile, chart).c_str(), stdout);
  }
  // "followed" wins over "clicks" when both are given.
  const std::string sound =
      asked("followed") ? songs::MakeFollowedSound(*song) : songs::MakeSound(*song, asked("clicks"));
  // The sound is written only if the chart was.
  bool written = engine::WriteFile(folder + "/" + chartFile, chart) &&
                 engine::WriteFile(folder + "/" + song->SoundFile(), sound);
  // Several formats can be asked for at once, each converted from the same sound. The &= doesn't
  // cut short, so one failed write leaves the others to be tried, yet written stays false.
  for (const auto& [ending, format] : kFormats) {
    if (asked(ending))
      written &= engine::WriteFile(folder + "/" + song->file + "." + ending, ConvertSound(sound, format));
  }
  if (!written) std::fprintf(stderr, "%s can't be written\n", folder.c_str());
  return written ? 0 : 1;
}

int List(const std::string& count) {
  const auto songs = engine::ParseInt(count);
  // The range is checked before the cast below, so the number surely fits an int. "0" and text
  // that isn't a number both end here.
  if (!songs || *songs < 1 || *songs > 1'000'000) throw std::runtime_error("a list has 1 to 1000000 songs");
  engine::TestApp app;
  std::fputs(songs::MadeSongList(int(*songs)).c_str(), stdout);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  try {
    // With "check" alone the rest is an empty list, which OrAll turns into all songs.
    if (!words.empty() && words[0] == "check") return Check(OrAll({words.begin() + 1, words.end()}));
    if (!words.empty() && words[0] == "follow") return Follow(OrAll({words.begin() + 1, words.end()}));
    if (words.size() == 3 && words[0] == "draw") return Draw(words[1], words[2]);
    if (words.size() >= 3 && words[0] == "make")
      return Make(words[1], words[2], {words.begin() + 3, words.end()});
    if (words.size() == 2 && words[0] == "list") return List(words[1]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  // Reached when the first word is unknown or the number of words doesn't fit, as with "draw NAME"
  // and no picture to write to.
  std::fprintf(stderr,
               "song check [NAME...] | follow [NAME...] | draw NAME OUT.png | make NAME FOLDER [old] [cut] "
               "[clicks] [followed] [protected] [onsets] [m4a] | list COUNT\n");
  return 1;
}
