/*
 * Fixes the field numbers of the server's announcements and of the envelope around them. Numbers
 * count within their own record, so the same one may mean different things in two of them.
 * MessageCodec follows these tables for bytes and JSON, starting at the envelope and going down
 * into whichever announcement it holds. Moving a number changes the bytes that both sides have to
 * agree on.
 */
#include "legacy/messages/room_pushes.h"

#include "engine/data/describe.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

DESCRIBE(ANNOUCERoomJoinStatus) {
  field("extra", &ANNOUCERoomJoinStatus::Extra).Number(1);
  field("room", &ANNOUCERoomJoinStatus::Room).Number(2);
  field("type", &ANNOUCERoomJoinStatus::Type).Number(3);
  field("result_code", &ANNOUCERoomJoinStatus::ResultCode).Number(4);
  // Numbers 5 to 9 are unused here; the reader passes over a field that comes with one of them.
  field("room_id", &ANNOUCERoomJoinStatus::RoomId).Number(10);
}

DESCRIBE(ANNOUCERoomMoveToGameplay) {
  field("extra", &ANNOUCERoomMoveToGameplay::Extra).Number(1);
  // The name has its capital already, and JsonName leaves it so.
  field("songData", &ANNOUCERoomMoveToGameplay::SongData).Number(2);
  field("room_id", &ANNOUCERoomMoveToGameplay::RoomId).Number(10);
}

DESCRIBE(ANNOUCERoomSyncStatus) {
  field("extra", &ANNOUCERoomSyncStatus::Extra).Number(1);
  field("room", &ANNOUCERoomSyncStatus::Room).Number(2);
  field("result_code", &ANNOUCERoomSyncStatus::ResultCode).Number(3);
  field("time_server", &ANNOUCERoomSyncStatus::TimeServer).Number(4);
  field("room_id", &ANNOUCERoomSyncStatus::RoomId).Number(10);
}

DESCRIBE(ANNOUCERoomErrorToPlay) {
  field("extra", &ANNOUCERoomErrorToPlay::Extra).Number(1);
  field("result_code", &ANNOUCERoomErrorToPlay::ResultCode).Number(2);
  field("room_id", &ANNOUCERoomErrorToPlay::RoomId).Number(10);
}

// Has the same numbers and kinds as ANNOUCERoomSyncStatus, so the bytes alone don't tell the two
// apart; the envelope's field number does.
DESCRIBE(ANNOUCERoomReadyToPlay) {
  field("extra", &ANNOUCERoomReadyToPlay::Extra).Number(1);
  field("room", &ANNOUCERoomReadyToPlay::Room).Number(2);
  field("result_code", &ANNOUCERoomReadyToPlay::ResultCode).Number(3);
  field("time_server", &ANNOUCERoomReadyToPlay::TimeServer).Number(4);
  field("room_id", &ANNOUCERoomReadyToPlay::RoomId).Number(10);
}

DESCRIBE(ANNOUCERoomFinish) {
  field("extra", &ANNOUCERoomFinish::Extra).Number(1);
  field("room", &ANNOUCERoomFinish::Room).Number(2);
  // No time_server here, so number 4 stays unused.
  field("result_code", &ANNOUCERoomFinish::ResultCode).Number(3);
  field("room_id", &ANNOUCERoomFinish::RoomId).Number(10);
}

DESCRIBE(ANNOUCESyncBehaviorToRoom) {
  field("result_code", &ANNOUCESyncBehaviorToRoom::ResultCode).Number(1);
  field("time_server", &ANNOUCESyncBehaviorToRoom::TimeServer).Number(2);
  // Each player is written under number 3 anew, and reading appends them in the order they come.
  field("new_sync_data", &ANNOUCESyncBehaviorToRoom::NewSyncData).Number(3);
  field("room_id", &ANNOUCESyncBehaviorToRoom::RoomId).Number(10);
}

