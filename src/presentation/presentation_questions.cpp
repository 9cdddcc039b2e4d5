#include "presentation/presentation_questions.h"

#include "game.h"

PresentationQuestions& AskedByPresentation() {
  return PerRun<PresentationQuestions>();
}
