/*
 * Keeps one tab of home in view, builds tabs when they are first needed and carries out requests
 * to go somewhere inside them. InitSceneType comes first: it picks the tab, and InitScenes builds
 * it, sets isInit and starts a request that was waiting. After that each change goes through
 * SetCurrentSceneType, which tells the bar and has Switch slide the old tab out and the new one
 * in, by way of Build if it is new. _currentSceneType is what all of these share, and code that
 * resumes after a wait reads it again, since it may have changed meanwhile.
 */
#include "home/shell/content_scene_controller.h"

#include "analytics/scene_popup_tracking.h"
#include "cards/song_cover.h"
#include "config/config_manager.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/data/describe.h"
#include "engine/draw/texture.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "home/shell/home_tabs.h"
#include "navigation/main_menu.h"
#include "navigation/navigation_questions.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

DESCRIBE(ContentSceneController) {
  field("Center", &ContentSceneController::Center).Required();
  field("Top", &ContentSceneController::Top).Required();
  field("Bot", &ContentSceneController::Bot).Required();
  field("Left", &ContentSceneController::Left).Required();
  field("Right", &ContentSceneController::Right).Required();
  field("listScene", &ContentSceneController::listScene);
  field("waiting", &ContentSceneController::waiting);
  field("BotOffset", &ContentSceneController::BotOffset);
}

namespace {

constexpr double kTabChangeTime = 0.25;  // seconds until a way goes on inside the new tab

constexpr float kSongsRise = 24, kRiseTime = 0.25f;
constexpr double kPicturesTime = 0.3;

void UncoverHome() {
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Hide(0.1f);
}

// An image without a sprite or texture counts as there, so an empty one can't hold up the songs.
bool ArePicturesThere(const SceneObject& songs) {
  const auto isComing = [](const Image* image) {
    return image->sprite && image->sprite->texture && image->sprite->texture->IsComing();
  };
  return std::ranges::none_of(songs.GetAllInChildren<SongCover>(), &SongCover::IsComing) &&
         std::ranges::none_of(songs.GetAllInChildren<Image>(), isComing);
}

}  // namespace

// Another player may have other tabs. This is added once at creation, not at each enabling, so it
// isn't added twice.
void ContentSceneController::OnCreated() {
  whoPlays().onAnother.Add(this, [this](AnotherPlays) {
    ShowGroups();
    TellVisibility();
  });
}

void ContentSceneController::OnEnabled() {
  MessageBus::Hear(MessageBusType::SetSceneType, this, &ContentSceneController::OnSetSceneType);
  MessageBus::Hear(MessageBusType::ShowBattleRankingTut, this,
                   &ContentSceneController::OnShowBattleRankingTut);
}
void ContentSceneController::OnDisabled() {
  isBeginning_ = false;  // the next opening begins anew if this one didn't come to its end
  stopSwitch = false;    // so does a lesson
  // Rise may have been cut off while the songs were still transparent, so they are made fully
  // visible for the next opening.
  if (const LayoutSceneType* const songs = Layout(MergeSceneType::HOME)) {
    if (CanvasGroup* const all = songs->object().Get<CanvasGroup>()) all->alpha = 1;
  }
}

void ContentSceneController::OnSetSceneType(Message& message) {
  const MergeSceneType* const tab = message.data.As<MergeSceneType>();
  if (!tab) return;
  // The button that was pressed has lit up already.
  if (stopSwitch) return MessageBus::Announce(Message(MessageBusType::OnChangeSceneType, _currentSceneType));
  SetCurrentSceneType(*tab);
}
// The lock holds back only tab changes asked for by message; SetCurrentSceneType and Navigate
// still work when called directly. A message without a value unlocks.
void ContentSceneController::OnShowBattleRankingTut(Message& message) {
  stopSwitch = message.data.Or(false);
}

