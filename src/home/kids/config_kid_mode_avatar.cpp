/*
 * Describes the fields of a child's picture for the config table and hands out the loaded pictures
 * in their order.
 */
#include "home/kids/config_kid_mode_avatar.h"

#include "config/config_manager.h"

DESCRIBE(ConfigKidModeAvatarModel) {
  field("id", &ConfigKidModeAvatarModel::id);
  field("name", &ConfigKidModeAvatarModel::name);
  field("position", &ConfigKidModeAvatarModel::position)
      .ifEmpty.emplace("0");  // g++ 12 takes IfEmpty amiss here
  field("square_cover", &ConfigKidModeAvatarModel::square_cover);
}

// Sorts a copy, so the table keeps its own order. Rows with equal positions stay in table order.
std::vector<ConfigKidModeAvatar::Row> ConfigKidModeAvatar::GetAvatars() const {
  std::vector<Row> avatars = records;
  std::stable_sort(avatars.begin(), avatars.end(),
                   [](const Row& a, const Row& b) { return a->position < b->position; });
  return avatars;
}

std::vector<ConfigKidModeAvatar::Row> KidAvatars() {
  // The table may not be loaded yet; callers then get an empty list.
  const auto table = ConfigManager::Instance()->configKidModeAvatar;
  return table ? table->GetAvatars() : std::vector<ConfigKidModeAvatar::Row>();
}
