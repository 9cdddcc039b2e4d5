/*
 * Shows the running season either as number and countdown alone or, where a list is set, with the
 * top players and the player's own row. Load asks for the season; its answer leads on to unclaimed
 * rewards and, with a list, to the board and the own rank. Results and failures go through
 * ShowState, which picks the one state object to show and then redraws the own row. OnFrame keeps
 * the countdown current, asks again when the season has run out, and turns a pull on the list into
 * a reload. Load and hiding renew question_, through which the answers for season and board are
 * bound.
 */
#include "rankings/seasons/season_board.h"

#include <cstdio>

#include "config/country/geo_location_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_account.h"
#include "playerdata/player_data_service.h"
#include "session/sign_in.h"
#include "ui/text/fill_text.h"

DESCRIBE(SeasonBoard) {
  using Board = SeasonBoard;
  field("seasonTxt", &Board::seasonTxt).Required();
  field("timeLeftTxt", &Board::timeLeftTxt).Required();
  field("known", &Board::known).Required();
  field("loading", &Board::loading).Required();
  field("failed", &Board::failed).Required();
  // The references from here on may be unset: a board without a list shows only season and
  // countdown, so loopList, userUI and popup are tested before use.
  field("loopList", &Board::loopList);
  field("empty", &Board::empty);
  field("hasBands", &Board::hasBands);
  field("userUI", &Board::userUI);
  field("signIn", &Board::signIn);
  field("popup", &Board::popup);
  field("rankChestTxt", &Board::rankChestTxt);
  field("rewardChestTxt", &Board::rewardChestTxt);
  method("Load", &Board::Load);
  method("SignIn", &Board::SignIn);
  method("ShowSample", &Board::ShowSample);
  method("ShowSampleLong", &Board::ShowSampleLong);
  method("ShowSampleEmpty", &Board::ShowSampleEmpty);
  method("ShowSampleFailed", &Board::ShowSampleFailed);
  method("ShowSampleChest", &Board::ShowSampleChest);
}

namespace {

constexpr double kBetweenQuestions = 60;  // seconds

// The own rank is only known of somebody with an account.
bool IsSignedIn() {
  return !Profile().facebook_id.empty();
}
APIRankingController& Seasons() {
  return *APIRankingController::Instance();
}

// A hundred users in falling order, points from 12800 down to 3197 and levels from 42 to 9. The
// names repeat when there are fewer than a hundred, but there must be at least one.
std::vector<BattleMode::UserRankingModel> SampleUsers(const std::vector<std::string>& names) {
  std::vector<BattleMode::UserRankingModel> users;
  for (int i = 0; i < 100; ++i)
    users.push_back({.facebook_id = "a" + std::to_string(i),
                     .facebook_name = names[size_t(i) % names.size()],
                     .country = SampleTexts::kCountries[i % 8],
                     .level = 42 - i / 3,
                     .battle_points = 12800 - 97 * i});
  return users;
}

}  // namespace

// ---- Its life

void SeasonBoard::OnEnabled() {
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &SeasonBoard::OnNews);
  MessageBus::Hear(MessageBusType::GetUserSeasonReward, this, &SeasonBoard::OnReward);
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &SeasonBoard::OnLanguage);
  if (popup) popup->object().SetActive(false);
  // Forgetting what was shown makes the next frame write both texts again.
  shownSeason_ = {};
  // A reward that already waits is told at once, without waiting for the answer that Load asks
  // for.
  TellReward();
  Load();
}

void SeasonBoard::OnDisabled() {
  // The flags are cleared by hand because the answers that would clear them are no longer wanted.
  // Left set, isLoading_ would hold back the question at a season's end, and isReloading_ every
  // later pull.
  question_.Renew();
  isLoading_ = isReloading_ = false;
}

// The menu lies below the board, and leaves all to it.
bool SeasonBoard::IsInFront() const {
  // Within a view it counts as in front at once; outside of one only while the root has no screen.
  return object().GetInParents<SVView>() || !SV_Root::Instance()->HaveScreen();
}

