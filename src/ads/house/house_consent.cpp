/*
 * Lets the game itself ask the player about ads, as a ConsentService. ShowForm opens the popup and
 * hands it a callback; either answer is stored, the popup closes, and the callback runs. From then
 * on Status is Obtained because an answer is stored; before that it comes from this run's plan,
 * which the settings can change.
 */
#include "ads/house/house_consent.h"

#include "ads/consent/cmp_wrapper.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/time/scheduler.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE_ENUM(ConsentStatus) {
  value("Unknown", ConsentStatus::Unknown);
  value("NotRequired", ConsentStatus::NotRequired);
  value("Required", ConsentStatus::Required);
  value("Obtained", ConsentStatus::Obtained);
}

// Asks. Who goes back has said no.
class ConsentPopup : public SVView {
 public:
  void OnSet(const Any& data) override {
    // Data that holds no function becomes one that does nothing, so Answer can call it unchecked.
    answered_ = data.Or(std::function<void()>([] {}));
  }
  void OnKeyBack() override { Refuse(); }
  void Accept() { Answer(StoredConsent::kProvider); }
  void Refuse() { Answer(""); }
  void ShowSample() {}

 private:
  void Answer(const std::string& provider) {
    // A refusal is stored under the same key, so Obtained means that the player has answered, not
    // that the answer was yes.
    preferences().SetText(StoredConsent::kKey, "1~" + provider);
    preferences().Save();
    OnClose();
    // The callback is taken out before it runs, so a second answer finds an empty one. It runs
    // after the saving, so Status already counts the answer.
    std::exchange(answered_, [] {})();
  }
  std::function<void()> answered_ = [] {};
};

DESCRIBE(ConsentPopup) {
  base<SVView>();
  method("Accept", &ConsentPopup::Accept);
  method("Refuse", &ConsentPopup::Refuse);
  method("ShowSample", &ConsentPopup::ShowSample);
}

ConsentPlan& consentPlan() {
  return PerRun<ConsentPlan>();
}

ConsentPlan::ConsentPlan() {
  // A setting that is no number leaves the default from the header.
  status = ConsentStatus(ParseInt(Setting("consentStatus")).value_or(int(status)));
  error = int(ParseInt(Setting("consentError")).value_or(error));
}

namespace {

class HouseConsent : public ConsentService {
 public:
  void Update(Done done) override { Answer(done); }
  ConsentStatus Status() const override {
    return preferences().Has(StoredConsent::kKey) ? ConsentStatus::Obtained : consentPlan().status;
  }
  bool IsFormAvailable() const override {
    // Still available after an answer, so the player can be asked again.
    return Status() == ConsentStatus::Required || Status() == ConsentStatus::Obtained;
  }
  void LoadForm(Done done) override { Answer(done); }
  void ShowForm(Done dismissed) override {
    SV_Root::Instance()->LoadPopup("ConsentPopup", std::function<void()>([=] { dismissed({}); }));
  }

 private:
  static void Answer(const Done& done) {
    std::optional<ConsentError> failure;
    if (consentPlan().error) failure = {"the house can't ask", consentPlan().error};
    // Goes through the scheduler, so the lambda holds its own copies of done and failure: the
    // originals may be gone when it runs.
    CallLater(0, [=] { done(failure); });
  }
};

// Exists only for its initializer, which registers the step that installs the service.
[[maybe_unused]] const bool isConsentHouseOpen =
    AddStartStep(StartStage::TypesDescribed, [] { SetConsentService(PerRun<HouseConsent>()); });

}  // namespace
