// The first scene: the logo, and what is prepared behind it.

#include "base/sdk/orv_sdk.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "game_content.h"
#include "navigation/service_holder.h"
#include "playerdata/cloud/orv_passport.h"
#include "startup/intro_logo.h"

using Orvane::OrvSDK::IOrvPassport;
using Orvane::OrvSDK::OrvSDK;

// Follows the scene along its clock: 0.1 s and 1.3 s leave the logo standing at 1.4 s, and 0.3 s
// more take it past the 1.5 s at which the next scene may come.
TEST(Intro, ShowsTheLogoForAMomentAndPreparesTheStart) {
  MakeGameContent();
  TestApp app({.firstScene = "IntroScene"});
  app.run(0.1);
  EXPECT_TRUE(FindOfType<IntroLogoImage>());
  EXPECT_FALSE(FindObject("GamePreinitializer"));
  EXPECT_TRUE(ConfigManager::Instance()->versionsData);
  EXPECT_TRUE(ConfigManager::Instance()->configsFrb);
  EXPECT_EQ(preferences().GetInt(GameSettingInitial::isLoadDefaultFirebaseConfig), 1);

  // The modules that the list names; callers go without any other.
  EXPECT_TRUE(OrvSDK::GetService<IOrvPassport>());
  EXPECT_FALSE(OrvSDK::GetService<IntroLogo>());
  // Held across a second AutoStart, which must keep this object and add no other.
  const Ref<OrvSDK> sdk = OrvSDK::Instance();
  OrvSDK::AutoStart();
  app.run(1.3);
  EXPECT_EQ(OrvSDK::Instance(), sdk);
  EXPECT_EQ(FindAllOfType<OrvSDK>().size(), 1u);

  EXPECT_TRUE(FindOfType<IntroLogo>()) << "not before 1.5 s";
  app.run(0.3);
  EXPECT_FALSE(FindOfType<IntroLogo>());
  EXPECT_TRUE(FindObject("ScenesManager"));
  EXPECT_EQ(preferences().GetText("splashscreen_type"), "Image");
  EXPECT_NEAR(preferences().GetFloat("splashscreen_duration"), 1.3, 0.1);
  // Reporting also removes both values, so the same splash screen isn't told of twice.
  IntroAnalytics::LogEventSplashScreenInfo();
  EXPECT_FALSE(preferences().Has("splashscreen_type") || preferences().Has("splashscreen_duration"));
  // Checked last, so it covers all that the start has logged, the report included.
  for (const LogLine& line : app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}
