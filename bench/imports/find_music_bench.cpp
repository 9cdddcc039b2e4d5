// Finds all music among 100,000 files, with the popup open, and says how long the longest frame took.

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "../benched_game.h"
#include "imports/file_browse_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "services/storage_places.h"

namespace {

// Together 100,000 files, 10,000 of them named .mp3.
constexpr int kFolders = 1000, kFilesInEach = 100;  // one in ten is music

// Makes the folders once and returns them as they stand on later runs. After a change to the
// counts or the layout, delete the old folder first, or the change has no effect.
std::string MakeDrive() {
  const std::filesystem::path drive = std::filesystem::temp_directory_path() / "brasswick-drive";
  if (std::filesystem::exists(drive)) return drive;
  for (int folder = 0; folder < kFolders; ++folder) {
    // Spreads the folders over 30 parents, so that the search has to go down two levels: folder 31
    // becomes 1/31, and each parent holds 33 or 34.
    const std::filesystem::path place = drive / std::to_string(folder % 30) / std::to_string(folder);
    std::filesystem::create_directories(place);
    for (int file = 0; file < kFilesInEach; ++file) {
      const auto path = place / (std::to_string(file) + (file % 10 ? ".txt" : ".mp3"));
      std::ofstream{path};
      // Gives the music a size of 2 MiB without writing any contents. The text files stay empty.
      if (file % 10 == 0) std::filesystem::resize_file(path, 2 << 20);
    }
  }
  return drive;
}

void FindMusic(benchmark::State& state) {
  const std::string drive = MakeDrive();
  BenchedGame game;
  // Replaces the device's own drives with the made one, which must happen before the scan begins.
  storagePlaces().drives = [drive] { return std::vector{drive}; };
  double longest = 0, took = 0;
  for (auto _ : state) {
    SV_Root::Instance()->LoadPopup("FileBrowsePopup");
    game.LongestFor(1);
    const Ref<FileBrowsePopup> popup = FindOfType<FileBrowsePopup>();
    popup->OnScanBtnClicked();
    const double begun = Time().RealTime();
    while (FileBrowser::Instance()->IsSearching()) longest = std::max(longest, game.LongestFor(0.05));
    took = Time().RealTime() - begun;
  }
  state.counters["songs"] = double(FileBrowser::Instance()->ListFileData().size());
  state.counters["seconds"] = took;
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(FindMusic)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

}  // namespace
