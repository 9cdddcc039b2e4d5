// The choice of a new player's first song.

#include "config/abtest/abtest_controller.h"
#include "config/remote/ab_decade_tutorial.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/choice/genre_tutorial_list.h"
#include "onboarding/choice/in_app_survey_answer_result.h"
#include "onboarding/choice/on_boarding_ugui.h"
#include "playerdata/player_data_service.h"
#include "services/permissions.h"
#include "services/remote_source.h"
#include "session/global_service.h"
#include "session/song_lock.h"
#include "startup/permission_prompts.h"
#include "startup/started_game.h"

using testing::ElementsAre;

namespace {

// Takes a new player to the choice of a first song and follows what decides it: a press on a card,
// the answers of a survey or the genres the player likes. The song list is set before the app
// first runs to the screen, so the choice is built from those three songs. Starts counts the
// recorded moves into the song, which tells whether a press led on, and how often. The helpers at
// the end of this namespace build small lists for the tests that need no screen.
struct ChosenStart : StartedGame {
  ChosenStart() {
    remoteSource().play.text = R"({"songlist_tutorial": "jar:samples/three_first_songs.txt"})";
    if (!Shows("OnBoarding", 15)) throw std::runtime_error("there is no choice");
    app.run(1);
  }
  static size_t Starts() { return localSink().records({.name = "FN Tutorial Call Move GP"}).size(); }
};

std::vector<std::string> NamesOf(const std::vector<std::shared_ptr<ConfigSongDataItem>>& songs) {
  std::vector<std::string> names;
  for (const auto& song : songs) names.push_back(song->songName);
  return names;
}

std::vector<std::shared_ptr<ConfigSongDataItem>> SongsWithGenres(
    std::initializer_list<std::pair<const char*, const char*>> rows) {
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  for (const auto& [name, genre] : rows) {
    songs.push_back(std::make_shared<ConfigSongDataItem>());
    // Taken after the row was added, so ids begin at 1. Odd rows are then of 1990 and even ones of
    // 1980 and 2000.
    songs.back()->id = int(songs.size());
    songs.back()->songName = name;
    songs.back()->genre = genre;
    songs.back()->decade = songs.size() % 2 ? "1990" : "1980;2000";
  }
  return songs;
}

}  // namespace

TEST(FirstSongChoice, LeadsIntoTheSongThatIsPressedFirst) {
  ChosenStart run;
  const Ref<OnBoardingUGUI> screen = FindOfType<OnBoardingUGUI>();
  EXPECT_THAT(NamesOf(screen->songs), ElementsAre("Ode to Joy", testing::HasSubstr("vous"), "Greensleeves"));
  const auto cards = FindAllOfType<Orvane::Cantrels::TutorialSongCardUGUI>();
  ASSERT_GE(cards.size(), 2u);
  // Kept before the press, as the cards may be gone when the song is there.
  const std::shared_ptr<ConfigSongDataItem> chosen = cards[1]->Model();
  FingerDown(0, {20, 20});  // beside them
  FingerUp(0);
  run.app.step(2);
  cards[1]->OnSongPlay();
  // Both presses are recorded, but only the first may choose: one start, and the second card's
  // song.
  cards[0]->OnSongPlay();
  EXPECT_TRUE(run.app.runUntil(run.CanBegin, 15));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), chosen);
  EXPECT_EQ(run.Starts(), 1u);
  EXPECT_EQ(localSink().records({.name = "Tutorial_btn_play"}).size(), 2u);
  EXPECT_EQ(localSink().records({.name = "Tutorial_out_play"}).size(), 1u);
}

TEST(FirstSongChoice, AsksForThePermissionFirst) {
  ChosenStart run;
  permissions().isAnswered = false;
  ASSERT_TRUE(run.app.tap("Play"));
  ASSERT_TRUE(run.app.runUntil([&] { return run.IsShown("ConfirmPermission"); }));
  run.app.run(2);
  // Without an answer the press must wait, however long the question stands.
  EXPECT_EQ(run.Starts(), 0u);
  FindOfType<ComfirmPermission>()->ComfirmGoToRequestPermission();
  EXPECT_TRUE(run.app.runUntil(run.CanBegin, 15));
  EXPECT_EQ(run.Starts(), 1u);
}

