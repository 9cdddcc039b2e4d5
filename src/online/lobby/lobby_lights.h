#pragma once

#include "online/lobby/seat_view.h"

// What the lobby's lamps tell: somebody looks for company, and everybody is here.
class LobbyLights : public Component {
 public:
  std::vector<Ref<MutilItemView>> seats;
  Ref<CanvasGroup> ring, night;  // the ring runs outwards, then it gets dark towards the song

  void Search();  // one empty seat after the other
  void Rest();
  void Found();

 private:
  Routine LookAround();
  RoutineHandle search_;
};
