/*
 * Walks through the popups that ask for the storage permission, with the system's dialog replaced
 * by a list of answers. Each request takes the next answer and hands it back later on the main
 * thread; the popups then ask again, point to the settings or call the action given to them. The
 * tests count those calls and look at which popups are left.
 */
#include "startup/permission_prompts.h"

#include "base/bus/message_bus.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "services/permissions.h"

namespace {

class Permission : public testing::Test {
 protected:
  Permission() : app_({.firstScene = "Demo"}) {
    MessageBus::Instance()->Initialize();
    permissions().isAnswered = false;
    permissions().request = [this](const std::string& name, const Permissions::Answer& answer) {
      EXPECT_EQ(name, "WRITE_EXTERNAL_STORAGE");
      // A request beyond the listed answers fails the test here and gets no reply.
      ASSERT_FALSE(answers_.empty());
      const std::string result = answers_.front();
      answers_.erase(answers_.begin());
      // Posted, not called, so the answer comes after the request has returned.
      PostToMain([answer, result] { answer(result); });
    };
    app_.run(1);
    const std::function<void()> action = [this] { ++went_; };
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ConfirmPermission, action);
    app_.run(1);
  }
  // Presses a button of the front popup of that name.
  void Press(const char* popup, const char* button) {
    const SceneObject* const found = FindObject(popup);
    ASSERT_TRUE(found) << popup;
    found->FindBelow(button)->Get<Button>()->Click();
    app_.run(1);
  }
  static bool IsShown(const char* popup) { return SSSceneManager::Instance()->IsSceneActive(popup); }

  TestApp app_;
  std::vector<std::string> answers_;
  int went_ = 0;
};

}  // namespace

// Each press uses up one answer: two refusals bring the message box back, and the third, a yes,
// runs the action once.
TEST_F(Permission, IsAskedForUntilThePlayerSaysYes) {
  answers_ = {"USER_RESPONSE_NO", "USER_RESPONSE_NO", "USER_RESPONSE_YES"};
  Press("ConfirmPermission", "Ok");
  Press("MessageBoxPopup", "Yes");
  EXPECT_EQ(went_, 0);
  Press("MessageBoxPopup", "Yes");
  EXPECT_EQ(went_, 1);
  EXPECT_FALSE(IsShown("ConfirmPermission"));
}

TEST_F(Permission, ThatIsRefusedForGoodLeadsToTheSettingsAndOn) {
  answers_ = {"NEVER_ASK_ACTIVATED", "NEVER_ASK_ACTIVATED"};
  Press("ConfirmPermission", "Ok");
  EXPECT_TRUE(IsShown("GotoPermissionSetting"));
  Press("GotoPermissionSetting", "Later");
  Press("MessageBoxPopup", "Yes");
  EXPECT_TRUE(IsShown("GotoPermissionSetting"));
  Press("GotoPermissionSetting", "Later");
  // No asks for nothing more, so two answers are enough; the action runs without the permission.
  Press("MessageBoxPopup", "No");
  EXPECT_EQ(went_, 1);
  EXPECT_FALSE(IsShown("ConfirmPermission") || IsShown("GotoPermissionSetting"));
  EXPECT_TRUE(permissions().isAnswered);
}

TEST_F(Permission, ThatWasAnsweredBeforeIsNotAskedForAgain) {
  permissions().isAnswered = true;
  // The list of answers is empty, so any request would fail the test.
  Press("ConfirmPermission", "Ok");
  EXPECT_EQ(went_, 1);
  EXPECT_FALSE(IsShown("ConfirmPermission"));
}
