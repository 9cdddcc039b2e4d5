/*
 * Checks that a question calls its newest answer and logs when an answer is replaced without Anew.
 */
#include "base/bus/question.h"

#include <gtest/gtest.h>

#include "engine/app/test_app.h"

TEST(Question, IsAnsweredOnce) {
  TestApp app;
  EXPECT_EQ(app.logged("A question is answered"), 0) << "as the game starts";

  struct Asked {
    // This default does not count as an answer, so the first assignment below logs nothing.
    Question<int(int lamps)> lit = [](int) { return 0; };
    Question<void()> unanswered;
  } asked;
  EXPECT_EQ(asked.lit(5), 0);
  EXPECT_FALSE(asked.unanswered);
  asked.lit = [](int lamps) { return lamps - 1; };
  EXPECT_EQ(asked.lit(5), 4);
  asked.lit.Anew() = [](int lamps) { return lamps; };
  EXPECT_EQ(asked.lit(5), 5);
  EXPECT_EQ(app.logged("A question is answered"), 0);

  // Logged as a second answer, yet it still takes effect.
  asked.lit = [](int) { return 1; };
  EXPECT_EQ(asked.lit(5), 1);
  EXPECT_EQ(app.logged("A question is answered"), 1);
}
