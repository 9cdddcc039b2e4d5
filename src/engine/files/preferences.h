#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Small state under exact keys, blanks included. Absent is not the same as a default: see Has. Cheap to
// read and to set; the file is written by Save and SaveSoon, at pause and at the end. A damaged one gives way
// to the state before it. Main thread only.
class Preferences {
 public:
  explicit Preferences(std::string path);  // reads the file
  ~Preferences();                          // saves

  bool Has(std::string_view key) const;
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetText(std::string_view key, std::string_view fallback = "") const;
  void SetInt(std::string_view key, int value);
  void SetFloat(std::string_view key, float value);
  void SetText(std::string_view key, std::string_view value);
  void Delete(std::string_view key);
  void DeleteAll();
  void Save();      // at once, but behind the frame
  void SaveSoon();  // within a second: for what changes often
  bool SaveNow();   // waits for the disk; nothing to write is a success

 private:
  struct Data;
  std::shared_ptr<Data> data_;
};

// Those of the running app.
Preferences& preferences();

}  // namespace engine
