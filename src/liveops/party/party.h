#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/time/date.h"
#include "engine/time/event.h"
#include "liveops/party/party_features.h"

namespace LiveOp::PartySystem {

class Party;
using PartyPtr = std::shared_ptr<Party>;

// Whether a party may begin: its time has come, and the player is one of those it is for.
class PartyConditionChecker {
 public:
  enum class Status : int32_t { None, Pending, Success, Fail };

  void CheckPartyCondition(const Party& party);
  Status ConditionStatus() const { return conditionStatus_; }

 private:
  Status conditionStatus_ = Status::None;
};

// A few days for which the house is dressed. One file says when, for whom and how:
//
//   {"partyID": "lanterns", "startAt": "2026-12-24T18:00:00", "endAt": "2027-01-02T00:00:00",
//    "features": [{"type": "Result", "backgroundUrl": "https://example.org/lanterns.jpg"}]}
//
// Times are those of the player's clock; one with an offset is the same moment for all.
class Party : public std::enable_shared_from_this<Party> {
 public:
  struct PartyEventArgs {
    PartyPtr party;
    bool isNew = false;  // it was never on, on this device
  };

  // None, with the reason in the log, for a file that has a fault anywhere.
  static PartyPtr ParseFromJSON(const std::string& json);

  std::string id;
  engine::LocalTime startAt, endAt;
  std::vector<FeaturePtr> features;
  std::string conditionBegin;  // one reading SQL statement, which answers 1; or ""
  std::string json;            // that it was read from

  // The first of that kind, or none.
  template <class T>
  std::shared_ptr<T> First() const {
    for (const FeaturePtr& feature : features) {
      if (auto found = std::dynamic_pointer_cast<T>(feature)) return found;
    }
    return nullptr;
  }

  engine::Event<PartyEventArgs> OnPreload, OnActivate, OnDeactivate;
  bool IsActivated() const;  // also in an earlier run
  void Preload();
  void Activate();
  void Deactivate();

  void CheckCondition() { checker_.CheckPartyCondition(*this); }
  PartyConditionChecker::Status GetConditionStatus() const { return checker_.ConditionStatus(); }
  std::string ToString() const;

 private:
  PartyEventArgs Args();
  void KeepActivated(bool isOn) const;

  PartyConditionChecker checker_;
};

}  // namespace LiveOp::PartySystem
