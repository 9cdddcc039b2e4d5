/*
 * Keeps the player's tournament in step with the service and turns what was won into rewards that
 * are given once. LookAfter runs Check and, when the tournament is over, CheckNextTournament,
 * which claims a waiting chest before it enters the next one; replies go through Take,
 * UpdateTourData and Begin. Times lie in the preferences, stars and claims in the profile, the
 * rest in one object per run. The profile's tournament id ties them together: requests and names
 * of gifts are built from it. A path that takes an Answer has to call it, or LookAfter stays
 * blocked until Forget.
 */
#include "rankings/tournaments/tournament.h"

#include "actions/home_questions.h"
#include "actions/home_visit.h"
#include "base/bus/message_bus.h"
#include "base/time/time_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_file.h"
#include "playerdata/who_plays.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/tournaments/tournament_texts.h"
#include "rewards/quest_reward_view.h"
#include "session/multiplier_system.h"

using BattleMode::ResultData;

namespace {

constexpr const char* kPutOffOn = "tournament_put_off";  // a day
constexpr const char* kOldAskedChest = "claimed_tournament_id";
constexpr size_t kGifts = 3;  // that fit the way of stars

// Counts whole days of the player's own clock, so the number changes at local midnight.
int Today() {
  return int(Time().LocalNow().ticks / kTicksPerDay);
}

APIRankingController& TournamentService() {
  return *APIRankingController::Instance();
}

// As points in time: the service writes them in universal time, or in the player's without a zone.
std::optional<UtcTime> ReadTournamentTime(const char* key) {
  const std::optional<WrittenDate> date = ParseDate(preferences().GetText(key));
  if (!date) return std::nullopt;
  // Noon written with an offset of two hours becomes 10:00 universal time, while noon without a
  // zone is noon on the player's clock. A text that can't be read gives no time, and Now() then
  // skips the tests that need it.
  if (date->zone == WrittenDate::Zone::None) return Time().ToUtc(LocalTime{date->ticks});
  return UtcTime{date->ticks - date->offsetTicks};
}

std::optional<Tournament::Data> ReadTournamentData(const std::string& text) {
  return APITournamentResponse::BaseJSON<Tournament::Data>::CreateFronJson(text);
}

void DropUnusable(std::vector<QuestReward>& rewards) {
  const bool hasMultiplier = MultiplierSystem::IsUsingMultiplier();
  const bool hasShards = ABTestManager::Instance()->ABTestNextEvolution().isUsingSongShard;
  std::erase_if(rewards, [&](const QuestReward& one) {
    using enum QuestRewardType;
    switch (one.type) {
      case INVALID:
      case CHECKPOINT:  // nothing uses one that was won
      case INF_CHECKPOINT: return true;
      case SONG_SHARD: return !hasShards;
      case MULTIPLIER:
      case INF_MULTIPLIER: return !hasMultiplier;
      default: return false;
    }
  });
}

void AddRewards(std::vector<QuestReward>& all, const std::vector<QuestReward>& more) {
  for (const QuestReward& one : more) {
    // One entry for each type: 50 and 30 of the same type become one of 80. This is for showing;
    // the rewards themselves were given before they are added up.
    const auto same = std::ranges::find(all, one.type, &QuestReward::type);
    if (same == all.end()) {
      all.push_back(one);
      continue;
    }
    same->quantity += one.quantity;
    same->diamonds += one.diamonds;
    // The comma is put in just when both sides have songs, so an empty side leaves no stray
    // separator.
    same->songs.append(same->songs.empty() || one.songs.empty() ? "" : ", ").append(one.songs);
  }
}

// Names of gifts. A guest and the account that they join may both have taken part: each has a place of their
// own.
std::string OfTournament(const std::string& gift, const std::string& id) {
  return gift + " of tournament " + id + " for " + Profile().appsflyer_id;
}
std::string ChestOfTournament(const std::string& id) {
  return OfTournament("chest", id);
}
// This device has asked for the chest, and what came never reached the disk. Older versions kept that beside
// the profile, and their names of gifts didn't say whose.
bool IsChestLost(const std::string& id) {
  const IdList& given = Profile().givenOnce;
  // The empty id is ruled out first, since askedChest is empty too when nothing is being asked
  // for, and the two would match.
  return !id.empty() && (Profile().askedChest == id || preferences().GetText(kOldAskedChest) == id) &&
         !given.Has(ChestOfTournament(id)) && !given.Has("chest of tournament " + id);
}
void EndAskingFor(const std::string& id) {
  Profile().askedChest.clear();
  Profile().NeedSaveOnly();
  // The old key may name another tournament, and then it stays.
  if (preferences().GetText(kOldAskedChest) == id) preferences().Delete(kOldAskedChest);
}

void GiveAll(std::vector<QuestReward>& rewards) {
  for (QuestReward& reward : rewards) reward.Reward("tour");
}

// Those for stars, from the first that isn't claimed to before `end`. One that was given under its name is
// claimed.
std::vector<QuestReward> GiveForStars(const std::string& id, int& claimed, size_t end) {
  std::vector<QuestReward> won;
  // `claimed` is both the number of gifts taken and the index of the next. With 1 claimed and
  // `end` 3, indexes 1 and 2 are given as "gift 2" and "gift 3", and `claimed` ends at 3. The
  // caller must keep `end` within personalRewards, as the index isn't tested here.
  for (size_t i = size_t(std::max(claimed, 0)); i < end; ++i) {
    // GiveAll may change what it is handed, so it gets a copy and the table stays as it came.
    std::vector<QuestReward> gift = tournament().personalRewards[i].reward;
    const int next = int(i) + 1;
    const auto give = [&] { GiveAll(gift), claimed = next; };
    if (PlayerDataService::Instance()->GiveOnce(OfTournament("gift " + std::to_string(next), id), give))
      AddRewards(won, gift);
    // Needed for a gift that GiveOnce turned down: `give` didn't run then, and the gift would be
    // offered again.
    claimed = next;
  }
  Profile().NeedSave();
  return won;
}

[[maybe_unused]] const bool tournamentAnswers = AddStartStep(StartStage::TypesDescribed, [] {
  // A gain is sent while the tournament runs. The flag then makes the next result view ask for the
  // new place.
  AskedByProfile().addTournamentScore = [](const std::string& id, int gain) {
    if (!Tournament::IsRunning() || id.empty()) return;
    TournamentService().UpdateScore(id, gain);
    tournament().callUpdateScore = true;
  };
  AskedByProfile().checkTournament = [] { tournament().needCheckTournament = true; };
  whoPlays().onAnother.Add([](AnotherPlays) { tournament().Forget(); });
  // What was won last time is seen first.
  const auto asks = [] {
    return Tournament::IsOpen() && !tournament().IsJoiningPutOff() && Tournament::Untold().reward.empty();
  };
  AskedByHome().isTournamentAnnounced = [asks] { return asks() && tournament().showTourPopup; };
  // While joining is put off or a win waits to be told, home gets 0, as if there were no
  // tournament.
  AskedByHome().tournamentStatus = [asks] { return asks() ? tournament().tournamentStatus : 0; };
  AskedByHome().nameForTournament = [](const std::string& name, std::function<void(bool)> done) {
    const auto take = [done](const std::string&) {
      tournament().showTourPopup = false;
      // With the name accepted, LookAfter has a reason to ask again, even though the clock shows
      // no change.
      tournament().needCheckTournament = true;
      done(true);
    };
    TournamentService().UpdateName(name, take, [done](const ResultData&) { done(false); });
  };
  AtHome(Won::Tournament, [] { return Tournament::IsOpen() && tournament().ShowReward(); });
});

}  // namespace