void SeasonBoard::OnFrame() {
  ShowSeason();
  const double now = Time().RealTime();
  // Season 0 means that none is known yet, so its missing time must not pass for an end.
  const bool isOver = Seasons().serverSeason != 0 && Seasons().TimeLeft() == 0;
  // While the answers still bring a season without time left, this repeats, but no sooner than 60
  // seconds after the last Load: asked at 100, again at 160. Every Load counts, also one from "Try
  // again" or a finished sync.
  if (isOver && !isLoading_ && IsInFront() && (!askedAt_ || HasCome(*askedAt_ + kBetweenQuestions, now)))
    Load();
  if (popup && popup->object().IsActive() && IsPressedElsewhere(popup->object())) HideBand();
  if (!loopList) return;
  constexpr float kPull = -50;
  const ScrollView& view = loopList->View();
  // A pull counts when the finger lets go, not while it drags: dragged in the last frame, no
  // longer in this one, and beyond -50. Let go at -60 it reloads, at -40 it doesn't.
  if (wasDragged_ && !view.IsDragged() && view.Offset().y < kPull) OnPulled();
  wasDragged_ = view.IsDragged();
}

void SeasonBoard::OnNews(Message&) {
  if (IsInFront()) Load();
}
void SeasonBoard::OnReward(Message&) {
  TellReward();
}
void SeasonBoard::OnLanguage(Message&) {
  // The minute may be unchanged, so without this the texts would stay in the old language until
  // the next one.
  shownSeason_ = {};
}

// ---- The season

bool SeasonBoard::IsKnown() const {
  // With a list, rows are what counts; a season number alone would show an empty board as known.
  return loopList ? !dataRanking_.empty() : Seasons().serverSeason != 0;
}

void SeasonBoard::Load() {
  isLoading_ = true;
  askedAt_ = Time().RealTime();
  // What is already there stays in view during a reload; the loading state is for the first time
  // only.
  ShowState(IsKnown() ? known : loading);
  // Renewed before the new question is bound, so that this one belongs to the latest round.
  question_.Renew();
  Seasons().FetchSeasonRanking(
      question_.Answer(*this, [this](const BattleMode::ResultDataSession& reply) { TakeSeason(reply); }));
}

void SeasonBoard::TakeSeason(const BattleMode::ResultDataSession& reply) {
  isLoading_ = false;
  // The data is optional even in a reply marked as done, so both are tested.
  if (reply.result_code != BattleMode::ResultData::kDone || !reply.data) return Fail();
  if (IsSignedIn()) AskForReward();
  if (!loopList) return ShowState(known);
  // The state is not changed here: with a list, a first load keeps showing `loading` until the top
  // players arrive or fail.
  AskForBoard();
}

// What is there already stays.
void SeasonBoard::Fail() {
  // The loading row has to go first, since IsKnown judges by the rows.
  EndPull();
  ShowState(IsKnown() ? known : failed);
}

void SeasonBoard::AskForBoard() {
  // Board and own rank are asked side by side and may arrive in either order. The rank's answer
  // only redraws the own row, which reads its values from the controller.
  Seasons().GetTop100(
      question_.Answer(*this, [this](const BattleMode::ResultDataTop100& top) { TakeTop(top); }));
  if (!IsSignedIn()) return;
  Seasons().GetRankMe(question_.Answer(*this, [this](const BattleMode::ResultDataIndexMe&) { ShowUser(); }));
}

// One after the other, until one stays as it is.
void SeasonBoard::AskForReward(int before) {
  const int season = Seasons().SeasonToClaim();
  // If season 5 is answered and 4 is next, 4 is asked for; if 5 comes up again, its claim changed
  // nothing and the chain ends instead of asking forever. Zero or less means there is none to
  // claim.
  if (season <= 0 || season == before) return;
  // Not bound through question_, so the chain goes on when the board is loaded again or hidden.
  // The reference tells whether the board still exists.
  Seasons().GetUserSeason(season, [self = Ref(this), season](const BattleMode::ResultDataUserSeason&) {
    if (self) self->AskForReward(season);
  });
}

// Whoever comes first tells it; the others find nothing.
void SeasonBoard::TellReward() {
  if (auto reward = Seasons().TakeUntoldReward())
    SV_Root::Instance()->LoadPopup("BattleRankingSeasonEndedPopup", std::move(*reward), true);
}

void SeasonBoard::ShowSeason() {
  constexpr int64_t kMinute = 60000;
  const APIRankingController& seasons = Seasons();
  // Called each frame, but the texts change only with the season or the full minute: 125000 ms
  // count as 2 until less than 120000 are left.
  const std::pair now(seasons.serverSeason, seasons.TimeLeft() / kMinute);
  if (now.first == 0 || now == shownSeason_) return;
  shownSeason_ = now;
  seasonTxt->SetText(FillText("922", {std::to_string(now.first)}));
  timeLeftTxt->SetText(CountDownText(seasons.TimeLeft()));
}

