/*
 * Keeps the player's own side of the seasons: picture, frame, last match, rank, and which season
 * still has a reward to claim. Everything goes through RankingData, which looks the record up in
 * the profile at each call. The history is read from its end, so the newest season has to stand
 * last. SeasonToClaim also depends on serverSeason, which is 0 until a season is known.
 */
#include "rankings/seasons/api_ranking_controller.h"

#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/pictures/picture_addresses.h"

DESCRIBE(APIRankingController) {}

void APIRankingController::OnCreated() {
  client_ = object().GetOrAdd<BattleMode::APIRankingClient>();
  // Both numbers belong to the player who was here before; if kept, SeasonToClaim could skip a
  // season for the next one.
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { withoutPlace_ = toldSeason_ = 0; });
}

LocalRankBMData& APIRankingController::RankingData() const {
  return Profile().BattleModeRanking();
}

// "F1,M2" gives F1 for part 0 and M2 for part 1. With more than two parts the text counts as
// malformed, and both come back empty.
std::string APIRankingController::PartOfFrame(size_t part) const {
  const std::vector<std::string> parts = Split(RankingData().curAvatarFrameType, ',');
  return part < parts.size() && parts.size() <= 2 ? parts[part] : "";
}

void APIRankingController::SetAvatar(const std::string& id) {
  LocalRankBMData& data = RankingData();
  data.curAvatarType = id;
  std::string owned;
  // The whole collection is written, not just the chosen picture, joined as "A|B".
  for (const std::string& avatar : data.allAvatar) owned += (owned.empty() ? "" : "|") + avatar;
  preferences().SetText(AVATAR_NOTIFICATION_PLAYER_PREFS, owned);
}

void APIRankingController::SetFrame(const std::string& id) {
  RankingData().curAvatarFrameType = id;
}

void APIRankingController::SetLastTimePlayed() {
  RankingData().battleRankingTrace.lastTimePlayed = Time().LocalNow().ticks;
  Cantrels::SceneManager::Instance()->RemovePopupFlowShow(Scenes::BattleRankingPromotePopup);
}

int APIRankingController::GetLastRank() const {
  const LocalRankBMData& data = RankingData();
  const size_t count = data.history.size();
  if (count < 2 || data.history.back().season > data.curSeason) return data.curRank;
  // The running season may or may not have its record yet. With curSeason 7, a history of 5, 6, 7
  // gives the second to last and one of 5, 6 the last: season 6 both times.
  return data.history[count - (data.history.back().season == data.curSeason ? 2 : 1)].rank;
}

int APIRankingController::CheckIfLastSeasonGetReward() const {
  constexpr size_t kLookedAt = 11;
  const std::vector<RankingMatchHistory>& history = RankingData().history;
  // Goes back over the newest 11 records at most and, unlike SeasonToClaim, doesn't ask whether
  // the season is over.
  for (size_t i = 0; i < std::min(kLookedAt, history.size()); ++i) {
    const RankingMatchHistory& one = history[history.size() - 1 - i];
    if (!one.claimed) return one.season;
  }
  return -1;
}

int APIRankingController::SeasonToClaim() const {
  const std::vector<RankingMatchHistory>& history = RankingData().history;
  // Who never looked at a board has no record of the season, and may have won all the same.
  const int last = serverSeason - 1;
  const auto isOfLast = [last](const RankingMatchHistory& one) { return one.season == last; };
  // With serverSeason 8 this returns 7 if the history lacks it and the player isn't known to have
  // had no place in it. With serverSeason 0, last is -1 and the step is skipped.
  if (last > 0 && withoutPlace_ != last && std::ranges::none_of(history, isOfLast)) return last;
  for (auto one = history.rbegin(); one != history.rend(); ++one) {
    if (!one->claimed && one->season < serverSeason) return one->season;
  }
  return -1;
}

std::string APIRankingController::GetStorageAvatar(std::string_view id) {
  // The first name found anywhere in the id wins, so the order decides for an id that contains two
  // of them.
  for (const char* folder : {"Common", "Epic", "Legendary", "Rare", "Facebook"}) {
    if (id.find(folder) != id.npos) return folder;
  }
  return "";
}

std::string APIRankingController::GetUrlAvatar(std::string_view id) {
  return RankedArtAddress("Avatars/" + GetStorageAvatar(id) + "/" + EscapeUrl(id));
}
