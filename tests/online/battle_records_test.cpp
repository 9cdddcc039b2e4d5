/*
 * Checks how records of players, rooms and songs are read from the server's JSON and written back.
 * A record is filled by AppendJsonObject, which merges a message into what is already known, so
 * several tests send more than one message to the same object. Texts and numbers from outside are
 * filtered or limited on their way in, and ToSong turns a sent song into one the game can play.
 */
#include "online/net/battle_records.h"

#include <gtest/gtest.h>

#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"

using namespace Mutiplayer;

namespace {

Json Read(std::string_view text) {
  return Json::Parse(text).value;
}

// Lists the players in the room's own order, so a comparison covers the sorting as well as the
// scores.
std::string Players(const RoomServerData& room) {
  std::string all;
  for (const auto& player : room.list_player_view)
    all += player->sid + ":" + std::to_string(player->score) + " ";
  return all;
}

// Fractions are cut towards zero: 1.9 becomes 1 and -7.9 becomes -7. A number sent for user_id
// leaves the old text, and result_code is read but not written back. A song differs from a player
// here, since even an untouched one writes 17 fields.
TEST(BattleRecords, SendOnlyWhatIsSet) {
  ServerPlayerView player;
  player.type = 1;
  player.user_id = "UserId_5";
  EXPECT_EQ(player.ToJsonObject().Dump(), R"({"type":1,"user_id":"UserId_5"})");
  player.AppendJsonObject(Read(R"({"result_code":1.9,"elo":-7.9,"user_id":5,"rank":2,"maxReport":9})"));
  EXPECT_EQ(player.result_code, 1);
  EXPECT_EQ(player.ToJsonObject().Dump(), R"({"type":1,"user_id":"UserId_5","elo":-7})");
  EXPECT_EQ(DataSongInfor().ToJsonObject().size(), 17u);
}

// Players are sorted by rank, and equal ranks keep their order: a and c both have 2, so a stays
// before c even when a later message names c first.
TEST(BattleRecords, ARoomTakesWhatComesAndKeepsTheRest) {
  RoomServerData room;
  room.AppendJsonObject(Read(R"({"unique_id":"1001","list_player_view":[
      {"sid":"a","rank":2,"score":5},{"sid":"b","rank":1,"score":7},{"sid":"c","rank":2,"score":9}]})"));
  EXPECT_EQ(Players(room), "b:7 a:5 c:9 ");
  const auto known = room.GetPlayer("a");

  // As many as before, one of them new: the one who left is gone, and scores that weren't sent stay.
  room.AppendJsonObject(
      Read(R"({"list_player_view":[{"sid":"d","rank":3},{"sid":"c"},{"sid":"a","score":6}]})"));
  EXPECT_EQ(Players(room), "a:6 c:9 d:0 ");
  // It is the same object, not an equal one, so whoever holds a player sees later changes.
  EXPECT_EQ(room.GetPlayer("a"), known);
  // An object in place of the list and a list in place of the song are ignored, while auto_mode
  // from the same message still counts.
  room.AppendJsonObject(Read(R"({"auto_mode":true,"list_player_view":{},"songData":[]})"));
  EXPECT_EQ(Players(room), "a:6 c:9 d:0 ");
  EXPECT_EQ(room.unique_id, "1001");
  EXPECT_TRUE(room.auto_mode);
}

TEST(BattleRecords, TrustNobodysTexts) {
  struct Case {
    std::string_view sent;
    std::string ServerPlayerView::*member;
    std::string read;
  };
  // Ids, countries and avatar types with unexpected characters become empty. Names lose control
  // characters, and long ones are cut between whole characters, é being two bytes in UTF-8.
  const Case cases[] = {
      {R"({"user_id":"../../etc"})", &ServerPlayerView::user_id, ""},
      {R"({"user_id":"UserId_-1"})", &ServerPlayerView::user_id, "UserId_-1"},
      {R"({"country":"v/n"})", &ServerPlayerView::country, ""},
      {R"({"avatarType":"Epic 1"})", &ServerPlayerView::avatarType, ""},
      {R"({"user_name":"Für\u0007 \u0085Élise"})", &ServerPlayerView::user_name, "Für Élise"},
      {R"({"user_name":"éééééééééééééééééééééééééééééééééééééééééé"})", &ServerPlayerView::user_name,
       "éééééééééééééééééééééééééééééééééééééééé"},
  };
  for (const Case& one : cases) {
    ServerPlayerView player;
    player.AppendJsonObject(Read(one.sent));
    EXPECT_EQ(player.*one.member, one.read) << one.sent;
  }
  // An address of a refused kind costs the room the whole song, not just the file; an empty
  // address is accepted.
  for (const auto& [address, isSong] : std::map<std::string, bool>{{"https://a.test/x.mid", true},
                                                                   {"jar:songs/x.mid", true},
                                                                   {"", true},
                                                                   {"file:///etc/passwd", false}}) {
    RoomServerData room;
    room.AppendJsonObject(Json::Object({{"songData", Json::Object({{"songId", 3}, {"midFile", address}})}}));
    EXPECT_EQ(room.songData != nullptr, isSong) << address;
  }
}

// Values out of range move to the nearest limit: a speed of 0 becomes 1, a distance of 1e9 becomes
// 6000, and the -1 within the track speeds becomes 1.
TEST(BattleRecords, KeepSpeedsWithinWhatSongsHave) {
  TestApp app;
  DataSongInfor sent;
  sent.AppendJsonObject(
      Read(R"({"songId":7,"speedBegin":0,"beginDistanceBySecond":1e9,"songTrackSpeed":"-1;1;1"})"));
  const auto song = sent.ToSong();
  EXPECT_EQ(song->gameSpeedBegin, 1);
  EXPECT_EQ(song->beginDistanceBySecond, 6000);
  EXPECT_EQ(song->str_SongSpeed, "1;1;1");
}

}  // namespace
