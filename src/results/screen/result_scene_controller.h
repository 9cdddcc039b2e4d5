#pragma once

#include "engine/ui/controls.h"
#include "navigation/screen_stack/ss_controller.h"
#include "results/classic/star_crown_result_controller.h"
#include "results/presentation/new_result_screen_controller.h"
#include "results/presentation/result_standing.h"
#include "results/screen/result_ending.h"
#include "rewards/reward_flight.h"
#include "session/run_result.h"
#include "ui/visual_state/visual_state.h"

namespace orv {
struct AdsEvent;
}
namespace Orvane::Playlist {
class PlaylistResultComponent;
}
struct PlayRules;

namespace Orvane::Cantrels {

// The screen after a song. It shows what the last run came to, which is booked already, and leads on: to the
// same song, to the next one, or home. A song that is to begin anew it starts at once.
class ResultSceneController : public SSController {
  DESCRIBED;

 public:
  static Event<>& OnReplayingSong();  // by the player; a restart on the way tells nobody

  // ---- The buttons (result_actions.cpp). Once one has led away, none of them acts.
  void OnReplayClick();
  void NextSong();
  void Menu();
  void AddToPlaylist();

  // What those rules name comes in place of the songs, and then hears what the result has told meanwhile.
  void BringEnding(const PlayRules& rules);

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnableFS() override;
  void OnDisabled() override;
  void OnKeyBack() override;

  // For pictures.
  void ShowSample() { ShowSampleRun(3, 0, false); }
  void ShowSampleEmpty() { ShowSampleRun(0, 0, false); }
  void ShowSampleTwoStars() { ShowSampleRun(2, 0, false); }
  void ShowSampleLong() { ShowSampleRun(3, 3, false); }
  void ShowSampleClassic() { ShowSampleRun(3, 0, true); }
  void ShowSampleClassicEmpty() { ShowSampleRun(0, 0, true); }
  void ShowSampleClassicTwoStars() { ShowSampleRun(2, 0, true); }
  void ShowSampleClassicLong() { ShowSampleRun(3, 3, true); }
  void ShowSamplePlace() {
    ShowSample();
    standing->ShowSample("12", false);
  }
  void ShowSamplePlaceLong() {
    ShowSampleLong();
    standing->ShowSample("123456", true);
  }

 private:
  using Run = std::shared_ptr<const RunResult>;
  void ShowSampleRun(int stars, int crowns, bool isClassic);

  void ShowRun(Run run);
  Routine Present();
  void OnPresented();  // all has been told: the way on stands out
  void Report() const;

  // ---- What comes before it, and around it (result_sequence.cpp)
  void AskForAd();
  void OnAdEvent(const orv::AdsEvent& event);
  void LoadResultPopups();
  void InviteToChallenge();
  Routine ShowMissions();
  bool IsUndisturbed() const;
  static bool IsRestarting();  // this screen is only passed through

  // ---- What stands below
  void TakeEnding(ResultEnding& taken);
  void ShowEnding();
  Routine TellEnding(void (ResultEnding::*news)());
  void ShowButtons();
  void OnNextChanged(Message&) { ShowButtons(); }
  void OnChangeScene(Message& message);

  bool Leave();  // false when that has happened already
  void Play(const PlayRequest& request);
  NewResultScrollAnim& Header() const;

  Ref<Orvane::NewResultScreenController> newResult;
  Ref<StarCrownResultController> classicResult;
  Ref<ResultStanding> standing;
  Ref<ResultEnding> ending;  // none while it is on its way
  Ref<Orvane::Playlist::PlaylistResultComponent> nextOfPlaylist;
  Ref<RewardFlight> flight;  // to the coins and diamonds above
  Ref<SceneObject> homeButton, playlistButton;
  // On the buttons for the next and the same song, when it comes after one.
  Ref<SceneObject> advert, replayAdvert;
  Ref<VisualState> buttons;  // which one is the thing to press: Replay, Next

  Run run_;
  bool isTutorialUI = false;  // a new player's first result: nothing but the way on
  bool _isUsingNewScreen = false;
  bool isLeaving_ = false;
  bool maySurveyCome_ = false;  // once for each run, and not after the first
  bool isPresenting_ = false, arePopupsDue_ = false;
  bool isAdOpen_ = false, wasAdShown_ = false;
};

}  // namespace Orvane::Cantrels
