/*
 * Moves the game from screen to screen, opens popups and keeps the list of those that wait. A
 * request through OpenScene may get another target, is announced, and then reaches ChangeScreen
 * directly, after the menu has loaded, or through ChangeWithMusic and perhaps a short delay. The
 * members trail_, coming_, afterMenu_ and toMainGame_ record how far a change has got, and the
 * failure handlers connected in Initialize put them right when a load fails. Initialize must run
 * before popups are registered to wait, because a stored list replaces the one in memory.
 */
#include "navigation/scene_manager.h"

#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/message_data.h"
#include "navigation/navigation_questions.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/info_prefabs.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE_ENUM(SceneLocationForAnalytics) {
  using enum SceneLocationForAnalytics;
  value("home", home);
  value("discovery", discovery);
  value("result", result);
  value("loading", loading);
  value("gameplay", gameplay);
  value("revive", revive);
  value("setting", setting);
  value("login", login);
  value("leaderboard", leaderboard);
  value("shop", shop);
  value("battle_mode", battle_mode);
  value("profile", profile);
  value("mission", mission);
  value("app_shortcuts", app_shortcuts);
}

NavigationQuestions& AskedByNavigation() {
  return PerRun<NavigationQuestions>();
}

using Orvane::Utils::AnalyticsHelper;

namespace Cantrels {
namespace {

constexpr float kMenuMusicDelay = 3;   // seconds
constexpr float kGoToGameTime = 0.3f;  // while the sound plays
constexpr float kAnimatedChangeTime = 0.12f;
constexpr size_t kTrailLength = 8;
constexpr Scenes kHome = Scenes::MergeSceneUI_3;

// The A/B test picks first, then the navigation's own question gets that result. Data goes along
// by reference, so that a replaced screen can come with data that suits it.
Scenes InPlaceOf(Scenes asked, Any& data) {
  return AskedByNavigation().screenInPlaceOf(ABTestManager::ABScene(asked), data);
}

std::string MenuName() {
  return SceneManager::FileOf(Scenes::MainMenu_OP3);
}

// There are no sounds once the game is closing.
void StopMusic() {
  if (const auto sounds = AudioEffectManager::Instance()) sounds->StopBG(true, false);
}
void PlayMenuMusic() {
  if (const auto sounds = AudioEffectManager::Instance()) sounds->PlayBGwithCache(nullptr, kMenuMusicDelay);
}

// The constant exists for its initialiser, which registers the step before the game starts. The
// answers look up their singletons at each call and fall back to an empty text, false or an empty
// list when there is none.
[[maybe_unused]] const bool tellsMusicOfScreens = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAudio().openScreen = [] {
    const auto scenes = SceneManager::Instance();
    return scenes ? GetName(scenes->CurrentScene()) : std::string();
  };
  AskedByAudio().isFieldOpen = [] {
    const auto scenes = SceneManager::Instance();
    if (!scenes) return false;
    // A field on its way counts as open even before it is the current screen. Once it is there, it
    // counts as long as nothing covers it.
    return scenes->IsFieldComing() ||
           (HoldsField(scenes->CurrentScene()) && !AskedByNavigation().isFieldCovered());
  };
  AskedByAudio().openPopups = [] {
    return SV_Root::IsInstanceValid() ? SV_Root::Instance()->OpenPopups() : std::vector<uint64_t>();
  };
});

}  // namespace

