/*
 * Runs SQL on one SQLite connection and gathers the result rows as text. Run takes several
 * statements, with values for the first; RunReadOnly takes a single reading statement, under an
 * authorizer and a limit on its steps. Both clear the last rows and error, let Step fetch the
 * rows, and succeed if no error text was left.
 */
#include "engine/files/database.h"

#include <sqlite3.h>

namespace engine {
namespace {

constexpr int kBusyMilliseconds = 2000;
constexpr int kLongestFromOutside = 1'000'000;  // steps of the database's machine

using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

int AllowReadingOnly(void*, int action, const char*, const char*, const char*, const char*) {
  switch (action) {
    case SQLITE_SELECT:
    case SQLITE_READ:
    case SQLITE_FUNCTION:
    case SQLITE_RECURSIVE: return SQLITE_OK;
    default: return SQLITE_DENY;
  }
}

}  // namespace

struct Database::Handle {
  sqlite3* db = nullptr;
  ~Handle() { sqlite3_close_v2(db); }
};

Database::Database(const std::string& path, Mode mode) : handle_(std::make_unique<Handle>()) {
  const int flags =
      mode == Mode::ReadOnly ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
  // SQLite hands out a connection even when opening fails, which is why its message can be read
  // and Handle still closes it. Without SQLite's mutex, one thread at a time may use it.
  if (sqlite3_open_v2(path.c_str(), &handle_->db, flags | SQLITE_OPEN_NOMUTEX, nullptr) != SQLITE_OK) {
    error_ = sqlite3_errmsg(handle_->db);
  }
  sqlite3_busy_timeout(handle_->db, kBusyMilliseconds);
}

Database::~Database() = default;

bool Database::Step(void* raw) {
  auto* statement = static_cast<sqlite3_stmt*>(raw);
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    Row row;
    for (int i = 0; i < sqlite3_column_count(statement); ++i) {
      // The text comes before its length, because asking for it may convert the value. NULL and an
      // empty text both become "".
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
      row.emplace_back(text ? text : "", size_t(text ? sqlite3_column_bytes(statement, i) : 0));
    }
    rows_.push_back(std::move(row));
  }
  if (result == SQLITE_DONE) return true;
  error_ = sqlite3_errmsg(handle_->db);
  return false;
}

// Stops at the first error. Unless the SQL opens a transaction itself, the statements before that
// stay done.
bool Database::Run(std::string_view sql, const std::vector<Value>& values) {
  rows_.clear();
  error_.clear();
  const int before = sqlite3_total_changes(handle_->db);
  const char *at = sql.data(), *const end = sql.data() + sql.size();
  bool first = true;
  while (at != end && error_.empty()) {
    sqlite3_stmt* prepared = nullptr;
    // Compiles one statement and moves `at` behind it, to where the next round starts.
    if (sqlite3_prepare_v2(handle_->db, at, int(end - at), &prepared, &at) != SQLITE_OK) {
      error_ = sqlite3_errmsg(handle_->db);
      break;
    }
    const Statement statement(prepared, sqlite3_finalize);
    if (!prepared) break;  // only blanks and comments were left
    for (size_t i = 0; first && i < values.size(); ++i) {
      const int place = int(i) + 1;
      if (const auto* number = std::get_if<int64_t>(&values[i])) {
        sqlite3_bind_int64(prepared, place, *number);
      } else if (const auto* fraction = std::get_if<double>(&values[i])) {
        sqlite3_bind_double(prepared, place, *fraction);
      } else if (const auto* text = std::get_if<std::string>(&values[i])) {
        sqlite3_bind_text(prepared, place, text->data(), int(text->size()), SQLITE_TRANSIENT);
      }
    }
    first = false;
    Step(prepared);
  }
  changes_ = sqlite3_total_changes(handle_->db) - before;
  return error_.empty();
}

bool Database::RunReadOnly(std::string_view sql) {
  rows_.clear();
  error_.clear();
  changes_ = 0;
  // Stays on while the statement runs, since SQLite may compile it again if the schema changed. It
  // must come off at the end, or Run couldn't write.
  sqlite3_set_authorizer(handle_->db, AllowReadingOnly, nullptr);
  sqlite3_stmt *prepared = nullptr, *second = nullptr;
  const char* rest = nullptr;
  const char* const end = sql.data() + sql.size();
  int result = sqlite3_prepare_v2(handle_->db, sql.data(), int(sql.size()), &prepared, &rest);
  const Statement statement(prepared, sqlite3_finalize);
  // What follows may be blanks, comments and semicolons, and nothing else.
  while (result == SQLITE_OK && !second && rest != end) {
    // After "SELECT 1; -- end" this finds no statement and reaches the end; after "SELECT 1;
    // SELECT 2" it finds a second one, which is refused below.
    const char* const from = rest;
    result = sqlite3_prepare_v2(handle_->db, from, int(end - from), &second, &rest);
    if (!second && rest == from) break;
  }
  const Statement other(second, sqlite3_finalize);
  if (result != SQLITE_OK) {
    error_ = sqlite3_errmsg(handle_->db);
  } else if (!prepared || second || !sqlite3_stmt_readonly(prepared) || sqlite3_column_count(prepared) == 0) {
    error_ = "only one reading statement may come from outside";
  } else {
    // Returning 1 interrupts the statement after about a million steps. Step then reports an
    // error, though the rows found so far remain.
    sqlite3_progress_handler(
        handle_->db, kLongestFromOutside, [](void*) { return 1; }, nullptr);
    Step(prepared);
    sqlite3_progress_handler(handle_->db, 0, nullptr, nullptr);
  }
  sqlite3_set_authorizer(handle_->db, nullptr, nullptr);
  return error_.empty();
}

// The code is that of the connection's latest call, so ask before running anything else.
bool Database::WasBrokenOff() const {
  return sqlite3_errcode(handle_->db) == SQLITE_INTERRUPT;
}

// For names of tables and columns, not for values. A quote inside is doubled: a"b becomes "a""b".
std::string QuoteSqlName(std::string_view name) {
  std::string quoted = "\"";
  for (const char c : name) {
    if (c == '"') quoted += '"';
    quoted += c;
  }
  return quoted + '"';
}

}  // namespace engine
