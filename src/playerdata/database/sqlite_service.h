#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What a query answered: rows of texts in the order of its columns.
struct SQLiteResult {
  std::vector<std::vector<std::string>> rows;

  // 0 for what is no whole number, the smallest int where there is no such cell.
  int GetIntValueInRow(int row, int column) const;
  std::string ToStringFull() const;
};

// The local database: events by name, scheduled notifications, and whatever conditions ask about them. It
// holds no connection between calls. Reading is done at once, writing belongs on the queue SQLiteActions.
class SQLiteService {
 public:
  static std::string DatabasePath();
  static void SetDatabasePathNative();

  void ExecuteQuery(std::string_view text, const std::function<void(const SQLiteResult&)>& callback);
  void ExecuteNonQuery(std::string_view text, const std::function<void(int)>& callback = {});
  // For a condition from outside: runs one reading statement; anything else answers false and isn't run.
  // One that had to be broken off isn't asked again in this run.
  bool ExecuteReadOnlyQuery(std::string_view text, const std::function<void(const SQLiteResult&)>& callback);
  // Returns when it is done.
  void DropAllTables();
};

// Work on the database that is done in order, one at a time, away from the frame.
struct SQLiteActions {
  static void Add(std::function<void()> action);
  static void Flush();  // waits until all is done
};
