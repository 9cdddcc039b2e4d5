#pragma once

#include "legacy/notes/note_base.h"
#include "presentation/hud/score_markers.h"

// Marks the notes on which friends' best scores, or the player's own, are about to be reached, and shows the
// next of them above the field.
class ProgessFriendPoint : public Component {
 public:
  static constexpr const char* AB_ADDFRIEND_AVATAR_IN_GAMEPLAY = "AB_ADDFRIEND_AVATAR_IN_GAMEPLAY";

  Ref<Sprite> avatarDefault, meScore;
  Ref<ProgressScoreInGame> progressScore;  // or none
  // By score, the lowest first; from the start those of the player's friends. Without any the own best is
  // marked.
  std::vector<InfoPlayerInSong> listPlayerRankingForAddToNotes;

  void Init();  // once; a play that begins anew goes on
  static bool CheckNeedShow();
  void GetFriendToShow(Orvane::Cantrels::NoteBase& note);
  void UpdateProgress();
  void ShowProgessOnGameplay();

 private:
  void AddMeToNotes(Orvane::Cantrels::NoteBase& note) const;
  void AddFriendToNotes(Orvane::Cantrels::NoteBase& note, const std::string& id) const;
  void DowloadAvatarAndCache(const std::string& id);
  Ref<Sprite> PictureOf(const std::string& id) const;
  static void Mark(Orvane::Cantrels::NoteBase& note, Ref<Sprite> picture, Vec2 scale);

  std::map<std::string, Ref<Sprite>> cacheAvatar;
  bool needAdd = false, isInit = false;      // there are friends still to be marked; it has been set up
  size_t indexCheck = 0, indexprogress = 0;  // the next friend on a note, and the one above the field
  int numTilesForShow = 5, numScoreForShow = 10, minScoreForShow = 100;
  int currentTilesBefore = 0;
  int hightScore = 0;  // still to be marked, or 0
  int cacheScore = 0;
};
class FriendPoolInGame : public Component {};
