/*
 * Slides the items of a tab sideways, down or up, each a little after the one before. Every slide
 * passes through Prepare, which cuts off the one before it and sets the flags, then Begin, which
 * waits a frame and fixes the start and end of each item, then Move on each step of one tween, and
 * Finish. The list lObjAnim outlives a slide, so that what left can come back, and sunk_ keeps the
 * heights from which items went down. The derived classes fill that list before they hand a rise
 * to the base, and the running and rest flags are mirrored in StateSwichAnimControl.
 */
#include "home/menu/anim_swich_tab_controll.h"

#include "discovery/packs/song_pack_ugui.h"
#include "engine/data/describe.h"
#include "engine/ui/layout.h"
#include "home/menu/state_swich_anim_control.h"

DESCRIBE(AnimSwichTabControll) {
  field("scrollView", &AnimSwichTabControll::scrollView);
  field("objTop", &AnimSwichTabControll::objTop).Required();
  field("objBot", &AnimSwichTabControll::objBot).Required();
  field("duration", &AnimSwichTabControll::duration);
  field("delayStep", &AnimSwichTabControll::delayStep);
  field("tabtype", &AnimSwichTabControll::tabtype);
  field("objTest", &AnimSwichTabControll::objTest);
  field("dragObj", &AnimSwichTabControll::dragObj);
  field("lObjAnimBase", &AnimSwichTabControll::lObjAnimBase);
}
DESCRIBE(AnimSwichChallenge) {
  base<AnimSwichTabControll>();
  field("animator", &AnimSwichChallenge::animator);
}
DESCRIBE(AnimSwichLeaderBoard) {
  base<AnimSwichTabControll>();
  field("animator", &AnimSwichLeaderBoard::animator);
  field("leaderBoard", &AnimSwichLeaderBoard::leaderBoard).Required();
}
DESCRIBE(AnimSwichLvRanking) {
  base<AnimSwichTabControll>();
}
DESCRIBE(AnimSwichSetting) {
  base<AnimSwichTabControll>();
  field("animator", &AnimSwichSetting::animator);
  field("lDefaultObj", &AnimSwichSetting::lDefaultObj);
}

namespace {

constexpr float kBeside = 1300, kBelow = 2300;  // units from the view
constexpr float kEnteringWaits = 0.15f;         // seconds
constexpr size_t kFirstRankings = 4, kFirstLevels = 7;

void PutBeside(SceneObject& item, float x) {
  item.SetLocalPosition({x, item.LocalPosition().y, 0});
}

// How far an open album reaches below its own place.
float Unfolded(const SceneObject& row) {
  const SongPackUGUI* const album = row.Get<SongPackUGUI>();
  // Only the size beyond the closed one counts, so a closed album gives 0, as does a row that is
  // no album.
  return album ? (album->_size - SongPackUGUI::kClosed) * SongPackUGUI::kUnit * row.Scale().y : 0;
}

// The first of an object's children, as far as they are seen and not there yet.
void AddFirst(std::vector<Ref<SceneObject>>& items, const SceneObject& parent, size_t most) {
  // The limit counts the children looked at, not those added: with a limit of 4 and one of the
  // first four hidden, at most three are added.
  for (size_t i = 0; i < std::min(most, parent.children().size()); ++i) {
    SceneObject& child = *parent.children()[i];
    const bool isThere = std::ranges::find(items, &child, &Ref<SceneObject>::Get) != items.end();
    if (child.IsActiveInHierarchy() && !isThere) items.emplace_back(child);
  }
}

std::function<void()> EnableGrid(SceneObject& holder) {
  // The grid is held by a Ref and checked when called, since Finish runs this only after the rise,
  // and the holder may have no grid.
  return [grid = Ref<GridLayout>(holder.Get<GridLayout>())] {
    if (grid) grid->SetEnabled(true);
  };
}

void Trigger(const Ref<Animator>& animator, const char* name) {
  if (animator) animator->SetTrigger(name);
}

}  // namespace

void AnimSwichTabControll::OnCreated() {
  if (!scrollView && object().parent()) scrollView = object().parent()->Get<ScrollView>();
}
void AnimSwichTabControll::OnFirstFrame() {
  // It waits beside the view until CollectForSide brings it to the origin with the entering tab.
  if (tabtype == MergeSceneType::SOCIAL && objTest) objTest->SetLocalPosition({kBeside, 0, 0});
}

