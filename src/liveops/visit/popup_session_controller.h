#pragma once

#include "base/bus/message_bus.h"
#include "engine/time/routine.h"

// A visit at home. A second after the player has come, and only while nothing else goes on there, it brings
// one thing: the first that waits. All else is for the next visit. Each song makes a new home, and with it a
// new visit.
class PopupSessionController : public Component {
 public:
  static bool& haveSeenMainSonglist();
  static bool& firstOpenSongList();  // this run had a visit

  void ContinueProgressScene();
  bool IsHomeFree() const;
  bool IsQuietOver() const { return isQuietOver_; }
  bool MayBringMore() const { return flowPopupCoroutine_.IsRunning() && !isTurnTaken_; }
  bool TakesTurn() { return !std::exchange(isTurnTaken_, true); }

  // Each opens what it has to show, if it has something, and says so.
  bool CheckShowIngamePopup();
  static bool CheckShowOnboardingOnline();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine CheckAndShowPopupWithFlow();
  bool Greet(bool isFirst);
  bool IsAskedForName() const;
  void OnSetSceneType(Message& message);

  RoutineHandle flowPopupCoroutine_;
  bool hasBegun_ = false, isQuietOver_ = false, isTurnTaken_ = false;
};

// For who wants to show something at home outside of the visit's order: ask both, the second only with
// something to show.
bool IsHomeFree();         // nothing lies over home, and nothing is on its way there or away
bool TakesTurn();          // yes to the first who asks in a visit of the grown-up
bool IsVisitQuietOver();   // its first second, in which nothing comes
bool MayVisitBringMore();  // it has brought nothing by itself, and still looks
