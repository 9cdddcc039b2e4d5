#pragma once

#include <string_view>

#include "playerdata/quest_pack.h"

struct MissionTemplate {
  int mission = 0;          // a QuestType
  std::vector<int> values;  // one of them is required
};
struct RewardTemplate {
  std::vector<int> rewards, values;  // kinds and amounts, for the first missions of a pack
  int percent = 0;                   // how often it comes, against the others
};

// Where packs of missions come from: first the table "quest_new", then what is drawn from the configuration.
class QuestPackSource {
 public:
  static std::vector<QuestPack> ReadTable(std::string_view text);
  // Those of the configuration; unusable ones are left out.
  void ReadTemplates();

  // That of a cycle, from 0, as it follows on the one before.
  QuestPack PackOf(int cycle, const QuestPack* old);

  std::vector<QuestPack> questPacks;
  std::vector<MissionTemplate> template1, template2;  // for the first mission, and for the two others
  std::vector<RewardTemplate> rewardsTemplate;

 private:
  QuestPack GenRandomQuestPack(int cycle, const QuestPack* old) const;
  int GetRandomWeightedIndexForReward(const QuestPack* old) const;
  void Open();
  bool isOpen_ = false;
};

bool IsAboutMatches(QuestType type);
// Without battles nobody can finish a mission about matches: songs to be played alone take its place.
void LeaveOutMatches(QuestPack& pack);
// Changes what this player can't do any more, and names songs and artists where a mission is about one.
void FitToPlayer(QuestPack& pack);
// Gives a mission about an artist whose name was lost another one.
void FixQuestNull(QuestPack& pack);
