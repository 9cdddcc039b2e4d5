#include "base/bus/message_bus.h"
#include "config/holder/home_tab.h"
#include "engine/data/describe.h"

// A tab that has nothing to show yet, and leads back to the songs.
class EmptyTab : public Component {
 public:
  void ChooseSong() { MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME)); }
};
DESCRIBE(EmptyTab) {
  method("ChooseSong", &EmptyTab::ChooseSong);
}
