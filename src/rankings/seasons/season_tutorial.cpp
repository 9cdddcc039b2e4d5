/*
 * Runs a lesson in two steps over the ranking screen: it lights up given controls, points a hand
 * at the first and closes when one of their buttons is pressed. The step is read from the
 * preferences, and OnSet moves it on as soon as a lesson is shown. Handlers are found through
 * lit_, so they have to be removed before that list is cleared. Closing by other means is allowed
 * only after a few seconds or once the rules were opened.
 */
#include "rankings/seasons/season_tutorial.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(BattleRankingTutorial) {
  using Tutorial = BattleRankingTutorial;
  base<SVView>();
  field("holes", &Tutorial::holes).Required();
  field("handObj", &Tutorial::handObj).Required();
  field("gotObj", &Tutorial::gotObj).Required();
  field("words", &Tutorial::words).Required();
  field("introTxt", &Tutorial::introTxt).Required();
  field("congratTxt", &Tutorial::congratTxt).Required();
  field("handTxt", &Tutorial::handTxt).Required();
  method("ClosePopup", &Tutorial::ClosePopup);
  method("RuleClicked", &Tutorial::RuleClicked);
  method("ShowSample", &Tutorial::ShowSample);
}

namespace {

void LogTutorial(const char* event) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event);
}

}  // namespace

void BattleRankingTutorial::OnSet(const Any& data) {
  // Comes before the clear: afterwards the buttons of the last lesson could no longer be found,
  // and their handlers would stay.
  HearPresses(false);
  lit_.clear();
  dontSend_ = okToClose_ = false;
  for (const Ref<SceneObject>& one : {handObj, gotObj, words}) one->SetActive(false);
  const Lit* const lit = data.As<Lit>();
  if (!lit || lit->empty()) return;
  step_ = preferences().GetInt(PREF_BATTLE_TUT);
  if (step_ > 1) return;
  // The second lesson lights exactly two controls. Stopping here leaves the saved step alone, so
  // it can be tried again.
  if (step_ == 1 && lit->size() != 2) return LogError("not enough data");
  lit_ = *lit;
  introTxt->object().SetActive(step_ == 0);
  congratTxt->object().SetActive(step_ == 1);
  handTxt->object().SetActive(step_ == 1);
  congratTxt->SetText(Localization::Get("920"));
  handTxt->SetText(Localization::Get("919"));
  LogTutorial(step_ == 0 ? "battleranking_tut_1_show" : "battleranking_tut_2a_show");
  // Saved on showing, not on closing, so a lesson broken off does not return. step_ keeps the old
  // number for the rest of this one.
  preferences().SetInt(PREF_BATTLE_TUT, step_ + 1);
  preferences().Save();
  HearPresses(true);
  Light();
}

// Again, after the rules were read.
void BattleRankingTutorial::OnEnabled() {
  SVView::OnEnabled();
  HearPresses(true);
}

void BattleRankingTutorial::OnAfterShow() {
  constexpr double kClosableAfter = 3;  // seconds
  SVView::OnAfterShow();
  // The ways out are already there if the rules were opened, so no timer is needed.
  if (gotObj->IsActive()) return;
  CallLater(kClosableAfter, [this] { AllowToClose(); }, {.owner = this});
}

void BattleRankingTutorial::AllowToClose() {
  okToClose_ = true;
  gotObj->SetActive(true);
}

// ---- What is lit

