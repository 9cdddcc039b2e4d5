#include "services/realtime_database.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/time/clock.h"
#include "services/socket_inbox.h"

using namespace engine;

namespace {

constexpr const char* kAccount = "REALTIME_ACCOUNT";  // proves which one it is
constexpr size_t kLongestText = 100'000;
constexpr double kPatience = 15, kListensAgain = 5;  // seconds

[[maybe_unused]] const bool stepsInFrames =
    AddFrameStep(FrameStep::MainQueue, [] { realtimeDatabase().Step(); });

}  // namespace

RealtimeDatabase& realtimeDatabase() {
  return PerRun<RealtimeDatabase>();
}

bool RealtimeDatabase::IsThere() {
  return !Setting("realtimeDatabaseUrl").empty();
}

void RealtimeDatabase::SignInAndHear(const std::string& node, Changed changed, Done done) {
  node_ = node;
  changed_ = std::move(changed);
  done_ = std::move(done);
  known_.clear();
  unheard_.clear();
  isKnown_ = false;
  Call();
}

void RealtimeDatabase::Call() {
  state_ = State::Joining;
  due_ = Time().RealTime() + kPatience;
  line_ = std::make_shared<SocketInbox>(kLongestText);
  const std::string account = preferences().GetText(kAccount);
  HideInLog(account);
  Say(Json::Object({{"signIn", account}, {"hear", node_}}).Dump());
  CallSocket(Setting("realtimeDatabaseUrl"), line_);
}

void RealtimeDatabase::Say(const std::string& json) {
  OnSocketThread([line = line_, json] { line->Say(json); });
}

void RealtimeDatabase::Write(const std::string& child, const std::string& value) {
  unheard_[child] = value;
  if (state_ == State::Joined && line_) SayWrite(child, value);
}
void RealtimeDatabase::SayWrite(const std::string& child, const std::string& value) {
  Say(Json::Object({{"write", child}, {"value", value}}).Dump());
}

void RealtimeDatabase::Fail(const std::string& error) {
  OnSocketThread([line = line_] { line->HangUp(); });
  line_ = nullptr;
  if (const Done done = std::exchange(done_, {})) {
    state_ = State::Resting;
    return done(error);
  }
  LogWarning("The database is away: " + error);
  due_ = Time().RealTime() + kListensAgain;
}

void RealtimeDatabase::Step() {
  if (state_ == State::Resting) return;
  const bool isDue = Time().RealTime() >= due_;
  if (!line_) return isDue ? Call() : void();
  const bool wasOpen = line_->IsOpen();
  for (const std::string& text : line_->Take()) {
    Read(text);
    if (!line_) return;
  }
  if (!wasOpen) return Fail("the line is gone");
  if (state_ == State::Joining && isDue) Fail("it doesn't answer");
}

void RealtimeDatabase::Read(const std::string& text) {
  const Json message = Json::Parse(text).value;
  if (const Json* const refused = message.Find("refused")) return Fail(refused->AsText());
  const Json* const values = message.Find("values");
  if (!values || !values->IsObject()) return Fail("its answer doesn't read");
  if (const std::string account = message["account"].AsText(); !account.empty()) {
    HideInLog(account);
    preferences().SetText(kAccount, account);
    preferences().Save();
  }
  const bool areNews = std::exchange(isKnown_, true);
  const bool isBack = std::exchange(state_, State::Joined) == State::Joining;
  for (const auto& [child, value] : values->members()) {
    if (const auto own = unheard_.find(child); own != unheard_.end() && own->second == value.AsText())
      unheard_.erase(own);
    if (std::exchange(known_[child], value.AsText()) != value.AsText() && areNews)
      changed_(child, value.AsText());
  }
  if (isBack) {  // the line broke before these were taken
    for (const auto& [child, value] : unheard_) SayWrite(child, value);
  }
  if (const Done done = std::exchange(done_, {})) done("");
}
