// The hint to how a card's song is played.

#include "analytics/analytics_helper.h"
#include "cards/card_questions.h"
#include "config/text/localization.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "session/global_service.h"

namespace {

// Queues a highlight that keeps the whole card light while the word stands below its button. The
// background is locked, so haveExit gives the player a way out other than tapping the card.
void PointAtPlay(SceneObject& card, SceneObject& button) {
  using Orvane::Utils::AnalyticsHelper;
  static constexpr auto kPlay = AnalyticsHelper::FeatureScreen::play;
  OnboardingManager::Instance()->Append({
      .rect = card,
      .targetTooltip = button,
      .text = Localization::Get("new.onboarding.checkpoint1"),
      .pos = OnboardingManager::BOTTOM,
      .lockBackgroundTouch = true,
      .delay = 0.25f,
      .haveExit = true,
      .onShow = [] { AnalyticsHelper::Instance().LogTutorialPopupShown(kPlay); },
      .onHighlightClick = [] { AnalyticsHelper::Instance().LogTutorialButtonClick(kPlay); },
      .onExit =
          [] {
            // Lowered on the exit button alone; a tap on the card logs a click and leaves the flag
            // as it was.
            GlobalService::Instance()->isSkipCheckPointOnboarding = false;
            AnalyticsHelper::Instance().LogTutorialExitClick(kPlay);
          },
  });
}

// The function has no name outside this file, so cards reach it through this slot.
[[maybe_unused]] const bool answersForPlayHint =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByCards().pointAtPlay = PointAtPlay; });

}  // namespace
