#pragma once

#include <optional>
#include <string>

#include "base/bus/question.h"
#include "engine/time/event.h"

// The templates that dress a play, by their ids; "" for a part that isn't chosen.
struct CosmeticIds {
  std::string theme, tileSet, mood;
};

// What the look of a play asks of the features above it. They fill in their answers when the game starts;
// until then these hold.
struct PresentationQuestions {
  Question<bool()> isPlayingPlaylist = [] { return false; };  // song after song
  // Told when the player begins the same song again.
  Question<engine::Event<>*()> replayingSong = [] { return nullptr; };
  Question<std::optional<CosmeticIds>()> partyCosmetics = [] { return std::nullopt; };  // of its event
  // The template of something that the cosmetic shop has under that number, or "".
  Question<std::string(int id)> themeOfShop = [](int) { return ""; }, tilesOfShop = themeOfShop;
  // Whether the theme that the shop applied last leaves out the effects of moods.
  Question<bool()> isThemeWithoutMoods = [] { return false; };
};

// Those of this run.
PresentationQuestions& AskedByPresentation();

// Whether the shop's experiment or a party dresses plays.
bool AreCosmeticsChosen();
