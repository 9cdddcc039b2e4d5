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
  void OnSet(const Any& data) override { answered_ = data.Or(std::function<void()>([] {})); }
  void OnKeyBack() override { Refuse(); }
  void Accept() { Answer(StoredConsent::kProvider); }
  void Refuse() { Answer(""); }
  void ShowSample() {}

 private:
  void Answer(const std::string& provider) {
    preferences().SetText(StoredConsent::kKey, "1~" + provider);
    preferences().Save();
    OnClose();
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

HouseConsent& houseConsent() {
  return PerRun<HouseConsent>();
}

HouseConsent::HouseConsent() {
  status = ConsentStatus(ParseInt(Setting("consentStatus")).value_or(int(ConsentStatus::NotRequired)));
  error = int(ParseInt(Setting("consentError")).value_or(0));
}

ConsentStatus HouseConsent::Status() const {
  return preferences().Has(StoredConsent::kKey) ? ConsentStatus::Obtained : status;
}

bool HouseConsent::IsFormAvailable() const {
  return Status() == ConsentStatus::Required || Status() == ConsentStatus::Obtained;
}

void HouseConsent::Answer(const Done& done) const {
  std::optional<ConsentError> failure;
  if (error) failure = {"the house can't ask", error};
  CallLater(0, [=] { done(failure); });
}

void HouseConsent::ShowForm(Done dismissed) {
  SV_Root::Instance()->LoadPopup("ConsentPopup", std::function<void()>([=] { dismissed({}); }));
}

[[maybe_unused]] static const bool isConsentHouseOpen =
    AddStartStep(StartStage::TypesDescribed, [] { SetConsentService(houseConsent()); });
