// What the makers ask, whom, and how often.

#include <gmock/gmock.h>

#include "actions/home_questions.h"
#include "base/preference_keys.h"
#include "config/remote/game_config_firebase.h"
#include "engine/sound/output.h"
#include "home/home_run.h"
#include "liveops/surveys/in_app_survey.h"
#include "liveops/surveys/in_app_survey_event_tracking.h"
#include "liveops/surveys/survey_controller.h"
#include "liveops/surveys/survey_payment_popup.h"
#include "liveops/visit/popup_session_controller.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/choice/on_boarding_ugui.h"
#include "services/local_sink.h"
#include "services/remote_source.h"
#include "startup/started_game.h"

using testing::ElementsAre;

namespace {

// At 99 a session that limit is out of reach, so the two a day and the three in all decide how
// often this survey is due. The first question takes several ticks and words of one's own, the
// second words alone.
constexpr const char* kSurvey =
    R"({"tunes": {"enable": true, "showPerSession": 99, "showPerDay": 2, "maxShow": 3,
  "title": "Tunes", "locations": ["home"], "questions": [
    {"content": "Which?", "choiceType": "any", "options": "GENRE_POP,GENRE_JAZZ,GENRE_ROCK", "otherAnswer": true},
    {"content": "Why?", "choiceType": "free"}]}})";

struct SurveyedHome : HomeRun {
  // Today's day number in the gift preference says that the daily gift was shown, so it does not
  // greet this player. prepare runs after both preferences and can still overwrite them. It is
  // captured by reference, so it has to run before this constructor returns.
  explicit SurveyedHome(const std::function<void()>& prepare = [] {})
      : HomeRun(1, [&] {
          preferences().SetInt("IS_NEW_USER", 2);
          preferences().SetInt("GIFT_SHOWN_DailyRewardPopUp", int(Time().LocalNow().ticks / kTicksPerDay));
          prepare();
        }) {}

  // Init comes after the assignment, so that the controller works from the new text.
  static void Describe(const char* surveys) {
    ConfigManager::Instance()->configsFrb->surveyConditions = surveys;
    SurveyController::Config().Init();
  }
  static SurveyPaymentPopup& Popup() { return *FindOfType<SurveyPaymentPopup>(); }
  // The record is cleared first, so only the next half second counts. One sample beyond 0.001 to
  // either side is enough.
  bool IsMusicHeard() {
    RecordedSound().clear();
    app.run(0.5);
    return std::ranges::any_of(RecordedSound(), [](float level) { return std::abs(level) > 0.001f; });
  }
  bool MusicBegins() {
    app.run(3);
    return IsMusicHeard();
  }
  static Json Told(const char* event) { return Orvane::Utils::ToJson(localSink().last(event).params); }
  // The second passes whether or not the button was there, so the caller has to look at what is
  // returned.
  bool Press(const char* button) {
    const bool isPressed = app.tap(button);
    app.run(1);
    return isPressed;
  }
};

// An experiment with this document, for a player who comes home from the first song.
void AskByDocument(const char* document) {
  PlayedRun::Enter("AB_DEMOGRAPHIC2", document);
}

// Groups 1, 2 and 3 have priority 2, 1 and none, and are answered in that order. Answer 100 stands
// between 9 and 10 on purpose: the order of this text, of the taps and of the numbers as words all
// differ from 9, 10, 100.
constexpr const char* kTwoSmall = R"({"surveyId": 4, "listGroupOfQuestion": [
  {"groupId": 1, "priority": 2, "listQuestions": [
    {"questionId": 20, "question": "Tea?", "answers": [{"answerId": 1, "answerContent": "Yes"}]},
    {"questionId": 21, "question": "Cake?", "answers": [{"answerId": 2, "answerContent": "Please"}]}]},
  {"groupId": 2, "priority": 1, "needContinueButton": true, "listQuestions": [{"questionId": 12, "questionType": "genre",
    "question": "Music?", "answers": [{"answerId": 9, "styleIndex": 1, "answerContent": "Dance"},
      {"answerId": 100, "styleIndex": 1, "answerContent": "Late"}, {"answerId": 10, "styleIndex": 1, "answerContent": "Hop"}]}]},
  {"groupId": 3, "listQuestions": [{"questionId": 10, "question": "Who?", "isOneColumn": true,
    "answers": [{"answerId": 36, "answerContent": "Clara"}]}]}]})";

