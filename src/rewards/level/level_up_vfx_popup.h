#pragma once

#include "engine/draw/particles.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_model.h"
#include "ui/text/text_orv.h"

namespace Orvane {

// A new level: the player's picture pops up in its old frame, the new one falls into place, and it goes by itself.
// Levels that come before it could be shown are shown as one.
class LevelUpVFXPopup : public SVView {
  DESCRIBED;

 public:
  static void CacheLevelUpData(const LevelUpVFXData& data);
  static bool IsInQueue() { return Cached().IsInQueue; }
  static const LevelUpVFXData& CachedLevelUpData() { return Cached(); }

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void ShowSample();

 private:
  static LevelUpVFXData& Cached() { return PerRun<LevelUpVFXData>(); }
  void Dress(const LevelUpVFXData& data);
  Routine Play();

  Ref<TextOrv> levelText;
  Ref<SceneObject> player;  // picture and frame
  Ref<Image> avatar, avatarFrame;
  Ref<ParticleSystem> burst;
  float _popupDuration = 0.35f, _duration = 0.5f, _autoCloseAfter = 2.2f;  // seconds
  float _initalEffectSize = 1.35f, _initialAlphaValue = 0;
  RoutineHandle playing_;
};

}  // namespace Orvane
