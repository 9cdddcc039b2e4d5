/*
 * Turns fingers into presses, holds and losses, and works out what a press counts for. OnPressed
 * and OnReleased only add to touches_; OnProcessInputControl works through that list and keeps the
 * fingers that are still down as holds. A press goes to the start tile, a note, a box or the
 * background, and may start, continue or lose the play. A finger on a long note stays in dicTouch
 * until it is lifted or the note is complete. IncreasePressSuccess reads the note's event code to
 * change speeds and advance sections and stars.
 */
#include "audio/cantrel_native_audio.h"
#include "audio/output_delay.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "session/global_service.h"

// What becomes of fingers on the field.

namespace Orvane::Cantrels {

using GameState = DururIviroduzoGamePlaySyncOp3::GameState;

// ---- Fingers

// Those that come down on what lies above aren't told here.
void InGameUIControllerSyncOp3::OnPressed(const Touch& touch) {
  TouchCover& cover = touches_.emplace_back(touch.finger);
  cover.phase = FingerPhase::Pressed;
  cover.position = {touch.position.x, touch.position.y};
}
void InGameUIControllerSyncOp3::OnReleased(const Touch& touch) {
  TouchCover& cover = touches_.emplace_back(touch.finger);
  cover.phase = FingerPhase::Released;
}

void InGameUIControllerSyncOp3::OnProcessInputControl() {
  cacheDeltaMove = {};  // until the field climbs
  // ResetForNewGame empties touches_, so the loop asks for the size each time and works on a copy.
  for (size_t i = 0; i < touches_.size(); ++i) {
    const TouchCover touch = touches_[i];
    // A release is handled even while canTouch is off; otherwise a hold would stay in dicTouch.
    if (touch.phase == FingerPhase::Released) ResetTouch(touch);
    else if (canTouch) ProcessControlTouch(touch);
  }
  // Whoever wasn't lifted since holds on. A finger may be lifted and come down again within a frame.
  auto staying = touches_.begin();
  // The list is packed in place, and a release removes what was kept of that finger before it.
  // Pressed, released and pressed again within one frame leaves a single hold.
  for (const TouchCover& touch : touches_) {
    if (touch.phase == FingerPhase::Released) {
      staying = std::remove_if(touches_.begin(), staying,
                               [&](const TouchCover& earlier) { return earlier.fingerId == touch.fingerId; });
    } else {
      *staying = touch;
      staying++->phase = FingerPhase::Still;
    }
  }
  touches_.erase(staying, touches_.end());
}

// ---- A press

void InGameUIControllerSyncOp3::ProcessControlTouch(const TouchCover& touch) {
  if (!gameStarted) return;
  if (touch.phase != FingerPhase::Pressed) return OnHoldTouch(touch);
  const Vec3 place = GetRootPositionHit(touch);
  // The tile's place is its left edge. At 544 with a width of 272 the centre is 680, and a touch
  // counts from 544 to 816.
  const bool isOnStart = startObj->object().IsActive() && startObj->Spans(place.y) &&
                         std::abs(place.x - startObj->object().LocalPosition().x - float(tileWidth()) / 2) <=
                             float(tileWidth()) / 2;
  const GameState stage = gameplay->CurrentState();
  if (isOnStart && stage != GameState::Playing) return startObj->Press(&touch, 1, nullptr);
  NoteBase* const note = NoteUnder(place);
  if (!note) return BackGroundHit(touch);
  if (stage != GameState::Continue && !gameplay->IsRunning()) return;
  if (stage == GameState::Continue) {
    // This has to be set before the note is pressed below, because PlaySound and
    // IncreasePressSuccessSync read it to find their place in the song and a new reference. The
    // same touch both resumes the play and hits the note.
    cacheForContinue = true;
    gameplay->OnStartGame(false);
  }
  note->isBonus ? note->Press(nullptr, 1, nullptr) : HitNote(touch, *note, place);
}

// Of those under the finger the one that may be pressed: one that was played reaches into the next. Else the
// lowest.
NoteBase* InGameUIControllerSyncOp3::NoteUnder(Vec3 point) const {
  // The margin is turned into field units, where heights are stretched by scale_: 0.5 at a scale
  // of 1.25 gives 40.
  const float probe = overlapValue * 100 / scale_;
  NoteBase* lowest = nullptr;
  for (const Ref<NoteBase>& note : listNoteActive) {
    if (!note || !note->Takes(point, probe)) continue;
    if (note->isClickable && CanTouchNote(*note)) return note.Get();
    if (!lowest) lowest = note.Get();
  }
  if (lowest) return lowest;
  // Boxes are asked only when no note lies under the finger, so they never take a press from one.
  for (const Ref<NoteBonus>& box : listBonusTiles) {
    if (box && !box->isFinish && box->Takes(point, probe)) return box.Get();
  }
  return nullptr;
}

void InGameUIControllerSyncOp3::HitNote(const TouchCover& touch, NoteBase& note, Vec3 place) {
  // A press on a note that isn't due is swallowed here; it neither hits nor loses.
  if (!note.isClickable || !CanTouchNote(note) || !ConfigManager::Instance()->configs->PERPECT_MODE) return;
  // Without judging each hit has mode 3; otherwise the distance between finger and line decides.
  note.Press(&touch, offPerfect ? 3 : note.GetModePerfect(GetPerfectLocation().y, place.y), noteCamera.Get());
  if (note.isLongNote) static_cast<NoteMultiSyncOp3&>(note).OnShowUIWhenPress(place);
}

void InGameUIControllerSyncOp3::BackGroundHit(const TouchCover& touch) {
  if (gameplay->IsRunning()) {
    if (CheckGameOver(touch)) GameOverByPressWrong(touch);
  } else if (gameplay->CurrentState() == GameState::Continue) {
    cacheForContinue = true;
    // Here a touch only resumes the play; it hits no note and can't lose.
    gameplay->OnStartGame(false);
  }
}

NoteBase* InGameUIControllerSyncOp3::GetLastNoteCanTouch() const {
  // The list runs upward, so the first clickable note is the one due next.
  for (const Ref<NoteBase>& note : listNoteActive) {
    if (note && note->isClickable) return note.Get();
  }
  return nullptr;
}

bool InGameUIControllerSyncOp3::CanTouchNote(const NoteBase& note) const {
  const NoteBase* const next = GetLastNoteCanTouch();
  // Only the lowest clickable note is due, but a silent one may be pressed as well, so that both
  // halves of a pair can be hit in either order.
  return next && (next == &note || note.isSilentNote);
}

Vec3 InGameUIControllerSyncOp3::GetRootPositionHit(const TouchCover& touch) const {
  return lineRoot->ToLocal(noteCamera->ToWorld(touch.position.XY()));
}
Vec3 InGameUIControllerSyncOp3::GetPerfectLocation() const {
  return lineRoot->ToLocal(perfectRoot->Position());
}

// ---- A hold

void InGameUIControllerSyncOp3::CacheTouchForNote(const TouchCover& touch, NoteMultiSyncOp3& note) {
  // A finger holds one note at a time; a new one takes the place of the old.
  const auto held = std::ranges::find(dicTouch, touch.fingerId, &decltype(dicTouch)::value_type::first);
  if (held == dicTouch.end()) dicTouch.emplace_back(touch.fingerId, note);
  else held->second = note;
}

void InGameUIControllerSyncOp3::OnHoldTouch(const TouchCover& touch) {
  const auto held = std::ranges::find(dicTouch, touch.fingerId, &decltype(dicTouch)::value_type::first);
  if (held == dicTouch.end() || !held->second) return;
  // The note's own calls may change dicTouch and end the iterator, so a separate reference is
  // kept.
  const Ref<NoteMultiSyncOp3> note = held->second;
  if (note->IsMoveCompleted()) return ResetTouch(touch);
  note->OnKeepTouch();
  note->ActiveNotes();
}

void InGameUIControllerSyncOp3::ResetTouch(const TouchCover& touch) {
  const auto held = std::ranges::find(dicTouch, touch.fingerId, &decltype(dicTouch)::value_type::first);
  if (held != dicTouch.end()) {
    const Ref<NoteMultiSyncOp3> note = held->second;
    // The entry goes before the note is told, so that nothing called from there finds the finger
    // still holding.
    dicTouch.erase(held);
    if (note) note->OnKeepTouchEnd();
  }
}

// ---- What a press counts for

// Notes that were left out are counted with the next one.
void InGameUIControllerSyncOp3::IncreasePressSuccess(const Cantrel::NoteData& noteData) {
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  const int order = noteData.noteOrder;
  if (std::ranges::find(LProgressNoteEvent, order) == LProgressNoteEvent.end()) {
    // Left-out notes are caught up by recursion, lowest first: with 7 as the last order, a press
    // of 10 goes down to 9 and 8, then enters 8, 9 and 10, each with its own event. This needs
    // notesData to be indexed by order.
    if (!LProgressNoteEvent.empty() && order >= LProgressNoteEvent.back() + 2)
      IncreasePressSuccess(*play.notesData.at(size_t(order) - 1));
    LProgressNoteEvent.push_back(order);
  }
  ++play.InGamePointPress;
  const int event = noteData.noteEvent;
  if (event == 1 && play.InGameTrack >= 1) {
    if (const SongRow& song = GlobalService::Instance()->CurrentSongPlay())
      play.SetSpeed(song->GetSpeedinGameTrack(play.InGameTrack));
  }
  if ((event == 1 && play.InGameTrack >= 1) || (event >= 3 && event % 2 == 1)) play.SetCameraSpeed();
  // Even codes from 2 up end a section. Code 4 only advances it, while 6 and above also end the
  // round. Odd ones are done at this point.
  if (event < 2 || event % 2 == 1) return;
  if (event >= 6) {
    // The next round uses the same orders again, and they would otherwise be found as already
    // counted.
    LProgressNoteEvent.clear();
    StartRoutine(StopAudioSong(noteData.duration));
  }
  AdvanceSection();
}

void InGameUIControllerSyncOp3::AdvanceSection() {
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  const int section = ++play.InGameTrack;
  // Sections 1 to 4 give the star of the same number, 6 gives the fifth and 9 the sixth; 5, 7 and
  // 8 give none.
  const int star = section <= 4 ? section : section == 6 ? 5 : section == 9 ? 6 : 0;
  if (star == 0 || play.Star() > 5 || play.IsChallengeMode()) return;
  play.SetStar(star);
  gameplay->EffectStar();
}

// ---- Its sound

void InGameUIControllerSyncOp3::PlaySound(const Cantrel::NoteData& noteData, float fromTime,
                                          float timeKeepSong, float speed) {
  // What is sent now is heard a little later, when the notes have climbed on. Others let the song run as it
  // does.
  const bool findsItsPlace = noteData.noteOrder == 0 || cacheForContinue;
  // A delay of 0.1 seconds at speed 1.2, with speedBegin 1, starts the sound 0.12 seconds further
  // on.
  if (findsItsPlace) fromTime += GetOutputDelay().seconds * speed * noteData.speedBegin;
  audio1->PlaySound(noteData, fromTime, timeKeepSong, speed);
}

// The song falls silent with the round's last note.
Routine InGameUIControllerSyncOp3::StopAudioSong(float duration) {
  constexpr float kOfATap = 0.5f, kEarlier = 0.1f;  // seconds
  // Taken before the wait, so a speed set for the next section doesn't change how long this note
  // lasts.
  const float speed = CantrelGameplayData::Instance()->Speed();
  // A note of 2 seconds at speed 1.25 lasts 1.6, so the wait is 1.5. One without a duration counts
  // as half a second: 0.4 - 0.1 = 0.3.
  co_await Seconds((duration > 0 ? duration : kOfATap) / speed - kEarlier);
  CantrelNativeAudio::Instance()->PlayChangeSpeedAndVolume(0, 1);
}

}  // namespace Orvane::Cantrels
