/*
 * Shows a row of news cards over the home scene, moves through them by finger or arrow, and closes
 * them singly or together. Show builds the cards and starts the tweens; from then on OnFrame reads
 * the finger, glides the row and scales the cards. Swipes, arrows and single closings meet in
 * GoToIndexSmooth, which also sets the dots and counts the impression. A card's place is
 * screenPosition plus its index times Pitch. Once Leave has begun, isLeaving_ stops input and
 * movement until the next Show.
 */
#include "liveops/cards/carousel_view_controller.h"

#include "actions/action_questions.h"
#include "ads/banner/banner_layout.h"
#include "analytics/named_events.h"
#include "analytics/scene_popup_tracking.h"
#include "engine/draw/screen.h"
#include "engine/time/tween.h"
#include "liveops/cards/ingame_popup_system.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(CarouselIndicator) {
  using Indicator = CarouselIndicator;
  field("dotPrefab", &Indicator::dotPrefab).Required();
  field("carouselViewController", &Indicator::carouselViewController).Required();
  field("left", &Indicator::left).Required();
  field("right", &Indicator::right).Required();
  field("dimColor", &Indicator::dimColor);
  field("currentColor", &Indicator::currentColor);
  method("OnLeftClick", &Indicator::OnLeftClick);
  method("OnRightClick", &Indicator::OnRightClick);
}
DESCRIBE(CarouselViewController) {
  using View = CarouselViewController;
  field("ingamePopupPrefab", &View::ingamePopupPrefab);
  field("view_window", &View::view_window).Required();
  field("all", &View::all).Required();
  field("indicator", &View::indicator).Required();
  method("ShowSample", &View::ShowSample);
  method("ShowSampleOne", &View::ShowSampleOne);
  method("ShowSampleTwelve", &View::ShowSampleTwelve);
  method("ShowSampleLong", &View::ShowSampleLong);
}

namespace {

// Stored in Show and removed in OnDisabled, so both must use the same name.
constexpr const char* kPopup = "ingamepopup";
constexpr const char* kCard = "templates/liveops/NewsCard";
// Seconds for the dark and for the rise, then the y the window starts from. The dark must take the
// shorter time, as Leave delays it by the difference.
constexpr float kDarkens = 0.25f, kRises = 0.35f, kFromBelow = -1100;
constexpr float kGlides = 1.0f / 3;  // seconds
// Scales of the front card and of the others, then the difference below which Place snaps to the
// goal.
constexpr float kInFront = 1.2f, kAside = 0.7f, kNearlyThere = 0.001f;

// One set for the run, behind the static accessors. The flag starts true, so there is nothing to
// release before a Show has held the pointers back.
struct NewsOnScreen {
  Event<> shown, closed;
  bool arePointersFree = true;
};

// The exchange yields the old flag: hints are allowed again only if Show held them back and no
// card's action has released them since.
void FreePointers() {
  if (std::exchange(CarouselViewController::igPopupInternalSetOnboarding(), true)) return;
  AskedByActions().allowOnboardingHints(true);
}

}  // namespace

// ---- Dots and arrows

void CarouselIndicator::Initialize(int count, int current) {
  for (const Ref<Image>& dot : dots) Destroy(dot->object());
  dots.clear();
  object().SetActive(count > 1);
  if (count < 2) return;
  for (int i = 0; i < count; ++i) {
    SceneObject& dot = Instantiate(*dotPrefab, dotPrefab->parent());
    dot.SetActive(true);
    dots.push_back(dot.Get<Image>());
    dots.back()->colour = dimColor;
  }
  SetCurrentDot(current);
}

void CarouselIndicator::SetCurrentDot(int index) {
  for (int i = 0; i < int(dots.size()); ++i) dots[size_t(i)]->colour = i == index ? currentColor : dimColor;
  // With three dots, index 0 hides the left arrow and index 2 the right one, as 2 + 1 isn't below
  // 3.
  left->SetActive(index > 0);
  right->SetActive(index + 1 < int(dots.size()));
}

