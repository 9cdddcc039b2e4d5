/*
 * Counts what the player does towards the missions of the pack in the profile, and swaps a
 * completed pack for its rewards and the next one. Other parts of the game reach it through hooks
 * set at start-up, most of which end in Count, where a quest that moves marks news and logs its
 * completion. MayCount guards the public counting and the claim. Changes are marked for saving in
 * the profile and announced on the message bus, so that views can refresh.
 */
#include "missions/quest_manager.h"

#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "missions/open_mission_gift_box.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/run_news.h"

using Orvane::Utils::AnalyticsHelper;

namespace {

void TellMissionsChanged() {
  MessageBus::Announce(Message(MessageBusType::UpdateQuest));
}

// The variable exists for its initialiser, which registers the start step; nothing reads its
// value.
[[maybe_unused]] const bool missionsToldToOthers = AddStartStep(StartStage::TypesDescribed, [] {
  runNews().songBegins = [](const ConfigSongDataItem& song) { QuestManager::Instance()->BeginRun(song); };
  runNews().countQuest = [](std::string_view quest, float amount) {
    QuestManager::Instance()->CountInRun(quest, amount);
  };
  AskedByProfile().countNewHighscore = [] {
    QuestManager::Instance()->CountQuest(QuestType::AchieveNewHighscore, 1, true);
  };
  AskedByProfile().countWish = [] { QuestManager::Instance()->CountQuest(QuestType::Wishlist, 1, true); };
  analyticsContext().completeMissions = [] {
    const QuestPack* const pack = QuestManager::Instance()->ListPlayerQuests();
    return Orvane::Utils::ParamValue(pack ? pack->NumCompleted() : 0);
  };
});

}  // namespace

bool QuestManager::IsUsed() {
  return ABTestManager::Instance()->ABTestNextEvolution().isUsingMission;
}

// A true answer also promises that there is a pack, which is why callers use ListPlayerQuests
// without a null test.
bool QuestManager::MayCount() const {
  return IsUsed() && whoPlays().IsGrownUp() && ListPlayerQuests() &&
         PlayerDataService::Instance()->isTutorialDone();
}

// ---- The pack in force

void QuestManager::Begin() {
  if (IsUsed())
    MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this, &QuestManager::OnUserDataChanged);
}

void QuestManager::OnUserDataChanged(Message&) {
  if (!IsUsed()) return;
  if (QuestPack* const pack = ListPlayerQuests()) {
    FixQuestNull(*pack);
    LeaveOutMatches(*pack);
  } else {
    UpdateNewQuestPack();
  }
  TellMissionsChanged();
}

QuestPack* QuestManager::ListPlayerQuests() const {
  std::optional<QuestPack>& pack = Profile().currentQuests;
  // Points into the profile, so what it refers to changes when UpdateNewQuestPack puts in another
  // pack.
  return pack ? &*pack : nullptr;
}

void QuestManager::UpdateNewQuestPack() {
  PlayerDataModel& player = Profile();
  // Built and fitted as a separate pack, since the old one is still an input to PackOf.
  QuestPack next = source_.PackOf(player.questCycle, ListPlayerQuests());
  FitToPlayer(next);
  player.currentQuests = std::move(next);
  // Today's visit counts here, so home doesn't count it again.
  const auto login = std::ranges::find(player.currentQuests->quests, QuestType::Login, &Quest::questType);
  if (login != player.currentQuests->quests.end() && login->Count(1)) {
    // The local clock's ticks are stored as if they were UTC: 01:00 local time is kept as 01:00
    // UTC, whatever the time zone.
    player.SetLastLogin(UnixSeconds(UtcTime{Time().LocalNow().ticks}));
    if (login->IsCompleted()) AnalyticsHelper::Instance().LogQuestCompleted(int(login->questType));
  }
  // A requirement of 0 becomes 1, while 5 stays 5.
  for (Quest& quest : player.currentQuests->quests) quest.requirement = std::max(quest.requirement, 1.0f);
  player.NeedSave();
  TellMissionsChanged();
  MessageBus::Announce(Message(MessageBusType::UpdateQuestPack));
}