// ---- The slides

void AnimSwichTabControll::SwichAnim(float xNext, SceneObject* tranParent) {
  const Slide slide{.entersOrRises = xNext == 0, .to = xNext};
  // An entry by this way leaves the rest flags as they are; leaving clears them.
  Prepare(slide, slide.entersOrRises);
  beginning_ = StartRoutine(Begin(slide, tranParent));
}
void AnimSwichTabControll::SwichAnimRight(float xNext, SceneObject* tranParent) {
  const Slide slide{.entersOrRises = xNext == 0, .isReversed = true, .to = xNext};
  Prepare(slide, false);
  beginning_ = StartRoutine(Begin(slide, tranParent));
}
void AnimSwichTabControll::SwichAnimDown() {
  // The distance is relative here: Begin adds it to the height at which each item stands.
  const Slide slide{.isUpright = true, .isReversed = true, .to = -kBelow};
  Prepare(slide, false);
  beginning_ = StartRoutine(Begin(slide, nullptr));
}
void AnimSwichTabControll::SwichAnimUP(std::function<void()> callbackChange) {
  const Slide slide{
      .isUpright = true, .entersOrRises = true, .to = kBelow, .callback = std::move(callbackChange)};
  Prepare(slide, false);
  beginning_ = StartRoutine(Begin(slide, nullptr));
}

void AnimSwichTabControll::Prepare(const Slide& slide, bool staysActive) {
  const Ref<StateSwichAnimControl>& shared = StateSwichAnimControl::Instance();
  // The drag object goes for every slide but a sideways entry. Finish brings it back once the
  // content has entered or risen.
  if (dragObj && (slide.isUpright || !slide.entersOrRises)) dragObj->SetActive(false);
  if (!staysActive) {
    activeInScene = false;
    if (shared) shared->activeInScene = false;
  }
  // One that is cut short has nobody else to take its flag back.
  if (running && shared) shared->docRunning = shared->ngangRunning = false;
  // A Begin still waiting for its frame would otherwise start a second tween over the new slide.
  StopRoutine(beginning_);
  slide_.Kill();
  if (scrollView) scrollView->Stop();
  // Set only after the old flags are cleared above, since both slides may use the same one.
  if (shared) (slide.isUpright ? shared->docRunning : shared->ngangRunning) = true;
  running = true;
}

// The slide is taken by value, because the caller's own is gone when the routine goes on after the
// wait.
Routine AnimSwichTabControll::Begin(Slide slide, SceneObject* tranParent) {
  // Held as a Ref across the wait, so that the check at the end notices an object that has gone
  // meanwhile.
  const Ref<SceneObject> whole(tranParent);
  co_await NextFrame();
  if (!slide.isUpright) {
    // A rise collects nothing here: it moves what the way down left in lObjAnim or what a derived
    // class put there.
    CollectForSide(slide);
  } else if (!slide.entersOrRises) {
    CollectForWayDown();
  }
  // Empty entries must go before the loop, which reads each item and relies on from and to having
  // the same indices as lObjAnim.
  std::erase_if(lObjAnim, [](const Ref<SceneObject>& item) { return !item; });
  std::vector<float> from, to;
  for (const Ref<SceneObject>& item : lObjAnim) {
    from.push_back(slide.isUpright ? item->LocalPosition().y : item->LocalPosition().x);
    to.push_back(!slide.isUpright      ? slide.to
                 : slide.entersOrRises ? PlaceAbove(*item)
                                       : from.back() + slide.to);
  }
  // Time 0 is when the first item starts, so the count begins below it. Five items entering
  // through SwichAnim wait 0.03 + 0.15 = 0.18 seconds; the whole takes 0.18 + 0.12 + 0.25 = 0.55
  // and counts from -0.18 to 0.37, where the last item arrives.
  const float first =
      (slide.isReversed ? 0 : delayStep) + (!slide.isUpright && slide.entersOrRises ? kEnteringWaits : 0);
  const float seconds = from.empty() ? 0 : first + delayStep * float(from.size() - 1) + duration;
  slide_ = TweenNumber(*this, -first, seconds - first, seconds,
                       [this, slide, from, to](float passed) { Move(slide, from, to, passed); })
               .SetEase(Ease::Linear)
               .OnComplete([this, slide] { Finish(slide); });
  // The parent goes to its origin last, after CollectForSide has had its chance to set entering
  // items beside the view.
  if (whole) whole->SetLocalPosition({});
}

