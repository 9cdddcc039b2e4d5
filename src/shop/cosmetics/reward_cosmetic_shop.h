#pragma once

#include "catalogue/assets/load_web_image.h"
#include "catalogue/config_cosmetics_shop.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// Gives the player something to wear.
class RewardCosmeticShop : public SVView {
 public:
  Ref<TextOrv> titleTxt, congratText;
  Ref<LoadWebImage> iconReward;

  // The gift that waits for this player, or none.
  static ConfigCosmeticsShop::Row Waiting();

  void OnSet(const Any& data) override;
  void OnEquipClicked();
  void ShowSample();
  void ShowSampleBackground();

 private:
  ConfigCosmeticsShop::Row _cosmetic;
};
