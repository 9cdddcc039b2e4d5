#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/any.h"
#include "engine/time/event.h"

// The game's texts by their keys, in the player's language.
struct Localization {
  // Reads a table: tab-separated, the keys first, then a column for each language under its name. "\n" is a
  // line break. A table without a language changes nothing. The first one brings the language that was kept,
  // else the device's, else English.
  static bool Load(std::string_view table);
  static bool localizationHasBeenSet();
  static const std::vector<std::string>& knownLanguages();

  static const std::string& language();
  // Changes every text and font on the screen; kept for the next start. An unknown name changes nothing.
  static void SetLanguage(std::string_view name);

  // A missing key answers itself, or the fallback; a text that isn't translated is in English.
  static std::string Get(std::string_view key, bool bold = false, bool upperCase = false);
  static std::string Get(std::string_view key, std::string_view fallback, bool bold, bool upperCase);

  // A text of such a table for who has no run: in the given language, else the device's, else English.
  static std::string TextIn(std::string_view table, std::string_view key, std::string_view language);

  // How often the table has changed: a text that was read before may be another now.
  static int changes();

  // After each change, when texts and fonts are in force.
  static engine::Event<>& onLocalize();
};

// Calls a described method by name on everything that is shown: "OnLocalize", "OnChangeFont".
void TellInterface(std::string_view method, const engine::Any* argument = nullptr);
