/*
 * Opens message boxes through the scene manager, presses their buttons and checks which reactions
 * ran, in which order, and whether the box has gone. The fixture's Say() makes reactions that
 * append a word to one shared text, and Said() hands that text out and empties it, so each check
 * covers only what happened since the last one. Show() and Press() let half a second pass, because
 * boxes open and close over time. Most boxes belong to the view stack, whose top is the box under
 * test; the invitation at the end is a scene of its own stack.
 */
#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "navigation/messages/message_box_popup_new.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"

namespace {

using Type = MessagePopup::MessagePopupType;

class Messages : public testing::Test {
 protected:
  Messages() { MessageBus::Instance()->Initialize(); }

  void Show(Scenes box, Any data = {}) {
    Cantrels::SceneManager::Instance()->OpenPopup(box, std::move(data));
    app_.run(0.5);
  }
  // Needs an open box, since Box() is null when there is none.
  SceneObject* Part(const std::string& name) { return Box()->object().FindBelow(name); }
  void Press(const std::string& name) {
    // Clicks the button itself instead of touching the screen, so nothing lying above it can catch
    // the press.
    Part(name)->Get<Button>()->Click();
    app_.run(0.5);
  }
  std::string Shown(const std::string& label) { return Part(label)->Get<Label>()->Text(); }
  static SVView* Box() { return SV_Root::Instance()->top(); }
  std::function<void()> Say(const std::string& word) {
    return [this, word] { said_ += word + " "; };
  }
  std::string Said() { return std::exchange(said_, ""); }

  TestApp app_;
  std::string said_;
};

}  // namespace

TEST_F(Messages, EachTypeHasItsButtons) {
  // Whatever the answer, "close" and then "hidden" follow it. Import answers with OnYes and Later
  // with OnNo; they have no reactions of their own.
  const struct {
    Type type;
    const char* button;
    const char* said;
    std::vector<const char*> buttons;
  } cases[] = {{Type::YesNo, "No", "no close hidden ", {"Yes", "No"}},
               {Type::Confirm, "Confirm", "confirm close hidden ", {"Confirm"}},
               {Type::Ok, "Ok", "ok close hidden ", {"Ok"}},
               {Type::Import, "Import", "yes close hidden ", {"Import", "Later"}},
               {Type::Later, "Later", "no close hidden ", {"Yes", "Later"}}};
  for (const auto& c : cases) {
    MessagePopup::MessagePopupData data{.type = c.type, .title = "Title", .content = "Text"};
    data.OnYes = Say("yes"), data.OnNo = Say("no"), data.OnConfirm = Say("confirm"), data.OnOK = Say("ok");
    data.OnClose = Say("close"), data.OnShowComplete = Say("shown"), data.OnHideComplete = Say("hidden");
    Show(Scenes::MessagePopup, data);
    EXPECT_EQ(Said(), "shown ");
    EXPECT_EQ(Shown("Title"), "Title");
    std::vector<const char*> buttons;
    for (const char* const name : {"Yes", "Confirm", "Ok", "Import", "No", "Later"}) {
      if (Part(name)->IsActive()) buttons.push_back(name);
    }
    EXPECT_EQ(buttons, c.buttons);
    Press(c.button);
    EXPECT_EQ(Said(), c.said);
    EXPECT_FALSE(Box());
  }

  // Has to be checked before a box without data is opened further down, because that one logs a
  // complaint.
  EXPECT_THAT(app_.problems(), testing::IsEmpty());

  // clearCloseCallback keeps OnClose from running although the box closes, so not a word is said.
  MessagePopup::MessagePopupData quiet{.type = Type::Confirm, .clearCloseCallback = true, .showClose = false};
  quiet.OnClose = Say("close");
  Show(Scenes::MessagePopup, quiet);
  EXPECT_FALSE(Part("Close")->IsActive());
  Press("Confirm");
  EXPECT_EQ(Said(), "");
  // Without data the box complains once but still opens, and can be closed.
  Show(Scenes::MessagePopup);
  EXPECT_EQ(app_.logged("Data is null!"), 1);
  Press("Close");
  EXPECT_FALSE(Box());
}

TEST_F(Messages, TheAnswerThatLosesNothingStandsOut) {
  const auto standsOut = [this](const char* answer) {
    return Part(answer)->Get<Image>()->sprite == LoadResource<Sprite>("kit/button");
  };
  // The ordinary case comes a second time to show that a box used again gets its former look back.
  for (const bool isNoSafe : {false, true, false}) {
    MessageBoxDataModel question("Leave?", "Leave", {}, "Stay");
    question.isNoSafe = isNoSafe;
    Show(Scenes::MessageBoxPopupNew, question);
    EXPECT_EQ(standsOut("No"), isNoSafe);
    EXPECT_EQ(standsOut("Yes"), !isNoSafe);
    Press("No");
    Show(Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = Type::Later, .isNoSafe = isNoSafe});
    EXPECT_EQ(standsOut("Later"), isNoSafe);
    EXPECT_EQ(standsOut("Yes"), !isNoSafe);
    Press("Later");
  }
}

