// After each popup that closes at home: whether a survey is due.

#include <benchmark/benchmark.h>

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "liveops/surveys/survey_controller.h"

namespace {

void LookForASurvey(benchmark::State& state) {
  engine::TestApp app;
  std::string surveys;
  for (int i = 0; i < 10; ++i) {
    // The first entry opens the object and later ones begin with a comma, giving {"survey0":
    // ...,"survey1": ... and so on. The closing brace is added after the loop.
    surveys +=
        (i ? "," : "{") + ("\"survey" + std::to_string(i)) +
        R"(": {"enable": true, "maxShow": 0, "locations": ["home", "result"], "questions": [{"choiceType": "free"}]})";
  }
  ConfigManager::Instance()->configsFrb->surveyConditions = surveys + "}";
  // The result is handed to the library so that the search isn't optimised away.
  for (auto _ : state) benchmark::DoNotOptimize(SurveyController::FindDue());
}
BENCHMARK(LookForASurvey)->Unit(benchmark::kMicrosecond);

}  // namespace
