/*
 * Gives names to the numbers of the battle protocol's enums, so that the engine's descriptions can
 * refer to a value by its text. Requests, answers, reasons for a kick and server messages each
 * have a table of their own. The statuses and modes of rooms and players have none here.
 */
#include "online/net/battle_codes.h"

#include "engine/data/describe.h"

using Mutiplayer::RequestType, Mutiplayer::ResponseType;

// The texts are written by hand and nothing ties them to the enumerators. A new request needs its
// line here as well as its number in the header, and a renamed one keeps its old text until that
// is changed too.
DESCRIBE_ENUM(Mutiplayer::RequestType) {
  value("Login", RequestType::Login);
  value("RequestRoomList", RequestType::RequestRoomList);
  value("GetRoomInfo", RequestType::GetRoomInfo);
  value("KickOut", RequestType::KickOut);
  value("ChooseSong", RequestType::ChooseSong);
  value("AutoPlay", RequestType::AutoPlay);
  value("CreateRoom", RequestType::CreateRoom);
  value("JoinRoom", RequestType::JoinRoom);
  value("LeaveRoom", RequestType::LeaveRoom);
  value("Chat", RequestType::Chat);
  value("SyncScore", RequestType::SyncScore);
  value("Move2GamePlay", RequestType::Move2GamePlay);
  value("Ready2Play", RequestType::Ready2Play);
  value("JoinQuickMatch", RequestType::JoinQuickMatch);
  value("PlayerMiss", RequestType::PlayerMiss);
  value("PlayerInfo", RequestType::PlayerInfo);
  value("FetchRoom", RequestType::FetchRoom);
  value("UpdateProfile", RequestType::UpdateProfile);
  value("ResetSong", RequestType::ResetSong);
  value("ReportUser", RequestType::ReportUser);
  value("Emoticon", RequestType::Emoticon);
}

// The spelling "Unknow" is the same in the text and the enumerator; changing just the text would
// break whoever looks the value up by it.
DESCRIBE_ENUM(Mutiplayer::ResponseType) {
  value("Unknow", ResponseType::Unknow);
  value("Ok", ResponseType::Ok);
  value("ServerMaintain", ResponseType::ServerMaintain);
  value("Room_Not_Exist", ResponseType::Room_Not_Exist);
  value("Room_Playing", ResponseType::Room_Playing);
  value("Room_Full", ResponseType::Room_Full);
  value("Wrong_Password", ResponseType::Wrong_Password);
  value("LogIn_Fail", ResponseType::LogIn_Fail);
}

// These values start at 1, so a zero has no name in this table.
DESCRIBE_ENUM(Mutiplayer::ReasonKickOut) {
  using Reason = Mutiplayer::ReasonKickOut;
  value("OwnerKicked", Reason::OwnerKicked);
  value("TimeOutReady", Reason::TimeOutReady);
  value("RoomClosed", Reason::RoomClosed);
  value("TimeOutSyncScore", Reason::TimeOutSyncScore);
}

// Names are looked up within one enum: "Unknow" stands here and among the answers without a clash.
DESCRIBE_ENUM(Mutiplayer::MessageTypeFromServer) {
  using Push = Mutiplayer::MessageTypeFromServer;
  value("Unknow", Push::Unknow);
  value("OnRoomInfoStatus", Push::OnRoomInfoStatus);
  value("OnRoomChat", Push::OnRoomChat);
  value("OnPlayerWasKicked", Push::OnPlayerWasKicked);
  value("OnRoomMove2GamePlay", Push::OnRoomMove2GamePlay);
  value("OnRoomChangedMode", Push::OnRoomChangedMode);
  value("OnRoomUpdateSongInfo", Push::OnRoomUpdateSongInfo);
  value("OnRoomSyncStatus", Push::OnRoomSyncStatus);
  value("OnRoomReadyToPlay", Push::OnRoomReadyToPlay);
  value("OnRoomSyncBehavior", Push::OnRoomSyncBehavior);
  value("OnRoomErrorToPlay", Push::OnRoomErrorToPlay);
  value("OnRoomFinish", Push::OnRoomFinish);
  value("OnServerMaintain", Push::OnServerMaintain);
  value("OnRoomResetSong", Push::OnRoomResetSong);
  value("OnReported", Push::OnReported);
  value("OnRoomEmo", Push::OnRoomEmo);
}
