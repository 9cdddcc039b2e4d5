#pragma once

#include <string>
#include <vector>

// Another game of ours, for the place of an ad among songs.
struct CrossPromotionModel {
  std::string crossname;  // also the preference that notes that the player has opened it
  std::string title, textbtn, subtitle, socialcontext;  // all but the title are keys of texts
  bool enableinandroid = false, enableinios = false;
  std::string iconURL, appstoreURL, googleplayURL;
};

// Those games, and which of them is shown now. None without a name.
struct NativeAdConfig {
  CrossPromotionModel crossdefault, currentcross;
  std::vector<CrossPromotionModel> data;

  // Notes that the shown one was opened, and goes on to any that wasn't.
  void ResetAndRandomNewCross();
};
