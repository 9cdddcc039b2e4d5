#pragma once

#include <memory>

#include "catalogue/songs/data_item_song_list.h"

namespace Orvane {

class SOTDBanner;

// Who has played today's song well may keep it for an advert. The banner that says so is a row of a song
// list.
class SOTDOffer {
 public:
  static bool IsThere();                               // for the last song
  static std::shared_ptr<DataItemSongList> MakeRow();  // none when the last song isn't offered
  static void Show(SOTDBanner& banner);
  static void Take();  // an advert for a song was watched, maybe for this one
};

}  // namespace Orvane
