#pragma once

#include "base/bus/singletons.h"
#include "engine/time/routine.h"

// Who the player is to others: an id, a name, a picture and a country. They are made at the first start, and
// told to the server of the boards once it is known.
class UserProfileServices : public MonoSingleton<UserProfileServices> {
 public:
  // Nothing when it was accepted, else what is wrong.
  using Answer = std::function<void(const std::optional<std::string>& fault)>;

  static constexpr const char* UserIdKey = "UserProfileServices.UserIdKey";
  static constexpr const char* UserInitializedKey = "UserInitialized";
  static constexpr const char* RemoteUserCreatedKey = "RemoteUserCreated";
  static constexpr int FreeAvatarCount = 7;  // of these a new player has one

  void Initialize();         // once in a run
  void TakeOtherIdentity();  // the profile has become another's, or has another name or picture
  const std::string& FirebaseId() const { return _firebaseId; }

  // Gives the player another name or picture; "" keeps the present one. What is accepted holds and is
  // announced, also when whoever asked has gone.
  void UpdateUser(const std::string& userName, const std::string& avatarId, Answer callback);

 private:
  void OnLogedIn(Message& message);
  Routine InitializeUserAndSyncLeaderboard();
  void GenerateAndStoreUserId();
  void InitDefaultUserInfoIfNeed();
  struct Change {
    std::string id, name, avatarId;  // whose; "": as it is
    bool isJustRegistered = false;
  };
  Routine TellServer(RoutineHandle before, Change change, Answer callback);
  Routine CreateRemoteUser(Change change, Answer callback);
  Routine ChangeRemoteUser(Change change, Answer callback);
  std::string Body(const Change& change) const;

  std::string _firebaseId;
  bool _isInit = false;
  RoutineHandle telling_;  // one after the other
};
