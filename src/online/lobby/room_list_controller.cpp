/*
 * Draws the lobby's list of rooms and turns a tap on a row into a request to enter that room. A
 * list comes in through EventRoomList, which keeps it in roomAvailable, sorts it and hands it to
 * the recycling list; the sort button reorders the same records and draws them again. A row holds
 * a shared pointer to its record and judges it with IsJoinable, as the sorting does, so that
 * order, text and the answer to a tap agree. onJoinRoom has to be set before a list arrives,
 * because rows copy it as they are shown.
 */
#include "online/lobby/room_list_controller.h"

#include "config/text/localization.h"
#include "navigation/scene_manager.h"
#include "online/lobby/join_and_create_controller.h"

using namespace Mutiplayer;

DESCRIBE(RoomListItem) {
  using Item = RoomListItem;
  field("roomID", &Item::roomID).Required();
  field("roomName", &Item::roomName).Required();
  field("status", &Item::status).Required();
  field("redStatus", &Item::redStatus).Required();
  field("IconLock", &Item::IconLock).Required();
  field("lamps", &Item::lamps).Required();
  field("lit", &Item::lit);
  field("dark", &Item::dark);
  method("JoinRoom", &Item::JoinRoom);
}
DESCRIBE(RoomListController) {
  using List = RoomListController;
  field("rooms", &List::rooms).Required();
  field("wattingObj", &List::wattingObj).Required();
  field("nothing", &List::nothing).Required();
  field("lbLog", &List::lbLog).Required();
  field("btnControllerObj", &List::btnControllerObj).Required();
  field("btnRefeshObj", &List::btnRefeshObj).Required();
  field("sortControl", &List::sortControl).Required();
  field("arrowAscending", &List::arrowAscending).Required();
  field("arrowDescending", &List::arrowDescending).Required();
  field("order", &List::order).Required();
  method("SortBtnTap", &List::SortBtnTap);
  method("ShowSample", &List::ShowSample);
  method("ShowSampleLong", &List::ShowSampleLong);
  method("ShowSampleEmpty", &List::ShowSampleEmpty);
}

namespace {

// A locked room carries this mark in its password field and not the password, which is why
// JoinRoom has to ask the player.
constexpr std::string_view kHasPassword = "HAVE_PASS";

// A full room is closed: it opens as somebody leaves.
bool IsWaiting(const RoomServerData& room) {
  return room.RoomStatus() == ROOM_STATUS::OPEN || room.RoomStatus() == ROOM_STATUS::CLOSED;
}

}  // namespace

// Status and seats both count: CLOSED with 3 of 4 seats taken can be joined, OPEN with 4 of 4
// can't, and a RUNNING room can't however empty it is.
bool IsJoinable(const RoomServerData& room) {
  return IsWaiting(room) && room.member_count < room.max_player;
}

// ---- A room

void RoomListItem::ResetUI(const Room& of) {
  room = of;
  const bool canJoin = IsJoinable(*room);
  roomID->SetPlainText(room->unique_id);
  roomName->SetPlainText(room->room_name);
  // A CLOSED room with 4 of 4 reads "RoomIsFull", a RUNNING one with 3 of 4 "RoomIsPlaying".
  status->SetText(canJoin ? "" : Localization::Get(IsWaiting(*room) ? "RoomIsFull" : "RoomIsPlaying"));
  redStatus->alpha = canJoin ? 1 : 0.6f;
  IconLock->SetActive(room->password == kHasPassword);
  // With max_player 4 and member_count 2, lamps 0 and 1 are lit, 2 and 3 dark, and further ones
  // hidden. Rows are reused, so each lamp is set both ways.
  for (int i = 0; i < int(lamps.size()); ++i) {
    lamps[size_t(i)]->object().SetActive(i < room->max_player);
    lamps[size_t(i)]->colour = i < room->member_count ? lit : dark;
  }
}

void RoomListItem::JoinRoom() {
  if (!room) return;
  const auto scenes = Cantrels::SceneManager::Instance();
  if (!IsJoinable(*room))
    return scenes->OpenPopup(Scenes::MessageOnlinePopup, Localization::Get(IsWaiting(*room) ? "432" : "433"));
  if (room->password != kHasPassword) return onJoinRoom(room->unique_id, "");
  // The id is copied, since the row may show another room by the time the password is typed.
  JoinAndCreateController::AskPassword(
      [join = onJoinRoom, id = room->unique_id](const std::string& password) { join(id, password); });
}