// Throwing, where nothing matches, ends the test with the missing text instead of a null that the
// caller would have to check.
InAppSurveyAnswer& AnswerOf(const char* text) {
  for (const Ref<InAppSurveyAnswer>& answer : FindAllOfType<InAppSurveyAnswer>()) {
    if (answer->Data().Text() == text) return *answer;
  }
  throw std::runtime_error(std::string("nobody offers ") + text);
}

}  // namespace

TEST(Surveys, ComeAsOftenAsTheirDocumentAllows) {
  SurveyedHome run;
  run.Describe(kSurvey);
  // Each round that finds a survey due also books one showing. The bound of four keeps a limit
  // that fails from looping for ever.
  const auto offered = [&](UtcTime day) {  // of four times that one could be
    run.app.setDate(day);
    int count = 0;
    for (int i = 0; i < 4 && !SurveyController::FindDue().empty(); ++i, ++count)
      SurveyController::UpdateCondition("tunes");
    return count;
  };
  // Two on the first day use up the day, and one more on the second makes three in all, so the
  // third day has none although it is a new day.
  EXPECT_EQ(offered(UtcTime::Of(2026, 12, 30, 12)), 2);
  EXPECT_EQ(offered(UtcTime::Of(2026, 12, 31, 12)), 1);
  EXPECT_EQ(offered(UtcTime::Of(2027, 1, 1, 12)), 0);

  // Without the kept number the count starts afresh, and the clock goes back a day. The limit of a
  // day must also be renewed over New Year, where the day of the year falls from 365 to 1.
  preferences().Delete("PREF_SURVEYtunes");
  EXPECT_EQ(offered(UtcTime::Of(2026, 12, 31, 12)), 2);
  EXPECT_EQ(offered(UtcTime::Of(2027, 1, 1, 12)), 1);
  EXPECT_EQ(preferences().GetInt("PREF_SURVEYtunes"), 700100031);

  preferences().Delete("PREF_SURVEYtunes");
  SurveyController::UpdateCondition("tunes");
  // One showing was booked before this, so neither limit is reached by March. Only the sending can
  // keep the survey away.
  SurveyController::UpdateCondition("tunes", true);  // it has been sent
  EXPECT_EQ(offered(UtcTime::Of(2027, 3, 1, 12)), 0);

  // The count is removed again, so that an empty answer can come only from the kid mode.
  preferences().Delete("PREF_SURVEYtunes");
  run.Enter("AB_KID_MODE");
  preferences().SetInt(PreferenceKey::kIsKidMode, 1);
  EXPECT_EQ(SurveyController::FindDue(), "");
}

TEST(Surveys, ComeOnceInAVisitAfterAPopup) {
  SurveyedHome run;
  run.app.run(3);
  run.Describe(kSurvey);
  // Returns what stands on the screen a second and a half after some other popup was closed, empty
  // if nothing followed it.
  const auto closePopup = [&] {
    SV_Root::Instance()->LoadPopup("DailyRewardPopUp");
    run.app.run(1);
    SV_Root::Instance()->Close();
    run.app.run(1.5);
    return SV_Root::Instance()->CurrentPopup();
  };
  EXPECT_EQ(closePopup(), "SurveyPaymentPopup");
  run.Popup().OnClose();
  run.app.run(1.5);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
  // The document would allow another one today. It is the visit that has had its survey.
  EXPECT_EQ(closePopup(), "");
}