void CarouselIndicator::RemoveDot(int removeIndex, int moveToIndex) {
  if (removeIndex >= int(dots.size())) return;
  Destroy(dots[size_t(removeIndex)]->object());
  dots.erase(dots.begin() + removeIndex);
  SetCurrentDot(moveToIndex);
}

// A step past either end is refused, not wrapped round: from index 0, -1 does nothing.
void CarouselIndicator::Step(int by) {
  const int next = carouselViewController->CurrentIndex() + by;
  if (next >= 0 && next < carouselViewController->PopupsCount())
    carouselViewController->GoToIndexSmooth(next);
}

// ---- Coming and going

Event<>& CarouselViewController::OnPopupShowAll() {
  return PerRun<NewsOnScreen>().shown;
}
Event<>& CarouselViewController::OnPopupCloseAll() {
  return PerRun<NewsOnScreen>().closed;
}
bool& CarouselViewController::igPopupInternalSetOnboarding() {
  return PerRun<NewsOnScreen>().arePointersFree;
}

void CarouselViewController::Show(const std::vector<std::shared_ptr<IngamePopup>>& cards) {
  if (!ingamePopupPrefab) ingamePopupPrefab = LoadResource<Template>(kCard);
  // Shown again while still sinking: the tweens must stop first, or the fade's OnComplete would
  // clear the new cards and hide the object.
  if (std::exchange(isLeaving_, false)) {
    KillTweens(*this);
    Clear();
  }
  all->alpha = 0;
  all->blocksTouches = true;
  object().SetActive(true);  // before its cards, which hear of their pictures only when they are awake
  SetSwipeThrustHold();
  // Needed by Pitch before GoToIndex and Place run: a width of 1080 sets the cards 1110 apart.
  viewWindow_width = RectOf(*view_window).Width();
  auto ordered = cards;
  // Stable, so equal priorities keep the order they came in: 1, 5, 5 becomes 5, 5, 1.
  std::ranges::stable_sort(ordered, std::greater(), [](const auto& card) { return card->priority; });
  for (const auto& card : ordered) {
    IngamePopupItem& item = *Instantiate(*ingamePopupPrefab, view_window.Get()).Get<IngamePopupItem>();
    item.OnPopupClose.Add(this, &CarouselViewController::OnCardClosed);
    item.Initialize(card);
    ingamePopups.push_back(item);
  }
  GoToIndex(0);
  // A full share sets the scales to their goals at once, so no card grows or shrinks during the
  // rise.
  Place(1);
  ScenePopupTracking::StoreCurrentPopup(kPopup);
  indicator->Initialize(PopupsCount(), 0);
  TweenNumber(*this, 0, 1, kDarkens, [this](float alpha) { all->alpha = alpha; });
  UiRect& window = RectOf(*view_window);
  TweenNumber(*this, kFromBelow, 0, kRises, [&window](float y) { window.position.y = y; });
  OnPopupShowAll()();
  AskedByActions().allowOnboardingHints(false);
  igPopupInternalSetOnboarding() = false;
  IngamePopupSystem::HasShownThisSession() = true;
  if (PopupsCount() > 0) StartRoutine(CountFirst());
}

void CarouselViewController::OnEnabled() {
  MessageBus::Announce(Message(MessageBusType::OnPopupOpen));
  IngamePopupSystem::IsShowing() = true;
  if (TopBanner::IsInstanceValid()) TopBanner::Instance()->SetCovered(true);
}

// The flag and the banner are put right before the message and the closing event go out, so
// whoever hears them finds IsShowing false.
void CarouselViewController::OnDisabled() {
  if (!IsPlaying()) return;
  ScenePopupTracking::RemoveCurrentPopup(kPopup);
  IngamePopupSystem::IsShowing() = false;
  if (TopBanner::IsInstanceValid()) TopBanner::Instance()->SetCovered(false);
  FreePointers();
  MessageBus::Announce(Message(MessageBusType::OnPopupClose));
  OnPopupCloseAll()();
}

