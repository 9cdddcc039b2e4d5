/*
 * Lists the folders and music files of the device's drives, either one folder at a time or by
 * walking through all drives. SetCurrentPath and StartSearch each end what is running, then start
 * a coroutine (RefreshFiles or GetAllFiles) that reads the disk in the background and changes
 * listFileData only after the awaited result is back. Init rebuilds rootDirectory first, since
 * that list gives the drives their names and the search its starting places. Listeners follow
 * through events: one for each change of the list, and one each for the end of a listing and of a
 * search.
 */
#include "imports/file_browser.h"

#include <sys/stat.h>

#include <filesystem>

#include "cards/card_questions.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "services/permissions.h"
#include "services/storage_places.h"

namespace fs = std::filesystem;

DESCRIBE(FileBrowser) {}

namespace {

constexpr const char* kMusicPermission = "FileBrowserPermission";
constexpr size_t kEntriesAtOnce = 2000;  // after so many what was found is shown

using FileData = FileBrowser::FileData;

// The folders of programs are called like com.example.app.
bool IsNameOfProgram(std::string_view name) {
  // "com.example.app" has two dots and ends inside a part, so it counts. "my.music" has too few
  // dots, "a..b" has an empty part, and "vol.1.2" has a part that begins with a digit. A capital
  // letter anywhere also makes it an ordinary folder.
  int dots = 0;
  bool isFirst = true;  // of its part
  for (const char c : name) {
    const bool isLetter = c >= 'a' && c <= 'z';
    if (c == '.' && !isFirst) {
      ++dots;
      isFirst = true;
    } else if (isLetter || (!isFirst && ((c >= '0' && c <= '9') || c == '_'))) {
      isFirst = false;
    } else {
      return false;
    }
  }
  return dots >= 2 && !isFirst;
}

// Folders first, then by name; what begins with a dot comes last.
void SortByName(FileBrowser::Files& files) {
  // The lowered name is made once for each file here, not again at each comparison. False sorts
  // before true, so the order is for example "Mix" (folder), "a.mp3", ".cache" (folder).
  std::vector<std::tuple<bool, bool, std::string, FileData>> keyed;
  keyed.reserve(files.size());
  for (FileData& file : files) {
    std::string key = ToLower(file.name);
    keyed.emplace_back(file.name[0] == '.', file.fileType == FileData::Type::FILE, std::move(key),
                       std::move(file));
  }
  // The name as written decides between "a" and "A", whose lowered keys are equal, so the order
  // stays the same from one listing to the next.
  std::ranges::sort(keyed, [](const auto& a, const auto& b) {
    return std::tie(std::get<0>(a), std::get<1>(a), std::get<2>(a), std::get<3>(a).name) <
           std::tie(std::get<0>(b), std::get<1>(b), std::get<2>(b), std::get<3>(b).name);
  });
  for (size_t i = 0; i < files.size(); ++i) files[i] = std::move(std::get<3>(keyed[i]));
}

// What a folder shows; `seen` counts all that is in it. What can't be read is left out. Any thread.
FileBrowser::Files ReadFolder(const std::string& path, const FileBrowser::Rules& rules, size_t& seen) {
  FileBrowser::Files files;
  std::error_code failed;
  // With an error code nothing is thrown: a folder that can't be opened gives an empty list, and
  // one that fails midway gives what was read until then.
  for (fs::directory_iterator entry(path, failed), end; !failed && entry != end; entry.increment(failed)) {
    // Counted before any filter, so a folder full of unsuitable files uses up a search step as
    // well.
    ++seen;
    std::error_code unknown;
    const std::string name = entry->path().filename().string();
    if (!IsValidUtf8(name)) continue;  // it couldn't be kept
    if (entry->is_directory(unknown)) {
      if (!IsNameOfProgram(name)) files.push_back({name, entry->path().string(), FileData::Type::FOLDER});
    } else if (entry->is_regular_file(unknown)) {
      const std::string extension = ToLower(entry->path().extension().string());
      // The extension is tested before the size is asked for, which spares that question for files
      // that are ruled out anyway.
      if (!rules.filters.empty() && !rules.filters.contains(extension)) continue;
      const uint64_t size = entry->file_size(unknown);
      if (!unknown && rules.Lists(extension, size)) files.push_back({name, entry->path().string()});
    }
  }
  SortByName(files);
  return files;
}

std::string WithoutEnd(std::string path) {
  // "/sd/Music//" becomes "/sd/Music", while "/" stays. Drives are found by comparing whole paths,
  // and a path with a slash at its end would have an empty file name in CurrentName.
  path = Trim(path);
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();
  return path;
}

bool IsFolder(const std::string& path) {
  std::error_code failed;
  return fs::is_directory(path, failed);
}

}  // namespace

