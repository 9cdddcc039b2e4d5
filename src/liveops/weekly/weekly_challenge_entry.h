#pragma once

#include "actions/home_shell.h"
#include "cards/song_cover.h"
#include "engine/ui/canvas.h"
#include "liveops/weekly/weekly_challenge_main_ui.h"
#include "ui/prefab_loader.h"

namespace Orvane {

// "3d 04:05:06"; the days only while there are any.
std::string WeeklyCountdown(double secondsLeft);

// How much is left of the week, on a label.
class WeeklyChallengeTimer : public Component {
 public:
  Ref<TextOrv> _endTimerTickText;
  void OnEnabled() override { StartRoutine(EndTimerTick()); }

 private:
  Routine EndTimerTick();
};

// The week on one card of the tab "Battle", which opens its screen.
class WeeklyChallengeInfoCard : public Component {
 public:
  Ref<TextOrv> _currentRankText, _weeklyChallengeNumberText, _endTimeText;
  Ref<Button> _cardButton;
  std::vector<Ref<SongCover>> covers;
  Ref<PrefabLoader> _prefabLoader;            // of the screen
  Event<SceneObject*> InfoCardClickCallback;  // it is shown

  void Init();  // once there is a week
  void ShowPlayerRank();
  void OnInfoCardClick() { StartRoutine(InitUI()); }

  void OnCreated() override;
  void OnEnabled() override;
  void ShowSample() { ShowSampleWeek(3, false); }
  void ShowSampleEmpty() { ShowSampleWeek(0, false); }
  void ShowSampleLong() { ShowSampleWeek(5, true); }

 private:
  void ShowSampleWeek(int played, bool isLong);
  Routine InitUI();
  Routine EndTimerTick();
  void ShowEndDate();
  void ShowEndEventInfo();
};

// What the tab "Battle" has of the week: the card, or the whole screen in place of all.
class UGUI_Battle : public Component, public HomeTabView {
 public:
  Ref<WeeklyChallengeInfoCard> _weeklyChallengeInfoCard;
  Ref<SceneObject> _loadingIndicator;
  Ref<SceneObject> parts;  // of the tab, which the screen covers

  void InitWeeklyChallenge(bool showUIAfterInit);
  void OnTabOpened() override;
  bool OnKeyBack() override;

  void OnCreated() override;
  void OnDisabled() override;

 private:
  WeeklyChallengeMainUI* Screen() const;  // while it is open
  void OnStartWeeklyChallengeEvent(Message& message);
  void OnInfoCardClick(SceneObject* screen);
  void OnWeeklyChallengeMainUIClose();
};

}  // namespace Orvane