float AnimSwichTabControll::PlaceAbove(const SceneObject& item) const {
  const auto sunk = std::ranges::find(sunk_, &item, [](const Sunk& one) { return one.item.Get(); });
  // An item without a record, such as one of an overlay waiting below, rises by the fixed
  // distance: from -1800 to 500.
  return sunk == sunk_.end() ? item.LocalPosition().y + kBelow : sunk->y;
}

void AnimSwichTabControll::PutInView() {
  StopRoutine(beginning_);
  slide_.Kill();
  running = false;
  for (const Ref<SceneObject>& item : lObjAnim) {
    if (item) PutBeside(*item, 0);
  }
  // The exchange empties the record, for the items are back where it says.
  for (const Sunk& sunk : std::exchange(sunk_, {})) {
    if (sunk.item) sunk.item->SetLocalPosition({0, sunk.y, 0});
  }
}

void AnimSwichTabControll::Move(const Slide& slide, const std::vector<float>& from,
                                const std::vector<float>& to, float seconds) {
  // The list is public and may have changed since Begin, so its present length is checked as well.
  for (size_t i = 0; i < std::min(from.size(), lObjAnim.size()); ++i) {
    if (!lObjAnim[i]) continue;
    // Reversed, the last item has turn 0 and the first one waits longest.
    const size_t turn = slide.isReversed ? from.size() - 1 - i : i;
    const float share = duration > 0 ? (seconds - delayStep * float(turn)) / duration : 1;
    // An item whose turn hasn't come isn't written to at all.
    if (share < 0) continue;
    // Places are rounded to whole units. Halfway from 1300 to 0 the easing gives 0.75, so the item
    // stands at 325.
    const float now = std::round(Lerp(from[i], to[i], Apply(Ease::OutQuad, std::min(share, 1.0f))));
    Vec3 place = lObjAnim[i]->LocalPosition();
    (slide.isUpright ? place.y : place.x) = now;
    lObjAnim[i]->SetLocalPosition(place);
  }
}

void AnimSwichTabControll::Finish(const Slide& slide) {
  const Ref<StateSwichAnimControl>& shared = StateSwichAnimControl::Instance();
  running = false;
  if (shared) (slide.isUpright ? shared->docRunning : shared->ngangRunning) = false;
  // After leaving or going down the content isn't at rest in view, so the flags cleared by Prepare
  // stay so, and sunk_ is kept for the way back.
  if (!slide.entersOrRises) return;
  if (slide.isUpright) sunk_.clear();
  activeInScene = true;
  if (shared) shared->activeInScene = true;
  if (dragObj) dragObj->SetActive(true);
  if (slide.callback) slide.callback();
  if (finishActiveInScene) finishActiveInScene();
}

// ---- What moves

void AnimSwichTabControll::CollectForSide(const Slide& slide) {
  // An entry reuses the list of the last slide, so the same items come back; leaving looks afresh
  // at what is in view.
  if (lObjAnim.empty() || !slide.entersOrRises) {
    lObjAnim = lObjAnimBase;
    for (SceneObject* const child : object().children()) {
      const float y = child->Position().y;
      const bool mayReachIn = !slide.isReversed && tabtype == MergeSceneType::SONGLIST;
      // An open album whose own place is above the upper bound may still reach into the view, so
      // the bound is raised by its unfolded length.
      const float top = objTop->Position().y + (mayReachIn ? Unfolded(*child) : 0);
      if (child->IsActiveInHierarchy() && y > objBot->Position().y && y < top) lObjAnim.emplace_back(*child);
    }
    // The base items keep their place at the head of the list, and so their turns; only the
    // children are sorted.
    SortFromTop(lObjAnimBase.size());
  }
  // Leaving items start from where they are. Entering ones are first set to the side, left if
  // reversed, else right, the latter only while objTop has a local x of 0.
  if (!slide.entersOrRises || (!slide.isReversed && objTop->LocalPosition().x != 0)) return;
  for (const Ref<SceneObject>& item : lObjAnim) {
    if (item) PutBeside(*item, slide.isReversed ? -kBeside : kBeside);
  }
  if (!slide.isReversed && tabtype == MergeSceneType::SOCIAL && objTest && objTest->LocalPosition().x != 0)
    objTest->SetLocalPosition({});
}

