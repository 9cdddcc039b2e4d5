#pragma once

#include "legacy/notes/note_generator.h"

namespace Cantrel {

// From today's charts: those with the game's own header, or with a main track. Other files are left to the
// older generator. The answer comes in a later frame.
class ChartNoteGenerator : public INoteGenerator {
 public:
  void GenerateNotes(std::string_view source, Difficulty difficulty, const OnProgress& onProgress,
                     const OnComplete& onComplete, const OnError& onError) override;

  // The same notes as the older engine knows them: a pair is one note, and there are no red ones.
  static NoteList AsOlderNotes(const NoteList& notes);
};

}  // namespace Cantrel
