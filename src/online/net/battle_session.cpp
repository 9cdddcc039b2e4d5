/*
 * Keeps the room number shown last together with the real time it was set, and answers with an
 * empty text once that is too long ago.
 */
#include "online/net/battle_session.h"

#include "engine/app/app.h"

namespace Mutiplayer {
namespace {
constexpr double kRoomIsRecent = 600;
}

std::string BattleSession::RecentRoomNum() const {
  return Time().RealTime() - recentRoomAt_ > kRoomIsRecent ? "" : recentRoom_;
}

void BattleSession::SetRecentRoomNum(std::string number) {
  recentRoom_ = std::move(number);
  recentRoomAt_ = Time().RealTime();
}

BattleSession& battleSession() {
  return PerRun<BattleSession>();
}

}  // namespace Mutiplayer
