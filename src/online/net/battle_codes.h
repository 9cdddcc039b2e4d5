/*
 * Holds the numbers that client and server exchange for requests, answers, messages and states.
 * They are fixed by hand, so an entry may move within its enum but must keep its number, and a new
 * one needs a number not yet used.
 */
#pragma once

#include <cstdint>

// What the numbers of the battle's wire mean.
namespace Mutiplayer {

enum class RequestType : int32_t {
  Login = 1,
  RequestRoomList = 2,
  GetRoomInfo = 3,
  KickOut = 4,
  ChooseSong = 5,
  AutoPlay = 6,
  CreateRoom = 7,
  JoinRoom = 8,
  LeaveRoom = 9,
  Chat = 10,
  SyncScore = 11,
  Move2GamePlay = 12,
  Ready2Play = 13,
  JoinQuickMatch = 14,
  PlayerMiss = 15,
  PlayerInfo = 16,
  FetchRoom = 17,
  UpdateProfile = 18,
  ResetSong = 19,
  ReportUser = 20,
  Emoticon = 21,
};

// Zero is Unknow and not Ok, so a code that was never filled in doesn't pass for success.
enum class ResponseType : int32_t {
  Unknow = 0,
  Ok = 1,
  ServerMaintain = 2,
  Room_Not_Exist = 3,
  Room_Playing = 4,
  Room_Full = 5,
  Wrong_Password = 6,
  LogIn_Fail = 7,
};

enum class MessageTypeFromServer : int32_t {
  Unknow = 0,
  OnRoomInfoStatus = 1,
  OnRoomChat = 2,
  OnPlayerWasKicked = 3,
  OnRoomMove2GamePlay = 4,
  OnRoomChangedMode = 5,
  OnRoomUpdateSongInfo = 6,
  OnRoomSyncStatus = 7,
  OnRoomReadyToPlay = 8,
  OnRoomSyncBehavior = 9,
  OnRoomErrorToPlay = 10,
  OnRoomFinish = 11,
  OnServerMaintain = 12,
  OnRoomResetSong = 13,
  OnReported = 14,
  OnRoomEmo = 15,
};

enum class ReasonKickOut : int32_t {
  OwnerKicked = 1,
  TimeOutReady = 2,
  RoomClosed = 3,
  TimeOutSyncScore = 4
};
enum class ROOM_STATUS : int32_t { OPEN = 1, WAIT_SYNC = 2, RUNNING = 3, FINISH = 4, CLOSED = 5 };
enum class ROOM_TYPE : int32_t { NORMAL = 1, RANK = 2 };  // a custom room, a quick match
// WAIT is zero, and ServerPlayerView::ToJsonObject leaves zeros out, so a waiting player is
// written without a status.
enum class PLAYER_VIEW_STATUS : int32_t { WAIT = 0, RUNNING = 1, DIE = 2, OUT_ROOM = 3 };
enum class MutiplayerMode : int32_t { QuickMatch = 0, CustomMatch = 1 };

}  // namespace Mutiplayer
