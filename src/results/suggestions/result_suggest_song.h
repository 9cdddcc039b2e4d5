#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/song_suggestions.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "results/screen/result_ending.h"

namespace Orvane::Cantrels {
class SongCardUGUI;
}

// What the result screen's button for the next song does; carried by ResultSongSuggestion.
enum class NextButtonVS : int32_t {
  PlayNext = 0,
  PlayNextAds = 1,  // after an advert
  WeeklyChallengeReplayAds = 2,
  WeeklyChallengeReplay = 3,
  PlayNextWeeklyChallenge = 4,
};

// The songs to play next, as cards below a result. The list begins under the result's header and scrolls over
// it.
class ResultSuggestSong : public ResultEnding {
  DESCRIBED;

 public:
  using Song = SuggestionWish::Song;

  void ShowRun(const RunResult& run, float header, bool isFirst) override;
  void StartInit() override;  // chooses the songs, unless that has happened
  void InitList();            // chooses anew
  void RefreshUI();           // what is shown, after a reward
  void Present() override;    // moves in, and lets the next song be heard

  // ---- The buttons (song_buttons.cpp)
  ResultButtons Buttons() const override;
  void OnReplay() override;
  void OnNext() override;

  bool isInit = false;
  bool isAfterFirstSong = false;  // a new player's: what comes next may be a gift
  Song firstSong;
  Song HighlightedSongCardModel;  // the player's own choice
  Song NextSong() const;          // what the button plays, or none
  Song GetSongById(int id) const;
  Song OwnRow(const Song& lit) const;  // of the list, or none

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFrame() override;
  void ShowSample();
  void ShowSampleKid();
  void ShowSampleLong();

 private:
  SuggestionWish Wish() const;
  void Show();
  void LetNextBeHeard();
  Routine PlayNext();
  void Settle();  // a long list doesn't stop halfway over the result
  SceneObject* MakeCard(int index);
  void ItemScript_OnSongPlayClicked(Orvane::Cantrels::SongCardUGUI* card, const Song& song);
  void OnHighlightSongCard(Message& message);
  void OnRefreshSongSuggestion(Message&) { RefreshUI(); }
  void OnHideTournamentCard(Message&);
  void OnSongsCame(Message&);
  void OnPlayerChanged(Message&);
  void OnSongUnlocked(Message& message);
  void OnReplayWon(Message& message);
  void OnSetSOTD(const std::optional<std::pair<int, std::string>>&);
  void TellNext(const Song& song);
  void Play(const Song& song, PlayRight right);
  static bool IsReplayForVideo();
  static bool OpensWithVideo(const ConfigSongDataItem& song);

  Ref<RecyclingList> list;
  Ref<CanvasGroup> cards;  // unseen until they move in
  std::vector<Song> listSongDataSuggest;
  std::vector<std::shared_ptr<DataItemSongList>> rows_;  // the songs, and what is offered between them
  bool areFree_ = false;                                 // a gift to a new player
  bool isReplayForVideo_ = false, isPlayedWell_ = false;
  bool isPresented_ = false, isForKids_ = false, isLong_ = false;
  float lastOffset_ = 0;
  bool wasDragged_ = false, isGoingUp_ = false;
};
