#pragma once

#include "base/bus/question.h"
#include "game.h"

class ConfigSongDataItem;

// What a song's card asks of features above it.
struct CardQuestions {
  Question<void(const ConfigSongDataItem&)> addToPlaylist = [](auto&&) {};
  // Hints, while hints are given: to the way into a playlist, and to how the card's song is played.
  Question<void(const UiRect& button)> pointAtAdding = [](auto&&) {};
  Question<void(SceneObject& card, SceneObject& button)> pointAtPlay = [](auto&&...) {};
};
inline CardQuestions& AskedByCards() {
  return PerRun<CardQuestions>();
}
