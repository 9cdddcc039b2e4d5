/*
 * Shows a short message in a box that fades in, stays and fades out. ShowText works on the one
 * shared instance and reuses its box, so a new message takes the place of the one on screen.
 */
#include "ui/toast_message.h"

#include "engine/scene/scenes.h"
#include "engine/time/tween.h"

namespace Orvane::Playlist::UI {

constexpr float kToastMargins = 120, kToastMarginsY = 28, kLowestToast = 72, kWidestToast = 540,
                kToastBottom = 150;

void ToastMessage::OnCreated() {
  SceneObject& layer = Instantiate(*LoadResource<Template>("templates/ToastLayer"), &object());
  layer.SetActive(true);
  group_ = layer.GetInChildren<CanvasGroup>(true);
  label_ = layer.FindBelow("Label")->Get<TextOrv>();
  group_->object().SetActive(false);
}

void ToastMessage::ShowText(std::string_view text, bool showInCenter, float share) {
  const Ref<ToastMessage> toast = Instance();
  if (!toast) return;
  SceneObject& box = toast->group_->object();
  Label& label = *toast->label_;
  label.SetPlainText(text);  // it may name what a player has named
  UiRect& rect = RectOf(box);
  rect.SetAnchor(showInCenter ? "centre" : "bottom");
  rect.position = {0, showInCenter ? 0 : kToastBottom};
  // The width is measured unwrapped, then the height wrapped within that width, so this order
  // matters. A line of 300 gives 420; one of 500 is held at 540.
  label.style.wrap = false;
  rect.SetWidth(std::min(label.PreferredSize().x + kToastMargins, kWidestToast));
  label.style.wrap = true;
  rect.SetHeight(std::max(label.PreferredSize().y + kToastMarginsY, kLowestToast));

  CanvasGroup& group = *toast->group_;
  // Stops the last message's fades, whose end would hide the box under the new one.
  KillTweens(group);
  box.SetActive(true);
  const auto fade = [&group](float from, float to, float seconds) {
    return TweenNumber(group, from, to, seconds, [&group](float alpha) { group.alpha = alpha; });
  };
  // Alpha is set to 0 right here, before the box can be drawn with an old value.
  fade(group.alpha = 0, 1, FADE_TIME * share);
  // The delay covers the fade in and the stay; `share` scales all stages alike.
  fade(1, 0, FADE_TIME * share).SetDelay((FADE_TIME + REMAIN_TIME) * share).OnComplete([&box] {
    box.SetActive(false);
  });
}

}  // namespace Orvane::Playlist::UI
