#pragma once

#include "base/bus/singletons.h"
#include "services/cloud_messages.h"

enum class FirebaseMessageType : int32_t { ALL_MESSAGE_TYPE = 1, FRIEND_MESSAGE = 2 };  // topics

struct ResultRequestPush {
  int result_code = 0;
  std::string extra;
};

// Messages that are pushed to the game. One that the player opens outside acts like a link.
class FirebaseMessageService : public SingletonMonoDontDestroy<FirebaseMessageService> {
 public:
  void Init();  // for developers
  static void RequestPostNotificationPermission();
  static void CreateNotificationChannels() {}  // a desktop has none
  void InitializeFirebase();                   // with each start
  void Subcribe(const std::string& pushType) { cloudMessages().Subscribe(pushType); }
  void UnSubcribe(const std::string& pushType) { cloudMessages().Unsubscribe(pushType); }
  std::string GetToken() const;  // "" while there is none
  void OnMessageReceived(const CloudMessage& message);

 private:
  void RegisterEvents();
  void CheckSendToken();
  void OnTokenReceived(const std::string& token);
  Routine SendTokenToServer(std::string token);
  std::string pushToken_;
};
