#pragma once

#include "base/bus/question.h"
#include "game.h"

class ConfigSongDataItem;

// What a song's card asks of features above it.
struct CardQuestions {
  Question<void(const ConfigSongDataItem&)> addToPlaylist = [](auto&&) {};
  // The player's place among friends in that song: from 1, 0 for none; no answer while that isn't known.
  Question<std::optional<int>(const ConfigSongDataItem&)> placeAmongFriends = [](auto&&) {
    return std::nullopt;
  };
  // Hints, while hints are given: to the way into a playlist, and to how the card's song is played.
  Question<void(const UiRect& button)> pointAtAdding = [](auto&&) {};
  Question<void(SceneObject& card, SceneObject& button)> pointAtPlay = [](auto&&...) {};
  // Whether the game may look for the player's music. The player is asked, and answers in a later frame.
  Question<bool()> mayLookForMusic = [] { return false; };
  Question<void()> askToLookForMusic = [] {};
};
inline CardQuestions& AskedByCards() {
  return PerRun<CardQuestions>();
}
