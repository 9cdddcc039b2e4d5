/*
 * Keeps the player's playlists and the shipped ones together in all_, and loads, changes, answers
 * for and exchanges them. Load replaces all_ and may add the gift; the shipped lists follow from
 * their table or, on a reload, are carried over. Later changes go by id and end in Tell, which
 * raises OnPlaylistChanged. The lists are shared pointers changed in place, so whoever holds one
 * sees the change. The favourites may have to wait for the table of faces.
 */
#include "playlists/model/playlist_manager.h"

#include "catalogue/lazy_config_loader.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/cloud/firebase_storage_service.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "playlists/model/compressed_playlist.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/model/playlist_event_tracking.h"
#include "session/global_service.h"

DESCRIBE(Orvane::Playlist::PlaylistManager) {}

namespace Orvane::Playlist {
namespace {

// Both ids outlive the run: the one stops a second gift, the other gives the favourites the same
// id at each start.
constexpr const char *PREF_KEY_GIFT_ID = "playlistGiftId", *PREF_KEY_FAVORITE_ID = "playlistFavoriteId";
// In UTF-16 units: an emoji beyond the basic plane takes two of the 32.
constexpr size_t kLongestName = 32;

// May be null, so callers check it before they use the table.
const ConfigPlaylistIcon* Faces() {
  return ConfigManager::Instance()->configPlaylistIcons.get();
}

// The place of the first face that is kept for that, or -1.
int FaceFor(bool (ConfigPlaylistIconItem::*isMeant)() const) {
  // Needs the table: CheckGift and ShowFavorites make sure of it before they come here.
  const auto& rows = Faces()->records;
  const auto found =
      std::ranges::find_if(rows, [isMeant](const auto& row) { return (row.get()->*isMeant)(); });
  return found == rows.end() ? -1 : int(found - rows.begin());
}

// The playlist's own address wins, then the table's face at iconIndex. With 5 rows, 3 gives row 3,
// while 5 and -1 give row 0. Without a table the blank address goes back as it is.
std::string FaceOf(const Playlist& playlist, std::string Playlist::*own,
                   std::string ConfigPlaylistIconItem::*ofTable) {
  if (!Trim(playlist.*own).empty() || !Faces() || Faces()->isEmpty()) return playlist.*own;
  const bool isInside = playlist.iconIndex > 0 && playlist.iconIndex < Faces()->count();
  return (*Faces()->records[isInside ? size_t(playlist.iconIndex) : 0]).*ofTable;
}

std::string NameOfFavorites() {
  return Localization::Get("1418", "My Favorites", false, false);
}

void KeepId(const char* preference, const std::string& id) {
  preferences().SetText(preference, id);
  // Saved at once: if the gift's id were lost, the gift would come a second time.
  preferences().Save();
}

// Nobody reads this constant; it exists so that its initialiser registers the step before main
// code runs. The answer asks Instance() anew each time and keeps no pointer to a manager.
[[maybe_unused]] const bool playlistsAnswer = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().playlists = []() -> ProfilePlaylists* { return PlaylistManager::Instance().Get(); };
});

}  // namespace

void PlaylistManager::OnCreated() {
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &PlaylistManager::OnLanguageChanged);
}

// No player may rename the favourites and those that come with the game: they are called what the language
// calls them.
void PlaylistManager::OnLanguageChanged(Message&) {
  const auto rename = [this](const List& playlist, std::string name) {
    if (!playlist) return;
    playlist->name = std::move(name);
    Tell(playlist, EventType::RENAME);
  };
  rename(GetFavorites(), NameOfFavorites());
  // The text key is kept apart by id, because the playlist's own name is already translated and
  // could not be looked up again.
  for (const auto& [id, name] : persistentNames_)
    rename(GetPlaylistById(id), Localization::Get(name, name, false, false));
}

// ---- Loading

void PlaylistManager::LoadAll() {
  PlaylistManager& manager = *Instance();
  // Load has to come before the shipped lists are added, since it clears all_.
  manager.Load(Profile().playlists);
  ConfigPersistentPlaylist table;
  table.ManualParse(LazyConfigLoader::GetLocalData(ConfigPersistentPlaylist::FileName(), ""));
  manager.InitPersistentPlaylists(std::move(table));
}

void PlaylistManager::Load(Lists playlists) {
  all_.clear();
  // Each list is checked against those already taken over: of two with the id "a", the first keeps
  // it and the second gets a new one. The id is written into the shared Playlist, so the profile's
  // entry changes with it.
  for (List& playlist : playlists) {
    // Without an id of its own it could never be opened.
    if (playlist->id.empty() || GetPlaylistById(playlist->id)) playlist->id = NewGuid();
    all_.push_back(std::move(playlist));
  }
  // Before OnLoaded, so that its listeners get the gift among the lists.
  CheckGift();
  OnLoaded(PlaylistEventArgs{Playlists()});
}

