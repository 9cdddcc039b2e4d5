/*
 * Gives the player an id, a name, a picture and a country, and keeps the server of the boards
 * informed of them. Initialize settles the id, then the defaults, then registers the player. Later
 * changes go through UpdateUser, which queues them behind telling_ and sends a POST or a PUT
 * depending on RemoteUserCreatedKey. Either request can turn into the other when the server's
 * answer contradicts that key. A name or picture asked for reaches the profile only once accepted,
 * or at once when no server is known, and _firebaseId decides whose answers still count.
 */
#include "rankings/profile/user_profile_services.h"

#include "base/bus/message_bus.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/game_info.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards/boards_server.h"
#include "rankings/boards/leaderboard_services.h"

DESCRIBE(UserProfileServices) {}

namespace {

// Nothing reads this constant; its initialiser is there to register the step that lets the profile
// call TakeOtherIdentity.
[[maybe_unused]] const bool tellsIdentity = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().tellIdentity = [] { UserProfileServices::Instance()->TakeOtherIdentity(); };
});

constexpr const char* kUsersPath = "spin-off/users";
constexpr int kAlreadyThere = 409, kUnknown = 404;
constexpr std::string_view kMadeName = "User #";  // before ten digits

bool IsRegistered() {
  return preferences().GetInt(UserProfileServices::RemoteUserCreatedKey) == 1;
}

// Writes down who the player is from now on, and tells it. What is "" stays.
void TakeIdentity(const std::string& name, const std::string& avatarId) {
  PlayerDataModel& player = Profile();
  // Both comparisons are made before anything is set. Telling the same name again therefore
  // announces nothing, though the profile is still saved.
  const bool isNamed = !name.empty() && player.username != name;
  const bool isPainted = !avatarId.empty() && player.avatarId != avatarId;
  if (isNamed) player.SetUsername(name);
  if (isPainted) player.SetAvatarId(avatarId);
  // Saved before the news goes out, so that listeners hear of an identity that has already been
  // written.
  PlayerDataService::Instance()->ForceSave(true);
  if (isNamed) MessageBus::Announce(Message(MessageBusType::SetUsername));
  if (isPainted) MessageBus::Announce(Message(MessageBusType::SetUserAvatar));
}

}  // namespace

// ---- The first start

void UserProfileServices::Initialize() {
  // The exchange sets the flag and returns its old value, so a second call neither listens twice
  // nor starts another routine.
  if (std::exchange(_isInit, true)) return;
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &UserProfileServices::OnLogedIn);
  StartRoutine(InitializeUserAndSyncLeaderboard());
}

// The account's name takes the place of a made one; a name that the player chose stays.
void UserProfileServices::OnLogedIn(Message&) {
  const PlayerDataModel& player = Profile();
  // "User #0123456789" gives way to the account's name, while "Clara" stays. An empty picture id
  // leaves the picture alone.
  if (player.username.starts_with(kMadeName) && !player.facebook_name.empty())
    UpdateUser(player.facebook_name, "", [](const auto&) {});
}

Routine UserProfileServices::InitializeUserAndSyncLeaderboard() {
  // The order matters: UpdateUser copies the id into its change, and Body fills empty fields from
  // the profile, so both the id and the defaults must stand before the player is registered.
  GenerateAndStoreUserId();
  co_await NextFrame();
  InitDefaultUserInfoIfNeed();
  co_await NextFrame();
  if (!BoardsServer::IsKnown()) co_return;
  if (IsRegistered()) {
    LeaderboardServices::Instance()->RetryFailedLeaderboardSync();
  } else {
    // Two empty texts ask for no change; this only registers the player with what the profile
    // holds.
    UpdateUser("", "", [](const auto&) {});
  }
}

// It goes along with the profile: on all of their devices a player is the same to others.
void UserProfileServices::GenerateAndStoreUserId() {
  std::string& id = Profile().boards_id;
  // The profile's id wins over the one in the preferences, which serves only when the profile has
  // none. With "A" in the profile and "B" in the preferences, "A" stays, replaces "B" and has to
  // be registered anew.
  if (id.empty()) {
    _firebaseId = preferences().GetText(UserIdKey);
    if (_firebaseId.empty()) _firebaseId = NewGuid();
    id = _firebaseId;
    Profile().NeedSave();
  }
  _firebaseId = id;
  // From here on the id is new to this device. The registered mark and what LeaderboardServices
  // holds belong to the former one, so both are dropped.
  if (preferences().GetText(UserIdKey) == id) return;
  preferences().SetText(UserIdKey, id);
  preferences().SetInt(RemoteUserCreatedKey, 0);
  preferences().Save();
  LeaderboardServices::Instance()->Forget();
}

void UserProfileServices::TakeOtherIdentity() {
  // Before Initialize there is nothing to correct, as it reads the profile itself.
  if (!_isInit) return;
  if (Profile().boards_id.empty()) {  // somebody new
    // If these stayed, the newcomer would get the former player's id from the preferences, and
    // InitDefaultUserInfoIfNeed would return without making a name.
    preferences().Delete(UserIdKey);
    preferences().Delete(RemoteUserCreatedKey);
    preferences().Delete(UserInitializedKey);
  }
  GenerateAndStoreUserId();
  InitDefaultUserInfoIfNeed();
  UpdateUser(Profile().username, Profile().avatarId, [](const auto&) {});
  // TakeIdentity announces only what differs from the profile, and here the profile already holds
  // these values. So the news is announced by hand.
  for (const MessageBusType news : {MessageBusType::SetUsername, MessageBusType::SetUserAvatar})
    MessageBus::Announce(Message(news));
}

