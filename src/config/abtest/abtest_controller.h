#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "config/abtest/ab_test_model.h"

// Decides which experiments this player is in, once at every start, and answers which option was drawn.
class AbtestController : public Cantrel::Singleton<AbtestController> {
 public:
  static constexpr const char* MODEL_ABTEST = "MODEL_ABTEST";  // the running test that was drawn, as JSON
  static constexpr const char* CHECK_NEW_USER_FOR_AB_TEST = "CHECK_NEW_USER_FOR_AB_TEST";
  static constexpr const char* NEWUSERFOCUS = "NEWUSERFOCUS";

  // A new player is drawn into one running test at most, or none; everybody else keeps what was drawn while
  // that test runs. Tests in focus come on top. Without a remote answer nobody is drawn.
  void RunAbSystem(bool firebaseOk);
  bool init = false;                  // it has run
  int runs() const { return runs_; }  // how often

  std::shared_ptr<AbTestModel> GetModelAb(ABName name) const;  // none when the player isn't in it
  int GetOptionAb(ABName name) const;                          // -1 when the player isn't in it
  std::string GetDataOptionAb(ABName name) const;              // "" when there is none

  // Takes a test out of all that may be drawn; before RunAbSystem.
  void RemoveAb(ABName name);
  std::shared_ptr<AbTestModel> GetModelAbInAll(ABName name);
  void LogInfo();

  // A place in the list, drawn by weight; a weight of 101 is drawn always.
  static int GetIndexRandom(const std::vector<int>& weights);
  static int GetIndex(const std::vector<int>& weights, int drawn);  // of a number below their sum

  AbTestList listAllAbtestModel;  // the tests that this player is in

 private:
  AbTestList& AllTests();
  void Draw(const AbTestList& running);
  void AbtestOptionChoosed(AbTestModel& model);
  void TakeUpStored();

  std::shared_ptr<AbTestList> lAllAbTest_;
  int runs_ = 0;
};