TEST(Surveys, KeepWhatWasAnsweredOnTheWayBackAndTellIt) {
  SurveyedHome run;
  run.app.run(3);
  run.Describe(kSurvey);
  SurveyController::CheckShowSurvey();
  run.app.run(1);
  SurveyPaymentPopup& popup = run.Popup();
  const auto isTicked = [&](size_t i) { return popup.toggles[i]->IsOn(); };
  EXPECT_FALSE(popup.buttonSend->interactable);
  // The third option is ticked before the first, yet the event has to name them in the order of
  // the document.
  popup.toggles[2]->SetOn(true);
  popup.toggles[0]->SetOn(true);
  popup.other->SetOn(true);
  // These are 50 letters more than the event takes. The page must give back all 150, and only what
  // is told is cut to 100.
  popup.input->SetText(std::string(150, 'a'));
  run.app.run(1);
  ASSERT_TRUE(run.Press("Send"));
  popup.inputAnswer->SetText("<b>because</b>");
  run.app.run(1);
  ASSERT_TRUE(run.Press("Back"));
  EXPECT_TRUE(isTicked(0) && !isTicked(1) && isTicked(2));
  EXPECT_EQ(popup.input->Text().size(), 150u);
  // The first Send only leads on to the second page again, and the next one sends everything.
  ASSERT_TRUE(run.Press("Send"));
  EXPECT_EQ(popup.inputAnswer->Text(), "<b>because</b>");
  ASSERT_TRUE(run.Press("Send"));
  const Json told = run.Told("popup_survey_send");
  // The parts are the question, its type, the ticked options joined by an underscore, and a mark
  // that there are words of one's own, which travel in a field of their own.
  EXPECT_EQ(told["answer_1"].AsText(), "Which?;any;GENRE_POP_GENRE_ROCK;other");
  EXPECT_EQ(told["answer_1_other"].AsText(), std::string(100, 'a'));
  EXPECT_EQ(told["answer_2_other"].AsText(), "<b>because</b>");
  EXPECT_TRUE(localSink().records({.name = "popup_survey_close"}).empty());
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "MessagePopup");
  // It was shown once of three times, so being sent is what ends it.
  EXPECT_EQ(SurveyController::FindDue(), "");
  // The player's own words must not reach the log.
  EXPECT_EQ(run.app.logged("because"), 0);
}

TEST(Surveys, OpenNoPageWithoutQuestions) {
  SurveyedHome run;
  run.app.run(3);
  // One has no data at all, the other names a survey that the settings do not have.
  for (const Any& data : {Any(), Any(SurveyPaymentPopup::NewSurveyData{"unknown", {}})}) {
    SV_Root::Instance()->LoadPopup("SurveyPaymentPopup", data);
    run.app.run(1);
    EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
  }
}

TEST(Surveys, RoundTheTimeOnAPageToTheEvenSecond) {
  // Halves go to the even neighbour, which takes both cases to show: rounding up would give 3 and
  // 4, cutting off 2 and 3.
  for (const auto& [seconds, told] : {std::pair(2.5, 2), {3.5, 4}}) {
    SurveyedHome run;
    run.app.run(3);
    run.Describe(R"({"one": {"enable": true, "showPerDay": 1, "maxShow": 1, "locations": ["home"],
      "questions": [{"choiceType": "free"}]}})");
    SurveyController::CheckShowSurvey();
    run.app.run(1);
    SurveyPaymentPopup& popup = run.Popup();
    // The page is set again so that its time starts here, without the second that passed since it
    // opened.
    popup.OnSet(SurveyPaymentPopup::NewSurveyData{"one", {}});
    popup.inputAnswer->SetText("yes");
    // The step adds the sixtieth that is taken off here, so one long frame lasts exactly the
    // wanted time.
    run.app.hitch(seconds - 1.0 / 60);
    run.app.step();
    popup.OnSend();
    run.app.step();
    EXPECT_EQ(run.Told("popup_survey_send")["answer_1_time"].AsInt(), told);
  }
}

TEST(PlayersSurvey, TakesOneAnswerToEachQuestionAndThenTheMusicBegins) {
  SurveyedHome run([] { AskByDocument(kTwoSmall); });
  EXPECT_TRUE(AskedByHome().isSurveyComing());
  ASSERT_TRUE(run.app.runUntil([] { return FindOfType<WelcomeSurvey>(); }));
  EXPECT_FALSE(IsHomeFree());
  // The survey waits as long as it is left alone, and the music waits with it.
  run.app.run(9);
  EXPECT_FALSE(run.IsMusicHeard());
  AnswerOf("Yes").onClick();
  run.app.run(0.5);
  AnswerOf("Please").onClick();
  run.app.run(1.5);
  // The genre question takes several answers, so it needs Next, while the others go on with one
  // tap. The taps come as 10, 9, 100 and are told as 9;10;100.
  for (const char* const music : {"Hop", "Dance", "Late"}) AnswerOf(music).onClick();
  run.app.run(0.5);
  ASSERT_TRUE(run.Press("Next"));
  run.app.run(1);
  AnswerOf("Clara").onClick();
  run.app.run(5);
  EXPECT_FALSE(AskedByHome().isSurveyComing());
  const Json told = run.Told("demographic_survey");
  for (const auto& [question, answer] :
       {std::pair("q20", "1"), {"q21", "2"}, {"q12", "9;10;100"}, {"q10", "36"}})
    EXPECT_EQ(told[question].AsText(), answer);
  // The profile keeps the answer under the number of the question, and this answer also settles
  // the gender preference.
  EXPECT_EQ(Profile().demographicData.Or("10", ""), "36");
  EXPECT_EQ(preferences().GetText("gender"), "female");
  EXPECT_TRUE(run.MusicBegins());
  EXPECT_TRUE(IsHomeFree());
}

