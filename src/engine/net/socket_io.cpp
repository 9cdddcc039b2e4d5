/*
 * Speaks Socket.IO in text messages over a SocketTalk. SocketIoEnd holds what both sides share: it
 * reads packets and turns them into SocketIoNews, while SocketIoCaller and SocketIoHost add their
 * own handshake, pings and entry. SocketIo is the client for the main thread: it reaches its end
 * through OnSocketThread and gets news back through PostToMain. Each call has a number in try_,
 * and news of an earlier number is ignored.
 */
#include "engine/net/socket_io.h"

#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

// The digits that the text begins with, taken off it. One of more digits than fit is like no other.
int64_t TakeId(std::string_view& text) {
  size_t length = 0;
  while (length < text.size() && text[length] >= '0' && text[length] <= '9') ++length;
  const std::string_view digits = text.substr(0, length);
  text.remove_prefix(length);
  return digits.empty() ? SocketIoNews::kNone : ParseInt(digits).value_or(INT64_MAX);
}

}  // namespace

bool SocketIoEnd::Send(std::string text) {
  // Refuses before the entry is granted, after the end, and above the size the other side allows.
  // Handshake and pings therefore use Say directly.
  if (!isOpen_ || isOver_ || text.size() > mostBytes_) return false;
  Say(std::move(text));
  return true;
}

bool SocketIoEnd::Emit(std::string_view event, const Json& argument, int64_t id) {
  const std::string number = id == SocketIoNews::kNone ? "" : std::to_string(id);
  return Send("42" + number + Json::Array({event, argument}).Dump());
}

bool SocketIoEnd::Answer(int64_t id, const Json& argument) {
  return Send("43" + std::to_string(id) + Json::Array({argument}).Dump());
}

void SocketIoEnd::Leave() {
  Send("41");
  // Set without Tell, so the listener hears nothing of an end that its own side chose.
  isOver_ = true;
  HangUp();
}

void SocketIoEnd::Tell(SocketIoNews news) {
  if (!isOver_) hear_(std::move(news));
}

void SocketIoEnd::End(std::string_view why) {
  if (isOver_) return;
  if (!why.empty()) LogWarning("A Socket.IO connection was ended: " + std::string(why));
  OnGone(why);
  HangUp();
}

void SocketIoEnd::OnGone(std::string_view why) {
  // Error is told only if it never opened, and before Close, since SocketIo::Hear keeps the text
  // until Close comes. isOver_ is set last because it silences Tell.
  if (!isOpen_) Tell({SocketIoNews::Kind::Error, std::string(why)});
  Tell({SocketIoNews::Kind::Close});
  isOver_ = true;
}

void SocketIoEnd::OnText(std::string_view text, double now) {
  if (isOver_) return;
  heardAt_ = now;
  const char type = text.empty() ? 0 : text[0];
  if (type == '1') return End("");
  if (type == '4') return TakePacket(text.substr(1));
  // An empty text has type 0, and the min keeps substr from throwing on it.
  if (type != '6' && !TakeSign(type, text.substr(std::min<size_t>(1, text.size())), now))
    End("it can't be read");
}

// Reads type, namespace, id and JSON in that order. Of 2/room,12["a",1] the type is '2', the space
// "room", the id 12, and the list is left as data. An empty space is the main namespace, the only
// one in use.
void SocketIoEnd::TakePacket(std::string_view text) {
  Packet packet{text.empty() ? char(0) : text[0]};
  if (packet.type == '5' || packet.type == '6') return End("binary messages aren't taken");
  if (packet.type < '0' || packet.type > '4') return End("it can't be read");
  text.remove_prefix(1);
  if (text.starts_with('/')) {
    const size_t comma = std::min(text.find(','), text.size());
    packet.space = text.substr(1, comma - 1);
    text.remove_prefix(std::min(comma + 1, text.size()));
  }
  packet.id = TakeId(text);
  if (!text.empty()) {
    Json::Parsed parsed = Json::Parse(text);
    if (!parsed) return End("it can't be read");
    packet.data = std::move(parsed.value);
  }
  // Comes before the check of the namespace, because a host has to refuse entry to others.
  if (packet.type == '0' || packet.type == '4') return TakeEntry(packet);
  if (!packet.space.empty()) return;
  if (packet.type == '1') return End("");
  if (!packet.data.IsArray()) return End("it can't be read");
  if (!isOpen_) return End("a message came before the connection was open");
  if (packet.type == '3') return Tell({SocketIoNews::Kind::Answer, "", std::move(packet.data), packet.id});
  if (packet.data.empty()) return End("it can't be read");
  std::string name = packet.data[0].AsText();
  // The name is taken off, so the news carries the arguments alone.
  packet.data.items().erase(packet.data.items().begin());
  Tell({SocketIoNews::Kind::Event, std::move(name), std::move(packet.data), packet.id});
}

double SocketIoCaller::Move(double now) {
  if (HasCome(heardAt_ + silence_, now)) End("the server is silent");
  return heardAt_ + silence_;
}

bool SocketIoCaller::TakeSign(char type, std::string_view text, double) {
  if (type == '2') return Say("3" + std::string(text)), true;
  // Types other than '0' are parsed as an empty text, which is no object, so they end the
  // connection.
  const Json::Parsed shake = Json::Parse(type == '0' ? text : "");
  if (!shake || !shake.value.IsObject()) return false;
  const double wait = shake.value["pingInterval"].AsNumber() + shake.value["pingTimeout"].AsNumber();
  // From milliseconds: 25000 and 20000 make 45 seconds of allowed silence, in place of what the
  // settings said.
  if (wait > 0) silence_ = wait / 1000;
  const int64_t most = shake.value["maxPayload"].AsInt();
  if (most > 0) mostBytes_ = size_t(most);
  // Asks to enter the main namespace; isOpen_ waits for the reply in TakeEntry.
  Say("40");
  return true;
}

