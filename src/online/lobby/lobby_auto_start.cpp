/*
 * Keeps the switch on the room's value and shows a wait while a change is asked for. A press only
 * raises the event; LoadingWhenSwitchMode begins the wait, and InitMode ends it with a new value
 * or, after ten seconds, with the old one.
 */
#include "online/lobby/lobby_auto_start.h"

DESCRIBE(AutoStartModeController) {
  field("checkboxObj", &AutoStartModeController::checkboxObj).Required();
  field("loadingSwitchMode", &AutoStartModeController::loadingSwitchMode).Required();
  method("OnSwitched", &AutoStartModeController::OnSwitched);
  event("pressed", &AutoStartModeController::pressed);
}

namespace {
constexpr double kSwitchPatience = 10;
constexpr std::string_view kTimeOut = "IETimeOutRequest";
}  // namespace

void AutoStartModeController::InitMode(bool isOn) {
  isProgressing = false;
  m_auto = isOn;
  checkboxObj->object().SetActive(true);
  checkboxObj->SetSilently(isOn);
  loadingSwitchMode->SetActive(false);
}

void AutoStartModeController::LoadingWhenSwitchMode() {
  isProgressing = true;
  checkboxObj->object().SetActive(false);
  loadingSwitchMode->SetActive(true);
  // Otherwise the limit of an earlier wait could cut this one short.
  StopRoutine(kTimeOut);
  StartRoutine(IETimeOutRequest(), kTimeOut);
}

Routine AutoStartModeController::IETimeOutRequest() {
  co_await Seconds(kSwitchPatience);
  // InitMode doesn't stop this routine, so the wait may be over already.
  if (isProgressing) InitMode(m_auto);
}

void AutoStartModeController::OnSwitched(bool) {
  checkboxObj->SetSilently(m_auto);
  pressed();
}