bool FileBrowser::Rules::Lists(const std::string& extension, uint64_t bytes) const {
  // The shift drops what is over a whole megabyte: 1048575 bytes count as 0 and miss a minimum of
  // 1, while 10.9 megabytes count as 10 and still meet a maximum of 10.
  const auto megabytes = float(bytes >> 20);
  // An empty `filters` admits each extension that isn't excluded. The extension has to come with
  // its dot and in small letters, as ReadFolder passes it.
  return !excludedExtensionsSet.contains(extension) && (filters.empty() || filters.contains(extension)) &&
         megabytes >= MIN_FILE_SIZE && megabytes <= MAX_FILE_SIZE;
}

// ---- Permission

FileBrowser::Permission FileBrowser::CheckPermission() {
  if (permissions().isAnswered) return Permission::Granted;
  const int last = preferences().GetInt(kMusicPermission, int(Permission::ShouldAsk));
  // ShouldAsk is given only until an answer has been kept. From then on isAnswered alone decides
  // between Granted and Denied.
  return last == int(Permission::ShouldAsk) ? Permission::ShouldAsk : Permission::Denied;
}

void FileBrowser::RequestPermission() {
  permissions().request("READ_EXTERNAL_STORAGE", [](const std::string& result) {
    const bool isGranted = result == "PERMISSION_ACTIVE_ALL" || result == "USER_RESPONSE_YES";
    if (isGranted) permissions().isAnswered = true;
    // A refusal is kept too, so CheckPermission doesn't answer ShouldAsk after it.
    preferences().SetInt(kMusicPermission, int(isGranted ? Permission::Granted : Permission::Denied));
    preferences().Save();
  });
}

// Registered while the program's statics are set up. The cards reach the browser through these two
// hooks and need not know its class.
[[maybe_unused]] static const bool musicToldToCards = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByCards().mayLookForMusic = [] {
    return FileBrowser::CheckPermission() == FileBrowser::Permission::Granted;
  };
  AskedByCards().askToLookForMusic = FileBrowser::RequestPermission;
});

// ---- One folder

void FileBrowser::Init() {
  rootDirectory.clear();
  for (const std::string& drive : storagePlaces().drives()) {
    // The path identifies a drive in the other methods, so an empty or repeated one is left out.
    if (drive.empty() || std::ranges::count(rootDirectory, drive, &FileData::path)) continue;
    const size_t before = rootDirectory.size();
    std::string label = Localization::Get(before == 0 ? "InternalStorage" : "ExternalStorage");
    // The first drive is the internal one, the second plainly the external one, and the third gets
    // the number 2.
    if (before > 1) label += " " + std::to_string(before);
    rootDirectory.push_back({label, drive, FileData::Type::FOLDER});
  }
}

void FileBrowser::Stop() {
  StopAllRoutines();
  // A stopped GetAllFiles never reaches its own last lines, so the flag has to be cleared here.
  isSearching = false;
}

void FileBrowser::GoToRoot() {
  Stop();
  Init();  // a drive may have been plugged in
  m_currentPath.clear();
  isRoot_ = true;
  listFileData = rootDirectory;
  OnListFileDataChanged();
}

std::string FileBrowser::CurrentName() const {
  // A drive goes by its label, another folder by the last part of its path: "/sd/Music" gives
  // "Music".
  const auto drive = std::ranges::find(rootDirectory, m_currentPath, &FileData::path);
  return drive != rootDirectory.end() ? drive->name : fs::path(m_currentPath).filename().string();
}

std::string FileBrowser::NameOfGone(const FileData& place) const {
  const std::vector<std::string> drives = storagePlaces().drives();
  // Its folder may stay, and be empty.
  const auto lost = std::ranges::find_if(rootDirectory, [&](const FileData& drive) {
    // The slash on both sides keeps "/sd10/a" from passing for a place on "/sd1", and still lets a
    // drive match itself.
    return (place.path + "/").starts_with(drive.path + "/") &&
           (!IsFolder(drive.path) || std::ranges::count(drives, drive.path) == 0);
  });
  if (lost != rootDirectory.end()) return lost->name;
  std::error_code failed;
  // A failed query gives false as well, so a place that can't be looked up counts as gone.
  return fs::exists(place.path, failed) ? "" : place.name;
}

bool FileBrowser::SetCurrentPath(const std::string& path) {
  const std::string folder = WithoutEnd(path);
  // A listing under way is left to finish and the new wish refused; a search under way is ended by
  // Stop instead.
  if (listing_.IsRunning() || folder.empty() || !IsFolder(folder)) return false;
  Stop();
  Init();  // drives have names in the player's language
  listing_ = StartRoutine(RefreshFiles(folder));
  return true;
}

