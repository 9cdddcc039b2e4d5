#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "engine/time/tween.h"
#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/tournaments/tournament_rows.h"
#include "ui/text/localized.h"
#include "ui/visual_state/visual_state.h"

// The tournament: its players, the way of stars with three gifts on it, and at the end the chest for the
// place.
class TournamentPopup : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnClose() override;
  void OnEnabled() override;
  void OnDisabled() override { StopRoutine(countdownCor); }

  void Load();
  void ShowInfoTournament();
  void TouchGift(int index);  // claims it, or shows what it holds
  void HideGetResult();       // opens the chest, or closes the word without one

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();
  void ShowSampleFailed();
  void ShowSampleEnd();
  void ShowSampleNoPrize();
  void ShowSampleGift();

 private:
  enum class Page { Waiting, Known, Between, Failed };
  void Clear();
  void ShowPage(Page page);
  void OnNews(Message& message);
  void InitUI();
  void ShowMilestones();
  Routine Countdown();
  void ShowTime();
  void ShowGetResult();
  void SayOnButton(const char* key);
  void ShowBubble(const std::vector<QuestReward>& rewards, const UiRect& gift);
  void HideBubble();
  void ButtonClaim_OnClick(int index);
  Routine OpenGift(int index, std::vector<QuestReward> won);
  void TakeChest(Tournament::Told told);
  void ShowSampleOf(int place, const std::string& name, int score);

  Ref<TextOrv> title, textTimeLeft, textMilestone, textBetween;
  Ref<SceneObject> waiting, known, between, failed;
  Ref<RecyclingList> loopList;
  Ref<TournamentRankItemView> myRank;

  std::vector<Ref<VisualState>> personalRewardGifts;  // 0 still closed, 1 to be claimed, 2 taken
  std::vector<Ref<TextOrv>> mileStoneTxt;
  Ref<Slider> progress;
  Ref<SceneObject> bubble, placeHolder;  // what a gift holds

  Ref<Image> rewardBg;   // gets dark around the gift that opens
  Ref<Image> rewardObj;  // that gift
  Ref<ParticleSystem> burst;

  Ref<SceneObject> getResultObj;
  Ref<TournamentBadge> resultBadge;
  Ref<TextOrv> resultTitle, resultText;
  Ref<NewUILocalize> resultButton;

  RoutineHandle countdownCor;
  Sequence bubbleMoves_;
  bool isOpening_ = false;
};
