#pragma once

#include "base/bus/message_bus.h"
#include "missions/quest_packs.h"

class ConfigSongDataItem;

// The player's missions: three small goals at a time with a box at their end, counted up by what happens
// elsewhere in the game. While their switch is off nothing here does anything.
class QuestManager : public Cantrel::Singleton<QuestManager>, public Tracked {
 public:
  static bool IsUsed();

  // As the game starts, before the player's data is told to be there.
  void Begin();

  // The pack in force, or none. Ask each time: the whole profile may be replaced between two frames.
  QuestPack* ListPlayerQuests() const;
  bool isChanged = false;  // there is progress that the player hasn't been shown

  // So much more of that kind; or, not added up, a best value.
  void CountQuest(QuestType questType, float amount, bool increamental);
  void CheckQuestForArtist(std::string_view artistId);

  // Pays a complete pack, brings the next and opens the box; does nothing for any other.
  void ClaimReward(const std::string& location);
  static void OpenMissionRewardPopup(std::vector<QuestReward> rewards);
  // Brings the pack of the profile's cycle.
  void UpdateNewQuestPack();

  bool HasNews() const;
  // Shows the panel if there is something new.
  void ShowNews() const;

  // For testers: brings the pack of that number, from 1; finishes the one in force.
  void SetQuest(int number);
  void CheatQuest();

  // ---- For the run under way, which looks up once whether it counts

  void BeginRun(const ConfigSongDataItem& song);
  void CountInRun(std::string_view quest, float amount) {
    if (isRunCounted_) CountRunNews(quest, amount);
  }

 private:
  bool MayCount() const;
  void CountRunNews(std::string_view quest, float amount);
  void Count(QuestType questType, float amount, bool increamental);
  void OnProgress(const Quest& quest);
  void OnUserDataChanged(Message&);

  QuestPackSource source_;
  bool isRunCounted_ = false;
};
