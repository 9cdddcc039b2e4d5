/*
 * Runs the buttons of the bottom bar and the other buttons that lead to discovery. A click only
 * asks for a tab with SetSceneType; the tab controller answers with OnChangeSceneType, and from
 * that each listening button works out whether it is the lit one. The buttons share one ActiveBar,
 * which the lit button draws to its own place. Visibility, news dots and song shards also come as
 * messages, and a button takes only those that carry its own mySceneType.
 */
#include "home/shell/bot_btn_item.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "home/shell/home_tabs.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"

DESCRIBE(BotBtnItem) {
  field("mySceneType", &BotBtnItem::mySceneType);
  field("myButton", &BotBtnItem::myButton).Required();
  field("ActiveBar", &BotBtnItem::ActiveBar).Required();
  field("NotiObj", &BotBtnItem::NotiObj).Required();
  field("btnState", &BotBtnItem::btnState).Required();
  method("OnClickBtn", &BotBtnItem::OnClickBtn);
}
DESCRIBE(DiscoveryBotBtnItem) {
  field("SearchBtn", &DiscoveryBotBtnItem::SearchBtn).Required();
  method("OnSearchClick", &DiscoveryBotBtnItem::OnSearchClick);
}
DESCRIBE(MenuSearchItem) {
  method("OnSearchClick", &MenuSearchItem::OnSearchClick);
}
DESCRIBE(MoreSongUGUI) {
  method("OnClickMoreSong", &MoreSongUGUI::OnClickMoreSong);
}

using Orvane::Utils::AnalyticsHelper;

void BotBtnItem::OnCreated() {
  // A hidden button listens too, so that it comes back.
  MessageBus::Subscribe(MessageBusType::SetVisibilityBotBtn, this, &BotBtnItem::OnSetVisibility);
}
void BotBtnItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnChangeSceneType, this, &BotBtnItem::OnChangeSceneType);
  MessageBus::Hear(MessageBusType::LockSongShard, this, &BotBtnItem::OnLockSongShard);
  MessageBus::Hear(MessageBusType::ShowBotButtomNotification, this, &BotBtnItem::OnShowNotification);
  // Every button announces this when it is enabled, whatever its own tab, and the one for
  // BATTLE_MODE takes it. Hearing has to be set up first, so that the battle button is listening
  // when its own announcement goes out.
  if (AskedByHome().isWeeklyChallengeNew())
    MessageBus::Announce(Message(MessageBusType::ShowBotButtomNotification,
                                 BotItemNotificationData{MergeSceneType::BATTLE_MODE, true}));
}

// This is about being chosen, not about being seen: object().SetActive shows or hides the button.
// A chosen button can't be pressed again until another takes its place.
void BotBtnItem::SetActive(bool isActive) {
  myButton->object().GetOrAdd<CanvasGroup>().interactable = !isActive;  // which doesn't dim it
  btnState->SetState(isActive ? 1 : 0);
  if (!isActive) return;
  // The layout has to be settled before the position is read, or the light would go to where the
  // button stood before its neighbours changed.
  if (object().parent()) ForceLayout(*object().parent());  // others may just have come or gone
  const Vec3 place = object().LocalPosition();
  SceneObject& light = ActiveBar->object();
  // A light that is already seen runs to the button; one that was out appears there at once, with
  // no run from an old place.
  if (light.IsActive()) return ActiveBar->PlayAnim(place.x, place.y);
  light.SetActive(true);
  ActiveBar->PlaceAt(place.x);
}

void BotBtnItem::OnChangeSceneType(Message& message) {
  const MergeSceneType tab = message.data.Or(MergeSceneType::NONE);
  // Some tabs are reached from elsewhere: then no button is lit.
  if (std::ranges::none_of(object().parent()->children(), [tab](const SceneObject* one) {
        // A hidden button doesn't count, so a tab whose button isn't shown puts out the light too.
        // Each button that hears the message makes the same check over its siblings, so they
        // agree.
        const BotBtnItem* const button = one->IsActive() ? one->Get<BotBtnItem>() : nullptr;
        return button && button->mySceneType == tab;
      }))
    ActiveBar->object().SetActive(false);
  SetActive(tab == mySceneType);
}

