#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "analytics/playback_session.h"
#include "base/bus/singletons.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/play_questions.h"
#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/touch.h"
#include "gameplay/field/boosters.h"
#include "gameplay/field/field_way.h"
#include "gameplay/field/song_player.h"
#include "gameplay/tiles/tile_base.h"

class ITileProvider;
struct CheckpointDataModel;

// How far a tile's middle was from the line.
enum class HitPrecision : int32_t { NONE = -1, PERFECT, GREAT, GOOD, BAD };

// A judged touch.
struct OnTileHit_PointerDownArgs {
  Ref<TileBase> Tile;
  Vec3 WorldPosition;
  HitPrecision Hit = HitPrecision::NONE;
  bool IsTooEarly = false;
};

// What a run is played with.
struct PlaySetup {
  // The song's sections: where they start in the chart, and their speeds.
  std::string trackDuration, trackScale;
  float speed = 1900;    // 1900 lets four tiles pass in a second
  float scaleBegin = 1;  // the song's speed in the first loop
  bool isChangePitch = false;
  Cantrel::NoteList notes;
  Ref<AudioClip> clip;                       // for a song that a source of the scene plays
  std::unique_ptr<SongPlayer> player;        // none: the one that PlaysSongsNatively tells
  std::shared_ptr<ConfigSongDataItem> song;  // whose speeds hold; none: the chosen one

  static PlaySetup Of(const ConfigSongDataItem& song, Cantrel::NoteList notes);
};

// The answers to the offer of another, faster loop.
struct EndlessAnswers {
  std::function<void()> afterAd, yes, no, timeOut;
};

// The field: turns notes into tiles on four lanes, climbs past them in step with the song, and tells whoever
// listens what the player does. How it climbs, takes touches, lays out lanes and keeps to the song stands in
// files of their own: field_scrolling, field_touches, field_lanes, field_song, field_moods, field_lesson.
class GamePlayCore : public Cantrel::SingletonMono<GamePlayCore>, public ICheckHitTile {
  DESCRIBED;

 public:
  static constexpr int MAX_LANE = 4;
  static constexpr float DEFAULT_X_SIZE = 2.46f;

  static Ref<GamePlayCore> Instance();  // none outside a play

  // ---- The scene. The camera carries the edges, both lines and the back; all climb together.

  Ref<Camera> cam;
  Ref<SceneObject> left, right, top, bottom;  // the edges of the view
  Ref<SceneObject> syncLine, perfectLine;
  Ref<HitArea> backCollider;  // takes the touches that hit no tile
  Ref<AudioSource> source;    // for songs that aren't played natively
  Ref<SpriteRenderer> noteResume;
  Ref<PlayShield> shield;  // like the fever, only in some scenes
  Ref<PlayFever> fever;
  Ref<PlayFilm> film;
  Ref<PlaySpectator> spectator;
  Ref<ITileProvider> TileProvider_;  // sets itself

  // ---- The run

  bool isPlaying = false;  // the field climbs
  bool isEnded = false;    // lost, or over
  bool isEndLastTile = false;
  bool lockTap = false;
  bool IsSkipping = false;           // on the way to a checkpoint
  bool isBlockOnFreeRevive = false;  // a free revive is offered: no touch counts
  bool noteStartClicked = false;     // the song has begun: until then a run with a shield doesn't resume
  bool holdsLoopEnd = false;         // something after the last note isn't over: the loop waits for it
  int currentLoop = 0;
  float tileSizeX = 0, tileSizeY = 4.8f;
  float currentCameraSpeed = 0;  // in this frame, world units a second
  float deltaTime = 0;
  Cantrel::NoteList noteDatas;
  std::vector<Ref<TileBase>> activeTiles;  // the oldest first
  Ref<TileBase> lastDieTile;
  std::string reasonGameLose;
  std::shared_ptr<Session> session;  // of listening to the song

  // Field time: seconds of the song at the loop's speed, so that a note lies on the line at its
  // `timeAppearScaleApplied` / CurrentScale.
  float elapsedTime() const { return float(fieldTime_); }
  float CurrentScale() const { return currentScale_; }
  void SetCurrentScale(float scale);
  bool isAutoplay() const { return isAutoPlay_; }
  void SetAutoplay(bool on) { isAutoPlay_ = on; }
  bool IsInFeverMode() const { return isFeverMode_; }
  int FeverFactor() const { return isFeverMode_ ? 2 : 1; }  // of all points
  bool isInSpectatorMode() const { return spectator && spectator->IsWatching(); }
  bool IsPausedByInterupt() const { return !isPlaying && isPausedByInterupt_; }
  bool IsFirstLoop() const { return currentLoop < 1; }
  bool IsUsedSongHaveStartEndTime() const { return playsWindow_; }
  float PercentHit() const;  // of the notes
  int MaxActiveTiles() const { return countMaxActiveTiles; }

