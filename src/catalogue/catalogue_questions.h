#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/question.h"

class ConfigSongDataItem;
struct ChartDataParseItem;

struct GenreCover {
  std::string songCover, iconPath;
};

// What the catalogue asks of the screens and services above it. They fill in their answers when the game
// starts; until then these hold.
struct CatalogueQuestions {
  // The song chart, the first place first.
  Question<std::vector<std::shared_ptr<const ChartDataParseItem>>()> songChart = [] {
    return std::vector<std::shared_ptr<const ChartDataParseItem>>();
  };
  // This week's discount of a song in the song chart, as a fraction; 0 for none.
  Question<float(int id)> discountInChart = [](int) { return 0.0f; };
  // The pictures that a genre lends to its songs; genres are told apart without regard to case.
  Question<std::optional<GenreCover>(std::string_view genre)> genreCover = [](std::string_view) {
    return std::nullopt;
  };
  // The artists of the game that these of the content service are, with "," between their ids.
  Question<std::string(const std::vector<std::string>& contentIds)> artistIds = [](const auto&) {
    return "";
  };
  // A song that no table has but the content service found earlier, or none.
  Question<std::shared_ptr<ConfigSongDataItem>(int id, std::string_view contentId)> foundSong =
      [](int, std::string_view) { return nullptr; };
  // Whether the player may play it now.
  Question<bool(const ConfigSongDataItem&)> isSongOpen = [](const auto&) { return true; };
  // Popups: one with an OK button and two texts by their keys, and that of a full device.
  Question<void(std::string_view title, std::string_view text)> showNotice;
  Question<void()> showStorageFull;

  CatalogueQuestions();
};

// Those of this run.
CatalogueQuestions& AskedByCatalogue();
