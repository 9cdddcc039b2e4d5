// The gifts of the word hunt, and when they open.

#include "actions/home_questions.h"
#include "actions/home_visit.h"
#include "analytics/word_hunt_events.h"
#include "engine/files/preferences.h"
#include "liveops/visit/popup_session_controller.h"
#include "liveops/wordhunt/config_word_hunt_reward.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rewards/quest_reward_view.h"
#include "rewards/reward_songs.h"

using HuntTracking = WordHuntEventTracking;
using Location = WordHuntManager::RewardPopupLocation;

namespace {

constexpr const char* kInfoShown = "INFO_WORDHUNT";

SyncLocalData& HuntNotes() {
  return Profile().SyncLocalData();
}

// Its songs are shown in a popup of their own.
struct GiftForWord : QuestReward {
  void Reward(const std::string& source) {
    if (type != QuestRewardType::SONGS) return QuestReward::Reward(source);
    // Songs aren't paid here but noted. AreSongsWaiting reads this note, and the cycle is kept
    // beside it because the profile may have moved on to the next word before the song popup
    // opens.
    HuntNotes().wordHuntReward = true;
    HuntNotes().wordHuntCycle = Profile().countCycleWordHunt;
    RewardSongPopup::Win();
  }
};

WordHuntManager& Hunt() {
  return *WordHuntManager::Instance();
}

bool HasHuntNews() {
  return HasWordHunt() &&
         (preferences().GetInt(kInfoShown) == 0 || Hunt().AreSongsWaiting() || Hunt().IsRewardClaimable());
}

// The first visit explains the hunt, later ones open what was won.
void GreetAtHuntPage() {
  if (!HasWordHunt()) return;
  if (preferences().GetInt(kInfoShown) != 0) {
    // A gift of the day skips OpenGift here, so the place stored by an earlier OpenGift stays and
    // is the one reported. Without such a gift, OpenGift can still bring waiting songs.
    Hunt().IsRewardClaimable() ? Hunt().ShowRewardPopup(Location::trigger, false)
                               : void(Hunt().OpenGift(Location::wordhunt));
    return;
  }
  // Noted before the announcement, so that a listener asking HasHuntNews no longer gets a yes for
  // the explanation alone.
  preferences().SetInt(kInfoShown, 1);
  MessageBus::Announce(Message(MessageBusType::UpdateQuest));
  SV_Root::Instance()->LoadPopup("WordHuntInfoPopup");
}

// Who has gone on by then finds the gift at home.
void ShowWholeWord() {
  if (!HasWordHunt() || !Hunt().IsRewardClaimable() ||
      ::Cantrels::SceneManager::Instance()->CurrentScene() != Scenes::ResultUI)
    return;
  // Forced, because the box may already have shown the last letter and used up its news. The slide
  // takes about two seconds, in which the player can leave or open something, so the callback
  // checks everything again.
  Hunt().ShowNotification(true, [] {
    const ::Cantrels::SceneManager& screens = *::Cantrels::SceneManager::Instance();
    const SV_Root& views = *SV_Root::Instance();
    if (screens.CurrentScene() == Scenes::ResultUI && !screens.IsWaiting() && !views.HavePopup() &&
        !views.LoadingPopup() && Hunt().IsRewardClaimable())
      Hunt().OpenGift(Location::result);
  });
}

// The variable exists for its initializer, which registers the step that hands the home code its
// ways into the hunt.
[[maybe_unused]] const bool givesForWords = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByHome().hasWordHuntNews = HasHuntNews;
  AskedByHome().openWordHuntNews = GreetAtHuntPage;
  AskedByHome().showFoundWord = ShowWholeWord;
  AtHome(Won::WordHunt, [] { return HasWordHunt() && Hunt().OpenGift(Location::trigger); });
});

}  // namespace

// At home a new day brings a new word.
class WordHuntAtHome : public Component {
 public:
  void OnEnabled() override {
    if (!HasWordHunt()) return;
    // Comes before listening, so the page starts from the word that is due now.
    Hunt().GenenateNewCycleIfNeeded();
    MessageBus::Hear(MessageBusType::ClaimWordHunt, this, &WordHuntAtHome::OnClaimed);
  }

 private:
  // What the player has open brings the rest by itself.
  void OnClaimed(Message&) {
    if (IsHomeFree()) Hunt().OpenGift(Location::trigger);
  }
};
DESCRIBE(WordHuntAtHome) {}

void WordHuntManager::OnCreated() {
  MessageBus::Subscribe(MessageBusType::DoneShowQuestPopup, this, &WordHuntManager::OnMissionsShown);
}
void WordHuntManager::OnMissionsShown(Message&) {
  ShowWholeWord();
}

