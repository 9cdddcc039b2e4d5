/*
 * Ties the members of the two envelopes to their protobuf names and field numbers. The descriptor
 * of the room messages is derived from the same entries, so a change here alters both what is sent
 * and what is described. Numbers identify a member on the wire: giving one to another member makes
 * a peer with the old numbering misread it.
 */
#include "legacy/messages/room_envelopes.h"

#include "engine/data/describe.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

// Numbers up to 15 take one byte for the tag in protobuf, from 16 on two, so rq_player_choose_song
// and the group from 101 cost a byte more.
DESCRIBE(GeneralRequest) {
  field("type", &GeneralRequest::Type).Number(1);
  field("rq_login", &GeneralRequest::RqLogin).Number(2);
  field("rq_player_join_room", &GeneralRequest::RqPlayerJoinRoom).Number(3);
  field("rq_player_leave_room", &GeneralRequest::RqPlayerLeaveRoom).Number(4);
  field("rq_pla_rd_sync_to_play", &GeneralRequest::RqPlaRdSyncToPlay).Number(5);
  field("rq_change_room_to_play", &GeneralRequest::RqChangeRoomToPlay).Number(6);
  field("rq_broadcast_behavior", &GeneralRequest::RqBroadcastBehavior).Number(7);
  field("rq_chat_in_room", &GeneralRequest::RqChatInRoom).Number(8);
  field("rq_ping", &GeneralRequest::RqPing).Number(9);
  field("is_master", &GeneralRequest::IsMaster).Number(10);
  field("is_maintain", &GeneralRequest::IsMaintain).Number(11);
  field("rq_create_room", &GeneralRequest::RqCreateRoom).Number(12);
  field("rq_player_join_custom", &GeneralRequest::RqPlayerJoinCustom).Number(13);
  field("rq_player_join_tournament", &GeneralRequest::RqPlayerJoinTournament).Number(14);
  field("rq_auto_mode", &GeneralRequest::RqAutoMode).Number(15);
  field("rq_player_choose_song", &GeneralRequest::RqPlayerChooseSong).Number(16);
  field("rq_kick_out", &GeneralRequest::RqKickOut).Number(101);
  field("rq_available_room", &GeneralRequest::RqAvailableRoom).Number(102);
  field("rq_room_info", &GeneralRequest::RqRoomInfo).Number(103);
}

// Numbered apart from GeneralRequest: login is 2 there and 4 here, while creating a room is 12 in
// both. Don't derive one from the other.
DESCRIBE(GeneralResponse) {
  field("result_code", &GeneralResponse::ResultCode).Number(1);
  field("time_server", &GeneralResponse::TimeServer).Number(2);
  field("extra", &GeneralResponse::Extra).Number(3);
  field("rs_login", &GeneralResponse::RsLogin).Number(4);
  field("rs_player_join_room", &GeneralResponse::RsPlayerJoinRoom).Number(5);
  field("rs_player_leave_room", &GeneralResponse::RsPlayerLeaveRoom).Number(6);
  field("rs_pla_rd_sync_to_play", &GeneralResponse::RsPlaRdSyncToPlay).Number(7);
  field("rs_change_room_to_play", &GeneralResponse::RsChangeRoomToPlay).Number(8);
  field("rs_broadcast_behavior", &GeneralResponse::RsBroadcastBehavior).Number(9);
  field("rs_chat_in_room", &GeneralResponse::RsChatInRoom).Number(10);
  field("rs_ping", &GeneralResponse::RsPing).Number(11);
  field("rs_create_room", &GeneralResponse::RsCreateRoom).Number(12);
  field("rs_join_custom", &GeneralResponse::RsJoinCustom).Number(13);
  field("rs_kick_out", &GeneralResponse::RsKickOut).Number(101);
  field("rs_available_room", &GeneralResponse::RsAvailableRoom).Number(102);
  field("rs_room_info", &GeneralResponse::RsRoomInfo).Number(103);
  // Comes after 103 in the text but keeps 14; a reader goes by the number, not by the order of
  // these lines.
  field("rs_player_join_tournament", &GeneralResponse::RsPlayerJoinTournament).Number(14);
}