// Whether a tab is there is looked up at each call, so the answer can change after ShowGroups.
// Callers have to expect null.
LayoutSceneType* ContentSceneController::Layout(MergeSceneType tab) const {
  if (tab == MergeSceneType::ONLINE) tab = MergeSceneType::BATTLE_MODE;
  for (const Ref<LayoutSceneType>& layout : listScene) {
    if (layout && layout->mySceneType == tab && layout->object().IsActive()) return layout.Get();
  }
  return nullptr;
}
HomeTabView* ContentSceneController::View(MergeSceneType tab) const {
  const LayoutSceneType* const layout = Layout(tab);
  return layout ? layout->object().GetInChildren<HomeTabView>(true) : nullptr;
}

// ---- Opening

void ContentSceneController::InitSceneType(MergeSceneType sceneType, std::function<void()> OnFinishInit) {
  const bool areOthers = ShowGroups();  // a level or a server may have brought some
  // On a later opening NONE means the tab the player left. On the first there is none yet, and the
  // next line falls back to HOME.
  if (sceneType == MergeSceneType::NONE && isInit) sceneType = _currentSceneType;
  if (!Layout(sceneType)) sceneType = MergeSceneType::HOME;
  if (isInit) {
    // If the layout changes, Switch or Build calls OnTabOpened itself. Only when it stays the same
    // is TellOpened needed here, so the views hear of each opening once.
    const LayoutSceneType* const before = Layout(_currentSceneType);
    SetCurrentSceneType(sceneType);
    if (areOthers) TellVisibility();
    if (before == Layout(_currentSceneType)) TellOpened();
    return FinishOpening();
  }
  // Only the first opening calls back. If it is asked for again before it has ended, the later
  // callback replaces the earlier one.
  OnFinishInitScene = std::move(OnFinishInit);
  SetCurrentSceneType(sceneType);
  // InitScenes is already running then, and it finds the new tab by itself when it compares
  // _currentSceneType again.
  if (std::exchange(isBeginning_, true)) return;
  TellVisibility();  // the bar is there before the tab's content
  StartRoutine(InitScenes());
}

Routine ContentSceneController::InitScenes() {
  co_await EndOfFrame();
  // The order is the index in listScene, with hidden tabs and empty entries counted, so it stays
  // the same when tabs come and go. It has to be set before the first InitAnimStatus, which uses
  // it.
  for (int i = 0; i < int(listScene.size()); ++i) {
    if (listScene[size_t(i)]) listScene[size_t(i)]->MyOrder = i;
  }
  // Another opening may change the tab while its content is on the way.
  LayoutSceneType* current = nullptr;
  // This ends when the layout just built is still the current one. If HOME is being built and
  // BATTLE_MODE is asked for meanwhile, the loop goes round again and builds BATTLE_MODE too.
  while (current != Layout(_currentSceneType)) {
    const Ref<LayoutSceneType> layout = current = Layout(_currentSceneType);
    if (!layout) break;
    const auto isBuilt = std::make_shared<bool>(false);
    layout->BuildContent([isBuilt] { *isBuilt = true; });
    const auto isThere = [isBuilt] { return *isBuilt; };
    co_await Until(isThere);
    layout->InitAnimStatus(Layout(_currentSceneType) ? Layout(_currentSceneType)->MyOrder : layout->MyOrder,
                           {Center, Top, Bot, Left, Right});
  }
  // The callback runs while isInit is still false, so a Navigate called from it is stored, and
  // FinishOpening below starts it.
  if (const auto finished = std::exchange(OnFinishInitScene, nullptr)) finished();
  isInit = true;
  if (current && current->mySceneType == MergeSceneType::HOME) StartRoutine(Rise(*current));
  TellVisibility();
  TellOpened();
  FinishOpening();
}

