/*
 * Fills one card from its data and turns its buttons into actions. Initialize sets the texts
 * before it measures them, and holds the card inactive until the picture's callback. Either button
 * runs its action through ExecuteAction and then raises OnPopupClose, whose value tells the
 * carousel whether an action has begun.
 */
#include "liveops/cards/ingame_popup_item.h"

#include "actions/action_questions.h"
#include "actions/action_system.h"
#include "analytics/named_events.h"
#include "config/text/localization.h"
#include "engine/ui/layout.h"
#include "liveops/cards/carousel_view_controller.h"

using Orvane::ActionSystem::ActionFrom;

DESCRIBE(IngamePopupItem) {
  using Item = IngamePopupItem;
  field("title", &Item::title).Required();
  field("content", &Item::content).Required();
  field("confirmBtnTxt", &Item::confirmBtnTxt).Required();
  field("contentScroll", &Item::contentScroll).Required();
  field("contentScrollRect", &Item::contentScrollRect).Required();
  field("contentScrollbar", &Item::contentScrollbar).Required();
  field("shade", &Item::shade).Required();
  field("backgroundImg", &Item::backgroundImg).Required();
  field("closeBtn", &Item::closeBtn).Required();
  field("confirmBtn", &Item::confirmBtn).Required();
  method("OnCloseClick", &Item::OnCloseClick);
  method("OnConfirmClick", &Item::OnConfirmClick);
}

namespace {

struct Alignment {
  TextAlign align = TextAlign::Left;
  TextAnchor vertical = TextAnchor::Top;
};

// A horizontal and a vertical value, added; any other sum is the upper left.
Alignment ReadAlignment(int code) {
  // Whole sums are compared, not bits: 514 is 2 + 512, centre and middle, while 259 fits no pair
  // and gives the default. No two pairs share a sum, so the order of the tables doesn't matter.
  constexpr std::pair<int, TextAlign> kHorizontal[] = {{1, TextAlign::Left},  {2, TextAlign::Centre},
                                                       {4, TextAlign::Right}, {8, TextAlign::Left},
                                                       {16, TextAlign::Left}, {32, TextAlign::Centre}};
  constexpr std::pair<int, TextAnchor> kVertical[] = {{256, TextAnchor::Top},     {512, TextAnchor::Middle},
                                                      {1024, TextAnchor::Bottom}, {2048, TextAnchor::Bottom},
                                                      {4096, TextAnchor::Middle}, {8192, TextAnchor::Top}};
  for (const auto& [across, align] : kHorizontal) {
    for (const auto& [down, vertical] : kVertical) {
      if (code == across + down) return {align, vertical};
    }
  }
  return {};
}

// Sets the flag along with the hints, so that the carousel's OnDisabled finds them released and
// doesn't allow them again.
void AllowPointers() {
  AskedByActions().allowOnboardingHints(true);
  CarouselViewController::igPopupInternalSetOnboarding() = true;
}

}  // namespace

void IngamePopupItem::Initialize(std::shared_ptr<IngamePopup> card) {
  popupData = std::move(card);
  // Read before SetContentText overwrites it, and just once, so a card without a size of its own
  // gets the template's.
  if (textSize_ == 0) textSize_ = content->style.size;
  object().SetActive(false);
  title->SetText(Localization::Get(popupData->title));
  SetContentText();
  SetContentBody();
  SetButtons();
  // The answer may come after the card is destroyed, hence the Ref. Without a sprite the picture
  // is hidden, but the card still appears.
  backgroundImg->UpdateImageURL(popupData->backgroundImageUrl, [self = Ref(this)] {
    if (!self) return;
    self->backgroundImg->object().SetActive(bool(self->backgroundImg->sprite));
    self->object().SetActive(true);
  });
}

