/*
 * Runs a round from its first notes to its end: state, supply of notes, score, stars, pauses and
 * the offer to go on. PrepareNewGame clears the round and lays out the first notes, OnStartGame
 * sets the state, and OnFrame then drives the field, which handles input and moves the notes.
 * GenerateNextTile2 draws on the shared chart with a running number that goes on over the rounds
 * of an endless song. Score and hits live in counter(), which the stars, quests and the right to
 * continue rely on. PresentGeneration picks between two sets of rules by a config switch.
 */
#include "legacy/notes/durur_iviroduzo_game_play.h"

#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "audio/audio_effect_manager.h"
#include "audio/output_delay.h"
#include "base/game_const.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "missions/daily/daily_quest_service.h"
#include "playerdata/player_data_service.h"
#include "playerdata/player_song_model.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/own_best.h"

using Orvane::Cantrels::DururIviroduzoGamePlaySyncOp3;

DESCRIBE(DururIviroduzoGamePlaySyncOp3) {
  using Play = DururIviroduzoGamePlaySyncOp3;
  field("field", &Play::field).Required();
  field("tilesContainer", &Play::tilesContainer).Required();
  field("infoTile", &Play::infoTile).Required();
  field("resumeHint", &Play::resumeHint).Required();
  field("endLessIcon", &Play::endLessIcon).Required();
  // Not required, unlike the rest, so ShowRecordProgress tests it before use.
  field("questFinishIcon", &Play::questFinishIcon);
  field("starList", &Play::starList).Required();
  field("crownList", &Play::crownList).Required();
  field("scoreDisplay", &Play::scoreDisplay).Required();
  field("animScoreDisplay", &Play::animScoreDisplay).Required();
}

