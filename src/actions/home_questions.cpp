/*
 * Gives every caller in a run the same HomeQuestions object.
 */
#include "actions/home_questions.h"

#include "game.h"

HomeQuestions& AskedByHome() {
  return PerRun<HomeQuestions>();
}
