/*
 * Gives the messages for logging in, finding, entering and leaving rooms, chatting and pinging
 * their protobuf names and numbers. They travel as members of the general request and response,
 * and the descriptor of the room messages reads the same entries. A published number has to stay
 * with its field, since the other side recognises a field by it and not by its name.
 */
#include "legacy/messages/room_lobby.h"

#include "engine/data/describe.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

// Values left at their default, such as 0 or false, aren't told apart from unset ones in proto3.
DESCRIBE(REQUESTLogin) {
  field("user_id", &REQUESTLogin::UserId).Number(1);
  field("user_name", &REQUESTLogin::UserName).Number(2);
  field("level", &REQUESTLogin::Level).Number(3);
  field("crown", &REQUESTLogin::Crown).Number(4);
  field("win", &REQUESTLogin::Win).Number(5);
  field("lose", &REQUESTLogin::Lose).Number(6);
  field("is_vip", &REQUESTLogin::IsVip).Number(7);
  field("elo", &REQUESTLogin::Elo).Number(8);
  field("country", &REQUESTLogin::Country).Number(9);
}

DESCRIBE(RESPONSELogin) {
  field("sid", &RESPONSELogin::Sid).Number(1);
  field("user_id", &RESPONSELogin::UserId).Number(2);
  field("user_name", &RESPONSELogin::UserName).Number(3);
}

DESCRIBE(REQUESTPlayerJoinRoom) {
  field("is_fast_mode", &REQUESTPlayerJoinRoom::IsFastMode).Number(1);
}

DESCRIBE(RESPONSEPlayerJoinRoom) {
  field("room", &RESPONSEPlayerJoinRoom::Room).Number(1);
}

DESCRIBE(REQUESTChatInRoom) {
  field("content", &REQUESTChatInRoom::Content).Number(1);
}

DESCRIBE(RESPONSEChatInRoom) {
  field("result_code", &RESPONSEChatInRoom::ResultCode).Number(1);
  field("extra", &RESPONSEChatInRoom::Extra).Number(2);
}

// No fields, but the block is still needed: the type has to be known for the descriptor to
// describe it as an empty message.
DESCRIBE(REQUESTPing) {}

DESCRIBE(RESPONSEPing) {
  // The only field, and yet number 4; protobuf doesn't ask for numbers to start at 1 or to be
  // without gaps.
  field("time_server", &RESPONSEPing::TimeServer).Number(4);
}

// Names no room and no player; the message alone is the request.
DESCRIBE(REQUESTPlayerLeaveRoom) {}

DESCRIBE(RESPONSEPlayerLeaveRoom) {
  field("result_code", &RESPONSEPlayerLeaveRoom::ResultCode).Number(1);
  field("extra", &RESPONSEPlayerLeaveRoom::Extra).Number(2);
}

DESCRIBE(REQUESTPlayerCreateRoom) {
  field("room_name", &REQUESTPlayerCreateRoom::RoomName).Number(1);
  field("password", &REQUESTPlayerCreateRoom::Password).Number(2);
}

// Here result_code is 2 and extra 3, while the chat, leave and kick-out responses have them as 1
// and 2. The numbers can't be copied from one response to another.
DESCRIBE(RESPONSEPlayerCreateRoom) {
  field("room", &RESPONSEPlayerCreateRoom::Room).Number(1);
  field("result_code", &RESPONSEPlayerCreateRoom::ResultCode).Number(2);
  field("extra", &RESPONSEPlayerCreateRoom::Extra).Number(3);
}

DESCRIBE(REQUESTPlayerJoinCustom) {
  field("unique_id", &REQUESTPlayerJoinCustom::UniqueId).Number(1);
  field("password", &REQUESTPlayerJoinCustom::Password).Number(2);
}

DESCRIBE(RESPONSEPlayerJoinCustom) {
  field("room", &RESPONSEPlayerJoinCustom::Room).Number(1);
  field("extra", &RESPONSEPlayerJoinCustom::Extra).Number(2);
  field("result_code", &RESPONSEPlayerJoinCustom::ResultCode).Number(3);
  field("time_server", &RESPONSEPlayerJoinCustom::TimeServer).Number(4);
  // The jump from 4 to 10 is harmless to the format; unused numbers take no room on the wire.
  field("room_id", &RESPONSEPlayerJoinCustom::RoomId).Number(10);
}

DESCRIBE(REQUESTPlayerKickout) {
  // The player is named by sid, which RESPONSELogin keeps apart from user_id.
  field("player_kick_sid", &REQUESTPlayerKickout::PlayerKickSid).Number(1);
}

DESCRIBE(RESPONSEPlayerKickout) {
  field("result_code", &RESPONSEPlayerKickout::ResultCode).Number(1);
  field("extra", &RESPONSEPlayerKickout::Extra).Number(2);
}

DESCRIBE(REQUESTRoomInfo) {
  field("room_id", &REQUESTRoomInfo::RoomId).Number(1);
}

// The same first four fields as RESPONSEPlayerJoinCustom, with the same numbers, but without
// room_id.
DESCRIBE(RESPONSERoomInfo) {
  field("room", &RESPONSERoomInfo::Room).Number(1);
  field("extra", &RESPONSERoomInfo::Extra).Number(2);
  field("result_code", &RESPONSERoomInfo::ResultCode).Number(3);
  field("time_server", &RESPONSERoomInfo::TimeServer).Number(4);
}

DESCRIBE(REQUESTAllAvailableRoom) {}

DESCRIBE(RESPONSEAllAvailableRoom) {
  field("extra", &RESPONSEAllAvailableRoom::Extra).Number(1);
  // Takes number 2, which is extra in RESPONSERoomInfo, so the two responses can't be read as one
  // another.
  field("list_room", &RESPONSEAllAvailableRoom::ListRoom).Number(2);
  field("result_code", &RESPONSEAllAvailableRoom::ResultCode).Number(3);
  field("time_server", &RESPONSEAllAvailableRoom::TimeServer).Number(4);
}
