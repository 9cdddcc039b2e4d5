/*
 * Keeps the songs that the player imports, with favourites and best results, in two files, and
 * brings their sound. The constructor loads both files; later changes are made in memory and
 * written out by `SaveOwn`, and adding a song or a favourite is taken back if that fails.
 * `SoundOf` collects what it needs from the list first and returns work that can run elsewhere. A
 * newly measured volume comes back to the list through `PostToMain` and `KeepVolume`.
 */
#include "catalogue/songs/local_song.h"

#include "base/bus/message_bus.h"
#include "base/files/generic_save_load.h"
#include "base/logging/log_v2.h"
#include "base/util/path_utilities.h"
#include "catalogue/catalogue_questions.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/files/preferences.h"
#include "engine/sound/loudness.h"
#include "engine/time/scheduler.h"
#include "services/device.h"

DESCRIBE(LocalSongItem) {
  field("id", &LocalSongItem::id);
  field("songName", &LocalSongItem::songName);
  field("urlNoteData", &LocalSongItem::urlNoteData);
  field("urlAudioFile", &LocalSongItem::urlAudioFile);
  field("songTrackClip", &LocalSongItem::songTrackClip);
  field("volume", &LocalSongItem::volume);
}
DESCRIBE(LocalSongPackData) {
  field("songDataItems", &LocalSongPackData::songDataItems);
}
DESCRIBE(LocalSongPlayerData) {
  field("songs", &LocalSongPlayerData::songs);
  field("favoritedSongs", &LocalSongPlayerData::favoritedSongs);
}

namespace {

constexpr const char* kSongsFile = "localSongPack";
constexpr const char* kPlayerFile = "localSongPlayerData";
constexpr const char* kExpanded = "own_songs_expanded";
// `NewSong` counts ids from here, and `DropStrayCopies` leaves files with a lower number alone.
constexpr int kFirstId = 100000;

// An unreadable file is put aside, and the state before it is used.
template <class T>
std::unique_ptr<T> LoadOrMake(const char* file) {
  std::unique_ptr<T> loaded;
  LoadKept(FileUtilities::GetWritablePath(file), [&](const std::string& bytes) {
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, std::string(file) + " ---> loaded: " + bytes);
    loaded = GenericSaveLoad::LoadObjectFromString<T>(FileUtilities::DecodeData(bytes));
    return loaded != nullptr;
  });
  // With nothing loaded an empty object is made, so `pack_` and `player_` are never null after
  // construction.
  return loaded ? std::move(loaded) : std::make_unique<T>();
}

template <class T>
bool SaveOwn(const T& data, const char* file) {
  const std::string path = FileUtilities::GetWritablePath(file),
                    text = GenericSaveLoad::GetStringFromObject(&data);
  // The comma logs the path first and then gives false, which callers use to undo their change.
  if (!SaveKept(path, FileUtilities::EncodeData(text))) return LogUnwritten(path), false;
  const std::string what =
      std::is_same_v<T, LocalSongPackData> ? "Saved: " : std::string(file) + " ---> saved: ";
  LogV2::Log(LogV2Type::LOAD_SONG_DATA, what + text);
  return true;
}

// "/music/My.Song.mp3" gives "My.Song". Without a slash, npos + 1 wraps to 0 and the whole path is
// the name; without a dot nothing is cut off.
std::string NameOfFile(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of('/') + 1);
  return std::string(name.substr(0, name.find_last_of('.')));
}

// It is on the disk before the list that names it.
bool CopySound(const std::string& from, const std::string& copy, int64_t freeMegabytes) {
  const std::optional<std::string> bytes = ReadFile(from);
  // The size is rounded down to whole megabytes and must stay below the free ones: a file of 5.5
  // MB counts as 5 and needs 6 free.
  if (!bytes || int64_t(bytes->size() >> 20) >= freeMegabytes) return false;
  FileWriter writer(copy);
  // Each step runs only if the one before succeeded, so a copy that wasn't fully written isn't
  // committed.
  return writer.Write(*bytes) && writer.Flush() && writer.Commit();
}

// The volume that is kept goes with the copy: a new one may be of another recording.
OwnSound TakeSound(const std::string& from, const std::string& copy, bool isInList, int64_t freeMegabytes,
                   float& volume) {
  std::string error;
  // Only a song in the list may use the copy. A new song can get the id of an import that was cut
  // short, whose copy may hold another recording.
  if (isInList) {
    if (auto sound = DecodeSoundFile(copy, error)) return {copy, std::move(sound)};
  }
  // 0 makes `SoundOf` measure the sound again.
  volume = 0;
  auto sound = DecodeSoundFile(from, error);
  if (!sound) {
    if (isInList || !FileExists(from)) return {.why = "SoundGone"};
    return {.why = error == SoundData::kTooLong ? "SoundTooLong" : "788"};
  }
  // Copying comes after decoding, so a file that can't be played takes no room.
  if (CopySound(from, copy, freeMegabytes)) return {copy, std::move(sound)};
  if (isInList) return {from, std::move(sound)};  // it plays, as long as that is there
  return {.why = "NoRoomForSound"};
}

}  // namespace

