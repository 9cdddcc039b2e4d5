/*
 * Draws one quest of the day and acts on its button. ResetUI copies the quest, finds its table row
 * and fills the texts, then RefreshState picks the looks and loads the song if the quest names
 * one. A press on a running quest starts a fitting song, opens the battle scene, or first buys the
 * song or asks for a video. A press on a finished quest claims it, pays out, saves and announces
 * the claim, on which the lists redraw. The row works on its own copy of the quest, so it shows
 * changes only after the next ResetUI.
 */
#include "missions/daily/achivement_item.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "base/logging/log_v2.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "missions/daily/daily_quest_service.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/level/config_user_level.h"
#include "rewards/level/level_up_vfx_popup.h"
#include "session/play_request.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

DESCRIBE(AchivementItem) {
  using Item = AchivementItem;
  field("lbTitle", &Item::lbTitle).Required();
  field("lbEXPReward", &Item::lbEXPReward).Required();
  field("lbRubyReward", &Item::lbRubyReward).Required();
  field("lbProgress", &Item::lbProgress).Required();
  field("progressGroup", &Item::progressGroup).Required();
  field("imgFillProgress", &Item::imgFillProgress).Required();
  field("lockState", &Item::lockState).Required();
  field("inRunningState", &Item::inRunningState).Required();
  field("finishState", &Item::finishState).Required();
  field("claimedState", &Item::claimedState).Required();
  field("RubyObj", &Item::RubyObj).Required();
  field("stateOnOffAb", &Item::stateOnOffAb).Required();
  field("stateAbOp1", &Item::stateAbOp1).Required();
  field("songPlayBtnVS", &Item::songPlayBtnVS).Required();
  field("kind", &Item::kind).Required();
  field("songCover", &Item::songCover).Required();
  field("songTitle", &Item::songTitle).Required();
  field("singerName", &Item::singerName).Required();
  field("songDescription", &Item::songDescription).Required();
  field("btnText", &Item::btnText).Required();
  method("ClaimQuest", &Item::ClaimQuest);
}

using Orvane::Utils::AnalyticsHelper;

namespace {

// These are state names for both stateAbOp1 and the button, so they have to match the states set
// up there. Lock takes the default.
const char* LookOf(DailyQuestStatus status) {
  switch (status) {
    case DailyQuestStatus::Running: return "running";
    case DailyQuestStatus::Finished: return "finished";
    case DailyQuestStatus::Claimed: return "claimed";
    default: return "lock";
  }
}

}  // namespace

// ---- What it shows

void AchivementItem::ResetUI(const QuestElementModel& data, int index) {
  qModel = data;
  quest = ConfigDailyQuest::Find(data.id);
  // With quest null the button does nothing, since ClaimQuest checks it. RefreshState doesn't
  // check, so it may only run after a ResetUI that found its row.
  if (!quest) return LogV2::LogError("ConfigDailyQuestItem is null with ID: " + std::to_string(data.id));
  m_index = index;
  // The index counts from 0 and the player's list from 1: index 0 gives "1. " before the text.
  lbTitle->SetPlainText(std::to_string(index + 1) + ". " + quest->Text());
  lbEXPReward->SetText("+" + std::to_string(quest->expReward));
  lbRubyReward->SetText("+" + std::to_string(quest->rubyReward));
  const QuestProgress progress = QuestProgress::Of(qModel, *quest);
  setProgress(progress.Share());
  lbProgress->SetText(progress.Text());
  kind->SetState(quest->paramEffect);
  RefreshState();
}

void AchivementItem::RefreshState() {
  const bool isSong = quest->GetQuestType() == DAILYQUEST_PARAM::PLAY_SONG_STAR;
  stateOnOffAb->SetState(isSong ? "song" : "on");
  stateAbOp1->SetState(LookOf(qModel.status));
  // Rows are reused, so the song of an earlier quest must go before the new one is looked up.
  // ButtonState reads song_ and therefore comes last.
  song_ = nullptr;
  if (isSong) ShowSong();
  progressGroup->SetActive(!isSong && !qModel.IsDone());
  songPlayBtnVS->SetState(ButtonState());
}