void FileBrowser::OnUpButtonPressed() {
  const bool isDrive =
      m_currentPath.empty() || std::ranges::count(rootDirectory, m_currentPath, &FileData::path) > 0;
  const std::string above = fs::path(m_currentPath).parent_path().string();
  // From a drive, or from what a search has found, the way up is the list of drives. It is also
  // the way out when the folder above can't be opened or another listing is still running, which
  // GoToRoot then stops.
  if (isDrive || !SetCurrentPath(above)) GoToRoot();
}

Routine FileBrowser::RefreshFiles(std::string path) {
  // Path and rules are copied, so the background doesn't read the live rules while the game may
  // change them.
  const auto read = [path, rules = rules()] {
    size_t seen = 0;
    return ReadFolder(path, rules, seen);
  };
  // The old list and path stay until the new folder has been read, then change together.
  listFileData = co_await InBackground(read);
  m_currentPath = path;
  isRoot_ = false;
  OnListFileDataChanged();
  OnRefreshDone();
}

// ---- All music

// A search under way. It goes from folder to folder, wherever links lead, and into each once.
struct MusicWalk {
  FileBrowser::Rules rules;
  std::vector<std::string> toSearchPaths;  // the next one last
  std::set<std::pair<dev_t, ino_t>> searchedPaths;

  bool IsNew(const std::string& folder) {
    // stat follows links, and device and inode are the same whichever path leads to a folder. That
    // ends circles of links and skips "Music" when the walk meets it again from the drive's root.
    // A place that doesn't exist isn't new either.
    struct stat status;
    return stat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode) &&
           searchedPaths.emplace(status.st_dev, status.st_ino).second;
  }
  // Some more of it. Any thread.
  FileBrowser::Files Step() {
    FileBrowser::Files found;
    // Each folder adds one and ReadFolder adds its entries, so many empty folders end a step too.
    // The limit is tested between folders only: one with 5000 entries is still read whole.
    for (size_t seen = 0; seen < kEntriesAtOnce && !toSearchPaths.empty(); ++seen) {
      const std::string folder = std::move(toSearchPaths.back());
      toSearchPaths.pop_back();
      if (!IsNew(folder)) continue;
      FileBrowser::Files inside = ReadFolder(folder, rules, seen);
      // Pushed in reverse because the next folder is taken from the back: with A and B inside, B
      // is pushed first and A is searched first.
      for (auto file = inside.rbegin(); file != inside.rend(); ++file) {
        // This concerns folders only. The walk doesn't enter hidden ones or those with ".app"
        // anywhere in their name.
        const bool isPassed = file->name[0] == '.' || file->name.find(".app") != std::string::npos;
        if (file->fileType == FileData::Type::FOLDER && !isPassed) toSearchPaths.push_back(file->path);
      }
      std::ranges::copy_if(inside, std::back_inserter(found),
                           [](const FileData& file) { return file.fileType == FileData::Type::FILE; });
    }
    return found;
  }
};

void FileBrowser::StartSearch() {
  Stop();
  StartRoutine(GetAllFiles());
}

void FileBrowser::StopSearchFiles() {
  // Without this test a folder being listed would be stopped as well. What was found so far stays
  // in the list.
  if (isSearching) Stop();
}

Routine FileBrowser::GetAllFiles() {
  isSearching = true;
  isRoot_ = false;
  m_currentPath.clear();
  listFileData.clear();
  OnListFileDataChanged();
  Init();

  const auto walk = std::make_shared<MusicWalk>();
  walk->rules = rules();
  std::vector<std::string>& places = walk->toSearchPaths;
  std::vector<std::string> names = walk->rules.generalPaths;
  for (const std::string& own : storagePlaces().musicFolders()) names.push_back(own);
  for (const FileData& drive : rootDirectory) {
    // For a drive "/sd" this gives "/sd/Music" and so on, needing no check that they exist, since
    // IsNew passes over what isn't there.
    for (const std::string& name : names) places.push_back(drive.path + "/" + name);
  }
  for (const FileData& drive : rootDirectory) places.push_back(drive.path);
  // The likely folders of all drives were put in before the whole drives. Step takes from the
  // back, so the order is turned round.
  std::ranges::reverse(places);

  // The step shares ownership of the walk, so a step still running in the background keeps it
  // alive after the routine was stopped. The routine itself looks at the walk only between steps.
  const auto step = [walk] { return walk->Step(); };
  while (!walk->toSearchPaths.empty()) {
    Files found = co_await InBackground(step);
    if (found.empty()) continue;
    listFileData.insert(listFileData.end(), std::make_move_iterator(found.begin()),
                        std::make_move_iterator(found.end()));
    OnListFileDataChanged();
  }
  isSearching = false;
  OnSearchDone();
}
