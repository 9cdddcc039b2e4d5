/*
 * Fills the album, artist and genre rows of the discovery tab and opens their full grids. InitData
 * lets the base class keep the model and layout, then Refresh rebuilds datas, sets the see-all
 * button and hands the list a count with a callback. The list asks that callback for views by
 * index, and the callback reads datas, so the count has to fit what datas holds at that moment.
 * Albums and artists are ordered by what the player has begun, while genres keep the order of
 * GenreController.
 */
#include "discovery/tab/collection_rows.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/tab/genre_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "playerdata/player_data_service.h"

DESCRIBE(AlbumDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
}
DESCRIBE(ArtistDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
}
DESCRIBE(GenreDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
}

namespace {

// Compared with what is left after the limit: three entries leave the see-all button hidden, a
// fourth brings it up.
constexpr size_t kSeenWithoutGrid = 3;

// Those that the player has begun, most played first; then the untouched ones in their order; then those
// without a song left to play. `played` has keys and counts, `totalOf` tells the songs of one.
template <class T, class Played, class KeyOf, class TotalOf>
std::vector<std::shared_ptr<T>> BegunFirst(const std::vector<std::shared_ptr<T>>& all, const Played& played,
                                           KeyOf keyOf, TotalOf totalOf, int limit) {
  using Key = std::decay_t<decltype(keyOf(*all.front()))>;
  std::unordered_map<Key, std::shared_ptr<T>> byKey;
  // Of two objects with the same key the first is kept. The second isn't found through `played`,
  // so it stays among the untouched ones.
  for (const auto& one : all) byKey.try_emplace(keyOf(*one), one);
  std::vector<std::shared_ptr<T>> begun, done;
  std::unordered_set<const T*> touched;
  // Nothing is sorted here: "most played first" holds because the callers pass a list already
  // sorted that way. Keys that are no longer in the table are skipped.
  for (const auto& [key, count] : played) {
    const auto found = byKey.find(key);
    if (found == byKey.end()) continue;
    // With 5 songs in all, a count of 4 goes to begun and 5 goes to done. A total of 0 makes any
    // played entry done.
    touched.insert(found->second.get());
    (size_t(count) < totalOf(*found->second) ? begun : done).push_back(found->second);
  }
  for (const auto& one : all) {
    if (!touched.count(one.get())) begun.push_back(one);
  }
  // The done ones are appended before the cut, so they are the first to fall out. With 4 begun, 3
  // untouched, 2 done and a limit of 8, one done entry goes.
  begun.insert(begun.end(), done.begin(), done.end());
  // A negative limit is raised to 0 first; turned straight into size_t it would be huge and cut
  // nothing.
  if (begun.size() > size_t(std::max(limit, 0))) begun.resize(size_t(std::max(limit, 0)));
  return begun;
}

}  // namespace

// ---- Albums, two on a card

void AlbumDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  // The base call has to come first, since Refresh reads the limit from _data.
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  Refresh();
}

void AlbumDiscoveryScrollview::Refresh() {
  // Emptied up front, so that without the pack table the row shows nothing instead of its former
  // albums.
  datas.clear();
  if (const auto& packs = ConfigManager::Instance()->configSongPack)
    datas = BegunFirst<ConfigSongPackItem>(
        packs->GetSortedPack(), PlayerDataService::Instance()->GetSortedAlbumPlayed(),
        [](const ConfigSongPackItem& album) { return album.id; },
        [](const ConfigSongPackItem& album) {
          const size_t count = album.SongIDs().size();
          return count ? count : SIZE_MAX;  // an empty one is never done
        },
        _data->limit);
  seeAllBtn->SetActive(datas.size() > kSeenWithoutGrid);
  // Rounded up for the half-filled last card: 5 albums give (5 + 1) / 2 = 3 cards.
  loopList->Show(
      int(datas.size() + 1) / 2, [this](int index) { return OnGetItemByIndex(index); }, true);
}

// Its albums came or went.
bool AlbumDiscoveryScrollview::UpdateContent(const Any& party) {
  // Without a party, or before InitData has given a model, there is nothing to redo and the
  // message counts as applied.
  if (party.IsEmpty() || !_data) return true;
  // False makes the base class keep the message and offer it again from OnEnabled.
  if (!object().IsActiveInHierarchy()) return false;
  Refresh();
  return true;
}

SceneObject* AlbumDiscoveryScrollview::OnGetItemByIndex(int index) {
  SceneObject& view = loopList->Take(ItemName);
  auto& cards = view.Get<Orvane::DoubleAlbumDiscoveryItem>()->albumDiscoveryItems;
  for (size_t i = 0; i < cards.size(); ++i) {
    // With 5 albums, card 2 covers places 4 and 5. Place 5 is past the end, so its half is hidden
    // and skipped before datas is read.
    const size_t place = size_t(index) * 2 + i;
    cards[i]->object().SetActive(place < datas.size());
    if (place >= datas.size()) continue;
    cards[i]->SetData(datas[place], _layout, _data);
    cards[i]->SetTempPos(int(place) + 1);
  }
  return &view;
}

