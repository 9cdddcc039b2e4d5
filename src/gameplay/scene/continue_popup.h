#pragma once

#include <array>

#include "base/bus/message_bus.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "gameplay/scene/revive_tile.h"
#include "navigation/screen_stack/ss_controller.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

enum class RewardVideoResult : int32_t;

// What a lost run hands to the offer to go on.
struct ProgressLose {
  std::function<void(bool isContinue)> callback;  // gets the answer, once
  int numContinue = 0;                            // offers that this play has had before
  Ref<ReviveTile> reviveTile;                     // in the layout "Tile"
};

// Offers to go on after a loss, for an ad or for diamonds. The run ends with its count-down; that stands
// while the player is about to pay, and stays so when that fails.
class ContinuePopUpAB_Apr1 : public SSController {
  DESCRIBED;

 public:
  static Event<Vec2, Vec2>& OnShowPopup();  // with a revive tile: where that is, and the camera
  static Event<>& OnContinueFree();
  static bool IsActiveABReviveTile();
  static bool ConditionEventContinueShow();  // a new player's first ad
  static bool IsLedThroughTutorial();        // by settings that forgive a new player's losses

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnKeyBack() override;
  void OnFocused(bool focused) override;

  void ShowVideoReward();
  void ContinueGame();  // for diamonds
  void ContinueGameFree();
  void OnClose_Click();
  void BackgroundTap();  // takes some of the time that is left
  void FinishGame();
  void ShowSample() { OnSet(ProgressLose()); }

 private:
  void InitPriceForContinue();
  void ShowBalance();
  void SetLayout();
  void PlaceAboveTile();
  void CountDownTime(float seconds, float delay = 0);
  void StopCountDown();
  void SetFill(float fill);
  void CheckFinishGame();
  void ShowVideoRewardSuccess(Message& message);
  void OnVideo(RewardVideoResult result);
  void Close(bool isContinue);
  std::array<bool, 2> GetOptionShowBtn() const;  // the button for an ad, and that for diamonds
  bool CanForceShowReward() const;
  static bool IsHighValueUser();

  // ---- The scene
  Ref<VisualState> visualState;     // the layouts "Bar", "Circle" and "Tile"
  Ref<VisualState> continueVState;  // which of the buttons stands out: "Rewarded" or "Diamond"
  Ref<VisualState> backgroundBtnVState;
  Ref<Image> fillImg, AB_fillAmount;  // what is left of the time, as a bar and as a circle
  Ref<SceneObject> AB_flare;          // runs along the circle
  Ref<TextOrv> countText, lbDiamond;
  Ref<Label> balance;        // diamonds that the player has
  Ref<CanvasGroup> content;  // all of it; gone as soon as an ad has paid
  Ref<SceneObject> videoContinueObj, chartcontinueObj;
  Ref<SceneObject> xBtn;         // while the count-down stands
  Ref<SceneObject> noThanksBtn;  // in an experiment, in place of the end

  // ---- The present offer
  ProgressLose progress;
  int priceToContinue = 0;
  bool endGame = false;      // it is decided, one way or the other
  bool continueTap = false;  // an ad is on its way
  int rewardShowFailedCount = 0;
  bool isHeld = false;           // another window has the keys
  float cacheTimeCountdown = 1;  // the share of the time that is left
  float addTimeReduce = 0;       // seconds that taps outside have taken so far
  Tween tween;
};
