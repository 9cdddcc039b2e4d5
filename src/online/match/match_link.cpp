/*
 * Gathers the ways out of a match and lets just one message lead away. A kick, a room error,
 * maintenance or a lost room goes through LeadAway, which shows a text whose OK runs the given
 * step; Leave does without a text, and OnDisconnected picks its own first. These all pass
 * StopHere, whose isLeaving_ flag is not reset here, so the first caller wins and later ones show
 * nothing.
 */
#include "online/match/match_link.h"

#include "ads/ads_v2.h"
#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/time/clock.h"
#include "gameplay/scoring/set_up_run.h"
#include "navigation/scene_manager.h"
#include "online/lobby/lobby_message.h"
#include "online/lobby/online_analytic_helper.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/run_news.h"

using namespace Mutiplayer;
using Orvane::Utils::AnalyticsHelper;

void ReturnToRooms(Component& from) {
  constexpr double kRest = 0.5;  // seconds
  CallLater(kRest, [] { Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer); },
            {.owner = from});
}

void MatchLink::OnEnabled() {
  ClientHandler::OnEnabled();
  isAppHasPause = false;
  // A copy, so the kind of match is still known once the room is gone. Without a room it stays as
  // it was, RANK at first.
  if (Room()) roomType = Room()->RoomType();
}

void MatchLink::TellSongBegins() const {
  TellFirstStart();
  if (const SongRow& song = GlobalService::Instance()->CurrentSongPlay()) runNews().songBegins(*song);
  runNews().countQuest(IsCustomRoom() ? "PlayCustomMatch" : "PlayQuickMatch", 1);
}

int MatchLink::PositionOfMine() const {
  const auto& players = Room()->list_player_view;
  // The list's order gives the place, 0 for the first. If the sid isn't in it, the result is the
  // list's size, 4 among four players, so it must be limited before it serves as a place. Room()
  // must not be null.
  const auto mine = std::ranges::find(players, Sid(), [](const auto& player) { return player->sid; });
  return int(mine - players.begin());
}

void MatchLink::GoHome() {
  CloseConnection();
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

void MatchLink::Leave(bool closes) {
  StopHere();
  if (closes) CloseConnection();
}

// False where a message leads away already.
bool MatchLink::StopHere() {
  // Set before the steps below, so a call that comes back in from StopMatch or a listener of
  // leavingAway returns at once.
  if (std::exchange(isLeaving_, true)) return false;
  UnregisterEvent();
  StopMatch();
  MessageBus::Announce(Message(MessageBusType::StopAllEmotes));
  leavingAway();
  return true;
}

void MatchLink::LeadAway(const char* text, std::function<void()> then) {
  if (StopHere()) ShowBattleMessage(Localization::Get(text), std::move(then));
}

void MatchLink::GoBack() {
  IsCustomRoom() ? ReturnToRooms(*this) : GoHome();
}

void MatchLink::LoseRoom() {
  // The OK may come after this component is gone, hence the checked Ref.
  LeadAway("188", [self = Ref(this)] {
    if (self) self->GoHome();
  });
}

void MatchLink::OnPlayerWasKicked(ReasonKickOut reason) {
  LogError("reason: " + std::string(EnumName(reason)));
  OnlineAnalyticHelper::LogServerKick();
  LeadAway("190", [self = Ref(this)] {
    if (!self) return;
    AnalyticsHelper::Instance().LogOnline("MP_Disconnect_User");
    self->GoBack();
  });
  AnalyticsHelper::Instance().LogEventOnline("Quantity", 1, "OnRoomKickout");
}

void MatchLink::OnRoomErrorToPlay() {
  if (isRoomFinish) return;
  LeadAway("189", [self = Ref(this)] {
    if (self) self->GoBack();
  });
}

void MatchLink::OnServerMaintain() {
  if (isRoomFinish) return;
  LeadAway("193", [self = Ref(this)] {
    if (self) self->GoHome();
  });
  Close();
}

// Whoever still plays, or leads, keeps what the match is about.
bool MatchLink::CanBackupRuby() const {
  const auto mine = GetCurrentPlayer();
  return mine && (PositionOfMine() == 0 || mine->status != int(PLAYER_VIEW_STATUS::DIE));
}

const char* MatchLink::TextForLost() {
  constexpr const char *kForgiven = "195", *kLost = "188";
  // One pause since OnEnabled is enough to get the plain text, because OnPaused sets the flag and
  // doesn't clear it on return.
  if (!CanBackupRuby() || isAppHasPause) return kLost;
  PlayerDataModel& profile = Profile();
  const int64_t now = Time().LocalNow().ticks;
  // The cast comes first so that the product is computed in 64 bits. With TIME_DISCONNECT_ALLOW at
  // 59, the pause is 60 seconds in ticks.
  const int64_t pause =
      (int64_t(ConfigManager::Instance()->configs->TIME_DISCONNECT_ALLOW) + 1) * kTicksPerSecond;
  if (!IsDayOver(profile.LastTimeDisconnect(), now, pause)) {
    LogWarning("the last one was a moment ago");
    return kLost;
  }
  profile.SetLastTimeDisconnect(now);
  return kForgiven;
}

void MatchLink::OnDisconnected() {
  if (isRoomFinish) return LogInfo("Room Da finish roi ne");
  // Chosen before StopHere and Close, since the choice reads the room and the player's place and
  // status.
  const char* const text = TextForLost();
  if (!StopHere()) return;
  Close();
  // Captures only the text, a string literal, and not this, so the answer may come after the match
  // has been torn down.
  CheckInternet([text](bool isOnline) {
    ShowBattleMessage(Localization::Get(isOnline ? text : "140"), [isOnline] {
      if (isOnline)
        AnalyticsHelper::Instance().LogOnline(orv::AdsV2::IsInstanceValid() && orv::AdsV2::Api()->showingAds
                                                  ? "MP_Disconnect_Ads"
                                                  : "MP_Disconnect_User");
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3,
                                                    isOnline ? Any() : Any(MergeSceneType::ONLINE));
    });
  });
}