DESCRIBE(ANNOUCERoomChat) {
  field("result_code", &ANNOUCERoomChat::ResultCode).Number(1);
  field("user_chat_sid", &ANNOUCERoomChat::UserChatSid).Number(2);
  field("content", &ANNOUCERoomChat::Content).Number(3);
  field("room_id", &ANNOUCERoomChat::RoomId).Number(10);
  // 11 to 13 still fit a one-byte key, which ends at 15.
  field("sid", &ANNOUCERoomChat::Sid).Number(11);
  field("user_id", &ANNOUCERoomChat::UserId).Number(12);
  field("user_name", &ANNOUCERoomChat::UserName).Number(13);
}

DESCRIBE(ANNOUCEKickout) {
  field("result_code", &ANNOUCEKickout::ResultCode).Number(1);
  field("extra", &ANNOUCEKickout::Extra).Number(2);
  field("room_id", &ANNOUCEKickout::RoomId).Number(10);
}

// Numbered like ANNOUCERoomJoinStatus, as ANNOUCESetAutoMode is too; here again only the envelope
// tells which one it is.
DESCRIBE(ANNOUCEPickedTournament) {
  field("extra", &ANNOUCEPickedTournament::Extra).Number(1);
  field("room", &ANNOUCEPickedTournament::Room).Number(2);
  field("type", &ANNOUCEPickedTournament::Type).Number(3);
  field("result_code", &ANNOUCEPickedTournament::ResultCode).Number(4);
  field("room_id", &ANNOUCEPickedTournament::RoomId).Number(10);
}

DESCRIBE(ANNOUCESetAutoMode) {
  field("extra", &ANNOUCESetAutoMode::Extra).Number(1);
  field("room", &ANNOUCESetAutoMode::Room).Number(2);
  field("type", &ANNOUCESetAutoMode::Type).Number(3);
  field("result_code", &ANNOUCESetAutoMode::ResultCode).Number(4);
  field("room_id", &ANNOUCESetAutoMode::RoomId).Number(10);
}

DESCRIBE(ANNOUCEUpdateRoomInfo) {
  field("extra", &ANNOUCEUpdateRoomInfo::Extra).Number(1);
  field("room", &ANNOUCEUpdateRoomInfo::Room).Number(2);
  field("type", &ANNOUCEUpdateRoomInfo::Type).Number(3);
  field("result_code", &ANNOUCEUpdateRoomInfo::ResultCode).Number(4);
  // 5 here, where the other announcements have 10: a room_id sent as 10 would be skipped and
  // RoomId stay empty.
  field("room_id", &ANNOUCEUpdateRoomInfo::RoomId).Number(5);
}

DESCRIBE(GeneralEmitFromServer) {
  field("an_room_join_status", &GeneralEmitFromServer::AnRoomJoinStatus).Number(1);
  field("an_room_move_to_gplay", &GeneralEmitFromServer::AnRoomMoveToGplay).Number(2);
  // 4 stands before 3 here without effect on the bytes, since FieldsByNumber sorts.
  field("an_room_error_to_play", &GeneralEmitFromServer::AnRoomErrorToPlay).Number(4);
  field("an_room_sync_status", &GeneralEmitFromServer::AnRoomSyncStatus).Number(3);
  field("an_room_ready_to_play", &GeneralEmitFromServer::AnRoomReadyToPlay).Number(5);
  field("an_room_finish", &GeneralEmitFromServer::AnRoomFinish).Number(6);
  // In the envelope's bytes this one begins with 7 << 3 | 2 = 58, 3A in hex, then its length.
  field("an_sync_behavior_room", &GeneralEmitFromServer::AnSyncBehaviorRoom).Number(7);
  field("an_sync_room_chat", &GeneralEmitFromServer::AnSyncRoomChat).Number(8);
  field("an_kickout", &GeneralEmitFromServer::AnKickout).Number(9);
  field("an_picked_tournament", &GeneralEmitFromServer::AnPickedTournament).Number(10);
  field("an_set_auto_mode", &GeneralEmitFromServer::AnSetAutoMode).Number(11);
  field("an_update_room_info", &GeneralEmitFromServer::AnUpdateRoomInfo).Number(12);
}
