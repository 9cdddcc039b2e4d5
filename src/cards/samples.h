#pragma once

#include <memory>
#include <vector>

class ConfigSongDataItem;
class ConfigSongPackItem;

// What the shop's screens show of themselves: songs and albums with short names and long ones, in three
// scripts.
namespace shop_samples {

std::vector<std::shared_ptr<ConfigSongDataItem>> Songs();
std::vector<std::shared_ptr<ConfigSongPackItem>> Albums();

}  // namespace shop_samples