// As the cover goes, the songs come, with their pictures unless those take long.
Routine ContentSceneController::Rise(Ref<LayoutSceneType> songs) {
  songs->object().GetOrAdd<CanvasGroup>().alpha = 0;
  const double latest = Time().GameTime() + kPicturesTime;
  co_await NextFrame();  // the rows are there then
  // The wait ends when the pictures are there, when 0.3 seconds have passed, or when the songs
  // themselves are gone.
  const auto areReady = [&songs, latest] {
    return !songs || HasCome(latest, Time().GameTime()) || ArePicturesThere(songs->object());
  };
  co_await Until(areReady);
  if (!songs) co_return;
  UiRect& place = RectOf(songs->object());
  CanvasGroup& all = *songs->object().Get<CanvasGroup>();
  // At share 0 the songs are 24 below their place and transparent, at 0.5 they are 12 below and
  // half visible, and at 1 they stand at 0, fully visible.
  TweenNumber(songs->object(), 0, 1, kRiseTime, [&place, &all](float share) {
    place.position.y = (share - 1) * kSongsRise;
    all.alpha = share;
  });
}

void ContentSceneController::FinishOpening() {
  UncoverHome();
  if (!navigateData) return;
  // The request is taken out before it starts, so the next opening doesn't run it again.
  NavigateData waiting = std::move(*navigateData);
  navigateData.reset();
  StartRoutine(Go(std::move(waiting)));
}

// Only the lower edge moves: down to 0 when the bar is hidden, otherwise up by BotOffset, 85
// unless the scene sets another. The other three edges stay.
void ContentSceneController::SetStateHideBottom(bool isHide) {
  UiRect& area = RectOf(object());
  area.SetOffsets({area.OffsetMin().x, isHide ? 0 : BotOffset}, area.OffsetMax());
}

// ---- Changing tabs

void ContentSceneController::SetCurrentSceneType(MergeSceneType tab) {
  // The layout's own type replaces the one asked for, so ONLINE becomes BATTLE_MODE, and asking
  // for ONLINE while battles are shown changes nothing. Before isInit the tab is only noted,
  // without a slide.
  const LayoutSceneType* const layout = Layout(tab);
  if (layout) tab = layout->mySceneType;
  if (isInit && tab != _currentSceneType) {
    if (!layout) return LogError("Fail to init current Scene Type: " + std::string(EnumName(tab)));
    MessageBus::Announce(Message(MessageBusType::OnChangeSceneType, tab));
    // _currentSceneType already holds the new tab when Switch runs; TellOpened depends on that to
    // reach the views of the right one.
    Switch(std::exchange(_currentSceneType, tab), tab);
  }
  _currentSceneType = tab;
  ConfigManager::Instance()->SetCurrentSceneType(tab);
}

void ContentSceneController::Switch(MergeSceneType from, MergeSceneType to) {
  LayoutSceneType& entering = *Layout(to);
  // The old tab is looked for in listScene itself, because Layout wouldn't find it if it has just
  // been hidden. If it isn't in the list at all, the entering tab's own order stands in. An old
  // tab that was never built has nothing to slide out.
  int fromOrder = entering.MyOrder;
  for (const Ref<LayoutSceneType>& layout : listScene) {
    if (!layout || layout->mySceneType != from) continue;
    fromOrder = layout->MyOrder;
    if (layout->isInit) layout->StartAnim(entering.MyOrder);
  }
  if (waiting) waiting->SetActive(!entering.isInit);
  if (entering.isInit) {
    entering.StartAnim(entering.MyOrder);
    TellOpened();
  } else {
    Build(entering, fromOrder);
  }
  if (to == MergeSceneType::HOME) MessageBus::Announce(Message(MessageBusType::SwitchBackToHome));
  MessageBus::Announce(Message(MessageBusType::SetMainMenuState, MainMenuState::ShowAll));
}

// By the time it is built, the player may have gone on to another tab.
void ContentSceneController::Build(LayoutSceneType& layout, int fromOrder) {
  // Going from order 0 to order 3, the new tab is set up with 0 and then started towards 3. If the
  // player has moved on to order 1 before it is built, it is set up with 1 and not started. Both
  // references are checked first, since home or the tab may be gone by then.
  layout.BuildContent(
      [self = Ref<ContentSceneController>(this), built = Ref<LayoutSceneType>(layout), fromOrder] {
        if (!self || !built) return;
        const LayoutSceneType* const current = self->Layout(self->_currentSceneType);
        const bool isCurrent = built.Get() == current;
        built->InitAnimStatus(isCurrent || !current ? fromOrder : current->MyOrder,
                              {self->Center, self->Top, self->Bot, self->Left, self->Right});
        // The waiting sign now belongs to the later tab, whose own Switch has set it, so it is
        // left alone.
        if (!isCurrent) return;
        if (self->waiting) self->waiting->SetActive(false);
        built->StartAnim(built->MyOrder);
        self->TellOpened();
      });
}