Tournament& tournament() {
  return PerRun<Tournament>();
}

bool Tournament::IsJoiningPutOff() const {
  return !IsDayOver(preferences().GetInt(kPutOffOn), Today());
}
void Tournament::PutOffJoining(bool isPutOff) {
  // Day 0 is long over, so writing it takes the putting off back.
  preferences().SetInt(kPutOffOn, isPutOff ? Today() : 0);
  preferences().Save();
}

bool Tournament::IsOpen() {
  const auto tests = ABTestManager::Instance();
  return !ConfigManager::Instance()->configsFrb->tournamentUrl.empty() && whoPlays().IsGrownUp() &&
         tests->ABTestNextEvolution().isUsingTournament;
}

// ---- What is known

int Tournament::OwnPlace() const {
  // The place is the position in the list, so it is right as long as the list has the best first.
  const auto own = std::ranges::find(ranks, Profile().appsflyer_id,
                                     &APITournamentResponse::TournamentPlayerRank::appsflyer_id);
  return own == ranks.end() ? -1 : int(own - ranks.begin());
}

const std::vector<QuestReward>* Tournament::PrizeOf(int place) const {
  if (place < 0) return nullptr;
  // A band's rank is its last place counted from 1, while `place` counts from 0. With bands 1, 3
  // and 10, place 0 falls in the first, 1 and 2 in the second, and 10 in none. The bands must rise
  // for the first match to be the right one.
  const auto band = std::ranges::find_if(rewards, [place](const auto& one) { return one.rank > place; });
  return band == rewards.end() ? nullptr : &band->reward;
}

