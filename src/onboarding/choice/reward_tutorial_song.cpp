/*
 * Lays out a handful of gift songs and notes which one was played. OnSet has to fill songData
 * before OnAfterShow builds the list from it. OnDisabled then adds the current song to the songs
 * played first, but only if afterShown tells that the view had been fully shown.
 */
#include "onboarding/choice/reward_tutorial_song.h"

#include "analytics/analytics_helper.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "rewards/reward_songs.h"
#include "session/global_service.h"

DESCRIBE(RewardTutorialSong) {
  base<SVView>();
  field("mLoopListView", &RewardTutorialSong::mLoopListView).Required();
  field("none", &RewardTutorialSong::none).Required();
  method("ShowSample", &RewardTutorialSong::ShowSample);
}

void RewardTutorialSong::OnSet(const Any&) {
  constexpr size_t kOfferedFree = 10;
  songData = SongGift::Next(kOfferedFree).songs;
  // The loop variable is a reference, so the result of copySong takes the row's place in songData,
  // and the type is set on that one.
  for (SongRow& song : songData) {  // for a play they are open
    song = AskedByProfile().copySong(*song, 1);
    song->SetTypes_S(SongTypes::LEVEL);
  }
}

void RewardTutorialSong::OnAfterShow() {
  SVView::OnAfterShow();
  StartRoutine(Begin());
}

Routine RewardTutorialSong::Begin() {
  ShowSongs();
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("second_song_free_shown");
  // In this test the view counts as shown only half a second later; if it closes sooner,
  // OnDisabled records nothing.
  if (ABTestManager::Instance()->IsOnboardingEnabled()) {
    mLoopListView->MoveTo(0);
    co_await Seconds(0.5);
  }
  afterShown = true;
}

void RewardTutorialSong::ShowSongs() {
  none->SetActive(songData.empty());
  FitToRows(*mLoopListView, songData.size());
  mLoopListView->Show(int(songData.size()), [this](int index) { return OnGetItemByIndex(index); });
}

SceneObject* RewardTutorialSong::OnGetItemByIndex(int index) {
  SceneObject& item = mLoopListView->Take("ItemSong4");
  Orvane::Cantrels::SongCardUGUI& card = *item.Get<Orvane::Cantrels::SongCardUGUI>();
  card.SetModel(songData[size_t(index)]);
  // Rows count from 0, the numbers on the cards from 1.
  card.SetTxtIndex(index + 1);
  card.tempPos = index + 1;
  card.SetActiveSongCardControls(false, true);
  return &item;
}

void RewardTutorialSong::OnDisabled() {
  SVView::OnDisabled();
  // Reading the mark also clears it, so a second disabling without a new showing adds no second
  // entry.
  if (!std::exchange(afterShown, false) || !IsPlaying()) return;
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  // Added behind what is there, whereas KeepFirstSong clears the list first.
  Profile().SyncLocalData().songFirstPlayed.push_back(song->qrdID);
  player.ForceSave(true);
}

void RewardTutorialSong::ShowSample() {
  for (const char* title : {"Canon in D", "The Entertainer, a ragtime two step for four hands"}) {
    songData.push_back(std::make_shared<ConfigSongDataItem>());
    songData.back()->songName = title;
    songData.back()->singerName = "Johann Pachelbel";
  }
  ShowSongs();
}
