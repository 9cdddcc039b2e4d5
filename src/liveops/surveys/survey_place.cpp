// Where the makers ask their questions on a screen: home, and a new player's choice of the first song.

#include "actions/home_questions.h"
#include "audio/play_song_preview_manager.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "liveops/surveys/in_app_survey.h"
#include "liveops/surveys/in_app_survey_event_tracking.h"
#include "liveops/surveys/survey_controller.h"
#include "liveops/visit/popup_session_controller.h"
#include "missions/quest_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

// An empty place, into which the survey about the player is loaded when it begins. At home it also brings a
// described survey, once in a visit, after a popup that the player has closed.
class SurveyPlace : public Component {
 public:
  bool isHome = false;

  // One slot for the whole run, filled by whichever place was enabled last.
  static Ref<SurveyPlace>& Present() {
    struct Place {
      Ref<SurveyPlace> present;
    };
    return PerRun<Place>().present;
  }

  bool Begin();  // false: there is nothing to ask
  bool IsTaken() const { return isTaken_; }
  void PassQuestion();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Load(const char* name);
  void OnWelcomed(Message&) { Load("templates/surveys/InAppSurvey"); }
  void OnDone(Message& message);
  void OnPopupClosed(Message& message);
  Routine AskAfterPopup();

  bool isTaken_ = false;
  RoutineHandle asking_;
};

DESCRIBE(SurveyPlace) {
  field("isHome", &SurveyPlace::isHome);
}

namespace {

constexpr double kAfterPopup = 0.25;  // seconds

// All three must hold: the survey is not marked as done, a grown-up plays, and the experiment
// gives an option. Option 0 counts as taking part; a negative number keeps the survey away.
bool IsPlayerToBeAsked() {
  return preferences().GetInt(PreferenceKey::kIsSurveyDone) == 0 && whoPlays().IsGrownUp() &&
         AbtestController::Instance()->GetOptionAb(ABName::AB_DEMOGRAPHIC2) >= 0;
}

bool IsSurveyOpen() {
  return SurveyPlace::Present() && SurveyPlace::Present()->IsTaken();
}

// Yes while the survey is open, and before that as long as the visit may still bring it, which
// needs a finished tutorial and a visit that still looks with its turn unused. For a player within
// the tutorial it is therefore yes only once the survey is open.
bool IsSurveyComing() {
  if (!IsPlayerToBeAsked()) return false;
  return IsSurveyOpen() || (PlayerDataService::Instance()->isTutorialDone() && MayVisitBringMore());
}

// Home reaches the survey through these hooks. Where no place is present beginSurvey answers
// false, and the visit goes on to the next thing it could bring.
[[maybe_unused]] const bool surveysAnswer = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByHome().isSurveyComing = IsSurveyComing;
  AskedByHome().isSurveyOpen = IsSurveyOpen;
  AskedByHome().beginSurvey = [] { return SurveyPlace::Present() && SurveyPlace::Present()->Begin(); };
  AskedByHome().passSurveyQuestion = [] { SurveyPlace::Present()->PassQuestion(); };
  AskedByHome().checkShowSurvey = [] { SurveyController::CheckShowSurvey(); };
});

}  // namespace

void SurveyPlace::OnEnabled() {
  Present() = *this;
  MessageBus::Hear(MessageBusType::DoneWelcomeInappSurvey, this, &SurveyPlace::OnWelcomed);
  MessageBus::Hear(MessageBusType::DoneInappSurvey, this, &SurveyPlace::OnDone);
  if (isHome) MessageBus::Hear(MessageBusType::OnPopupClose, this, &SurveyPlace::OnPopupClosed);
}

void SurveyPlace::OnDisabled() {
  // Cleared as well for a template that is still loading: its callback in Load sees the flag and
  // makes nothing.
  isTaken_ = false;
  for (SceneObject* const part : object().children()) Destroy(*part);
}

bool SurveyPlace::Begin() {
  if (isTaken_) return false;
  if (!IsPlayerToBeAsked()) {
    preferences().Delete(InAppSurvey::SHOWN_WELCOME);  // of an experiment that has ended
    return false;
  }
  const InAppSurveyWrapData survey = InAppSurveyWrapData::Load();
  // A survey without questions is set as done at once, and the caller hears that nothing was
  // begun.
  if (survey.listGroupOfQuestion.empty()) {
    InAppSurvey::SetDone();
    return false;
  }
  for (const InAppSurveyGroupQuestion& page : survey.listGroupOfQuestion) {
    for (const InAppSurveyData& question : page.listQuestions) {
      for (const InAppSurveyAnswerData& answer : question.answers) LoadWebImage::PreloadImage(answer.extra);
    }
  }
  // Must be set before Load, whose callback drops the template when the place is not taken.
  isTaken_ = true;
  PlaySongPreviewManager::Instance()->BeSilent();  // the screen begins its music afterwards
  const bool isNew = !PlayerDataService::Instance()->isTutorialDone();
  if (isNew) InAppSurveyEventTracking::LogFNWelcome();
  // A new player, or one who has the welcome behind them, gets the questions directly. The others
  // get the welcome first, and its DoneWelcomeInappSurvey message then loads the questions through
  // OnWelcomed.
  const bool isGreeted = isNew || preferences().Has(InAppSurvey::SHOWN_WELCOME);
  Load(isGreeted ? "templates/surveys/InAppSurvey" : "templates/surveys/WelcomeSurvey");
  return true;
}

void SurveyPlace::Load(const char* name) {
  const auto show = [this](Ref<Template> loaded) {
    // The survey may have ended, or the place may have been disabled, while the template was
    // loading.
    if (!isTaken_) return;
    SceneObject& made = Instantiate(*loaded, &object());
    made.SetSiblingIndex(0);  // the welcome fades over it
  };
  LoadResourceLater<Template>(name, show, *this);
}

// What waited for it may go on, as after a popup.
void SurveyPlace::OnDone(Message&) {
  // Taking the flag and clearing it in one step lets a repeated message, or one that comes to a
  // place that has begun nothing, pass without a second OnPopupClose.
  if (!std::exchange(isTaken_, false)) return;
  for (SceneObject* const part : object().children()) Destroy(*part);
  if (isHome) MessageBus::Announce(Message(MessageBusType::OnPopupClose));
}

// Does nothing while no InAppSurvey lies under this place, as when its template is still loading.
void SurveyPlace::PassQuestion() {
  if (InAppSurvey* const survey = object().GetInChildren<InAppSurvey>()) survey->Skip();
}

void SurveyPlace::OnPopupClosed(Message&) {
  // Popups that close shortly after one another restart the wait, so that at most one routine
  // asks.
  StopRoutine(asking_);
  if (!QuestManager::Instance()->HasNews()) asking_ = StartRoutine(AskAfterPopup());
}

Routine SurveyPlace::AskAfterPopup() {
  co_await Seconds(kAfterPopup);
  // TakesTurn has to stay last, because asking it uses up the visit's turn. When home is busy or
  // no survey is due, the chain stops before it and the turn is left for something else.
  if (IsHomeFree() && IsVisitQuietOver() && !SurveyController::FindDue().empty() && TakesTurn())
    SurveyController::CheckShowSurvey();
}