// Each hole has a part of the screen's height for itself.
void BattleRankingTutorial::Light() {
  constexpr Vec2 kMargin{16, 16};
  const Rect all = RectOf(object()).Local();
  const auto placeOf = [this](const Ref<UiRect>& control) {
    const Vec3 world = object().GetInParents<Canvas>()->ShownBy()->ToWorld(ScreenCentreOf(*control));
    return object().ToLocal(world).XY();
  };
  Lit lit;
  for (const Ref<UiRect>& one : lit_) {
    if (one) lit.push_back(one);
  }
  if (lit.empty()) return;
  // Taken before the sort, because the hand points at the first control given, not at the highest.
  const Ref<UiRect> main = lit[0];
  // From top to bottom, as the loop hands out the height downwards.
  std::ranges::sort(lit, std::greater(), [&](const Ref<UiRect>& one) { return placeOf(one).y; });
  float ceiling = all.height, top = 0, foot = 0;
  for (size_t i = 0; i < holes.size(); ++i) {
    const bool isLast = i + 1 >= std::min(lit.size(), holes.size());
    holes[i]->object().SetActive(i < lit.size());
    if (i >= lit.size()) continue;
    const float y = placeOf(lit[i]).y - all.y, half = (lit[i]->Height() + kMargin.y) / 2;
    // On a height of 1000, controls centred at 700 and 300 with a half of 50 get the strips 650 to
    // 1000 and 0 to 650. The last one reaches down to 0, so no part of the height is left without
    // a hole.
    const float floor = isLast ? 0 : y - half;
    RectOf(holes[i]->object()).SetOffsets({0, floor}, {0, ceiling - all.height});
    holes[i]->Open(ScreenCentreOf(*lit[i]), lit[i]->Size() + kMargin);
    if (i == 0) top = y + half;
    foot = y - half;
    ceiling = floor;
  }
  constexpr float kGap = 24, kLowest = 136, kSwing = 20, kSwingTime = 0.35f;
  words->SetActive(true);
  ForceLayout(*words);
  UiRect &text = RectOf(*words), &ways = RectOf(*gotObj);
  // The words go where there is more room: below if the space under the lowest control exceeds
  // that over the highest, otherwise above.
  const bool isBelow = foot > all.height - top;
  // The ways out stand low or, where something lit is in their way, between the words and what is lit.
  const bool isFootFree = std::ranges::none_of(lit, [&](const Ref<UiRect>& one) {
    // Two boxes overlap when their centres are closer than half the sum of their heights.
    const float distance = std::abs(placeOf(one).y - all.y - (kLowest + ways.Height() / 2));
    return distance < (one->Height() + ways.Height()) / 2;
  });
  ways.position.y = isFootFree ? kLowest : top + kGap;
  const float above = isFootFree ? top : ways.position.y + ways.Height();
  // Below, the words hang from their upper edge; above, they stand on their lower one. Either way
  // they grow away from what is lit.
  text.pivot.y = isBelow ? 1 : 0;
  text.position.y = (isBelow ? foot - kGap : above + kGap) - all.height / 2;

  handObj->SetActive(true);
  // An earlier swing would go on moving the hand away from its new place.
  KillTweens(*handObj);
  const Vec2 place = placeOf(main);
  handObj->SetLocalPosition({place.x, place.y});
  TweenLocalY(*handObj, kSwing, kSwingTime).SetRelative().SetLoops(-1, Loop::BackAndForth);
}

// They act by themselves; that ends the lesson.
Button* BattleRankingTutorial::MainButton() const {
  // Null when nothing is lit or the control is gone; HearPresses then passes over it.
  return lit_.empty() || !lit_[0] ? nullptr : lit_[0]->object().GetInChildren<Button>(true);
}

void BattleRankingTutorial::HearPresses(bool isOn) {
  Button* const other = lit_.size() > 1 && lit_[1] ? lit_[1]->object().GetInChildren<Button>(true) : nullptr;
  for (const auto& [button, handler] : {std::pair(MainButton(), &BattleRankingTutorial::OnLitClicked),
                                        std::pair(other, &BattleRankingTutorial::OnOtherClicked)}) {
    if (!button) continue;
    // Removing first keeps one handler per button, although both OnSet and OnEnabled switch them
    // on.
    button->clicked.Remove(this, handler);
    if (isOn) button->clicked.Add(this, handler);
  }
}

void BattleRankingTutorial::OnLitClicked() {
  LogTutorial(step_ == 0 ? "battleranking_tut_1_click" : "battleranking_tut_2a_click");
  // Must be set before OnClose, which reads it to decide whether to announce the end.
  dontSend_ = step_ == 1;  // the way to an account goes on by itself
  OnClose();
}
void BattleRankingTutorial::OnOtherClicked() {
  OnClose();
}

// ---- Its end

void BattleRankingTutorial::ClosePopup() {
  if (okToClose_) OnClose();
}

void BattleRankingTutorial::OnClose() {
  HearPresses(false);
  lit_.clear();
  KillTweens(*handObj);
  // Announced only for a lesson that is on screen and was not ended by the main button of the
  // second step.
  if (IsShown() && !dontSend_) MessageBus::Announce(Message(MessageBusType::CloseBattleRankingTut));
  SVView::OnClose();
}

void BattleRankingTutorial::RuleClicked() {
  LogTutorial("battleranking_info_click");
  // Whoever opens the rules need not wait out the timer.
  AllowToClose();
  SV_Root::Instance()->LoadPopup("BattleRankingSeasonRulePopup");
}

void BattleRankingTutorial::ShowSample() {
  // Back to step 0, as the single control lit here would not do for the second lesson.
  preferences().SetInt(PREF_BATTLE_TUT, 0);
  OnSet(Lit{RectOf(*gotObj)});
  AllowToClose();
}
