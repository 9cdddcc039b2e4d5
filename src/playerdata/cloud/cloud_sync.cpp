/*
 * Hands wishes to upload or fetch on to CloudAccount, which notes them and acts in its own
 * OnFrame. Where that object doesn't exist, callers are answered from here, so nobody waits in
 * vain.
 */
#include "playerdata/cloud/cloud_sync.h"

#include "base/bus/message_bus.h"
#include "playerdata/cloud/cloud_account.h"
#include "services/sign_in.h"

bool CloudSync::isReadySync() {
  return CloudAccount::IsInstanceValid() && CloudAccount::Instance()->IsReady();
}

void CloudSync::SyncLocalData() {
  if (CloudAccount::IsInstanceValid()) CloudAccount::Instance()->UploadNow();
}

void CloudSync::SyncNewDataToServer(std::function<void(const CloudLoginResult&)> callback) {
  constexpr int kNoAnswer = -1;
  if (!callback) return SyncLocalData();
  if (CloudAccount::IsInstanceValid()) return CloudAccount::Instance()->UploadNow(std::move(callback));
  // Put off, so that the callback doesn't run inside the caller's own call.
  CallLater(0, [callback = std::move(callback)] { callback({.result_code = kNoAnswer}); });
}

void CloudSync::AfterNews(std::function<void()> then) {
  constexpr double kPatience = 8;  // seconds
  if (!CloudAccount::IsInstanceValid() || !CloudAccount::IsSignedIn()) return then();
  // The account and the timer each hold a copy, so they share the flag. After an answer at 3
  // seconds, the timer at 8 does nothing.
  const auto once = [then = std::move(then), isCalled = std::make_shared<bool>()] {
    if (!std::exchange(*isCalled, true)) then();
  };
  CloudAccount::Instance()->FetchNews(once);
  CallLater(kPatience, once);
}

void CloudSync::SessionStarted() {
  struct Started {
    bool told = false;
  };
  if (std::exchange(PerRun<Started>().told, true)) return;
  if (SignInProvider::IsActive()) CloudAccount::Instance()->Begin();
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
}