void AnimSwichTabControll::CollectForWayDown() {
  lObjAnim.clear();
  for (const Ref<SceneObject>& item : lObjAnimBase) {
    if (item && item->IsActiveInHierarchy()) lObjAnim.push_back(item);
  }
  for (SceneObject* const child : object().children()) {
    const float y = child->Position().y;
    if (child->IsActiveInHierarchy() && y > objBot->Position().y && y < objTop->Position().y)
      lObjAnim.emplace_back(*child);
  }
  SortFromTop(0);
  std::vector<Sunk> sunk;  // one that is on its way back up belongs where that leads
  for (const Ref<SceneObject>& item : lObjAnim) {
    const auto before = std::ranges::find(sunk_, item.Get(), [](const Sunk& one) { return one.item.Get(); });
    sunk.push_back({item, before == sunk_.end() ? item->LocalPosition().y : before->y});
  }
  // The record is replaced, not added to, so items that don't take part in this way down drop out
  // of it.
  sunk_ = std::move(sunk);
}

void AnimSwichTabControll::SortFromTop(size_t first) {
  // Other tabs keep the order in which the items were collected.
  if (tabtype != MergeSceneType::SONGLIST) return;
  std::stable_sort(lObjAnim.begin() + ptrdiff_t(first), lObjAnim.end(),
                   [](const Ref<SceneObject>& a, const Ref<SceneObject>& b) {
                     return a && b && a->Position().y > b->Position().y;
                   });
}

void AnimSwichTabControll::CollectBelow() {
  // A list left by an earlier slide is kept, for its items may no longer be below the view.
  if (!lObjAnim.empty()) return;
  for (const Ref<SceneObject>& item : lObjAnimBase) {
    if (item && item->IsActiveInHierarchy() && item->Position().y < objBot->Position().y)
      lObjAnim.push_back(item);
  }
}

// ---- The overlays

void AnimSwichChallenge::SwichAnimUP(std::function<void()> callbackChange) {
  CollectBelow();
  Trigger(animator, "settingshowup");
  AnimSwichTabControll::SwichAnimUP(std::move(callbackChange));
}
void AnimSwichChallenge::SwichAnimDown() {
  Trigger(animator, "settinghidedown");
  AnimSwichTabControll::SwichAnimDown();
}

void AnimSwichLeaderBoard::SwichForceAnimUP() {
  // An empty list makes SwichAnimUP collect the rows again.
  lObjAnim.clear();
  SwichAnimUP({});
}
void AnimSwichLeaderBoard::SwichAnimUP(std::function<void()> callbackChange) {
  if (lObjAnim.empty()) {
    CollectBelow();
    LogInfo("SwichAnimUP");
    AddFirst(lObjAnim, *leaderBoard, kFirstRankings);
    // When the list is built anew, enabling the grid takes the place of the given callback; with a
    // list already there the callback is passed on.
    callbackChange = EnableGrid(*leaderBoard);
  }
  Trigger(animator, "settingshowup");
  AnimSwichTabControll::SwichAnimUP(std::move(callbackChange));
}
void AnimSwichLeaderBoard::SwichAnimDown() {
  Trigger(animator, "settinghidedown");
  if (dragObj) dragObj->SetActive(false);
  AnimSwichTabControll::SwichAnimDown();
}

void AnimSwichLvRanking::SwichAnimUP(std::function<void()>) {
  CollectBelow();
  // This runs on each rise, also with a list already there; AddFirst skips the children it finds
  // in it.
  AddFirst(lObjAnim, object(), kFirstLevels);
  AnimSwichTabControll::SwichAnimUP(EnableGrid(object()));
}

void AnimSwichSetting::SwichAnimUP(std::function<void()>) {
  // The overlay rises with a fixed set of items, without regard to where they stand, and the given
  // callback isn't used.
  if (lObjAnim.empty()) lObjAnim = lDefaultObj;
  Trigger(animator, "settingshowup");
  AnimSwichTabControll::SwichAnimUP({});
}
void AnimSwichSetting::SwichAnimDown() {
  Trigger(animator, "settinghidedown");
  if (dragObj) dragObj->SetActive(false);
  AnimSwichTabControll::SwichAnimDown();
}