void UserProfileServices::InitDefaultUserInfoIfNeed() {
  if (preferences().GetInt(UserInitializedKey) == 1) return;
  PlayerDataModel& player = Profile();
  if (player.username.empty()) {
    std::string name(kMadeName);
    // Both calls of Range count on its upper end being left out: digits run from 0 to 9, and
    // pictures from avatar_1 to avatar_7.
    for (int i = 0; i < 10; ++i) name += char('0' + Dice().Range(0, 10));
    player.SetUsername(name);
  }
  if (player.avatarId.empty())
    player.SetAvatarId("avatar_" + std::to_string(Dice().Range(1, FreeAvatarCount + 1)));
  if (player.country.empty()) player.SetCountry(GeoLocationManager::GetCountryCode());
  if (!player.IsMigrated()) player.MigrateToNewLevelSystem();
  PlayerDataService::Instance()->ForceSave(true);
  // Marked only after the save. If the run ends before this, the next start comes here again and
  // leaves filled fields as they are.
  preferences().SetInt(UserInitializedKey, 1);
  preferences().Save();
}

// ---- Changes, and the server

void UserProfileServices::UpdateUser(const std::string& userName, const std::string& avatarId,
                                     Answer callback) {
  if (BoardsServer::IsKnown()) {
    // The new routine gets the handle of the one before it and waits for that, so changes reach
    // the server in the order they were asked for. The id is copied now, to notice later if the
    // player has changed.
    telling_ = StartRoutine(TellServer(telling_, {_firebaseId, userName, avatarId}, std::move(callback)));
  } else {
    TakeIdentity(userName, avatarId);
    callback(std::nullopt);
  }
}

// Whom the server doesn't know yet it gets to know with the new name.
Routine UserProfileServices::TellServer(RoutineHandle before, Change change, Answer callback) {
  co_await Until(before);
  // While this waited, the profile may have become another's. The change was meant for the former
  // player, so it is refused without a request.
  if (change.id != _firebaseId) {
    callback(Localization::Get("122"));
    co_return;
  }
  if (IsRegistered()) {
    co_await ChangeRemoteUser(change, callback);
  } else {
    co_await CreateRemoteUser(change, callback);
  }
  // Read again, as the requests above may have set or cleared the mark.
  if (IsRegistered()) LeaderboardServices::Instance()->RetryFailedLeaderboardSync();
}

std::string UserProfileServices::Body(const Change& change) const {
  const PlayerDataModel& player = Profile();
  // The server gets the whole record each time: a change of picture alone carries the present name
  // along.
  return Json::Object(
             {{"firebaseId", change.id},
              {"bundleId", Norq::GameConfig::GameConfigManager::Shared().GameInfo->ProfileLeaderboardId},
              {"name", change.name.empty() ? player.username : change.name},
              {"avatar", change.avatarId.empty() ? player.avatarId : change.avatarId},
              {"region", player.country}})
      .Dump();
}

Routine UserProfileServices::CreateRemoteUser(Change change, Answer callback) {
  const std::shared_ptr<HttpRequest> request =
      SendHttp(BoardsServer::CreateRequest(kUsersPath, "POST", Body(change)));
  co_await Until(request);
  // An id the server already has is as good as registered, so a 409 isn't treated as a failure
  // below.
  const bool isKnown = request->status() == kAlreadyThere;
  if (request->error() != HttpError::None) LogError("The player wasn't registered: " + request->errorText());
  // It tells of the id that asked, whoever plays by now.
  if (change.id != _firebaseId || (request->error() != HttpError::None && !isKnown)) {
    callback(BoardsServer::Fault(*request));
    co_return;
  }
  Profile().SetIsCreated(true);
  preferences().SetInt(RemoteUserCreatedKey, 1);
  preferences().Save();
  const bool isChange = !change.name.empty() || !change.avatarId.empty();
  // The server refused the POST, so the wanted name or picture has to follow as a PUT. The mark on
  // the change keeps a 404 there from leading back here, which could go round without end.
  if (isKnown && isChange) {
    change.isJustRegistered = true;
    co_await ChangeRemoteUser(change, callback);
    co_return;
  }
  // The name may have been taken: then the server has made another of it.
  const std::string given = isKnown ? "" : Json::Parse(request->body()).value["body"]["name"].AsText();
  // If "Clara" was asked for and the server answers "Clara2", the profile takes "Clara2". Without
  // a name in the answer the one asked for is used, and "" changes nothing.
  TakeIdentity(given.empty() ? change.name : given, change.avatarId);
  callback(std::nullopt);
}

Routine UserProfileServices::ChangeRemoteUser(Change change, Answer callback) {
  const std::shared_ptr<HttpRequest> request =
      SendHttp(BoardsServer::CreateRequest(kUsersPath, "PUT", Body(change)));
  co_await Until(request);
  // The server doesn't know an id that is marked as registered here. The mark is cleared and the
  // same change is sent as a registration, unless one was tried just before.
  if (request->status() == kUnknown && change.id == _firebaseId && !change.isJustRegistered) {
    preferences().SetInt(RemoteUserCreatedKey, 0);
    co_await CreateRemoteUser(change, callback);
    co_return;
  }
  if (request->error() != HttpError::None)
    LogError("The player's name or picture wasn't taken: " + request->errorText());
  if (request->error() != HttpError::None || change.id != _firebaseId) {
    callback(BoardsServer::Fault(*request));
    co_return;
  }
  TakeIdentity(change.name, change.avatarId);
  callback(std::nullopt);
}
