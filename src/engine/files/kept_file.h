#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// A file that a player can't do without. The state before its last save lies beside it as PATH.bak: killed or
// without power at any moment, the game finds the old state or the new one.

// Gives `read` what was saved last and, if that is damaged or missing, what was saved before it. `read`
// answers whether it could use it. A damaged file is put aside as PATH.bad. False when neither could be used.
bool LoadKept(const std::string& path, const std::function<bool(const std::string& bytes)>& read);
// Waits for the disk. From any thread, one at a time for a path.
bool SaveKept(const std::string& path, std::string_view bytes);

// Whether anything can be saved in the persistent folder. Where not, the log says so once, at the start.
bool CanSave();
// Reports a file that couldn't be written, unless nothing can.
void LogUnwritten(const std::string& path, std::string_view reason = {});

}  // namespace engine
