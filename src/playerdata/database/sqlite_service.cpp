/*
 * Runs statements on the local database, opening it anew for each piece of work. Queries run at
 * once on the caller's thread, while events, notifications and table upkeep become actions in one
 * queue that Work empties in order, on a background task or on whichever thread calls Flush.
 * Events inserted in a row join one batch as long as its action is the last that waits, and are
 * then written in a single transaction. An action must not call Flush, as it already runs under
 * the mutex that Flush takes.
 */
#include "playerdata/database/sqlite_service.h"

#include <charconv>
#include <deque>
#include <set>

#include "base/files/file_utilities.h"
#include "base/util/string_utilities.h"
#include "engine/app/app.h"
#include "engine/files/database.h"
#include "engine/files/kept_file.h"
#include "engine/time/scheduler.h"
#include "playerdata/database/sqlite_tables.h"

using namespace engine;

namespace {

// Tells a query's rows apart from nothing at all: a failed query answers with what it had read.
int Run(std::string_view text, SQLiteResult& result, const char* operation) {
  Database database(SQLiteService::DatabasePath());
  if (!database.Run(StringExtensions::PlainQuotes(text)))
    LogError(std::string("SQLiteService ") + operation + " error: " + database.error());
  // Rows are handed over even after an error, whereas the count of changes then becomes 0.
  result.rows = database.rows();
  return database.error().empty() ? database.changes() : 0;
}

using EventParams = std::shared_ptr<const Orvane::Utils::Params>;

// Events that came in a row are written together.
struct EventBatch {
  struct Row {
    std::string name;
    EventParams parameters;
    int64_t time;
  };
  std::vector<Row> rows;
};

struct Queue {
  std::mutex lock;                         // of what follows
  std::shared_ptr<EventBatch> lastEvents;  // while they are the last that waits
  std::deque<std::function<void()>> waiting;
  bool scheduled = false;
  std::mutex working;  // held by whoever does the work

  void Work() {
    // Held for the whole loop, so a Flush that comes while the background task works waits for it,
    // and no two actions run at once.
    const std::scoped_lock mine(working);
    for (;;) {
      std::function<void()> action;
      {
        const std::scoped_lock hold(lock);
        if (waiting.empty()) {
          // Cleared under the same lock that found the queue empty; an action added right after
          // sees false and starts a new task.
          scheduled = false;
          return;
        }
        action = std::move(waiting.front());
        waiting.pop_front();
        // If that was an event batch, its action is about to read it without the lock, so later
        // events must start another.
        if (waiting.empty()) lastEvents = nullptr;
      }
      try {
        action();
      } catch (...) {
        LogCurrentException("database");
      }
    }
  }
};
struct RunQueue {
  std::shared_ptr<Queue> queue = std::make_shared<Queue>();
};

// The system may end a hidden game without a word.
[[maybe_unused]] const bool flushes = AddPauseStep([](bool paused) {
  if (paused) SQLiteActions::Flush();
});

}  // namespace

int SQLiteResult::GetIntValueInRow(int row, int column) const {
  if (row < 0 || size_t(row) >= rows.size() || column < 0 || size_t(column) >= rows[row].size())
    return INT32_MIN;
  const std::string& cell = rows[row][column];
  int value = 0;
  const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), value);
  // The whole cell must be a number that fits an int: "12" gives 12, while "12a", an empty cell
  // and "3000000000" give 0.
  return error == std::errc() && end == cell.data() + cell.size() ? value : 0;
}

std::string SQLiteResult::ToStringFull() const {
  std::string text;
  for (size_t i = 0; i < rows.size(); ++i) {
    for (const std::string& cell : rows[i]) {
      text += cell;
      if (i + 1 < rows.size()) text += '\t';
    }
    text += "\n\n";
  }
  return text;
}

std::string SQLiteService::DatabasePath() {
  return FileUtilities::GetWritablePath("ZQ_DB");
}

