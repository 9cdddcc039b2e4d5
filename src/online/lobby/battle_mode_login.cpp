/*
 * Takes the player through connecting and logging in to the battle server. ConnectBattleMode looks
 * at how far the connection is and starts the next step; OnConnected and OnAnswer carry it on
 * until Finish calls back, while GiveUp closes the connection and shows a message that leads home.
 * callInThisScript is true only during such an attempt, which keeps connection events at other
 * times from being acted on here. The player's record is stored in the shared battle session,
 * where other screens read it.
 */
#include "online/lobby/battle_mode_login.h"

#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/random.h"
#include "navigation/scene_manager.h"
#include "online/lobby/lobby_message.h"
#include "online/net/battle_session.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/songs/level_ranking_service.h"
#include "services/device.h"

using namespace Mutiplayer;

DESCRIBE(BattleModeLogin) {}

namespace {

constexpr double kPatience = 10, kBetweenModes = 0.15;

std::string GuestName() {
  // A new number is drawn at each call, so a guest's user_id isn't kept from one login to the
  // next.
  return std::string(kGuestId) + std::to_string(Dice().Range(0, INT_MAX));
}

std::shared_ptr<ServerPlayerView> PlayerForServer() {
  const auto player = std::make_shared<ServerPlayerView>();
  PlayerDataModel& profile = Profile();
  APIRankingController& ranking = *APIRankingController::Instance();
  const bool isGuest = profile.facebook_id.empty();
  player->user_id = isGuest ? GuestName() : profile.facebook_id;
  player->user_name = LevelRankingService::OwnName();
  if (player->user_name.empty()) player->user_name = GuestName();
  player->crown = profile.GetTotalCrown();
  player->level = profile.Level();
  player->country = GeoLocationManager::GetCountryCode();
  player->battleRank = ranking.GetLastRank();
  player->avatarType = isGuest ? profile.AvatarId() : ranking.Avatar();
  player->avatarFrameType = ranking.Frame();
  player->avatarFrameSubType = ranking.SubFrame();
  player->device_id = device().uniqueId;
  player->version = 1;
  player->maxReport = ConfigManager::Instance()->configsFrb->defaultConfig.maxReportBR;
  return player;
}

}  // namespace

void BattleModeLogin::ConnectBattleMode(MutiplayerMode wanted, std::function<void()> loggedIn) {
  if (!ConfigManager::Instance()->configsFrb->IsBattleThere())
    return ShowBattleMessage(Localization::Get("NoBattleServer"), WayHome());
  callInThisScript = true;
  cbAction = std::move(loggedIn);
  patience_.Stop();
  // Each call starts the full wait of 10 seconds again, including the second call that follows a
  // change of mode.
  patience_ = CallLater(kPatience, [this] { GiveUp("312"); }, {.owner = this});
  if (!IsConnected()) return Connect(wanted);
  if (mode() != wanted) {
    // A connection in another mode can't be used: it is closed, and after a pause of 0.15 seconds
    // the whole method runs again.
    Close();
    const auto again = [this, wanted] {
      // The attempt may have been given up or disabled during the pause, and then it must not come
      // back to life.
      if (callInThisScript) ConnectBattleMode(wanted, cbAction);
    };
    CallLater(kBetweenModes, again, {.owner = this, .gameTime = true});
    return;
  }
  if (!isLogin()) return LogIn();
  // Already logged in: only the battle results can be out of date, so they are refreshed without
  // asking the server.
  UpdateCurrentData();
  Finish();
}

void BattleModeLogin::OnConnected() {
  if (callInThisScript) LogIn();
}

void BattleModeLogin::OnDisconnected() {
  if (callInThisScript) GiveUp("312");
}

void BattleModeLogin::LogIn() {
  // The record has to be in the session first, because UpdateCurrentData writes the results into
  // it before it is sent.
  battleSession().CurrentBattleUser = PlayerForServer();
  UpdateCurrentData();
  Login(*battleSession().CurrentBattleUser,
        [self = Ref(this)](ResponseType code, const std::shared_ptr<ServerPlayerView>& reply) {
          if (self) self->OnAnswer(code, *reply);
        });
}

void BattleModeLogin::OnAnswer(ResponseType code, const ServerPlayerView& reply) {
  if (code != ResponseType::Ok) {
    // A refusal that arrives after the attempt has ended is ignored, so no second message appears.
    if (callInThisScript) GiveUp(code == ResponseType::LogIn_Fail ? "884" : "193");
    return;
  }
  BattleSession& session = battleSession();
  // Only the session id and the ban are taken from the reply; the rest stays as it was sent.
  session.CurrentBattleUser->sid = reply.sid;
  session.CurrentBattleUser->banTime = reply.banTime;
  // The ban counts down from this moment, so the two are set together.
  session.timeSinceLoginBM = Time().RealTime();
  Finish();
}

void BattleModeLogin::Finish() {
  // The attempt is ended before the callback runs, since that may start another one. The callback
  // is copied for the same reason: a new attempt replaces cbAction.
  callInThisScript = false;
  patience_.Stop();
  if (const auto action = cbAction) action();
}

void BattleModeLogin::GiveUp(std::string_view text) {
  // This is cleared before Close, so that a disconnection it brings about doesn't lead back here
  // through OnDisconnected.
  callInThisScript = false;
  patience_.Stop();
  Close();
  ShowBattleMessage(Localization::Get(text), WayHome());
}

void BattleModeLogin::TellLost() {
  CheckInternet([this](bool isOnline) { GiveUp(isOnline ? "312" : "140"); });
}

std::function<void()> BattleModeLogin::WayHome() {
  // The message can outlive this component, so the way home checks that it is still there.
  return [self = Ref(this)] {
    if (self) self->SwitchSceneWithAB_MoveOnlineTo_MM();
  };
}

void BattleModeLogin::SwitchSceneWithAB_MoveOnlineTo_MM() {
  Close();
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

void BattleModeLogin::UpdateCurrentData() {
  const auto& player = battleSession().CurrentBattleUser;
  if (!player) return;
  player->win = PlayerDataService::Instance()->GetOnlineWin();
  player->lose = PlayerDataService::Instance()->GetOnlineLose();
  player->elo = PlayerDataService::Instance()->GetEloSystem();
}

void BattleModeLogin::OnDisabled() {
  ClientHandler::OnDisabled();
  // Leaving the screen ends the attempt silently, with neither a message nor the callback.
  callInThisScript = false;
  patience_.Stop();
}
