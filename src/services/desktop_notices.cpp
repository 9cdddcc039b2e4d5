/*
 * Shows notices through the notification service on the session's D-Bus. Show queues a notice and,
 * if no exchange is under way, asks what the service can do; that answer sends the first notice,
 * and the answer to each notice sends the next until the queue is empty. Answers and signals are
 * handled while Step processes the bus, so nothing moves on unless Step is called. A failure only
 * sets hasFailed_; Step then drops the connection and tells the waiting notices, and a later Show
 * starts afresh.
 */
#include "services/desktop_notices.h"

#include <systemd/sd-bus.h>

#include <cstring>
#include <map>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/text.h"

using namespace engine;

namespace {

constexpr const char *kService = "org.freedesktop.Notifications", *kPath = "/org/freedesktop/Notifications";
// When this time is over sd-bus gives the handler an error answer, so a silent service ends as a
// failure too.
constexpr uint64_t kAnswersWithin = 3'000'000;  // microseconds

// Counts code points and not bytes, so no letter is cut in half. With a limit of 100, a text of
// 120 keeps its first 99 and gets an ellipsis. Control characters except line breaks go
// afterwards, so the result may be shorter still.
std::string Shortened(const std::string& text, size_t longest) {
  std::u32string letters = ToUtf32(text);
  if (letters.size() > longest) letters.replace(longest - 1, std::u32string::npos, U"…");
  std::erase_if(letters, [](char32_t letter) { return letter < U' ' && letter != U'\n'; });
  return ToUtf8(letters);
}

// For services that read markup: escapes what would otherwise be taken for a tag or an entity.
std::string WithoutMarkup(const std::string& text) {
  std::string plain;
  for (const char c : text)
    plain += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
  return plain;
}

// One notice on its way: first it is asked what the service reads, then the notice is sent, then it waits for
// a click.
class BusNotices : public DesktopNotices {
 public:
  ~BusNotices() override { CloseAll(); }

  void Show(const std::string& title, const std::string& text, std::function<void(bool)> done,
            std::function<void()> clicked) override {
    waiting_.push_back({Shortened(title, kLongestTitle), Shortened(text, kLongestText), std::move(done),
                        std::move(clicked)});
    // With an exchange under way the queue is worked off anyway. If the bus cannot be opened, the
    // notice stays queued and the next Step answers it with false.
    if (isAsked_ || !Open()) return;
    isAsked_ = Call("GetCapabilities", OnCapabilities, [](sd_bus_message*) { return 0; });
    if (!isAsked_) hasFailed_ = true;
  }

  void CloseAll() override {
    // `shown_` has entries only while the bus is open. No handler is given, as nobody needs the
    // answer.
    for (const auto& [id, clicked] : shown_) {
      sd_bus_call_method_async(bus_, nullptr, kService, kPath, kService, "CloseNotification", nullptr,
                               nullptr, "u", id);
    }
    Forget();
  }

  void Step() override {
    // Bounds the work of one Step, even if the bus is flooded with signals.
    constexpr int kMostAtOnce = 100;
    for (int i = 0; bus_ && !hasFailed_ && i < kMostAtOnce; ++i) {
      // Handles one thing at a time: 0 means that nothing is left, a negative number that the
      // connection failed.
      const int result = sd_bus_process(bus_, nullptr);
      if (result == 0) break;
      hasFailed_ |= result < 0;
    }
    if (!hasFailed_) return;
    // The notices are moved out and the state is reset before anyone is told, so a `done` that
    // calls Show again starts a new connection and its notice is not swept away.
    const std::vector<Notice> lost = std::move(waiting_);
    Forget();
    for (const Notice& notice : lost) notice.done(false);
  }

 private:
  struct Notice {
    std::string title, text;
    std::function<void(bool)> done;
    std::function<void()> clicked;
  };
  using Answer = int (*)(sd_bus_message*, void*, sd_bus_error*);

  bool Open() {
    if (bus_) return true;
    // A headless run counts as a failure, so no notice reaches the desktop.
    hasFailed_ = App::Current()->options().headless || sd_bus_open_user(&bus_) < 0;
    if (hasFailed_) return false;
    // Without a slot of their own the matches live as long as the bus, so Forget ends them too.
    hasFailed_ = sd_bus_match_signal_async(bus_, nullptr, kService, kPath, kService, "ActionInvoked",
                                           OnAction, nullptr, this) < 0 ||
                 sd_bus_match_signal_async(bus_, nullptr, kService, kPath, kService, "NotificationClosed",
                                           OnClosed, nullptr, this) < 0;
    return !hasFailed_;
  }
  // Back to the state before the first Show. Waiting notices are dropped without a word, so
  // whoever owes them an answer must take them out first.
  void Forget() {
    sd_bus_close_unref(bus_);
    bus_ = nullptr;
    isAsked_ = hasFailed_ = false;
    waiting_.clear();
    shown_.clear();
  }

