/*
 * Keeps a plain pointer to the run's consent service, null until one is set; its owner must keep
 * it alive.
 */
#include "services/consent.h"

#include "engine/app/app.h"

namespace {
struct PresentConsent {
  ConsentService* service = nullptr;
};
}  // namespace

ConsentService* consentService() {
  return engine::PerRun<PresentConsent>().service;
}
void SetConsentService(ConsentService& service) {
  engine::PerRun<PresentConsent>().service = &service;
}
