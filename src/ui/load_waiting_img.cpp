/*
 * Asks in each frame whether the listed pictures have loaded, and shows either the waiting panel
 * or the content. Once they have, or the time is up, it disables itself, and enabling it again
 * starts a new wait.
 */
#include "catalogue/assets/bundles/load_ab.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "ui/panels.h"

// Shows that something comes until a set of pictures is there, or for as long as anybody would wait.
class LoadWaitingImg : public Component {
 public:
  Ref<CanvasGroupController> WaitingLayout, ObjLayout;  // meanwhile, and then
  std::vector<Ref<LoadABImage2>> ListLoadAbImg;
  float TimeOut = 3;  // seconds
  float CurrentTimeout = 0;

  void OnEnabled() override {
    CurrentTimeout = 0;
    Show(false);
  }
  void OnFrame() override;

 private:
  void Show(bool isDone) {
    // The waiting panel's object is switched off as well, while the content's object stays active
    // even when it can't be seen.
    if (WaitingLayout) WaitingLayout->ToggleOnOff(!isDone, true);
    if (ObjLayout) ObjLayout->ToggleOnOff(isDone);
  }
};

DESCRIBE(LoadWaitingImg) {
  field("WaitingLayout", &LoadWaitingImg::WaitingLayout).Required();
  field("ObjLayout", &LoadWaitingImg::ObjLayout).Required();
  field("ListLoadAbImg", &LoadWaitingImg::ListLoadAbImg);
  field("TimeOut", &LoadWaitingImg::TimeOut);
}

void LoadWaitingImg::OnFrame() {
  // Empty entries count as loaded, and an empty list is done in the first frame.
  bool isDone = std::ranges::all_of(
      ListLoadAbImg, [](const Ref<LoadABImage2>& each) { return !each || each->isLoadSuccess; });
  CurrentTimeout += float(Time().DeltaTime());
  if (!isDone && CurrentTimeout > TimeOut) {
    LogError("Fail to waiting this gameObject " + object().name());
    isDone = true;
  }
  Show(isDone);
  if (isDone) SetEnabled(false);
}
