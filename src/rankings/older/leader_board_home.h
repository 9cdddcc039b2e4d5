#pragma once

#include "base/bus/message_bus.h"
#include "rankings/songs/rank_row.h"
#include "ui/lists/item_in_song_list.h"

// On the older homes: an invitation to sign in, or the player between their nearest friends.
class LeaderBoardHome : public Component {
 public:
  Ref<SceneObject> login, data, watingAnim;
  std::vector<Ref<GlobalLeaderBoardItem_UI>> listItem;  // three

  void SetActive();
  void RefeshListUser(const std::vector<OnePlayerRankingData>& friends);  // in their order

  void OnEnabled() override;
  void ShowSample();

 private:
  void OnNews(Message&) { SetActive(); }
};

// The same as a row of a list of songs.
class ItemLeaderBoard : public ItemInSongList {
 public:
  Ref<LeaderBoardHome> ldBoardHome;
  void OnEnabled() override { ldBoardHome->SetActive(); }
};
