/*
 * Runs a practice in which one tile is tapped until a touch is good enough, then starts the game.
 * The tile passes a touch on through onClickNote; TutorialJun2 turns its distance from the line
 * into a grade, and the grade picks the animation. A perfect grade starts a short wait that leads
 * to OkStartGame, and makes the next reset of the tile take it away. How to grade, whether the
 * chart is ready and how to start are asked through the one shared PracticeQuestions, so another
 * part of the game can answer instead.
 */
#include "legacy/home/welcome/tap_tutorial.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "session/global_service.h"
#include "session/play_request.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(noteTutorialJun2) {
  field("sprite", &noteTutorialJun2::sprite).Required();
  field("pressNoteSimple", &noteTutorialJun2::pressNoteSimple);
  field("onNoteSimple", &noteTutorialJun2::onNoteSimple);
  method("ResetnoteTutorial", &noteTutorialJun2::ResetnoteTutorial);
}
DESCRIBE(TutorialJun2) {
  field("noteStart", &TutorialJun2::noteStart).Required();
  field("khungnote", &TutorialJun2::khungnote).Required();
  field("lineCenter", &TutorialJun2::lineCenter).Required();
  field("letplay", &TutorialJun2::letplay).Required();
  field("araw", &TutorialJun2::araw);
  field("parentPanel", &TutorialJun2::parentPanel).Required();
  field("anim1", &TutorialJun2::anim1).Required();
  field("anim2", &TutorialJun2::anim2).Required();
  field("notesimple", &TutorialJun2::notesimple).Required();
  field("noteTutorial", &TutorialJun2::noteTutorial).Required();
  field("clip", &TutorialJun2::clip);
  field("audioSource", &TutorialJun2::audioSource).Required();
  method("Otions2", &TutorialJun2::Otions2);
  method("OkayFinish", &TutorialJun2::OkayFinish);
}
// Both references may be left unset; the methods then do nothing.
DESCRIBE(TutorialAb1) {
  field("araw", &TutorialAb1::araw);
  field("tutorialScript", &TutorialAb1::tutorialScript);
  method("ActiveAraw", &TutorialAb1::ActiveAraw);
  method("OnStartGame", &TutorialAb1::OnStartGame);
}

namespace {
constexpr int kTooFar = 1, kAlmost = 2, kPerfectTap = 3;
}

PracticeQuestions::PracticeQuestions()
    : GetModePerfect([](float distance) {
        // The limits belong to the better grade: 0.25 is still perfect, 0.5 still almost, 0.51 too
        // far.
        return distance <= 0.25f ? kPerfectTap : distance <= 0.5f ? kAlmost : kTooFar;
      }),
      OnStartGame([] {
        const SongRow song = GlobalService::Instance()->CurrentSongPlay();
        // Without a current song the themes are empty and the null song is passed on to StartPlay.
        StartPlay({.song = song, .themes = song ? song->ActionPhase : "", .right = PlayRight::Makers});
      }) {}

PracticeQuestions& AskedByPractice() {
  return PerRun<PracticeQuestions>();
}

// ---- The tile

void noteTutorialJun2::OnPressed(const Touch& touch) {
  // The touch is used up here even if nobody listens; further touches are ignored until
  // ResetnoteTutorial.
  if (!std::exchange(isTutorialClickAble, false)) return;
  AudioEffectManager::Instance()->PlayTutorialTile();
  if (onClickNote.IsEmpty()) return;
  sprite->sprite = pressNoteSimple;
  onClickNote(touch);
}

void noteTutorialJun2::ResetnoteTutorial() {
  isTutorialClickAble = true;
  // The tile is ready again before the listeners hear of it, so a listener may still switch it
  // off.
  sprite->sprite = onNoteSimple;
  onReset();
}

// ---- The practice

void TutorialJun2::OnFirstFrame() {
  constexpr int kWithoutWords = 2;
  // Set as the practice begins, not when a tap succeeds, so leaving halfway also counts as
  // practised.
  preferences().SetInt(PreferenceKey::kHasPractised, 1);
  // The default of -1 stands for no stored choice and leaves letplay as it is.
  if (preferences().GetInt("CACHE_AB_TEST_TUTORIAL", -1) == kWithoutWords) letplay->SetActive(false);
  if (IsNewUser()) AnalyticsHelper::Instance().LogNormalAnalytic("FN Tutorial Start");
  const Vec3 place = object().Position();
  // Only the height is taken over from the line; x and z stay.
  object().SetPosition({place.x, lineCenter->Position().y, place.z});
}

