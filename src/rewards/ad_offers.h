#pragma once

#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// Twice the experience for an advert: for hours, once; or for minutes with coins and diamonds, each day.
class DoubleExpPopUp : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;  // true for the daily one
  void WatchAds();
  void ShowSample() { Draw(); }
  void ShowSampleLong() { isDailyReward = true, Draw(); }

 private:
  void Draw();

  Ref<TextOrv> lbTitle, lbContent, lbTime1, lbCoin, lbRuby;
  std::vector<Ref<SceneObject>> ctOff;  // what only the daily one brings
  bool isDailyReward = false;
};

// Some diamonds for an advert.
class SpecialGiftPopUp : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void GetitTap();
  void ShowSample() { OnSet({}); }

 private:
  Ref<TextOrv> diamondText;
};

// How long songs still bring twice the experience; unseen when they don't.
class CountDownDoubleExp : public Component {
 public:
  Ref<TextOrv> time;
  Ref<SceneObject> shown;
  void OnEnabled() override { StartRoutine(Count()); }
  void ShowSample();

 private:
  void Show(double seconds);
  Routine Count();
};
