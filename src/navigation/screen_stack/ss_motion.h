#pragma once

#include "engine/draw/clip.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

// The ways in which a scene comes and goes.
enum class AnimType : int32_t {
  NO_ANIM = 0,
  SHOW = 1,       // it comes in
  SHOW_BACK = 2,  // what covered it goes away
  HIDE = 3,       // it goes away
  HIDE_BACK = 4,  // it is being covered
};

// Moves a scene in and out, in real time. It stands on an object below the scene's canvas; the screen stack
// asks it how long each way takes and starts it. On its own, without a stack, a scene shows itself.
class SSMotion : public Component {
 public:
  AnimType m_State = AnimType::NO_ANIM;  // what is under way

  virtual void Reset(AnimType) {}  // a frame before it plays
  virtual float TimeShow() const { return 0; }
  virtual float TimeHide() const { return 0; }
  virtual void PlayShow() {}
  virtual void PlayHide() {}
  virtual float TimeShowBack() const { return 0; }
  virtual float TimeHideBack() const { return 0; }
  virtual void PlayShowBack() {}
  virtual void PlayHideBack() {}

  float Duration(AnimType way) const;
  void Play(AnimType way);
  void OnFirstFrame() override;
};

// Moves a rectangle; by itself it only takes its time.
class SSuGUIBaseAnimation : public SSMotion {
 public:
  static constexpr float COMMON_TIME = 0.25f;

  float TimeShow() const override { return COMMON_TIME; }
  float TimeHide() const override { return COMMON_TIME; }
  float TimeShowBack() const override { return COMMON_TIME; }
  float TimeHideBack() const override { return COMMON_TIME; }
  void PlayShow() override { Begin(AnimType::SHOW, {}, {}); }
  void PlayHide() override { Begin(AnimType::HIDE, {}, {}); }
  void PlayShowBack() override { Begin(AnimType::SHOW_BACK, {}, {}); }
  void PlayHideBack() override { Begin(AnimType::HIDE_BACK, {}, {}); }
  void OnFrame() override;

 protected:
  void Begin(AnimType way, Vec2 from, Vec2 to);
  virtual void Move(float seconds);  // to where it is that long after its start
  Vec2 CanvasSize() const;

  Vec2 m_Start, m_End;
  double m_Time = 0;  // of the start
  float m_MaxTime = 0;
};

// In from the right; what it covers gives way by half.
class SSuGUIHorizontalSlideAnimation : public SSuGUIBaseAnimation {
 public:
  void PlayShow() override { Begin(AnimType::SHOW, {Width(), 0}, {}); }
  void PlayHide() override { Begin(AnimType::HIDE, {}, {Width(), 0}); }
  void PlayShowBack() override { Begin(AnimType::SHOW_BACK, {-Half(), 0}, {}); }
  void PlayHideBack() override { Begin(AnimType::HIDE_BACK, {}, {-Half(), 0}); }

 private:
  float Width() const { return CanvasSize().x; }
  float Half() const { return std::trunc(CanvasSize().x / 2); }
};

enum class SSDirection : int32_t { FROM_BOTTOM = 0, FROM_TOP = 1 };

class SSuGUIVerticalSlideAnimation : public SSuGUIBaseAnimation {
 public:
  SSDirection m_Direction = SSDirection::FROM_BOTTOM;

  void PlayShow() override { Begin(AnimType::SHOW, {0, Outside()}, {}); }
  void PlayHide() override { Begin(AnimType::HIDE, {}, {0, Outside()}); }

 private:
  float Outside() const { return m_Direction == SSDirection::FROM_TOP ? CanvasSize().y : -CanvasSize().y; }
};

// Pops up a little too large, and goes the same way.
class SSuGUIScaleAnimation : public SSuGUIBaseAnimation {
 public:
  void Reset(AnimType way) override;
  void PlayShow() override;
  void PlayHide() override;

 protected:
  void Move(float seconds) override;

 private:
  float m_StartScale = 0, m_EndScale = 1;
  float m_BeforeEndTime = 0;  // when it is largest
  bool m_Reposition = false;  // it has been put in the middle
};

// Plays a clip for each way.
class SSAnimation : public SSMotion {
 public:
  Ref<Clip> m_ShowClip, m_HideClip, m_ShowBackClip, m_HideBackClip;

  void Reset(AnimType way) override;
  float TimeShow() const override { return Length(m_ShowClip); }
  float TimeHide() const override { return Length(m_HideClip); }
  float TimeShowBack() const override { return Length(m_ShowBackClip); }
  float TimeHideBack() const override { return Length(m_HideBackClip); }
  void PlayShow() override { Begin(AnimType::SHOW); }
  void PlayHide() override { Begin(AnimType::HIDE); }
  void PlayShowBack() override { Begin(AnimType::SHOW_BACK); }
  void PlayHideBack() override { Begin(AnimType::HIDE_BACK); }
  void OnFrame() override;

 private:
  static float Length(const Ref<Clip>& clip) { return clip ? clip->length : 0; }
  const Ref<Clip>& ClipOf(AnimType way) const;
  void Begin(AnimType way);

  BoundClip playing_;
  double start_ = 0;
};
