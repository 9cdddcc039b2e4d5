#include "services/sign_in.h"

#include "engine/files/settings.h"
#include "engine/time/scheduler.h"

using engine::Setting;

bool SignInProvider::IsActive() {
  return !Id().empty() && !Setting("accountToken").empty();
}
std::string SignInProvider::Id() {
  return Setting("accountId");
}
std::string SignInProvider::Name() {
  return Setting("accountName");
}

void SignInProvider::SignIn(std::function<void(const std::optional<SignInIdentity>&)> done) {
  std::optional<SignInIdentity> identity;
  if (IsActive()) identity = {"settings", Id(), Name(), Setting("accountToken")};
  engine::CallLater(0, [done = std::move(done), identity = std::move(identity)] { done(identity); });
}
