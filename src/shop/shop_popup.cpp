/*
 * Runs the shop popup: its pages, the two balances, the notice that tells why it opened, and the
 * hint that there is more to scroll to. OnSet picks the page and shows the notice, OnEnabled
 * settles the pages and begins to follow the balances, and OnFrame decides about the hint. The
 * current page is held in curDisplayTab, which changes before any page moves, so whatever asks for
 * the current page gets the new one. Animations are held in members, so that a new one can stop
 * the one before it.
 */
#include "shop/shop_popup.h"

#include "audio/audio_effect_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "playerdata/balances.h"

DESCRIBE(ShopPopup) {
  base<SVView>();
  field("txtNotEnough", &ShopPopup::txtNotEnough).Required();
  field("txtCoin", &ShopPopup::txtCoin).Required();
  field("txtRuby", &ShopPopup::txtRuby).Required();
  field("flight", &ShopPopup::flight).Required();
  field("notice", &ShopPopup::notice).Required();
  field("coinSign", &ShopPopup::coinSign).Required();
  field("diamondSign", &ShopPopup::diamondSign).Required();
  field("below", &ShopPopup::below).Required();
  field("imgScroll", &ShopPopup::imgScroll).Required();
  field("tabs", &ShopPopup::tabs).Required();
  field("tabButtons", &ShopPopup::tabButtons);
  field("useCurrencyWithConfig", &ShopPopup::useCurrencyWithConfig);
  method("showTabPackages", &ShopPopup::showTabPackages);
  method("showTabCurrentcies", &ShopPopup::showTabCurrentcies);
  method("showTabItems", &ShopPopup::showTabItems);
  method("showTabOffer", &ShopPopup::showTabOffer);
  method("ShowSample", &ShopPopup::ShowSample);
  method("ShowSamplePoor", &ShopPopup::ShowSamplePoor);
  method("ShowSampleCoins", &ShopPopup::ShowSampleCoins);
  method("ShowSampleSongs", &ShopPopup::ShowSampleSongs);
  method("ShowSampleToday", &ShopPopup::ShowSampleToday);
}

namespace {

struct OpenedShop {
  Ref<ShopPopup> popup;
};

// Seconds, and layout units.
constexpr float kBalanceCountsOn = 1, kNoticeSlides = 0.25f, kHintFades = 0.5f;
constexpr float kNoticeGap = 8, kHintMoves = 20, kScrolled = 8;

}  // namespace

ShopPopup* ShopPopup::Instance() {
  return PerRun<OpenedShop>().popup.Get();
}

// ---- Its life

void ShopPopup::OnSet(const Any& data) {
  CachePosScrollTabDisplay = 1;
  const OpenShopData* const request = data.As<OpenShopData>();
  if (request && !request->notify.empty()) showNotify(request->notify, request->type);
  const ShopItemType* const wanted = data.As<ShopItemType>();
  if (request || wanted) {
    // A bare ShopItemType chooses the page: Song leads to Items, Coin to Currencies, the rest to
    // Packages. An OpenShopData begins at Packages whatever its type is; the type only chooses the
    // sign on the notice.
    const TabShopType page = !wanted                         ? TabShopType::Packages
                             : *wanted == ShopItemType::Song ? TabShopType::Items
                             : *wanted == ShopItemType::Coin ? TabShopType::Currencies
                                                             : TabShopType::Packages;
    // setShowTab returns early for the page that is already current, so that one is told to scroll
    // directly.
    curDisplayTab == page ? Page(page).scrollTo() : setShowTab(page, true);
  }
  // From here until OnAfterHide, Instance() finds this popup. At other times it may be null, so
  // callers have to test it.
  PerRun<OpenedShop>().popup = this;
  if (useCurrencyWithConfig) useCurrencyWithConfig->Refresh();
}

