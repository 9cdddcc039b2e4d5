/*
 * Shows one page as a list of song rows with a strip of artists as a possible last row. InitList
 * keeps a copy of the page, MakeRow builds rows from it, and GetState returns it with the present
 * scroll positions.
 */
#include "discovery/tab/suggestion_list_discovery.h"

#include "cards/song_card_ugui.h"
#include "discovery/tab/layout_discovery.h"
#include "discovery/tab/suggestion_artist_discovery.h"

DESCRIBE(SuggestionListDiscovery) {
  base<BaseListDiscovery>();
  field("list", &SuggestionListDiscovery::list).Required();
}

void SuggestionListDiscovery::InitList(const StateListSuggestion& page, int played, LayoutDiscovery& layout) {
  object().SetActive(true);
  page_ = page;
  _layout = layout;
  strip_ = nullptr;
  SetTitle(page.title, played, page.total, true);
  const int rows = int(page.songs.size());
  // The bool counts as 0 or 1 below: 12 songs with an artist make 13 rows, and index 12 is the
  // strip. Without songs there is no strip.
  const bool hasStrip = rows > 0 && !page.artistId.empty();
  list->Show(rows + hasStrip, [this](int index) { return MakeRow(index); });
  list->MoveTo(0, list->padding.top - page.scrollPos);
}

SceneObject* SuggestionListDiscovery::MakeRow(int index) {
  if (size_t(index) < page_.songs.size())
    return &Orvane::Cantrels::ShowSongCard(*list, page_.songs[size_t(index)], index, "discovery");
  SceneObject& row = list->Take("Artists");
  // The row may be made anew, and InitArtist fills the strip again, so its offset is kept first
  // and restored below.
  if (strip_) page_.artist = strip_->GetArtistOffset();  // it was scrolled out of view
  strip_ = row.GetInChildren<SuggestionArtistDiscovery>(true);
  strip_->InitArtist(page_.artistId, _layout);
  if (page_.artist != Vec2()) strip_->MoveTo(int(page_.artist.x), page_.artist.y);
  return &row;
}

StateListSuggestion SuggestionListDiscovery::GetState() const {
  StateListSuggestion state = page_;
  state.scrollPos = list->View().Offset().y;
  if (strip_) state.artist = strip_->GetArtistOffset();
  return state;
}
