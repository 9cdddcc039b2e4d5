#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "gameplay/tiles/tile_base.h"
#include "rankings/songs/ranking_tables.h"

// The next score to beat, above the field.
class ProgressScoreInGame : public Component {
  DESCRIBED;

 public:
  const std::string& currId() const { return currId_; }
  void Init(const std::string& id, const std::string& name, int score);
  void AddAvatar(Ref<Sprite> picture);

 private:
  Ref<SpriteRenderer> avatar;
  Ref<TextRenderer> lbName, lbScore;
  std::string currId_;
};

// The player's friends in the present song by the score that counts now, the lowest first.
std::vector<InfoPlayerInSong> FriendsInSong();

// Marks the tiles on which others' best scores, or the player's own, are about to be reached.
class ProgessFriendPointInTile : public Component {
  DESCRIBED;

 public:
  static constexpr int MIN_SCORE_TO_SHOW = 100, SCORE_FOR_ADD_TO_NOTE = 30;

  // By score, the lowest first; none: the player's friends in the song.
  std::vector<InfoPlayerInSong> listPlayer;

  void OnInitFriendCtrl();
  void OnFirstFrame() override;

 private:
  void LoadData();
  void DowloadAvatarAndCache(const std::string& id);
  Ref<Sprite> PictureOf(const InfoPlayerInSong& player) const;
  void OnTileSetup(TileBase& tile);
  void OnTileHit(TileBase& tile, Vec3);
  void UpdateBanner(int);

  Ref<Sprite> avatarDefault, bestScore;
  Ref<ProgressScoreInGame> bannerFriend;
  std::map<std::string, Ref<Sprite>> dic_Avatar;
  std::vector<InfoPlayerInSong> entries_;  // of this play
  size_t tileIndexCheck = 0;
  int bannerTopIndexCheck = -1;
  int indexShowAudio = -1;  // the tile that got a marker last
  bool isUsed_ = false;
};

// Of several things that share a place on the screen, shows the first that wants to be seen.
class OneAtATime : public Component {
 public:
  std::vector<Ref<SceneObject>> wishes;  // in order; each one's parent is what is shown or hidden

  void OnFrame() override;
};
