/*
 * Turns resource paths, without extension and in any letter case, into files and loads those as
 * assets kept for the run. ResourceFile looks in an added folder, or else in the content folder
 * and then the source assets, through a FolderIndex that caches directory listings. Load and
 * LoadLater first ask for an asset that is there; otherwise the type's AssetLoader decodes the
 * file and finishes it into an Asset that Assets owns. The index and the added folders have locks;
 * Assets has none, so its work stays on the main thread.
 */
#include "engine/files/resources.h"

#include <dirent.h>
#include <sys/stat.h>
#include <time.h>

#include <set>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

// What lies in the game's own folders, by lower-case names. Each folder is read when something in it is first
// asked for, and again when it has changed since.
class FolderIndex {
 public:
  struct Entry {
    std::string name;       // as on the disk
    std::string extension;  // lower case, with its point
  };

  // The entries in a folder whose names match without their extension, sorted by name.
  std::vector<Entry> Find(const std::string& folder, const std::string& lowerStem) {
    // The answer is a copy, as another thread may read the folder anew once the lock is released.
    const std::lock_guard guard(lock_);
    const Folder* found = Read(folder);
    if (!found) return {};
    const auto entries = found->byStem.find(lowerStem);
    return entries == found->byStem.end() ? std::vector<Entry>() : entries->second;
  }

  // Tells the path without extension, and the extension, of all files in a folder and those below it.
  void List(const std::string& folder, const std::string& above,
            const std::function<void(const std::string& path, const std::string& extension)>& tell) {
    std::vector<std::string> below;
    {
      const std::lock_guard guard(lock_);
      const Folder* const found = Read(folder);
      if (!found) return;
      for (const auto& [stem, entries] : found->byStem) {
        // `tell` runs under the lock, so it must not ask this index for anything.
        for (const Entry& entry : entries)
          tell(above + entry.name.substr(0, entry.name.size() - entry.extension.size()), entry.extension);
      }
      for (const auto& [lower, name] : found->folders) below.push_back(name);
    }
    // The lock is released by now; the call takes it again, and one thread can't take a std::mutex
    // twice.
    for (const std::string& name : below) List(folder + "/" + name, above + name + "/", tell);
  }

  // The folder inside another that has this name, or one that differs in letter case only; else "".
  std::string FindFolder(const std::string& folder, const std::string& name) {
    struct stat status;
    const std::string exact = folder + "/" + name;
    // The exact name goes first, so that of "UI" and "ui" side by side each can be reached;
    // `folders` keeps just one of them.
    if (!stat(exact.c_str(), &status) && S_ISDIR(status.st_mode)) return exact;
    const std::lock_guard guard(lock_);
    const Folder* found = Read(folder);
    if (!found) return "";
    const auto entry = found->folders.find(ToLower(name));
    return entry == found->folders.end() ? "" : folder + "/" + entry->second;
  }

 private:
  struct Folder {
    timespec changed{};
    bool mayMissSome = true;
    std::unordered_map<std::string, std::vector<Entry>> byStem;
    std::unordered_map<std::string, std::string> folders;  // by lower-case name
  };

  // The caller holds lock_, and the pointer is good only as long as it does: a later Read may
  // empty the folder and fill it again.
  const Folder* Read(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) || !S_ISDIR(status.st_mode)) return nullptr;
    Folder& folder = folders_[path];
    // A folder's time changes when a name in it comes, goes or is changed, not when a file's bytes
    // do, and names are all that is kept here.
    if (!folder.mayMissSome && folder.changed.tv_sec == status.st_mtim.tv_sec &&
        folder.changed.tv_nsec == status.st_mtim.tv_nsec) {
      return &folder;
    }
    folder = {};
    folder.changed = status.st_mtim;
    // Time stamps are coarse: a folder that changed just now may change again and show the same one.
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    // Changed in second 100 and read in 101, it is read again next time; read in 102, it is kept
    // until its time changes.
    folder.mayMissSome = now.tv_sec - status.st_mtim.tv_sec <= 1;
    DIR* open = opendir(path.c_str());
    if (!open) return nullptr;
    while (const dirent* entry = readdir(open)) {
      const std::string name = entry->d_name;
      if (name[0] == '.') continue;
      const std::string lower = ToLower(name);
      struct stat target;
      // Some file systems don't tell the type, and a link has to be followed to know it; only
      // these cost a stat.
      const bool isFolder =
          entry->d_type == DT_DIR || ((entry->d_type == DT_LNK || entry->d_type == DT_UNKNOWN) &&
                                      !stat((path + "/" + name).c_str(), &target) && S_ISDIR(target.st_mode));
      if (isFolder) {
        folder.folders[lower] = name;
        continue;
      }
      // "Star.Big.PNG" gets the stem "star.big" and the extension ".png". With no point rfind
      // gives npos, and min makes that the whole name with an empty extension.
      const size_t point = std::min(lower.rfind('.'), lower.size());
      folder.byStem[lower.substr(0, point)].push_back({name, lower.substr(point)});
    }
    closedir(open);
    for (auto& [stem, entries] : folder.byStem) {
      // readdir gives no certain order; sorted, the same file wins each time.
      std::sort(entries.begin(), entries.end(),
                [](const Entry& a, const Entry& b) { return a.name < b.name; });
    }
    return &folder;
  }

  std::mutex lock_;
  std::unordered_map<std::string, Folder> folders_;
};

