#include "startup/game_is_open.h"

#include <SDL.h>

#include "config/text/localization.h"
#include "engine/data/json.h"
#include "engine/files/files.h"

// The other game may be writing there: this one only reads.
void TellGameIsOpen() {
  const Json kept = Json::Parse(ReadFile(PersistentFolder() + "/preferences.json").value_or("{}")).value;
  const std::string texts = ReadFile(ContentFolder() + "/localization.txt").value_or("");
  const std::string text = Localization::TextIn(texts, "GameIsOpen", kept["Language"].AsText());
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Brasswick", text.c_str(), nullptr);
}
