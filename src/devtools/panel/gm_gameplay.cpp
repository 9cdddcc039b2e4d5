/*
 * Runs the strip that tunes a play while it goes on. Show makes it from a template the first time
 * and afterwards only switches it on or off. Write fills the upper row with sliders and the lower
 * one with switches, reading the present values; it runs on enabling, after a scene has loaded and
 * after a reset, so that the controls agree with what they control. The changes go straight into
 * the time scale, developerValues(), the preferences or a console command.
 */
#include "devtools/panel/gm_gameplay.h"

#include "base/bus/message_bus.h"
#include "base/game_const.h"
#include "devtools/console/layout.h"
#include "devtools/panel/displays.h"
#include "devtools/panel/field_lines.h"
#include "devtools/panel/gm_tool.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/scene/scene_news.h"
#include "engine/scene/scenes.h"
#include "gameplay/field/game_play_core.h"
#include "session/developer_values.h"
#include "session/theme_choice.h"

DESCRIBE(GMGameplay) {
  field("content", &GMGameplay::content).Required();
  field("upper", &GMGameplay::upper).Required();
  field("lower", &GMGameplay::lower).Required();
  field("strip", &GMGameplay::strip).Required();
  field("hideText", &GMGameplay::hideText).Required();
  method("ShowHideContent", &GMGameplay::ShowHideContent);
  method("OnResetSpeed", &GMGameplay::OnResetSpeed);
  method("OnCloseBtnClicked", &GMGameplay::OnCloseBtnClicked);
}

using Framework::Layout;

namespace {

constexpr const char* kFlickDistance = "MIN_SWIPE_DISTANCE_KEY";
// Heights of the strip with its content shown and folded.
constexpr float kOpen = 200, kFolded = 56;

struct TuningStrip {
  Ref<GMGameplay> Api;
};

void CalculateHitBoxes() {
  // Without a field there is nothing to work out anew; the changed values simply stay in
  // developerValues().
  if (const Ref<GamePlayCore> field = GamePlayCore::Instance()) field->CalculateHitBox();
}

// Adds a button whose text ends in the present state, such as "Auto: OFF". The name is kept as a
// pointer by the lambdas, so it must outlive the button, as a literal does.
void AddSwitch(const char* name, const std::function<bool()>& isOn, const std::function<void()>& turn) {
  const auto text = [=] { return std::string(name) + (isOn() ? ": ON" : ": OFF"); };
  const Ref<engine::Button> button = Layout::Button(text(), turn);
  const Ref<Label> label = button->object().Find("Label")->Get<Label>();
  // Added after Layout::Button was given the turn, because the text has to be read once the state
  // has changed.
  button->clicked.Add(button.Get(), [label, text] {
    if (label) label->SetPlainText(text());
  });
}

}  // namespace

bool GMGameplay::IsShown() {
  const Ref<GMGameplay>& strip = PerRun<TuningStrip>().Api;
  return strip && strip->object().IsActive();
}

void GMGameplay::Show(bool isShown) {
  Ref<GMGameplay>& strip = PerRun<TuningStrip>().Api;
  if (!strip && isShown) {
    SceneObject& made =
        Instantiate(*LoadResource<Template>("templates/devtools/Tuning"), &GMTool::Instance()->object());
    strip = made.Get<GMGameplay>();
  }
  if (strip) strip->object().SetActive(isShown);
}

// A new field may play itself, or no more.
void GMGameplay::OnCreated() {
  OnSceneLoaded().Add(this, &GMGameplay::Write);
}

void GMGameplay::Write() {
  DeveloperValues& values = developerValues();
  {
    // The block ends this area before the one for the lower row is begun.
    const Layout::Area row(*upper);
    Layout::Slider("Speed", 0.1f, 3, Time().Scale(), [](float scale) { Time().SetScale(scale); });
    Layout::Slider("Hit areas' height", 0.2f, 3, values.additionSize, [&values](float size) {
      values.additionSize = size;
      // The value is stored first, since the hit boxes are worked out from it; tiles already on
      // the field then follow the slider at once.
      CalculateHitBoxes();
    });
    Layout::Slider("Higher by", -5, 5, values.yOffset, [&values](float up) {
      values.yOffset = up;
      CalculateHitBoxes();
    });
    Layout::Slider("Flick distance", 0, 5, preferences().GetFloat(kFlickDistance, 1), [](float distance) {
      preferences().SetFloat(kFlickDistance, distance);
      preferences().SaveSoon();
    });
  }
  const Layout::Area row(*lower);
  AddSwitch(
      "Auto",
      [] {
        const Ref<GamePlayCore> field = GamePlayCore::Instance();
        // A running field knows best whether it plays itself; without one the setting in GameConst
        // answers.
        return field ? field->isAutoplay() : GameConst::Now().isPlayAuto;
      },
      [] {
        const Ref<GamePlayCore> field = GamePlayCore::Instance();
        // Asked anew at each press, as the field may have changed since the switch was written.
        // When it is on, "NotAuto" is sent, otherwise "Auto".
        const bool isOn = field ? field->isAutoplay() : GameConst::Now().isPlayAuto;
        GMTool::Command(isOn ? "NotAuto" : "Auto");
      });
  AddSwitch(
      "Lines", [&values] { return values.isShowDebugLine; },
      [] { FieldLines::Show(!FieldLines::AreShown()); });
  AddSwitch(
      "No touch", [&values] { return values.useTouchAssistant; },
      [&values] { values.useTouchAssistant ^= true; });
  AddSwitch("Fingers", GMTouchCount::IsVisible, [] { GMTouchCount::SetVisible(!GMTouchCount::IsVisible()); });
  AddSwitch(
      "Green room", [] { return isUseGreenBG(); },
      [] {
        // Flipped before the message goes out, so that whoever hears it reads the new value.
        isUseGreenBG() ^= true;
        MessageBus::Announce(Message(MessageBusType::OnChangeBGGreen));
      });
  AddSwitch(
      "Lessons count as done", [&values] { return values.SkipTutorialReviveCheck; },
      [&values] { values.SkipTutorialReviveCheck = true; });
}

void GMGameplay::ShowHideContent() {
  // From shown content, a press hides it, offers "Show" and shrinks the strip from 200 to 56.
  const bool isShown = !content->IsActive();
  content->SetActive(isShown);
  hideText->SetText(isShown ? "Hide" : "Show");
  strip->SetHeight(isShown ? kOpen : kFolded);
}

void GMGameplay::OnResetSpeed() {
  Time().SetScale(1);
  developerValues().additionSize = 1;
  developerValues().yOffset = 0;
  CalculateHitBoxes();
  // The sliders don't watch the values, so they are written again to show the reset ones. The
  // flick distance is not reset.
  Write();
}
