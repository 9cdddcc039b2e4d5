/*
 * Names the kinds and fields of missions for the records, and holds the steps by which a quest
 * comes on. A quest moves through Count or Set until its count reaches the requirement, and then
 * stands still. The pack keeps no tally of its own: it asks its quests each time.
 */
#include "playerdata/quest_pack.h"

#include "engine/data/describe.h"

// The enumerator's own spelling becomes its text, so renaming one changes that text, too.
#define NAMED(type) value(#type, QuestType::type)
DESCRIBE_ENUM(QuestType) {
  NAMED(INVALID);
  NAMED(CollectCrown);
  NAMED(CollectStar);
  NAMED(PlaySong);
  NAMED(PlaySongCrown);
  NAMED(PlayNewSong);
  NAMED(ReachAny3Stars);
  NAMED(ReachAny3Crowns);
  NAMED(PlayQuickMatch);
  NAMED(WinQuickMatch);
  NAMED(PlayCustomMatch);
  NAMED(AchieveScore);
  NAMED(AchieveNewHighscore);
  NAMED(PerfectStreak);
  NAMED(HaveSongsInArtistAlbum);
  NAMED(Wishlist);
  NAMED(Login);
  NAMED(PlayNewSongInDays);
  NAMED(ReachAny3StarsInDays);
  NAMED(PlayHotTagSong);
  NAMED(PlayNewTagSong);
  NAMED(Reach3Stars);
  NAMED(Reach3Crowns);
}
#undef NAMED

DESCRIBE(Quest) {
  field("packId", &Quest::packId);
  field("questType", &Quest::questType);
  field("requirement", &Quest::requirement);
  field("rewards", &Quest::rewards);
  field("count", &Quest::count);
  field("valueForQuest", &Quest::valueForQuest);
}
DESCRIBE(QuestPack) {
  field("quests", &QuestPack::quests);
  field("previousPack", &QuestPack::previousPack);
}

bool Quest::Count(float amount) {
  if (IsCompleted()) return false;
  // The last step may overshoot: 2 of 3 plus 5 makes 7.
  count += amount;
  return true;
}

bool Quest::Set(float amount) {
  // An equal value is no progress either.
  if (IsCompleted() || amount <= count) return false;
  count = amount;
  return true;
}

int QuestPack::NumCompleted() const {
  // An empty pack has 0 of 0 and so counts as completed.
  return int(std::ranges::count_if(quests, &Quest::IsCompleted));
}

std::vector<QuestReward> QuestPack::Rewards() const {
  std::vector<QuestReward> rewards;
  for (const Quest& quest : quests) {
    if (quest.rewards.quantity > 0) rewards.push_back(quest.rewards);
  }
  return rewards;
}
