// Where the player wants the perfect line.

#include "engine/files/preferences.h"
#include "engine/ui/canvas.h"
#include "game_content.h"
#include "gameplay/field/change_sync_line_base_on_touch.h"
#include "gameplay/perfect_area/perfect_area_popups.h"
#include "gameplay/played_field.h"

TEST(PerfectAreaSetting, HoldsTheLineAtAHeight) {
  MakeGameContent();
  PlayedField play;
  // The line's height as a share of the view: 4.8 of 19.2 units is 0.25.
  const auto share = [&] {
    const float bottom = play.field->bottom->Position().y, top = play.field->top->Position().y;
    return (play.field->perfectLine->Position().y - bottom) / (top - bottom);
  };
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  auto& popup =
      *Instantiate(*LoadResource<Template>("templates/StateView/Popups/PerfectAreaSettingPopup"), &canvas)
           .Get<PerfectAreaSettingPopup>();
  const SceneObject& screen = popup.object();
  const SceneObject& setHeight = *screen.Find("Page/Rows/SetHeight");
  Slider& slider = *screen.Find("Height/Slider")->Get<Slider>();
  popup.OnSet({});
  EXPECT_FALSE(setHeight.IsActive());
  Toggle& follows = *screen.Find("Page/Rows/Follows/Toggle")->Get<Toggle>();
  Toggle& stays = *screen.Find("Page/Rows/Stays/Toggle")->Get<Toggle>();
  // The first tap turns "stays" on, the second turns it off again, and the third, on "follows",
  // turns that one off. So the line ends up fixed, which the steps below need.
  for (Toggle* const tapped : {&stays, &stays, &follows}) {  // the one that is on chooses the other, too
    const bool wasFixed = stays.IsOn();
    tapped->OnClicked({});
    EXPECT_NE(stays.IsOn(), wasFixed);
    EXPECT_NE(follows.IsOn(), stays.IsOn());
    EXPECT_EQ(setHeight.IsActive(), stays.IsOn());
  }

  popup.ButtonSetPosition_OnClick();
  EXPECT_FLOAT_EQ(slider.Value(), 0.25f);
  slider.SetValue(0.4f);
  // Going back keeps the height of the slider; the field takes it over with the next
  // SetPerfectAreaPosition.
  popup.OnKeyBack();  // back to the choice
  ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();
  EXPECT_NEAR(share(), 0.4f, 1e-4f);
  popup.OnSet({});  // the next time
  EXPECT_TRUE(setHeight.IsActive());

  // A share below 0 isn't cut to the lower edge: the line goes to its usual quarter.
  ChangeSyncLineBaseOnTouch::FixLineAt(-3);  // a damaged file
  ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();
  EXPECT_NEAR(share(), 0.25f, 1e-4f);
  ChangeSyncLineBaseOnTouch::FixLineAt(0.4f);
  // The height of 0.4 is valid here, but it doesn't count while the line follows the hand.
  follows.SetOn(true);
  ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();
  EXPECT_NEAR(share(), 0.25f, 1e-4f);
}
