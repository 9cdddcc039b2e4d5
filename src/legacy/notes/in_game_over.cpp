/*
 * Ends a play when an unpressed note has passed below the view or a touch lands beside a note of
 * its row. Both ways first set the status so that no touch counts any more, then a routine stops
 * the sound, moves the camera to show the note and reports the loss through TellGameOver, to the
 * online match or to gameplay. The rest serves a running field: scores sent online, silent notes
 * counted by the song's clock, boxes hung on drawn note indices, and the end of a theme trial.
 */
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "legacy/themes/action_phase_themes.h"
#include "session/counter.h"
#include "session/global_service.h"

// How a play is lost, and the smaller things of the field.

namespace Orvane::Cantrels {

using GameState = DururIviroduzoGamePlaySyncOp3::GameState;

// ---- A note has passed

bool InGameUIControllerSyncOp3::CheckGameOver(float bottom) {
  // Walks by index and holds its own reference, so the loop stays valid if a press changes the
  // list.
  for (size_t i = 0; i < listNoteActive.size(); ++i) {
    const Ref<NoteBase> note = listNoteActive[i];
    if (!note || note->isFinish) continue;
    // Notes are listed from the lowest up, so the first unfinished one that hasn't passed ends the
    // search.
    if (bottom <= note->GetTopHeightForPass()) return false;
    if (!PlaysItself()) {
      gameplay->ChangeStatusToGameOver();
      StartRoutine(RoutineGameOverByMissing(note));
      return true;
    }
    // When the field plays itself, a note that passes is pressed by nobody_ instead of being lost,
    // and the search goes on to the next.
    note->Press(&nobody_, 1, noteCamera.Get());
    if (note->isLongNote) static_cast<NoteMultiSyncOp3&>(*note).OnShowUIWhenPress({});
  }
  return false;
}

Routine InGameUIControllerSyncOp3::RoutineGameOverByMissing(Ref<NoteBase> noteDie) {
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  ForceStopSound();
  onMiss()();
  AudioEffectManager::Instance()->PlayMissNote();
  co_await Seconds(0.4);
  // The note may be destroyed during any of the waits, for instance by a change of tiles, so it is
  // asked for again after them.
  if (noteDie) {  // it comes back into view
    SceneObject& view = noteCamera->object();
    const float way = noteDie->GetDistanceAcceptPass() - config.PERPECT_LOCATION -
                      config.PERPECT_LOCATION_Y_SPRITE - config.NOTE_CENTER;
    // The way is in field units and is scaled for the view, but by no more than 1: at a width to
    // height of 0.45, scale_ is 0.5625 / 0.45 = 1.25 and 1 is used.
    const Vec3 seen = view.LocalPosition() - Vec3(0, way * std::min(scale_, 1.0f));
    TweenLocalPosition(view, seen, 0.5f).SetEase(Ease::InOutQuad);
  }
  co_await Seconds(0.4);
  StartRoutine(EffectDieByMissing(noteDie));
  co_await Seconds(0.5);
  if (noteDie) noteDie->ResetClickable();
  TellGameOver();
}

Routine InGameUIControllerSyncOp3::EffectDieByMissing(Ref<NoteBase> note) {
  for (int i = 0; i < 8 && note; ++i) {
    // Even steps show the note and odd ones hide it. The eighth step leaves it hidden, hence the
    // SetActive after the loop.
    note->object().SetActive(i % 2 == 0);
    co_await Seconds(0.1);
  }
  if (note) note->object().SetActive(true);
}

void InGameUIControllerSyncOp3::TellGameOver() {
  GlobalService::Instance()->playmode == GAME_PLAY_MODE::ONLINE ? CallMeDieOnline()
                                                                : gameplay->ProcessGameOverEvent();
}
void InGameUIControllerSyncOp3::CallMeDieOnline() {
  gameplay->SetState(GameState::GameOver);
  MessageBus::Announce(Message(MessageBusType::OnMeDieOnline));
}

void InGameUIControllerSyncOp3::OnlineProgress() {
  if (GlobalService::Instance()->playmode != GAME_PLAY_MODE::ONLINE) return;
  const double now = Time().RealTime();
  if (now - lastUpdateSync <= ConfigManager::Instance()->configs->TIME_SYNC_LIMIT) return;
  // The time is taken even if the score turns out unchanged, so the next look is a full
  // TIME_SYNC_LIMIT away.
  lastUpdateSync = now;
  // The exchange stores the present score and gives back the one told last; CallSync runs only if
  // they differ.
  if (std::exchange(toldScore_, counter().score) != counter().score) CallSync();
}

// ---- A wrong touch: in a note's row, and beside it

bool InGameUIControllerSyncOp3::CheckGameOver(const TouchCover& touch) const {
  constexpr size_t kRows = 6;
  const Vec3 place = GetRootPositionHit(touch);
  // A touch no higher than the start tile's upper edge doesn't lose the play.
  if (place.y <= startObj->Y() + NoteBase::kHeight) return false;
  for (size_t i = 0; i < std::min(kRows, listNoteActive.size()); ++i) {
    const Ref<NoteBase>& note = listNoteActive[i];
    if (!note || !note->Spans(place.y)) continue;
    const float left = note->object().LocalPosition().x;
    // The first note that spans the height decides. With tiles 272 wide, a note in lane 1 covers
    // 272 to 544, so a touch at 100 loses while one at 300 doesn't. A row whose note can't be
    // pressed any more forgives a touch anywhere.
    return note->isClickable && (place.x < left || place.x > left + float(tileWidth()));
  }
  return false;
}

void InGameUIControllerSyncOp3::GameOverByPressWrong(const TouchCover& touch) {
  gameplay->ChangeStatusToGameOver();
  StartRoutine(RoutineGameOverByPressWrong(touch));
}

// The touch is taken by value because a routine can outlive the reference it was started with.
Routine InGameUIControllerSyncOp3::RoutineGameOverByPressWrong(TouchCover touch) {
  ForceStopSound();
  onMiss()();
  GenerateNoteDie(touch);
  AudioEffectManager::Instance()->PlayMissNote();
  co_await Seconds(0.4);
  // Notes may have gone during the wait, and front() is used below without a check.
  DropGone();
  if (listNoteActive.size() > 1) {  // the next note moves onto the line
    NoteBase* next = GetLastNoteCanTouch();
    if (!next) next = listNoteActive.front().Get();
    // The front note may already have been played; it is made clickable so that there is something
    // to press if the play goes on.
    next->isClickable = true;
    SceneObject& view = noteCamera->object();
    const Vec3 place = view.Position();
    // This is how far above the camera the note shall end. With the line at 12, the camera at 10
    // and NOTE_CENTER at 100 it is 1, so a note at 20 brings the camera to 19.
    const float line =
        perfectRoot->Position().y - (place.y + ConfigManager::Instance()->configs->NOTE_CENTER / 100);
    TweenPosition(view, {place.x, next->object().Position().y - line, place.z}, 0.5f);
  }
  co_await Seconds(0.8);
  TellGameOver();
}

void InGameUIControllerSyncOp3::GenerateNoteDie(const TouchCover& touch) {
  const Vec3 place = GetRootPositionHit(touch);
  // Searched from the back, so if several notes span the height, the one added last gives the row.
  const auto row =
      std::ranges::find_if(listNoteActive.rbegin(), listNoteActive.rend(),
                           [&](const Ref<NoteBase>& note) { return note && note->Spans(place.y); });
  if (row == listNoteActive.rend()) return;
  NoteDie& mark = *Instantiate(*dieTemplate, lineRoot.Get()).Get<NoteDie>();
  // The mark snaps to the touched lane: 600 / 272 is cut to 2, which puts it at 544.
  mark.object().SetLocalPosition({float(tileWidth() * int(place.x / float(tileWidth()))), (*row)->Y()});
  mark.Setup(float((*row)->height));
  Destroy(mark.object(), 2);
  if (GlobalService::Instance()->playmode == GAME_PLAY_MODE::TRIALTHEMES) mark.FadeOut(1.2f, 0.5f);
}

// ---- Notes that nobody presses

Routine InGameUIControllerSyncOp3::WaitForPressSilentTiles(Cantrel::NoteList notes) {
  for (const auto& note : notes) {
    // Notes far behind the last press are left out: with tileOderSync at 26, orders below 21 are
    // skipped.
    if (note->noteOrder < tileOderSync - 5) continue;
    // The note's time is turned into a position in the clip, and the routine waits frame by frame
    // until the sound gets there before it counts the note.
    const float time = CantrelSoundControlSyncOp3::ClipPosition(
        GlobalService::Instance()->CurrentSongPlay().get(), note->timeAppear);
    while (audio1->GetTimeInPlayNow() < time) co_await EndOfFrame();
    IncreasePressSuccess(*note);
  }
}

// ---- Scores to beat

bool InGameUIControllerSyncOp3::MarksScores() const {
  const GlobalService& session = *GlobalService::Instance();
  return friendPoint && session.playmode != GAME_PLAY_MODE::ONLINE && !session.IsChallengeMode();
}
void InGameUIControllerSyncOp3::CanAddAvatarToNextNotes(NoteBase& note) {
  if (MarksScores()) friendPoint->GetFriendToShow(note);
}
void InGameUIControllerSyncOp3::UpdateNewPointInProgressShowFriend() {
  if (MarksScores()) friendPoint->UpdateProgress();
}

// ---- Boxes

void InGameUIControllerSyncOp3::ActiveBonusBoxEvent() {
  isActiveBonusBox = ConfigManager::Instance()->configsFrb->isActiveBoxEvent;
  cacheIndexRandom.clear();
  const std::array<int, 7>& stars = CantrelGameplayData::Instance()->PointToNextStart();
  // One index is drawn for each span between star marks, and none for an empty span. Marks of 100,
  // 180 and 180 give one from 0 to 100 and one from 100 to 180. They come in rising order, which
  // ProgressRandomBonusBox needs because it looks only at the next one.
  for (const auto& [from, to] : {std::pair(0, stars[3]), {stars[3], stars[4]}, {stars[4], stars[5]}}) {
    if (from < to) cacheIndexRandom.push_back(Dice().Range(from, to));
  }
}

void InGameUIControllerSyncOp3::ProgressRandomBonusBox(NoteBase& noteFollow, Vec3 spawnPos) {
  if (boxSpawnwed >= cacheIndexRandom.size()) {
    // Once all boxes are placed the switch goes off, and CreateNewNote no longer asks.
    isActiveBonusBox = false;
  } else if (noteFollow.GlobalIndex >= cacheIndexRandom[boxSpawnwed]) {
    // Pairs raise the index without coming here, so an index drawn on a pair is served by the next
    // single note.
    CreateBox(noteFollow, spawnPos);
    ++boxSpawnwed;
  }
}

void InGameUIControllerSyncOp3::CreateBox(NoteBase& noteFollow, Vec3 spawnPos) {
  NoteBonus& box = *Instantiate(*noteBonusTemplate, lineRoot.Get()).Get<NoteBonus>();
  box.noteFollow = noteFollow;
  box.Setup(noteFollow.data, spawnPos, noteFollow.coffLoop, noteFollow.tileIndex, noteFollow.indexColumn,
            false);
  std::erase_if(listBonusTiles, [](const Ref<NoteBonus>& old) { return !old; });
  listBonusTiles.push_back(box);
}

void InGameUIControllerSyncOp3::PlayAnimGetBoxEvent(Vec3 pos) {
  if (!boxController) return;
  boxController->object().SetActive(true);
  boxController->PlayAnimation(pos);
}

// ---- The end of a trial, the back key, the background

void InGameUIControllerSyncOp3::EffectStopTrialThemes() {
  // ProcessUpdate can come here again once the time is over; the flag lets the ending run once.
  if (std::exchange(isTrialOver_, true)) return;
  canTouch = false;
  gameplay->SetState(GameState::GameOver);
  gameplay->scoreDisplay->FadeOutScore(0.5f);
  FadeOutSound();
  OnTrialOver();
  const auto offer = [this] {
    if (packUI) packUI->ShowUIPack();
  };
  const auto theme = ThemeOfPlay();
  // With a theme the offer is handed to its blur effect; without one it is shown at once.
  theme ? theme->EffectShowBlurBG(offer) : offer();
}

void InGameUIControllerSyncOp3::KeyBackInGame() {
  if (packUI) packUI->ReturnSongList();
}

void InGameUIControllerSyncOp3::OnPaused(bool) {
  // The argument is ignored, so the sound is stopped on leaving and again on coming back.
  ForceStopSound();
}

}  // namespace Orvane::Cantrels
