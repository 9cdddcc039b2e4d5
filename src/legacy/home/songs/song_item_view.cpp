/*
 * Shows songs of the older lists on cards, with the chart place or the instrument's name where
 * these apply. SetModel fills the card and then calls the virtual RefreshItemView, in which a
 * derived view adds its own parts. These read the song back from the card, so the card has to be
 * filled first.
 */
#include "legacy/home/songs/song_item_view.h"

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "legacy/home/songs/chart_ranking_manager.h"

DESCRIBE(SongItemView) {
  field("card", &SongItemView::card).Required();
  field("whole", &SongItemView::whole).Required();
  field("ChartUI", &SongItemView::ChartUI).Required();
  method("ShowSample", &SongItemView::ShowSample);
}
DESCRIBE(SongItemViewB) {
  base<SongItemView>();
  field("iconCategory", &SongItemViewB::iconCategory).Required();
}
DESCRIBE(SongItemViewFillter) {
  base<SongItemViewB>();
}
DESCRIBE(LastPlayItem) {
  field("lbSongTitle", &LastPlayItem::lbSongTitle).Required();
}

void SongItemView::SetModel(SongRow song, bool isInChart) {
  constexpr float kBesideRank = 0.86f;
  // Read before the move below, which leaves song empty.
  card->tempPos = song->indexInList, card->from = isInChart ? "ChartList" : "songlist";
  card->SetModel(std::move(song));
  whole->SetLocalScale(isInChart ? kBesideRank : 1);
  // Has to precede RefreshItemView, which fills ChartUI only while it is active.
  ChartUI->object().SetActive(isInChart);
  RefreshItemView();
}

void SongItemView::RefreshItemView() {
  if (const auto& place = Model()->chartData; place && ChartUI->object().IsActive()) ChartUI->SetData(*place);
}

void SongItemViewB::RefreshItemView() {
  constexpr const char* kInstruments[] = {"", "Piano", "Band", "Guitar"};
  SongItemView::RefreshItemView();
  const int category = Model()->Category;
  // The range check also keeps the index inside kInstruments: 2 gives "Band", while 0 or 4 gives
  // no text.
  const bool isNamed =
      currentSongListTabCategory == ConfigSongData::kEveryCategory && category >= 1 && category <= 3;
  iconCategory->SetText(isNamed ? Localization::Get(kInstruments[category]) : "");
}

void LastPlayItem::SetModel(const std::shared_ptr<ConfigSongDataItem>& song) {
  lbSongTitle->SetPlainText(song->songName);
}

void SongItemView::ShowSample() {
  LoadForSample(*this, [this] {
    ChartRankingManager::Instance().InitRankChart();
    SetModel(ConfigManager::Instance()->configSongData()->GetListChart()[1], true);
  });
}