FolderIndex& index() {
  static FolderIndex index;
  return index;
}

// Goes down one folder per segment; the last segment is a file's stem. For "UI/star" in /g/content
// with the extensions .png and .jpg, /g/content/ui/star.jpg is found only if no star.png lies
// beside it. Asking for "star.png" doesn't match that file, whose stem is "star".
std::string FindIn(std::string folder, std::string_view path, std::span<const std::string_view> extensions) {
  if (folder.empty()) return "";
  while (true) {
    const size_t slash = path.find('/');
    const std::string_view segment = path.substr(0, slash);
    // Stands before the test for the last segment, so that a path that ends in ".." is refused
    // too.
    if (segment == "..") return "";  // nothing outside of the game's folders is a resource
    if (slash == path.npos) break;
    if (!segment.empty() && segment != ".") folder = index().FindFolder(folder, std::string(segment));
    if (folder.empty()) return "";
    path.remove_prefix(slash + 1);
  }
  const std::vector<FolderIndex::Entry> entries = index().Find(folder, ToLower(path));
  if (extensions.empty()) return entries.empty() ? "" : folder + "/" + entries[0].name;
  // The order of the extensions decides before that of the names; "*" takes the first by name.
  for (const std::string_view extension : extensions) {
    for (const FolderIndex::Entry& entry : entries) {
      if (entry.extension == extension || extension == "*") return folder + "/" + entry.name;
    }
  }
  return "";
}

// Folders that came later than the game.
class AddedFolders {
 public:
  struct Folder {
    std::string path;
    ResourceFinder find;
  };

  void Add(Folder folder) {
    const std::lock_guard guard(lock_);
    std::erase_if(folders_, [&](const auto& old) { return old->path == folder.path; });
    // Shared, so that a folder handed out by Of outlives a Clear or a replacement on another
    // thread.
    folders_.push_back(std::make_shared<const Folder>(std::move(folder)));
  }
  void Clear() {
    const std::lock_guard guard(lock_);
    folders_.clear();
  }
  // The one that a path leads into, or none.
  std::shared_ptr<const Folder> Of(std::string_view path) {
    if (!path.starts_with('/')) return nullptr;
    const std::lock_guard guard(lock_);
    const auto found = std::ranges::find_if(folders_, [&](const auto& folder) {
      // The slash keeps /mods/ab/x from counting as inside /mods/a. The folder's own path, without
      // one, doesn't count either.
      return path.starts_with(folder->path) && path.substr(folder->path.size()).starts_with('/');
    });
    return found == folders_.end() ? nullptr : *found;
  }

 private:
  std::mutex lock_;
  std::vector<std::shared_ptr<const Folder>> folders_;
};

AddedFolders& addedFolders() {
  static AddedFolders folders;
  return folders;
}

// Made at first use, for static initialisers that register. It has no lock though Decode reads it
// from any thread, so loaders must be registered before the first load.
std::unordered_map<std::type_index, AssetLoader>& loaders() {
  static std::unordered_map<std::type_index, AssetLoader> loaders;
  return loaders;
}

// The assets of this run.
struct Assets {
  using Key = std::pair<std::type_index, std::string>;  // the path in lower case
  struct Kept {
    std::unique_ptr<Asset> asset;
    std::optional<Key> key;
  };
  std::unordered_map<const Asset*, Kept> all;
  std::map<Key, Asset*> byPath;
  std::map<Key, std::vector<std::function<void(Ref<Asset>)>>> loading;  // who waits for what

  ~Assets() {
    byPath.clear();
    while (!all.empty()) Destroy(*all.begin()->first);
  }

