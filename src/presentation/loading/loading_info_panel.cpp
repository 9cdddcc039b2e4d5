/*
 * Shows loading progress as a bar with a text, and turns to retry and home buttons when an error
 * is reported. Reports from PlayLoading set a target share, and a tween moves the bar towards it,
 * rewriting the text on its way. Waiting looks at the target and not at the bar, so whoever waits
 * can go on while the bar still lags, and then fill it. BeginSong has to clear the state of the
 * former song before a new wait starts.
 */
#include "presentation/loading/loading_info_panel.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"

DESCRIBE(LoadingInfoPanel) {
  field("_loadingButtons", &LoadingInfoPanel::_loadingButtons).Required();
  field("_loadingBar", &LoadingInfoPanel::_loadingBar).Required();
  field("_loadingMessage", &LoadingInfoPanel::_loadingMessage).Required();
  method("ButtonRetry_OnClick", &LoadingInfoPanel::ButtonRetry_OnClick);
  method("ButtonHome_OnClick", &LoadingInfoPanel::ButtonHome_OnClick);
}

namespace {
struct PanelNews {
  Event<> home, retry;
};
}  // namespace

Event<>& LoadingInfoPanel::OnButtonHomeClicked() {
  return PerRun<PanelNews>().home;
}
Event<>& LoadingInfoPanel::OnButtonRetryClicked() {
  return PerRun<PanelNews>().retry;
}

void LoadingInfoPanel::OnEnabled() {
  // Removing first keeps a repeated enabling from adding the handlers twice.
  OnDisabled();
  PlayLoading::OnInitialized().Add(this, &LoadingInfoPanel::OnInitialized);
  PlayLoading::OnLoadingInfoUpdated().Add(this, &LoadingInfoPanel::OnLoadingInfoUpdated);
}
void LoadingInfoPanel::OnDisabled() {
  PlayLoading::OnInitialized().Remove(this, &LoadingInfoPanel::OnInitialized);
  PlayLoading::OnLoadingInfoUpdated().Remove(this, &LoadingInfoPanel::OnLoadingInfoUpdated);
}

void LoadingInfoPanel::OnInitialized() {
  if (!_playLoading) _playLoading = FindOfType<PlayLoading>();
}

// ---- The way of a song

void LoadingInfoPanel::BeginSong() {
  HideButtons();
  // A tween still running would write the old song's progress back over the 0.
  _loadingBarTween.Kill();
  _loadingBar->SetSilently(0);
  message_.clear();
  _loadingMessage->SetPlainText("");
  // Left at 1 from the last song, it would end the next wait at once.
  _normalizedLoadingPercent = 0;
}

Wait LoadingInfoPanel::WaitForLoadingProgress() const {
  return Until([this] { return _normalizedLoadingPercent >= 1; });
}

void LoadingInfoPanel::OnLoadingInfoUpdated(float percent, const std::string& message, bool isError) {
  if (isError) {  // no progress any more
    _loadingBarTween.Kill();
    // With message_ empty ShowProgress leaves the text alone, so the error stays readable.
    message_.clear();
    _loadingMessage->SetPlainText(message);
    return _loadingButtons->SetActive(true);
  }
  message_ = message;
  for (const std::string_view stop : {".", "\u3002"})  // a sentence gets the dots as well
    while (message_.ends_with(stop)) message_.resize(message_.size() - stop.size());
  // Shows the new message at once with the share the bar has now; the tween then counts on from
  // there.
  ShowProgress(_loadingBar->Value());
  _normalizedLoadingPercent = percent / 100;
  if (percent >= 100) HideButtons();  // it came in spite of an error
  TweenLoadingBarValue();
}

// Text and bar tell the same.
void LoadingInfoPanel::ShowProgress(float share) {
  _loadingBar->SetValue(share);
  // "Loading song." at a share of 0.4 reads "Loading song... 40%".
  if (!message_.empty()) _loadingMessage->SetPlainText(message_ + "... " + ToText(share * 100, 0) + "%");
}

// As loading feels: never twice the same.
void LoadingInfoPanel::TweenLoadingBarValue() {
  constexpr Ease kEases[] = {Ease::Linear,    Ease::InSine,     Ease::OutSine,   Ease::InOutSine,
                             Ease::InQuad,    Ease::OutQuad,    Ease::InOutQuad, Ease::InCubic,
                             Ease::OutCubic,  Ease::InOutCubic, Ease::InQuart,   Ease::OutQuart,
                             Ease::InOutQuart};
  MoveBar(Dice().Range(1.0f, 2.0f), kEases[Dice().Range(0, int(std::size(kEases)))]);
}

void LoadingInfoPanel::MoveBar(float seconds, Ease ease) {
  // The new tween starts where the old one left the bar: at 0.3 on its way to 0.5, a report of 80
  // sends it from 0.3 to 0.8 without a jump.
  _loadingBarTween.Kill();
  const auto show = [this](float value) { ShowProgress(value); };
  _loadingBarTween = TweenNumber(*this, _loadingBar->Value(), _normalizedLoadingPercent, seconds, show)
                         .SetEase(ease)
                         .SetRealTime();
}

// ---- After an error

void LoadingInfoPanel::ButtonRetry_OnClick() {
  if (!_playLoading) return;
  HideButtons();
  message_.clear();
  _loadingMessage->SetPlainText(Localization::Get("RetryingProcess"));
  _playLoading->OnClick_Retry();
  // Listeners hear of it after PlayLoading was asked. The progress isn't reset here, so the bar
  // stays where the error stopped it until the next report.
  OnButtonRetryClicked()();
}

void LoadingInfoPanel::ButtonHome_OnClick() {
  if (!_playLoading) return;
  HideButtons();
  message_.clear();
  _loadingMessage->SetPlainText(Localization::Get("ReturningHome"));
  _playLoading->OnClick_Home();
  OnButtonHomeClicked()();
}
