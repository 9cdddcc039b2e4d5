// The chat of the older rooms: up to four signs in a row, in place of words.

#include "engine/ui/controls.h"
#include "online/net/client_handler.h"

// Lets the player put together a short row of signs and sends it as text. A ChatItem passes its
// click on to the controller: one from the table adds a copy of itself to the line, one in the
// line is removed. The children of the line are the only record of what was chosen, and SubmitChat
// reads their names in order and then empties it.
class ChatControllerOrv;

// A sign: one to choose, or one that was chosen.
class ChatItem : public Component {
 public:
  Ref<ChatControllerOrv> chat;
  Ref<Image> picture;
  bool isChosen = false;

  void OnClick();
};

class ChatControllerOrv : public Mutiplayer::ClientHandler {
 public:
  int iconNumber = 8, iconLimit = 4;
  Ref<ChatItem> icon;            // their pattern
  Ref<SceneObject> table, line;  // all there are, and those chosen
  Ref<SceneObject> panel;

  void JoinChat() { panel->SetActive(true); }
  void OutChat() { panel->SetActive(false); }
  void ToChat(const ChatItem& item);
  void RemoveChat(ChatItem& item) { DestroyNow(item.object()); }
  void SubmitChat();

  void OnFirstFrame() override;

 private:
  void Add(const std::string& name, bool isChosen);
};

DESCRIBE(ChatItem) {
  field("chat", &ChatItem::chat).Required();
  field("picture", &ChatItem::picture).Required();
  method("OnClick", &ChatItem::OnClick);
}
DESCRIBE(ChatControllerOrv) {
  using Chat = ChatControllerOrv;
  field("iconNumber", &Chat::iconNumber);
  field("iconLimit", &Chat::iconLimit);
  field("icon", &Chat::icon).Required();
  field("table", &Chat::table).Required();
  field("line", &Chat::line).Required();
  field("panel", &Chat::panel).Required();
  method("JoinChat", &Chat::JoinChat);
  method("OutChat", &Chat::OutChat);
  method("SubmitChat", &Chat::SubmitChat);
}

void ChatItem::OnClick() {
  // RemoveChat destroys this very item, so nothing here may use it afterwards.
  isChosen ? chat->RemoveChat(*this) : chat->ToChat(*this);
}

void ChatControllerOrv::OnFirstFrame() {
  // The names count from 1: with an iconNumber of 8 they run from e1 to e8.
  for (int i = 1; i <= iconNumber; ++i) Add("e" + std::to_string(i), false);
}

void ChatControllerOrv::Add(const std::string& name, bool isChosen) {
  // The name given here finds the picture and is later sent as the sign's text, so the two can't
  // differ.
  ChatItem& item = Instantiate(*icon, isChosen ? line.Get() : table.Get());
  item.object().SetName(name);
  item.picture->sprite = LoadResource<Sprite>("online/" + name);
  item.isChosen = isChosen;
  item.object().SetActive(true);
}

void ChatControllerOrv::ToChat(const ChatItem& item) {
  // Once the line is full, further clicks do nothing. The same sign may be chosen more than once.
  if (int(line->children().size()) < iconLimit) Add(item.object().name(), true);
}

void ChatControllerOrv::SubmitChat() {
  std::string text;
  // Choosing e3 and then e1 gives "e3;e1;".
  for (const SceneObject* const sign : line->children()) text += sign->name() + ";";
  if (text.empty()) return;
  Chat(text);
  while (!line->children().empty()) DestroyNow(*line->children().back());
}
