#pragma once

#include <memory>

#include "cards/price_tag.h"
#include "catalogue/assets/load_web_image.h"
#include "ui/text/move_text_box.h"

class ConfigSongPackItem;

// Offers an album over the field, once it was tried.
class TrialContent : public Component {
 public:
  Ref<MoveTextBox> lbName, lbDes;
  Ref<PriceTag> lbPriceDiamond;
  Ref<LoadWebImage> trialImage;
  std::shared_ptr<ConfigSongPackItem> dataPack;

  void ShowTrialStep(std::shared_ptr<ConfigSongPackItem> pack);
  virtual void InitUI();
  bool HasSold() const;  // its album is the player's
  void ShowSample();
  void ShowSampleLong();
};

class TrialThemesContent : public TrialContent {
 public:
  void InitUI() override;
};
