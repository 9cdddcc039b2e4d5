/*
 * Tells either the player's place in a song or the friend they passed, and hides itself when
 * neither applies. ShowRankingInfo decides and hands over to one of the two Tell methods, which
 * switch the label and the sliding part so that one of them is seen. The Tell for a passed friend
 * keeps the record; the challenge and the friend's popup work from it and do nothing without it.
 */
#include "rankings/friends/facebook_result_controller.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "navigation/messages/message_data.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "rankings/songs/level_ranking_service.h"
#include "rewards/notifications_manager.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(FacebookResultController) {
  using Line = FacebookResultController;
  field("lbLevelRanking", &Line::lbLevelRanking).Required();
  field("youBeatPlayerName", &Line::youBeatPlayerName).Required();
  field("youBeat", &Line::youBeat).Required();
  field("youBeatPlayerAvatar", &Line::youBeatPlayerAvatar).Required();
  field("btnSendNotify", &Line::btnSendNotify).Required();
  method("SendNotificationForFriend", &Line::SendNotificationForFriend);
  method("OpenFriend", &Line::OpenFriend);
  method("ShowSample", &Line::ShowSample);
  method("ShowSampleLong", &Line::ShowSampleLong);
}

// "3rd" where a language counts so, else the number.
std::string FacebookResultController::PlaceText(int rank) {
  const int place = rank + 1;
  const std::vector<std::string> endings =
      Split(Localization::Get("PlaceEndings", "", false, false), ' ');  // st nd rd th
  const bool isTeen = place / 10 % 10 == 1;
  // With the endings st, nd, rd and th, rank 2 is place 3 and takes index 2, "3rd"; rank 20 is
  // "21st"; rank 10 is 11, a teen, so "11th", and 111 goes the same way. Last digits 4 to 9 and 0
  // take the fourth ending.
  const size_t ending = isTeen || place % 10 == 0 ? 3 : std::min(size_t(place % 10) - 1, size_t(3));
  return std::to_string(place) + (endings.size() == 4 ? endings[ending] : "");
}

std::string FacebookResultController::ShortName(const std::string& name) {
  constexpr size_t kShown = 13;
  // Counted in code points, so a cut never splits a character of several bytes. A name of 13 stays
  // whole; one of 14 becomes 13 and three dots.
  const std::u32string letters = ToUtf32(name);
  return letters.size() > kShown ? ToUtf8(letters.substr(0, kShown)) + "..." : name;
}

bool FacebookResultController::ShowRankingInfo(const ConfigSongDataItem& song) {
  const LevelRankingService& service = *LevelRankingService::Instance();
  const std::string& key = song.GetCorrectSongId();
  // A negative rank must be ruled out before DicSong.at is reached, because `at` throws for a key
  // that is absent.
  const int rank = service.GetRankMeBySong(key);
  // A place among nobody says nothing.
  const bool hasFriends = NetworkReachability() != Reachability::None && rank >= 0 &&
                          service.infoAllSong().DicSong.at(key).listPlayer.size() > 1;
  object().SetActive(hasFriends);
  if (!hasFriends) return false;
  const auto passed = service.GetYouBeatPlayerBySong(key);
  // With nobody passed the place is told, and the result is still true. The preference, the
  // notification check and the log below belong to a passed friend only.
  if (!passed) return Tell(rank), true;
  Tell(*passed);
  preferences().SetInt("VIEW_LEADERBOARD", 1);
  NotificationsManager::Instance().CheckNotifi(NotificationType::G2_leaderBoard);
  AnalyticsHelper::Instance().LogNormalAnalytic("Song_beatfriend");
  return true;
}

void FacebookResultController::Tell(int rank) {
  youBeat->SetActive(false);
  lbLevelRanking->object().SetActive(true);
  lbLevelRanking->SetText(rank == 0 ? Localization::Get("163") : FillText("139", {PlaceText(rank)}));
}

void FacebookResultController::Tell(const InfoPlayerInSong& passed) {
  constexpr float kFrom = 160, kTime = 0.5f;
  youBeatPlayer_ = passed;
  lbLevelRanking->object().SetActive(false);
  youBeat->SetActive(true);
  // Switched on again, because the close callback of an earlier challenge hides it.
  btnSendNotify->SetActive(true);
  youBeatPlayerAvatar->Show({.userId = passed.player_id});
  youBeatPlayerName->SetPlainText(FillText("637", "[name]", ShortName(passed.player_name)));
  CanvasGroup& group = *youBeat->Get<CanvasGroup>();
  const auto slide = [this, &group](float share) {
    RectOf(*youBeat).position.x = kFrom * (1 - share);
    group.alpha = share;
  };
  // Set before the tween, so that the part does not first show at its old place. It starts at 160
  // and fully clear; at a share of 0.5 it stands at 80 with alpha 0.5, and it ends at 0.
  slide(0);
  TweenNumber(*youBeat, 0, 1, kTime, slide).SetEase(Ease::OutCubic);
  AudioEffectManager::Instance()->PlayEffectAddAvatar();
}

void FacebookResultController::SendNotificationForFriend() {
  if (!youBeatPlayer_) return;
  // The callback runs later, when this component may be gone, so it holds a Ref and tests it. The
  // button is hidden only then, not when the popup opens.
  const auto close = [self = Ref(this)] {
    Cantrels::SceneManager::Instance()->CloseScene();
    if (self) self->btnSendNotify->SetActive(false);
  };
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessageInviteFriends,
      MessageBoxDataModel(FillText("338", {youBeatPlayer_->player_name}), close));
  AnalyticsHelper::Instance().LogNormalAnalytic("friendchallenge_sent");
}

void FacebookResultController::OpenFriend() {
  if (!youBeatPlayer_) return;
  // The song's record is exchanged by id for the friend's entry in dicFriend, which is handed to
  // the popup. An id that is not found opens nothing.
  const auto& friends = LevelRankingService::Instance()->infoAllSong().dicFriend;
  const auto known = friends.find(youBeatPlayer_->player_id);
  if (known != friends.end())
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DefeatFriendPopup, known->second);
}

void FacebookResultController::ShowSampleLong() {
  Tell({.player_id = "sample", .player_name = SampleTexts::kLongTitle});
}
