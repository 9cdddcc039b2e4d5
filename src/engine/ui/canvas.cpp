/*
 * Fits interface canvases to their camera, draws the object trees below them and finds what a
 * touch lands on. Canvases enter themselves in a list kept per run, which the layout step and
 * CollectHits go through. Drawing and touching walk the tree in the same way: PartsOf sums up an
 * object's components, group settings are handed down to the children, and the walk stops at a
 * nested canvas, which is handled on its own. Hits are gathered in drawing order and then turned
 * round, so what lies on top comes first.
 */
#include "engine/ui/canvas.h"

#include <numbers>

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/draw/painter.h"
#include "engine/draw/screen.h"
#include "engine/ui/graphic.h"

DESCRIBE(engine::Canvas) {
  using engine::Canvas;
  base<engine::Renderer>();
  field("camera", &Canvas::camera);
  field("inWorld", &Canvas::inWorld);
}
DESCRIBE(engine::CanvasGroup) {
  using engine::CanvasGroup;
  field("alpha", &CanvasGroup::alpha);
  field("interactable", &CanvasGroup::interactable);
  field("blocksTouches", &CanvasGroup::blocksTouches);
  field("ignoresParents", &CanvasGroup::ignoresParents);
}
DESCRIBE(engine::ClipArea) {
  field("fadeLeft", &engine::ClipArea::fadeLeft);
  field("fadeRight", &engine::ClipArea::fadeRight);
}
DESCRIBE(engine::PictureMask) {
  field("showsPicture", &engine::PictureMask::showsPicture);
}

namespace engine {
namespace {

struct Canvases {
  std::vector<Canvas*> all;
};

// What the components of one object mean for the interface below it.
struct Parts {
  const CanvasGroup* group = nullptr;
  const ClipArea* clip = nullptr;
  const PictureMask* mask = nullptr;
  const Canvas* canvas = nullptr;
  Graphic* graphics[4] = {};
  int count = 0;
};

Parts PartsOf(const SceneObject& object) {
  Parts parts;
  for (const auto& component : object.components()) {
    if (component->interfaceRole == InterfaceRole::None || !component->IsActing()) continue;
    switch (component->interfaceRole) {
      case InterfaceRole::Graphic:
        // The casts rest on interfaceRole alone, so a component must set the role that fits its
        // type. Graphics beyond the fourth are left out.
        if (parts.count < 4) parts.graphics[parts.count++] = static_cast<Graphic*>(component.get());
        break;
      case InterfaceRole::Group: parts.group = static_cast<const CanvasGroup*>(component.get()); break;
      case InterfaceRole::Clip: parts.clip = static_cast<const ClipArea*>(component.get()); break;
      case InterfaceRole::Mask: parts.mask = static_cast<const PictureMask*>(component.get()); break;
      case InterfaceRole::Canvas: parts.canvas = static_cast<const Canvas*>(component.get()); break;
      case InterfaceRole::None: break;
    }
  }
  return parts;
}

// Where a child's units lie in its parent's.
Affine LocalAffine(const SceneObject& object) {
  const Vec2 scale = object.LocalScale();
  const float degrees = object.LocalRotation();
  const Vec2 at = object.LocalPosition().XY();
  if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, at};
  // At 90 degrees with scale (2, 1) the child's x axis becomes (0, 2) and its y axis (-1, 0).
  const float turn = degrees * std::numbers::pi_v<float> / 180, c = std::cos(turn), s = std::sin(turn);
  return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, at};
}

void DrawBelow(const SceneObject& object, Painter& painter, const Affine& place, float alpha, bool isRoot) {
  const Parts parts = PartsOf(object);
  if (parts.canvas && !isRoot) return;  // it draws itself, in its own place
  // A group of 0.5 inside one of 0.5 draws at 0.25, or at 0.5 if it ignores its parents.
  if (parts.group) alpha = parts.group->alpha * (parts.group->ignoresParents ? 1 : alpha);
  // Leaves out the whole branch, even groups further down that ignore their parents.
  if (alpha <= 0) return;
  // The mask takes its shape from the object's first graphic, and only if that is an Image.
  auto* mask = parts.mask && parts.count ? dynamic_cast<Image*>(parts.graphics[0]) : nullptr;
  for (int i = 0; i < parts.count; ++i) {
    if (mask && i == 0 && !parts.mask->showsPicture) continue;
    parts.graphics[i]->Draw(painter, place, alpha);
  }
  if (object.children().empty()) return;
  const UiRect* rect = parts.clip ? object.Get<UiRect>() : nullptr;
  if (rect) painter.PushClip(rect->Local(), place, parts.clip->fadeLeft, parts.clip->fadeRight);
  // Pushed after the object's own graphics, so clip and mask cut the children alone. They are
  // popped below in reverse order.
  if (mask) painter.PushMask(mask->Shape(), place, mask->sprite ? mask->sprite->texture.Get() : nullptr);
  for (const SceneObject* child : object.children()) {
    if (child->IsActiveInHierarchy()) DrawBelow(*child, painter, place * LocalAffine(*child), alpha, false);
  }
  if (mask) painter.PopMask(mask->Shape(), place, mask->sprite ? mask->sprite->texture.Get() : nullptr);
  if (rect) painter.PopClip();
}

