/*
 * Starts and ends a fever by the streak it is told, and shows it by glowing edges, particles and a
 * colour announced on the message bus. StartFeverMode and StopFeverMode work as a pair around
 * isInfeverMode; a new setup, a loss, the end of the game or disabling the component goes through
 * EndWithPlay, which stops a running fever. The colour follows the star phase.
 */
#include "gameplay/extras/fever_mode_controller.h"

#include "analytics/analytics_helper.h"
#include "analytics/song_events.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "session/global_service.h"

DESCRIBE(FeverModeController) {
  using Fever = FeverModeController;
  field("numKeepCombo", &Fever::numKeepCombo);
  field("changeColor", &Fever::changeColor);
  field("bgParticles", &Fever::bgParticles);
  field("edges", &Fever::edges);
}

namespace {
constexpr int kUsualStreak = 30;
constexpr float kGlow = 0.45f, kComes = 0.25f, kGoes = 0.5f;
constexpr Colour kAlmostWhite{1, 1, 0.996f};  // plain white tells everybody that the fever is over
}  // namespace

void FeverModeController::OnCreated() {
  const auto tests = AbtestController::Instance();
  enable = tests->GetOptionAb(ABName::AB_FEVER_MODE5) >= 0;
  const std::vector<std::string> parts = Split(tests->GetDataOptionAb(ABName::AB_FEVER_MODE5), '|');
  // Expects two parts, such as "40|on": a streak of 40 and the slice animation. With any other
  // number of parts both settings stay as they were; a first part that is no number gives the
  // usual streak.
  if (enable && parts.size() == 2) {
    numKeepCombo = int(ParseInt(parts[0]).value_or(kUsualStreak));
    needSliceAnim = parts[1] == "on";
  }
  StarCrownManager::onStarChange().Add(this, [this](int star, bool) { UpdatePhaseColor(star); });
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false)) {
    field->OnGameSetUp.Add(this, &FeverModeController::EndWithPlay);
    field->OnLoseGame.Add(this, &FeverModeController::EndWithPlay);
    field->OnEndGame.Add(this, &FeverModeController::EndWithPlay);
  }
  for (const Ref<SpriteRenderer>& edge : edges) edge->SetAlpha(0);
}

void FeverModeController::OnDisabled() {
  EndWithPlay();
}
void FeverModeController::EndWithPlay() {
  if (isInfeverMode) StopFeverMode();
}

void FeverModeController::CheckFeverModeCondition(int streak) {
  // With the slice animation on, the streak neither starts nor ends a fever here.
  if (!enable || needSliceAnim) return;
  // With 30 to reach, a streak of 30 starts it, and a later call with 30 or less ends it.
  if (!isInfeverMode && streak >= numKeepCombo) StartFeverMode();
  else if (isInfeverMode && streak <= numKeepCombo) StopFeverMode();
}

bool FeverModeController::ShowsAir() const {
  return needSliceAnim || !GlobalService::IsMoodChangeAvailable();
}

void FeverModeController::StartFeverMode() {
  isInfeverMode = true;
  timeStart = Time().RealTime();
  MessageBus::Announce(Message(MessageBusType::FeverModeColor, GetCurrentColor()));
  Glow(kGlow, kComes);
  for (const Ref<ParticleSystem>& air : bgParticles) {
    if (ShowsAir()) air->Play();
  }
}

void FeverModeController::StopFeverMode() {
  Orvane::Utils::AnalyticsHelper::Instance().LogFeverEvent(timeStart);
  isInfeverMode = false;
  MessageBus::Announce(Message(MessageBusType::FeverModeColor, Colour()));
  Glow(0, kGoes);
  for (const Ref<ParticleSystem>& air : bgParticles) air->Stop();
}

void FeverModeController::Glow(float alpha, float seconds) const {
  const Colour colour = GetCurrentColor();
  for (const Ref<SpriteRenderer>& edge : edges) {
    KillTweens(*edge);
    // Tinted on the way in only, so a star won meanwhile doesn't change the colour of a fading
    // glow. Alpha is kept, and the tween goes on from where the last one stopped.
    if (alpha > 0) edge->colour = {colour.r, colour.g, colour.b, edge->colour.a};
    TweenAlpha(*edge, alpha, seconds);
  }
}

Colour FeverModeController::GetCurrentColor() const {
  return changeColor.empty() ? kAlmostWhite : changeColor[size_t(curColor)];
}
void FeverModeController::UpdatePhaseColor(int phase) {
  // Keeps the index inside the list: with three colours, phase 5 gives 2. The inner max is for an
  // empty list, whose upper bound of -1 would lie below the lower one, which clamp doesn't allow.
  // A running fever keeps its announced colour.
  curColor = std::clamp(phase, 0, std::max(0, int(changeColor.size()) - 1));
}
