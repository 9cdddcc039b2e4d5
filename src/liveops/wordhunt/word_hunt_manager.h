#pragma once

#include "base/bus/message_bus.h"
#include "base/bus/singletons.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "liveops/wordhunt/word_keys.h"
#include "playerdata/profile_neighbours.h"
#include "playerdata/quest_reward.h"

// Whether the player hunts words: an experiment has them, and children haven't.
bool HasWordHunt();

namespace DailyActivities::WordHunt {

// Each day has a word, whose letters lie on tiles. A whole word opens the gift of its day; seven days are a
// series.
class WordHuntManager : public MonoSingleton<WordHuntManager>, public ProfileWordHunt {
 public:
  enum class RewardPopupLocation : int32_t { result, wordhunt, trigger };  // where a gift is opened from

  Event<const std::vector<std::string>&> OnCollected, OnCompleted;
  Event<std::string, std::vector<std::string>> OnWordGenerated;

  void Init(const std::string& word, const std::vector<std::string>& huntedLetters) override;
  // The word of the date, if that of the present one is over. It waits for the end of a song, and until a
  // gift is paid.
  void GenenateNewCycleIfNeeded() override;
  bool IsLastCycleEnded() const;
  bool Collect(const std::string& letter);  // false: the word doesn't need it
  bool IsCollectedAllWords() const;
  std::string Word() const override { return word_; }
  const std::vector<HuntedKey>& Keys() const { return keys_; }
  std::pair<std::vector<int>, std::vector<std::string>> GetLettersToCollect() const override;

  // The word comes from above and goes again; without news it doesn't, unless it is forced.
  void ShowNotification(bool forceShow, std::function<void()> onFinish);
  void ShowNotification() override { ShowNotification(false, {}); }
  std::string GetCollectedText() const;  // the missing letters in a mark of their own

  // ---- Gifts

  bool IsRewardClaimable() const;
  bool AreSongsWaiting() const;  // they were won, and not collected
  // The gift of the day, or the songs that wait.
  void ShowRewardPopup(RewardPopupLocation location, bool forceShowSong);
  // What there is of the two, with a note where the player was; false: nothing.
  bool OpenGift(RewardPopupLocation location);
  // Gives the gift of the day once; its songs are shown in their popup. False: there is none any more.
  bool ClaimReward(const std::vector<QuestReward>& rewards);

  Event<const std::vector<std::string>&>& Collected() override { return OnCollected; }
  Event<std::string, std::vector<std::string>>& WordGenerated() override { return OnWordGenerated; }

  // For developers: what happens, in the log and on the screen.
  bool showDebug = false;
  int debugSize = 19;
  std::vector<std::string> log;  // the last ten lines

  void OnCreated() override;

 private:
  void OnMissionsShown(Message&);
  void GenerateNewWord();
  void RefreshText();
  void MakeBox();
  void Verbose(const std::string& line);
  void TellCompletion(int day);

  std::vector<std::string> wordDatabase_;
  std::string word_;
  std::vector<std::string> huntedLetters_;  // in the order in which they were found
  std::vector<HuntedKey> keys_;             // the word's letters
  bool hasUpdate_ = false;
  Ref<UiRect> wordHuntNotificationBox;
  Ref<WordKeys> wordHuntNotificationText;
  Ref<Label> debugText_;
  Sequence slide_;
};

}  // namespace DailyActivities::WordHunt

using DailyActivities::WordHunt::WordHuntManager;
