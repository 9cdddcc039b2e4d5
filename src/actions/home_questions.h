#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/bus/question.h"

// What home asks of features that aren't there yet. Each fills in its answers when the game starts.
struct HomeQuestions {
  // What there is for home's tabs: the boards of all players; the weekly challenge's card and the battles'
  // menu.
  Question<bool()> hasBoards = [] { return false; };
  Question<bool()> hasChallengeCard = [] { return false; };
  Question<bool()> hasBattleMenu = [] { return false; };
  // The weekly challenge is open to the player, who hasn't looked at it yet.
  Question<bool()> isWeeklyChallengeNew = [] { return false; };
  // The word hunt has something new: what it is, or a gift. Its page is open; and a song's result has been
  // shown.
  Question<bool()> hasWordHuntNews = [] { return false; };
  Question<void()> openWordHuntNews = [] {};
  Question<void()> showFoundWord = [] {};
  // The survey about the player is open, or this visit can still bring it: music waits for its end.
  Question<bool()> isSurveyComing = [] { return false; };
  Question<bool()> isSurveyOpen = [] { return false; };
  // Begins it on the present screen; false: there is nobody to be asked. DoneInappSurvey tells of its end.
  Question<bool()> beginSurvey = [] { return false; };
  Question<void()> passSurveyQuestion = [] {};
  // Opens a survey that is meant for this screen, if one is due.
  Question<void()> checkShowSurvey = [] {};
  // The player is to be asked for a rating beside the result of a song.
  Question<bool()> isRatingDueAfterResult = [] { return false; };
  // Of battles: the player has agreed to the first one, and the way to the next opponent.
  Question<bool()> isBattleAccepted = [] { return false; };
  Question<void()> openQuickMatch = [] {};
  // Where a party's card stands between the songs, once it can be seen.
  Question<std::optional<int>()> promotionPlace = [] { return std::nullopt; };
  // The tournament asks every player to join, or is open (2) to those who have a name for it.
  Question<bool()> isTournamentAnnounced = [] { return false; };
  Question<int()> tournamentStatus = [] { return 0; };
  Question<void(const std::string& name, std::function<void(bool isTaken)> done)> nameForTournament =
      [](const std::string&, const std::function<void(bool)>& done) { done(false); };
};

// Those of this run.
HomeQuestions& AskedByHome();