// The two largest units that matter: from one day on days and hours, below that hours and minutes,
// each rounded down. With the fallback texts, 976320000 ms (11.3 days) give "11d 07h remain" and
// 18180000 ms give "05h 03m remain".
std::string SeasonBoard::CountDownText(int64_t timeLeft) {
  constexpr int64_t kMinute = 60000, kHour = 60 * kMinute, kDay = 24 * kHour;
  const bool hasDays = timeLeft >= kDay;
  const auto part = [](int64_t count, const char* unit, const char* fallback) {
    char digits[24];
    // Two digits at least; a longer count is not cut.
    std::snprintf(digits, sizeof digits, "%02d", int(count));
    return digits + Localization::Get(unit, fallback, false, false);
  };
  const std::string first =
      hasDays ? part(timeLeft / kDay, "1432", "d") : part(timeLeft / kHour, "1433", "h");
  const std::string second =
      hasDays ? part(timeLeft % kDay / kHour, "1433", "h") : part(timeLeft % kHour / kMinute, "1434", "m");
  return first + " " + second + " " + Localization::Get("1426", "remain", false, false);
}

// ---- The board

PromotionText SeasonBoard::GetPromotionData(int rank) {
  // Relies on bands sorted by rising first place. With bands that begin at 1, 4 and 11, place 5
  // gets the second, as 4 is reached and 11 is not. Place 0 means unranked and gets the marker -1;
  // beyond 100 it is the last band, whatever its first place.
  const std::vector<PromotionText>& bands = Seasons().promotions;
  constexpr int kOnBoard = 100;
  if (rank == 0 || bands.empty()) return {.rank = -1};
  if (rank > kOnBoard) return bands.back();
  size_t band = 0;
  while (band + 1 < bands.size() && bands[band + 1].rank <= rank) ++band;
  return bands[band];
}

std::vector<RankingBattleModeModel> SeasonBoard::RowsOf(
    const std::vector<BattleMode::UserRankingModel>& users, bool hasBands) {
  const std::vector<PromotionText>& bands = Seasons().promotions;
  const std::string& mine = Profile().facebook_id;
  std::vector<RankingBattleModeModel> rows;
  const auto addBand = [&](size_t band) {
    rows.push_back({.typeItem = ERankBMItem::Promotion, .promotionData = bands[band]});
  };
  if (users.empty()) return rows;
  // Band 0 goes above all players, so the loop begins with the second.
  size_t next = 1;
  if (hasBands && !bands.empty()) addBand(0);
  for (size_t i = 0; i < users.size(); ++i) {
    const int rank = int(i) + 1;
    // A band goes right before the player at its first place, but not before the last one listed.
    // With a band from 11 on, 11 players leave it out and 12 show it, followed by two of them.
    if (hasBands && next < bands.size() && bands[next].rank == rank && rank != int(users.size()))
      addBand(next++);
    const BattleMode::UserRankingModel& user = users[i];
    rows.push_back({.promotionData = hasBands ? PromotionText{.rank = -1} : GetPromotionData(rank),
                    .rank = rank,
                    .id = user.facebook_id,
                    .name = user.facebook_name,
                    .avatar = user.avatarType,
                    .level = user.level,
                    .battlePoints = user.battle_points,
                    .country = user.country,
                    .frame = user.avatarFrameType,
                    .medal = user.subFrameType,
                    .isMe = !mine.empty() && user.facebook_id == mine});
  }
  constexpr size_t kFull = 100;
  // A full list ends with the next band not yet placed, one at most. This is also where a band
  // beginning at exactly 100 ends up, as the loop passes it over.
  if (hasBands && users.size() == kFull && next < bands.size()) addBand(next);
  return rows;
}

void SeasonBoard::TakeTop(const BattleMode::ResultDataTop100& reply) {
  if (reply.result_code != BattleMode::ResultData::kDone || !reply.data) return Fail();
  isReloading_ = false;
  // The rows come from the controller's list; the reply serves only to tell success. They replace
  // all rows, a loading row included.
  ShowRows(RowsOf(Seasons().listTopUser, hasBands));
}

