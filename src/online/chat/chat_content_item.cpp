/*
 * Lays out one line of the history, on the player's own side or on that of others, and makes the
 * bubble and then the whole row as large as the text needs.
 */
#include "online/chat/chat_content_item.h"

#include "engine/ui/ui_rect.h"
#include "online/chat/chat_in_player_item.h"
#include "online/lobby/seat_portrait.h"

DESCRIBE(ChatContentItem) {
  field("whoObj", &ChatContentItem::whoObj).Required();
  field("contentChat", &ChatContentItem::contentChat).Required();
  field("contentChatBoder", &ChatContentItem::contentChatBoder).Required();
  field("avatar", &ChatContentItem::avatar).Required();
  field("userChatName", &ChatContentItem::userChatName).Required();
  field("maxWidth", &ChatContentItem::maxWidth);
  field("posTextChat", &ChatContentItem::posTextChat);
}

void ChatContentItem::Show(const Mutiplayer::ServerPlayerView& who, const std::string& text, bool isMine) {
  // This index picks the same side from all three lists, so each of them needs two entries.
  const size_t side = isMine ? 0 : 1;
  whoObj[side]->SetActive(true);
  whoObj[1 - side]->SetActive(false);
  if (!isMine) {
    avatar->Show(LookOf(who, false));
    userChatName->SetPlainText(NameOf(who));
  }

  // The sign of x doesn't matter here. With -17, the bubble is 34 wider and 17 higher than the
  // text, and the text moves 17 to the left in an own line or 17 to the right in another's.
  const float edge = std::abs(posTextChat.x);
  UiRect& bubble = RectOf(contentChatBoder[side]->object());
  bubble.SetSize(FitChatText(*contentChat[side], text, maxWidth) + Vec2{2 * edge, edge});
  RectOf(contentChat[side]->object()).position = {isMine ? -edge : edge, posTextChat.y};
  // Above others' lines stands their name.
  RectOf(object()).SetHeight(bubble.Height() - bubble.position.y);
}
