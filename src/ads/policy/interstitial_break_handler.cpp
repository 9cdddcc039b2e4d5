/*
 * Loads a popup and waits delayTime seconds, or closes it again, but only after
 * ABInterstitialBreakInit has found an option of zero or more; until then option_ is -1 and both
 * do nothing.
 */
#include "ads/policy/interstitial_break_handler.h"

#include "config/abtest/abtest_controller.h"
#include "navigation/view_stack/sv_root.h"

namespace {
constexpr const char* kBreakPopup = "InterstitialBreakPopup";
}

void InterstitialBreakHandler::ABInterstitialBreakInit() {
  option_ = AbtestController::Instance()->GetOptionAb(ABName::AB_INTERSTITIAL_ADS_BREAK_ANIM);
  if (option_ >= 0) optData_.Sanitise();
}

Routine InterstitialBreakHandler::ShowPopup() {
  if (option_ < 0) co_return;
  SV_Root::Instance()->LoadPopup(kBreakPopup);
  co_await Seconds(optData_.delayTime);
}

void InterstitialBreakHandler::ClosePopup() {
  if (option_ < 0) return;
  const quillet::sv2::SVManager& popups = *SV_Root::Instance()->DictManager.at(quillet::sv2::TypeView::POPUP);
  // The popup may not be there any more, so its view is tested first.
  if (SVView* const popup = popups.GetView(kBreakPopup)) popup->OnClose();
}
