#pragma once

#include "base/bus/message_bus.h"
#include "legacy/notes/continue_widgets.h"
#include "navigation/view_stack/sv_view.h"

enum class RewardVideoResult : int32_t;

namespace Orvane::Cantrels {

// After a loss in the generation before: eight seconds to go on, for diamonds or for a video.
class ContinuePopUpControllerSyncOp3 : public SVView {
 public:
  // What it is opened with.
  struct Offer {
    std::function<void(bool isContinue)> callback;  // gets the answer, once
    int numContinue = 0, price = 0;
    int stars = 0, score = 0, best = 0, notesToStar = 0;
  };

  Ref<CountdownView> countdown;
  Ref<SceneObject> option1;           // left out from the third time on
  Ref<SceneObject> objPup1, objPup2;  // the offer; the question before it is let go
  Ref<RecordView> starView, crownView;
  Ref<TextOrv> lbSupportiveMessage;
  Ref<TextOrv> lbPriceToContinue;

  void OnSet(const Any& data) override;
  void OnKeyBack() override;
  void OnClose() override { FinishGame(); }
  void OnEnabled() override;
  void ContinueGame();
  void ShowVideoReward();
  void FinishGame();

  void ShowSample() { OnSet(Offer{.price = 5, .stars = 1, .score = 150, .best = 200, .notesToStar = 30}); }
  void ShowSampleNearBest() {
    OnSet(Offer{.price = 10, .stars = 2, .score = 180, .best = 200, .notesToStar = 30});
  }
  void ShowSampleBest() {
    OnSet(Offer{.price = 10, .stars = 4, .score = 1480, .best = 200, .notesToStar = 30});
  }
  void ShowSampleLate() {
    OnSet(Offer{.numContinue = 2, .price = 15, .stars = 1, .score = 150, .best = 200});
  }
  void ShowSampleReminder();

 private:
  void ShowMessage();
  void ShowVideoRewardSuccess(Message& message);
  void OnVideo(RewardVideoResult) {}
  void Close(bool isContinue);
  void Log(const char* event) const;

  Offer offer_;
  bool endGame = false, continueTap = false;
  int turnClick = 0;
};

}  // namespace Orvane::Cantrels
