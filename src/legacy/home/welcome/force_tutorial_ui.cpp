/*
 * Points a hand and a short text at the thing to press in the song list's lesson. OnSet takes the
 * list, shows its current step and leaves a callback for later ones; OnFrame closes the popup once
 * the target is gone.
 */
#include "legacy/home/welcome/force_tutorial_ui.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "navigation/screen_stack/ss_scene_manager.h"

DESCRIBE(ForceTutorialUI) {
  base<SSController>();
  field("main", &ForceTutorialUI::main).Required();
  field("pontForceClick", &ForceTutorialUI::pontForceClick).Required();
  field("lblMessage", &ForceTutorialUI::lblMessage).Required();
  method("ShowSample", &ForceTutorialUI::ShowSample);
  method("ShowSampleLong", &ForceTutorialUI::ShowSampleLong);
}

void ForceTutorialUI::OnSet(const Any& data) {
  list_ = data.Or(Ref<Orvane::Cantrels::SongListView>());
  if (!list_) return;
  list_->setPosPointTutorial = [self = Ref(this)](Vec2 place, int step) {
    // The list may outlive this popup, so the reference is tested at each call.
    if (self) self->SetPosPointTutorial(place, step);
  };
  if (!list_->posPoint) return main->SetActive(false);
  const Canvas& canvas = *main->GetInParents<Canvas>();
  SetPosPointTutorial(OutlineOn(canvas, RectOf(*list_->posPoint)).centre, list_->currentStep);
}

// It goes with what it points at.
void ForceTutorialUI::OnFrame() {
  const bool hasClosed = !list_ || !list_->posPoint || !list_->posPoint->IsActiveInHierarchy();
  // Hiding main first means that closing is asked for once, since the next frame stops here.
  if (!hasClosed || !list_.Identity() || !main->IsActive()) return;
  main->SetActive(false);
  if (const auto screens = SSSceneManager::Instance()) screens->ClosePopupWithName(object().name());
}

void ForceTutorialUI::SetPosPointTutorial(Vec2 place, int step) {
  constexpr float kHand = 130, kGap = 60;  // the hand hangs below its fingertip
  LogInfo("SetPosPointTutorial " + ToText(place.x) + " " + ToText(place.y));
  main->SetActive(true);
  pontForceClick->SetLocalPosition(place);
  SetLblMessage(step);
  // In the upper half the text goes below the target, otherwise above it. With a label 40 high, a
  // target at 200 puts its centre at 200 - 130 - 20 = 50, and one at -200 puts it at -200 + 60 +
  // 20 = -120.
  const float way = place.y > 0 ? -kHand : kGap;
  const float half = RectOf(lblMessage->object()).Height() / 2;
  lblMessage->StandAt(*main->GetInParents<Canvas>(), {place.x, place.y + way + std::copysign(half, way)},
                      {place.x, place.y, 0, 0});
}

void ForceTutorialUI::SetLblMessage(int step) {
  constexpr float kFontSize = 24;
  // Other steps keep the text that is there.
  if (step == 1 || step == 2) lblMessage->Say(Localization::Get(step == 1 ? "315" : "316"), kFontSize);
}
