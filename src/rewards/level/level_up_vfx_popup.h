#pragma once

#include "cards/song_cover.h"
#include "engine/draw/particles.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_model.h"
#include "rewards/reward_flight.h"
#include "rewards/reward_tables.h"
#include "ui/text/localized.h"
#include "ui/text/move_text_box.h"

namespace Orvane {

// A new level: the player's picture pops up in its old frame, and the new one falls into place. Below it lies
// what the level gives, until it is collected; where there are several gifts, one follows the other and says
// its level. Without one it goes by itself, and what wasn't collected waits at home. Levels that come before
// it could be shown are shown as one.
class LevelUpVFXPopup : public SVView {
  DESCRIBED;

 public:
  static void CacheLevelUpData(const LevelUpVFXData& data);
  static bool IsInQueue() { return Cached().IsInQueue; }
  static const LevelUpVFXData& CachedLevelUpData() { return Cached(); }
  static void Forget() { Cached() = {}; }
  static void ShowNews();  // in its turn, where something waits to be told

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void Collect();

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  static LevelUpVFXData& Cached() { return PerRun<LevelUpVFXData>(); }
  void Dress(const LevelUpVFXData& data);
  void ShowGift();  // the first of them, or none
  void ShowSong(const SongRow& song, const char* words);
  Routine Play();

  Ref<TextOrv> levelText;
  Ref<SceneObject> player;  // picture and frame
  Ref<Image> avatar, avatarFrame;
  Ref<ParticleSystem> burst;
  Ref<TextOrv> giftLevel;                     // which level's gift it is, where there are several
  Ref<SceneObject> amounts, coins, diamonds;  // a row of both
  Ref<SceneObject> song;                      // a card
  Ref<SongCover> cover;
  Ref<MoveTextBox> songName;
  Ref<NewUILocalize> songWords;  // how it comes
  Ref<SceneObject> collect;
  Ref<RewardFlight> flight;
  float _popupDuration = 0.35f, _duration = 0.5f, _autoCloseAfter = 2.2f;  // seconds
  float _initalEffectSize = 1.35f, _initialAlphaValue = 0;

  std::vector<LevelGift> gifts_;  // still to be collected
  SongRow opened_;                // one that opens with these levels
  bool areSeveral_ = false, isFlying_ = false;
  RoutineHandle playing_;
};

}  // namespace Orvane
