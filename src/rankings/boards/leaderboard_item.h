#pragma once

#include <string>
#include <vector>

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "rankings/boards/leaderboard_sort.h"
#include "rankings/profile/player_pictures.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

namespace Orvane {

struct RewardChestData {
  Ref<engine::Sprite> Sprite;  // none: no chest
  MessageBusType OnClickMessage = MessageBusType::NONE;
};

// What a row of any board shows.
struct LeaderboardItemViewModel {
  int Rank = 0;  // from 1; 0 or less: none
  std::string Username, AvatarId;
  int Level = 0, Star = 0, Crown = 0, Score = 0, UniqueSongPlayed = 0;
  std::string CountryCode;
  bool IsSelf = false;
  float RankPercentage = 0;  // the share of the board that stands above
  Orvane::LeaderboardSortCriteria LeaderboardSortCriteria = {};
  Orvane::RewardChestData RewardChestData = {};
  bool IsWeeklyChallenge = false;

  // The player of this device, as the profile has them.
  static LeaderboardItemViewModel OfPlayer(int rank, float rankPercentage);
};

// The looks of a row, in the order of its visual state. Those of the weekly challenge follow in the same
// order.
enum class BackgroundVisualState : int32_t {
  SeltHighlight = 0,
  Selt,
  Normal,
  Bronze,
  Silver,
  Gold,
  WeeklyChallengeSeltHighlight
};

// One player on a board, template `rankings/BoardRow`.
class LeaderboardItem : public Component {
 public:
  Ref<Image> _imgAvatar, _imgFlag, _metricSign;
  Ref<TextOrv> _txtRank, _txtLevel, _txtMetric;
  Ref<MoveTextBox> _txtUsername;
  std::vector<Ref<SceneObject>> _rankState;  // the three medals, then a plain place
  Ref<VisualState> _rankBackgroundVisualState;
  Ref<AvatarFrameLevelLoader> _avatarFrameLevels;
  Ref<Image> _rewardChestImage;

  // With `forceRankPercent` the place is told as a share, with `isHighlight` it is the player's row beside
  // the list.
  void SetLeaderboardItemViewModel(const LeaderboardItemViewModel& model, bool forceRankPercent,
                                   bool isHighlight);
  void OnRewardChestButtonClick();

  static std::string RankText(const LeaderboardItemViewModel& model, bool forceRankPercent);
  static BackgroundVisualState MapRankToBackgroundVisualState(bool isSelf, bool isWeeklyChallenge, int rank,
                                                              bool isHighlight);
  void ShowSampleRow();

 private:
  MessageBusType _rewardChestOnClickMessage = MessageBusType::NONE;
};

}  // namespace Orvane
