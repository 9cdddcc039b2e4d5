#pragma once

#include "engine/ui/controls.h"
#include "rankings/songs/rank_row.h"
#include "rankings/tournaments/tournament.h"
#include "rewards/quest_reward_view.h"

// A place as a badge. Template `rankings/TournamentBadge`.
class TournamentBadge : public Component {
 public:
  Ref<Image> rankImg;
  Ref<TextOrv> textRank;
  std::vector<Ref<Sprite>> badges;  // of the classes of places
  void Show(int rank);              // 0: none is known
  void Show(int rank, const std::string& text);
};

// A player in the tournament. Template `rankings/TournamentRank`.
class TournamentRankItemView : public RankRow {
 public:
  using ShowGift = std::function<void(const std::vector<QuestReward>& rewards, const UiRect& gift)>;
  std::vector<Ref<SceneObject>> rankNumberObject;  // beyond the medals: up to the tenth place, and all others
  Ref<Image> gift;
  std::vector<Ref<Sprite>> gifts;  // of the classes of places

  // Without a reward there is no gift.
  void SetRankData(const APITournamentResponse::TournamentPlayerRank& player,
                   const std::vector<QuestReward>* reward, int index, ShowGift onGift);
  void OpenRewardPopup();

 private:
  std::vector<QuestReward> tournamentReward;
  ShowGift cbOnClick;
};

// A reward that tells what it is good for when it is touched. Template `rankings/TournamentReward`.
class TournamentInfoRewardItemView : public QuestRewardView {
 public:
  void OnClicked();
};
