#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/recycling_list.h"
#include "rankings/latest_question.h"
#include "rankings/seasons/season_rows.h"

// The running season: its number, what is left of it and, with a list, its board. It asks for them each time
// it is shown, notices the end of a season, and sees to it that the player gets what that brought.
class SeasonBoard : public Component {
 public:
  Ref<TextOrv> seasonTxt, timeLeftTxt;
  Ref<SceneObject> known, loading, failed;  // one of them is shown; `known` once there is a season

  // With a board.
  Ref<RecyclingList> loopList;
  Ref<SceneObject> empty;
  bool hasBands = false;  // as rows between the players, in place of a chest in each row
  Ref<RankingBattleUser> userUI;
  Ref<SceneObject> signIn;  // in the place of a guest's row
  Ref<UiRect> popup;        // tells what a chest holds
  Ref<TextOrv> rankChestTxt, rewardChestTxt;

  void Load();  // also "Try again"
  void SignIn();
  void ShowBand(const RankingBattleUser& row);

  static std::string CountDownText(int64_t timeLeft);  // milliseconds
  static PromotionText GetPromotionData(int rank);
  static std::vector<RankingBattleModeModel> RowsOf(const std::vector<BattleMode::UserRankingModel>& users,
                                                    bool hasBands);
  const std::vector<RankingBattleModeModel>& dataRanking() const { return dataRanking_; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();
  void ShowSampleFailed();
  void ShowSampleChest();

 private:
  void OnNews(Message& message);
  void OnLanguage(Message& message);
  void OnReward(Message& message);
  bool IsInFront() const;
  bool IsKnown() const;
  void TakeSeason(const BattleMode::ResultDataSession& reply);
  void AskForReward(int before = 0);
  void Fail();
  void AskForBoard();
  void TakeTop(const BattleMode::ResultDataTop100& reply);
  void ShowSeason();
  void ShowUser();
  void ShowRows(std::vector<RankingBattleModeModel> rows);
  void ShowState(const Ref<SceneObject>& state);
  void TellReward();
  void HideBand();
  void OnPulled();
  void ShowSeasonForSample();
  void EndPull();

  std::vector<RankingBattleModeModel> dataRanking_;
  std::optional<double> askedAt_;              // in real time: for the season
  std::optional<double> topAskedAt_;           // by a pull
  std::pair<int, int64_t> shownSeason_{0, 0};  // with the minutes left
  LatestQuestion question_;
  bool isLoading_ = false;
  bool wasDragged_ = false, isReloading_ = false;
  const void* openBand_ = nullptr;
  double bandClosedAt_ = 0;
  DelayedCall bandCloses_;
};
