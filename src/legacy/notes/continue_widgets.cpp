#include "legacy/notes/continue_widgets.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "ui/effects/fade_group.h"

using Orvane::Cantrels::RecordView;

DESCRIBE(CountdownView) {
  field("lbCountdown", &CountdownView::lbCountdown).Required();
  field("spriteCountdown", &CountdownView::spriteCountdown).Required();
}
DESCRIBE(RecordView) {
  field("recordItem", &RecordView::recordItem).Required();
  field("widget", &RecordView::widget).Required();
}

void CountdownView::DoCountdown(float duration, float timePerStep, std::function<void()> OnComplete) {
  StopCountdown();
  object().SetActive(true);
  currentCountdown = duration;
  lbCountdown->SetText(ToText(duration));
  const auto show = [=, this](float share) {
    spriteCountdown->style.fillAmount = share;
    const float steps = std::floor(share * duration / timePerStep + 1e-4f),
                left = duration - steps * timePerStep;
    if (left == currentCountdown) return;
    currentCountdown = left;
    lbCountdown->SetText(ToText(left));
  };
  show(0);
  tween = TweenNumber(*this, 0, 1, duration, show).SetEase(Ease::Linear).OnComplete(std::move(OnComplete));
}

namespace Orvane::Cantrels {

void RecordView::SetVisible(bool visible, float fadeDuration) {
  const float alpha = visible ? 1 : 0;
  KillTweens(*widget);
  if (fadeDuration <= 0) {
    object().SetActive(visible);
    widget->alpha = alpha;
    return;
  }
  if (visible) object().SetActive(true);
  FadeGroup(*widget, alpha, fadeDuration).OnComplete([this, visible] { object().SetActive(visible); });
}

void RecordView::ShowNumRecord(int num, bool hideInactive) {
  if (num > int(recordItem.size())) return;
  for (int i = 0; i < int(recordItem.size()); ++i) {
    const Ref<SceneObject>& mark = recordItem[size_t(i)];
    mark->SetActive(i < num || !hideInactive);
    mark->Find("On")->SetActive(i < num);
  }
}

}  // namespace Orvane::Cantrels
