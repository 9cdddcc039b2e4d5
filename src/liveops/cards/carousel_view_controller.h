#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "liveops/cards/ingame_popup_item.h"

class CarouselViewController;

// The dots below the cards, and the arrows beside them.
class CarouselIndicator : public Component {
 public:
  Ref<SceneObject> dotPrefab;
  Ref<CarouselViewController> carouselViewController;
  Ref<SceneObject> left, right;  // arrows; one that leads nowhere isn't seen
  Colour dimColor{1, 1, 1, 50.0f / 255}, currentColor{1, 1, 1, 1};

  void Initialize(int count, int current);  // fewer than two have none
  void Hide() { object().SetActive(false); }
  void SetCurrentDot(int index);
  void RemoveDot(int removeIndex, int moveToIndex);
  void OnLeftClick() { Step(-1); }
  void OnRightClick() { Step(1); }

 private:
  void Step(int by);
  std::vector<Ref<Image>> dots;
};

// Cards of news beside each other, over the darkened home. A finger or an arrow leads from one to the next.
class CarouselViewController : public Component {
 public:
  static constexpr float image_gap = 30;

  Ref<Template> ingamePopupPrefab;
  Ref<SceneObject> view_window;  // the cards stand in it
  Ref<CanvasGroup> all;          // with the dark behind them
  Ref<CarouselIndicator> indicator;

  static Event<>&OnPopupShowAll(), &OnPopupCloseAll();
  // Pointers at home wait until the news are read.
  static bool& igPopupInternalSetOnboarding();

  void Show(const std::vector<std::shared_ptr<IngamePopup>>& cards);
  int PopupsCount() const { return int(ingamePopups.size()); }
  int CurrentIndex() const { return m_currentIndex; }
  void GoToIndex(int index);
  void GoToIndexSmooth(int index);
  void SetSwipeThrustHold();
  bool TakeBack();  // the back key, for the card in front; false: nothing is shown

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

  void ShowSample() { ShowSampleCards(3); }
  void ShowSampleOne() { ShowSampleCards(1); }
  void ShowSampleTwelve() { ShowSampleCards(12); }
  void ShowSampleLong() { ShowSampleCards(2, true); }

 private:
  float Pitch() const { return viewWindow_width + image_gap; }
  void Place(float scaleShare);
  void Follow();
  void OnSwipeComplete();
  void OnCardClosed(bool hasBegunAction);
  void ClosePopup();
  void Leave();
  void Clear();
  void LogPopupShow();
  Routine CountFirst();
  void ShowSampleCards(int count, bool isLong = false);

  std::vector<Ref<IngamePopupItem>> ingamePopups;  // from the left
  bool canSwipe = false, isLeaving_ = false;
  float viewWindow_width = 0, lerpTimer = 0, lerpPosition = 0;
  float mousePositionStartX = 0, dragAmount = 0;
  float screenPosition = 0;
  int swipeThrustHold = 30;  // pixels
  int m_currentIndex = 0;
  std::vector<std::string> appearedPopupIds;
};
