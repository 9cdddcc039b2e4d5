#pragma once

#include "engine/time/scheduler.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/songs/ranking_tables.h"
#include "ui/text/move_text_box.h"

// A player on a board of this folder: the place or a medal, the face, who it is, and what they have reached.
class RankRow : public Component {
 public:
  Ref<TextOrv> place, level, figure;
  Ref<TextOrv> multiplier;               // while multipliers are in use; or none
  std::vector<Ref<SceneObject>> medals;  // of the first three places
  Ref<PlayerPortrait> portrait;
  Ref<MoveTextBox> userName;
  Ref<SceneObject> ownRim;        // around the player's own
  std::vector<Ref<Image>> marks;  // three, for stars or crowns
  Ref<Sprite> star, crown;
  Colour starAndCrownHideColor;

  struct Facts {
    int place = 0;  // from 1; less: none
    std::string id, name, country;
    int level = 0, multiplier = 0;  // of those below 1 the row says nothing
    std::string figure;
    int stars = 0, crowns = 0;
    bool hasMarks = false;  // these, in place of the level
    bool isMe = false;      // known to be, whatever the id says
    std::string picture;    // an address, where the face isn't that of the id
  };
  void Show(const Facts& facts);
  void OnEnabled() override { AskForPicture(); }
  void OnDisabled() override { asking_.Stop(); }

  static bool IsPlayer(const std::string& id);  // an empty one is nobody's

 protected:
  float pictureAfter = 0.5f;  // seconds: rows that are flung past ask for none

 private:
  void ShowPlayerRank(int count, bool areCrowns);
  void AskForPicture();
  std::optional<Facts> unseen_;  // whose picture wasn't asked for yet
  DelayedCall asking_;
};

// A row of a song's board.
class LevelRankingSongItemView_UI : public RankRow {
 public:
  void InitUI(const InfoPlayerInSong& player, int place);
  void InitUIGlobal(const UserGlobalBySong& player, bool isMe = false);
};

// A row of the board by crowns.
class GlobalLeaderBoardItem_UI : public RankRow {
 public:
  GlobalLeaderBoardItem_UI() { pictureAfter = 0.2f; }
  void InitUI(int place, const OnePlayerRankingData& player) {
    Show(place, player.id, player.name, player.country, player.level, player.totalCrown);
  }
  void InitUI(int place, const GlobalRankingPlayer& player) {
    Show(place, player.user_id, player.user_name, player.country, player.level, player.total_crown);
  }
  void InitUIMe(int place);

 private:
  void Show(int place, const std::string& id, const std::string& name, const std::string& country, int level,
            int crowns);
};