void TutorialJun2::OnEnabled() {
  // Added on each enabling and taken off in OnDisabled; without that pair one touch would be
  // graded more than once after the object was switched off and on.
  noteTutorial->onClickNote.Add(this, &TutorialJun2::OnNoteTutorialClick);
  noteTutorial->onReset.Add(this, &TutorialJun2::OnNoteTutorialReset);
  StartRoutine(stepAnim());
}

void TutorialJun2::OnDisabled() {
  // The tile can be gone before this component is disabled.
  if (!noteTutorial) return;
  noteTutorial->onClickNote.Remove(this, &TutorialJun2::OnNoteTutorialClick);
  noteTutorial->onReset.Remove(this, &TutorialJun2::OnNoteTutorialReset);
}

Routine TutorialJun2::stepAnim() {
  constexpr int kPolls = 80;
  // Waits for the chart at most 80 times 0.1 s, about 8 s, and then goes on regardless. The
  // default answer is true, which skips the wait.
  for (int polls = 0; polls < kPolls && !AskedByPractice().isChartParsed(); ++polls) co_await Seconds(0.1);
  co_await Seconds(1);
  anim2->SetTrigger("intro");
  co_await Seconds(2.5);
  notesimple->SetEnabled(true);
}

void TutorialJun2::OnNoteTutorialClick(const Touch& touch) {
  const auto corners = RectOf(noteTutorial->object()).WorldCorners();
  // The first two corners are the lower and upper end of one side, so their difference is the
  // tile's height. A touch 30 units from the line on a tile 120 high gives 0.25, which is perfect
  // by the default answer. Above or below the line makes no difference.
  const float distance = std::abs(touch.World().y - lineCenter->Position().y) / (corners[1].y - corners[0].y);
  PlayAnimation(AskedByPractice().GetModePerfect(distance));
}

void TutorialJun2::PlayAnimation(int grade) {
  // The grade may come from a replaced answer; one outside 1 to 3 gets no sound and no animation,
  // and isn't counted.
  if (grade < kTooFar || grade > kPerfectTap) return;
  if (!clip.empty()) audioSource->PlayOneShot(clip[0]);
  if (grade == kTooFar) {
    ++bad;
    anim2->SetTrigger("toofa");
  } else if (grade == kAlmost) {
    ++good;
    anim2->SetTrigger("almostthere");
  } else {
    anim2->SetTrigger("perfect");
    // The tile isn't hidden at once: the flag lets it finish its way, and OnNoteTutorialReset
    // removes it.
    StartRoutine(waitForStartGame());
    okdisablenoteTutorial = true;
    if (IsNewUser()) AnalyticsHelper::Instance().LogNormalAnalytic("FN Tutorial_tap_successfully");
  }
}

void TutorialJun2::OnNoteTutorialReset() {
  // Before a perfect tap a reset only readies the tile for another try.
  if (!okdisablenoteTutorial) return;
  notesimple->SetEnabled(false);
  noteTutorial->object().SetActive(false);
}

Routine TutorialJun2::waitForStartGame() {
  co_await Seconds(1.5);
  OkStartGame();
}

void TutorialJun2::OkStartGame() {
  // araw needn't be set, hence the check. TutorialAb1 can also call this directly, without a
  // perfect tap.
  for (const Ref<SceneObject>& shown : {Ref(anim2->object()), khungnote, araw}) {
    if (shown) shown->SetActive(false);
  }
  AskedByPractice().OnStartGame();
  AudioEffectManager::Instance()->PlayStartBtnSound();
  StartRoutine(waitForDisableTutorial());
}

Routine TutorialJun2::waitForDisableTutorial() {
  co_await Seconds(0.1);
  parentPanel->SetActive(false);
}

void TutorialJun2::OkayFinish() {
  noteStart->SetLocalPosition({0, -240});
  noteStart->SetActive(true);
}
