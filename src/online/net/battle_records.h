#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"
#include "online/net/battle_codes.h"

class ConfigSongDataItem;

// What travels between the game and the battle server. The members' names are keys of the wire, and reading
// changes only what comes. Other players' texts are checked here, once: an id has letters, digits, "_" and
// "-", or it is empty; a name has no control characters and at most 40 letters.
namespace Mutiplayer {

// A text that somebody typed, without control characters: it breaks no line.
std::string OnOneLine(std::string_view typed);

struct IBaseRequest {
  int type = 0;  // a RequestType
  virtual engine::Json ToJsonObject() const = 0;

 protected:
  ~IBaseRequest() = default;
};

struct IBaseResponse {
  int result_code = 0;  // a ResponseType
  virtual void AppendJsonObject(const engine::Json& object) = 0;

 protected:
  ~IBaseResponse() = default;
};

// A request that says nothing more.
struct DefaultRequest final : IBaseRequest {
  explicit DefaultRequest(RequestType of) { type = int(of); }
  engine::Json ToJsonObject() const override;
};

struct ServerPlayerView final : IBaseRequest, IBaseResponse {
  std::string sid;      // of this login; unique on the server
  std::string user_id;  // of the account, or one made up for a guest
  std::string user_name;
  int score = 0;
  int status = 0;  // a PLAYER_VIEW_STATUS
  std::string room_id;
  int win = 0, lose = 0;
  int crown = 0, level = 0;
  int elo = 0;
  std::string country;  // in lower case
  int rank = 0;         // the place in the room
  int battleRank = 0;   // the latest one in the battle's season
  std::string avatarType, avatarFrameType, avatarFrameSubType;
  std::string device_id;
  int maxReport = 0;
  int version = 0;
  int banTime = 0;          // seconds without a word in the chat
  bool isReported = false;  // by who plays here; it stays here

  // Only what is set.
  engine::Json ToJsonObject() const override;
  void AppendJsonObject(const engine::Json& object) override;
};

// The song of a room, as its host chose it.
struct DataSongInfor final : IBaseRequest, IBaseResponse {
  int songId = 0;
  std::string qrdId, songName, author;
  std::string midFile, mp3File, previewFile;
  int forceUseS3 = 0;
  float speedBegin = 0, speedIncreaseAfterOneLoop = 0;
  std::string songTrackClip, songTrackSpeed;
  float beginDistanceBySecond = 0;
  std::string actionPhase;  // a theme
  int isChangePitch = 0;
  std::string musicMidi;
  float noteVal = 0;

  DataSongInfor() = default;
  explicit DataSongInfor(const ConfigSongDataItem& song);
  // A row of its own, with what the room knows of it. Its files are those of the catalogue; where that
  // doesn't know the song, they are the room's, and have kBorrowed as their version.
  std::shared_ptr<ConfigSongDataItem> ToSong() const;
  static constexpr float kBorrowed = 999999;
  // Files that another player named are nobody's after the match.
  static void ForgetFiles(const ConfigSongDataItem& song);

  // Everything, set or not.
  engine::Json ToJsonObject() const override;
  void AppendJsonObject(const engine::Json& object) override;
  // Whether its files come from the web or the game itself.
  bool IsSafe() const;
};

struct RoomServerData final : IBaseResponse {
  std::string unique_id, room_name;
  int max_player = 0, member_count = 0;
  int status = 0;     // a ROOM_STATUS
  int room_type = 0;  // a ROOM_TYPE
  std::string owner;  // the host's sid
  std::string password;
  int time_to_start = 0;  // seconds, in auto mode, from when they were told
  bool auto_mode = false;
  std::vector<std::shared_ptr<ServerPlayerView>> list_player_view;  // by rank
  std::shared_ptr<DataSongInfor> songData;                          // or none

  // Players who are known stay the same objects. Who isn't in a list that comes is gone.
  void AppendJsonObject(const engine::Json& object) override;
  engine::Json ToJsonObject() const;  // for logs: without its password
  std::shared_ptr<ServerPlayerView> GetPlayer(std::string_view sid) const;
  ROOM_TYPE RoomType() const { return ROOM_TYPE(room_type); }
  ROOM_STATUS RoomStatus() const { return ROOM_STATUS(status); }
  double SecondsToStart() const;  // what is left of them, at least 0

 private:
  void TakePlayers(const std::vector<engine::Json>& players);
  double startToldAt_ = 0;  // in real time
};

struct ListServerRoom final : IBaseResponse {
  std::vector<std::shared_ptr<RoomServerData>> room_list;
  void AppendJsonObject(const engine::Json& object) override;
};

}  // namespace Mutiplayer