void PlaylistManager::Reload(bool areAnothers) {
  // Must come first: otherwise the list that was playing would be put into the next player's
  // profile below.
  if (areAnothers) SetIsPlayingPlaylistMode(false, "");
  Lists& kept = Profile().playlists;
  const List playing = isPlayingPlaylistMode ? GetPlaylistById(AutoplayPlaylistID) : nullptr;
  const auto isIt = [&](const List& list) { return list->id == playing->id; };
  // A list that is playing stays even if the profile no longer has it, so that its id can still be
  // found. Shipped lists are added below, and the favourites are made by ShowFavorites, so neither
  // belongs in the profile here. playing is tested first because isIt reads through it.
  if (playing && !playing->isFavorite && !playing->IsPersistent && std::ranges::none_of(kept, isIt))
    kept.push_back(playing);
  // A copy, as kept is the profile's own vector and must not take in the shipped lists. They have
  // to be gathered before Load clears all_, and they keep their ids, so persistentNames_ still
  // fits.
  Lists all = kept;
  for (const List& shipped : PersistentPlaylists()) all.push_back(shipped);
  Load(std::move(all));
}

void PlaylistManager::InitPersistentPlaylists(ConfigPersistentPlaylist table) {
  for (const PersistentPlaylist& row : table.GetSortedPlaylists()) {
    const Made made = AddPlaylist({.name = Localization::Get(row.name, row.name, false, false),
                                   .iconUrl = row.avatarUrl,
                                   .widecardUrl = row.widecardUrl,
                                   .songIds = row.songIds,
                                   .IsPersistent = true});
    // A refused row leaves made.id empty; GetPlaylistById answers an empty id with null, and the
    // rename passes over it.
    persistentNames_[made.id] = row.name;
  }
}

// It comes once: a player may delete it.
void PlaylistManager::CheckGift() {
  // While the table, the songs or a premium face is lacking, nothing is kept in the preferences,
  // and a later load tries again.
  if (preferences().Has(PREF_KEY_GIFT_ID) || !Faces()) return;
  const Ids& songs = ABTestManager::Instance()->ABTestPlaylist().giftedSongIds;
  const int face = FaceFor(&ConfigPlaylistIconItem::IsPremium);
  if (songs.empty() || face < 0) return;
  const std::string name = Localization::Get("1390", "Premium Playlist", false, false);
  if (const Made gift = AddPlaylist({.name = name, .iconIndex = face, .songIds = songs}))
    KeepId(PREF_KEY_GIFT_ID, gift.id);
}

// ---- Changes

PlaylistManager::Made PlaylistManager::AddPlaylist(Playlist wanted) {
  Made made;
  // The favourites are made anew at each start: a full shelf must not hide them.
  if (!wanted.isFavorite && Count() >= limitPlaylists) {
    PlaylistEventTracking::LogAddPlaylistLimitReached();
    made.error = errorMessages[0];
    return made;
  }
  if (!CheckValidName(wanted.name, made.error)) return made;
  // An id that came with wanted is replaced. The favourites then take the id from the preferences
  // or, the first time, store this new one there.
  wanted.id = NewGuid();
  if (wanted.isFavorite) {
    if (preferences().Has(PREF_KEY_FAVORITE_ID)) {
      wanted.id = preferences().GetText(PREF_KEY_FAVORITE_ID);
    } else {
      KeepId(PREF_KEY_FAVORITE_ID, wanted.id);
    }
    // Two lists must not share an id. The caller gets neither an id nor an error here.
    if (GetPlaylistById(wanted.id)) return made;
  }
  // A face chosen by iconIndex is written down as addresses. From then on FaceOf prefers these to
  // the index, and an export, which carries no index, has something to show.
  const std::string icon = IconOf(wanted), widecard = WidecardOf(wanted);
  wanted.iconUrl = icon;
  wanted.widecardUrl = widecard;
  wanted.timeCreated = Time().LocalNow();
  // Taken before wanted is moved into the shared list.
  made.id = wanted.id;
  all_.push_back(std::make_shared<Playlist>(std::move(wanted)));
  Tell(all_.back(), EventType::CREATE);
  return made;
}

bool PlaylistManager::CheckValidName(std::string_view name, std::string& error) const {
  // A good name also clears an error left from an earlier try. 32 units pass, 33 do not.
  error = Trim(name).empty() ? errorMessages[1] : LengthUtf16(name) > kLongestName ? errorMessages[2] : "";
  return error.empty();
}