void SceneManager::Initialize() {
  menuStateByScene_ = {{"ResultUI", MainMenuState::ShowTopBar},
                       {"RoomPlayer", MainMenuState::HideAll},
                       {"GamePlayOnline", MainMenuState::HideAll},
                       {"LevelRanking", MainMenuState::HideAll},
                       {"Lobby", MainMenuState::HideAll}};
  // Removing before adding keeps one subscription for each handler, so a second Initialize doesn't
  // make a failed popup count twice.
  const auto listen = [this](auto& event, auto method) {
    event.Remove(this, method);
    event.Add(this, method);
  };
  if (const auto stack = SSSceneManager::Instance()) {
    listen(stack->onSceneFocus, &SceneManager::OnSceneFocus);
    listen(stack->onScreenFailed, &SceneManager::OnScreenFailed);
    listen(stack->onPopupFailed, &SceneManager::OnPopupFailed);
  }
  listen(ConfigManager::Instance()->onPlaceChanged, &SceneManager::OnPlaceChanged);

  if (const auto stored = FileUtilities::LoadFile(CACHE_LISTPOPUP_SHOW)) {
    listPopUpStack = ReadPopupFlow(FileUtilities::DecodeData(*stored));
  } else {
    SavePopupFlow(true);
  }
  // A PopularSongPopup left from the last run is dropped from memory here. The file keeps it until
  // the next save.
  RemovePopupFlowShow(Scenes::PopularSongPopup);
}

// ---- Screens

// Songs are played in one of several files; for the navigation they are all the field.
std::string SceneManager::FileOf(Scenes scene) {
  // The data is needed just for the question and is thrown away. The same replacement as in
  // OpenScene runs here, so a caller may pass the screen it asked for or the one that replaced it.
  Any data;
  const Scenes opened = InPlaceOf(scene, data);
  const NavigationQuestions& asked = AskedByNavigation();
  return HoldsField(opened) ? asked.fileOfField(opened) : asked.fileOfScreen(opened);
}

void SceneManager::OpenScene(Scenes scene, Any data, bool playAnm, bool force, OnLoaded onLoaded) {
  // A newer request wins over a chosen song whose field hasn't been asked for yet.
  // ChangeToMainGame clears this handle before it calls here, or it would stop itself.
  StopRoutine(toMainGame_);
  scene = InPlaceOf(scene, data);
  ScenePopupTracking::StoreCurrentScene(GetName(scene));
  // Whoever still wants to see the present screen is told before it changes.
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::OnChangeScene, scene));
  // A forced change skips the check for the present screen, the way through the menu, and the
  // sounds and delays of ChangeWithMusic. That is how the present screen can be opened anew.
  if (force) return ChangeScreen(scene, std::move(data), std::move(onLoaded));
  if (HoldsField(CurrentScene())) return LoadMenu(scene, std::move(data), std::move(onLoaded));
  ChangeWithMusic(scene, std::move(data), playAnm, std::move(onLoaded));
}

void SceneManager::OpenSceneNormal(Scenes scene, Any data, bool playAnm) {
  // The menu has arrived and is opening its screen, so nothing is pending behind it any more. If
  // this stayed set to a field, IsFieldComing would go on answering true.
  afterMenu_.reset();
  scene = InPlaceOf(scene, data);
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::OnChangeScene, scene));
  ChangeWithMusic(scene, std::move(data), playAnm, {});
}

void SceneManager::ChangeWithMusic(Scenes target, Any data, bool playAnm, OnLoaded onLoaded) {
  // This screen is made of tabs. Data without a tab means SONGLIST; if the screen is already
  // present, the tab is switched and no screen change follows, otherwise the tab becomes the
  // screen's data.
  if (target == Scenes::MergeSceneUI_1) {
    const MergeSceneType tab = data.Or(MergeSceneType::SONGLIST);
    if (target == CurrentScene()) {
      LogInfo("open tab " + std::to_string(int(tab)));
      return AskedByNavigation().openHomeTab(tab);
    }
    data = tab;
  }
  // The second press of one who is in a hurry changes nothing.
  if (target == CurrentScene() || target == coming_) return;
  if (HoldsField(target)) {
    StopMusic();
    if (const auto sounds = AudioEffectManager::Instance()) {
      sounds->PlayGoToGame();
      sounds->PlayBetweenSongs();
    }
    const float wait = CurrentScene() == Scenes::SplashScreen ? 0 : kGoToGameTime;  // a new player has waited
    StartRoutine(ChangeLater(wait, target, std::move(data), std::move(onLoaded)));
  } else {
    if (target != Scenes::IntroScene && target != Scenes::SplashScreen) PlayMenuMusic();
    if (playAnm) {
      onSceneChange(target);
      StartRoutine(ChangeLater(kAnimatedChangeTime, target, std::move(data), std::move(onLoaded)));
    } else {
      ChangeScreen(target, std::move(data), std::move(onLoaded));
    }
  }
  const std::string name = GetName(target);
  const auto has = [&name](const char* part) { return name.find(part) != name.npos; };
  // Song previews may play on across these screens and are reset for others. Parts of names are
  // compared, so "MergeSceneUI" covers MergeSceneUI_1, _2 and _3 alike.
  if (!has("SongList") && !has("MergeSceneUI") && !has("SettingUI")) {
    if (const auto previews = PlaySongPreviewManager::Instance()) previews->Reset();
  }
}

