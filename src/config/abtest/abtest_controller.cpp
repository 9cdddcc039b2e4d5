/*
 * Puts together the list of tests that this player is in, and answers questions from it.
 * RunAbSystem drops unknown tests, then draws a new player into a running test or takes up the
 * stored one, and adds the tests in focus last. The getters search the finished list by name,
 * while AllTests holds all candidates. A drawn test is stored as JSON, so that later starts keep
 * its option.
 */
#include "config/abtest/abtest_controller.h"

#include <algorithm>
#include <numeric>

#include "base/logging/log_v2.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"

namespace {

constexpr int kForcedWeight = 101;  // a weight that is drawn always

void TellTest(const std::string& line) {
  LogV2::Log(LogV2Type::AB_TEST, line);
}
void Send(const std::string& event) {
  configAnalytics().SendEvent(event, {});
}
void SendTest(const std::string& name) {
  configAnalytics().SendEvent("Ab_test", {{"name", name}});
}

}  // namespace

int AbtestController::GetIndexRandom(const std::vector<int>& weights) {
  const int64_t total = std::accumulate(weights.begin(), weights.end(), int64_t(0));
  // The sum is taken in 64 bits and then clamped, so large weights can't overflow the int that the
  // dice take.
  return GetIndex(weights,
                  Dice().Range(0, int(std::clamp<int64_t>(total, 0, std::numeric_limits<int>::max()))));
}

int AbtestController::GetIndex(const std::vector<int>& weights, int drawn) {
  int chosen = 0;
  int64_t start = 0;
  for (size_t i = 0; i < weights.size(); ++i) {
    if (weights[i] == kForcedWeight) return int(i);
    // The last place that starts at or below the draw wins. Weights 50, 25 and 25 start at 0, 50
    // and 75, so a draw of 60 gives place 1. An empty list gives 0, which callers must not take
    // for a valid index.
    if (start <= drawn) chosen = int(i);
    start += weights[i];
  }
  return chosen;
}

AbTestList& AbtestController::AllTests() {
  // Fetched at first use and kept, so configsFrb must be filled before the first call, and tests
  // erased from the list stay out in later runs.
  if (!lAllAbTest_) lAllAbTest_ = ConfigManager::Instance()->configsFrb->GetListAllAbtest();
  return *lAllAbTest_;
}

void AbtestController::RunAbSystem(bool firebaseOk) {
  listAllAbtestModel.clear();
  AbTestList& all = AllTests();
  std::erase_if(all, [](const std::shared_ptr<AbTestModel>& test) {
    if (test->GetAbName() != ABName::UNDEFINED) return false;
    TellTest("*AB test UNDEFINED: " + test->abName);
    return true;
  });

  const bool isNew = !preferences().Has(CHECK_NEW_USER_FOR_AB_TEST);
  // Marked even when the remote answer is missing: a player whose first start had none isn't new
  // at the next one and won't be drawn later.
  if (isNew) preferences().SetInt(CHECK_NEW_USER_FOR_AB_TEST, 1);
  if (isNew && firebaseOk) {
    AbTestList running;
    std::copy_if(all.begin(), all.end(), std::back_inserter(running),
                 [](const auto& test) { return test->GetState() == AbTestState::RUN; });
    Draw(running);
  } else {
    if (isNew) {
      Send(NetworkReachability() == Reachability::None ? "fetchmissing_offline" : "fetchmissing_online");
    }
    TakeUpStored();
  }

  for (const std::shared_ptr<AbTestModel>& test : all) {
    if (test->GetState() != AbTestState::FOCUS) continue;
    if (test->applyFor == "newuser") {
      if (!isNew && preferences().GetInt(NEWUSERFOCUS) != 1) continue;
      // Remembers that this player came in as new, so tests in focus for new players still apply
      // at later starts, when isNew is false.
      preferences().SetInt(NEWUSERFOCUS, 1);
    }
    listAllAbtestModel.push_back(test);
  }

  std::string mine;
  for (const auto& test : listAllAbtestModel) {
    mine += test->abName + " focus " + std::to_string(test->focusOp) + " -- ";
  }
  TellTest(std::string("isNewUser ") + (isNew ? "True" : "False") + " allAbtest " + mine);
  init = true;
  // Raised last, when the list is complete: ABTestManager compares this number and reads its
  // answers again once it has changed.
  ++runs_;
}

