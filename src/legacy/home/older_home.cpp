/*
 * Runs the tabs and overlays of a home and leaves the slides themselves to hooks in its
 * subclasses. An overlay goes up through Open and Rise and down through Back and Sink; both
 * routines load with Bring into coming_, wait for slides with ComeToRest and let TakePlace turn
 * coming_ into objTmp. waitAnim is raised before a move and cleared by EndMove, and overlay
 * requests that meet it are dropped. PutInOrder cuts a move short and puts the tab back at rest.
 */
#include "legacy/home/older_home.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "cards/discount_songs_service.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/song_level_ranking.h"
#include "services/remote_source.h"
#include "session/run_result.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(OlderHome) {
  base<SSController>();
  field("listSceneSwich", &OlderHome::listSceneSwich);
  field("stateSwichctrTmp", &OlderHome::stateSwichctrTmp).Required();
  field("root", &OlderHome::root).Required();
  field("btnTop", &OlderHome::btnTop);
  method("OpenSettingTab", &OlderHome::OpenSettingTab);
  method("OpenLeaderBoard", &OlderHome::OpenLeaderBoard);
  method("OpenChallenge", &OlderHome::OpenChallenge);
  method("OpenOnlineMenu", &OlderHome::OpenOnlineMenu);
  method("OpenDailyQuest", &OlderHome::OpenDailyQuest);
}

// On an overlay, which is made apart from its home.
class OlderHomeButton : public Component {
 public:
  void Back() { OlderHome::Instance()->Back(); }
  void OpenBattles() { OlderHome::Instance()->OpenOnlineMenu(); }
};
DESCRIBE(OlderHomeButton) {
  method("Back", &OlderHomeButton::Back);
  method("OpenBattles", &OlderHomeButton::OpenBattles);
}

namespace {

struct PresentOlderHome {
  Ref<OlderHome> home;
};

constexpr const char* kLesson = PreferenceKey::kPremiumSongLesson;
// The stored value is -1 while unset, 2 while waiting, 1 when the lesson is due, and 0 when a song
// was bought during the wait.
constexpr int kLessonWaits = 2;

// What the slides' shared state says is open.
MergeSceneType OpenNow() {
  return StateSwichAnimControl::currentSceneSwitchActive();
}
void NoteOpen(MergeSceneType type) {
  StateSwichAnimControl::SetCurrentSceneSwitchActive(type);
}

// This needs the overlays to stay in one unbroken run of the enum, from SETTING to CHALLENGE. Lead
// tests ONLINE separately.
bool IsOverlay(MergeSceneType type) {
  return type >= MergeSceneType::SETTING && type <= MergeSceneType::CHALLENGE;
}

// Where this is false, Rise loads nothing and undoes what Open has changed. On SHOP, for example,
// only the level ranking can rise; settings and challenges need SOCIAL.
bool HasOverlay(MergeSceneType tab, MergeSceneType overlay) {
  const bool isSocial = tab == MergeSceneType::SOCIAL;
  switch (overlay) {
    case MergeSceneType::LVRANKING: return true;
    case MergeSceneType::LEADERBOARD:
    case MergeSceneType::ONLINE: return isSocial || tab == MergeSceneType::SONGLIST;
    default: return isSocial;
  }
}

}  // namespace

Ref<OlderHome>& OlderHome::Instance() {
  return PerRun<PresentOlderHome>().home;
}

// ---- Its life

void OlderHome::OnCreated() {
  SSController::OnCreated();
  Instance() = this;
  GameConfigModel& config = *ConfigManager::Instance()->configs;
  if (config.USING_CODE_ONOFF_MULTI_TOUCH) SetMultiTouch(false);
  // The older homes' own settings, as they can be tried from afar.
  const auto& remote = remoteSource().ActiveValues();
  if (const std::string* const own = remote ? remote->Find("olderHomes") : nullptr)
    ReadJsonText(*own, config);
  ABTestManager::Instance()->ABThemes();
}

void OlderHome::OnFirstFrame() {
  SSController::OnFirstFrame();
  // Who has bought no song yet is going to be shown how.
  const auto& bought = Profile().song_buy;
  // A value that is already stored is kept, so a later start doesn't set the wait again.
  if (preferences().GetInt(kLesson, -1) == -1 && bought.empty()) preferences().SetInt(kLesson, kLessonWaits);
}

// The home isn't there while a song is played: it asks as it comes back.
void OlderHome::PrepareLesson() {
  if (!LastRun() || preferences().GetInt(kLesson, -1) != kLessonWaits) return;
  const auto config = ConfigManager::Instance();
  PlayerDataService& player = *PlayerDataService::Instance();
  // Both limits are inclusive. If level 3 were needed and the cheapest song cost 50 rubies, level
  // 3 with 50 would be due, while 49 would leave the value at 2 for the next return.
  const bool isDue = Profile().Level() >= config->configs->levelShowOnboarding &&
                     player.GetRuby() >= config->configSongData()->GetMinimumPriceSong();
  if (!Profile().song_buy.empty()) {
    preferences().SetInt(kLesson, 0);
  } else if (isDue) {
    preferences().SetInt(kLesson, 1);
  }
}

