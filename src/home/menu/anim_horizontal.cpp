/*
 * Moves the parts of a panel across the view in a staggered slide, and sends a separate set of
 * base items down and up. A slide starts in SwitchTo, which collects the parts anew, lets one
 * tween of elapsed seconds drive MoveParts, and ends in Settle. The vertical way runs on tweens of
 * its own and remembers in up_ where its items belong, so that it can be turned round midway. Both
 * ways have a form that takes effect at once: init for the slide, SetDefaltPos and PutUp for the
 * height.
 */
#include "home/menu/anim_horizontal.h"

#include "engine/data/describe.h"
#include "home/menu/state_swich_anim_control.h"

DESCRIBE_ENUM(PosCache) {
  using enum PosCache;
  value("LEFT", LEFT);
  value("CENTER", CENTER);
  value("RIGHT", RIGHT);
  value("TOP", TOP);
  value("BOTTOM", BOTTOM);
}
DESCRIBE(AnimHorizontal) {
  field("posCacheType", &AnimHorizontal::posCacheType);
  field("objActive", &AnimHorizontal::objActive);
  field("scrollView", &AnimHorizontal::scrollView);
  field("duration", &AnimHorizontal::duration);
  field("delayStep", &AnimHorizontal::delayStep);
  field("distanDown", &AnimHorizontal::distanDown);
  field("timeAnim", &AnimHorizontal::timeAnim);
  field("centerPos", &AnimHorizontal::centerPos);
  field("rightPos", &AnimHorizontal::rightPos);
  field("leftPos", &AnimHorizontal::leftPos);
  field("topPos", &AnimHorizontal::topPos);
  field("bottomPos", &AnimHorizontal::bottomPos);
  field("swichType", &AnimHorizontal::swichType);
  field("lBaseTrans", &AnimHorizontal::lBaseTrans);
  field("baseUpdown", &AnimHorizontal::baseUpdown);
  field("tabType", &AnimHorizontal::tabType);
}

namespace {

void PutAcross(SceneObject& part, float x) {
  const Vec3 place = part.Position();
  if (place.x != x) part.SetPosition({x, place.y, place.z});
}

}  // namespace

void AnimHorizontal::SetRef() {
  const auto find = [](Ref<SceneObject>& marker, std::string_view name) {
    // A marker that is set already is kept, and a name that isn't found leaves it empty.
    if (marker) return;
    if (SceneObject* const found = FindObject(name)) marker = *found;
  };
  find(centerPos, "CenterPos");
  find(rightPos, "RightPos");
  find(leftPos, "LeftPos");
  find(topPos, "TopPos");
  find(bottomPos, "BottomPos");
}

float AnimHorizontal::GetPosNext(PosCache next) const {
  if (next == PosCache::TOP || next == PosCache::BOTTOM) return 0;
  const Ref<SceneObject>& marker = next == PosCache::LEFT    ? leftPos
                                   : next == PosCache::RIGHT ? rightPos
                                                             : centerPos;
  // Without a marker the target is the panel's own x.
  return marker ? marker->Position().x : object().Position().x;
}

PosCache AnimHorizontal::GetNext() {
  const bool isInMiddle = posCacheType == PosCache::CENTER;
  // Any swichType but RIGHT counts as LEFT here, also CENTER, TOP and BOTTOM.
  const PosCache side = swichType == PosCache::RIGHT ? PosCache::RIGHT : PosCache::LEFT;
  return posNextType = isInMiddle ? side : PosCache::CENTER;
}

void AnimHorizontal::Collect() {
  parts_.clear();
  // Without an upper marker the bound is infinite, so no part is left out for its height.
  const float top = topPos ? topPos->Position().y : INFINITY;
  const auto add = [&](SceneObject& part) {
    if (part.IsActive() && part.Position().y < top) parts_.emplace_back(part);
  };
  for (const Ref<SceneObject>& item : lBaseTrans) {
    if (item) add(*item);
  }
  for (SceneObject* const child : object().children()) add(*child);
  // By hand, for a sort that keeps the order of equals may allocate. They are few.
  for (size_t i = 1; i < parts_.size(); ++i) {
    // The strict comparison leaves parts of equal height in their order. Heights 1, 3, 2 become 3,
    // 1, 2 and then 3, 2, 1.
    for (size_t k = i; k > 0 && parts_[k]->Position().y > parts_[k - 1]->Position().y; --k)
      std::swap(parts_[k], parts_[k - 1]);
  }
}

