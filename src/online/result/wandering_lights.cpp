#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/ui/graphic.h"

// A light that goes from one of its pictures to the next while something goes on.
class WanderingLights : public Component {
 public:
  void OnFrame() override {
    constexpr float kDim = 0.25f;
    constexpr double kStep = 0.4;  // seconds from one to the next
    const auto lights = object().children();
    const double count = double(lights.size()), place = std::fmod(Time().RealTime() / kStep, count);
    for (size_t i = 0; i < lights.size(); ++i) {
      const double away = std::abs(place - double(i)), around = std::min(away, count - away);
      lights[i]->Get<Image>()->colour.a = kDim + (1 - kDim) * float(std::max(1 - around, 0.0));
    }
  }
};

DESCRIBE(WanderingLights) {}