void OlderHome::OnEnabled() {
  SSController::OnEnabled();
  PrepareLesson();
  MessageBus::Hear(MessageBusType::MenuBtnLeaderBoardClick, this, &OlderHome::OnLeaderBoardClick);
  MessageBus::Hear(MessageBusType::LevelRankingClick, this, &OlderHome::OpenLlRanking);
  MessageBus::Hear(MessageBusType::ProfileSettingClose, this, &OlderHome::OnSettingClose);
  if (IsStarted) PutInOrder();  // a song may have begun in the middle of a slide
}

void OlderHome::OnSet(const Any& data) {
  SSController::OnSet(data);
  StateSwichAnimControl::Instance() = stateSwichctrTmp;
  LevelRankingService::Instance()->Begin();
  DiscountSongsService::Instance()->Begin();  // before its lists show prices
}

void OlderHome::OnShow() {
  SSController::OnShow();
  AskedByNavigation().closeSplash();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
}

void OlderHome::OnFocus(bool isFocus) {
  SSController::OnFocus(isFocus);
  if (isFocus) ShowBars();
}

void OlderHome::ShowBars() {
  // An earlier call may still be waiting for the menu; stopping it leaves a single routine that
  // sets the bars.
  StopRoutine(menu_);
  menu_ = StartRoutine(ShowMenu());
}
Routine OlderHome::ShowMenu() {
  const auto isThere = [] { return bool(Cantrels::SceneManager::Instance()->mainMenu); };
  co_await Until(isThere);
  co_await NextFrame();  // its buttons are in their places
  const auto scenes = Cantrels::SceneManager::Instance();
  // Read after the waits, so an overlay that began in the meantime still hides the bars.
  scenes->SetMenuState(objTmp || waitAnim ? MainMenuState::HideAll : MainMenuState::ShowAll);
  scenes->SetMenuBtn(currentTab);
}

// ---- Tabs

MergeSceneType OlderHome::GetBackScene() const {
  // SHOP is the lower limit, so going back from SHOP gives SHOP again.
  return std::max(MergeSceneType(int(currentTab) - 1), MergeSceneType::SHOP);
}

ObjecSceneType* OlderHome::GetTabByType(MergeSceneType type) const {
  const auto found = std::ranges::find(listSceneSwich, type, [](const auto& tab) { return tab->type; });
  return found == listSceneSwich.end() ? nullptr : found->Get();
}

void OlderHome::Lead(MergeSceneType type, const Any& data) {
  // Tabs are tried first, so a type that this home keeps as a tab doesn't rise as an overlay. What
  // is neither leads to the song list.
  if (GetTabByType(type)) return OpenTab(type, data);
  const bool rises = IsOverlay(type) || type == MergeSceneType::ONLINE;
  rises ? Open(type, data) : OpenTab(MergeSceneType::SONGLIST);
}

void OlderHome::PutInOrder() {
  // The routine has to stop first, or it could go on with overlays that are destroyed below. The
  // loop walks a copy, as destroying may change the list of children.
  StopRoutine(moving_);
  for (SceneObject* const overlay : std::vector(root->children().begin(), root->children().end()))
    Destroy(*overlay);
  objTmp = coming_ = nullptr;
  waitAnim = false;
  stateSwichctrTmp->docRunning = stateSwichctrTmp->ngangRunning = false;
  stateSwichctrTmp->activeInScene = true;
  NoteOpen(currentTab);
  if (btnTop) btnTop->SetActive(true);
  PlaceTabs();
}

// ---- Overlays

void OlderHome::Open(MergeSceneType overlay, Any data, bool atOnce) {
  // Online is the one overlay that may rise over another, and only over the challenges. Other
  // requests made while an overlay is open are dropped.
  const bool replaces = objTmp && overlay == MergeSceneType::ONLINE && OpenNow() == MergeSceneType::CHALLENGE;
  if (IsBusy() || (objTmp && !replaces)) return;
  // Raised before the routine starts, so a second request in the same frame is refused by IsBusy.
  waitAnim = true;
  stateSwichctrTmp->activeInScene = false;
  NoteOpen(overlay);
  if (btnTop) btnTop->SetActive(false);
  moving_ = StartRoutine(Rise(overlay, std::move(data), atOnce));
}

