/*
 * Reads a party from JSON, writes it out again, remembers whether it is on and checks whether it
 * may begin. ParseFromJSON is the way in: ReadParty throws at a fault, and the exception becomes
 * one log line and a null party. Preload, Activate and Deactivate raise events that also tell
 * whether the party is new on this device. That rests on its preference key being absent, so the
 * key is looked at before it is written.
 */
#include "liveops/party/party.h"

#include <stdexcept>

#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/read_date.h"
#include "liveops/party/party_constants.h"
#include "liveops/party/party_manager.h"
#include "playerdata/database/sqlite_service.h"

using namespace LiveOp::PartySystem;

namespace {

// What has no offset is the time on the player's own clock.
LocalTime ReadMoment(const Json& file, const char* member) {
  // Null gives a default time, while a value that is no readable date throws and so rejects the
  // whole party. With an offset, 18:00 at +02:00 becomes 16:00 UTC and then the player's local
  // time.
  const Json& written = file[member];
  if (written.IsNull()) return {};
  const auto date = written.IsText() ? ReadDate(written.AsText()) : std::nullopt;
  if (!date) throw std::runtime_error("\"" + std::string(member) + "\" is no date");
  if (date->zone != WrittenDate::Zone::Offset) return {date->ticks};
  return Time().ToLocal(UtcTime{date->ticks - date->offsetTicks});
}

std::string TextOf(const Json& value) {
  return value.IsText() ? value.AsText() : value.IsNull() ? "" : value.Dump();
}

// A log's line stays one.
std::string OneLine(std::string text) {
  std::replace(text.begin(), text.end(), '\n', ' ');
  std::erase(text, '\r');
  return text;
}

// The caller owns place and reads it after a throw, so it is set before each part is read: a fault
// in the third feature leaves "feature 3".
PartyPtr ReadParty(const std::string& text, std::string& place) {
  const Json::Parsed parsed = Json::Parse(text);
  if (!parsed) throw std::runtime_error(parsed.error);
  const Json& file = parsed.value;
  if (!file.IsObject()) throw std::runtime_error("it is no object");
  if (!file["features"].IsArray()) throw std::runtime_error("it has no list of features");
  const auto party = std::make_shared<Party>();
  for (const Json& element : file["features"].items()) {
    place = "feature " + std::to_string(party->features.size() + 1);
    party->features.push_back(ReadFeature(element));
  }
  place = "party";
  if (!file.Find("partyID")) throw std::runtime_error("it has no partyID");
  party->id = TextOf(file["partyID"]);
  party->startAt = ReadMoment(file, "startAt");
  party->endAt = ReadMoment(file, "endAt");
  party->conditionBegin = TextOf(file["conditionBegin"]);
  party->json = text;
  // Features are read before the party's id and times, so what they need of these is handed to
  // them afterwards.
  for (const FeaturePtr& feature : party->features) {
    if (const auto day = std::dynamic_pointer_cast<SongOfTheDayFeature>(feature))
      day->sotd.start = party->startAt;
    if (const auto card = std::dynamic_pointer_cast<AlbumPromoFeature>(feature)) {
      card->startAt = party->startAt;
      card->PartyId = party->id;
    }
  }
  return party;
}

}  // namespace

PartyPtr Party::ParseFromJSON(const std::string& json) {
  std::string place = "file";
  try {
    return ReadParty(json, place);
  } catch (const std::exception& error) {
    LogError(OneLine("Error parsing party: " + std::string(error.what()) + ". Stacktrace: " + place +
                     " Json: " + json));
    return nullptr;
  }
}

std::string Party::ToString() const {
  const auto date = [](LocalTime time) { return ToText(WrittenDate{time.ticks}); };
  Json kinds = Json::Array();
  for (const FeaturePtr& feature : features) {
    // The type is looked up by the object's real class, so the pointer must be to the whole object
    // too: dynamic_cast to void gives that address, where a plain base pointer might not.
    const BaseFeature& one = *feature;
    Json written = WriteJson(*TypeInfo::Find(typeid(one)), dynamic_cast<const void*>(&one));
    written.Set("type", feature->type);
    kinds.Add(std::move(written));
  }
  return Json::Object({{"partyID", id},
                       {"startAt", date(startAt)},
                       {"endAt", date(endAt)},
                       {"conditionBegin", conditionBegin},
                       {"features", std::move(kinds)}})
      .Dump();
}

// ---- On and off

bool Party::IsActivated() const {
  return preferences().GetInt(PartyConstants::PrefPartyPrefix + id, 0) == 1;
}
void Party::KeepActivated(bool isOn) const {
  preferences().SetInt(PartyConstants::PrefPartyPrefix + id, isOn ? 1 : 0);
  preferences().Save();
}
// New means that the key is absent, not that it is 0: Deactivate writes 0, so a party that comes
// back isn't new. The party must be owned by a shared_ptr, or shared_from_this throws.
Party::PartyEventArgs Party::Args() {
  return {shared_from_this(), !preferences().Has(PartyConstants::PrefPartyPrefix + id)};
}

void Party::Preload() {
  OnPreload(Args());
}
void Party::Activate() {
  // Taken before KeepActivated, which writes the key; afterwards isNew would be false even the
  // first time.
  const PartyEventArgs args = Args();
  KeepActivated(true);
  OnActivate(args);
}
void Party::Deactivate() {
  const PartyEventArgs args = Args();
  KeepActivated(false);
  OnDeactivate(args);
}

// ---- For whom

void PartyConditionChecker::CheckPartyCondition(const Party& party) {
  // A check that is still under way isn't started twice.
  if (conditionStatus_ == Status::Pending) return;
  conditionStatus_ = Status::Pending;
  const LocalTime now = PartyManager::Now();
  // Both ends belong to the party's time.
  bool isMet = now >= party.startAt && now <= party.endAt;
  if (isMet && !Trim(party.conditionBegin).empty()) {
    // False until the query answers, so one that never calls back counts as Fail. An answer of 0
    // fails, 1 or more succeeds. The callback writes to a local variable, so it has to run before
    // the call returns.
    isMet = false;
    SQLiteService().ExecuteReadOnlyQuery(party.conditionBegin, [&isMet](const SQLiteResult& result) {
      isMet = result.GetIntValueInRow(0, 0) >= 1;
    });
  }
  conditionStatus_ = isMet ? Status::Success : Status::Fail;
}
