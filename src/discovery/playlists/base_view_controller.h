#pragma once

#include <map>

#include "engine/input/touch.h"
#include "engine/ui/controls.h"
#include "engine/ui/recycling_list.h"
#include "ui/text/text_orv.h"

namespace Orvane::Playlist::UI {

class IAnimationHandler {
 public:
  virtual ~IAnimationHandler() = default;
  virtual void OnAnimationStarted(bool /*isMoveIn*/) {}
  virtual void OnAnimationEnded(bool /*isMoveIn*/) {}
};

// A view that slides over the home screen, see StackViewController. What it shows comes from its options
// alone: after a song it is made anew with the same ones.
class BaseViewController : public Component, public IAnimationHandler {
 public:
  using ViewOptions = std::map<std::string, Any>;

  // Of views that have a list: it, and what stands in its place.
  Ref<RecyclingList> list;
  Ref<SceneObject> imageSpin, nothingFound;

  Event<> OnClosed;       // it is gone
  bool isClosed = false;  // or on its way out: what comes for it now comes too late

  // Before it is pushed; false when there is nothing that it could show.
  bool Initialize(ViewOptions options);
  const ViewOptions& Options() const { return options; }
  virtual void Back();  // its arrow, and the back key

  void OnDestroyed() override;

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();

 protected:
  virtual bool OnInitialized() = 0;
  // The playlists were read anew, maybe those of another player. False when what it shows has gone: then it
  // closes.
  virtual bool OnPlaylistsLoaded() { return true; }
  // As it is looked at alone: with a playlist of that name, and of so many songs.
  virtual void ShowWith(const std::string& name, size_t songs) = 0;
  template <class T>
  T Option(const std::string& name, T fallback = {}) const {
    const auto found = options.find(name);
    return found == options.end() ? fallback : found->second.Or(fallback);
  }
  void ShowCount(int count);  // "3/100"
  // A box with OK.
  static void Tell(const std::string& text, const std::string& title = {},
                   std::function<void()> onClosed = {});
  // A word about a control, once for each player; the next touch takes it away. False when he has seen it.
  bool ShowTip(const char* preference, const SceneObject& control, std::string_view key,
               std::function<void()> onClosed = {});
  bool IsTipShown() const { return tip_ && tip_->IsActive(); }
  // One with yes and no, which may also be closed without an answer. Most yeses lose something.
  void Ask(const std::string& text, const std::string& title, std::function<void(bool isYes)> answer,
           bool isNoSafe = true);

  ViewOptions options;
  // Of the frame that all views share.
  Ref<TextOrv> title, quantity;
  Ref<SceneObject> bottom;  // the bar with the one thing to press

 private:
  void OnBack() { Back(); }
  void CheckPlaylists();
  void CloseTip(const Finger&);

  Ref<SceneObject> tip_;
  std::function<void()> onTipClosed_;
};

}  // namespace Orvane::Playlist::UI
