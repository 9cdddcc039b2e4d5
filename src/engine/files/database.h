#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// One connection to an SQLite file. A connection belongs to one thread at a time.
class Database {
 public:
  enum class Mode { ReadWrite, ReadOnly };
  using Value = std::variant<std::nullptr_t, int64_t, double, std::string>;
  using Row = std::vector<std::string>;  // cells as text, an absent one as ""

  // Makes a missing file (not to be read only). Waits up to 2 s for others that write.
  explicit Database(const std::string& path, Mode mode = Mode::ReadWrite);
  ~Database();

  // Runs every statement of the text; rows come from all of them. On an error the rows read so far stay.
  // Values take the places of "?" in the first statement.
  bool Run(std::string_view sql, const std::vector<Value>& values = {});
  // Runs a text from outside: exactly one statement, which only reads this database's own tables.
  // One that goes on and on is broken off.
  bool RunReadOnly(std::string_view sql);

  const std::vector<Row>& rows() const { return rows_; }
  int changes() const { return changes_; }  // rows affected by the last run
  const std::string& error() const { return error_; }
  bool WasBrokenOff() const;  // the last run was, as it went on and on

 private:
  struct Handle;
  bool Step(void* statement);

  std::unique_ptr<Handle> handle_;
  std::vector<Row> rows_;
  int changes_ = 0;
  std::string error_;
};

// A name as it stands inside SQL, whatever letters it has.
std::string QuoteSqlName(std::string_view name);

}  // namespace engine
