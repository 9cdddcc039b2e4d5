#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "online/net/battle_records.h"
#include "ui/text/text_orv.h"

// Whether somebody can still go in.
bool IsJoinable(const Mutiplayer::RoomServerData& room);

// A room in the list. Its lamps are lit for those who are there.
class RoomListItem : public Component {
 public:
  using Room = std::shared_ptr<Mutiplayer::RoomServerData>;

  Ref<TextOrv> roomID, roomName, status;
  Ref<CanvasGroup> redStatus;  // dims what nobody can join
  Ref<SceneObject> IconLock;
  std::vector<Ref<Image>> lamps;
  Colour lit, dark;  // of a lamp
  // With the room's number and password, which is empty for one without.
  std::function<void(const std::string& id, const std::string& password)> onJoinRoom;

  void ResetUI(const Room& room);
  void JoinRoom();

 private:
  Room room;
};

// The rooms of the server, those that can be joined first.
class RoomListController : public Component {
 public:
  Ref<RecyclingList> rooms;
  Ref<SceneObject> wattingObj, nothing;  // in place of the list
  Ref<TextOrv> lbLog;                    // that there is none
  Ref<SceneObject> btnControllerObj;     // the ways into a room
  Ref<SceneObject> btnRefeshObj, sortControl;
  Ref<SceneObject> arrowAscending, arrowDescending;
  Ref<TextOrv> order;
  decltype(RoomListItem::onJoinRoom) onJoinRoom;

  void WaittingForLogin(bool isLoggedIn);
  void EventRoomList(std::shared_ptr<Mutiplayer::ListServerRoom> list);  // none: there is no answer
  void SortBtnTap();

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();

 private:
  void SortStatus(bool isAscending);
  void ResetRoomItem(bool keepPosition);

  std::shared_ptr<Mutiplayer::ListServerRoom> roomAvailable;
  bool isSortAscending = true;
};