TEST_F(Messages, ABoxAnswersAndCloses) {
  const auto question = [this] {
    MessageBoxDataModel data("Stay?", "Yes", Say("yes"), "No", Say("no"), "Title");
    data.OnYesButtonComplete = Say("after-yes");
    data.OnNoButtonComplete = Say("after-no");
    return data;
  };
  const auto pressBack = [this] {
    SV_Root::Instance()->OnKeyBack();
    app_.run(0.5);
  };
  for (const Scenes box : {Scenes::MessageBoxPopup, Scenes::MessageBoxPopupNew}) {
    Show(box, question());
    Press("Yes");
    EXPECT_EQ(Said(), "yes after-yes ");
    Show(box, question());
    Press("No");
    EXPECT_EQ(Said(), "no after-no ");
    // The back key counts as a No without its reaction: only "after-no" is said, and the box
    // closes.
    Show(box, question());
    pressBack();
    EXPECT_EQ(Said(), "after-no ");
    EXPECT_FALSE(Box());
  }

  MessageBoxDataModel stubborn = question();
  // With keyBack set, the back key runs that reaction and nothing else. The box stays open and
  // hides its Close button, so only an answer ends it.
  stubborn.keyBack = Say("back");
  Show(Scenes::MessageBoxPopupNew, stubborn);
  EXPECT_FALSE(Part("Close")->IsActive());
  pressBack();
  EXPECT_EQ(Said(), "back ");
  EXPECT_TRUE(Box()->IsShown());
  Press("Yes");
  EXPECT_THAT(app_.problems(), testing::IsEmpty());

  // A number is no message. The box opens all the same, with a complaint and only Yes to leave it
  // by.
  Show(Scenes::MessageBoxPopupNew, 5);
  EXPECT_EQ(app_.logged("was opened without a message"), 1);
  EXPECT_FALSE(Part("No")->IsActive());
  Press("Yes");
  EXPECT_FALSE(Box());
}

TEST_F(Messages, AReactionMayShowTheNextMessageInTheSameBox) {
  // Opens the same box from within its own answer. The closing that follows an answer must not
  // take the new message away with the old one.
  const auto again = [this] {
    said_ += "again ";
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopup,
                                                  MessageBoxDataModel("Still full", Say("done")));
  };
  Show(Scenes::MessageBoxPopup, MessageBoxDataModel("Full", again));
  Press("Yes");
  EXPECT_EQ(Shown("Text"), "Still full");
  EXPECT_TRUE(Box()->IsShown());
  Press("Yes");
  EXPECT_EQ(Said(), "again done ");
  EXPECT_FALSE(Box());
}

TEST_F(Messages, ADoubleTapAnswersOneMessage) {
  const auto again = [this] {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopup,
                                                  MessageBoxDataModel("Next", Say("done")));
  };
  Show(Scenes::MessageBoxPopup, MessageBoxDataModel("First", again));
  // Clicked directly instead of with Press(), which would let half a second pass. The second press
  // comes after 0.15 seconds, when "Next" is already up, and must not answer a message the player
  // hasn't read: "done" stays unsaid.
  Part("Yes")->Get<Button>()->Click();
  app_.run(0.15);
  Press("Yes");
  EXPECT_EQ(Said(), "");
  EXPECT_EQ(Shown("Text"), "Next");
}

TEST_F(Messages, ABoxClosesByItself) {
  MessageBoxDataModel data("Soon gone", "Yes", Say("yes"), "No", Say("no"));
  data.OnYesButtonComplete = data.OnNoButtonComplete = Say("after");
  data.timeAutoClose = 3;
  Show(Scenes::MessageBoxPopupNew, data);
  app_.run(2.5);
  EXPECT_TRUE(Box());
  // The next message has a time of its own.
  Show(Scenes::MessageBoxPopupNew, data);
  // Show() has already taken half a second, so the second message is 2.8 seconds old here and 3.2
  // after the next wait, on either side of its limit of 3. Had the first message's time gone on,
  // the box would be gone by now.
  app_.run(2.3);
  EXPECT_TRUE(Box());
  app_.run(0.4);
  EXPECT_FALSE(Box());
  // Closing by itself is no answer: neither the reactions nor what follows them may run.
  EXPECT_EQ(Said(), "");
}

TEST_F(Messages, TheGameAsksBeforeItEnds) {
  Cantrels::SceneManager::Instance()->QuitGame();
  app_.run(0.5);
  Press("No");
  EXPECT_TRUE(IsPlaying());
  EXPECT_FALSE(Box());
}

TEST_F(Messages, AnInvitationStaysUntilItsReactionClosesIt) {
  // The invitation is opened as a scene on the screen stack and not as a box of the view stack, so
  // it is looked up there by its name.
  LoadScene("ScenesManager");
  app_.run(0.5);
  const auto scenes = Cantrels::SceneManager::Instance();
  int pressed = 0;
  scenes->OpenPopup(Scenes::MessageInviteFriends, MessageBoxDataModel("Wait for them?", [&] {
                      // Only the second call closes the scene. The first press therefore shows
                      // that this one, unlike the boxes above, doesn't go away just because it was
                      // answered.
                      if (++pressed == 2) scenes->CloseScene();
                    }));
  app_.run(1);
  const SSSceneManager& stack = *SSSceneManager::Instance();
  const SceneObject& box = stack.GetRoot("MessageInviteFriends")->object();
  EXPECT_EQ(box.FindBelow("Text")->Get<Label>()->Text(), "Wait for them?");
  box.FindBelow("Ok")->Get<Button>()->Click();
  app_.run(1);
  EXPECT_EQ(pressed, 1);
  EXPECT_TRUE(stack.IsSceneActive("MessageInviteFriends"));
  KeyDown("Escape");
  app_.run(1);
  EXPECT_FALSE(stack.IsSceneActive("MessageInviteFriends"));
}
