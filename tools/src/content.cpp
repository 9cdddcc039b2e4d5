// Makes what the game loads from assets/. "content" builds; "content look SOURCE... OUT.png" draws the
// pictures of folders or files below assets/art side by side.

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/content.h"
#include "kit/content/sheet.h"

namespace {

namespace fs = std::filesystem;

// The project this program was built in.
std::string Root() {
  // Starts at the program's own path and goes up a folder at a time, so the working directory
  // doesn't matter. At the root no relative path is left and the loop ends.
  for (fs::path folder = fs::read_symlink("/proc/self/exe"); folder.has_relative_path();
       folder = folder.parent_path())
    if (fs::exists(folder / "assets/names.txt")) return folder;
  throw std::runtime_error("assets/names.txt isn't above this program");
}

int Build(const std::string& root) {
  const auto start = std::chrono::steady_clock::now();
  const auto say = [](int songs) {
    std::printf("rendering %d song%s\n", songs, songs == 1 ? "" : "s, which takes a while");
    // Flushed because the rendering takes long, and a buffered line might show only afterwards.
    std::fflush(stdout);
  };
  const kit::BuildReport report =
      kit::BuildContent({.project = root, .products = root + "/build/content", .onSongs = say});
  for (const std::string& title : report.titles) std::printf("made %s\n", title.c_str());
  for (const std::string& fault : report.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  if (report.made > 0)
    std::printf("content: %d made, %d kept, %.1f s\n", report.made, report.kept, time.count());
  // A fault makes the exit code 1 even if other things were made.
  return report.faults.empty() ? 0 : 1;
}

// The last word is the picture to write, the ones before it are sources; main makes sure that
// there is at least one of each.
int Look(const std::string& root, const std::vector<std::string>& words) {
  std::vector<kit::Picture> pictures;
  for (size_t i = 0; i + 1 < words.size(); ++i)
    for (kit::Picture& picture : kit::DrawPictures(root + "/assets", "art/" + words[i], 1))
      pictures.push_back(std::move(picture));
  // The cell grows with the largest picture, but stays within 120 to 256 in width and 32 to 512 in
  // height.
  int width = 120, height = 32;
  for (const kit::Picture& picture : pictures) {
    width = std::max(width, std::min(picture.pixels.width, 256));
    height = std::max(height, std::min(picture.pixels.height, 512));
  }
  // Makes the sheet about 1.7 times as wide as it is high: ten pictures in cells of 128 by 128
  // give the root of 17, about 4.1, so five columns. No pictures still give one column.
  const int columns = std::max(1, int(std::ceil(std::sqrt(double(pictures.size()) * 1.7 * height / width))));
  const kit::Picture room = kit::DrawPictures(root + "/assets", "art/room", 1).front();
  return engine::WriteFile(fs::absolute(words.back()), ToPng(Sheet(pictures, columns, width, height, &room)))
             ? 0
             : 1;
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  try {
    if (words.empty()) return Build(Root());
    if (words.size() > 2 && words[0] == "look") return Look(Root(), {words.begin() + 1, words.end()});
    std::fprintf(stderr,
                 "content                       builds what has changed\n"
                 "content look SOURCE... PNG    draws assets/art/SOURCE side by side\n");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return 1;
}
