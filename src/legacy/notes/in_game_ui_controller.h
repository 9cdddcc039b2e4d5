#pragma once

#include "base/bus/message_bus.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "legacy/notes/cantrel_sound_control.h"
#include "legacy/notes/note_bonus.h"
#include "legacy/notes/note_multi.h"
#include "legacy/notes/note_simple.h"
#include "legacy/notes/tap_offset_sync.h"
#include "legacy/themes/score_marks.h"
#include "legacy/themes/touch_lights.h"
#include "shop/trial/buy_pack_in_main_game.h"

namespace Orvane::Cantrels {

class DururIviroduzoGamePlaySyncOp3;

// The field of the older engine: its notes and the camera that climbs over them. Its own units reach 1080 x
// 1920 on every screen. One source file for each part: in_game_ui_controller.cpp the notes and the climb,
// in_game_touches.cpp what becomes of fingers, in_game_over.cpp how a play is lost, in_game_offset.cpp notes
// that move to where the player meets them.
class InGameUIControllerSyncOp3 : public Component, public TouchTarget {
 public:
  // That of the open scene, or none.
  static Ref<InGameUIControllerSyncOp3>& Instance();
  static Event<int>& onTappedNote();  // with the grade
  static Event<>& onMiss();

  // ---- The scene

  Ref<Camera> noteCamera;
  Ref<SceneObject> viewTop;             // stays at the upper edge
  Ref<SceneObject> lineRoot, poolRoot;  // of notes in the field, and of idle ones
  Ref<SceneObject> perfectRoot, perfectImage;
  Ref<SpriteRenderer> pointStartLine;  // where the player meets the notes, in an experiment
  Ref<HitArea> touchArea;
  Ref<Template> noteMultiTemplate, noteSimpleTemplate, noteBonusTemplate, dieTemplate;
  Ref<NoteStartSyncOp3> startObj;
  Ref<CantrelSoundControlSyncOp3> audio1;
  Ref<EventBoxInGameController> boxController;
  Ref<BuyPackInMainGame> packUI;
  Ref<NoteTouchEffect> touchEffect;  // under a finger that holds a note
  Ref<ProgessFriendPoint> friendPoint;
  Ref<DururIviroduzoGamePlaySyncOp3> gameplay;

  // ---- State that the play and its notes read

  bool gameStarted = false, canTouch = false;
  std::optional<NoteTouchEffectManagement> noteTouchEffect;
  bool cacheForContinue = false;  // the next press finds its place in the song anew
  bool offPerfect = false;        // every press is a best one, and there is no line
  Vec3 cacheDeltaMove;            // of the camera, in this frame
  float distanTouchFalse = 0;     // how far new notes stand above their place
  float cacheLastPosLimit = 0;    // below it no note is placed
  static constexpr float fixStartHeight = 1140;

  float scale() const { return scale_; }  // how much higher the field is drawn than on a 9:16 screen
  int tileWidth() const;
  bool PlaysItself() const;
  float HeightOf(const Cantrel::NoteData& note) const;  // above the beginning of its round
  float GetTopPositionY() const;
  Vec3 GetBottomPosition() const;
  Vec3 GetPerfectLocation() const;
  Vec3 GetRootPositionHit(const TouchCover& touch) const;

  // ---- Notes and the climb

  void Setup(DururIviroduzoGamePlaySyncOp3& play);
  void SetupInGameData();
  void ResetForNewGame();
  void CreateNewNote(const std::shared_ptr<Cantrel::NoteData>& data, Vec3 spawnPos, int coffLoop,
                     int tileIndex, int column);
  void ProcessUpdate();
  void ResetPosContinue();
  void PlayAutoGame();
  NoteBase* GetLastNoteActive() const;
  const std::vector<Ref<NoteBase>>& Notes() const { return listNoteActive; }  // the lowest first

  // ---- Touches

  void OnProcessInputControl();
  void CacheTouchForNote(const TouchCover& touch, NoteMultiSyncOp3& note);
  bool CanTouchNote(const NoteBase& note) const;
  NoteBase* GetLastNoteCanTouch() const;
  void IncreasePressSuccess(const Cantrel::NoteData& noteData);
  void PlaySound(const Cantrel::NoteData& noteData, float fromTime, float timeKeepSong, float speed);
  void PlaySoundStart() { audio1->ResetOnStart(); }
  void FadeOutSound() { audio1->FadeOutMusic(); }
  void ForceStopSound() { audio1->ForceStopSound(); }
  void OnPressed(const Touch& touch) override;
  void OnReleased(const Touch& touch) override;

