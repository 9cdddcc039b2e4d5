#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// The service that asks players whether ads may be chosen for them, where the law wants them to be asked.
// Answers come in a later frame.

enum class ConsentStatus : int32_t { Unknown = 0, NotRequired = 1, Required = 2, Obtained = 3 };

struct ConsentError {
  std::string message;
  int code = 0;
};

class ConsentService {
 public:
  using Done = std::function<void(const std::optional<ConsentError>&)>;

  virtual ~ConsentService() = default;
  virtual void Update(Done done) = 0;  // learns the status
  virtual ConsentStatus Status() const = 0;
  virtual bool IsFormAvailable() const = 0;
  virtual void LoadForm(Done done) = 0;
  virtual void ShowForm(Done dismissed) = 0;  // the loaded one
};

// That of this run, or none: then nobody has to be asked.
ConsentService* consentService();
void SetConsentService(ConsentService& service);