void AnimHorizontal::SwitchTo(PosCache posType) {
  if (scrollView) scrollView->Stop();
  activeInScene = false;
  // This must come before Collect, which passes over inactive parts; Settle hides the object at
  // the end of a slide to a side.
  if (objActive) objActive->SetActive(true);
  slide_.Kill();
  Collect();
  // The start is read from the old posCacheType, so it has to be taken before that is overwritten
  // below.
  from_ = GetPosNext(posCacheType);
  to_ = GetPosNext(posType);
  posCacheType = posType;
  MoveParts(0);
  // The last part starts after all the steps before it: five parts at the default times take 0.25
  // + 4 * 0.03 = 0.37 seconds.
  const float seconds = parts_.empty() ? 0 : duration + delayStep * float(parts_.size() - 1);
  // The tween only counts seconds and so stays linear; MoveParts eases each part by itself.
  slide_ = TweenNumber(*this, 0, seconds, seconds, [this](float passed) { MoveParts(passed); })
               .SetEase(Ease::Linear)
               .OnComplete([this] { Settle(); });
}

void AnimHorizontal::MoveParts(float seconds) {
  for (size_t i = 0; i < parts_.size(); ++i) {
    if (!parts_[i]) continue;
    // At 0.16 seconds the part with index 2 has moved for 0.16 - 0.06 = 0.1 of its 0.25 seconds, a
    // share of 0.4. A duration of 0 puts it at the end without a division.
    const float share = duration > 0 ? (seconds - delayStep * float(i)) / duration : 1;
    PutAcross(*parts_[i], Lerp(from_, to_, Apply(Ease::OutQuad, std::clamp(share, 0.0f, 1.0f))));
  }
}

void AnimHorizontal::Settle() {
  for (const Ref<SceneObject>& part : parts_) {
    if (part) PutAcross(*part, to_);
  }
  if (posCacheType == PosCache::CENTER) {
    activeInScene = true;
  } else if (objActive) {
    objActive->SetActive(false);
  }
}

void AnimHorizontal::init(PosCache defaultPos) {
  slide_.Kill();
  Collect();
  for (const Ref<SceneObject>& part : parts_) PutAcross(*part, GetPosNext(defaultPos));
  posCacheType = defaultPos;
  activeInScene = defaultPos == PosCache::CENTER;
  if (objActive) objActive->SetActive(activeInScene);
}

// The height to which an item goes.
float AnimHorizontal::Way(size_t item, bool down) {
  const float now = baseUpdown[item]->LocalPosition().y;
  // Callers go through the items in order, so push_back lands at the index of the item. Going up
  // without a record, the item is taken to be down: at -1300 with a distance of 1500 it belongs at
  // 200. The first record stands until up_ is cleared, so turning round midway doesn't shift the
  // goal.
  if (item >= up_.size()) up_.push_back(down ? now : now + distanDown);
  return down ? up_[item] - distanDown : up_[item];
}

void AnimHorizontal::SwitchDown(bool down) {
  if (scrollView) {
    scrollView->Stop();
    scrollView->SetEnabled(false);
  }
  for (size_t i = 0; i < baseUpdown.size(); ++i) {
    SceneObject& item = *baseUpdown[i];
    KillTweens(item);
    if (!down) item.SetActive(true);
    way_ = TweenLocalY(item, Way(i, down), timeAnim);
  }
  // The items take equally long, so the tween of the last one reports for all. It runs on the item
  // and not on this component, hence the check of self.
  way_.OnComplete([self = Ref<AnimHorizontal>(this), down] {
    if (StateSwichAnimControl::Instance()) StateSwichAnimControl::Instance()->activeInScene = true;
    if (!self) return;
    if (down) return self->baseUpdown.back()->SetActive(false);
    self->up_.clear();
    self->activeInScene = true;
    if (self->scrollView) self->scrollView->SetEnabled(true);
  });
}

void AnimHorizontal::SetDefaltPos(bool down) {
  for (size_t i = 0; i < baseUpdown.size(); ++i)
    baseUpdown[i]->SetLocalPosition({baseUpdown[i]->LocalPosition().x, Way(i, down), 0});
  if (!down) up_.clear();
}

void AnimHorizontal::PutUp() {
  // No record means that nothing is down or on its way.
  if (up_.empty()) return;
  for (const Ref<SceneObject>& item : baseUpdown) {
    // A tween still running would carry the item off again after it is placed.
    KillTweens(*item);
    item->SetActive(true);
  }
  SetDefaltPos(false);
  if (scrollView) scrollView->SetEnabled(true);
}

void AnimHorizontal::SetActiveTarget(SceneObject& target, SceneObject& tab) {
  objActive = target;
  lBaseTrans.assign(1, tab);
}