  Ref<Asset> Find(const Key& key) const {
    const auto found = byPath.find(key);
    return found == byPath.end() ? nullptr : found->second;
  }
  Ref<Asset> Keep(std::unique_ptr<Asset> asset, std::optional<Key> key = {}) {
    if (!asset) return {};
    Asset& kept = *asset;
    if (key) byPath[*key] = &kept;
    all[&kept] = {std::move(asset), std::move(key)};
    return kept;
  }
  void Destroy(const Asset& asset) {
    const auto found = all.find(&asset);
    if (found == all.end()) return;
    // The asset leaves both maps first and dies at the end of this function, so that its
    // destructor finds them in order even if it destroys another asset.
    const Kept kept = std::move(found->second);
    all.erase(found);
    if (kept.key) byPath.erase(*kept.key);
  }
};

Assets& assets() {
  return PerRun<Assets>();
}

const AssetLoader& LoaderOf(std::type_index type) {
  const auto loader = loaders().find(type);
  if (loader == loaders().end())
    throw std::logic_error(std::string("no loader for assets of type ") + type.name());
  return loader->second;
}

// From any thread.
std::shared_ptr<void> Decode(std::type_index type, const std::string& file) {
  try {
    if (std::shared_ptr<void> decoded = LoaderOf(type).decode(file)) return decoded;
    LogError("Can't read " + file);
  } catch (...) {
    LogCurrentException(file);
  }
  return nullptr;
}

Ref<Asset> Name(const Assets::Key& key, std::string_view path, std::unique_ptr<Asset> asset) {
  if (!asset) return {};
  asset->path = path;
  // "ui/star" becomes "star", unless the loader gave a name.
  if (asset->name.empty()) asset->name = path.substr(path.rfind('/') + 1);
  return assets().Keep(std::move(asset), key);
}

Ref<Asset> Finish(const Assets::Key& key, std::string_view path, std::shared_ptr<void> decoded) {
  return decoded ? Name(key, path, LoaderOf(key.first).finish(std::move(decoded))) : nullptr;
}

// What is there without reading a file.
Ref<Asset> Find(const Assets::Key& key, std::string_view path) {
  Ref<Asset> found = assets().Find(key);
  const auto& find = LoaderOf(key.first).find;
  return found || !find ? found : Name(key, path, find(path));
}

// "*" stands last, so that a text with a listed extension is preferred to any other file of that
// stem.
[[maybe_unused]] const bool textsLoad = RegisterAssetLoader(
    typeid(TextAsset), {{".txt", ".json", ".tsv", ".csv", ".xml", ".bytes", "*"},
                        [](const std::string& file) -> std::shared_ptr<void> {
                          std::optional<std::string> text = ReadFile(file);
                          return text ? std::make_shared<std::string>(std::move(*text)) : nullptr;
                        },
                        [](std::shared_ptr<void> decoded) -> std::unique_ptr<Asset> {
                          auto asset = std::make_unique<TextAsset>();
                          asset->text = std::move(*std::static_pointer_cast<std::string>(decoded));
                          return asset;
                        }});

}  // namespace

void AddResourceFolder(const std::string& folder, ResourceFinder find) {
  struct UntilTheEnd {
    // The list is static and outlives a run, so an object of the run empties it.
    ~UntilTheEnd() { addedFolders().Clear(); }
  };
  PerRun<UntilTheEnd>();
  addedFolders().Add({folder, std::move(find)});
}

std::string ResourceSeenFrom(const std::string& file, std::string_view path,
                             std::span<const std::string_view> extensions) {
  const auto folder = addedFolders().Of(file);
  std::string found = folder ? folder->find(path, extensions) : "";
  return found.empty() ? std::string(path) : found;
}

std::string ResourceFile(std::string_view path, std::span<const std::string_view> extensions) {
  // "/mods/a/ui/star" with /mods/a added is looked up as "ui/star" there, and nowhere else.
  if (const auto added = addedFolders().Of(path))
    return FindIn(added->path, path.substr(added->path.size() + 1), extensions);
  std::string file = FindIn(ContentFolder(), path, extensions);
  return file.empty() ? FindIn(SourceAssetsFolder(), path, extensions) : file;
}

bool HasResource(std::string_view path) {
  return !ResourceFile(path).empty();
}

void DestroyAsset(Asset& asset) {
  assets().Destroy(asset);
}

Event<>& LowMemory() {
  struct Slot {
    Event<> event;
  };
  return PerRun<Slot>().event;
}