bool PlaylistManager::RenamePlaylist(const std::string& id, const std::string& name, std::string& error) {
  if (!CheckValidName(name, error)) return false;
  const List playlist = GetPlaylistById(id);
  if (!playlist) {
    error = errorMessages[3];
    return false;
  }
  playlist->name = name;
  Tell(playlist, EventType::RENAME);
  return true;
}

bool PlaylistManager::RemovePlaylist(const std::string& id) {
  // An unknown id gives null, which matches nothing in all_, so nothing is erased and no event
  // goes out.
  const bool isRemoved = std::erase(all_, GetPlaylistById(id)) > 0;
  // The list is gone by now, so listeners get null in its place and the rest in all_.
  if (isRemoved) Tell(nullptr, EventType::DELETE);
  return isRemoved;
}

bool PlaylistManager::AddSongToPlaylist(const std::string& id, const std::string& song) {
  const List playlist = GetPlaylistById(id);
  if (!playlist || Trim(song).empty() || !playlist->AddSong(song)) return false;
  // The favourites raise two events, their own first and then the general one. An added song also
  // counts as a wish; a removed one does not.
  if (playlist->isFavorite) {
    OnFavoritesChanged(PlaylistEventArgs{all_, playlist, EventType::FAVORITE_CHANGE});
    AskedByProfile().countWish();
  }
  Tell(playlist, EventType::ADD_SONG);
  return true;
}

bool PlaylistManager::RemoveSongFromPlaylist(const std::string& id, const std::string& song) {
  const List playlist = GetPlaylistById(id);
  if (!playlist || !playlist->RemoveSong(song)) return false;
  if (playlist->isFavorite) OnFavoritesChanged(PlaylistEventArgs{all_, playlist, EventType::FAVORITE_CHANGE});
  Tell(playlist, EventType::REMOVE_SONG);
  return true;
}

void PlaylistManager::SetFavorites(Ids songs, bool setNoNotify) {
  StartRoutine(ShowFavorites(std::move(songs), setNoNotify));
}

// The songs are taken by value: the routine may wait for frames, and a reference to the caller's
// list could be dead when it goes on.
Routine PlaylistManager::ShowFavorites(Ids songs, bool setNoNotify) {
  // An existing favourites list needs no table; a new one does, for its face.
  const auto hasFace = [this] { return GetFavorites() || Faces(); };
  co_await Until(hasFace);
  List favorites = GetFavorites();
  if (favorites) {
    // Replaces the songs and does not merge them.
    favorites->songIds = std::move(songs);
  } else if (const int face = FaceFor(&ConfigPlaylistIconItem::IsFavorite); face >= 0) {
    Playlist wanted;
    wanted.name = NameOfFavorites();
    wanted.iconIndex = face;
    wanted.songIds = std::move(songs);
    wanted.isFavorite = true;
    favorites = GetPlaylistById(AddPlaylist(std::move(wanted)).id);
  }
  // setNoNotify silences just this event; Tell below goes out either way. favorites is null in
  // both if the table keeps no face for them.
  if (!setNoNotify) OnFavoritesChanged(PlaylistEventArgs{all_, favorites, EventType::FAVORITE_CHANGE});
  Tell(favorites, EventType::FAVORITE_CHANGE);
}

void PlaylistManager::Tell(const List& playlist, EventType type) {
  OnPlaylistChanged(PlaylistEventArgs{all_, playlist, type});
}

// ---- Questions

PlaylistManager::List PlaylistManager::GetPlaylistById(std::string_view id) const {
  const auto found = std::ranges::find(all_, id, &Playlist::id);
  // The test for an empty id stands for lists that might have none.
  return found == all_.end() || id.empty() ? nullptr : *found;
}
PlaylistManager::List PlaylistManager::GetPlaylistByOriginalId(std::string_view id) const {
  const auto found =
      std::ranges::find_if(all_, [id](const List& p) { return p->originalId == id || p->id == id; });
  // An empty id has to be refused: it would match the first list that came from nobody and so has
  // an empty originalId.
  return found == all_.end() || id.empty() ? nullptr : *found;
}
PlaylistManager::List PlaylistManager::GetFavorites() const {
  const auto found = std::ranges::find(all_, true, &Playlist::isFavorite);
  return found == all_.end() ? nullptr : *found;
}
PlaylistManager::List PlaylistManager::GetMostCreatedPlaylist() const {
  const Lists own = Playlists();
  // The favourites and the gift stand ahead of newer lists, so the front will not do and the time
  // is compared. On a tie the earlier place wins.
  const auto newest = std::ranges::max_element(own, {}, [](const List& p) { return p->timeCreated.ticks; });
  return newest == own.end() ? nullptr : *newest;
}