void IngamePopupItem::SetContentText() {
  const auto [align, vertical] = ReadAlignment(popupData->contentTextAlignment);
  content->style.size = popupData->contentTextSize > 0 ? float(popupData->contentTextSize) : textSize_;
  content->style.align = align;
  content->style.anchor = vertical;
  content->SetText(Localization::Get(popupData->content));
}

// The title stands right above the text, wherever that begins.
void IngamePopupItem::SetContentBody() {
  // With a padding of 340 and a height of 145, the body gets min(145, 485 - 340) = 145; it and the
  // title move down 340, and the shade loses as much. Without a height the body takes 485 and the
  // padding is ignored. The moves are relative, so a second run on the same card would add to the
  // first.
  const float padding = std::clamp(popupData->contentTopPadding, 0.0f, FULL_CONTENT_HEIGHT);
  const float wanted = popupData->contentHeight;
  const bool isFull = wanted <= 0;
  UiRect& body = RectOf(*contentScrollRect);
  const float top = body.position.y;
  body.SetHeight(isFull ? FULL_CONTENT_HEIGHT : std::min(wanted, FULL_CONTENT_HEIGHT - padding));
  const float lower = isFull ? 0 : padding;
  body.position.y = top - lower;
  RectOf(title->object()).position.y -= lower;
  UiRect& ink = RectOf(*shade);
  ink.SetHeight(ink.Height() - lower);
  // A short text stands where its alignment wants it; a long one scrolls.
  const float height = std::max(content->PreferredSize().y, body.Height());
  RectOf(content->object()).SetHeight(height);
  // One unit of tolerance: in a body of 145, a text of 145.8 stands still and one of 160 scrolls.
  const bool scrolls = height > body.Height() + 1;
  contentScroll->vertical = scrolls;
  contentScrollbar->SetActive(scrolls);
}

void IngamePopupItem::OnFrame() {
  if (!contentScrollbar->IsActive()) return;
  UiRect& bar = RectOf(*contentScrollbar);
  const float room = RectOf(*contentScrollRect).Height() - bar.Height();
  // Position 1 is the top. With a room of 400, position 0.25 puts the bar at -300.
  const float y = -room * (1 - contentScroll->Position().y);
  if (bar.position.y != y) bar.position.y = y;
}

void IngamePopupItem::SetButtons() {
  SetInFront(true);
  confirmBtn->SetActive(popupData->showConfirmButton);
  const std::string& caption = popupData->buttonConfirmText;
  confirmBtnTxt->SetText(Localization::Get(caption.empty() ? "ShowMe" : caption));
}

// A card can always be closed, but only in front: of one aside the cross would be all there is to see.
void IngamePopupItem::SetInFront(bool isInFront) {
  // A card that asks for neither button gets the cross, or it would have none at all.
  closeBtn->SetActive(isInFront && (popupData->showCloseButton || !popupData->showConfirmButton));
}

bool IngamePopupItem::ExecuteAction(const std::string& json, bool isConfirm) {
  // The id is copied, since the action may report after the card is gone.
  const auto tell = [id = popupId(), isConfirm](const std::string& action) {
    if (isConfirm) CommunicationEventTracking::LogIngamePopupClick(id, action);
  };
  const auto action = Orvane::ActionSystem::ActionSystem::GenerateAction(json, ActionFrom::INGAME_POPUP);
  if (!action) {
    tell("action_fail");
    return false;
  }
  AllowPointers();
  action->Run([tell, description = action->GetDescription()] { tell(description); },
              [tell] { tell("action_fail"); });
  // Begun, not succeeded: a failure reported by Run is just logged.
  return true;
}

void IngamePopupItem::OnCloseClick() {
  CommunicationEventTracking::LogIngamePopupClose(popupId());
  // Raised last, because the listener may destroy this card.
  OnPopupClose(ExecuteAction(popupData->onClose, false));
}
void IngamePopupItem::OnConfirmClick() {
  OnPopupClose(ExecuteAction(popupData->onConfirm, true));
}
