#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/move_text_box.h"

// One mission on the panel: a thin bar below its name.
class MissionBar : public Component {
 public:
  Ref<Slider> bar;
  Ref<MoveTextBox> name;
  Ref<SceneObject> CompleteProgress;  // a tick
  Ref<ParticleSystem> Effect;
  void OnCreated() override;

 private:
  void OnValueChanged(float value);
};

// The panel "QuestNoti": tells how far the missions have come, and goes by itself or with a flick upwards.
class ResultQuestUI : public SVView, public TouchTarget {
 public:
  std::vector<Ref<MissionBar>> missionProgresses;  // missions beyond them aren't shown here
  Ref<UiRect> rectTransform;                       // the sheet that slides in from above

  void OnCreated() override;
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void Transition();
  void Refresh();

  bool TakesDrag(bool vertical) const override { return vertical; }
  void OnDragStarted(const Touch& touch) override;

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();

 private:
  void OnNewPack(Message&) { Refresh(); }
  Routine Play();
  void Slide(bool isIn, float seconds);
  Routine Leave(float seconds);
  void ShowBars(const std::vector<std::string>& names, const std::vector<float>& values);
  RoutineHandle playing_;
};
