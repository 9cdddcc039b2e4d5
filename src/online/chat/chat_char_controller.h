#pragma once

#include <deque>

#include "engine/ui/controls.h"
#include "online/chat/chat_content_item.h"
#include "online/net/client_handler.h"

// The chat of a room: a round button, and the box that it opens over the room's lower half. Whoever hears
// what others say gives it here.
class ChatCharController : public Mutiplayer::ClientHandler {
 public:
  static constexpr size_t limmitHistoryChat = 100;

  Ref<SceneObject> parent, line;  // of the lines, and their pattern
  Ref<InputField> inputText;
  Ref<SceneObject> blogForChatShow;
  Ref<ScrollView> scroll;
  Event<bool> boxMoved;  // whether it is shown from now on

  void CheckShowChat();  // opens and closes it; asks for the terms before the first time
  void SubmitChat();
  void HideChatHistory();
  void ResetScroll();  // to the latest line
  void AddChatItemToBox(const std::string& mySid, const Mutiplayer::ServerPlayerView& who,
                        const std::string& text);
  bool onShowChatBox() const { return onShowChatBox_; }

  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample();
  void ShowSampleLong();

 private:
  void OnShowChat();
  void MoveBox(bool isShown);

  bool onShowChatBox_ = false;
  std::deque<Ref<SceneObject>> cacheChatBox;  // the oldest first
  double timeChat = 0;                        // of the latest try to send, in real time
};
