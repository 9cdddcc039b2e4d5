#pragma once

#include "cards/song_card_ugui.h"
#include "ui/text/text_orv.h"

namespace Orvane::Playlist {

// On the result screen while a playlist plays nonstop: which song is next, and some seconds to stop it.
class PlaylistResultComponent : public Component {
 public:
  static constexpr float duration = 5;  // seconds

  Ref<TextOrv> txtCountdown, txtPlaylistName;
  Ref<Button> buttonCancel;
  Ref<Orvane::Cantrels::SongCardUGUI> card;
  std::vector<Ref<SceneObject>> others;                  // in whose place it stands
  std::function<bool()> mayCount = [] { return true; };  // else something lies over the screen

  // After each song; nothing happens unless a playlist plays.
  void ShowNextSong();
  void StartCountDownNextSong(std::function<void()> completed);
  void PressCancel_PlayListMode();

  void OnFrame() override;

  void ShowSample();
  void ShowSampleLong();

 private:
  void Show(bool isShown);
  void ShowTime();

  float timeCount = 0;
  bool startCounting = false;
  std::function<void()> completedCallbacks;
};

}  // namespace Orvane::Playlist