Routine OlderHome::Rise(MergeSceneType overlay, Any data, bool atOnce) {
  constexpr double kNothingComes = 0.4;  // seconds
  const bool hasPlace = objTmp || atOnce || HasOverlay(currentTab, overlay);
  if (hasPlace) co_await Bring(overlay, std::move(data));
  // Nothing has come, either because the tab has no such overlay or because its template is
  // missing. After 0.4 seconds the noted type and the top button return to what they were; an open
  // overlay can only be the challenges here, since Open lets nothing else be replaced.
  if (!coming_) {
    co_await Seconds(kNothingComes);
    NoteOpen(objTmp ? MergeSceneType::CHALLENGE : currentTab);
    if (btnTop) btnTop->SetActive(!objTmp);
    co_return EndMove();
  }
  Cantrels::SceneManager::Instance()->SetMenuState(MainMenuState::HideAll);
  objTmp ? Slide(*objTmp, false) : SlideTab(false);
  // With atOnce the old one is still sinking while the new one rises, and the wait below covers
  // both.
  if (!atOnce) co_await ComeToRest();
  Slide(*coming_, true);
  co_await ComeToRest();
  TakePlace();
  EndMove();
}

void OlderHome::Back() {
  if (IsBusy() || !objTmp) return;
  waitAnim = true;
  stateSwichctrTmp->activeInScene = false;
  moving_ = StartRoutine(Sink());
}

Routine OlderHome::Sink() {
  // Worked out before NoteOpen below changes the state it reads. The challenges were destroyed
  // when online took their place, so they are loaded again to return to. If that fails, coming_
  // stays empty and the tab comes up instead.
  const bool wasOverChallenges = OpenNow() == MergeSceneType::ONLINE &&
                                 StateSwichAnimControl::beforeSceneSwichAvtive() == MergeSceneType::CHALLENGE;
  const Any nothing;
  if (wasOverChallenges) co_await Bring(MergeSceneType::CHALLENGE, nothing);
  Slide(*objTmp, false);
  co_await ComeToRest();
  NoteOpen(coming_ ? MergeSceneType::CHALLENGE : currentTab);
  if (coming_) {
    Slide(*coming_, true);
  } else {
    Cantrels::SceneManager::Instance()->SetMenuState(MainMenuState::ShowAll);
    SlideTab(true);
  }
  co_await ComeToRest();
  TakePlace();
  if (btnTop) btnTop->SetActive(!objTmp);
  EndMove();
}

// Makes it, out of view.
Routine OlderHome::Bring(MergeSceneType overlay, Any data) {
  // The optional tells "no answer yet" from "answered, but nothing found". It is shared with the
  // callback, so it outlives this routine if PutInOrder stops it during loading.
  const auto loaded = std::make_shared<std::optional<Ref<Template>>>();
  LoadResourceLater<Template>(
      PathOf(overlay), [loaded](Ref<Template> found) { *loaded = found; }, *this);
  const auto hasAnswer = [loaded] { return loaded->has_value(); };
  co_await Until(hasAnswer);
  if (!**loaded) co_return LogError("There is no " + std::string(PathOf(overlay)));
  coming_ = Make(***loaded, overlay);
  const SongRow song = data.Or(SongRow());
  if (auto* const board = coming_->GetInChildren<SongLevelRanking>(true); board && song) board->OnSet(song);
}

// The next step begins when all of this one has arrived, however long that takes.
Routine OlderHome::ComeToRest() {
  const auto isAtRest = [this] { return !IsSliding(); };
  co_await NextFrame();
  co_await Until(isAtRest);
}

void OlderHome::TakePlace() {
  if (objTmp) {
    LogInfo("Destroy: " + objTmp->name());
    Destroy(*objTmp);
  }
  // When nothing is coming, as after an ordinary Back, this leaves objTmp empty, which means that
  // no overlay is open.
  objTmp = std::exchange(coming_, {});
}

void OlderHome::EndMove() {
  waitAnim = false;
  stateSwichctrTmp->activeInScene = true;
  Cantrels::SceneManager::Instance()->SetMenuState(objTmp ? MainMenuState::HideAll : MainMenuState::ShowAll);
}

void OlderHome::OnSettingClose(Message&) {
  // The message may arrive while something else is open, which must not be closed by it.
  if (OpenNow() == MergeSceneType::SETTING) Back();
}

void OlderHome::OpenDailyQuest() {
  AnalyticsHelper::Instance().LogNormalAnalytic("dailyquest_icon_click");
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyAchivement);
}

// ---- The back key

void OlderHome::OnKeyBack() {
  if (Cantrels::SceneManager::Instance()->IsWaiting() || IsBusy()) return;
  objTmp ? Back() : LeaveTab();
}

void OlderHome::AskToQuit() {
  Cantrels::SceneManager::Instance()->QuitGame();
  AnalyticsHelper::Instance().LogNormalAnalytic("ExitGame_Popup_Show");
}
