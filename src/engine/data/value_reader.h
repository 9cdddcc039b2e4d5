#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/data/describe.h"

namespace engine {

// Reads JSON values into members, whatever their type. What doesn't fit is reported with its path and keeps
// its value.
class ValueReader {
 public:
  // `path` is a member's ("rows[2].id"), `problem` a few words on it.
  using Report = std::function<void(const std::string& path, const std::string& problem)>;
  // What a written reference leads to from the object that has it; none when there is nothing of that name.
  using Resolve = std::function<Tracked*(std::string_view text, const ValueType::Reference& reference)>;

  explicit ValueReader(JsonReadOptions options, Report report)
      : options_(options), report_(std::move(report)) {}

  // Values as a person writes them in an attribute: "10 20", "coral", "1, 2, 3".
  bool written = false;
  Resolve resolve;
  std::string file;  // in which they stand, for the assets that they name; or ""

  // False, with a report, when the value as a whole doesn't fit.
  bool Read(const Json& json, const ValueType& type, void* value) { return Read(json, type, value, nullptr); }
  bool Read(const Json& json, const TypeInfo& type, void* record);
  bool ReadMember(const Json& json, const Field& field, void* record) {
    return ReadMember(json, field, record, nullptr);
  }
  // A column of a table; that of a number or text without a copy.
  bool ReadColumn(std::string_view cell, const Field& field, void* record);

 private:
  // Where the reader is; its path is put together only when there is something to report.
  struct Place {
    const Place* up;
    std::string_view name;
    size_t index;
    int depth;
  };

  bool Read(const Json& json, const ValueType& type, void* value, const Place* place);
  bool ReadMember(const Json& json, const Field& field, void* record, const Place* up);
  void ReadRecord(const Json& json, const TypeInfo& type, void* record, const Place* place);
  bool ReadText(std::string_view text, const ValueType& type, void* value, const Place* place);
  bool ReadReference(const Json& json, const ValueType& type, void* value, const Place* place);
  bool Fail(const Place* place, const std::string& problem) const;
  bool Misfit(const Json& json, std::string_view expected, const Place* place) const;

  JsonReadOptions options_;
  Report report_;
};

// The number in an Int, Bool or Enum.
int64_t LoadWhole(const ValueType& type, const void* value);

// Takes a member path apart and calls `use` with what it leads to; changes to a property are handed back to
// its setter. False when it leads nowhere, or when `use` says so.
bool FollowPath(const ValueType& type, void* value, std::string_view path, bool change,
                const std::function<bool(const ValueType&, void*)>& use);
bool FollowPath(const TypeInfo& type, void* record, std::string_view path, bool change,
                const std::function<bool(const ValueType&, void*)>& use);

}  // namespace engine
