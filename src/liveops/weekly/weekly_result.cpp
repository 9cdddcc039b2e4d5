/*
 * Shows the weekly board below a result and decides where its two buttons lead. ShowRun comes
 * first: it notes the song and the rank before the play, on which the board, the counting and the
 * buttons rest. Until Present runs, the player's row keeps the old rank; Present then counts it to
 * the new one. A button's song goes through Play, which either starts it or asks for a video, and
 * in that case the play goes on when the video's message arrives.
 */
#include "ads/ad_helper.h"
#include "config/framework/feature_configs.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "liveops/weekly/weekly_challenge_main_ui.h"
#include "liveops/weekly/weekly_samples.h"
#include "navigation/scene_manager.h"
#include "results/screen/result_ending.h"
#include "results/suggestions/result_suggest_song.h"

using Orvane::LeaderboardItem, Orvane::LeaderboardItemViewModel, Orvane::WeeklyChallengeController;

// Below the result of a weekly play: the board, and the way to the next song of the week.
class WeeklyResult : public ResultEnding {
 public:
  Ref<RecyclingList> list;
  Ref<LeaderboardItem> self;

  void ShowRun(const RunResult& run, float header, bool isFirst) override;
  void StartInit() override {}
  void Present() override;

  ResultButtons Buttons() const override;
  void OnReplay() override { IsOver() ? GoHome(MergeSceneType::HOME) : Play(played_); }
  void OnNext() override { IsOver() ? GoHome(MergeSceneType::BATTLE_MODE) : Play(Next()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void ShowSample() { ShowSampleWeek(3, false); }
  void ShowSampleEmpty() { ShowSampleWeek(1, false); }
  void ShowSampleLong() { ShowSampleWeek(5, true); }

 private:
  void ShowSampleWeek(int played, bool isLong);
  // No play counts any more: both buttons lead home, where the next week begins.
  static bool IsOver() { return WeeklyChallengeController::Instance()->IsChallengeEnded(); }
  SongRow Next() const;  // one that wasn't played yet, else the one after this
  void Play(const SongRow& song);
  static void GoHome(MergeSceneType tab) {
    ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, tab);
  }
  void OnVideoWatched(Message& message);
  void ShowBoard();
  void ShowRank(int rank);

  SongRow played_;
  // The models behind the list, refilled by ShowBoard.
  std::vector<LeaderboardItemViewModel> rows_;
  // 0 stands for no earlier rank, and ShowBoard then leaves the row alone.
  int rankBefore_ = 0;
  bool wasOver_ = false, isPresented_ = false;
};
DESCRIBE(WeeklyResult) {
  field("list", &WeeklyResult::list).Required();
  field("self", &WeeklyResult::self).Required();
  method("ShowSample", &WeeklyResult::ShowSample);
  method("ShowSampleEmpty", &WeeklyResult::ShowSampleEmpty);
  method("ShowSampleLong", &WeeklyResult::ShowSampleLong);
}

void WeeklyResult::OnCreated() {
  list->View().moved.Add(this, [this](Vec2) { scrolled(list->View().Offset().y); });
  // The opponents may arrive after the result has been shown, so the board is drawn again then.
  WeeklyChallengeController::Instance()->OnOpponentsCome.Add(this, &WeeklyResult::ShowBoard);
}

void WeeklyResult::OnEnabled() {
  MessageBus::Hear(MessageBusType::WatchRewardAdsToPlayWeeklyChallenge, this, &WeeklyResult::OnVideoWatched);
}

// Midnight changes what the buttons do.
void WeeklyResult::OnFrame() {
  // True just in the frame where the answer changes. As wasOver_ starts false, a result opened
  // after the end announces in its first frame too.
  if (std::exchange(wasOver_, IsOver()) != IsOver())
    MessageBus::Announce(Message(MessageBusType::ResultSongSuggestion));
}

// ---- The board

void WeeklyResult::ShowRun(const RunResult& run, float header, bool) {
  // Has to stand before played_ is set. Showing the same song again keeps the rank that was noted
  // first.
  if (played_ != run.song) rankBefore_ = WeeklyChallengeController::Instance()->RankBeforeLastPlay();
  played_ = run.song;
  list->padding.top = header;
  ShowBoard();
}

void WeeklyResult::ShowBoard() {
  ShowWeeklyBoard(*list, *self, rows_);
  list->MoveTo(0, list->padding.top);
  // Puts the old rank back over the row just drawn, so that Present has somewhere to count from.
  if (!isPresented_ && rankBefore_ > 0) ShowRank(rankBefore_);
}

void WeeklyResult::ShowRank(int rank) {
  LeaderboardItemViewModel own = WeeklyChallengeController::Instance()->GetSelfLeaderBoardItemViewModel(true);
  // Just the rank is swapped; the score and the rest are already the present ones.
  own.Rank = rank;
  self->SetLeaderboardItemViewModel(own, WeeklyChallengeController::Instance()->IsRankAShare(rank), true);
}

// Places that were won are counted up.
void WeeklyResult::Present() {
  constexpr float kCounts = 0.6f;
  if (std::exchange(isPresented_, true)) return;
  const int rank = WeeklyChallengeController::Instance()->GetPlayerRank().first;
  // A smaller number is the better place. From 7 to 12 nothing was won and the new rank stands at
  // once; from 12 to 7 it is counted.
  if (rankBefore_ <= rank) return ShowRank(rank);
  TweenNumber(*this, float(rankBefore_), float(rank), kCounts, [this, shown = rankBefore_](float at) mutable {
    // The row is set only when the rounded number changes: 11.6 still counts as 12, while 11.4
    // shows 11.
    if (std::exchange(shown, int(std::lround(at))) != shown) ShowRank(shown);
  });
}

// ---- The buttons

SongRow WeeklyResult::Next() const {
  const WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  if (const SongRow unplayed = week.NextUnplayed()) return unplayed;
  const auto songs = week.GetWeeklyChallengeSongListData();
  if (songs.empty()) return nullptr;
  const auto here = std::ranges::find(songs, played_, &Orvane::WeeklyChallengeSongData::SongData);
  // Goes round: after the last song, or for one that isn't in this week's list, comes the first.
  // An empty list has already given nullptr, which Play ignores.
  return (here == songs.end() || here + 1 == songs.end() ? songs.front() : here[1]).SongData;
}

ResultButtons WeeklyResult::Buttons() const {
  const WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  if (IsOver()) return {{"Home"}, {"WeeklyNext"}, true};
  const bool hasUnplayed = week.NextUnplayed() != nullptr,
             areVideos = WeeklyChallengeController::Config()->ReplayRewardAds;
  // A next song that is still unplayed needs no video; once none is left, the next one is a repeat
  // like the replay.
  return {{"Replay", areVideos}, {"NextSong", areVideos && !hasUnplayed}, hasUnplayed};
}

void WeeklyResult::Play(const SongRow& song) {
  if (!song) return;
  // Nothing starts here in this case; OnVideoWatched goes on with the play.
  if (WeeklyChallengeController::Instance()->IsSongReplayAds(song->id))
    return AdHelper::Instance()->WatchRewardAdsToPlayWeeklyChallenge(song->id,
                                                                     WeeklyChallengeController::kFrom, "");
  PlayRequest request = WeeklyChallengeController::RequestFor(song);
  // The next song may be a repeat in the week, but only the song of this result counts as a
  // replay.
  request.isReplay = song == played_;
  plays(request);
}

void WeeklyResult::OnVideoWatched(Message& message) {
  auto request = WeeklyChallengeController::Instance()->RequestAfterVideo(message);
  if (!request) return;
  // Set as in Play, since the controller's request comes without knowing which song this result is
  // for.
  request->isReplay = request->song == played_;
  plays(*request);
}

void WeeklyResult::ShowSampleWeek(int played, bool isLong) {
  Orvane::MakeWeekForSample(played, isLong, [this, owner = Ref(this)] {
    if (!owner) return;
    // Keeps ShowBoard from putting an old rank over the sample's own.
    isPresented_ = true;
    ShowBoard();
  });
}
