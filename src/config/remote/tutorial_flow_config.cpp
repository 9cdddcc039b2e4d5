#include "config/remote/tutorial_flow_config.h"

#include "engine/data/describe.h"

DESCRIBE(TutorialFlowConfig) {
  field("genreSelect", &TutorialFlowConfig::genreSelect);
  field("newSong1m", &TutorialFlowConfig::newSong1m);
  field("phases", &TutorialFlowConfig::phases);
  field("freeRecmd", &TutorialFlowConfig::freeRecmd);
  field("skipTutorial", &TutorialFlowConfig::skipTutorial);
  field("freeRevive", &TutorialFlowConfig::freeRevive);
  field("resultScreen", &TutorialFlowConfig::resultScreen);
}
