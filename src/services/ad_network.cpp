/*
 * Plays adverts without a real one: either an answer set beforehand or, for rewarded ones with no
 * such answer, a card that counts down three seconds. A listener hears Shown, then Rewarded if it
 * was earned, then Closed; a refusal or failure is a single message instead.
 */
#include "services/ad_network.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/object/object.h"
#include "engine/scene/scenes.h"
#include "engine/time/routine.h"
#include "engine/time/scheduler.h"
#include "engine/ui/graphic.h"

using namespace engine;

// The card. It lies over everything.
class AdCard : public Component {
  DESCRIBED;

 public:
  AdNetwork::Listener listener = [](AdNews) {};

  void OnFirstFrame() override { StartRoutine(Run()); }
  void Close() {
    // An empty listener means already closed, so the end of Run does nothing after an early Close,
    // and no Rewarded is sent.
    if (!listener) return;
    Destroy(object());
    std::exchange(listener, {})(AdNews::Closed);
  }

 private:
  Routine Run() {
    listener(AdNews::Shown);
    for (int left = 3; left > 0; --left) {
      if (countdown) countdown->SetText(std::to_string(left));
      co_await RealSeconds(1);
    }
    if (listener) listener(AdNews::Rewarded);
    Close();
  }

  Ref<Label> countdown;
};
DESCRIBE(AdCard) {
  field("countdown", &AdCard::countdown);
  method("Close", &AdCard::Close);
}

namespace {

void Answer(AdAnswer answer, bool hasReward, const AdNetwork::Listener& listener) {
  // A time-out reports nothing at all, so the listener waits in vain.
  if (answer == AdAnswer::TimeOut) return;
  // Answers after the caller has returned; the capture copies the listener, as the reference would
  // be gone by then.
  CallLater(0, [=] {
    if (answer == AdAnswer::Refuse) return listener(AdNews::NotReady);
    if (answer == AdAnswer::Fail) return listener(AdNews::Failed);
    listener(AdNews::Shown);
    if (hasReward) listener(AdNews::Rewarded);
    listener(AdNews::Closed);
  });
}

}  // namespace

void AdNetwork::ShowInterstitial(Listener listener) {
  Answer(interstitial, false, listener);
}

void AdNetwork::ShowRewarded(Listener listener) {
  const Ref<Template> card = rewarded ? nullptr : LoadResource<Template>("templates/AdCard");
  // No set answer and no card to load counts as Refuse.
  if (!card) return Answer(rewarded.value_or(AdAnswer::Refuse), true, listener);
  SceneObject& shown = Instantiate(*card);
  KeepAcrossScenes(shown);
  shown.Get<AdCard>()->listener = std::move(listener);
}

AdNetwork& adNetwork() {
  return PerRun<AdNetwork>();
}
