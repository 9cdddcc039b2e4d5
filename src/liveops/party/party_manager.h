#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/bus/singletons.h"
#include "liveops/party/party.h"
#include "liveops/party/party_bundle_handler.h"
#include "liveops/party/party_cache.h"

namespace LiveOp::PartySystem {

// What testers set. It counts in developer mode only.
struct PartyDebug {
  static bool IsOn();  // the clock is moved, and parties that were edited here take the place of the others
  static void SetOn(bool isOn);
  static double FakeOffset();                        // seconds
  static void SetFakeTime(const std::string& span);  // "[-][d.]hh:mm:ss[.fffffff]"
  static int TestConfig();                           // 0: everybody's parties, 1 staging, 2 test
  static PartyPtr Edited(const Party& party);        // or none
};

// Knows which parties there are, and begins and ends them. It hears of them by addresses that are set from
// afar; those of the last run hold until then, and without a network.
class PartyManager : public Norq::Gdk::Utilities::SingletonMono<PartyManager> {
  DESCRIBED;

 public:
  using Clock = std::function<LocalTime()>;

  // Who wants to hear of parties has to listen before.
  void Init(Clock getCurrentTimeFunc);
  bool IsInitialized() const { return isInitialized_; }  // every party of the list is here

  Event<> OnListReceive;           // before the parties of a new list come
  Event<PartyPtr> OnPartyReceive;  // for each that is new in this run
  std::vector<PartyPtr> parties;

  LocalTime CurrentTime() const;
  static LocalTime Now();  // of the manager, or the device's

  const std::set<std::string>& CachedAssets() const { return Cache().CachedAssets(); }
  void AddPreloadUrl(const std::string& url);

  // ---- For testers

  bool CheatEnabled() const { return hasBegun_ && PartyDebug::IsOn(); }
  void SetCheatEnabled(bool isOn);
  int TestPartyEnabled() const { return hasBegun_ ? PartyDebug::TestConfig() : 0; }
  void SetTestPartyEnabled(int list);
  void SetFakeTime(const std::string& span);
  void SaveEditedParty(const std::string& id, const std::string& json);

 protected:
  void Init() override;

 private:
  PartyCache& Cache() const { return cache_ ? *cache_ : cache_.emplace(); }
  void OnRemoteList(bool isThere);
  static std::optional<std::vector<std::string>> RemoteList();  // none where it can't be read
  void Request(const std::string& url);
  bool Process(const std::string& json);
  Routine Schedule(PartyPtr party);
  void ReplaceObjects() { bundles_.FindAndReplaceOnce(*this); }

  bool enableLog = false;
  Clock clock_;
  mutable std::optional<PartyCache> cache_;  // read when somebody asks
  PartyBundleHandler bundles_;
  std::vector<RoutineHandle> schedules_;
  int list_ = 0;  // counts them: what an older one has asked for isn't taken any more
  size_t awaited_ = 0;
  bool hasBegun_ = false, isInitialized_ = false;
};

}  // namespace LiveOp::PartySystem
