#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "game.h"

// Turns its object for as long as it is seen: something is being waited for.
class Spin : public Component {
 public:
  float degreesPerSecond = 180;
  void OnFrame() override {
    object().SetLocalRotation(object().LocalRotation() + degreesPerSecond * Time().RealDeltaTime());
  }
};

DESCRIBE(Spin) {
  field("degreesPerSecond", &Spin::degreesPerSecond);
}
