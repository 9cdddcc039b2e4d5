#include "rewards/level/level_up_vfx_popup.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(Orvane::LevelUpVFXPopup) {
  using Popup = Orvane::LevelUpVFXPopup;
  base<SVView>();
  field("levelText", &Popup::levelText).Required();
  field("player", &Popup::player).Required();
  field("avatar", &Popup::avatar).Required();
  field("avatarFrame", &Popup::avatarFrame).Required();
  field("burst", &Popup::burst).Required();
  field("_popupDuration", &Popup::_popupDuration);
  field("_duration", &Popup::_duration);
  field("_autoCloseAfter", &Popup::_autoCloseAfter);
  field("_initalEffectSize", &Popup::_initalEffectSize);
  field("_initialAlphaValue", &Popup::_initialAlphaValue);
  method("ShowSample", &Popup::ShowSample);
}

namespace Orvane {

void LevelUpVFXPopup::CacheLevelUpData(const LevelUpVFXData& data) {
  LevelUpVFXData& cached = Cached();
  if (!std::exchange(cached.IsInQueue, true)) cached.OldLevel = data.OldLevel;
  cached.NewLevel = data.NewLevel;
}

void LevelUpVFXPopup::OnSet(const Any& data) {
  Dress(data.Or(Cached()));
  player->SetLocalScale({});
}

void LevelUpVFXPopup::Dress(const LevelUpVFXData& data) {
  const ResourcesManager& pictures = *ResourcesManager::Instance();
  avatar->sprite = pictures.GetAvatar(PlayerDataService::Instance()->GetPlayerData().AvatarId());
  avatarFrame->sprite = pictures.GetAvatarFrame(data.OldLevel);
  avatarFrame->colour.a = 1;
  levelText->SetText(FillText("LevelReached", "{0}", std::to_string(data.NewLevel)));
}

void LevelUpVFXPopup::OnAfterShow() {
  SVView::OnAfterShow();
  StopRoutine(playing_);
  playing_ = StartRoutine(Play());
}

Routine LevelUpVFXPopup::Play() {
  const int level = Cached().NewLevel;
  Cached().IsInQueue = false;
  TweenScale(*player, 1, _popupDuration).SetEase(Ease::OutBack);
  co_await Seconds(_popupDuration);

  avatarFrame->sprite = ResourcesManager::Instance()->GetAvatarFrame(level);
  const auto fall = [this](float share) {
    const float scale = std::lerp(_initalEffectSize, 1.0f, share);
    avatarFrame->object().SetLocalScale({scale, scale});
    avatarFrame->colour.a = std::lerp(_initialAlphaValue, 1.0f, std::min(share, 1.0f));
  };
  fall(0);
  TweenNumber(*avatarFrame, 0, 1, _duration, fall).SetEase(Ease::OutBack);
  burst->Play();
  AudioEffectManager::Instance()->PlayLevelPopup();
  co_await Seconds(_autoCloseAfter - _popupDuration);
  OnClose();
}

void LevelUpVFXPopup::ShowSample() {
  Dress({4, 25, true});
  avatarFrame->sprite = ResourcesManager::Instance()->GetAvatarFrame(25);
}

}  // namespace Orvane
