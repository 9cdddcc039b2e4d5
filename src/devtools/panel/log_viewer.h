#pragma once

#include "engine/app/log.h"
#include "engine/ui/recycling_list.h"
#include "game.h"

// All lines of this run, in a list. A touch opens a line whole, the next one copies it.
class LogViewer : public Component {
 public:
  static void ShowReporter();

  Ref<RecyclingList> list;
  Ref<SceneObject> nothing;  // is shown while there are none

  void OnEnabled() override;
  void Close() { object().SetActive(false); }
  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void Show(std::vector<LogLine> lines);
  SceneObject* Row(int index);
  void Touch(int index);

  std::vector<LogLine> lines_;
  int open_ = -1, copied_ = -1;
};