void ShopPopup::OnEnabled() {
  SVView::OnEnabled();
  SettlePages();
  // While this is false, Count writes a balance straight away. Values that arrive during the two
  // Watch calls therefore appear at once, without counting up or a sound.
  isTween = false;
  PlayerBalances().coins.Watch(this, [this](int coins) {
    // The delay left by FlyCoins is taken once and set back to 0, so only the change that belongs
    // to the flight waits for the coins to land.
    Count(coins, *txtCoin, shownCoins_, countCoins_, std::exchange(coinsLandIn_, 0.0f));
  });
  PlayerBalances().diamonds.Watch(this, [this](int diamonds) {
    if (isTween && diamonds > shownDiamonds_) AudioEffectManager::Instance()->PlayRubyEffect();
    Count(diamonds, *txtRuby, shownDiamonds_, countDiamonds_);
  });
  isTween = true;
}

void ShopPopup::OnAfterHide() {
  PerRun<OpenedShop>().popup = nullptr;
}

// ---- Balances

void ShopPopup::Count(int balance, TextOrv& label, int& shown, Tween& tween, float delay) {
  // What is written is also remembered in shown. A balance that changes in mid-count thus goes on
  // from the number on the screen and not from the previous goal.
  const auto write = [&label, &shown](int value) {
    shown = value;
    label.SetText(std::to_string(value));
  };
  tween.Kill();
  if (!isTween) return write(balance);
  tween = TweenNumber(*this, 0, 1, kBalanceCountsOn, [write, from = shown, balance](float share) {
            // From 100 to 250, a share of 0.5 shows 100 + 75 = 175. The double keeps the
            // subtraction from overflowing an int, and the last step writes the balance itself,
            // free of rounding.
            write(share < 1 ? from + int((double(balance) - from) * share) : balance);
          }).SetDelay(delay);
}

// ---- Pages

void ShopPopup::SettlePages() {
  // A page still waiting for its turn would otherwise move in after the pages have been settled.
  StopRoutine(delayMove);
  for (const Ref<TabScrollBase>& page : tabs) {
    page->Cancel();
    page->object().SetActive(page->type() == curDisplayTab);
  }
  MarkButtons();
}

void ShopPopup::MarkButtons() {
  // Page types count from 1 and the buttons from 0, so button 0 belongs to type 1. Page() relies
  // on the same order for the tabs.
  for (size_t i = 0; i < tabButtons.size(); ++i) tabButtons[i]->setPressed(int(i) + 1 == int(curDisplayTab));
}

void ShopPopup::setShowTab(TabShopType typeWillDisplay, bool isForce) {
  if (typeWillDisplay == curDisplayTab) return;
  const TabShopType before = std::exchange(curDisplayTab, typeWillDisplay);
  hasScrolled_ = false;
  // The forced way switches pages within this call, so the caller can use the new page right after
  // it. The other way slides the old page out and brings the new one in later.
  if (isForce) {
    SettlePages();
    return Page(typeWillDisplay).scrollTo();
  }
  MarkButtons();
  StopRoutine(delayMove);
  const bool isLeft = before < typeWillDisplay;
  // One whose turn never came isn't there to go.
  if (TabScrollBase& old = Page(before); old.object().IsActive()) {
    isLeft ? old.MoveTabToLeft(0, false) : old.MoveTabToRight(0, false);
  }
  delayMove = StartRoutine(MoveIn(typeWillDisplay, isLeft));
}

Routine ShopPopup::MoveIn(TabShopType type, bool isLeft) {
  // Choosing another page during this 0.1 second stops the routine through delayMove, so a page
  // that was passed over never moves in.
  co_await Seconds(TimeDelayBetween2Tab);
  isLeft ? Page(type).MoveTabToLeft(1, true) : Page(type).MoveTabToRight(-1, true);
}

// ---- What it says

