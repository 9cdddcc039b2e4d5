#include "discovery/tab/collection_items.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/data/text.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(AlbumDiscoveryItem) {
  field("webImage", &AlbumDiscoveryItem::webImage).Required();
  field("songName", &AlbumDiscoveryItem::songName).Required();
  field("authorName", &AlbumDiscoveryItem::authorName).Required();
  method("OnAlbumClicked", &AlbumDiscoveryItem::OnAlbumClicked);
}
DESCRIBE(Orvane::DoubleAlbumDiscoveryItem) {
  field("albumDiscoveryItems", &Orvane::DoubleAlbumDiscoveryItem::albumDiscoveryItems).Required();
}
DESCRIBE(ArtistDiscoveryItem) {
  field("webImage", &ArtistDiscoveryItem::webImage).Required();
  field("singerName", &ArtistDiscoveryItem::singerName).Required();
  method("OnArtistClicked", &ArtistDiscoveryItem::OnArtistClicked);
}
DESCRIBE(NorqGenreDiscoveryItem) {
  field("image", &NorqGenreDiscoveryItem::image).Required();
  field("genreName", &NorqGenreDiscoveryItem::genreName).Required();
  method("OnGenreClicked", &NorqGenreDiscoveryItem::OnGenreClicked);
}

namespace {

constexpr int kFirstAlbumOfEvents = 200000;

// A genre's picture is named by a document from afar.
bool IsPlainName(std::string_view name) {
  return !name.empty() && std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return c < 128 && (std::isalnum(c) || c == '-' || c == '_');
  });
}

}  // namespace

// ---- Albums

void AlbumDiscoveryItem::SetData(std::shared_ptr<ConfigSongPackItem> album, Ref<LayoutDiscovery> layout,
                                 BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem::SetData(std::move(album), layout, std::move(model));
  webImage->UpdateImageURL(_data->coverimage);
  songName->SetPlainText(_data->albumName);
  authorName->SetPlainText(_data->description);
  lookedAt_.Begin();
}

void AlbumDiscoveryItem::OnFixedFrame() {
  if (_data && !GlobalService::Instance()->isInRewardScreen && lookedAt_.Step(RectOf(object())))
    Tell("album_impression", false);
}

void AlbumDiscoveryItem::Tell(const std::string& event, bool withParty) const {
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  const int count = analytics.GetAccumulatedCount(event, 1) + 1;
  analytics.SetAccummulatedCount(event, count);
  const std::string content = _data->QrdPlaylistId();
  Params params{{"type", _data->id < kFirstAlbumOfEvents ? "manual" : "party"},
                {"location", GlobalService::Instance()->discoverySeeAllClicked ? "see_all" : "discover"},
                {"album_id", Trim(content).empty() ? std::to_string(_data->id) : content}};
  if (withParty) params.push_back({"party_id", _data->party_id});
  params.push_back({"accumulated_count", count});
  analytics.LogNormalAnalyticMultipleKeyValue(event, std::move(params));
}

void AlbumDiscoveryItem::OnAlbumClicked() {
  if (!_data || !_layout) return;
  _layout->ShowAlbum(_data, 0, _model);
  ConfigManager::Instance()->cacheAlbumID = _data->id;
  Tell("album_click", true);
}

// ---- Artists

void ArtistDiscoveryItem::SetData(std::shared_ptr<ConfigArtistDiscoveryItem> artist, Ref<LayoutDiscovery> layout,
                                  BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem::SetData(std::move(artist), layout, std::move(model));
  singerName->SetPlainText(_data->name);
  webImage->UpdateImageURL(_data->square_cover);
}

void ArtistDiscoveryItem::OnArtistClicked() {
  if (!_data) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("discover_artist_click", "artistid", _data->id);
  if (onChosen) onChosen();
  if (!_layout) return;
  artistFromSuggestion ? _layout->ShowArtist(_data, tempPos, _model, true) : _layout->ShowSearchResult(_data->name);
}

// ---- Genres

void NorqGenreDiscoveryItem::OnCreated() {
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &NorqGenreDiscoveryItem::OnLanguageChanged);
}
void NorqGenreDiscoveryItem::OnDestroyed() {
  MessageBus::Unsubscribe(MessageBusType::LanguageChanged, this, &NorqGenreDiscoveryItem::OnLanguageChanged);
}

void NorqGenreDiscoveryItem::SetData(std::shared_ptr<GenreDataModel> genre, Ref<LayoutDiscovery> layout,
                                     BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem::SetData(std::move(genre), layout, std::move(model));
  ShowName();
  image->UpdateImageURL(IsPlainName(_data->path) ? "jar:genre/" + _data->path + ".png" : "");
}

void NorqGenreDiscoveryItem::ShowName() {
  if (!_data) return;
  genreName->SetText(_data->name.empty() ? _data->genre : Localization::Get(_data->name, _data->name, false, false));
}

void NorqGenreDiscoveryItem::OnGenreClicked() {
  if (!_data || !_layout) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("discover_genre_click", "genreid", _data->genre);
  _layout->ShowGenre(_data->name, _data->genre, tempPos, _model);
}
