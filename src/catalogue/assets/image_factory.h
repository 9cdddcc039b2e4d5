#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "engine/draw/sprite.h"

// The sprites that screens made of downloaded pictures, each once, under a key of their choice: the picture's
// address, or a song's content id. Above the limit those go that nobody has shown for the longest time.
class ImageFactory : public MonoSingleton<ImageFactory> {
 public:
  static bool Contains(const std::string& key);
  static Ref<Sprite> GetWithoutCheck(const std::string& key);  // it is there
  // That of the key, else one made of the texture.
  static Ref<Sprite> TryGetSprite(const std::string& key, Texture& texture);
  static Ref<Sprite> CreateWithoutCheck(const std::string& key, Texture& texture);  // it isn't there yet
  static Ref<Sprite> CreateSprite(Texture& texture);                                // isn't kept

  // One card fetches a song's cover, the others wait for it.
  static bool IsLoadingQrdCover(const std::string& qrdId);
  static void AddToLoadingQrd(const std::string& qrdId);
  static void AddLoadingCallback(const std::string& qrdId, std::function<void()> callback);
  static void RemoveLoadingQrd(const std::string& qrdId);  // calls them

  // At the end of a game: lets go of all sprites when they are too many for the device's memory. What a
  // screen still shows stays.
  static void FlushMemory();
  static void ClearTextureData();
  static int Count();

  int limitFlush = 435;                    // sprites
  std::vector<Ref<Sprite>> rewardSprites;  // by kind of reward, from 1

  void OnCreated() override;
};