const std::shared_ptr<ConfigSongDataItem>& LocalSongItem::CatalogueRow() {
  // The row takes the song's fields as they are at the first call, so they have to be filled in
  // before anybody asks for it.
  if (configSongDataItem) return configSongDataItem;
  const auto row = std::make_shared<ConfigSongDataItem>(ItemSongType::LOCAL_SONG);
  row->id = id;
  row->songName = songName;
  row->urlAudioFile = row->urlPreview = urlAudioFile;
  row->beginDistanceBySecond = 1900;
  row->addExtraDistance = 1000;
  row->types_Str = "AUTO_GENERATED";
  row->str_SongSpeed = "1;1;1";
  row->str_SongClip = "0;0;0";
  row->Category = 1;
  row->ActionPhase = "DEFAULT";
  row->indexInList = index;
  return configSongDataItem = row;
}

LocalSong& LocalSong::Instance() {
  return PerRun<LocalSong>();
}

LocalSong::LocalSong()
    : pack_(LoadOrMake<LocalSongPackData>(kSongsFile)),
      player_(LoadOrMake<LocalSongPlayerData>(kPlayerFile)) {
  // The steps below look into each entry, so the nulls have to go first.
  std::erase(pack_->songDataItems, nullptr);  // somebody may have edited the files
  std::erase(player_->songs, nullptr);
  // The pack's file doesn't hold this; it lives in the preferences, and the pack starts out
  // expanded.
  pack_->isExpanded = preferences().GetInt(kExpanded, 1) != 0;
  // `DropStrayCopies` makes the catalogue rows, which copy the index, so the counting comes before
  // it.
  CountSongs();
  DropStrayCopies();
}

void LocalSong::SetExpanded(bool isExpanded) {
  pack_->isExpanded = isExpanded;
  preferences().SetInt(kExpanded, isExpanded ? 1 : 0);
  preferences().Save();
}

// A song whose import was cut short has left its copy. While a list that can't be read lies aside, all stay.
void LocalSong::DropStrayCopies() const {
  if (FileExists(FileUtilities::GetWritablePath(kSongsFile) + ".bad")) return;
  std::set<std::string> copies;
  // One above the highest id is what `NewSong` would have given to an import that never reached
  // the list. With songs 100000 and 100004, copies up to 100005 are looked at; with an empty list
  // only those of 100000.
  int last = kFirstId;  // that a song may have had
  for (const auto& song : pack_->songDataItems) {
    copies.insert(song->CatalogueRow()->GetAudioFileName());
    last = std::max(last, song->id + 1);
  }
  for (const std::string& name : ListFolder(PersistentFolder())) {
    const size_t end = name.find('_');
    const auto id = end == name.npos ? std::nullopt : ParseInt(name.substr(0, end));
    // The folder may hold other files: a name without a number before its first underscore, or
    // with one outside the range, is left alone.
    if (id && *id >= kFirstId && *id <= last && !copies.contains(name))
      DeleteFile(PersistentFolder() + "/" + name);
  }
}

void LocalSong::CountSongs() {
  int place = 0;
  for (const auto& song : pack_->songDataItems) song->index = ++place;
}

bool LocalSong::IsActiveLocalSong() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_LOCAL_SONG) != -1;
}

std::shared_ptr<LocalSongItem> LocalSong::Find(const std::string& audioPath) const {
  const auto& songs = pack_->songDataItems;
  const auto known = std::ranges::find(songs, audioPath, &LocalSongItem::urlAudioFile);
  return known == songs.end() ? nullptr : *known;
}

std::shared_ptr<LocalSongItem> LocalSong::NewSong(const std::string& audioPath) const {
  const auto song = std::make_shared<LocalSongItem>();
  song->id = kFirstId;
  // One above the highest id, so gaps aren't filled. Nothing is reserved: two calls without an
  // `AddLocalSong` between them give the same id.
  for (const auto& other : pack_->songDataItems) song->id = std::max(song->id, other->id + 1);
  song->urlAudioFile = audioPath;
  song->songName = NameOfFile(audioPath);
  return song;
}

