#pragma once

#include "engine/input/touch.h"
#include "engine/ui/graphic.h"
#include "game.h"

// A sprite or picture to press: it sinks under the finger and comes back.
class SpriteButton : public Component, public TouchTarget {
 public:
  Ref<SceneObject> objBtnScale;  // what sinks; none: its own object
  Vec2 originScale;              // where it comes back to; 0: as it stands when it is made
  Vec2 scaleAdd{-0.1f, -0.1f};
  float duration = 0.2f;
  Event<> OnButtonClicked;

  void Init();
  void OnCreated() override;
  void OnPressed(const Touch&) override { Scale(originScale + scaleAdd); }
  void OnClicked(const Touch&) override;
  void OnLeft(const Touch&) override { Scale(originScale); }

 private:
  void Scale(Vec2 to);
};

// Makes something grow a little while a finger is on it.
class ScaleBtnEffect : public Component, public TouchTarget {
 public:
  Ref<SceneObject> objBtnScale;  // none: its own object

  void OnFirstFrame() override;
  void OnEntered(const Touch&) override { Scale(0.05f); }
  void OnReleased(const Touch&) override { Scale(0); }
  void OnLeft(const Touch&) override { Scale(0); }

 private:
  void Scale(float more);
  Vec2 currentScale_{1, 1};
};

// One tab of a row, in one of two looks. Whoever has the row lets go of the others.
class Tab : public Component {
 public:
  Ref<Image> imgBackground;
  Ref<Sprite> normalColor, selectedColor;
  Ref<Label> txtName;
  Colour normalTextColor, selectedTextColor;
  std::function<void()> selectAction;
  std::string tabContext;
  bool isSelected = false;

  void SetUp(std::string_view context, std::function<void()> action);
  void PressButton();
  void SetSelected(bool selected);
  void updateUI();
  void OnFirstFrame() override { updateUI(); }
};

// Answers the first touch that somebody waits for, and no other.
class VisualButtonAlbum : public Component, public TouchTarget {
 public:
  std::function<void()> touchCallback;
  void OnClicked(const Touch&) override;

 private:
  bool isClicked_ = false;
};

// Fades all pictures and texts of a branch.
class SetAlphaInEditor : public Component {
 public:
  void SetAlpha(float alpha);
  void Show() { SetAlpha(1); }
  void Hide() { SetAlpha(0); }
};
