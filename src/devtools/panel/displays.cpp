/*
 * Shows the frame rate, the touching fingers and the heap's use. The three displays come from one
 * template, loaded when the first is made visible and kept for the run; after that each is just
 * switched on or off. The frame rate and the heap are rewritten every half second, the finger
 * count when it changes.
 */
#include "devtools/panel/displays.h"

#include <malloc.h>

#include <cstdio>

#include "devtools/panel/gm_tool.h"
#include "engine/data/describe.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"

DESCRIBE(FPS) {
  field("text", &FPS::text).Required();
}
DESCRIBE(GMTouchCount) {
  field("text", &GMTouchCount::text).Required();
  field("touchImgImages", &GMTouchCount::touchImgImages);
}
DESCRIBE(MemoryControll) {
  field("text", &MemoryControll::text).Required();
}

namespace {

constexpr double kEvery = 0.5;  // seconds

struct CornerDisplays {
  Ref<SceneObject> all;
};

// Numbers are written where the text before stood.
template <class... Values>
void WriteLine(const Ref<Label>& label, const char* format, Values... values) {
  char line[96];
  // A line longer than 95 characters is cut off, not written past the buffer.
  std::snprintf(line, sizeof line, format, values...);
  label->SetText(line);
}

}  // namespace

template <class Display>
bool CornerDisplay<Display>::IsVisible() {
  const Ref<SceneObject>& all = PerRun<CornerDisplays>().all;
  return all && all->GetInChildren<Display>(true)->object().IsActive();
}
template <class Display>
void CornerDisplay<Display>::SetVisible(bool isVisible) {
  Ref<SceneObject>& all = PerRun<CornerDisplays>().all;
  // Hiding a display that was never made doesn't load the template.
  if (!all && !isVisible) return;
  if (!all)
    all = Instantiate(*LoadResource<Template>("templates/devtools/Displays"), &GMTool::Instance()->object());
  all->template GetInChildren<Display>(true)->object().SetActive(isVisible);
}
// The template's methods are defined in this file, so each display that others use has to be
// instantiated here.
template class CornerDisplay<FPS>;
template class CornerDisplay<GMTouchCount>;
template class CornerDisplay<MemoryControll>;

void FPS::OnEnabled() {
  since_ = Time().FrameRealTime();
  frames_ = 0;
}
void FPS::OnFrame() {
  ++frames_;
  const double passed = Time().FrameRealTime() - since_;
  if (passed < kEvery) return;
  // Divides by the time that really passed: 33 frames in 0.55 seconds are 60 FPS.
  WriteLine(text, "%.0f FPS", frames_ / passed);
  // Starts the next count, just as switching the display on does.
  OnEnabled();
}

void GMTouchCount::OnFrame() {
  const std::vector<Finger>& fingers = Fingers();
  const int count = int(fingers.size());
  if (std::exchange(shown_, count) != count) WriteLine(text, "%d fingers", count);
  const Vec2 screen = ScreenSize(), room = RectOf(*object().parent()).Size();
  for (size_t i = 0; i < std::min(fingers.size(), touchImgImages.size()); ++i) {
    const Vec2 place = fingers[i].position;
    touchImgImages[i]->SetActive(true);
    // Turns pixels into the parent's units: a finger at 540 of 1080 pixels stands at 200 in a
    // parent 400 wide.
    RectOf(*touchImgImages[i]).position = {place.x / screen.x * room.x, place.y / screen.y * room.y};
  }
}

void MemoryControll::OnFrame() {
  if (Time().FrameRealTime() < next_) return;
  next_ = Time().FrameRealTime() + kEvery;
  constexpr double kMega = 1024 * 1024;
  const struct mallinfo2 heap = mallinfo2();
  // Blocks that the allocator maps on their own aren't part of its arena, so hblkhd is added to
  // both the used and the whole.
  WriteLine(text, "%.1f MB used of %.1f, %.1f free", double(heap.uordblks + heap.hblkhd) / kMega,
            double(heap.arena + heap.hblkhd) / kMega, double(heap.fordblks) / kMega);
}
