/*
 * Holds, without owning it, the ad service set for this run; until one is set, the answer is null.
 */
#include "services/ad_mediation.h"

#include "engine/app/app.h"

namespace {
struct PresentAdMediation {
  AdMediation* service = nullptr;
};
}  // namespace

AdMediation* adMediation() {
  return engine::PerRun<PresentAdMediation>().service;
}
void SetAdMediation(AdMediation& service) {
  engine::PerRun<PresentAdMediation>().service = &service;
}