PlaylistManager::Lists PlaylistManager::Playlists() const {
  Lists own;
  std::ranges::remove_copy_if(all_, std::back_inserter(own), &Playlist::IsPersistent);
  // Descending, with true above false: the favourites, then the gift, then the newest. Lists made
  // at times 5 and 9 come as 9, 5; equal times keep their order in all_.
  std::ranges::stable_sort(own, std::greater(), [](const List& p) {
    return std::tuple(p->isFavorite, IsPlaylistGift(p->id), p->timeCreated.ticks);
  });
  return own;
}
PlaylistManager::Lists PlaylistManager::PersistentPlaylists() const {
  Lists shipped;
  std::ranges::copy_if(all_, std::back_inserter(shipped), &Playlist::IsPersistent);
  return shipped;
}

bool PlaylistManager::IsPlaylistGift(std::string_view id) {
  return id == preferences().GetText(PREF_KEY_GIFT_ID);
}
// Unknown ids are left out, so a place in the result need not be the same place in ids.
PlaylistManager::Songs PlaylistManager::KnownSongs(const Ids& ids) {
  Songs known;
  for (const std::string& id : ids) {
    // An old list may have numbers.
    if (SongRow song = GlobalService::GetSongDataItemFromId(id, int(ParseInt(id).value_or(0))))
      known.push_back(std::move(song));
  }
  return known;
}
std::string PlaylistManager::IconOf(const Playlist& playlist) {
  return FaceOf(playlist, &Playlist::iconUrl, &ConfigPlaylistIconItem::iconUrl);
}
std::string PlaylistManager::WidecardOf(const Playlist& playlist) {
  return FaceOf(playlist, &Playlist::widecardUrl, &ConfigPlaylistIconItem::widecardUrl);
}

// ---- Between players

std::string PlaylistManager::ExportPlaylist(std::string_view id) const {
  const List playlist = GetPlaylistById(id);
  return playlist ? CompressedPlaylist(*playlist).ToJson() : "";
}

// The text comes from another player, so faces and songs are brought within bounds here. The
// result is not yet in all_; AddPlaylist would check its name and give it an id.
PlaylistManager::List PlaylistManager::ImportPlaylist(std::string_view text) const {
  const List playlist = CompressedPlaylist::FromJson(text).Decompress();
  if (!playlist) return nullptr;
  // Only the game's own files and the web may be looked into for a picture.
  const auto isAllowed = [](const std::string& address) {
    const auto isOfTable = [&](const auto& row) {
      return row->iconUrl == address || row->widecardUrl == address;
    };
    return address.starts_with("http://") || address.starts_with("https://") ||
           (Faces() && std::ranges::any_of(Faces()->records, isOfTable));
  };
  for (std::string* const address : {&playlist->iconUrl, &playlist->widecardUrl}) {
    // A cleared address lets FaceOf fall back on the table. The test minds case, and without a
    // table just web addresses pass.
    if (!isAllowed(*address)) address->clear();
  }
  // With 10 faces, 9 stays, while 10 and -1 become 0, the first row.
  if (playlist->iconIndex < 0 || !Faces() || playlist->iconIndex >= Faces()->count()) playlist->iconIndex = 0;
  Ids songs;
  // Keeps the first of equal ids and the order: "a", "a", a blank and "b" become "a", "b". The
  // limit counts the songs kept, not those read.
  for (std::string& song : playlist->songIds) {
    if (!Trim(song).empty() && std::ranges::find(songs, song) == songs.end() &&
        int(songs.size()) < limitSongsPerPlaylist)
      songs.push_back(std::move(song));
  }
  playlist->songIds = std::move(songs);
  // The time of arrival here, which places it among the player's own lists.
  playlist->timeCreated = Time().LocalNow();
  return playlist;
}

void PlaylistManager::C_DownloadPlaylist(const std::string& sharedId, std::function<void(List)> done) {
  // The answer works through this, so the manager must still be there when it comes. done gets
  // null if the text holds no playlist.
  FirebaseStorageService::DownloadPlaylist(sharedId, [this, sharedId, done](const std::string& text) {
    const List playlist = ImportPlaylist(text);
    // Lets GetPlaylistByOriginalId find the list by the id it was shared under.
    if (playlist) playlist->originalId = sharedId;
    done(playlist);
  });
}

}  // namespace Orvane::Playlist
