#pragma once

#include <functional>
#include <string>

#include "liveops/party/party.h"

// A party's file, as a developer edits it. A faulty one isn't taken.
class DebugPartyUI {
 public:
  using OnSave = std::function<void(LiveOp::PartySystem::PartyPtr party)>;
  using OnError = std::function<void(const std::string& message)>;

  void SetData(const LiveOp::PartySystem::Party& party, OnSave onSave, OnError onError);
  void OnSaveClicked();

  std::string eventName;  // its id, which stays
  std::string jsonField;

 private:
  OnSave onSave_;
  OnError onError_;
};