TEST(FirstSongChoice, FollowsTheAnswersOfASurvey) {
  ChosenStart run;
  const Ref<OnBoardingUGUI> screen = FindOfType<OnBoardingUGUI>();
  // Keeps the three songs when the screen's list shrinks. The songs themselves are shared, so the
  // changes below reach the screen.
  const auto table = screen->songs;
  table[1]->decade = "1980;1990";
  table[0]->genre = "Rock";
  // Sends the answers as the survey does, gives the screen a moment and returns the ids it has
  // stored.
  const auto answer = [&](SurveyAnswers answers) {
    MessageBus::Announce(Message(MessageBusType::DoneInappSurvey, std::move(answers)));
    run.app.run(0.1);
    return preferences().GetText("PREF_TUTORIAL_SONGS_ID");
  };
  const SurveyAnswers youth = {{.questionType = "age", .answer = "40"},
                               {.questionType = "genre", .answer = "19"}};
  // Decades don't count yet, so the genre alone decides, and that is the first song, made Rock
  // above.
  EXPECT_EQ(answer(youth), std::to_string(table[0]->id) + ";");
  EXPECT_THAT(screen->songs, ElementsAre(table[0]));
  // With decades switched on, the same answers lead to the second song instead.
  ConfigManager::Instance()->configsFrb->decadeTutorial =
      FeatureRecord(Json::Parse(R"({"enabled": true})").value);
  const std::string ids = answer(youth);
  EXPECT_THAT(screen->songs, ElementsAre(table[1]));
  // The stored text has to lead back to the same songs.
  EXPECT_THAT(GenreSongList::FromIds(ids).songs, ElementsAre(table[1]));
  // None is so new.
  answer({{.questionType = "age", .answer = "44"}, {.questionType = "genre", .answer = "19"}});
  // An answer that fits nothing leaves a song to offer, not an empty list.
  EXPECT_THAT(screen->songs, ElementsAre(table[1]));

  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_TUTORIAL_DECADE";
  // Data that isn't an object can't replace the record set above, which still holds.
  test->listData = {"no object"};
  AbtestController::Instance()->listAllAbtestModel.push_back(test);
  EXPECT_TRUE(Orvane::ABDecadeTutorial::GetCurrent().enabled);
}

TEST(FirstSongChoice, FollowsTheGenresThatThePlayerLikes) {
  const auto songs =
      SongsWithGenres({{"a", "Rock"}, {"b", "EDM"}, {"c", "EDM;Rock"}, {"d", "Pop"}, {"e", "EDM"}});
  // A decade of 0 sets no limit.
  const auto offered = [&](std::vector<std::string> genres, int decade = 0) {
    return NamesOf(GetSongsFromGenres(songs, genres, decade).songs);
  };
  // The order is that of taking turns: EDM gives b, Rock gives a, EDM gives c, and then e. The Pop
  // song isn't offered.
  EXPECT_THAT(offered({"EDM", "Rock"}), ElementsAre("b", "a", "c", "e"));
  // Four songs are the end of it here: e is EDM too and is left out.
  EXPECT_THAT(offered({"EDM", "Rock", "Pop"}), ElementsAre("b", "a", "d", "c"));  // the last fits best
  // Nobody sings Jazz here, so the player gets a mixture of the other genres.
  EXPECT_THAT(offered({"Jazz"}), ElementsAre("a", "b", "d", "c"));
  // Only a, c and e are of 1990. Taking turns again, EDM gives c, Rock gives a, and EDM gives e.
  EXPECT_THAT(offered({"EDM", "Rock"}, 1990), ElementsAre("c", "a", "e"));
  // Pop gives d, which is 4, then Rock gives a and c, which are 1 and 3. Each id is followed by a
  // semicolon, the last one too.
  EXPECT_EQ(GetSongsFromGenres(songs, {"Pop", "Rock"}, 0).SongsIdToString(), "4;1;3;");
}

TEST(FreeSecondSong, IsOneThatIsClosedElsewhere) {
  PlayedRun run;
  SV_Root::Instance()->LoadPopup("RewardTutorialSong");
  run.app.run(2);
  EXPECT_EQ(localSink().records({.name = "second_song_free_shown"}).size(), 1u);
  std::vector<std::shared_ptr<ConfigSongDataItem>> offered;
  for (const auto& card : FindAllOfType<Orvane::Cantrels::SongCardUGUI>()) offered.push_back(card->Model());
  // With no cards the loop below would check nothing, and front() needs an element.
  ASSERT_FALSE(offered.empty());
  const auto songs = ConfigManager::Instance()->configSongData();
  for (const auto& song : offered) {
    EXPECT_EQ(song->Types_S(), SongTypes::LEVEL) << song->songName;
    // Asked of the catalogue's entry with the same id, since the song is free only in this offer
    // and stays locked in the list.
    EXPECT_FALSE(checkSongUnlock(*songs->GetSongDataItemById(song->id)));
  }
  run.Choose(offered.front());
  ASSERT_TRUE(run.app.runUntil(PlayedRun::CanStart, 15));
  // Exactly the chosen song is entered, although it was locked.
  EXPECT_THAT(Profile().SyncLocalData().songFirstPlayed, ElementsAre(offered.front()->qrdID));
}