// A tab may have parts that answer for themselves.
void ContentSceneController::TellOpened() {
  const LayoutSceneType* const layout = Layout(_currentSceneType);
  if (!layout) return;
  for (HomeTabView* const view : layout->object().GetAllInChildren<HomeTabView>(true)) view->OnTabOpened();
}

// Answers whether that changed something.
bool ContentSceneController::ShowGroups() {
  bool isChanged = false;
  for (const Ref<LayoutSceneType>& layout : listScene) {
    const bool isThere = layout && IsTabThere(layout->mySceneType);
    // Objects already in the right state aren't touched, so the answer is true only if a tab
    // really came or went.
    if (!layout || layout->object().IsActive() == isThere) continue;
    layout->object().SetActive(isThere);
    isChanged = true;
  }
  return isChanged;
}

// Every tab in the list is told, changed or not, so it doesn't matter which ones ShowGroups
// touched. The tab message has to stay last.
void ContentSceneController::TellVisibility() {
  for (const Ref<LayoutSceneType>& layout : listScene) {
    if (layout)
      MessageBus::AnnouceHighPriorityMessage(
          Message(MessageBusType::SetVisibilityBotBtn,
                  BotBtnVisibility{layout->mySceneType, layout->object().IsActive()}));
  }
  // That puts out the light of every button.
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::OnChangeSceneType, _currentSceneType));
}

// ---- Ways into a tab

void ContentSceneController::Navigate(const NavigateData& data) {
  if (isInit && object().IsActiveInHierarchy()) {
    StartRoutine(Go(data));
    return;
  }
  // The new request is stored before the old one hears that it failed, so a Navigate called from
  // that onFail replaces the new one in turn.
  const std::optional<NavigateData> replaced = std::exchange(navigateData, data);
  if (replaced) replaced->onFail();
}

// Discovery is cleared and the playlist stack emptied before anything else, even if the tab turns
// out not to be there.
Routine ContentSceneController::Go(NavigateData data) {
  const LayoutSceneType* const layout = Layout(data.mergeScene);
  const MergeSceneType target = layout ? layout->mySceneType : data.mergeScene;
  if (target == MergeSceneType::DISCOVERY)
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::ClearStateDiscovery));
  using Orvane::Playlist::UI::StackViewController;
  if (StackViewController::IsInstanceValid()) StackViewController::Instance()->PopToRoot(false);
  if (!layout) {
    data.onFail();
    co_return;
  }
  const bool isCurrent = target == _currentSceneType;
  // Without a path this stores the tab being left, since _currentSceneType hasn't changed yet;
  // with a path it stores the target.
  ScenePopupTracking::StoreCurrentScene(
      std::string(EnumName(data.paths.empty() ? _currentSceneType : target)));
  if (!isCurrent) {
    SetCurrentSceneType(target);
    // A tab built earlier goes on after this quarter of a second; a new one is waited for beyond
    // that, until its isInit is set.
    co_await Seconds(kTabChangeTime);
    // The first visit builds it.
    const auto isBuilt = [this, target] { return !Layout(target) || Layout(target)->isInit; };
    co_await Until(isBuilt);
  }
  // Without a path, reaching the tab is already success. With one, the view gets the whole
  // request, callbacks included, and nothing is reported here.
  if (data.paths.empty()) {
    data.onSuccess();
  } else if (const auto views = Layout(target)->object().GetAllInChildren<HomeTabView>(true);
             !views.empty()) {
    views.back()->Navigate(data);  // the innermost knows the ways
  } else {
    data.onFail();
    AskedByNavigation().closeSplash();
  }
}