Routine SceneManager::ChangeLater(float seconds, Scenes target, Any data, OnLoaded onLoaded) {
  coming_ = target;
  co_await RealSeconds(seconds);
  // Another change may have begun during the wait. If this one waited for ResultUI and coming_ now
  // says ShopPopup, the newer note must stay.
  if (coming_ == target) coming_.reset();
  ChangeScreen(target, std::move(data), std::move(onLoaded));
}

void SceneManager::ChangeScreen(Scenes target, Any data, OnLoaded onLoaded) {
  // The target becomes the current screen when it is asked for, not when it is loaded;
  // OnScreenFailed takes it back. With eight entries kept, a ninth push drops the oldest.
  trail_.push_back(target);
  if (trail_.size() > kTrailLength) trail_.erase(trail_.begin());
  // Home looks each time at what it has to show, also one that was kept.
  if (target == kHome && data.IsEmpty()) data = ConfigManager::Instance()->CurrentSceneType();
  if (HoldsField(target)) {
    // No question or news from the way lies over the song.
    onLoaded = [then = std::move(onLoaded)](SSController& field) {
      SV_Root::Instance()->CloseAllPopup();
      SV_Root::Instance()->CloseAllView(quillet::sv2::TypeView::OVERLAY);
      if (then) then(field);
    };
  }
  if (const auto stack = SSSceneManager::Instance())
    stack->Screen(FileOf(target), std::move(data), std::move(onLoaded));
  AnalyticsHelper::Instance().LogOpenScene(GetName(target));
  // A forced change gets here without ChangeWithMusic, so the music has to be stopped here too.
  if (HoldsField(target)) StopMusic();
}

void SceneManager::OnScreenFailed(const std::string& name) {
  // Without this reset LoadMenu would refuse each later call, because it takes a set isMenuComing_
  // as a menu still loading.
  if (name == MenuName()) isMenuComing_ = false, afterMenu_.reset();
  // The search runs from the newest entry back and compares files, since a failure reports a file
  // and not a Scenes value. With MergeSceneUI_3, ResultUI, GamePlay in the trail and the field's
  // file failing, GamePlay is removed and ResultUI is current again.
  const auto failed = std::ranges::find(trail_.rbegin(), trail_.rend(), name, FileOf);
  const bool isField = failed != trail_.rend() && HoldsField(*failed);
  // A reverse iterator's base() lies one element further on, so it is advanced first to erase the
  // very entry that was found.
  if (failed != trail_.rend()) trail_.erase(std::next(failed).base());
  const Scenes present = CurrentScene();
  const bool mayStay = !HoldsField(present) && present != Scenes::SplashScreen;
  // If home itself fails, it isn't asked for again, which would repeat the failure without end.
  if (!mayStay && name != FileOf(kHome)) {
    Any data;
    const Scenes home = InPlaceOf(kHome, data);
    return ChangeScreen(home, std::move(data), {});
  }
  // The way to the field had stopped the music, and the player stays on a screen that needs it.
  if (isField) PlayMenuMusic();
}