void ShopPopup::showNotify(const std::string& notify, ShopItemType type) {
  txtNotEnough->SetText(notify);
  coinSign->SetActive(type == ShopItemType::Coin);
  diamondSign->SetActive(type != ShopItemType::Coin);
  notice->object().SetActive(true);
  notice->alpha = 0;
  // The end of an earlier sequence would switch the notice off while the new text is being shown.
  fadeNotice_.Kill();
  const auto fade = [this](float from, float to, float seconds) {
    return TweenNumber(*notice, from, to, seconds, [this](float alpha) { notice->alpha = alpha; });
  };
  MakeRoom(true);
  fadeNotice_ = Sequence(*this);
  // It fades in for 0.5 seconds and stays for 5. The room then closes while it fades out for
  // another 0.5, so the object is switched off after about 6 seconds.
  fadeNotice_.Append(fade(0, 1, TimeTweenShow))
      .AppendInterval(TimeDelayFadeOut)
      .AppendCall([this] { MakeRoom(false); })
      .Append(fade(1, 0, TimeFadeOut))
      .AppendCall([this] { notice->object().SetActive(false); });
}

void ShopPopup::MakeRoom(bool isNeeded) {
  const float height = isNeeded ? RectOf(notice->object()).Height() + kNoticeGap : 0;
  room_.Kill();
  // It starts from the present offset, so a slide that is cut short turns round without a jump. A
  // notice 60 high needs 60 + 8 = 68, which is an upper offset of -68.
  room_ = TweenNumber(*below, -below->OffsetMax().y, height, kNoticeSlides, [this](float room) {
    below->SetOffsets(below->OffsetMin(), {0, -room});
  });
}

void ShopPopup::OnFrame() {
  const ScrollView* const view = Page(curDisplayTab).scrollRect.Get();  // not every page is long
  // Once the page has been scrolled by more than 8 units this stays true, even after scrolling
  // back, until setShowTab changes the page.
  hasScrolled_ |= view && view->Offset().y > kScrolled;
  const bool hasMore = view && !hasScrolled_ && view->Range().y > kScrolled;
  // Only a change gets through; calling setShow in every frame would keep restarting the fade.
  if (hasMore != isHintShown_) setShow(hasMore);
}

void ShopPopup::setShow(bool isShow) {
  isHintShown_ = isShow;
  SceneObject& hint = imgScroll->object();
  // The resting height is taken once, before the hint first moves. Read later, it could be a point
  // in mid-swing, and the hint would wander.
  if (!curPos) curPos = hint.LocalPosition().y;
  fadeHint_.Kill();
  fadeHint_ = TweenNumber(*imgScroll, imgScroll->colour.a, isShow ? 1 : 0, kHintFades,
                          [this](float alpha) { imgScroll->colour.a = alpha; });
  if (!isShow) {
    // The hint keeps swinging until it has faded out, and doesn't freeze while it can still be
    // seen.
    fadeHint_.OnComplete([this] { scrollHint_.Kill(); });
    return;
  }
  scrollHint_.Kill();
  Vec3 place = hint.LocalPosition();
  place.y = *curPos;
  hint.SetLocalPosition(place);
  scrollHint_ = TweenLocalY(hint, *curPos - kHintMoves, kHintFades).SetLoops(-1, Loop::BackAndForth);
}

// ---- Samples

void ShopPopup::ShowSample() {
  txtCoin->SetText("1500");
  txtRuby->SetText("235");
}
void ShopPopup::ShowSamplePoor() {
  OnSet(OpenShopData::Create(ShopItemType::Diamond, Localization::Get(LOCALIZE_NotEnoughDiamond)));
}
void ShopPopup::ShowSampleCoins() {
  setShowTab(TabShopType::Currencies, true);
}
void ShopPopup::ShowSampleSongs() {
  setShowTab(TabShopType::Items, true);
  // The forced switch has already made the page active when the message goes out to it.
  Page(curDisplayTab).object().Broadcast("ShowSample");
}
void ShopPopup::ShowSampleToday() {
  setShowTab(TabShopType::Offer, true);
  Page(curDisplayTab).object().Broadcast("ShowSample");
}