void SeasonBoard::ShowRows(std::vector<RankingBattleModeModel> rows) {
  // Stored before the list is told, because both functions below look rows up by index in this
  // member whenever the list calls them.
  dataRanking_ = std::move(rows);
  ShowState(dataRanking_.empty() ? empty : known);
  // It may come anew while somebody looks at it.
  loopList->idOf = [this](int index) {
    const RankingBattleModeModel& row = dataRanking_[size_t(index)];
    // A player is recognised by account id even at another place. Bands share one id among
    // themselves, and so do loading rows.
    return row.typeItem == ERankBMItem::RankItem ? std::hash<std::string>()(row.id) : size_t(row.typeItem);
  };
  const auto showRow = [this](int index) {
    const RankingBattleModeModel& model = dataRanking_[size_t(index)];
    if (model.typeItem == ERankBMItem::Loading) return &loopList->Take("loading");
    if (model.typeItem == ERankBMItem::Promotion) {
      SceneObject& band = loopList->Take("promotion");
      band.Get<RankPromotion>()->SetData(model);
      return &band;
    }
    SceneObject& row = loopList->Take("rankitem");
    row.Get<RankingBattleUser>()->SetData(model);
    return &row;
  };
  loopList->Show(int(dataRanking_.size()), showRow, true);
}

void SeasonBoard::ShowState(const Ref<SceneObject>& state) {
  for (const Ref<SceneObject>& one : {known, loading, failed, empty}) {
    if (one) one->SetActive(one == state);
  }
  // Has to come last, as ShowUser looks at whether `failed` is active.
  ShowUser();
}

// ---- The player's own row

void SeasonBoard::ShowUser() {
  if (!userUI) return;
  const PlayerDataModel& player = Profile();
  // Guests are invited only where signing in with Apple is active; elsewhere they see their own
  // row, without rank and points. Of row and invitation at most one is shown, and neither in the
  // failed state.
  const bool isInvited = !IsSignedIn() && SignInWithAppleHelper::IsActive();
  // In the tab it would lie over the way to try again.
  const bool hasRoom = !failed->IsActive();
  signIn->SetActive(isInvited && hasRoom);
  userUI->object().SetActive(!isInvited && hasRoom);
  const int rank = IsSignedIn() ? Seasons().Rank() : 0;
  userUI->SetData({.promotionData = hasBands ? PromotionText{.rank = -1} : GetPromotionData(rank),
                   .rank = rank,
                   .id = player.facebook_id,
                   .name = player.facebook_name.empty() ? player.username : player.facebook_name,
                   .avatar = Seasons().Avatar(),
                   .level = player.levelNew,
                   .battlePoints = IsSignedIn() ? Seasons().Point() : 0,
                   .country = GeoLocationManager::GetCountryCode(),
                   .frame = Seasons().Frame(),
                   .medal = Seasons().SubFrame(),
                   .isMe = true});
}

// The answer may come after the board is gone, hence the reference; a sign-in that was given up
// changes nothing.
void SeasonBoard::SignIn() {
  ::SignIn("ldb", [self = Ref(this)](bool isSignedIn) {
    if (self && isSignedIn) self->Load();
  });
}

// ---- What a chest holds

void SeasonBoard::ShowBand(const RankingBattleUser& row) {
  constexpr double kSameTouch = 0.4, kShown = 5;  // seconds
  constexpr float kGrows = 0.1f, kGap = 8;
  // A press on the chest itself counts as elsewhere for OnFrame, which may close the bubble before
  // the same touch gets here. So the same row opens it again only 0.4 seconds after closing:
  // closed at 10.0, a touch at 10.2 does nothing and one at 10.5 opens. Another row's chest opens
  // at once.
  const bool wasItsOwn = openBand_ == &row && !HasCome(bandClosedAt_ + kSameTouch, Time().RealTime());
  if (!popup || wasItsOwn) return;
  openBand_ = &row;
  const PromotionText& band = row.Data().promotionData;
  rankChestTxt->SetText(band.title);
  rewardChestTxt->SetText(band.content);
  SceneObject& bubble = popup->object();
  bubble.SetActive(true);
  // The height used below is only right after the new texts have been laid out.
  ForceLayout(bubble);
  // Below the chest, or above it where there is no room.
  const UiRect& chest = RectOf(row.chestImg->object());
  const auto corners = chest.WorldCorners();
  const float foot = bubble.parent()->ToLocal(corners[0]).y, top = bubble.parent()->ToLocal(corners[1]).y;
  const Rect page = RectOf(*bubble.parent()).Local();
  // With the page's lower edge at -300, a foot at -200 and a bubble 120 high, the end would be at
  // -328, so it goes above the chest.
  const bool isBelow = foot - kGap - popup->Height() > page.y;
  popup->pivot = {1, isBelow ? 1.0f : 0.0f};
  // The pivot is the edge towards the chest, the upper one below it and the lower one above it, so
  // the bubble grows away from it. The position counts from the page's middle: with a page from
  // -300 to 300 and the chest's top at -140, it is -132.
  popup->position.y = (isBelow ? foot - kGap : top + kGap) - (page.y + page.height / 2);
  // A growth still running from an earlier opening would work against the flat start set next.
  KillTweens(bubble);
  bubble.SetLocalScale(Vec2{1, 0});
  TweenScale(bubble, 1, kGrows);
  bandCloses_ = CallLater(kShown, [this] { HideBand(); }, {.owner = this});
}

