/*
 * Declares the outer messages that wrap the room requests and responses. Each possible payload has
 * its own pointer beside a few plain values that belong to the envelope itself. The field numbers
 * are given separately, so a member added here also needs its entry there.
 */
#pragma once

#include "legacy/messages/room_lobby.h"
#include "legacy/messages/room_play.h"

// Each request and each response travels in one of these, in the member that has its type.
namespace Orvane::server::protobuf::ZQ::Dataclass {

// The pointers start out null, so a new envelope holds no request; the payload has to be created
// before its fields are set. Copying an envelope copies the pointers, and both copies then share
// one payload.
struct GeneralRequest : RoomMessage<GeneralRequest> {
  int32_t Type = 0;
  std::shared_ptr<REQUESTLogin> RqLogin;
  std::shared_ptr<REQUESTPlayerJoinRoom> RqPlayerJoinRoom;
  std::shared_ptr<REQUESTPlayerLeaveRoom> RqPlayerLeaveRoom;
  std::shared_ptr<REQUESTPlayerReadySyncToPlay> RqPlaRdSyncToPlay;
  std::shared_ptr<REQUESTChangeRoomToGameplay> RqChangeRoomToPlay;
  std::shared_ptr<REQUESTBroadcastBehavior> RqBroadcastBehavior;
  std::shared_ptr<REQUESTChatInRoom> RqChatInRoom;
  std::shared_ptr<REQUESTPing> RqPing;
  bool IsMaster = false, IsMaintain = false;
  std::shared_ptr<REQUESTPlayerCreateRoom> RqCreateRoom;
  std::shared_ptr<REQUESTPlayerJoinCustom> RqPlayerJoinCustom;
  std::shared_ptr<REQUESTPlayerJoinTournament> RqPlayerJoinTournament;
  std::shared_ptr<REQUESTAutoMode> RqAutoMode;
  std::shared_ptr<REQUESTPlayerChooseSong> RqPlayerChooseSong;
  std::shared_ptr<REQUESTPlayerKickout> RqKickOut;
  std::shared_ptr<REQUESTAllAvailableRoom> RqAvailableRoom;
  std::shared_ptr<REQUESTRoomInfo> RqRoomInfo;
};

// Choosing a song and auto mode have a request above but no member here.
struct GeneralResponse : RoomMessage<GeneralResponse> {
  // 0 is also the starting value, so a response that nobody filled in reads the same as one with
  // code 0.
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
  std::string Extra;
  std::shared_ptr<RESPONSELogin> RsLogin;
  std::shared_ptr<RESPONSEPlayerJoinRoom> RsPlayerJoinRoom;
  std::shared_ptr<RESPONSEPlayerLeaveRoom> RsPlayerLeaveRoom;
  std::shared_ptr<RESPONSEPlayerReadySyncToPlay> RsPlaRdSyncToPlay;
  std::shared_ptr<RESPONSEChangeRoomToGameplay> RsChangeRoomToPlay;
  std::shared_ptr<RESPONSEBroadcastBehavior> RsBroadcastBehavior;
  std::shared_ptr<RESPONSEChatInRoom> RsChatInRoom;
  std::shared_ptr<RESPONSEPing> RsPing;
  std::shared_ptr<RESPONSEPlayerCreateRoom> RsCreateRoom;
  std::shared_ptr<RESPONSEPlayerJoinCustom> RsJoinCustom;
  std::shared_ptr<RESPONSEPlayerKickout> RsKickOut;
  std::shared_ptr<RESPONSEAllAvailableRoom> RsAvailableRoom;
  std::shared_ptr<RESPONSERoomInfo> RsRoomInfo;
  std::shared_ptr<RESPONSEPlayerJoinTournament> RsPlayerJoinTournament;
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
