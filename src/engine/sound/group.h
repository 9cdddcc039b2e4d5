#pragma once

#include <string>
#include <string_view>

#include "engine/time/event.h"

namespace engine {

// Sources that are heard through the same settings.
class AudioGroup : public Tracked {
 public:
  explicit AudioGroup(std::string_view name) : name_(name) {}
  const std::string& name() const { return name_; }

  // Named parameters, of which there is one: "pitch" changes the heard pitch and not the time, 1 leaves it as
  // it is. False for another name.
  bool SetParameter(std::string_view parameter, float value);
  float pitch() const { return pitch_; }

  Event<> onChanged;

 private:
  std::string name_;
  float pitch_ = 1;
};

// The group of that name in this run.
AudioGroup& GetAudioGroup(std::string_view name);

}  // namespace engine
