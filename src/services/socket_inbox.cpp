/*
 * Keeps up to 100 socket texts behind one lock until Take hands over the whole batch; texts that
 * arrive while it is full are dropped.
 */
#include "services/socket_inbox.h"

void SocketInbox::OnText(std::string_view text, double) {
  const std::scoped_lock hold(lock_);
  constexpr size_t kMostWaiting = 100;
  if (texts_.size() < kMostWaiting) texts_.emplace_back(text);
}
void SocketInbox::OnGone(std::string_view) {
  const std::scoped_lock hold(lock_);
  isOpen_ = false;
}

std::vector<std::string> SocketInbox::Take() {
  const std::scoped_lock hold(lock_);
  return std::exchange(texts_, {});
}
bool SocketInbox::IsOpen() const {
  const std::scoped_lock hold(lock_);
  return isOpen_;
}