int Tournament::PlaceToPass(int score) const {
  constexpr float kWithinReach = 0.9f;
  const int own = OwnPlace();
  if (own < 0 || !IsRunning()) return 0;
  // Goes up from the nearest player above and passes over those who are level with the own entry
  // or already beaten by `score`. The first one left decides. With 950 points, one at 900 is
  // passed over, and one at 1000 is within reach because 900 is enough; one at 1100 would need
  // 990, so the answer is 0.
  for (int place = own - 1; place >= 0; --place) {
    const int its = ranks[size_t(place)].score;
    if (its > ranks[size_t(own)].score && its > score)
      return float(its) * kWithinReach <= float(score) ? place + 1 : 0;
  }
  return 0;
}

int Tournament::ClassOf(int rank) {
  constexpr int kMedals = 3, kTop = 10;
  if (rank >= 1 && rank <= kMedals) return rank - 1;
  // No place, which is 0, falls into the last class together with 11 and beyond.
  return rank > kMedals && rank <= kTop ? 3 : 4;
}

// ---- Time

Tournament::Moment Tournament::Now() {
  const UtcTime now = TimeManager::Instance()->GetUtcGameTime();
  const auto start = ReadTournamentTime(TOUR_START_TIME), end = ReadTournamentTime(TOUR_END_TIME),
             next = ReadTournamentTime(NEXT_TOUR_DATE);
  // The order matters: a start ahead wins over everything, then the running time including its
  // very last moment, then the date of the next tournament.
  if (start && now < *start) return {Phase::Ahead, start->SecondsSince(now)};
  if (start && end && now <= *end) return {Phase::Running, end->SecondsSince(now)};
  if (next && now < *next) return {Phase::Ahead, next->SecondsSince(now)};
  // Over counts from the next tournament's date if there is one, as that is when news became due,
  // else from the end. Without either it is 0 seconds.
  const std::optional<UtcTime> last = next ? next : end;
  return {Phase::Over, last ? now.SecondsSince(*last) : 0};
}

// ---- Gifts for stars

bool Tournament::HasGift() const {
  const PlayerDataModel& player = Profile();
  // The number of claimed gifts is the index of the next one; a negative number counts as none.
  const auto next = size_t(std::max(player.claimedPersonalReward, 0));
  return next < personalRewards.size() && player.crownsTournament >= personalRewards[next].totalStar;
}

