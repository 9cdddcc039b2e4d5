#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_pack.h"
#include "gameplay/scene/trial_play.h"
#include "gameplay/tiles/tile_base.h"
#include "presentation/cosmetics/cosmetic_controller.h"
#include "shop/trial/trial_content.h"

// An album on trial: one of its songs, for the album's trial time. Then, or after a loss, the album is
// offered.
class TrialThemesCtrl : public TrialPlay {
 public:
  Ref<GamePlayCore> coreGamePlay;
  Ref<CosmeticController> cosmetics;
  Ref<TrialContent> trialContent;
  float trialTime = 30;  // seconds of the song
  std::shared_ptr<ConfigSongPackItem> dataPack;
  bool clicked = false;  // on the way back

  void ActiveTrialTheme() override;
  void OnSongOver() override { End(); }
  void ReturnSongList() override;
  void BuyPack();
  void OnDisabled() override { UnregisterEvents(); }

 private:
  void RegisterEvents();
  void UnregisterEvents();
  void OntileCompleted(TileBase& tile);
  void OnLose();
  void StopPlaying();
  void End();
  void LoadTrialBaner();
  void OnPurchased(Message& news);
};

// Back to where the player came from, under a cover and without the shop.
void ReturnFromTrial();
