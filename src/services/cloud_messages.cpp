/*
 * Receives a server's messages over a WebSocket and hands out a token that is made on this device.
 * Step does the work, in frames and in pauses alike: it gives the answers that RequestToken has
 * queued, then lets Listen open the socket and passes on what the inbox has taken in. A message
 * with a topic goes through only if that topic is subscribed.
 */
#include "services/cloud_messages.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/time/clock.h"
#include "services/socket_inbox.h"

using namespace engine;

namespace {

constexpr const char* kToken = "CLOUD_MESSAGE_TOKEN";
constexpr size_t kLongest = 20'000;  // bytes of a message
constexpr double kCallsAgain = 30;   // seconds after a line was lost

CloudMessage ReadMessage(const Json& json) {
  CloudMessage message{
      .id = json["id"].AsText(), .from = json["from"].AsText(), .type = json["topic"].AsText()};
  message.rawData = json["data"].Dump();
  for (const auto& [name, value] : json["data"].members()) message.data[name] = value.AsText();
  message.title = json["title"].AsText();
  message.body = json["body"].AsText();
  message.hasNotification = !message.title.empty() || !message.body.empty();
  return message;
}

[[maybe_unused]] const bool bringsInFrames =
    AddFrameStep(FrameStep::MainQueue, [] { cloudMessages().Step(); });
[[maybe_unused]] const bool bringsInPause = AddPausedStep([] { cloudMessages().Step(); });

}  // namespace

CloudMessages& cloudMessages() {
  return PerRun<CloudMessages>();
}

bool CloudMessages::IsThere() const {
  return !Setting("pushUrl").empty();
}

void CloudMessages::RequestToken(std::function<void(const std::string&, const std::string&)> done) {
  if (!IsThere()) {
    // Even a refusal is queued, so `done` runs in a Step and not inside this call.
    answers_.push_back([done] { done("", "there is no server for messages"); });
    return;
  }
  std::string token = preferences().GetText(kToken);
  const bool isNew = token.empty();
  // Stored before the answer is given: a second request ahead of the next Step finds the token and
  // does not announce it again.
  if (isNew) preferences().SetText(kToken, token = NewGuid());
  answers_.push_back([this, done, token, isNew] {
    if (isNew) onToken(token);
    done(token, "");
  });
}

void CloudMessages::Subscribe(const std::string& topic) {
  if (std::ranges::find(topics_, topic) == topics_.end()) topics_.push_back(topic);
}
void CloudMessages::Unsubscribe(const std::string& topic) {
  std::erase(topics_, topic);
}

void CloudMessages::Listen() {
  if (arrived_ && arrived_->IsOpen()) return;
  // After a call at 100 seconds the next one is made at 130 at the earliest, however often Step
  // runs.
  if (!HasCome(nextCall_, Time().RealTime())) return;
  nextCall_ = Time().RealTime() + kCallsAgain;
  std::string url = Setting("pushUrl");
  if (!url.starts_with("http")) return;
  // Only the first four letters change, so "http" becomes "ws" and "https" becomes "wss".
  url.replace(0, 4, "ws");
  arrived_ = std::make_shared<SocketInbox>(kLongest);
  CallSocket(url + "/messages", arrived_);
}

void CloudMessages::Step() {
  // The list is emptied first, so an answer may ask for a token again; that one waits for the next
  // Step.
  for (const auto& answer : std::exchange(answers_, {})) answer();
  // Without a listener nothing is taken from the inbox, and no socket is opened.
  if (onMessage.IsEmpty()) return;
  Listen();
  if (!arrived_) return;
  for (const std::string& text : arrived_->Take()) {
    const Json json = Json::Parse(text).value;
    const std::string& topic = json["topic"].AsText();
    if (json.IsObject() && (topic.empty() || std::ranges::find(topics_, topic) != topics_.end()))
      onMessage(ReadMessage(json));
  }
}
