/*
 * Puts a row of the special list on a song card; SetModel only keeps the row, and Refresh hands
 * its song to the card, so ShowSample calls that last.
 */
#include "legacy/home/songs/song_item_reward.h"

#include "engine/data/describe.h"

DESCRIBE(SongItemReward) {
  field("card", &SongItemReward::card).Required();
  method("ShowSample", &SongItemReward::ShowSample);
}

void SongItemReward::SetModel(std::shared_ptr<ConfigSpecialSongItem> row) {
  specialSongModel = std::move(row);
  card->from = "special";
}

void SongItemReward::SetIndex(int index) {
  card->SetTxtIndex(index);
  card->tempPos = index;
}

void SongItemReward::Refresh() {
  // Without a row the card is left as it is.
  if (specialSongModel) card->SetModel(specialSongModel->GetSongItem());
}

void SongItemReward::ShowSample() {
  const auto row = std::make_shared<ConfigSpecialSongItem>();
  row->id = 900;
  row->name = "Lanterns";
  row->author = "Brasswick";
  row->coverURL = "jar:covers/lanterns.png";
  SetModel(row);
  SetIndex(1);
  Refresh();
}
