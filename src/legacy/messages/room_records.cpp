/*
 * Ties the members of five room records, and the two values of a chat type, to text names and
 * field numbers. The blocks hold no logic of their own: a pointer to a member says where a value
 * lives, and the name and number beside it say how it is known outside the struct. Names and
 * numbers are literals, so renaming a member or moving a line leaves them as they are, while
 * editing one changes how the record is described. Numbering starts again at 1 in every record.
 * The room record builds on the player and song records, and the chat record on the enum described
 * last.
 */
#include "legacy/messages/room_records.h"

#include "engine/data/describe.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

DESCRIBE(DataSongInfor) {
  field("songId", &DataSongInfor::SongId).Number(1);
  field("songName", &DataSongInfor::SongName).Number(2);
  field("author", &DataSongInfor::Author).Number(3);
  field("isLocal", &DataSongInfor::IsLocal).Number(4);
  field("midFile", &DataSongInfor::MidFile).Number(5);
  field("mp3File", &DataSongInfor::Mp3File).Number(6);
  field("isCrypto", &DataSongInfor::IsCrypto).Number(7);
  field("speedBegin", &DataSongInfor::SpeedBegin).Number(8);
  field("speedIncreaseAfterOneLoop", &DataSongInfor::SpeedIncreaseAfterOneLoop).Number(9);
  // The capital letter sets this name apart from its neighbours. As a literal it is part of the
  // description, so tidying it would change the described name.
  field("SongTrackClip", &DataSongInfor::SongTrackClip).Number(10);
  field("songTrackSpeed", &DataSongInfor::SongTrackSpeed).Number(11);
  field("beginDistanceBySecond", &DataSongInfor::BeginDistanceBySecond).Number(12);
  field("actionPhase", &DataSongInfor::ActionPhase).Number(13);
  field("isChangePitch", &DataSongInfor::IsChangePitch).Number(14);
}

// Several members look alike but are described apart: user_id is 2 and id is 22, user_name is 3
// and name is 23. Filling one of a pair leaves the other empty.
DESCRIBE(DataPlayerInfor) {
  field("sid", &DataPlayerInfor::Sid).Number(1);
  field("user_id", &DataPlayerInfor::UserId).Number(2);
  field("user_name", &DataPlayerInfor::UserName).Number(3);
  field("level", &DataPlayerInfor::Level).Number(4);
  field("crown", &DataPlayerInfor::Crown).Number(5);
  field("coff_exp", &DataPlayerInfor::CoffExp).Number(6);
  field("token", &DataPlayerInfor::Token).Number(7);
  field("is_vip", &DataPlayerInfor::IsVip).Number(8);
  // The whole vector goes under one number; its entries have none of their own.
  field("list_song", &DataPlayerInfor::ListSong).Number(9);
  field("version_client", &DataPlayerInfor::VersionClient).Number(10);
  field("perfect", &DataPlayerInfor::Perfect).Number(11);
  field("good", &DataPlayerInfor::Good).Number(12);
  field("bad", &DataPlayerInfor::Bad).Number(13);
  field("score", &DataPlayerInfor::Score).Number(14);
  field("version", &DataPlayerInfor::Version).Number(15);
  field("game_status", &DataPlayerInfor::GameStatus).Number(16);
  field("need_sync", &DataPlayerInfor::NeedSync).Number(17);
  field("last_update", &DataPlayerInfor::LastUpdate).Number(18);
  field("room_id", &DataPlayerInfor::RoomId).Number(19);
  field("star", &DataPlayerInfor::Star).Number(20);
  field("exp", &DataPlayerInfor::Exp).Number(21);
  field("id", &DataPlayerInfor::Id).Number(22);
  field("name", &DataPlayerInfor::Name).Number(23);
  field("is_ready", &DataPlayerInfor::IsReady).Number(24);
  field("win", &DataPlayerInfor::Win).Number(25);
  field("lose", &DataPlayerInfor::Lose).Number(26);
  field("elo", &DataPlayerInfor::Elo).Number(27);
  field("country", &DataPlayerInfor::Country).Number(28);
}

// Shares names such as perfect, score and star with DataPlayerInfor, but not their numbers:
// perfect is 4 here and 11 there. A number therefore means something only together with its
// record.
DESCRIBE(DataSyncContent) {
  field("time", &DataSyncContent::Time).Number(1);
  field("data", &DataSyncContent::Data).Number(2);
  field("game_status", &DataSyncContent::GameStatus).Number(3);
  field("perfect", &DataSyncContent::Perfect).Number(4);
  field("good", &DataSyncContent::Good).Number(5);
  field("bad", &DataSyncContent::Bad).Number(6);
  field("score", &DataSyncContent::Score).Number(7);
  field("combo", &DataSyncContent::Combo).Number(8);
  field("streak", &DataSyncContent::Streak).Number(9);
  field("star", &DataSyncContent::Star).Number(10);
  // The one map among these records, from a text to a number.
  field("notes", &DataSyncContent::Notes).Number(11);
  field("status", &DataSyncContent::Status).Number(12);
}

DESCRIBE(DataRoomInfor) {
  field("room_id", &DataRoomInfor::RoomId).Number(1);
  field("status", &DataRoomInfor::Status).Number(2);
  field("owner_room_id", &DataRoomInfor::OwnerRoomId).Number(3);
  // Holds complete DataPlayerInfor records, so a change to their description also changes what a
  // room carries.
  field("list_player_view", &DataRoomInfor::ListPlayerView).Number(4);
  field("time_auto_start", &DataRoomInfor::TimeAutoStart).Number(5);
  // Nests a whole DataSongInfor behind a pointer that is null until a song is set.
  field("songData", &DataRoomInfor::SongData).Number(6);
  field("song_theme", &DataRoomInfor::SongTheme).Number(7);
  field("song_type", &DataRoomInfor::SongType).Number(8);
  field("song_speed", &DataRoomInfor::SongSpeed).Number(9);
  field("list_avaible_song", &DataRoomInfor::ListAvaibleSong).Number(10);
  field("room_name", &DataRoomInfor::RoomName).Number(11);
  field("last_update", &DataRoomInfor::LastUpdate).Number(12);
  field("owner_id", &DataRoomInfor::OwnerId).Number(13);
  field("max", &DataRoomInfor::Max).Number(14);
  field("count", &DataRoomInfor::Count).Number(15);
  field("room_type", &DataRoomInfor::RoomType).Number(16);
  field("num_mem_ready", &DataRoomInfor::NumMemReady).Number(17);
  field("unique_id", &DataRoomInfor::UniqueId).Number(18);
  field("auto_mode", &DataRoomInfor::AutoMode).Number(19);
  field("password", &DataRoomInfor::Password).Number(20);
}

DESCRIBE(DataChat) {
  field("type_chat", &DataChat::TypeChat).Number(1);
  field("content", &DataChat::Content).Number(2);
}
// Pairs texts with the enumerators of type_chat. A new enumerator needs a line here to have a
// text.
DESCRIBE_ENUM(DataChat::ChatType) {
  value("CHAT_STRING", DataChat::ChatType::ChatString);
  value("CHAT_EMOTION", DataChat::ChatType::ChatEmotion);
}
