/*
 * Decides when the player is asked to rate the game, and runs the popup that asks. Two preferences
 * carry the state between runs: the last answer, and the number of started songs from which to ask
 * again. The checks read them, and the popup's buttons write them before it closes. No answer yet
 * or LATER leads to the question at home, no answer yet or DISLIKE to the one beside a result, and
 * CLOSED ends the asking for good.
 */
#include "liveops/visit/rating.h"

#include "actions/actions.h"
#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "analytics/small_trackers.h"
#include "analytics/song_starts.h"
#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/files/preferences.h"
#include "home/settings/feedback_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "services/store_review.h"
#include "ui/visual_state/visual_state.h"

using Orvane::Cantrels::FeedbackDataModel;
using Orvane::Cantrels::FeedbackPopupController;
using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr const char *kRatingState = "rating", *kAskAgainAt = "NUMSONGSLATER";
constexpr const char *kLater = "LATER", *kDislike = "DISLIKE", *kClosed = "CLOSED";

int SongsStarted() {
  return CountPreference("CountSongStart", false);
}
const RatingModel& RatingRules() {
  return ConfigManager::Instance()->configsFrb->rating_pop_up;
}
// The gate that all three checks pass first. It depends on the moment: while a view lies on the
// stack the answer is no, and the same preferences can give yes once the stack is empty.
bool MayAskForRating() {
  return whoPlays().IsGrownUp() && !Orvane::ActionSystem::StorePage().empty() &&
         Orvane::Playlist::UI::StackViewController::Instance()->IsEmpty();
}

void AnswerRating(const char* state) {
  // CLOSED is final: a later answer must not bring the question back.
  if (preferences().GetText(kRatingState) == kClosed) return;
  // Counted from now, not from the last asking. With 12 songs started and re_open_after at 5, it
  // is due again once 17 are started.
  preferences().SetInt(kAskAgainAt, SongsStarted() + RatingRules().re_open_after);
  preferences().SetText(kRatingState, state);
  preferences().Save();
}

}  // namespace

bool CheckWillShowRatePopup() {
  constexpr int kKnowsTheGame = 2, kUsually = 6;  // songs
  if (!MayAskForRating()) return false;
  const std::string state = preferences().GetText(kRatingState);
  const int songs = Profile().PlayerSongCount();
  // With no answer the third song is the first that counts, since 2 isn't more than kKnowsTheGame.
  // DISLIKE and CLOSED both give false.
  return state.empty() ? songs > kKnowsTheGame
                       : state == kLater && songs >= preferences().GetInt(kAskAgainAt, kUsually);
}

bool CheckShowRatePopup() {
  constexpr int kUsually = 2;
  if (!MayAskForRating()) return false;
  const std::string state = preferences().GetText(kRatingState);
  // The flag is set whether or not the popup turns out to be due below, so the tooltip is
  // announced a single time, on the first check that finds LATER.
  if (state == kLater && preferences().GetInt("showedTooltip") == 0) {
    preferences().SetInt("showedTooltip", 1);
    MessageBus::Announce(Message(MessageBusType::ShowToolTip));
  }
  // kUsually steps in where LATER stands without a stored number. AnswerRating writes both
  // together, so normally the stored one decides.
  const bool isDue = state.empty()
                         ? SongsStarted() >= RatingRules().fist_show
                         : state == kLater && SongsStarted() >= preferences().GetInt(kAskAgainAt, kUsually);
  if (isDue) SV_Root::Instance()->LoadPopup("RateMessagePopup", {}, true);
  return isDue;
}

bool IsRatingDueAfterResult() {
  if (!MayAskForRating()) return false;
  const std::string state = preferences().GetText(kRatingState);
  const int first = RatingRules().fist_show;
  // LATER gives false here, as that answer is followed up at home. DISLIKE waits for the number
  // that AnswerRating stored.
  return state.empty() ? SongsStarted() >= first
                       : state == kDislike && SongsStarted() >= preferences().GetInt(kAskAgainAt, first);
}

namespace {
// The constant is there for its initialiser, which registers the step. Home then reaches the check
// through the function pointer.
[[maybe_unused]] const bool tellsOfRating = AddStartStep(
    StartStage::TypesDescribed, [] { AskedByHome().isRatingDueAfterResult = IsRatingDueAfterResult; });
}  // namespace

namespace Orvane {

// The game's page in the store.
class RateButton : public Component {
 public:
  std::string url;

  void OnFirstFrame() override { url = ActionSystem::StorePage(); }
  void OpenExternalRatingUI() {
    AnalyticsHelper::Instance().LogNormalAnalytic("rating_click");
    ActionSystem::OpenPageOrStore(url);
  }
};

}  // namespace Orvane
using Orvane::RateButton;
DESCRIBE(RateButton) {
  method("OpenExternalRatingUI", &RateButton::OpenExternalRatingUI);
}

// Asks how the player likes the game. Many stars make the store the first way, few a letter to the makers.
class RateMessagePopup : public SVView {
 public:
  static constexpr int GetMinStar() { return 3; }

  Ref<VisualState> ContentVS;            // 0: the store first, 1: a letter first
  std::vector<Ref<VisualState>> starVS;  // 1: lit
  Ref<Button> RateBtn;
  Ref<SceneObject> feedback;
  Ref<RateButton> rateButton;
  int currentStar = 0;