TEST(PlayersSurvey, NeverKeepsHomeWaitingInVain) {
  // Takes the experiments away once the survey is on the screen, so that it has to finish without
  // its document.
  const auto endInTheMiddle = [](SurveyedHome& run) {
    run.app.runUntil([] { return FindOfType<InAppSurvey>(); });
    AbtestController::Instance()->listAllAbtestModel.clear();
  };
  struct Case {
    const char* document;
    bool isAsked;
  };
  // A text that can't be read still leads to a survey, while a readable one without any groups
  // asks nothing.
  for (const Case& c : {Case{"{broken", true}, {R"({"surveyId": 3})", false}, {kTwoSmall, true}}) {
    SurveyedHome run([&] { AskByDocument(c.document); });
    EXPECT_EQ(run.app.runUntil([] { return AskedByHome().isSurveyOpen(); }, 4), c.isAsked) << c.document;
    // This compares addresses, which works because the case holds the same pointer.
    if (c.document == kTwoSmall) endInTheMiddle(run);
    // Passing a question each second must end any of these surveys. The bound turns an endless one
    // into a failed check below.
    for (int second = 0; second < 30 && AskedByHome().isSurveyOpen(); ++second) {
      AskedByHome().passSurveyQuestion();
      run.app.run(1);
    }
    EXPECT_TRUE(run.MusicBegins()) << c.document;
    EXPECT_TRUE(IsHomeFree()) << c.document;
  }
}

TEST(PlayersSurvey, ChoosesTheFirstSongs) {
  StartedGame run;
  remoteSource().play.text = R"({"songlist_tutorial": "jar:samples/three_first_songs.txt",
    "listAllAbtest_2019Jan2": [{"dataVersion": 2, "data": [
      {"abName": "AB_DEMOGRAPHIC2", "state": "FOCUS", "applyFor": "all", "focusOp": 0, "listData": [""]}]}]})";
  ASSERT_TRUE(run.Shows("OnBoarding", 15));
  const Ref<OnBoardingUGUI> screen = FindOfType<OnBoardingUGUI>();
  ASSERT_TRUE(run.app.runUntil([] { return FindOfType<InAppSurveyQuestion>(); }, 4));
  EXPECT_FALSE(screen->board->IsActive());
  // The list is copied because the screen's own one gets shorter. The songs are shared, so the
  // genres set through the copy reach the screen.
  const auto table = screen->songs;
  // The answer is just "Dance", so a part of the genre has to be enough for a match.
  table[1]->genre = "EDM / Dance";
  table[2]->genre = "Rock";
  run.app.run(1.5);
  AnswerOf("Dance").onClick();
  AnswerOf("Rock").onClick();
  run.app.run(0.5);
  ASSERT_TRUE(run.app.tap("Next"));
  // The remaining two questions are passed over without an answer, which must not undo the choice
  // of genres.
  for (int question = 0; question < 2; ++question) {
    run.app.run(1.5);
    AskedByHome().passSurveyQuestion();
  }
  run.app.run(1);
  EXPECT_TRUE(screen->board->IsActive());
  EXPECT_THAT(screen->songs, testing::UnorderedElementsAre(table[1], table[2]));
  EXPECT_EQ(preferences().GetInt(PreferenceKey::kIsSurveyDone), 1);
}

TEST(PlayersSurvey, CountsNewPlayersApart) {
  SurveyedHome run;
  InAppSurveyEventTracking::LogFNDemographicIntro();
  InAppSurveyEventTracking::LogDemographicIntro();
  run.app.step();
  // Each event has a count of its own. With a shared one, the second would tell 2.
  for (const char* const event : {"FN_demographic_intro", "demographic_intro"})
    EXPECT_EQ(run.Told(event)["accumulated_count"].AsInt(), 1);
}