int ReleaseUnused() {
  int released = 0;
  // One that goes may have held the last Ref to another.
  for (int before = -1; before != released;) {
    // If an unused A holds the only Ref to B, the first pass drops A, the second B, and the third
    // finds none and ends the loop with 2.
    before = released;
    // Collected first, as Destroy erases from the map that is being walked.
    std::vector<const Asset*> unused;
    for (const auto& [asset, kept] : assets().all) {
      if (asset->RefCount() == 0) unused.push_back(asset);
    }
    for (const Asset* asset : unused) assets().Destroy(*asset);
    released += int(unused.size());
  }
  return released;
}

bool RegisterAssetLoader(std::type_index type, AssetLoader loader) {
  return loaders().emplace(type, std::move(loader)).second;
}

namespace detail {

void Keep(std::unique_ptr<Asset> asset) {
  assets().Keep(std::move(asset));
}

std::vector<std::string> List(std::type_index type, std::string_view folder) {
  if (!loaders().contains(type)) return {};
  const std::vector<std::string_view>& extensions = LoaderOf(type).extensions;
  // A set, so that a path in both the content and the source assets comes once, and the answer is
  // sorted.
  std::set<std::string> names;
  const auto listIn = [&](std::string place, std::string_view inside) {
    for (const std::string& name : Split(inside, '/')) {
      if (!place.empty() && !name.empty()) place = name == ".." ? "" : index().FindFolder(place, name);
    }
    if (place.empty()) return;
    index().List(place, std::string(folder) + "/",
                 [&](const std::string& path, const std::string& extension) {
                   if (std::ranges::find(extensions, extension) != extensions.end()) names.insert(path);
                 });
  };
  // With the slash the added folder itself counts as inside; the rest then starts with an empty
  // segment, which listIn skips.
  if (const auto added = addedFolders().Of(std::string(folder) + "/")) {
    listIn(added->path, folder.substr(added->path.size()));
  } else {
    listIn(ContentFolder(), folder);
    listIn(SourceAssetsFolder(), folder);
  }
  return {names.begin(), names.end()};
}

Ref<Asset> Load(std::type_index type, std::string_view name, const std::string& from) {
  const std::string path = ResourceSeenFrom(from, name, LoaderOf(type).extensions);
  // "UI/Star" and "ui/star" share one asset.
  const Assets::Key key{type, ToLower(path)};
  if (Ref<Asset> found = Find(key, path)) return found;
  const std::string file = ResourceFile(path, LoaderOf(type).extensions);
  return file.empty() ? nullptr : Finish(key, path, Decode(type, file));
}

void LoadLater(std::type_index type, std::string_view path, std::function<void(Ref<Asset>)> done,
               Ref<Tracked> owner) {
  // Given an owner, the call is dropped if that is gone by the time the asset comes.
  if (owner.Identity()) {
    done = [owner, done = std::move(done)](Ref<Asset> asset) {
      if (owner) done(std::move(asset));
    };
  }
  const Assets::Key key{type, ToLower(path)};
  if (Ref<Asset> found = Find(key, path)) {
    // Posted even though the asset is there, so that `done` never runs inside LoadLater.
    PostToMain([found, done = std::move(done)] { done(found); });
    return;
  }
  auto& waiting = assets().loading[key];
  waiting.push_back(std::move(done));
  // The first caller starts the work, the others only wait for it.
  if (waiting.size() > 1) return;

  struct Work {
    std::string file;
    std::shared_ptr<void> decoded;
  };
  const auto work = std::make_shared<Work>();
  work->file = ResourceFile(path, LoaderOf(type).extensions);
  const auto finish = [key, path = std::string(path), work](const std::any& /*kept*/ = {}) {
    Ref<Asset> asset = assets().Find(key);  // it may have been loaded at once meanwhile
    if (!asset) asset = Finish(key, path, std::move(work->decoded));
    // Making a large one fills a frame, and so does what its callers do with it.
    PostToMain([asset, path, callers = std::exchange(assets().loading[key], {})] {
      for (const auto& call : callers) {
        try {
          call(asset);
        } catch (...) {
          LogCurrentException("loading " + path);
        }
      }
    });
    assets().loading.erase(key);
  };
  RunInBackground(
      [type, work] {
        if (!work->file.empty()) work->decoded = Decode(type, work->file);
      },
      [type, work, finish] {
        const auto& foresee = LoaderOf(type).foresee;
        // A loader with `foresee` gets the file and `finish` and must see that it is called, or
        // the callers wait for ever. Without it, or when nothing was decoded, finish runs at once.
        work->decoded&& foresee ? foresee(work->file, finish) : finish();
      });
}

}  // namespace detail
}  // namespace engine
