/*
 * Dresses the field when a play's theme is enabled, then follows the play's messages. Enabling
 * sets the background and mood states and picks the look of the perfect line. After that a phase
 * change either reaches the air of stars or, with chosen cosmetics, goes out again as a mood
 * change, and a fever message tells the air whether to hold back. Both handlers leave the air
 * alone while GlobalService reports that a mood change is available.
 */
#include "presentation/cosmetics/theme_normal.h"

#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/draw/animator.h"
#include "gameplay/field/change_sync_line_base_on_touch.h"
#include "gameplay/tiles/tile_base.h"
#include "presentation/presentation_questions.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(ThemeNormal) {
  base<ThemeController>();
  field("particleBubble", &ThemeNormal::air_, &AirOfStars::particleBubble).Required();
  field("particleStarDust", &ThemeNormal::air_, &AirOfStars::particleStarDust).Required();
  field("particleSnow", &ThemeNormal::air_, &AirOfStars::particleSnow).Required();
  field("particleStarFly", &ThemeNormal::air_, &AirOfStars::particleStarFly).Required();
  field("particleWinter", &ThemeNormal::air_, &AirOfStars::particleWinter).Required();
  field("stateBg", &ThemeNormal::stateBg);
  field("perfectLineNormal", &ThemeNormal::perfectLineNormal).Required();
  field("perfectAreaImage", &ThemeNormal::perfectAreaImage).Required();
  field("perfectLineInArea", &ThemeNormal::perfectLineInArea).Required();
}

namespace {

// In hundredths: a thin line, and an area as high as a perfect touch may be off to both sides.
constexpr float kLineScale = 214.33f, kAreaScale = 85;
// Alpha out of 255: 40 gives about 0.16 for the area and 35 about 0.14 for the line in it, so the
// field shows through both.
constexpr float kAreaAlpha = 40 / 255.0f, kLineInAreaAlpha = 35 / 255.0f;

}  // namespace

void ThemeNormal::OnEnabled() {
  ThemeController::OnEnabled();
  // The comparison is the state: option -1 gives 0, any other option gives 1.
  if (stateBg) stateBg->SetState(AbtestController::Instance()->GetOptionAb(ABName::AB_BG_ACTION_PHASE) != -1);
  if (stateEffect) stateEffect->SetState(GlobalService::IsMoodChangeAvailable() ? 1 : 0);
  InitABPerfectLineOptimization();
}

// Sets sprite, colour, height and animator for both looks, so nothing of an earlier look stays
// when the theme is enabled again. Either test is enough for the area, and an option of 0 already
// counts. Without perfectImg or its renderer nothing changes, not even perfectLineInArea.
void ThemeNormal::InitABPerfectLineOptimization() {
  SpriteRenderer* const line = perfectImg ? perfectImg->Get<SpriteRenderer>() : nullptr;
  if (!line) return;
  const ABTestManager& tests = *ABTestManager::Instance();
  const bool isArea = tests.ABPerfectLineOptimization3() >= 0 || tests.IsABPerfectLineOptimization();
  line->sprite = isArea ? perfectAreaImage : perfectLineNormal;
  line->colour = {1, 1, 1, isArea ? kAreaAlpha : 1};
  OrvHelpers::SetLocalScaleY(*perfectImg, isArea ? kAreaScale : kLineScale);
  if (Animator* const moving = perfectImg->GetInChildren<Animator>()) moving->SetEnabled(!isArea);
  if (perfectLineInArea) {
    perfectLineInArea->SetActive(isArea);
    if (auto* const thin = perfectLineInArea->Get<SpriteRenderer>()) thin->SetAlpha(kLineInAreaAlpha);
  }
  if (isArea && ChangeSyncLineBaseOnTouch::IsFixedPerfectLine())
    ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();
}

void ThemeNormal::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase || GlobalService::IsMoodChangeAvailable()) return;
  if (AreCosmeticsChosen()) {
    // The mood is one higher than the phase: 1 is announced as 2, and 3 as 4. Phase 0, or 4 and
    // above, announces nothing and still does not reach the air.
    if (*phase >= 1 && *phase <= 3) MessageBus::Announce(Message(MessageBusType::MoodChange, *phase + 1));
    return;
  }
  air_.Reach(*phase);
}

void ThemeNormal::OnFeverModeActivate(Message& message) {
  ThemeController::OnFeverModeActivate(message);
  if (!shouldSwitchLine && !GlobalService::IsMoodChangeAvailable()) air_.HoldBack(TileBase::IsFever(message));
}