// The way it came.
void CarouselViewController::Leave() {
  if (std::exchange(isLeaving_, true)) return;
  all->blocksTouches = false;
  UiRect& window = RectOf(*view_window);
  TweenNumber(*this, 0, kFromBelow, kRises, [&window](float y) {
    window.position.y = y;
  }).SetEase(Ease::InQuad);
  // Starts 0.1 seconds late and lasts 0.25, so it ends together with the sinking at 0.35, and the
  // cards are destroyed out of sight.
  TweenNumber(*this, 1, 0, kDarkens, [this](float alpha) { all->alpha = alpha; })
      .SetDelay(kRises - kDarkens)
      .OnComplete([this] {
        Clear();
        object().SetActive(false);
      });
}

void CarouselViewController::Clear() {
  for (const Ref<IngamePopupItem>& item : ingamePopups) Destroy(item->object());
  ingamePopups.clear();
}

// While the cards are leaving, the key is used up without effect and can't close a card twice.
bool CarouselViewController::TakeBack() {
  if (!object().IsActiveInHierarchy()) return false;
  if (!isLeaving_ && PopupsCount() > 0) ingamePopups[size_t(m_currentIndex)]->OnCloseClick();
  return true;
}

// ---- From card to card

void CarouselViewController::SetSwipeThrustHold() {
  // A twelfth of the width: 90 pixels on a screen of 1080.
  swipeThrustHold = int(ScreenSize().x) / 12;
}

// Jumps, as the timer is put at its end and OnFrame has nothing to glide. The row moves against
// the index: with a pitch of 1110, index 2 makes screenPosition -2220, which puts card 2 at 0.
void CarouselViewController::GoToIndex(int index) {
  m_currentIndex = index;
  lerpPosition = Pitch() * float(index);
  screenPosition = -lerpPosition;
  lerpTimer = kGlides;
}

// Sets the goal and leaves the moving to OnFrame, which starts from wherever the row is, even in
// mid-glide. The index must be that of a card, since LogPopupShow reads it.
void CarouselViewController::GoToIndexSmooth(int index) {
  m_currentIndex = index;
  lerpTimer = 0;
  lerpPosition = Pitch() * float(index);
  indicator->SetCurrentDot(index);
  LogPopupShow();
}

void CarouselViewController::OnFrame() {
  if (isLeaving_) return;
  if (lerpTimer < kGlides) {
    lerpTimer += Time().DeltaTime();
    // A share of what is still left, not of the whole way. It grows with time and is 1 after a
    // third of a second, when the rest is covered in one step.
    const float share = std::min(lerpTimer / kGlides, 1.0f);
    screenPosition += share * (-lerpPosition - screenPosition);
  }
  Follow();
  // A frame of 0.02 seconds covers a tenth of the missing scale; the clamp keeps a frame of 0.3
  // from overshooting.
  Place(std::clamp(Time().DeltaTime() * 5, 0.0f, 1.0f));
}

// One swipe a touch, as soon as the finger has gone far enough.
void CarouselViewController::Follow() {
  const std::vector<Finger>& fingers = Fingers();
  if (fingers.empty()) return;
  const Finger& finger = fingers.front();
  if (finger.phase == FingerPhase::Pressed) {
    canSwipe = true;
    mousePositionStartX = finger.position.x;
  }
  dragAmount = finger.position.x - mousePositionStartX;
  if (!canSwipe || std::abs(dragAmount) <= float(swipeThrustHold)) return;
  canSwipe = false;
  OnSwipeComplete();
}

void CarouselViewController::OnSwipeComplete() {
  // A finger moving right brings the card on the left. At either end the clamp keeps the index as
  // it is.
  GoToIndexSmooth(std::clamp(m_currentIndex + (dragAmount > 0 ? -1 : 1), 0, std::max(PopupsCount() - 1, 0)));
  dragAmount = 0;
}

