/*
 * Checks two parts of the home that deal with accounts: the row on the profile page, which depends
 * on three environment settings, and the popup that asks which copy of the data to keep. The popup
 * hands its answer to a callback, and the test gathers the answers in order to see that each
 * opening gives just one.
 */
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/files/resources.h"
#include "engine/scene/scenes.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/profile_neighbours.h"

namespace {

bool HasAccountRow() {
  // Makes a new page at each call, so the answer fits the settings as they are at that moment.
  SceneObject& page = Instantiate(*LoadResource<Template>("templates/rankings/ProfilePanel"));
  return page.Find("Content/Account")->IsActive();
}

}  // namespace

TEST(Account, HasADoorOnlyWhereSomebodyCouldSignIn) {
  HomeRun run;
  EXPECT_FALSE(HasAccountRow());
  constexpr std::pair<const char*, const char*> kSettings[] = {
      {"BRASSWICK_accountId", "mia"},
      {"BRASSWICK_accountToken", "secret of mia"},
      {"BRASSWICK_cloudBaseUrl", "http://127.0.0.1:9"}};
  for (const auto& [name, value] : kSettings) {
    // Asked before each setting is added, so none, one and two of them are all shown to be too
    // few.
    EXPECT_FALSE(HasAccountRow());
    setenv(name, value, 1);
  }
  EXPECT_TRUE(HasAccountRow());
  // The environment outlives this test, so the settings are taken away again. The checks above are
  // EXPECTs, which let the test run on to here even when they fail.
  for (const auto& [name, value] : kSettings) unsetenv(name);
}

TEST(Account, AsksForOneOfTwoCopies) {
  HomeRun run;
  using Answer = AccountChoice::Answer;
  std::vector<Answer> answers;
  // The second of running lets the popup open before anyone answers. The callback refers to the
  // local answers, so the popup has to be closed before the test ends.
  const auto ask = [&] {
    SV_Root::Instance()->LoadPopup(
        "NewConflictDataPopup",
        AccountChoice{.name = "Clara", .choose = [&](Answer its) { answers.push_back(its); }});
    run.app.run(1);
  };
  ask();
  // Going back without a choice also gives an answer, Neither.
  SV_Root::Instance()->OnKeyBack();
  run.app.run(1);
  ask();
  EXPECT_TRUE(run.app.tap("Apart"));
  run.app.run(1);
  ask();
  EXPECT_TRUE(run.app.tap("Together"));
  // Only a tenth of a second after the tap, when the answer has been given. The back key must not
  // add a Neither to it.
  run.app.run(0.1);
  SV_Root::Instance()->OnKeyBack();  // too late
  run.app.run(3);
  EXPECT_THAT(answers, testing::ElementsAre(Answer::Neither, Answer::Apart, Answer::Together));
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
}
