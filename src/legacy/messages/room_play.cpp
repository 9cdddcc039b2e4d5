/*
 * Gives each record between room and song its table of fields, the one by which MessageCodec reads
 * and writes it. The bytes hold a field's number, never its name, which matters only for JSON.
 */
#include "legacy/messages/room_play.h"

#include "engine/data/describe.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

DESCRIBE(REQUESTPlayerReadySyncToPlay) {
  field("total_node", &REQUESTPlayerReadySyncToPlay::TotalNode).Number(1);
}

DESCRIBE(RESPONSEPlayerReadySyncToPlay) {
  field("result_code", &RESPONSEPlayerReadySyncToPlay::ResultCode).Number(1);
  field("extra", &RESPONSEPlayerReadySyncToPlay::Extra).Number(2);
}

// Without members it still needs a description, because FieldsOf looks the type up and uses the
// result at once.
DESCRIBE(REQUESTChangeRoomToGameplay) {}

DESCRIBE(RESPONSEChangeRoomToGameplay) {
  field("result_code", &RESPONSEChangeRoomToGameplay::ResultCode).Number(1);
  field("extra", &RESPONSEChangeRoomToGameplay::Extra).Number(2);
  field("songData", &RESPONSEChangeRoomToGameplay::SongData).Number(3);
}

DESCRIBE(REQUESTBroadcastBehavior) {
  field("sync_data", &REQUESTBroadcastBehavior::SyncData).Number(1);
}

DESCRIBE(RESPONSEBroadcastBehavior) {}

DESCRIBE(REQUESTPlayerJoinTournament) {
  field("is_fast_mode", &REQUESTPlayerJoinTournament::IsFastMode).Number(1);
}

DESCRIBE(RESPONSEPlayerJoinTournament) {
  field("song", &RESPONSEPlayerJoinTournament::Song).Number(1);
}

DESCRIBE(REQUESTPlayerChooseSong) {
  field("songData", &REQUESTPlayerChooseSong::SongData).Number(1);
}

DESCRIBE(REQUESTAutoMode) {
  field("room_id", &REQUESTAutoMode::RoomId).Number(1);
  // false isn't written, so a missing field 2 reads as false.
  field("auto", &REQUESTAutoMode::Auto).Number(2);
}
