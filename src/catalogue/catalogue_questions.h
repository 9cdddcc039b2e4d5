#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

struct GenreCover {
  std::string songCover, iconPath;
};

// What the catalogue asks of the screens and services above it. They fill in their answers when the game
// starts; until then these hold.
struct CatalogueQuestions {
  // This week's discount of a song in the song chart, as a fraction; 0 for none.
  std::function<float(int id)> discountInChart = [](int) { return 0.0f; };
  std::function<bool()> saleSongInChart = [] { return true; };
  // The pictures that a genre lends to its songs; genres are told apart without regard to case.
  std::function<std::optional<GenreCover>(std::string_view genre)> genreCover = [](std::string_view) {
    return std::nullopt;
  };
  // Two distances, "1300,1700", between which a song is of middle difficulty; none where no difficulty is
  // shown.
  std::function<std::optional<std::string>()> difficultyBounds = [] { return std::nullopt; };
};

// Those of this run.
CatalogueQuestions& AskedByCatalogue();
