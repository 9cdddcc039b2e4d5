#pragma once

#include <deque>

#include "base/bus/message_bus.h"
#include "engine/scene/scenes.h"
#include "engine/time/date.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "gameplay/loading/play_loading.h"
#include "gameplay/scene/new_tile_cards.h"
#include "gameplay/scene/next_rank_card.h"
#include "gameplay/scene/play_lesson.h"
#include "gameplay/scene/revive_pieces.h"
#include "gameplay/scene/revive_tile.h"
#include "gameplay/scene/theme_strip.h"
#include "gameplay/scene/trial_play.h"
#include "gameplay/scene/ui_endless_mode_popup.h"
#include "navigation/screen_stack/ss_controller.h"
#include "session/play_request.h"
#include "session/run_result.h"

struct EndlessAnswers;
namespace orv {
struct AdsEvent;
}

// The screen on which a player plays alone. It is opened with a PlayRequest. It loads that song, puts the
// start tile on the line, offers a way on after a loss and after the first round, and ends at the result. One
// source file for each of these: scene_loading, scene_start, scene_revive, scene_end; and for what only
// players in experiments have: scene_checkpoints, scene_tile_sets.
class GamePlaySceneController : public SSController {
  DESCRIBED;

 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  // ---- Loading

  void OnEnabled() override;
  void OnSet(const Any& data) override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnFocused(bool focused) override;
  // Before the first tap it leads home, and nothing has happened. Later a song isn't left by mistake.
  void OnKeyBack() override;
  Ref<PlayLoading> loading;

  bool IsReviveTileShowing() const { return reviveParent->IsActive(); }

  // ---- The start

  const Ref<TileStart>& StartTile() const { return startTile; }
  void setLaneDefault();
  // Whatever presents the song before its first tap. It then opens the start tile; without one that opens
  // by itself.
  Ref<Component> startPresentation;
  Ref<PlayLesson> lesson;  // for those who begin
  Ref<NewTileCards> musicTut;
  Ref<ExperimentTutorial> tutImprov;
  Event<> OnStartTileChanged;
  Ref<ThemeStrip> themeShop;
  void ReloadTileSet();  // the theme has changed, and with it the tiles

  // ---- Experiments

  static bool InAbTestCheckPoint();
  static bool IsShowCheckpoint();          // a song can be started where a round of it was finished
  static bool IsShowCheckPointHaveData();  // and the chosen one has been played that far
  void ShowTileSetSelection();

  // ---- The end

  Ref<TrialPlay> trialCtrl;  // takes the place of all that follows a loss or the first round
  void ShowEndlessPopup(const EndlessAnswers& answers);
  bool IsEndLessPopupShowing() const { return uiEndLessModePopup && uiEndLessModePopup->object().IsActive(); }
  // Stops the run and goes to the result, once. With `isRestartFlow` the song begins anew from there.
  void EndGame(const std::string& reason, bool isRestartFlow = false);
  void HandleRestartGame();

  // What an ad has paid for stays the player's, even if the song isn't played now.
  static void KeepUnlocked(const ConfigSongDataItem& song);

 private:
  // Loading
  void RegisterEvents();
  void UnRegisterEvents();
  void Init();
  void LogLoadingResult(bool hasCome) const;
  void SetupGame();
  bool CanGoBack() const;
  void CountPlay();
  void OnGameStarted(int loop);
  void EventSongStart();
  void OnFeverModeActivate(Message& message);

  // The start
  void CreateStartTile(const TileSet& set);
  void ExplainTiles();
  void SetVisibleStartTile(bool visible);
  bool IsTutorialImproved() const;
  void onStarChanged(int star, bool manual);
  void ShowThemeShop();
  void ReplaceStartTile(TileStart& next);
  void ChangeBGAB(int star);

