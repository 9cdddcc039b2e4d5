#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "rankings/older/leader_board_home.h"

class MainMenuController;

// The older homes' tab for friends: ways to other players, gifts, and a small board.
class MergeScene_Aug2_Op_3_4 : public Component {
 public:
  Ref<SceneObject> table;
  Ref<LeaderBoardHome> leaderBoard;
  Ref<UiRect> panelScale;  // what its content moves in
  std::vector<Ref<SceneObject>> btnSetting;
  Ref<SceneObject> group1EventAndDailyReward, group2Dailyreward, group3Event, groupAllParent;
  Ref<SceneObject> MoreGameButton, MoreGameButtonAndAppleMusic;
  Ref<SceneObject> top, bot, end;  // what points at the battles stands between these

  void PlayBattleModeTap();
  void ChallengeModeTap();
  void FreeDiamondsTap();
  void MoreGame();
  void ShowDailyReward();
  void AppleMusic();
  void OpenOnlineMode();
  void OpenLeaderBoard();
  void OpenDailyQuest();
  void GoOnlineFromOnboarding();
  void SetupScreen();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void ShowSample();
  void ShowSampleLong();
  void ShowSamplePointer();

 private:
  Routine Arrive();
  void HidePointer();

  Ref<MainMenuController> menu_;  // while it points at the battles
};

// Places a panel between the bars. The heights and places are those of older screens, 640 wide; where ours
// are longer, there is more room.
struct OlderClip {
  static constexpr float kOurs = 588.0f / 640;  // of their units
  float y = 0, height = 0;
  static OlderClip For(const UiRect& panel, OlderClip tall, OlderClip wide, OlderClip tablet);
  void Apply(UiRect& panel) const;
};
