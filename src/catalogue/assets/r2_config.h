#pragma once

#include <string>

#include "game.h"

// Where assets are asked for that are named by a path alone. Addresses end with "/".
struct R2_CustomURL {
  std::string localPath;  // inside the player's folder
  std::string webPath;
  std::string assetBundlePath;
};

struct R2_Config {
  // That load at once; from the web as many bundles, and as many others. Below 1: ten more in each frame.
  int maxLoaders = 5;
  float manifestTimeOut = 3;  // seconds for the list of bundles
  R2_CustomURL urlConfig;
};

// Stands in a scene and sets up the asset requests. Addresses that it leaves out are settings of the game;
// testers may put another one in place of the bundles'.
class Resource2Config : public Component {
 public:
  R2_Config Config;
  void OnCreated() override;
};
