#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/ui/graphic.h"
#include "game.h"

// Components that show what is in a bundle, by a link such as "songlist/cover|piano". What was loaded with
// `cacheInMemory` stays, and the next who asks has it at once.

class LoadABImage : public Component {
 public:
  std::string link;
  bool cacheInMemory = false;
  Ref<Image> img;  // none: that beside it

  void OnFirstFrame() override;
};

class LoadABSprite : public Component {
 public:
  std::string link;
  bool cacheInMemory = false;
  Ref<SpriteRenderer> sprite;  // none: that beside it

  void OnFirstFrame() override;
};

// Puts a copy of a template below itself.
class LoadABGameobject : public Component {
 public:
  std::string link;
  bool cacheInMemory = false;

  void OnFirstFrame() override;
};

// Fetches a whole bundle, so that it is there later.
class LoadABScene : public Component {
 public:
  std::string link;
  bool cacheInMemory = false;

  void StaLoadrt();
};

// A picture that changes, and has a default until it comes. It fades in.
class LoadABImage2 : public Component {
 public:
  std::string link;
  bool cacheInMemory = false, isForcePreventAspect = false;
  Ref<Image> img;  // none: that beside it
  Ref<Sprite> defaultSprite;
  bool isLoadSuccess = false;

  void OnEnabled() override { Load(); }
  // Without a network only what is on the device comes; else all stays as it was.
  void Load();
  void UpdateABLink(std::string_view newLink);  // empty: the default picture, and the link stays
  void ClearLink(bool setDefault);

 private:
  void ShowDefault();
  void Show(const Ref<Sprite>& sprite);
  float alpha_ = -1;  // of the picture when it isn't fading
};

class EmbedAssetBundle : public Component {};
