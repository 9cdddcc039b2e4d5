/*
 * Adapts the common song card to the choice of a first song. Presses on the preview raise events
 * before the base class acts, and each frame the ring follows the preview if it belongs to this
 * card's song.
 */
#include "onboarding/choice/tutorial_song_card_ugui.h"

#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"

DESCRIBE(Orvane::Cantrels::TutorialSongCardUGUI) {
  using Card = Orvane::Cantrels::TutorialSongCardUGUI;
  field("lbSongTitle", &Card::lbSongTitle).Required();
  field("lbAuthor", &Card::lbAuthor).Required();
  field("cover", &Card::cover).Required();
  field("ring", &Card::ring).Required();
  field("tag", &Card::tag).Required();
  method("OnSongPlay", &Card::OnSongPlay);
}

namespace Orvane::Cantrels {

void TutorialSongCardUGUI::CheckCommonSongStatus() {
  CheckPreviewStatus();
  CheckUIStatus();
  const auto tags = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongDifficulty.Config();
  const std::string& level = Model()->typeSong;
  // A song without a level gets no tag, even where the config shows tags.
  tag->object().SetActive(tags->IsShowAtTutorial && !level.empty());
  if (tag->object().IsActive()) tag->UpdateUI(level);
}

void TutorialSongCardUGUI::OnSongCardClick() {
  if (!Model()) return;
  // One press serves both ways: it pauses this card's song if that is being heard and plays it
  // otherwise.
  PlaySongPreviewManager::Instance()->IsSongPlaying(Model()->id, Model()->qrdID) ? OnBtnPreviewPause()
                                                                                 : OnBtnPreviewPlay();
}

void TutorialSongCardUGUI::OnBtnPreviewPlay() {
  // The event has to come first. OnBoardingUGUI answers it with StopPreviews, which would silence
  // the preview started below if the order were turned round.
  OnPlayPreview();
  SongCardUGUI::OnBtnPreviewPlay();
}
void TutorialSongCardUGUI::OnBtnPreviewPause() {
  OnPausePreview();
  SongCardUGUI::OnBtnPreviewPause();
}

void TutorialSongCardUGUI::OnFrame() {
  SongCardUGUI::OnFrame();
  const auto sounds = AudioEffectManager::Instance();
  const bool isHeard = Model() && sounds->IsPreviewPlaying() &&
                       PlaySongPreviewManager::Instance()->IsSongPlaying(Model()->id, Model()->qrdID);
  // 6 seconds into a clip of 24 fill a quarter of the ring. The clip is read only while a preview
  // plays, and otherwise the ring is empty.
  ring->style.fillAmount = isHeard ? sounds->previewAu->time() / sounds->previewAu->clip()->length() : 0;
}

}  // namespace Orvane::Cantrels