void SceneManager::LoadMenu(Scenes next, Any data, OnLoaded onLoaded) {
  const auto stack = SSSceneManager::Instance();
  // While a menu is loading, further requests are dropped and the first target stands. The
  // exchange tests and sets the flag in one step.
  if (!stack || std::exchange(isMenuComing_, true)) return;
  afterMenu_ = next;
  const std::string menu = MenuName();
  stack->DestroyScene(menu);  // only a new one opens the next screen
  const auto onActive = [this, onLoaded = std::move(onLoaded)](SSController& controller) {
    isMenuComing_ = false;
    if (onLoaded) onLoaded(controller);
  };
  // The next screen and its data travel inside the menu's own data. The menu then opens that
  // screen, for which OpenSceneNormal is meant.
  stack->LoadMenu2(menu, MainMenu::Data{next, std::move(data)}, onActive);
}

void SceneManager::LoadMenu() {
  if (const auto stack = SSSceneManager::Instance()) stack->LoadMenu(MenuName());
}

void SceneManager::LoadMenuFirst(OnLoaded onActive) {
  if (const auto stack = SSSceneManager::Instance())
    stack->LoadMenu(MenuName(), std::string("first"), std::move(onActive));
}

void SceneManager::SetSmoothChangeToMainGame(Any request) {
  MessageBus::Announce(Message(MessageBusType::OnMergeSceneShowLoading));
  SetSmoothChangeToMainGameRepLay(std::move(request));
}
void SceneManager::SetSmoothChangeToMainGameRepLay(Any request) {
  // Of two quick choices the later one counts: the first routine is stopped before it can open the
  // field.
  StopRoutine(toMainGame_);
  toMainGame_ = StartRoutine(ChangeToMainGame(std::move(request)));
}
bool SceneManager::IsFieldComing() const {
  if (toMainGame_.IsRunning()) return true;
  // These cover the delay in ChangeLater and the time in which the menu loads before the field.
  if ((coming_ && HoldsField(*coming_)) || (afterMenu_ && HoldsField(*afterMenu_))) return true;
  const auto stack = SSSceneManager::Instance();
  // ChangeScreen has already made the field current while its file still loads, so an inactive
  // scene means that it is on its way. After a failure the trail no longer ends with it, and the
  // answer turns false.
  return stack && HoldsField(CurrentScene()) && !stack->IsSceneActive(FileOf(CurrentScene()));
}
Routine SceneManager::ChangeToMainGame(Any data) {
  co_await Seconds(0.01);
  // OpenScene begins by stopping toMainGame_. With the handle still set, this routine would be
  // stopped in the middle of its own call.
  toMainGame_ = {};  // this is it
  OpenScene(Scenes::GamePlay, std::move(data));
}

void SceneManager::SetSceneLocation(SceneLocationForAnalytics location) {
  // Setting the same location twice makes the previous one equal to it: after shop, gameplay,
  // gameplay both are gameplay.
  previousLocation_ = std::exchange(location_, location);
}
void SceneManager::RegisterSVRoot(const std::string& name) {
  const auto& templates = InfoPrefabs::ScenesMapper();
  const auto found = std::find_if(templates.begin(), templates.end(),
                                  [&name](const auto& row) { return row.second == name; });
  // The template takes the last place in the trail instead of being added, so BeforeScene stays as
  // it was. An empty trail first gets an entry to overwrite, and a name without a template is
  // noted as IntroScene.
  if (trail_.empty()) trail_.emplace_back();
  trail_.back() = found == templates.end() ? Scenes::IntroScene : found->first;
}
void SceneManager::OnPlaceChanged(std::string place) {
  if (const auto location = EnumValue<SceneLocationForAnalytics>(place)) SetSceneLocation(*location);
}

// ---- Popups

