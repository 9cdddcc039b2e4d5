#pragma once

#include "catalogue/assets/load_web_image.h"
#include "engine/draw/sprite_renderer.h"
#include "online/net/battle_records.h"

// A small number of pictures in the world, from the left.
class RenderSpriteNumber : public Component {
  DESCRIBED;

 public:
  void RenderNumber(int number);  // beyond its range the one before stays
  void OnEnabled() override { RenderNumber(0); }

 private:
  std::vector<Ref<Sprite>> phase_1;  // 0 to 9
  std::vector<Ref<SpriteRenderer>> mainRendr;
  int maxVal = 9999;
  bool alignCenter = false;
  float characterSize = 0.32f;
};

// A player of a match as pictures of the world: for a field that has no interface over it.
class PlayerItemViewInGame : public Component {
  DESCRIBED;

 public:
  using Player = std::shared_ptr<Mutiplayer::ServerPlayerView>;
  const Player& M_player() const { return m_player; }

  void Refresh(const std::string& ownSid, const Player& player);
  void SetAvatar(const Ref<Sprite>& picture, bool resizes);

  void ShowSample();

 private:
  void UpdateStatus(const Mutiplayer::ServerPlayerView& player);
  void FetchAvatar(const std::string& userId);

  Ref<SceneObject> die, rankObj, medalTrans, tfAvatar;
  Ref<SpriteRenderer> avatarSpriter, frameSprite, medalSprite;
  Ref<Sprite> defaultAvatarMe, defaultAvatarOther;
  Ref<RenderSpriteNumber> scoreNum, rankNum;
  Vec3 sizeAvatar{1, 1, 1};
  Player m_player;
  int cacheStatus = INT_MIN;
};