  // ---- Losing, and what goes along

  void CallMeDieOnline();
  void OnlineProgress();  // tells of a score that has changed
  void CallSync() { OnSync(); }
  Event<> OnSync;
  Routine WaitForPressSilentTiles(Cantrel::NoteList notes);  // counts them as the song reaches them
  void ActiveBonusBoxEvent();
  void PlayAnimGetBoxEvent(Vec3 pos);
  void EffectStopTrialThemes();
  Event<> OnTrialOver;
  void CanAddAvatarToNextNotes(NoteBase& note);
  void UpdateNewPointInProgressShowFriend();
  void KeyBackInGame();

  void IncreasePressSuccessSync(const Cantrel::NoteData& ndata, Vec3 touchPos);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPaused(bool paused) override;

 private:
  void CreateTilesInStart();
  NoteBase& CreateNote(bool isLong);
  const SceneObject& PatternOf(bool isLong) const;
  void TakeThemesLine();
  NoteBase& Pop(bool isLong);
  void PushToPool(NoteBase& note);
  NoteBase& AddNote(bool isLong, const std::shared_ptr<Cantrel::NoteData>& data, Vec3 spawnPos, int coffLoop,
                    int tileIndex, int column, bool isSilent);
  void DropGone();
  void MoveCamera(float delta);
  void CheckNoteFinished(float bottom);
  void resetNoteToPool();
  Routine waitForLoopGame();
  void ResetForNewLoop();
  float ResetPosListNotes();
  void OnChangeTilesThems(Message&);
  void PlaceKeys();
  float ToFieldY(float worldY) const;

  void ProcessControlTouch(const TouchCover& touch);
  void OnHoldTouch(const TouchCover& touch);
  void ResetTouch(const TouchCover& touch);
  NoteBase* NoteUnder(Vec3 point) const;
  void HitNote(const TouchCover& touch, NoteBase& note, Vec3 place);
  void BackGroundHit(const TouchCover& touch);
  void AdvanceSection();
  Routine StopAudioSong(float duration);

  bool MarksScores() const;
  bool CheckGameOver(float bottom);
  bool CheckGameOver(const TouchCover& touch) const;
  void GameOverByPressWrong(const TouchCover& touch);
  Routine RoutineGameOverByMissing(Ref<NoteBase> noteDie);
  Routine RoutineGameOverByPressWrong(TouchCover touch);
  Routine EffectDieByMissing(Ref<NoteBase> note);
  void GenerateNoteDie(const TouchCover& touch);
  void TellGameOver();
  void ProgressRandomBonusBox(NoteBase& noteFollow, Vec3 spawnPos);
  void CreateBox(NoteBase& noteFollow, Vec3 spawnPos);

  void ShowReference();
  void MoveNotesUp(float way);
  void MoveNotesDown(float way);
  float CutLastNote(float top, float way);

  float scale_ = 1;
  float overlapValue = 0.2f;  // how far below a finger a note is still found, in world units
  std::vector<Ref<NoteBase>> poolNoteMulti, poolNoteSimple;
  std::vector<Ref<NoteBase>> listNoteActive;
  std::vector<Ref<NoteBonus>> listBonusTiles;
  std::array<Ref<NoteBase>, 4> listCanReset;
  std::vector<int> LProgressNoteEvent;  // the notes of this round that are counted
  // That came down on the field, with what became of them since the last frame.
  std::vector<TouchCover> touches_;
  TouchCover nobody_{0};  // presses the notes of a song that plays itself
  std::vector<std::pair<int, Ref<NoteMultiSyncOp3>>> dicTouch;  // what each finger holds
  int globalIndexNote = -1;
  int tileOderSync = 0;  // the last note that was pressed
  std::optional<TapOffsetSync> sync_;
  bool isActiveBonusBox = false;
  size_t boxSpawnwed = 0;
  std::vector<int> cacheIndexRandom;  // the notes beside which boxes lie
  float trialTime = -1;               // seconds
  bool isTrialOver_ = false;
  double lastUpdateSync = 0;  // real time
  int toldScore_ = 0;
};
// That of the generation before.
using InGameUIController = InGameUIControllerSyncOp3;

}  // namespace Orvane::Cantrels
