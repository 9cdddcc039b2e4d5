/*
 * Names the fields of three older tests for the engine's describe layer and finds a test's
 * settings by id. Each test lists ABModelData as its base, which brings in the id that GetABData
 * compares. ABConfigData holds them by shared pointer, and a null one is passed over.
 */
#include "config/abtest/ab_data_config.h"

#include "engine/data/describe.h"

namespace Ab = Ab_data_config;

DESCRIBE(Ab::ABModelData) {
  field("id", &Ab::ABModelData::id);
}
DESCRIBE(Ab::AB_VocalSongConfig) {
  base<Ab::ABModelData>();
  field("op1_max_loop", &Ab::AB_VocalSongConfig::op1_max_loop);
  field("op2_max_loop", &Ab::AB_VocalSongConfig::op2_max_loop);
  field("op2_speed_add", &Ab::AB_VocalSongConfig::op2_speed_add);
  field("op3_max_loop", &Ab::AB_VocalSongConfig::op3_max_loop);
  field("op3_loop_master_1st", &Ab::AB_VocalSongConfig::op3_loop_master_1st);
  field("op3_loop_master_2nd", &Ab::AB_VocalSongConfig::op3_loop_master_2nd);
  field("op4_loop_speed", &Ab::AB_VocalSongConfig::op4_loop_speed);
  field("op4_end_position", &Ab::AB_VocalSongConfig::op4_end_position);
  field("op4_move_time", &Ab::AB_VocalSongConfig::op4_move_time);
  field("op5_loop_speed", &Ab::AB_VocalSongConfig::op5_loop_speed);
  field("op5_end_position", &Ab::AB_VocalSongConfig::op5_end_position);
  field("op5_move_time", &Ab::AB_VocalSongConfig::op5_move_time);
}
DESCRIBE(Ab::AB_UpdateReviveScreen) {
  base<Ab::ABModelData>();
  field("op0_default", &Ab::AB_UpdateReviveScreen::op0_default);
  field("op1_anim_progress_bar", &Ab::AB_UpdateReviveScreen::op1_anim_progress_bar);
}
DESCRIBE(Ab::AB_Rating) {
  base<Ab::ABModelData>();
  field("minStar", &Ab::AB_Rating::minStar);
}
DESCRIBE(Ab::ABConfigData) {
  field("vocalSong", &Ab::ABConfigData::vocalSong);
  field("reviveScreen", &Ab::ABConfigData::reviveScreen);
  field("ratingFlow", &Ab::ABConfigData::ratingFlow);
}

// Looks in the order vocal song, revive screen, rating, so the earliest wins if two share an id.
// The result shares ownership with this object. ABModelData has no virtual members, so a caller
// who wants the test's own fields must know the type and cast statically.
std::shared_ptr<Ab::ABModelData> Ab::ABConfigData::GetABData(std::string_view id) const {
  // The conversions give the braced list one element type, without which the loop couldn't deduce
  // it.
  for (const std::shared_ptr<ABModelData>& data :
       {std::shared_ptr<ABModelData>(vocalSong), std::shared_ptr<ABModelData>(reviveScreen),
        std::shared_ptr<ABModelData>(ratingFlow)}) {
    if (data && data->id == id) return data;
  }
  return nullptr;
}
