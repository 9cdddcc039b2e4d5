#pragma once

#include "base/bus/message_bus.h"

// A dot while a picture that was won hasn't been looked at: that one, or without an id any.
class AvatarNotification : public Component {
 public:
  std::string id;
  Ref<SceneObject> notification;

  void Refresh();
  static std::vector<std::string> GetListCacheAvatar();  // those that were looked at
  void OnEnabled() override;

 private:
  void OnSeen(Message&) { Refresh(); }
};
