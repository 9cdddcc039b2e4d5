/*
 * Builds the content of a tab when it is first asked for, and slides it between the middle and the
 * sides. BuildContent has to finish before InitAnimStatus, since TakeContent finds the animation
 * that the latter sets up. If loading fails, the noContent pattern takes the place; its MissingTab
 * leads to LoadAgain, which swaps in the real content where the pattern stood.
 */
#include "home/shell/layout_scene_type.h"

#include "engine/data/describe.h"

DESCRIBE(ObjectSceneRoot) {
  field("mySceneType", &ObjectSceneRoot::mySceneType);
  field("myAnimHorizontal", &ObjectSceneRoot::myAnimHorizontal).Required();
}
DESCRIBE(LayoutSceneType) {
  field("mySceneType", &LayoutSceneType::mySceneType);
  field("noContent", &LayoutSceneType::noContent);
}
DESCRIBE(MissingTab) {
  method("Retry", &MissingTab::Retry);
}

void LayoutSceneType::BuildContent(std::function<void()> OnLoadFinish) {
  if (isInit) return OnLoadFinish();
  PrefabLoader* const loader = object().Get<PrefabLoader>();
  if (!loader) {
    LogError("No loader for the tab " + std::string(EnumName(mySceneType)));
    TakeContent(nullptr);
    return OnLoadFinish();
  }
  loader->Load([self = Ref<LayoutSceneType>(this), done = std::move(OnLoadFinish)](SceneObject* content) {
    if (!self) return;
    // Two calls can both start before the first load has ended. The first to arrive takes its
    // content; the other only calls back.
    if (!self->isInit) self->TakeContent(content);
    done();
  });
}

void LayoutSceneType::TakeContent(SceneObject* content) {
  // Set even when nothing usable came, so BuildContent doesn't try again by itself; that is left
  // to LoadAgain.
  isInit = true;
  if (!content && noContent) {
    content = &Instantiate(*noContent, &object());
    missing_ = *content;
    content->SetActive(true);
  }
  const ObjectSceneRoot* const root = content ? content->GetInChildren<ObjectSceneRoot>(true) : nullptr;
  if (!root || !root->myAnimHorizontal)
    return LogError("No content root in the tab " + std::string(EnumName(mySceneType)));
  animScrollview = root->myAnimHorizontal;
  root->object().SetActive(true);
  animScrollview->objActive = root->object();
}

PosCache LayoutSceneType::PlaceFor(int currentOrder) const {
  // With 2 as the current order, tab 1 lies LEFT and tab 3 RIGHT.
  return MyOrder == currentOrder  ? PosCache::CENTER
         : MyOrder > currentOrder ? PosCache::RIGHT
                                  : PosCache::LEFT;
}

void LayoutSceneType::InitAnimStatus(int currentOrder, const TabAnchors& anchors) {
  if (!animScrollview) return LogError("Fail to init animScrollview = Null");
  // Kept for LoadAgain, which has to place a new content without its caller's help.
  anchors_ = anchors;
  animScrollview->centerPos = anchors.center;
  animScrollview->topPos = anchors.top;
  animScrollview->bottomPos = anchors.bot;
  animScrollview->leftPos = anchors.left;
  animScrollview->rightPos = anchors.right;
  animScrollview->init(PlaceFor(currentOrder));
}

void LayoutSceneType::StartAnim(int currentOrder) {
  if (!animScrollview) return;
  const PosCache place = PlaceFor(currentOrder);
  // A tab that is already on its side isn't sent there again: going from 1 to 2, tab 0 rests and
  // tab 1 slides LEFT. The one for the middle is sent in any case.
  if (place == PosCache::CENTER || place != animScrollview->posCacheType) animScrollview->SwitchTo(place);
}

void LayoutSceneType::LoadAgain() {
  PrefabLoader* const loader = object().Get<PrefabLoader>();
  if (!loader) return;
  loader->Load([self = Ref<LayoutSceneType>(this)](SceneObject* content) {
    if (!self || !content || !self->missing_) return;
    // Read now, for TakeContent puts another animation in place of this one.
    const PosCache place = self->animScrollview->posCacheType;
    // Emptying missing_ also stops a second load that ends later, at the test above.
    Destroy(std::exchange(self->missing_, {}));
    self->TakeContent(content);
    // The current order isn't known here, so the tab passes its own and lands in the middle; the
    // next line moves it back if the pattern stood at a side.
    self->InitAnimStatus(self->MyOrder, self->anchors_);
    if (place != PosCache::CENTER && self->animScrollview) self->animScrollview->init(place);
  });
}

void MissingTab::Retry() {
  if (LayoutSceneType* const tab = object().GetInParents<LayoutSceneType>()) tab->LoadAgain();
}
