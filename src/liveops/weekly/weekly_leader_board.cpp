/*
 * Makes up the opponents of a week and places the player among them. A table is fetched as text,
 * read over several frames into rows with drawn scores, and stored in the season with the highest
 * score first; then the season is saved and listeners are told. The rows of the board are built
 * from that stored order, so an opponent's rank is its position and the sorting must hold. The
 * player's own row is made apart and put in by score.
 */
#include "liveops/weekly/weekly_leader_board.h"

#include <cmath>

#include "catalogue/assets/resources2.h"
#include "config/framework/feature_configs.h"
#include "config/text/localization.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "playerdata/player_data_service.h"

namespace Orvane {
namespace {

constexpr float kBeginners = 0.3f;  // the share of opponents who have hardly played

std::vector<std::string> KnownFaces() {
  std::vector<std::string> faces;
  for (const std::string& path : ListResources<Sprite>("avatar")) {
    // Cuts "avatar/avatar_7" to "avatar_7"; a path without a slash stays whole, since npos + 1 is
    // 0.
    const std::string name = path.substr(path.rfind('/') + 1);
    if (name.starts_with("avatar_")) faces.push_back(name);
  }
  return faces;
}

std::string NameInCell(std::span<const std::string> cells, size_t column) {
  if (column >= cells.size()) return "";
  // Trimming comes first, so that quotes behind outer spaces are found too.
  std::string_view name = Trim(cells[column]);
  while (name.starts_with('"')) name.remove_prefix(1);
  while (name.ends_with('"')) name.remove_suffix(1);
  return std::string(name);
}

}  // namespace

// ---- The opponents

WeeklyChallengeLeaderBoardItem WeeklyChallengeLeaderBoardData::ReadData(
    std::span<const std::string> cells) const {
  constexpr size_t kName = 1, kCountry = 3, kLevel = 4;
  const auto level = kLevel < cells.size() ? ParseInt(cells[kLevel]) : std::nullopt;
  // A missing or unreadable level counts as 0. Range leaves out its upper end, so scores run from
  // 1000 to 20000 and the face index stays inside faces_, which must be filled before this is
  // called.
  return {.Name = NameInCell(cells, kName),
          .CountryCode = NameInCell(cells, kCountry),
          .Level = Saturated(level.value_or(0)),
          .Scores = Dice().Range(1000, 20001),
          .AvatarId = faces_.empty() ? "" : faces_[size_t(Dice().Range(0, int(faces_.size())))]};
}

// Text and completion are taken by value because the coroutine goes on after its caller has
// returned; references could dangle after the first NextFrame.
Routine WeeklyChallengeLeaderBoardData::ManualParseDataSequence(std::string text,
                                                                std::function<void(bool)> completion) {
  constexpr size_t kLinesAFrame = 65;
  faces_ = KnownFaces();
  // A "\r\n" becomes two line ends, and the empty line between them is erased below.
  std::ranges::replace(text, '\r', '\n');
  std::vector<std::string> lines = Split(text, '\n');
  std::erase(lines, "");
  for (size_t line = 1; line < lines.size(); ++line) {
    records.push_back(std::make_shared<WeeklyChallengeLeaderBoardItem>(ReadData(Split(lines[line], ','))));
    if (line % kLinesAFrame == 0) co_await NextFrame();
  }
  // Lowest draws first, so the beginners are taken from the bottom: of 24 rows, 7.2 is rounded up
  // to 8. Their new scores of 1 to 500 stay below the 1000 that the others have at least. The
  // caller sorts once more for the board.
  std::ranges::stable_sort(records, {}, [](const Row& row) { return row->Scores; });
  const size_t beginners = size_t(std::ceil(kBeginners * float(records.size())));
  for (size_t row = 0; row < beginners; ++row) records[row]->Scores = Dice().Range(1, 501);
  completion(!records.empty());
}

void WeeklyChallengeController::InitFakeLeaderBoardData() {
  // The flag is raised only when the board is still empty, and a second call during the load ends
  // here. Success and failure both lower it, so a failed load can be tried again.
  if (!Season()->WeeklyChallengeLeaderBoardItems.empty() || std::exchange(areOpponentsComing_, true)) return;
  const std::string address = Config()->LeaderBoardDataURL;
  const auto fail = [this](const std::string& error) {
    areOpponentsComing_ = false;
    LogError("[WeeklyChallenge] " + error);
  };
  const auto take = [this, address, fail](const std::string& text) {
    const auto table = std::make_shared<WeeklyChallengeLeaderBoardData>();
    // The completion holds the table, which keeps it alive while the routine works on it across
    // frames.
    StartRoutine(table->ManualParseDataSequence(text, [this, table, address, fail](bool isGood) {
      if (!isGood) return fail("Data invalid:\n" + address);
      areOpponentsComing_ = false;
      // Frames have passed since the load began, so the week may be gone or already filled.
      if (!Season() || !Season()->WeeklyChallengeLeaderBoardItems.empty()) return;
      auto& opponents = Season()->WeeklyChallengeLeaderBoardItems;
      for (const auto& row : table->records) opponents.push_back(*row);
      std::ranges::stable_sort(opponents, std::greater(), &WeeklyChallengeLeaderBoardItem::Scores);
      // The scores are random; once saved, they are found by the next call and not drawn again.
      SaveData();
      OnOpponentsCome();
    }));
  };
  Resources2::Load_Web<std::string>(address).Set_OnComplete(take).Set_OnError(
      [fail, address](const std::string&) { fail("Load data error:\n" + address); });
}

// ---- The player among them

std::pair<int, float> WeeklyChallengeController::GetPlayerRank() const {
  const int rank = Season() ? Season()->Rank() : -1;
  if (rank < 0) return {-1, -1.0f};
  const auto opponents = float(Season()->WeeklyChallengeLeaderBoardItems.size());
  // With 24 opponents, rank 3 gives 0.125, rank 1 is raised from about 0.04 to 0.1, and rank 25 is
  // held at 0.99.
  return {rank, std::clamp(float(rank) / opponents, 0.1f, 0.99f)};
}

bool WeeklyChallengeController::IsRankAShare(int rank) const {
  // Agrees with the board's own limit: if 50 are shown, rank 49 is a place and rank 50 a share.
  return !HasPlayed() || rank < 1 || rank >= Config()->NumberOfUserShowOnLeaderBoard;
}

std::vector<LeaderboardItemViewModel> WeeklyChallengeController::GetLeaderboardItemViewModels(
    bool isWeeklyChallenge) const {
  std::vector<LeaderboardItemViewModel> rows;
  if (!Season()) return rows;
  const auto [ownRank, fraction] = GetPlayerRank();
  // A negative setting would turn into a huge size in the resize below.
  const int shown = std::max(Config()->NumberOfUserShowOnLeaderBoard, 0);
  rows.reserve(Season()->WeeklyChallengeLeaderBoardItems.size() + 1);
  int rank = 1;
  for (const WeeklyChallengeLeaderBoardItem& opponent : Season()->WeeklyChallengeLeaderBoardItems) {
    // Leaves the player's rank free: with own rank 3 the opponents get 1, 2, 4, 5.
    if (rank == ownRank) ++rank;
    LeaderboardItemViewModel row;
    row.Rank = rank;
    row.Username = opponent.Name;
    row.AvatarId = opponent.AvatarId;
    row.Level = opponent.Level;
    row.Score = opponent.Scores;
    row.CountryCode = opponent.CountryCode;
    row.LeaderboardSortCriteria = LeaderboardSortCriteria::HighestScore;
    row.RewardChestData = {GetRewardChestIcon(rank), MessageBusType::ShowWeeklyChallengeInfo};
    row.IsWeeklyChallenge = isWeeklyChallenge;
    rows.push_back(std::move(row));
    ++rank;
  }
  if (ownRank < shown) {
    const auto isBelow = [total = TotalScore()](const LeaderboardItemViewModel& row) {
      return row.Score < total;
    };
    // Goes in before the first lower score, so behind opponents with an equal one: 900 among 1000,
    // 900 and 800 lands before the 800.
    rows.insert(std::ranges::find_if(rows, isBelow),
                CreateMyLeaderboardItemViewModel(ownRank, fraction, true));
  }
  rows.resize(std::min(rows.size(), size_t(shown)));
  return rows;
}

LeaderboardItemViewModel WeeklyChallengeController::GetSelfLeaderBoardItemViewModel(
    bool isWeeklyChallenge) const {
  const auto [rank, fraction] = GetPlayerRank();
  return CreateMyLeaderboardItemViewModel(rank, fraction, isWeeklyChallenge);
}

LeaderboardItemViewModel WeeklyChallengeController::CreateMyLeaderboardItemViewModel(
    int rank, float fraction, bool isWeeklyChallenge) const {
  const PlayerDataModel& player = Profile();
  LeaderboardItemViewModel row;
  row.Rank = rank;
  row.Username = player.username.empty() ? Localization::Get("Guest") : player.username;
  row.AvatarId = player.avatarId;
  row.Level = player.levelNew;
  row.Score = TotalScore();
  row.CountryCode = player.country;
  row.IsSelf = true;
  row.RankPercentage = fraction;
  row.LeaderboardSortCriteria = LeaderboardSortCriteria::HighestScore;
  if (HasPlayed()) row.RewardChestData = {GetRewardChestIcon(rank), MessageBusType::ShowWeeklyChallengeInfo};
  row.IsWeeklyChallenge = isWeeklyChallenge;
  return row;
}

Ref<Sprite> WeeklyChallengeController::GetRewardChestIcon(int rank) {
  const auto& chests = AssetConfig().RewardChestSprites;
  // Rank 1 takes sprite 4, rank 2 sprite 3, rank 3 sprite 2, ranks 4 to 10 sprite 1 and the rest
  // sprite 0. A rank that wins no songs, or a sprite list that is too short, gives no icon.
  const size_t chest = rank == 1 ? 4 : rank == 2 ? 3 : rank == 3 ? 2 : rank <= 10 ? 1 : 0;
  return WeeklyChallengeInfo::SongsForRank(rank) > 0 && chest < chests.size() ? chests[chest] : nullptr;
}

}  // namespace Orvane
