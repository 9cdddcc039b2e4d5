/*
 * Reads the surveys from a remote JSON text and decides whether one may be shown now. Items()
 * parses that text on first use. CheckCondition goes from the cheap questions to the stored ones:
 * whether the survey fits this screen and player, then how often it came in this run, then what
 * the preferences say. The checks count nothing themselves, so whoever shows a survey has to call
 * UpdateCondition, which raises both the count of the run and the stored record.
 */
#include "liveops/surveys/config_survey_payment.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/json_expression_evaluator.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "navigation/scene_manager.h"

DESCRIBE(SurveyQuestion) {
  field("content", &SurveyQuestion::content);
  field("choiceType", &SurveyQuestion::choiceType);
  field("options", &SurveyQuestion::options);
  field("otherAnswer", &SurveyQuestion::otherAnswer);
  field("optional", &SurveyQuestion::optional);
}
DESCRIBE(ConfigSurveyItem) {
  field("enable", &ConfigSurveyItem::enable);
  field("randomChoice", &ConfigSurveyItem::randomChoice);
  field("showPerSession", &ConfigSurveyItem::showPerSession);
  field("showPerDay", &ConfigSurveyItem::showPerDay);
  field("maxShow", &ConfigSurveyItem::maxShow);
  field("intro", &ConfigSurveyItem::intro);
  field("title", &ConfigSurveyItem::title);
  field("questions", &ConfigSurveyItem::questions);
  field("locations", &ConfigSurveyItem::locations);
  field("name", &ConfigSurveyItem::name);
  field("jsonCondition", &ConfigSurveyItem::jsonCondition);
}

namespace {

constexpr int kMostPerDay = 9, kMostInAll = 99;  // what the stored number has room for

// Day, total and today's count in one number.
struct ShownSurvey {
  int day = 0, total = 0, today = 0;

  // Decimal digits from the right: one for today, two for the total, a spare pair, then the day.
  // 504500123 is day 5045, 12 in all, 3 today; a stored 0 reads as not shown yet.
  static ShownSurvey Read(const std::string& key) {
    const int stored = preferences().GetInt(ConfigSurveyPayment::PREFIX + key);
    return {.day = stored / 100'000, .total = stored % 1000 / 10, .today = stored % 10};
  }
  void Write(const std::string& key) const {
    // Without the caps a count would spill into its neighbour: 10 for today would read as one more
    // in the total and none today.
    const int most = std::min(total, kMostInAll) * 10 + std::min(today, kMostPerDay);
    preferences().SetInt(ConfigSurveyPayment::PREFIX + key, day * 100'000 + most);
    preferences().Save();
  }
};

// Year and day of the year by the local calendar: 14 February 2025 gives 2025 * 1000 + 44 + 1 -
// 2020000 = 5045. The numbers jump at New Year, so they serve for comparing days, not for counting
// between them.
int SurveyDay() {
  const LocalTime now = Time().LocalNow();
  const int year = now.Parts().year;
  const int64_t days = (now.ticks - LocalTime::Of(year, 1, 1).ticks) / kTicksPerDay;
  return year * 1000 + int(days) + 1 - 2'020'000;
}

}  // namespace

// Starts over: the counts of this run are dropped, and pointers got from GetPopupDataByEnum before
// are no longer valid.
void ConfigSurveyPayment::Init() {
  sessions.clear();
  const std::string& text = ConfigManager::Instance()->configsFrb->surveyConditions;
  // Made before the text is looked at, so that an empty text leaves an empty map and Items()
  // doesn't load again at each call.
  items.emplace();
  if (Trim(text).empty()) return;
  if (!ReadJsonText(text, *items, {.ignoreCase = true})) items->clear();
  for (auto& [key, survey] : *items) {
    // The stored counts stop at 9 and 99, so a higher limit could never be reached and the survey
    // would keep coming.
    survey.showPerDay = std::clamp(survey.showPerDay, 0, kMostPerDay);
    survey.maxShow = std::clamp(survey.maxShow, 0, kMostInAll);
    if (Trim(survey.name).empty()) survey.name = key;
  }
}

const engine::OrderedMap<std::string, ConfigSurveyItem>& ConfigSurveyPayment::Items() {
  if (!items) Init();
  return *items;
}

const ConfigSurveyItem* ConfigSurveyPayment::GetPopupDataByEnum(std::string_view key) {
  return Items().Find(key);
}

bool ConfigSurveyPayment::CheckExtraCondition(std::string_view key) {
  const ConfigSurveyItem* const survey = GetPopupDataByEnum(key);
  const std::string place = ConvertSceneLocation(Cantrels::SceneManager::Instance()->CurrentScene());
  return survey && survey->enable && !survey->questions.empty() && !place.empty() &&
         std::ranges::count(survey->locations, place) > 0 &&
         (survey->jsonCondition.IsNull() ||
          dovik::JsonExpression::JsonExpressionEvaluator::IsMatch(survey->jsonCondition));
}

bool ConfigSurveyPayment::CheckCondition(const std::string& key) {
  if (!CheckExtraCondition(key)) return false;
  const ConfigSurveyItem& survey = *GetPopupDataByEnum(key);
  const auto thisRun = sessions.find(key);
  if (thisRun != sessions.end() && thisRun->second >= survey.showPerSession) return false;
  const ShownSurvey shown = ShownSurvey::Read(key);
  // The count of an earlier day says nothing about today and is passed over; the total holds
  // across days.
  return shown.total < survey.maxShow && (shown.day < SurveyDay() || shown.today < survey.showPerDay);
}

void ConfigSurveyPayment::UpdateCondition(const std::string& key, bool forceMaxShow) {
  const ConfigSurveyItem* const survey = GetPopupDataByEnum(key);
  if (!survey) return;
  ++sessions[key];
  ShownSurvey shown = ShownSurvey::Read(key);
  const int day = SurveyDay();
  if (shown.day < day) {
    shown.today = 0;
  } else if (forceMaxShow) {
    // One below the limits, because the write below adds one: with showPerDay 2 and maxShow 5 the
    // record ends at 2 and 5, which CheckCondition refuses.
    shown.today = survey->showPerDay - 1;
    shown.total = survey->maxShow - 1;
  }
  ShownSurvey{.day = day, .total = shown.total + 1, .today = shown.today + 1}.Write(key);
}

std::string ConfigSurveyPayment::ConvertSceneLocation(Scenes scene) {
  if (scene == Scenes::ResultUI) return "result";
  return scene == Scenes::MergeSceneUI_3 ? "home" : "";
}

bool ConfigSurveyPayment::IsEventPassed(const std::string& event, int criterion) {
  // The count has to exceed the criterion: with 3, the third event isn't enough and the fourth is.
  return Orvane::Utils::AnalyticsHelper::Instance().GetAccumulatedCount(event, 1) > criterion;
}
