/*
 * Puts two copies of a profile side by side and hands the player's decision to the callback that
 * came with them. OnSet stores the choice and ShowCopies lays out the cards. Each way out passes
 * through Tell, which empties the callback as it uses it, so exactly one answer can go out.
 * Joining first plays a short animation and answers at its end; until then the other buttons are
 * held off by isJoining_.
 */
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_rect.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/profile_neighbours.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// The figures of one copy of a profile.
class CopyCard : public Component {
 public:
  Ref<TextOrv> title, level, stars, crowns, diamonds;

  void Show(const std::string& name, const AccountChoice::Copy& copy) {
    title->SetPlainText(name);
    level->SetText(FillText("198", "-", std::to_string(copy.level)));
    stars->SetPlainText(std::to_string(copy.stars));
    crowns->SetPlainText(std::to_string(copy.crowns));
    diamonds->SetPlainText(std::to_string(copy.diamonds));
  }
};

DESCRIBE(CopyCard) {
  field("title", &CopyCard::title).Required();
  field("level", &CopyCard::level).Required();
  field("stars", &CopyCard::stars).Required();
  field("crowns", &CopyCard::crowns).Required();
  field("diamonds", &CopyCard::diamonds).Required();
}

// A guest has played here, and their account has progress, too: one question, asked once.
class NewConflictDataPopup : public SVView {
 public:
  Ref<CopyCard> here, there;
  Ref<CanvasGroup> buttons;

  void OnSet(const Any& data) override;
  void OnKeyBack() override { Answer(AccountChoice::Answer::Neither); }
  void OnClose() override;
  void OnTogether();
  void OnApart() { Answer(AccountChoice::Answer::Apart); }
  void ShowSample();
  void ShowSampleLong();
  void ShowSampleTogether();

 private:
  void ShowCopies();
  Routine PutTogether();
  void Answer(AccountChoice::Answer answer);
  void Tell(AccountChoice::Answer answer);

  // Carries the figures of both copies and of their union, and the callback; after the first
  // answer the callback is empty.
  AccountChoice choice_;
  // True from the tap on joining until ShowCopies lays the cards out anew.
  bool isJoining_ = false;
  float apart_ = 0;  // where the second card stands
};

DESCRIBE(NewConflictDataPopup) {
  base<SVView>();
  field("here", &NewConflictDataPopup::here).Required();
  field("there", &NewConflictDataPopup::there).Required();
  field("buttons", &NewConflictDataPopup::buttons).Required();
  method("OnTogether", &NewConflictDataPopup::OnTogether);
  method("OnApart", &NewConflictDataPopup::OnApart);
  method("OnKeyBack", &NewConflictDataPopup::OnKeyBack);
  method("ShowSample", &NewConflictDataPopup::ShowSample);
  method("ShowSampleLong", &NewConflictDataPopup::ShowSampleLong);
  method("ShowSampleTogether", &NewConflictDataPopup::ShowSampleTogether);
}

void NewConflictDataPopup::OnSet(const Any& data) {
  // Without a choice in the data an empty one is shown, and Tell then has nobody to call.
  choice_ = data.Or(AccountChoice());
  ShowCopies();
}

void NewConflictDataPopup::ShowCopies() {
  // Read only while still 0, because PutTogether moves the card to 0 and the laid-out place would
  // be lost for the next showing.
  if (apart_ == 0) apart_ = RectOf(there->object()).position.x;
  isJoining_ = false;
  buttons->alpha = 1;
  for (const Ref<CopyCard>& card : {here, there}) {
    card->object().SetActive(true);
    // The first card mirrors the second: with apart_ at 200 they stand at -200 and 200.
    RectOf(card->object()).position.x = card == there ? apart_ : -apart_;
  }
  here->Show(Localization::Get("PlayedHere"), choice_.here);
  there->Show(choice_.name, choice_.there);
}

void NewConflictDataPopup::OnTogether() {
  // The exchange returns the old value, so a second tap finds true and starts no second animation.
  if (!std::exchange(isJoining_, true)) StartRoutine(PutTogether());
}

// The cards become one, which shows the sums.
Routine NewConflictDataPopup::PutTogether() {
  constexpr float kSlide = 0.35f, kLook = 1.2f;  // seconds
  for (const Ref<CopyCard>& card : {here, there})
    TweenNumber(*card, RectOf(card->object()).position.x, 0, kSlide,
                [card](float x) { RectOf(card->object()).position.x = x; });
  // This only makes the buttons invisible; a late tap on them is stopped by isJoining_.
  buttons->alpha = 0;
  co_await Seconds(kSlide);
  // Both cards now lie on the same spot, so one goes and the other takes the joined figures. They
  // come ready in the choice; nothing is added up here.
  here->object().SetActive(false);
  there->Show(choice_.name, choice_.together);
  co_await Seconds(kLook);
  Answer(AccountChoice::Answer::Together);
}

void NewConflictDataPopup::Answer(AccountChoice::Answer answer) {
  // Once joining has begun, back and "apart" do nothing, and only the end of PutTogether gets
  // through.
  if (isJoining_ && answer != AccountChoice::Answer::Together) return;
  // Has to come before OnClose, which would otherwise use up the callback with Neither.
  Tell(answer);
  OnClose();
}
void NewConflictDataPopup::OnClose() {
  // After a real answer this finds no callback and does nothing. A close that doesn't come through
  // Answer counts as Neither, even during the animation.
  Tell(AccountChoice::Answer::Neither);  // who goes without an answer has changed nothing
  SVView::OnClose();
}
void NewConflictDataPopup::Tell(AccountChoice::Answer answer) {
  // The callback is taken out before it is called, so if it closes the popup itself, no second
  // answer follows.
  if (const auto choose = std::exchange(choice_.choose, {})) choose(answer);
}

void NewConflictDataPopup::ShowSample() {
  // The last braces leave the callback empty, so a sample can be answered without touching an
  // account.
  choice_ = {"Clara", {4, 21, 6, 35}, {12, 96, 40, 210}, {13, 108, 43, 245}, {}};
  ShowCopies();
}
void NewConflictDataPopup::ShowSampleLong() {
  choice_ = {"Maximiliane von Hohenstein-Waldenburg",
             {99, 1234567, 2345678, 3456789},
             {99, 7654321, 8765432, 9876543},
             {99, 8888888, 9999999, 9999999},
             {}};
  ShowCopies();
}
void NewConflictDataPopup::ShowSampleTogether() {
  // Also resets isJoining_, without which OnTogether would do nothing on a second run.
  ShowSample();
  OnTogether();
}
