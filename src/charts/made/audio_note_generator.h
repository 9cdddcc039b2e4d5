#pragma once

#include "charts/note_data.h"
#include "game.h"

// Makes the notes of a sound that the player brought along, beside the frames, and keeps them in the player's
// folder. `path` is the sound's own address, by which its notes are known; `copy` is where it lies now, if
// not there.
class AudioNoteGenerator {
 public:
  struct NoteData {
    enum class Type : int32_t { Short, Long, Dual_Short, Dual_Long };
    int id = 0;
    float duration = 0, timeAppear = 0;  // seconds
    Type type = Type::Short;
  };
  struct SaveNoteData {
    int bpm = 60;
    float duration = 0;  // of the sound, in seconds
    std::string path;    // of the sound; older records have none
    Cantrel::NoteList data;
    std::vector<float>
        outline;  // how loud each of 200 equal parts is, from 0 to 1; only of what was just made
  };
  using Notes = std::shared_ptr<const SaveNoteData>;
  using OnError = std::function<void(const std::string&)>;

  // How an error begins; the sound's address may follow.
  static constexpr std::string_view kUnreadable = "Get audio clip error!",  // or gone
      kTooShort = "====> Get clip info error!",                             // less than 30 seconds, or none
      kTooLong = "====> Clip is too long!",                                 // over 15 minutes
      kUnheard = "====> Init audio info error!", kNoRoom = "====> Save note data error!";

  // For a song to be added: whether its notes are there already, and `onComplete` has been called. Else they
  // are made.
  static bool GetNoteData(const std::string& path, std::function<void(Notes)> onComplete, OnError onError,
                          std::function<void()> onStart, const std::string& copy = "");
  // For a play: with the notes that are kept, else with new ones.
  static void GetNoteData(const std::string& path, std::function<void(Notes)> onComplete, OnError onError,
                          const std::string& copy = "");
  // The records of raw notes, each in a lane by chance.
  static Cantrel::NoteList CreatePINoteData(const std::vector<NoteData>& beats);
  // Whether its tile is held.
  static bool IsHeld(const NoteData& note) { return note.duration >= 0.3f; }

  // Of the sound that is listened to now, from 0 to 1.
  static float Progress();

  // Those of the last play.
  static const Notes& CurrentNoteData();
};
