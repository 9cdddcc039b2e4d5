/*
 * Supplies packs of missions and fits them to the player. A QuestPackSource loads the table and
 * the templates once, on the first PackOf; cycles within the table get its packs, later ones a
 * pack drawn from the templates with weighted rewards. Templates are checked as they are read, so
 * the drawing code indexes them without checks of its own. The free functions work on a pack in
 * place: FitToPlayer swaps missions that can't be met and fills in songs and artists, FixQuestNull
 * finds an artist for a mission without one.
 */
#include "missions/quest_packs.h"

#include "actions/home_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "playerdata/player_data_service.h"

DESCRIBE(MissionTemplate) {
  field("mission", &MissionTemplate::mission);
  field("values", &MissionTemplate::values);
}
DESCRIBE(RewardTemplate) {
  field("rewards", &RewardTemplate::rewards);
  field("values", &RewardTemplate::values);
  field("percent", &RewardTemplate::percent);
}

namespace {

constexpr size_t kPackSize = 3;  // of drawn packs

using Artists = std::vector<ConfigArtistDiscovery::Row>;

const Artists& KnownArtists() {
  static const Artists none;
  const auto& table = ConfigManager::Instance()->configArtistDiscovery;
  return table ? table->records : none;
}

// The range is checked before the cast, since in a 32-bit enum 4294967297 would turn into 1. A
// number without a name is unknown too.
template <class Kind>
bool IsKnown(int64_t kind) {
  return kind > 0 && kind <= INT32_MAX && !EnumName(Kind(kind)).empty();
}

bool IsUsable(const MissionTemplate& mission) {
  return IsKnown<QuestType>(mission.mission) && !mission.values.empty();
}
// GenRandomQuestPack puts reward i into mission i of three and reads values[i] beside it, so more
// than three kinds, or fewer values than kinds, would run past an end.
bool IsUsable(const RewardTemplate& reward) {
  return reward.rewards.size() <= kPackSize && reward.values.size() >= reward.rewards.size() &&
         std::ranges::all_of(reward.rewards, IsKnown<QuestRewardType>);
}

template <class T>
std::vector<T> ReadUsable(const std::string& text) {
  std::vector<T> list;
  ReadJsonText(text, list);
  if (const auto dropped = std::erase_if(list, [](const T& each) { return !IsUsable(each); }))
    LogWarning("Templates of missions left out: " + std::to_string(dropped) + " of " + text);
  return list;
}

// packId, kind, requirement, kind and amount of the reward.
std::optional<Quest> ReadMission(std::string_view line) {
  constexpr size_t kColumns = 5;
  const std::vector<std::string> cells = Split(line, '\t');
  int64_t values[kColumns];
  if (cells.size() != kColumns) return std::nullopt;
  for (size_t i = 0; i < kColumns; ++i) {
    const std::optional<int64_t> value = ParseInt(cells[i]);
    if (!value || std::abs(*value) > INT32_MAX) return std::nullopt;
    values[i] = *value;
  }
  if (!IsKnown<QuestType>(values[1])) return std::nullopt;
  return Quest{.packId = int(values[0]),
               .questType = QuestType(values[1]),
               .requirement = float(values[2]),
               .rewards = {QuestRewardType(values[3]), int(values[4])}};
}

Quest MakeQuestFromTemplate(const MissionTemplate& mission, int cycle) {
  return {.packId = cycle,
          .questType = QuestType(mission.mission),
          .requirement = float(mission.values[size_t(Dice().Range(0, int(mission.values.size())))])};
}

// Points into the pack's own list, so the result holds only until missions are added or removed.
Quest* FirstOf(QuestPack& pack, QuestType type) {
  const auto found = std::ranges::find(pack.quests, type, &Quest::questType);
  return found == pack.quests.end() ? nullptr : &*found;
}

// Names the first song in which the player has reached less than that, crowns counting on after three stars.
bool NameSongBelow(int level, Quest& quest) {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs) return false;
  for (const SongRow& song : songs->records) {
    const auto record = PlayerDataService::Instance()->GetSongData(song.get());
    // Levels run on from stars to crowns: 3 stars and 1 crown make max(3, 3 + 1) = 4, which passes
    // level 3 but not level 6, three crowns. A song without a record counts as below.
    if (record && std::max(record->star, record->crown > 0 ? 3 + record->crown : 0) >= level) continue;
    quest.valueForQuest = song->GetCorrectSongId();
    return true;
  }
  return false;
}

