#pragma once

#include <concepts>

#include "base/bus/message_bus.h"
#include "discovery/playlists/base_view_controller.h"

namespace Orvane::Playlist::UI {

// The views of playlists. They lie over the home screen and its bars, each over the one from which it was
// opened, and come and go at the right. A song that begins at home puts them away; back there they stand as
// they stood.
//
//   StackViewController::Create<PlaylistViewController>({{"playlistId", id}});
class StackViewController : public MonoSingleton<StackViewController> {
 public:
  using View = BaseViewController;
  using Options = View::ViewOptions;
  static constexpr float ANIM_TIME = 0.25f;  // seconds

  struct StackState {
    std::string vc;
    Options options;
  };

  // None when it has nothing to show.
  template <std::derived_from<BaseViewController> T>
  static T* Create(Options options, std::function<void()> onClosed = {}) {
    const auto stack = Instance();
    return static_cast<T*>(
        stack->Create(stack->NameOf(typeid(T)), std::move(options), std::move(onClosed), true));
  }
  // Whether such a view is in front: who presses twice for one is heard twice while it slides in.
  template <std::derived_from<BaseViewController> T>
  static bool IsInFront() {
    return dynamic_cast<T*>(Instance()->Peek()) != nullptr;
  }
  View* Create(const std::string& name, Options options, std::function<void()> onClosed, bool animate);

  void Push(View& view, bool animate);
  void Pop(bool animate);
  void PopUntil(const View& view);  // at once; nothing when it isn't open
  void PopToRoot(bool backup);
  View* Peek() const { return IsEmpty() ? nullptr : views_.back().Get(); }
  bool IsEmpty() const { return views_.empty(); }
  int Count() const { return int(views_.size()); }
  bool TakeBack();  // the back key; false: nothing is open

  void BackupLastState();
  void RestoreLastState();
  bool HasSavedState() const { return !saved_.empty(); }

  void MoveIn(View& view, bool animate);
  void MoveOut(View& view, bool animate);

  void OnCreated() override;

 private:
  std::string NameOf(const std::type_info& type) const;
  void OnChangeScene(Message& message);
  void SetShown(bool isShown);

  Ref<SceneObject> layer_, templates_, open_;
  std::vector<Ref<View>> views_;  // the top one last
  std::vector<StackState> saved_;
};

}  // namespace Orvane::Playlist::UI
