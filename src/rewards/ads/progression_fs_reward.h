#pragma once

#include "ads/mediation/ads_event.h"
#include "config/ads/ad_policy_config.h"
#include "engine/ui/controls.h"
#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/reward_items.h"
#include "rewards/gift_chest.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {
class SongCardUGUI;
}

// How far the player is on the way to the chests. Each occasion for an ad counts, shown or not.
struct ChestWay {
  int count = 0;  // occasions in this round
  int next = 0;   // the chest ahead

  // Counts one more, and owes the player the chest that is reached.
  static ChestWay Step(const FSProgressionModel& chests);
  // Where the player is.
  static ChestWay Now(const FSProgressionModel& chests);
  // The chest that is owed; -1 when there is none.
  static int Owed(const FSProgressionModel& chests);
  // Crosses it out. Who does so saves the profile with what was in it.
  static void TakeOwed(const FSProgressionModel& chests);
  // Whether the lists can be used: equally long, the occasions rising from 1 on.
  static bool IsGood(const FSProgressionModel& chests);
};

// In place of a plain ad: a step on the way to the next chest, then the ad, and in results the chest itself.
class ProgressionFSReward : public SVView {
 public:
  struct Visit {
    bool isProgressionFlow = true;  // with an ad
    bool rewardable = false;        // opens a chest that is owed
    std::string screenName, placement;
    std::function<void()> Completed = [] {};  // always, once
  };
  static void ShowProgressionFS(Visit visit);

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnKeyBack() override {}
  void OnDestroyed() override;
  void OnClaimBtnClicked();
  void ShowSample();
  void ShowSampleSongs();
  void ShowSampleLast();

  Ref<SceneObject> way, songsPage;
  Ref<Slider> bar;
  Ref<TextOrv> steps;
  Ref<GiftChest> ahead, chest;
  Ref<RecyclingList> list;
  Ref<SceneObject> none;  // diamonds in place of songs

 private:
  Routine Run();
  Routine ShowAd();
  void ShowWay(int count, int next);
  void HandleAdEvent(const orv::AdsEvent& event);
  void OpenSongs(int index);
  void ShowSongs();
  void OnSongPlayClicked(Orvane::Cantrels::SongCardUGUI* card, SongRow song);
  void Finish();

  Visit visit_;
  int count_ = 0, next_ = 0;  // the occasions, and the chest ahead
  bool isAdAsked_ = false, isAdOver_ = false, isClaimed_ = false;
  std::string unlockType_;  // "3fs_1song"
  SongGift gift_;
};