void SeasonBoard::HideBand() {
  // ShowBand compares with this time. openBand_ is kept on purpose, since it tells whose chest was
  // closed.
  bandClosedAt_ = Time().RealTime();
  bandCloses_.Stop();
  popup->object().SetActive(false);
}

// ---- Pulled down, it loads anew, at most once a minute

void SeasonBoard::OnPulled() {
  // One pull at a time, and none without rows; a board that has none is loaded through Load.
  if (isReloading_ || dataRanking_.empty()) return;
  constexpr float kOpens = 0.25f, kShownFor = 1.5f;
  isReloading_ = true;
  ScrollView& view = loopList->View();
  dataRanking_.insert(dataRanking_.begin(), {.typeItem = ERankBMItem::Loading});
  loopList->SetCount(int(dataRanking_.size()));
  // The list's own motion is stopped before the tween takes the offset back to 0, or both would
  // move it.
  view.Stop();
  TweenNumber(*this, view.Offset().y, 0, kOpens, [&view](float offset) { view.SetOffset({0, offset}); });
  const double now = Time().RealTime();
  // Too soon after the last pull that asked, nothing is requested: the loading row shows for 1.5
  // seconds and goes again. A pull at 100 asks, one at 130 only shows, one at 160 asks.
  if (topAskedAt_ && !HasCome(*topAskedAt_ + kBetweenQuestions, now)) {
    CallLater(kShownFor, [this] { EndPull(); }, {.owner = this});
    return;
  }
  topAskedAt_ = now;
  // Only the board and the own rank are asked for, not the season, and the question is not
  // renewed.
  AskForBoard();
}

void SeasonBoard::EndPull() {
  isReloading_ = false;
  // New rows may have replaced the loading row by now, so the first row is looked at before it is
  // removed; otherwise a player or a band would be lost.
  if (dataRanking_.empty() || dataRanking_[0].typeItem != ERankBMItem::Loading) return;
  dataRanking_.erase(dataRanking_.begin());
  loopList->SetCount(int(dataRanking_.size()));
}

// ---- Samples

void SeasonBoard::ShowSeasonForSample() {
  constexpr double kLeft = 11.3 * 86400;
  Seasons().ShowForSample(kLeft);
  // Keeps an answer that is still under way from replacing the sample.
  question_.Renew();
  isLoading_ = false;
  ShowState(known);
}

void SeasonBoard::ShowSample() {
  ShowSeasonForSample();
  if (!loopList) return;
  ShowRows(RowsOf(SampleUsers({std::begin(SampleTexts::kNames), std::end(SampleTexts::kNames)}), hasBands));
  ShowUser();
}
void SeasonBoard::ShowSampleLong() {
  ShowSample();
  if (loopList) ShowRows(RowsOf(SampleUsers({SampleTexts::kLongTitle}), hasBands));
}
void SeasonBoard::ShowSampleEmpty() {
  ShowSeasonForSample();
  if (!loopList) return;
  ShowRows({});
  ShowUser();
}
void SeasonBoard::ShowSampleFailed() {
  ShowSeasonForSample();
  ShowState(failed);
}
void SeasonBoard::ShowSampleChest() {
  ShowSample();
  constexpr int kSomeRow = 1;
  // Row 1 is a player in both forms: with bands, row 0 is the first band. The delay gives the list
  // time to make its rows before one is taken.
  CallLater(0.3, [this] { ShowBand(*loopList->ShownItem(kSomeRow)->Get<RankingBattleUser>()); },
            {.owner = this});
}
