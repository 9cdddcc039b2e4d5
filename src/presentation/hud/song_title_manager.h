#pragma once

#include "presentation/cosmetics/theme_controller.h"
#include "session/global_service.h"
#include "ui/text/text_orv.h"

// Names the song before its first tap, with the player's best in it; in a challenge the best of the player
// and of the world.
class SongTitleManager : public Component {
  DESCRIBED;

 public:
  void ApplySongTitle();
  void InitUISong(bool isChallenge);
  void SetCurrentTheme(ThemeController* theme) { currentTheme = theme; }
  bool ShowSongPanelOnBottom() const { return true; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGameSetUp();
  void ShowSong();
  void ShowStars(int star, int crown);
  void ShowChallenge();
  void OnGameStart(int) { object().SetActive(false); }
  void OnStartInCheckpoint(int, int) { OnGameStart(0); }

  Ref<ThemeController> currentTheme;
  Ref<SceneObject> challengeObj, normalObj, videoSongObj;
  Ref<VisualState> songTitleVS;                            // "Normal", small, or "SongPanel"
  Ref<TextOrv> lbHightScore, lbSongName;                   // of the small one
  Ref<TextOrv> lbHightScore1, lbSongName1, lbArtistName1;  // of the panel
  std::vector<Ref<VisualState>> stars;                     // and three crowns: rest, reached
  Ref<TextOrv> lbBestScoreChallenge, lbWorldScoreChallenge;
};
