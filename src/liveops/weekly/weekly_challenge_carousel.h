#pragma once

#include "cards/song_cover.h"
#include "engine/ui/controls.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "ui/lists/snap_scroll_view.h"

namespace Orvane {

// One song of the week: a record, which is larger and turns while it is chosen.
class WeeklyChallengeSongUGUI : public Component {
 public:
  Ref<SongCover> _coverImage;
  Ref<Image> _difficultyBorder;
  Ref<SceneObject> disc;  // what turns
  Event<WeeklyChallengeSongUGUI*> OnSongItemClick;

  void Refresh(const WeeklyChallengeSongData& song);
  void OnSongCardButtonClick() { OnSongItemClick(this); }
  void SetState(float share);  // 1: it is the chosen one, 0: it isn't
  const SongRow& SongData() const { return _songConfig.SongData; }

 private:
  WeeklyChallengeSongData _songConfig;
};

// The songs of the week beside each other. A swipe, two arrows and a touch on a song lead from one to the
// next.
class WeeklyChallengeCarouselView : public Component {
 public:
  Ref<SceneObject> song, dot;  // patterns of a song and of its mark below
  Ref<SnapScrollView> pages;
  Event<const SongRow&> OnActiveCellChanged;

  void SetUpElement(const std::vector<WeeklyChallengeSongData>& songs, int first);
  void ScrollToIndex(int index);
  void ScrollLeft() { ScrollToIndex(active_ - 1); }
  void ScrollRight() { ScrollToIndex(active_ + 1); }
  SongRow ActiveSong() const;  // or none

  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Place(float progress);
  void OnCarouselItemClick(WeeklyChallengeSongUGUI* pressed);
  void OnDragging(bool isDrag) { wasDragged_ |= isDrag; }

  std::vector<Ref<WeeklyChallengeSongUGUI>> _carouselCells;
  std::vector<Ref<Image>> dots_;
  int active_ = -1;
  double restsSince_ = 0;
  bool isHeard_ = false, wasDragged_ = false;
};

}  // namespace Orvane