void QuestManager::SetQuest(int number) {
  // Pack numbers start at 1 and cycles at 0: number 3 stores 2, and 0 or less stores 0.
  Profile().questCycle = std::max(number - 1, 0);
  UpdateNewQuestPack();
  PlayerDataService::Instance()->ForceSave(true);
}
void QuestManager::CheatQuest() {
  if (!ListPlayerQuests()) return;
  // Loops over a copy, because each count announces a change, and a listener could alter the real
  // pack meanwhile.
  for (const Quest& quest : QuestPack(*ListPlayerQuests()).quests)
    CountQuest(quest.questType, quest.requirement, true);
}

// ---- Counting

void QuestManager::CountQuest(QuestType questType, float amount, bool increamental) {
  if (!MayCount()) return;
  Count(questType, amount, increamental);
  Profile().NeedSave();
  TellMissionsChanged();
}

void QuestManager::CheckQuestForArtist(std::string_view artistId) {
  if (!MayCount()) return;
  for (Quest& quest : ListPlayerQuests()->quests) {
    // The quest's value only has to occur somewhere within artistId. An empty value is ruled out
    // first, since it would be found in any string.
    const bool fits = quest.questType == QuestType::HaveSongsInArtistAlbum && !quest.valueForQuest.empty() &&
                      artistId.find(quest.valueForQuest) != artistId.npos;
    if (!fits) continue;
    if (quest.Count(1)) OnProgress(quest);
    Profile().NeedSaveOnly();
    // One song moves at most one artist quest, the first that fits.
    break;
  }
  TellMissionsChanged();
}

void QuestManager::Count(QuestType questType, float amount, bool increamental) {
  for (Quest& quest : ListPlayerQuests()->quests) {
    // Either adds the amount or sets it; only a quest that reports a change goes on to OnProgress.
    if (quest.questType == questType && (increamental ? quest.Count(amount) : quest.Set(amount)))
      OnProgress(quest);
  }
}

void QuestManager::OnProgress(const Quest& quest) {
  isChanged = true;
  if (quest.IsCompleted()) AnalyticsHelper::Instance().LogQuestCompleted(int(quest.questType));
}

void QuestManager::BeginRun(const ConfigSongDataItem& song) {
  // Decided once as the song begins and kept in the member. Artist quests count here, at the
  // start, and not at the song's end.
  isRunCounted_ = MayCount();
  if (isRunCounted_ && !song.artistId.empty()) CheckQuestForArtist(song.artistId);
}

// What adds up comes in the middle of a song: it only marks the profile. What is set comes at its end, and
// with it the save and the news.
void QuestManager::CountRunNews(std::string_view quest, float amount) {
  // An unknown name becomes INVALID instead of failing.
  const auto type = EnumValue<QuestType>(quest).value_or(QuestType::INVALID);
  if (type == QuestType::AchieveScore || type == QuestType::PerfectStreak)
    return CountQuest(type, amount, false);
  // This way doesn't pass MayCount, and Count needs a pack.
  if (!ListPlayerQuests()) return;
  Count(type, amount, true);
  Profile().NeedSaveOnly();
}

// ---- The box

// All in one call, so that a game that is killed has either done all of it or nothing.
void QuestManager::ClaimReward(const std::string& location) {
  if (!MayCount() || !ListPlayerQuests()->IsCompleted()) return;
  // The order matters: the rewards are taken before the pack is replaced, and the cycle goes up
  // before UpdateNewQuestPack reads it. A second tap then meets the new pack.
  std::vector<QuestReward> rewards = ListPlayerQuests()->Rewards();
  ++Profile().questCycle;
  UpdateNewQuestPack();
  for (QuestReward& reward : rewards) reward.Reward(location);
  // Saves the cycle, the pack and the rewards together; the popup comes afterwards and only shows
  // what was already given.
  PlayerDataService::Instance()->ForceSave(true);
  if (!rewards.empty()) OpenMissionRewardPopup(std::move(rewards));
}

void QuestManager::OpenMissionRewardPopup(std::vector<QuestReward> rewards) {
  SV_Root::Instance()->LoadPopup("OpenMissionGiftBox", RewardPopupData{.data = std::move(rewards)});
}

bool QuestManager::HasNews() const {
  return isChanged && MayCount();
}
void QuestManager::ShowNews() const {
  if (HasNews()) SV_Root::Instance()->LoadOverlay("QuestNoti");
}