void SceneManager::OpenPopup(Scenes popup, Any data) {
  MessageBus::Announce(Message(MessageBusType::OnPopupOpen));
  // Templates belong to SV_Root and leave popUpActive alone. Other popups are scenes of the screen
  // stack and are counted as soon as they are asked for; OnPopupFailed takes one off again if the
  // load fails.
  if (InfoPrefabs::ScenesMapper().contains(popup))
    return SV_Root::Instance()->LoadPopup(GetName(popup), data);
  AnalyticsHelper::Instance().LogOpenScene(GetName(popup));
  if (const auto stack = SSSceneManager::Instance()) stack->PopUp(GetName(popup), std::move(data));
  ++popUpActive;
}

void SceneManager::OpenScreen(Scenes popup, Any data) {
  MessageBus::Announce(Message(MessageBusType::OnPopupOpen));
  if (InfoPrefabs::ScenesMapper().contains(popup)) SV_Root::Instance()->LoadScreen(GetName(popup), data);
}

void SceneManager::OpenPopupNoShield(Scenes popup, Any data) {
  AnalyticsHelper::Instance().LogOpenScene(GetName(popup));
  if (const auto stack = SSSceneManager::Instance()) stack->PopUpNoShield(GetName(popup), std::move(data));
  ++popUpActive;
}

void SceneManager::CloseScene() {
  MessageBus::Announce(Message(MessageBusType::OnPopupClose));
  if (const auto stack = SSSceneManager::Instance()) stack->Close();
  --popUpActive;
}

void SceneManager::ClosePopupWithName(const std::string& name) {
  if (const auto stack = SSSceneManager::Instance()) stack->ClosePopupWithName(name);
  --popUpActive;
}

void SceneManager::CloseAllPopup() {
  if (const auto stack = SSSceneManager::Instance()) stack->CloseAllPopupok();
}

bool SceneManager::HasPopup() const {
  const auto stack = SSSceneManager::Instance();
  return stack && stack->M_StackPopUp() > 0;
}

// ---- Popups that wait

void SceneManager::RegisterPopupFlowShow(Scenes scene, StackPopUpShowFlow flow, Any data,
                                         std::function<void()> callback) {
  // A flow that is already waiting gets the new data and callback in place, so registering again
  // before each showing doesn't make the list grow.
  for (ModelPopUpShowWithFlow& waiting : listPopUpStack) {
    if (waiting.flow != flow) continue;
    waiting.data = std::move(data);
    waiting.callback = std::move(callback);
    return;
  }
  listPopUpStack.push_back({scene, flow, std::move(data), std::move(callback)});
}

bool SceneManager::ShowPopUpWithFlow() {
  // Listeners may still add popups here, so this has to come before the check for an empty list.
  BeforePopupFlow()();
  if (listPopUpStack.empty()) return false;
  // The lowest flow number goes first, whatever the order of registering: DailyQuestPopup with 1
  // comes before DailyRewardPopUp with 9.
  const auto next = std::min_element(listPopUpStack.begin(), listPopUpStack.end(),
                                     [](const auto& a, const auto& b) { return a.flow < b.flow; });
  // The entry is copied and erased before anything opens. The callback may register another popup,
  // and a growing vector would leave the iterator pointing at freed memory.
  const ModelPopUpShowWithFlow popup = *next;
  listPopUpStack.erase(next);
  OpenPopup(popup.scene, popup.data);
  if (popup.callback) popup.callback();
  // Saving comes last, so that the file lacks the popup just shown and holds what the callback
  // added.
  SavePopupFlow(true);
  return true;
}

void SceneManager::CompletedPopupFlow(StackPopUpShowFlow flow) {
  const auto done = std::find_if(listPopUpStack.begin(), listPopUpStack.end(),
                                 [flow](const auto& popup) { return popup.flow == flow; });
  if (done != listPopUpStack.end()) listPopUpStack.erase(done);
  SavePopupFlow(true);
}

void SceneManager::RemovePopupFlowShow(Scenes popup) {
  // One entry goes, the last with this scene, since the same scene may wait under several flows.
  // The file isn't written here, unlike in CompletedPopupFlow.
  const auto last = std::find_if(listPopUpStack.rbegin(), listPopUpStack.rend(),
                                 [popup](const auto& waiting) { return waiting.scene == popup; });
  if (last != listPopUpStack.rend()) listPopUpStack.erase(std::next(last).base());
}

