/*
 * Plays the ways in which a scene comes and goes, each as a function of the real time since its
 * start. Play picks the method for a way, Begin notes the way and the start time, and OnFrame
 * places the object until the duration is over and the state falls back to NO_ANIM. Slides and the
 * scale motion differ in what Move does; SSAnimation samples a clip instead.
 */
#include "navigation/screen_stack/ss_motion.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "navigation/screen_stack/ss_scene_manager.h"

DESCRIBE(SSMotion) {}
DESCRIBE(SSuGUIBaseAnimation) {
  base<SSMotion>();
}
DESCRIBE(SSuGUIHorizontalSlideAnimation) {
  base<SSuGUIBaseAnimation>();
}
DESCRIBE_ENUM(SSDirection) {
  value("FROM_BOTTOM", SSDirection::FROM_BOTTOM);
  value("FROM_TOP", SSDirection::FROM_TOP);
}
DESCRIBE(SSuGUIVerticalSlideAnimation) {
  base<SSuGUIBaseAnimation>();
  field("m_Direction", &SSuGUIVerticalSlideAnimation::m_Direction);
}
DESCRIBE(SSuGUIScaleAnimation) {
  base<SSuGUIBaseAnimation>();
}
DESCRIBE(SSAnimation) {
  base<SSMotion>();
  field("m_ShowClip", &SSAnimation::m_ShowClip);
  field("m_HideClip", &SSAnimation::m_HideClip);
  field("m_ShowBackClip", &SSAnimation::m_ShowBackClip);
  field("m_HideBackClip", &SSAnimation::m_HideBackClip);
}

float SSMotion::Duration(AnimType way) const {
  switch (way) {
    case AnimType::SHOW: return TimeShow();
    case AnimType::SHOW_BACK: return TimeShowBack();
    case AnimType::HIDE: return TimeHide();
    case AnimType::HIDE_BACK: return TimeHideBack();
    case AnimType::NO_ANIM: break;
  }
  return 0;
}

void SSMotion::Play(AnimType way) {
  switch (way) {
    case AnimType::SHOW: return PlayShow();
    case AnimType::SHOW_BACK: return PlayShowBack();
    case AnimType::HIDE: return PlayHide();
    case AnimType::HIDE_BACK: return PlayHideBack();
    case AnimType::NO_ANIM: break;
  }
}

void SSMotion::OnFirstFrame() {
  // With a manager, the screen stack starts the motion itself, and a second start here would
  // disturb it.
  if (!SSSceneManager::Instance()) PlayShow();
}

void SSuGUIBaseAnimation::Begin(AnimType way, Vec2 from, Vec2 to) {
  m_State = way;
  m_Time = Time().FrameRealTime();
  m_MaxTime = Duration(way);
  m_Start = from;
  m_End = to;
}

void SSuGUIBaseAnimation::OnFrame() {
  if (m_State == AnimType::NO_ANIM) return;
  const double elapsed = Time().FrameRealTime() - m_Time;
  // The move comes before the test for the end, so the last frame still puts the object exactly at
  // its goal.
  Move(float(elapsed));
  if (HasCome(m_MaxTime, elapsed)) m_State = AnimType::NO_ANIM;
}

void SSuGUIBaseAnimation::Move(float seconds) {
  // Needs a duration above 0. With COMMON_TIME, 0.1 s after the start gives 0.1 / 0.25 = 0.4 of
  // the way; late frames are held at 1.
  const float way = std::clamp(seconds / m_MaxTime, 0.0f, 1.0f);
  RectOf(object()).position = m_Start + (m_End - m_Start) * way;
}

Vec2 SSuGUIBaseAnimation::CanvasSize() const {
  const Canvas* const canvas = object().GetInParents<Canvas>();
  return canvas ? RectOf(canvas->object()).Size() : kLayoutSize;
}

namespace {
constexpr float kLargest = 1.15f;
}

// The stack calls this a frame before Play, so a scene about to pop up isn't seen at full size in
// between.
void SSuGUIScaleAnimation::Reset(AnimType way) {
  if (way == AnimType::SHOW) object().SetLocalScale(0.0f);
  if (way == AnimType::HIDE) object().SetLocalScale(1.0f);
}

void SSuGUIScaleAnimation::PlayShow() {
  Begin(AnimType::SHOW, {}, {});
  m_StartScale = 0;
  m_EndScale = 1;
  // With 0.25 s in all, it is largest after 0.175 s when showing and, in PlayHide, after 0.075 s.
  m_BeforeEndTime = 0.7f * m_MaxTime;
  m_Reposition = false;
}

void SSuGUIScaleAnimation::PlayHide() {
  Begin(AnimType::HIDE, {}, {});
  m_StartScale = 1;
  m_EndScale = 0;
  m_BeforeEndTime = 0.3f * m_MaxTime;
  m_Reposition = false;
}

void SSuGUIScaleAnimation::Move(float seconds) {
  // The two ways for being covered and uncovered take their time but leave scale and position
  // alone.
  if (m_State != AnimType::SHOW && m_State != AnimType::HIDE) return;
  // A newly loaded scene is parked far outside; the first step brings it to the middle, and later
  // steps leave the position as it is.
  if (!std::exchange(m_Reposition, true)) RectOf(object()).position = {};
  const auto between = [](float from, float to, float share) {
    return from + (to - from) * std::clamp(share, 0.0f, 1.0f);
  };
  // Showing over 0.25 s: at 0.0875 s, half of the first part, the scale is 0.575; at 0.2125 s,
  // half of the second, it is 1.075, between 1.15 and 1.
  object().SetLocalScale(
      seconds <= m_BeforeEndTime
          ? between(m_StartScale, kLargest, seconds / m_BeforeEndTime)
          : between(kLargest, m_EndScale, (seconds - m_BeforeEndTime) / (m_MaxTime - m_BeforeEndTime)));
}

const Ref<Clip>& SSAnimation::ClipOf(AnimType way) const {
  return way == AnimType::SHOW        ? m_ShowClip
         : way == AnimType::HIDE      ? m_HideClip
         : way == AnimType::SHOW_BACK ? m_ShowBackClip
                                      : m_HideBackClip;
}

void SSAnimation::Reset(AnimType way) {
  if (const Ref<Clip>& clip = ClipOf(way)) clip->Sample(object(), 0);
}

void SSAnimation::Begin(AnimType way) {
  // A way without a clip starts nothing: the state stays NO_ANIM and OnFrame returns at once.
  m_State = ClipOf(way) ? way : AnimType::NO_ANIM;
  playing_.Bind(ClipOf(way).Get(), object());
  start_ = Time().FrameRealTime();
}

void SSAnimation::OnFrame() {
  if (m_State == AnimType::NO_ANIM) return;
  const float length = Duration(m_State), elapsed = float(Time().FrameRealTime() - start_);
  // Held at the clip's length, so a late frame still shows the last pose.
  playing_.Sample(std::min(elapsed, length));
  if (HasCome(length, elapsed)) m_State = AnimType::NO_ANIM;
}
