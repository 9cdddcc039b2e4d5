#pragma once

#include "game.h"
#include "navigation/project_constants.h"
#include "playerdata/game_play_mode.h"
#include "ui/text/text_orv.h"

class SongCover;

namespace Orvane::Cantrels {

// Hosts the cards of the three challenges, and keeps what they tell the daily leaderboard.
class ChallengeListView : public Component {
 public:
  std::string keyChallenge;  // whose leaderboard is open
  int currentTotalUser = 0;  // players shown there

  static Ref<ChallengeListView> Instance();  // none while no list is open
};

// A song to be played in one of the challenge modes, with the world's best score and the player's own. Its
// object is named after the challenge.
class ChallengeItemView_UI : public Component {
 public:
  GAME_PLAY_MODE itemMode = GAME_PLAY_MODE::CHALLENGE_BEGINNER;
  std::string typeSong;  // the song table's word for it
  Ref<TextOrv> lbWordBestValue, lbYourBest;
  Ref<SongCover> cover;
  Scenes popupScene = Scenes::DailyLeaderBoard;

  void SetWordBestScore(std::string_view score);
  void SetYouBestScore(std::string_view score);

  void OnChallengeButtonClicked();
  void OpenDailyLeaderBoard();
  void OpenSpecifiedPopup();
  static void GetTotalUser(const std::string& challengeType);

  void OnEnabled() override;
  void ShowSample();

 private:
  void Play();
};

}  // namespace Orvane::Cantrels
