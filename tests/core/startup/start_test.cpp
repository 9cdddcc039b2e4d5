#include "core/startup/started_game.h"

TEST(Start, LeadsANewPlayerIntoTheFirstSongAndThenToTheList) {
  StartedGame game;
  EXPECT_TRUE(game.Shows("GamePlay", 20));
  for (const LogLine& line : game.app.log()) std::puts(line.text.c_str());
  game.app.restart();
  EXPECT_TRUE(game.Shows("MergeSceneUI_3", 20));
  for (const LogLine& line : game.app.log()) std::puts(line.text.c_str());
}
