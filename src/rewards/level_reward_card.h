#pragma once

#include "engine/ui/graphic.h"
#include "playerdata/player_data_service.h"
#include "rewards/reward_tables.h"
#include "ui/lists/item_in_song_list.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// What a level brings: still to reach, ready to be taken, or taken.
class LevelRewardItemUGUI : public Component {
  DESCRIBED;

 public:
  void InitUIWithLevel(int level);
  void UpdateUIWithStateReward(int level);
  void ClaimBtnTap();

  Event<int, int> onClaimed;  // coins and diamonds

  void OnEnabled() override;

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 protected:
  virtual bool IsOpenedByAd() const;
  virtual double SecondsToOpen() const { return 0.1; }
  virtual void Draw(RewardLevelState state, int level);

  ConfigLevelReward::Row rewardModel;

 private:
  void ShowGift(const LevelGift& gift);
  void Claim();
  Routine ClaimReward();
  Routine WatchForSeen();

  Ref<TextOrv> lbDiamonds, lbCoins, song, lbLevelUnlock;
  Ref<VisualState> touchZoneVS;  // how near to the button a finger has to come
  Ref<SceneObject> openObj, tipsLocksObj, txtOpen, txtOpenWithAds, notifiObj;
  std::vector<Ref<Sprite>> stateGift;  // closed, open
  std::vector<Ref<Image>> opacity;     // they fade once it is taken; the second is the gift

  RewardLevelState currentStateReward{};
  bool isInitData = false, isClaiming_ = false;
};

// That of the older song list. It beckons now and then, and takes its time to open; no video is asked for.
class LevelRewardItem : public LevelRewardItemUGUI {
  DESCRIBED;

 public:
  void OnEnabled() override;

 private:
  bool IsOpenedByAd() const override { return false; }
  double SecondsToOpen() const override { return 0.5; }
  void Draw(RewardLevelState state, int level) override;
  Routine Beckon();

  Ref<SceneObject> gift, circle;
  Ref<TextOrv> lbContinueItem;
};

// A place for one such card.
class LevelRewardInfo : public ItemInSongList {
 public:
  std::string link = "templates/rewards/LevelReward";
  Ref<LevelRewardItemUGUI> itemLevelReward;

  void Init(int levelFocus);
  void InitDataForGift(int level) override { Init(level); }
  // What waits for the player, else the next to reach. Answers whether there is any. One that is taken makes
  // room.
  bool ShowNext();

 private:
  void OnClaimed(int coins, int diamonds);
  bool showsNext_ = false;
};
