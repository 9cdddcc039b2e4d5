// The settings and the feedback form, as a player uses them.

#include "analytics/sent_events.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/sound/output.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"

namespace {

// Each test begins with the settings already open, reached through "Me" as a player would. Press
// expects its tap to succeed, while Tap only reports whether it could, which suits rows that
// should not be there.
struct SettingsRun : HomeRun {
  explicit SettingsRun(const std::function<void()>& prepare = [] {}) : HomeRun(4, prepare) {
    Enter("AB_SYNC_MUSIC");
    Open();
  }
  void Open() {
    Press("Me");
    Press("Settings");
  }
  // Brings the row into sight first.
  void Press(const char* name) {
    const SVView* const popup = SV_Root::Instance()->top();
    // The search is in the top popup, or in home when there is none. A row that isn't found skips
    // the scrolling, and the failure is then reported by the tap below.
    const SceneObject* const row = (popup ? popup->object() : Home().object()).FindBelow(name);
    ScrollView* const list = row ? row->GetInParents<ScrollView>() : nullptr;
    // This leaves the row 200 below the top of the list, as far as the list can scroll: a row at y
    // = -900 asks for 700, and one at -150 asks for -50 and gets 0.
    if (list) list->SetOffset({0, std::clamp(-RectOf(*row).position.y - 200, 0.0f, list->Range().y)});
    // The offset has to reach the row's place on the screen before Tap works out where to touch.
    app.step(2);
    EXPECT_TRUE(Tap(name)) << name;
    app.run(0.7);
  }
  // In its middle, where a finger can reach it.
  bool Tap(std::string_view name) {
    // Several controls may share a name. Only one that is itself the first thing hit at its middle
    // is tapped; those covered or out of sight are passed over. So false means that no finger
    // could reach such a control.
    for (const Control* control : FindAllOfType<Control>()) {
      if (control->object().name() != name) continue;
      const auto corners = RectOf(control->object()).WorldCorners();
      const Camera& camera = *control->object().GetInParents<Canvas>()->ShownBy();
      const Vec2 point = camera.ToScreen((corners[0] + corners[2]) * 0.5f).XY();
      const std::vector<TouchHit> hits = HitsAt(point);
      if (hits.empty() || hits[0].object != &control->object()) continue;
      app.tap(point);
      return true;
    }
    return false;
  }
  bool IsMusicHeard() {
    app.run(1.5);  // what fades is gone
    // What was recorded during the fade is thrown away, so only the following half second counts,
    // and one sample above 0.001 is enough. Each call takes 2 seconds in all.
    RecordedSound().clear();
    app.run(0.5);
    return std::ranges::any_of(RecordedSound(), [](float sample) { return std::abs(sample) > 0.001f; });
  }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  static std::string TextOf(const char* path) {
    return SV_Root::Instance()->top()->object().FindBelow(path)->GetInChildren<Label>()->Text();
  }
};

}  // namespace

TEST(Settings, SilenceTheMusicAtOnceAndForGood) {
  SettingsRun run;
  EXPECT_TRUE(run.IsMusicHeard());
  EXPECT_EQ(run.Popup(), "UserProfilerPopup");
  EXPECT_EQ(Cantrels::SceneManager::Instance()->SceneLocation(), SceneLocationForAnalytics::setting);
  run.Press("Music");
  EXPECT_FALSE(run.IsMusicHeard());
  // The fallback is 1, so a 0 can only come from a stored value.
  EXPECT_EQ(preferences().GetInt("soundbackground", 1), 0);
  run.Press("Music");
  EXPECT_TRUE(run.IsMusicHeard());
  EXPECT_EQ(preferences().GetInt("soundbackground"), 1);
  EXPECT_FALSE(run.Tap("Haptics"));  // there are none
  run.Press("Back");
  EXPECT_EQ(run.Popup(), "");
  EXPECT_NE(Cantrels::SceneManager::Instance()->SceneLocation(), SceneLocationForAnalytics::setting);

  ASSERT_TRUE(run.Tap("Settings"));
  // Two frames instead of the usual 0.7 seconds: the settings must show at once when they are
  // opened again.
  run.app.step(2);
  EXPECT_TRUE(SV_Root::Instance()->top() && SV_Root::Instance()->top()->object().IsActiveInHierarchy());
}