float Tournament::Progress() const {
  constexpr float kReached = 0.34f, kBetween = 0.33f;
  const int stars = Profile().crownsTournament;
  size_t reached = 0;
  while (reached < personalRewards.size() && stars >= personalRewards[reached].totalStar) ++reached;
  // An empty table ends here as well, and so does a full one, which would otherwise reach 1.02.
  if (reached == personalRewards.size()) return 1;
  const int before = reached == 0 ? 0 : personalRewards[reached - 1].totalStar;
  const int next = personalRewards[reached].totalStar;
  // With gifts at 10, 30 and 60 stars, 20 stars have reached one and are halfway to the second:
  // 0.34 + 10 / 20 * 0.33 = 0.505. The loop stopped at a gift above `stars`, and `before` isn't
  // above them, so with stars from 0 up the divisor isn't 0.
  return float(reached) * kReached + float(stars - before) / float(next - before) * kBetween;
}

std::vector<QuestReward> Tournament::ClaimGifts(int index) {
  PlayerDataModel& player = Profile();
  // A gift already claimed, one beyond the table, or too few stars: nothing is given. The stars
  // are tested for this gift alone, which covers those before it as long as the table rises.
  if (index < player.claimedPersonalReward || index >= int(personalRewards.size()) ||
      player.crownsTournament < personalRewards[size_t(index)].totalStar)
    return {};
  return GiveForStars(player.tournament_id, player.claimedPersonalReward, size_t(index) + 1);
}

std::vector<QuestReward> Tournament::PayOldGifts() {
  PlayerDataModel& player = Profile();
  size_t end = 0;
  while (end < personalRewards.size() && player.crownsOldTournament >= personalRewards[end].totalStar) ++end;
  // Without a table `end` stays 0, and the old stars are left as they are.
  if (int(end) <= player.oldClaimedPersonalReward) return {};
  const std::string& id = player.oldTournament_id;
  // The names must carry the id of the tournament in which the stars were won, not the present
  // one. The preferences have it when the profile doesn't.
  std::vector<QuestReward> won = GiveForStars(id.empty() ? preferences().GetText(OLD_TOUR_ID) : id,
                                              player.oldClaimedPersonalReward, end);
  // With no stars left, a second call finds nothing to pay.
  player.crownsOldTournament = player.oldClaimedPersonalReward = 0;
  return won;
}

bool Tournament::CheckOldPersonalReward() {
  std::vector<QuestReward> won = PayOldGifts();
  if (won.empty()) return false;
  SV_Root::Instance()->LoadPopup("TournamentRewardPopup", RewardPopupData{.data = std::move(won)}, true);
  return true;
}

bool Tournament::ShowReward() {
  const TournamentWin& won = Untold();
  // A win from a chest goes first; the old stars have their turn at a call that finds none. The
  // win isn't emptied here, so it can be shown again.
  if (won.reward.empty()) return CheckOldPersonalReward();
  SV_Root::Instance()->LoadPopup("TournamentRewardPopup",
                                 RewardPopupData{.type = 1, .data = won.reward, .rank = won.rank});
  return true;
}

TournamentWin& Tournament::Untold() {
  return Profile().untoldTournament;
}

// The tables of rewards are the same for all.
void Tournament::Forget() {
  // A pending question holds the id of the player who is leaving.
  again_.Stop();
  // Taken out before the object is replaced, and called after it: an answer that starts a new
  // Check then finds a fresh object, and its entry isn't wiped.
  const std::vector<Answer> waiting = std::exchange(waiting_, {});
  Tournament next;
  next.rewards = std::move(rewards);
  next.personalRewards = std::move(personalRewards);
  *this = std::move(next);
  for (const Answer& answer : waiting) answer(Told::NoAnswer);
}

// ---- Asking how it stands

void Tournament::Check(Answer answer) {
  waiting_.push_back(std::move(answer));
  // Callers that come during a check share its result; the first one alone starts the questions.
  if (waiting_.size() > 1) return;
  const auto askRank = [this] {
    TournamentService().UpdateScore(Profile().tournament_id, 0);
    // The id is read when this calls back, not when the check began, as it may have changed by
    // then.
    TournamentService().TakeGuestsPlace([this] { AskRank(Profile().tournament_id); });
  };
  if (!rewards.empty()) return askRank();
  const auto take = [this, askRank](const std::string& text) {
    // An unreadable table doesn't stop the check. `rewards` stays empty, and Take then counts
    // having a place as a win.
    if (auto data = ReadTournamentData(text)) FilterRewardTournament(std::move(*data));
    askRank();
  };
  TournamentService().GetRewardConfig(take, [this](const ResultData&) { EndCheck(Told::NoAnswer); });
}

