/*
 * Plays a song on the older engine as a person would, by touches on the screen. Begin() starts the
 * song, waits for the field and taps the start tile. After that PlayUntil() presses the notes that
 * OnLine() reports, while Lose() presses none and waits for the game to end. Field() and Play()
 * dereference the game's single instances, so they are of use only once a play has been opened.
 */
#pragma once

#include "audio/cantrel_native_audio.h"
#include "charts/cantrel_gameplay_data.h"
#include "gameplay/scene/played_run.h"
#include "legacy/notes/main_game_scene_controller.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

// A player who plays songs on the older note engine.
struct OlderRun {
  // The variable is set while the options are made, hence before run builds the app; in the body
  // it would come after.
  explicit OlderRun(const char* engine = "older", Vec2 screen = {720, 1280})
      : run([&] {
          setenv("BRASSWICK_songEngine", engine, 1);
          return TestApp::Options{.screen = screen};
        }()) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
  }
  ~OlderRun() { unsetenv("BRASSWICK_songEngine"); }

  Orvane::Cantrels::InGameUIControllerSyncOp3& Field() const {
    return *Orvane::Cantrels::InGameUIControllerSyncOp3::Instance();
  }
  Orvane::Cantrels::DururIviroduzoGamePlaySyncOp3& Play() const {
    return *Orvane::Cantrels::DururIviroduzoGamePlaySyncOp3::m_Instance();
  }
  Vec2 OnScreen(const Orvane::Cantrels::NoteBase& note) const {
    return Field().noteCamera->ToScreen(note.object().ToWorld({136, 240})).XY();
  }

  bool Begin(const SongRow& song, GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL) {
    StartPlay({.song = song, .themes = song->ActionPhase, .mode = mode, .from = "songlist"});
    if (!run.app.runUntil([this] {
          return Orvane::Cantrels::InGameUIControllerSyncOp3::Instance() && Field().gameStarted;
        }))
      return false;
    run.app.run(1.2);  // the cover goes
    run.app.tap(OnScreen(*Field().startObj));
    return Play().CurrentState() == Orvane::Cantrels::DururIviroduzoGamePlaySyncOp3::GameState::Playing;
  }
  float late = 0;  // how far the player lets notes pass the line
  // The next note, once its middle is there.
  Orvane::Cantrels::NoteBase* OnLine() const {
    Orvane::Cantrels::NoteBase* const next = Field().GetLastNoteCanTouch();
    const float line = Field().perfectImage->Position().y;
    // late raises the point that has to reach the line: at 180 it is 420 up the note instead of
    // 240, so the press comes later.
    return next && next->object().ToWorld({0, 240 + late}).y <= line ? next : nullptr;
  }
  // Presses notes as they reach the line until that holds.
  bool PlayUntil(
      const std::function<bool()>& holds,
      const std::function<void(const Cantrel::NoteData&)>& onPress = [](auto&&) {}) {
    return run.app.runUntil(
        [&] {
          // Lifts the finger of the last press, so that a note is held for no more than one turn.
          FingerUp(1);
          if (Orvane::Cantrels::NoteBase* const note = OnLine()) {
            // Shares the data, as the step may take the note itself away before onPress reads it.
            const std::shared_ptr<Cantrel::NoteData> data = note->data;
            FingerDown(1, OnScreen(*note));
            run.app.step();
            onPress(*data);
          }
          return holds();
        },
        400);
  }
  bool Lose() {
    return run.app.runUntil(
        [this] {
          return Play().CurrentState() ==
                 Orvane::Cantrels::DururIviroduzoGamePlaySyncOp3::GameState::GameOver;
        },
        20);
  }

  PlayedRun run;
};
