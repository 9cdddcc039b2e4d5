#pragma once

#include <memory>
#include <string>

class ConfigSongPackItem;

// The one way to buy an album for diamonds. Who can't pay is led to the shop. Whether the player has it then.
bool BuyAlbum(const std::shared_ptr<ConfigSongPackItem>& album, const std::string& source);
