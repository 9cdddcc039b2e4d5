/*
 * Chooses which mood effect of a song is visible, and plays a transition when that changes. Mood,
 * fever and star events arrive in separate handlers that share idxBck: a mood that comes during a
 * fever is only noted there, and the end of the fever shows it. Stars switch on effects of their
 * own beside the moods. MoodChangeTransition is an optional extra that ChangeMood steps through.
 */
#include "presentation/moods/mood_change_controller.h"

#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "gameplay/tiles/tile_base.h"
#include "session/theme_list.h"

using Orvane::MoodChangeTransition;

DESCRIBE(MoodChangeTransition) {
  field("_effects", &MoodChangeTransition::_effects);
}
DESCRIBE(MoodChangeController) {
  using Moods = MoodChangeController;
  field("anim", &Moods::anim).Required();
  field("moodEffect", &Moods::moodEffect);
  field("starEffect", &Moods::starEffect);
  field("particleTransition", &Moods::particleTransition);
  field("moodChangeTransition", &Moods::moodChangeTransition);
}

void MoodChangeTransition::RunTransitionEffect() {
  if (_effects.empty()) return LogWarning("No effects to run.");
  // All go off first, so even a lone effect is switched off and on again and starts anew.
  for (const Ref<SceneObject>& effect : _effects) effect->SetActive(false);
  _effects[_effectIndex]->SetActive(true);
  // Wraps at the end: three effects run as 0, 1, 2, 0.
  _effectIndex = (_effectIndex + 1) % _effects.size();
}

void MoodChangeController::OnCreated() {
  MessageBus::Subscribe(MessageBusType::MoodChange, this, &MoodChangeController::OnMoodChange);
  MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &MoodChangeController::OnFeverModeActivate);
  StarCrownManager::onStarChange().Add(this, &MoodChangeController::onStarChange);
  OnChangeGameSpeed(1);
  // If fever isn't drawn behind the tiles, its messages are ignored and IsHeldBack is false, so
  // the mood effects stay through it.
  ignoreFeverMess = ABTestManager::Instance()->IsFeverBehindTiles() == false;
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnChangeCurrentScale.Add(this, &MoodChangeController::OnChangeGameSpeed);
  for (const Ref<SceneObject>& effect : starEffect) effect->SetActive(false);
}

void MoodChangeController::OnMoodChange(Message& message) {
  if (const int* const mood = message.data.As<int>()) ChangeMood(*mood);
}

bool MoodChangeController::IsInFever() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  return field && field->IsInFeverMode();
}

void MoodChangeController::ChangeMood(int idx) {
  if (ThemeList::IsNotLoadMoodChangeDefault(ThemeList::themeSelected())) return;
  if (idx == 0) {
    ShowOnly(kNoEffect);
    // Only the first mood 0 of this object passes without a transition; the flag is cleared even
    // when another condition prevents one.
    const bool isFirst = std::exchange(firstTimePlay, false);
    if (!isFirst && idxBck != 0 && !IsInFever()) PlayTransitionEffect(true);
    idxBck = IsHeldBack() ? kNoEffect : 0;
    return;
  }
  // Moods count from 1 and effects from 0, and moods past the end share the last: with three
  // effects, mood 2 gives 1 and mood 5 gives min(5, 3) - 1 = 2.
  const int effect = std::max(0, std::min(idx, int(moodEffect.size())) - 1);
  if (!IsHeldBack()) {
    if (effect != idxBck) PlayTransitionEffect(true);
    ShowOnly(effect);
  }
  idxBck = effect;
  if (moodChangeTransition) moodChangeTransition->RunTransitionEffect();
}

void MoodChangeController::ShowOnly(int effect) {
  for (size_t i = 0; i < moodEffect.size(); ++i) moodEffect[i]->SetActive(int(i) == effect);
}

void MoodChangeController::PlayTransitionEffect(bool isPlayAnimation) {
  // The animation also stands in when no particles are assigned.
  if (isPlayAnimation || !particleTransition) {
    anim->SetTrigger(ANIM_TRANS);
  } else {
    particleTransition->Play();
  }
}

void MoodChangeController::OnFeverModeActivate(Message& message) {
  if (ignoreFeverMess || !message.data.As<Colour>()) return;
  if (!TileBase::IsFever(message)) {
    if (idxBck != kNoEffect) ShowOnly(idxBck);
    return;
  }
  const auto shown = std::ranges::find_if(moodEffect, [](const auto& effect) { return effect->IsActive(); });
  // Remembers what is visible before hiding it, as the end of the fever restores from idxBck. A
  // mood change in between overwrites it.
  idxBck = shown == moodEffect.end() ? kNoEffect : int(shown - moodEffect.begin());
  ShowOnly(kNoEffect);
}

void MoodChangeController::OnChangeGameSpeed(float speed) {
  anim->speed = speed;
}

void MoodChangeController::onStarChange(int star, bool) {
  // Star 1 uses entry 0. Effects of earlier stars stay on, and a star without an entry has no
  // transition either.
  if (star <= 0 || size_t(star) > starEffect.size()) return;
  PlayTransitionEffect(false);
  starEffect[size_t(star) - 1]->SetActive(true);
}
