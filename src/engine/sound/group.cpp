/*
 * Keeps one group per name for a run, made when first asked for, and fires onChanged only when the
 * pitch really becomes another.
 */
#include "engine/sound/group.h"

#include "engine/app/app.h"

namespace engine {

bool AudioGroup::SetParameter(std::string_view parameter, float value) {
  if (parameter != "pitch") return false;
  if (value != pitch_) {
    pitch_ = value;
    onChanged();
  }
  return true;
}

AudioGroup& GetAudioGroup(std::string_view name) {
  struct Groups {
    std::map<std::string, AudioGroup, std::less<>> all;
  };
  auto& all = PerRun<Groups>().all;
  const auto found = all.find(name);
  // Nodes of a map stay where they are, so references handed out earlier remain valid.
  return found != all.end() ? found->second : all.try_emplace(std::string(name), name).first->second;
}

}  // namespace engine
