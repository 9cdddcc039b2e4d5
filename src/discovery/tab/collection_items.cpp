/*
 * Fills the cards of albums, artists and genres and opens what they stand for. SetData first hands
 * the data to the base class, then sets texts and picture from _data; a tap logs an event and asks
 * LayoutDiscovery for the page or the search. A card can be given other data while a picture is
 * still loading, so a banner or cover that comes late is used only if the card still shows what it
 * was meant for.
 */
#include "discovery/tab/collection_items.h"

#include "analytics/analytics_helper.h"
#include "bridge/qrd_helper.h"
#include "catalogue/assets/addressables/addressable_assets_database.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/tab/genre_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/data/text.h"
#include "session/global_service.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"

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
  field("image", &NorqGenreDiscoveryItem::picture).Required();
  field("genreName", &NorqGenreDiscoveryItem::genreName).Required();
  method("OnGenreClicked", &NorqGenreDiscoveryItem::OnGenreClicked);
}
DESCRIBE(GenreDiscoveryItem) {
  field("webImage", &GenreDiscoveryItem::picture).Required();
  field("genreName", &GenreDiscoveryItem::genreName).Required();
  method("OnGenreClicked", &GenreDiscoveryItem::OnGenreClicked);
}

namespace {

// Albums with an id from here on are reported as "party", those below, such as 199999, as
// "manual".
constexpr int kFirstAlbumOfEvents = 200000;

// The name and the check are taken by value because the routine outlives the call that starts it.
// After the wait the picture may be gone or the card may show another genre, so both are looked at
// before the sprite is set.
Routine ShowBanner(Ref<LoadWebImage> picture, std::string name, std::function<bool()> isWanted) {
  const auto banner = AddressableAssetsDatabase::GetDiscoveryGenreBanner(name);
  co_await Until(banner);
  if (banner->sprite && picture && isWanted()) picture->sprite = banner->sprite;
}

}  // namespace

// ---- Albums

void AlbumDiscoveryItem::SetData(std::shared_ptr<ConfigSongPackItem> album, Ref<LayoutDiscovery> layout,
                                 BaseDiscoveryScrollview::Model model) {
  // The argument is moved away here, so the lines below read _data.
  BaseDiscoveryItem::SetData(std::move(album), layout, std::move(model));
  webImage->UpdateImageURL(_data->coverimage);
  songName->SetPlainText(_data->Title());
  authorName->SetPlainText(_data->By());
  lookedAt_.Begin();
}

void AlbumDiscoveryItem::OnFixedFrame() {
  // Step stands last in the condition, so it is not called before there is an album or while the
  // reward screen is up.
  if (_data && !GlobalService::Instance()->isInRewardScreen && lookedAt_.Step(RectOf(object())))
    Tell("album_impression", false);
}

void AlbumDiscoveryItem::Tell(const std::string& event, bool withParty) const {
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  const int count = analytics.GetAccumulatedCount(event, 1) + 1;
  analytics.SetAccummulatedCount(event, count);
  // An album whose playlist id is blank is reported by its own number: id 31 gives the album_id
  // "31".
  const std::string content = _data->QrdPlaylistId();
  Params params{{"type", _data->id < kFirstAlbumOfEvents ? "manual" : "party"},
                {"location", songLocation().discoverySeeAllClicked ? "see_all" : "discover"},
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

void ArtistDiscoveryItem::SetData(std::shared_ptr<ConfigArtistDiscoveryItem> artist,
                                  Ref<LayoutDiscovery> layout, BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem::SetData(std::move(artist), layout, std::move(model));
  singerName->SetPlainText(ShortArtistLine(_data->id, _data->name));
  ShowPicture();
}

// Who has none may have one at the content service.
void ArtistDiscoveryItem::ShowPicture() {
  const std::string& link = _data->square_cover;
  webImage->UpdateImageURL(link.empty() ? QRDHelper::KeptCover(_data->id) : link);
  // If the cover is still loading, ShowPicture runs again when the callback comes and asks for the
  // kept cover once more. The callback holds the artist, so the compared pointer cannot come to
  // mean another one, and it does nothing if the card is gone or shows somebody else.
  if (link.empty() && ImageFactory::IsLoadingQrdCover(_data->id))
    ImageFactory::AddLoadingCallback(_data->id, [card = Ref(this), artist = _data] {
      if (card && card->_data == artist) card->ShowPicture();
    });
}

void ArtistDiscoveryItem::OnArtistClicked() {
  if (!_data) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("discover_artist_click", "artistid", _data->id);
  // Runs before the layout opens anything, and also for a card without a layout.
  if (onChosen) onChosen();
  if (!_layout) return;
  artistFromSuggestion ? _layout->ShowArtist(_data, tempPos, _model, true)
                       : _layout->ShowSearchResult(_data->name);
}

// ---- Genres

template <class Genre>
void GenreCard<Genre>::OnCreated() {
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &GenreCard::OnLanguageChanged);
}

template <class Genre>
void GenreCard<Genre>::SetData(std::shared_ptr<const Genre> genre, Ref<LayoutDiscovery> layout,
                               BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem<std::shared_ptr<const Genre>>::SetData(std::move(genre), layout, std::move(model));
  ShowName();
  // Decided at compile time, so path is asked only of GenreDataModel and iconrectPath only of the
  // other type.
  if constexpr (std::is_same_v<Genre, GenreDataModel>) {
    // A card that was used before would otherwise keep the last genre's picture until the banner
    // comes, or for good if the banner has no sprite.
    picture->LoadDefaultImg();
    const auto isWanted = [card = Ref<GenreCard>(this), shown = this->_data] {
      return card && card->_data == shown;
    };
    // The card may scroll out of view meanwhile.
    AddressablesLoader::Instance()->StartRoutine(ShowBanner(picture, this->_data->path, isWanted));
  } else {
    picture->UpdateImageURL(GenreController::Picture(this->_data->iconrectPath));
  }
}

template <class Genre>
void GenreCard<Genre>::ShowName() {
  // The language may change before SetData has given the card a genre. Where the name is blank,
  // the genre field is shown instead, without a translation.
  if (const Genre* const genre = this->_data.get())
    genreName->SetText(Trim(genre->name).empty() ? genre->genre
                                                 : Localization::Get(genre->name, genre->name, false, false));
}

template <class Genre>
void GenreCard<Genre>::OnGenreClicked() {
  if (!this->_data || !this->_layout) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("discover_genre_click", "genreid", this->_data->genre);
  this->_layout->ShowGenre(this->_data->name, this->_data->genre, this->tempPos, this->_model);
}

// The header only declares the members that are defined above, so each genre type in use needs its
// instantiation here, or the program does not link.
template class GenreCard<GenreDataModel>;
template class GenreCard<GenreConfigInfo>;
