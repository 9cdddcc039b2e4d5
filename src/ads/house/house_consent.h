#pragma once

#include "services/consent.h"

// The game's own way to ask, by the settings "consentStatus" and "consentError".
class HouseConsent : public ConsentService {
 public:
  HouseConsent();

  ConsentStatus status = ConsentStatus::NotRequired;  // until the player has answered
  int error = 0;                                      // the code with which all fails; 0: nothing does

  void Update(Done done) override { Answer(done); }
  ConsentStatus Status() const override;
  bool IsFormAvailable() const override;
  void LoadForm(Done done) override { Answer(done); }
  void ShowForm(Done dismissed) override;

 private:
  void Answer(const Done& done) const;
};

// That of this run.
HouseConsent& houseConsent();
