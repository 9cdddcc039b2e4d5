#include "catalogue/catalogue_questions.h"

#include "game.h"

CatalogueQuestions& AskedByCatalogue() {
  return PerRun<CatalogueQuestions>();
}
