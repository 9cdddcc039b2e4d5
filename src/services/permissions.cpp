#include "services/permissions.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/time/scheduler.h"

namespace {

struct ThisComputer : Permissions {
  ThisComputer() {
    request = [](const std::string&, Answer answer) {
      engine::PostToMain([answer = std::move(answer)] { answer("PERMISSION_ACTIVE_ALL"); });
    };
    openAppSettings = [] { engine::LogInfo("a phone would show the game's permissions now"); };
  }
};

}  // namespace

Permissions& permissions() {
  return engine::PerRun<ThisComputer>();
}