void AchivementItem::ShowSong() {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (songs) song_ = songs->GetSongDataItemById(std::string_view(quest->customData));
  // When the song isn't found, song_ stays null and GoToSong does nothing.
  if (!song_) return;
  songTitle->SetPlainText(song_->songName);
  singerName->SetPlainText(ShortArtistLine(song_->artistId, song_->singerName));
  songDescription->SetPlainText(quest->Text());
  songCover->Show(song_);
  // Kept so that Buy charges the price that was on the button.
  price_ = PriceOf(*song_);
  btnText->Show(price_.amount, price_.isCoins);
}

// Names the button's look, and GoToSong decides by the same name, so a press does what the button
// shows. A song quest that runs, with a diamond song neither bought nor unlocked, gives
// "runningDiamond"; once the song is bought it gives "running" or "waiting". Video songs that
// aren't bought give "runningAds" whatever isOpen says.
std::string AchivementItem::ButtonState() const {
  if (qModel.status != DailyQuestStatus::Running) return LookOf(qModel.status);
  if (song_ && !PlayerDataService::Instance()->IsSongPurchased(song_.get())) {
    const bool isOpen = checkSongUnlock(*song_);
    switch (song_->Types_S()) {
      case SongTypes::RUBY:
      case SongTypes::PACK_DIAMOND:
        if (!isOpen) return "runningDiamond";
        break;
      case SongTypes::COIN:
      case SongTypes::PACK_COIN:
        if (!isOpen) return "runningCoin";
        break;
      case SongTypes::UNLOCK_BY_VIDEO:
      case SongTypes::PACK_VIDEO: return "runningAds";
      default: break;
    }
  }
  // "waiting" marks a quest that is open while another is the current one.
  return isCurrent ? "running" : "waiting";
}

void AchivementItem::OffABLogic() {
  const auto is = [this](DailyQuestStatus status) { return qModel.status == status; };
  const bool isLocked = is(DailyQuestStatus::Lock);
  stateOnOffAb->SetState("off");
  claimedState->SetActive(is(DailyQuestStatus::Claimed));
  inRunningState->SetActive(is(DailyQuestStatus::Running));
  finishState->SetActive(is(DailyQuestStatus::Finished));
  lockState->SetActive(isLocked);
  RubyObj->SetActive(!isLocked);
  lbEXPReward->object().SetActive(!isLocked);
  progressGroup->SetActive(!qModel.IsDone());
}

// ---- The button

void AchivementItem::ClaimQuest() {
  // Locked and claimed quests match neither case below, so a press on them has no effect.
  if (!quest) return;
  if (qModel.status == DailyQuestStatus::Running) GoToPlay();
  if (qModel.status == DailyQuestStatus::Finished) ProgressDataClaimed();
}

void AchivementItem::GoToPlay() {
  const auto songs = ConfigManager::Instance()->configSongData();
  const auto type = quest->GetQuestType();
  // Nothing can be started without songs or with a type that the enum doesn't know, and a
  // headphone quest isn't fulfilled by playing.
  if (!songs || !type || type == DAILYQUEST_PARAM::HEADPHONE) return;
  if (type == DAILYQUEST_PARAM::PLAY_SONG_STAR) return GoToSong();
  // Tells the owner first, which closes the popup before the battle scene or a song opens. Song
  // quests have returned already, because they may need a purchase or a video while the list is
  // still open.
  OnTrainingQuest();
  if (type == DAILYQUEST_PARAM::BATTLE_WIN)
    return Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  std::vector<SongRow> mine = songs->GetAllSong();
  std::erase_if(mine, [](const SongRow& song) { return !checkSongUnlock(*song); });
  if (type == DAILYQUEST_PARAM::PLAY_SONG_DIFFERENT) {
    const QuestElementModel* const current = DailyQuestService::Instance()->GetCurrentQuest();
    if (!current) return;
    // Data such as "12,7" becomes the ids 12 and 7, and those songs are taken out, since playing
    // them again wouldn't be a different song.
    const std::vector<std::string> played = Split(current->data, ',');
    std::erase_if(mine, [&played](const SongRow& song) {
      return std::ranges::find(played, song->GetCorrectSongId()) != played.end();
    });
  }
  PlayOneOf(mine);
}

