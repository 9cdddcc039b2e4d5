#pragma once

#include "engine/ui/controls.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "ui/text/move_text_box.h"

enum class ERankBMItem : int32_t { RankItem, Promotion, Loading };

// A row of a season's board.
struct RankingBattleModeModel {
  ERankBMItem typeItem = ERankBMItem::RankItem;
  PromotionText promotionData{.rank = -1};  // the band that the place is in, or that begins here
  int rank = 0;                             // from 1; 0: none yet
  std::string id, name, avatar;
  int level = 0, battlePoints = 0;
  std::string country;
  std::string frame, medal;
  bool isMe = false;
};

// One player, template `rankings/SeasonRow`.
class RankingBattleUser : public Component {
 public:
  static constexpr const char* NO_DATA = "--";

  Ref<PlayerPortrait> portrait;
  Ref<MoveTextBox> playerName;
  Ref<TextOrv> playerRank, playerLvl, playerPoint;
  Ref<Image> badge, chestImg;
  std::vector<Ref<Sprite>> medals;  // of the first three
  std::vector<Ref<Sprite>> chests;  // one for each band
  Ref<SceneObject> rim;             // around the player's own

  void SetData(const RankingBattleModeModel& model);
  void ChestClicked();
  const RankingBattleModeModel& Data() const { return data_; }

  void ShowSampleRow();

 private:
  RankingBattleModeModel data_;
};

// Where a band begins, template `rankings/SeasonBand`.
class RankPromotion : public Component {
 public:
  Ref<TextOrv> title, content;
  void SetData(const RankingBattleModeModel& model);
};