void SQLiteService::SetDatabasePathNative() {
  // Songs are counted before the first one was played.
  SQLiteActions::Add([path = DatabasePath()] {
    Database database(path);
    // WAL lets queries read while the queue writes, and the mode stays with the file for later
    // connections.
    database.Run("PRAGMA journal_mode=WAL; CREATE TABLE IF NOT EXISTS song_start(params TEXT, time INTEGER)");
    if (!database.error().empty() && CanSave())
      LogError("SQLiteService SetDatabasePathNative error: " + database.error());
  });
}

void SQLiteService::ExecuteQuery(std::string_view text,
                                 const std::function<void(const SQLiteResult&)>& callback) {
  SQLiteResult result;
  Run(text, result, "ExecuteQuery2");
  if (callback) callback(result);
}

void SQLiteService::ExecuteNonQuery(std::string_view text, const std::function<void(int)>& callback) {
  SQLiteResult result;
  const int changes = Run(text, result, "ExecuteNonQuery2");
  if (callback) callback(changes);
}

bool SQLiteService::ExecuteReadOnlyQuery(std::string_view text,
                                         const std::function<void(const SQLiteResult&)>& callback) {
  // Each of them cost a long frame, and some conditions are asked every few seconds.
  struct Endless {
    std::set<std::string, std::less<>> conditions;
  };
  auto& endless = PerRun<Endless>().conditions;
  if (endless.contains(text)) return false;
  SQLiteResult result;
  {
    Database database(DatabasePath(), Database::Mode::ReadOnly);
    if (!database.RunReadOnly(StringExtensions::PlainQuotes(text))) {
      LogWarning("refused a condition: " + database.error());
      if (database.WasBrokenOff()) endless.emplace(text);
      return false;
    }
    result.rows = database.rows();
  }
  // The connection is closed by now, so the callback may use the database itself.
  if (callback) callback(result);
  return true;
}

void SQLiteService::DropAllTables() {
  SQLiteActions::Add([path = DatabasePath()] {
    Database database(path);
    database.Run(
        "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite\\_%' ESCAPE '\\'");
    // The names are copied first, since the drops below reuse the connection. The escape in the
    // pattern makes the underscore literal, so that only names beginning with sqlite_ are left
    // out; SQLite keeps those for itself.
    const std::vector<Database::Row> tables = database.rows();
    for (const Database::Row& table : tables) database.Run("DROP TABLE " + QuoteSqlName(table[0]));
    if (!database.Run("VACUUM")) LogError("SQLiteService DropAllTables error: " + database.error());
  });
  SQLiteActions::Flush();
}

namespace {
void AddToQueue(std::function<void()> action, std::shared_ptr<EventBatch> events) {
  const std::shared_ptr<Queue> queue = PerRun<RunQueue>().queue;
  {
    const std::scoped_lock hold(queue->lock);
    queue->waiting.push_back(std::move(action));
    queue->lastEvents = std::move(events);
    // Only the caller who turns this from false to true starts a task; the others rely on the one
    // under way.
    if (std::exchange(queue->scheduled, true)) return;
  }
  // The task holds its own share of the queue, which therefore lives until the work is done.
  RunInBackground([queue] { queue->Work(); });
}
}  // namespace

void SQLiteActions::Add(std::function<void()> action) {
  AddToQueue(std::move(action), nullptr);
}

// Whoever waits does what is left itself.
void SQLiteActions::Flush() {
  PerRun<RunQueue>().queue->Work();
}

