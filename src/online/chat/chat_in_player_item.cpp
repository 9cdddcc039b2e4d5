/*
 * Measures chat text for bubbles and shows the bubble above a seat. InitChatShow sizes it with
 * FitChatText, lets it grow from nothing and hides it after a while; a new text in the meantime
 * starts all of this over.
 */
#include "online/chat/chat_in_player_item.h"

#include "engine/time/tween.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(ChatInPlayerItem) {
  using Bubble = ChatInPlayerItem;
  field("lbContent", &Bubble::lbContent).Required();
  field("bg", &Bubble::bg).Required();
  field("maxWidth", &Bubble::maxWidth);
  field("addMoreBoder", &Bubble::addMoreBoder);
  field("limmitImgSize", &Bubble::limmitImgSize);
  method("ShowSample", &Bubble::ShowSample);
  method("ShowSampleLong", &Bubble::ShowSampleLong);
}

namespace {

constexpr float kBubbleStays = 3, kBubbleOpens = 0.25f;  // seconds

}  // namespace

// The text is first measured on a single line. With a widest of 233, a text 100 wide keeps its
// 100, and one 500 wide becomes 233 wide and as high as its wrapped lines.
Vec2 FitChatText(TextOrv& label, std::string_view text, float widest) {
  label.SetPlainText(text);
  label.style.wrap = false;
  Vec2 size = label.PreferredSize();
  if (size.x > widest) {
    label.style.wrap = true;
    // The width must be set before measuring again, as the wrapped height depends on it.
    RectOf(label.object()).SetWidth(widest);
    size = {widest, label.PreferredSize().y};
  }
  RectOf(label.object()).SetSize(size);
  return size;
}

void ChatInPlayerItem::InitChatShow(const std::string& text) {
  const Vec2 size = FitChatText(*lbContent, text, maxWidth) + Vec2{addMoreBoder, addMoreBoder};
  // A text of 60 by 20 becomes 77 by 37 with the border, and is then raised to the least size of
  // 120 by 45.
  RectOf(bg->object()).SetSize({std::max(size.x, limmitImgSize.x), std::max(size.y, limmitImgSize.y)});
  object().SetActive(true);
  KillTweens(object());
  object().SetLocalScale(0);
  TweenScale(object(), 1, kBubbleOpens);
  // The earlier text's timer would otherwise hide the new one too soon.
  goes_.Stop();
  goes_ = CallLater(kBubbleStays, [this] { object().SetActive(false); }, {.owner = this});
}

void ChatInPlayerItem::ShowSample() {
  InitChatShow("Hi!");
}
void ChatInPlayerItem::ShowSampleLong() {
  InitChatShow(
      "<b>{0}</b> I know that one: my sister played it every evening, for years, and the neighbours sang "
      "along");
}
