/*
 * Runs the row under a result's score: the place on the song's board, sharing and friends. ShowRun
 * decides what this run may show and lays the row over the given header; Present later lets the
 * friends appear, and news of boards, rankings and accounts redraws parts of it. An active trophy
 * serves as the memory that there is a board, and place, friends and account changes ask it before
 * they do anything. best_ belongs to the header and gives way to the friends.
 */
#include "results/presentation/result_standing.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/ui/canvas.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/share/social_post.h"
#include "rankings/songs/level_ranking_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ResultStanding) {
  field("line", &ResultStanding::line).Required();
  field("trophy", &ResultStanding::trophy).Required();
  field("share", &ResultStanding::share).Required();
  field("signIn", &ResultStanding::signIn).Required();
  field("place", &ResultStanding::place).Required();
  field("friends", &ResultStanding::friends).Required();
  method("ShowLeaderBoard", &ResultStanding::ShowLeaderBoard);
  method("Share", &ResultStanding::Share);
}

void ResultStanding::OnCreated() {
  // The string that comes with the news is ignored: ShowPlace looks up the board of the present
  // run, so news of another song just writes the same place again.
  LevelRankingService::Instance()->onSongBoard.Add(this, [this](const std::string&) { ShowPlace(); });
}
void ResultStanding::OnEnabled() {
  MessageBus::Hear(MessageBusType::FinishSyncLevelRanking, this, &ResultStanding::OnFriends);
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &ResultStanding::OnAccount);
  MessageBus::Hear(MessageBusType::SharedForAnalytic, this, &ResultStanding::OnShared);
}

void ResultStanding::ShowRun(std::shared_ptr<const RunResult> run, const NewResultScrollAnim& header,
                             bool isFirst) {
  constexpr float kAbove = 23;  // from the best line's top to that of what can be pressed around it
  // The same run may be shown again over another header and then keeps its friends; another run
  // starts without them until Present. Compared before the move below, which leaves run empty.
  if (run != run_) {
    isPresented_ = false;
    friends->object().SetActive(false);
  }
  run_ = std::move(run);
  // Each header has a best line of its own, so it is looked up anew.
  best_ = header.object().Find("Best");
  RectOf(object()).position.y = RectOf(header.object()).position.y;
  RectOf(*line).position.y = RectOf(*best_).position.y + kAbove;
  // A board needs open rankings, a normal play and a song that isn't local.
  const bool hasBoard = LevelRankingService::IsOpen() && run_->song && run_->mode == GAME_PLAY_MODE::NORMAL &&
                        run_->song->GetTypeData() != ItemSongType::LOCAL_SONG;
  trophy->SetActive(hasBoard && !isFirst);
  share->SetActive(SocialPost::IsOpen() && run_->song && !isFirst);
  if (signIn->IsActive()) best_->SetActive(false);
  ShowPlace();
}

void ResultStanding::ShowPlace() {
  if (!run_ || !run_->song || !trophy->IsActive()) return;
  const SongRankingGlobal* const board =
      LevelRankingService::Instance()->KnownBoard(LevelRankingService::BoardOf(*run_->song));
  // Places count from 1, so 0 means that the player has none. Then, or while no board is known,
  // the text is empty.
  place->SetText(board && board->index_me > 0 ? std::to_string(board->index_me) : "");
}

// Somebody else has another place, and other friends.
void ResultStanding::OnAccount(Message&) {
  if (!run_ || !run_->song || !trophy->IsActive()) return;
  // What is seen belongs to the account before, so it goes at once and doesn't wait for the new
  // board.
  place->SetText("");
  friends->object().SetActive(false);
  best_->SetActive(!signIn->IsActive());
  LevelRankingService::Instance()->FetchGlobalLeaderboard(run_->song->id, run_->song->qrdID, run_->score);
}

void ResultStanding::Present() {
  isPresented_ = true;
  ShowFriends();
}

// In place of the best score.
void ResultStanding::ShowFriends() {
  // Friends wait for the end of the presentation, and news that comes while they are seen doesn't
  // build them again. For news that came too early, Present calls this once more.
  if (!isPresented_ || !trophy->IsActive() || friends->object().IsActive()) return;
  // The best line stays if ShowRankingInfo returns false.
  if (friends->ShowRankingInfo(*run_->song)) best_->SetActive(false);
}
void ResultStanding::OnFriends(Message&) {
  ShowFriends();
}

void ResultStanding::Follow(float scrolled) {
  object().Get<NewResultScrollAnim>()->Follow(scrolled);
  CanvasGroup& group = *object().Get<CanvasGroup>();
  // Read after the line above has set alpha. An unseen row must not catch touches: with the
  // default multiplier, 150 scrolled gives 1 - 0.15 * 5 = 0.25, which becomes 0 and lets them
  // through.
  group.blocksTouches = group.alpha > 0;
}

void ResultStanding::ShowLeaderBoard() {
  AnalyticsHelper::Instance().LogOpenLeaderBoardClick("result");
  SV_Root::Instance()->LoadScreen("LeaderboardPopup", run_->song);
}

void ResultStanding::Share() {
  const bool isSong = run_->mode == GAME_PLAY_MODE::NORMAL;
  ShareDataRepones share;
  // A normal run goes by its song's name, a challenge by the name of its mode.
  share.songName = isSong ? run_->song->songName : std::string(EnumName(run_->mode));
  share.rawDataUser = {{.name = LevelRankingService::OwnName(), .score = run_->score, .me = true}};
  SocialPost::ShareScreenshot(std::move(share),
                              isSong ? TYPESCENESHARE::normalResultScore : TYPESCENESHARE::challengeResult);
}
void ResultStanding::OnShared(Message&) {
  AnalyticsHelper::Instance().LogNormalAnalytic("ResultScoreShare_shared");
}

// Needs a ShowRun before it, since that is what finds best_.
void ResultStanding::ShowSample(const std::string& its, bool isLong) {
  trophy->SetActive(true);
  share->SetActive(true);
  place->SetText(its);
  friends->object().SetActive(true);
  isLong ? friends->ShowSampleLong() : friends->ShowSample();
  best_->SetActive(false);
}