void AlbumDiscoveryScrollview::OnSeeAllClicked() {
  BaseDiscoveryScrollview::OnSeeAllClicked();
  ShowGridAlbum(false);
  Orvane::Utils::AnalyticsHelper::Instance().LogBottomClickWithAccum("discover.album.seeall");
}

void AlbumDiscoveryScrollview::ShowGridAlbum(bool skipAnim) {
  const auto& packs = ConfigManager::Instance()->configSongPack;
  // The grid gets the whole sorted table, not datas, so neither the row's limit nor its
  // begun-first order applies there.
  if (packs) _layout->ShowGrid({.title = title->Text(), .album = packs->GetSortedPack()}, skipAnim);
}

std::shared_ptr<ConfigSongPackItem> AlbumDiscoveryScrollview::FindAlbum(std::string_view id) {
  const auto& packs = ConfigManager::Instance()->configSongPack;
  // A null result is an ordinary answer: OpenAlbum in the scroll view then shows the grid instead.
  if (!packs || id.empty()) return nullptr;
  const auto& all = packs->GetAllPacks();
  const auto found =
      std::find_if(all.begin(), all.end(), [id](const auto& album) { return album->IsMatchID(id); });
  return found == all.end() ? nullptr : *found;
}

// ---- Artists

void ArtistDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  loopList->KnowBy(datas);
  Refresh();
}

void ArtistDiscoveryScrollview::Refresh() {
  datas.clear();
  const auto player = PlayerDataService::Instance();
  if (const auto& table = ConfigManager::Instance()->configArtistDiscovery)
    datas = BegunFirst<ConfigArtistDiscoveryItem>(
        table->GetSortedArtist(), player->GetSortedArtistPlayed(),
        [](const ConfigArtistDiscoveryItem& artist) { return artist.id; },
        [&](const ConfigArtistDiscoveryItem& artist) {
          // An artist missing from the song table has a total of 0 and so, once played, ranks
          // among the done ones.
          const auto songs = player->TotalSongArtist.find(artist.id);
          return songs == player->TotalSongArtist.end() ? 0 : songs->second.size();
        },
        _data->limit);
  seeAllBtn->SetActive(datas.size() > kSeenWithoutGrid);
  loopList->Show(
      int(datas.size()), [this](int index) { return OnGetItemByIndex(index); }, true);
}

SceneObject* ArtistDiscoveryScrollview::OnGetItemByIndex(int index) {
  SceneObject& view = loopList->Take(ItemName);
  ArtistDiscoveryItem& card = *view.Get<ArtistDiscoveryItem>();
  card.SetData(datas[size_t(index)], _layout, _data);
  card.SetTempPos(index + 1);
  return &view;
}

void ArtistDiscoveryScrollview::OnSeeAllClicked() {
  BaseDiscoveryScrollview::OnSeeAllClicked();
  ShowGridArtist(false);
}

void ArtistDiscoveryScrollview::ShowGridArtist(bool skipAnim) {
  const auto config = ConfigManager::Instance();
  if (!config->configArtistDiscovery) return;
  Artists artists = config->configArtistDiscovery->GetSortedArtist();
  // Cut on a vector of its own, so the table keeps all its artists. The min matters because resize
  // would otherwise fill up with null pointers when the limit is above the count.
  artists.resize(std::min(artists.size(), size_t(std::max(config->configsFrb->artistLimit, 0))));
  _layout->ShowGrid({.title = title->Text(), .artist = std::move(artists)}, skipAnim);
}

// ---- Genres

void GenreDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  Refresh();
}

void GenreDiscoveryScrollview::Refresh() {
  datas.clear();
  // Each genre is copied into an object of its own, so the cards don't depend on the controller's
  // list staying as it is. The row's limit isn't applied.
  for (const GenreDataModel& genre : GenreController::genreData())
    datas.push_back(std::make_shared<const GenreDataModel>(genre));
  // The button stays hidden for genres; the grid can still be opened by a "GENRE" path.
  seeAllBtn->SetActive(false);
  loopList->Show(
      int(datas.size()), [this](int index) { return OnGetItemByIndex(index); }, true);
}

SceneObject* GenreDiscoveryScrollview::OnGetItemByIndex(int index) {
  SceneObject& view = loopList->Take(ItemName);
  NorqGenreDiscoveryItem& card = *view.Get<NorqGenreDiscoveryItem>();
  card.SetData(datas[size_t(index)], _layout, _data);
  card.SetTempPos(index + 1);
  return &view;
}

void GenreDiscoveryScrollview::OnSeeAllClicked() {
  BaseDiscoveryScrollview::OnSeeAllClicked();
  ShowGridGenre(false);
}

void GenreDiscoveryScrollview::ShowGridGenre(bool skipAnim) {
  _layout->ShowGrid({.title = title->Text(), .genre = GenreController::SortedGenre()}, skipAnim);
}
