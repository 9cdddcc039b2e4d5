#pragma once

#include "cards/song_offer.h"
#include "engine/ui/canvas.h"
#include "online/match/match_result.h"
#include "online/result/battle_rating.h"
#include "online/result/result_online_item_view.h"
#include "online/result/result_song_shard_system.h"
#include "results/presentation/new_result_screen_controller.h"

// Where a battle ends: the places while others still play, then how it ended, and the ways on. It is written
// down once, through whichever of them the player goes.
class ResultOnlineControllerSyncOp3 : public MatchResult {
  DESCRIBED;

 public:
  void Setup() override;
  void RefreshUI() override;
  void TakeFinish() override;
  void OnFinish(int position) override;
  void Init(int position) override;
  void SaveSong() override;
  bool IsSetup() const override { return isSetup; }
  bool CanBack() const override { return !isLeaving_; }

  // ---- Ways on. Whichever is chosen first holds.
  void CloseResult() override;
  void OnReplay();
  void PlaySongWithNormal();

  // ---- What can be done with the song (battle_song_actions.cpp)
  void BuySong();
  void ShareScreenShot();
  void ToggleFavorite();
  void OnAddToPlaylistClick();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample();
  void ShowSampleWon();
  void ShowSampleLast();
  void ShowSampleTwo();
  void ShowSampleLong();
  void ShowSampleForSale();
  void ShowSampleShards();

 private:
  using Song = SongCover::Song;
  using Action = std::function<void()>;
  bool IsQuick() const { return roomType == Mutiplayer::ROOM_TYPE::RANK; }

  void KnowRoom();
  Routine Rise();
  void AskForAd();
  void TellNews();
  void OnNews(Message&) { TellNews(); }
  void CountTime() const;
  void Report() const;

  void ShowPlaces();
  void ShowEnd();
  Routine ShowStatusOver();
  ResultOnlineItemView* OwnRow() const;
  int PointsFor(int place) const;  // from 0, in the season
  bool WillExplainSeason() const;
  void ExplainSeason();
  void TellShards();
  void ShowUnlockPopup();

  void Record();
  void OnProgressRecordWinLose(Action next);
  bool ChooseWay();
  void Go(bool closes, const Action& next);  // the way that was chosen
  void Play(const Song& song);
  void JoinAgain();
  void OnAnswer(Mutiplayer::ResponseType code);
  void OnNoAnswer();
  void WatchHost();
  void DisconnectMasterIfThrow();

  void OnSignedIn(Message&);
  void AddRankPoint();

  void ShowSong();
  void ShowFavorite();
  void ResetStatusSong();
  void OnSongsCame(Message&) {
    if (song_) ResetStatusSong();
  }
  void ShowSampleRoom(int players, int own, bool isOver, const char* name = "");

  std::vector<Ref<ResultOnlineItemView>> listItem;  // in the order of the places
  Ref<TextOrv> lbStatusGame, lbTitle;
  Ref<SceneObject> sheet, runningScoreObj, status, btnShare, textReplay, textRematch;
  Ref<SceneObject> names, actions, favoriteObj, favoriteBtn, addPlaylistBtn, songObj, buySongObj, playSongObj;
  Ref<CanvasGroup> dim;
  Ref<Orvane::SongCoverController> cover;
  Ref<SongPriceTag> price;
  Ref<UiRect> replayRect;

  Mutiplayer::ROOM_TYPE roomType = Mutiplayer::ROOM_TYPE::RANK;
  std::string room_id, ownSid_;        // they outlast the connection
  Mutiplayer::BattlePlayers players_;  // as last told
  Song song_;                          // of the catalogue, or none
  std::optional<ResultSongShardSystem> shards_;
  int position = 0, score = 0;  // from 1, once it is over
  bool isSetup = false, isOver_ = false, isFinishRoom = false, recorded = false;
  bool isLeaving_ = false;  // a way was chosen
  bool isAsking_ = false;   // whether that is meant
  bool isAdOver_ = false, areShardsTold_ = false;
  bool rankPointSubmitted = false, abtestRankIntro = false;
  int asked_ = 0;  // counts the requests to join
  DelayedCall hostTime_, patience_;
};
