#pragma once

#include <string>
#include <string_view>

// What the service that gets the ads may know of the player: the answers to a survey, and since when they
// play.
struct SegmentationForIRS {
  static constexpr const char* AGE = "age";  // preferences, all of them texts
  static constexpr const char* GENDER = "gender";
  static constexpr const char* USER_CREATION_DATE = "userCreationDate";  // Unix seconds

  static void SetDemographicInfo(int questionId, std::string_view answerIds);
  static void SetUserCreationDate();
  static void SetSegmentationIRS();  // tells the service

  // "" for a question or an answer of no interest. Of several answers the first counts.
  static std::string MapDemographicQuestion(int id);
  static std::string MapDemographicAnswer(std::string_view ids);
};
