/*
 * Remembers the result panel that was enabled last, so that navigation can ask whether it covers
 * the field, and calls for the background music when the panel appears.
 */
#include "online/match/match_result.h"

#include "audio/audio_effect_manager.h"
#include "engine/app/app.h"
#include "navigation/navigation_questions.h"

namespace {

struct LastMatchResult {
  Ref<MatchResult> panel;
};

[[maybe_unused]] const bool tellsWhetherMatchIsCovered = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByNavigation().isFieldCovered = [] {
    // No panel yet, or one that is hidden, counts as not covered.
    const Ref<MatchResult>& panel = PerRun<LastMatchResult>().panel;
    return panel && panel->object().IsActiveInHierarchy();
  };
});

}  // namespace

void MatchResult::OnEnabled() {
  constexpr float kMusicDelay = 1;  // seconds
  ClientHandler::OnEnabled();
  PerRun<LastMatchResult>().panel = this;
  if (const auto sounds = AudioEffectManager::Instance()) sounds->PlayBGwithCache(nullptr, kMusicDelay);
}
