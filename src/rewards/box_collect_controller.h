#pragma once

#include "navigation/view_stack/sv_view.h"
#include "playerdata/profile_neighbours.h"
#include "rewards/gift_chest.h"
#include "rewards/reward_flight.h"
#include "ui/text/text_orv.h"

enum class RewardVideoResult : int32_t;

struct BoxReward {
  int diamondReward = 0;
  SongRow songReward;  // or none
};
// What so many boxes hold: often a diamond, seldom a song, and never two.
BoxReward OpenBoxes(int count, const std::vector<SongRow>& songs);

// The boxes that were caught in a song: they fall in, wait, and open at a touch.
class BoxCollectController : public SVView {
  DESCRIBED;

 public:
  struct BoxCollectData {
    int boxes = 0;
    std::function<void()> OnClose;  // once the reward is taken
  };

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnKeyBack() override;
  void OnBoxTap();
  void OnClaimBoxTap();
  void OnPlaySongEventTap();
  void BtnWatchVideoToX2();

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  Routine Drop();
  void Draw();  // what is in it
  Routine Open();
  void ShowReward();
  void ShowSampleReward(BoxReward reward);
  void ShowChoice(bool isShown);
  void AddRewardForUser();
  void OnVideo(RewardVideoResult result);

  Ref<GiftChest> anim;
  Ref<TextOrv> lbBoxCount, lbDiamond, lbSongReward, lbAuthor;
  Ref<SceneObject> count, rewardtf, songObj, diamondObj, btnOk, btnReward, btnThank;
  Ref<RewardFlight> flight;

  BoxCollectData popupData;
  BoxReward box;
  int giftBonusTimes = 1;
  std::optional<float> rest_;  // the chest's height, once it has been seen
  bool isFinishShow = false, isClick = false, isDrawn_ = false, isFinishOpen = false, rewarded = false;
};