void Tournament::AskRank(std::string id) {
  const auto take = [this, id](const std::string& text) {
    // An empty reply means nothing new. That is enough if the state is known and no check is
    // wanted; otherwise the same question is repeated after the pause.
    if (text.empty()) return isKnown_ && !needCheckTournament ? EndCheck(Told::Nothing) : AskAgain(id);
    const auto data = ReadTournamentData(text);
    if (!data) return EndCheck(Told::NoAnswer);
    // The state is taken over before the answers run, since they read it.
    Take(*data);
    EndCheck(Told::News);
  };
  const auto fail = [this, id](const ResultData& fault) {
    // The service has forgotten this player, who comes in like a new one.
    if (fault.result_code == ResultData::kUserNotFound && !id.empty()) return AskAgain("");
    const bool isAnswer = fault.result_code == ResultData::kNoTournament;
    // No tournament is a valid answer too, and after it there is no reason to keep asking.
    if (isAnswer) needCheckTournament = false, isKnown_ = true;
    EndCheck(isAnswer ? Told::Nothing : Told::NoAnswer);
  };
  TournamentService().CheckCurRank(id, take, fail);
}

void Tournament::AskAgain(const std::string& id) {
  constexpr double kPause = 3.1;  // the service is asked no sooner
  again_ = CallLater(kPause, [this, id] { AskRank(id); }, {.owner = APIRankingController::Instance()});
}

void Tournament::EndCheck(Told told) {
  isOutOfReach = told == Told::NoAnswer;
  // The list is emptied before the calls, so an answer may start a new Check. The flag above is
  // set earlier still, because home's card reads it.
  for (const Answer& answer : std::exchange(waiting_, {})) answer(told);
}

void Tournament::Take(const Data& data) {
  needCheckTournament = false;
  isKnown_ = true;
  // A reply that names no tournament leaves the last list in place.
  if (!data.tournament_id.empty()) ranks = data.players;
  // This may call Begin, which resets the rank to 0, so the rank is set after it.
  UpdateTourData(data);
  const int place = OwnPlace();
  if (place >= 0) tournamentRank = place + 1;
  const bool hasWon = place >= 0 && (rewards.empty() || PrizeOf(place));
  // If the service says claimed but the content never got to this device's disk, it counts as
  // unclaimed, and the chest can be asked for again.
  isClaimed = data.is_claimed && !IsChestLost(Profile().tournament_id);
  hasChest = data.status > kRunning && !isClaimed && hasWon;
}

void Tournament::UpdateTourData(const Data& data) {
  PlayerDataModel& player = Profile();
  Preferences& kept = preferences();
  // Has to come before the new name is kept: Begin copies the present TOUR_NAME as that of the old
  // tournament.
  if (!data.tournament_id.empty() && data.tournament_id != player.tournament_id) Begin(data.tournament_id);
  const auto keep = [&kept](const char* key, const std::string& text) {
    // An empty field leaves the stored value alone, unlike the two for the next tournament below,
    // where empty means that there is none.
    if (!text.empty()) kept.SetText(key, text);
  };
  keep(TOUR_START_TIME, data.start_time);
  keep(TOUR_END_TIME, data.end_time);
  keep(TOUR_NAME, data.season_name);
  constexpr const char* REG_USER = "reg_this_user";
  // REG_USER isn't an id that can be entered. Kept as empty, it makes CheckNextTournament stop.
  kept.SetText(NEXT_TOUR_ID, data.next_tournament_id == REG_USER ? "" : data.next_tournament_id);
  kept.SetText(NEXT_TOUR_DATE, data.next_tournament_date);
  // The name is asked for while this tournament runs, unless the stored id shows that the player
  // has entered it.
  if (kept.GetText(CHECK_TOUR_POPUP) != player.tournament_id) showTourPopup = data.status == kRunning;
  tournamentStatus = data.status;
  kept.Save();
}

