/*
 * Fills in the description of a phone with what this computer tells. The constructor of ThisDevice
 * reads the fixed values once per run, while free space is measured and addresses are opened
 * whenever they are asked for. The id comes from a file that outlives the run.
 */
#include "services/device.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

namespace {

constexpr const char* kIdFile = "device-id";
[[maybe_unused]] const bool reserved = (engine::ReserveFileName(kIdFile), true);

std::string KeptId() {
  const std::string path = engine::PersistentFolder() + "/" + kIdFile;
  // An empty file counts as none and gets a new id.
  if (std::optional<std::string> id = engine::ReadFile(path); id && !id->empty()) return *id;
  const std::string id = engine::NewGuid();
  engine::WriteFile(path, id);
  return id;
}

// The name of a language by its code, of those that the game may have texts in.
std::string LanguageOf(const SDL_Locale& locale) {
  constexpr std::pair<std::string_view, const char*> kNames[] = {
      {"fr", "French"},     {"de", "German"},  {"es", "Spanish"},    {"pt", "Portuguese"},
      {"ja", "Japanese"},   {"ru", "Russian"}, {"ko", "Korean"},     {"it", "Italian"},
      {"id", "Indonesian"}, {"tr", "Turkish"}, {"vi", "Vietnamese"}, {"hi", "Hindi"}};
  // SDL leaves the country null if it is not known, and a string_view must not be made from null.
  const std::string_view code = locale.language ? locale.language : "",
                         country = locale.country ? locale.country : "";
  // The code alone does not tell which script is read, so the country decides: "zh" with "TW" is
  // Traditional, "zh" without a country Simplified.
  if (code == "zh")
    return country == "TW" || country == "HK" ? "Chinese (Traditional)" : "Chinese (Simplified)";
  for (const auto& [known, name] : kNames) {
    if (code == known) return name;
  }
  return "English";
}

std::string CodeOf(const SDL_Locale& locale) {
  // Language "pt" with country "BR" gives "pt-BR", without a country just "pt".
  const std::string code = engine::ToLower(locale.language);
  return locale.country ? code + "-" + engine::ToUpper(locale.country) : code;
}

int Megahertz() {
  const auto kilohertz = engine::ReadFile("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
  // This file counts in kilohertz: 3600000 becomes 3600.
  if (kilohertz) return int(engine::ParseInt(*kilohertz).value_or(0) / 1000);
  // Not every machine has the file above. Here the number stands between the colon and the end of
  // the first "cpu MHz" line; 0 means that there is no such line.
  const std::string all = engine::ReadFile("/proc/cpuinfo").value_or("");
  const size_t line = all.find("cpu MHz");
  if (line == all.npos) return 0;
  const size_t value = all.find(':', line) + 1;
  return int(engine::ParseNumber(all.substr(value, all.find('\n', value) - value)).value_or(0));
}

// No shell is asked: whatever the address holds, it is one argument.
bool OpenAddress(std::string address) {
  std::string program = "xdg-open";
  // The arguments have to be writable and end with a null, hence the local string and the address
  // taken by value.
  char* const arguments[] = {program.data(), address.data(), nullptr};
  pid_t opener = 0;
  if (posix_spawnp(&opener, arguments[0], nullptr, nullptr, arguments, environ) != 0) return false;
  // A child that has ended stays in the process table until somebody waits for it. A thread of its
  // own does so, and the game goes on meanwhile. The result therefore tells only that the opener
  // was started, not that a page was shown.
  std::thread([opener] { waitpid(opener, nullptr, 0); }).detach();
  return true;
}

struct ThisDevice : Device {
  ThisDevice() {
    utsname system{};
    model = uname(&system) == 0 ? std::string(system.sysname) + " " + system.machine : "unknown";
    uniqueId = KeptId();
    sdkLevel = 34;  // all that the game asks a phone's system for is there
    memoryMegabytes = SDL_GetSystemRAM();
    processors = SDL_GetCPUCount();
    megahertz = Megahertz();
    freeMegabytes = [] {
      std::error_code failed;
      // With an error code this does not throw; a failure counts as no free space.
      const auto space = std::filesystem::space(engine::PersistentFolder(), failed);
      // Shifting by 20 turns bytes into megabytes, so 5368709120 gives 5120. The limit keeps huge
      // disks within an int.
      return failed ? 0 : int(std::min<uintmax_t>(space.available >> 20, INT32_MAX));
    };
    openSettings = [] { engine::LogInfo("a phone would show its settings now"); };
    openAddress = OpenAddress;
    // Tests read English on every machine.
    if (const engine::App* app = engine::App::Current(); app && app->options().headless) return;
    SDL_Locale* const locales = SDL_GetPreferredLocales();
    // The list is in the order of the owner's preference, so the first entry counts. Without a
    // list the English defaults stay.
    if (locales) language = LanguageOf(locales[0]), locale = CodeOf(locales[0]);
    SDL_free(locales);
  }
};

}  // namespace

Device& device() {
  return engine::PerRun<ThisDevice>();
}
