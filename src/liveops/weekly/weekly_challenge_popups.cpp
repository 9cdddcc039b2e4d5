/*
 * Fills two popups of the weekly challenge: one tells what a week has won, the other invites the
 * player with covers of the week's songs. The reward comes in through OnSet, and SetUpData moves
 * it into the popup's own state, which the preview, the list's rows and the play button read
 * later, so it has to run before them. The invitation asks the controller for the week and fills
 * its covers in the callback. The samples make up a week first and then go the same way.
 */
#include "analytics/analytics_helper.h"
#include "audio/play_song_preview_manager.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "liveops/weekly/weekly_samples.h"
#include "navigation/scene_manager.h"
#include "rewards/reward_songs.h"
#include "ui/text/fill_text.h"

using Orvane::WeeklyChallengeController, Orvane::WeeklyChallengeRewardData, Orvane::Utils::AnalyticsHelper;

// What there is to win in a week.
class WeeklyChallengeInfoPopup : public SVView {};
DESCRIBE(WeeklyChallengeInfoPopup) {
  base<SVView>();
}

// ---- The reward

class WeeklyChallengeRewardPopup : public SVView {
 public:
  Ref<RecyclingList> _rewardListView;
  Ref<TextOrv> _mainBodyText, wonSongs, alsoDiamonds;
  Ref<SceneObject> diamonds;
  Ref<SceneObject> _laterButton;
  Ref<NewUILocalize> playCaption;

  void OnSet(const Any& data) override {
    SVView::OnSet(data);
    SetUpData(data.Or(WeeklyChallengeRewardData()));
  }
  void OnAfterShow() override {
    SVView::OnAfterShow();
    // The reward is forgotten here and not in OnSet, so one whose popup hasn't come up is still
    // known. season_ must be filled by now.
    WeeklyChallengeController::Instance()->ForgetReward(season_);
    if (!_rewardSongData.empty()) PlaySongPreviewManager::Instance()->Suggest(_rewardSongData.front());
  }
  void PlayRewardSong();

  // Ten songs at place 3, then 6 diamonds at place 25, then 28 songs with 4 diamonds at place 1:
  // songs alone, diamonds alone and both together.
  void ShowSample() { ShowSampleWin(10, 3, 0); }
  void ShowSampleEmpty() { ShowSampleWin(0, 25, 6); }
  void ShowSampleLong() { ShowSampleWin(28, 1, 4); }

 private:
  void SetUpData(WeeklyChallengeRewardData data);
  void ShowSampleWin(size_t songs, int place, int instead);
  SceneObject* OnGetItemByIndex(int index);

