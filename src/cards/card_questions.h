#pragma once

#include "base/bus/question.h"
#include "game.h"

class ConfigSongDataItem;

// What a song's card asks of features above it.
struct CardQuestions {
  Question<void(const ConfigSongDataItem&)> addToPlaylist = [](auto&&) {};
};
inline CardQuestions& AskedByCards() {
  return PerRun<CardQuestions>();
}
