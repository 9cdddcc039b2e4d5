/*
 * Plays the particles of a theme's chorus and, apart from that, swaps a sprite by index. ChorusVFX
 * clears its effects when created, starts those of the borders and of the chorus itself when
 * enabled, and replays the hit effects for each reported hit until it is disabled. In late frames
 * it carries its content along with the perfect line's root. ChangeSpriteByEvent gets its index
 * from the message bus and shares nothing with it.
 */
#include "presentation/moods/chorus_vfx.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "session/global_service.h"

using Orvane::ChangeSpriteByEvent;
using Orvane::ChorusVFX;

DESCRIBE(ChorusVFX) {
  field("_leftEffect", &ChorusVFX::_leftEffect);
  field("_rightEffect", &ChorusVFX::_rightEffect);
  field("_enableEffect", &ChorusVFX::_enableEffect);
  field("_hitEffect", &ChorusVFX::_hitEffect);
  field("_leftRoot", &ChorusVFX::_leftRoot);
  field("_rightRoot", &ChorusVFX::_rightRoot);
  field("_perfectLineContent", &ChorusVFX::_perfectLineContent);
  field("_tiles", &ChorusVFX::_tiles);
}
DESCRIBE(ChangeSpriteByEvent) {
  field("spriteTile", &ChangeSpriteByEvent::spriteTile).Required();
  field("arrSprTile", &ChangeSpriteByEvent::arrSprTile);
}

namespace Orvane {

void ChorusVFX::OnCreated() {
  for (const Ref<ParticleSystem>& side : {_leftEffect, _rightEffect}) {
    if (side) side->Clear();
  }
  for (const auto* effects : {&_enableEffect, &_hitEffect}) {
    for (const Ref<ParticleSystem>& effect : *effects) {
      if (effect) effect->Clear();
    }
  }
}

void ChorusVFX::OnEnabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false)) {
    // The borders are read at this moment only, so the field must have its width by the time this
    // is enabled.
    if (_leftRoot) _leftRoot->SetPosition(field->left->Position());
    if (_rightRoot) _rightRoot->SetPosition(field->right->Position());
  }
  for (const Ref<ParticleSystem>& side : {_leftEffect, _rightEffect}) {
    if (side) side->Play();
  }
  for (const Ref<ParticleSystem>& effect : _enableEffect) {
    if (effect) effect->Play();
  }
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add(this, &ChorusVFX::OnTileHit);
}

void ChorusVFX::OnDisabled() {
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Remove(this, &ChorusVFX::OnTileHit);
}

void ChorusVFX::OnTileHit(const OnTileHit_PointerDownArgs&) {
  for (const Ref<ParticleSystem>& effect : _hitEffect) {
    if (effect) effect->Play();
  }
}

void ChorusVFX::OnLateFrame() {
  // Nothing is moved until SetPerfectLineRoot has been given an object.
  if (!_perfectLineRoot) return;
  for (const Ref<SceneObject>& content : _perfectLineContent) {
    if (content) content->SetPosition(_perfectLineRoot->Position());
  }
}

void ChangeSpriteByEvent::OnCreated() {
  MessageBus::Subscribe(MessageBusType::ChangeSprite, this, &ChangeSpriteByEvent::OnChangeSprite);
  // A change announced before this subscription isn't heard, so the first picture comes from the
  // index that GlobalService holds.
  SetSpriteTile(GlobalService::Instance()->bgIdxMoodChange);
}

void ChangeSpriteByEvent::OnChangeSprite(Message& message) {
  if (const int* const index = message.data.As<int>()) SetSpriteTile(*index);
}

void ChangeSpriteByEvent::SetSpriteTile(int index) {
  // An index outside the list keeps the present picture: with three sprites, 0 to 2 are taken,
  // while -1 and 3 change nothing.
  if (spriteTile && index >= 0 && size_t(index) < arrSprTile.size())
    spriteTile->sprite = arrSprTile[size_t(index)];
}

}  // namespace Orvane
