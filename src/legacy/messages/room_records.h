/*
 * Declares five plain records that derive from RoomMessage, each passing itself as the template
 * argument so that the base knows the concrete type. Numbers, flags and the chat type have
 * defaults, so a fresh record holds zeros, false, empty texts and lists, and null pointers. Four
 * of the records hold plain values; the room refers to its players and its song through shared
 * pointers.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "legacy/messages/room_message.h"

// A song, a player, a player's state in play, a room and a line of its chat: what the other room messages
// carry.
namespace Orvane::server::protobuf::ZQ::Dataclass {

struct DataSongInfor : RoomMessage<DataSongInfor> {
  std::string SongId, SongName, Author;
  // A number rather than a bool, like IsCrypto and IsChangePitch; IsVip in the player record is a
  // true bool.
  int32_t IsLocal = 0;
  std::string MidFile, Mp3File;
  int32_t IsCrypto = 0;
  float SpeedBegin = 0, SpeedIncreaseAfterOneLoop = 0;
  // Four texts, even the distance, whereas the speeds above are floats.
  std::string SongTrackClip, SongTrackSpeed, BeginDistanceBySecond, ActionPhase;
  int32_t IsChangePitch = 0;
};

struct DataPlayerInfor : RoomMessage<DataPlayerInfor> {
  std::string Sid, UserId, UserName;
  int32_t Level = 0, Crown = 0;
  float CoffExp = 0;
  std::string Token;
  bool IsVip = false;
  std::vector<int32_t> ListSong;
  int32_t VersionClient = 0, Perfect = 0, Good = 0, Bad = 0, Score = 0, Version = 0, GameStatus = 0;
  bool NeedSync = false;
  int64_t LastUpdate = 0;
  std::string RoomId;
  int32_t Star = 0, Exp = 0;
  std::string Id, Name;
  bool IsReady = false;
  int32_t Win = 0, Lose = 0, Elo = 0;
  std::string Country;
};

struct DataSyncContent : RoomMessage<DataSyncContent> {
  int32_t Time = 0, Data = 0, GameStatus = 0, Perfect = 0, Good = 0, Bad = 0, Score = 0, Combo = 0,
          Streak = 0, Star = 0;
  // Keys are unique and kept in sorted order, so the order of insertion is lost.
  std::map<std::string, int32_t> Notes;
  int32_t Status = 0;
};

struct DataRoomInfor : RoomMessage<DataRoomInfor> {
  std::string RoomId;
  int32_t Status = 0;
  std::string OwnerRoomId;
  // Copying a room copies the pointers, so both copies then refer to the same players.
  std::vector<std::shared_ptr<DataPlayerInfor>> ListPlayerView;
  int32_t TimeAutoStart = 0;
  // Null until a song is set, so test it before reading.
  std::shared_ptr<DataSongInfor> SongData;
  int32_t SongTheme = 0, SongType = 0, SongSpeed = 0;
  std::vector<int32_t> ListAvaibleSong;
  std::string RoomName;
  int64_t LastUpdate = 0;
  std::string OwnerId;
  int32_t Max = 0, Count = 0, RoomType = 0, NumMemReady = 0, UniqueId = 0;
  bool AutoMode = false;
  std::string Password;
};

struct DataChat : RoomMessage<DataChat> {
  // Without explicit values ChatString is 0 and ChatEmotion is 1; inserting one before them would
  // shift these numbers.
  enum class ChatType : int32_t { ChatString, ChatEmotion };
  ChatType TypeChat = ChatType::ChatString;
  std::string Content;
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
