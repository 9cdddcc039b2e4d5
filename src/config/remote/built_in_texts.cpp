/*
 * Builds the survey's JSON document in code and returns it as text. The helpers nest from the
 * inside out: Answer makes one option, Genre extends it with a cover, Page wraps a single question
 * and its answers into a group, and DemographicSurvey joins three such groups under one survey.
 * Nothing is kept between calls, so each call builds the text anew.
 */
#include "config/remote/built_in_texts.h"

#include "config/files/link_config.h"
#include "engine/data/json.h"

using engine::Json;

namespace {

Json Answer(int id, const char* text, bool canMove = false) {
  // Id 0 stands for skipping: it gets the skip function, no background and an underlined text, so
  // a real answer must have another id.
  const bool isSkip = id == 0;
  return Json::Object({{"answerId", id},
                       {"localizedId", text},
                       {"hexColor", ""},
                       {"allowShuffleOrder", canMove},
                       {"styleIndex", 0},
                       {"haveSkipFunction", isSkip},
                       {"noBackground", isSkip},
                       {"fontStyle", isSkip ? "underline" : ""}});
}

Json Genre(int id, const char* text, const char* cover) {
  Json answer = Answer(id, text, true);
  answer.Set("styleIndex", 1);
  answer.Set("extra", CdnFile(std::string("SongCover/genre_tutorial_cover/") + cover));
  return answer;
}

Json Page(int group, int priority, int question, const char* type, const char* text, Json answers,
          const char* next) {
  // The type is compared through string_view because == on two char pointers would compare
  // addresses, not letters. Only "genre" gives false, so gender and age stand in one column.
  Json asked = Json::Object({{"questionId", question},
                             {"questionType", type},
                             {"localizedId", text},
                             {"answers", std::move(answers)},
                             {"isOneColumn", std::string_view(type) != "genre"}});
  return Json::Object({{"groupId", group},
                       {"priority", priority},
                       {"listQuestions", Json::Array({std::move(asked)})},
                       {"needContinueButton", true},
                       {"localizedId", next},
                       {"enableNextButtonBG", true},
                       {"hideBeforeAnswer", true}});
}

}  // namespace

std::string DemographicSurvey() {
  // Priorities fall along the list, 2 for genres, 1 for gender, 0 for age, while the group ids 3,
  // 1, 2 follow no such order. In a cover's name %26 is the percent-encoded ampersand.
  Json genres = Page(
      3, 2, 12, "genre", "SURVEY_DEMO_GENRE_PROMPT_06",
      Json::Array({Genre(16, "GENRE_POP", "Pop.png"), Genre(9, "GENRE_DANCE-EDM", "Dance_+EDM.png"),
                   Genre(10, "GENRE_HIP-HOP-RAP", "Hiphop_+Rap.png"), Genre(19, "GENRE_ROCK", "Rock.png"),
                   Genre(7, "GENRE_CLASSICAL", "Classical.png"), Genre(17, "GENRE_RNB", "R%26B.png"),
                   Genre(2, "GENRE_INDIE-ALTERNATIVE", "Indie_+Alternative.png"),
                   Genre(8, "GENRE_COUNTRY", "Country.png")}),
      "SURVEY_DEMO_GENRE_BUTTON_CONFIRM_01");
  genres.Set("localizedIdAddition", "SURVEY_DEMO_GENRE_NUDGE_03");
  // The gender and age pages both use it, so it is copied into their lists and not moved. Genres
  // offer no skip.
  const Json skip = Answer(0, "SURVEY_DEMO_GENDER_BUTTON_SKIP_01");
  // Only the M and F answers may be shuffled here. The age ranges keep the order of this list,
  // which their ids 43, 44, 40, 45, 46 would not give.
  return Json::Object({{"surveyId", 9},
                       {"listGroupOfQuestion",
                        Json::Array({std::move(genres),
                                     Page(1, 1, 10, "gender", "SURVEY_DEMO_GENDER_PROMPT_03",
                                          Json::Array({Answer(35, "SURVEY_DEMO_GENDER_OPTIONS_M_02", true),
                                                       Answer(36, "SURVEY_DEMO_GENDER_OPTIONS_F_02", true),
                                                       Answer(37, "SURVEY_DEMO_GENDER_OPTIONS_X_02"), skip}),
                                          "SURVEY_DEMO_GENDER_BUTTON_CONFIRM_01"),
                                     Page(2, 0, 8, "age", "SURVEY_DEMO_BIRTHDATE_DECADE_PROMPT_03",
                                          Json::Array({Answer(43, "SURVEY_DEMO_AGE_OPTIONS_UNDER_15"),
                                                       Answer(44, "SURVEY_DEMO_AGE_OPTIONS_15_TO_24"),
                                                       Answer(40, "SURVEY_DEMO_AGE_OPTIONS_25_TO_34"),
                                                       Answer(45, "SURVEY_DEMO_AGE_OPTIONS_35_TO_54"),
                                                       Answer(46, "SURVEY_DEMO_AGE_OPTIONS_55_ABOVE"), skip}),
                                          "SURVEY_DEMO_AGE_BUTTON_CONFIRM_04")})}})
      .Dump();
}
