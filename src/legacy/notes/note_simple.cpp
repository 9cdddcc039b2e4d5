/*
 * Plays the notes that are tapped once and the note that begins a song. A tapped note goes from
 * Setup to Press, which locks it, counts the press, gives it its played look and then tells the
 * theme where the touch was. The start note starts the game instead, changes its look when the
 * theme or the tiles change, and is made ready again by ResetForNewGame.
 */
#include "legacy/notes/note_simple.h"

#include "audio/audio_effect_manager.h"
#include "charts/cantrel_gameplay_data.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "legacy/themes/action_phase_themes.h"
#include "session/global_service.h"

using namespace Orvane::Cantrels;

DESCRIBE(NoteSimpleSyncOp3) {
  base<NoteBase>();
  field("notePoint", &NoteSimpleSyncOp3::notePoint);
  field("midlePoint", &NoteSimpleSyncOp3::midlePoint);
}
DESCRIBE(NoteStartSyncOp3) {
  base<NoteBase>();
  field("UIcurrent", &NoteStartSyncOp3::UIcurrent).Required();
  field("UIThemes", &NoteStartSyncOp3::UIThemes).Required();
  field("tileStyles", &NoteStartSyncOp3::tileStyles).Required();
}

namespace {
constexpr float kPlayed = 0.25f;  // how opaque a pressed note is
}

namespace Orvane::Cantrels {

void NoteSimpleSyncOp3::Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop,
                              int _tileIndex, int _column, bool _isSilentNote) {
  NoteBase::Setup(std::move(_data), _spawnPos, _coffLoop, _tileIndex, _column, _isSilentNote);
  Stretch(*sprite, 100);
  // EffectWhenFinish hides the point, so a note that is set up again has to show it anew.
  if (notePoint) notePoint->SetActive(true);
  if (sptLine) sptLine->object().SetActive(true);
  if (!addAvatar) return;
  addAvatar->SetEnabled(false);
  Field().CanAddAvatarToNextNotes(*this);
}

void NoteSimpleSyncOp3::Press(const TouchCover* _touchCover, int mode, Camera* cam) {
  if (!isClickable) return;
  isClickable = false;
  isFinish = true;
  // This has to come before EffectWhenFinish, which switches the avatar off.
  if (addAvatar && addAvatar->IsEnabled()) AudioEffectManager::Instance()->PlayEffectAddAvatar();
  CountPress(_touchCover, mode, cam);
  EffectWhenFinish();
  if (_touchCover) TellTheme(*_touchCover, cam);
}

bool NoteSimpleSyncOp3::IsLitItself() const {
  return Field().PlaysItself();
}

void NoteSimpleSyncOp3::TellTheme(const TouchCover& touch, Camera* cam) const {
  Vec3 place = touch.position;
  // A note that is lit itself passes its own middle, turned into screen coordinates like those of
  // a touch; without a midlePoint its own position serves.
  if (cam && IsLitItself()) place = cam->ToScreen((midlePoint ? *midlePoint : object()).Position());
  CantrelGameplayData::Instance()->NoteTouch({place.x, place.y}, tileIndex, false);
}

void NoteSimpleSyncOp3::EffectWhenFinish() {
  if (pressNoteSimple) sprite->sprite = pressNoteSimple;
  sprite->SetAlpha(kPlayed);
  if (notePoint) notePoint->SetActive(false);
  if (addAvatar) addAvatar->SetEnabled(false);
  Field().UpdateNewPointInProgressShowFriend();
  CantrelGameplayData::Instance()->NoteTouch(false, data->noteEvent == 6);
}

void NoteSimpleSyncOp3::SetVisible() {
  // No longer clickable, so Press returns at once and counts nothing for it.
  isSilentNote = isFinish = true;
  isClickable = false;
  sprite->SetAlpha(0.5f);
}

void NoteStartSyncOp3::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::finishInitThemes, MessageBusType::ChangeTilesThems})
    MessageBus::Hear(news, this, &NoteStartSyncOp3::RedeshUI);
}

void NoteStartSyncOp3::RedeshUI(Message&) {
  const GlobalService& session = *GlobalService::Instance();
  const auto theme = ThemeOfPlay();
  // Any one of the four is enough for the usual look. The test for a missing theme stands before
  // noteStart is read, so the last line can use the theme unchecked.
  const bool isUsual =
      session.actionPhaseThemes == "DEFAULT" || session.GetStylesTiles() == 0 || !theme || !theme->noteStart;
  UIcurrent->SetActive(isUsual);
  UIThemes->SetActive(!isUsual);
  if (!isUsual) tileStyles->sprite = theme->noteStart;
}

void NoteStartSyncOp3::Press(const TouchCover*, int, Camera*) {
  Field().gameplay->OnStartGame(false);
  // The game is told of each press, but the sound and the hiding happen once until ResetForNewGame
  // makes the note clickable again.
  if (!std::exchange(isClickable, false)) return;
  Field().PlaySoundStart();
  object().SetActive(false);
}

void NoteStartSyncOp3::ResetForNewGame() {
  object().SetActive(GlobalService::Instance()->playmode != GAME_PLAY_MODE::ONLINE);
  KillTweens(object());
  isClickable = true;
  isFinish = false;
}

}  // namespace Orvane::Cantrels
