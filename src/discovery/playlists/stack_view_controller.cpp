/*
 * Keeps the open playlist views in views_, the front one last, and slides them in and out. Create
 * makes a view from the template of that name, initializes it and pushes it; Pop takes it from the
 * list first and destroys it when its slide ends. On a scene change the stack may be noted in
 * saved_ as names and options, emptied, and built anew when MergeSceneUI_3 comes back.
 */
#include "discovery/playlists/stack_view_controller.h"

#include "analytics/scene_popup_tracking.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "playlists/model/playlist_manager.h"

DESCRIBE(Orvane::Playlist::UI::StackViewController) {}

namespace Orvane::Playlist::UI {
namespace {

[[maybe_unused]] const bool stackAnswers = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByNavigation().viewsTakeBack = [] {
    return StackViewController::IsInstanceValid() && StackViewController::Instance()->TakeBack();
  };
});

}  // namespace

void StackViewController::OnCreated() {
  SceneObject& layer = Instantiate(*LoadResource<Template>("templates/playlists/Stack"), &object());
  layer_ = layer;
  templates_ = layer.Find("Templates");
  open_ = layer.Find("Canvas/Views");
  MessageBus::Subscribe(MessageBusType::OnChangeScene, this, &StackViewController::OnChangeScene);
}

std::string StackViewController::NameOf(const std::type_info& type) const {
  for (const SceneObject* pattern : templates_->children()) {
    // Compares the exact type, so a template whose view merely derives from the wanted type
    // doesn't match.
    if (const View* view = pattern->Get<View>(); typeid(*view) == type) return pattern->name();
  }
  return "";
}

StackViewController::View* StackViewController::Create(const std::string& name, Options options,
                                                       std::function<void()> onClosed, bool animate) {
  const SceneObject* const pattern = templates_->Find(name);
  if (!pattern) return nullptr;
  SceneObject& made = Instantiate(*pattern, open_.Get());
  made.SetName(name + "(Clone)");
  View& view = *made.Get<View>();
  if (onClosed) view.OnClosed.Add(std::move(onClosed));
  made.SetActive(true);
  // Must come before Push: a view that refuses its options is destroyed without having been in
  // views_, and the caller gets null.
  if (!view.Initialize(std::move(options))) {
    ScenePopupTracking::RemoveCurrentPopup(made.name());
    Destroy(made);
    return nullptr;
  }
  Push(view, animate);
  MessageBus::Announce(Message(MessageBusType::StackViewController_Create));
  return &view;
}

// ---- The stack

void StackViewController::Push(View& view, bool animate) {
  views_.push_back(view);
  MoveIn(view, animate);
}

void StackViewController::Pop(bool animate) {
  if (IsEmpty()) return;
  View& view = *views_.back();
  // From here on Peek and Count speak of the view below, though this one still exists until
  // MoveOut has finished with it.
  views_.pop_back();
  ScenePopupTracking::RemoveCurrentPopup(view.object().name());
  MoveOut(view, animate);
}

void StackViewController::PopUntil(const View& view) {
  // Without this check the loop wouldn't end for a view that isn't open: Pop does nothing on an
  // empty stack, and Peek would stay null.
  if (std::ranges::find(views_, &view, &Ref<View>::Get) == views_.end()) return;
  while (Peek() != &view) Pop(false);
}

void StackViewController::PopToRoot(bool backup) {
  // Has to come before the pops, which empty the list it reads.
  if (backup) BackupLastState();
  while (!IsEmpty()) Pop(true);
}

bool StackViewController::TakeBack() {
  if (IsEmpty()) return false;
  Peek()->Back();
  return true;
}

// ---- Around a song

void StackViewController::BackupLastState() {
  saved_.clear();
  for (const Ref<View>& view : views_) {
    const std::string& name = view->object().name();
    // Cuts off what Create appended, since the template is looked up by its bare name:
    // "Songs(Clone)" is saved as "Songs".
    saved_.push_back({name.substr(0, name.find('(')), view->Options()});
  }
}

void StackViewController::RestoreLastState() {
  // Goes from the bottom view to the top one, so they lie in the old order. The onClosed callbacks
  // aren't saved, so restored views come back without them. saved_ is emptied first and can't be
  // restored twice.
  for (StackState& state : std::exchange(saved_, {})) Create(state.vc, std::move(state.options), {}, false);
}

// Example: leaving MergeSceneUI_3 with two views open for a scene that holds the field saves both,
// pops them and hides the layer. A repeated message finds the stack empty and passes false, which
// keeps saved_; a second backup would have cleared it.
void StackViewController::OnChangeScene(Message& message) {
  const Scenes next = message.data.Or(Scenes::IntroScene);
  const Scenes now = ::Cantrels::SceneManager::Instance()->CurrentScene();
  // Who presses twice is heard twice, and the second time nothing is open any more.
  if (HoldsField(next) || (HoldsField(now) && next != Scenes::MergeSceneUI_3))
    PopToRoot(!IsEmpty() && now == Scenes::MergeSceneUI_3);
  if (HoldsField(next)) return SetShown(false);
  SetShown(true);
  if (next != Scenes::MergeSceneUI_3) return;
  PlaylistManager::Instance()->SetIsPlayingPlaylistMode(false, "");  // from wherever the player comes home
  RestoreLastState();
}

void StackViewController::SetShown(bool isShown) {
  if (!isShown) {
    const std::span<SceneObject* const> leaving = open_->children();
    // Walks a copy, because a view whose slide ends is destroyed and would drop out of the list
    // during the walk.
    for (SceneObject* view : std::vector(leaving.begin(), leaving.end())) KillTweens(RectOf(*view), true);
  }
  layer_->SetActive(isShown);
}

// ---- Slides

void StackViewController::MoveIn(View& view, bool animate) {
  UiRect& rect = RectOf(view.object());
  const auto move = [&rect](float x) { rect.position = {x, 0}; };
  const auto arrive = [&view] { view.OnAnimationEnded(true); };
  view.OnAnimationStarted(true);
  // An older slide would go on writing the same position and fight with the new one.
  KillTweens(rect);
  move(animate ? rect.Width() : 0);
  // With a width of 1080, x runs from 1080 to 0. Without animation the view stands at 0 at once
  // and arrive is called directly, so OnAnimationEnded(true) comes either way.
  animate ? void(TweenNumber(rect, rect.Width(), 0, ANIM_TIME, move).OnComplete(arrive)) : arrive();
}

void StackViewController::MoveOut(View& view, bool animate) {
  UiRect& rect = RectOf(view.object());
  const auto move = [&rect](float x) { rect.position = {x, 0}; };
  const auto leave = [&view] {
    view.OnAnimationEnded(false);
    Destroy(view.object());
  };
  view.isClosed = true;
  // Nothing on it can be pressed a second time.
  CanvasGroup& group = view.object().GetOrAdd<CanvasGroup>();
  group.interactable = group.blocksTouches = false;
  view.OnAnimationStarted(false);
  KillTweens(rect);
  move(0);
  // Without animation leave runs before this returns, so callers mustn't use the view afterwards.
  animate ? void(TweenNumber(rect, 0, rect.Width(), ANIM_TIME, move).OnComplete(leave)) : leave();
}

}  // namespace Orvane::Playlist::UI