// The last one is never drawn, unless it is alone.
void AchivementItem::PlayOneOf(const std::vector<SongRow>& songs) {
  // An empty list starts nothing, which happens when no song is unlocked or all of them have
  // counted already.
  if (!songs.empty()) Play(songs[size_t(Dice().Range(0, int(songs.size()) - 1))]);
}

void AchivementItem::Play(const SongRow& song) {
  AnalyticsHelper::Instance().LogNormalAnalytic("dailyquest_playsong", "song_id", song->id);
  StartPlay(
      {.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::DAILY_QUEST, .from = "dailyquest"});
}

void AchivementItem::GoToSong() {
  if (!song_) return;
  // Worked out anew at the press, so a song bought since the last redraw is played and not sold
  // again.
  const std::string way = ButtonState();
  if (way == "runningDiamond" || way == "runningCoin") return Buy();
  if (way == "runningAds") return AskForVideo();
  OnTrainingQuest();
  Play(song_);
}

// Who has too little is led to the shop.
void AchivementItem::Buy() {
  BuySong(song_, price_, price_.isCoins ? "dailyquest" : "daily_quest");
  // Picks the button's look again, so that after a purchase it no longer shows a price and the
  // next press plays.
  RefreshState();
}

// Only who has asked plays the song, also when a notice lies over this list meanwhile.
void AchivementItem::AskForVideo() {
  AdHelper::Instance()->Ask({.type = TypeReward::UnlockSong,
                             .placementId = AdHelper::kSpecialSong,
                             .idSong = song_->id,
                             .answer = {this, &AchivementItem::OnVideo}});
}

void AchivementItem::OnVideo(RewardVideoResult result) {
  // The song is checked again because the row may have been refilled with another quest while the
  // video ran. Any other result leaves the player in the list.
  if (result != RewardVideoResult::FINISH_REWARD_ADS || !song_) return;
  OnTrainingQuest();
  Play(song_);
}

// ---- What it brings

void AchivementItem::ProgressDataClaimed() {
  // OnClaim decides first, and without its consent nothing is paid. The announcement is then made
  // all the same, so that lists showing an old day are redrawn.
  DailyQuestService& service = *DailyQuestService::Instance();
  // After midnight there are others, which the list doesn't show yet.
  if (!service.OnClaim(quest->id)) return MessageBus::Announce(Message(MessageBusType::OnClaimQuest));
  PlayerDataService& player = *PlayerDataService::Instance();
  // Kept apart from the level gifts below: the log and the flight are about the quest's own
  // diamonds.
  const int diamonds = service.GetRubyReward(quest->id);
  player.AddRuby(diamonds);
  // Gives the levels gained, as one reward can cover several, and each of them pays its own gift
  // in the loop below.
  const std::vector<int> levels = Profile().AddExpLevel(service.GetExpReward(quest->id), false, false);
  const auto gifts = ConfigManager::Instance()->configUserLevel;
  for (const int level : levels) {
    const auto gift = gifts ? gifts->GetConfigUserByLevel(level) : nullptr;
    if (gift) player.AddRuby(gift->rewardRuby);
  }
  // Saved after both the quest's reward and the level gifts, so that one save holds them all.
  player.ForceSave(true);
  if (!levels.empty()) {
    // The popup gets the level before and the level after: levels 4 and 5 become {3, 5}.
    Orvane::LevelUpVFXPopup::CacheLevelUpData({levels.front() - 1, levels.back()});
    Orvane::LevelUpVFXPopup::ShowNews();
  }

  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  if (!levels.empty() && ConfigManager::Instance()->SongSuggestionOption().isRemoveLevel()) {
    analytics.LogLevelUp(levels.back());
    analytics.LogNormalAnalytic("LevelUp_Claim", "level", levels.back());
  }
  analytics.LogNormalAnalytic("Quest_Claimed", "Quest_Claimed", m_index + 1);
  LogActionService::Instance()->logRubyReceive(diamonds, RubyReceiveType::From_Quest);
  analytics.LogNormalAnalytic("dailyquest_claim", "quest_id", quest->id);
  if (flight) flight->Fly(songPlayBtnVS->object(), 0, diamonds);
  // Comes last because those who hear it may refill this very row, and the lines above still need
  // its quest and index.
  MessageBus::Announce(Message(MessageBusType::OnClaimQuest));
}
