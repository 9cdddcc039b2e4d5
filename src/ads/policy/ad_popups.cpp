/*
 * Runs two popups around ads. The break popup picks a line of thanks, counts down for
 * adBreakLifeSpan seconds and has InterstitialBreakHandler close it. The waiting popup stands
 * while AdHelper looks for a video and closes on WaitingAdsCallback; closed through its own
 * OnClose, it announces a cancel.
 */
#include "ads/policy/ad_popups.h"

#include "ads/ad_helper.h"
#include "ads/policy/interstitial_break_handler.h"
#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/data/random.h"
#include "ui/text/text_orv.h"

DESCRIBE(InterstitialBreakPopup) {
  base<SVView>();
  field("content", &InterstitialBreakPopup::content);
  field("Countdown", &InterstitialBreakPopup::Countdown);
  field("_countDownText", &InterstitialBreakPopup::_countDownText);
  method("ShowSample", &InterstitialBreakPopup::ShowSample);
  method("ShowSampleLong", &InterstitialBreakPopup::ShowSampleLong);
}
DESCRIBE(WaitingAdsPopup) {
  base<SVView>();
  method("ShowSample", &WaitingAdsPopup::ShowSample);
}

namespace {

constexpr std::pair<const char*, const char*> kThanks[] = {
    {"1092", "Thanks for watching. Ads help us bring you the best games ever!"},
    {"1093", "Thanks for watching. Your support motivates us to go further!"},
    {"1094", "Thanks for watching. Relax your fingers and get ready for next challenges!"}};

}  // namespace

// ---- The break

void InterstitialBreakPopup::OnEnabled() {
  SVView::OnEnabled();
  ShowLine(size_t(Dice().Range(0, int(std::size(kThanks)))));
  StartRoutine(CountDown());
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("is_ad_break_shown");
}

// The index has to stay below 3, the number of lines in kThanks.
void InterstitialBreakPopup::ShowLine(size_t index) {
  const auto& [key, text] = kThanks[index];
  content->SetText(Localization::Get(key, text, false, false));
}

Routine InterstitialBreakPopup::CountDown() {
  const float all = InterstitialBreakHandler::Instance()->optData().adBreakLifeSpan;
  // With 3 seconds the text starts at 3 and shows 0 during the last one, as int cuts off the
  // fraction. A life span of 0 skips the loop, so nothing is divided by it.
  for (float left = all; left > 0; left -= Time().DeltaTime()) {
    Countdown->style.fillAmount = left / all;
    _countDownText->SetText(std::to_string(int(left)));
    co_await EndOfFrame();
  }
  InterstitialBreakHandler::Instance()->ClosePopup();
}

void InterstitialBreakPopup::ShowSample() {
  ShowLine(0);
}
void InterstitialBreakPopup::ShowSampleLong() {
  // The longest of the three lines.
  ShowLine(2);
}

// ---- The search for a video

void WaitingAdsPopup::OnEnabled() {
  SVView::OnEnabled();
  MessageBus::Hear(MessageBusType::WaitingAdsCallback, this, &WaitingAdsPopup::OnAnswer);
}

// The answer may have come before this, for which it would stay open.
void WaitingAdsPopup::OnSet(const Any&) {
  if (!AdHelper::Instance()->IsLookingForVideo()) SVView::OnClose();
}

void WaitingAdsPopup::OnClose() {
  // OnAnswer and OnSet call SVView::OnClose directly, so an answer is not announced as the player
  // giving up.
  MessageBus::Announce(Message(MessageBusType::WaitingAdsCancel));
  SVView::OnClose();
}
