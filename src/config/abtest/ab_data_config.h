#pragma once

#include <memory>
#include <string>
#include <string_view>

// The settings of three older tests, as the key configDataABTest has them.
namespace Ab_data_config {

struct ABModelData {
  std::string id;
};

struct AB_VocalSongConfig : ABModelData {
  float op1_max_loop = 3;
  float op2_max_loop = 3, op2_speed_add = 0.5f;
  float op3_max_loop = 5, op3_loop_master_1st = 1.75f, op3_loop_master_2nd = 2;
  float op4_loop_speed = 1.25f, op4_end_position = 0.25f, op4_move_time = 10;
  float op5_loop_speed = 2, op5_end_position = 0.25f, op5_move_time = 10;
};
struct AB_UpdateReviveScreen : ABModelData {
  int op0_default = -1, op1_anim_progress_bar = 0;
};
struct AB_Rating : ABModelData {
  int minStar = 4;
};

struct ABConfigData {
  std::shared_ptr<AB_VocalSongConfig> vocalSong;
  std::shared_ptr<AB_UpdateReviveScreen> reviveScreen;
  std::shared_ptr<AB_Rating> ratingFlow;

  // The first of that id, or none.
  std::shared_ptr<ABModelData> GetABData(std::string_view id) const;
};

}  // namespace Ab_data_config