TEST(Settings, LeadOnAndBack) {
  SettingsRun run;
  run.Press("Delay");
  EXPECT_EQ(run.Popup(), "SyncMusicPopup");
  run.Press("Close");
  EXPECT_EQ(run.Popup(), "UserProfilerPopup");

  run.Press("Language");
  EXPECT_EQ(run.Popup(), "ChooseLanguagePopUp");
  run.Press("Vietnamese");
  EXPECT_EQ(run.Popup(), "UserProfilerPopup");
  // The settings lie below the language popup and must have changed their own words by the time it
  // closes.
  EXPECT_TRUE(run.TextOf("TopBar").starts_with("Cài đặt"));
  EXPECT_EQ(preferences().GetText("Language"), "Vietnamese");

  run.Press("FirstLesson");
  EXPECT_TRUE(PlayerDataService::Instance()->forceTutorial);
  ASSERT_TRUE(run.app.runUntil(PlayedRun::CanStart));
  EXPECT_EQ(run.Popup(), "");
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(0));
}

TEST(Feedback, StaysUntilItHasArrived) {
  constexpr const char* kAddress = "BRASSWICK_feedbackUrl";
  // Set before the run opens the settings, because without an address the feedback row can't be
  // reached, as the end of this test shows.
  setenv(kAddress, "nowhere", 1);
  SettingsRun run;
  HttpPeer peer;
  run.Press("Feedback");
  run.Press("Reason2");
  run.Press("Reason5");
  InputField& message = *SV_Root::Instance()->top()->object().GetInChildren<InputField>();
  message.SetText("Lovely & loud");
  // The caption before sending. The button showing it again is how the loop below knows that an
  // attempt has failed and may be repeated.
  const std::string caption = run.TextOf("Send");

  const std::string missing = peer.Url("/missing"), silent = peer.Url("/silent"), post = peer.Url("/post");
  peer.Answers("/silent", {.delay = 1000});
  peer.Answers("/post", {});
  for (const std::string& address : {std::string(), missing, silent}) {
    SCOPED_TRACE(address);
    setenv(kAddress, address.c_str(), 1);
    run.Press("Send");
    ASSERT_TRUE(run.app.runUntil([&] { return run.TextOf("Send") == caption; }, 30));
    // After each failure the form must still be open, with its hint shown and the player's words
    // untouched.
    EXPECT_TRUE(SV_Root::Instance()->top()->object().FindBelow("Hint")->IsActiveInHierarchy());
    EXPECT_EQ(message.Text(), "Lovely & loud");
  }

  setenv(kAddress, post.c_str(), 1);
  setenv("BRASSWICK_feedbackGameId", "brass.wick", 1);
  run.Press("Send");
  // Press has already let 0.7 seconds pass, so the button still shows the waiting text although
  // the peer answers at once. The change comes within the next 0.4 seconds, and the form closes
  // within another 0.7.
  EXPECT_EQ(run.TextOf("Send"), Localization::Get("148"));  // not "sent" in less than a second
  run.app.run(0.4);
  EXPECT_EQ(run.TextOf("Send"), Localization::Get("149"));
  // Each chosen reason follows a line break, and the message follows the last reason with nothing
  // between. The body is compared unescaped, so the message's own "&" looks like the one that
  // parts the fields.
  EXPECT_EQ(UnescapeUrl(peer.asked().back().body),
            "game_id=brass.wick&feedback=\nAds last too long\nSound qualityLovely & loud");
  run.app.run(0.7);
  EXPECT_EQ(run.Popup(), "UserProfilerPopup");
  unsetenv("BRASSWICK_feedbackGameId");

  run.Press("Feedback");
  // Read through the reference taken when the form first opened, so this counts on the same form
  // being shown again, emptied.
  EXPECT_EQ(message.Text(), "");
  EXPECT_FALSE(SV_Root::Instance()->top()->object().GetInChildren<Toggle>()->IsOn());

  // Nobody is asked for words that nobody receives.
  unsetenv(kAddress);
  SV_Root::Instance()->Close();
  run.app.run(1);
  // The settings are left and opened anew, so that the row is decided without the address.
  run.Press("Back");
  run.Open();
  EXPECT_FALSE(run.Tap("Feedback"));
}
