/*
 * Follows the play in progress and announces the current daily quest as completed as soon as one
 * of its figures reaches the target. OnEnabled subscribes to the field's set-up and to score, star
 * and tile events; set-up then copies the quest and works out what is left to reach, and the three
 * figures all end in Check. Check lets one completion through for each set-up, starts the banner
 * and raises OnQuestCompleted. The quest's stored progress stays untouched here.
 */
#include "missions/daily/daily_quest_reporter.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/files/resources.h"
#include "engine/scene/scenes.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "missions/daily/daily_quest_service.h"
#include "session/counter.h"
#include "session/global_service.h"

DESCRIBE(DailyQuestReporter) {
  field("questCompletedAnim", &DailyQuestReporter::questCompletedAnim);
  field("activeEffects", &DailyQuestReporter::activeEffects);
}

namespace {

constexpr double kBeforeBanner = 0.5;  // seconds
constexpr float kBannerLower = 1;      // world units

}  // namespace

void DailyQuestReporter::OnEnabled() {
  if (DailyQuestService::Instance()->isInit) RegisterEvents();
}

void DailyQuestReporter::RegisterEvents() {
  GamePlayCore::Instance()->OnGameSetUp.Add(this, &DailyQuestReporter::OnGameSetUp);
  IncreaseScoreInGame::OnScoreChange().Add(this, &DailyQuestReporter::OnScoreChange);
  StarCrownManager::onStarChange().Add(this, &DailyQuestReporter::OnStarChange);
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add(this, &DailyQuestReporter::OnTileHit);
}

void DailyQuestReporter::UnregisterEvents() {
  // The field can be gone by the time this component is disabled, so a null one is skipped.
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameSetUp.Remove(this, &DailyQuestReporter::OnGameSetUp);
  IncreaseScoreInGame::OnScoreChange().Remove(this, &DailyQuestReporter::OnScoreChange);
  StarCrownManager::onStarChange().Remove(this, &DailyQuestReporter::OnStarChange);
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Remove(this, &DailyQuestReporter::OnTileHit);
}

void DailyQuestReporter::OnGameSetUp() {
  DailyQuestService& service = *DailyQuestService::Instance();
  ++service.songPlayedEachSession;
  // Cleared before the early returns: with questData null, Check refuses every report, so plays in
  // other modes announce nothing.
  currentQuest.reset();
  questData = nullptr;
  hasCompleted = false;
  if (questCompletedAnim) questCompletedAnim->SetActive(false);
  const GlobalService& session = *GlobalService::Instance();
  if (session.playmode != GAME_PLAY_MODE::DAILY_QUEST ||
      service.GetQuestStatus() == DailyQuestStatus::Finished)
    return;
  const QuestElementModel* const quest = service.GetCurrentQuest();
  if (!quest) return;
  currentQuest = *quest;
  questData = ConfigDailyQuest::Find(quest->id);
  if (!questData) return;
  const bool addsUp = questData->GetTypeParam() == TYPEPARAM::ADD;
  // An ADD quest for 50 with 30 already stored needs 20 from this play; other types need the full
  // 50 in one play.
  remainValue = questData->paramValue - (addsUp ? quest->value : 0);
  if (questCompletedAnim) return;
  if (const auto banner = LoadResource<Template>("templates/missions/QuestDone"))
    questCompletedAnim = Instantiate(*banner, &object());
}

void DailyQuestReporter::OnStarChange(int star, bool isEarned) {
  if (!isEarned) return;
  Check(star, DAILYQUEST_PARAM::STAR_SONG);
  Check(star, DAILYQUEST_PARAM::PLAY_SONG_STAR);
}

void DailyQuestReporter::OnTileHit(const OnTileHit_PointerDownArgs& touch) {
  if (touch.Hit == HitPrecision::PERFECT) Check(counter().perfect, DAILYQUEST_PARAM::HIT_PERFECT);
}

void DailyQuestReporter::Check(int value, DAILYQUEST_PARAM type) {
  // questData is set only after currentQuest, so once it is known to be there, currentQuest has a
  // value too.
  if (hasCompleted || !questData || currentQuest->status != DailyQuestStatus::Running ||
      value < remainValue || questData->GetQuestType() != type)
    return;
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  if (type == DAILYQUEST_PARAM::PLAY_SONG_STAR &&
      (!song || song->GetCorrectSongId() != questData->customData))
    return;
  // Set before the event goes out, so later figures of the same play can't announce it again.
  hasCompleted = true;
  if (questCompletedAnim) StartRoutine(ShowCompleted());
  OnQuestCompleted(*currentQuest);
}

Routine DailyQuestReporter::ShowCompleted() {
  co_await Seconds(kBeforeBanner);
  // Looked up after the wait, so an effect that started meanwhile still moves the banner from 0
  // down to -1.
  const bool isTaken = std::ranges::any_of(
      activeEffects, [](const Ref<SceneObject>& effect) { return effect && effect->IsActive(); });
  questCompletedAnim->SetLocalPosition({0, isTaken ? -kBannerLower : 0});
  questCompletedAnim->SetActive(true);
}
