/*
 * Gives the two popups an answer that writes to the log until a screen takes them over, and hands
 * out one shared set per run.
 */
#include "catalogue/catalogue_questions.h"

#include "config/text/localization.h"
#include "game.h"

CatalogueQuestions::CatalogueQuestions()
    : showNotice([](std::string_view title, std::string_view text) {
        LogWarning(Localization::Get(title) + ": " + Localization::Get(text));
      }),
      showStorageFull([] { LogWarning("The device is full"); }) {}

CatalogueQuestions& AskedByCatalogue() {
  return PerRun<CatalogueQuestions>();
}
