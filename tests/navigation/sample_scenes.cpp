/*
 * Lets test scenes write down their callbacks in one list, kept by PerRun, and misbehave on
 * request as they get their data.
 */
#include "navigation/sample_scenes.h"

#include "engine/data/describe.h"

DESCRIBE(SampleScene) {
  base<SSController>();
  field("destroys", &SampleScene::destroys);
  field("throws", &SampleScene::throws);
}

std::vector<std::string>& SampleScene::Words() {
  struct Said {
    std::vector<std::string> words;
  };
  return PerRun<Said>().words;
}

void SampleScene::OnEnabled() {
  Say("enabled");
  SSController::OnEnabled();
}

void SampleScene::OnSet(const Any& data) {
  Say(data.IsEmpty() ? "set" : "set " + data.Or(std::string("?")));
  // Said before the trouble starts, so the list keeps the line.
  if (!destroys.empty()) SSSceneManager::Instance()->DestroyScene(destroys);
  if (throws) throw std::runtime_error("torn data");
}
