#pragma once

#include "cards/song_card_ugui.h"

namespace Orvane::Cantrels {

// A song that a new player may begin with: its cover, its names, and a way to play it. Whoever shows the card
// decides what a press leads to.
class TutorialSongCardUGUI : public SongCardUGUI {
 public:
  Event<TutorialSongCardUGUI&> OnPlayClick;
  Event<> OnPlayPreview, OnPausePreview;

  void RefreshItemView() override {}
  void CheckCommonSongStatus() override;
  void OnSongCardClick() override;
  void OnSongPlay() override { OnPlayClick(*this); }
  void OnBtnPreviewPlay() override;
  void OnBtnPreviewPause() override;
  void OnFrame() override;

  Ref<Image> ring;         // fills while the song is heard
  Ref<SongTagScript> tag;  // how hard it is, where new players are told
};

}  // namespace Orvane::Cantrels
