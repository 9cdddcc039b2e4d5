#pragma once

#include "engine/ui/canvas.h"
#include "legacy/home/songs/song_item_view.h"
#include "navigation/screen_stack/ss_controller.h"
#include "rankings/older/leader_board_home.h"

// The oldest home: one long page with the song that was played last, hot ones and new ones.
class HomeSceneController : public SSController {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  Ref<SceneObject> songContainer;
  Ref<SceneObject> emptyPref;  // the gap that ends the list; the first song comes before it
  Ref<LastPlayItem> itemLastPlay;
  Ref<LeaderBoardHome> leaderBoardHome;
  Ref<SceneObject> TipsObj, ojbOnline;
  Ref<TextOrv> lbTips;
  Ref<CanvasGroup> page;
  std::vector<Ref<SongItemView>> listHotSongItems, listNewSongItems;
  bool ShouldProcessSongItemClick = true;  // one song for each visit

  void OnSongItemClicked(PlayRequest request);
  void ReplayLastSong();
  void PlayHotSong();
  void OnTryToBuySong(Orvane::Cantrels::SongCardUGUI& card);
  void ShowRubyVideo();
  void OnlineTap() { OpenBattles("Battle_From_Home"); }
  void OnlineTapbelow() { OpenBattles("Battle_From_Home_Below"); }
  void OpenCrossPromotionInHome();

  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnFocus(bool isFocus) override;
  void OnKeyBack() override;
  void ShowSample();
  void ShowSampleEmpty();

 private:
  Routine SpawnItems();
  SongItemView& Spawn(const SongRow& song, int number);
  void PlaySong(PlayRequest request);
  void OpenBattles(const char* from);
  void ShowTip();
  SongRow LastSong() const;
};
