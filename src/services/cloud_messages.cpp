#include "services/cloud_messages.h"

#include <mutex>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/web_socket.h"
#include "engine/time/clock.h"

using namespace engine;

// Between the thread of the sockets and the game.
struct ArrivedMessages {
  std::mutex lock;
  std::vector<std::string> texts;
  bool isOpen = true;
};

namespace {

constexpr const char* kToken = "CLOUD_MESSAGE_TOKEN";
constexpr double kCallsAgain = 30;  // seconds after a line was lost

class MessageTalk : public SocketTalk {
 public:
  explicit MessageTalk(std::shared_ptr<ArrivedMessages> arrived) : arrived_(std::move(arrived)) { longest = 20'000; }
  void OnText(std::string_view text, double) override {
    const std::scoped_lock hold(arrived_->lock);
    constexpr size_t kMostWaiting = 100;
    if (arrived_->texts.size() < kMostWaiting) arrived_->texts.emplace_back(text);
  }
  void OnGone(std::string_view) override {
    const std::scoped_lock hold(arrived_->lock);
    arrived_->isOpen = false;
  }

 private:
  std::shared_ptr<ArrivedMessages> arrived_;
};

CloudMessage ReadMessage(const Json& json) {
  CloudMessage message{.id = json["id"].AsText(), .from = json["from"].AsText(), .type = json["topic"].AsText()};
  message.rawData = json["data"].Dump();
  for (const auto& [name, value] : json["data"].members()) message.data[name] = value.AsText();
  message.title = json["title"].AsText();
  message.body = json["body"].AsText();
  message.hasNotification = !message.title.empty() || !message.body.empty();
  return message;
}

[[maybe_unused]] const bool bringsInFrames = AddFrameStep(FrameStep::MainQueue, [] { cloudMessages().Step(); });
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
    answers_.push_back([done] { done("", "there is no server for messages"); });
    return;
  }
  std::string token = preferences().GetText(kToken);
  const bool isNew = token.empty();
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
  if (arrived_) {
    const std::scoped_lock hold(arrived_->lock);
    if (arrived_->isOpen) return;
  }
  if (!HasCome(nextCall_, Time().RealTime())) return;
  nextCall_ = Time().RealTime() + kCallsAgain;
  std::string url = Setting("pushUrl");
  if (!url.starts_with("http")) return;
  url.replace(0, 4, "ws");
  arrived_ = std::make_shared<ArrivedMessages>();
  CallSocket(url + "/messages", std::make_shared<MessageTalk>(arrived_));
}

void CloudMessages::Step() {
  for (const auto& answer : std::exchange(answers_, {})) answer();
  if (onMessage.IsEmpty()) return;
  Listen();
  if (!arrived_) return;
  std::vector<std::string> texts;
  {
    const std::scoped_lock hold(arrived_->lock);
    texts.swap(arrived_->texts);
  }
  for (const std::string& text : texts) {
    const Json json = Json::Parse(text).value;
    const std::string& topic = json["topic"].AsText();
    if (json.IsObject() && (topic.empty() || std::ranges::find(topics_, topic) != topics_.end())) onMessage(ReadMessage(json));
  }
}