// A cycle's number in claimedWordHunts means that its gift is paid. While this is true,
// GenenateNewCycleIfNeeded keeps the word, so a finished word can't be replaced before its gift is
// claimed.
bool WordHuntManager::IsRewardClaimable() const {
  if (!IsCollectedAllWords()) return false;
  const PlayerDataModel& profile = Profile();
  return std::ranges::find(profile.claimedWordHunts, profile.countCycleWordHunt) ==
         profile.claimedWordHunts.end();
}

bool WordHuntManager::AreSongsWaiting() const {
  return HuntNotes().wordHuntReward;
}

// The gift of the day goes before waiting songs; those are opened by a later call.
bool WordHuntManager::OpenGift(RewardPopupLocation location) {
  const bool isClaimable = IsRewardClaimable();
  if (!isClaimable && !AreSongsWaiting()) return false;
  // The popup comes before the new note: for a trigger, ShowRewardPopup reports the place noted
  // last time. If a gift was opened from result and its songs then by trigger, the songs are still
  // reported as result.
  ShowRewardPopup(location, !isClaimable);
  preferences().SetText(HuntTracking::WORDHUNT_REWARD_POPUP_LOCATION, std::string(EnumName(location)));
  return true;
}

void WordHuntManager::ShowRewardPopup(RewardPopupLocation location, bool forceShowSong) {
  const std::string from(EnumName(location));
  // Cycles count from 0 and the days of the config from 1, so cycle 2 asks for the gift of day 3.
  // Waiting songs use the cycle noted when they were won.
  const int day = forceShowSong ? HuntNotes().wordHuntCycle : Profile().countCycleWordHunt;
  const std::vector<QuestReward> rewards = forceShowSong
                                               ? std::vector<QuestReward>{{QuestRewardType::SONGS, 1}}
                                               : ConfigWordHuntReward::Present().GetRewardsByDay(day + 1);
  // Must precede the claim, which may replace word_ with the next word.
  TellCompletion(day);
  const bool isSong = rewards.size() == 1 && rewards.front().type == QuestRewardType::SONGS;
  // Songs are claimed at once, as their popup is not the chest that claims other gifts on opening
  // or closing. An empty list is claimed too, or the unpaid gift would hold back the next word.
  // Waiting songs were claimed before and skip this.
  if (!forceShowSong && (isSong || rewards.empty()) && !ClaimReward(rewards)) return;
  if (rewards.empty()) return LogError("[WordHunt] no reward for day " + std::to_string(day + 1));
  if (isSong)
    SV_Root::Instance()->LoadPopup("RewardSongPopup", RewardSongPopupData{REWARD_FOR::WORD_HUNT, from});
  else SV_Root::Instance()->LoadPopup("WordHuntRewardPopup", RewardPopupData{.data = rewards});
  std::string types;
  for (const QuestReward& reward : rewards)
    types.append(types.empty() ? "" : ",").append(EnumName(reward.type));
  const bool isTriggered = location == RewardPopupLocation::trigger;
  HuntTracking::LogWordHuntRewardReceived(
      types, isTriggered ? preferences().GetText(HuntTracking::WORDHUNT_REWARD_POPUP_LOCATION) : from);
}

bool WordHuntManager::ClaimReward(const std::vector<QuestReward>& rewards) {
  if (!whoPlays().IsGrownUp() || !IsRewardClaimable()) return false;
  std::vector<GiftForWord> gifts;
  for (const QuestReward& reward : rewards) gifts.push_back({reward});
  // The pointers are taken in a second pass, once gifts has its full size; growing the vector
  // would move its elements and leave them dangling.
  std::vector<GiftForWord*> each;
  for (GiftForWord& gift : gifts) each.push_back(&gift);
  const bool isNew = PlayerDataService::Instance()->ClaimWordHuntReward(Profile().countCycleWordHunt, &each);
  GenenateNewCycleIfNeeded();  // it may have waited for this
  return isNew;
}

void WordHuntManager::TellCompletion(int day) {
  Preferences& kept = preferences();
  const int songs = kept.GetInt(HuntTracking::WORDHUNT_SONG_START_COUNT);
  const float duration = kept.GetFloat(HuntTracking::WORDHUNT_DURATION);
  // Both values are set to 0 after the report, so opening another popup for the same word reports
  // nothing more.
  if (songs <= 0 || duration <= 0) return;
  HuntTracking::LogWordHuntCompleted(word_, day, duration, songs);
  kept.SetInt(HuntTracking::WORDHUNT_SONG_START_COUNT, 0);
  kept.SetFloat(HuntTracking::WORDHUNT_DURATION, 0);
}