void SceneManager::SavePopupFlow(bool pauseStatus) {
  // OnPaused passes its state straight in, so going to the background writes the file and coming
  // back doesn't. Callers that want a save at once pass true.
  if (!pauseStatus) return;
  const std::string text = WritePopupFlow(listPopUpStack);
  LogInfo("save popup flow: " + text);
  FileUtilities::SaveFile(FileUtilities::EncodeData(text), CACHE_LISTPOPUP_SHOW);
}

// ---- The menu

void SceneManager::RegisterMenu(MainMenu& menu) {
  mainMenu = menu;
  isMenuReady = true;
}
void SceneManager::SetMenuState(MainMenuState state) {
  if (mainMenu) mainMenu->SetMenuState(state);
}
void SceneManager::SetMenuBtn(MergeSceneType tab) {
  if (mainMenu) mainMenu->SetMenuBtn(tab);
}
void SceneManager::SwitchTabMenu(bool isSonglist) {
  if (mainMenu) mainMenu->SwitchTab(isSonglist);
}
void SceneManager::SwitchTabMenu(MergeSceneType tab) {
  if (mainMenu) mainMenu->SwitchTab(tab);
}
void SceneManager::ChangeStateMenuForScene(Scenes scene, MainMenuState state) {
  // Screens that Initialize didn't list are ignored and not added. A changed state shows at the
  // screen's next focus, not immediately.
  const auto found = menuStateByScene_.find(GetName(scene));
  if (found != menuStateByScene_.end()) found->second = state;
}
void SceneManager::OnSceneFocus(const std::string& name) {
  const auto found = menuStateByScene_.find(name);
  if (found != menuStateByScene_.end()) SetMenuState(found->second);
}

// ---- Waiting, and the back key

void SceneManager::SetLoadingVisible(const char* who, bool isActive, float timeOut,
                                     std::function<void()> callback, bool isLockScene) {
  const auto stack = SSSceneManager::Instance();
  if (!stack) return;
  // Hiding ends the wait of this caller alone, so `who` must be the same text as when it was
  // shown.
  if (!isActive) return stack->HideLoading(false, who);
  blockBackBtn = true;
  if (timeOut == 0) timeOut = ConfigManager::Instance()->configs->timeOutLoading;
  stack->ShowLoading(0.5f, timeOut, std::move(callback), 0.5f, isLockScene, who);
}

bool SceneManager::GetIsLoadingShield() const {
  const auto stack = SSSceneManager::Instance();
  return stack && stack->GetIsLoadingShield();
}

bool SceneManager::IsWaiting() const {
  const auto stack = SSSceneManager::Instance();
  // A delayed change, a chosen song, a busy stack and the loading overlay each count as waiting.
  // KeyBackCall ignores the key during all of them.
  return coming_ || toMainGame_.IsRunning() || (stack && (stack->M_IsBusy() || stack->GetIsLoadingShield()));
}

void SceneManager::QuitGame() {
  MessageBoxDataModel question(
      Localization::Get("367"), Localization::Get("365"), [] { Quit(); }, Localization::Get("366"), {},
      Localization::Get("364"));
  question.isNoSafe = true;
  OpenPopup(Scenes::MessageBoxPopupNew, std::move(question));
}

void SceneManager::KeyBackCall() {
  const auto stack = SSSceneManager::Instance();
  if (blockBackBtn || !stack || IsWaiting()) return;
  // A popup takes the key before the screen beneath it does. With none open, ModeMenu leads back
  // to the SOCIAL tab, and on other screens nothing happens here.
  if (HasPopup()) return CloseScene();
  if (CurrentScene() == Scenes::ModeMenu) OpenScene(Scenes::MergeSceneUI_1, MergeSceneType::SOCIAL);
}

}  // namespace Cantrels
