#pragma once

#include <memory>
#include <string>
#include <vector>

#include "catalogue/songs/data_item_song_list.h"

// The rows of the home's feed for one of its filters, from the song table: today's song in its place, banners
// and ads between the songs. A row may be empty; songs learn their places.
using FeedRows = std::vector<std::shared_ptr<DataItemSongList>>;
FeedRows MakeFeedRows(const std::string& filter);
