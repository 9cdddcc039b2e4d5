#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "navigation/project_constants.h"
#include "navigation/view_stack/sv_view.h"

namespace quillet::sv2 {

// One opening of a view.
struct SVHistory {
  std::string stateName;  // the view's
  Any data;
  uint64_t opening = 0;  // no two have the same
};

// One layer of the view stack: its views, in which order they were opened, and who comes and goes now.
class SVManager : public Component {
 public:
  TypeView typeView = TypeView::OVERLAY;
  SVPosition InFrom = SVPosition::ZoomIn, OutTo = SVPosition::ZoomOut;  // for views without an SVAnimation
  Ref<CanvasGroup> Fader;           // dims what lies below the layer, and takes its touches
  bool SkipTweenFirstTime = false;  // the layer's first view is there at once

  std::vector<SVHistory> svview_stack;                   // the shown one last
  std::map<Scenes, std::deque<SVHistory>> svview_queue;  // wait for the layer to be empty, each in its screen

  // Gives a view its data, shows it, and remembers the opening. The present one hides until it is closed. The
  // shown view only gets the data.
  void Open(SVView& view, const Any& data);
  // Takes the view's newest opening back; when it is the shown one, the one before comes back.
  void Close(SVView& view);
  void CloseAll();  // what waits stays

  // Shows the view of that name and hides the present one; without such a view only that. Answers a view that
  // wasn't shown already.
  SVView* UpdateView(const std::string& to, const Any& data = {});
  void HideTop();

  SVView* GetView(const std::string& name) const;  // none when it isn't loaded
  SVView* GetCurrentView() const { return current_.Get(); }
  SVView* TopView() const;  // the one whose opening is the newest
  int GetViewQueueCount();  // in the present screen
  std::deque<SVHistory>& PresentQueue();
  bool isBusy() const { return transition_.IsRunning(); }
  void AddView(SVView& view);
  void DestroyView(SVView& view);
  void StopCurrentTransition();

  virtual void OnEmpty() {}  // the last view was closed

  void OnCreated() override;

 private:
  bool IsTop(const SVHistory& opening) const {
    return !svview_stack.empty() && svview_stack.back().opening == opening.opening;
  }
  void ShowTop();
  void BringBack(SVHistory top, SVView& view);
  void GiveData(SVView& view, const SVHistory& opening);
  void StartTransition(SVView* from, SVView* to);
  Routine DoTransition(Ref<SVView> from, Ref<SVView> to, int turn);
  Routine ShowView(Ref<SVView> view, SVPosition from, int turn);
  Routine HideView(Ref<SVView> view, SVPosition to, int turn);
  RoutineHandle StartPart(SVView& view, Routine part, int turn);
  void HideAtOnce(SVView& view);
  void SetHidden(SVView& view);
  Routine Fade(float alpha);

  static constexpr float speed = 1;  // of the fader, in opacity per second

  std::vector<Ref<SVView>> views_;
  Ref<SVView> current_;  // shown by the last transition that ended
  Ref<SVView> coming_;   // by the present one
  RoutineHandle transition_, fade_;
  int turn_ = 0;  // counts transitions, so that one whose hooks begin another knows that it is over
  bool inited_ = false;
};

}  // namespace quillet::sv2