// Never the table's last one.
void NameArtists(QuestPack& pack) {
  Artists left = KnownArtists();
  for (Quest& quest : pack.quests) {
    if (quest.questType != QuestType::HaveSongsInArtistAlbum || left.empty()) continue;
    const auto drawn = left.begin() + Dice().Range(0, int(left.size()) - 1);
    quest.valueForQuest = (*drawn)->id;
    quest.requirement = 1;
    // Moved to the end and dropped, the artist drawn can't come up again for another mission of
    // this pack.
    std::iter_swap(drawn, left.end() - 1);
    left.pop_back();
  }
}

}  // namespace

std::vector<QuestPack> QuestPackSource::ReadTable(std::string_view text) {
  // One pack is there from the start, so back() is valid and PackOf has a size above 0 for its
  // remainder, even if no row is readable.
  std::vector<QuestPack> packs(1);
  std::vector<std::string> lines = Split(text, '\n');
  lines.pop_back();  // what follows the last line feed is no row
  for (size_t i = 0; i < lines.size(); ++i) {
    const std::optional<Quest> quest = ReadMission(lines[i]);
    if (!quest) {
      LogWarning("quest_new: line " + std::to_string(i + 1) + " is no mission");
      continue;
    }
    // A pack ends where packId changes between kept rows, so its rows have to stand together: ids
    // 1, 1, 2, 1 make three packs.
    if (!packs.back().quests.empty() && packs.back().quests.back().packId != quest->packId)
      packs.emplace_back();
    packs.back().quests.push_back(*quest);
  }
  return packs;
}

void QuestPackSource::ReadTemplates() {
  const GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  template1 = ReadUsable<MissionTemplate>(config.missionTemplate1);
  template2 = ReadUsable<MissionTemplate>(config.missionTemplate2);
  rewardsTemplate = ReadUsable<RewardTemplate>(config.rewardTemplate);
  // Kinds that can't be met at the time of reading leave the templates. Should this empty a list,
  // PackOf stays with the table.
  const bool hasArtists = !KnownArtists().empty(), hasMatches = AskedByHome().hasBattleMenu();
  for (auto* const list : {&template1, &template2})
    std::erase_if(*list, [=](const MissionTemplate& each) {
      const auto type = QuestType(each.mission);
      return (!hasArtists && type == QuestType::HaveSongsInArtistAlbum) ||
             (!hasMatches && IsAboutMatches(type));
    });
}

void QuestPackSource::Open() {
  if (std::exchange(isOpen_, true)) return;
  const Ref<TextAsset> table = LoadResource<TextAsset>("quest_new");
  questPacks = ReadTable(table ? table->text : "");
  ReadTemplates();
}

QuestPack QuestPackSource::PackOf(int cycle, const QuestPack* old) {
  Open();
  // With a table of 5 packs, cycle 4 gives the last. Cycle 5 is drawn or, if a list of templates
  // is empty, starts over at 5 % 5 = 0. A negative cycle counts as 0.
  const auto place = size_t(std::max(cycle, 0));
  const bool canDraw = !template1.empty() && !template2.empty() && !rewardsTemplate.empty();
  if (place >= questPacks.size() && canDraw) return GenRandomQuestPack(cycle, old);
  return questPacks[place % questPacks.size()];
}

QuestPack QuestPackSource::GenRandomQuestPack(int cycle, const QuestPack* old) const {
  const int first = Dice().Range(0, int(template1.size())), count = int(template2.size());
  const int second = Dice().Range(0, count);
  // Drawn from one number fewer, then moved past second: with 4 templates and second = 1, draws 0,
  // 1, 2 become 0, 2, 3. With a single template the check on count keeps the index from moving
  // past the end, and both missions share it.
  int third = Dice().Range(0, count - 1);
  if (third >= second && count > 1) ++third;  // another one
  QuestPack pack;
  for (const MissionTemplate* const mission :
       {&template1[size_t(first)], &template2[size_t(second)], &template2[size_t(third)]})
    pack.quests.push_back(MakeQuestFromTemplate(*mission, cycle));

  // Holds the index of the reward template used, which the next draw gets through old and avoids.
  pack.previousPack = GetRandomWeightedIndexForReward(old);
  const RewardTemplate& reward = rewardsTemplate[size_t(pack.previousPack)];
  for (size_t i = 0; i < reward.rewards.size(); ++i)
    pack.quests[i].rewards = {QuestRewardType(reward.rewards[i]), reward.values[i]};
  return pack;
}