// ---- The list

void RoomListController::WaittingForLogin(bool isLoggedIn) {
  wattingObj->SetActive(true);
  for (const auto& part : {nothing, sortControl, btnRefeshObj}) part->SetActive(false);
  rooms->object().SetActive(false);
  btnControllerObj->SetActive(isLoggedIn);
}

void RoomListController::EventRoomList(std::shared_ptr<ListServerRoom> list) {
  // From here on roomAvailable isn't null, so SortStatus and ResetRoomItem use it untested. No
  // answer looks the same as an empty list.
  roomAvailable = list ? std::move(list) : std::make_shared<ListServerRoom>();
  // A new answer puts the joinable rooms in front again, whatever order was chosen before.
  SortStatus(true);
  ResetRoomItem(true);
}

void RoomListController::SortStatus(bool isAscending) {
  isSortAscending = isAscending;
  arrowAscending->SetActive(isAscending);
  arrowDescending->SetActive(!isAscending);
  order->SetText(Localization::Get(isAscending ? "RoomOrderOpen" : "RoomOrderClosed"));
  auto& all = roomAvailable->room_list;
  // Only two groups are formed, and each keeps its inner order. With the rooms of ShowSample, 1001
  // and 1002 can be joined: ascending gives 1001, 1002, 1003, 1004, descending 1003, 1004, 1001,
  // 1002.
  std::stable_partition(all.begin(), all.end(),
                        [isAscending](const auto& room) { return IsJoinable(*room) == isAscending; });
}

void RoomListController::SortBtnTap() {
  if (!roomAvailable) return;
  SortStatus(!isSortAscending);
  ResetRoomItem(false);
}

void RoomListController::ResetRoomItem(bool keepPosition) {
  const auto& all = roomAvailable->room_list;
  wattingObj->SetActive(false);
  btnControllerObj->SetActive(true);
  btnRefeshObj->SetActive(true);
  sortControl->SetActive(!all.empty());
  rooms->object().SetActive(!all.empty());
  nothing->SetActive(all.empty());
  lbLog->SetText(Localization::Get("435"));
  // A room is known by its id and not by its index, because sorting or a new answer moves it to
  // another index.
  rooms->idOf = [this](int index) {
    return std::hash<std::string>()(roomAvailable->room_list[size_t(index)]->unique_id);
  };
  const auto showRoom = [this](int index) {
    SceneObject& row = rooms->Take("RoomListItem");
    RoomListItem& item = *row.Get<RoomListItem>();
    item.onJoinRoom = onJoinRoom;
    item.ResetUI(roomAvailable->room_list[size_t(index)]);
    return &row;
  };
  rooms->Show(int(all.size()), showRoom, keepPosition);
}

void RoomListController::ShowSample() {
  struct Row {
    const char *id, *name, *password;
    int members;
    ROOM_STATUS status;
  };
  constexpr Row kRows[] = {{"1001", "Come in", "", 1, ROOM_STATUS::OPEN},
                           {"1002", "Behind the curtain", "HAVE_PASS", 2, ROOM_STATUS::OPEN},
                           {"1003", "Four at one piano", "", 4, ROOM_STATUS::CLOSED},
                           {"1004", "The long night", "", 3, ROOM_STATUS::RUNNING}};
  const auto list = std::make_shared<ListServerRoom>();
  for (const Row& row : kRows) {
    const auto room = std::make_shared<RoomServerData>();
    room->unique_id = row.id, room->room_name = row.name, room->password = row.password;
    room->member_count = row.members, room->max_player = 4, room->status = int(row.status);
    list->room_list.push_back(room);
  }
  EventRoomList(list);
}
void RoomListController::ShowSampleLong() {
  for (int i = 0; i < 12; ++i) {
    // Needs at least four rooms in the list, as ShowSample leaves them. The record is copied, or
    // the new id and name would change the room that is already listed.
    const auto room = std::make_shared<RoomServerData>(*roomAvailable->room_list[size_t(i % 4)]);
    room->unique_id = std::to_string(1234567 + i);
    room->room_name = "<b>{0}</b> The quiet room at the very end of";
    roomAvailable->room_list.insert(roomAvailable->room_list.begin(), room);
  }
  // Drawn without SortStatus, so the added rooms stay in front.
  ResetRoomItem(false);
}
void RoomListController::ShowSampleEmpty() {
  EventRoomList({});
}
