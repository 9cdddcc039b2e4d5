#pragma once

#include <functional>
#include <optional>
#include <string>

// Who somebody is to a service that many games ask.
struct SignInIdentity {
  std::string provider;  // the service
  std::string id, name;
  std::string token;  // proves it to the game's back end; never kept
};

// The one of this installation. It is a stand-in: the account of the settings "accountId", "accountName" and
// "accountToken", which is a secret. A service of the phone can take its place here.
struct SignInProvider {
  static bool IsActive();   // somebody could sign in
  static std::string Id();  // of who would
  static std::string Name();
  // Answers in a later frame; none where it fails.
  static void SignIn(std::function<void(const std::optional<SignInIdentity>&)> done);
};