// No free song after a free song, and nothing twice running, where there is anything else.
int QuestPackSource::GetRandomWeightedIndexForReward(const QuestPack* old) const {
  const auto isSong = [](const Quest& quest) { return quest.rewards.type == QuestRewardType::SONGS; };
  const bool hadSong = old && std::ranges::any_of(old->quests, isSong);
  std::vector<int> open;
  int total = 0;
  for (int i = 0; i < int(rewardsTemplate.size()); ++i) {
    const RewardTemplate& reward = rewardsTemplate[size_t(i)];
    const bool hasSong = std::ranges::count(reward.rewards, int(QuestRewardType::SONGS)) > 0;
    if ((old && old->previousPack == i) || (hadSong && hasSong)) continue;
    open.push_back(i);
    total += std::max(reward.percent, 0);
  }
  // Percents are weights and needn't add up to 100. With 30 and 20 open, total is 50: a drawn 35
  // leaves 5 after the first and -15 after the second, so the second is taken.
  int drawn = Dice().Range(0, total);
  for (const int i : open) {
    drawn -= std::max(rewardsTemplate[size_t(i)].percent, 0);
    if (drawn < 0) return i;
  }
  // Reached when the open ones all weigh 0, or when none is open, as with a single template that
  // was used last; index 0 is then taken even so.
  return open.empty() ? 0 : open.back();
}

bool IsAboutMatches(QuestType type) {
  return type == QuestType::PlayQuickMatch || type == QuestType::WinQuickMatch ||
         type == QuestType::PlayCustomMatch;
}

void LeaveOutMatches(QuestPack& pack) {
  if (AskedByHome().hasBattleMenu()) return;
  constexpr QuestType kInstead[] = {QuestType::PlaySong, QuestType::CollectStar, QuestType::ReachAny3Stars};
  for (Quest& quest : pack.quests) {
    if (!IsAboutMatches(quest.questType) || quest.IsCompleted()) continue;
    // The pack is searched anew for each mission, so a kind given to one counts as taken for the
    // next. Only the kind changes; requirement and count stay.
    const auto free =
        std::ranges::find_if(kInstead, [&pack](QuestType type) { return !FirstOf(pack, type); });
    quest.questType = free == std::end(kInstead) ? kInstead[0] : *free;
  }
}

void FitToPlayer(QuestPack& pack) {
  LeaveOutMatches(pack);
  const auto songs = ConfigManager::Instance()->configSongData();
  // With 200 songs in the table and 198 in the profile, 2 are left: a mission for 3 new songs
  // changes, one for 2 stays.
  const int unplayed = (songs ? int(songs->records.size()) : 0) - Profile().PlayerSongCount();
  if (Quest* const quest = FirstOf(pack, QuestType::PlayNewSong);
      quest && quest->requirement > float(unplayed))
    quest->questType = QuestType::ReachAny3Stars;
  // Has to come before the step for crowns: a mission turned into Reach3Crowns here is tested
  // there, and may end as ReachAny3Crowns.
  if (Quest* const quest = FirstOf(pack, QuestType::Reach3Stars); quest && !NameSongBelow(3, *quest))
    quest->questType = QuestType::Reach3Crowns;
  if (Quest* const quest = FirstOf(pack, QuestType::Reach3Crowns); quest && !NameSongBelow(6, *quest))
    quest->questType = QuestType::ReachAny3Crowns;
  NameArtists(pack);
}

void FixQuestNull(QuestPack& pack) {
  Quest* const quest = FirstOf(pack, QuestType::HaveSongsInArtistAlbum);
  if (!quest || !quest->valueForQuest.empty()) return;
  struct Candidate {
    std::string id;
    int played, songs;
  };
  std::vector<Candidate> candidates;
  const PlayerDataService& player = *PlayerDataService::Instance();
  for (const auto& artist : KnownArtists()) {
    const auto songs = player.TotalSongArtist.find(artist->id);
    const int count = songs == player.TotalSongArtist.end() ? 0 : int(songs->second.size());
    const int played = player.NumPlayedByArtist(artist->id);
    if (played < count) candidates.push_back({artist->id, played, count});
  }
  if (candidates.empty()) return;
  const Candidate& chosen = candidates[size_t(Dice().Range(0, int(candidates.size())))];
  quest->valueForQuest = chosen.id;
  quest->count = float(chosen.played);
  // The upper end is exclusive: with 2 of 5 songs played, Range(3, 6) gives 3, 4 or 5, so at least
  // one song is still to be played and the artist has enough of them.
  quest->requirement = float(Dice().Range(chosen.played + 1, chosen.songs + 1));
}