void SocketIoCaller::TakeEntry(const Packet& packet) {
  if (!packet.space.empty() || isOpen_) return;
  if (packet.type == '4') {
    const std::string why = packet.data["message"].AsText();
    return End("the server refuses it" + (why.empty() ? "" : ": " + why));
  }
  isOpen_ = true;
  Tell({SocketIoNews::Kind::Open});
}

SocketIoHost::SocketIoHost(Listener hear, std::string sid)
    : SocketIoEnd(std::move(hear)), sid_(std::move(sid)) {
  longest = kMostBytes;
}

void SocketIoHost::OnOpen(double now) {
  Say("0" + Json::Object({{"sid", sid_},
                          {"upgrades", Json::Array()},
                          {"pingInterval", int(kPingInterval * 1000)},
                          {"pingTimeout", int(kPingTimeout * 1000)},
                          {"maxPayload", kMostBytes}})
                .Dump());
  pingAt_ = now + kPingInterval;
  endsAt_ = pingAt_ + kPingTimeout;
}

// After a ping pingAt_ rests at kNever until the client's '3' sets both times anew; other messages
// don't put off endsAt_. The first ping is also the last moment for the client to have entered.
// Answers when it wants to be called again.
double SocketIoHost::Move(double now) {
  if (HasCome(endsAt_, now)) {
    End("the client is silent");
  } else if (HasCome(pingAt_, now)) {
    Say("2");
    if (!isOpen_) End("the client never came in");
    pingAt_ = kNever;
  }
  return std::min(pingAt_, endsAt_);
}

bool SocketIoHost::TakeSign(char type, std::string_view, double now) {
  if (type != '3') return false;
  pingAt_ = now + kPingInterval;
  endsAt_ = pingAt_ + kPingTimeout;
  return true;
}

void SocketIoHost::TakeEntry(const Packet& packet) {
  if (packet.type == '4') return;
  if (!packet.space.empty()) {
    // Only that entry is refused; the connection goes on.
    Say("44/" + packet.space + ",{\"message\":\"Invalid namespace\"}");
  } else if (!isOpen_) {
    isOpen_ = true;
    Say("40" + Json::Object({{"sid", sid_}}).Dump());
    Tell({SocketIoNews::Kind::Open});
  }
}

SocketIo::~SocketIo() {
  Close();
}

void SocketIo::Connect() {
  if (std::exchange(isCalling_, true)) return;
  triesLeft_ = settings_.reconnectionAttempts;
  Call();
}

void SocketIo::Call() {
  const int number = ++try_;
  // Close and each new call raise try_, so news that was posted before but arrives after is
  // dropped, as it is when the SocketIo has died.
  const auto hear = [self = Ref<SocketIo>(this), number](SocketIoNews news) {
    PostToMain([self, number, news = std::move(news)] {
      if (self && self->try_ == number) self->Hear(news);
    });
  };
  error_.clear();
  end_ = std::make_shared<SocketIoCaller>(hear, settings_.pingInterval + settings_.pingTimeout);
  CallSocket(settings_.url, end_);
}

void SocketIo::Close() {
  if (end_) OnSocketThread([end = std::move(end_)] { end->Leave(); });
  end_.reset();
  waiting_.clear();
  isCalling_ = isOpen_ = false;
  ++try_;
}

void SocketIo::Emit(std::string_view event, Json argument, Answered answered) {
  if (!isOpen_) return;
  // Answers that never came would otherwise pile up; they are cleared out whenever something is
  // sent.
  std::erase_if(waiting_, [](const auto& one) { return HasCome(one.second.until, Time().RealTime()); });
  const int64_t id = answered ? ++lastId_ : SocketIoNews::kNone;
  if (answered) waiting_[id] = {std::move(answered), Time().RealTime() + settings_.ackExpirationTime};
  OnSocketThread([end = end_, event = std::string(event), argument = std::move(argument), id] {
    end->Emit(event, argument, id);
  });
}

void SocketIo::Hear(const SocketIoNews& news) {
  switch (news.kind) {
    case SocketIoNews::Kind::Open:
      isOpen_ = true;
      // Before onOpen, which may already emit: the first id is 0.
      lastId_ = -1;
      return onOpen();
    case SocketIoNews::Kind::Event: return onEvent(news.name, news.arguments[0]);
    case SocketIoNews::Kind::Answer: {
      // Taken out before the call, so a second answer with this id finds nothing. One that comes
      // too late is dropped.
      const auto waiting = waiting_.extract(news.id);
      if (waiting && !HasCome(waiting.mapped().until, Time().RealTime()))
        waiting.mapped().answered(news.arguments);
      return;
    }
    case SocketIoNews::Kind::Error: error_ = news.name; return;
    case SocketIoNews::Kind::Close: break;
  }
  const bool wasOpen = isOpen_;
  // Only a call that never opened is repeated: with 3 attempts there are up to 4 calls. A Close
  // during the delay changes try_, and the repeat does nothing.
  if (!wasOpen && triesLeft_-- > 0) {
    CallLater(settings_.reconnectDelay,
              [this, number = try_] {
                if (try_ == number) Call();
              },
              {.owner = this});
    return;
  }
  // This end is already over, so Close must not send it a Leave. Close comes before the callbacks,
  // so that they may call Connect again.
  end_.reset();
  Close();
  // onError may destroy this object.
  const Ref<SocketIo> self(this);
  if (!wasOpen) onError(error_);
  if (self) self->onClose();
}

}  // namespace engine
