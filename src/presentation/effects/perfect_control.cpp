/*
 * Shows the verdict on a touch by swapping a sprite and, for all but a normal one, firing an
 * animator trigger. PerfectControl takes a status, tells its listeners, and hands the status to
 * the next effect in its list, so with several effects a new verdict leaves the previous one
 * running. The two line effects subscribe on their first frame and answer beside it.
 */
#include "presentation/effects/perfect_control.h"

#include "engine/data/describe.h"

DESCRIBE(StatusPicture) {
  field("animator", &StatusPicture::animator);
  field("spriteImage", &StatusPicture::spriteImage).Required();
  field("lstSprite", &StatusPicture::lstSprite);
}
DESCRIBE(PerfectEffect) {
  base<StatusPicture>();
}
DESCRIBE(PerfectControl) {
  field("lstPerfect", &PerfectControl::lstPerfect);
  method("ShowStatus", &PerfectControl::ShowStatus);
  method("PlayAnimationLine", &PerfectControl::PlayAnimationLine);
}
DESCRIBE(LineCenterEffectOp1) {
  base<StatusPicture>();
  field("perfectCtr", &LineCenterEffectOp1::perfectCtr).Required();
}
DESCRIBE(LineCenterEffectOp2) {
  field("perfectCtr", &LineCenterEffectOp2::perfectCtr).Required();
  field("animator", &LineCenterEffectOp2::animator).Required();
}
DESCRIBE(LineCenterGamePlay) {}

void StatusPicture::SetPicture(size_t status) {
  // A status without a sprite keeps the picture that was there.
  if (spriteImage && status < lstSprite.size()) spriteImage->sprite = lstSprite[status];
}

void StatusPicture::ShowMoving(size_t status) {
  SetPicture(status);
  if (animator) animator->SetTrigger("Show");
}

void PerfectControl::ShowStatus(int status) {
  if (!needShow) return;
  if (!object().IsActiveInHierarchy()) {
    // From here on, calls stop at the first check until needShow is set again.
    needShow = false;
    return;
  }
  onShowStatus(status);
  if (lstPerfect.empty()) return;
  if (PerfectEffect* const effect = lstPerfect[size_t(count)].Get()) {
    switch (status) {
      case 0: effect->ShowNormal(); break;
      case 1: effect->ShowBad(); break;
      case 2: effect->ShowGood(); break;
      default: effect->ShowPerfect();
    }
  }
  // With three effects the turns go 0, 1, 2, 0; an empty entry still uses up its turn.
  count = (count + 1) % int(lstPerfect.size());
}

void LineCenterEffectOp1::OnFirstFrame() {
  if (perfectCtr) perfectCtr->onShowStatus.Add(this, &LineCenterEffectOp1::ShowStatus);
}

void LineCenterEffectOp1::ShowStatus(int status) {
  // Status 0 does nothing here, and unlike in PerfectControl a number above 3 is not taken as
  // perfect.
  if (status == 1) ShowBad();
  if (status == 2) ShowGood();
  if (status == 3) ShowPerfect();
}

void LineCenterEffectOp2::OnFirstFrame() {
  if (perfectCtr) perfectCtr->onShowStatus.Add(this, &LineCenterEffectOp2::ShowStatus);
}

void LineCenterEffectOp2::ShowStatus(int) {
  if (animator) animator->SetTrigger("Show");
}