// In drawing order.
void HitBelow(const SceneObject& object, Camera& camera, Vec3 world, bool blocks, bool isRoot,
              std::vector<TouchHit>& hits) {
  const Parts parts = PartsOf(object);
  if (parts.canvas && !isRoot) return;
  // A group that does not block lets touches through its whole branch, up to a group below that
  // blocks and ignores its parents.
  if (parts.group) blocks = parts.group->blocksTouches && (parts.group->ignoresParents || blocks);
  const UiRect* rect = parts.count || parts.clip ? object.Get<UiRect>() : nullptr;
  const bool inside = rect && rect->Contains(world);
  for (int i = 0; inside && blocks && i < parts.count; ++i) {
    if (!parts.graphics[i]->takesTouches) continue;
    hits.push_back({const_cast<SceneObject*>(&object), &camera});
    // One hit for an object is enough, however many of its graphics take touches.
    break;
  }
  // What a clip or mask hides cannot be touched. Without either, children are tried even when the
  // point misses their parent.
  if ((parts.clip || parts.mask) && !inside) return;
  for (const SceneObject* child : object.children()) {
    if (child->IsActiveInHierarchy()) HitBelow(*child, camera, world, blocks, false, hits);
  }
}

const bool fitted = AddFrameStep(FrameStep::Layout, [] {
  for (Canvas* canvas : PerRun<Canvases>().all) {
    if (canvas->IsActing()) canvas->Fit();
  }
});

}  // namespace

Canvas::Canvas() {
  interfaceRole = InterfaceRole::Canvas;
  PerRun<Canvases>().all.push_back(this);
}

Canvas::~Canvas() {
  // The list holds plain pointers, so a canvas has to leave it before it is gone.
  std::erase(PerRun<Canvases>().all, this);
}

Camera* Canvas::ShownBy() const {
  if (Camera* own = camera.Get()) return own;
  // The search begins at the parent; from there each canvas asks the next one above, and the main
  // camera is the last resort.
  const SceneObject* parent = object().parent();
  const Canvas* above = parent ? parent->GetInParents<Canvas>() : nullptr;
  return above ? above->ShownBy() : Camera::Main();
}

void Canvas::OnCreated() {
  Fit();
}

void Canvas::Fit() {
  UiRect* rect = object().Get<UiRect>();
  if (!rect) rect = &object().Add<UiRect>();
  // A canvas in the world, or one inside another rect, keeps the size and place it was given.
  if (inWorld || rect->Parent()) return;
  const Camera* seenBy = ShownBy();
  const float aspect = seenBy ? seenBy->Aspect() : ScreenSize().x / ScreenSize().y;
  const bool wide = aspect >= kLayoutSize.x / kLayoutSize.y;
  rect->sizeDelta =
      wide ? Vec2{kLayoutSize.y * aspect, kLayoutSize.y} : Vec2{kLayoutSize.x, kLayoutSize.x / aspect};
  rect->pivot = {0.5f, 0.5f};
  const Vec3 middle = seenBy ? seenBy->object().Position() : Vec3();
  // Follows the camera but keeps its own z, which decides the order between canvases of equal
  // layer and sorting order.
  object().SetPosition({middle.x, middle.y, object().Position().z});
  // Makes the rect as high as the camera's view, twice its size: a size of 5 and a height of 200
  // units give a scale of 0.05.
  object().SetLocalScale((seenBy ? seenBy->size : 9.6f) * 2 / rect->sizeDelta.y);
}

Rect Canvas::BoundsAt(const Affine& world) const {
  const UiRect* rect = object().Get<UiRect>();
  return rect ? world.Around(rect->Local()) : Rect();
}

void Canvas::Draw(Painter& painter, const Affine& world) {
  if (&painter.camera() != ShownBy() && !inWorld) return;
  // Must be marked as the root, or DrawBelow would stop at this very canvas.
  DrawBelow(object(), painter, world, 1, true);
}

void Canvas::CollectHits(Camera& camera, Vec3 world, std::vector<TouchHit>& hits) {
  std::vector<Canvas*> seen;
  for (Canvas* canvas : PerRun<Canvases>().all) {
    if (canvas->IsActing() && (canvas->inWorld || canvas->ShownBy() == &camera)) seen.push_back(canvas);
  }
  std::stable_sort(seen.begin(), seen.end(), [](const Canvas* a, const Canvas* b) {
    const int layerA = a->SortingLayerIndex(), layerB = b->SortingLayerIndex();
    if (layerA != layerB) return layerA < layerB;
    if (a->sortingOrder != b->sortingOrder) return a->sortingOrder < b->sortingOrder;
    // The greater z sorts first and so lies further back. Canvases equal in everything keep their
    // order in the list, the later one on top.
    return a->object().Position().z > b->object().Position().z;
  });
  for (size_t i = seen.size(); i-- > 0;) {
    std::vector<TouchHit> below;
    HitBelow(seen[i]->object(), camera, world, true, true, below);
    // If a canvas draws A and then B over it, B is reported before A.
    hits.insert(hits.end(), below.rbegin(), below.rend());
  }
}

bool IsInteractable(const SceneObject& object) {
  for (const SceneObject* o = &object; o; o = o->parent()) {
    const CanvasGroup* group = o->Get<CanvasGroup>();
    if (!group || !group->IsEnabled()) continue;
    // Checked before ignoresParents, so a group that ignores its parents can still switch off its
    // own branch. Disabled groups are passed over.
    if (!group->interactable) return false;
    if (group->ignoresParents) return true;
  }
  return true;
}

}  // namespace engine
