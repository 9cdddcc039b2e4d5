#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/reward_items.h"
#include "rewards/gift_chest.h"
#include "rewards/reward_tables.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {
class SongCardUGUI;
}

// Free songs for watching an advert: once, or once a day.
struct SongPackOffer {
  // One of them, as it is shown and reported, also when the next one stands in its place.
  struct Pack {
    SongGift gift;
    std::string name, songNames, songIds;
  };
  static bool IsThere();        // for a banner: the player knows the game
  static Pack Present();        // or the next
  static double SecondsLeft();  // until the next one; at most 0 when it is there
  static int Step();            // how rich it looks
};

// The offer in a list of songs: a button for it, or the time until the next.
class SongPackRewardItem : public Component {
  DESCRIBED;

 public:
  std::string from;  // which list

  void Init();
  void OnClaimButton();
  void OnClickBannerButton();
  void OnEnabled() override;

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  struct Seen {
    bool isTracked = false;
  };
  void Draw(const SongGift& gift, bool isReady, int step);
  void OnUnlocked(Message& message);
  void ShowSongPackRewardPopup(std::optional<SongPackOffer::Pack> won);
  Routine CountDown();

  Ref<TextOrv> countDown, description;
  Ref<SceneObject> claimButton;
  Ref<GiftChest> chest;
  std::vector<Ref<SceneObject>> listBg;

  std::optional<SongPackOffer::Pack> claimed_;  // what the advert is watched for
  RoutineHandle counting_;
};

struct RewardSongPackPopupData {
  std::optional<SongPackOffer::Pack> won;  // none: it shows the present offer
  std::string from;
};

class RewardSongPackPopup : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnClaimButtonClick();
  void OnEnableFS() override;

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void InitUI();
  void Draw(bool isReady, int step);
  void ShowSongs();
  void OnSongPlayed(Orvane::Cantrels::SongCardUGUI* card, const SongRow& song);
  void OnUnlocked(Message& message);
  Routine CountDown();
  void ShowTimeLeft(const std::string& time);
  Routine Reveal();
  void ShowSampleSongs(size_t most, int step, const std::string& timeLeft);

  Ref<TextOrv> title, countDown;
  Ref<SceneObject> claimButton, waiting, none;
  Ref<CanvasGroup> content;
  Ref<GiftChest> chest;
  Ref<RecyclingList> list;

  RewardSongPackPopupData payload_;
  SongPackOffer::Pack pack_;
  bool isWon_ = false;       // else it is an offer
  bool isUnopened_ = false;  // the chest with what was won
  RoutineHandle counting_;
};
