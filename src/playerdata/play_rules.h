#pragma once

#include "playerdata/game_play_mode.h"

// What a kind of play allows. Whoever wants to know asks here, and doesn't compare kinds.
struct PlayRules {
  bool keepsBest = true;         // with the song
  bool keepsBestOfWeek = false;  // with the weekly challenge
  bool countsAsPlayed = true;
  bool needsOpenSong = false;  // else it has a way of its own to what is played
  bool showsStars = true;      // and crowns
  bool choosesTheme = true;    // before the first tap
  bool offersCheckpoint = true;
  bool keepsCheckpoint = false;  // for the next time; and the room follows the stars
  bool hasShield = false;
  bool hasCoinRows = false;           // after a round
  bool hasSurprises = false;          // gift boxes, letters, friends on tiles
  bool hasOlderBoxes = false;         // of the older engine
  bool hasAdBeforeRounds = true;      // before more rounds are offered
  bool isMatch = false;               // loading pictures of its own; who has lost watches on
  bool playsOn = false;               // the song begins again, faster each time, until it is lost
  const char* reportedAs = "normal";  // how events call it
  const char* ending = "";  // the template that stands below a result, in place of songs to play next
};

const PlayRules& RulesOf(GAME_PLAY_MODE mode);