// The profile is written last: killed before that, the game finds the last tournament, and does it all again.
void Tournament::Begin(const std::string& id) {
  PlayerDataModel& player = Profile();
  if (!player.tournament_id.empty()) {
    // The old fields are about to be overwritten. Going from a second tournament to a third, the
    // gifts of the first are paid here, and then the second moves into their place.
    AddRewards(Untold().reward, PayOldGifts());
    preferences().SetText(OLD_TOUR_ID, player.tournament_id);
    preferences().SetText(OLD_TOUR_NAME, preferences().GetText(TOUR_NAME));
    preferences().SaveNow();
    player.oldTournament_id = player.tournament_id;
    player.crownsOldTournament = player.crownsTournament;
    player.oldClaimedPersonalReward = player.claimedPersonalReward;
  }
  const GuestEntrant& guest = player.guestEntrant;
  // Someone who took part in this same tournament as a guest goes on with those stars and claims;
  // else both start at 0.
  const bool wasGuestIn = guest.tournament_id == id;
  player.crownsTournament = wasGuestIn ? guest.stars : 0;
  player.claimedPersonalReward = wasGuestIn ? guest.claimed : 0;
  player.tournament_id = id;
  player.NeedSave();
  PlayerDataService::Instance()->ForceSave(true);
  tournamentRank = 0;
  // A gain in the last tournament must not be told as a new place in this one.
  callUpdateScore = false;
}

void Tournament::FilterRewardTournament(Data data) {
  // Half a table is refused, and the one known before stays.
  if (data.tour_reward.empty() || data.personal_reward.empty()) return;
  for (auto& band : data.tour_reward) DropUnusable(band.reward);
  // Just the content is filtered. A gift that ends up empty keeps its position, so the number of
  // claimed gifts still points to the right one.
  for (auto& gift : data.personal_reward) DropUnusable(gift.reward);
  data.personal_reward.resize(std::min(data.personal_reward.size(), kGifts));
  rewards = std::move(data.tour_reward);
  personalRewards = std::move(data.personal_reward);
}

// ---- From one tournament to the next

void Tournament::CheckNextTournament(Answer answer) {
  const std::string next = preferences().GetText(NEXT_TOUR_ID);
  if (next.empty()) return answer(Told::Nothing);
  if (!hasChest) return Enter(next, answer);
  // The chest belongs to the present id, which Begin replaces on entering. Without an answer the
  // next tournament isn't entered, and the chest can be tried again.
  ClaimChest(
      [this, next, answer](Told told) { told == Told::NoAnswer ? answer(told) : Enter(next, answer); });
}

void Tournament::Enter(const std::string& id, const Answer& answer) {
  const auto take = [this, answer](const std::string& text) {
    const auto data = ReadTournamentData(text);
    if (!data) return answer(Told::NoAnswer);
    Take(*data);
    MessageBus::Announce(Message(MessageBusType::CloseRewardTournament));
    answer(Told::News);
  };
  const auto fail = [answer](const ResultData& fault) {
    answer(fault.result_code == ResultData::kNoTournament ? Told::Nothing : Told::NoAnswer);
  };
  TournamentService().CheckTournament(Profile().tournamentUsername, id, take, fail);
}

// Another device of the player may have opened it.
void Tournament::ClaimChest(Answer answer) {
  const auto ask = [this, id = Profile().tournament_id, answer] {
    // After the cloud's news the profile may have moved on to another tournament, or may hold this
    // chest as given. Either way there is nothing left to ask for.
    const bool isOpened = Profile().tournament_id != id || Profile().givenOnce.Has(ChestOfTournament(id));
    if (!isOpened) return AskForChest(id, answer);
    hasChest = false, isClaimed = true;
    answer(Told::OpenedBefore);
  };
  CloudSync::AfterNews(ForThisPlayer(ask));
}

