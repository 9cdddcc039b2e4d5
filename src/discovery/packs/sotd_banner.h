#pragma once

#include "cards/song_cover.h"
#include "catalogue/songs/config_song_data_item.h"
#include "ui/lists/item_in_song_list.h"
#include "ui/text/text_orv.h"

namespace Orvane {

// What the last banner showed and did, for a list that shows it once more.
struct SOTDBannerData {
  std::shared_ptr<ConfigSongDataItem> song;
  std::function<void()> BannerPressAction;
};

// Names today's song and unlocks it. What its button does comes from its owner.
class SOTDBanner : public ItemInSongList {
 public:
  SOTDBanner() { type = ItemSongType::SOTDBanner; }

  Ref<SongCover> _loadWebImage, background;
  Ref<TextOrv> _sotdBannerTitle;

  void SetData(const std::shared_ptr<ConfigSongDataItem>& song);
  void SetPressAction(std::function<void()> action);
  void AddPressAction(std::function<void()> action) { _unlockAction.push_back(std::move(action)); }
  void SetActive(bool isShown) { object().SetActive(isShown); }
  void OnUnlockClicked();
  static const SOTDBannerData* Data();  // none once a banner has gone
  void ShowSample();
  void ShowSampleLong();

  void OnDestroyed() override;

 private:
  std::vector<std::function<void()>> _unlockAction;
};

}  // namespace Orvane
