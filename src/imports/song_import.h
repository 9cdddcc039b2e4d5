#pragma once

#include "base/bus/singletons.h"
#include "charts/made/audio_note_generator.h"

// Makes a song of a sound file: a copy of the sound, the notes, and a place among the player's own songs. It
// goes on when nobody looks any more.
class SongImport : public MonoSingleton<SongImport> {
 public:
  using Notes = AudioNoteGenerator::Notes;

  // The sound's address; another one has to wait until this is done.
  bool Begin(const std::string& audioUrl);
  bool IsRunning() const { return run_.IsRunning(); }
  const std::string& Url() const { return url_; }  // of the last one

  Event<Notes> OnAdded;
  Event<> OnFailed;  // the player is told why, and the list is as before

  static std::string NameOf(const std::string& audioUrl);

 private:
  Routine Import(std::string url);
  void Fail(const std::string& url, const char* text);
  std::string url_;
  RoutineHandle run_;
};
