/*
 * Defines the announcements a server pushes into a room and GeneralEmitFromServer, which carries
 * them. A filled pointer in the envelope is written under that announcement's own number; the
 * reader fills the matching pointer, and which of them isn't null tells what has arrived. Clone
 * parts the records inside, while assignment shares them.
 */
#pragma once

#include "legacy/messages/room_records.h"

// What the server tells a room unasked, and the envelope in which it travels.
namespace Orvane::server::protobuf::ZQ::Dataclass {

struct ANNOUCERoomJoinStatus : RoomMessage<ANNOUCERoomJoinStatus> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  // Both are 0 when the bytes leave them out, so a sent 0 looks the same as none.
  int32_t Type = 0, ResultCode = 0;
  std::string RoomId;
};

struct ANNOUCERoomMoveToGameplay : RoomMessage<ANNOUCERoomMoveToGameplay> {
  std::string Extra;
  std::shared_ptr<DataSongInfor> SongData;
  std::string RoomId;
};

struct ANNOUCERoomSyncStatus : RoomMessage<ANNOUCERoomSyncStatus> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t ResultCode = 0;
  // In JSON this comes out as text, being 64 bits wide.
  int64_t TimeServer = 0;
  std::string RoomId;
};

struct ANNOUCERoomErrorToPlay : RoomMessage<ANNOUCERoomErrorToPlay> {
  std::string Extra;
  int32_t ResultCode = 0;
  std::string RoomId;
};

struct ANNOUCERoomReadyToPlay : RoomMessage<ANNOUCERoomReadyToPlay> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
  std::string RoomId;
};

struct ANNOUCERoomFinish : RoomMessage<ANNOUCERoomFinish> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t ResultCode = 0;
  std::string RoomId;
};

struct ANNOUCESyncBehaviorToRoom : RoomMessage<ANNOUCESyncBehaviorToRoom> {
  int32_t ResultCode = 0;
  int64_t TimeServer = 0;
  // A null in here is written as an empty record, which keeps the count, and reads back as a
  // player with defaults.
  std::vector<std::shared_ptr<DataPlayerInfor>> NewSyncData;
  std::string RoomId;
};

struct ANNOUCERoomChat : RoomMessage<ANNOUCERoomChat> {
  int32_t ResultCode = 0;
  std::string UserChatSid, Content, RoomId, Sid, UserId, UserName;
};

struct ANNOUCEKickout : RoomMessage<ANNOUCEKickout> {
  int32_t ResultCode = 0;
  std::string Extra, RoomId;
};

struct ANNOUCEPickedTournament : RoomMessage<ANNOUCEPickedTournament> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t Type = 0, ResultCode = 0;
  std::string RoomId;
};

struct ANNOUCESetAutoMode : RoomMessage<ANNOUCESetAutoMode> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t Type = 0, ResultCode = 0;
  std::string RoomId;
};

struct ANNOUCEUpdateRoomInfo : RoomMessage<ANNOUCEUpdateRoomInfo> {
  std::string Extra;
  std::shared_ptr<DataRoomInfor> Room;
  int32_t Type = 0, ResultCode = 0;
  std::string RoomId;
};

// Nothing limits it to one announcement: each pointer that isn't null is written, so a reader
// should test them all. Read into a fresh envelope, since reading adds to what is there and a
// pointer from before would stay set.
struct GeneralEmitFromServer : RoomMessage<GeneralEmitFromServer> {
  std::shared_ptr<ANNOUCERoomJoinStatus> AnRoomJoinStatus;
  std::shared_ptr<ANNOUCERoomMoveToGameplay> AnRoomMoveToGplay;
  std::shared_ptr<ANNOUCERoomErrorToPlay> AnRoomErrorToPlay;
  std::shared_ptr<ANNOUCERoomSyncStatus> AnRoomSyncStatus;
  std::shared_ptr<ANNOUCERoomReadyToPlay> AnRoomReadyToPlay;
  std::shared_ptr<ANNOUCERoomFinish> AnRoomFinish;
  std::shared_ptr<ANNOUCESyncBehaviorToRoom> AnSyncBehaviorRoom;
  std::shared_ptr<ANNOUCERoomChat> AnSyncRoomChat;
  std::shared_ptr<ANNOUCEKickout> AnKickout;
  std::shared_ptr<ANNOUCEPickedTournament> AnPickedTournament;
  std::shared_ptr<ANNOUCESetAutoMode> AnSetAutoMode;
  std::shared_ptr<ANNOUCEUpdateRoomInfo> AnUpdateRoomInfo;
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