  std::vector<SongRow> _rewardSongData;
  std::string season_;
};
DESCRIBE(WeeklyChallengeRewardPopup) {
  using Popup = WeeklyChallengeRewardPopup;
  base<SVView>();
  field("_rewardListView", &Popup::_rewardListView).Required();
  field("_mainBodyText", &Popup::_mainBodyText).Required();
  field("diamonds", &Popup::diamonds).Required();
  field("wonSongs", &Popup::wonSongs).Required();
  field("alsoDiamonds", &Popup::alsoDiamonds).Required();
  field("_laterButton", &Popup::_laterButton).Required();
  field("playCaption", &Popup::playCaption).Required();
  method("PlayRewardSong", &Popup::PlayRewardSong);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void WeeklyChallengeRewardPopup::SetUpData(WeeklyChallengeRewardData data) {
  // After the move data.Songs must not be read any more, so the lines below ask _rewardSongData.
  _rewardSongData = std::move(data.Songs);
  season_ = data.Season;
  _mainBodyText->SetText(FillText(
      "WeeklyWon", {"<size=60><color=#FFC857>#" + std::to_string(data.PlayerRank) + "</color></size>"}));
  wonSongs->object().SetActive(!_rewardSongData.empty());
  wonSongs->SetText(FillCount("1517", int64_t(_rewardSongData.size())));
  // The diamonds stand here where no song was won, else beside the songs. With 28 songs and 4
  // diamonds this gets 0 and alsoDiamonds shows the 4; with no songs and 6 diamonds this gets 6
  // and alsoDiamonds is hidden.
  ShowDiamondsForSongs(*diamonds, _rewardSongData.empty() ? data.Diamonds : 0);
  alsoDiamonds->object().SetActive(!_rewardSongData.empty() && data.Diamonds > 0);
  alsoDiamonds->SetText("+ " + FillCount("889", data.Diamonds));
  // Without songs there is nothing to put off, so this button goes; the other reads OK, and
  // PlayRewardSong then just closes.
  _laterButton->SetActive(!_rewardSongData.empty());
  playCaption->key = _rewardSongData.empty() ? "OK" : "Play";
  playCaption->OnLocalize();
  FitToRows(*_rewardListView, _rewardSongData.size());
  // Rows are filled from _rewardSongData by index when the list asks, so the vector must keep this
  // length until the list is shown anew.
  _rewardListView->Show(int(_rewardSongData.size()), [this](int index) { return OnGetItemByIndex(index); });
}

SceneObject* WeeklyChallengeRewardPopup::OnGetItemByIndex(int index) {
  using Orvane::Cantrels::SongCardUGUI;
  SceneObject& row = _rewardListView->Take("ItemSong4");
  SongCardUGUI& card = *row.Get<SongCardUGUI>();
  card.SetModel(_rewardSongData[size_t(index)]);
  card.SetTxtIndex(index + 1);
  card.tempPos = index + 1;
  card.from = "home";
  return &row;
}

void WeeklyChallengeRewardPopup::PlayRewardSong() {
  OnClose();
  if (_rewardSongData.empty()) return;
  const SongRow song = _rewardSongData.front();
  AnalyticsHelper::Instance().LogSongClick(song, "normal");
  StartPlay({.song = song, .themes = song->ActionPhase, .from = "home"});
}

void WeeklyChallengeRewardPopup::ShowSampleWin(size_t songs, int place, int instead) {
  Orvane::MakeWeekForSample(3, songs > 20, [self = Ref(this), songs, place, instead] {
    if (!self) return;
    std::vector<SongRow> won = *AskedByProfile().mainSongs();
    // Fewer songs than asked for are taken as they are: 28 wanted out of 20 gives 20.
    won.resize(std::min(won.size(), songs));
    self->SetUpData({std::move(won), place, instead, ""});
    if (songs > 0) PlaySongPreviewManager::Instance()->Suggest(self->_rewardSongData.front());
  });
}

// ---- The invitation

class ChallengePromotePopup : public SVView {
 public:
  static constexpr const char* CHALLENGE_PROMOTE_SHOW_KEY = "CHALLENGE_PROMOTE_SHOW_KEY";
  std::vector<Ref<SongCover>> covers;
  Ref<Button> _moveToChallengeButton, _closeButton;

  void OnSet(const Any& data) override {
    SVView::OnSet(data);
    AnalyticsHelper::Instance().LogScreenShow("popup_activate_song_challenge");
    ShowCovers();
  }
  void OnClose() override {
    SVView::OnClose();
    // Both buttons end in this method, so the mark is set whichever of them closes the popup; Save
    // follows at once.
    preferences().SetInt(CHALLENGE_PROMOTE_SHOW_KEY, 1);
    preferences().Save();
  }
  void MoveToChallengeTab();
  void ClosePopoup() {
    AnalyticsHelper::Instance().LogNormalAnalytic("button_click", "id", "song_challenge_close");
    OnClose();
  }
  void ShowSample() {
    Orvane::MakeWeekForSample(0, false, [self = Ref(this)] {
      if (self) self->ShowCovers();
    });
  }

 private:
  void ShowCovers();
};
DESCRIBE(ChallengePromotePopup) {
  using Popup = ChallengePromotePopup;
  base<SVView>();
  field("covers", &Popup::covers).Required();
  field("_moveToChallengeButton", &Popup::_moveToChallengeButton).Required();
  field("_closeButton", &Popup::_closeButton).Required();
  method("MoveToChallengeTab", &Popup::MoveToChallengeTab);
  method("ClosePopoup", &Popup::ClosePopoup);
  method("ShowSample", &Popup::ShowSample);
}

void ChallengePromotePopup::ShowCovers() {
  WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  week.Init([self = Ref(this)](const Orvane::WeeklyChallengeInfo&) {
    if (!self) return;
    const auto songs = WeeklyChallengeController::Instance()->GetWeeklyChallengeSongListData();
    // Stops at the shorter of the two: five covers and three songs leave the last two covers as
    // they were.
    for (size_t i = 0; i < self->covers.size() && i < songs.size(); ++i)
      self->covers[i]->Show(songs[i].SongData);
  });
}

void ChallengePromotePopup::MoveToChallengeTab() {
  // Both buttons go dead before the scene is opened, so a second tap can't open it twice or close
  // the popup meanwhile.
  _moveToChallengeButton->interactable = _closeButton->interactable = false;
  AnalyticsHelper::Instance().LogNormalAnalytic("button_click", "id", "song_challenge_join");
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::BATTLE_MODE, false,
                                                  false, [self = Ref(this)](auto&&...) {
                                                    // The popup stays until the scene reports back, and
                                                    // may be gone by then.
                                                    if (self) self->OnClose();
                                                  });
}