  template <class Fill>
  bool Call(const char* method, Answer answer, const Fill& fill) {
    sd_bus_message* call = nullptr;
    const bool isSent = sd_bus_message_new_method_call(bus_, &call, kService, kPath, kService, method) >= 0 &&
                        fill(call) >= 0 &&
                        sd_bus_call_async(bus_, nullptr, call, answer, this, kAnswersWithin) >= 0;
    // sd-bus holds its own reference to a message that it has queued. If none was made, `call` is
    // null, which is allowed here.
    sd_bus_message_unref(call);
    return isSent;
  }

  // Needs a waiting notice. It stays at the front until OnShown, which takes it from there; so
  // only one may be on its way at a time.
  void SendNext() {
    const Notice& notice = waiting_.front();
    const std::string text = readsMarkup_ ? WithoutMarkup(notice.text) : notice.text;
    const auto fill = [&](sd_bus_message* call) {
      // The 0 replaces no older notice, and the empty text names no icon. The 2 counts the strings
      // of the action list, a key and its label; "default" is the key for a click on the notice
      // itself. Then come no hints, and -1 leaves the duration to the service.
      return sd_bus_message_append(call, "susssasa{sv}i", "Brasswick", 0u, "", notice.title.c_str(),
                                   text.c_str(), 2, "default", "Brasswick", 0, -1);
    };
    if (!Call("Notify", OnShown, fill)) hasFailed_ = true;
  }

  static int OnCapabilities(sd_bus_message* answer, void* self, sd_bus_error*) {
    BusNotices& notices = *static_cast<BusNotices*>(self);
    if (sd_bus_message_is_method_error(answer, nullptr)) return notices.hasFailed_ = true, 0;
    notices.readsMarkup_ = false;
    const char* word = nullptr;
    if (sd_bus_message_enter_container(answer, 'a', "s") > 0) {
      while (sd_bus_message_read(answer, "s", &word) > 0)
        notices.readsMarkup_ |= !std::strcmp(word, "body-markup");
    }
    notices.SendNext();
    return 0;
  }
  static int OnShown(sd_bus_message* answer, void* self, sd_bus_error*) {
    BusNotices& notices = *static_cast<BusNotices*>(self);
    uint32_t id = 0;
    if (sd_bus_message_is_method_error(answer, nullptr) || sd_bus_message_read(answer, "u", &id) < 0)
      return notices.hasFailed_ = true, 0;
    const Notice notice = std::move(notices.waiting_.front());
    notices.waiting_.erase(notices.waiting_.begin());
    // The service's number is the only link between a later signal and this notice.
    notices.shown_[id] = notice.clicked;
    // Settled before `done` is called, so that `done` may call Show: with an empty queue that
    // begins a new exchange, otherwise the notice joins the queue.
    if (notices.waiting_.empty()) notices.isAsked_ = false;
    else notices.SendNext();
    notice.done(true);
    return 0;
  }
  static int OnAction(sd_bus_message* signal, void* self, sd_bus_error*) {
    BusNotices& notices = *static_cast<BusNotices*>(self);
    uint32_t id = 0;
    if (sd_bus_message_read(signal, "u", &id) < 0) return 0;
    const auto found = notices.shown_.find(id);
    // Signals can tell of other programs' notices too; their numbers are passed over.
    if (found == notices.shown_.end()) return 0;
    const std::function<void()> clicked = std::move(found->second);
    // Removed before the call, so a click counts once and `clicked` may itself call CloseAll.
    notices.shown_.erase(found);
    clicked();
    return 0;
  }
  static int OnClosed(sd_bus_message* signal, void* self, sd_bus_error*) {
    uint32_t id = 0;
    if (sd_bus_message_read(signal, "u", &id) >= 0) static_cast<BusNotices*>(self)->shown_.erase(id);
    return 0;
  }

  sd_bus* bus_ = nullptr;
  // isAsked_: an exchange is under way, from the question about capabilities until the queue is
  // empty.
  bool isAsked_ = false, readsMarkup_ = false, hasFailed_ = false;
  std::vector<Notice> waiting_;
  std::map<uint32_t, std::function<void()>> shown_;
};

struct NoticesOfRun {
  std::unique_ptr<DesktopNotices> notices = std::make_unique<BusNotices>();
};

}  // namespace

std::unique_ptr<DesktopNotices>& desktopNotices() {
  // Gives out the pointer itself, so that another implementation can be put in its place.
  return PerRun<NoticesOfRun>().notices;
}
