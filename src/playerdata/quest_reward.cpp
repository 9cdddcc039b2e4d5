/*
 * Pays out a reward and finds the texts for it. Reward chooses by type: shards, boosts and
 * infinite boosts are added to what the profile holds, while songs are drawn one by one and given
 * through SongGift. What the songs came to is written back into the reward, so a caller reads its
 * titles and diamonds only after paying. The profile is only marked as changed; saving it is the
 * caller's part.
 */
#include "playerdata/quest_reward.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"

DESCRIBE_ENUM(QuestRewardType) {
  value("INVALID", QuestRewardType::INVALID);
  value("SONG_SHARD", QuestRewardType::SONG_SHARD);
  value("MULTIPLIER", QuestRewardType::MULTIPLIER);
  value("CHECKPOINT", QuestRewardType::CHECKPOINT);
  value("SHIELD", QuestRewardType::SHIELD);
  value("INF_MULTIPLIER", QuestRewardType::INF_MULTIPLIER);
  value("INF_CHECKPOINT", QuestRewardType::INF_CHECKPOINT);
  value("INF_SHIELD", QuestRewardType::INF_SHIELD);
  value("SONGS", QuestRewardType::SONGS);
}
// The titles and diamonds of given songs are not described, so they are not part of the record.
DESCRIBE(QuestReward) {
  field("type", &QuestReward::type);
  field("quantity", &QuestReward::quantity);
}

namespace {

void GiveSong(QuestReward& reward) {
  const SongGift gift = SongGift::Drawn();
  // Given before the next one is drawn, so that a reward of several songs doesn't draw from an
  // unchanged list.
  gift.Give(UNLOCK_METHOD::MISSION);
  reward.diamonds += gift.diamonds;
  for (const SongRow& song : gift.songs)
    reward.songs.append(reward.songs.empty() ? "" : ", ").append(AskedByProfile().song(*song).name);
}

}  // namespace

void QuestReward::Reward(const std::string& shard_source) {
  // Nothing is paid or marked for a quantity of zero or less.
  if (quantity <= 0) return;
  PlayerDataModel& profile = Profile();
  // The sum is made in 64 bits: 2147483647 and 1 would overflow an int before Saturated could see
  // it.
  const auto add = [this](int& owned) { owned = Saturated(int64_t(owned) + quantity); };
  switch (type) {
    case QuestRewardType::INVALID: return;
    case QuestRewardType::SONG_SHARD:
      add(profile.SyncLocalData().CurrentSongShard);
      AskedByProfile().logEvent("song_shard_received",
                                Json::Object({{"amount", quantity}, {"source", shard_source}}));
      break;
    case QuestRewardType::MULTIPLIER: add(profile.Inventory().boostMultiplier); break;
    case QuestRewardType::CHECKPOINT: add(profile.Inventory().boostCheckpoint); break;
    case QuestRewardType::SHIELD: add(profile.Inventory().boostShield); break;
    case QuestRewardType::INF_MULTIPLIER: profile.Inventory().infMultiplier += float(quantity); break;
    case QuestRewardType::INF_CHECKPOINT: profile.Inventory().infCheckpoint += float(quantity); break;
    case QuestRewardType::INF_SHIELD: profile.Inventory().infShield += float(quantity); break;
    case QuestRewardType::SONGS:
      for (int i = 0; i < quantity; ++i) GiveSong(*this);
      break;
  }
  profile.NeedSave();
}

std::string QuestReward::GetName() const {
  // INVALID is 0, and 0 - 1 wraps round to the largest size_t, so one comparison turns away both
  // ends. SHIELD, 4, finds place 3.
  const auto place = size_t(type) - 1;
  return place < std::size(RewardNames) ? RewardNames[place] : kNoName;
}

std::string QuestReward::GetDescription() const {
  // In the order of the types, from SONG_SHARD on. The empty one fills the place of number 8,
  // which no type has, so that SONGS, 9, finds the last.
  constexpr const char* kKeys[] = {"1145", "1146", "1143", "1144", "1147", "1148", "1149", "", "1188"};
  const auto place = size_t(type) - 1;
  const std::string key = place < std::size(kKeys) ? kKeys[place] : "";
  return key.empty() ? "Nothing to see here" : Localization::Get(key);
}

std::string QuestReward::GetRewardTypeEventData() const {
  // An INF_SHIELD of 2 gives "inf_shield_2".
  return ToLower(EnumName(type)) + "_" + std::to_string(quantity);
}