void AbtestController::Draw(const AbTestList& running) {
  if (running.empty()) return SendTest("Ab_null");
  std::vector<int> weights = {100};  // of no test: what the others leave
  for (const auto& test : running) {
    weights.push_back(test->percentUserAb);
    weights[0] =
        int(std::max<int64_t>(int64_t(weights[0]) - test->percentUserAb, std::numeric_limits<int>::min()));
  }
  // Tests of 5 and 20 percent leave weights 75, 5 and 20, and a draw of 77 gives place 1, the
  // first test. Tests of 80 and 60 would leave -40; raised to 0, it puts every player into one of
  // the two.
  weights[0] = std::max(weights[0], 0);
  const int drawn = GetIndexRandom(weights);
  if (drawn == 0) {
    Send("Ab_Current");
    Send("Ab_Current_total");
    SendTest("Ab_Current");
    return TellTest("Ab_Current");
  }
  const std::shared_ptr<AbTestModel>& test = running[size_t(drawn) - 1];
  listAllAbtestModel.push_back(test);
  AbtestOptionChoosed(*test);
  if (test->GetAbName() == ABName::AB_NULL) Send("Ab_Current_total");
}

void AbtestController::AbtestOptionChoosed(AbTestModel& model) {
  model.focusOp = GetIndexRandom(model.percentOps);
  if (size_t(model.focusOp) < model.eventName.size()) {
    const std::string& event = model.eventName[size_t(model.focusOp)];
    Send(event);
    SendTest(event);
  } else {
    TellTest("eventName error");
  }
  // Written after focusOp is set, since the stored text is what carries the option to the next
  // start.
  preferences().SetText(MODEL_ABTEST, WriteJson(model).Dump());
  preferences().Save();
}

void AbtestController::TakeUpStored() {
  const std::string text = preferences().GetText(MODEL_ABTEST);
  if (text.empty()) return;
  const auto stored = std::make_shared<AbTestModel>();
  const Json::Parsed parsed = Json::Parse(text);
  if (!parsed || !ReadJson(parsed.value, *stored)) return TellTest("parse Json MODEL_ABTEST error");
  for (const std::shared_ptr<AbTestModel>& test : AllTests()) {
    // The current list only decides whether the test still runs; the option and its texts come
    // from the stored copy. The preference stays when the test has stopped, so the player is back
    // in it if it runs again.
    if (test->abName != stored->abName || test->GetState() != AbTestState::RUN) continue;
    listAllAbtestModel.push_back(stored);
    TellTest("old user update model " + stored->abName + " focus " + std::to_string(stored->focusOp));
  }
}

namespace {
std::shared_ptr<AbTestModel> Find(const AbTestList& tests, ABName name) {
  const auto found = std::find_if(tests.begin(), tests.end(),
                                  [name](const auto& test) { return test->GetAbName() == name; });
  return found == tests.end() ? nullptr : *found;
}
}  // namespace

std::shared_ptr<AbTestModel> AbtestController::GetModelAb(ABName name) const {
  // The drawn test is added before those in focus, so it is found first if two share a name.
  return Find(listAllAbtestModel, name);
}

int AbtestController::GetOptionAb(ABName name) const {
  const auto model = GetModelAb(name);
  return model ? model->focusOp : -1;
}

std::string AbtestController::GetDataOptionAb(ABName name) const {
  const auto model = GetModelAb(name);
  if (!model || model->focusOp < 0 || size_t(model->focusOp) >= model->listData.size()) return "";
  return model->listData[size_t(model->focusOp)];
}

void AbtestController::RemoveAb(ABName name) {
  AbTestList& all = AllTests();
  // Find gives null for an absent test, which matches no entry, so nothing is erased.
  const auto found = std::find(all.begin(), all.end(), Find(all, name));
  if (found != all.end()) all.erase(found);
}

std::shared_ptr<AbTestModel> AbtestController::GetModelAbInAll(ABName name) {
  return Find(AllTests(), name);
}

void AbtestController::LogInfo() {
  std::string lines = "data version 2";
  for (const auto& test : AllTests()) lines += "\n" + test->abName + " " + test->state;
  for (const auto& test : listAllAbtestModel) {
    lines += "\n" + test->abName + " focus " + std::to_string(test->focusOp) + " ";
    lines += test->GetState() == AbTestState::FOCUS ? test->applyFor : GetDataOptionAb(test->GetAbName());
  }
  TellTest(lines);
}
