#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "content/sdk_settings.h"
#include "engine/data/math.h"
#include "engine/net/http.h"
#include "game.h"

// Small things that all of the content client uses.

namespace Music::QRD {

// Its own log, which can be switched off. Errors are warnings there: what becomes of them is its caller's
// business.
struct QRDDebug {
  static constexpr const char* TAG_NORMAL = "[QRDSDK] ";
  static constexpr const char* TAG_WARNING = "[QRDSDK] <color=#CD6600>[WARNING]</color> ";
  static constexpr const char* TAG_ERROR = "[QRDSDK] <color=#C0392B>[ERROR]</color> ";

  static void Log(std::string_view message);
  static void Warning(std::string_view message);
  static void Error(std::string_view message);
  // Not again in this run; the tag before it doesn't count.
  static void ErrorOnce(const std::string& message, std::string_view tag = "");
  static void LogIf(bool condition, std::string_view message);
  static void WarningIf(bool condition, std::string_view message);
  static void ErrorIf(bool condition, std::string_view message);
  static void SetDebuggable(bool flag);
  static bool IsDebuggable();
};

enum class Delimiter : int32_t { Auto, Comma, Tab };

struct Utils {
  static std::string ToSavablePath(const std::string& fileName);  // in the player's folder
  // What runs on this machine needs no network card, unless the game was started as without any.
  static bool IsInternetReachable(std::string_view url = {});
  static std::string GetLocalIPAddress() { return ""; }
  static std::string GetEmbeddedMusicFilePath(const std::string& fileName = {});
  static std::string GetEmbeddedPlaylistPath(const std::string& fileName = {});
  // Pairs of capital letters and of digits in turn; of one pair a letter and a digit.
  static std::string RandomCode(int pairs);
  // Under which name a table of song parameters has the content ids; "" without any.
  static std::string FindQrdIdHeader(const std::vector<std::string>& header);
  static std::string HasQrdIdHeader(const std::vector<std::string>& header, std::string_view name);
  static Delimiter GetDelimiter(const std::vector<std::string>& lines);
  static std::string GetHost(std::string_view url);
  static std::string GetCDNInformation(std::string_view url);  // scheme and host
  static bool IsValidEndpoint(std::string_view endpoint);
  // Which of the four surroundings an address belongs to, by its host: 0 is the players' own.
  static int EnvironmentOf(std::string_view endpoint);
  static std::string GetDataSet(std::string_view endpoint);
  static std::string GetHoneycombKey(std::string_view endpoint);
  // Keeps so many characters at the start and at the end.
  static std::string MaskingString(const std::string& text, int first, int last);
  static std::string GetHashSHA(std::string_view text);
  static std::string GetFileExtension(std::string_view path);
  static std::string ArrayToString(const std::vector<std::string>& texts, char separator, bool brackets);

  // What the game does with an answer is its own: a failure there is logged and stays there.
  template <class Callback, class... Values>
  static void InvokeCallback(const Callback& callback, Values&&... values) {
    try {
      if constexpr (requires { bool(callback); }) {
        if (!callback) return;
      }
      callback(std::forward<Values>(values)...);
    } catch (const std::exception& fault) {
      LogError("Your Game has an error, please check it: " + std::string(fault.what()));
    }
  }
};

struct QRDExtensionMethods {
  // An empty key or value leaves the address as it is.
  static std::string AddQuery(const std::string& url, std::string_view key, std::string_view value);
  static int Get_IntValue(const HttpHeaders& headers, std::string_view name);
  static bool Get_BoolValue(const HttpHeaders& headers, std::string_view name);
};

struct StringExtension {
  static std::string ToColor(std::string_view text, Colour colour);
};

// A watch that can be halted, so that time in the background doesn't count.
class CustomizedStopWatch {
 public:
  enum class EnumWatchState : int32_t { Pause, Running, EndLifeCycle };

  void Start();
  void Stop() { Halt(EnumWatchState::Pause); }
  void EndLife() { Halt(EnumWatchState::EndLifeCycle); }
  double ElapsedTime() const;  // seconds

  EnumWatchState WatchState = EnumWatchState::Pause;

 private:
  void Halt(EnumWatchState state);
  double elapsed_ = 0, since_ = 0;
  bool runs_ = false;
};

}  // namespace Music::QRD
