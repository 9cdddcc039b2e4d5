#pragma once

#include "engine/ui/recycling_list.h"
#include "liveops/weekly/weekly_challenge_carousel.h"
#include "ui/text/move_text_box.h"

namespace Orvane {

// The songs of the week with a button to play, and the board with the player's own row at its foot.
class WeeklyChallengeMainUI : public Component {
 public:
  Ref<WeeklyChallengeCarouselView> _carouselView;
  Ref<MoveTextBox> _songName;
  Ref<TextOrv> _artistName, _highscore, number;
  Ref<SceneObject> video;  // the sign on the button for another try
  Ref<LeaderboardItem> _leaderboardItemSelf;
  Ref<RecyclingList> _loopListView;
  Event<> OnClose;

  void Show();
  void Close();
  void OnPlayButtonClick();
  void ShowWeeklyChallengeInfo();

  void OnEnabled() override;
  void ShowSample() { ShowSampleWeek(3, false); }
  void ShowSampleEmpty() { ShowSampleWeek(0, false); }
  void ShowSampleLong() { ShowSampleWeek(5, true); }

 private:
  void ShowSampleWeek(int played, bool isLong);
  void OnCarouselViewActiveCellChanged(const SongRow& song);
  void RefreshLeaderBoard();
  void OnVideoWatched(Message& message);

  std::vector<LeaderboardItemViewModel> _leaderBoardItems;
  bool _initialized = false;
};

// The board of the week into a list, and the player's own row beside it.
void ShowWeeklyBoard(RecyclingList& list, LeaderboardItem& self, std::vector<LeaderboardItemViewModel>& rows);

}  // namespace Orvane
