#include "playerdata/cloud/cloud_sync.h"

#include "base/bus/message_bus.h"

void CloudSync::SyncNewDataToServer(std::function<void(const CloudLoginResult&)> callback) {
  constexpr int kNoAnswer = -1;
  if (callback) CallLater(0, [callback = std::move(callback)] { callback({.result_code = kNoAnswer}); });
}

void CloudSync::SessionStarted() {
  struct Started {
    bool told = false;
  };
  if (std::exchange(PerRun<Started>().told, true)) return;
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
}
