#pragma once

#include "base/bus/question.h"

// What seasons ask of whoever knows accounts.
struct SeasonQuestions {
  Question<bool()> canSignIn = [] { return false; };
  Question<void()> signIn = [] {};
};

// Those of this run.
SeasonQuestions& AskedBySeasons();
