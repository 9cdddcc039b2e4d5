/*
 * Opens home while a tournament is announced and follows the popup that asks for a name, through
 * the check of what was typed to the answer from outside. Home's questions are replaced in the
 * prepare step; the callback that comes with a name is kept, so the test decides when to answer.
 */
#include "actions/home_questions.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/profile_songs.h"

TEST(JoinTournament, TakesANameOfLettersAndDigits) {
  std::string entered;
  std::function<void(bool)> answer;
  HomeRun run(4, [&] {
    AskedByHome().isTournamentAnnounced.Anew() = [] { return true; };
    AskedByHome().nameForTournament.Anew() = [&](const std::string& name, std::function<void(bool)> done) {
      entered = name;
      answer = std::move(done);
    };
  });
  JoinTournament& join = *run.Home().joinTour;
  ASSERT_TRUE(join.joinTourPopup->object().IsActive());
  // Three characters are too few and four will do; 15 pass and 16 don't. A space or an underscore
  // is refused at a length that would be fine.
  for (const auto& [name, isGood] : {std::pair("abc", false),
                                     {"Clara", true},
                                     {"Anna", true},
                                     {"abcdefghijklmno", true},
                                     {"abcdefghijklmnop", false},
                                     {"Anna B", false},
                                     {"Anna_B", false}}) {
    entered.clear();
    join.tourUserName->SetText(name);
    ASSERT_TRUE(run.app.tap("Join")) << name;
    run.app.run(0.5);
    EXPECT_EQ(entered, isGood ? name : "");
    EXPECT_EQ(SV_Root::Instance()->CurrentPopup().empty(), isGood) << name;
    if (!isGood) ASSERT_TRUE(run.app.tap("Ok"));
    run.app.run(6);  // nobody answers
  }
  EXPECT_TRUE(join.joinTourPopup->object().IsActive());
  // The names refused at the end never reached nameForTournament, so this still answers for the 15
  // letters.
  answer(true);
  EXPECT_FALSE(join.joinTourPopup->object().IsActive());
  EXPECT_EQ(Profile().tournamentUsername, "abcdefghijklmno");
}

TEST(JoinTournament, AsksNoLongerThanTheTournamentLasts) {
  bool isRunning = true;
  HomeRun run(4, [&] { AskedByHome().isTournamentAnnounced.Anew() = [&] { return isRunning; }; });
  ASSERT_TRUE(run.Home().joinTour->IsAsking());
  isRunning = false;
  MessageBus::Announce(Message(MessageBusType::UpdateHomeTournament));
  run.app.step(2);
  EXPECT_FALSE(run.Home().joinTour->IsAsking());
}
