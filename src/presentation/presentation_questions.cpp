/*
 * Hands out the run's one set of questions; an empty answer about party cosmetics counts as no.
 */
#include "presentation/presentation_questions.h"

#include "config/abtest/ab_test_manager.h"
#include "game.h"

PresentationQuestions& AskedByPresentation() {
  return PerRun<PresentationQuestions>();
}

bool AreCosmeticsChosen() {
  return ABTestManager::Instance()->EnableCosmeticShop() || AskedByPresentation().partyCosmetics();
}
