/*
 * Takes the player through the consent check at the start and tells others when it is over. The
 * first frame asks for the consent status; if a form is to be shown, the check waits for
 * TryLoadConsentForm and then for the player to dismiss the form. The ways out lead to
 * PassConsentCheck, which sets consentCheckPassed_ and raises OnConsentCheckPassed on the main
 * thread. What the player agreed to is a separate question, which IsConsentGiven answers.
 */
#include "ads/consent/cmp_wrapper.h"

#include "base/bus/async.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

DESCRIBE(CMPWrapper) {}

namespace {

struct LatestCheck {
  Ref<CMPWrapper> instance;
};

void LogConsent(const std::string& line) {
  LogInfo("[CMP] " + line);
}
void LogConsentError(const ConsentError& error) {
  LogError("[CMP] " + error.message + ". Code: " + std::to_string(error.code));
}

}  // namespace

bool StoredConsent::NamesProvider(std::string_view consents) {
  const std::vector<std::string> parts = Split(consents, '~');
  // "1~35.2878.12" gives the parts "1" and "35.2878.12", and the second names 2878 as a whole
  // number, so the answer is true. "1~12878" gives false, as does a text without "~".
  if (parts.size() < 2) return false;
  const std::vector<std::string> named = Split(parts[1], '.');
  return std::ranges::find(named, kProvider) != named.end();
}

bool CMPWrapper::IsConsentGiven() {
  const ConsentService* const service = consentService();
  // Without a service or a need to ask, consent counts as given. Otherwise the stored text alone
  // decides, so a status of Obtained isn't enough.
  return !service || service->Status() == ConsentStatus::NotRequired ||
         StoredConsent::NamesProvider(preferences().GetText(StoredConsent::kKey));
}

Ref<CMPWrapper> CMPWrapper::Instance() {
  return PerRun<LatestCheck>().instance;
}

void CMPWrapper::OnCreated() {
  PerRun<LatestCheck>().instance = *this;
}

void CMPWrapper::OnFirstFrame() {
  if (!consentService()) return PassConsentCheck();
  consentService()->Update([self = Ref(this)](const Error& error) {
    // The answer may come after this component is gone, hence the check of the reference.
    if (self) self->OnUpdated(error);
  });
  LogConsent("Updating consent info...");
}

void CMPWrapper::OnUpdated(const Error& error) {
  constexpr int kCantBeAsked[] = {2, 3};  // codes
  if (error) {
    LogConsentError(*error);
    // Just these codes end the check here; after another error it stays open for
    // TryLoadConsentForm or TrySkipConsentCheck.
    if (std::ranges::count(kCantBeAsked, error->code)) PassConsentCheck();
  } else if (consentService()->IsFormAvailable()) {
    if (consentService()->Status() == ConsentStatus::Obtained) PassConsentCheck();
    LogConsent(std::string("Consent form available, consent ") + (consentCheckPassed_ ? "" : "not ") +
               "obtained");
  } else if (consentService()->Status() == ConsentStatus::NotRequired) {
    PassConsentCheck();
    LogConsent("Consent form not required");
  }
}

// ---- The form

void CMPWrapper::TryLoadConsentForm() {
  gc::MainThread::Do([self = Ref(this)] {
    if (!self) return;
    if (self->consentCheckPassed_ || !consentService()) {
      // Raises OnConsentCheckPassed once more for a check that has already passed, so listeners
      // must bear hearing it repeatedly.
      self->PassConsentCheck();
      return LogConsent("Consent check either completed or not required");
    }
    consentService()->LoadForm([self](const Error& error) {
      if (self) self->OnFormLoaded(error);
    });
    LogConsent("Loading consent form...");
  });
}

void CMPWrapper::OnFormLoaded(const Error& error) {
  if (error) {
    LogConsentError(*error);
    return TrySkipConsentCheck();
  }
  LogConsent("Consent form loaded");
  isFormLoaded_ = true;
  switch (consentService()->Status()) {
    case ConsentStatus::Required:
      consentService()->ShowForm([self = Ref(this)](const Error& dismissed) {
        if (self) self->OnFormDismissed(dismissed);
      });
      OnConsentFormLoaded();
      return LogConsent("Consent form required, showing form");
    case ConsentStatus::NotRequired:
    case ConsentStatus::Obtained:
      PassConsentCheck();
      return LogConsent("Consent form either completed or not required");
    case ConsentStatus::Unknown: return;
  }
}

void CMPWrapper::OnFormDismissed(const Error& error) {
  if (error) {
    LogConsentError(*error);
    return TrySkipConsentCheck();
  }
  PassConsentCheck();
  LogConsent("Consent check passed. Status: " + std::string(EnumName(consentService()->Status())));
}

// ---- Going on

void CMPWrapper::TrySkipConsentCheck() {
  LogConsent("Trying to skip consent check...");
  // Once a form has loaded, skipping is refused, so that the check isn't passed while the player
  // is still reading it.
  if (consentCheckPassed_ || isFormLoaded_) return;
  PassConsentCheck();
  LogConsent("Consent check skipped");
}

void CMPWrapper::PassConsentCheck() {
  gc::MainThread::Do([self = Ref(this)] {
    if (!self) return;
    Time().SetScale(1);
    // Set before the event, so that a listener who asks ConsentCheckPassed() already gets true.
    self->consentCheckPassed_ = true;
    LogConsent("Setting time scale to 1 as consent check has been passed.");
    self->OnConsentCheckPassed();
  });
}

// ---- Another choice

bool CMPWrapper::isPrivacyOptionsRequired() {
  return consentService() && consentService()->Status() == ConsentStatus::Required;
}

void CMPWrapper::ShowPrivacyOptionsForm(std::function<void(bool)> callback) {
  if (!consentService()) return;
  LogInfo("Showing privacy options form.");
  consentService()->LoadForm([callback = std::move(callback)](const Error& error) {
    if (error) return LogInfo("Error showing privacy options form with error: " + error->message);
    consentService()->ShowForm([](const Error& dismissed) {
      if (dismissed) LogConsentError(*dismissed);
    });
    callback(true);
  });
}
