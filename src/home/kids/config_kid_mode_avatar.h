#pragma once

#include <string>
#include <vector>

#include "config/tables/data_table.h"

struct ConfigKidModeAvatarModel {
  int id = 0;
  std::string name;
  int position = 0;
  std::string square_cover;  // the picture's address
};

// The pictures from which a child chooses its own.
class ConfigKidModeAvatar : public GConfigDataTable<ConfigKidModeAvatarModel> {
 public:
  ConfigKidModeAvatar() : GConfigDataTable("ConfigKidModeAvatars") {}
  std::vector<Row> GetAvatars() const;  // by position
};

// Those that are loaded, by position; none while there is no table.
std::vector<ConfigKidModeAvatar::Row> KidAvatars();