namespace {

// Letters, digits and underscores, a letter first, at most 64 in all: Level_Up2 passes, 2nd_try
// doesn't. The last check is made in lower case because SQLite ignores case in table names; an
// event called LocalNotification, for one, would meet a table with other columns.
bool CanNameTable(std::string_view name) {
  const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  if (name.empty() || name.size() > 64 || !isLetter(name[0])) return false;
  std::string lower;
  for (const char c : name) {
    if (!isLetter(c) && !(c >= '0' && c <= '9') && c != '_') return false;
    lower += c >= 'A' && c <= 'Z' ? char(c + 32) : c;
  }
  return !lower.starts_with("sqlite_") && lower != "localnotification" && lower != "otherevents" &&
         lower != "analyticsqueue" && lower != "ad_impression";
}

void WriteEvents(const std::string& path, const EventBatch& events) {
  Database database(path);
  const auto run = [&](const std::string& command, const std::vector<Database::Value>& values = {}) {
    if (!database.Run(command, values)) LogUnwritten("an event", database.error());
  };
  // A power cut may take the last events: none is worth waiting for the disk.
  run("PRAGMA synchronous=NORMAL; BEGIN IMMEDIATE");
  for (const auto& [name, parameters, time] : events.rows) {
    const std::string text = ToJson(*parameters).Dump();
    if (CanNameTable(name)) {
      const std::string table = QuoteSqlName(name);
      run("CREATE TABLE IF NOT EXISTS " + table + "(params TEXT, time INTEGER)");
      run("INSERT INTO " + table + " VALUES(?, ?)", {text, time});
    } else {
      run("CREATE TABLE IF NOT EXISTS OtherEvents(name TEXT, params TEXT, time INTEGER)");
      run("INSERT INTO OtherEvents VALUES(?, ?, ?)", {name, text, time});
    }
  }
  run("COMMIT");
}

}  // namespace

void SQLiteTableEvent::Insert(const std::string& name, EventParams parameters) {
  // The time is that of the call, not of the later writing.
  EventBatch::Row row{name, std::move(parameters), UnixMilliseconds(Time().UtcNow())};
  Queue& queue = *PerRun<RunQueue>().queue;
  {
    const std::scoped_lock hold(queue.lock);
    // Appending is allowed only under the lock and while the batch still waits; Work clears
    // lastEvents when it takes the last action.
    if (queue.lastEvents) return queue.lastEvents->rows.push_back(std::move(row));
  }
  const auto events = std::make_shared<EventBatch>();
  events->rows.push_back(std::move(row));
  // AddToQueue takes the lock itself, so the block above has to end first. It stores action and
  // batch together, which keeps lastEvents matched to the last action.
  AddToQueue([events, path = SQLiteService::DatabasePath()] { WriteEvents(path, *events); }, events);
}

void SQLiteTableLocalNotification::InsertOrUpdateIfExist(
    const std::vector<LocalNotificationEntity>& entities) {
  if (entities.empty()) return;
  Json rows = Json::Array();
  for (const LocalNotificationEntity& e : entities) {
    // The order must match value->>0 to value->>5 in the statement below.
    rows.Add(Json::Array({e.notificationId, e.clonedId, e.expectedShowTimeUnix, e.scheduleTimeUnix,
                          e.receiveTimeUnix, int(e.eventLogged)}));
  }
  // The rows travel as one JSON text into a single INSERT, which is what makes it all or nothing.
  // A row with the same id and expected time is replaced; the same id at another time makes a
  // second row.
  SQLiteActions::Add([rows = rows.Dump(), path = SQLiteService::DatabasePath()] {
    Database database(path);
    // Makes the table where it is missing: the developer's tools drop tables while the game runs.
    const bool isThere = database.Run(
        "PRAGMA synchronous=NORMAL; CREATE TABLE IF NOT EXISTS LocalNotification(notificationId TEXT, "
        "clonedId INTEGER, "
        "expectedShowTimeUnix INTEGER, scheduleTimeUnix INTEGER, receiveTimeUnix INTEGER, eventLogged "
        "INTEGER, "
        "PRIMARY KEY(notificationId, expectedShowTimeUnix))");
    if (!isThere ||
        !database.Run("INSERT OR REPLACE INTO LocalNotification SELECT value->>0, value->>1, value->>2, "
                      "value->>3, value->>4, value->>5 FROM json_each(?)",
                      {rows}))
      LogUnwritten("LocalNotification", database.error());
  });
}