  // Checkpoints
  void CreateCheckpointTile(const TileSet& set);
  void CheckAndShowCheckpoint();
  void KeepCheckpoint(int star);
  int ScoreAt(int star) const;
  void OnStartFromCheckPoint(int star, int score);
  void OnSkipCheckPointOnboardingTooltip(Message& message);

  // Tile sets to choose from
  void OfferTileSets();
  void HideTileSets();
  TileSetItem& AddTileSet(TileSet set);
  void ChangeTileSet(TileSetItem& item);
  void SetTileStart(const TileSet& set);
  void ScrollItemSelectTile(const TileSetItem& item);

  // Losing and going on
  bool SetUpRevive();  // at each opening; whether the package of extra revives is shown
  void ProgressWhenGameLose();
  // Players with a package of revives are forgiven some losses.
  bool HandleRevivePackageVariant1();
  bool HandleRevivePackageVariant2();
  bool TakeHeart();  // false when that was the last one
  void GoOn();
  void GoOnLater();
  void PlayMissed();
  bool ExplainsLoss();  // of a tile that the song teaches; then the run goes on for nothing
  bool ShouldShowExtraReviveTile() const;
  bool HasAdAfterLoss() const;
  void ShowReviveBtn();
  void UpdateReviveTile();
  void ShowNextScore();
  void OnCallBackWhenContinueGame(bool isContinue);
  void OnGameResumed();
  void SetHearts(int count);
  void OnExtraRevivePackageRewarded();

  // The end
  bool IsTrial() const { return trialCtrl && request_.mode == GAME_PLAY_MODE::TRIALTHEMES; }
  void BeginTrial();
  void OnTrialEnded();
  Routine AskEndless(EndlessAnswers answers);
  void ShowEndlessModeAd();
  void HandleEventAdsWhenShowEndlessPopup(const orv::AdsEvent& event);
  void TriggerEndGameEvent() const;
  RunResult ResultOfRun(RunEnding end) const;
  void OnEndGame(Message& message);

  // ---- The scene

  Ref<GamePlayCore> coreGamePlay;
  Ref<SceneObject> backButton;  // before the first tap
  Ref<UIEndLessModePopup> uiEndLessModePopup;

  // ---- Loading

  PlayRequest request_;
  SongRow songItem;  // once it is there
  bool hasBegun_ = false;
  double _startPlayTime = 0;       // of the first loop, in real time
  float songPlayTime = -1;         // of a new player's first song; below 0: nobody counts
  std::deque<int> timeEventQueue;  // seconds of it that are told

  // ---- The start

  Ref<TileStart> startTile;
  Ref<TileStart> startTileCheckPoint;  // none where there are no checkpoints
  bool _cacheShowCheckPoint = false;   // it hides only for a while

  // ---- Tile sets to choose from

  std::vector<Ref<Template>> _tileSets;  // beside the one that the play begins with
  Ref<SceneObject> tileSetButton, panelSelectTileSet, contentSelection;
  Ref<Template> tileSetItem;  // as which each set is shown
  Ref<ScrollView> panelSelectTileScrollRect;
  Ref<TileSetItem> _previousTileSet;  // the chosen one

  // ---- Losing and going on

  Ref<SceneObject> reviveParent;  // what lies over the field while the player may go on
  Ref<ReviveTile> reviveTile;
  Ref<FreeReviveTile> freeReviveTile;
  Ref<HeartGroup> heartGroup;
  Ref<ExtraRevivePackageManager> extraRevivePackageManager;
  Ref<NextRankCard> nextRank;
  int _freeReviveCount = -2;  // hearts that are left; below 0: this run has none
  int numContinue = -1;       // offers to go on, but for the first
  int timesContinued_ = 0;
  bool isRevived_ = false;     // the next touch lets the song go on after a loss
  bool isInSafetyNet = false;  // and that was forgiven in the tutorial
  bool isExtraReviveClaimed = false;

  // ---- The end

  bool canShowPopupAskEndless = false;  // the ad before the offer is over
  bool isOver_ = false;
  bool hasShownAdAfterLoss_ = false;
};