void Tournament::AskForChest(const std::string& id, const Answer& answer) {
  const auto take = [this, id, answer](const std::string& text) {
    // Its songs would be a child's: the chest is asked for again.
    if (!whoPlays().IsGrownUp()) return answer(Told::NoAnswer);
    const Json::Parsed parsed = Json::Parse(text);
    // An unreadable reply changes nothing: askedChest stays set, so IsChestLost can still tell
    // that the chest is owed.
    if (!parsed) return answer(Told::NoAnswer);
    const Json& reply = parsed.value;
    const int rank = int(reply["rank"].AsInt(-1));
    std::vector<QuestReward> won;
    hasChest = false, isClaimed = true;
    if (rank < 0) EndAskingFor(id);
    if (rank < 0 || !ReadJson(reply["reward"], won)) return answer(Told::Nothing);
    DropUnusable(won);
    // Giving, ending the request and noting the win happen in one call under the chest's name, so
    // a second reply for it gives nothing more. `won` is copied into the profile, as it is read
    // again below.
    const auto give = [&won, rank] {
      GiveAll(won);
      Profile().askedChest.clear();
      if (!won.empty()) Untold() = {won, rank, TournamentName()};
    };
    if (!PlayerDataService::Instance()->GiveOnce(ChestOfTournament(id), give))
      return answer(Told::OpenedBefore);
    if (won.empty()) return answer(Told::Nothing);
    CloudSync::SyncLocalData();  // the other devices are to know
    tournamentRank = rank;
    answer(Told::News);
  };
  const auto fail = [this, id, answer](const ResultData& fault) {
    // Whom the service doesn't know there has nothing to wait for.
    const bool isAnswer = fault.result_code == ResultData::kUserNotFound;
    if (isAnswer) {
      hasChest = false, isClaimed = true;
      EndAskingFor(id);
    }
    answer(isAnswer ? Told::Nothing : Told::NoAnswer);
  };
  const auto ask = [id, answer, take, fail](bool isSaved) {
    // The service isn't asked unless the save has succeeded.
    isSaved ? TournamentService().ClaimReward(id, take, fail) : answer(Told::NoAnswer);
  };
  // Written to disk before the request: if the game is killed after the service has marked the
  // chest as claimed, the next run still finds that it was asked for.
  Profile().askedChest = id;
  ProfileFile::SaveForGoodInBackground(Profile().ToJson(), ForThisPlayer(ask));
}

// ---- While the player is at home

bool Tournament::IsNewsDue() const {
  constexpr double kCounting = 3;  // seconds that the service has for the last points
  const Moment now = Now();
  // Two seconds after the end of a known tournament nothing is due yet, after four it is. If the
  // state isn't known, the wait is skipped.
  return needCheckTournament || (now.phase == Phase::Over && (now.seconds > kCounting || !isKnown_));
}

void Tournament::LookAfter() {
  // Called every second, this mostly ends here: a look is under way, the pause isn't over, or
  // nothing is due.
  if (isLooking_ || !HasCome(looksAgainAt_, Time().RealTime()) || !IsNewsDue()) return;
  isLooking_ = true;
  Check([this](Told told) {
    // The check may have brought new times, so the phase is read again. The next tournament is
    // entered just when there was an answer and this one is still over.
    const bool mayEnter = told != Told::NoAnswer && Now().phase == Phase::Over;
    if (!mayEnter) return Rest(told);
    CheckNextTournament([this](Told next) { Rest(next); });
  });
}

// What brought nothing is tried again after a minute, then after two, four, at most ten.
void Tournament::Rest(Told told) {
  constexpr double kShortest = 60, kLongest = 600;
  isLooking_ = false;
  // From 0 the pause becomes 60, then 120, 240 and 480; 960 is cut to 600. An answer that leaves
  // nothing due sets it back to 0, but one after which news is still due lengthens it like a
  // failure.
  pause_ = told != Told::NoAnswer && !IsNewsDue() ? 0 : std::clamp(pause_ * 2, kShortest, kLongest);
  looksAgainAt_ = Time().RealTime() + pause_;
  // Sent after a failure as well, so that home's card can say so.
  MessageBus::Announce(Message(MessageBusType::UpdateHomeTournament));
}
