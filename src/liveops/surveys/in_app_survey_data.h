#pragma once

#include <string>
#include <vector>

// The survey about the player, as its document has it. Of a text and its key the key counts, where it has a
// text.

struct InAppSurveyAnswerData {
  int answerId = 0;  // 0: the player would rather not say
  std::string answerContent, localizedId;
  std::string hexColor, extra;     // of a card: its colour, or the address of its picture
  bool allowShuffleOrder = false;  // else it keeps its place
  int styleIndex = 0;              // 0: a button with a text, 1: a card with a mark
  bool haveSkipFunction = false;   // ends the page at once
  bool noBackground = false;
  std::string fontStyle;

  std::string Text() const;
};

struct InAppSurveyData {
  int questionId = 0, priority = 0;
  std::string questionType;  // "genre", "gender", "age"
  std::string question, localizedId;
  std::vector<InAppSurveyAnswerData> answers;
  bool isOneColumn = false;

  std::string Text() const;
};

// A page: one question, or several small ones.
struct InAppSurveyGroupQuestion {
  int groupId = 0, priority = 0;
  std::vector<InAppSurveyData> listQuestions;
  bool needContinueButton = false;  // else a touch is the answer
  std::string nextButtonText, localizedId;
  std::string additionalText, localizedIdAddition;  // a hint below the question
  bool enableNextButtonBG = false, hideBeforeAnswer = false, havePreferNotToSay = false;
};

struct InAppSurveyWrapData {
  int surveyId = 0;
  std::vector<InAppSurveyGroupQuestion> listGroupOfQuestion;

  // The player's: that of the experiment, else the configured one, else the one that ships. Its pages are in
  // order.
  static InAppSurveyWrapData Load();
};
