// What the session knows of battles.
#include "online/net/socket_io_manager.h"
#include "session/session_questions.h"

namespace {

std::optional<BattleRoom> PresentBattleRoom() {
  using Mutiplayer::SocketIOManager;
  // The instance is checked before it is used, so the question can be asked before any battle.
  if (!SocketIOManager::IsInstanceValid() || !SocketIOManager::Instance()->Room) return std::nullopt;
  const SocketIOManager& manager = *SocketIOManager::Instance();
  return BattleRoom{manager.mode == Mutiplayer::MutiplayerMode::QuickMatch,
                    manager.Room->owner == manager.sid};
}

// The constant exists for its initializer, which runs at program start and registers the step.
[[maybe_unused]] const bool toldToSessionRegistered =
    AddStartStep(StartStage::TypesDescribed, [] { AskedBySession().battleRoom = PresentBattleRoom; });

}  // namespace
