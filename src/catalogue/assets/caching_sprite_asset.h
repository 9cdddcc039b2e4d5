#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"
#include "game.h"

// Sprites that several scenes share, by an identifier or by their own name.
class CachingSpriteAsset {
 public:
  struct SpriteCaching {
    std::string guid;
    Ref<Sprite> sprite;
  };
  std::vector<SpriteCaching> listSprite;

  // The table that ships with the game, or none.
  static const CachingSpriteAsset* Api();
  // None where there is no such table or sprite.
  static Ref<Sprite> GetSprite(const std::string& guid);

 private:
  std::unordered_map<std::string, Ref<Sprite>> map_;
  void BuildMap();
};

// Gives the image beside it a sprite of that table.
class LoadCachingAssetImage : public Component {
 public:
  std::string guid;
  Ref<Image> img;

  void OnFirstFrame() override { RevertSprite(); }
  void RevertSprite();
};