  // ---- News

  Event<> OnGameSetUp, OnGameFirstStart;
  Event<int> OnGameStart, OnGameEndRound;  // the loop
  Event<TileBase&> OnGameEndTileGoOutOfScreen;
  Event<TileBase&, Vec3> OnGameEndClickWrong;
  Event<TileBase&, Vec3> OnTileHit_PointerDown, OnTileHit_PointerUp;
  Event<TileBase&> OnFirstTileHit, OnTileHit_Completed;
  Event<TileBase&, Vec3> OnShieldHit_Completed;
  Event<float> OnChangeCurrentScale;
  Event<TileBase&> OnTile_Setup, OnRemoveTileForSync, OnChangePosTileForSync;
  Event<TileBase&> OnRedTilePassed;  // untouched, as it should be
  Event<> OnLaneSizeCalculated, OnContinueGame, OnEndGame, OnLoseGame, OnEndTrialTheme;
  Event<float> OnAudioStart, OnAudioSeek;  // seconds of the song
  Event<> OnAudioResume, OnAudioPause;
  Event<const EndlessAnswers&> OnEndlessOffered;  // nobody there: the song ends
  // What the chosen song can be started from; null: nothing.
  Event<const CheckpointDataModel*> OnCalculateCheckpointComplete;
  Event<int> OnCheckpointReached;  // in this play; its stars and crowns

  // ---- Set-up, start, pause

  void Setup(PlaySetup setup);
  void SetTileTemplates(std::vector<Ref<TileBase>> templates);
  void CalculateHitBox();
  // Not while a run is on, nor without notes, nor before the song is ready.
  bool CanStart() const;
  // Asked until the song has begun, whichever tile is touched. False: something comes first, and was shown.
  std::function<bool()> mayBegin;
  bool MayBegin() const { return noteStartClicked || !mayBegin || mayBegin(); }
  bool StartGame();  // false, with nothing changed, when it can't
  // The same in the round after the checkpoint's, at its speed; calls `ready` just before the start.
  bool StartSkipGameToCheckPoint(const CheckpointDataModel& checkpoint, const std::function<void()>& ready);
  void Continue();  // after a loss; the next touch on a tile lets the field climb again
  void Pause();
  void ForcePause();
  void Resume();
  void UnPauseInterup();
  void Stop();
  void QuitGame();                   // tells everybody that the song is over
  void FadeOutMusicAndForcePause();  // in ten seconds, at the end of a theme on trial
  void EndTrialTheme();
  void TellStart(const char* startType);  // to those who count how songs are heard

  // ---- A lesson before the song. It stops once, as its first tile lies on the line, until that is touched;
  // it brings no points, and ends only when somebody says so.

  void BeginTutorial(PlaySetup tutorial);  // after Setup: the next StartGame begins with it
  void SkipTutorial();                     // goes on into the song, wherever it stands
  bool IsInTutorial() const { return afterTutorial_.has_value(); }
  // Waits for the touch on the first tile, which is on the line.
  bool IsTutorial2_Step1() const;
  Event<TileBase&> OnTutorialStop;

  // ---- Speed and place

  // The sections of the song: where they start in its chart and in its sound, and their speeds.
  const std::vector<float>& TrackDuration() const { return trackDuration_; }
  const std::vector<float>& TrackDurationScaled() const { return trackDurationScaled_; }
  const std::vector<float>& SpeedTracks() const { return speedTracks_; }
  void SetBeginSpeed(float speed);
  float BeginSpeed() const { return float(baseSpeeds_.front().factor); }
  int GetCurrentTrackIndex(float elapseTime) const;
  float GetCameraSpeed(float beginSpeed, float elapseTime) const {
    return GetCameraSpeedWithScale(beginSpeed, elapseTime, 1);
  }
  float GetCameraSpeedWithScale(float beginSpeed, float elapseTime, float scale) const;
  const FieldWay& Way() const { return way_; }
  // The height at which a tile lies for a note at that second of the song's sound.
  float HeightOf(double songTime) const;
  float LaneCentre(int lane) const;

