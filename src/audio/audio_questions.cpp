/*
 * Gives those who ask and those who answer the same set of questions.
 */
#include "audio/audio_questions.h"

#include "game.h"

AudioQuestions& AskedByAudio() {
  return PerRun<AudioQuestions>();
}
