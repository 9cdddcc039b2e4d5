#pragma once

#include <string>
#include <vector>

#include "devtools/panel/circle_gesture.h"
#include "engine/input/touch.h"
#include "game.h"

// The doors to the developers' tools. As shipped all are shut.
struct DeveloperDoors {
  static bool IsDeveloper();  // the build's, or the player's switch
  static bool MayTap();       // on hidden places, where the game's settings from afar allow it
  static bool MayDraw();      // circles, or press Space, anywhere
};

// Counts taps on something that doesn't look like a button. Ten of them, in one stay, knock at the door.
class HiddenTaps : public Component, public TouchTarget {
 public:
  void OnButtonClick(int index);
  void OnClicked(const Touch&) override { OnButtonClick(0); }
  void OnEnabled() override { Reset(); }

 protected:
  // Opens, or asks for the password first. None that was never set opens; an empty one isn't asked for.
  static void AskForPassword(const std::optional<std::string>& password, bool& alreadySuccess,
                             std::function<void()> open);

 private:
  virtual void Knock() = 0;
  void Reset();

  std::vector<int> points_;  // taps that each step still needs
  int curIndex_ = 0;
};

// The way to the developer panel. One of them, for the whole run, also watches for circles and the Space key.
class GMOpenFlow : public HiddenTaps {
 public:
  bool useGesture = false;

  static void CheckShowGM();
  static void ShowGM(bool show);
  void OnCreated() override;

 private:
  void Knock() override { CheckShowGM(); }
  void OnFinger(const Finger& finger);
  void OnKey(std::string_view key);

  CircleGesture gesture_;
};

// The way to the small panel with which content is approved.
class GMApprovalProcessFlow : public HiddenTaps {
 public:
  static void CheckShowGM();

 private:
  void Knock() override { CheckShowGM(); }
};