  // ---- Judgement

  float getDistantPerfect() const;
  float getDistantGreat() const;
  float getDistantGood() const;
  // The height of the tile's middle; when a press is told of, as the line saw it at that moment.
  float HeightAtPress(const TileBase& tile) const;
  HitPrecision Judge(const TileBase& tile) const;
  HitPrecision Judge(float height) const;  // of a tile's middle

  // ---- Touches and losing

  static int FingersOnScreen();
  bool ShoudBeCountAsHit(TileBase& tile, Vec3 place) override;
  void OnPointerDown_BackCollider(const Touch& touch);
  void LoseTileGoOutOfScreen(TileBase& tile);
  void LoseClickWrong(TileBase& tile, Vec3 place);
  void ShowResumeNote();
  void CheckShieldGameplay();  // has the shield for this play, where the scene and the mode have one
  void CheckFeverModeCond();
  bool isActiveShield() const { return hasShield_ && shield && shield->IsShieldActive(); }
  void HideShieldGameplay();
  // In an experiment a loss in the first seconds of a song is forgiven, and no shield is spent on it.
  static float FreeReviveTime();
  void JustFinishRewardAd() { justFinishContinue_ = true; }  // paid for a continue
  // Whether the song teaches just that kind of tile; without one, the kind on which the run was lost.
  bool CheckCorrectLoseTileMusicTut(const TileBase* tile) const;

  // ---- Lanes

  // The lane, or lane + 4 when the next note forces this tile onto its lane in the chart.
  int GetLaneForTile(TileBase* tile, TileBase* previous, const Cantrel::NoteData* next);
  int CheckLaneForCompanion(TileBase& tile, bool previousIsDual);
  void RemapLaneBeforeThisTile(TileBase& tile);
  static void ReshapeSliderTile(TileBase& tile, int lane);
  static bool IsDual(const Cantrel::NoteData& note);
  static bool isDualNote(const TileBase* tile);
  // A new lane for a tile that is on the field already.
  void SetNewLaneForTile(TileBase& tile, TileBase* previous);
  static int GetDualLane(int lane) { return lane >= 0 && lane < MAX_LANE ? (lane + 2) % MAX_LANE : 0; }

  // ---- For whoever moves the line, and the tiles with it

  // The field is now where that tile is as far from the line as it looks.
  void ReCaculateSync(const TileBase& tile);
  void OnSetNewPosForSync(TileBase& tile, float y);
  void OnChangePosForSync(TileBase& tile, float up);
  void RemoveTileForSync(TileBase& tile);

  // ---- The song's moods (field_moods.cpp)

  // Where the chart has that mood, as times of its notes.
  std::vector<Cantrel::NoteRange> FindMoodRange(int mood) const;
  // How loud the song is around the nearest change, in decibels; NaN where nobody knows.
  float CurrengSongAVGdB() const;

  // ---- The song

  std::shared_ptr<const SoundData> SongSound() const { return song_ ? song_->Sound() : nullptr; }

