/*
 * Runs one layer of views as a stack of openings. Open and Close change svview_stack, then
 * UpdateView compares the wanted view with current_ and coming_ and starts a transition, in which
 * the old view hides and the new one shows side by side. View hooks may open or close views in the
 * middle of this, so a transition carries a number and gives up once turn_ has moved past it. A
 * view destroyed on hiding keeps its place in the stack and is made anew through SV_Root when it
 * is the top again.
 */
#include "navigation/view_stack/sv_manager.h"

#include "base/bus/message_bus.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"

using quillet::sv2::SVManager;

DESCRIBE(SVManager) {
  field("typeView", &SVManager::typeView);
  field("InFrom", &SVManager::InFrom);
  field("OutTo", &SVManager::OutTo);
  field("Fader", &SVManager::Fader);
  field("SkipTweenFirstTime", &SVManager::SkipTweenFirstTime);
}

namespace quillet::sv2 {
namespace {

struct Openings {
  uint64_t count = 0;
};

// A hook that fails ends alone: the view still comes and goes.
template <class Hook>
void Call(SVView& view, const char* name, Hook hook) {
  try {
    hook();
  } catch (...) {
    LogCurrentException(view.Path() + " " + name);
  }
}

}  // namespace

void SVManager::OnCreated() {
  if (SV_Root* root = object().GetInParents<SV_Root>()) root->AddLayer(*this);
}

// ---- Views

void SVManager::AddView(SVView& view) {
  std::erase_if(views_, [](const Ref<SVView>& known) { return !known; });
  views_.push_back(view);
  view.svManager = *this;
  view.typeView = typeView;
}

void SVManager::DestroyView(SVView& view) {
  std::erase(views_, Ref<SVView>(view));
  Destroy(view.object());
}

SVView* SVManager::GetView(const std::string& name) const {
  for (const Ref<SVView>& view : views_) {
    if (view && view->Name() == name) return view.Get();
  }
  return nullptr;
}

SVView* SVManager::TopView() const {
  return svview_stack.empty() ? nullptr : GetView(svview_stack.back().stateName);
}

std::deque<SVHistory>& SVManager::PresentQueue() {
  return svview_queue[Cantrels::SceneManager::Instance()->CurrentScene()];
}
int SVManager::GetViewQueueCount() {
  return int(PresentQueue().size());
}

// ---- Opening and closing

void SVManager::GiveData(SVView& view, const SVHistory& opening) {
  view.opening_ = opening.opening;
  try {
    view.OnSet(opening.data);
  } catch (const std::exception& error) {
    LogError("OnSet: " + view.Name() + ", error: " + error.what());
  }
}

void SVManager::Open(SVView& view, const Any& data) {
  const SVHistory opening{view.Name(), data, ++PerRun<Openings>().count};
  // Opening the top view again replaces its entry: A, B and then B stay two entries, while A, B
  // and then A become three.
  if (!svview_stack.empty() && svview_stack.back().stateName == view.Name()) svview_stack.pop_back();
  svview_stack.push_back(opening);
  GiveData(view, opening);
  // OnSet may have closed this view or opened another, so the stack is asked again, by opening
  // number and not by name.
  if (IsTop(opening)) {
    UpdateView(opening.stateName, data);
  } else if (!view.IsShown()) {  // it has closed itself, or opened another
    view.object().SetActive(false);
  }
}

void SVManager::Close(SVView& view) {
  const auto entry = std::find_if(svview_stack.rbegin(), svview_stack.rend(),
                                  [&](const SVHistory& opening) { return opening.stateName == view.Name(); });
  if (entry == svview_stack.rend()) return;
  const bool isTop = entry == svview_stack.rbegin();
  // base() of a reverse iterator points one element further on, so stepping on by one first gives
  // the entry itself: for the last of three, index 2.
  svview_stack.erase(std::next(entry).base());
  MessageBus::Announce(Message(MessageBusType::OnPopupClose, view.Name()));
  if (isTop) ShowTop();
}

void SVManager::CloseAll() {
  if (svview_stack.empty()) return;
  svview_stack.clear();
  UpdateView("");
}

void SVManager::HideTop() {
  if (current_) StartTransition(current_.Get(), nullptr);
}

void SVManager::ShowTop() {
  if (svview_stack.empty()) {
    UpdateView("");
    return OnEmpty();
  }
  // A copy, because the hooks called further on can change the stack and leave a reference
  // dangling.
  const SVHistory top = svview_stack.back();
  if (SVView* view = GetView(top.stateName)) return BringBack(top, *view);
  // It was destroyed as it was hidden, so it is made anew.
  UpdateView("");
  SV_Root::Instance()->GetView(
      top.stateName, typeView,
      [self = Ref<SVManager>(*this), top](SVView& view) { self->BringBack(top, view); },
      [self = Ref<SVManager>(*this), top](const std::string& error) {
        LogError("Get view error " + error);
        if (!self->IsTop(top)) return;
        self->svview_stack.pop_back();
        self->ShowTop();
      });
}

void SVManager::BringBack(SVHistory top, SVView& view) {
  if (!IsTop(top)) {  // another was opened while it was made
    if (view.ViewState == SVState::Idle) view.object().SetActive(false);
    return;
  }
  // With A as opening 1, B as 2 and A again as 3, closing 3 and 2 leads back to 1 while A still
  // holds the data of 3, so it is given its own again.
  if (view.opening_ != top.opening) GiveData(view, top);
  UpdateView(top.stateName, top.data);
}

// ---- Coming and going

SVView* SVManager::UpdateView(const std::string& to, const Any& data) {
  SVView* const target = GetView(to);
  if (target && target == coming_ && target->IsShown()) return nullptr;
  if (const Ref<SVView> cutShort = coming_; cutShort && cutShort != target) {
    StopCurrentTransition();
    const int turn = turn_;
    HideAtOnce(*cutShort);
    if (turn != turn_) return nullptr;  // its hooks have opened something else
  }
  // The first call keeps the flag for ShowView to use up; later calls clear it, even when the
  // first had no view to show.
  if (inited_) {
    SkipTweenFirstTime = false;
  } else if (Fader) {
    Fader->alpha = 0;
    Fader->object().SetActive(false);
  }
  inited_ = true;
  if (target && target->IsShown() && target == current_) return nullptr;
  if (target) target->data = data;
  StartTransition(current_.Get(), target);
  return target;
}

void SVManager::StopCurrentTransition() {
  // Marks whatever still runs for the earlier transition as over, even where stopping its routine
  // comes too late.
  ++turn_;
  StopRoutine(transition_);
  StopRoutine(fade_);
  if (current_) current_->StopCurrentTransition();
  if (coming_) coming_->StopCurrentTransition();
  coming_ = nullptr;
}

void SVManager::StartTransition(SVView* from, SVView* to) {
  StopCurrentTransition();
  coming_ = to;
  const int turn = turn_;
  const RoutineHandle started = StartRoutine(DoTransition(from == to ? nullptr : from, to, turn));
  // A hook run during the start may have begun a newer transition; transition_ then holds that
  // one's handle and must not be overwritten.
  if (turn == turn_) {
    transition_ = started;
  } else {
    StopRoutine(started);
  }
}

Routine SVManager::DoTransition(Ref<SVView> from, Ref<SVView> to, int turn) {
  if (Fader) fade_ = StartRoutine(Fade(to && !to->ignoreFade ? 1 : 0));
  const auto showSide = [this](const SVView& view) {
    return view.svAnimation() ? view.svAnimation()->show : InFrom;
  };
  const auto hideSide = [this](const SVView& view) {
    return view.svAnimation() ? view.svAnimation()->hide : OutTo;
  };
  // Going from transitionIndex 1 to 2, or between equal ones, both views use their show side; from
  // 2 to 1 both use their hide side. A view that leaves with none to follow uses its hide side
  // too.
  const bool isForward = !from || !to || to->transitionIndex >= from->transitionIndex;

  RoutineHandle hiding, showing;
  if (from) {
    const SVPosition side = to && isForward ? showSide(*from) : hideSide(*from);
    hiding = StartPart(*from, HideView(from, side, turn), turn);
  }
  if (to && turn == turn_) {
    const bool turnsRound = to->IsLeaving() || to->ViewState == SVState::Pause;
    Call(*to, "Init", [&] { to->InternalInit(); });
    to->object().SetActive(true);
    if (!turnsRound) to->ForceHide();  // until it begins to come
    if (turn == turn_)
      showing = StartPart(*to, ShowView(to, isForward ? showSide(*to) : hideSide(*to), turn), turn);
  }
  co_await Until(hiding);
  co_await Until(showing);
  if (turn != turn_) co_return;
  // Set only when both parts have ended, so a transition cut short leaves the earlier view as the
  // one to hide.
  current_ = to;
  coming_ = nullptr;
}

RoutineHandle SVManager::StartPart(SVView& view, Routine part, int turn) {
  const RoutineHandle started = view.StartRoutine(std::move(part));
  if (turn == turn_) {
    view.transitionCorotine_ = started;
  } else {
    view.StopRoutine(started);
  }
  return started;
}

Routine SVManager::ShowView(Ref<SVView> view, SVPosition from, int turn) {
  if (view->ViewState != SVState::Idle) {
    try {
      co_await view->OnBeforeShow();
    } catch (...) {
      LogCurrentException(view->Path() + " OnBeforeShow");
    }
    if (turn != turn_) co_return;
  }
  view->ViewState = SVState::Showing;
  // Read and cleared in one step, so the view after this one moves in as usual.
  if (std::exchange(SkipTweenFirstTime, false)) {
    view->Rest();
  } else {
    co_await view->Show(from);
  }
  view->ViewState = SVState::AfterShow;
  Call(*view, "OnAfterShow", [&] { view->OnAfterShow(); });
  if (turn == turn_) view->ViewState = SVState::Ready;
}

Routine SVManager::HideView(Ref<SVView> view, SVPosition to, int turn) {
  // One whose show never began, or that has told already that it is hidden, only goes.
  if (view->ViewState != SVState::BeforeShow && view->ViewState != SVState::AfterHide) {
    // One that was already leaving when its hide was cut short has saved its rect and run
    // OnBeforeHide; doing so again could save a place halfway out.
    if (!view->IsLeaving()) {
      view->SaveRect();
      Call(*view, "OnBeforeHide", [&] { view->OnBeforeHide(); });
      if (turn != turn_) co_return;
    }
    view->ViewState = SVState::Hiding;
    co_await view->Hide(to);
    // Set before the hook, so that if the hook starts another transition, the next HideView
    // doesn't call it twice.
    view->ViewState = SVState::AfterHide;
    Call(*view, "OnAfterHide", [&] { view->OnAfterHide(); });
    if (turn != turn_) co_return;
  }
  SetHidden(*view);
}

// For a view that has to go before it has come.
void SVManager::HideAtOnce(SVView& view) {
  view.ForceHide();
  const int turn = turn_;
  if (view.ViewState != SVState::BeforeShow) {
    Call(view, "OnBeforeHide", [&] { view.OnBeforeHide(); });
    view.ViewState = SVState::AfterHide;
    Call(view, "OnAfterHide", [&] { view.OnAfterHide(); });
  }
  if (turn == turn_ || !view.IsShown()) SetHidden(view);
}

void SVManager::SetHidden(SVView& view) {
  view.ViewState = SVState::Hidden;
  view.object().SetActive(false);
  if (view.removeOnClose) DestroyView(view);
}

Routine SVManager::Fade(float alpha) {
  constexpr float kNear = 0.05f;
  if (alpha > 0) Fader->object().SetActive(true);
  Fader->blocksTouches = alpha > 0;
  // A difference of up to 0.05 is skipped at once. A full fade takes 1 s at speed 1: a frame of
  // 0.02 s moves it by 0.02, and min and max stop it exactly at the target, which the loop's
  // comparison needs.
  if (std::abs(alpha - Fader->alpha) <= kNear) Fader->alpha = alpha;
  while (Fader->alpha != alpha) {
    const float step = speed * Time().DeltaTime();
    Fader->alpha =
        alpha > Fader->alpha ? std::min(Fader->alpha + step, alpha) : std::max(Fader->alpha - step, alpha);
    co_await NextFrame();
  }
  if (alpha <= 0) Fader->object().SetActive(false);
}

}  // namespace quillet::sv2
