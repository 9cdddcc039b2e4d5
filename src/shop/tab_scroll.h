#pragma once

#include "engine/time/tween.h"
#include "engine/ui/recycling_list.h"
#include "game.h"
#include "ui/text/text_orv.h"

class ShopPopup;

enum class TabShopType : int32_t { Packages = 1, Currencies = 2, Items = 3, Offer = 4 };

// A page of the shop. Its items slide in and out one after the other, and nothing is laid out meanwhile.
class TabScrollBase : public Component {
 public:
  static constexpr float TimeTweenItem = 0.24f, MaxDelayTweenItem = 0.15f;  // seconds

  Ref<ShopPopup> shopPopup;  // none: the page stands alone
  std::vector<Ref<UiRect>> itemsMove;
  Ref<RecyclingList> list;  // its rows move, too
  // Rest while it slides: layout groups, fitters and lists.
  std::vector<Ref<Component>> verticalLayouts;
  Ref<ScrollView> scrollRect;

  virtual TabShopType type() const { return TabShopType::Items; }

  // `curPos` is where a page at rest begins: 0 in its place, 1 to the right of it, -1 to the left.
  // With `isActive` the page stays, else it is hidden once they are gone.
  void MoveTabToLeft(int curPos, bool isActive) { MoveTab(true, curPos, isActive); }
  void MoveTabToRight(int curPos, bool isActive) { MoveTab(false, curPos, isActive); }
  void Cancel();    // ends a slide: all stands in its place
  void scrollTo();  // where the popup wants it

 private:
  void MoveTab(bool isLeft, int curPos, bool isActive);
  Routine CompleteLater();
  void onMoveDone();
  std::vector<Ref<UiRect>> Movers() const;
  float DelayOf(const UiRect& item) const;

  bool cacheIsActive = false;
  bool isMoving_ = false;
  RoutineHandle completion_;
  struct Mover {
    Ref<UiRect> item;
    float rest;  // where it stands when nothing moves
  };
  std::vector<Mover> movers_;  // of the present slide
  Tween scroll_;
};

// The button of a page.
class ButtonTabShop : public Component {
 public:
  Ref<TextOrv> text;
  Ref<Image> imgIcon;
  Ref<Toggle> toggle;
  Colour ColorNormal, ColorPressed;
  void setPressed(bool isPress);
};
