#pragma once

#include "game.h"
#include "services/consent.h"

// Asks once, at the start, whether ads may be chosen for the player. Whatever the answer, and also without
// one, the start goes on.
class CMPWrapper : public Component {
 public:
  static Ref<CMPWrapper> Instance();  // the one that woke last

  Event<> OnConsentCheckPassed, OnConsentFormLoaded;

  bool ConsentCheckPassed() const { return consentCheckPassed_; }
  void TryLoadConsentForm();
  void PassConsentCheck();
  void TrySkipConsentCheck();
  static bool isPrivacyOptionsRequired();
  void ShowPrivacyOptionsForm(std::function<void(bool)> callback);

  // What the networks are told. That the check has passed doesn't make it so.
  static bool IsConsentGiven();

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  using Error = std::optional<ConsentError>;
  void OnUpdated(const Error& error);
  void OnFormLoaded(const Error& error);
  void OnFormDismissed(const Error& error);

  bool consentCheckPassed_ = false, isFormLoaded_ = false;
};

// The stored answer, "1~35.2878.12~...": who may show such ads.
struct StoredConsent {
  static constexpr const char* kKey = "IABTCF_AddtlConsent";
  static constexpr const char* kProvider = "2878";  // of this game's ads

  static bool NamesProvider(std::string_view consents);
};
