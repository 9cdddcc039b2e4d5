/*
 * Deletes what the game keeps, but only at the end of the run: WipePlayer and EmptyDatabase hand
 * their work to AtVeryEnd, with the paths looked up beforehand. The two Ask functions put a
 * yes-or-no popup before such work. AskBeforeWipe counts files by the same rule, Stays, by which
 * the deletion spares them.
 */
#include "devtools/panel/wipe.h"

#include <filesystem>

#include "base/logging/log_v2.h"
#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/files/database.h"
#include "engine/files/files.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/database/sqlite_service.h"

namespace fs = std::filesystem;

namespace {

// They belong to the computer, not to the player.
constexpr std::string_view kOfTheComputer[] = {"settings.json", "device-id"};

// Name and place must both fit: with the folder "/p", "/p/settings.json" stays and
// "/p/songs/settings.json" goes. The paths are compared as written, so playersFolder must not end
// in a slash.
bool Stays(const fs::path& entry, const fs::path& playersFolder) {
  return entry.parent_path() == playersFolder &&
         std::ranges::find(kOfTheComputer, entry.filename().string()) != std::end(kOfTheComputer);
}

// What stands in a folder. A link is one of its entries: where it leads to is of no interest.
void DeleteAllFilesAndFolders(const fs::path& folder, const fs::path& playersFolder) {
  std::error_code error;
  std::vector<fs::path> entries;
  // The entries are gathered before any is deleted, since a folder that changes during the walk
  // may or may not show it. A folder that can't be read gives none.
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
    entries.push_back(entry->path());
  for (const fs::path& entry : entries) {
    if (Stays(entry, playersFolder)) continue;
    // One error for each entry: what can't be deleted is logged, and the rest still goes.
    std::error_code failed;
    fs::remove_all(entry, failed);
    if (failed) LogError("Cannot delete: " + entry.string() + "\n--->" + failed.message());
  }
}

int CountFiles(const fs::path& folder, const fs::path& playersFolder) {
  int count = 0;
  std::error_code error;
  for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error)) {
    std::error_code unknown;
    // A link to a folder is neither entered nor counted. An entry whose kind can't be found out
    // counts as a file.
    if (!entry->is_directory(unknown) && !Stays(entry->path(), playersFolder)) ++count;
  }
  return count;
}

struct WipeOfRun {
  std::shared_ptr<Json> kept;  // of the wipe that is due; none: there is none
};

}  // namespace

void WipePlayer(Json kept) {
  WipeOfRun& due = PerRun<WipeOfRun>();
  // The work is already registered and shares this object, so a second call only replaces the
  // preferences: the last one wins.
  if (due.kept) return void(*due.kept = std::move(kept));
  due.kept = std::make_shared<Json>(std::move(kept));
  AtVeryEnd([kept = due.kept, persistent = PersistentFolder(), cache = CacheFolder()] {
    DeleteAllFilesAndFolders(cache, persistent);
    DeleteAllFilesAndFolders(persistent, persistent);
    // Written after the deletion, which would take this file too. Without any preferences no file
    // is made.
    if (!kept->members().empty()) WriteFile(persistent + "/preferences.json", kept->Dump(1));
  });
}

void EmptyDatabase() {
  AtVeryEnd([path = SQLiteService::DatabasePath()] {
    if (!FileExists(path)) return;
    Database database(path);
    // Tables named sqlite_ are SQLite's own, and it refuses to drop them.
    database.Run("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
    // The names are copied first, because each DROP runs on the same Database that holds the rows.
    for (const Database::Row& table : std::vector(database.rows()))
      database.Run("DROP TABLE " + QuoteSqlName(table[0]));
    if (database.Run("VACUUM")) LogInfo("Executed drop all tables");
    else LogError("The database isn't empty: " + database.error());
  });
}

void AskBeforeQuit(const std::string& title, const std::string& content, std::function<void()> work) {
  MessagePopup::MessagePopupData question{.type = MessagePopup::MessagePopupType::YesNo,
                                          .title = title,
                                          .content = content,
                                          .isPlainText = true,
                                          .OnYes = std::move(work)};
  question.isNoSafe = true;
  SV_Root::Instance()->LoadPopup("MessagePopup", question);
}

void AskBeforeWipe(const std::string& title, std::function<void()> wipe) {
  const std::string folder = PersistentFolder(), cache = CacheFolder();
  // The slash keeps a neighbour apart: "/data/game-cache" isn't inside "/data/game". A cache
  // inside is counted once, with its folder: 12 files, 5 of them cached, give 12 and not 17.
  const bool isInside = cache.starts_with(folder + "/");
  const int files = CountFiles(folder, folder) + (isInside ? 0 : CountFiles(cache, folder));
  AskBeforeQuit(title,
                "The game deletes " + std::to_string(files) + " files in " + folder +
                    (isInside ? "" : " and " + cache) + ", and ends. The next start is a first one.",
                std::move(wipe));
}