  void OnSet(const Any&) override {
    // Must come before UpdateStar, which reads whether feedback is active to choose the content.
    feedback->SetActive(FeedbackPopupController::HasReceiver());
    UpdateStar(0);
  }
  void OnStar1() { UpdateStar(1); }
  void OnStar2() { UpdateStar(2); }
  void OnStar3() { UpdateStar(3); }
  void OnStar4() { UpdateStar(4); }
  void OnStar5() { UpdateStar(5); }
  void UpdateStar(int star);

  void OnRateNowClick();
  void OnLaterClick();
  void OnCloseClick();
  void ShowFeedbackPopup();
  void OnKeyBack() override { OnCloseClick(); }

  void ShowSample() {
    OnSet({});
    feedback->SetActive(true);
    UpdateStar(4);
  }
  void ShowSampleFew() {
    ShowSample();
    UpdateStar(2);
  }
  void ShowSampleEmpty() { OnSet({}); }

 private:
  Routine Light(int star);
  RoutineHandle lighting_;
};

DESCRIBE(RateMessagePopup) {
  using Popup = RateMessagePopup;
  base<SVView>();
  field("ContentVS", &Popup::ContentVS).Required();
  field("starVS", &Popup::starVS).Required();
  field("RateBtn", &Popup::RateBtn).Required();
  field("feedback", &Popup::feedback).Required();
  field("RateButton", &Popup::rateButton).Required();
  method("OnStar1", &Popup::OnStar1);
  method("OnStar2", &Popup::OnStar2);
  method("OnStar3", &Popup::OnStar3);
  method("OnStar4", &Popup::OnStar4);
  method("OnStar5", &Popup::OnStar5);
  method("OnRateNowClick", &Popup::OnRateNowClick);
  method("OnLaterClick", &Popup::OnLaterClick);
  method("OnCloseClick", &Popup::OnCloseClick);
  method("ShowFeedbackPopup", &Popup::ShowFeedbackPopup);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleFew", &Popup::ShowSampleFew);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}

void RateMessagePopup::UpdateStar(int star) {
  currentStar = star;
  RateBtn->interactable = star > 0;
  // A letter comes first for 1 or 2 stars, and then just where feedback can be sent. With 2 stars
  // and no receiver the state stays 0, so the player isn't led to a button that is hidden.
  ContentVS->setState(star > 0 && star < GetMinStar() && feedback->IsActive() ? 1 : 0);
  // Without this a slower routine from the last touch would go on lighting stars. After 5 and then
  // quickly 2, it would light the third again.
  StopRoutine(lighting_);
  lighting_ = StartRoutine(Light(star));
}

// One after the other, up to the finger.
Routine RateMessagePopup::Light(int star) {
  constexpr double kBetween = 0.06;
  // Puts out from the last star down to index star, without a pause. With five stars and star at 2
  // these are 4, 3 and 2; 0 and 1 stay as they are.
  for (int i = int(starVS.size()); i-- > star;) starVS[size_t(i)]->SetState(0);
  for (int i = 0; i < star; ++i) {
    // A star that is lit already costs no pause, so going from 2 to 4 starts with the third at
    // once. The popup needs at least as many entries in starVS as the highest star it can be
    // given, which is 5.
    if (starVS[size_t(i)]->state() == 1) continue;
    starVS[size_t(i)]->SetState(1);
    co_await Seconds(kBetween);
  }
}

// The store may ask by itself; else its page does.
void RateMessagePopup::OnRateNowClick() {
  AnalyticsHelper::Instance().LogNormalAnalytic("RateBtnClick", "RateBtnClick", "RateNow");
  // Written before the store answers, so a press on this button ends the asking even when the
  // store reports an error.
  preferences().SetText(kRatingState, kClosed);
  preferences().Save();
  // The popup may be gone by the time the answer comes, so the callback holds its own references
  // and tests each before use. The popup closes after success and after an error alike.
  storeReview().ask([self = Ref(this), page = rateButton](const std::string& error) {
    if (!error.empty()) {
      LogError("The store didn't ask for a rating: " + error);
      if (page) page->OpenExternalRatingUI();
    }
    if (self) self->OnClose();
  });
  ReportRating("submit", {{"score_submit", "like"}});
}

void RateMessagePopup::OnLaterClick() {
  AnalyticsHelper::Instance().LogNormalAnalytic("RateBtnClick", "RateBtnClick", "Later");
  AnswerRating(kLater);
  OnClose();
  ReportRating("submit", {{"score_submit", "dislike"}});
}

void RateMessagePopup::OnCloseClick() {
  // Closing counts as LATER, also by the back key, which leads here. Otherwise the state would
  // stay empty and the popup would be due again at the next check.
  AnswerRating(kLater);
  ReportRating("cancel", {});
  OnClose();
}

void RateMessagePopup::ShowFeedbackPopup() {
  // DISLIKE takes the question away from home: from now on IsRatingDueAfterResult alone can find
  // it due.
  AnswerRating(kDislike);
  OnClose();
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::FeedbackPopup, FeedbackDataModel::OfFeedback());
}
