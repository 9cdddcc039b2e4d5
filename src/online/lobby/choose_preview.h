#pragma once

#include "base/bus/message_bus.h"
#include "ui/visual_state/visual_state.h"

class ConfigSongDataItem;

// The button on a song's cover that lets the player hear it. It isn't there where songs can't be heard.
class SongPreviewButton : public Component {
 public:
  Ref<VisualState> PreviewCtrl;  // "Silent", "Heard" or "Coming"
  Event<> changed;               // something is heard, or nothing any more

  void SetSong(std::shared_ptr<ConfigSongDataItem> song);  // or none
  void OnBtnPreviewPlay();
  void OnBtnPreviewPause();
  bool IsHeard() const;
  static bool IsAnyHeard();

  void OnEnabled() override;

 private:
  void OnPreview(Message&) { Follow(); }
  void Follow();

  std::shared_ptr<ConfigSongDataItem> song_;
};