namespace Orvane::Cantrels {
namespace {

using Utils::AnalyticsHelper;

constexpr float kSpawnHeight = -1140;

const GameConfigModel& PlayConfig() {
  return *ConfigManager::Instance()->configs;
}

// In what the two generations of the engine differ.
struct Generation {
  // How many notes SpawnTiles asks for before the round starts.
  int firstNotes = 10;
  bool mirrorsLanes = true;  // else a note may lie in the lane of the one before
  bool skipsHidden = true;   // notes that would appear in the middle of the screen
  bool isLast = true;
  // Sent as the source when a tutorial song starts.
  const char* lesson = "Origin";
};
// The config is read at each call, so a change of useBackupGamePlay takes hold at once, even
// within a round.
const Generation& PresentGeneration() {
  static constexpr Generation kLast, kBefore{6, false, false, false, "Option_Smooth"};
  return PlayConfig().useBackupGamePlay ? kBefore : kLast;
}

struct Present {
  Ref<DururIviroduzoGamePlaySyncOp3> play;
};

// ResetGame sends 0, star progress sends the number of stars, and listening sends 5.
void TellTheme(int phase) {
  MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
}

int OwnBestScore() {
  const auto best = OwnBestOfPlay();
  // With no best yet this is 0, so in CanContinue a share of it is met by a score of 0.
  return best ? best->score : 0;
}

}  // namespace

// ---- For developers

Ref<DururIviroduzoGamePlaySyncOp3>& DururIviroduzoGamePlaySyncOp3::m_Instance() {
  return PerRun<Present>().play;
}
void DururIviroduzoGamePlaySyncOp3::GMSetGameSpeed(float newSpeed) {
  LogInfo("Current game speed changed into: " + ToText(newSpeed));
}
void DururIviroduzoGamePlaySyncOp3::GMSetAutoPlay(bool shouldAutoPlay) {
  GameConst::Now().isPlayAuto = shouldAutoPlay;
  LogInfo(std::string("Game auto play changed into ") + (shouldAutoPlay ? "True" : "False"));
}
void DururIviroduzoGamePlaySyncOp3::GMPauseGame() {
  if (!m_Instance()) return;
  m_Instance()->PauseGame();
  m_Instance()->field->ForceStopSound();
}
void DururIviroduzoGamePlaySyncOp3::GMContinueGame() {
  if (m_Instance()) m_Instance()->SetState(GameState::Continue);
}

// ---- State

void DururIviroduzoGamePlaySyncOp3::OnCreated() {
  m_Instance() = this;
}
// Changing gameState here keeps the hint in step with it; a state written directly would leave the
// hint as it was.
void DururIviroduzoGamePlaySyncOp3::SetState(GameState state) {
  gameState = state;
  resumeHint->SetActive(state == GameState::Continue);
}

void DururIviroduzoGamePlaySyncOp3::OnFirstFrame() {
  field->Setup(*this);
}

void DururIviroduzoGamePlaySyncOp3::OnFrame() {
  // Input is handled even while the round isn't running; the notes move only while it is.
  field->OnProcessInputControl();
  if (IsRunning()) field->ProcessUpdate();
}

void DururIviroduzoGamePlaySyncOp3::OnStartGame(bool isOnline) {
  // ResetGame clears this flag, so listening has to be asked for after the round is prepared.
  if (isListenThisSong) {
    scoreDisplay->object().SetActive(false);
    SetAutoPlayUI();
    SetState(GameState::AutoPlay);
  } else {
    StartGame();
  }
  tilesContainer->SetActive(false);
  const GlobalService& session = *GlobalService::Instance();
  const bool isLast = PresentGeneration().isLast;
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  // The first case that fits decides: a lesson comes before a match, and a match before the chart
  // list. In the last generation a trial of themes outside the chart list sends none of these
  // events.
  if (PlayerDataService::Instance()->IsLearning()) {
    events.LogNormalAnalytic("FN Song Start Tutorial", "From", PresentGeneration().lesson);
  } else if (isOnline) {
    events.LogNormalAnalytic("FN Song Start All", "From", "Online");
  } else if (isLast && session.isInChartList) {
    events.LogNormalAnalytic("FN Song Start All", "From", "ChartList");
  } else if (!isLast || session.playmode != GAME_PLAY_MODE::TRIALTHEMES) {
    events.LogNormalAnalytic("FN Song Start All", "From", "Single");
  }
  events.AddFirebaseSegmentTimeStart();
  OnGameStart();
}

void DururIviroduzoGamePlaySyncOp3::SetAutoPlayUI() {
  TellTheme(5);
}

void DururIviroduzoGamePlaySyncOp3::ChangeStatusToGameOver() {
  // Touches are shut off with the state here; OnGameOver is left to ProcessGameOverEvent.
  field->canTouch = false;
  SetState(GameState::GameOver);
}
void DururIviroduzoGamePlaySyncOp3::ProcessGameOverEvent() {
  OnGameOver();
  SetState(GameState::GameOver);
}

void DururIviroduzoGamePlaySyncOp3::ContinueGame(bool afterPausing) {
  // Coming back from a pause isn't counted, so it neither raises the next price nor uses up a
  // chance.
  if (!afterPausing) ++numContinue;
  field->ResetPosContinue();
  // A second call within the half second joins the wait already running instead of starting
  // another.
  if (!goingOn_.IsRunning()) goingOn_ = StartRoutine(GoOnSoon());
}
Routine DururIviroduzoGamePlaySyncOp3::GoOnSoon() {
  co_await Seconds(0.5);
  SetState(GameState::Continue);
  field->cacheForContinue = true;
}

// The keys go to another window now: only a match goes on.
void DururIviroduzoGamePlaySyncOp3::OnFocused(bool focused) {
  if (GlobalService::Instance()->playmode == GAME_PLAY_MODE::ONLINE) return;
  field->OnPaused(!focused);
  OnPaused(!focused);
}

void DururIviroduzoGamePlaySyncOp3::OnPaused(bool paused) {
  // A loss of focus followed by a pause brings the same value twice. Only the first one acts; the
  // second returns here.
  if (std::exchange(isAway_, paused) == paused) return;  // a window that is hidden loses the keys, too
  const bool isMatch = GlobalService::Instance()->playmode == GAME_PLAY_MODE::ONLINE;
  if (isMatch) {
    // A match is paused from any state but GameOver, and this method doesn't set it going again.
    if (paused && gameState != GameState::GameOver) PauseGame();
  } else if (paused && gameState == GameState::Playing) {
    PauseGame();
  } else if (gameState == GameState::Paused) {
    ContinueGame(true);
  }
}

// ---- Notes

void DururIviroduzoGamePlaySyncOp3::ResetGame() {
  for (const auto* marks : {&starList, &crownList}) {
    for (const Ref<SceneObject>& mark : *marks) mark->SetActive(false);
  }
  endLessIcon->SetActive(false);
  numContinue = 0;
  TellTheme(0);
  ShowSong();
  numTileGenerated = 0;
  // Cleared with the counters, so a round counts as real play unless listening is chosen again.
  isListenThisSong = false;
  counter().Clear();
  scoreDisplay->object().SetActive(true);
  scoreDisplay->RenderNumber(0);
  field->ResetForNewGame();
  const GlobalService& session = *GlobalService::Instance();
  // Challenge counts here only in the last generation; ShowSong makes no such difference.
  const bool isChallenge = session.IsChallengeMode() && PresentGeneration().isLast;
  tilesContainer->SetActive(session.playmode == GAME_PLAY_MODE::NORMAL || isChallenge);
}

void DururIviroduzoGamePlaySyncOp3::ShowSong() {
  const GlobalService& session = *GlobalService::Instance();
  if (session.IsChallengeMode()) return infoTile->SetScoreInfo();
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  infoTile->SetSongInfo(song ? song->songName : "", OwnBestScore());
}

void DururIviroduzoGamePlaySyncOp3::PrepareNewGame() {
  ResetGame();
  SpawnTiles();
}
// Ten calls in the last generation, six in the one before. A call may add nothing if the chart is
// empty or its notes are skipped.
void DururIviroduzoGamePlaySyncOp3::SpawnTiles() {
  for (int i = 0; i < PresentGeneration().firstNotes; ++i) GenerateNextTile2();
}

// Adds the next note that may be seen. It tries each chart note at most once per call, so a chart
// whose notes are all skipped ends the loop instead of hanging the game.
void DururIviroduzoGamePlaySyncOp3::GenerateNextTile2() {
  constexpr float kBetweenRounds = 2000;
  const Cantrel::NoteList& notes = CantrelGameplayData::Instance()->notesData;
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  if (notes.empty() || !song) return;
  const int count = int(notes.size());
  const Cantrel::NoteData& last = *notes.back();
  numTileGenerated = std::max(numTileGenerated, 0);
  for (int tries = 0; tries < count; ++tries) {
    // With 100 notes, number 205 is note 5 of loop 2, counting both from 0.
    const int index = numTileGenerated % count, loop = numTileGenerated / count;
    // Counted before the skip test, so a note passed over is used up and the next try moves on.
    ++numTileGenerated;
    const std::shared_ptr<Cantrel::NoteData>& note = notes[size_t(index)];
    // A loop is as long as the chart plus one second, and 2000 more. If the last note appears at
    // 60 with no duration and a second is 500 high, that is 61 * 500 + 2000 = 32500, so loop 2
    // starts 65000 above the first.
    const float y =
        kSpawnHeight +
        ((last.timeAppear + last.duration + 1) * song->beginDistanceBySecond + kBetweenRounds) * float(loop);
    // Serves the test below only; CreateNewNote gets y without the note's own height.
    const float place = y + field->HeightOf(*note);
    // The round's last note ends it, and has to come.
    const bool mayBeSkipped = PresentGeneration().skipsHidden && note->noteOrder > 0 && !note->isLastNote;
    if (mayBeSkipped && (place < field->GetTopPositionY() || place < field->cacheLastPosLimit)) continue;
    const float end =
        index + 1 < count ? notes[size_t(index) + 1]->timeAppear : field->audio1->GetCurrentClipTime();
    // The time until the next chart note, whether or not that one is skipped: 2.0 followed by 2.4
    // gives 0.4. The last note lasts to the end of the clip. The value is written into the shared
    // chart note, so each spawn refreshes it.
    note->timeKeepSong = end - note->timeAppear;
    int lane = note->laneIndex;
    const NoteBase* const before = field->GetLastNoteActive();
    const auto isIn = [lane](const NoteBase* other) { return other && other->indexColumn == lane; };
    // Avoids the lane of the note before and of its partner in a pair. Taking the lane from 3
    // swaps 0 with 3 and 1 with 2.
    if (PresentGeneration().mirrorsLanes && before && (isIn(before) || isIn(before->dual_note_referen.Get())))
      lane = 3 - lane;
    return field->CreateNewNote(note, {0, y}, loop, index, lane);
  }
}

void DururIviroduzoGamePlaySyncOp3::ResetNumtileGeneratedFlowCoffLoop() {
  const int count = int(CantrelGameplayData::Instance()->notesData.size());
  // Goes back to the first note of the current loop and keeps the loop: with 100 notes, 205
  // becomes 200. The test for an empty chart also prevents a division by zero.
  if (count > 0) numTileGenerated -= numTileGenerated % count;
}

// ---- Score and stars

void DururIviroduzoGamePlaySyncOp3::IncreaseAndShowScore(int mode, int score) {
  if (isListenThisSong) return;
  const GameConfigModel& config = PlayConfig();
  Counter& count = counter();
  const bool isBefore = config.useBackupGamePlay;
  // In this test group good and bad hits earn the perfect score too, though they are still counted
  // under their own kind.
  const bool allCountsBest = !isBefore && ABTestManager::Instance()->GetABGamePlaySmooth() == 3;
  if (mode == 3) ++count.perfect;
  if (mode == 2) ++count.good;
  if (mode == 1) ++count.bad;
  // For modes 1 to 3 the config replaces the score passed in; other modes add that score as given.
  if (mode >= 1 && mode <= 3) {
    const int good = isBefore ? config.SCORE_GOOD : config.SCORE_GREAT;
    score = mode == 3 || allCountsBest ? config.SCORE_PERFECT : mode == 2 ? good : config.SCORE_BAD;
  }
  count.score += score;
  scoreDisplay->RenderNumber(count.score);
  animScoreDisplay->SetTrigger("Jump");
}

void DururIviroduzoGamePlaySyncOp3::EffectStar() {
  ShowRecordProgress(CantrelGameplayData::Instance()->Star());
}

// The first three stars fill the star row and the next three the crowns, so 5 shows three stars
// and two crowns. Both lists need at least three entries.
void DururIviroduzoGamePlaySyncOp3::ShowRecordProgress(int stars) {
  constexpr float kEndlessSeen = 2;  // seconds
  TellTheme(stars);
  for (int i = 0; i < 3; ++i) {
    starList[size_t(i)]->SetActive(stars > i);
    crownList[size_t(i)]->SetActive(stars > i + 3);
  }
  // What follows belongs to exactly three stars outside a match; 4 or more update the rows and the
  // theme but don't repeat it.
  if (stars != 3 || GlobalService::Instance()->playmode == GAME_PLAY_MODE::ONLINE) return;
  AudioEffectManager::Instance()->PlayEndLess();
  endLessIcon->SetActive(true);
  CallLater(kEndlessSeen, [this] { endLessIcon->SetActive(false); }, {.owner = this, .gameTime = true});
  DailyQuestService& quests = *DailyQuestService::Instance();
  if (DetectHeadset::Detect()) quests.ReportDailyQuest({{DAILYQUEST_PARAM::HEADPHONE, 1}}, false);
  // Hands over the round's totals so far, not what was gained since an earlier report.
  quests.ReportDailyQuest(
      {{DAILYQUEST_PARAM::HIT_PERFECT, counter().perfect}, {DAILYQUEST_PARAM::SCORE, counter().score}},
      false);
  if (questFinishIcon) questFinishIcon->SetActive(quests.isNewCompleted);
}

void DururIviroduzoGamePlaySyncOp3::ProcessBonusTile(const NoteBonus& tile) {
  // Other kinds of bonus give nothing here; a diamond is worth one ruby.
  if (tile.bonusType != BonusType::Diamond) return;
  PlayerDataService::Instance()->AddRuby(1);
  LogActionService::Instance()->logRubyReceive(1, RubyReceiveType::From_Other);
}

// ---- Going on

bool DururIviroduzoGamePlaySyncOp3::CanContinue() const {
  if (gameState == GameState::AutoPlay) return false;
  const GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  // The generation before takes its shares from the game config, the last one from the remote
  // config.
  const std::vector<float>& shares =
      PlayConfig().useBackupGamePlay ? PlayConfig().valueContinue : remote.valueContinue;
  // Without shares a plain limit holds: with a maximum of 2, numContinue 0 and 1 pass and 2 is
  // refused.
  if (shares.empty()) return numContinue < remote.maxContinuePerGame;
  LogInfo("_score " + std::to_string(counter().score));
  // The list's length limits the tries, and testing it first keeps the index in range. With a best
  // of 200 and shares 0.5 and 0.75, the first continue needs a score of 100, the second 150, and a
  // third is refused.
  return size_t(numContinue) < shares.size() &&
         float(OwnBestScore()) * shares[size_t(numContinue)] <= float(counter().score);
}

int DururIviroduzoGamePlaySyncOp3::GetPriceForContinuePlaying() const {
  // Grows by the starting price each time: from 5 it goes to 10, then 15. ResetGame brings it back
  // by clearing numContinue.
  return ConfigManager::Instance()->configsFrb->startingPriceToContinue * (numContinue + 1);
}

}  // namespace Orvane::Cantrels
