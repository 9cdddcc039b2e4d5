/*
 * Maps each kind of play to one of six constant sets of rules; they are static, so the reference
 * handed out stays valid for the whole run.
 */
#include "playerdata/play_rules.h"

const PlayRules& RulesOf(GAME_PLAY_MODE mode) {
  // A set names just what differs from the defaults in PlayRules, in the order of declaration
  // there, as designated initializers require. A default changed there therefore reaches every set
  // that doesn't name the member.
  static constexpr PlayRules kNormal{.needsOpenSong = true,
                                     .keepsCheckpoint = true,
                                     .hasShield = true,
                                     .hasCoinRows = true,
                                     .hasSurprises = true,
                                     .hasOlderBoxes = true};
  static constexpr PlayRules kChallenge{.showsStars = false, .choosesTheme = false};
  static constexpr PlayRules kOnline{.keepsBest = false,
                                     .offersCheckpoint = false,
                                     .isMatch = true,
                                     .playsOn = true,
                                     .reportedAs = "battle_mode"};
  static constexpr PlayRules kTrial{.countsAsPlayed = false, .choosesTheme = false, .keepsCheckpoint = true};
  static constexpr PlayRules kDailyQuest{.hasShield = true, .hasCoinRows = true, .hasOlderBoxes = true};
  static constexpr PlayRules kWeekly{.keepsBest = false,
                                     .keepsBestOfWeek = true,
                                     .countsAsPlayed = false,
                                     .hasOlderBoxes = true,
                                     .hasAdBeforeRounds = false,
                                     .ending = "templates/weekly/WeeklyResult"};
  // Without a default label a compiler can warn when a new mode has no case. NORMAL leaves by
  // break, and a value outside the enum ends at kNormal too.
  switch (mode) {
    case GAME_PLAY_MODE::CHALLENGE_BEGINNER:
    case GAME_PLAY_MODE::CHALLENGE_SKILLED:
    case GAME_PLAY_MODE::CHALLENGE_MASTER: return kChallenge;
    case GAME_PLAY_MODE::ONLINE: return kOnline;
    case GAME_PLAY_MODE::TRIALTHEMES: return kTrial;
    case GAME_PLAY_MODE::DAILY_QUEST: return kDailyQuest;
    case GAME_PLAY_MODE::WEEKLY_CHALLENGE: return kWeekly;
    case GAME_PLAY_MODE::NORMAL: break;
  }
  return kNormal;
}
