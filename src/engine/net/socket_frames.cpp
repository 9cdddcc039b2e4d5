/*
 * Joins a SocketTalk, which deals in whole texts, to libwebsockets, which deals in fragments and
 * tells when a connection can be written to. Receive gathers fragments, hands the text to the talk
 * and announces what the talk wants in return; Write then empties the talk's queue and closes once
 * it is empty and the talk hangs up.
 */
#include "engine/net/socket_frames.h"

#include <libwebsockets.h>

#include "engine/app/log.h"
#include "engine/time/clock.h"

namespace engine {

void SocketTalk::Say(std::string text) {
  constexpr size_t kMostWaiting = 4 << 20;  // bytes
  if (hangsUp_) return;
  waiting_ += text.size();
  said_.push_back(std::move(text));
  // The limit counts what was said but not yet taken. Above it the whole queue is dropped, so
  // nothing more goes out before the close.
  if (waiting_ <= kMostWaiting) return;
  LogWarning("A WebSocket was closed: the other end takes nothing more");
  said_.clear();
  HangUp();
}

bool SocketTalk::TakeSaid(std::string& text) {
  if (said_.empty()) return false;
  waiting_ -= said_.front().size();
  text = std::move(said_.front());
  said_.pop_front();
  return true;
}

void SocketTalk::Hear(std::string_view text, double now) {
  if (text.size() <= longest) return OnText(text, now);
  LogWarning("A WebSocket was closed: a message of " + std::to_string(text.size()) + " bytes came");
  HangUp();
}

void SocketTalk::HearBinary() {
  LogWarning("A WebSocket was closed: a binary message came");
  HangUp();
}

namespace detail {

double SocketTime() {
  static const auto seconds = Clock::SystemSource().seconds;
  return seconds();
}

int SocketFrames::Receive(lws* connection, const void* bytes, size_t size) {
  if (talk_->HangsUp()) return 0;
  if (lws_frame_is_binary(connection)) {
    talk_->HearBinary();
  } else {
    coming_.append(static_cast<const char*>(bytes), size);
    const bool isWhole = lws_is_final_fragment(connection) && !lws_remaining_packet_payload(connection);
    // A text that is already too long is handed over unfinished, so that Hear refuses it before
    // more of it piles up.
    if (isWhole || coming_.size() > talk_->longest) talk_->Hear(std::exchange(coming_, {}), SocketTime());
  }
  Announce(connection);
  return 0;
}

int SocketFrames::Write(lws* connection) {
  std::string text;
  bool hasWritten = false;
  // One write is allowed per callback; more only while the library isn't choked.
  while ((!hasWritten || !lws_send_pipe_choked(connection)) && talk_->TakeSaid(text)) {
    const size_t size = text.size();
    // The library writes the frame's head into the LWS_PRE bytes before the text.
    text.insert(0, LWS_PRE, '\0');
    const auto bytes = reinterpret_cast<unsigned char*>(text.data()) + LWS_PRE;
    if (lws_write(connection, bytes, size, LWS_WRITE_TEXT) < 0) return -1;
    hasWritten = true;
  }
  // Closing waits for a callback of its own in which nothing was left to write, so the last texts
  // go out first.
  if (hasWritten && (talk_->HasSaid() || talk_->HangsUp())) lws_callback_on_writable(connection);
  if (hasWritten || !talk_->HangsUp()) return 0;
  lws_close_reason(connection, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
  return -1;
}

void SocketFrames::Announce(lws* connection) {
  if (isEnding_ || (!talk_->HasSaid() && !talk_->HangsUp())) return;
  lws_callback_on_writable(connection);
  if (!talk_->HangsUp()) return;
  isEnding_ = true;
  lws_set_timeout(connection, PENDING_TIMEOUT_CLOSE_SEND, 3);  // one that takes nothing more isn't waited for
}

}  // namespace detail
}  // namespace engine
