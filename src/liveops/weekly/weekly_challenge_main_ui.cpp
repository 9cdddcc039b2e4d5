/*
 * Runs the week's screen: a carousel of songs, the labels of the active one, the play button and
 * the board. Show sets it up once from the controller; after that the carousel's events renew the
 * labels and the controller's event renews the board. The button either starts a song or first
 * plays a video, whose end comes back as a message that starts the song.
 */
#include "liveops/weekly/weekly_challenge_main_ui.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "home/shell/home_tabs.h"
#include "liveops/weekly/weekly_samples.h"
#include "ui/text/fill_text.h"

using namespace Orvane;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(WeeklyChallengeMainUI) {
  using Screen = WeeklyChallengeMainUI;
  field("_carouselView", &Screen::_carouselView).Required();
  field("_songName", &Screen::_songName).Required();
  field("_artistName", &Screen::_artistName).Required();
  field("_highscore", &Screen::_highscore).Required();
  field("number", &Screen::number).Required();
  field("video", &Screen::video).Required();
  field("_leaderboardItemSelf", &Screen::_leaderboardItemSelf).Required();
  field("_loopListView", &Screen::_loopListView).Required();
  method("Close", &Screen::Close);
  method("OnPlayButtonClick", &Screen::OnPlayButtonClick);
  method("ShowWeeklyChallengeInfo", &Screen::ShowWeeklyChallengeInfo);
  method("ShowSample", &Screen::ShowSample);
  method("ShowSampleEmpty", &Screen::ShowSampleEmpty);
  method("ShowSampleLong", &Screen::ShowSampleLong);
}

namespace Orvane {

// The list keeps references to itself and to rows for building rows later, so both must outlive
// its use; the screen passes a member for that. Rows are filled before the list learns their
// number.
void ShowWeeklyBoard(RecyclingList& list, LeaderboardItem& self,
                     std::vector<LeaderboardItemViewModel>& rows) {
  const WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  rows = week.GetLeaderboardItemViewModels(true);
  // Just the player's own row can show a share in place of a number; the rows in the list pass
  // false for it.
  self.SetLeaderboardItemViewModel(week.GetSelfLeaderBoardItemViewModel(true),
                                   week.IsRankAShare(week.GetPlayerRank().first), true);
  list.Show(int(rows.size()), [&list, &rows](int index) {
    SceneObject& row = list.Take("LeaderBoardItem");
    row.Get<LeaderboardItem>()->SetLeaderboardItemViewModel(rows[size_t(index)], false, false);
    return &row;
  });
}

// ---- The screen

void WeeklyChallengeMainUI::OnEnabled() {
  MessageBus::Hear(MessageBusType::WatchRewardAdsToPlayWeeklyChallenge, this,
                   &WeeklyChallengeMainUI::OnVideoWatched);
}

void WeeklyChallengeMainUI::Show() {
  WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  const auto songs = week.GetWeeklyChallengeSongListData();
  // The flag is set and its old value tested in one step, so a second call doesn't add the
  // listeners again.
  if (std::exchange(_initialized, true)) return;
  // Closing here raises OnClose, so whoever needs it must listen before Show. It also ensures that
  // songs.end() - 1 below is a real song.
  if (songs.empty()) return Close();
  number->SetText(
      FillText("WeeklyNumber", {std::to_string(week.GetCurrentWeeklyChallengeData()->SeasonNumber)}));
  // Added before SetUpElement, so a cell that becomes active during the setup is heard too.
  _carouselView->OnActiveCellChanged.Add(this, &WeeklyChallengeMainUI::OnCarouselViewActiveCellChanged);
  const auto next = std::ranges::find(songs, week.NextUnplayed(), &WeeklyChallengeSongData::SongData);
  // Starts at the next unplayed song, or at the last one if none is left. With five songs, the
  // third gives index 2; when nothing is found, the end, 5, is cut to 4.
  _carouselView->SetUpElement(songs, int(std::min(next, songs.end() - 1) - songs.begin()));
  week.OnOpponentsCome.Add(this, &WeeklyChallengeMainUI::RefreshLeaderBoard);
  // Drawn now with what is there, and again when the opponents come.
  RefreshLeaderBoard();
  AnalyticsHelper::Instance().LogNormalAnalytic("weekly_challenge_open");
  if (!WeeklyChallengeController::CheckFirstOpen()) return;
  // Saved at once and before the explanation is shown, so that the first-time steps aren't
  // repeated if the app ends early.
  preferences().SetInt(WeeklyChallengeController::FirstTimeOpenCheck, 1);
  preferences().Save();
  MessageBus::Announce(Message(MessageBusType::ShowBotButtomNotification,
                               BotItemNotificationData{MergeSceneType::BATTLE_MODE, false}));
  ShowWeeklyChallengeInfo();
}

void WeeklyChallengeMainUI::RefreshLeaderBoard() {
  ShowWeeklyBoard(*_loopListView, *_leaderboardItemSelf, _leaderBoardItems);
}

void WeeklyChallengeMainUI::OnCarouselViewActiveCellChanged(const SongRow& song) {
  const WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  const auto best = week.GetPlayerSongData(song->id);
  _songName->SetPlainText(song->songName);
  _artistName->SetPlainText(ArtistLine(song->singerName));
  // Before the first play there is no entry, and the best is shown as 0.
  _highscore->SetText(FillText("WeeklyBest", {std::to_string(best ? best->score : 0)}));
  // The same question decides in OnPlayButtonClick, so the sign and what the button does agree.
  video->SetActive(week.IsSongReplayAds(song->id));
}

void WeeklyChallengeMainUI::ShowWeeklyChallengeInfo() {
  MessageBus::Announce(Message(MessageBusType::ShowWeeklyChallengeInfo));
}

void WeeklyChallengeMainUI::Close() {
  // Raised before Destroy, so listeners run while the screen still exists.
  OnClose();
  Destroy(object());
}

// ---- To a song. The screen goes as home does.

void WeeklyChallengeMainUI::OnPlayButtonClick() {
  const SongRow song = _carouselView->ActiveSong();
  if (!song) return;
  // Nothing starts yet on this path; OnVideoWatched goes on once the video is paid for.
  if (WeeklyChallengeController::Instance()->IsSongReplayAds(song->id))
    return AdHelper::Instance()->WatchRewardAdsToPlayWeeklyChallenge(song->id,
                                                                     WeeklyChallengeController::kFrom, "");
  // The click is logged just when the play was really started.
  if (!StartPlay(WeeklyChallengeController::RequestFor(song))) return;
  AnalyticsHelper::Instance().LogSongClick(song, WeeklyChallengeController::kFrom);
}

void WeeklyChallengeMainUI::OnVideoWatched(Message& message) {
  // The controller decides whether the message pays for another try; without a request nothing
  // starts.
  if (const auto request = WeeklyChallengeController::Instance()->RequestAfterVideo(message))
    StartPlay(*request);
}

// ---- Samples

void WeeklyChallengeMainUI::ShowSampleWeek(int played, bool isLong) {
  MakeWeekForSample(played, isLong, [self = Ref(this)] {
    // The screen may have been closed while the sample week was being made.
    if (self) self->Show();
  });
}

}  // namespace Orvane
