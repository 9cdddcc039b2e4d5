#pragma once

#include "cards/song_cover.h"
#include "engine/draw/animator.h"
#include "engine/ui/graphic.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/reward_items.h"
#include "ui/text/text_orv.h"

// Songs for ads between plays: so many ads open a song, and so many songs a day.
struct RewardSongDataComponent {
  int ads = 3, songs = 7;
  float close = 5;  // seconds until the screen goes by itself
};

// Whether the ad that was just shown brings the player nearer to a song, or to its end.
bool IsRewardSongDue();

// Each ad lights a note. With the last one the song below is the player's, or diamonds where none is left.
// The result screen opens it, and hands itself over.
class RewardSongUI : public SVView {
 public:
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnFirstFrame() override;
  void OnClose() override;  // by the player, or by itself
  void OnClickClose();
  void OnSongPlayClicked();
  void ShowRewardSongPopup();
  void ShowSample() { ShowSampleStep(1); }
  void ShowSampleSecond() { ShowSampleStep(2); }
  void ShowSampleLast() { ShowSampleStep(3); }
  void ShowSampleEmpty();

  std::vector<Ref<SceneObject>> notes;  // those that are lit
  Ref<Image> line;                      // through them, filled as far as the player is
  Ref<SongCover> cover;
  Ref<TextOrv> songName, singerName, subTitle, txtDailyCap;
  Ref<SceneObject> btnClose, btnLock, buttons, btnPlay, glow, diamond;
  Ref<Animator> discAnim;  // of the song, before the player chooses one

 private:
  void ShowGift();
  void ShowStep(int watched, int claimedToday);
  void Count();
  Routine TellCount();
  void GiveIt();
  void Finish(bool announces);
  void OnMergeSceneShowLoading(Message&);
  void ShowSampleStep(int watched);

  RewardSongDataComponent rules_;
  SongGift gift_;
  bool isDue_ = false;  // else it goes at once
  std::string oldPlayType_;
  bool isCounted_ = false, isChosen_ = false;  // of this opening; the player chooses the song
};

// Beside that animator. Who is in that experiment chooses a song once it is over.
class AdRewardAnim : public Component {
 public:
  Ref<RewardSongUI> rewardSongUI;
  void OnAnimEnd() { rewardSongUI->ShowRewardSongPopup(); }
};