  double GetAudioTime() const;  // at the loop's speed, like field time
  void SetAudioTime(double songTime);
  void SetAudioVolume(float volume);
  float delaySync() const { return delaySync_; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;

 private:
  static constexpr double kNever = std::numeric_limits<double>::max();

  // Set-up
  void TakeSetup(PlaySetup setup);  // what is played from the next start on
  void CalculateLaneSize();
  void PlaceKeys() const;
  void OnSyncLineChanged(Message&) { PlaceKeys(); }
  void ReadHitBoxTest();
  void MakeWay();
  void OnFeverModeColor(Message& message);

  // Climbing
  void SetFieldTime(double time);  // the field stays where it is, and is at that time now
  void ReadFieldHeight();
  void Climb();
  bool IsLoopOver() const;
  bool WaitsInTutorial();  // then the frame ends there
  void NextLoop();
  static void EndGame(const char* why);
  void StartNextLoop();
  bool MoveTiles();  // false: the run was lost
  void RecycleTiles();
  void SpawnTiles();
  void SpawnTile(size_t index);
  void PlaceTile(TileBase& tile, int lane, float startY, float speed, float manualSpeed);
  TileBase* TakeTile(const std::shared_ptr<Cantrel::NoteData>& note, int& count);
  float GetMaxYTop(int lane) const;
  void ReleaseTile(TileBase& tile);

  // Touches
  void OnTileHit(TileBase& tile);
  void OnTileHit_Wrong(TileBase& tile, Vec3 place);
  bool CheckShieldStatus(const TileBase& tile);
  void PlayByShield(TileBase& tile, Vec3 shieldPlace, Vec3 hitPlace);
  bool OnTileMissed(TileBase& tile);  // false: the run was lost
  void StartOnetimeShield();
  void Lose();
  void HideResumeNote();
  bool IsPressFromBeforeBreak() const;

  // Lanes
  int ChooseLane(TileBase& tile, TileBase* previous, const Cantrel::NoteData* next);
  void ChooseDualLanes(TileBase& tile, TileBase& partner, TileBase* previous, const Cantrel::NoteData* next);
  static void MoveToChartLane(TileBase& tile);
  static void KeepInHalves(TileBase& tile, TileBase& partner);
  void Redraw(TileBase& tile);

  // Moods
  void SetupMoodChangeNotes();
  void BeginMoods();
  void AnnounceMoods();

  // What the play tells (field_events.cpp)
  void BeginSession(const std::shared_ptr<ConfigSongDataItem>& row);
  void CountPlayTime();
  static void TellEndless(const char* answer);  // "enter", "end" or "no_option"

  // The song
  void PrepareSong();
  void SetSongSpeed();
  double SilenceBeforeSong() const;
  void StartSongWhenDue();
  void SyncSong();
  void StartSongWith(const TileBase& touched);
  void PlaySongFrom(double place);
  double SongTime(double fieldTime) const;  // where the song stands when the field is there
  float StepWithSong();
  double TrueFieldTime() const;
  double FieldTimeAtPress(double age) const;
  float CatchUp();

  // Set by Setup
  PlaySetup setup_;
  std::optional<PlaySetup> afterTutorial_;  // the song, while a lesson is played
  std::unique_ptr<SongPlayer> song_;
  bool playsWindow_ = false;  // of the song's sound
  float windowStart_ = 0, windowEnd_ = 0;
  float manualSpeed_ = 1;
  float speedIncrease_ = 0.25f;
  bool checkOverlapped_ = false;
  bool hadFirstStart_ = false;
  bool isEngaged_ = false;  // the player stayed for a while
  std::vector<float> trackDuration_, trackDurationScaled_, speedTracks_;
  FieldWay::Steps baseSpeeds_;
  FieldWay way_;

  double fieldTime_ = 0;
  double base_ = 0;  // the camera's height at the start of the way
  float currentScale_ = 1;
  double accumulatedDeltaTimeCurrentLoop = 0, currentAudioLength = 0, endLoopTime = 0;
  double playAudioPoint = kNever;  // the field time at which the song starts; kNever once it has
  double songStart_ = 0;           // the same, kept for the whole loop
  double ahead_ = 0;               // of the even steps, since a hitch
  int64_t lastClimb_ = 0;          // the frame of it
  size_t nextMood_ = 0;
  struct MoodLevels;
  std::shared_ptr<MoodLevels> _songAveragedBs;
  float delaySync_ = 0;
  float timeScale_ = 1;     // of the game's time, which the song follows
  float waitsForSong_ = 0;  // seconds that the field still stands
  bool needSyncAudio = false;
  bool isPausedByInterupt_ = false;
  bool isAway_ = false;
  double interruptedAt_ = 0;  // in real time
  bool firstHit_ = false;
  bool isAutoPlay_ = false;
  bool isFeverMode_ = false;
  bool hasShield_ = false;
  bool justFinishContinue_ = false;

  size_t indexCurrentNote = 0;
  int indexTile = -1;
  int countMaxActiveTiles = 18;
  std::vector<Ref<TileBase>> temp;  // to be recycled

  float sizeYHitboxLong = 7.2f, sizeYHitboxShort = 7.2f, offsetYHitboxLong = 3, offsetYHitboxShort = 3;
  int offsetHitboxType = 0;
  float hitboxLoopIncrease = 0.25f, maxHitBoxLong = 2.5f, maxHitBoxShort = 2.0f;

  int previousLanes = -1, prevCompLaneSupport = -1, prevCompLaneMain = -1;
};

// Behind all tiles: hands the field the touches that hit none.
class FieldBack : public Component, public TouchTarget {
 public:
  Ref<GamePlayCore> field;
  void OnPressed(const Touch& touch) override {
    if (field) field->OnPointerDown_BackCollider(touch);
  }
};
