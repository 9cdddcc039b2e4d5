/*
 * Carries the fields of lobby requests and their answers, with no behaviour of its own. Each
 * record gets copying, merging, reading, writing and printing from RoomMessage, which works
 * through the record's description. A member at its default is left out of the bytes, and a reader
 * that misses it keeps the default, so zero, false and empty text all mean not given.
 */
#pragma once

#include "legacy/messages/room_records.h"

// The way into a room: login, the list of rooms, chat. What a request asks for is answered by the RESPONSE of
// its name.
namespace Orvane::server::protobuf::ZQ::Dataclass {

// RoomMessage casts itself to its template argument, so each record has to name itself there.
struct REQUESTLogin : RoomMessage<REQUESTLogin> {
  std::string UserId, UserName;
  int32_t Level = 0, Crown = 0, Win = 0, Lose = 0, IsVip = 0, Elo = 0;
  std::string Country;
};

struct RESPONSELogin : RoomMessage<RESPONSELogin> {
  std::string Sid, UserId, UserName;
};

struct REQUESTPlayerJoinRoom : RoomMessage<REQUESTPlayerJoinRoom> {
  bool IsFastMode = false;
};

struct RESPONSEPlayerJoinRoom : RoomMessage<RESPONSEPlayerJoinRoom> {
  // Null stands for no room and writes nothing, while an empty room is still written, with length
  // 0.
  std::shared_ptr<DataRoomInfor> Room;
};

struct REQUESTChatInRoom : RoomMessage<REQUESTChatInRoom> {
  std::string Content;
};

struct RESPONSEChatInRoom : RoomMessage<RESPONSEChatInRoom> {
  int32_t ResultCode = 0;
  std::string Extra;
};

struct REQUESTPing : RoomMessage<REQUESTPing> {};

struct RESPONSEPing : RoomMessage<RESPONSEPing> {
  int64_t TimeServer = 0;
};

struct REQUESTPlayerLeaveRoom : RoomMessage<REQUESTPlayerLeaveRoom> {};

struct RESPONSEPlayerLeaveRoom : RoomMessage<RESPONSEPlayerLeaveRoom> {
  int32_t ResultCode = 0;
  std::string Extra;
};

struct REQUESTPlayerCreateRoom : RoomMessage<REQUESTPlayerCreateRoom> {
  // ToString hides a text only if its description spells the field password.
  std::string RoomName, Password;
};

struct RESPONSEPlayerCreateRoom : RoomMessage<RESPONSEPlayerCreateRoom> {
  std::shared_ptr<DataRoomInfor> Room;
  int32_t ResultCode = 0;
  std::string Extra;
};

struct REQUESTPlayerJoinCustom : RoomMessage<REQUESTPlayerJoinCustom> {
  int32_t UniqueId = 0;
  std::string Password;
};

struct RESPONSEPlayerJoinCustom : RoomMessage<RESPONSEPlayerJoinCustom> {
  std::shared_ptr<DataRoomInfor> Room;
  std::string Extra;
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
  std::string RoomId;
};

struct REQUESTPlayerKickout : RoomMessage<REQUESTPlayerKickout> {
  std::string PlayerKickSid;
};

struct RESPONSEPlayerKickout : RoomMessage<RESPONSEPlayerKickout> {
  int32_t ResultCode = 0;
  std::string Extra;
};

struct REQUESTRoomInfo : RoomMessage<REQUESTRoomInfo> {
  std::string RoomId;
};

struct RESPONSERoomInfo : RoomMessage<RESPONSERoomInfo> {
  std::shared_ptr<DataRoomInfor> Room;
  std::string Extra;
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
};

// With no members it takes zero bytes, which Parser accepts.
struct REQUESTAllAvailableRoom : RoomMessage<REQUESTAllAvailableRoom> {};

struct RESPONSEAllAvailableRoom : RoomMessage<RESPONSEAllAvailableRoom> {
  std::string Extra;
  // Merging another answer appends its rooms here, duplicates included.
  std::vector<std::shared_ptr<DataRoomInfor>> ListRoom;
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