void BotBtnItem::OnSetVisibility(Message& message) {
  const BotBtnVisibility* const news = message.data.As<BotBtnVisibility>();
  if (!news || news->SceneType != mySceneType) return;
  // The button goes to rest whether it is shown or hidden, even if it was the lit one. An
  // OnChangeSceneType has to follow to light the present tab again, as TellVisibility in
  // ContentSceneController does.
  SetActive(false);
  object().SetActive(news->Show);
}

void BotBtnItem::OnShowNotification(Message& message) {
  const auto* const news = message.data.As<BotItemNotificationData>();
  if (news && news->SceneType == mySceneType) NotiObj->SetActive(news->Show);
}

void BotBtnItem::OnLockSongShard(Message& message) {
  // A message for ONLINE is taken by the BATTLE_MODE button, which then asks for BATTLE_MODE
  // itself in OnClickBtn. From there it counts as an ordinary click, with its sound and analytics.
  const MergeSceneType tab = message.data.Or(MergeSceneType::NONE);
  // All battles share one tab.
  if ((tab == MergeSceneType::ONLINE ? MergeSceneType::BATTLE_MODE : tab) != mySceneType) return;
  AnalyticsHelper::Instance().LogSongShardClick();
  OnClickBtn();
}

void BotBtnItem::OnClickBtn() {
  ScenePopupTracking::StoreCurrentScene(std::string(EnumName(mySceneType)));
  MessageBus::Announce(Message(MessageBusType::SetSceneType, mySceneType));
  SetActive(true);
  AudioEffectManager::Instance()->PlayTabChange();
  if (mySceneType == MergeSceneType::DISCOVERY &&
      ABTestManager::Instance()->ABTestNextEvolution().isUsingSongShard)
    MessageBus::Announce(Message(MessageBusType::SongShardNotiEnable, true));
  TellOfClick();
}

// Besides logging, this notes where a song started from here on was found. SONGLIST and QUEST
// leave both notes as they were, and COSMETIC_SHOP changes the location alone, so
// CurrentSongPlayType keeps its last value there. ONLINE and BATTLE_MODE note the same place but
// log different placements.
void BotBtnItem::TellOfClick() const {
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  const auto tell = [&](const char* placement) {
    analytics.LogNormalAnalytic("bottom_click", "placement", placement);
  };
  const auto playFrom = [](const char* place, SceneLocationForAnalytics location) {
    GlobalService::Instance()->CurrentSongPlayType = place;
    Cantrels::SceneManager::Instance()->SetSceneLocation(location);
  };
  switch (mySceneType) {
    case MergeSceneType::SONGLIST: return tell("home");
    case MergeSceneType::HOME: return playFrom("home", SceneLocationForAnalytics::home);
    case MergeSceneType::DISCOVERY:
      playFrom("discovery", SceneLocationForAnalytics::discovery);
      return tell("search");
    case MergeSceneType::ONLINE:
      playFrom("battle_mode", SceneLocationForAnalytics::battle_mode);
      return tell("onlinemode");
    case MergeSceneType::LEADERBOARD:
      playFrom("leaderboard", SceneLocationForAnalytics::leaderboard);
      tell("leaderboard");
      return analytics.LogLeaderboardImpression();
    case MergeSceneType::PROFILE:
      playFrom("profile", SceneLocationForAnalytics::profile);
      tell("profile");
      return analytics.LogProfileImpression();
    case MergeSceneType::BATTLE_MODE:
      playFrom("battle_mode", SceneLocationForAnalytics::battle_mode);
      tell("battle_mode");
      return analytics.LogBattleImpression();
    case MergeSceneType::COSMETIC_SHOP:
      return Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::shop);
    case MergeSceneType::QUEST: return;
    // A new tab needs a case of its own above, even an empty one like that of QUEST, or each click
    // on it logs an error.
    default: LogError("Not yet define this bot click " + std::string(EnumName(mySceneType)));
  }
}

// ---- Ways to discovery

void DiscoveryBotBtnItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnChangeSceneType, this, &DiscoveryBotBtnItem::OnChangeSceneType);
}
// A message without a tab reads as NONE and hides the search button.
void DiscoveryBotBtnItem::OnChangeSceneType(Message& message) {
  SearchBtn->object().SetActive(message.data.Or(MergeSceneType::NONE) == MergeSceneType::DISCOVERY);
}

// Asks for the tab as the bottom button does, but without its sound and click analytics. The
// bottom button lights up through OnChangeSceneType.
void MenuSearchItem::OnSearchClick() {
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::DISCOVERY));
}
void MoreSongUGUI::OnClickMoreSong() {
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::DISCOVERY));
}