std::shared_ptr<LocalSongItem> LocalSong::AddLocalSong(const std::string& audioPath, float volume) {
  if (audioPath.empty()) return nullptr;
  // The song that is there keeps its own volume; the one passed in is ignored.
  if (const auto known = Find(audioPath)) return known;
  const auto song = NewSong(audioPath);
  song->volume = volume;
  auto& songs = pack_->songDataItems;
  // The whole pack is written at once, so the song must be in it before saving and is taken out
  // again if that fails.
  songs.insert(songs.begin(), song);
  const bool isSaved = SaveOwn(*pack_, kSongsFile);
  if (!isSaved) songs.erase(songs.begin());
  // The place in front moves the others along, and a failed save moves them back; counting after
  // both keeps the indexes right.
  CountSongs();
  if (!isSaved) return nullptr;
  preferences().SetInt("free_trial_import_song", 1);
  SetExpanded(true);
  // Told last, when the list is saved, counted and expanded.
  MessageBus::Announce(Message(MessageBusType::LocalSongDataChanged));
  return song;
}

std::function<OwnSound()> LocalSong::SoundOf(const ConfigSongDataItem& song) {
  const auto& songs = Instance().pack_->songDataItems;
  const auto known = std::ranges::find(songs, song.id, &LocalSongItem::id);
  const bool isInList = known != songs.end();
  // Everything is captured by value here, so the work doesn't read the list, which may change
  // while it runs.
  return [from = PathUtilities::GetPathOfFile(song.urlAudioFile), copy = song.GetLocalAudioFilePath(),
          isInList, free = device().freeMegabytes(), id = song.id, kept = isInList ? (*known)->volume : 0] {
    float volume = kept;
    OwnSound own = TakeSound(from, copy, isInList, free, volume);
    if (!own.sound) return own;
    if (volume == 0) volume = CommonVolume(*own.sound);
    own.sound->SetVolume(volume);
    // The list is changed on the main thread. The id goes along instead of the song, and
    // `KeepVolume` looks it up again, passing over one that is no longer there.
    if (isInList && volume != kept) PostToMain([id, volume] { Instance().KeepVolume(id, volume); });
    return own;
  };
}

void LocalSong::KeepVolume(int id, float volume) {
  const auto& songs = pack_->songDataItems;
  const auto song = std::ranges::find(songs, id, &LocalSongItem::id);
  if (song == songs.end()) return;
  (*song)->volume = volume;
  SaveOwn(*pack_, kSongsFile);
}

bool LocalSong::IsFavorite(int id) const {
  return std::ranges::count(player_->favoritedSongs, id) > 0;
}

void LocalSong::SetFavorite(int id, bool isOn) {
  // Because of this an id isn't entered twice.
  if (IsFavorite(id) == isOn) return;
  const std::vector<int> before = player_->favoritedSongs;
  isOn ? player_->favoritedSongs.push_back(id) : void(std::erase(player_->favoritedSongs, id));
  if (!SaveOwn(*player_, kPlayerFile)) {
    player_->favoritedSongs = before;
    // Nothing has changed after the undoing, so no message goes out.
    return AskedByCatalogue().showStorageFull();
  }
  MessageBus::Announce(Message(MessageBusType::FavoriteChanged));
}

std::shared_ptr<PlayerSongModel> LocalSong::GetSongData(int id) const {
  const auto found = std::ranges::find(player_->songs, id, &PlayerSongModel::id);
  return found == player_->songs.end() ? nullptr : *found;
}

bool LocalSong::UpdateSongData(int id, int crown, int star, int score, bool isWatchRewarded) {
  std::shared_ptr<PlayerSongModel> record = GetSongData(id);
  const bool isNew = !record;
  if (isNew) {
    record = std::make_shared<PlayerSongModel>(id, crown, star, score, score, isWatchRewarded, "");
    player_->songs.push_back(record);
  }
  const PlayerSongModel before = *record;
  // A higher crown brings its own stars, even fewer: from crown 1 with 3 stars, a play with crown
  // 2 and 1 star leaves 1 star. With the crown still 1, that play would leave the 3.
  if (star != before.star && (before.crown < crown || before.star < star)) record->star = star;
  record->crown = std::max(before.crown, crown);
  record->score = record->scoreMult = std::max(before.score, score);
  // Unlike the bests, this takes the latest value, also from true back to false.
  record->isWatchRewarded = isWatchRewarded;
  const auto told = [](const PlayerSongModel& one) {
    return std::tuple(one.star, one.crown, one.score, one.isWatchRewarded);
  };
  // A new record equals its own copy in `before`, so it has to be asked for separately to count as
  // news.
  if (!isNew && told(*record) == told(before)) return false;
  SaveOwn(*player_, kPlayerFile);
  return true;
}
