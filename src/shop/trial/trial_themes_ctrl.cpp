/*
 * Runs the trial of an album from the first tile to the way back. ActiveTrialTheme looks up the
 * album of the current song and starts listening; a late enough tile, a loss or the song's end
 * leads to End, which stops the play, blurs the background and opens the offer. Buying or
 * declining goes through ReturnSongList, where the shared flag clicked lets only the first call
 * pass.
 */
#include "shop/trial/trial_themes_ctrl.h"

#include "analytics/analytics_helper.h"
#include "cards/album_purchase.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "navigation/view_stack/sv_root.h"
#include "session/global_service.h"

DESCRIBE(TrialThemesCtrl) {
  field("coreGamePlay", &TrialThemesCtrl::coreGamePlay).Required();
  field("cosmetics", &TrialThemesCtrl::cosmetics).Required();
  field("trialContent", &TrialThemesCtrl::trialContent).Required();
  method("BuyPack", &TrialThemesCtrl::BuyPack);
  method("ReturnSongList", &TrialThemesCtrl::ReturnSongList);
}

void ReturnFromTrial() {
  SV_Root::Instance()->CloseAllView(quillet::sv2::TypeView::POPUP);
  SmoothSwichScene::Instance()->ShowFunc(
      [] { Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3); });
}

void TrialThemesCtrl::ActiveTrialTheme() {
  object().SetActive(true);
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  if (const auto& packs = ConfigManager::Instance()->configSongPack; song && packs)
    dataPack = packs->GetPackContanSongId(song->GetCorrectSongId());
  // An album with no trial time of its own, or with zero, leaves the default of 30 seconds.
  if (dataPack && dataPack->trialTime > 0) trialTime = dataPack->trialTime;
  // Requested while the song still plays, to give the picture time to load before the offer needs
  // it.
  if (dataPack && !dataPack->trialimage.empty()) LoadWebImage::PreloadImage(dataPack->trialimage);
  RegisterEvents();
  MessageBus::Hear(MessageBusType::OnBuySong, this, &TrialThemesCtrl::OnPurchased);
}

void TrialThemesCtrl::RegisterEvents() {
  // Removing first keeps a repeated activation from adding the same handlers twice.
  UnregisterEvents();
  coreGamePlay->OnTileHit_Completed.Add(this, &TrialThemesCtrl::OntileCompleted);
  GamePlayLoseLogic::OnGameLose().Add(this, &TrialThemesCtrl::OnLose);
}
void TrialThemesCtrl::UnregisterEvents() {
  // OnDisabled comes here too, when the play may already be gone.
  if (coreGamePlay) coreGamePlay->OnTileHit_Completed.Remove(this, &TrialThemesCtrl::OntileCompleted);
  GamePlayLoseLogic::OnGameLose().Remove(this, &TrialThemesCtrl::OnLose);
}

// ---- The end

void TrialThemesCtrl::OntileCompleted(TileBase& tile) {
  // With a trialTime of 30, a tile at 29.9 plays on and one at 30.2 ends the trial. The tile's
  // place in the song counts, not the clock.
  if (tile.noteData && tile.noteData->timeAppear >= trialTime) End();
}

void TrialThemesCtrl::OnLose() {
  coreGamePlay->HideShieldGameplay();
  coreGamePlay->ForcePause();
  End();
}

void TrialThemesCtrl::StopPlaying() {
  // Comes first so that no further tile or loss can call End a second time.
  UnregisterEvents();
  coreGamePlay->EndTrialTheme();
  if (!coreGamePlay->isEnded) coreGamePlay->FadeOutMusicAndForcePause();
  OnEnded();
}

void TrialThemesCtrl::End() {
  StopPlaying();
  // The blur may finish after this object is gone, so the callback checks its reference.
  const auto offer = [self = Ref(this)] {
    if (self) self->LoadTrialBaner();
  };
  ThemeController* const theme = cosmetics->GetCurTheme();
  theme ? theme->ShowBlurBG(offer) : offer();
}

void TrialThemesCtrl::LoadTrialBaner() {
  // The player may have left while the background was blurring.
  if (clicked) return;
  if (!dataPack) return ReturnSongList();
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("Freetrial_pack_show", "SongpackID",
                                                               std::to_string(dataPack->id));
  trialContent->ShowTrialStep(dataPack);
}

// ---- What follows

void TrialThemesCtrl::BuyPack() {
  if (!clicked && BuyAlbum(dataPack, "freetrial")) ReturnSongList();
}

// In the shop, where the offer has sent the player for diamonds.
void TrialThemesCtrl::OnPurchased(Message&) {
  if (trialContent->HasSold()) ReturnSongList();
}

void TrialThemesCtrl::ReturnSongList() {
  // BuyPack and OnPurchased can both lead here for one purchase; the second call finds the flag
  // set.
  if (std::exchange(clicked, true)) return;
  // Leaving in mid-song has to stop the play first; after End this is normally done already.
  if (coreGamePlay->isPlaying || coreGamePlay->IsPausedByInterupt()) StopPlaying();
  ReturnFromTrial();
}