void CarouselViewController::Place(float scaleShare) {
  for (int i = 0; i < PopupsCount(); ++i) {
    SceneObject& card = ingamePopups[size_t(i)]->object();
    card.Get<CanvasGroup>()->interactable = i == m_currentIndex;
    ingamePopups[size_t(i)]->SetInFront(i == m_currentIndex);
    UiRect& rect = RectOf(card);
    const float x = screenPosition + Pitch() * float(i);
    if (rect.position.x != x) rect.position.x = x;
    const float wanted = i == m_currentIndex ? kInFront : kAside, scale = card.LocalScale().x;
    if (scale == wanted) continue;
    // From 0.7 towards 1.2 with a share of 0.1, 0.45 is left and the scale becomes 0.75. Such
    // steps keep getting smaller, hence the snap at the end.
    const float left = (wanted - scale) * (1 - scaleShare);
    card.SetLocalScale(std::abs(left) < kNearlyThere ? wanted : wanted - left);
  }
}

// ---- Closing

void CarouselViewController::OnCardClosed(bool hasBegunAction) {
  if (isLeaving_) return;
  // A begun action takes the whole row away, unread cards included. Without one, just the closed
  // card goes, unless it is the only one.
  hasBegunAction || PopupsCount() <= 1 ? Leave() : ClosePopup();
}

void CarouselViewController::ClosePopup() {
  // A Ref of its own, because the erase removes the row's before Destroy needs it.
  const Ref<IngamePopupItem> closed = ingamePopups[size_t(m_currentIndex)];
  ingamePopups.erase(ingamePopups.begin() + m_currentIndex);
  Destroy(closed->object());
  const int removed = m_currentIndex;
  // The next card inherits the index: of three, closing 1 leaves the former 2 in front. Closing
  // the rightmost goes back to 0.
  GoToIndexSmooth(m_currentIndex < PopupsCount() ? m_currentIndex : 0);
  // After GoToIndexSmooth, which still counted the old dots; RemoveDot sets the dots and arrows
  // again for the shorter row.
  indicator->RemoveDot(removed, m_currentIndex);
  if (PopupsCount() == 1) indicator->Hide();
}

// ---- What was seen

void CarouselViewController::LogPopupShow() {
  const std::string& id = ingamePopups[size_t(m_currentIndex)]->popupId();
  // An id counts once in the life of this component, as Clear leaves this list alone.
  if (std::ranges::count(appearedPopupIds, id)) return;
  appearedPopupIds.push_back(id);
  CommunicationEventTracking::LogIngamePopupImpression(id, "home");
}

// Waits until the window has risen fully and nothing else covers it. The cards may have gone
// meanwhile, so their number is asked again afterwards.
Routine CarouselViewController::CountFirst() {
  const auto isSeen = [this] {
    return RectOf(*view_window).position.y == 0 && !SV_Root::Instance()->HavePopupOrScreen();
  };
  co_await Until(isSeen);
  if (PopupsCount() > 0) LogPopupShow();
}

// ---- Samples

void CarouselViewController::ShowSampleCards(int count, bool isLong) {
  constexpr const char* kPictures[] = {"jar:covers/ode-to-joy.png", "jar:covers/the-entertainer.png",
                                       "jar:covers/lanterns.png"};
  // Show adds to the cards that stand there, so an earlier sample has to go first.
  Clear();
  std::vector<std::shared_ptr<IngamePopup>> cards;
  for (int i = 0; i < count; ++i) {
    IngamePopup card;
    card.popupId = "sample_" + std::to_string(i);
    card.title = isLong ? SampleTexts::kLongTitle : "A night of waltzes";
    card.content = isLong ? SampleTexts::Long() : "Six new pieces in three-four time, free until Sunday.";
    // 340 and the 145 below add up to FULL_CONTENT_HEIGHT, so the short text ends at the foot.
    card.contentTopPadding = isLong ? 0 : 340;
    card.contentHeight = isLong ? 0 : 145;
    card.contentTextAlignment = isLong ? 257 : 258;
    card.backgroundImageUrl = kPictures[i % 3];
    card.showCloseButton = true;
    card.showConfirmButton = i % 2 == 0;
    card.buttonConfirmText = isLong ? SampleTexts::kLongTitle : "Listen";
    cards.push_back(std::make_shared<IngamePopup>(card));
  }
  Show(cards);
}
