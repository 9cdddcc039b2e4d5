/*
 * Shows one mission as a row and leads the player to where it can be done. Set copies the quest
 * and fills in texts, progress and pictures; the two button methods later work from that copy. The
 * kind of mission, derived from its type, chooses both the picture and, for matches, the
 * destination.
 */
#include "actions/action_system.h"
#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "missions/quest_packs.h"
#include "missions/quest_texts.h"
#include "missions/ugui_quest.h"
#include "playerdata/player_data_service.h"

DESCRIBE(QuestItemView) {
  using View = QuestItemView;
  field("backgroundState", &View::backgroundState).Required();
  field("imageState", &View::imageState).Required();
  field("textQuestName", &View::textQuestName).Required();
  field("textQuestDesc", &View::textQuestDesc).Required();
  field("textCounter", &View::textCounter).Required();
  field("sliderProgress", &View::sliderProgress).Required();
  field("infoBtnRect", &View::infoBtnRect).Required();
  field("snow", &View::snow);
  method("ButtonDirect", &View::ButtonDirect);
  method("ShowInfo", &View::ShowInfo);
}

namespace {

// The order matters: the number goes to imageState as its state, so Song is 0, Battle 1, Star 2
// and Favourite 3.
enum class MissionKind { Song, Battle, Star, Favourite };

MissionKind KindOf(QuestType type) {
  // Asked before the switch, so a type about matches is Battle whatever the cases below say.
  if (IsAboutMatches(type)) return MissionKind::Battle;
  switch (type) {
    case QuestType::PlaySong:
    case QuestType::PlaySongCrown:
    case QuestType::PlayNewSong:
    case QuestType::ReachAny3Stars:
    case QuestType::HaveSongsInArtistAlbum:
    case QuestType::PlayNewSongInDays:
    case QuestType::PlayHotTagSong:
    case QuestType::PlayNewTagSong: return MissionKind::Song;
    case QuestType::Wishlist: return MissionKind::Favourite;
    // Types without a case of their own, later additions included, get the star picture.
    default: return MissionKind::Star;
  }
}

}  // namespace

void QuestItemView::Set(const Quest& quest) {
  // A copy, so the buttons still have their quest after the pack in the profile is replaced.
  quest_ = quest;
  if (snow) snow->SetActive(ConfigManager::Instance()->configsFrb->showXmasHat2);
  // The flag given to QuestName and the setter belong together: a name for a quest with a value of
  // its own is set as plain text.
  if (quest.valueForQuest.empty()) {
    textQuestName->SetText(QuestName(quest, true));
  } else {
    textQuestName->SetPlainText(QuestName(quest, false));
  }
  textQuestDesc->SetText(QuestDescription(quest));
  textCounter->SetText(QuestProgressText(quest));
  sliderProgress->SetSilently(quest.GetProgress());
  imageState->SetState(int(KindOf(quest.questType)));
  backgroundState->SetState(quest.IsCompleted() ? 1 : 0);
}

void QuestItemView::ButtonDirect() {
  const auto goTo = [](MergeSceneType tab) {
    MessageBus::Announce(Message(MessageBusType::SetSceneType, tab));
  };
  const char* category = "Mainmenu";
  if (KindOf(quest_.questType) == MissionKind::Battle) {
    // In each branch the scene is stored before the navigation starts.
    ScenePopupTracking::StoreCurrentScene("ONLINE");
    goTo(MergeSceneType::BATTLE_MODE);
    category = "Onlinemode";
  } else if (quest_.questType == QuestType::HaveSongsInArtistAlbum) {
    ScenePopupTracking::StoreCurrentScene("DISCOVERY");
    // A valueForQuest of "x" gives the path "DISCOVERY/ARTIST/x".
    const Json way = Json::Object({{"path", "DISCOVERY/ARTIST/" + quest_.valueForQuest}});
    Orvane::ActionSystem::ActionSystem::ExecuteAction(
        Json::Object({{"type", "Navigate"}, {"param", way}}).Dump());
    category = "Discovery";
  } else {
    ScenePopupTracking::StoreCurrentScene("HOME");
    goTo(MergeSceneType::HOME);
  }
  // questCycle starts at 0, while the log counts from 1: the first pack is logged as 1.
  Orvane::Utils::AnalyticsHelper::Instance().LogQuestClick(int(quest_.questType), Profile().questCycle + 1,
                                                           category, quest_.GetProgress());
}

void QuestItemView::ShowInfo() {
  if (showDesc) showDesc(QuestDescription(quest_), *infoBtnRect);
}
