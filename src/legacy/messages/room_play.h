/*
 * Holds the data exchanged from getting ready in a room to the change into play, as plain records
 * that RoomMessage can copy, merge, read and write. Song and behaviour data hang on shared
 * pointers, so plain assignment shares them and Clone parts them.
 */
#pragma once

#include "legacy/messages/room_records.h"

// From a room to its song, and what goes to the others meanwhile.
namespace Orvane::server::protobuf::ZQ::Dataclass {

struct REQUESTPlayerReadySyncToPlay : RoomMessage<REQUESTPlayerReadySyncToPlay> {
  int32_t TotalNode = 0;
};

struct RESPONSEPlayerReadySyncToPlay : RoomMessage<RESPONSEPlayerReadySyncToPlay> {
  int32_t ResultCode = 0;
  std::string Extra;
};

struct REQUESTChangeRoomToGameplay : RoomMessage<REQUESTChangeRoomToGameplay> {};

struct RESPONSEChangeRoomToGameplay : RoomMessage<RESPONSEChangeRoomToGameplay> {
  int32_t ResultCode = 0;
  std::string Extra;
  // Check for null before use: it stays null if the bytes bring no song.
  std::shared_ptr<DataSongInfor> SongData;
};

struct REQUESTBroadcastBehavior : RoomMessage<REQUESTBroadcastBehavior> {
  std::shared_ptr<DataSyncContent> SyncData;
};

// Has no members, so it's written as zero bytes.
struct RESPONSEBroadcastBehavior : RoomMessage<RESPONSEBroadcastBehavior> {};

struct REQUESTPlayerJoinTournament : RoomMessage<REQUESTPlayerJoinTournament> {
  bool IsFastMode = false;
};

struct RESPONSEPlayerJoinTournament : RoomMessage<RESPONSEPlayerJoinTournament> {
  std::shared_ptr<DataSongInfor> Song;
};

struct REQUESTPlayerChooseSong : RoomMessage<REQUESTPlayerChooseSong> {
  std::shared_ptr<DataSongInfor> SongData;
};

struct REQUESTAutoMode : RoomMessage<REQUESTAutoMode> {
  std::string RoomId;
  bool Auto = false;
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
